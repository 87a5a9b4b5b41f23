// The campaign's chapters, stages and difficulties, and what waits at the chosen one.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "modes/sortie/battle_entry.h"
#include "modes/sortie/manager_battle.h"
#include "modes/sortie/sortie_parts.h"
#include "rules/common_writes.h"

// Lets the player choose a chapter, stage and difficulty, and handles the first rewards and the
// scenario switch. Taps are checked against the open stages and the earned stars, then go through
// ChooseStage or ChooseDifficulty, which redraw the buttons and details. The choice is kept as the
// selected buttons, which ChosenStage turns back into numbers, and CurrentBattleFrontInfo keeps
// the stage's record. A stage has to be chosen before difficulties and rewards are handled, since
// those read it.
HANDLERS(Manager_Battle, Battle_FrontlineClick, Battle_FrontlineChapterClick, Battle_FrontlineStageClick,
         Battle_FrontlineDifficultyClick, Battle_ScenarioClick, Battle_FrontlineFirstClearRewardClick, Battle_FrontlineRules)

namespace {

using namespace StaticFunction;

constexpr int kChapters = 5, kStages = CampaignStage::kPerChapter;

constexpr const char *kChapterButtons = "Group_Stage/Group_ChapterType/";
constexpr const char *kStageButtons = "Group_Stage/Group_StageType/";
constexpr const char *kDetails = "Group_Stage/Group_Infomation/";

struct Look {
	Color Plate, Ink;
};
const Look kChosen{White, Black}, kOpen{Black.WithAlpha(0.9f), White}, kLocked{DarkGray.WithAlpha(0.6f), Gray};

// Being chosen outranks being open, so kLocked is left for a button that is neither.
const Look &LookOf(bool isChosen, bool isOpen) { return isChosen ? kChosen : isOpen ? kOpen : kLocked; }

void ShowChapter(const Obj &button, bool isChosen)
{
	const int chapter = NumberOf(button);
	const bool isOpen = chapter <= LastOpenStage().Chapter;
	const Look &look = LookOf(isChosen, isOpen);
	int stars = 0;
	// Stages with 3, 2 and 1 stars and the rest without any give 6, set against the most that the
	// chapter can bring.
	for(int stage = 0; stage < kStages; stage++)
		stars += CampaignStage{chapter, stage}.Stars();
	SetColor(button, "", look.Plate);
	SetText(button, "Text", LocalizationText("UI_Menu_Departure_Frontline_Title", chapter + 1), look.Ink);
	SetText(button, "Text_Value", OutOf(stars, kStages * CampaignStage::kStars), look.Ink);
	SetColor(button, "Image_Icon", isOpen ? look.Ink : White.WithAlpha(0.25f));
}

void ShowStage(const Obj &button, CampaignStage stage, bool isChosen)
{
	const Look &look = LookOf(isChosen, stage <= LastOpenStage());
	SetColor(button, "", look.Plate);
	SetText(button, "Text", SpacedName(stage), look.Ink);
	// The chosen button has a white plate, so its earned stars are black, while those on the dark
	// plates are white. With 2 stars the first two are painted as earned.
	const Color earned = isChosen ? Black : White, missing = isChosen ? Gray : White.WithAlpha(0.25f);
	const int stars = stage.Stars();
	for(int star = 0; star < CampaignStage::kStars; star++)
		SetColor(button, Numbered(star), star < stars ? earned : missing);
}

void ShowFirstRewards(const Obj &details, CampaignStage stage)
{
	for(int i = 0; i < CampaignStage::kStars; i++) {
		const Obj slot = details->Find("Group_ClearReward/" + Numbered(i));
		const bool isTaken = IsFirstRewardTaken(FirstRewardKey(stage, i));
		ShowGoods(slot, {kFirstRewards[i].Index, kFirstRewards[i].Count});
		Show(slot, "Image_Cover", isTaken);
		// Marks a reward that is earned but not yet taken. With 2 stars and the first reward
		// taken, reward 0 has the cover and reward 1 the mark; a later one that is still unearned
		// has neither.
		Show(slot, "Image_isSelect", !isTaken && i < stage.Stars());
	}
}

void ShowSwitch(const Obj &button, bool isOn)
{
	SetColor(button, "", isOn ? White : Black.WithAlpha(0.6f));
	SetColor(button, "Image_Icon", isOn ? Black : White.WithAlpha(0.25f));
}

} // namespace

