/*
 * Places every corner of a mesh in the picture once, then judges each triangle by its three placed
 * corners alone. The indices of those that stay are packed to the front of a buffer that the next
 * call writes over. The area of what stays adds up over the calls until a new picture is set.
 */
#include "engine/draw/sieve.h"

namespace engine {

namespace {

constexpr uint32_t kBeforeNear = 16; // such a corner has no place in the picture
constexpr float kFarthest = 16000;   // pixels from the picture's corner that are told apart
constexpr float kLargestPart = 0.1f; // of the picture: larger triangles lie mostly outside it

// Four numbers that the processor works on at once.
using Floats = float __attribute__((vector_size(16)));

Floats Column(const Mat4 &matrix, int column)
{
	return Floats{matrix[column].x, matrix[column].y, matrix[column].z, matrix[column].w};
}

// Held to 0..32000, so a column shifted up by 16 stays clear of the sign, and cutting off the
// fraction rounds down: 2.3 and 2.9 both give 16002, 3.1 gives 16003.
int32_t Between(float place) { return int32_t(std::min(std::max(place, -kFarthest), kFarthest) + kFarthest); }

} // namespace

void Sieve::Project(const Mesh &mesh, const Mat4 &toClip)
{
	const Floats x = Column(toClip, 0), y = Column(toClip, 1), z = Column(toClip, 2), origin = Column(toClip, 3);
	const Vec2 half = m_Size * 0.5f;
	if(m_Corners.size() < mesh.vertices.size())
		m_Corners.resize(mesh.vertices.size());
	Corner *corner = m_Corners.data();
	for(const Vertex &vertex : mesh.vertices) {
		const Floats clip = x * vertex.position.x + y * vertex.position.y + z * vertex.position.z + origin;
		const float w = clip[3], inverse = 1 / std::max(w, 1e-9f);
		const Vec2 place((clip[0] * inverse + 1) * half.x - 0.5f, (clip[1] * inverse + 1) * half.y - 0.5f);
		const int outside = (clip[0] < -w) | (clip[0] > w) << 1 | (clip[1] < -w) << 2 | (clip[1] > w) << 3 | (clip[2] < -w) << 4;
		*corner++ = {place, uint32_t(outside), Between(place.x) << 16 | Between(place.y)};
	}
}

// Without a branch: which way a triangle goes can't be foreseen.
std::span<const uint32_t> Sieve::Sift(const Mesh &mesh, const Mat4 &toClip, Cull cull)
{
	Project(mesh, toClip);
	if(m_Kept.size() < mesh.triangles.size())
		m_Kept.resize(mesh.triangles.size());
	// Front faces have a negative area here: (0,0), (0,4), (4,0) gives -16 and stays under
	// Cull::Back. With 0 for Cull::None the product is never above 0, so neither side is dropped.
	const float culledSide = cull == Cull::None ? 0.f : cull == Cull::Back ? 1.f : -1.f;
	const bool atCentres = !m_SmoothEdges;
	const Corner *corners = m_Corners.data();
	const uint32_t *index = mesh.triangles.data(), *end = index + mesh.triangles.size() / 3 * 3;
	uint32_t *kept = m_Kept.data();
	const float largest = m_Size.x * m_Size.y * kLargestPart;
	float covered = 0;
	for(; index != end; index += 3) {
		const Corner &a = corners[index[0]], &b = corners[index[1]], &c = corners[index[2]];
		const float area = (b.place.x - a.place.x) * (c.place.y - a.place.y) - (c.place.x - a.place.x) * (b.place.y - a.place.y);
		const int32_t apart = (a.pixel ^ b.pixel) | (a.pixel ^ c.pixel);
		// Equal columns leave the upper half 0, equal rows the lower: no line of centres runs
		// between such corners.
		const bool slips = atCentres & (!(apart >> 16) | !(apart & 0xffff));
		const bool hasPlace = !((a.outside | b.outside | c.outside) & kBeforeNear);
		const bool goes = bool(a.outside & b.outside & c.outside) | (hasPlace & (slips | (area * culledSide > 0)));
		// Written in any case, and written over by the next triangle unless this one stays.
		kept[0] = index[0], kept[1] = index[1], kept[2] = index[2];
		kept += goes ? 0 : 3;
		// The cap also bounds triangles with a corner before the near plane, whose area means
		// nothing.
		covered += float(!goes) * std::min(largest, std::abs(area) * 0.5f);
	}
	m_Covered += covered;
	return {m_Kept.data(), kept};
}

} // namespace engine
