// Journey steps for what a battle shows:
//
//     look 0 40 20 130          follows unit 0 from that far, that many degrees from above and to the right of her heading
//     look Wreck 20 10 0        the same for an effect, by its name, once it shows
//     shows MainGun_BB_Fire     waits until something is to be seen of an object of that name
//     anew MainGun_BB_Fire 0    waits for the next such burst at unit 0
//     showsno ShipWake          nothing is, of any that has it
//     fades Col_Water           waits until that is so
//     afflict 0 fire            also flood, turret; sink and capsize
//     hour 22
//     listen salvo.wav          records what a player would hear, from here on
#include "battle/control/manager_game.h"
#include "battle/effects/sunk_control.h"
#include "battle/effects/weapon_emit_control.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"
#include "engine/effects/particles.h"
#include "engine/journey/player.h"
#include "engine/sound/output.h"
#include "engine/sound/source.h"
#include "engine/ui/canvas.h"

// Takes the main camera and the ears from the battle's camera, which has its place by then.
class Lookout : public Component {
public:
	void OnFirstRun() override { StartRoutine(Follow()); }

	Routine Follow()
	{
		for(;; co_await NextFrame()) {
			if(m_Subject)
				m_Point = {m_Subject->GetPosition().x, std::max(m_Subject->GetPosition().y, 1.f), m_Subject->GetPosition().z};
			GetObject().SetPose(m_Point - m_View * kForward * m_Distance, m_View);
			SoundListener::Current()->GetObject().SetPosition(GetObject().GetPosition());
		}
	}

	Obj m_Subject;
	Vec3 m_Point{0};
	Quat m_View{1, 0, 0, 0};
	float m_Distance = 0;
};
COMPONENT(Lookout)

namespace {

UnitControl_Ship &Ship(const std::string &number)
{
	return *Manager_Game::Instance()->m_StageLevelUnit.at(size_t(ToNumber(number)))->UC_Ship;
}

// The renderer at or below an object of that name which has something to draw.
Renderer *FindShowing(const std::string &name)
{
	for(Renderer *renderer : Renderer::All()) {
		if(const auto *particles = dynamic_cast<ParticleSystem *>(renderer); particles && particles->Count() == 0)
			continue;
		for(Obj above = &renderer->GetObject(); above; above = above->GetParent())
			if(above->GetName() == name)
				return renderer;
	}
	return nullptr;
}

void Shows(JourneyPlayer &player, const JourneyWords &words)
{
	player.Await("nothing of it is to be seen", [&] { return FindShowing(words[0]) != nullptr; });
}

void ShowsNo(JourneyPlayer &, const JourneyWords &words)
{
	if(const Renderer *renderer = FindShowing(words[0]))
		throw JourneyFailed(renderer->GetObject().GetPath() + " is to be seen");
}

void Fades(JourneyPlayer &player, const JourneyWords &words)
{
	player.Await("it is still to be seen", [&] { return !FindShowing(words[0]); });
}

void Anew(JourneyPlayer &player, const JourneyWords &words)
{
	constexpr float kNear = 20;
	const WeaponEmitControl::ParticleStatus &burst =
	        World::Get().Find(words[0])->Get<WeaponEmitControl>()->m_ParticleStatusLIst[0];
	const UnitControl &unit = *Ship(words[1]).m_UnitControl;
	float last = burst.m_EndTime;
	player.Await("there is none", [&] {
		return std::exchange(last, burst.m_EndTime) != burst.m_EndTime &&
		       glm::distance(burst.m_Root->GetPosition(), unit.GetCurrentPos()) < kNear;
	});
}

void Look(JourneyPlayer &player, const JourneyWords &words)
{
	const bool isUnit = std::isdigit(words[0][0]);
	if(!isUnit)
		Shows(player, words);
	Lookout &lookout = *Camera::Main()->GetObject().GetOrAdd<Lookout>();
	lookout.m_Subject = isUnit ? Ship(words[0]).m_UnitBody : Obj(&FindShowing(words[0])->GetObject());
	lookout.m_Distance = float(ToNumber(words[1]));
	lookout.m_View = Euler(float(ToNumber(words[2])), lookout.m_Subject->GetEuler().y + float(ToNumber(words[3])), 0);
	for(const Handle<Canvas> &canvas : Manager_UI_Ingame::Instance()->GetObject().GetAllBelow<Canvas>())
		canvas->SetEnabled(false); // its markers go by the battle's camera
	player.Frame();
}

void Afflict(JourneyPlayer &player, const JourneyWords &words)
{
	constexpr float kLong = 600;
	UnitControl_Ship &ship = Ship(words[0]);
	const std::string &what = words[1];
	if(what == "fire" || what == "flood")
		(what == "fire" ? ship.m_DS_Fire : ship.m_DS_Flood).SetData(nullptr, 0, GameTime() + kLong, 1, 1, 50);
	else if(what == "turret")
		std::ranges::find(ship.m_ModuleStatus, ModuleType::MainGun, &ModuleStatus::Type)->SetModuleBreak(100 / kLong);
	else if(what == "sink" || what == "capsize") {
		ship.SetDamage(ship.m_UnitControl->Survivability);
		player.Await("she stays afloat", [&] { return ship.m_SunkControl->sunkSequence == SunkControl::Stage::Explosion; });
		ship.m_SunkControl->goingRoll = what == "capsize";
	} else
		throw JourneyFailed("no ship suffers '" + what + "'");
}

void Hour(JourneyPlayer &, const JourneyWords &words)
{
	Atmosphere &air = *World::Get().FindComponent<Atmosphere>();
	air.hour = float(ToNumber(words[0]));
	air.Apply();
}

void Listen(JourneyPlayer &player, const JourneyWords &words)
{
	if(!RecordSound(player.PathInPictures(words[0])))
		throw JourneyFailed("sound cannot be recorded here");
}

const JourneyStep s_Steps[] = {{"look", 4, 4, Look},       {"fades", 1, 1, Fades},     {"shows", 1, 1, Shows},
                               {"showsno", 1, 1, ShowsNo}, {"afflict", 2, 2, Afflict}, {"hour", 1, 1, Hour},
                               {"anew", 2, 2, Anew},       {"listen", 1, 1, Listen}};

} // namespace
