// What a building gives, and how it is raised: the popup that informs, the panel that starts a level-up or finishes
// it for diamonds, and the countdown on the lobby's labels. The rules are rules/building.h.

#include "backend/answer_views.h"
#include "backend/game_client.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/buildings/building_effects.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/home_buildings.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "rules/building.h"
#include "rules/resources.h"

// The panel, its button and the countdown share the building through the lobby's
// Current_BuildingLevelType: BuildingLevelUpSetting sets it, BuildingLevelUpStart acts on it and
// clears it. The information popup takes its type as an argument and leaves that field alone.
class BuildingPopups : public Component {
public:
	Obj RT_BuildingStatus, RT_BuildingLevelUp;

	void BuildingStatusInfomationSetting(std::string Type);
	// The top bar's button: of the facility that is open.
	void BuildingInfomationClick() { BuildingStatusInfomationSetting(Lobby().WindowSegments().at(1)); }
	// Completes a level-up that is due; else opens the panel.
	void BuildingLevelUpSetting(std::string Type);
	// The panel's button: starts the level-up, or finishes the one that runs.
	void BuildingLevelUpStart();
	Routine BuildingLevelUpCalculator();
	void RefreshPanel(); // while it is open

private:
	// Draws the costs of a start, or of finishing at once if the building is rising already.
	void ShowPanel(const HomeBuilding &building);
	void ShowFinishNow(std::string_view type);
	// For a level-up whose time has run out, which needs no panel.
	void Complete(const std::string &type);
	// Like FinishNow, answers false if the rule refuses, and then nothing is queued or reported.
	bool Start(const std::string &type);
	bool FinishNow(const std::string &type);
};

COMPONENT(BuildingPopups, RT_BuildingStatus, RT_BuildingLevelUp)
HANDLERS(BuildingPopups, BuildingInfomationClick, BuildingLevelUpSetting, BuildingLevelUpStart)

namespace {

// The rows that each popup holds; effects beyond these would not be shown.
constexpr int kEffectRows = 8;
constexpr const char *kPanelWindow = "BuildingLevelUpPopup";
constexpr Color kGain{0.35f, 0.79f, 0.65f, 1};

// The picture may be of another level than the text: the panel shows the building as it will look,
// the information popup as it is.
void ShowHead(const Obj &panel, const HomeBuilding &building, int level, int picturedLevel)
{
	SetText(panel, "Image_TopBG/Text_Name", LocalizationText(building.title));
	SetText(panel, "Image_TopBG/Text_Level", LevelText(level));
	panel->Find<Image>("Group_Building/Image_Building")->SetSprite(FindSprite("ui_building", building.ModelAt(picturedLevel)));
}

// Shows a row for each effect, with its label, and answers these rows.
std::vector<Obj> ShowEffectRows(const Obj &panel, const std::vector<BuildingEffect> &effects)
{
	std::vector<Obj> rows;
	for(size_t i = 0; i < kEffectRows; i++) {
		const Obj row = panel->Find("Group_Effect/Image_BG/" + Numbered(int(i)));
		// Unused rows are hidden and not just skipped, as the popup may last have shown a building
		// with more effects.
		row->SetActive(i < effects.size());
		if(i < effects.size())
			SetText(rows.emplace_back(row), "", LocalizationText(effects[i].Label));
	}
	return rows;
}

void ShowStep(const Obj &panel, std::string_view type, int level)
{
	SetText(panel, "Group_Effect/Image_TopBG/Text_CurValue", LevelText(level));
	SetText(panel, "Group_Effect/Image_TopBG/Text_NextValue", LevelText(level + 1));
	// Read in step by index, so both levels must give the same rows in the same order, as
	// BuildingEffects does for one type.
	const std::vector<BuildingEffect> now = BuildingEffects(type, level), next = BuildingEffects(type, level + 1);
	const std::vector<Obj> rows = ShowEffectRows(panel, now);
	for(size_t i = 0; i < rows.size(); i++) {
		SetText(rows[i], "Text_CurValue", now[i].Value);
		SetText(rows[i], "Text_NextValue", next[i].Value, next[i].Value == now[i].Value ? StaticFunction::White : kGain);
	}
}

Obj Requirement(const Obj &panel, int place) { return panel->Find("Group_Resource/Image_BG/Resource_" + Numbered(place)); }

bool ShowRequirement(const Obj &widget, int owned, int needed)
{
	const bool isMet = owned >= needed;
	widget->SetActive(true);
	SetText(widget, "Text_Cur", Format(owned, "n0"), StaticFunction::GetColor(isMet ? "Blue" : "Red"));
	SetText(widget, "Text_Price", Format(needed, "n0"));
	Show(widget, "Image_Check", isMet);
	Show(widget, "Image_Fail", !isMet);
	return isMet;
}

void ShowButton(const Obj &panel, const char *key, double seconds, bool isActive)
{
	// Both faces get the text and the time, whichever of them ShowFaces then shows.
	for(const char *name : {"Image_Active", "Image_Inactive"}) {
		const Obj face = panel->Find(name);
		SetText(face, "Text", LocalizationText(key));
		SetText(face, "Image_Time/Text", PlainClock(seconds));
	}
	ShowFaces(panel, isActive);
}

// The panel asks the stars of every building, the rule only of the naval command.
void ShowStartCosts(const Obj &panel, int level)
{
	bool canStart =
	        ShowRequirement(Requirement(panel, 0), Player().BuildingData.NavalCommandData.BattleStar, level * kStarsPerLevel);
	Price price = BuildingLevelUpPrice(level);
	// Moves the last part to the front: {a, b, gold} becomes {gold, a, b}. The price must have at
	// least one part, or end() - 1 would lie outside it.
	std::rotate(price.begin(), price.end() - 1, price.end()); // gold is paid last and shown first
	int place = 0;
	for(const ResourcePrice &part : price) {
		// Place 0 holds the stars, so the first part goes to place 1.
		const Obj widget = Requirement(panel, ++place);
		ShowMaterialIcon(widget, "Image_Icon", part.Index);
		// The widget is drawn for each part, even when an earlier one could not be met.
		canStart &= ShowRequirement(widget, ResourceCount(part.Index), part.Count);
	}
	ShowButton(panel, "UI_PopUp_BuildingUpgrade", BuildingLevelUpSeconds(level), canStart);
}

void TellOfNewLevel(const std::string &type, DateTime now, bool isQuick, int accountLevelBefore)
{
	// Expects the level-up to be done already and accountLevelBefore to have been read before it,
	// so that a rise of the account can be told.
	Client().ShowAccountExperience(accountLevelBefore);
	QueueWrite(kLevelUpConfirmWrite.As(type), {{"EndTime", now}, {"isQuick", isQuick}});
	Client().AlarmPopup("UI_PopUp_BuildingUpgrade_Notice");
}

// What the label over a building shows of its level-up.
struct LabelTimer {
	const char *Type;
	BuildingLevel State;
	Obj Timer, Button, Plus, Check;
	Handle<Text> Time;

