/*
 * Works out the final numbers of a ship and its squadrons from the catalogue and whatever improves
 * them. Each public SetData or SetGameData picks the ship, its place and its Sources; the sources
 * become lines in ten layers, the layers are applied to levelled copies of the catalogue entries,
 * and the battle score is taken from the result. Conversion of the ship to scene units comes last,
 * after the score. Enemies take a shorter path with rates in place of layers. SetShipSpec_Ingame
 * later reuses the stored layers on a fresh specification.
 */
#include "specs/calculate_ship.h"

#include "core/records/empty_slot.h"
#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "specs/surroundings.h"
#include "specs/values.h"

// What a context hands to the calculation. Whatever it leaves out adds nothing.
struct O_CalculateShip::Sources {
	// Sources owns little: these pointers lead to tables, player records or a snapshot, which must
	// outlive the calculation.
	std::vector<const O_AircraftSpecStatus *> squadrons; // catalogue entries
	std::vector<const PossessionPart *> parts;
	std::vector<const PossessionCrew *> crews;
	std::vector<const ModernizationData *> modules;
	// Owns what modules points to when modules are drawn at random. Moving a Sources keeps those
	// pointers good; a copy's would still lead into the original.
	std::vector<ModernizationData> trialModules;
	const std::vector<std::string> *warEfforts = nullptr, *consumables = nullptr, *synergies = nullptr;
	// Run parallel to consumables and synergies, so they must be set whenever those are.
	const std::vector<int> *consumableLevels = nullptr, *synergyStacks = nullptr;
	const CommanderData *commander = nullptr;
	std::optional<float> squadronScale; // squadrons enter a scene before they are buffed
};

namespace {

// Three researches help only in the mode that they are about, in port as in battle.
bool CountsInThisMode(const std::string &warEffort)
{
	const BattleInfo_Fleet *battle = HeldBattle();
	// Without a held battle the mode is None, so none of the three researches counts.
	BattleType mode = battle ? battle->BattleType : BattleType::None;
	if(warEffort == kPrizeLaw || warEffort == kWarCouncil)
		return mode == BattleType::BattleFront;
	if(warEffort == kConvoySchool)
		return mode == BattleType::Escort;
	return true;
}

// A lone ship wears nothing. What every ship has from the yard stands in the tables without an effect, and changes nothing.
void SetPaint(O_ModuleValue &layer, const std::vector<Ref<CamouflageStatus>> &table, const std::string &index)
{
	if(const auto &row = FindIndex(table, index))
		layer.SetData(*row);
}

// Up to two modules of the third grade, each with up to two more lines.
std::vector<ModernizationData> RandomModules()
{
	constexpr int kMost = 2, kGrade = 3;
	const auto &table = Tables().ModernizationStatusList;
	auto draw = [&]() -> const ModernizationStatus & { return *table[size_t(random::Range(0, int(table.size())))]; };
	// The upper bound is exclusive, so this gives 0 to 2 modules. An empty table gives none, which
	// keeps draw from indexing into it.
	std::vector<ModernizationData> modules(table.empty() ? 0 : size_t(random::Range(0, kMost + 1)));
	// Drawn once: all modules of this call have the same number of options.
	int options = random::Range(0, kMost + 1);
	for(ModernizationData &module : modules) {
		module.Index = draw().Index;
		module.isLock = true;
		module.Grade = kGrade;
		for(int i = 0; i < options; i++) {
			const ModernizationStatus &row = draw();
			// The option carries its own copy of category, type and value, since O_ModuleValue
			// reads options without a table lookup. Draws are independent, so the same row can
			// come up twice.
			module.ModList.push_back(std::make_shared<ModernizationModData>(
			        ModernizationModData{true, kGrade, row.Category, row.Type, row.ValueType, Nearest(row.Grade, kGrade - 1)}));
		}
	}
	return modules;
}

// Blocks with a Size list hold one damage for each kind of gun, and all of them are scaled. The
// others hold a single number, scaled only if the weapon is in use. Results are rounded to whole
// numbers: 120 at factor 0.8 becomes 96.
template<class Block>
void ScaleDamage(Block &block, float factor)
{
	if constexpr(requires { block.Size; })
		for(int &damage : block.Damage)
			damage = RoundToInt(factor * float(damage));
	else if(block.UseCheck)
		block.Damage = RoundToInt(factor * float(block.Damage));
}

// A strained hull protects less and its weapons hit weaker; how much it can take stays.
void StrainHull(O_ShipSpecStatus &spec, float factor)
{
	for(int *armor : {&spec.Hull.BeltArmor, &spec.Hull.DeckArmor, &spec.Hull.TurretArmor})
		*armor = RoundToInt(factor * float(*armor));
	ScaleDamage(spec.MainGun, factor);
	ScaleDamage(spec.SecondaryGun, factor);
	ScaleDamage(spec.Torpedo, factor);
	ScaleDamage(spec.AAGun, factor);
	ScaleDamage(spec.DepthCharge, factor);
}

// The two overloads let ApplyLayer treat ships and aircraft alike. Being the leader means nothing
// to aircraft.
bool Fits(const O_ModuleValue::BuffData &line, const O_ShipSpecStatus &spec, bool leader)
{
	return line.GetBuffTargetCheck(spec, leader);
}
bool Fits(const O_ModuleValue::BuffData &line, const O_AircraftSpecStatus &spec, bool) { return line.GetBuffTargetCheck(spec); }

} // namespace

