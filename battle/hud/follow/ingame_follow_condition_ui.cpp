/*
 * Puts reload and repair timers over the mounts of the ship the camera follows. Init makes the
 * timers once. Follow deals them out anew in each frame, in the order of the ship's module list,
 * so a timer belongs to no mount for good, and those left over are hidden.
 */
#include "battle/hud/follow/ingame_follow_condition_ui.h"

#include "battle/control/util_control_camera.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/data/format.h"

COMPONENT(IngameFollowConditionUI, m_Color_Live, m_Color_Broken, m_Icon_MainGun, m_Icon_Torpedo)

namespace {

constexpr int kTimers = 12;

} // namespace

void IngameFollowConditionUI::Init()
{
	InitWidget(0, false);
	m_GunIcon = FindSprite(m_Icon_MainGun);
	m_TorpedoIcon = FindSprite(m_Icon_Torpedo);
	for(const Obj &timer : Multiply(Find("Module"), kTimers))
		m_Module.push_back(
		        {timer->Get<CanvasGroup>(), timer->Find<Image>("Lim"), timer->Find<Image>("Icon"), timer->Find<Text>("Timer")});
	m_IsInit = true;
}

// A ship with more mounts than there are timers shows her first ones.
void IngameFollowConditionUI::Follow()
{
	const Handle<UnitControl_Ship> ship = BattleCamera().GetExploreModeTarget();
	m_Group->SetAlpha(ship ? 1 : 0);
	if(!ship)
		return;
	auto timer = m_Module.begin();
	for(const ModuleStatus &module : ship->GetModuleList())
		if(timer != m_Module.end() && (module.Type == ModuleType::MainGun || module.Type == ModuleType::Torpedo))
			ShowModule(*timer++, module);
	for(; timer != m_Module.end(); ++timer)
		timer->m_Group->SetAlpha(0);
}

void IngameFollowConditionUI::ShowModule(ModuleUI &timer, const ModuleStatus &module) const
{
	// A broken mount counts as not loaded whatever its reload says, so its repair is what shows.
	const bool isBroken = !module.RepairEndCheck(), isLoaded = !isBroken && module.ReloadEndCheck();
	timer.m_Lim->SetColor(isBroken ? m_Color_Broken : m_Color_Live);
	timer.m_Lim->SetFill(isLoaded ? 1 : 1 - (isBroken ? module.GetLastRepairRate() : module.GetReloadRate()));
	timer.m_Icon->SetSprite(module.Type == ModuleType::Torpedo ? m_TorpedoIcon : m_GunIcon);
	timer.m_Icon->SetEnabled(isLoaded);
	timer.m_Timer->SetEnabled(!isLoaded);
	const int seconds = isBroken ? module.GeLastRepair_Int() : module.GetLastReload_Int();
	// The text is written just when the number changes, and time starts at -1 so that the first
	// number is written too. A loaded mount leaves time alone, so it still matches the hidden
	// text.
	if(!isLoaded && std::exchange(timer.time, seconds) != seconds)
		timer.m_Timer->SetText(Format(seconds));
	MoveTo(timer.m_Group->GetObject(), PlaceOf(module.Root->GetPosition()));
	timer.m_Group->SetAlpha(1);
}
