#include "services/embedded/wrong_clock.h"

#include "services/embedded/period_turn.h"

namespace {

constexpr double kDay = 86400;

// Dates of the calendar stay where they are: of joining, consent and deletion, of mail and events. The limits
// that are used up stay so, in the periods that the clock shows now.
void MoveAccount(PlayerRecords &player, DateTime from, DateTime to)
{
	const AccountInfo info = player.m_AccountInfo;
	const Terms terms = player.m_Terms;
	auto mail = std::exchange(player.MailDataList, {});
	auto events = std::exchange(player.PlayerData.EventInfoList, {});
	MoveTimes(player, to.SecondsSince(from));
	player.m_AccountInfo = info;
	player.m_Terms = terms;
	player.MailDataList = std::move(mail);
	player.PlayerData.EventInfoList = std::move(events);

	LimitData &limits = player.LimitData;
	limits.DailyLimit.LastCheckTime = StartOfPeriod(to, 1);
	limits.ThreeDayLimit.LastCheckTime = StartOfPeriod(to, 3);
	limits.WeeklyLimit.LastCheckTime = StartOfPeriod(to, 7);
	limits.MonthlyLimit.LastCheckTime = StartOfMonth(to);
}

void FollowBack(Account &account, DateTime now)
{
	Ledger &ledger = account.Ledger;
	MoveAccount(account.Records, ledger.LastSeen, now);
	ledger.SetBackFrom = std::max(ledger.SetBackFrom, ledger.LastSeen);
	ledger.SetBackTo = ledger.LastSeen = ledger.Told = now;
}

// The clock is past the time from which it was set back. If it leapt there, the leap is no time that has passed.
void FollowForth(Account &account, DateTime now)
{
	Ledger &ledger = account.Ledger;
	const double step = ledger.SetBackFrom.SecondsSince(ledger.SetBackTo), away = now.SecondsSince(ledger.LastSeen);
	if(away >= std::max(kDay, step / 2))
		MoveAccount(account.Records, ledger.LastSeen, ledger.LastSeen.AddSeconds(std::min(step, away)));
	ledger.SetBackFrom = ledger.SetBackTo = {};
}

} // namespace

void FollowClock(Account &account, DateTime now)
{
	Ledger &ledger = account.Ledger;
	if(ledger.LastSeen.IsZero())
		ledger.LastSeen = account.Records.LimitData.DailyLimit.LastCheckTime;
	if(ledger.LastSeen.SecondsSince(now) >= kDay)
		FollowBack(account, now);
	else if(!ledger.SetBackFrom.IsZero() && now >= ledger.SetBackFrom)
		FollowForth(account, now);
	ledger.LastSeen = std::max(ledger.LastSeen, now);
	// No write may lie before the newest time that was told, so that goes back as well.
	ledger.Told = std::min(ledger.Told, now);
}
