/*
 * Runs a fortress battle from its finished level to its result. Init sets up grid, units,
 * objective and camera and then raises isInit, on which the step methods and the click filter
 * depend. From then on OnStep checks the objective, advances the turn routine and refreshes the
 * display, while OnLateStep moves the camera. Decide lowers isInit, which stops them, and passes
 * the result on. The view is borrowed from the lobby: HideSurroundings notes what it switches off
 * there, and Leave switches it on again.
 */
#include "modes/fortress/manager_fortress.h"

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "core/kit/elements.h"
#include "core/kit/manager_audio.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"
#include "engine/input/input.h"
#include "engine/sound/source.h"
#include "engine/tree/tree.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/manager_ui.h"
#include "modes/fortress/fortress_hud.h"
#include "modes/fortress/manager_ui_pve.h"
#include "modes/fortress/players.h"
#include "modes/fortress/popups.h"
#include "modes/fortress/unit_info_panel.h"
#include "modes/sortie/manager_battle.h"

using Hexmarch::Manager_Fortress;
COMPONENT(Manager_Fortress, CellGrid, GameCamera, Map, UnitRoot, m_CanvasRoot, UnitInfo, Popup_FleetSelect, Popup_Hire,
          Popup_Surrender)
HANDLERS(Manager_Fortress, GameStart, ActionClick, TurnEndClick, SetTorpedoCount, AskSurrender, Surrender)

namespace Hexmarch {
namespace {

constexpr int kSpawnSight = 3;
constexpr float kFieldOfView = 22, kWideScreen = 16 / 9.f;
constexpr float kSlip = 10; // pixels that a tap may move

bool IsInLobby() { return World::Get().ActiveScene().GetName() == "MainScene"; }

} // namespace

void Manager_Fortress::OnCreated()
{
	if(!Register(Lives::ThroughScenes))
		return;
	StartBattle = [](const FortressEncounter &encounter) {
		return Manager_UI_Loading::Instance()->SetLevelStart_PVE(0, encounter);
	};
	StartRoutine(Init());
}

// Cells and units are put in after the level's card has been built.
Routine Manager_Fortress::Init()
{
	co_await NextFrame();
	co_await Until([] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_LoginSequenceComplete; });
	CellGrid->TakesClicks = [this] { return isInit && !m_IsDragging && (TurnUnitStatus.IsDeploying() || MayPlayerAct()); };
	CellGrid->Init();
	UnitInfo->Watch(*CellGrid);
	// This and the camera work on the grid's units and cells, so they follow its Init. The flag
	// isInit comes last, so that no step runs on a battle that is half set up.
	SetUnit();
	ObjectiveStatus_Current.SetStatus_Current(ObjectiveStatus_Target, *CellGrid);
	PlaceCamera();
	m_Hud = std::make_shared<FortressHud>(m_CanvasRoot);
	// OnStep advances this routine by hand, so it stands still while isInit is false.
	_Control_UnitTurnAction = Control_UnitTurnAction();
	isInit = true;
	co_await RealSeconds(Manager_UI_PVE::kCoverTime); // the stage screen's cover is closed
	ShowMap();
}

void Manager_Fortress::OnStep()
{
	if(!isInit)
		return;
	ObjectiveResult = ObjectiveStatus_Current.ObjectiveCheck(*CellGrid);
	// An attacker who has reached a defence point holds it only once he has won it.
	if(TurnUnitStatus.GameSequence == SequenceType::Ready || TurnUnitStatus.Target)
		ObjectiveResult = ObjectiveResultType::Checking;
	// A result ends the battle here, before the turn routine can go a step further.
	if(ObjectiveResult != ObjectiveResultType::Checking)
		return Decide(ObjectiveResult);
	// After a naval battle there is no lobby to hear the back key.
	if(input::KeyDown(Key::Escape) && !Manager_UI::Instance() && m_CanvasRoot->IsActive())
		BackClaim::IsTaken();
	if(TurnUnitStatus.ActionType == TurnActionType::Torpedo && MayPlayerAct() && input::PointerDown() && IsMapPressed())
		SetTorpedoAim();
	Control_TimeLineSort();
	_Control_UnitTurnAction.Advance();
	m_Hud->Refresh();
}

