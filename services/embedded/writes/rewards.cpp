// Mail, events, quests and the store, and what the turn of the day does for them.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/event_rewards.h"
#include "rules/items.h"
#include "rules/mail.h"
#include "rules/quests.h"
#include "rules/store.h"
#include "services/embedded/period_turn.h"
#include "services/embedded/write_handler.h"

namespace {

// Serves each table whose rows FindIndex can search. The result refers to the row in the table,
// not to a copy.
template<class T>
const T &Target(const WriteCall &write, const Records<T> &table)
{
	const Ref<T> &row = FindIndex(table, write.Text("TargetIndex"));
	write.Require(row != nullptr, "the tables lack it");
	return *row;
}

void Deliver(const WriteCall &write, const MailData &mail)
{
	// Grades outside 1 to 5 are pulled to the nearer end: 0 becomes 1, and 7 becomes 5.
	constexpr int kBestGrade = 5;
	// The ship is made before the player's ships are searched, because the search needs her
	// InstanceId. Item types that none of the branches name hand over nothing here.
	if(mail.ItemType == "Warship" || mail.ItemType == "Carrier") {
		// A carrier is one of a kind: a second of her brings nothing.
		if(const Ref<PossessionShip> ship = MakeShip(mail.ItemIndex); !FindShip(ship->InstanceId))
			write.GiveShip(ship);
	} else if(mail.ItemType == "Equipment")
		write.GivePart(MakePart(mail.ItemIndex, std::clamp(mail.ItemGrade, 1, kBestGrade), write.Now));
	else if(mail.ItemType == "Crew")
		write.GiveCrew(MakeCrew(mail.ItemIndex));
}

const WriteHandler mail(kMailWrite, [](WriteCall &write) {
	const DateTime time = write.Time("EndTime");
	// The mail is sought by its content and time as well as by the slot sent. CollectMail then
	// gets the slot that FindMail returns, not the game's own.
	const int slot =
	        FindMail(write.Number("Slot"), write.Text("ItemType"), write.Text("ItemIndex"), write.Number("ItemCount"), time);
	// Holds a share in the record, so it lives on for Deliver even if collecting removes it from
	// the list.
	const Ref<MailData> collected = CollectMail(slot, time);
	write.Require(collected != nullptr, "no such mail, or no room for it");
	Deliver(write, *collected);
});

// --- Events

const WriteHandler attendance(kAttendanceWrite, [](WriteCall &write) {
	write.Require(Attend(write.Number("Slot"), write.Time("Time")), "not today's reward");
});

const WriteHandler pointPurchase(kPointPurchaseWrite, [](WriteCall &write) {
	const Ref<EventStatus_Basic> event = FindEventOfAnyYear(write.Text("TargetIndex")); // the year may have turned meanwhile
	// The event is tested first, since it is dereferenced for the purchase.
	write.Require(event && BuyForPoints(*event, write.Number("TargetSlot"), write.Time("Time")),
	              "over, sold out, or too few points");
});

const WriteHandler flagshipChoice(kFlagshipChoiceWrite, [](WriteCall &write) {
	write.Require(ChooseEventFlagship(write.Text("TargetInstanceId")), "one is chosen, or she is no young ship of the player's");
});

const WriteHandler flagshipReward(kFlagshipRewardWrite, [](WriteCall &write) {
	write.Require(TakeFlagshipReward(write.Number("TargetSlot"), write.Time("Time")), "not reached, or taken");
});

const WriteHandler taskForceRoll(kTaskForceRollWrite, [](WriteCall &write) {
	// The game makes the roll and sends the ships it gave, so the rule has to judge whether such a
	// roll is possible.
	write.Require(RollTaskForce(write.List("TargetIndex")), "no roll is left, or it can't give these ships");
});

const WriteHandler taskForceConfirm(kTaskForceConfirmWrite, [](WriteCall &write) {
	write.Require(ConfirmTaskForce(), "nothing was rolled, or it is confirmed");
	// The ships go out as mail, not straight to the player, so the mail list has to be sent back
	// with the answer.
	MailTaskForce(write.Now);
	write.Send(&PlayerRecords::MailDataList);
});

// --- Quests and the store

const WriteHandler quest(kQuestWrite, [](WriteCall &write) {
	const QuestStatus &claimed = Target(write, Tables().QuestStatusList);
	// The type is compared first, so a quest named with the wrong type is refused before
	// ClaimQuest can mark or pay anything.
	write.Require(claimed.Type == write.Text("Type") && ClaimQuest(claimed, write.Now), "not reached, or claimed");
});

const WriteHandler package(kPackageWrite, [](WriteCall &write) {
	write.Require(BuyPackage(Target(write, Tables().StorePackageStatusList), write.Time("PurchaseTime")),
	              "no resource package, or too few diamonds");
});

const WriteHandler dailyItem(kDailyItemWrite, [](WriteCall &write) {
	write.Require(BuyDailyItem(write.Number("TargetSlot"), write.Time("PurchaseTime")), "sold, or too few diamonds");
});

const WriteHandler seenToday(kSeenTodayWrite, [](WriteCall &write) {
	// Only this one pair is accepted; any other text is refused, not stored.
	write.Require(write.Text("TargetType") == "Daily" && write.Text("Target") == kDailyGoodsMark, "no mark of the game's");
	SeeDailyGoods();
});

// --- The day's turn

// No point counter meets an event again once its year has left the tables, so it is closed here.
void PayEvents(const PeriodTurn &turn)
{
	// A copy, so that paying or closing an event may change the player's list without disturbing
	// the loop.
	const OrderedMap<int> played = turn.Player.PlayerData.PlayerEventList;
	// An event still in the tables is paid what it has reached; one known only from another year
	// is closed. An index found in neither is passed over.
	for(const auto &[index, points] : played)
		if(const auto &current = FindIndex(Tables().Event.EventStatusList, index))
			PayReachedRewards(*current, turn.Now);
		else if(const Ref<EventStatus_Basic> past = FindEventOfAnyYear(index))
			CloseEvent(*past);
}

const PeriodStep newDay([](PeriodTurn &turn) {
	// The step can also be run when no new day has begun, and then has nothing to do.
	if(!turn.Day)
		return;
	// Once the last day is attended, the count goes back to 0 and attendance can start over. This
	// comes before PayEvents, which copies the same list and so sees the new count.
	if(AttendedDays() >= kAttendanceDays)
		turn.Player.PlayerData.PlayerEventList[kAttendance] = 0;
	RenewDailyGoods(turn.Now);
	PayEvents(turn);
});

} // namespace