	explicit LabelTimer(const HomeBuilding &building) : Type(building.type), State(BuildingOf(building.type))
	{
		const Obj label = Lobby().RT_Lobby->Find(std::string("Group_Center/") + building.label);
		Timer = label->Find("Group_Timer");
		Time = Timer->Find<Text>("Text");
		Button = label->Find("Image_BG/Image_LevelUp");
		Plus = Button->Find("Image_Plus");
		Check = Button->Find("Image_Check");
	}

	void Draw(DateTime now) const
	{
		const double left = BuildingSecondsLeft(Type, now);
		Timer->SetActive(true);
		Time->SetText(PlainClock(left));
		Button->SetActive(true);
		// The check mark means that BuildingLevelUpSetting would now complete the level-up instead
		// of opening the panel; until then the plus stands for finishing early.
		Plus->SetActive(left > 0);
		Check->SetActive(left <= 0);
	}
};

const BackRow panelOverLobby(0, kPanelWindow, {.closes = "Popup_BuildingLevelUp"});
const BackRow panel(2, kPanelWindow, {.closes = "Popup_BuildingLevelUp"});
const BackRow information(3, "BuildingInfomationPopup", {.closes = "Popup_BuildingStatus"});
const LobbyTask levelUps(50, [](Manager_UI &frame) { return frame.Get<BuildingPopups>()->BuildingLevelUpCalculator(); });
const TrueRecordsView trueRecords([] {
	if(const Handle<BuildingPopups> popups = Screen<BuildingPopups>())
		popups->RefreshPanel();
});

} // namespace

void BuildingPopups::BuildingStatusInfomationSetting(std::string Type)
{
	const HomeBuilding *building = FindHomeBuilding(Type);
	if(!building)
		return;
	const Obj popup = RT_BuildingStatus->Find("Image_Popup");
	const int level = BuildingOf(Type).Level;
	ShowHead(popup, *building, level, level);
	const std::vector<BuildingEffect> effects = BuildingEffects(Type, level);
	const std::vector<Obj> rows = ShowEffectRows(popup, effects);
	for(size_t i = 0; i < rows.size(); i++)
		SetText(rows[i], "Text", effects[i].Value);
	PlaySound();
	Lobby().OpenPopup("BuildingInfomationPopup", RT_BuildingStatus);
}

void BuildingPopups::BuildingLevelUpSetting(std::string Type)
{
	const HomeBuilding *building = FindHomeBuilding(Type);
	if(!building)
		return;
	Lobby().Current_BuildingLevelType = Type;
	// ShowFinishNow writes the seconds left here; 0 stands for a panel that offers a start.
	Lobby().isQuickBuildingLevel = 0;
	// A level-up that is due is completed by this very call, and the panel is not opened.
	if(BuildingOf(Type).IsRising() && BuildingSecondsLeft(Type, WriteTime()) <= 0)
		return Complete(Type);
	ShowPanel(*building);
	PlaySound();
	Lobby().OpenPopup(kPanelWindow, RT_BuildingLevelUp);
}