void Manager_Fortress::OnLateStep()
{
	if(!isInit || !GameCamera->IsActive())
		return;
	// The field of view comes first because dragging casts rays through it. The display follows
	// last, when the camera has its final place.
	FitCamera();
	DragCamera();
	m_Hud->Follow();
}

void Manager_Fortress::Decide(ObjectiveResultType result)
{
	ObjectiveResult = result;
	isInit = false;
	m_CanvasRoot->SetActive(false);
	Manager_UI_PVE::Instance()->Stage_BattleResult(result);
}

void Manager_Fortress::BackKey()
{
	if(!isInit || !m_CanvasRoot->IsActive())
		return;
	// The first open popup in this order is closed. With none open the player is asked about
	// surrender, and a second press takes the question back.
	for(const Obj &popup : {Popup_FleetSelect->GetHost(), Popup_Hire->GetHost(), Popup_Surrender})
		if(popup->IsActiveSelf()) {
			PlaySound();
			return popup->SetActive(false);
		}
	AskSurrender(true);
}

void Manager_Fortress::AskSurrender(bool isAsked)
{
	PlaySound();
	Popup_Surrender->SetActive(isAsked);
}

void Manager_Fortress::Surrender()
{
	PlaySound();
	Decide(ObjectiveResultType::Fail);
}

bool Manager_Fortress::MayPlayerAct() const
{
	return TurnUnitStatus.IsPlayersTurn() && _TurnStatus != TurnStatus::End && !TurnUnitStatus.IsActionRunning();
}

// --- The view. The map shares the world first with the harbour, then with a battle that is over.

void Manager_Fortress::ShowMap()
{
	HideSurroundings();
	Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Route);
	Map->SetActive(true);
	GameCamera->GetObject().SetActive(true);
	// A result may already have been decided; isInit is false then, and the display stays hidden.
	m_CanvasRoot->SetActive(isInit);
}

// The lobby has to come back as it was, so it runs on unseen and unheard.
void Manager_Fortress::HideSurroundings()
{
	// What was off before isn't noted, so Leave won't switch it on and a second call notes nothing
	// twice.
	auto hide = [this](const auto &components) {
		for(const auto &component : components)
			if(component->IsEnabled()) {
				component->SetEnabled(false);
				m_Hidden.push_back(component);
			}
	};
	for(const Obj &root : World::Get().ActiveScene().Roots()) {
		// Outside the lobby whole roots go off without being noted, so Leave doesn't bring them
		// back.
		if(!IsInLobby()) {
			root->SetActive(false);
			continue;
		}
		hide(root->GetAllBelow<Camera>(true));
		hide(root->GetAllBelow<Light>(true));
		hide(root->GetAllBelow<Canvas>(true));
		for(const Handle<SoundSource> &source : root->GetAllBelow<SoundSource>(true))
			if(!std::exchange(source->mute, true))
				m_Muted.push_back(source);
	}
	if(Manager_Battle::Instance() && IsInLobby())
		hide(Manager_Battle::Instance()->GetObject().GetRoot()->GetAllBelow<Canvas>(true));
}

void Manager_Fortress::Leave()
{
	// A component may have been destroyed since it was noted, hence the test of each handle.
	for(const Handle<Component> &component : m_Hidden)
		if(component)
			component->SetEnabled(true);
	for(const Handle<SoundSource> &source : m_Muted)
		if(source)
			source->mute = false;
	SetDestroy();
}

