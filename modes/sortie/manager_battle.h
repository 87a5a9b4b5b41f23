#pragma once
// The sortie window, from which every mode is entered. It is no battle controller but a piece of interface that
// outlives scenes: invisible while a battle runs and shown over the battle's sea when it has ended, so that a
// campaign route or a run in the foggy sea goes from battle to battle without the lobby. Whatever runs between
// two battles must therefore do without Manager_UI.
//
// Chapters, stages, difficulties and fleets count from 0 here; their buttons are named by two digits.
//
// Declared here once, written in one file a concern: window, overview, frontline, departure, sailing, bermuda.
#include "battle/control/battle_partners.h"
#include "core/kit/singleton.h"
#include "core/records/battle_modes.h"
#include "modes/sortie/battle_fleet_info.h"
#include "rules/sortie.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
} // namespace engine
class TweenMove;

class Manager_Battle : public Orvendale::Singleton<Manager_Battle>, public SortieDirector {
public:
	Obj RT_Battle;                 // the window's own object
	std::string CurrentBattleType; // "BattleFront", "DailyMission" or "Bermuda"

	// --- The foggy sea
	int BermudaDifficulty = 0;
	int BermudaChangeFleetSlot = -1;   // whose fleet is being replaced
	std::vector<int> BermudaFleetList; // in sailing order
	int CurrentFleetSequence = 0;      // the place in it of the fleet that sails
	int CurrentBermudaFleetOR = 0;     // battles that she can start on her supplies
	DateTime BermudaStartTime;
	RoutineHandle BermudaTimerRoutine;
	bool isBermudaPause = false;
	bool isBermudaEnd = false;

	// --- The campaign: what is chosen
	Obj RT_Frontline_ChapterSelect, RT_Frontline_StageSelect, RT_Frontline_DifficultySelect;
	int lastchapter = -1, laststage = -1; // of the sortie that is out: the front opens there again
	Ref<O_BattleFront> CurrentBattleFrontInfo;

	// --- The campaign: the sortie
	float BattleStartTime = 0;  // real time
	bool BF_FirstBattle = true; // the next battle gets a new record
	DifficultyType BF_Difficulty = DifficultyType::Normal;
	bool BF_Tutorial = false;
	int SelectFleetNum = -1;                             // while a fleet is out, the back action is this window's
	int CurrentSelectRouteNum = -1;                      // the node whose shortcut fleet is being picked
	std::vector<int> ShortcutRouteNum, ShortcutFleetNum; // nodes, and the fleet on each
	Battle_FleetInfo battle_FleetInfo;
	RoutineHandle SailRoutine;
	Records<O_BattleFront_Path> TargetPath;
	Handle<TweenMove> PlayerIconMove;
	Obj RT_MiniRoute, RT_CurrentStageRoute;
	Ref<O_BattleFront_Path> CurPath; // where the fleet stands; none before her first move
	int MaxOR = 0, CurrentOR = 0;    // her range, in moves

	enum class Fold { Open, Moving, Closed };
	Fold FleetInfoState = Fold::Open, RouteInfoState = Fold::Open;
	RoutineHandle BackButtonRoutine;

	void OnCreated() override;
	void OnStep() override;
	void ForcedDestroy() override { SetDestroy(); }

	// --- The window and its overview
	void Battle_Start(bool buttonAudio);
	void Battle_MainSetting();
	Routine Battle_StartPresentation();
	Routine Battle_EndPresentation();
	void Battle_PVEClick();
	void Battle_PVPClick();
	void Battle_BackButton();
	void Battle_RetreatConfirm();
	void Battle_InspectorRefresh(); // forgets the sortie

	// --- Around a battle
	void BattleStart();
	int GetFleetSurvivability(int fleetNum, int shipNum) const override
	{
		return battle_FleetInfo.GetFleetSurvivability(fleetNum, shipNum);
	}
	void SetFleetSurvivability(int fleetNum, std::span<const int> survivability) override
	{
		battle_FleetInfo.SetFleetSurvivability(fleetNum, survivability);
	}
	Routine BattleEnd(bool isWin) override;
	void VeiwControl(bool isView);
	void ShowBackdrop(); // in the lobby: the window is seen and takes touches, whatever a battle has left of it
	void BattleResultEnd();

	// --- What others ask
	bool isUsingFleet(int Fleet) const;
	std::string GetCurrentChapterIndex() const;
	std::string GetCurrentStageIndex() const;
	int GetCurrentDifficulty() const;
	std::string GetCurrentRouteIndex() const;
	const std::vector<int> &GetShortCutFleet() const { return ShortcutFleetNum; }
	int GetFleetNum() const { return SelectFleetNum; }
	int GetSelectFleet() const { return SelectFleetNum; }
	void SetCurrentRouteNum() { CurrentSelectRouteNum = -1; }

	// --- Timed changes, for what is shown without the lobby
	void TweenAlpha(Handle<CanvasGroup> group, float start, float end, float time);
	void TweenAlpha(Handle<Image> image, float start, float end, float time);
	void TweenAlpha(Handle<Text> text, float start, float end, float time);
	void TweenScale(Obj element, Vec3 start, Vec3 end, float time);
	void TweenRotation(Obj element, Quat start, Quat end, float time);

