// A layout becomes a battle: islands and minefields, the groups of ships and extras, the carriers' squadrons, and
// the water on which ships plan their way.

#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/level_scenery.h"
#include "battle/control/manager_game.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/hits/sea_mine.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/manager_bundle_data.h"
#include "core/models/model_library.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/core/layers.h"
#include "engine/data/format.h"
#include "engine/physics/navigation.h"

namespace {

using Members = std::vector<Handle<UnitControl_Ship>>;

constexpr Vec3 kParkingPlace{-100, 100000, 0}; // of aircraft that wait for their launch
// Scale in y given to the walls that are put up for the bake.
constexpr float kSupportHeight = 30;

// --- Models. A missing one gives none.

Obj NewModel(const std::string &bundle, const std::string &name)
{
	const Obj original = Manager_BundleData::Instance()->GetGameObject(bundle, name);
	return original ? Clone(original) : nullptr;
}

Obj GetObject_Ship(const O_CalculateShip &calculateShip)
{
	const O_ShipSpecStatus &spec = *calculateShip.m_ShipSpecStatus;
	std::string model = spec.ObjectResourceIndex;
	// A paint replaces the model only if the ship has an owner's record, wears something other
	// than "Default" and the paint is found in the table. Otherwise the model of the specification
	// stays.
	if(const Ref<PossessionShip> &owned = calculateShip.m_PossessionShip; owned && owned->EquipCamouflage != "Default")
		if(const Ref<CamouflageStatus> &paint = FindIndex(Tables().CamouflageStatusList, owned->EquipCamouflage))
			model = paint->ShipResourceIndex;
	// The bundle is worked out from the final name, so the paint has to be settled first. Ships
	// without the Dictionary flag come from the common bundle.
	return NewModel(spec.Dictionary ? ShipBundleOf(model) : "object_npc", model);
}

Obj GetObject_Extra(const O_ShipSpecStatus &specStatus, bool destroy)
{
	// The wreck shares the name of the intact model with "_Die" added, so both have to be in the
	// bundle under matching names.
	return NewModel("object_npc", specStatus.ObjectResourceIndex + (destroy ? "_Die" : ""));
}

int SquadronSize(const O_FlightDeckSpec &deck, const std::string &category)
{
	// The first three sizes depend on the carrier's deck, the others are fixed: a deck with a
	// FighterSquadron of 4 gives 4 for "F", while "SC" gives 2 on each carrier.
	const std::pair<std::string_view, int> sizes[] = {{"F", deck.FighterSquadron},
	                                                  {"T", deck.TorpedoBomberSquadron},
	                                                  {"D", deck.DiveBomberSquadron},
	                                                  {"FB", 1},
	                                                  {"SC", 2},
	                                                  {"AGR", 2}};
	for(auto [kind, size] : sizes)
		if(kind == category)
			return size;
	// An unknown category makes a squadron without members.
	return 0;
}

// The length is tested first, so a slot beyond the end of the list counts as free.
bool IsTaken(const FleetData &fleet, size_t slot) { return slot < fleet.ShipList.size() && fleet.ShipList[slot].size() >= 2; }

Vec3 PlaceInFormation(const FleetData &fleet, size_t slot)
{
	// at() throws if the position lists are shorter than the slot asks for.
	return Manager_Game::FormationPoint(fleet.ShipPosition_X.at(slot), fleet.ShipPosition_Y.at(slot));
}

// Fills the controller's lists. A unit's, group's or squadron's number is the size of its list when it is made.
class LevelBuilder {
public:
	explicit LevelBuilder(Manager_Game &game) : m_Game(game), m_Level(game.m_LevelStatus), m_Battle(game.BattleInfo()) {}

	void SetLevelEnvironment();
	void SetLevelSeaMine();
	void SetLevelShip();
	void SetLevelExtra();
	void SetLevelAircraft();

private:
	void GetObject_EnvironmentSuport();

	void BeginGroup(const Ref<StageLevel_GroupInfo> &entry, std::string name);
	Ref<LegionUnitGroupInfo> EndGroup();
	void AddFleetShips();
	void AddOwnFleet();
	void AddLevelShips();
	void AddPicturedFleet(const PvpFleetInfo &fleet, const FortressSide *onMap);
	Ref<O_CalculateShip> CalculateMember(size_t member) const;
	UnitControl_Ship &AddSlot();
	void AddEmptySlot();
	UnitControl_Ship &AddUnit(Ref<O_CalculateShip> calculation, Vec3 point, Vec3 forward, Obj body);
	UnitControl &AddShip(const Ref<O_CalculateShip> &calculation, Vec3 point);

