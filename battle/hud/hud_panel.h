#pragma once
// What all panels of the battle's interface share. Each is a canvas of its own, so that hiding it
// is one switch and leaves it running; its first child is the panel proper, faded by its group.
// Fades run on real time: they go on while the battle is paused.

#include "core/game.h"
#include "core/records/enums.h"
#include "engine/ui/canvas.h"

class BattleInfo_Ingame;
class TweenUI;
class UtilControl_Camera;

constexpr float kHudFade = 0.15f; // seconds

class HudPanel : public Component {
public:
	void HideUI(bool isHide);
	Obj GetRoot() const { return m_Root; }
	bool GetInit() const { return m_IsInit; }

	void OnStep() final;

	Obj m_Root;
	Handle<CanvasGroup> m_Group;
	bool m_IsInit = false;

protected:
	// The first thing that a panel's Init does. It takes no input yet.
	void InitFrame(float alpha = 0);
	// Once a frame after Init.
	virtual void Refresh() {}
};

// Lets a group's controls be pressed, or lets touches through to what lies beneath.
void SetInput(CanvasGroup &group, bool takes);
void SetShown(CanvasGroup &group, bool shown); // at once, with its input
// From one alpha to another in the usual time.
void Fade(CanvasGroup &group, float from, float to, float delay = 0);
// One frame's worth of such a fade, for groups whose aim may change under way.
void StepFade(CanvasGroup &group, bool shown);

// How far the battle is; its result when there is no battle any more.
SequenceType CurrentSequence();
const BattleInfo_Ingame &CurrentBattle();
UtilControl_Camera &BattleCamera();
bool IsTutorialStage(); // where the player can neither pause nor choose a camera
TweenUI &HudTweens();
void LogButton(const char *handler); // where the battle's switches ask for it