	// --- The campaign: chapters and stages
	void Battle_FrontlineClick();
	void Battle_FrontlineChapterClick(Obj Target);
	void Battle_FrontlineStageClick(Obj Target);
	void Battle_FrontlineDifficultyClick(Obj Target);
	void Battle_ScenarioRefresh();
	void Battle_ScenarioClick(bool isScenario);
	void Battle_FrontlineFirstClearRewardClick(Obj Target);
	void Battle_FrontlineRules();

	// --- The campaign: a stage before the departure
	void Battle_FrontlineStageInfomationClick();
	void Battle_FrontlineStageInfomationRefresh();
	void Battle_FrontlineSelectFleetClick();
	void Battle_FrontlineShortcurRouteFleetClick(Obj Target);
	void Battle_RouteInfoOpen(Obj Parent);
	void Battle_RouteInfoArrow(Obj arrow) { Battle_RouteInfoOpen(arrow->GetParent()); }
	int DepartureCost(int fleet) const; // hers, and that of the fleets on the shortcuts
	void SetSelectFleetNum(int Value);  // a shortcut's fleet, or the one that departs

	// --- The campaign: under way
	void Battle_SailStart();
	Routine Battle_Sailing();
	void Battle_FrontlineReplenishmentClick();
	void Battle_FrontlineReplaceFleetClick();
	void SelectFleetConfirm();
	void SelectFleetPopupEnd();
	void BattleTutorial();
	Routine Battle_BattleFrontEnd(bool isWin);
	Routine BattleFrontResult(bool isWin);

	// --- The panel of the fleet that is out
	void SetFleetInfo(int FleetNum) { battle_FleetInfo.SetFleetSpec(FleetNum); }
	void Battle_FleetInfoOpen(Obj Parent);
	void Battle_FleetInfoArrow(Obj arrow) { Battle_FleetInfoOpen(arrow->GetParent()); }
	void FleetDataUIRefresh(Obj Parent) const;

	// --- Daily missions, and the foggy sea before a run
	void Battle_DailyMissionClick(int Num);
	void Battle_BermudaClick();
	bool IsDepthOpen() const; // the chosen one
	void Battle_BermudaRefresh();
	void Battle_BermudaDifficultyRefresh();
	void Battle_BermudaFleetSelect(int Num);
	void Battle_BermudaFleetSelectConfirm(int Fleet);
	void Battle_BermudaFleetRelease(Obj Target);
	void Battle_BermudaFleetChange(Obj Target);
	void Battle_EnemyLevelDir(const std::string &Dir);

	// --- A run in the foggy sea
	void Battle_BermudaStart();
	void Battle_BermudaEnd(bool isWin);
	void Battle_BermudaFleetRefresh(int BermudaFleetSequence);
	void Battle_BermudaInfoRefresh();
	void Battle_BermudaResultRefresh(bool isLose);
	void Battle_BermudaCancel();

private:
	// When a scene of the story plays, as the last two digits of its code.
	enum class Moment { Departure = 1, Arrival = 2, Leaving = 3, Victory = 6 };
	enum class Way { Main, Shortcut };

	// --- window.cpp
	Routine _Battle_BackButton();
	Routine BackFromRoute();
	Routine BackFromBermuda();
	int m_SuppliesSeen = 0;
	void ShowTop();
	void ShowSupplies() const;
	bool PaySupplies(int cost, SupplyUse use); // false, and no change, when they are too few
	Routine FadeIn(Obj panel);
	Routine FadeOut(Obj panel);

	// --- frontline.cpp
	CampaignStage ChosenStage() const;
	void ChooseStage(CampaignStage chosen);
	void ChooseDifficulty(int chosen);
	void DescribeStage() const;

	// --- departure.cpp
	Obj Chart() const { return Find("Group_StageInfomation"); }
	void ShowChart(int difficulty);
	void PlaceShortcutFleet(int node, int fleet);
	void RemoveShortcutFleet(int node);
	void ForgetShortcuts();
	void Depart(int fleet);
	void TakeFleet(int fleet);
	void Unfold(Obj fleetPanel);
	Routine Slide(Handle<TweenMove> arrow, Fold from);
	Routine Swing(Fold from, Obj arrow, float openAngle, float closedAngle, Obj body, Vec3 closedScale);
	Routine Folding(Fold *state);

	// --- sailing.cpp
	Ref<O_BattleFront_Path> NextNode(Way way) const;
	int ShortcutFleetAhead() const; // -1: none
	Routine MoveTo(Ref<O_BattleFront_Path> node);
	void MoveIcon(const Obj &route, int from, int to);
	Routine ArriveAt(Ref<O_BattleFront_Path> node);
	Routine PlayScene(int node, Moment moment);
	void ShowRange() const;
	void OfferSupplies() const;
	Routine OfferNextMove();
	Routine AfterShortcut(bool isWin);

	// --- bermuda.cpp
	void PrepareBermuda();
	void ForgetBermudaRun();
	void PickBermudaFleet(int slot); // -1: one more
	Routine Battle_BermudaTimerRoutine();
	Routine Battle_BermudaRoutine(bool isFirst);
	Routine ShowBermudaChart();
	bool FindFleetToGoOn();
	void EndBermudaRun();
	std::string BermudaTime() const;
};