// The order here is the order in which layers are applied, and it matters: a crew line's strength
// is read from the stats as the earlier layers left them. Two lines of 10% give 20% within one
// layer, but 21% when spread over two.
const std::array<O_CalculateShip::Layer, 10> O_CalculateShip::kLayers = {{
        {"Part", &O_CalculateShip::mv_Part},
        {"Camouflage", &O_CalculateShip::mv_Camouflage},
        {"NationalFlag", &O_CalculateShip::mv_NationalFlag},
        {"SignalFlag", &O_CalculateShip::mv_SignalFlag},
        {"WarEffort", &O_CalculateShip::mv_WarEffort},
        {"Modernization", &O_CalculateShip::mv_Modernization},
        {"Consumable", &O_CalculateShip::mv_Consumable},
        {"Crew", &O_CalculateShip::mv_Crew},
        {"Commander", &O_CalculateShip::mv_Commander},
        {"Synergy", &O_CalculateShip::mv_Synerge},
}};

// The copy gets its own ship and squadron numbers but shares the PossessionShip. The lines of the
// layers are not taken along, so they have to be built again before SetShipSpec_Ingame can apply
// them to the copy.
O_CalculateShip::O_CalculateShip(const O_CalculateShip &origin)
    : m_PossessionShip(origin.m_PossessionShip), m_Leader(origin.m_Leader), m_LineX(origin.m_LineX), m_LineY(origin.m_LineY),
      m_CompletenessFactor(origin.m_CompletenessFactor), m_BattleScore(origin.m_BattleScore),
      m_DurabilityScore(origin.m_DurabilityScore), m_GunScore(origin.m_GunScore), m_SpeedScore(origin.m_SpeedScore),
      m_TorpedoScore(origin.m_TorpedoScore), m_AircraftScore(origin.m_AircraftScore), m_AAScore(origin.m_AAScore)
{
	if(origin.m_ShipSpecStatus)
		m_ShipSpecStatus = std::make_shared<O_ShipSpecStatus>(*origin.m_ShipSpecStatus);
	// Each squadron is duplicated, because sharing the pointers would let changes to one
	// calculation show up in the other.
	for(const auto &squadron : origin.m_SquadronSpecStatus)
		m_SquadronSpecStatus.push_back(std::make_shared<O_AircraftSpecStatus>(*squadron));
}

