#pragma once
// The battle's interface. It starts the panels once the battle is set up, hides and shows them
// together, and carries out what their buttons and the back key ask: start, pause, abandon.
// The loading screen stays up until m_IsInit is set.

#include "battle/control/battle_partners.h"
#include "core/kit/singleton.h"
#include "engine/ui/picture.h"

class IngameErrorAlarmUI;
class IngameFadeUI;
class IngameFollowControlUI;
class IngameNormalPlayUI;
class IngameNormalReadyUI;
class IngameNormalResultUI;
class IngameOptionCameraUI;
class IngamePauseUI;
class IngameProgressUI;
class IngameResolutionUI;
class TweenUI;
class UnitControl;

class Manager_UI_Ingame : public Orvendale::Singleton<Manager_UI_Ingame>, public BattleInterface {
public:
	Handle<TweenUI> m_TweenUI;
	Handle<IngameResolutionUI> m_ResolutionUI;
	Handle<IngameFollowControlUI> m_FollowControlUI;
	Handle<IngameNormalReadyUI> m_NormalReadyUI;
	Handle<IngameNormalPlayUI> m_NormalPlayUI;
	Handle<IngameNormalResultUI> m_NormalResultUI;
	Handle<IngamePauseUI> m_PauseUI;
	Handle<IngameErrorAlarmUI> m_ErrorAlarmUI;
	Handle<IngameFadeUI> m_FadeUI;
	Handle<IngameOptionCameraUI> m_OptionCameraUI;
	Handle<IngameProgressUI> m_ProgressUI;
	bool m_IsInit = false;

	void OnCreated() override;
	void OnStep() override;

	bool GetInit() const override { return m_IsInit; }
	void Darken() override;
	void ShowCameraMode(CamModePlayType type) override;
	void ShowDamage(const UnitControl &hurt, int damage, bool hitBelt, bool nearMiss, PierceStatus pierceStatus,
	                bool moduleHit) override;
	Vec3 GetScreenInputLocalPos(Vec3 pixels) const override;

	void HideUI(bool isHide);

	void GameStart();
	void GamePause() override;
	void GameResume();
	void OpenPause();
	void ClosePause();
	void OpenAbandonMission();
	void SelectAbandonMission();
	void OpenResult();

	// None for what has no icon.
	static Sprite GetShipCategoryIcon(const UnitControl &unit);
	static Sprite GetShipCategoryIcon(MainCategory category);
	static Sprite GetDamageTypeIcon(DamageType type);

private:
	Routine Init();
	void InitPanels();

	float hideDelay = 0; // game time from which a drag brings the hidden interface back
};
