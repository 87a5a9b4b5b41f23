/*
 * Walks the tables and writes down each rule that a row breaks. Run goes from one group of tables
 * to the next; the method for each group sets m_Where to the row in hand, and Expect puts that
 * name in front of the faults it adds to m_Faults. A broken rule does not end the walk, so one run
 * can report many. Units are read once more from the raw JSON, because loading leaves out the
 * unreleased ones; the rest comes from the loaded GameTables. The texts must be among these
 * already, since names are looked up there.
 */
#include "specs/check_tables.h"

#include <set>

#include "core/records/lookup.h"
#include "engine/data/json.h"
#include "specs/aircraft_spec.h"
#include "specs/equipment_spec.h"
#include "specs/ship_spec.h"

namespace {

// Bonuses asks each consumable for at least this many values; more are allowed.
constexpr int kLabLevels = 10;

// Keeps references to both arguments and must not outlive them. It is good for a single Run, which
// moves the faults out.
class Checker {
public:
	Checker(const OrderedMap<std::string> &titleData, const GameTables &tables) : m_TitleData(titleData), m_Tables(tables) {}
	std::vector<std::string> Run();

private:
	// Reads a table straight from its JSON, past the filters of loading. A missing table gives an
	// empty list and no fault, so a loop over it has nothing to check.
	template<class T>
	std::vector<T> Rows(const char *key) const
	{
		const std::string *text = m_TitleData.Find(key);
		return text ? FromJson<std::vector<T>>(*text, key) : std::vector<T>();
	}

	// Records and returns, so one row can add several faults. With m_Where at "stage 3" and no
	// fleet for the player, the line reads "stage 3: fleets of the player: 0".
	void Expect(bool holds, const char *fault, const std::string &detail = "")
	{
		if(!holds)
			m_Faults.push_back(m_Where + ": " + fault + " " + detail);
	}
	// A row with this key is enough; whether each language has words in it is not looked at.
	void Text(const std::string &key)
	{
		Expect(FindBy(m_Tables.LocalizingDataList, &LocalizingData::Key, key) != nullptr, "no text", key);
	}
	// An empty key is looked up like any other, so where a key is optional the caller tests for
	// that first.
	template<class T>
	void Leads(const Records<T> &table, const std::string &key, const char *name)
	{
		Expect(FindIndex(table, key) != nullptr, name, key);
	}
	// Longer lists pass; only one shorter than `length` is a fault. For a length of 3, lists of 3,
	// 4 and 2 give a single fault, because of the 2.
	template<class... Lists>
	void SameLength(size_t length, const char *name, const Lists &...lists)
	{
		Expect(((lists.size() >= length) && ...), "too short lists of", name);
	}
	void Stat(const std::string &category, const std::string &type);
	template<class Guns>
	void Fires(const Guns &guns, const char *name);

	void Unit(const UnitSpecStatus &unit);
	void Ships();
	void Aircraft();
	void Equipment();
	void People();
	void Bonuses();
	void Growth();
	void Routes(const Records<O_BattleFront_Path> &route);
	void Modes();
	void Stages();

