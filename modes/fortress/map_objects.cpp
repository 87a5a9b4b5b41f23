/*
 * Keeps the fortress map's cells, units, salvos and squadrons in step with each other: who stands
 * where, who sees what, and what a chosen action does. Units and flights each hold a currentCell,
 * and Track moves them between the cells' lists as their position changes, then has the fog worked
 * out anew. An action first goes through SetTurnActionStatus, whose points and ranges the
 * destination searches read; the attack or move then reports to PlayTurnAction. Damage goes to the
 * shared UnitSpecStatus, and HitCheck afterwards takes a beaten unit off the board.
 */
#include "modes/fortress/map_objects.h"

#include "engine/effects/ribbon.h"
#include "modes/fortress/fortress_hud.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/fortress/map_model.h"

using Hexmarch::MyOtherHexagon, Hexmarch::Fortress_Object, Hexmarch::Fortress_Aircraft, Hexmarch::Fortress_Torpedo;
COMPONENT(MyOtherHexagon, SpawnUI, MoveUI, ViewUI)
COMPONENT(Fortress_Object, MovementAnimationSpeed, Icon, Model, Target_Hire, Target_Ally, Target_Enemy, OBJ_Player, OBJ_Enemy,
          OBJ_Newtral)
COMPONENT(Fortress_Aircraft, Icon, Way, HitDistance)
COMPONENT(Fortress_Torpedo, Icon, Way)

