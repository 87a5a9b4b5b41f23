// The small things of the follow layer: damage numbers, squadron markers and the timers of mounts.

#include "battle/control/battle_partners.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "battle/hud/follow/ingame_follow_condition_ui.h"
#include "battle/hud/follow/ingame_follow_plane_ui.h"
#include "battle/hud/follow/ingame_follow_unit_damage_ui.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/elements.h"
#include "core/kit/tween_ui.h"
#include "engine/data/format.h"

COMPONENT(IngameFollowUnitDamageUI, m_Color_NearMiss, m_Color_Normal, m_Color_Critical, m_Font_Normal, m_Font_Critical,
          m_FontSize_NP, m_FontSize_P, m_FontSize_OP, m_Damage_VelocityRight, m_Damage_VelocityUp, m_Damage_ForceOrigin,
          m_Damage_Gravity, m_Damage_Time)
COMPONENT(IngameFollowPlaneUI)
COMPONENT(IngameFollowConditionUI, m_Color_Live, m_Color_Broken, m_Icon_MainGun, m_Icon_Torpedo)

namespace {

constexpr int kNumbers = 100, kTimers = 12;
constexpr Color kOwnSquadron{1, 1, 1, 1}, kEnemySquadron{1, 0.227451f, 0.2941177f, 1};
constexpr float kThinLine = 2;
constexpr float kBlink = 0.5f;       // seconds out, and as many in again
constexpr Vec3 kParked{0, 10000, 0}; // where aircraft wait between their sorties

// The original and so many copies beside it that there are `count` in all, named by their number.
std::vector<Obj> Multiply(const Obj &original, int count)
{
	// Copies are taken from the original, which stays first in the list under its own name: a
	// count of 12 makes 11 clones.
	std::vector<Obj> all{original};
	for(int i = 1; i < count; i++) {
		all.push_back(Clone(original, original->GetParent()));
		all.back()->SetName(original->GetName() + "_" + Numbered(i));
	}
	return all;
}

} // namespace

// --- Damage numbers

void IngameFollowUnitDamageUI::Init()
{
	InitWidget(1, false);
	m_Normal = Font::Load(m_Font_Normal);
	m_Critical = Font::Load(m_Font_Critical);
	for(const Obj &number : Multiply(Find("Damage"), kNumbers)) {
		m_Numbers.push_back({number->Get<Text>(), number->Get<CanvasGroup>()});
		m_Numbers.back().Group->SetAlpha(0);
	}
	m_IsInit = true;
}

// The look is chosen in separate ways: a module hit goes before a near miss for the colour and
// also picks the font, while the size follows the pierce status alone.
void IngameFollowUnitDamageUI::SetDamage(int damage, bool nearMiss, PierceStatus pierceStatus, bool moduleHit, Vec3 worldPos)
{
	const float now = GameTime();
	const auto number = std::ranges::find_if(m_Numbers, [now](const Number &each) { return each.Expiry < now; });
	if(number == m_Numbers.end())
		return;

	Text &label = *number->Label;
	label.SetText(std::to_string(damage));
	label.SetColor(moduleHit ? m_Color_Critical : nearMiss ? m_Color_NearMiss : m_Color_Normal);
	label.SetFont(moduleHit ? m_Critical : m_Normal);
	label.SetFontSize(SizeOf(pierceStatus) * 2); // like all texts here it is shown at half scale

	number->Expiry = now + m_Damage_Time;
	number->HitPoint = worldPos;
	// The label may come back from an earlier flight, and its old offset would shift the new
	// start.
	number->Delta = Vec2(0);
	number->Velocity.x = EffectRandom().Range(-1.f, 1.f) * m_Damage_VelocityRight * m_Damage_ForceOrigin;
	// By the default fields the upward speed lies between 0.6 * 1.5 * 140 = 126 and 210 units a
	// second. Against a gravity of 210 the slowest number turns after 0.6 s, the fastest only at
	// the end of its one second.
	number->Velocity.y = EffectRandom().Range(0.6f, 1.f) * m_Damage_VelocityUp * m_Damage_ForceOrigin;
}

