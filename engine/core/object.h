#pragma once
// A scene is a tree of named objects. An object has a place, an active flag, a layer, a
// tag and components; names are data that the game reads, writes and parses.
//
// Destroying something takes effect for handles, Find and Children at once; ChildCount
// and GetChild keep counting it until the end of the frame, so that a loop over indices
// stays whole while it destroys what it visits.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/handle.h"
#include "engine/core/math.h"
#include "engine/core/pool.h"

namespace engine {

class Object;
class LayoutRect;
class Scene;
using Obj = Handle<Object>;
namespace detail {
class CloneScope;
}

class Object : public Pooled {
public:
	std::string Tag;
	int Layer = 0;

	const std::string &GetName() const { return m_Name; }
	void SetName(std::string name);

	// --- Activity. An object takes part only while all objects above it are active too.
	bool IsActiveSelf() const { return m_ActiveSelf; }
	bool IsActive() const { return m_Active; }
	void SetActive(bool active);

	// --- The tree.
	Obj GetParent() const { return m_Parent; }
	// Keeps the pose in the world, or takes the zero pose below the new parent: the scale becomes 1 then, too.
	void SetParent(Object *parent, bool keepWorldPose = true);
	int ChildCount() const { return int(m_Children.size()); }
	Obj GetChild(int index) const; // none outside the range
	// A snapshot: objects may be moved, added and destroyed during the walk.
	std::vector<Obj> Children() const;
	int GetSiblingIndex() const;
	void SetSiblingIndex(int index);
	void SetAsFirstSibling() { SetSiblingIndex(0); }
	void SetAsLastSibling();
	bool IsBelow(const Object *other) const; // or the other itself
	Obj GetRoot() const;
	Scene *GetScene() const { return m_Scene; }

	// Looks below this object, inactive ones included. "A/B/C" walks down, "" and a
	// trailing "/" mean the object reached. A miss gives none and is logged once a path.
	Obj Find(std::string_view path) const;
	// The same without the log line, for what may well be missing.
	Obj TryFind(std::string_view path) const;
	std::string GetPath() const; // from the root's name down

	// --- Components.
	template<class T>
	Handle<T> Add();
	Component *Add(const ComponentType &type);
	// The first of that class or derived from it, enabled or not; none if there is none.
	template<class T>
	Handle<T> Get() const;
	template<class T>
	Handle<T> GetOrAdd();
	// That of the object at a path below this one: Find<Text>("Top/Title")->SetText(...).
	template<class T>
	Handle<T> Find(std::string_view path) const;
	template<class T>
	std::vector<Handle<T>> GetAll() const;
	// The nearest at or above this object.
	template<class T>
	Handle<T> GetAbove() const;
	// At or below this object, parents before children in child order.
	template<class T>
	Handle<T> GetBelow(bool includeInactive = false) const;
	template<class T>
	std::vector<Handle<T>> GetAllBelow(bool includeInactive = false) const;
	// Component by the class's name in layouts.
	Component *Get(std::string_view typeName) const;
	const std::vector<Component *> &Components() const { return m_Components; }

	// --- Place.
	Vec3 GetLocalPosition() const { return m_LocalPosition; }
	Quat GetLocalRotation() const { return m_LocalRotation; }
	Vec3 GetLocalScale() const { return m_LocalScale; }
	Vec3 GetLocalEuler() const { return EulerAngles(m_LocalRotation); }
	void SetLocalPosition(Vec3 position);
	void SetLocalRotation(Quat rotation);
	void SetLocalScale(Vec3 scale);
	void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Euler(degrees)); }

	Vec3 GetPosition() const;
	Quat GetRotation() const;
	Vec3 GetEuler() const { return EulerAngles(GetRotation()); }
	Vec3 GetScale() const; // in the world, exact while no turned parent is scaled unevenly
	void SetPosition(Vec3 position);
	void SetRotation(Quat rotation);
	void SetEuler(Vec3 degrees) { SetRotation(Euler(degrees)); }
	void SetPose(Vec3 position, Quat rotation);
	const Mat4 &GetMatrix() const; // from this object's space to the world

	Vec3 Forward() const { return GetRotation() * kForward; }
	Vec3 Right() const { return GetRotation() * kRight; }
	Vec3 Up() const { return GetRotation() * kUp; }
	Vec3 ToWorld(Vec3 localPoint) const;
	Vec3 ToLocal(Vec3 worldPoint) const;
	Vec3 DirectionToWorld(Vec3 localDirection) const { return GetRotation() * localDirection; }
	Vec3 DirectionToLocal(Vec3 worldDirection) const;
	void LookAt(Vec3 point, Vec3 up = kUp);
	void Rotate(Vec3 degrees); // in its own space
	void RotateAround(Vec3 point, Vec3 axis, float degrees);
	void Translate(Vec3 step); // in its own space
	// Counts every change of the pose in the world, so that what depends on it can tell.
	unsigned GetPoseVersion() const;
	// From here on the object is put into the list of moved ones whenever its pose in the world
	// changes, for the collision code, which reads the new poses and empties the list.
	void WatchMoves() { m_Watched = true; }
	static std::vector<Obj> &Moved();

	// The element's rectangle when this object is part of an interface, else null.
	LayoutRect *Layout() const { return m_Layout; }

	bool IsDestroyed() const { return m_Destroyed; }
	detail::Slot *GetSlot() const { return m_Slot; }
	~Object();