namespace Hexmarch {
namespace {

constexpr int kGunReach = 3; // of secondary and anti-aircraft guns
constexpr int kAirReach = 100, kPatrolReach = 3, kRadarSight = 7, kAirportRings = 100;
// Weights for the computer's route search. Entering free water costs 1, occupied water 1 + 2 = 3,
// free land 1000, so land is crossed only where no water route is cheaper.
constexpr float kLandCost = 1000, kOccupiedCost = 2;
constexpr float kRecoilTime = 0.3f, kRepairTime = 3;
constexpr Vec3 kOverChart{0, 0, -0.2f};

template<class T>
void ShowIcons(std::vector<Handle<T>> &objects, bool isSeen)
{
	// Handles of objects that are gone turn empty; they are dropped here so that the loop below
	// may dereference the rest.
	std::erase_if(objects, [](const Handle<T> &object) { return !object; });
	for(const Handle<T> &object : objects)
		object->Icon->GetObject().SetActive(isSeen);
}

// Keeps an object in the list of the cell beneath it. Sight goes from cell to cell, so only a new cell changes the fog.
template<class T>
void Track(T &object, std::vector<Handle<T>> MyOtherHexagon::*list)
{
	auto isIt = [&](const Handle<T> &listed) { return listed.get() == &object; };
	// Off the map there is no cell, and the object stays listed in the last one it had.
	MyOtherHexagon *cell = Fortress().CellAt(object.Position());
	if(!cell || std::ranges::any_of(cell->*list, isIt))
		return;
	// The old list has to be cleaned while currentCell still names the old cell; otherwise the
	// object would stay listed in two cells.
	std::erase_if(object.currentCell->*list, isIt);
	object.currentCell = cell;
	(cell->*list).push_back(&object);
	Fortress().SetDetection();
}

} // namespace

// --- Cells

void MyOtherHexagon::MarkAsReachable() { MoveUI->SetActive(Turn().IsPlayersTurn() && Turn().ActionType == TurnActionType::Move); }

void MyOtherHexagon::MarkAsHighlighted() { Detection(Turn().DetectionNumber); }

void MyOtherHexagon::UnMark()
{
	SpawnUI->SetActive(SpownPoint && Turn().IsDeploying() && !CurrentUnit);
	Detection(Turn().DetectionNumber);
	MoveUI->SetActive(false);
}

bool MyOtherHexagon::Holds(Vec3 point) const
{
	// Tests the box around the hexagon, not its slanted sides: up to 2.65 to the left or right and
	// 2.3 up or down, borders included. Near a corner, two neighbours can therefore both hold the
	// same point.
	const Vec3 centre = Position();
	return std::abs(point.x - centre.x) <= dimensions.x / 2 && std::abs(point.y - centre.y) <= dimensions.y / 2;
}

bool MyOtherHexagon::Detection(int playerNumber)
{
	// Until sight has been worked out for the first time the cell counts as clear, so no fog is
	// drawn.
	const bool isClear = !m_HasDetection || CheckDetection(playerNumber);
	ViewUI->color = kFog.WithAlpha(IsExplored(playerNumber) ? kFogExplored : kFogUnknown);
	ViewUI->SetEnabled(!isClear);
	return isClear;
}

// Present sight is built from nothing each time, while IsView only gains bits, so explored cells
// stay explored. Each side has one bit, shifted by one to make room for the neutral -1: side 0 has
// the value 2, side 1 has 4. Icons follow the side in DetectionNumber, not the owner of the
// sights.
void MyOtherHexagon::CheckDetection(const std::vector<Sight> &sights)
{
	m_HasDetection = true;
	IsDetection = 0;
	for(const Sight &sight : sights)
		if(!CheckDetection(sight.playerNumber) && GetDistance(*sight.from) <= sight.range)
			IsDetection |= Bit(sight.playerNumber);
	IsView |= IsDetection;
	const bool isSeen = CheckDetection(Turn().DetectionNumber);
	ShowIcons(OnUnits, isSeen);
	ShowIcons(OnTorpedos, isSeen);
	ShowIcons(OnAircrafts, isSeen);
}

// --- Units

void Fortress_Object::Init(int unitNumber)
{
	PvpFleetInfo fleet;
	fleet.SetFleet_Bot(CustomUnitLevel, CustomUnit);
	Init(UnitSpecStatus_PVE(PlayerNumber, unitNumber, fleet, CustomUnitType));
	Pattern_PathInit();
}

void Fortress_Object::Init(int playerNumber, int unitNumber, int fleetNum, MapUnitType unitType)
{
	Init(UnitSpecStatus_PVE(playerNumber, unitNumber, PvpFleetInfo(fleetNum), unitType));
}

// Cell must be set before this is called, because the unit lists itself there at once.
// ObjectSetting comes last, as it reads the new status and PlayerNumber.
void Fortress_Object::Init(const UnitSpecStatus_PVE &fleetSpecStatus)
{
	UnitSpecStatus = std::make_shared<UnitSpecStatus_PVE>(fleetSpecStatus);
	PlayerNumber = UnitSpecStatus->PlayerNumber;
	currentCell = &Hex(*Cell);
	currentCell->OnUnits.push_back(this);
	ObjectSetting();
}

// The board's own hit points only serve to take the unit off it: one blow does that.
void Fortress_Object::ObjectSetting()
{
	HitPoints = 1;
	AttackFactor = 2;
	DefenceFactor = 1;
	GetObject().SetName(UnitSpecStatus->GetName());
	Icon->color = LegionColor(PlayerNumber);
	Model->Show(*UnitSpecStatus);
	SetTargetUI("");
	OBJ_Player->SetActive(PlayerNumber == 0);
	OBJ_Enemy->SetActive(PlayerNumber > 0);
	OBJ_Newtral->SetActive(PlayerNumber < 0);
}

void Fortress_Object::OnStep()
{
	// Before Init there is neither a status nor a currentCell, and Track would dereference the
	// missing cell.
	if(UnitSpecStatus && Position() != lastPos)
		Refresh_Cell();
}

void Fortress_Object::Refresh_Cell()
{
	lastPos = Position();
	Track(*this, &MyOtherHexagon::OnUnits);
}

// MovementPoints serves two purposes: path cost for a move, and plain reach for the main gun. With
// a MainGunPoint of 4, the gun action gives 4 movement points, no AttackRange and one action
// point. A torpedo leaves all three at zero, since it is aimed at a point and not at a marked
// cell.
void Fortress_Object::SetTurnActionStatus(TurnActionType actionType)
{
	using enum TurnActionType;
	const UnitSpecStatus_PVE::UnitSpecStatus_Current &status = UnitSpecStatus->CurrentStatus;
	const bool isByAir = actionType == TorpedoBomber || actionType == DiveBomber || actionType == Fighter;
	IsTorpedo = false;
	MovementPoints = float(actionType == Move ? status.MovePoint : actionType == MainGun ? status.MainGunPoint : 0);
	AttackRange = isByAir ? kAirReach : 0;
	ActionPoints = isByAir || actionType == Move || actionType == MainGun ? 1 : 0;
}

void Fortress_Object::SetTargetUI(std::string_view targetType)
{
	const bool isShown = Turn().IsPlayersTurn();
	Target_Hire->SetActive(isShown && targetType == "Hire");
	Target_Ally->SetActive(isShown && targetType == "Ally");
	Target_Enemy->SetActive(isShown && targetType == "Enemy");
}

// --- Moving

bool Fortress_Object::IsCellMovableTo(const Hexmarch::Cell &cell) const
{
	// Only units of the same side block a cell. One held by another side stays open, because
	// moving there makes its unit the turn's target.
	return !Hex(cell).IsLand() && !(cell.CurrentUnit && cell.CurrentUnit->PlayerNumber == PlayerNumber);
}

CellList Fortress_Object::GetAvailableDestinations_Move(const CellList &cells)
{
	// The cell must be in sight now, not merely explored, and the whole path must be affordable:
	// with 3 points a path costing 3 is kept and one costing 4 is dropped.
	return KeepPaths(cells, [&](Hexmarch::Cell &cell, const CellList &path) {
		return &cell != Cell && Hex(cell).CheckDetection(PlayerNumber) && PathCost(path) <= MovementPoints;
	});
}

CellList Fortress_Object::GetAvailableDestinations_MainGun(const CellList &cells)
{
	return KeepPaths(cells, [&](Hexmarch::Cell &cell, const CellList &) {
		// Range is counted straight across the grid, so land or units in between do not shorten
		// it.
		const int distance = Cell->GetDistance(cell);
		return &cell != Cell && Hex(cell).CheckDetection(PlayerNumber) &&
		       (float(distance) <= MovementPoints || distance <= AttackRange);
	});
}

Edges Fortress_Object::GetGraphEdges_Custom(const CellList &cells)
{
	Edges edges;
	for(Hexmarch::Cell *cell : cells)
		for(Hexmarch::Cell *next : cell->GetNeighbours(cells))
			edges[cell].emplace_back(next, (Hex(*next).IsLand() ? kLandCost : 1) + (next->CurrentUnit ? kOccupiedCost : 0));
	return edges;
}

CellList Fortress_Object::FindPath_Custom(const CellList &cells, Hexmarch::Cell &destination) const
{
	return AStarPathfinding::FindPath(GetGraphEdges_Custom(cells), Cell, &destination);
}

CellList Fortress_Object::GetAvailableDestinations_Custom(const CellList &cells) const
{
	// The search avoids occupied cells, but their surcharge is not charged to the unit: two water
	// cells of MovementCost 1, one of them occupied, weigh 1 + 3 = 4 in the search and cost 2
	// here. A single land cell of that MovementCost costs 1000.
	const Paths paths = DijkstraPathfinding::findAllPaths(GetGraphEdges_Custom(cells), Cell);
	auto isInReach = [&](Hexmarch::Cell *cell) {
		if(!paths.contains(cell) || !IsCellMovableTo(*cell))
			return false;
		float cost = 0;
		for(const Hexmarch::Cell *step : paths.at(cell))
			cost += step->MovementCost * (Hex(*step).IsLand() ? kLandCost : 1);
		return cost <= MovementPoints;
	};
	CellList destinations;
	std::ranges::copy_if(cells, std::back_inserter(destinations), isInReach);
	return destinations;
}

void Fortress_Object::Move(Hexmarch::Cell &destinationCell, CellList path)
{
	if(Turn().ActionType == TurnActionType::Move)
		m_Move = StartRoutine(_Move(&destinationCell, std::move(path)));
}

Routine Fortress_Object::_Move(Hexmarch::Cell *destination, CellList path)
{
	// Whoever stands on the destination becomes the target, or null if it is free. This and
	// m_CameFrom are noted before the move begins, since Cell then changes to the destination and
	// FallBack needs the old one.
	Turn().Target = MapUnit(destination->CurrentUnit);
	m_CameFrom = Cell;
	Model->Face(destination->Position() - Position());
	Unit::Move(*destination, path);
	// At least one frame passes even for a move that ends at once, so the turn is never charged
	// from inside Move, before m_Move is set.
	do
		co_await NextFrame();
	while(IsMoving);
	Turn().PlayTurnAction();
}

void Fortress_Object::FallBack()
{
	// Needs an earlier move, as m_CameFrom is null until then. The cell lists are refreshed at
	// once instead of at the next step.
	Occupy(*m_CameFrom);
	GetObject().SetPosition(Cell->Position());
	Refresh_Cell();
}

void Fortress_Object::Pattern_PathInit()
{
	// A path given by the level is kept. Otherwise the unit patrols between its starting cell and
	// the first cell in board order that is not land and lies exactly three cells away; without
	// one the path stays empty.
	if(!Pattern_Path.empty())
		return;
	const CellList &cells = Board().Cells;
	const auto turn = std::ranges::find_if(
	        cells, [&](Hexmarch::Cell *cell) { return !Hex(*cell).IsLand() && cell->GetDistance(*Cell) == kPatrolReach; });
	if(turn == cells.end())
		return LogError("A unit of the fortress map has no water to patrol: " + Cell->GetName());
	Pattern_Path = {currentCell, &Hex(**turn)};
	Pattern_Path_Current = Pattern_Path.back();
}

void Fortress_Object::SetPattern_Path()
{
	// The goal advances only once the unit is over it, and wraps at the end. With the path {A, B},
	// reaching B makes A the goal, and reaching A makes it B again.
	const auto reached = std::ranges::find(Pattern_Path, currentCell);
	if(Pattern_Path_Current == currentCell && reached != Pattern_Path.end())
		Pattern_Path_Current = reached + 1 == Pattern_Path.end() ? Pattern_Path.front() : reached[1];
}

// --- Attacks

void Fortress_Object::Attack_Play_MainGun(Fortress_Object &target) { StartRoutine(_MainGun(&target)); }

// The target must exist at the start, but it can vanish during either recoil, so its handle is
// tested again after each wait. Damage comes after both recoils, and ActionWait stays set until
// the hit has been settled.
Routine Fortress_Object::_MainGun(Handle<Fortress_Object> target)
{
	Turn().ActionWait = true;
	co_await Jerk(target->Position(), kRecoilTime);
	if(target)
		co_await target->Jerk(Position(), kRecoilTime);
	if(target)
		target->UnitSpecStatus->MainGunHit(*UnitSpecStatus, float(DistanceTo(*target)));
	Turn().PlayTurnAction();
	if(target)
		target->HitCheck();
	Turn().ActionWait = false;
}

void Fortress_Object::Attack_Ready_Torpedo()
{
	// Only the pointer's direction counts, not its distance: a Range of 4 always aims 4 * 5.3 =
	// 21.2 units away.
	const Vec3 heading = Normalise(Fortress().Get_S2W_Point() - Position());
	Attack_Ready_Torpedo(Position() + heading * (UnitSpecStatus->Torpedo.Range * MyOtherHexagon::dimensions.x));
}

void Fortress_Object::Attack_Ready_Torpedo(Vec3 pos)
{
	IsTorpedo = true;
	torpedoPos = {pos.x, pos.y, 0};
}

void Fortress_Object::Attack_Ready_TorpedoShoot(int count)
{
	// The salvo goes to torpedoPos, so one of the aiming methods has to come first.
	IsTorpedo = false;
	UnitSpecStatus->CurrentStatus.TorpedoCapacity -= count;
	Fortress().AddTorpedo(*this, count, torpedoPos);
	Turn().PlayTurnAction();
}

void Fortress_Object::Attack_Ready_Aircraft(TurnActionType actionType, Fortress_Object &target)
{
	// Any action other than the two bomber kinds launches fighters. Three squadrons take 3 from
	// the hangar but only 1 from AirControlCapacity, which counts launches.
	const UnitSpecStatus_PVE::UnitSpecStatus_FlightDeck &deck = UnitSpecStatus->FlightDeck;
	const auto [category, squadrons] = actionType == TurnActionType::TorpedoBomber ? std::pair("T", deck.TorpedoBomberSquadron)
	                                   : actionType == TurnActionType::DiveBomber  ? std::pair("D", deck.DiveBomberSquadron)
	                                                                               : std::pair("F", deck.FighterSquadron);
	UnitSpecStatus->CurrentStatus.HangarCapacity -= squadrons;
	UnitSpecStatus->CurrentStatus.AirControlCapacity--;
	Fortress().AddAircraft(*this, category, squadrons, target);
	Turn().PlayTurnAction();
}

void Fortress_Object::Attack_Play_AAGun()
{
	Fortress_Aircraft *nearest = nullptr;
	// The reach shrinks to each squadron found, leaving the nearest; on a tie the later one wins.
	// Distances of 3, 2 and 2 pick the third, and only that one is hit.
	int reach = kGunReach;
	for(const Handle<Fortress_Aircraft> &squadron : Fortress().Aircraft) {
		const int distance = Cell->GetDistance(*squadron->currentCell);
		if(squadron->PlayerNumber() != PlayerNumber && squadron->currentCell->CheckDetection(PlayerNumber) && distance <= reach) {
			nearest = squadron;
			reach = distance;
		}
	}
	if(nearest)
		nearest->CurrentSpec.AAGunHit(*UnitSpecStatus, float(reach));
}

// They fire at all that is not their own, neutrals too.
void Fortress_Object::Attack_Play_SecondaryGun()
{
	if(!UnitSpecStatus->SecondaryGun_N.UseCheck)
		return;
	// Targets are gathered first because HitCheck can take units off the board, which must not
	// happen while its list is being walked.
	std::vector<Fortress_Object *> targets;
	for(const Handle<Unit> &unit : Board().Units)
		if(unit->PlayerNumber != PlayerNumber && MapUnit(unit)->IsSeenBy(PlayerNumber) && DistanceTo(*unit) <= kGunReach)
			targets.push_back(MapUnit(unit));
	for(Fortress_Object *target : targets) {
		target->UnitSpecStatus->SecondaryGunHit(*UnitSpecStatus, float(DistanceTo(*target)));
		target->HitCheck();
	}
}

void Fortress_Object::HitCheck()
{
	if(UnitSpecStatus->GetSurvivability() >= 1)
		return;
	// The reward is settled while the unit is still on the board. Passing its full HitPoints as
	// damage makes the blow fatal, and the fog is then redrawn without its sight.
	Turn().SetReward_Destroy(*this);
	DefendHandler(*this, HitPoints);
	Fortress().SetDetection();
}

Routine Fortress_Object::Jerk(Vec3 towards, float movementTime)
{
	// Pushes out and then back, in steps that fade with the time left: 0.4 * 0.3 = 0.12 units at
	// the start of a recoil. Frames vary, so the two phases need not cancel out, and the last line
	// puts the unit exactly on its cell.
	const Vec3 push = Normalise(towards - Position()) / 2.5f;
	for(int phase = 0; phase < 2; phase++)
		for(float left = movementTime; left > 0; left -= World::Get().Clock.Delta()) {
			GetObject().SetPosition(Position() + (phase == 0 ? push : -push) * Clamp01(left));
			co_await NextFrame();
		}
	GetObject().SetPosition(Cell->Position());
}

Routine Fortress_Object::Glow(Color color, float cooloutTime)
{
	for(float left = cooloutTime; left > 0; left -= World::Get().Clock.Delta()) {
		// The time left is also the blend, so a glow of one second starts in the full colour and
		// has a quarter of it at 0.25. The loop ends before reaching exactly zero, hence the final
		// reset.
		Icon->color = Lerp(LegionColor(PlayerNumber), color, left);
		co_await NextFrame();
	}
	Icon->color = LegionColor(PlayerNumber);
}

// --- Being hired

void Fortress_Object::Hire(int playerNumber)
{
	HireCheck = false;
	// Both numbers must change together: cells and targeting read the unit's, while its flights
	// read the one in the status.
	PlayerNumber = UnitSpecStatus->PlayerNumber = playerNumber;
	ObjectSetting();
	Fortress().SetDetection();
	if(Type() == MapUnitType::Radar)
		StartRoutine(Hire_Radar());
	else if(Type() == MapUnitType::Airport)
		StartRoutine(Hire_Airport());
	else if(Type() == MapUnitType::Drydock) // holds nothing up, so it must go on when a battle hides the map
		Fortress().StartRoutine(Hire_Drydock(Turn().Unit->UnitSpecStatus));
}

Routine Fortress_Object::Hire_Radar()
{
	Turn().ActionWait = IsMoving = true;
	// Sight is reset and then grows a cell every 0.3 seconds up to 7, about 2.1 seconds in all.
	// ActionWait and IsMoving stay set meanwhile, so the unit counts as under way.
	int &sight = UnitSpecStatus->CurrentStatus.DetectRange;
	for(sight = 0; sight < kRadarSight;) {
		co_await RealSeconds(0.3);
		sight++;
		Fortress().SetDetection();
	}
	Turn().ActionWait = IsMoving = false;
}

// Its aircraft chart the whole map, ring by ring, but keep no watch over it.
Routine Fortress_Object::Hire_Airport()
{
	Turn().ActionWait = IsMoving = true;
	UnitSpecStatus->CurrentStatus.DetectRange = 0;
	bool hasCells = true;
	// The first ring without a cell ends the loop: if the farthest cell is 12 away, ring 13 finds
	// nothing. The limit on rings is only a backstop.
	for(int ring = 0; hasCells && ring < kAirportRings; ring++) {
		co_await RealSeconds(0.1);
		hasCells = false;
		for(Hexmarch::Cell *cell : Board().Cells)
			if(cell->GetDistance(*Cell) == ring) {
				Hex(*cell).Explore(PlayerNumber);
				hasCells = true;
			}
		Fortress().SetDetection();
	}
	Turn().ActionWait = IsMoving = false;
}

Routine Fortress_Object::Hire_Drydock(Ref<UnitSpecStatus_PVE> hirer)
{
	const int full = hirer->Hull.Survivability;
	// Fixed once, from the missing strength and the current frame's length: 180 points missing at
	// 1/60 second per frame give 180 / 60 / 3 = 1 point a frame.
	const float step = float(full - hirer->GetSurvivability()) * World::Get().Clock.RealDelta() / kRepairTime;
	for(float repaired = 0; hirer->GetSurvivability() > 0 && hirer->GetSurvivability() < full;) {
		co_await NextFrame();
		if(Turn().Target) // what the fleet has left is the battle's to say
			continue;
		repaired += step;
		if(repaired >= 1 && hirer->GetSurvivability() > 0)
			hirer->SetSurvivability(RoundToInt(std::exchange(repaired, 0.f)));
	}
	HitCheck();
}

// --- Salvos and squadrons

void Fortress_Flight::Launch(Fortress_Object &shooter, const std::string &name, Vec3 target)
{
	// ShooterStatus must be set before the colour is chosen, since PlayerNumber reads it, and
	// TargetPoint before Place, which draws the line to it.
	startCell = currentCell = &Hex(*shooter.Cell);
	Shooter = &shooter;
	ShooterStatus = shooter.UnitSpecStatus;
	ShootPoint = shooter.Position();
	TargetPoint = target;
	GetObject().SetName(name + "(" + shooter.GetName() + ")");
	Icon->color = GetColor(PlayerNumber() == 0 ? "AllyNormal" : "Enemy");
	Way->startColor = Way->endColor = Icon->color.WithAlpha(0.5f);
	Place(ShootPoint);
}

// Its picture points to the right.
void Fortress_Flight::Place(Vec3 point)
{
	GetObject().SetPosition(point);
	Way->points = {TargetPoint + kOverChart, point + kOverChart};
	// On the target itself there is no heading, and the picture keeps its last angle. A heading
	// straight up gives 90 degrees.
	if(const Vec3 heading = TargetPoint - point; heading != kZero)
		Icon->GetObject().SetLocalEuler({0, 0, std::atan2(heading.y, heading.x) * kRadToDeg});
}

void Fortress_Aircraft::Init(Fortress_Object &shooter, const std::string &category, int squadronCount, Fortress_Object &target)
{
	const UnitSpecStatus_PVE &status = *shooter.UnitSpecStatus;
	// The squadron gets its own copy of the aircraft values, so losses in the air do not touch the
	// shooter's.
	CurrentSpec = category == "T" ? status.TorpedoBomber : category == "D" ? status.DiveBomber : status.Fighter;
	CurrentSpec.SetLunch(squadronCount);
	Target_Unit = &target;
	Launch(shooter, category, target.Position());
	Track(*this, &MyOtherHexagon::OnAircrafts);
}

bool Fortress_Aircraft::Play(float clock)
{
	if(CurrentSpec.Category == "F")
		return Intercept(clock);
	// A bomber without its shooter has no home and is done. If its target is gone or out of sight
	// it turns back without striking, and it is done on reaching the shooter. The target is
	// cleared as it is hit, so the next call starts the flight home.
	if(!Shooter)
		return true;
	if(Target_Unit && !Target_Unit->IsSeenBy(PlayerNumber()))
		Target_Unit = nullptr;
	if(!Target_Unit)
		return FlyTo(*Shooter, clock);
	if(FlyTo(*Target_Unit, clock)) {
		Target_Unit->UnitSpecStatus->AircraftHit(CurrentSpec);
		std::exchange(Target_Unit, nullptr)->HitCheck();
	}
	return false;
}

// True when it is over the unit's cell.
bool Fortress_Aircraft::FlyTo(const Fortress_Object &unit, float clock)
{
	// The goal is read anew on each call, so a moving unit is followed. MaxSpeed counts cell
	// widths: 2 over a clock step of 0.1 is 2 * 5.3 * 0.1 = 1.06 units.
	TargetPoint = unit.Position();
	Place(MoveTowards(Position(), TargetPoint, CurrentSpec.MaxSpeed * MyOtherHexagon::dimensions.x * clock));
	Track(*this, &MyOtherHexagon::OnAircrafts);
	return currentCell == unit.currentCell;
}

// Fighters attack once a second, and are spent when they have beaten a squadron.
bool Fortress_Aircraft::Intercept(float clock)
{
	HitDelay -= clock;
	if(HitDelay >= 0)
		return false;
	// Adding 1 instead of setting it keeps the overshoot, and with it the rhythm: 0.1 less a step
	// of 0.3 leaves -0.2, and the next wait is 0.8.
	HitDelay += 1;
	Fortress_Aircraft *prey = nullptr;
	for(const Handle<Fortress_Aircraft> &other : Fortress().Aircraft)
		if(other && other->PlayerNumber() != PlayerNumber() && glm::distance(other->Position(), Position()) <= HitDistance)
			prey = other;
	if(prey)
		prey->CurrentSpec.AircraftHit(CurrentSpec);
	return prey && prey->CurrentSpec.SquadronCount == 0;
}

void Fortress_Torpedo::Init(Fortress_Object &shooter, int shootCount, Vec3 target)
{
	ShootCount = shootCount;
	const UnitSpecStatus_PVE::UnitSpecStatus_Weapon &torpedo = shooter.UnitSpecStatus->Torpedo;
	// A torpedo without speed gets no running time, so its first Move ends the run before anything
	// is divided by zero.
	RangeTime = torpedo.Speed > 0 ? torpedo.Range / torpedo.Speed : 0;
	Launch(shooter, "Torpedo", target);
	Track(*this, &MyOtherHexagon::OnTorpedos);
}

bool Fortress_Torpedo::Move(float clock)
{
	CurrentTime += clock;
	if(CurrentTime >= RangeTime)
		return true;
	// Progress is the share of the running time, so a nearer target only makes the salvo slower:
	// after 1.5 of 3 seconds it is halfway, whatever the distance.
	Place(Lerp(ShootPoint, TargetPoint, CurrentTime / RangeTime));
	Track(*this, &MyOtherHexagon::OnTorpedos);
	return false;
}

bool Fortress_Torpedo::Attack()
{
	// Neutral units are passed over, and one salvo hits one unit at most. Returning right after
	// HitCheck also avoids walking on through a list that the hit may have changed.
	for(Fortress_Object *unit : currentCell->OnUnits)
		if(unit && unit->PlayerNumber >= 0 && unit->PlayerNumber != PlayerNumber()) {
			unit->UnitSpecStatus->TorpedoHit(*ShooterStatus, ShootCount, float(startCell->GetDistance(*currentCell)));
			unit->HitCheck();
			return true;
		}
	return false;
}

} // namespace Hexmarch