// Takes only the ship's numbers, in a block of their own. The ship record, place, squadrons and
// scores are left at their defaults.
Ref<O_CalculateShip> O_CalculateShip::Clone() const
{
	auto copy = std::make_shared<O_CalculateShip>();
	if(m_ShipSpecStatus)
		copy->m_ShipSpecStatus = std::make_shared<O_ShipSpecStatus>(*m_ShipSpecStatus);
	return copy;
}

// --- Contexts

void O_CalculateShip::SetData(const Ref<PossessionShip> &possessionShip)
{
	m_PossessionShip = possessionShip;
	// A ship on its own leads no fleet, and column -1 keeps out every line that asks for a part of
	// the formation.
	m_Leader = false;
	m_LineX = m_LineY = -1;
	// OwnedSources reads m_PossessionShip, so the ship has to be set before this call.
	Sources sources = OwnedSources();
	sources.warEfforts = &Player().BuildingData.NavalCommandData.WarEffortList;
	CalculateOwned(sources);
}

void O_CalculateShip::SetData(const FleetData &fleetData, int num, const std::vector<std::string> &consumableIndex,
                              const std::vector<int> &consumableLevel, const std::vector<std::string> &synergyIndex,
                              const std::vector<int> &synergyStack)
{
	// Sets the place but not the ship: m_PossessionShip must already hold the ship that stands in
	// slot num.
	TakePlace(fleetData, num);
	Sources sources = OwnedSources();
	sources.consumables = &consumableIndex;
	sources.consumableLevels = &consumableLevel;
	// A commander who is not found gives null, and SetModuleValue then leaves that layer empty.
	sources.commander = FindIndex(Player().CommanderDataList, fleetData.Commander).get();
	sources.synergies = &synergyIndex;
	sources.synergyStacks = &synergyStack;
	CalculateOwned(sources);
}

void O_CalculateShip::SetGameData(int num, float scaleFactor)
{
	// Needs a held battle, which is used here without a check.
	const BattleInfo_Fleet &battle = *HeldBattle();
	m_PossessionShip = battle.FleetShipList[size_t(num)];
	TakePlace(*battle.FleetData, num);
	Sources sources = OwnedSources();
	sources.warEfforts = &Player().BuildingData.NavalCommandData.WarEffortList;
	sources.consumables = &battle.FleetConsumableList;
	sources.consumableLevels = &battle.FleetConsumableLevel;
	sources.commander = FindIndex(Player().CommanderDataList, battle.FleetData->Commander).get();
	sources.synergies = &battle.FleetSynergyList;
	sources.synergyStacks = &battle.FleetSynergeStack;
	// In a running battle the squadrons follow the battle's own scale; the argument serves them
	// only before that. The ship itself is converted with the argument in both cases.
	sources.squadronScale = RunningBattle() ? RunningBattle()->ScaleFactor() : scaleFactor;
	CalculateOwned(sources);
	// Must follow CalculateOwned, which takes the scores while the ship is still in the tables'
	// units.
	m_ShipSpecStatus->SetGame(scaleFactor);
}

void O_CalculateShip::SetData(const PvpFleetInfo &battlePVP, int num, const std::vector<std::string> &synergeIndex,
                              const std::vector<int> &synergeStack)
{
	CalculateOwned(TakeFromSnapshot(battlePVP, num, synergeIndex, synergeStack));
}

void O_CalculateShip::SetGameData(const PvpFleetInfo &battlePVP, int num, const std::vector<std::string> &synergeIndex,
                                  const std::vector<int> &synergeStack, float scaleFactor)
{
	Sources sources = TakeFromSnapshot(battlePVP, num, synergeIndex, synergeStack);
	sources.squadronScale = scaleFactor;
	CalculateOwned(sources);
	m_ShipSpecStatus->SetGame(scaleFactor);
}

