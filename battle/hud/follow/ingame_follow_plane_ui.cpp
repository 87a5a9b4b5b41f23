/*
 * Init binds the marker to one aircraft, tints it by side and leaves the plan, sequence and
 * surface line to the level editor. Follow shows it only during Play, while the squadron has a
 * target and that aircraft lives. It then works out one place inside the canvas and hands it to
 * the line methods, so that their lines start where the marker stands.
 */
#include "battle/hud/follow/ingame_follow_plane_ui.h"

#include "battle/control/battle_partners.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "core/kit/elements.h"
#include "core/kit/tween_ui.h"

COMPONENT(IngameFollowPlaneUI)

namespace {

constexpr Color kOwnSquadron{1, 1, 1, 1}, kEnemySquadron{1, 0.227451f, 0.2941177f, 1};
constexpr float kThinLine = 2;
constexpr float kBlink = 0.5f; // seconds out, and as many in again

} // namespace

void IngameFollowPlaneUI::Init(Handle<UnitControl_Aircraft> uc_Aircraft)
{
	InitWidget(0, false);
	m_UC_Aircraft = uc_Aircraft;
	m_Plan = Find<Text>("Plan");
	m_Sequence = Find<Text>("Sequence");
	m_TargetLine = Find<Image>("TargetLine");
	// Every image found here is tinted, but ShowFlight stretches only the first, so the list must
	// not be empty and the line has to lead it.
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
	for(const char *forEditor : {"Plan", "Sequence", "SurfaceLine"})
		Show(GetHost(), forEditor, LevelEditor::Present() != nullptr);
	m_IsInit = true;
}

void IngameFollowPlaneUI::Follow()
{
	const UnitControl_Aircraft &leader = *m_UC_Aircraft;
	const bool flies = CurrentSequence() == SequenceType::Play && leader.m_SquadronInfo->Target && leader.m_Live;
	m_Group->SetAlpha(flies ? 1 : 0);
	if(!flies)
		return;

	const Vec2 place = InsideCanvas(PlaceOf(leader.GetPredictionPoint(0)));
	MoveTo(GetObject(), place);
	ShowTarget(place);
	if(LevelEditor::Present())
		ShowFlight(place);
	ShowStrength();
	// The exchange is reached only under this plan, so the flag stays unset until the first attack
	// and the two tweens, one out and one in, are started once.
	if(leader.m_FlightPlan == FlightPlan::Assult && !std::exchange(m_HasBlinked, true)) {
		HudTweens().SetTweenAlpha(m_Category, true, 1, 0, 0, kBlink);
		HudTweens().SetTweenAlpha(m_Category, false, 0, 1, kBlink, kBlink);
	}
}

void IngameFollowPlaneUI::ShowTarget(Vec2 place)
{
	const UnitControl_Aircraft &leader = *m_UC_Aircraft;
	const Obj &target = leader.TargetOBJ;
	// An aircraft as target must still be alive, while for any other target this last test is
	// passed without a look at its state.
	const bool attacks = target && leader.m_AttackCount > 0 && (!leader.aircraftTarget || leader.aircraftTarget->m_Live);
	m_TargetLine->SetEnabled(attacks);
	if(attacks)
		DrawLine(m_TargetLine->GetObject(), InsideCanvas(PlaceOf(target->GetPosition())) - place, kThinLine);
}

void IngameFollowPlaneUI::ShowFlight(Vec2 place)
{
	const UnitControl_Aircraft &leader = *m_UC_Aircraft;
	m_Plan->SetText(EnumName(leader.m_FlightPlan));
	m_Sequence->SetText(EnumName(leader.m_FlightSequence));
	// The height is shown as a distance on the screen: a marker at (300, 400) over a surface point
	// at (300, 280) gives a line of 120.
	const Vec2 surface = InsideCanvas(PlaceOf(Manager_Game::Instance()->WaterEffPos(leader.GetPredictionPoint(0))));
	m_SurfaceLine.front()->Layout().SetSize({kThinLine, glm::distance(place, surface)});
}

void IngameFollowPlaneUI::ShowStrength()
{
	const LegionAircraftSquadronInfo &squadron = *m_UC_Aircraft->m_SquadronInfo;
	m_Lim->SetFill(squadron.GetLifeRate());
	// The exchange has already stored the new count when OutOf reads it. The text is written only
	// when the count changes, the fill each time.
	if(std::exchange(m_LiveCount, squadron.live_Count) != squadron.live_Count)
		m_Squadron->SetText(OutOf(m_LiveCount, int(squadron.Member.size())));
}
