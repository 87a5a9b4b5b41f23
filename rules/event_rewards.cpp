/*
 * Decides which event rewards the player may take, notes the claims and sends the rewards by mail.
 * Progress holds one number for an event: days for the attendance, points for a limited event,
 * rolls for the task force. EventRecord holds what has been taken, bought or chosen. A claim
 * repeats its checks, changes these records and then mails the row, while the task force is mailed
 * by a separate call.
 */
#include "rules/event_rewards.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/items.h"
#include "rules/mail.h"
#include "specs/ship_spec.h"

namespace {

constexpr const char *kTaskForce = "TaskForce";

OrderedMap<int> &Progress() { return Player().PlayerData.PlayerEventList; }

bool HasRow(const EventStatus_Basic &event, int row)
{
	// The three lists run in parallel, so the shortest sets the limit, and an empty type marks a
	// row without a reward. MailRow checks nothing itself and relies on this test.
	return size_t(row) < std::min({event.RewardType.size(), event.RewardIndex.size(), event.RewardCount.size()}) &&
	       !event.RewardType[size_t(row)].empty();
}

void MailRow(const MailCover &cover, const EventStatus_Basic &event, int row, DateTime utcNow)
{
	const size_t place = size_t(row);
	SendMail(cover, event.RewardType[place], event.RewardIndex[place], event.RewardCount[place], utcNow);
}

MailCover CoverOf(const EventStatus_Basic &event) { return {"Event", event.Name, event.Description, event.Index}; }
MailCover RewardCover(const char *receipt) { return {"", "UI_Menu_Mail_GetReward", "UI_Menu_Mail_Description_03", receipt}; }

bool CanQuickBuildGive(const std::string &index)
{
	const auto &ship = FindIndex(Tables().ShipSpecStatusList, index);
	const auto &odds =
	        FindBy(Tables().BuildingStatus.DockyardStatus.ShipPercentageStatusList, &ShipPercentageStatus::Type, "Quick");
	if(!ship || !odds || !ship->Dictionary || ship->Premium)
		return false;
	// Grades start at 1 and the odds at 0. A category outside these three, such as "CV", falls
	// through to false.
	for(const auto &[category, byGrade] : {std::pair("BB", &odds->BattleShip), {"CL", &odds->Cruiser}, {"DD", &odds->Destroyer}})
		if(ship->Category == category)
			return size_t(ship->Grade - 1) < byGrade->size() && (*byGrade)[size_t(ship->Grade - 1)] > 0;
	return false;
}

} // namespace

// --- Attendance

int AttendedDays() { return Progress().Get(kAttendance); }

bool CanAttend(int day)
{
	// Days count from 0, so after two attended days the next is day 2. The daily list blocks a
	// second claim while it holds the entry that Attend writes.
	return day == AttendedDays() && day < kAttendanceDays && !Player().LimitData.DailyLimit.LimitList.Contains(kAttendance);
}

bool Attend(int day, DateTime utcNow)
{
	const auto &event = FindIndex(Tables().Event.EventStatusList, kAttendance);
	if(!CanAttend(day) || !event || !HasRow(*event, day))
		return false;
	MailRow({"Attendance", "", event->Description, kAttendance}, *event, day, utcNow);
	Player().LimitData.DailyLimit.LimitList[kAttendance] = Progress()[kAttendance] = day + 1;
	return true;
}

// --- Limited events

Ref<EventStatus_Basic> RunningEvent(DateTime utcNow)
{
	const Records<EventStatus_Basic> &events = Tables().Event.EventStatusList;
	for(size_t i = 1; i < events.size(); i++) // the first is the attendance
		if(IsEventRunning(*events[i], utcNow))
			return events[i];
	return nullptr;
}

int EventPoints(const EventStatus_Basic &event) { return Progress().Get(event.Index); }

bool IsRewardTaken(std::string_view event, int row) { return std::ranges::count(EventRecord(event).RewardList, row) > 0; }

int TimesBought(const EventStatus_Basic &event, int row)
{
	// Counted by reward and not by row: two rows with the same reward share one count. A missing
	// row throws, so CanBuyForPoints asks HasRow first.
	return EventRecord(event.Index).RewardDic.Get(event.RewardIndex.at(size_t(row)));
}

bool CanBuyForPoints(const EventStatus_Basic &event, int row)
{
	return event.EventType == "PointStore" && HasRow(event, row) && EventPoints(event) >= Nearest(event.RewardPoint, row) &&
	       TimesBought(event, row) < Nearest(event.RewardLimitCount, row);
}

bool BuyForPoints(const EventStatus_Basic &event, int row, DateTime utcNow)
{
	if(!IsEventRunning(event, utcNow) || !CanBuyForPoints(event, row))
		return false;
	// Points are spent here: 120 points at a price of 50 leave 70.
	Progress()[event.Index] -= Nearest(event.RewardPoint, row);
	EventRecord(event.Index).RewardDic[event.RewardIndex[size_t(row)]]++;
	MailRow(CoverOf(event), event, row, utcNow);
	return true;
}

void PayReachedRewards(const EventStatus_Basic &event, DateTime utcNow)
{
	if(event.EventType != "PointAcc" || EventPoints(event) <= 0)
		return;
	// Points are not spent here: with 350 points and steps at 100, 300 and 500, the first two rows
	// pay. A later call pays just the rows not yet noted.
	for(int row = 0; row < std::ssize(event.RewardPoint); row++)
		if(HasRow(event, row) && EventPoints(event) >= event.RewardPoint[size_t(row)] && !IsRewardTaken(event.Index, row)) {
			EventRecord(event.Index).RewardList.push_back(row);
			// Both sides pay an event that is over, each when it notices: its mails bear the day of its end.
			MailRow(CoverOf(event), event, row, std::min(utcNow, EventEnd(event)));
		}
}

