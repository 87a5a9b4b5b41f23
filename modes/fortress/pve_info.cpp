#include "modes/fortress/pve_info.h"

void SetSchedule(BattlePve &row)
{
	auto day = [&](size_t at) {
		auto number = [&](size_t from, size_t digits) { return std::stoi(row.Schedule.substr(at + from, digits)); };
		return DateTime::Of(number(0, 4), number(4, 2), number(6, 2));
	};
	row.ScheduleStart = day(0);
	row.ScheduleEnd = day(row.Schedule.find('/') + 1);
}

StageSchedule ScheduleType(const BattlePve &row)
{
	const DateTime now = World::Get().Clock.UtcNow();
	return row.ScheduleStart > now ? StageSchedule::Ready : row.ScheduleEnd > now ? StageSchedule::Free : StageSchedule::Close;
}

int ExchangeLimit(const BattlePve &row)
{
	const StageSchedule schedule = ScheduleType(row);
	return schedule == StageSchedule::Ready  ? 0
	       : schedule == StageSchedule::Free ? row.Reward.LimitFree
	                                         : row.Reward.LimitPurchase;
}

void PveInfo::Refresh()
{
	const DateTime now = World::Get().Clock.UtcNow();
	if(Ticket >= kTickets || NextChargeTime >= now)
		return;
	NextChargeTime = now.AddDays(1);
	Ticket++;
}

bool PveInfo::IsOpen(const BattlePve &row)
{
	return ScheduleType(row) == StageSchedule::Free || (ScheduleType(row) == StageSchedule::Close && PurchaseCheck(row));
}

bool PveInfo::CanExchange(const BattlePve &row)
{
	return IsOpen(row) && Exchanges(row) < ExchangeLimit(row) && Badges[row.Reward.CostType] >= row.Reward.CostValue;
}

void PveInfo::GetReward(const BattlePve &row)
{
	if(!CanExchange(row))
		return;
	Exchanges(row)++;
	Badges[row.Reward.CostType] -= row.Reward.CostValue;
}

// Recharging begins with the first ticket that is missing.
void PveInfo::BattleStart()
{
	if(Ticket == kTickets)
		NextChargeTime = World::Get().Clock.UtcNow().AddDays(1);
	Ticket = std::max(Ticket - 1, 0);
}

void PveInfo::GetReward(const BattlePve &row, ObjectiveResultType result, int sp)
{
	const bool isWon = result == ObjectiveResultType::Success;
	if(isWon && Exchanges(row) < ExchangeLimit(row))
		Exchanges(row)++;
	const BattlePve::BattlePve_BadgeChange &change = isWon ? row.BadgeChangeWin : row.BadgeChangeLose;
	if(const auto badge = Badges.find(change.Type); badge != Badges.end())
		badge->second = std::clamp(badge->second + RoundToInt(change.Rate * float(sp)), 0, kBadgeLimit);
}
