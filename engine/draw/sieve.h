#pragma once
// Finds the triangles of a mesh that can leave a pixel in the picture. Most can't: they face away, lie
// outside, or slip between the pixels' centres. A graphics card drops those for next to nothing, but a
// software renderer shades their corners first, on the main thread. For the renderer only.

#include <span>

#include "engine/draw/device.h"
#include "engine/draw/mesh.h"

namespace engine {

class Sieve {
public:
	// The picture's size in pixels. One with smooth edges is sampled between the centres too.
	void SetPicture(Vec2 size, bool smoothEdges) { m_Size = size, m_SmoothEdges = smoothEdges, m_Covered = 0; }
	// Three of the mesh's indices for each triangle that is left, until the next call. Front faces run clockwise.
	std::span<const uint32_t> Sift(const Mesh &mesh, const Mat4 &toClip, Cull cull);
	// About how much of the picture all that was left since SetPicture fills. What overlaps counts twice.
	float CoveredPart() const { return m_Covered / (m_Size.x * m_Size.y); }

private:
	struct Corner {
		Vec2 place;       // whole numbers are the centres of pixels
		uint32_t outside; // a bit for each side of the view that it lies beyond
		int32_t pixel;    // the square between four centres that it lies in: column and row in 16 bits each
	};
	void Project(const Mesh &mesh, const Mat4 &toClip);

	Vec2 m_Size{1};
	bool m_SmoothEdges = false;
	float m_Covered = 0; // pixels
	std::vector<Corner> m_Corners;
	std::vector<uint32_t> m_Kept;
};

} // namespace engine
