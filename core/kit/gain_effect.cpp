/*
 * Runs the burst as a routine on real time, 0.6 seconds long. Play stops a burst still under way
 * before it starts another, so that two never move the same stars.
 */
#include "core/kit/gain_effect.h"

#include "engine/ui/canvas.h"
#include "engine/ui/layout_rect.h"

COMPONENT(GainEffect)

void GainEffect::Play()
{
	StopRoutine(m_Burst);
	m_Burst = StartRoutine(Burst());
}

// The stars fly to the element's edge, every other one less far.
Routine GainEffect::Burst()
{
	constexpr float kSeconds = 0.6f, kInnerReach = 0.65f, kSpin = 140;
	const Obj burst = Find("Burst"), glow = burst->Find("Glow");
	const std::vector<Obj> stars = burst->Find("Stars")->Children();
	const Vec2 reach = GetObject().Layout()->GetSize() / 2.f;
	burst->SetActive(true);
	for(float t = 0; t < 1; t += World::Get().Clock.RealDelta() / kSeconds) {
		// Fast at first, then slowing: at t = 0.5 the stars have covered 1 - 0.125 = 0.875 of
		// their way, while the alpha is still 0.75.
		const float way = 1 - (1 - t) * (1 - t) * (1 - t);
		burst->Get<CanvasGroup>()->SetAlpha(1 - t * t);
		glow->SetLocalScale(Vec3(0.4f + way));
		for(size_t i = 0; i < stars.size(); i++) {
			const float angle = 360 * kDegToRad * float(i) / float(stars.size());
			const Vec2 place = reach * Vec2(std::sin(angle), std::cos(angle)) * way * (i % 2 ? kInnerReach : 1);
			stars[i]->SetLocalPosition(Vec3(place, 0));
			stars[i]->SetLocalEuler({0, 0, kSpin * way});
		}
		co_await NextFrame();
	}
	burst->SetActive(false);
}