	void AddSquadron(UnitControl_Ship &carrier, const O_AircraftSpecStatus &aircraft, size_t number);

	int GroupNumber() const { return int(m_Game.m_GroupInfo.size()); }
	// Only AddUnit lengthens this list. Empty and lost slots therefore use up no number.
	int UnitNumber() const { return int(m_Game.m_StageLevelUnit.size()); }

	Manager_Game &m_Game;
	const StageLevelStatus &m_Level;
	BattleInfo_Ingame &m_Battle;

	// The group that is being built.
	Ref<StageLevel_GroupInfo> m_Entry;
	// AddSlot clones the ships under this root, and AddShip takes its heading from it.
	Obj m_Root;
	// Filled in slot order by AddSlot and emptied by EndGroup, so one group has to be ended before
	// the next begins.
	Members m_Members;
};

// --- The sea

void LevelBuilder::SetLevelEnvironment()
{
	SetLevelSky(m_Level.Index);
	const StageLevel_EnvironmentInfo &pieces = m_Level.EnvironmentInfo;
	const Obj root = NewObject("EnvironmentRoot");
	for(size_t i = 0; i < pieces.Index.size(); i++) {
		const Obj piece = NewModel("object_environment", pieces.Index[i]);
		if(!piece)
			return;
		piece->SetParent(root);
		piece->SetPose(pieces.Position.at(i), pieces.Rotation.at(i));
		piece->SetLocalScale(pieces.Scale.at(i));
	}
	NameIslands(m_Level, *root);
	GetObject_EnvironmentSuport();
}

// Only the bake sees these walls.
void LevelBuilder::GetObject_EnvironmentSuport()
{
	m_Game.OBJ_EnvironmentSuport = BuildEnvironmentSuport(m_Level);
	// Only y is replaced; the length and width that the walls were built with stay.
	if(m_Game.OBJ_EnvironmentSuport)
		for(const Obj &wall : m_Game.OBJ_EnvironmentSuport->Children())
			wall->SetLocalScale({wall->GetLocalScale().x, kSupportHeight, wall->GetLocalScale().z});
}

void LevelBuilder::SetLevelSeaMine()
{
	const StageLevel_SeaMineInfo &fields = m_Level.SeaMineInfo;
	for(size_t i = 0; i < fields.Position.size(); i++) {
		const Obj field = Clone(m_Game.m_SeaMine);
		// The field gets its place, heading and size before it is switched on.
		field->Get<UnitControl_SeaMine>()->Init(fields.Position[i], fields.Forward.at(i), fields.Scale.at(i));
		field->SetActive(true);
	}
}

// --- Groups

void LevelBuilder::SetLevelShip()
{
	for(const Ref<StageLevel_GroupInfo> &entry : m_Level.FleetInfo) {
		const bool isAlly = entry->Legion == Legion::Ally;
		// Entries passed over here get no number, so the group numbers keep matching the places in
		// m_GroupInfo.
		if(entry->Legion == Legion::Neutral || (isAlly && !entry->Controlable && m_Battle.BattleType == BattleType::PVE))
			continue;
		BeginGroup(entry, (isAlly ? "AllyFleet_" : "EnemyFleet_") + Format(GroupNumber(), "00"));
		AddFleetShips();
		const Ref<LegionUnitGroupInfo> group = EndGroup();
		// These shortcuts point to groups that m_GroupInfo holds as well. If several entries fit,
		// the last one stays.
		if(isAlly && entry->Controlable)
			m_Game.m_GroupInfo_AllyMain = group;
		else if(!isAlly && entry->ObjectiveType == StageLevel_ObjectiveType::DestroyCount)
			m_Game.m_GroupInfo_EnemyMain = group;
	}
}

void LevelBuilder::AddFleetShips()
{
	const bool isAlly = m_Entry->Legion == Legion::Ally;
	// A side from the fortress map goes before the other sources. After it an ally is either the
	// player's own fleet or the layout's ships, and an enemy either the ranked opponent or the
	// layout's ships.
	if(const FortressSide *side = isAlly ? m_Battle.BattlePVE_Ally : m_Battle.BattlePVE_Enemy)
		return AddPicturedFleet(side->FleetInfo, side);
	if(isAlly)
		return m_Entry->Controlable ? AddOwnFleet() : AddLevelShips();
	if(m_Battle.BattlePVP)
		return AddPicturedFleet(*m_Battle.BattlePVP, nullptr);
	// Only in the very first battle does the enemy keep formation.
	if(!m_Battle.IsFirstTutorialFront())
		m_Entry->LeaderNum = -1;
	// With LeaderNum at -1 the group finds no leader when EndGroup forms it, and ships that would
	// have joined the fleet get the Auto control type.
	AddLevelShips();
}

void LevelBuilder::AddOwnFleet()
{
	const FleetData &fleet = *m_Battle.FleetData;
	for(size_t slot = 0; slot < fleet.ShipList.size(); slot++) {
		// A slot without a ship still takes its place in the group, because SetGroupResult later
		// writes the hit points back by that place.
		if(!IsTaken(fleet, slot) || !m_Battle.FleetShipList[slot]) {
			AddEmptySlot();
			continue;
		}
		const auto calculation = std::make_shared<O_CalculateShip>();
		calculation->SetGameData(int(slot), m_Game.ScaleFactor());
		const int hitPoints = m_Battle.GetFleetHP(int(slot), calculation->m_ShipSpecStatus->Hull.Survivability);
		// A ship lost earlier keeps her slot and her calculation but gets no model. She is not
		// added to m_StageLevelUnit either, so no squadrons are built for her.
		if(hitPoints == 0) {
			AddSlot().Init(Legion::Ally, GroupNumber(), UnitNumber(), calculation);
			continue;
		}
		// A custom level brings its own positions, one for each slot; otherwise they come from the
		// formation the player has set.
		UnitControl &unit =
		        AddShip(calculation, m_Battle.LevelCustom ? m_Entry->MemberPosition.at(slot) : PlaceInFormation(fleet, slot));
		// She enters with the hit points she has left, not with her full number.
		unit.SetSurvivabilityOrigin(hitPoints);
		unit.SetUnitControlable();
	}
}

void LevelBuilder::AddLevelShips()
{
	// Needs a position for each member, as at() throws on a shorter list.
	for(size_t member = 0; member < m_Entry->Member.size(); member++)
		AddShip(CalculateMember(member), m_Entry->MemberPosition.at(member));
}

// A ranked opponent's fleet, or one from the fortress map, which brings its losses and its damage along.
void LevelBuilder::AddPicturedFleet(const PvpFleetInfo &fleet, const FortressSide *onMap)
{
	// Gives the ship that really takes part in a slot, or none if she is lost, the slot is free or
	// her Index is not in the table of specifications.
	auto sailing = [&](size_t slot) -> Ref<PossessionShip> {
		// Without a map nobody counts as lost. With one, a slot beyond the end of Live does.
		const bool isLost = onMap && (slot >= onMap->Live.size() || !onMap->Live[slot]);
		const Ref<PossessionShip> ship = isLost || !IsTaken(fleet.FleetData, slot) ? nullptr : fleet.GetShip(int(slot));
		return ship && FindIndex(Tables().ShipSpecStatusList, ship->Index) ? ship : nullptr;
	};
	// The whole fleet is gathered before the first ship is built, since the synergies are counted
	// over the ships that sail and then go into each one's calculation.
	Records<PossessionShip> ships;
	for(size_t slot = 0; slot < fleet.ShipInfo.size(); slot++)
		ships.push_back(sailing(slot));
	std::vector<std::string> synergies;
	std::vector<int> stacks;
	CountSynergies(ships, synergies, stacks);

	for(size_t slot = 0; slot < ships.size(); slot++) {
		if(!ships[slot]) {
			AddEmptySlot();
			continue;
		}
		// Has to happen before EndGroup, where the group reads LeaderNum. If the flagship does not
		// sail, the layout's number stays.
		if(ships[slot]->InstanceId == fleet.FleetData.FlagShipID)
			m_Entry->LeaderNum = int(slot);
		const auto calculation = std::make_shared<O_CalculateShip>();
		calculation->SetGameData(fleet, int(slot), synergies, stacks, m_Game.ScaleFactor());
		UnitControl &unit = AddShip(calculation, PlaceInFormation(fleet.FleetData, slot));
		// A rate of 0.001 on 400 hit points gives 0.4, which rounds to 0 and is then raised to 1.
		if(onMap) // whoever is afloat on the map has a hit point left
			unit.SetSurvivabilityOrigin(std::max(RoundToInt(onMap->SurvivabilityRate * float(unit.SurvivabilityMax)), 1));
		if(m_Entry->Legion == Legion::Ally)
			unit.SetUnitControlable();
	}
}

void LevelBuilder::SetLevelExtra()
{
	for(size_t i = 0; i < m_Level.ExtraInfo.size(); i++) {
		const Ref<StageLevel_GroupInfo> &entry = m_Level.ExtraInfo[i];
		if(entry->Member.empty())
			continue;
		// The name carries the entry's place in ExtraInfo, not the group's number, which goes on
		// counting after the fleets.
		BeginGroup(entry, std::string(EnumName(entry->Legion)) + " Extra_" + Format(i, "00"));
		for(size_t member = 0; member < entry->Member.size(); member++) {
			const Ref<O_CalculateShip> calculation = CalculateMember(member);
			const O_ShipSpecStatus &spec = *calculation->m_ShipSpecStatus;
			// Extras each have their own heading, whereas ships take that of the root. The wreck
			// is handed over now, next to the intact body.
			AddUnit(calculation, entry->MemberPosition.at(member), entry->MemberForward.at(member), GetObject_Extra(spec, false))
			        .SetUnitBodyDestroy(GetObject_Extra(spec, true));
		}
		EndGroup();
	}
}

void LevelBuilder::BeginGroup(const Ref<StageLevel_GroupInfo> &entry, std::string name)
{
	m_Entry = entry;
	m_Root = NewObject(std::move(name));
	m_Root->SetPose(entry->RootPoint, LookRotation(entry->RootForward));
	// Set on the template that AddSlot clones, so it has to come before the group's first ship.
	// Everything that is not allied, neutral extras included, goes to the enemy's layer.
	m_Game.m_Ship->Layer = LayerNumber(entry->Legion == Legion::Ally ? "AllyShip" : "EnemyShip");
}

// The group may hold its members in reserve, so they are shown before it is formed.
Ref<LegionUnitGroupInfo> LevelBuilder::EndGroup()
{
	for(const UnitControl_Ship *ship : m_Members)
		ship->GetObject().SetActive(ship->m_SlotStatus == ShipSlotStatus::Play);
	// The exchange hands the members over and leaves the list empty for the next group. Only now
	// does GroupNumber rise, so the ships built until here carry this group's place in the list.
	return m_Game.m_GroupInfo.emplace_back(std::make_shared<LegionUnitGroupInfo>(m_Entry, std::exchange(m_Members, {})));
}

Ref<O_CalculateShip> LevelBuilder::CalculateMember(size_t member) const
{
	auto calculation = std::make_shared<O_CalculateShip>();
	calculation->SetGameData(m_Entry->Member[member], m_Entry->Level, m_Entry->SurvivabilityRate, m_Entry->DamageRate,
	                         m_Game.ScaleFactor());
	return calculation;
}

UnitControl_Ship &LevelBuilder::AddSlot()
{
	// The order of the calls decides the slots: the first ship added is slot 0.
	return *m_Members.emplace_back(Clone(m_Game.m_Ship, m_Root)->Get<UnitControl_Ship>());
}

// Uses the shorter Init, without calculation, place or body.
void LevelBuilder::AddEmptySlot() { AddSlot().Init(m_Entry->Legion, GroupNumber(), UnitNumber()); }

UnitControl_Ship &LevelBuilder::AddUnit(Ref<O_CalculateShip> calculation, Vec3 point, Vec3 forward, Obj body)
{
	UnitControl_Ship &ship = AddSlot();
	// Init must come before the push below: the number is the list's size at this moment and so
	// becomes the unit's own index.
	ship.Init(m_Entry->Legion, GroupNumber(), UnitNumber(), point, forward, std::move(calculation), body);
	m_Game.m_StageLevelUnit.push_back(ship.m_UnitControl);
	return ship;
}

UnitControl &LevelBuilder::AddShip(const Ref<O_CalculateShip> &calculation, Vec3 point)
{
	return *AddUnit(calculation, point, m_Root->Forward(), GetObject_Ship(*calculation)).m_UnitControl;
}

// --- Squadrons

void LevelBuilder::SetLevelAircraft()
{
	for(const Ref<UnitControl> &unit : m_Game.m_StageLevelUnit) {
		UnitControl_Ship &carrier = *unit->UC_Ship;
		// Sunk ships and those without a usable flight deck have no squadrons to launch.
		if(unit->Survivability == 0 || !carrier.m_SpecStatus->FlightDeck.UseCheck)
			continue;
		const Records<O_AircraftSpecStatus> &squadrons = carrier.m_CalculateShip->m_SquadronSpecStatus;
		for(size_t number = 0; number < squadrons.size(); number++)
			AddSquadron(carrier, *squadrons[number], number);
	}
}

void LevelBuilder::AddSquadron(UnitControl_Ship &carrier, const O_AircraftSpecStatus &aircraft, size_t number)
{
	const Obj root = NewObject(std::string(EnumName(carrier.m_Legion)) + "_" + carrier.m_SpecStatus->Name + "_" +
	                           aircraft.Category + "_" + Format(number, "00"));
	std::vector<Handle<UnitControl_Aircraft>> members;
	// A size of 0 skips the loop, but the squadron is still listed and given to the carrier.
	for(int position = 0; position < SquadronSize(carrier.m_SpecStatus->FlightDeck, aircraft.Category); position++) {
		const Obj plane = Clone(m_Game.m_Plane, root);
		plane->SetActive(true);
		members.push_back(plane->Get<UnitControl_Aircraft>());
		// The squadron's number is the size of m_GroupSquadron before the push below, hence its
		// later place there. It must be read before that push, as the planes are made first.
		members.back()->Init(carrier.m_Legion, 0, position, int(m_Game.m_GroupSquadron.size()), position, aircraft, kParkingPlace,
		                     Euler(0, 90, 0), NewModel("object_aircraft_ally", aircraft.ObjectResourceIndex), &carrier);
	}
	m_Game.m_GroupSquadron.push_back(std::make_shared<LegionAircraftSquadronInfo>(carrier, std::move(members)));
	// The carrier gets a plain pointer, while m_GroupSquadron owns the squadron. As the list holds
	// shared pointers, its growth does not move the squadron itself.
	carrier.SetSquadron(m_Game.m_GroupSquadron.back().get());
}

} // namespace

