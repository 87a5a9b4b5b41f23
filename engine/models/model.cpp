/*
 * Adds to, searches and flattens a tree of nodes in which parents hold their children by value.
 */
#include "engine/models/model.h"

#include <glm/gtc/matrix_transform.hpp>

namespace engine {

ModelNode &ModelNode::Add(std::string child, Vec3 place, float yaw)
{
	// The reference handed back points into a vector: another Add on the same parent may move the
	// nodes and leave it dangling.
	ModelNode &node = children.emplace_back();
	node.name = std::move(child);
	node.position = place;
	node.rotation = glm::angleAxis(yaw * kDegToRad, kUp);
	return node;
}

const ModelNode *ModelNode::Find(std::string_view path) const
{
	size_t slash = path.find('/');
	std::string_view first = path.substr(0, slash);
	// The first child of that name decides; later ones with the same name are not tried.
	for(const ModelNode &child : children)
		if(child.name == first)
			return slash == std::string_view::npos ? &child : child.Find(path.substr(slash + 1));
	return nullptr;
}

Mat4 ModelNode::GetMatrix() const { return glm::scale(glm::translate(Mat4(1), position) * glm::mat4_cast(rotation), scale); }

void ModelNode::Flatten(Shape &into, const Mat4 &place) const
{
	// An inactive node hides its whole branch, while one with a material leaves out just its own
	// shape.
	if(!active)
		return;
	Mat4 here = place * GetMatrix();
	if(shape && material.empty())
		into.Append(*shape, here);
	for(const ModelNode &child : children)
		child.Flatten(into, here);
}

} // namespace engine
