/*
 * Keeps the list of active renderers and turns meshes and sprites into entries of a DrawList.
 * Enabling puts a renderer on the list, disabling or destroying takes it off, and each remembers
 * its slot so that leaving needs no search. Materials and meshes named in scene files are looked
 * up when first needed and stay shared until a copy of its own is asked for.
 */
#include "engine/draw/renderer.h"

#include "engine/core/log.h"

namespace engine {

namespace {

std::vector<Renderer *> s_Renderers;

} // namespace

// --- Renderer

Renderer::Renderer(const Renderer &other)
    : Component(other), sortingLayer(other.sortingLayer), sortingOrder(other.sortingOrder), castShadows(other.castShadows),
      announced(other.announced), material(other.material), m_Material(other.m_Material), m_SharesMaterial(true)
{}

Renderer::~Renderer() { Leave(); }

const std::vector<Renderer *> &Renderer::All() { return s_Renderers; }

void Renderer::OnEnabled()
{
	if(m_Index >= 0)
		return;
	m_Index = int(s_Renderers.size());
	s_Renderers.push_back(this);
}

void Renderer::OnDisabled() { Leave(); }

void Renderer::Leave()
{
	if(m_Index < 0)
		return;
	// The last one moves into the freed slot: of 0 to 3, when 1 leaves, 3 becomes 1. If it is
	// itself the last, the line below writes its old index again, so m_Index turns to -1 only at
	// the end.
	s_Renderers[size_t(m_Index)] = s_Renderers.back();
	s_Renderers[size_t(m_Index)]->m_Index = m_Index;
	s_Renderers.pop_back();
	m_Index = -1;
}

const Ref<Material> &Renderer::GetSharedMaterial() const
{
	if(!m_Material && !material.empty())
		m_Material = Material::Find(material);
	return m_Material;
}

void Renderer::SetSharedMaterial(Ref<Material> shared)
{
	m_Material = std::move(shared);
	m_SharesMaterial = true;
	// With the name left, setting none would bring the old material back at the next
	// GetSharedMaterial.
	material.clear();
}

const Ref<Material> &Renderer::GetMaterial()
{
	if(GetSharedMaterial() && m_SharesMaterial) {
		// A clone starts out sharing even its original's own copy, and so makes another one here.
		m_Material = std::make_shared<Material>(*m_Material);
		m_SharesMaterial = false;
	}
	return m_Material;
}

// --- MeshRenderer

COMPONENT(MeshRenderer, mesh, material, tint, sortingLayer, sortingOrder, castShadows)

const Ref<Mesh> &MeshRenderer::GetMesh() const
{
	if(!m_Mesh && !mesh.empty())
		m_Mesh = Mesh::Find(mesh);
	return m_Mesh;
}

void MeshRenderer::SetMesh(Ref<Mesh> shared)
{
	m_Mesh = std::move(shared);
	mesh.clear();
	m_OwnMesh = false;
}

const Ref<Mesh> &MeshRenderer::GetOwnMesh()
{
	if(m_OwnMesh)
		return m_Mesh;
	auto own = std::make_shared<Mesh>();
	if(GetMesh()) {
		own->Append(*m_Mesh);
		own->Changed();
	}
	m_Mesh = std::move(own);
	m_OwnMesh = true;
	return m_Mesh;
}

Bounds MeshRenderer::GetBounds() const
{
	const Object &object = GetObject();
	return GetMesh() ? m_Mesh->GetBounds().Transformed(object.GetMatrix()) : Bounds{object.GetPosition()};
}

void MeshRenderer::Submit(DrawList &list)
{
	static const Ref<Material> plain = Material::Find("White");
	const Ref<Material> &look = GetSharedMaterial() ? GetSharedMaterial() : plain;
	if(GetMesh())
		list.Add(m_Mesh, look, GetObject().GetMatrix(), tint);
}

// --- SpriteRenderer

COMPONENT(SpriteRenderer, sprite, material, color, size, pivot, faceCamera, sortingLayer, sortingOrder)

Bounds SpriteRenderer::GetBounds() const
{
	Vec3 scale = GetObject().GetScale();
	// The whole diagonal, 5 for 3 by 4: with a pivot within 0..1 no corner lies farther from the
	// position, whichever way it turns.
	float reach = glm::length(size * Vec2(scale));
	return {GetObject().GetPosition(), Vec3(reach)};
}

void SpriteRenderer::Submit(DrawList &list)
{
	if(list.GetView().shadows)
		return;
	if(!GetSharedMaterial())
		SetSharedMaterial(Material::Find("Sprite"));
	if(m_Shown != sprite) {
		m_Shown = sprite;
		m_Picture = FindTexture(sprite);
	}
	const Object &object = GetObject();
	Vec3 scale = object.GetScale(), center = object.GetPosition();
	Vec3 right = (faceCamera ? list.Right() : object.Right()) * size.x * scale.x;
	Vec3 up = (faceCamera ? list.Up() : object.Up()) * size.y * scale.y;
	// With a width of 2 and pivot.x 0.5 this lies 1 to the left of the object's position.
	Vec3 corner = center - right * pivot.x - up * pivot.y;
	uint32_t paint = PackColor(color);
	Vertex *vertices = list.AddQuads(GetSharedMaterial(), 1, center, m_Picture);
	for(Vec2 side : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
		*vertices++ = {corner + right * side.x + up * side.y, -list.Forward(), {side.x, 1 - side.y}, paint}; // top row first
}

} // namespace engine