void CloseEvent(const EventStatus_Basic &event)
{
	// This has to come first, as the points removed below decide what is paid.
	PayReachedRewards(event, EventEnd(event));
	if(Progress().Remove(event.Index))
		std::erase_if(Player().PlayerData.EventInfoList, [&](const auto &record) { return record->Index == event.Index; });
}

// The index of an event that comes back ends in its first day: "Event_Harvest_20261101".
Ref<EventStatus_Basic> FindEventOfAnyYear(const std::string &index)
{
	constexpr size_t kDayDigits = 8, kYearDigits = 4;
	const Records<EventStatus_Basic> &events = Tables().Event.EventStatusList;
	// An index shorter than the day would make the subtraction below wrap round.
	if(const auto &event = FindIndex(events, index); event || index.size() < kDayDigits)
		return event;
	// In "Event_Harvest_20271101" the year starts at place 14. A table row ending in 20261101
	// matches once its year is replaced by 2027.
	const size_t yearPlace = index.size() - kDayDigits;
	const std::string year = index.substr(yearPlace, kYearDigits);
	for(const Ref<EventStatus_Basic> &event : events) {
		if(event->StartDate.empty() || event->Index.size() != index.size() ||
		   std::string(event->Index).replace(yearPlace, kYearDigits, year) != index)
			continue;
		// A copy, so that the new index and dates do not reach the table.
		const auto then = std::make_shared<EventStatus_Basic>(*event);
		then->Index = index;
		then->StartDate.replace(0, kYearDigits, year);
		then->EndDate.replace(0, kYearDigits, year);
		return then;
	}
	return nullptr;
}

// --- The flagship

Ref<PossessionShip> EventFlagship()
{
	const OrderedMap<int> &chosen = EventRecord(kFlagshipEvent).RewardDic;
	return chosen.empty() ? nullptr : FindInstance(Player().ShipList, chosen.begin()->first);
}

bool ChooseEventFlagship(const std::string &id)
{
	OrderedMap<int> &chosen = EventRecord(kFlagshipEvent).RewardDic;
	const Ref<PossessionShip> &ship = FindInstance(Player().ShipList, id);
	// This tests the record and not the ship, so the choice stays final even when that ship is
	// gone.
	if(!chosen.empty() || !ship || ship->Level > kOldestFlagship)
		return false;
	chosen[id] = 0;
	return true;
}

bool CanTakeFlagshipReward(int slot)
{
	const Ref<PossessionShip> ship = EventFlagship();
	// The division drops the remainder: were it 10 levels a slot, level 29 would open slot 2 but
	// not 3.
	return ship && ship->Level / kLevelsPerFlagshipSlot >= slot && !IsRewardTaken(kFlagshipEvent, slot);
}

bool TakeFlagshipReward(int slot, DateTime utcNow)
{
	const auto &event = FindIndex(Tables().Event.EventStatusList, kFlagshipEvent);
	if(!event || !HasRow(*event, slot) || !CanTakeFlagshipReward(slot))
		return false;
	EventRecord(kFlagshipEvent).RewardList.push_back(slot);
	MailRow(RewardCover(kFlagshipEvent), *event, slot, utcNow);
	return true;
}

// --- The task force

int TaskForceRolls() { return Progress().Get(kTaskForce); }

std::vector<std::string> TaskForceSet()
{
	std::vector<std::string> ships;
	for(const auto &entry : EventRecord(kTaskForce).RewardDic)
		ships.push_back(entry.first);
	return ships;
}

std::vector<std::string> DrawTaskForce()
{
	constexpr int kMostDraws = 200;
	std::vector<std::string> ships;
	// Repeats are drawn again, and the cap ends the loop when too few different ships turn up. The
	// set may then be short, and RollTaskForce refuses it.
	for(int draw = 0; draw < kMostDraws && ships.size() < kTaskForceShips; draw++)
		if(const std::string ship = DrawShip("Quick"); !std::ranges::count(ships, ship))
			ships.push_back(ship);
	return ships;
}

bool RollTaskForce(const std::vector<std::string> &ships)
{
	OrderedMap<int> set;
	for(const std::string &ship : ships)
		set[ship] = 0;
	// The map merges duplicates, so comparing both sizes refuses a repeated ship. An accepted roll
	// replaces the set before it.
	if(TaskForceRolls() >= kTaskForceRolls || set.size() != kTaskForceShips || ships.size() != set.size() ||
	   !std::ranges::all_of(ships, CanQuickBuildGive))
		return false;
	EventRecord(kTaskForce).RewardDic = set;
	Progress()[kTaskForce]++;
	return true;
}

bool CanConfirmTaskForce() { return TaskForceRolls() >= 1 && TaskForceRolls() <= kTaskForceRolls && !TaskForceSet().empty(); }

bool ConfirmTaskForce()
{
	if(!CanConfirmTaskForce())
		return false;
	// Adding the limit marks the set as confirmed: with a limit of 3, two rolls become 5, which
	// blocks both another roll and another confirmation.
	Progress()[kTaskForce] += kTaskForceRolls;
	return true;
}

// This keeps no mark of its own, so each call mails the whole set again.
void MailTaskForce(DateTime utcNow)
{
	for(const std::string &ship : TaskForceSet())
		SendMail(RewardCover(kTaskForce), "Warship", ship, 1, utcNow);
}
