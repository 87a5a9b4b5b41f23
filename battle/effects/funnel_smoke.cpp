/*
 * Starts the line on the children's places, then draws each point after its child in every late
 * step.
 */
#include "battle/effects/funnel_smoke.h"

COMPONENT(FunnelSmoke_v2, lineSpeed)

void FunnelSmoke_v2::OnFirstRun()
{
	lineRenderer = Get<LineRenderer>();
	linePos.clear();
	for(Obj &point : GetObject().Children())
		linePos.push_back(point->GetPosition());
	smokePoints = float(linePos.size());
	lineRenderer->points = linePos;
}

void FunnelSmoke_v2::OnLateStep()
{
	float step = World::Get().Clock.Delta() * lineSpeed;
	for(int i = 0; i < int(linePos.size()); i++) {
		Vec3 &place = linePos[size_t(i)];
		place = GetObject().GetChild(i)->GetPosition();
		// With a step of 0.4, point 1 covers 0.1 of its way and point 2 only 0.025.
		float share = i == 0 ? 1 : Clamp01(step / float(4 * i * i));
		lineRenderer->SetPoint(i, Lerp(lineRenderer->GetPoint(i), place, share));
	}
}
