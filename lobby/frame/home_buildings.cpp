// The lobby home's buildings: the model that fits each one's level, and the label over it
// with the level, what can be raised, and what is being raised.

#include "lobby/frame/home_buildings.h"

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"
#include "lobby/harbour/naval_base.h"
#include "rules/building.h"
#include "rules/resources.h"

namespace {

// The fourth entry is the model's path, completed by a suffix from kModels, and the fifth the
// anchor its label is placed over. A last entry of true keeps the building standing even at level
// 0.
const HomeBuilding kBuildings[] = {
        {"NavalCommand", "UI_Menu_HQ", "Command", "HQ/HQ", "HQ/UI", true},
        {"Port", "UI_Menu_Port", "Port", "Storagy/Storagy", "Storagy/UI", true},
        {"TrainStation", "UI_Menu_Train", "Train", "Train/Train", "Train/UI"},
        {"Factory", "UI_Menu_Factory", "Factory", "Factory/Factory", "Factory/UI"},
        {"Dockyard", "UI_Menu_Shipyard", "Dockyard", "Shipyard/Shipyard", "Shipyard/Shipyard_Level01"},
        {"Academy", "UI_Menu_Academy", "Academy", "Academy/Academy", "Academy/Academy_Level01"},
        {"Lab", "UI_Menu_Lab", "Lab", "Lab/Lab", "Lab/UI"},
};
constexpr const char *kFleetLabel = "Formation", *kFleetAnchor = "DockedShip/Render_Ship";

constexpr float kHarbourWidth = 5; // half of what the harbour's camera sees, in its own scale

// Every suffix that can be shown must stand here, because LobbyUIOBjSetting switches only these on
// and off.
const char *const kModels[] = {"_Level01", "_Level02", "_Level03", "_Upgrade"};

// Levels up to 3 use the first model, 4 to 7 the second, 8 and above the third.
const char *ModelOfLevel(int level) { return level > 7 ? "_Level03" : level > 3 ? "_Level02" : "_Level01"; }

bool CanRise(const HomeBuilding &building, int level)
{
	bool isCommand = building.type == std::string_view("NavalCommand");
	// The command building is bound by the top level alone, the others by the command's level:
	// with the command at 5, a port at 4 can rise and one at 5 cannot.
	return isCommand ? level < kTopBuildingLevel : level < BuildingOf("NavalCommand").Level;
}

void DrawLabel(const Obj &label, int level, bool isRising, bool canRise)
{
	Obj plate = label->Find("Image_BG/Image_isLevelUp"), button = label->Find("Image_BG/Image_LevelUp");
	label->Find<Text>("Image_BG/Text_Level")->SetText(std::to_string(level));
	label->Find("Group_Timer")->SetActive(isRising);
	plate->SetActive(isRising || canRise);
	button->SetActive(isRising || canRise);
	// Plate and button are hidden by now, so their colours and effects need no setting.
	if(!isRising && !canRise)
		return;
	plate->Get<Image>()->SetColor(StaticFunction::GetColor(isRising ? "Red" : "Blue", 0.9f));
	plate->Find("FX_UI_Building_Upgradable")->SetActive(!isRising);
	plate->Find("FX_UI_Building_Upgrading")->SetActive(isRising);
	plate->Find("Image")->SetActive(!isRising);
	button->Find("Image_Plus")->SetActive(true);
	button->Find("Image_Check")->SetActive(false);
}

// Labels lie flat over the picture, at the point where the harbour's camera sees their anchor.
void PlaceLabels(const Manager_UI &frame)
{
	Obj labels = frame.RT_Lobby->Find("Group_Center");
	Handle<Camera> camera = frame.NavalBase->GetBelow<Camera>(true);
	auto place = [&](const char *label, const char *anchor) {
		labels->Find(label)->SetPosition(Vec3(Vec2(camera->WorldToScreen(frame.NavalBase->Find(anchor)->GetPosition())), 0));
	};
	for(const HomeBuilding &building : kBuildings)
		place(building.label, building.anchor);
	place(kFleetLabel, kFleetAnchor);
	// A wide screen shows less of the water, and would cut the lowest label off.
	const Obj fleet = labels->Find(kFleetLabel);
	const Rect area = fleet->Layout()->GetScreenRect();
	// Raises the label until its rect starts a quarter of its height up: a height of 80 at y 5
	// moves by 15, at y 30 by nothing.
	fleet->SetPosition(fleet->GetPosition() + Vec3(0, std::max(area.height / 4 - area.y, 0.f), 0));
}

// A player can pull the window into another shape. The interface follows some time in that
// frame, and the labels after it.
void FollowWindow()
{
	// Zero matches no real window, so the first call counts as a change.
	static Vec3 known{0};
	const Manager_UI &frame = *Manager_UI::Instance();
	// The interface's scale belongs to the shape, so that the labels are placed once more when it
	// changes after the window has.
	Vec3 shape{GetScreen().width, GetScreen().height, frame.GetObject().GetScale().x};
	// The exchange stores the new shape and hands back the old one, so a frame without a change
	// ends here.
	if(std::exchange(known, shape) == shape || !frame.NavalBase)
		return;
	// Fitted first, because the labels are placed through the camera that this resizes.
	FitHarbour(*frame.NavalBase);
	PlaceLabels(frame);
}
const WindowClock s_FollowWindow("Lobby", &FollowWindow);

} // namespace