void O_CalculateShip::SetData(const std::string &index, int level, float survivabilityRate, float damageRate, float scaleFactor)
{
	// The squadrons get no scale and stay in the tables' units, although the ship is converted on
	// the next line. SetGameData converts both.
	CalculateEnemy(index, level, survivabilityRate, damageRate, std::nullopt);
	m_ShipSpecStatus->SetGame(scaleFactor);
}

void O_CalculateShip::SetGameData(const std::string &index, int level, float survivabilityRate, float damageRate,
                                  float scaleFactor)
{
	CalculateEnemy(index, level, survivabilityRate, damageRate, scaleFactor);
	m_ShipSpecStatus->SetGame(scaleFactor);
}

// --- Sources

void O_CalculateShip::TakePlace(const FleetData &fleet, int num)
{
	size_t slot = size_t(num);
	// The flagship is recognised by its id, and lines for "FG" depend on this.
	m_Leader = fleet.ShipList[slot] == fleet.FlagShipID;
	m_LineX = fleet.ShipPosition_X[slot];
	m_LineY = fleet.ShipPosition_Y[slot];
}

// Equipment slots mix two kinds of names: an aircraft is named by its catalogue index, a part by
// the id of the player's own copy. The catalogue is asked first, and a name found in neither adds
// nothing.
O_CalculateShip::Sources O_CalculateShip::OwnedSources() const
{
	Sources sources;
	const PlayerRecords &player = Player();
	// The search for what an empty slot holds would go through all that the player owns.
	for(const std::string &equip : m_PossessionShip->EquipList)
		if(equip == kEmptySlot)
			continue;
		else if(const auto &aircraft = FindIndex(Tables().AircraftSpecStatusList, equip))
			sources.squadrons.push_back(aircraft.get());
		else if(const auto &part = FindInstance(player.PartList, equip))
			sources.parts.push_back(part.get());
	for(const std::string &id : m_PossessionShip->CrewList)
		if(const auto &crew = id == kEmptySlot ? nullptr : FindInstance(player.CrewList, id))
			sources.crews.push_back(crew.get());
	// The random modules take the place of the owned ones instead of joining them.
	if(TestModernization) {
		sources.trialModules = RandomModules();
		// The pointers are taken once the list is complete, since adding to it afterwards could
		// move the modules away from them.
		for(const ModernizationData &module : sources.trialModules)
			sources.modules.push_back(&module);
		return sources;
	}
	for(const std::string &id : m_PossessionShip->ModernizationList)
		if(const auto &module = id.empty() ? nullptr : FindInstance(player.ModernizationList, id))
			sources.modules.push_back(module.get());
	return sources;
}

// A snapshot brings its owner's parts and crews along, because the ship may be another player's.
O_CalculateShip::Sources O_CalculateShip::TakeFromSnapshot(const PvpFleetInfo &fleet, int num,
                                                           const std::vector<std::string> &synergies,
                                                           const std::vector<int> &stacks)
{
	Sources sources;
	const PvpShipInfo &ship = *fleet.ShipInfo[size_t(num)];
	m_PossessionShip = ship.ShipData;
	TakePlace(fleet.FleetData, num);
	// A carrier's slots are looked up as aircraft and its PartsData is left aside; other ships use
	// their parts alone.
	if(m_PossessionShip->Category == "CV") {
		for(const std::string &equip : m_PossessionShip->EquipList)
			if(const auto &aircraft = FindIndex(Tables().AircraftSpecStatusList, equip))
				sources.squadrons.push_back(aircraft.get());
	} else {
		for(const auto &part : ship.PartsData)
			if(part)
				sources.parts.push_back(part.get());
	}
	for(const auto &crew : ship.CrewData)
		if(crew)
			sources.crews.push_back(crew.get());
	for(const auto &module : ship.ModernizationData)
		if(module)
			sources.modules.push_back(module.get());
	// The pointers lead into the snapshot and the caller's lists, so both must stay alive until
	// CalculateOwned is done. Synergies are the caller's, while the rest comes from the fleet's
	// owner.
	sources.warEfforts = &fleet.WarEffortList;
	sources.consumables = &fleet.ConsumableList;
	sources.consumableLevels = &fleet.ConsumableLevel;
	sources.commander = &fleet.CommanderData;
	sources.synergies = &synergies;
	sources.synergyStacks = &stacks;
	return sources;
}

