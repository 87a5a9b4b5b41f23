#pragma once
// Everything that cameras see is a Renderer on a scene object. Each camera asks those
// inside its view to submit themselves to its DrawList, which sorts by material and
// distance and puts together what it can: copies of one mesh, and triangles of this frame.
//
//     class Smoke : public Renderer {
//         Bounds GetBounds() const override { return m_Bounds; }       // in the world
//         void Submit(DrawList &list) override
//         {
//             Vertex *corner = list.AddQuads(GetSharedMaterial(), count, m_Bounds.center);
//             for(const Puff &puff : m_Puffs)
//                 for(Vec2 side : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)})
//                     *corner++ = {puff.position + list.Right() * side.x + list.Up() * side.y, ...};
//         }
//     };

#include <span>
#include <vector>

#include "engine/core/object.h"
#include "engine/draw/material.h"
#include "engine/draw/mesh.h"

namespace engine {

class Sieve;

// From where and how the world is looked at. Matrices are those of the graphics card: x
// right, y up, and -z forward.
struct View {
	Mat4 worldToView{1};
	Mat4 projection{1};
	Vec3 eye{0};
	float farPlane = 1000;
	int pixelHeight = 720;    // of the picture, for what keeps its size on screen
	float leastPixels = 1.2f; // across a mesh that is drawn: what is smaller only flickers
	bool shadows = false;     // what is drawn now only casts shadows
	bool mirrored = false;    // seen in a mirror: front faces run the other way
	int shaderParts = 0;      // what all surfaces have to do (see shaders.h)
	Vec4 waves{0};            // of the sea in view: length, height and a metre in the scene, its level; 0 without one
};

class DrawList {
public:
	DrawList();
	~DrawList();
	// Starts over with another view.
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

	// A mesh at a place, coarser when it is small on screen.
	void Add(const Ref<Mesh> &mesh, const Ref<Material> &material, const Mat4 &place, Color tint = {});
	// Triangles of this frame only, in world space. What is returned is to be filled before
	// the next call; `center` decides the order among transparent things. A picture stands in
	// for the material's own _MainTex, so that many can share a material.
	struct Triangles {
		Vertex *vertices;
		uint32_t *indices; // 0 is the first of these vertices
	};
	Triangles AddTriangles(const Ref<Material> &material, int vertexCount, int indexCount, Vec3 center,
	                       const Ref<Texture> &picture = {});
	// The same for rectangles of four corners each, given clockwise.
	Vertex *AddQuads(const Ref<Material> &material, int count, Vec3 center, const Ref<Texture> &picture = {});

	// --- For whoever draws it.
	void SetSorting(int layer, int order) { m_Layer = layer, m_Order = order; }
	// Into the target that is bound; naming it allows for surfaces that bend what lies behind them.
	void Draw(const Framebuffer *target = nullptr);

private:
	struct Item {
		uint64_t key; // sorts by queue, layer, order, distance, material and mesh
		Material *material;
		Mesh *mesh;             // none: triangles of this frame
		const Texture *picture; // none: the material's
		bool mirrored;
		uint32_t first, count; // an instance, or indices
		uint32_t firstVertex;
		bool IsSea() const { return mesh && material->queue == Queue::Sea; }
	};
	struct Instance {
		Vec4 rows[3];
		Vec4 tint;
	};
	uint64_t MakeKey(const Material &material, const void *shape, Vec3 center) const;
	void Keep(const Ref<void> &thing);
	const Ref<Mesh> *ChooseDetail(const Ref<Mesh> &mesh, const Mat4 &place) const;
	void Use(const Item &item);
	void KeepBehind();
	const Item *EndOfRun(const Item *from) const;
	void Flatten(Item &item, std::span<const uint32_t> triangles);
	std::span<const uint32_t> Sift(Sieve &sieve, const Item &item) const;
	void FlattenPlain(Sieve *sieve);
	void SortItems();
	void DrawCopies(const Item *from, const Item *to);
	void DrawSeaAhead();
	void SortTriangles();
	void DrawTriangles(size_t from, size_t to);

	View m_View;
	Vec3 m_Right{0}, m_Up{0}, m_Forward{0};
	int m_Layer = 0, m_Order = 0;
	std::vector<Item> m_Items;
	std::vector<Instance> m_Instances, m_Copies;
	std::vector<Vertex> m_Vertices;
	std::vector<uint32_t> m_Indices, m_SortedIndices;
	std::vector<uint32_t> m_Numbers; // of a mesh's vertices among those of this frame
	std::unique_ptr<Geometry> m_Triangles;
	const Framebuffer *m_Target = nullptr;
	std::unique_ptr<Framebuffer> m_Behind;
	bool m_BehindKept = false;
	float m_SeaCovered = 0;        // how much of the last picture with a sea its ships and land filled
	bool m_SeaAhead = false;       // the other threads are busy with it
	std::vector<Ref<void>> m_Kept; // alive until all is drawn
};

// A class that overrides OnEnabled or OnDisabled calls the one of Renderer too.
class Renderer : public Component {
public:
	Renderer() = default;
	Renderer(const Renderer &other);
	~Renderer() override;

	// Transparent things: higher layers are drawn later, then higher orders, then nearer ones.
	int sortingLayer = 0;
	int sortingOrder = 0;
	bool castShadows = true;
	bool announced = false; // the components beside it get OnAboutToDraw from each camera that sees it
	std::string material;   // set in scene files: a packaged or standard material

	// --- The material that this renderer shares with others, or a copy of its own, made at the first call.
	const Ref<Material> &GetSharedMaterial() const;
	void SetSharedMaterial(Ref<Material> material);
	const Ref<Material> &GetMaterial();

	virtual Bounds GetBounds() const = 0; // in the world
	virtual void Submit(DrawList &list) = 0;

	void OnEnabled() override;
	void OnDisabled() override;

	// Those that are active, in no order.
	static const std::vector<Renderer *> &All();

private:
	void Leave();
	mutable Ref<Material> m_Material;
	bool m_SharesMaterial = true;
	int m_Index = -1;
};

// Shows a mesh at its object's place.
class MeshRenderer : public Renderer {
public:
	MeshRenderer() = default;
	MeshRenderer(const MeshRenderer &other) : Renderer(other), mesh(other.mesh), tint(other.tint), m_Mesh(other.m_Mesh) {}

	std::string mesh; // set in scene files: a shape or a packaged model's part
	Color tint;       // over the material's colour, without a material of its own

	const Ref<Mesh> &GetMesh() const;
	void SetMesh(Ref<Mesh> shared);
	// A copy that others don't share, made at the first call: for meshes changed at run time.
	const Ref<Mesh> &GetOwnMesh();

	Bounds GetBounds() const override;
	void Submit(DrawList &list) override;

private:
	mutable Ref<Mesh> m_Mesh;
	bool m_OwnMesh = false; // a clone shares it until it asks for its own
};

// A flat picture in the world, standing upright in its object's plane or facing the camera.
class SpriteRenderer : public Renderer {
public:
	std::string sprite; // the picture's name
	Color color;
	Vec2 size{1, 1};
	Vec2 pivot{0.5f, 0.5f};
	bool faceCamera = false;

	Bounds GetBounds() const override;
	void Submit(DrawList &list) override;

private:
	std::string m_Shown;
	Ref<Texture> m_Picture;
};

} // namespace engine
