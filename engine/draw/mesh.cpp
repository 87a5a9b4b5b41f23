/*
 * Measures and combines triangle meshes and builds the basic shapes by name. Code writes to the
 * vertex and triangle lists directly and then calls Changed, which marks the mesh for the next
 * draw, drops its simplified versions and fits its bounds anew. Append and RecalculateNormals
 * leave that call to their user. A frame counter shared by all meshes lets HasSettled tell those
 * written all the time from those at rest.
 */
#include "engine/draw/mesh.h"

#include <map>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/draw/device.h"

namespace engine {

namespace {

// Counted whether they are drawn or not, so that a run that draws one picture shows in it what a player sees. Meshes
// outlive the world and its clock.
int s_Frame = 0;
const System countFrames(Phase::Draw, -100, [] { s_Frame++; });

} // namespace

// Adding 0.5 rounds to the nearest step: 0.5 becomes 128. Opaque red packs to 0xff0000ff, with red
// in the lowest byte and alpha in the highest.
uint32_t PackColor(Color color)
{
	auto byte = [](float part) { return uint32_t(Clamp01(part) * 255.f + 0.5f); };
	return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

// Defined here because the header only declares Geometry, and the unique_ptr needs the whole type
// to delete it.
Mesh::Mesh() = default;
Mesh::~Mesh() = default;

void Mesh::Changed()
{
	m_Stale = true;
	m_ChangedIn = s_Frame;
	for(Ref<Mesh> &simple : m_Simple)
		simple.reset();
	if(vertices.empty()) {
		m_Bounds = {};
		return;
	}
	// Starting from a real vertex and not from zero keeps the origin out of the bounds of a mesh
	// that lies away from it.
	Vec3 min = vertices[0].position, max = min;
	for(const Vertex &vertex : vertices) {
		min = glm::min(min, vertex.position);
		max = glm::max(max, vertex.position);
	}
	m_Bounds = Bounds::Between(min, max);
}

bool Mesh::HasSettled() const
{
	constexpr int kFrames = 5;
	// Changed in frame 100, a mesh counts as settled from frame 105 on.
	return s_Frame - m_ChangedIn >= kFrames;
}

void Mesh::RecalculateNormals()
{
	for(Vertex &vertex : vertices)
		vertex.normal = Vec3(0);
	for(size_t i = 0; i + 2 < triangles.size(); i += 3) {
		Vertex &a = vertices[triangles[i]], &b = vertices[triangles[i + 1]], &c = vertices[triangles[i + 2]];
		// Left unnormalised on purpose: its length is twice the triangle's area, so large
		// triangles weigh more in a shared corner. Vertices doubled at a seam are not joined and
		// keep separate normals.
		Vec3 normal = glm::cross(b.position - a.position, c.position - a.position);
		a.normal += normal;
		b.normal += normal;
		c.normal += normal;
	}
	for(Vertex &vertex : vertices)
		vertex.normal = Normalise(vertex.normal);
}

void Mesh::Append(const Mesh &other, const Mat4 &place, Color tint)
{
	// Taken before anything is added, since the other mesh's indices count from its own start:
	// with 4 vertices here, its index 2 becomes 6.
	uint32_t first = uint32_t(vertices.size()), paint = PackColor(tint);
	// The inverse transpose keeps normals upright on their surface under uneven scaling: stretched
	// by 2 along x, (1, 1, 0) turns to (0.5, 1, 0) before it is normalised. The place must have an
	// inverse, so no axis may be scaled to 0.
	glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
	// A mirroring place turns clockwise triangles the other way. Swapping the last two corners, 0
	// 1 2 to 0 2 1, keeps their fronts outside.
	bool mirrored = glm::determinant(glm::mat3(place)) < 0;
	for(const Vertex &vertex : other.vertices)
		vertices.push_back({Vec3(place * Vec4(vertex.position, 1)), Normalise(turn * vertex.normal), vertex.uv,
		                    MultiplyPacked(vertex.color, paint)});
	for(size_t i = 0; i + 2 < other.triangles.size(); i += 3)
		for(size_t corner : {i, mirrored ? i + 2 : i + 1, mirrored ? i + 1 : i + 2})
			triangles.push_back(first + other.triangles[corner]);
}

// --- Shapes

namespace {

// Right and up reach from the centre to the edges, so halves give a face of size 1. The front is
// where up cross right points: the "Quad", with right along x and up along y, faces -z.
void AddFace(Mesh &mesh, Vec3 center, Vec3 right, Vec3 up)
{
	uint32_t first = uint32_t(mesh.vertices.size());
	Vec3 normal = Normalise(glm::cross(up, right));
	mesh.vertices.push_back({center - right - up, normal, {0, 0}});
	mesh.vertices.push_back({center - right + up, normal, {0, 1}});
	mesh.vertices.push_back({center + right + up, normal, {1, 1}});
	mesh.vertices.push_back({center + right - up, normal, {1, 0}});
	for(uint32_t corner : {0, 1, 2, 0, 2, 3})
		mesh.triangles.push_back(first + corner);
}

void MakeBox(Mesh &mesh)
{
	// Every side gets four vertices of its own, so that normals stay sharp at the edges.
	const Vec3 x{0.5f, 0, 0}, y{0, 0.5f, 0}, z{0, 0, 0.5f};
	AddFace(mesh, -z, x, y);
	AddFace(mesh, z, -x, y);
	AddFace(mesh, -x, -z, y);
	AddFace(mesh, x, z, y);
	AddFace(mesh, y, x, z);
	AddFace(mesh, -y, x, -z);
}

// Rings of corners from the bottom up, joined by triangles.
void JoinRings(Mesh &mesh, uint32_t sides, uint32_t rings)
{
	for(uint32_t ring = 0; ring + 1 < rings; ring++)
		for(uint32_t side = 0; side < sides; side++) {
			// A ring holds one vertex more than it has sides: the last lies on the first but ends
			// the texture at u = 1. With 24 sides, ring 1 starts at vertex 25 and the one above it
			// at 50.
			uint32_t low = ring * (sides + 1) + side, high = low + sides + 1;
			for(uint32_t corner : {low, high, low + 1, high, high + 1, low + 1})
				mesh.triangles.push_back(corner);
		}
}

void MakeSphere(Mesh &mesh)
{
	constexpr uint32_t kSides = 24, kRings = 13;
	for(uint32_t ring = 0; ring < kRings; ring++)
		for(uint32_t side = 0; side <= kSides; side++) {
			float v = float(ring) / (kRings - 1), u = float(side) / kSides;
			// Ring 0 is the bottom pole, ring 6 the equator with radius 1, and ring 12 the top. At
			// the poles a whole ring shrinks to a point, yet keeps its vertices so that JoinRings
			// can treat all rings alike.
			float height = -std::cos(v * 180 * kDegToRad), radius = std::sin(v * 180 * kDegToRad);
			Vec3 normal{std::cos(u * 360 * kDegToRad) * radius, height, std::sin(u * 360 * kDegToRad) * radius};
			mesh.vertices.push_back({normal * 0.5f, normal, {u, v}});
		}
	JoinRings(mesh, kSides, kRings);
}

void MakeCylinder(Mesh &mesh)
{
	constexpr uint32_t kSides = 20;
	for(float height : {-0.5f, 0.5f})
		for(uint32_t side = 0; side <= kSides; side++) {
			float u = float(side) / kSides, angle = u * 360 * kDegToRad;
			Vec3 normal{std::cos(angle), 0, std::sin(angle)};
			mesh.vertices.push_back({normal * 0.5f + Vec3(0, height, 0), normal, {u, height + 0.5f}});
		}
	JoinRings(mesh, kSides, 2);
	// The lids repeat the rim with normals straight up or down; sharing the wall's vertices would
	// round the edge.
	for(float height : {-0.5f, 0.5f}) {
		uint32_t first = uint32_t(mesh.vertices.size());
		for(uint32_t side = 0; side < kSides; side++) {
			float angle = float(side) / kSides * 360 * kDegToRad;
			Vec3 rim{std::cos(angle) * 0.5f, height, std::sin(angle) * 0.5f};
			mesh.vertices.push_back({rim, {0, height * 2, 0}, {rim.x + 0.5f, rim.z + 0.5f}});
		}
		// A fan from the rim's first corner, 18 triangles for 20 sides. Top and bottom are seen
		// from opposite sides, so their corners run in opposite order.
		for(uint32_t side = 1; side + 1 < kSides; side++)
			for(uint32_t corner : {0u, height > 0 ? side + 1 : side, height > 0 ? side : side + 1})
				mesh.triangles.push_back(first + corner);
	}
}

// Rings around the eye, as far as waves can be told apart, and one more at the horizon. The
// sea's shader decides how wide each is (u: 0 in the middle, 1 where the waves end, 2 the
// horizon) and moves them along with the camera.
void MakeSea(Mesh &mesh)
{
	constexpr uint32_t kSides = 80, kRings = 42, kNear = 34;
	constexpr float kReach = 20000;
	for(uint32_t ring = 0; ring < kRings; ring++)
		for(uint32_t side = 0; side <= kSides; side++) {
			float angle = float(side) / kSides * 360 * kDegToRad;
			// Ring 33 gets u = 1, ring 34 gets 1.125 and ring 41, the last, gets 2.
			float u = ring < kNear ? float(ring) / (kNear - 1) : 1 + float(ring - kNear + 1) / (kRings - kNear);
			// All rings lie at full reach, which makes the bounds span the whole sea. The sine is
			// negated because these rings are joined outwards and not upwards, and the triangles
			// must still face up.
			mesh.vertices.push_back({{std::cos(angle) * kReach, 0, -std::sin(angle) * kReach}, kUp, {u, 0}});
		}
	JoinRings(mesh, kSides, kRings);
}

} // namespace

Ref<Mesh> Mesh::Find(std::string_view name)
{
	static std::map<std::string, Ref<Mesh>, std::less<>> shapes;
	if(auto found = shapes.find(name); found != shapes.end())
		return found->second;
	auto mesh = std::make_shared<Mesh>();
	mesh->name = name;
	if(name == "Quad")
		AddFace(*mesh, kZero, kRight * 0.5f, kUp * 0.5f);
	else if(name == "Plane")
		AddFace(*mesh, kZero, kRight * 0.5f, kForward * 0.5f);
	else if(name == "Box")
		MakeBox(*mesh);
	else if(name == "Sphere")
		MakeSphere(*mesh);
	else if(name == "Cylinder")
		MakeCylinder(*mesh);
	else if(name == "Sea")
		MakeSea(*mesh);
	else {
		// Nothing is stored for an unknown name, so each call comes here again, and LogOnce keeps
		// the log short.
		LogOnce("There is no mesh \"" + std::string(name) + "\"");
		return {};
	}
	mesh->Changed();
	shapes.emplace(name, mesh);
	return mesh;
}

} // namespace engine
