/*
 * Keeps wake particles on their parent's heading, scrolls the picture of a trail and bends a smoke
 * line behind a moving funnel. The smoke line rests on the hinges, three points that OnFirstRun
 * and a refresh gather at the funnel and that Lag moves at every other step. OnStep then copies
 * them into the line above its lowest point.
 */
#include "tools/gallery/scripts/trails.h"

#include "battle/units/battle_space.h"
#include "engine/core/smooth_damp.h"
#include "engine/effects/particles.h"
#include "engine/effects/ribbon.h"

COMPONENT(WakeRotator)
COMPONENT(WakeUV, scrollSpdX, scrollSpdY)
COMPONENT(TrailFollow, smoothTime, smokeScale, trailDampSpeed)
HANDLERS(TrailFollow, Refresh)

// --- Wakes

void WakeRotator::OnFirstRun() { StartRoutine(FollowHeading()); }

// Particles turn against the clock, headings with it.
Routine WakeRotator::FollowHeading()
{
	for(const Handle<ParticleSystem> ps = Get<ParticleSystem>();; co_await Seconds(1))
		ps->rotation = Vec2(-GetObject().GetParent()->GetEuler().y);
}

void WakeUV::OnStep()
{
	m_Offset += Vec2(scrollSpdX, scrollSpdY) * FrameTime();
	Get<TrailRenderer>()->GetMaterial()->SetTextureOffset("_MainTex", m_Offset);
}

// --- Smoke

void TrailFollow::OnFirstRun()
{
	struct Funnel {
		std::string_view name;
		float scale, width;
	};
	trail = Get<LineRenderer>();
	trail->SetCount(int(hinge.size()) + 1);
	hinge.fill(GetObject().GetPosition());
	// Lag reads one value for each hinge, so a shorter list is replaced as a whole.
	if(trailDampSpeed.size() < hinge.size())
		trailDampSpeed = {0.1f, 0.2f, 0.9f};
	const Obj point = GetObject().GetParent();
	// The parent's name picks the size; under another name the card's own smokeScale stays.
	for(const Funnel &funnel : {Funnel{"Pos_Smoke", 1, 1}, {"Pos_Smoke_C", 1.5f, 2.7f}, {"Pos_Smoke_B", 2, 5.2f}})
		if(point && point->GetName() == funnel.name) {
			smokeScale = funnel.scale;
			trail->widthScale = funnel.width;
		}
}

void TrailFollow::OnStep()
{
	const Vec3 funnel = GetObject().GetPosition();
	if(std::exchange(refresh, false)) {
		hinge.fill(funnel);
		// The next step's Lag uses this value: the hinges get their heights but hardly move
		// sideways. After that the limit of 0.3 holds again.
		smoothTime = 1000; // for one frame: it stands up before it begins to lag
	} else {
		Lag(funnel);
		smoothTime = std::min(smoothTime, 0.3f);
	}
	trail->SetPoint(0, funnel - kUp * 0.05f);
	for(size_t i = 0; i < hinge.size(); i++)
		trail->SetPoint(int(i) + 1, hinge[i]);
}

// Each hinge follows where the one below it was a frame ago.
void TrailFollow::Lag(Vec3 funnel)
{
	constexpr float kHeights[] = {0.15f, 0.37f, 1.1f};
	const Vec3 lean = Level(GetObject().Up()) * 1.3f;
	Vec3 below = funnel;
	for(size_t i = 0; i < hinge.size(); i++) {
		// Only the level part is damped. The height is set outright: with a smokeScale of 1.5 the
		// top hinge is 1.65 above the funnel.
		const Vec3 followed = SmoothDamp(Level(hinge[i]), Level(below) + lean * kHeights[i], m_Velocity[i],
		                                 smoothTime * smokeScale * trailDampSpeed[i], FrameTime());
		below = std::exchange(hinge[i], followed + kUp * (funnel.y + smokeScale * kHeights[i]));
	}
}
