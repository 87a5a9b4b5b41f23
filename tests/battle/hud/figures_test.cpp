// What a battle counts and how its result writes it.

#include <gtest/gtest.h>

#include "battle/control/result_info.h"
#include "battle/control/util_control_time.h"
#include "battle/hud/results/result_figures.h"
#include "tests/content/delivered.h"

namespace {

using enum PierceStatus;
using Page = Result_StandardUI::DetailType;
using Texts = std::vector<std::string>;

// Bars come back in the order the page draws them, so comparing two lists also checks which bar
// holds which amount.
std::vector<int> Amounts(const ResultFigures &figures)
{
	std::vector<int> amounts;
	for(const ResultFigures::Bar &bar : figures.Bars)
		amounts.push_back(bar.Amount);
	return amounts;
}

// No two amounts are alike, so that one in the wrong place shows.
BattleLog BusyLog()
{
	BattleLog log;
	for(int shot = 0; shot < 8; shot++) {
		log.SetMainGun_Shoot(900);
		log.SetSecondaryGun_Shoot(90);
	}
	log.SetMainGun_Hit(Pierce, 5000, true, false);
	log.SetMainGun_Hit(OverPierce, 300, false, false);
	log.SetMainGun_Hit(NonPierce, 80, false, false);
	// Four hits are logged, yet the page counts three of eight shots. The damage of all four still
	// adds up: 5000 + 300 + 80 + 40, and with 1200 of fire that makes 6,620.
	log.SetMainGun_Hit(NonPierce, 40, false, true);
	log.SetMainGun_FireCount();
	log.SetMainGun_FireDamage(1200);
	log.SetSecondaryGun_Hit(Pierce, 70, false);
	log.SetSecondaryGun_Hit(NonPierce, 9, false);
	for(int tube = 0; tube < 3; tube++)
		log.SetTorpedo_Shoot(4000);
	log.SetTorpedo_Hit(3500, false);
	log.SetTorpedo_FloodCount();
	log.SetTorpedo_FloodDamage(600);
	log.SetAAGun_Hit(true, 55);
	log.SetAAGun_Hit(false, 11);
	// With the 100 of the debuff on both sides, 800 came in and 600 was taken. The missing 200 is
	// the 25% blocked.
	log.SetHull_Hit(700, 500);
	log.SetHull_Debuff(100, 100);
	log.SetAircraft_Capacity(20);
	// Telling the capacity twice must not add it up: with one loss the page reads 1 / 19, not 1 /
	// 39.
	log.SetAircraft_Capacity(20);
	log.SetAircraft_Loss();
	log.SetAircraft_Sorty();
	log.SetAircraft_Sorty();
	log.SetAircraft_Fighter_Damage(true, 33);
	log.SetAircraft_TorpedoBomber_Damage(2000);
	log.SetAircraft_DiveBomber_Damage(1000);
	log.SetDepthCharge_Shoot();
	log.SetDepthCharge_Hit(true, 444);
	return log;
}

} // namespace

TEST(BattleFigures, EachPageShowsWhatTheLogWasTold)
{
	Delivered delivered;
	delivered.Player.OptionData.m_Language = "Eng";
	const struct {
		Page page;
		std::vector<int> bars;
		Texts values;
	} cases[] = {{Page::MainGun, {5000, 300, 120}, {"1,200 (1)", "3 / 8 (37.50%)", "6,620"}},
	             {Page::Torpedo, {3500}, {"600 (1)", "1 / 3 (33.33%)", "4,100"}},
	             {Page::SecondaryGun, {70, 0, 9}, {"2 / 8 (25.00%)", "79"}},
	             {Page::AAGun, {66}, {"1"}},
	             {Page::Hull, {500, 100}, {"800 (25% blocked)", "600"}},
	             {Page::FlightDeck, {33, 2000, 1000}, {"1 / 19", "2", "3,033"}},
	             {Page::DepthCharge, {444}, {"1 / 1 (100.00%)", "1"}}};
	for(const auto &each : cases) {
		const ResultFigures figures(BusyLog(), each.page);
		EXPECT_EQ(Amounts(figures), each.bars) << int(each.page);
		EXPECT_EQ(figures.Values, each.values);
	}

	BattleLog log;
	// Without a shot there is no rate to work out, so a bare 0 stands where the ratio would be.
	EXPECT_EQ(ResultFigures(log, Page::MainGun).Values, (Texts{"0 (0)", "0", "0"}));
	EXPECT_EQ(ResultFigures(log, Page::Hull).Values, (Texts{"0", "0"}));
	log.SetHull_Hit(1000, 1500);
	// More damage than came in turns the wording round: (1500 - 1000) / 1000 is 50% more.
	EXPECT_EQ(ResultFigures(log, Page::Hull).Values[0], "1,000 (50% more)");
	EXPECT_EQ(DamageShare(300, 1200), "300 (25%)");
	EXPECT_EQ(DamageShare(0, 0), "0 (0%)");
}

TEST(BattleFigures, TheTotalIsDamageToShipsAndKeepsItsFirstValue)
{
	BattleLog idle;
	// A total of zero isn't kept, so asking too early does no harm: the next hit still counts.
	EXPECT_EQ(idle.GetTotalDamage(), 0);
	idle.SetTorpedo_Hit(300, false);
	EXPECT_EQ(idle.GetTotalDamage(), 300);

	BattleLog log = BusyLog();
	// The sum is 14243. Of the aircraft it takes the two bombers' 3000 without the fighters' 33,
	// and the 66 of the AA guns is left out too.
	constexpr int kTotal = 6620 + 4100 + 79 + 3000 + 444;
	EXPECT_EQ(log.GetTotalDamage(), kTotal);
	log.SetTorpedo_Hit(300, false);
	EXPECT_EQ(log.GetTotalDamage(), kTotal);
	// A copy doesn't take over the kept total but adds up anew, so the late torpedo shows here.
	EXPECT_EQ(BattleLog(log).GetTotalDamage(), kTotal + 300);
}

TEST(BattleFigures, TheClockWritesThePartsAskedFor)
{
	EXPECT_EQ(UtilControl_Time::TimerText(3700, true, true, true, false), "01:01:40");
	// Seconds are cut off, not rounded: 754.6 is 12 minutes and 34.6 seconds, written as 34.
	EXPECT_EQ(UtilControl_Time::TimerText(754.6f, true, true, true, false), "00:12:34");
	// Without the hours, the minutes run on past 59.
	EXPECT_EQ(UtilControl_Time::TimerText(6000, false, true, true, false), "100:00");
	// The last flag adds hundredths, so 59.5 ends in 59:50.
	EXPECT_EQ(UtilControl_Time::TimerText(59.5f, false, true, true, true), "00:59:50");
}