// It keeps its height and tilt, and begins over the spawn cells.
void Manager_Fortress::PlaceCamera()
{
	Object &eye = GameCamera->GetObject();
	const float height = std::abs(eye.GetPosition().z);
	// The way from a point on the map to the eye that looks at it. At height 10 and a tilt of 30
	// degrees it is (0, -5.8, -10).
	posDelta = {0, -height * std::tan(Angle(eye.Forward(), kForward) * kDegToRad), -height};
	// These limits hold for the eye, not for the ground, so the offset is added to each cell. They
	// start out reversed, so that the first cell sets both.
	worldSizeMin = Vec2(std::numeric_limits<float>::max());
	worldSizeMax = -worldSizeMin;
	Vec3 spawnSum{0};
	float spawnCount = 0;
	for(const Cell *cell : CellGrid->Cells) {
		worldSizeMin = glm::min(worldSizeMin, Vec2(cell->Position() + posDelta));
		worldSizeMax = glm::max(worldSizeMax, Vec2(cell->Position() + posDelta));
		if(Hex(*cell).SpownPoint) {
			spawnSum += cell->Position();
			spawnCount++;
		}
	}
	// Without spawn cells this is zero divided by 1, and the camera begins over the zero point of
	// the map.
	eye.SetPosition(spawnSum / std::max(spawnCount, 1.f) + posDelta);
	FitCamera();
}

// On a narrow screen the interface shrinks with the width. So does the map, and a unit's panel goes on fitting its cell.
void Manager_Fortress::FitCamera()
{
	// What is seen grows with the tangent, not with the angle. At 4:3 the factor is 1.33, which
	// turns the tangent of 11 degrees, 0.194, into 0.259 and opens the view to about 29 degrees.
	// At 16:9 or wider it stays 22.
	const float widening = std::max(kWideScreen / GameCamera->GetAspect(), 1.f);
	GameCamera->fieldOfView = 2 * std::atan(std::tan(kFieldOfView / 2 * kDegToRad) * widening) * kRadToDeg;
}

// The point of the map that was taken stays under the pointer.
void Manager_Fortress::DragCamera()
{
	Object &eye = GameCamera->GetObject();
	const Vec2 pointer = input::PointerPosition();
	m_IsDragging &= input::PointerHeld();
	// While a torpedo is aimed, the view is held over its unit and the start of a drag is
	// forgotten.
	if(TurnUnitStatus.ActionType == TurnActionType::Torpedo)
		eye.SetPosition(TurnUnitStatus.Unit->Position() + posDelta);
	if(TurnUnitStatus.ActionType == TurnActionType::Torpedo || !IsMapPressed()) {
		inputLastPos.reset();
		return;
	}
	// Until the drag begins the starting point is kept, so that small moves add up: at 4 pixels a
	// frame the distances are 4, 8 and 12, and it begins at 12. From then on each frame is
	// measured from the one before.
	const Vec2 last = inputLastPos.value_or(pointer);
	m_IsDragging |= glm::distance(last, pointer) >= kSlip;
	inputLastPos = m_IsDragging ? pointer : last;
	if(!m_IsDragging || TurnUnitStatus.GameSequence == SequenceType::Ready)
		return;
	const Vec3 place = eye.GetPosition() + PointUnder(last) - PointUnder(pointer);
	// The limits win: at the border the map stops following the pointer.
	eye.SetPosition({glm::clamp(Vec2(place), worldSizeMin, worldSizeMax), posDelta.z});
}

bool Manager_Fortress::IsMapPressed() const { return input::PointerHeld() && HitTestInterface(input::PointerPosition()).empty(); }

Vec3 Manager_Fortress::PointUnder(Vec2 screenPoint) const
{
	const Ray ray = GameCamera->ScreenRay(screenPoint);
	// The map lies at z = 0. A ray from z = -10 whose direction has a z of 0.8 meets it at 12.5.
	// One that runs level or away from the map gives the zero point.
	return ray.direction.z > 0 ? ray.At(-ray.origin.z / ray.direction.z) : kZero;
}

Vec3 Manager_Fortress::Get_S2W_Point() const { return PointUnder(input::PointerPosition()); }

// --- Deployment

void Manager_Fortress::SetUnit()
{
	for(int number = 0; const Handle<Unit> &unit : CellGrid->Units)
		MapUnit(unit)->Init(number++);
	TurnUnitStatus.ActionType = TurnActionType::AddUnit;
	CellGrid->SetState<CellGridStateUnitSelected>(nullptr);
	SetDetection();
}