int IngameFollowUnitDamageUI::SizeOf(PierceStatus pierceStatus) const
{
	if(pierceStatus == PierceStatus::OverPierce)
		return m_FontSize_OP;
	return pierceStatus == PierceStatus::Pierce ? m_FontSize_P : m_FontSize_NP;
}

void IngameFollowUnitDamageUI::Follow()
{
	const float now = GameTime(), frameTime = FrameTime();
	for(Number &number : m_Numbers) {
		const bool flies = number.Expiry >= now;
		number.Group->SetAlpha(flies ? 1 : 0);
		if(!flies)
			continue;
		number.Delta += number.Velocity * frameTime;
		number.Velocity.y -= m_Damage_Gravity * frameTime;
		MoveTo(number.Label->GetObject(), PlaceOf(number.HitPoint) + number.Delta);
	}
}

// --- A squadron's marker

void IngameFollowPlaneUI::Init(Handle<UnitControl_Aircraft> uc_Aircraft)
{
	InitWidget(0, false);
	m_UC_Aircraft = uc_Aircraft;
	m_Plan = Find<Text>("Plan");
	m_Sequence = Find<Text>("Sequence");
	m_TargetLine = Find<Image>("TargetLine");
	m_SurfaceLine = Find("SurfaceLine")->GetAllBelow<Image>();
	m_Lim = Find<Image>("InfoGroup/Lim");
	m_Category = Find<Image>("InfoGroup/Category");
	m_Squadron = Find<Text>("InfoGroup/Squadron");

	const Color side = uc_Aircraft->m_Legion == Legion::Ally ? kOwnSquadron : kEnemySquadron;
	for(const Handle<Image> &image : {m_TargetLine, m_Lim, m_Category})
		image->SetColor(side);
	for(const Handle<Image> &line : m_SurfaceLine)
		line->SetColor(side);
	m_Category->SetSprite(Manager_UI_Ingame::GetShipCategoryIcon(uc_Aircraft->m_MainCategory));
	// Outside the level editor these three are hidden, and Follow skips ShowFlight by the same
	// test, so their texts are not filled either.
	for(const char *forEditor : {"Plan", "Sequence", "SurfaceLine"})
		Show(GetHost(), forEditor, LevelEditor::Present() != nullptr);
	m_IsInit = true;
}

void IngameFollowPlaneUI::Follow()
{
	const UnitControl_Aircraft &leader = *m_UC_Aircraft;
	// A hidden marker is left where it was, and the return below keeps it from using up its single
	// blink unseen.
	const bool flies = CurrentSequence() == SequenceType::Play && leader.m_SquadronInfo->Target && leader.m_Live;
	m_Group->SetAlpha(flies ? 1 : 0);
	if(!flies)
		return;

	// The place is handed on as it comes out of InsideCanvas, so the lines start from where the
	// marker is drawn.
	const Vec2 place = InsideCanvas(PlaceOf(leader.GetPredictionPoint(0)));
	MoveTo(GetObject(), place);
	ShowTarget(place);
	if(LevelEditor::Present())
		ShowFlight(place);
	ShowStrength();
	// The plan is tested first, so the flag is set only once the attack begins. Nothing here
	// clears it, so the marker blinks a single time.
	if(leader.m_FlightPlan == FlightPlan::Assult && !std::exchange(m_HasBlinked, true)) {
		HudTweens().SetTweenAlpha(m_Category, true, 1, 0, 0, kBlink);
		// Queued together with the fade out, this one starts 0.5 s later. The false keeps it from
		// setting its own starting alpha of 0 at once, which would cut the first fade short.
		HudTweens().SetTweenAlpha(m_Category, false, 0, 1, kBlink, kBlink);
	}
}

