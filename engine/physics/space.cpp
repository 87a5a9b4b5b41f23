/*
 * Keeps a shape for each volume in a search tree and tells components when volumes begin, go on or
 * cease to touch. At the start of a frame every volume's measure is compared with its shape and
 * the listeners are gathered; Sync then brings in new volumes and moved objects. SendTriggers
 * later tests the listeners against their neighbours and compares the contacts with those of the
 * time before. Bullet serves only for exact pair tests, the tree having found the candidates.
 */
#include "engine/physics/space.h"

#include <algorithm>

#include <btBulletCollisionCommon.h>

#include "engine/core/world.h"
#include "engine/physics/bullet.h"

namespace engine {
namespace {

std::unique_ptr<VolumeSpace> s_Space;

void Start() { s_Space = std::make_unique<VolumeSpace>(); }
void Stop()
{
	s_Space.reset();
	Object::Moved().clear();
}
void BeginFrame() { s_Space->BeginFrame(); }
void SendTriggers() { s_Space->SendTriggers(); }

const System beginFrame(Phase::FirstRun, -100, &BeginFrame, &Start, &Stop);
const System triggers(Phase::Physics, 100, &SendTriggers);

bool HearsTriggers(const Volume &volume)
{
	for(const Component *component : volume.GetObject().Components())
		if(component->GetType().takesTriggers && component->IsActive())
			return true;
	return false;
}

void Tell(Volume &volume, Volume &other, void (Component::*event)(Component &))
{
	// Callbacks may change the list: walk a copy.
	std::vector<Handle<Component>> hearers;
	// Whether a hearer is active is asked only just before its call, as an earlier callback may
	// have switched it off or destroyed either side.
	for(Component *component : volume.GetObject().Components())
		if(component->GetType().takesTriggers)
			hearers.emplace_back(component);
	Handle<Volume> touched = &other;
	for(Handle<Component> &hearer : hearers)
		if(hearer && touched && hearer->IsActive())
			Guarded("a trigger's callback", [&] { (hearer.get()->*event)(*touched); });
}

} // namespace

VolumeSpace &VolumeSpace::Get() { return *s_Space; }

VolumeSpace::VolumeSpace()
    : m_Configuration(std::make_unique<btDefaultCollisionConfiguration>()),
      m_Dispatcher(std::make_unique<btCollisionDispatcher>(m_Configuration.get())),
      m_Bullet(std::make_unique<btCollisionWorld>(m_Dispatcher.get(), nullptr, m_Configuration.get()))
{}

VolumeSpace::~VolumeSpace() = default;

void VolumeSpace::Add(Volume &volume)
{
	// The shape is not made here but at the next Sync or BeginFrame, so m_Shape may be null until
	// then.
	m_Volumes.push_back(&volume);
	m_Fresh.push_back(&volume);
	volume.GetObject().WatchMoves();
}

void VolumeSpace::Remove(Volume &volume)
{
	std::erase(m_Volumes, &volume);
	std::erase(m_Fresh, &volume);
	std::erase(m_Listening, &volume);
	// The leaf points to the shape and must leave the tree before the shape is freed.
	if(volume.m_Shape && volume.m_Shape->leaf)
		m_Tree.remove(volume.m_Shape->leaf);
	volume.m_Shape.reset();
}

void VolumeSpace::Update(Volume &volume)
{
	detail::Measure measure = volume.GetMeasure();
	// An unchanged measure needs no new shape; a move alone is handled by Sync through Place.
	if(volume.m_Shape && volume.m_Shape->measure == measure)
		return;
	if(volume.m_Shape)
		m_Tree.remove(volume.m_Shape->leaf);
	volume.m_Shape = detail::Shape::Make(measure);
	// A volume without a shape stays out of the tree, which is why others check m_Shape first.
	if(!volume.m_Shape)
		return;
	volume.m_Shape->volume = &volume;
	Place(volume);
}

void VolumeSpace::Place(Volume &volume)
{
	// Room to move before the tree must be rearranged.
	constexpr float kMargin = 0.5f;
	detail::Shape &shape = *volume.m_Shape;
	const Object &object = volume.GetObject();
	shape.Place({object.GetMatrix(), object.GetRotation(), object.GetScale()});
	btDbvtVolume box = detail::TreeBox(shape.GetBounds());
	// The first placing inserts the leaf; later ones move it, and the margin saves work on small
	// steps.
	if(shape.leaf)
		m_Tree.update(shape.leaf, box, kMargin);
	else
		shape.leaf = m_Tree.insert(box, &shape);
}

void VolumeSpace::Sync()
{
	// The list is not emptied here, so fields set on a new volume later in the same frame are
	// still noticed by the next Sync. For older volumes a changed field waits for BeginFrame.
	for(Volume *volume : m_Fresh)
		Update(*volume);
	std::vector<Obj> &moved = Object::Moved();
	for(const Obj &object : moved) {
		if(!object)
			continue;
		for(Component *component : object->Components())
			if(auto *volume = detail::As<Volume>(component); volume && volume->m_Shape)
				Place(*volume);
	}
	moved.clear();
}

void VolumeSpace::BeginFrame()
{
	// The loop below updates all volumes, the new ones among them, so Sync has only moves left to
	// do.
	m_Fresh.clear();
	m_Listening.clear();
	for(Volume *volume : m_Volumes) {
		Update(*volume);
		if(HearsTriggers(*volume))
			m_Listening.push_back(volume);
	}
	Sync();
	// The work grows with the number of volumes: 250 of them give 3 passes a frame.
	m_Tree.optimizeIncremental(1 + int(m_Volumes.size()) / 100);
}

bool VolumeSpace::Touch(btCollisionObject &one, btCollisionObject &other)
{
	struct Answer : btCollisionWorld::ContactResultCallback {
		bool touched = false;
		btScalar addSingleResult(btManifoldPoint &, const btCollisionObjectWrapper *, int, int, const btCollisionObjectWrapper *,
		                         int, int) override
		{
			// A single contact point is enough.
			touched = true;
			return 0;
		}
	} answer;
	m_Bullet->contactPairTest(&one, &other, answer);
	return answer.touched;
}

bool VolumeSpace::Touch(const detail::Shape &shape, btCollisionObject &other)
{
	btTransform place;
	std::unique_ptr<btCollisionShape> solid = shape.MakeSolid(place);
	btCollisionObject object;
	object.setCollisionShape(solid.get());
	object.setWorldTransform(place);
	return Touch(object, other);
}

void VolumeSpace::SendTriggers()
{
	// Contacts run one way, from a listener to what it touches; two listeners that touch each
	// other make two. If A touched B before and touches C now, A first hears that it left B, then
	// that it entered C.
	std::vector<Contact> before = std::move(m_Contacts);
	m_Contacts.clear();
	for(Volume *volume : m_Listening) {
		if(!volume->m_Shape)
			continue;
		btTransform place;
		std::unique_ptr<btCollisionShape> solid = volume->m_Shape->MakeSolid(place);
		btCollisionObject own;
		own.setCollisionShape(solid.get());
		own.setWorldTransform(place);
		Near(volume->m_Shape->GetBounds(), kAllLayers, [&](detail::Shape &shape) {
			// Volumes of one object don't trigger each other.
			if(&shape.volume->GetObject() != &volume->GetObject() && Touch(shape, own))
				m_Contacts.push_back({volume, shape.volume});
		});
	}
	// Callbacks run only from here on, after the walk over m_Listening, which Remove would change
	// under it.
	std::vector<Contact> now = m_Contacts;
	for(const Contact &contact : before)
		if(contact.own && contact.other && std::find(now.begin(), now.end(), contact) == now.end())
			Tell(*contact.own, *contact.other, &Component::OnTriggerExit);
	for(const Contact &contact : now) {
		bool stays = std::find(before.begin(), before.end(), contact) != before.end();
		if(contact.own && contact.other)
			Tell(*contact.own, *contact.other, stays ? &Component::OnTriggerStay : &Component::OnTriggerEnter);
	}
}

} // namespace engine