void Manager_Fortress::SetUnitSpawnPoint(Cell &cell)
{
	if(!Hex(cell).SpownPoint || cell.CurrentUnit)
		return;
	// SelectUnit uses this cell without a test, so it has to be set before a fleet can be chosen.
	TurnUnitStatus.SpawnPoint = &Hex(cell);
	Popup_FleetSelect->Open();
}

void Manager_Fortress::SelectUnit(int number)
{
	Fortress_Object &unit = *BuildCard("fortress/unit", UnitRoot)->Get<Fortress_Object>();
	CellGrid->AddUnit(unit, *TurnUnitStatus.SpawnPoint);
	// The second argument counts the fleets placed before this one, 0 for the first and 1 for the
	// second, so the push has to come after it.
	unit.Init(0, int(TurnUnitStatus.PlayFleet.size()), number, MapUnitType::Fleet);
	TurnUnitStatus.PlayFleet.push_back(number);
	TurnUnitStatus.DeployTime = World::Get().Clock.RealTime();
	SetDetection();
}

void Manager_Fortress::GameStart()
{
	if(TurnUnitStatus.PlayFleet.empty() || !TurnUnitStatus.IsDeploying())
		return;
	PlaySound();
	TurnUnitStatus.ActionType = TurnActionType::Cancel;
	TurnUnitStatus.GameSequence = SequenceType::Play;
	CellGrid->SetState<CellGridStateBlockInput>();
	// Spawn cells give sight just during deployment, so the sights are worked out again once it is
	// over.
	SetDetection();
}

// --- What is on the map

void Manager_Fortress::AddTorpedo(Fortress_Object &uc_Fleet, int shootCount, Vec3 target)
{
	Torpedos.push_back(BuildCard("fortress/torpedo", UnitRoot)->Get<Fortress_Torpedo>());
	Torpedos.back()->Init(uc_Fleet, shootCount, target);
}

void Manager_Fortress::AddAircraft(Fortress_Object &uc_Fleet, const std::string &category, int squadronCount,
                                   Fortress_Object &target)
{
	Aircraft.push_back(BuildCard("fortress/aircraft", UnitRoot)->Get<Fortress_Aircraft>());
	Aircraft.back()->Init(uc_Fleet, category, squadronCount, target);
	if(category == "F")
		uc_Fleet.Fighter.push_back(Aircraft.back());
}

void Manager_Fortress::SetUnitHireOpen(Fortress_Object &hireUnit)
{
	TurnUnitStatus.hireUnit = &hireUnit;
	Popup_Hire->Open(hireUnit.Type());
}

void Manager_Fortress::SetDetection()
{
	// Sights are gathered afresh from the spawn cells, for player 0, from the units and from the
	// squadrons that still exist; then each cell is checked against the full list. After a change
	// to one of these sources the method has to be called again.
	m_Sights.clear();
	for(const Cell *cell : CellGrid->Cells)
		if(TurnUnitStatus.IsDeploying() && Hex(*cell).SpownPoint)
			m_Sights.push_back({cell, kSpawnSight, 0});
	for(const Handle<Unit> &unit : CellGrid->Units)
		m_Sights.push_back(
		        {MapUnit(unit)->currentCell, MapUnit(unit)->UnitSpecStatus->CurrentStatus.DetectRange, unit->PlayerNumber});
	for(const Handle<Fortress_Aircraft> &squadron : Aircraft)
		if(squadron)
			m_Sights.push_back({squadron->currentCell, squadron->CurrentSpec.DetectRange, squadron->PlayerNumber()});
	for(Cell *cell : CellGrid->Cells)
		Hex(*cell).CheckDetection(m_Sights);
	CellGrid->UnMarkCells();
}

MyOtherHexagon *Manager_Fortress::CellAt(Vec3 point) const
{
	// A point that no cell holds gives null, so callers must test the result.
	const auto found = std::ranges::find_if(CellGrid->Cells, [&](const Cell *cell) { return Hex(*cell).Holds(point); });
	return found == CellGrid->Cells.end() ? nullptr : &Hex(**found);
}

} // namespace Hexmarch
