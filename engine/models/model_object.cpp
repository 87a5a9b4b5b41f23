/*
 * Builds scene objects from a model tree, depth first: each node becomes a sleeping object, gets
 * its place, layer, renderers, volumes, components and children, and is woken last. Shapes pass
 * through a cache of weak references, so the cache itself keeps no mesh alive. A node's renderer
 * and its face volume ask that same cache and so can share one mesh.
 */
#include "engine/models/model_object.h"

#include <unordered_map>

#include "engine/core/layers.h"
#include "engine/draw/renderer.h"
#include "engine/effects/ribbon.h"
#include "engine/physics/volume.h"
#include "engine/tree/tree.h"

namespace engine {

namespace {

// Below this share of the picture's height nobody misses windows and boats.
constexpr float kCoarseBelow = 0.22f;

// A shape keeps glow in its alpha, 0 for none, and this turns it round: a plain wall's 0 becomes
// an opaque 1, lamplight's 0.45 becomes 0.55.
Ref<Mesh> Convert(const Shape &shape)
{
	Ref<Mesh> mesh = std::make_shared<Mesh>();
	mesh->vertices.reserve(shape.vertices.size());
	for(const ShapeVertex &vertex : shape.vertices) {
		// The renderer lets what is less than opaque shine at night.
		Color colour = vertex.colour.WithAlpha(1 - vertex.colour.a);
		mesh->vertices.push_back({vertex.position, vertex.normal, vertex.uv, PackColor(colour)});
	}
	mesh->triangles = shape.triangles;
	mesh->Changed();
	return mesh;
}

void AddVolume(Object &object, const ModelNode &model, const ModelVolume &volume)
{
	switch(volume.kind) {
	case ModelVolume::Box: {
		Handle<BoxVolume> box = object.Add<BoxVolume>();
		box->center = volume.center;
		box->size = volume.size;
		break;
	}
	case ModelVolume::Sphere: {
		Handle<SphereVolume> sphere = object.Add<SphereVolume>();
		sphere->center = volume.center;
		// Spheres and capsules carry their radius, not their diameter, in size.x.
		sphere->radius = volume.size.x;
		break;
	}
	case ModelVolume::Capsule: {
		Handle<CapsuleVolume> capsule = object.Add<CapsuleVolume>();
		capsule->center = volume.center;
		capsule->radius = volume.size.x;
		capsule->height = volume.height;
		break;
	}
	case ModelVolume::Faces:
		object.Add<MeshVolume>()->shape = MeshOf(model.shape);
		break;
	}
}

} // namespace

Ref<Mesh> MeshOf(const Ref<const Shape> &shape, const Ref<const Shape> &coarse)
{
	static std::unordered_map<const Shape *, std::pair<std::weak_ptr<const Shape>, std::weak_ptr<Mesh>>> meshes;
	auto &[made, kept] = meshes[shape.get()];
	// Another shape may have got the place of one that is gone.
	if(Ref<Mesh> mesh = kept.lock(); mesh && made.lock() == shape)
		return mesh;
	Ref<Mesh> mesh = Convert(*shape);
	// `coarse` counts only when the mesh is made; a later call gets the living mesh as it is.
	// MakeObject therefore adds the renderer, which passes `coarse`, before the volumes, which do
	// not.
	if(coarse) {
		mesh->coarser = Convert(*coarse);
		mesh->coarserBelow = kCoarseBelow;
	}
	made = shape;
	kept = mesh;
	return mesh;
}

Obj MakeObject(const ModelNode &model, Object *parent)
{
	Obj object = NewSleepingObject(model.name, parent);
	if(!model.active)
		object->SetActive(false);
	object->SetLocalPosition(model.position);
	object->SetLocalRotation(model.rotation);
	object->SetLocalScale(model.scale);
	object->Tag = model.tag;
	// A node without a layer takes its parent's, which is already set when the children are made,
	// so a layer reaches down until a node names another.
	if(!model.layer.empty())
		object->Layer = LayerNumber(model.layer);
	else if(parent)
		object->Layer = parent->Layer;
	if(model.shape && !model.shape->IsEmpty()) {
		Handle<MeshRenderer> renderer = object->Add<MeshRenderer>();
		renderer->SetMesh(MeshOf(model.shape, model.coarse));
		if(!model.material.empty())
			renderer->material = model.material;
	}
	if(!model.line.empty()) {
		Handle<LineRenderer> line = object->Add<LineRenderer>();
		line->points = model.line;
		line->startWidth = line->endWidth = model.lineWidth;
		line->worldSpace = false;
		line->closed = true;
		line->material = model.material.empty() ? "Sprite" : model.material;
	}
	for(const ModelVolume &volume : model.volumes)
		AddVolume(*object, model, volume);
	for(const std::string &name : model.components)
		if(const ComponentType *type = FindComponentType(name))
			object->Add(*type);
	for(const ModelNode &child : model.children)
		MakeObject(child, object);
	// The card is applied once the components and the children are there.
	if(!model.card.empty())
		ApplyCard(model.card, *object);
	WakeUp(object);
	return object;
}

} // namespace engine
