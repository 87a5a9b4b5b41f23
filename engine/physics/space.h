#pragma once
// All volumes that are on, in a search tree. Objects that move report themselves, so a query
// brings up to date only what has moved since the last one.

#include <memory>
#include <vector>

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/physics/shape.h"
#include "engine/physics/volume.h"

class btCollisionObject;
class btCollisionWorld;
class btCollisionDispatcher;
class btCollisionConfiguration;

namespace engine {

class VolumeSpace {
public:
	VolumeSpace();
	~VolumeSpace();
	static VolumeSpace &Get();

	void Add(Volume &volume);
	void Remove(Volume &volume);
	void Sync(); // brings what has moved to its place
	void BeginFrame();
	void SendTriggers();

	// Calls visit(shape) for what may lie on the way, widened by a radius, the nearer part of
	// the tree first. `reach` is the part of the way that still counts: visit may shorten it.
	template<class Visit>
	void AlongWay(Vec3 from, Vec3 way, float radius, const float &reach, uint32_t layers, Visit visit);
	template<class Visit>
	void Near(const Bounds &bounds, uint32_t layers, Visit visit);

	// Whether two solids touch.
	bool Touch(btCollisionObject &one, btCollisionObject &other);
	bool Touch(const detail::Shape &shape, btCollisionObject &other);

private:
	struct Contact {
		Handle<Volume> own, other;
		bool operator==(const Contact &) const = default;
	};

	void Update(Volume &volume); // after its fields changed
	void Place(Volume &volume);

	btDbvt m_Tree;
	std::vector<Volume *> m_Volumes;
	std::vector<Volume *> m_Fresh; // added in this frame: their fields may still be written
	std::vector<Volume *> m_Listening;
	std::vector<Contact> m_Contacts;
	std::unique_ptr<btCollisionConfiguration> m_Configuration;
	std::unique_ptr<btCollisionDispatcher> m_Dispatcher;
	std::unique_ptr<btCollisionWorld> m_Bullet; // compares pairs of solids; the tree here does the rest
};

namespace detail {

inline btDbvtVolume TreeBox(const Bounds &bounds)
{
	Vec3 min = bounds.Min(), max = bounds.Max();
	return btDbvtVolume::FromMM({min.x, min.y, min.z}, {max.x, max.y, max.z});
}

inline bool Counts(const Shape &shape, uint32_t layers)
{
	return layers & (1u << shape.volume->GetObject().Layer) && !shape.volume->IsDestroyed();
}

// Where the way enters a box that is widened by a radius: 0..1, above that when it doesn't.
inline float EnterBox(const btDbvtVolume &box, Vec3 from, Vec3 inverse, float radius)
{
	float enter = 0, leave = 1;
	for(int axis = 0; axis < 3; axis++) {
		float low = (float(box.Mins()[axis]) - radius - from[axis]) * inverse[axis];
		float high = (float(box.Maxs()[axis]) + radius - from[axis]) * inverse[axis];
		enter = std::max(enter, std::min(low, high));
		leave = std::min(leave, std::max(low, high));
	}
	return enter <= leave ? enter : 2;
}

} // namespace detail

template<class Visit>
void VolumeSpace::AlongWay(Vec3 from, Vec3 way, float radius, const float &reach, uint32_t layers, Visit visit)
{
	Sync();
	if(!m_Tree.m_root)
		return;
	// A way along a side of a box needs no special case with a tiny slope in place of none.
	Vec3 inverse;
	for(int axis = 0; axis < 3; axis++)
		inverse[axis] = 1 / (std::abs(way[axis]) > 1e-12f ? way[axis] : 1e-12f);
	struct Branch {
		const btDbvtNode *node;
		float enter;
	};
	static thread_local std::vector<Branch> open;
	open.assign(1, {m_Tree.m_root, detail::EnterBox(m_Tree.m_root->volume, from, inverse, radius)});
	while(!open.empty()) {
		Branch branch = open.back();
		open.pop_back();
		if(branch.enter > reach)
			continue;
		if(branch.node->isleaf()) {
			auto *shape = static_cast<detail::Shape *>(branch.node->data);
			if(detail::Counts(*shape, layers))
				visit(*shape);
			continue;
		}
		Branch near{branch.node->childs[0], detail::EnterBox(branch.node->childs[0]->volume, from, inverse, radius)};
		Branch far{branch.node->childs[1], detail::EnterBox(branch.node->childs[1]->volume, from, inverse, radius)};
		if(near.enter > far.enter)
			std::swap(near, far);
		open.push_back(far);
		open.push_back(near);
	}
}

template<class Visit>
void VolumeSpace::Near(const Bounds &bounds, uint32_t layers, Visit visit)
{
	Sync();
	struct Collect : btDbvt::ICollide {
		std::vector<detail::Shape *> found;
		void Process(const btDbvtNode *leaf) override { found.push_back(static_cast<detail::Shape *>(leaf->data)); }
	} collect;
	m_Tree.collideTV(m_Tree.m_root, detail::TreeBox(bounds), collect);
	for(detail::Shape *shape : collect.found)
		if(detail::Counts(*shape, layers))
			visit(*shape);
}

} // namespace engine