	const OrderedMap<std::string> &m_TitleData;
	const GameTables &m_Tables;
	std::string m_Where;
	std::vector<std::string> m_Faults;
};

bool IsOneOf(std::string_view word, std::initializer_list<std::string_view> words)
{
	return std::find(words.begin(), words.end(), word) != words.end();
}

// Name and type must match within the same block: a type that only another block has does not
// count.
bool IsStat(StatBlocks blocks, std::string_view category, std::string_view type)
{
	return std::any_of(blocks.begin(), blocks.end(),
	                   [&](const StatBlock &block) { return block.name == category && FindStat(block.stats, type); });
}

// A bonus names its target by category and type. Fields of ships and aircraft are found through
// their stat blocks, so a new field there is known here at once, while a new kind of reward or
// experience has to be added to the words below. A field of either kind of unit passes, whoever
// carries the bonus.
void Checker::Stat(const std::string &category, const std::string &type)
{
	bool reward = category == "Reward" && IsOneOf(type, {"WarshipEXP", "CrewEXP", "Gold", "Prium", "Lenium", "WreckChance"});
	bool experience = category == "EXP" && IsOneOf(type, {"WarshipEXP", "CrewEXP", "All"});
	Expect(reward || experience || IsStat(O_ShipSpecStatus::Blocks(), category, type) ||
	               IsStat(O_AircraftSpecStatus::Blocks(), category, type),
	       "unknown stat", category + "." + type);
}

// --- Units

template<class Guns>
void Checker::Fires(const Guns &guns, const char *name)
{
	SameLength(guns.Size.size(), name, guns.Barrel, guns.Turret, guns.RoundPerMin, guns.EffectResourceIndex, guns.Damage,
	           guns.DamageIncrease);
	// A size of 0 marks an empty slot, whose other numbers don't matter. Sizes of 0 and 406 ask
	// nothing of the first slot, but barrels, turrets, rate of fire and damage above zero of the
	// second.
	for(size_t i = 0; i < std::min(guns.Size.size(), guns.Damage.size()); i++)
		Expect(guns.Size[i] == 0 || (guns.Barrel[i] > 0 && guns.Turret[i] > 0 && guns.RoundPerMin[i] > 0 && guns.Damage[i] > 0),
		       "no fire from its", name);
}

// Fires covers the lists that main guns, secondary guns and torpedoes have in common; the lists
// that only one of them has are compared here, again with its Size as the measure.
void Checker::Unit(const UnitSpecStatus &unit)
{
	Text(unit.NameIndex);
	Text(unit.DescriptionIndex);
	Fires(unit.MainGun, "main guns");
	Fires(unit.SecondaryGun, "secondary guns");
	Fires(unit.Torpedo, "torpedoes");
	const MainGunSpec &main = unit.MainGun;
	SameLength(main.Size.size(), "main guns", main.TurretAngle, main.ResourceIndex, main.Penetration, main.PenetrationIncrease,
	           main.PenetrationRate, main.FuseRate, main.Precision, main.MaxFallAngle);
	const SecondaryGunSpec &second = unit.SecondaryGun;
	SameLength(second.Size.size(), "secondary guns", second.Penetration, second.PenetrationIncrease, second.FuseRate,
	           second.Accuracy);
	const TorpedoSpec &torpedo = unit.Torpedo;
	SameLength(torpedo.Size.size(), "torpedoes", torpedo.ShootAngle, torpedo.ResourceIndex, torpedo.Range, torpedo.TorpedoSpeed);
	for(const auto *effects : {&main.EffectResourceIndex, &second.EffectResourceIndex, &torpedo.EffectResourceIndex})
		for(const std::string &effect : *effects)
			Leads(m_Tables.UnitEffect, effect, "no effect");
	// A range of 0 means that the unit has no such weapon; its rate and damage are then not looked
	// at.
	Expect(unit.AAGun.Range == 0 || (unit.AAGun.RoundPerMin > 0 && unit.AAGun.Damage > 0), "anti-air guns can't fire");
	Expect(unit.DepthCharge.Range == 0 || (unit.DepthCharge.RoundPerMin > 0 && unit.DepthCharge.Damage > 0),
	       "depth charges can't fire");
}

void Checker::Ships()
{
	std::set<std::string> seen;
	// The raw rows hold ships and aircraft alike, unreleased ones too, so Unit serves both and
	// Aircraft needs to add only what concerns squadrons.
	for(const UnitSpecStatus &unit : Rows<UnitSpecStatus>("UnitSpecStatus")) {
		m_Where = unit.Index;
		// insert tells whether the index was new, so the fault names the second and later rows of
		// an index, not the first.
		Expect(seen.insert(unit.Index).second, "stands twice");
		Unit(unit);
	}
	// These are the loaded copies, released ships only; an unreleased one may still lack its
	// synergy or its aircraft.
	for(const auto &ship : m_Tables.ShipSpecStatusList) {
		m_Where = ship->Index;
		Expect(ship->GetUnitType() != UnitType::None, "is of no known class");
		Expect(ship->Hull.Survivability > 0, "sinks at once");
		if(!ship->SynergyIndex.empty())
			Leads(m_Tables.SynergyStatusList, ship->SynergyIndex, "no synergy");
		for(const std::string &aircraft : ship->FlightDeck.Aircraft)
			Leads(m_Tables.AircraftSpecStatusList, aircraft, "no aircraft");
		Expect(!ship->FlightDeck.UseCheck || !ship->FlightDeck.Aircraft.empty(), "carries no aircraft");
	}
}

void Checker::Aircraft()
{
	for(const auto &aircraft : m_Tables.AircraftSpecStatusList) {
		m_Where = aircraft->Index;
		// A squadron is levelled twice: below that, nothing would be left of it on a ship of level 1.
		constexpr int kLeast = 92;
		Expect(aircraft->Fuselage.Survivability >= kLeast, "falls from the sky at level 1");
		// Zero damage means that the weapon is absent. A damage of 50 is a fault, being under
		// kLeast, but still counts as armed, so it is reported once and not twice.
		bool armed = false;
		for(int damage : {aircraft->Fighter.Damage, aircraft->TorpedoBomber.Damage, aircraft->DiveBomber.Damage}) {
			Expect(damage == 0 || damage >= kLeast, "does no damage at level 1");
			armed = armed || damage > 0;
		}
		// Category "SC" is the one that may fly without any weapon.
		Expect(armed || aircraft->Category == "SC", "is unarmed");
		Expect(!aircraft->Fighter.UseCheck || aircraft->Fighter.RoundPerMin > 0, "guns can't fire");
	}
}

// --- What ships carry and who sails them

void Checker::Equipment()
{
	for(const auto &part : m_Tables.PartStatusList) {
		m_Where = part->Index;
		Text(part->NameIndex);
		Text(part->DescriptionIndex);
		// Armor passes in two spellings; taking one away would report the parts that use it.
		Expect(IsOneOf(part->EquipmentType, {"MainGun", "SecondaryGun", "AAGun", "Torpedo", "Armor", "Aromr", "Module"}),
		       "is of no known kind");
		// Entry i of each list belongs to effect i. O_PartStatus::SetValue relies on this when it
		// reads IncreaseValue by the index of Value.
		SameLength(part->Category.size(), "effects", part->Type, part->Calculate, part->Value, part->IncreaseValue);
		for(size_t i = 0; i < part->Category.size(); i++)
			Stat(part->Category[i], part->Type[i]);
	}
	for(const auto &module : m_Tables.ModernizationStatusList) {
		m_Where = module->Index;
		Text(module->NameIndex);
		Stat(module->Category, module->Type);
		Expect(module->Grade.size() >= 5, "lacks grades");
	}
	// The three lists share one row type, as LoadPaint sorts them out of a single table. Bonus,
	// ship and material are each optional: an empty key stands for none and is passed over.
	for(const auto *list : {&m_Tables.CamouflageStatusList, &m_Tables.FlagStatusList, &m_Tables.SignalStatusList})
		for(const auto &paint : *list) {
			m_Where = paint->Index;
			Text(paint->NameIndex);
			if(!paint->Category.empty())
				Stat(paint->Category, paint->Type);
			if(!paint->ShipIndex.empty())
				Leads(m_Tables.ShipSpecStatusList, paint->ShipIndex, "no ship");
			if(!paint->ResourceIndex.empty())
				Leads(m_Tables.MaterialStatusList, paint->ResourceIndex, "no material");
		}
}

void Checker::People()
{
	for(const auto &crew : m_Tables.CrewStatusList) {
		m_Where = crew->Index;
		Text(crew->NameIndex);
		Text(crew->DescriptionIndex);
		SameLength(crew->SkillCategory.size(), "skills", crew->SkillName, crew->SkillResource, crew->SkillDescription,
		           crew->SkillType, crew->SkillCalculate, crew->SkillValue, crew->SkillTermCategory, crew->SkillTermType,
		           crew->SkillTermValue);
		for(size_t i = 0; i < crew->SkillCategory.size(); i++) {
			Text(crew->SkillName[i]);
			Text(crew->SkillDescription[i]);
			Stat(crew->SkillCategory[i], crew->SkillType[i]);
			// With a term value of 0 the term's category and type are not checked and may stay
			// empty.
			if(crew->SkillTermValue[i] != 0)
				Stat(crew->SkillTermCategory[i], crew->SkillTermType[i]);
		}
	}
	for(const auto &commander : m_Tables.CommanderStatusList) {
		m_Where = commander->Index;
		Text(commander->Name);
		Text(commander->Background);
		Leads(m_Tables.MaterialStatusList, commander->UnlockResource, "no material");
		// Exactly four, one for each entry of kCommanderSkills; the lists compared below may be
		// longer.
		Expect(commander->SkillTargetLine.size() == 4, "has not four skills");
		SameLength(4, "skills", commander->SkillName, commander->SkillResource, commander->SkillDescription,
		           commander->SkillTargetLine, commander->SkillTarget, commander->SkillCategory, commander->SkillType,
		           commander->SkillCalculateType, commander->SkillValue, commander->SkillTerm, commander->SkillTermTarget);
		for(size_t i = 0; i < commander->SkillTargetLine.size(); i++) {
			Text(commander->SkillName[i]);
			Text(commander->SkillDescription[i]);
			Stat(commander->SkillCategory[i], commander->SkillType[i]);
			// The empty word is allowed here and in the two checks that follow, so a skill may
			// leave its line, target or term open.
			Expect(IsOneOf(commander->SkillTargetLine[i], {"", "Front", "Mid", "Back"}),
			       "a skill is for no part of the formation");
			Expect(IsOneOf(commander->SkillTarget[i], {"", "AL", "BB", "CL", "DD", "CV", "UA", "FG", "AA", "FA", "TB", "DB"}),
			       "a skill is for nobody");
			Expect(IsOneOf(commander->SkillTerm[i], {"", "AL", "FG", "EL", "ED"}), "a skill counts nothing known");
		}
	}
}

void Checker::Bonuses()
{
	for(const auto &synergy : m_Tables.SynergyStatusList) {
		m_Where = synergy->Index;
		Text(synergy->NameIndex);
		Text(synergy->DescriptionIndex);
		Stat(synergy->Category, synergy->Type);
		Expect(synergy->Value.size() >= 3, "lacks steps");
	}
	// The count concerns the table as a whole, so the table's name stands in for a row until the
	// loop sets one.
	m_Where = "ConsumableStatus";
	Expect(m_Tables.ConsumableStatusList.size() <= 20, "more than the laboratory can show");
	for(const auto &consumable : m_Tables.ConsumableStatusList) {
		m_Where = consumable->Index;
		Text(consumable->Name);
		Text(consumable->Description);
		Leads(m_Tables.MaterialStatusList, consumable->Index, "no material");
		Stat(consumable->MainType, consumable->SubType);
		Expect(consumable->Value.size() >= kLabLevels, "lacks levels");
	}
	for(const auto &research : m_Tables.WarEffortStatusList) {
		m_Where = research->Index;
		Text(research->NameIndex);
		Text(research->Description);
		if(!research->Category.empty())
			Stat(research->Category, research->Type);
	}
	m_Where = "BuildingStatus";
	// Each branch lists keys by tier. A branch that is empty or holds only its filler gives no
	// fault, as the inner loop doesn't run.
	const WarEffort &tree = m_Tables.BuildingStatus.NavalCommandStatus.WarEffort;
	for(const auto *branch : {&tree.Policy, &tree.Strategy, &tree.Technology})
		for(size_t tier = 1; tier < branch->size(); tier++) // entry 0 is a filler
			Leads(m_Tables.WarEffortStatusList, (*branch)[tier], "no war effort");
}

void Checker::Growth()
{
	m_Where = "ExpTable";
	const std::vector<int> &ships = m_Tables.ExpTable.Ship;
	// PossessionShip::LevelUp takes the level itself as the index, so 100 levels need 101 entries,
	// with entry 0 unused.
	Expect(ships.size() == 101, "ships need entries up to 100");
	// Entry 0 is the price at proficiency 9 and entry 91 the one at 100.
	Expect(m_Tables.ExpTable.Crew.size() == 92, "crews need 92 entries, from proficiency 9");
	// Skips entry 0, but moves by nothing when the list is empty, where a step forward would pass
	// the end. A price of 0 or less would hold a ship at that level for good, since LevelUp stops
	// there.
	Expect(std::all_of(ships.begin() + !ships.empty(), ships.end(), [](int step) { return step > 0; }), "a level costs nothing");
	m_Where = "TacticsStatus";
	// This one key must exist, whatever other tactics the table holds.
	Leads(m_Tables.TacticsStatusList, "Tactic_100", "no tactic");
	for(const auto &tactic : m_Tables.TacticsStatusList) {
		m_Where = tactic->Index;
		Expect(IsOneOf(tactic->Category, {"Warship", "Squadron"}), "is for nobody");
		Text(tactic->Name);
		Text(tactic->Description);
	}
}

// --- Modes and their battles

void Checker::Routes(const Records<O_BattleFront_Path> &route)
{
	// The test for an empty route has to come first, because back() needs an element. The
	// destination must be the last node, not just one of them.
	Expect(!route.empty() && route.back()->Type == "Destination", "a route has no destination");
	for(size_t i = 0; i < route.size(); i++) {
		// NextNumber is compared with the length of the route, which makes sense only while each
		// node's number is also its place, counted from 0.
		Expect(route[i]->Number == int(i), "a node's number is not its place");
		for(int next : route[i]->NextNumber)
			Expect(next < int(route.size()), "a node leads off the route");
		if(!route[i]->Level.empty())
			Leads(m_Tables.StageLevelStatusList, route[i]->Level, "no stage");
		if(!route[i]->MissionText.empty())
			Text(route[i]->MissionText);
	}
}

void Checker::Modes()
{
	for(const auto &front : m_Tables.BattleFrontList) {
		m_Where = front->Index;
		Text(front->Name);
		Text(front->Description);
		Text(front->Objective);
		// All three routes are required, as Routes reports an empty one.
		for(const auto *route : {&front->NormalPath, &front->HardPath, &front->ImpossiblePath})
			Routes(*route);
	}
	for(const auto *list : {&m_Tables.BattleDailyList, &m_Tables.BattleBermudaList})
		for(const auto &mission : *list) {
			m_Where = mission->Index;
			Text(mission->Name);
			Text(mission->Description);
			// Both lists have the same row type, so the address of the list tells which one is
			// being walked. Only daily missions must have three basic and three bonus rewards.
			Expect(list == &m_Tables.BattleBermudaList ||
			               (mission->DailyReward.Basic.size() == 3 && mission->DailyReward.Bonus.size() == 3),
			       "pays for fewer than three objectives");
		}
	for(const auto &escort : m_Tables.BattleEscortList) {
		m_Where = escort->Index;
		// An escort names its stage by the Stage field, unlike the nodes of a route, which go
		// through Leads.
		Expect(FindBy(m_Tables.StageLevelStatusList, &StageLevelStatus::Stage, escort->Level) != nullptr, "no stage",
		       escort->Level);
	}
}

void Checker::Stages()
{
	for(const auto &stage : m_Tables.StageLevelStatusList) {
		m_Where = "stage " + stage->Index;
		int own = 0, decisive = 0;
		for(const auto *groups : {&stage->FleetInfo, &stage->ExtraInfo})
			for(const auto &group : *groups) {
				// A true condition adds 1. Both lists of groups count together, so the player's
				// fleet may stand in either, but only once.
				own += group->Controlable && group->Legion == Legion::Ally;
				decisive += group->ObjectiveAlarm;
				SameLength(group->Member.size(), "members", group->MemberPosition, group->MemberForward);
				// A group without members fails too when its leader is 0, as 0 is not below 0.
				Expect(group->LeaderNum < int(group->Member.size()), "a group's leader is not in it");
				for(const std::string &member : group->Member)
					Leads(m_Tables.ShipSpecStatusList, member, "no ship");
			}
		Expect(own == 1, "fleets of the player:", std::to_string(own));
		Expect(decisive > 0, "nothing decides the battle");
		const StageLevel_EnvironmentInfo &scenery = stage->EnvironmentInfo;
		SameLength(scenery.Index.size(), "scenery", scenery.Position, scenery.Rotation, scenery.Scale);
		// Mines have no index of their own, so their positions set the length.
		SameLength(stage->SeaMineInfo.Position.size(), "sea mines", stage->SeaMineInfo.Forward, stage->SeaMineInfo.Scale);
	}
}

// Each step sets m_Where for itself and needs nothing from the others; the order decides only how
// the faults are sorted.
std::vector<std::string> Checker::Run()
{
	Ships();
	Aircraft();
	Equipment();
	People();
	Bonuses();
	Growth();
	Modes();
	Stages();
	// A member is not moved out by a plain return, which would copy the list.
	return std::move(m_Faults);
}

} // namespace

std::vector<std::string> CheckTables(const OrderedMap<std::string> &titleData, const GameTables &tables)
{
	return Checker(titleData, tables).Run();
}