std::span<const HomeBuilding> HomeBuildings() { return kBuildings; }

const HomeBuilding *FindHomeBuilding(std::string_view type)
{
	const auto found = std::ranges::find(kBuildings, type, &HomeBuilding::type);
	return found == std::end(kBuildings) ? nullptr : found;
}

std::string HomeBuilding::ModelAt(int level) const
{
	const std::string path = model;
	// "Train/Train" at level 5 gives "Train_Level02".
	return path.substr(path.find('/') + 1) + ModelOfLevel(level);
}

void ShowSupplyRate(const Object &home)
{
	const int rate = SuppliesPerHour(World::Get().Clock.UtcNow());
	home.Find<Text>("Group_Center/Command/Image_RechargeResource/Text")
	        ->SetText(LocalizationText("UI_Menu_HQ_00_SupplyHour", Format(rate, "n0")));
}

void FitHarbour(const Object &port)
{
	// The orthographic size is half the height seen, so dividing the half width by the aspect
	// keeps the width fixed: at scale 1, an aspect of 2 gives 2.5 and one of 1.25 gives 4.
	if(Handle<Camera> camera = port.GetBelow<Camera>(true))
		camera->orthographicSize = kHarbourWidth * camera->GetObject().GetScale().x / GetScreen().Aspect();
}

void Manager_UI::LobbyUIOBjSetting()
{
	Obj labels = RT_Lobby->Find("Group_Center");
	ShowSupplyRate(*RT_Lobby);
	for(const HomeBuilding &building : kBuildings) {
		BuildingLevel state = BuildingOf(building.type);
		Obj label = labels->Find(building.label);
		bool stands = building.always || state.Level > 0;
		label->SetActive(stands);
		// A rising building shows the upgrade model whatever its level.
		std::string_view shown = !stands ? "" : state.IsRising() ? "_Upgrade" : ModelOfLevel(state.Level);
		for(const char *model : kModels) {
			std::string path = std::string(building.model) + model;
			// `shown` is a string_view, so this compares the text and not the pointers.
			NavalBase->Find(path)->SetActive(model == shown);
			if(Obj train = NavalBase->TryFind(path + "_Train")) // stands in its station
				train->SetActive(model == shown);
		}
		if(stands)
			DrawLabel(label, state.Level, state.IsRising(), CanRise(building, state.Level));
	}
	// FollowWindow acts only on a changed shape, so the labels are placed here as well.
	PlaceLabels(*this);

	Handle<NavalBase_Controller> harbour = NavalBase->Get<NavalBase_Controller>();
	const std::string &flagship = Manager_Playfab::Instance()->HighScoreShipCamouflage;
	if(!flagship.empty() && flagship != harbour->flagShip)
		harbour->FlagShipChange(flagship);
	harbour->Refresh(); // lamps and sea follow the buildings
	PlayerRefresh();
}
