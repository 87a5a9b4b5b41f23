#pragma once
// The one director of the story's scenes and of the tutorials: an overlay with portraits and a text panel, and two
// covers that darken all but one control. It outlives scenes and is hidden while it has nothing to tell. Its waits
// are real time, because a battle stands still while it talks.
//
// Declared here once, written in one file a concern: manager_dialog (overlay and scenes), first_battle, tutorial_runner.

#include "battle/control/battle_partners.h"
#include "core/kit/singleton.h"
#include "core/records/story.h"
#include "rules/writes.h"

class UnitControl_Ship;
struct TutorialStep;

class Manager_Dialog : public Orvendale::Singleton<Manager_Dialog>, public DialogDirector {
public:
	bool isAuto = false; // finished lines pass by themselves
	float AutoTimer = 5;
	bool isSkip = false; // a touch is pending
	bool isEnd = false;  // a scene of the first play needs no closing touch any more
	bool isDialog = false;
	bool isTutorialStart = false;
	bool isDataReset = false; // a tutorial has emptied the first train's slot, on the device only
	int CurrentTutorialSequence = 0;
	int CurrentDialogSequence = 0;
	Ref<TutorialStatus> CurrentTutorialStatus;
	Ref<DialogTable> Dialog;
	RoutineHandle Coroutine_Dialog, Coroutine_Tutorial, Coroutine_Text;

	void OnCreated() override;
	void OnLateStep() override;
	void OnDestroyed() override;

	void DialogStart(const std::string &Index, bool isOpen) override;
	bool IsDialog() const override { return isDialog; }
	bool IsTutorialStart() const override { return isTutorialStart; }
	void ForcedDestroy() override { SetDestroy(); }

	void DialogClick();
	void TutorialStart(const std::string &Index, int StartSequence);
	void TutorialNext();

private:
	enum class Shape { Circle, Box };
	enum class Guide { Touch, Focus };

	// --- manager_dialog.cpp
	void Begin(); // from a clean overlay
	void End();
	Routine Appear(std::string path, float seconds = kFade);
	Routine Vanish(std::string path);
	Routine Fade(Obj element, float from, float to, float seconds);
	void ClearTexts();
	// Lays a frame and its cover over a control and keeps them there. Without a size they take the control's.
	void Highlight(Shape shape, Obj target, Guide guide, Vec2 size = Vec2(0));
	void FollowTarget();
	void OnFrameTouch(Listener listener);
	void HideHighlights();
	bool MayTellStory() const;
	Routine _DialogStart();
	Routine Say(Ref<DialogStatus> line);
	void DialogImageSetting(const DialogStatus &dialog);
	Routine _TextEffect(std::string _curstring, float _countpersecond);
	Routine Touch();
	Routine Advance();
	Routine RewardOpenTutorial();
	void TutorialResultPush();
	void CompleteTutorial(WriteValues more = {});

	// --- first_battle.cpp
	Routine _DialogStart_IngameTutorial();
	Routine AfterLine(int line);
	Routine PointAtSailButton();
	Routine PointAtEnemy();
	Routine PointAtStartButton();
	Routine PointAtFleetMode();
	Routine OrderShip(Handle<UnitControl_Ship> ship, bool isRejoining);
	Routine PickShip(Handle<UnitControl_Ship> ship);
	Routine Press(Obj control, Listener action);
	Routine LetBattleRun(float seconds, Handle<UnitControl_Ship> selected);
	void ReleaseBattle();

	// --- tutorial_runner.cpp
	Routine _TutorialNext();
	Routine Perform(const TutorialStep *step);
	Routine DimIntro();
	Routine NextLine();
	Routine Resume(float delay);
	Routine ClearStage();
	Routine Countdown(Ref<TutorialStatus> tutorial);
	void TutorialPopupSetting(const TutorialStatus &tutorial, bool isStart);
	Routine PointAt(const TutorialStep *step);
	void PresentShip();
	void RewardCrew();
	void ShowResult(const char *slot);
	void Chain(const TutorialStep &step);

	static constexpr float kFade = 0.15f;
	int CanvasSortOrigin = 0;
	Obj DialogPrefab;
	Obj m_Target, m_Frame, m_Cover; // of the highlight that shows
	Vec2 m_FrameSize{0};
	bool m_HoldsBattle = false; // its time stands still, or its ships can't sink
};

// The first letters of a line with colour spans, with the span closed that they end in.
std::string TypedPart(std::string_view line, size_t letters);
