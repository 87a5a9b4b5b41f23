#include "engine/motion/cloth.h"

#include "engine/draw/renderer.h"

namespace engine {

COMPONENT(Cloth, first, second, third)

void Cloth::OnLateStep()
{
	Handle<MeshRenderer> renderer = Get<MeshRenderer>();
	if(!renderer || !first || !second || !third || !renderer->GetMesh())
		return;
	const Object &object = GetObject();
	Vec3 points[4] = {kZero, object.ToLocal(first->GetPosition()), object.ToLocal(second->GetPosition()),
	                  object.ToLocal(third->GetPosition())};
	// On a ship under way the points come out a hair different in every frame.
	auto isSame = [](Vec3 now, Vec3 before) { return glm::distance(now, before) < 0.01f; };
	if(!m_Rest.empty() && std::equal(std::begin(points), std::end(points), m_Points, isSame))
		return;
	std::copy_n(points, 4, m_Points);
	const Ref<Mesh> &mesh = renderer->GetOwnMesh();
	if(m_Rest.empty())
		for(const Vertex &vertex : mesh->vertices)
			m_Rest.push_back(vertex.position);

	// Where the cloth hung straight, the way along it is that of its far edge.
	Vec3 far{0};
	for(size_t i = 0; i < m_Rest.size(); i++)
		if(mesh->vertices[i].uv.x > 0.999f && mesh->vertices[i].uv.y < 0.001f)
			far = m_Rest[i];
	for(size_t i = 0; i < m_Rest.size(); i++) {
		Vertex &vertex = mesh->vertices[i];
		float along = vertex.uv.x * 3;
		int part = std::min(int(along), 2);
		vertex.position = m_Rest[i] - far * vertex.uv.x + Lerp(points[part], points[part + 1], along - float(part));
	}
	mesh->RecalculateNormals();
	mesh->Changed();
}

} // namespace engine