private:
	friend class World;
	friend class Scene;
	friend class Scheduler;
	friend class Component;
	friend class LayoutRect;
	friend Obj NewSleepingObject(std::string name, Object *parent);
	friend void WakeUp(Object *object);
	friend Obj Clone(const Object *original, Object *parent);
	friend Obj Clone(const Object *original, Vec3 position, Quat rotation, Object *parent);
	Object(std::string name);

	void MarkMoved();
	void RefreshPose() const;
	Object *Search(std::string_view path) const;
	void RefreshActive();
	void MarkActive();
	void TellActive();
	void TellParentChanged();
	std::vector<Object *> &Siblings() const;
	void Attach(std::unique_ptr<Component> component, const ComponentType &type);
	static void Free(Component *component);
	void Hang(Object *parent, Scene &scene);
	void SetScene(Scene *scene);
	void TellAttached();
	static Object *Copy(const Object &original, detail::CloneScope &scope);
	static Object *CloneAsleep(const Object *original, Object *parent);

	std::string m_Name;
	uint64_t m_NameMark = 0; // tells most names apart without reading them
	detail::Slot *m_Slot = nullptr;
	Object *m_Parent = nullptr;
	std::vector<Object *> m_Children;
	std::vector<Component *> m_Components;
	Scene *m_Scene = nullptr;
	LayoutRect *m_Layout = nullptr;
	static inline unsigned s_LayoutMoves = 0; // tells the interface that something in it has moved

	Vec3 m_LocalPosition{0};
	Quat m_LocalRotation{1, 0, 0, 0};
	Vec3 m_LocalScale{1};
	// The pose in the world, worked out when somebody asks. While it is stale, so is everything below.
	mutable Mat4 m_Matrix{1};
	mutable Quat m_Rotation{1, 0, 0, 0};
	mutable Vec3 m_Scale{1};
	mutable bool m_PoseStale = true;
	bool m_Watched = false;
	mutable unsigned m_PoseVersion = 0;

	bool m_ActiveSelf = true;
	bool m_Active = false;
	bool m_ActiveUntold = false; // its components have not heard of the last change yet
	bool m_Destroyed = false;
	bool m_Asleep = false;                            // being built: nothing on it runs yet
	detail::RoutinePromise *m_FirstRoutine = nullptr; // those that this object hosts
};

// --- Making and removing.

// A new object in the active scene, or below a parent; active at once.
Obj NewObject(std::string name, Object *parent = nullptr);
// The whole subtree with its values as they are now; links that lead inside it lead
// to the copy's own parts. Names stay as they are.
Obj Clone(const Object *original, Object *parent = nullptr);
Obj Clone(const Object *original, Vec3 position, Quat rotation, Object *parent = nullptr);
// An object that is being built: it has its place, but nothing on it or below it runs until it is woken.
Obj NewSleepingObject(std::string name, Object *parent = nullptr);
void WakeUp(Object *object);
// Gone for every handle at once, or after a delay in game seconds that counts from the first request.
void Destroy(Object *object, float delay = 0);
void Destroy(Component *component, float delay = 0);

} // namespace engine

#include "engine/core/type.h"