void IngameFollowPlaneUI::ShowTarget(Vec2 place)
{
	const Obj &target = m_UC_Aircraft->TargetOBJ;
	// The target is tested before its position is read. The parking place is compared exactly, and
	// a line to an aircraft waiting there would point at nothing in the battle.
	const bool attacks = target && m_UC_Aircraft->m_AttackCount > 0 && target->GetPosition() != kParked;
	m_TargetLine->SetEnabled(attacks);
	if(attacks)
		DrawLine(m_TargetLine->GetObject(), InsideCanvas(PlaceOf(target->GetPosition())) - place, kThinLine);
}

void IngameFollowPlaneUI::ShowFlight(Vec2 place)
{
	const UnitControl_Aircraft &leader = *m_UC_Aircraft;
	m_Plan->SetText(EnumName(leader.m_FlightPlan));
	m_Sequence->SetText(EnumName(leader.m_FlightSequence));
	const Vec2 surface = InsideCanvas(PlaceOf(Manager_Game::Instance()->WaterEffPos(leader.GetPredictionPoint(0))));
	m_SurfaceLine.front()->Layout().SetSize({kThinLine, glm::distance(place, surface)});
}

void IngameFollowPlaneUI::ShowStrength()
{
	const LegionAircraftSquadronInfo &squadron = *m_UC_Aircraft->m_SquadronInfo;
	m_Lim->SetFill(squadron.GetLifeRate());
	// The exchange stores the new count while the old one is compared, so the text is rebuilt only
	// on a change. A change in the size of Member alone does not redraw it.
	if(std::exchange(m_LiveCount, squadron.live_Count) != squadron.live_Count)
		m_Squadron->SetText(OutOf(m_LiveCount, int(squadron.Member.size())));
}

// --- The timers of mounts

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
	// Other kinds of module are passed over without using up a timer. Of 14 guns and tubes the
	// first 12 are shown; with 5, the loop below hides the remaining 7, which may still show an
	// earlier ship's mounts.
	for(const ModuleStatus &module : ship->GetModuleList())
		if(timer != m_Module.end() && (module.Type == ModuleType::MainGun || module.Type == ModuleType::Torpedo))
			ShowModule(*timer++, module);
	for(; timer != m_Module.end(); ++timer)
		timer->m_Group->SetAlpha(0);
}

void IngameFollowConditionUI::ShowModule(ModuleUI &timer, const ModuleStatus &module) const
{
	// Damage goes before reloading: a broken mount counts as not loaded even when its reload is
	// done, so the repair decides the colour, the fill and the seconds.
	const bool isBroken = !module.RepairEndCheck(), isLoaded = !isBroken && module.ReloadEndCheck();
	timer.m_Lim->SetColor(isBroken ? m_Color_Broken : m_Color_Live);
	// The rate is taken from 1, so a rate of 0.25 fills three quarters.
	timer.m_Lim->SetFill(isLoaded ? 1 : 1 - (isBroken ? module.GetLastRepairRate() : module.GetReloadRate()));
	timer.m_Icon->SetSprite(module.Type == ModuleType::Torpedo ? m_TorpedoIcon : m_GunIcon);
	timer.m_Icon->SetEnabled(isLoaded);
	timer.m_Timer->SetEnabled(!isLoaded);
	const int seconds = isBroken ? module.GeLastRepair_Int() : module.GetLastReload_Int();
	// A timer belongs to a place in the list, not to one mount. Comparing the seconds last written
	// is enough even so, since equal seconds give the same text. While the mount is loaded the old
	// value is kept along with its old text.
	if(!isLoaded && std::exchange(timer.time, seconds) != seconds)
		timer.m_Timer->SetText(Format(seconds));
	MoveTo(timer.m_Group->GetObject(), PlaceOf(module.Root->GetPosition()));
	timer.m_Group->SetAlpha(1);
}
