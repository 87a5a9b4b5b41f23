/*
 * Picks the frame by the time since the scene was loaded, so sheets with equal settings keep step,
 * and writes to the material only when the frame changes.
 */
#include "battle/effects/flip_book.h"

#include "engine/draw/renderer.h"

COMPONENT(TrailUV, columns, rows, framesPerSecond)
COMPONENT(FX_Plane_Fall, columns, rows, framesPerSecond)

void FlipBook::OnFirstRun()
{
	trail = Get<Renderer>();
	trail->GetSharedMaterial()->SetTextureScale("_MainTex", FrameSize());
}

void FlipBook::OnStep()
{
	const int index = int(World::Get().Clock.TimeSinceSceneLoad() * framesPerSecond) % std::max(columns * rows, 1);
	if(std::exchange(_lastIndex, index) == index)
		return;
	const Vec2 size = FrameSize();
	const int column = index % std::max(columns, 1), row = index / std::max(columns, 1);
	// Frame 9 of 8 by 8 is column 1, row 1: offset 0.125 across, 0.75 up.
	trail->GetSharedMaterial()->SetTextureOffset("_MainTex", {size.x * float(column), 1 - size.y - size.y * float(row)});
}

void TrailUV::OnDisabled()
{
	if(trail)
		trail->GetSharedMaterial()->SetTextureOffset("_MainTex", Vec2(0));
}
