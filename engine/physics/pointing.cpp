// Lets the pointer reach volumes in the world, behind all interface.

#include "engine/draw/camera.h"
#include "engine/physics/queries.h"
#include "engine/ui/pointer.h"

namespace engine {
namespace {

// The cameras that draw the screen are asked from the topmost picture down.
bool FindVolume(Vec2 position, WorldHit &hit)
{
	std::vector<Handle<Camera>> cameras = Camera::All();
	for(auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
		if((*camera)->GetTarget())
			continue;
		const Ray ray = (*camera)->ScreenRay(position);
		const float reach = (*camera)->farPlane - (*camera)->nearPlane;
		if(RayHit met = Raycast(ray.origin, ray.direction, reach, kRayLayers & (*camera)->layerMask)) {
			hit = {met.object, met.point, met.distance};
			return true;
		}
	}
	return false;
}

const bool s_Added = (AddWorldFinder(&FindVolume), true);

} // namespace
} // namespace engine
