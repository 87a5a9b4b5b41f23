#pragma once
// Turns models into scene objects. Meshes are made once for each shape and shared by all
// objects that show it, so that copies are drawn together.

#include "engine/core/object.h"
#include "engine/draw/mesh.h"
#include "engine/models/model.h"

namespace engine {

// The mesh of a shape for as long as somebody shows it; what stands in for it far away is taken from `coarse`.
Ref<Mesh> MeshOf(const Ref<const Shape> &shape, const Ref<const Shape> &coarse = nullptr);

// A whole new subtree with the model's name; components whose class nobody announced are left out.
Obj MakeObject(const ModelNode &model, Object *parent = nullptr);

} // namespace engine
