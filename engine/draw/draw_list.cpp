#include <bit>
#include <cstddef>
#include <functional>

#include <epoxy/gl.h>

#include "engine/draw/environment.h"
#include "engine/draw/renderer.h"
#include "engine/draw/shaders.h"
#include "engine/draw/sieve.h"

namespace engine {

namespace {

constexpr uint32_t kIndicesPerQuad = 6;
constexpr size_t kVerticesPerDraw = 1000;
constexpr uint64_t kMeshBits = 0xff000000; // in the key of what is not transparent
constexpr float kUsualHeight = 720;        // of a picture, in pixels
constexpr float kHurriedDetail = 0.5f;     // where the processor draws every frame
constexpr float kHurriedFineDetail = 1;    // there too, in scenes that want more than the usual detail
constexpr float kMirrorDetail = 0.4f;      // pictures on the water need less of it than the thing itself,
constexpr float kShadowDetail = 0.15f;     // and shadows less again,
constexpr float kLargeShadow = 0.2f;       // unless they fill more of their map: they'd lie jagged on the thing itself
constexpr float kOpenSea = 0.45f;          // a view is of open sea while ships and land cover less of it
constexpr size_t kTrianglesPerPart = 5000, kTrianglesBesideSea = 20000;

// Grouping is all that these numbers are for: two things that share one are told apart when they are drawn.
uint64_t ShortId(const void *thing, int bits) { return (uint64_t(uintptr_t(thing)) * 0x9E3779B97F4A7C15ull) >> (64 - bits); }

// Positive floats keep their order as whole numbers.
uint64_t DistanceBits(float distance, int bits) { return std::bit_cast<uint32_t>(std::max(distance, 0.f)) >> (31 - bits); }

bool Hurries() { return Device::Get() && !Device::Get()->HasTime(); }

float DetailBias()
{
	const float wanted = GetDrawQuality().detailBias;
	return Hurries() ? std::min(wanted, wanted > 1 ? kHurriedFineDetail : kHurriedDetail) : wanted;
}

Cull Mirrored(Cull cull) { return cull == Cull::None ? cull : cull == Cull::Back ? Cull::Front : Cull::Back; }

// For the picture that is being drawn into.
Sieve &PrepareSieve()
{
	static Sieve sieve;
	int viewport[4], samples = 0;
	glGetIntegerv(GL_VIEWPORT, viewport);
	glGetIntegerv(GL_SAMPLES, &samples);
	sieve.SetPicture({viewport[2], viewport[3]}, samples > 1);
	return sieve;
}

} // namespace

DrawList::DrawList() = default;
DrawList::~DrawList() = default;

void DrawList::Begin(const View &view)
{
	m_View = view;
	const Mat4 &turn = view.worldToView;
	m_Right = {turn[0][0], turn[1][0], turn[2][0]};
	m_Up = {turn[0][1], turn[1][1], turn[2][1]};
	m_Forward = -Vec3(turn[0][2], turn[1][2], turn[2][2]);
	m_Layer = m_Order = 0;
	m_Items.clear();
	m_Instances.clear();
	m_Vertices.clear();
	m_Indices.clear();
	m_Kept.clear();
}

float DrawList::PixelSize(Vec3 point) const
{
	bool orthographic = m_View.projection[3][3] == 1;
	float height = 2 / std::abs(m_View.projection[1][1]) * (orthographic ? 1 : std::max(Distance(point), 0.f));
	return height / float(m_View.pixelHeight);
}

uint64_t DrawList::MakeKey(const Material &material, const void *shape, Vec3 center) const
{
	uint64_t key = uint64_t(material.queue) << 61;
	uint64_t group = ShortId(&material, 12) << 8 | ShortId(shape, 8);
	if(material.queue < Queue::Transparent)
		return key | group << 24 | DistanceBits(Distance(center), 24);
	key |= uint64_t(std::clamp(m_Layer + 32, 0, 63)) << 55 | uint64_t(std::clamp(m_Order + 1024, 0, 2047)) << 44;
	// Far ones first. Light that is added needs no order: it comes last and all together.
	uint64_t nearness = material.blend == Blend::Additive ? 0xffffff : 0xffffff - DistanceBits(Distance(center), 24);
	return key | nearness << 20 | group;
}

void DrawList::Keep(const Ref<void> &thing)
{
	if(thing && (m_Kept.empty() || m_Kept.back() != thing))
		m_Kept.push_back(thing);
}

// None when it is too small to tell.
const Ref<Mesh> *DrawList::ChooseDetail(const Ref<Mesh> &mesh, const Mat4 &place) const
{
	const Bounds &bounds = mesh->GetBounds();
	float scale = std::max({glm::length(Vec3(place[0])), glm::length(Vec3(place[1])), glm::length(Vec3(place[2]))});
	float pixel = std::max(PixelSize(Vec3(place * Vec4(bounds.center, 1))), 1e-9f);
	const float length = 2 * bounds.Radius() * scale / pixel;
	float pixels = length * DetailBias();
	if(pixels < m_View.leastPixels)
		return nullptr;
	if(m_View.mirrored)
		pixels *= kMirrorDetail;
	else if(m_View.shadows && length < kLargeShadow * float(m_View.pixelHeight))
		pixels *= kShadowDetail;
	const Ref<Mesh> *chosen = &mesh;
	while((*chosen)->coarser && pixels < (*chosen)->coarserBelow * kUsualHeight)
		chosen = &(*chosen)->coarser;
	return &Mesh::ForPixels(*chosen, pixels);
}

void DrawList::Add(const Ref<Mesh> &mesh, const Ref<Material> &material, const Mat4 &place, Color tint)
{
	const Ref<Mesh> *chosen = mesh && material ? ChooseDetail(mesh, place) : nullptr;
	if(!chosen || (*chosen)->triangles.empty())
		return;
	Keep(material);
	Keep(*chosen);
	Mesh *shape = chosen->get();
	Vec3 center = Vec3(place * Vec4(shape->GetBounds().center, 1));
	bool mirrored = glm::determinant(glm::mat3(place)) < 0;
	m_Items.push_back(
	        {MakeKey(*material, shape, center), material.get(), shape, nullptr, mirrored, uint32_t(m_Instances.size()), 0, 0});
	Mat4 rows = glm::transpose(place);
	m_Instances.push_back({{rows[0], rows[1], rows[2]}, {tint.r, tint.g, tint.b, tint.a}});
}

DrawList::Triangles DrawList::AddTriangles(const Ref<Material> &material, int vertexCount, int indexCount, Vec3 center,
                                           const Ref<Texture> &picture)
{
	Keep(material);
	Keep(picture);
	uint32_t firstVertex = uint32_t(m_Vertices.size()), first = uint32_t(m_Indices.size());
	m_Vertices.resize(m_Vertices.size() + size_t(vertexCount));
	m_Indices.resize(m_Indices.size() + size_t(indexCount));
	m_Items.push_back({MakeKey(*material, picture.get(), center), material.get(), nullptr, picture.get(), false, first,
	                   uint32_t(indexCount), firstVertex});
	return {m_Vertices.data() + firstVertex, m_Indices.data() + first};
}

Vertex *DrawList::AddQuads(const Ref<Material> &material, int count, Vec3 center, const Ref<Texture> &picture)
{
	Triangles triangles = AddTriangles(material, count * 4, count * int(kIndicesPerQuad), center, picture);
	uint32_t *index = triangles.indices;
	for(uint32_t corner = 0; corner < uint32_t(count) * 4; corner += 4)
		for(uint32_t next : {0, 1, 2, 0, 2, 3})
			*index++ = corner + next;
	return triangles.vertices;
}

// --- Drawing

void DrawList::Use(const Item &item)
{
	const Material &material = *item.material;
	if(m_View.shadows) {
		Device::Get()->SetState({Blend::None, Cull::None, true, true});
		FindShader("depth", 0).Use();
		return;
	}
	const Cull cull = item.mirrored != m_View.mirrored ? Mirrored(material.cull) : material.cull;
	Device::Get()->SetState({material.blend, cull, material.depthTest, material.depthWrite});
	int parts = m_View.shaderParts;
	if(item.picture || material.GetTexture())
		parts |= kTextured;
	if(material.GetTexture("_ReflectionTex"))
		parts |= kMirror;
	if(material.blend == Blend::None)
		parts |= kOpaque;
	if(Hurries() && (parts & (kOpaque | kTextured)) == kOpaque && cull != Cull::None)
		parts |= kLitAtCorners;
	if(material.GetShader() == "distort")
		KeepBehind();
	Shader &shader = FindShader(material.GetShader(), parts);
	shader.Use();
	int unit = 0;
	for(const Shader::Value &value : shader.Values()) {
		if(value.name[0] != '_')
			continue;
		if(value.kind == Shader::Value::Picture) {
			Ref<Texture> texture = material.GetTexture(value.name);
			const Texture *shown = item.picture && value.name == "_MainTex" ? item.picture : texture.get();
			(shown ? shown : FindTexture("white").get())->Bind(unit);
			glUniform1i(value.place, unit++);
		} else if(value.kind == Shader::Value::Number) {
			glUniform1f(value.place, material.GetNumber(value.name));
		} else {
			Vec4 vector = material.GetVector(value.name);
			glUniform4fv(value.place, 1, &vector[0]);
		}
	}
}

// Copies the picture as it stands for what bends it: once, so all such things see the same.
void DrawList::KeepBehind()
{
	if(!m_Target || std::exchange(m_BehindKept, true))
		return;
	if(!m_Behind || m_Behind->Width() != m_Target->Width() || m_Behind->Height() != m_Target->Height())
		m_Behind = std::make_unique<Framebuffer>(m_Target->Width(), m_Target->Height(), FramebufferSetup{.depth = false});
	int viewport[4];
	glGetIntegerv(GL_VIEWPORT, viewport);
	bool clipped = glIsEnabled(GL_SCISSOR_TEST);
	m_Target->CopyTo(*m_Behind);
	m_Target->Bind();
	glViewport(viewport[0], viewport[1], viewport[2], viewport[3]);
	if(clipped)
		glEnable(GL_SCISSOR_TEST);
	m_Behind->GetColor()->Bind(kBehindUnit);
}

const DrawList::Item *DrawList::EndOfRun(const Item *from) const
{
	const Item *end = m_Items.data() + m_Items.size(), *to = from + 1;
	while(to != end && to->material == from->material && to->mesh == from->mesh && to->picture == from->picture &&
	      to->mirrored == from->mirrored)
		to++;
	return to;
}

// Moves these triangles of a copy of a mesh into place, as triangles of this frame.
void DrawList::Flatten(Item &item, std::span<const uint32_t> triangles)
{
	constexpr uint32_t kUnused = ~0u;
	const Mesh &mesh = *item.mesh;
	const Instance copy = m_Instances[item.first];
	const Vec3 rows[] = {copy.rows[0], copy.rows[1], copy.rows[2]};
	const float side = item.mirrored ? -1.f : 1.f;
	const Vec3 turned[] = {glm::cross(rows[1], rows[2]) * side, glm::cross(rows[2], rows[0]) * side,
	                       glm::cross(rows[0], rows[1]) * side};
	const bool tinted = copy.tint != Vec4(1);
	auto paint = [&](uint32_t color) {
		Vec4 part(color & 255, color >> 8 & 255, color >> 16 & 255, color >> 24);
		part *= copy.tint / 255.f;
		return PackColor({part.x, part.y, part.z, part.w});
	};

	item.first = uint32_t(m_Indices.size());
	item.count = uint32_t(triangles.size());
	item.firstVertex = 0;
	m_Indices.resize(m_Indices.size() + triangles.size());
	m_Numbers.assign(mesh.vertices.size(), kUnused);
	uint32_t *index = m_Indices.data() + item.first;
	for(uint32_t corner : triangles) {
		if(m_Numbers[corner] == kUnused) {
			m_Numbers[corner] = uint32_t(m_Vertices.size());
			const Vertex &vertex = mesh.vertices[corner];
			const Vec4 point(vertex.position, 1);
			m_Vertices.push_back(
			        {{glm::dot(copy.rows[0], point), glm::dot(copy.rows[1], point), glm::dot(copy.rows[2], point)},
			         {glm::dot(turned[0], vertex.normal), glm::dot(turned[1], vertex.normal), glm::dot(turned[2], vertex.normal)},
			         vertex.uv,
			         tinted ? paint(vertex.color) : vertex.color});
		}
		*index++ = m_Numbers[corner];
	}
	if(item.mirrored)
		for(size_t i = item.first; i + 2 < m_Indices.size(); i += 3)
			std::swap(m_Indices[i + 1], m_Indices[i + 2]);
	item.mesh = nullptr;
	item.mirrored = false;
	if(item.material->queue < Queue::Transparent)
		item.key &= ~kMeshBits;
}

std::span<const uint32_t> DrawList::Sift(Sieve &sieve, const Item &item) const
{
	const Instance &copy = m_Instances[item.first];
	const Mat4 place = glm::transpose(Mat4(copy.rows[0], copy.rows[1], copy.rows[2], Vec4(0, 0, 0, 1)));
	// The sun's view may be of either hand.
	const bool mirrors = m_View.shadows ? glm::determinant(m_View.worldToView) > 0 : m_View.mirrored;
	const Cull cull = item.material->cull;
	return sieve.Sift(*item.mesh, m_View.projection * m_View.worldToView * place,
	                  mirrors != item.mirrored ? Mirrored(cull) : cull);
}

// Turrets, boats and masts by the dozen: where there are few copies of a small mesh, moving it
// here costs less than a draw of its own. Whatever shares the material then goes in one. Where the
// processor draws, so do all meshes, with only the triangles that show.
void DrawList::FlattenPlain(Sieve *sieve)
{
	bool any = false;
	const Item *end = m_Items.data() + m_Items.size();
	for(Item *from = m_Items.data(); from != end;) {
		Item *to = from + (EndOfRun(from) - from);
		bool plain = from->material->GetShader() == "lit" || from->material->GetShader() == "unlit";
		if(from->mesh && plain && (sieve || from->mesh->vertices.size() * size_t(to - from) <= kVerticesPerDraw)) {
			for(Item *item = from; item != to; item++)
				Flatten(*item, sieve ? Sift(*sieve, *item) : item->mesh->triangles);
			any = true;
		}
		from = to;
	}
	if(any)
		SortItems();
}

void DrawList::SortItems()
{
	std::sort(m_Items.begin(), m_Items.end(), [](const Item &a, const Item &b) { return a.key < b.key; });
}

void DrawList::DrawCopies(const Item *from, const Item *to)
{
	Mesh &mesh = *from->mesh;
	if(!mesh.m_Geometry)
		mesh.m_Geometry = std::make_unique<Geometry>(
		        std::initializer_list<VertexPart>{{0, 3, VertexPart::Float, offsetof(Vertex, position)},
		                                          {1, 3, VertexPart::Float, offsetof(Vertex, normal)},
		                                          {2, 2, VertexPart::Float, offsetof(Vertex, uv)},
		                                          {3, 4, VertexPart::Byte, offsetof(Vertex, color)},
		                                          {4, 4, VertexPart::Float, offsetof(Instance, rows[0]), 1},
		                                          {5, 4, VertexPart::Float, offsetof(Instance, rows[1]), 1},
		                                          {6, 4, VertexPart::Float, offsetof(Instance, rows[2]), 1},
		                                          {7, 4, VertexPart::Float, offsetof(Instance, tint), 1}},
		        sizeof(Vertex), sizeof(Instance));
	if(mesh.m_Stale) {
		mesh.m_Geometry->SetVertices(mesh.vertices.data(), mesh.vertices.size() * sizeof(Vertex));
		mesh.m_Geometry->SetIndices(mesh.triangles.data(), mesh.triangles.size());
		mesh.m_Stale = false;
	}
	m_Copies.clear();
	for(const Item *item = from; item != to; item++)
		m_Copies.push_back(m_Instances[item->first]);
	mesh.m_Geometry->SetInstances(m_Copies.data(), m_Copies.size() * sizeof(Instance));
	mesh.m_Geometry->DrawInstances(m_Copies.size());
}

// Lays the indices out in drawing order, so that neighbours of one material are one draw.
void DrawList::SortTriangles()
{
	m_SortedIndices.clear();
	for(Item &item : m_Items) {
		if(item.mesh)
			continue;
		uint32_t first = uint32_t(m_SortedIndices.size());
		for(uint32_t i = 0; i < item.count; i++)
			m_SortedIndices.push_back(m_Indices[item.first + i] + item.firstVertex);
		item.first = first;
	}
	if(m_SortedIndices.empty())
		return;
	if(!m_Triangles)
		m_Triangles = std::make_unique<Geometry>(
		        std::initializer_list<VertexPart>{{0, 3, VertexPart::Float, offsetof(Vertex, position)},
		                                          {1, 3, VertexPart::Float, offsetof(Vertex, normal)},
		                                          {2, 2, VertexPart::Float, offsetof(Vertex, uv)},
		                                          {3, 4, VertexPart::Byte, offsetof(Vertex, color)}},
		        sizeof(Vertex));
	m_Triangles->SetVertices(m_Vertices.data(), m_Vertices.size() * sizeof(Vertex), true);
	m_Triangles->SetIndices(m_SortedIndices.data(), m_SortedIndices.size(), true);
}

// A software renderer sorts triangles on this thread and fills them on the others, which wait until they are
// handed some. With a part at a time both work side by side.
void DrawList::DrawTriangles(size_t from, size_t to)
{
	// They lie in the world already: what copies bring along stands still for them. With every draw of copies a card may
	// change these values.
	constexpr float kRows[] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 1, 1, 1, 1};
	for(unsigned place = 0; place < 4; place++)
		glVertexAttrib4fv(4 + place, kRows + place * 4);
	const size_t part = 3 * (m_SeaAhead ? kTrianglesBesideSea : kTrianglesPerPart);
	for(; Hurries() && to - from > part; from += part) {
		m_Triangles->Draw(from, part);
		glFlush();
	}
	m_Triangles->Draw(from, to - from);
}