void BuildingPopups::RefreshPanel()
{
	// The type can outlast the panel, as only BuildingLevelUpStart clears it here, so the panel
	// must also be on screen.
	if(const HomeBuilding *building = FindHomeBuilding(Lobby().Current_BuildingLevelType);
	   building && RT_BuildingLevelUp->IsActiveSelf())
		ShowPanel(*building);
}

void BuildingPopups::ShowPanel(const HomeBuilding &building)
{
	const Obj popup = RT_BuildingLevelUp->Find("Image_Popup");
	const BuildingLevel state = BuildingOf(building.type);
	ShowHead(popup, building, state.Level, state.Level + 1);
	ShowStep(popup, building.type, state.Level);
	if(!state.IsRising())
		return ShowStartCosts(popup, state.Level);
	// Only place 1 is needed, for the diamonds; places that the costs of a start left visible are
	// hidden. ShowRequirement switches them on again when such costs are drawn.
	for(int place = 0; place < 4; place++)
		Requirement(popup, place)->SetActive(place == 1);
	ShowFinishNow(building.type);
}

void BuildingPopups::ShowFinishNow(std::string_view type)
{
	const Obj popup = RT_BuildingLevelUp->Find("Image_Popup");
	// One moment serves for the time and the price, so that they belong together.
	const DateTime now = WriteTime();
	Lobby().isQuickBuildingLevel = float(BuildingSecondsLeft(type, now));
	const Obj price = Requirement(popup, 1);
	ShowMaterialIcon(price, "Image_Icon", kDiamonds);
	const bool canPay = ShowRequirement(price, ResourceCount(kDiamonds), BuildingQuickPrice(type, now));
	ShowButton(popup, "UI_PopUp_BuildingUpgrade_Quick", Lobby().isQuickBuildingLevel, canPay);
}

void BuildingPopups::Complete(const std::string &type)
{
	const DateTime now = WriteTime();
	// Kept from before, since finishing a building may raise the account level.
	const int accountLevel = Player().PlayerData.Level;
	FinishBuildingLevelUp(type, now);
	TellOfNewLevel(type, now, type == "NavalCommand", accountLevel);
	Lobby().LobbyUIOBjSetting();
}

void BuildingPopups::BuildingLevelUpStart()
{
	const std::string type = Lobby().Current_BuildingLevelType;
	// If the rule refuses, the panel stays open and the type stays set, so the button can be
	// pressed again.
	if(IsBuilding(type) && !(BuildingOf(type).IsRising() ? FinishNow(type) : Start(type)))
		return;
	PlaySound("Button_Purchase");
	Lobby().LobbyUIOBjSetting();
	Lobby().Current_BuildingLevelType.clear();
	Lobby().BackButton(); // after a finish the panel is closing already, and its lock turns this away
}

bool BuildingPopups::Start(const std::string &type)
{
	const DateTime now = WriteTime();
	if(!StartBuildingLevelUp(type, now))
		return false;
	QueueWrite(kLevelUpWrite.As(type), {{"StartTime", now}});
	// The level rises only at the finish, so here it still gives the price of the step just begun.
	ReportSpending("Building_Start", BuildingLevelUpPrice(BuildingOf(type).Level));
	return true;
}

bool BuildingPopups::FinishNow(const std::string &type)
{
	const DateTime now = WriteTime();
	// Both are read before the finish: the price depends on the time left, and the account level
	// may rise with it.
	const int price = BuildingQuickPrice(type, now), accountLevel = Player().PlayerData.Level;
	if(!FinishBuildingLevelUp(type, now))
		return false;
	Client().Firebase_ConsumeResource("Building_QuickConfirm", kDiamonds, price);
	// Read after the finish, so this is the new level.
	Client().Firebase_BuildingLevelUp(type, BuildingOf(type).Level);
	// The panel leaves the path first: a new account level adds a popup of its own.
	DropWindow(true);
	Lobby().StartRoutine(Lobby().UIObjEndPresentation(RT_BuildingLevelUp));
	TellOfNewLevel(type, now, true, accountLevel);
	return true;
}

// The labels and the price move by whole seconds. Whoever lays the labels out anew leaves the check mark to this.
Routine BuildingPopups::BuildingLevelUpCalculator()
{
	// The widgets are looked up once and not in every frame.
	const std::vector<LabelTimer> labels(HomeBuildings().begin(), HomeBuildings().end());
	for(DateTime priced; Manager_Playfab::Instance(); co_await NextFrame()) {
		const DateTime now = WriteTime();
		// The exchange stores the new time and answers the old one; many frames share a second,
		// and only the first of them redraws the price.
		const bool isNewSecond = std::exchange(priced, now) != now;
		for(const LabelTimer &label : labels) {
			if(!label.State.IsRising())
				continue;
			label.Draw(now);
			// The price depends on the time left. Several buildings may be rising, so only the one
			// on the panel redraws it.
			if(isNewSecond && RT_BuildingLevelUp->IsActiveSelf() && Lobby().Current_BuildingLevelType == label.Type)
				ShowFinishNow(label.Type);
		}
	}
}
