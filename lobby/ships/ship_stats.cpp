/*
 * Draws a calculated ship: six scores as a radar chart and as bars, and the long table of her
 * specs. Static tables pair the name of a UI element with the member it shows, so a few loops fill
 * them. Ship_DetailStatusSetting builds a StatTableWriter, which reads each row from the ship and
 * from a base, and ShowDifference writes the gap between them, as it does for the bars.
 */
#include "lobby/ships/ship_stats.h"

#include "core/helpers/static_function.h"
#include "core/kit/radar_chart.h"
#include "engine/data/format.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"
#include "lobby/equipment/item_lines.h"
#include "specs/calculate_ship.h"

namespace {

// The raw sign decides, so a gain too small for the format still reads "(+0)" in green.
void ShowDifference(Text &text, double difference, const char *format, const char *suffix, bool isShown)
{
	// A loss brings its minus sign from Format, so the plus is added for a gain alone: 1.5 with
	// "0.#" and "%" reads "(+1.5%)", and -1.5 reads "(-1.5%)". A difference of exactly 0 leaves
	// the text empty.
	std::string amount = Format(difference, format) + suffix;
	text.SetText(!isShown || difference == 0 ? "" : difference > 0 ? "(+" + amount + ")" : "(" + amount + ")");
	text.SetColor(difference > 0 ? StaticFunction::Green : StaticFunction::Orange);
}

// --- The six scores, in the order of the chart's axes.

constexpr float kFullScore = 100;
constexpr float kCardRadarSize = 60;

constexpr std::pair<const char *, int O_CalculateShip::*> kScores[] = {
        {"Image_Durability", &O_CalculateShip::m_DurabilityScore}, {"Image_Gun", &O_CalculateShip::m_GunScore},
        {"Image_Torpedo", &O_CalculateShip::m_TorpedoScore},       {"Image_AA", &O_CalculateShip::m_AAScore},
        {"Image_Aircraft", &O_CalculateShip::m_AircraftScore},     {"Image_Speed", &O_CalculateShip::m_SpeedScore}};

// --- The table.

struct Row {
	const char *name;
	double (*read)(const O_ShipSpecStatus &ship);
	const char *format = "n0";
	const char *suffix = "";
};

// Of a list with an entry for each kind of gun, the first.
double Shown(double value) { return value; }
// Overload resolution picks between this and the plain number above, so READ takes a stat of
// either shape. An empty list reads 0 instead of touching front().
template<class T>
double Shown(const std::vector<T> &values)
{
	return values.empty() ? 0 : values.front();
}

// A macro because the argument is a member path such as Hull.Deception, which a function couldn't
// take.
#define READ(Stat) [](const O_ShipSpecStatus &ship) { return Shown(ship.Stat); }

const Row kHull[] = {{"Text_Survivavility", READ(Hull.Survivability)},
                     {"Text_Maneuverability", READ(Hull.Maneuverability)},
                     {"Text_Deception", READ(Hull.Deception)},
                     {"Text_TurretArmor", READ(Hull.TurretArmor)},
                     {"Text_BeltArmor", READ(Hull.BeltArmor)},
                     {"Text_DeckArmor", READ(Hull.DeckArmor)},
                     {"Text_TorpedoDefense", READ(Hull.TorpedoDefense), "0.#", "%"},
                     {"Text_FireResistance", READ(Hull.FireResistance), "0.#", "%"},
                     {"Text_FloodResistance", READ(Hull.FloodResistance), "0.#", "%"},
                     {"Text_DamageControl", READ(Hull.DamageControlPerSec), "0.#", "% /s"}};
const Row kFlightDeck[] = {{"Text_HangarCapacity", READ(FlightDeck.HangarCapacity)},
                           {"Text_AirControlCapacity", READ(FlightDeck.AirControlCapacity)},
                           {"Text_SquadronSize", READ(FlightDeck.FighterSquadron)},
                           {"Text_LaunchPerMin", READ(FlightDeck.LaunchPerMin), "0.##"},
                           {"Text_ReplenishmentPerMin", READ(FlightDeck.RearmamentPerMin), "0.##"},
                           {"Text_FighterSquadron", READ(FlightDeck.FighterSquadron)},
                           {"Text_TorpedoBomberSquadron", READ(FlightDeck.TorpedoBomberSquadron)},
                           {"Text_DiveBomberSquadron", READ(FlightDeck.DiveBomberSquadron)}};
const Row kMainGun[] = {{"Text_Damage", READ(MainGun.Damage)},
                        {"Text_Penetration", READ(MainGun.Penetration)},
                        {"Text_RoundPerMin", READ(MainGun.RoundPerMin), "0.##"},
                        {"Text_Range", READ(MainGun.Range), "0.##"},
                        {"Text_Precision", READ(MainGun.Precision), "0.#"},
                        {"Text_MaxFallAngle", READ(MainGun.MaxFallAngle), "0.#", "°"},
                        {"Text_TraverseSpeed", READ(MainGun.RotationSpeed), "0.#", "° /s"},
                        {"Text_FireChance", READ(MainGun.FireChance), "0.#", "%"}};
const Row kSecondaryGun[] = {{"Text_Damage", READ(SecondaryGun.Damage)},
                             {"Text_Penetration", READ(SecondaryGun.Penetration)},
                             {"Text_RoundPerMin", READ(SecondaryGun.RoundPerMin), "0.##"},
                             {"Text_Range", READ(SecondaryGun.Range), "0.##"},
                             {"Text_Accuracy", READ(SecondaryGun.Accuracy), "0.#", "%"}};
const Row kAAGun[] = {{"Text_Damage", READ(AAGun.Damage)},
                      {"Text_RoundPerMin", READ(AAGun.RoundPerMin), "0.##"},
                      {"Text_Range", READ(AAGun.Range), "0.##"},
                      {"Text_Accuracy", READ(AAGun.Accuracy), "0.#", "%"}};
// Torpedo speed goes through TorpedoKnots inside its reader, so value and base are both converted
// before they are subtracted.
const Row kTorpedo[] = {
        {"Text_Damage", READ(Torpedo.Damage)},
        {"Text_RoundPerMin", READ(Torpedo.RoundPerMin), "0.##"},
        {"Text_Range", READ(Torpedo.Range), "0.##"},
        {"Text_TorpedoSpeed", [](const O_ShipSpecStatus &ship) { return TorpedoKnots(Shown(ship.Torpedo.TorpedoSpeed)); }},
        {"Text_FloodChance", READ(Torpedo.FloodChance), "0.#", "%"}};
const Row kDepthCharge[] = {{"Text_Damage", READ(DepthCharge.Damage)},
                            {"Text_RoundPerMin", READ(DepthCharge.RoundPerMin), "0.##"},
                            {"Text_Range", READ(DepthCharge.Range), "0.##"}};

#undef READ

// Holds references, so it must not outlive the table and the two specs it was made from;
// Ship_DetailStatusSetting keeps it for one call.
struct StatTableWriter {
	const Object &table;
	const O_ShipSpecStatus &base, &ship;
	bool isUpValue;

