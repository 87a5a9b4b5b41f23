/*
 * Refreshes the clock, both sides' bars and the objective until the battle's sequence reaches End,
 * and fetches sinkings from the game manager one at a time. Each sinking fills a shared banner,
 * whose next use is held back by m_NextBanner. Text is rewritten only when the second or the
 * objective has changed. Init() must come first, as it finds the elements and builds a mark for
 * each occupied ship slot.
 */
#include "battle/hud/panels/ingame_progress_ui.h"

#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/result_info.h"
#include "battle/control/util_control_time.h"
#include "battle/hud/follow/follow_widget.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/elements.h"

RECORD(IngameProgressUI::BattleResultColor, Background, Inner)
COMPONENT(IngameProgressUI, m_BattleResultColor_Ally, m_BattleResultColor_Enemy)

namespace {

constexpr float kBannerTime = 2, kBannerGap = 1; // seconds
constexpr float kMarkSpacing = 1.5f;             // in widths of a mark
constexpr Color kSunk{0, 0, 0, 1};

// The unit must have a ship, whose specification gives the name.
void ShowUnit(const Obj &plate, const UnitControl &unit, Color color)
{
	ShowCategory(*plate->Find<Image>("Category"), unit);
	SetColor(plate, "Category", color);
	SetText(plate, "Name", unit.UC_Ship->m_SpecStatus->Name, color);
}

} // namespace

void IngameProgressUI::StatusBar::Init(const Obj &root, const std::string &side, const LegionUnitGroupInfo *group,
                                       float direction)
{
	const Obj bar = root->Find(side + "Progress");
	// A group without members counts as none. The pointer doesn't own the group, which therefore
	// has to outlive the bar.
	m_Group = group && !group->m_Member.empty() ? group : nullptr;
	bar->Get<CanvasGroup>()->SetAlpha(m_Group ? 1 : 0);
	if(!m_Group)
		return;

	const Obj marks = bar->Find(side + "Check"), first = marks->GetChild(0);
	// With a mark 40 units wide and direction -1, the step is -60, so the third mark stands 120 to
	// the left of the first.
	const Vec3 step = kRight * (direction * kMarkSpacing * first->Layout()->GetWidth());
	for(const Handle<UnitControl_Ship> &ship : m_Group->m_Member) {
		if(ship->m_SlotStatus == ShipSlotStatus::Empty)
			continue;
		// The layout's own mark serves the first ship and is the pattern for the rest. Placing by
		// the number of marks made so far closes the gaps that empty slots would leave.
		const Obj mark = m_Check.empty() ? first : Clone(first, marks);
		mark->SetLocalPosition(first->GetLocalPosition() + step * float(m_Check.size()));
		const Handle<Image> icon = mark->Get<Image>();
		ShowCategory(*icon, *ship->m_UnitControl);
		m_Check.push_back({ship, icon});
	}
	m_HP = bar->Find<Image>(side + "HP/Value");
	Refresh();
}

void IngameProgressUI::StatusBar::Refresh()
{
	if(!m_Group)
		return;
	// 450 of 600 points fill 0.75 of the bar; a maximum of 0 gives an empty bar instead of a
	// division by zero.
	m_HP->SetFill(m_Group->SurvivabilityMax > 0 ? float(m_Group->SurvivabilityCurrent) / float(m_Group->SurvivabilityMax) : 0);
	for(const Mark &mark : m_Check)
		if(mark.Ship->m_SlotStatus == ShipSlotStatus::Destroy)
			mark.Icon->SetColor(kSunk);
}

void IngameProgressUI::Init()
{
	InitFrame();
	Manager_Game &game = *Manager_Game::Instance();
	m_Time = m_Root->Find<Text>("Time/Value");
	ShowClock();
	m_AllyProgress.Init(m_Root, "Ally", game.m_GroupInfo_AllyMain.get(), -1);
	m_EnemyProgress.Init(m_Root, "Enemy", game.m_GroupInfo_EnemyMain.get(), 1);
	m_Objective = m_Root->Find<Text>("Objective");
	m_Objective->SetText(game.GetObjectiveInfo(true));
	m_BattleResult = m_Root->Find("BattleResult");
	SetShown(*m_BattleResult->Get<CanvasGroup>(), false);
	m_IsInit = true;
}

void IngameProgressUI::Refresh()
{
	// This relies on the order of the sequence's enumerators: all those before End show the panel.
	const bool isShown = CurrentSequence() < SequenceType::End;
	m_Group->SetAlpha(isShown ? 1 : 0);
	if(!isShown)
		return;
	ShowProgress();
	// The time is checked before the manager is asked, so a sinking isn't fetched while the banner
	// is still busy.
	if(GameTime() < m_NextBanner)
		return;
	if(const Ref<ResultInfo> sinking = Manager_Game::Instance()->GetDestroyInfoCheck(ResultType::Destroy))
		Announce(*sinking);
}

void IngameProgressUI::ShowProgress()
{
	ShowClock();
	m_AllyProgress.Refresh();
	m_EnemyProgress.Refresh();
	if(const std::string &objective = Manager_Game::Instance()->GetObjectiveInfo(false); objective != m_Objective->GetText())
		m_Objective->SetText(objective);
}

void IngameProgressUI::ShowClock()
{
	const UtilControl_Time &clock = *Manager_Game::Instance()->m_TimeControl;
	const int second = FloorToInt(clock.m_Time);
	// m_Second begins at -1, so a clock starting at 0 or later is written on the first call.
	if(std::exchange(m_Second, second) != second)
		clock.TimerText(*m_Time, true, true, false);
}

void IngameProgressUI::Announce(const ResultInfo &sinking)
{
	ShowShooter(sinking.Shooter);
	m_BattleResult->Find<Image>("Weapon")->SetSprite(Manager_UI_Ingame::GetDamageTypeIcon(sinking.DamageType));
	const BattleResultColor &colors = ColorsOf(*sinking.Target);
	SetColor(m_BattleResult, "Target", colors.Background);
	ShowUnit(m_BattleResult->Find("Target"), *sinking.Target, colors.Inner);

	CanvasGroup &banner = *m_BattleResult->Get<CanvasGroup>();
	Fade(banner, 0, 1);
	// Two fades of kHudFade each are taken off the banner's two seconds, and the rest is for
	// reading. A banner begun at game time 100 lets the next one come from 103.
	Fade(banner, 1, 0, kBannerTime - 2 * kHudFade);
	m_NextBanner = GameTime() + kBannerTime + kBannerGap;
}

// An enemy's icon heads the other way.
void IngameProgressUI::ShowShooter(const UnitControl *shooter)
{
	const Obj plate = m_BattleResult->Find("Shooter");
	if(!shooter) {
		plate->Find<Image>("Category")->SetEnabled(false);
		return SetText(plate, "Name", "Unknown");
	}
	ShowUnit(plate, *shooter, ColorsOf(*shooter).Inner);
	// The plate is reused, so the angle is written for allies too; otherwise an earlier enemy's
	// turn would remain.
	plate->Find("Category")->SetLocalEuler({0, shooter->m_Legion == Legion::Ally ? 0 : 180, 0});
}

const IngameProgressUI::BattleResultColor &IngameProgressUI::ColorsOf(const UnitControl &unit) const
{
	return unit.m_Legion == Legion::Ally ? m_BattleResultColor_Ally : m_BattleResultColor_Enemy;
}