void O_CalculateShip::SetModuleValue(const Sources &sources)
{
	// SetData appends, so without this a second calculation would count every bonus twice.
	for(const Layer &layer : kLayers)
		(this->*layer.lines).BuffList.clear();
	const GameTables &tables = Tables();
	for(const PossessionPart *part : sources.parts)
		if(const auto &entry = FindIndex(tables.PartStatusList, part->Index)) {
			// SetValue changes the numbers in place, so it works on a copy and leaves the table's
			// entry as it was.
			O_PartStatus status = *entry;
			status.SetValue(part->Grade, part->Level, part->EnhanceLevel);
			mv_Part.SetData(status);
		}
	SetPaint(mv_Camouflage, tables.CamouflageStatusList, m_PossessionShip->EquipCamouflage);
	SetPaint(mv_NationalFlag, tables.FlagStatusList, m_PossessionShip->EquipFlag);
	SetPaint(mv_SignalFlag, tables.SignalStatusList, m_PossessionShip->EquipSignal);
	// An index that its table does not know is passed over, here as for the other sources.
	if(sources.warEfforts)
		for(const std::string &index : *sources.warEfforts)
			if(const auto &entry = FindIndex(tables.WarEffortStatusList, index); entry && CountsInThisMode(index))
				mv_WarEffort.SetData(*entry);
	for(const ModernizationData *module : sources.modules)
		mv_Modernization.SetData(*module);
	if(sources.consumables)
		for(size_t i = 0; i < sources.consumables->size(); i++)
			if(const auto &entry = FindIndex(tables.ConsumableStatusList, (*sources.consumables)[i]))
				mv_Consumable.SetData(*entry, Nearest(*sources.consumableLevels, int(i)));
	for(const PossessionCrew *crew : sources.crews)
		if(const auto &entry = FindIndex(tables.CrewStatusList, crew->Index)) {
			// A copy again: proficiency belongs to this one crew, not to the table's entry.
			O_CrewStatus status = *entry;
			status.SetProficiency(float(crew->Proficiency));
			mv_Crew.SetData(status);
		}
	if(sources.commander)
		if(const auto &entry = FindIndex(tables.CommanderStatusList, sources.commander->Index))
			mv_Commander.SetData(*entry, sources.commander->Proficiency);
	if(sources.synergies)
		for(size_t i = 0; i < sources.synergies->size(); i++)
			if(const auto &entry = FindIndex(tables.SynergyStatusList, (*sources.synergies)[i]))
				mv_Synerge.SetData(*entry, Nearest(*sources.synergyStacks, int(i)));
}

// --- Calculation

void O_CalculateShip::CalculateOwned(const Sources &sources)
{
	// The order is fixed. SetShipSpec uses the factor, ApplyLayers needs both lines and ship,
	// MakeSquadron reads the ship's grade, and the score reads ship and squadrons.
	m_CompletenessFactor = StaticFunction::GetCompletenessFactor(m_PossessionShip->Completeness);
	SetModuleValue(sources);
	SetShipSpec(m_PossessionShip->Index, m_PossessionShip->Level);
	ApplyLayers(*m_ShipSpecStatus);
	m_SquadronSpecStatus.clear();
	for(const O_AircraftSpecStatus *entry : sources.squadrons)
		m_SquadronSpecStatus.push_back(MakeSquadron(*entry, sources.squadronScale));
	SetBattleScore(m_PossessionShip->Level);
}

