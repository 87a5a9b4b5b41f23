// The bar along the top: the player on the lobby home, the window's title and the way back elsewhere.

#include "backend/manager_playfab.h"
#include "core/records/goods.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"
#include "rules/resources.h"

namespace {

struct WindowTitle {
	const char *window, *key;
	int (*level)(const BuildingData &buildings) = nullptr; // none: the window is no building
};

// The first text must equal the second segment of the window path, as in "Lobby_Port". Those
// without a function show no level and no information button.
const WindowTitle kTitles[] = {
        {"NavalCommand", "UI_Menu_HQ", [](const BuildingData &all) { return all.NavalCommandData.Level; }},
        {"Port", "UI_Menu_Port", [](const BuildingData &all) { return all.PortData.Level; }},
        {"TrainStation", "UI_Menu_Train", [](const BuildingData &all) { return all.TrainStationData.Level; }},
        {"Factory", "UI_Menu_Factory", [](const BuildingData &all) { return all.FactoryData.Level; }},
        {"Dockyard", "UI_Menu_Shipyard", [](const BuildingData &all) { return all.DockyardData.Level; }},
        {"Lab", "UI_Menu_Lab", [](const BuildingData &all) { return all.LabData.Level; }},
        {"Academy", "UI_Menu_Academy", [](const BuildingData &all) { return all.AcademyData.Level; }},
        {"Formation", "UI_Menu_Fleet"},
        {"Battle", "UI_Menu_Departure"},
        {"Collection", "UI_Menu_Collection"},
        {"Store", "UI_Menu_Store"},
};

// The building-information button stands this far right of the level's text.
constexpr float kInformationGap = 152 + 16;
constexpr float kInformationHeight = -33;

// Both stores at most half full: there is room for what the wrecks give.
constexpr float kRoomForWrecks = 0.5f;

} // namespace

void Manager_UI::TopBarSetting()
{
	// Reads the fill as last drawn, not the stock itself, so ResourceRefresh has to run before
	// this for the answer to be current.
	auto fill = [this](const char *path) { return Find<Image>(path)->GetFill(); };
	Find("Top/Image_UseWreck")
	        ->SetActive(ResourceCount(kWreck) > 0 && CurrentWindow == "Lobby" &&
	                    fill("Top/Group_Resource/Image_Stone/Image_FG") <= kRoomForWrecks &&
	                    fill("Top/Group_Resource/Image_Wood/Image_FG") <= kRoomForWrecks);

	// "Lobby" alone is one segment and means home. In "Lobby_Store_DiamondNeed" the second segment
	// decides the title, however deep the path goes.
	std::vector<std::string> path = WindowSegments();
	bool isHome = path.size() == 1;
	Find("Top/Group_Player")->SetActive(isHome);
	Find("Top/Option")->SetActive(isHome);
	Find("Top/Group_Back")->SetActive(!isHome);
	Find("Top/Home")->SetActive(!isHome);
	// From here on there are at least two segments, so path[1] exists.
	if(isHome)
		return;

	Obj information = Find("Top/Group_Back/Image_BuildingInfo");
	Handle<Text> title = Find<Text>("Top/Group_Back/Text_Window");
	Handle<Text> level = Find<Text>("Top/Group_Back/Text_BuildingLevel");
	information->SetActive(true);
	for(const WindowTitle &each : kTitles) {
		if(path[1] != each.window)
			continue;
		title->SetText(LocalizationText(each.key));
		level->SetText(each.level ? "Lv " + Format(each.level(Manager_Playfab::Instance()->BuildingData), "n0") : "");
		information->SetActive(each.level != nullptr);
	}
	// Comes after the level's text is set, because the width depends on it: a text 60 wide puts
	// the button at 60 + 168 = 228.
	information->Layout()->SetAnchoredPosition({level->GetPreferredWidth() + kInformationGap, kInformationHeight});
}

void Manager_UI::TopBarEnable(bool isEnable)
{
	// The last request counts, however far an earlier one has come.
	StopRoutine(m_TopBarRoutine);
	// The routine is kept so that the next request can stop it.
	m_TopBarRoutine = StartRoutine(_TopBarEnable(isEnable));
}

Routine Manager_UI::_TopBarEnable(bool isEnable)
{
	Obj bar = Find("Top");
	Handle<CanvasGroup> group = bar->Get<CanvasGroup>();
	// A bar that was off is made transparent before it is switched on, or it would flash at its
	// old opacity for a frame.
	if(isEnable && !bar->IsActiveSelf()) {
		group->SetAlpha(0);
		bar->SetActive(true);
	}
	// Starting from the present opacity lets a reversed fade go on without a jump. It still takes
	// the full time.
	float start = group->GetAlpha(), end = isEnable ? 1 : 0;
	// With nothing to fade, the same time passes, so the routine lasts about equally long either
	// way.
	if(start != end)
		co_await _Change(kFade, true, true, [=](float t) { group->SetAlpha(t >= 1 ? end : Lerp(start, end, t)); });
	else
		co_await Seconds(kFade);
	// Only after the fade, which could not be seen on a bar that is already off.
	if(!isEnable)
		bar->SetActive(false);
}
