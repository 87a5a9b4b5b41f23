#pragma once
// While a unit is selected, two panels compare her with the one she fights: the own side's on the
// left, the enemy's on the right.

#include "battle/hud/hud_panel.h"
#include "engine/ui/text.h"

class UnitControl;

class IngameFollowInfoUI : public Component {
public:
	class InfoUI {
	public:
		InfoUI() = default;
		explicit InfoUI(Obj root);
		void SetValue(const UnitControl *unitControl); // none hides the panel
		Obj GetRoot() const { return m_Root; }

	private:
		void ShowWho();

		const UnitControl *m_Target_UC = nullptr;
		Obj m_Root;
		Handle<CanvasGroup> m_Group;
		Handle<Image> m_HealthBar;
		Handle<Text> m_CurrentHP;
		int m_CurrentHPValue = 0;
	};

	InfoUI m_Ally, m_Enemy;
	bool m_IsInit = false;

	void Init();
	bool GetInit() const { return m_IsInit; }
	Obj GetRoot() const { return GetHost(); }

	void OnStep() override;

private:
	Handle<CanvasGroup> m_Group;
	Handle<Image> m_Icon;
};