// The sea is quickly sorted and slowly filled, ships the other way round. So where they hide little of it,
// it goes first, and the other threads fill it while this one sorts the ships.
void DrawList::DrawSeaAhead()
{
	for(const Item &item : m_Items)
		if(item.IsSea()) {
			Use(item);
			DrawCopies(&item, &item + 1);
		}
	glFlush();
	std::erase_if(m_Items, std::mem_fn(&Item::IsSea));
}

void DrawList::Draw(const Framebuffer *target)
{
	m_Target = target;
	m_BehindKept = false;
	// Only what is opaque casts a shadow, and the mirror image of smoke is not worth a processor's time.
	const Queue last = m_View.shadows ? Queue::Opaque : m_View.mirrored && Hurries() ? Queue::Sky : Queue::Overlay;
	std::erase_if(m_Items, [&](const Item &item) { return item.material->queue > last; });
	Sieve *sieve = Hurries() ? &PrepareSieve() : nullptr;
	const bool siftsAtSea = sieve && std::ranges::any_of(m_Items, &Item::IsSea);
	m_SeaAhead = siftsAtSea && m_SeaCovered < kOpenSea;
	if(m_SeaAhead)
		DrawSeaAhead();
	SortItems();
	FlattenPlain(sieve);
	if(siftsAtSea)
		m_SeaCovered = sieve->CoveredPart();
	SortTriangles();
	const Item *end = m_Items.data() + m_Items.size();
	for(const Item *from = m_Items.data(); from != end;) {
		const Item *to = EndOfRun(from);
		Use(*from);
		if(from->mesh)
			DrawCopies(from, to);
		else
			DrawTriangles(from->first, (to - 1)->first + (to - 1)->count);
		from = to;
	}
}

} // namespace engine
