// "LimitCheck": turns the day, the week and the month for the player when they are due.

#include "core/records/lookup.h"
#include "rules/mail.h"
#include "rules/quests.h"
#include "services/embedded/cloud_function.h"
#include "services/embedded/period_turn.h"
#include "services/embedded/title_content.h"

namespace {

std::vector<PeriodStep::Turn> &Steps()
{
	static std::vector<PeriodStep::Turn> steps;
	return steps;
}

bool Turn(LimitForm &limit, DateTime start)
{
	if(limit.LastCheckTime >= start)
		return false;
	limit.LastCheckTime = start;
	limit.LimitList.Clear();
	return true;
}

// A board's quests start again, each from its counter's present value. An account's first turn leaves it what it came with.
void RenewQuests(const PeriodTurn &turn, std::string_view board)
{
	PlayerRecords &player = turn.Player;
	if(!turn.First) {
		std::erase_if(player.QuestDataList, [&](const Ref<QuestData> &quest) { return !quest || quest->Type == board; });
		AnchorsOf(board) = 0;
	}
	for(const Ref<QuestStatus> &status : QuestsOf(board))
		if(!FindIndex(player.QuestDataList, status->Index))
			player.QuestDataList.push_back(std::make_shared<QuestData>(
			        QuestData{status->Index, status->Type, status->Condition, player.AnalyticsStatus.Get(status->Condition)}));
}

const PeriodStep quests([](PeriodTurn &turn) {
	if(turn.Day)
		RenewQuests(turn, "Daily");
	if(turn.Week)
		RenewQuests(turn, "Weekly");
});

const PeriodStep oldMail([](PeriodTurn &turn) {
	std::erase_if(turn.Player.MailDataList, [&](const Ref<MailData> &mail) { return !mail || IsExpired(*mail, turn.Now); });
});

const CloudFunction limitCheck("LimitCheck", [](CloudCall &call) {
	// The game has sent what it kept from an earlier sign-in: whatever follows was done in this one.
	call.Account.Ledger.Told = std::max(call.Account.Ledger.Told, call.Account.SignedIn);
	LimitData &limits = call.Records().LimitData;
	PeriodTurn turn{call.Records(), call.Now};
	turn.First = limits.DailyLimit.LastCheckTime.IsZero();
	turn.Day = Turn(limits.DailyLimit, StartOfPeriod(call.Now, 1));
	turn.ThreeDays = Turn(limits.ThreeDayLimit, StartOfPeriod(call.Now, 3));
	turn.Week = Turn(limits.WeeklyLimit, StartOfPeriod(call.Now, 7));
	turn.Month = Turn(limits.MonthlyLimit, StartOfMonth(call.Now));
	for(PeriodStep::Turn step : PeriodStep::All())
		step(turn);
	for(const char *key : {"LimitData", "BuildingData", "PlayerData", "QuestData", "MailList"})
		call.Send(key);
	// The boosts turn with the days, and the events with the year.
	call.Pass(*TitleData(), "ServerRefreshData");
	call.Pass(*TitleData(), "EventStatus");
});

} // namespace

DateTime StartOfPeriod(DateTime now, int days)
{
	const int64_t length = days * int64_t(86400000);
	return {now.milliseconds / length * length};
}

DateTime StartOfMonth(DateTime now) { return DateTime::Of(now.Year(), now.Month(), 1); }

PeriodStep::PeriodStep(Turn turn) { Steps().push_back(turn); }
const std::vector<PeriodStep::Turn> &PeriodStep::All() { return Steps(); }