// Both buttons must have been selected by ChooseStage, as nothing else holds these numbers.
CampaignStage Manager_Battle::ChosenStage() const
{
	return {NumberOf(RT_Frontline_ChapterSelect), NumberOf(RT_Frontline_StageSelect)};
}

void Manager_Battle::Battle_FrontlineClick()
{
	PlaySound();
	Manager_UI &lobby = *Manager_UI::Instance();
	AddWindow("Frontline", false);
	ShowBackdrop();
	lobby.StartRoutine(lobby.Presentation_End_Start(lobby.UIObjEndPresentation(Find("Group_Main")),
	                                                lobby.UIObjStartPresentation(Find("Group_Stage"))));
	Unfold(Find("Group_StageInfomation/Group_FleetInfo"));
	// The open methods work as switches, so the state is tested first; otherwise an open panel
	// would be folded on entry.
	if(RouteInfoState != Fold::Open)
		Battle_RouteInfoOpen(Find("Group_StageInfomation/Group_RouteInfo"));
	// Depart leaves its stage in these two fields, and the campaign reopens there. -1 means there
	// was no departure, so the last open stage is taken. They are cleared after this one use.
	ChooseStage(lastchapter == -1 ? LastOpenStage() : CampaignStage{lastchapter, laststage});
	lastchapter = laststage = -1;
	CurrentBattleType = "BattleFront";
}

// A chapter opens at its last open stage.
void Manager_Battle::Battle_FrontlineChapterClick(Obj Target)
{
	PlaySound();
	const int chapter = NumberOf(Target);
	// A chapter beyond the reached one is passed over without a word, while one that is reached
	// but not open gets the notice below. The silent test must therefore come first.
	if(chapter > ReachedStage().Chapter || Target == RT_Frontline_ChapterSelect)
		return;
	if(chapter > LastOpenStage().Chapter)
		return Toast("UI_Menu_Departure_Frontline_Update_Notice");
	// If the last open stage is number 3 of chapter 2, a tap on chapter 1 gives that chapter's
	// last stage and a tap on chapter 2 gives stage 3. The test above keeps the minimum from
	// falling into an earlier chapter than the one tapped.
	ChooseStage(std::min(CampaignStage{chapter, kStages - 1}, LastOpenStage()));
}

void Manager_Battle::Battle_FrontlineStageClick(Obj Target)
{
	PlaySound();
	const CampaignStage stage{ChosenStage().Chapter, NumberOf(Target)};
	if(stage > LastOpenStage())
		Toast(stage.Stage > kLastStage.Stage ? "UI_Menu_Departure_Frontline_Update_Notice"
		                                     : "UI_Menu_Departure_Frontline_Next_Notice");
	else if(Target != RT_Frontline_StageSelect)
		ChooseStage(stage);
}

// Each star opens the next difficulty.
void Manager_Battle::Battle_FrontlineDifficultyClick(Obj Target)
{
	PlaySound();
	// With no stars only difficulty 0 passes, and with one star 0 and 1 do.
	if(NumberOf(Target) > ChosenStage().Stars())
		Toast("UI_Menu_Departure_Frontline_Notice");
	else
		ChooseDifficulty(NumberOf(Target));
}

void Manager_Battle::ChooseStage(CampaignStage chosen)
{
	// The lookup comes before the fields are changed, so a stage without a record leaves the
	// former choice whole.
	const Ref<O_BattleFront> front = FindIndex(Tables().BattleFrontList, chosen.Index());
	if(!front)
		return Toast("UI_Menu_Departure_Frontline_Update_Notice");
	CurrentBattleFrontInfo = front;
	RT_Frontline_ChapterSelect = Find(kChapterButtons + Numbered(chosen.Chapter));
	RT_Frontline_StageSelect = Find(kStageButtons + Numbered(chosen.Stage));
	for(int chapter = 0; chapter < kChapters; chapter++)
		ShowChapter(Find(kChapterButtons + Numbered(chapter)), chapter == chosen.Chapter);
	for(int stage = 0; stage < kStages; stage++)
		ShowStage(Find(kStageButtons + Numbered(stage)), {chosen.Chapter, stage}, stage == chosen.Stage);
	// ChooseDifficulty asks ChosenStage for the stars and reads the record, so the buttons and the
	// record must be set by now. A new stage starts at difficulty 0, which needs no star.
	ChooseDifficulty(0);
	ShowFirstRewards(Find(kDetails), chosen);
	DescribeStage();
	Battle_ScenarioRefresh();
}