void O_CalculateShip::CalculateEnemy(const std::string &index, int level, float survivabilityRate, float damageRate,
                                     std::optional<float> squadronScale)
{
	// Enemies have no record of their own, but the later steps read level and grade from one, so
	// one is made without an id.
	m_PossessionShip = std::make_shared<PossessionShip>("", index, level);
	m_Leader = false;
	m_LineX = m_LineY = -1;
	m_CompletenessFactor = 1;
	// With all layers empty, ApplyLayers inside MakeSquadron changes nothing, even if this object
	// held a player's ship before.
	for(const Layer &layer : kLayers)
		(this->*layer.lines).BuffList.clear();
	SetShipSpec(index, level);
	O_ShipSpecStatus &spec = *m_ShipSpecStatus;
	spec.Hull.Survivability = RoundToInt(float(spec.Hull.Survivability) * survivabilityRate);
	// The damage rate reaches guns, secondary guns and torpedoes. Anti-aircraft guns, depth
	// charges and aircraft keep their levelled values.
	ScaleDamage(spec.MainGun, damageRate);
	ScaleDamage(spec.SecondaryGun, damageRate);
	ScaleDamage(spec.Torpedo, damageRate);

	// The deck carries the types that its table names, in turn, until air control is busy.
	m_SquadronSpecStatus.clear();
	if(spec.FlightDeck.UseCheck)
		for(const std::string &aircraft : spec.FlightDeck.Aircraft)
			if(const auto &entry = FindIndex(Tables().AircraftSpecStatusList, aircraft))
				m_SquadronSpecStatus.push_back(MakeSquadron(*entry, squadronScale));
	// The number of different types found. At 0 the loop is skipped, since there would be nothing
	// to copy.
	size_t types = m_SquadronSpecStatus.size();
	// Each new squadron copies the one that stands as many places back as there are types. With
	// types A and B and a capacity of 5 the deck holds A, B, A, B, A. If the table names more
	// types than the capacity, all of them stay.
	while(types > 0 && int(m_SquadronSpecStatus.size()) < spec.FlightDeck.AirControlCapacity)
		m_SquadronSpecStatus.push_back(
		        std::make_shared<O_AircraftSpecStatus>(*m_SquadronSpecStatus[m_SquadronSpecStatus.size() - types]));
	SetBattleScore(level);
}

void O_CalculateShip::SetShipSpec(const std::string &index, int level)
{
	const auto &entry = FindIndex(Tables().ShipSpecStatusList, index);
	if(!entry)
		LogError("No ship specification " + index);
	// An unknown index leaves an empty specification instead of null, so the steps that follow can
	// still read it. A known one is copied, because levelling and buffs write into it.
	m_ShipSpecStatus = entry ? std::make_shared<O_ShipSpecStatus>(*entry) : std::make_shared<O_ShipSpecStatus>();
	m_ShipSpecStatus->SetLevelCompletenessValue(level, m_CompletenessFactor);
}

// Squadrons are levelled twice, once by the ship's own grade and once by its type's: the tables count on it.
Ref<O_AircraftSpecStatus> O_CalculateShip::MakeSquadron(const O_AircraftSpecStatus &entry, std::optional<float> sceneScale) const
{
	// The level, scale and buffs all go into this copy; the catalogue entry serves every squadron
	// of its type.
	auto squadron = std::make_shared<O_AircraftSpecStatus>(entry);
	squadron->SetLevelValue(m_PossessionShip->Level, m_PossessionShip->Grade);
	// Stands before the layers, so the bonuses work on converted numbers, and between the two
	// levellings, so moving it would change what the second one works on.
	if(sceneScale)
		squadron->SetGame(*sceneScale);
	squadron->SetLevelValue(m_PossessionShip->Level, m_ShipSpecStatus->Grade);
	ApplyLayers(*squadron);
	return squadron;
}