	// A weapon that she doesn't carry reads 0 throughout.
	void Write(const char *path, std::span<const Row> rows, bool isCarried = true) const
	{
		Obj group = table.Find(path);
		for(const Row &row : rows) {
			Obj line = group->Find(row.name);
			double value = isCarried ? row.read(ship) : 0;
			line->Find<Text>("Text_Value")->SetText(Format(value, row.format) + row.suffix);
			// The base is read even when the weapon isn't carried: against a base of 120 the
			// difference would be 0 - 120, shown as a loss, so isCarried has to hide it.
			ShowDifference(*line->Find<Text>("Text_UpValue"), value - row.read(base), row.format, row.suffix,
			               isUpValue && isCarried);
		}
	}

	// Without main guns the others move up into their place.
	void WriteArmament() const
	{
		// The tops are those of a block without main guns. With them everything moves down by
		// kMainGunHeight: the secondary guns from 103 to 535, the AA guns from 397 to 829, while
		// the block grows from 657 to 1089.
		constexpr float kIndent = 16, kSecondaryTop = 103, kAATop = 397, kMainGunHeight = 432;
		constexpr Vec2 kSize{576, 657};
		Write("Group_Armament/Group_MainGun", kMainGun, ship.MainGun.UseCheck);
		Write("Group_Armament/Group_SecondaryGun", kSecondaryGun, ship.SecondaryGun.UseCheck);
		Write("Group_Armament/Group_AAGun", kAAGun, ship.AAGun.UseCheck);

		Obj block = table.Find("Group_Armament");
		float room = ship.MainGun.UseCheck ? kMainGunHeight : 0;
		block->Find<Text>("Group_MainGun/Text_Value")->SetText(ship.MainGun.Info);
		block->Find("Group_MainGun")->SetActive(ship.MainGun.UseCheck);
		block->Layout()->SetSizeDelta(kSize + Vec2(0, room));
		block->Find("Group_SecondaryGun")->SetLocalPosition({kIndent, -kSecondaryTop - room, 0});
		block->Find("Group_AAGun")->SetLocalPosition({kIndent, -kAATop - room, 0});
	}
};

} // namespace

