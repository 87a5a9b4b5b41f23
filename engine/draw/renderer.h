#pragma once
// Everything that cameras see is a Renderer on a scene object. Each camera asks those
// inside its view to submit themselves to its DrawList, which sorts by material and
// distance and puts together what it can: copies of one mesh, and triangles of this frame.
//
//     class Smoke : public Renderer {
//         Bounds GetBounds() const override { return m_Bounds; }       // in the world
//         void Submit(DrawList &list) override
//         {
//             Vertex *corner = list.AddQuads(*GetSharedMaterial(), count, m_Bounds.center);
//             for(const Puff &puff : m_Puffs)
//                 for(Vec2 side : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)})
//                     *corner++ = {puff.position + list.Right() * side.x + list.Up() * side.y, ...};
//         }
//     };

#include <vector>

#include "engine/core/object.h"
#include "engine/draw/material.h"
#include "engine/draw/mesh.h"

namespace engine {

class Camera;

// From where and how the world is looked at. Matrices are those of the graphics card: x
// right, y up, and -z forward.
struct View {
	Mat4 worldToView{1};
	Mat4 projection{1};
	Vec3 eye{0};
	int pixelHeight = 720; // of the picture, for what keeps its size on screen
	bool shadows = false;  // what is drawn now only casts shadows
	bool mirrored = false; // seen in a mirror: front faces run the other way
};

class DrawList {
public:
	explicit DrawList(const View &view) { Begin(view); }
	void Begin(const View &view);

	// --- For renderers.
	const View &GetView() const { return m_View; }
	Vec3 Eye() const { return m_View.eye; }
	Vec3 Right() const { return m_Right; } // the picture's axes in the world, for what faces the camera
	Vec3 Up() const { return m_Up; }
	Vec3 Forward() const { return m_Forward; }
	float Distance(Vec3 point) const { return glm::dot(point - m_View.eye, m_Forward); }
	// The size in the world that one pixel has at that place.
	float PixelSize(Vec3 point) const;

	void Add(const Ref<Mesh> &mesh, const Ref<Material> &material, const Mat4 &place, Color tint = {});
	// Triangles of this frame only, in world space. What is returned is to be filled before
	// the next call; `center` decides the order among transparent things.
	struct Triangles {
		Vertex *vertices;
		uint32_t *indices; // counted from the first of these vertices
	};
	Triangles AddTriangles(const Ref<Material> &material, int vertexCount, int indexCount, Vec3 center);
	// The same for rectangles of four corners each, given clockwise.
	Vertex *AddQuads(const Ref<Material> &material, int count, Vec3 center);

	// --- For whoever draws it.
	void SetSorting(int layer, int order) { m_Layer = int16_t(layer), m_Order = int16_t(order); }
	// Everything up to and including the queue that has not been drawn yet.
	void Draw(Queue last = Queue::Overlay);

private:
	struct Item {
		uint64_t key; // queue, sorting, material, distance
		const Material *material;
		Mesh *mesh;         // none: triangles of this frame
		uint32_t first;     // instance, or index
		uint32_t count = 0; // indices
	};
	struct Instance {
		Vec4 rows[3];
		Vec4 tint;
	};
	void Push(const Ref<Material> &material, Mesh *mesh, uint32_t first, uint32_t count, Vec3 center);
	void DrawMeshes(size_t from, size_t to);
	void DrawTriangles(size_t from, size_t to);
	void Use(const Material &material);

	View m_View;
	Vec3 m_Right, m_Up, m_Forward;
	int16_t m_Layer = 0, m_Order = 0;
	std::vector<Item> m_Items;
	std::vector<Instance> m_Instances, m_Sorted;
	std::vector<Vertex> m_Vertices;
	std::vector<uint32_t> m_Indices, m_SortedIndices;
	std::vector<Ref<Material>> m_Materials; // kept alive until drawn
	std::vector<Ref<Mesh>> m_Meshes;
	size_t m_Drawn = 0;
};

// A class that overrides OnEnabled or OnDisabled calls the one of Renderer too.
class Renderer : public Component {
public:
	Renderer() = default;
	Renderer(const Renderer &other);
	~Renderer() override;

	// Transparent things: higher layers are drawn later, then higher orders, then nearer ones.
	int SortingLayer = 0;
	int SortingOrder = 0;
	bool CastShadows = true;
	std::string MaterialName; // set in scene files: a packaged or standard material

	// --- The material that this renderer shares with others, or a copy of its own, made at the first call.
	const Ref<Material> &GetSharedMaterial() const;
	void SetSharedMaterial(Ref<Material> material);
	const Ref<Material> &GetMaterial();

	virtual Bounds GetBounds() const = 0; // in the world
	virtual void Submit(DrawList &list) = 0;
	// Whether a camera saw it in the last frame.
	bool IsVisible() const;

	void OnEnabled() override;
	void OnDisabled() override;

	// Those that are active, in no order.
	static const std::vector<Renderer *> &All();

private:
	friend class Camera;
	mutable Ref<Material> m_Material;
	bool m_OwnMaterial = false;
	int m_Index = -1;
	int m_SeenInFrame = -2;
};

int FindSortingLayer(std::string_view name); // "Default" is 0

// Shows a mesh at its object's place.
class MeshRenderer : public Renderer {
public:
	std::string MeshName; // set in scene files: a shape or a packaged model's part
	Color Tint;           // over the material's colour, without a material of its own

	const Ref<Mesh> &GetMesh() const;
	void SetMesh(Ref<Mesh> mesh) { m_Mesh = std::move(mesh); }
	// A copy that others don't share, made at the first call: for meshes changed at run time.
	const Ref<Mesh> &GetOwnMesh();

	Bounds GetBounds() const override;
	void Submit(DrawList &list) override;

private:
	mutable Ref<Mesh> m_Mesh;
	bool m_OwnMesh = false;
};

// A flat picture in the world, standing upright in its object's plane or facing the camera.
class SpriteRenderer : public Renderer {
public:
	std::string Sprite; // the picture's name
	engine::Color Color;
	Vec2 Size{1, 1};
	Vec2 Pivot{0.5f, 0.5f};
	bool FaceCamera = false;

	Bounds GetBounds() const override;
	void Submit(DrawList &list) override;

private:
	std::string m_Shown;
	Ref<Texture> m_Texture;
};

} // namespace engine