// Starts again from the given origin, so repeated calls do not pile up bonuses. The lines stay as
// the last full calculation built them, but their conditions are asked anew, which lets strengths
// follow the ships sunk or afloat. Squadrons are not rebuilt.
void O_CalculateShip::SetShipSpec_Ingame(const O_ShipSpecStatus &origin)
{
	// Writing in place keeps the pointer the same. If somebody else holds the specification, they
	// keep the old numbers and this object moves on to a new one.
	if(m_ShipSpecStatus.use_count() == 1) // nobody else holds it, and its texts and lists have their room already
		*m_ShipSpecStatus = origin;
	else
		m_ShipSpecStatus = std::make_shared<O_ShipSpecStatus>(origin);
	m_ShipSpecStatus->SetLevelCompletenessValue(m_PossessionShip->Level, m_CompletenessFactor);
	const BattleInfo_Fleet *battle = HeldBattle();
	bool ranked = battle && battle->BattleType == BattleType::PVP;
	// Strain comes before the layers, so bonuses build on the weakened values.
	if(RunningBattle() && !ranked) // ranked battles are fought with sound hulls
		StrainHull(*m_ShipSpecStatus, m_PossessionShip->HullStressDebuff());
	ApplyLayers(*m_ShipSpecStatus);
	SetBattleScore(m_PossessionShip->Level);
}

// Gives the levelled ship without any layer. The result is shared with this object, not copied;
// while the caller holds it, SetShipSpec_Ingame sees a second owner and leaves it alone. Squadrons
// from an earlier calculation stay and still count in the score.
Ref<O_ShipSpecStatus> O_CalculateShip::SetShipSpecOrigin(const std::string &index, int level, int completeness)
{
	m_CompletenessFactor = StaticFunction::GetCompletenessFactor(completeness);
	SetShipSpec(index, level);
	SetBattleScore(level);
	return m_ShipSpecStatus;
}

// A line's value is multiplied by two strengths, and a missing condition counts as 1. A crew line
// of 10 whose stat stands at 100 of 200 gives 5; a commander line of 2 that counts three sunk
// ships gives 6.
template<class Spec>
void O_CalculateShip::ApplyLayer(const Layer &layer, Spec &spec, LayerOrigin &origin) const
{
	// Has to come before the first line, so that this layer's percentages build on what the
	// previous layer left.
	origin.NextLayer();
	for(const O_ModuleValue::BuffData &line : (this->*layer.lines).BuffList)
		if(line.GetBuffLineCheck(m_LineX) && Fits(line, spec, m_Leader))
			spec.SetBuffStatus(line.Category, line.Type, line.CalType,
			                   line.Value * line.GetBuffTermCheck(spec) * line.GetBuffTermCheck(), origin);
}

// The template's body is in this file, so both forms are instantiated here for callers elsewhere.
template void O_CalculateShip::ApplyLayer(const Layer &, O_ShipSpecStatus &, LayerOrigin &) const;
template void O_CalculateShip::ApplyLayer(const Layer &, O_AircraftSpecStatus &, LayerOrigin &) const;

template<class Spec>
void O_CalculateShip::ApplyLayers(Spec &spec) const
{
	thread_local LayerOrigin origin; // keeps its room: a battle comes here five times a second for every ship
	for(const Layer &layer : kLayers)
		ApplyLayer(layer, spec, origin);
}

// Needs the ship's specification and reads the squadrons as they stand, so it runs after the
// layers. The total is a plain sum of the six scores and is not clamped again.
void O_CalculateShip::SetBattleScore(int level)
{
	const O_ShipSpecStatus &spec = *m_ShipSpecStatus;
	m_DurabilityScore = CalBattleScore::Score_Durability(spec);
	m_GunScore = CalBattleScore::Score_Gun(spec);
	m_SpeedScore = CalBattleScore::Score_Speed(spec);
	m_TorpedoScore = CalBattleScore::Score_Torpedo(spec);
	m_AircraftScore = CalBattleScore::Score_Aircraft(spec, m_SquadronSpecStatus);
	m_AAScore = CalBattleScore::Score_AA(spec, level);
	m_BattleScore = m_DurabilityScore + m_GunScore + m_SpeedScore + m_TorpedoScore + m_AircraftScore + m_AAScore;
}