// Reads only the current record and not the chosen buttons, which is why BattleTutorial can call
// it without a choice.
void Manager_Battle::DescribeStage() const
{
	const Obj details = Find(kDetails);
	const O_BattleFront &front = *CurrentBattleFrontInfo;
	SetText(details, "Text_Title", LocalizationText(front.Name));
	SetText(details, "Text_Description", LocalizationText(front.Description));
	SetText(details, "Image_DifficultyInfo/Text", LocalizationText(front.Objective));
	SetPicture(details, "Image_Map", "ui_stage", front.Background);
}

void Manager_Battle::ChooseDifficulty(int chosen)
{
	const Obj details = Find(kDetails);
	for(int difficulty = 0; difficulty < CampaignStage::kStars; difficulty++) {
		const Obj button = details->Find("Group_Difficulty/" + Numbered(difficulty));
		// This is the comparison that the tap makes, so a button that looks open is also one that
		// can be chosen.
		const Look &look = LookOf(difficulty == chosen, difficulty <= ChosenStage().Stars());
		SetColor(button, "", look.Plate);
		SetColor(button, "Text", look.Ink);
		SetColor(button, "Image_Frame", look.Ink);
	}
	RT_Frontline_DifficultySelect = details->Find("Group_Difficulty/" + Numbered(chosen));
	SetText(details, "Image_Map/Image_Range/Text_Value", CurrentBattleFrontInfo->DifficultyRange.at(size_t(chosen)));
	SetText(details, "Image_Map/Image_EnemyLevel/Text_Value", EnemyLevel(*CurrentBattleFrontInfo, chosen));
	// The route on view is hidden before the field moves on, or it would stay on the map beside
	// the new one. Before the first choice the field is null.
	if(RT_MiniRoute)
		RT_MiniRoute->SetActive(false);
	RT_MiniRoute = details->Find("Image_Map/Group_Route/" + GetCurrentRouteIndex());
	RT_MiniRoute->SetActive(true);
}

void Manager_Battle::Battle_ScenarioRefresh()
{
	const Obj option = Find(kDetails)->Find("Group_ScenarioOption");
	ShowSwitch(option->Find("Image_Check"), Player().OptionData.isScenario);
	ShowSwitch(option->Find("Image_Cancel"), !Player().OptionData.isScenario);
}

void Manager_Battle::Battle_ScenarioClick(bool isScenario)
{
	PlaySound();
	// Stores the new value and compares the old one in a single step. A tap on the setting already
	// in force ends here and writes nothing.
	if(std::exchange(Player().OptionData.isScenario, isScenario) == isScenario)
		return;
	// The whole option record is written, so the change has to be made before it is turned into
	// JSON.
	ReplaceWrite(kOptionsWrite, "", {{"OptionData", ToJson(Player().OptionData)}});
	Battle_ScenarioRefresh();
}

void Manager_Battle::Battle_FrontlineFirstClearRewardClick(Obj Target)
{
	const std::string key = FirstRewardKey(ChosenStage(), NumberOf(Target));
	// Without a reward nothing is queued, played or shown. The write below uses the same key, and
	// only after the reward has been taken here.
	const std::optional<FirstReward> reward = TakeFirstReward(key, WriteTime());
	if(!reward)
		return;
	QueueWrite(kFirstRewardWrite, {{"Key", key}});
	PlaySound("SFX_Acquired");
	Manager_UI::Instance()->ResourceRefresh();
	Manager_Playfab::Instance()->Firebase_GetResource("Battle_FirstReward", reward->Index, reward->Count);
	MaterialResultSetting({reward->Index}, {reward->Count});
	// Drawn again last, so that the slot follows the reward's new state.
	ShowFirstRewards(Find(kDetails), ChosenStage());
}

void Manager_Battle::Battle_FrontlineRules()
{
	PlaySound();
	Screen<BattleEntry>()->Battle_StageRulePopup();
}