// Extras are numbered after the ships, and squadrons need their carriers.
void Manager_Game::BuildLevel()
{
	// The builder keeps references to the controller and its layout, so it lives only as long as
	// this call.
	LevelBuilder builder(*this);
	builder.SetLevelEnvironment();
	builder.SetLevelSeaMine();
	builder.SetLevelShip();
	builder.SetLevelExtra();
	builder.SetLevelAircraft();
}

Vec3 Manager_Game::FormationPoint(int axisForward, int axisRight)
{
	// One step on either axis is 10 units, and forward 3 with right 4 is the origin. Forward 4
	// with right 2 gives x = 20 - 40 = -20 and z = 40 - 30 = 10.
	return {float(axisRight * 10 - 40), 0, float(axisForward * 10 - 30)};
}

void Manager_Game::SetGrid() { Find("TacticsGrid")->SetActive(false); }

Routine Manager_Game::SetNavMesh()
{
	// Looked up on the first call and kept for later ones.
	if(!m_NavMeshSurface)
		m_NavMeshSurface = Find<NavigationSurface>("NavMeshSurface");
	// The support walls have to be active at this point, or the water they close off would be
	// baked as open.
	m_NavMeshSurface->Bake();
	co_await NextFrame();
	// Agents are set up a frame after the bake, and only for units of type Ship that are still
	// afloat.
	for(const Ref<UnitControl> &unit : m_StageLevelUnit)
		if(unit->UnitType == UnitType::Ship && unit->Survivability != 0)
			unit->UC_Ship->SetNavMeshAgent();
	co_await NextFrame();
	// The walls have done their work in the bake and are switched off, not destroyed. Layouts
	// without walls have nothing to hide.
	if(OBJ_EnvironmentSuport)
		OBJ_EnvironmentSuport->SetActive(false);
}