void RaderChartRefresh(Obj chart, float RadarSize, const O_CalculateShip &ship)
{
	std::vector<float> values;
	for(auto [bar, score] : kScores)
		values.push_back(float(ship.*score) / kFullScore);
	DrawRadarChart(*chart->Get<MeshGraphic>(), RadarSize, values);
}

void ShowScoreBars(Obj group, const O_CalculateShip &ship, const O_CalculateShip *base)
{
	for(auto [name, score] : kScores) {
		Obj bar = group->Find(name);
		// Without a base the ship is her own base, so the difference is 0 and its text stays
		// empty. With a score of 70 over a base of 55, Image_FG fills to 0.55, Image_Up to 0.7,
		// and the texts read 70 and (+15).
		int value = ship.*score, bare = base ? base->*score : value;
		bar->Find<Image>("Image_FG")->SetFill(float(bare) / kFullScore);
		bar->Find<Image>("Image_Up")->SetFill(base ? float(value) / kFullScore : 0);
		bar->Find<Text>("Text_Value")->SetText(Format(value, "n0"));
		ShowDifference(*bar->Find<Text>("Text_UpValue"), value - bare, "n0", "", true);
	}
}

void ShowShipScores(Obj card, const O_CalculateShip &ship)
{
	RaderChartRefresh(card->Find("RadarMesh"), kCardRadarSize, ship);
	ShowScoreBars(card, ship);
}

// Both calculations must have their m_ShipSpecStatus, which is dereferenced without a test. Parent
// has to sit directly below the object with the ScrollRect.
void Ship_DetailStatusSetting(Obj Parent, const O_CalculateShip &BaseSpec, const O_CalculateShip &CurrentShip, bool isUpValue)
{
	const O_ShipSpecStatus &ship = *CurrentShip.m_ShipSpecStatus;
	StatTableWriter writer{*Parent, *BaseSpec.m_ShipSpecStatus, ship, isUpValue};
	// A carrier has the torpedo block hidden even if her spec carries torpedoes. Depth charges
	// have no test of their own and go with the torpedoes.
	bool isCarrier = ship.Category == "CV", hasTorpedoes = !isCarrier && ship.Torpedo.UseCheck;

	// Stops a scroll that is still running, which would otherwise carry on over the new numbers.
	Parent->GetParent()->Get<ScrollRect>()->SetVelocity(Vec2(0));
	writer.Write("Group_Hull", kHull);
	// A group that will be hidden isn't written and keeps its old texts, so it must be filled
	// again before it is shown.
	if(isCarrier)
		writer.Write("Group_FlightDeck", kFlightDeck);
	Parent->Find("Group_FlightDeck")->SetActive(isCarrier);
	writer.WriteArmament();
	if(hasTorpedoes) {
		Parent->Find<Text>("Group_Exclusive/Group_Torpedo/Text_Value")->SetText(ship.Torpedo.Info);
		writer.Write("Group_Exclusive/Group_Torpedo", kTorpedo);
		writer.Write("Group_Exclusive/Group_DepthCharge", kDepthCharge);
	}
	Parent->Find("Group_Exclusive")->SetActive(hasTorpedoes);
}
