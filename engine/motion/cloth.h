#pragma once
// Cloth that follows three points: the mesh on the same object is bent along a line from its
// mast through them. Its vertices count from the mast in uv.x, 0..1.

#include "engine/core/object.h"

namespace engine {

class Cloth : public Component {
public:
	Obj first, second, third; // at a third, two thirds and the end of the cloth

	void OnLateStep() override;

private:
	std::vector<Vec3> m_Rest; // the mesh as it was made
	Vec3 m_Points[4] = {};
};

} // namespace engine
