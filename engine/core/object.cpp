/*
 * Keeps the tree of objects: who hangs below whom, which of them are active, which components they
 * carry and where they stand in the world. Activity goes down the tree in two passes, first
 * settling flags and then running callbacks. Poses work the other way: a change only marks the
 * subtree as stale, and the matrix is worked out from the parents down when somebody reads it. New
 * objects and clones are hung in the tree while asleep, so that their components start only once
 * parent, scene and place are set.
 */
#include "engine/core/object.h"

#include <algorithm>
#include <cstring>

#include "engine/core/clone_scope.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

namespace engine {
namespace {
// Names of siblings differ at their ends ("Row_07"): the length and the last letters tell most apart.
uint64_t Mark(std::string_view name)
{
	if(name.empty())
		return 0;
	uint64_t mark = 0;
	size_t last = std::min(name.size(), sizeof mark);
	// Up to eight letters fit. "Row_07" is copied whole, while "Button_Close" gives "on_Close",
	// the last 8 of its 12 letters. The length is then mixed in from bit 32 up.
	std::memcpy(&mark, name.data() + name.size() - last, last);
	return mark ^ uint64_t(name.size()) << 32;
}
} // namespace

// The object has neither parent nor scene yet. Hang() must come before whatever asks for its
// siblings, since a root finds those through its scene.
Object::Object(std::string name) : m_Slot(detail::TakeSlot(this)) { SetName(std::move(name)); }

// Takes the components and the whole subtree along, but does not remove the object from its
// parent's list or the scene's roots; that is up to whoever deletes it.
Object::~Object()
{
	for(Component *component : m_Components)
		Free(component);
	for(Object *child : m_Children)
		delete child;
	if(!m_Destroyed)
		detail::VacateSlot(m_Slot);
	detail::ReturnSlot(m_Slot);
}

void Object::Free(Component *component)
{
	if(!component->m_Destroyed)
		detail::VacateSlot(component->m_Slot);
	detail::ReturnSlot(component->m_Slot);
	delete component;
}

void Object::SetName(std::string name)
{
	m_Name = std::move(name);
	// Must change together with the name: Search() compares the mark first and would pass over an
	// object whose mark is out of date.
	m_NameMark = Mark(m_Name);
}

// --- Activity.

void Object::SetActive(bool active)
{
	if(m_ActiveSelf == active)
		return;
	m_ActiveSelf = active;
	RefreshActive();
}

// The whole subtree changes before any callback runs: a parent's finds its children as they will be.
void Object::RefreshActive()
{
	MarkActive();
	TellActive();
}

void Object::MarkActive()
{
	// Reads the parent's flag, so parents must be settled before their children. Where the result
	// stays the same the walk stops, because nothing below can change either.
	bool active = m_ActiveSelf && !m_Asleep && !m_Destroyed && (!m_Parent || m_Parent->m_Active);
	if(active == m_Active)
		return;
	m_Active = active;
	m_ActiveUntold = true;
	for(Object *child : m_Children)
		child->MarkActive();
}

void Object::TellActive()
{
	// The flag is cleared before the callbacks run, so that a switch made inside one of them can
	// set it again and be told by its own call.
	if(!std::exchange(m_ActiveUntold, false))
		return;
	const bool active = m_Active;
	World &world = World::Get();
	// Callbacks may add components and children, or switch this object again: stop when they did.
	for(size_t i = 0; i < m_Components.size() && m_Active == active; i++) {
		if(active)
			world.Activate(*m_Components[i]);
		else
			world.Deactivate(*m_Components[i]);
	}
	if(!active)
		world.Routines.StopHostedBy(*this);
	for(size_t i = 0; i < m_Children.size() && m_Active == active;) {
		Object *child = m_Children[i];
		child->TellActive();
		// One that moved among its siblings on the way shifts the others: begin again, which passes over those done.
		i = i < m_Children.size() && m_Children[i] == child ? i + 1 : 0;
	}
}

// --- The tree.

std::vector<Object *> &Object::Siblings() const { return m_Parent ? m_Parent->m_Children : m_Scene->m_Roots; }

void Object::SetParent(Object *parent, bool keepWorldPose)
{
	// IsBelow() counts the object itself, so this also refuses to make an object its own parent.
	if(parent && parent->IsBelow(this)) {
		LogError("'" + GetPath() + "' cannot hang below itself");
		return;
	}
	if(parent == m_Parent && keepWorldPose)
		return; // keeps its place among its siblings, too
	// Read before the move: afterwards the same calls would work from the new parent.
	Vec3 position = GetPosition(), scale = GetScale();
	Quat rotation = GetRotation();
	std::erase(Siblings(), this);
	Hang(parent, *m_Scene);
	MarkMoved();

	if(keepWorldPose) {
		Vec3 above = parent ? parent->GetScale() : kOne;
		// A world scale of 2 below a parent scaled by 4 becomes 2 / 4 = 0.5. An axis on which the
		// parent has no size gets 0 instead of a division by zero.
		for(int axis = 0; axis < 3; axis++)
			m_LocalScale[axis] = above[axis] != 0 ? scale[axis] / above[axis] : 0;
		SetPose(position, rotation);
	} else {
		m_LocalPosition = kZero;
		m_LocalRotation = {1, 0, 0, 0};
		m_LocalScale = kOne;
		MarkMoved();
	}
	TellParentChanged();
	// The new parent may be inactive where the old one was not, or the reverse. Components hear of
	// the new parent before they are switched.
	RefreshActive();
}

void Object::TellParentChanged()
{
	for(size_t i = 0; i < m_Components.size(); i++)
		m_Components[i]->OnParentChanged();
	for(Object *child : m_Children)
		child->TellParentChanged();
}

Obj Object::GetChild(int index) const { return index >= 0 && index < ChildCount() ? m_Children[size_t(index)] : nullptr; }

std::vector<Obj> Object::Children() const
{
	std::vector<Obj> children;
	children.reserve(m_Children.size());
	for(Object *child : m_Children)
		if(!child->m_Destroyed)
			children.push_back(child);
	return children;
}

int Object::GetSiblingIndex() const
{
	const std::vector<Object *> &siblings = Siblings();
	return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index)
{
	std::vector<Object *> &siblings = Siblings();
	std::erase(siblings, this);
	// The index is a place in the list without this object. Of four siblings three remain, so 3 or
	// more means last, which is how SetAsLastSibling() can pass the full count.
	siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
	for(Component *component : m_Components)
		component->OnParentChanged();
}

void Object::SetAsLastSibling() { SetSiblingIndex(int(Siblings().size())); }

// Without another object to look for, the walk runs out at the top and the answer is false.
bool Object::IsBelow(const Object *other) const
{
	const Object *object = this;
	while(object && object != other)
		object = object->m_Parent;
	return object != nullptr;
}

Obj Object::GetRoot() const
{
	const Object *object = this;
	while(object->m_Parent)
		object = object->m_Parent;
	return const_cast<Object *>(object);
}

std::string Object::GetPath() const { return m_Parent ? m_Parent->GetPath() + "/" + m_Name : m_Name; }

// Takes one name off the path per level: "A/B/C" looks for a child "A" and hands it "B/C". Both
// "A" and "A/" leave an empty rest, which ends the walk at that child.
Object *Object::Search(std::string_view path) const
{
	if(path.empty())
		return const_cast<Object *>(this);
	size_t slash = path.find('/');
	std::string_view name = path.substr(0, slash);
	std::string_view rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
	// Comparing two numbers rules out most children cheaply. The full name is still compared,
	// since different names can share a mark.
	uint64_t mark = Mark(name);
	// Several children may share a name: the first whose own children lead on is meant.
	for(Object *child : m_Children)
		if(child->m_NameMark == mark && !child->m_Destroyed && child->m_Name == name)
			if(Object *found = child->Search(rest))
				return found;
	return nullptr;
}

Obj Object::TryFind(std::string_view path) const { return m_Destroyed ? nullptr : Search(path); }

Obj Object::Find(std::string_view path) const
{
	Obj found = TryFind(path);
	if(!found)
		LogOnce("not found: '" + std::string(path) + "' below '" + GetPath() + "'");
	return found;
}

// --- Components.

void Object::Attach(std::unique_ptr<Component> component, const ComponentType &type)
{
	component->m_Type = &type;
	component->m_Object = this;
	component->m_Slot = detail::TakeSlot(component.get());
	if(m_Components.empty())
		m_Components.reserve(4);
	// The list holds bare pointers and owns them from here on; Free() deletes them.
	m_Components.push_back(component.release());
}

Component *Object::Add(const ComponentType &type)
{
	if(!type.create)
		throw NoneError(type.name + " cannot be put on an object by itself");
	Attach(type.create(), type);
	// Held in a variable because OnAttached() may add further components, after which the last in
	// the list is another one.
	Component *component = m_Components.back();
	component->OnAttached();
	// On an inactive object the component waits for TellActive() to start it.
	if(m_Active)
		World::Get().Activate(*component);
	return component;
}

// Compares the name of the component's own class, so one of a derived class is not found under its
// base's name.
Component *Object::Get(std::string_view typeName) const
{
	for(Component *component : m_Components)
		if(!component->m_Destroyed && component->m_Type->name == typeName)
			return component;
	return nullptr;
}

// --- Place.

void Object::MarkMoved()
{
	// Whatever lies below a stale object is stale too, so the walk can stop here. RefreshPose()
	// keeps that rule by refreshing the parents first.
	if(m_PoseStale)
		return;
	m_PoseStale = true;
	s_LayoutMoves += m_Layout != nullptr;
	// Reached only when a fresh pose turns stale: several moves without a read in between make one
	// entry.
	if(m_Watched)
		Moved().push_back(this);
	for(Object *child : m_Children)
		child->MarkMoved();
}

std::vector<Obj> &Object::Moved()
{
	static std::vector<Obj> moved;
	return moved;
}

void Object::RefreshPose() const
{
	if(!m_PoseStale)
		return;
	Mat4 local = glm::mat4_cast(m_LocalRotation);
	// Scaling the columns of the rotation stretches the object along its own axes, before it is
	// turned and moved.
	for(int axis = 0; axis < 3; axis++)
		local[axis] *= m_LocalScale[axis];
	local[3] = Vec4(m_LocalPosition, 1);
	if(m_Parent) {
		m_Parent->RefreshPose();
		m_Matrix = m_Parent->m_Matrix * local;
		m_Rotation = m_Parent->m_Rotation * m_LocalRotation;
		m_Scale = m_Parent->m_Scale * m_LocalScale;
	} else {
		m_Matrix = local;
		m_Rotation = m_LocalRotation;
		m_Scale = m_LocalScale;
	}
	m_PoseStale = false;
	// Counts recalculations, so two moves with no read between them raise it by one.
	m_PoseVersion++;
}

void Object::SetLocalPosition(Vec3 position)
{
	if(position == m_LocalPosition)
		return;
	m_LocalPosition = position;
	MarkMoved();
}

void Object::SetLocalRotation(Quat rotation)
{
	// Kept at length 1, because SetRotation() and DirectionToLocal() use the conjugate as the
	// inverse, which holds only for unit quaternions.
	m_LocalRotation = glm::normalize(rotation);
	MarkMoved();
}

void Object::SetLocalScale(Vec3 scale)
{
	m_LocalScale = scale;
	MarkMoved();
}

Vec3 Object::GetPosition() const
{
	RefreshPose();
	return m_Matrix[3];
}

Quat Object::GetRotation() const
{
	RefreshPose();
	return m_Rotation;
}

Vec3 Object::GetScale() const
{
	RefreshPose();
	return m_Scale;
}

// The reference leads to the object's own matrix, which a later refresh overwrites; copy it to
// keep an old pose.
const Mat4 &Object::GetMatrix() const
{
	RefreshPose();
	return m_Matrix;
}

unsigned Object::GetPoseVersion() const
{
	RefreshPose();
	return m_PoseVersion;
}

void Object::SetPosition(Vec3 position) { SetLocalPosition(m_Parent ? m_Parent->ToLocal(position) : position); }

void Object::SetRotation(Quat rotation)
{
	// Takes the parent's turn off first: below a parent turned by 90 degrees around y, a wanted
	// 120 becomes a local 30.
	SetLocalRotation(m_Parent ? glm::conjugate(m_Parent->GetRotation()) * rotation : rotation);
}

void Object::SetPose(Vec3 position, Quat rotation)
{
	SetPosition(position);
	SetRotation(rotation);
}

Vec3 Object::ToWorld(Vec3 localPoint) const { return GetMatrix() * Vec4(localPoint, 1); }

Vec3 Object::ToLocal(Vec3 worldPoint) const
{
	RefreshPose();
	// An object scaled to nothing has no inverse: everything lies at its origin.
	if(std::abs(glm::determinant(glm::mat3(m_Matrix))) < 1e-20f)
		return kZero;
	return glm::inverse(m_Matrix) * Vec4(worldPoint, 1);
}

// Undoes the rotation only, so unlike ToLocal() it keeps the length whatever the scale.
Vec3 Object::DirectionToLocal(Vec3 worldDirection) const { return glm::conjugate(GetRotation()) * worldDirection; }

void Object::LookAt(Vec3 point, Vec3 up)
{
	Vec3 way = point - GetPosition();
	// A point at the object's own position gives no direction, and the rotation stays as it is.
	if(way != kZero)
		SetRotation(LookRotation(way, up));
}

void Object::Rotate(Vec3 degrees) { SetLocalRotation(m_LocalRotation * Euler(degrees)); }

void Object::RotateAround(Vec3 point, Vec3 axis, float degrees)
{
	Quat turn = AngleAxis(degrees, axis);
	// The offset from the point is turned, then added back: an object at x = 2, turned by 180
	// degrees around y at x = 1, lands at x = 0.
	SetPose(point + turn * (GetPosition() - point), turn * GetRotation());
}

void Object::Translate(Vec3 step) { SetPosition(GetPosition() + DirectionToWorld(step)); }

// --- Making.

Obj NewSleepingObject(std::string name, Object *parent)
{
	auto *object = new Object(std::move(name));
	object->m_Asleep = true;
	object->Hang(parent, World::Get().ActiveScene());
	if(parent)
		object->Layer = parent->Layer;
	return object;
}

void WakeUp(Object *object)
{
	// Callbacks start here only if the object's own flag is set and its parent is active;
	// otherwise they wait until that is so.
	object->m_Asleep = false;
	object->RefreshActive();
}

Obj NewObject(std::string name, Object *parent)
{
	Obj object = NewSleepingObject(std::move(name), parent);
	WakeUp(object);
	return object;
}

Object *Object::Copy(const Object &original, detail::CloneScope &scope)
{
	auto *copy = new Object(original.m_Name);
	// Notes which slot stands for which, so that Repoint() can lead links inside the original to
	// the copy's parts.
	scope.Pair(original.m_Slot, copy->m_Slot);
	copy->Tag = original.Tag;
	copy->Layer = original.Layer;
	copy->m_ActiveSelf = original.m_ActiveSelf;
	copy->m_LocalPosition = original.m_LocalPosition;
	copy->m_LocalRotation = original.m_LocalRotation;
	copy->m_LocalScale = original.m_LocalScale;
	copy->m_Components.reserve(original.m_Components.size());
	for(const Component *component : original.m_Components) {
		if(component->m_Destroyed)
			continue;
		copy->Attach(component->m_Type->copy(*component), *component->m_Type);
		scope.Pair(component->m_Slot, copy->m_Components.back()->m_Slot);
	}
	copy->m_Children.reserve(original.m_Children.size());
	for(const Object *child : original.m_Children) {
		if(child->m_Destroyed)
			continue;
		Object *childCopy = Copy(*child, scope);
		// Set directly and not through Hang(), since the copy has no scene yet; hanging its root
		// later gives one to the whole subtree.
		childCopy->m_Parent = copy;
		copy->m_Children.push_back(childCopy);
	}
	return copy;
}

// Last below a parent, or among the scene's roots.
void Object::Hang(Object *parent, Scene &scene)
{
	m_Parent = parent;
	// The scene must be set before Siblings() is asked, which for a root returns that scene's
	// list. The caller has already taken the object out of its former list.
	SetScene(parent ? parent->m_Scene : &scene);
	Siblings().push_back(this);
}

void Object::SetScene(Scene *scene)
{
	m_Scene = scene;
	for(Object *child : m_Children)
		child->SetScene(scene);
}

void Object::TellAttached()
{
	for(Component *component : m_Components)
		component->OnAttached();
	for(Object *child : m_Children)
		child->TellAttached();
}

Object *Object::CloneAsleep(const Object *original, Object *parent)
{
	if(!original)
		throw NoneError("nothing to clone: the original is none");
	Object *copy;
	{
		detail::CloneScope scope;
		copy = Copy(*original, scope);
		// Links can be redirected only once the whole subtree is copied, as a component may refer
		// to one that is copied after it.
		scope.Repoint();
	}
	copy->m_Asleep = true;
	copy->Hang(parent, World::Get().ActiveScene());
	// Comes after hanging and repointing, so that OnAttached() finds the parent, the scene and the
	// copy's own links in place.
	copy->TellAttached();
	return copy;
}

Obj Clone(const Object *original, Object *parent)
{
	Obj copy = Object::CloneAsleep(original, parent);
	WakeUp(copy);
	return copy;
}

Obj Clone(const Object *original, Vec3 position, Quat rotation, Object *parent)
{
	Obj copy = Object::CloneAsleep(original, parent);
	// Placed while still asleep, so that the first callbacks see the final pose. It is a pose in
	// the world even below a parent.
	copy->SetPose(position, rotation);
	WakeUp(copy);
	return copy;
}

} // namespace engine
