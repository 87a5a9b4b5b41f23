#pragma once
// Bands through points: lines that the game sets, and trails that moving things leave.

#include <vector>

#include "engine/draw/renderer.h"

namespace engine {

// How a band looks from its first point to its last.
struct BandLook {
	float startWidth = 1, endWidth = 1; // metres, times widthScale
	float widthScale = 1;
	Color startColor, endColor;
	bool flat = false;     // lies level, as on water, instead of turning to the camera
	float tile = 0;        // how often the picture is repeated a metre; 0: once over the whole length
	float leastPixels = 0; // of its width at the first point, however far away that is
	float mostPixels = 0;  // likewise: a sign for those who see it from afar fades where it would be wider; 0: none
	bool flip = false;     // the picture is turned over, side for side
	bool afloat = false;   // it is foam, which rides on the waves
	int lead = 0;          // so many points lie before the first: over them it fades in, in its first width
};

class LineRenderer : public Renderer {
public:
	std::vector<Vec3> points;
	int circle = 0;         // so many corners around the object, one unit across, in place of points
	bool worldSpace = true; // else the points move with the object
	bool closed = false;
	bool smooth = false; // bends gently through its points
	float startWidth = 1, endWidth = 1;
	float widthScale = 1;
	Color startColor, endColor;
	bool flat = false;
	float tile = 0;
	float leastPixels = 0;
	float mostPixels = 0;

	Vec3 GetPoint(int index) const { return points[size_t(index)]; }
	void SetPoint(int index, Vec3 point) { points[size_t(index)] = point; }
	void SetCount(int count) { points.resize(size_t(count), kZero); }

	void OnCreated() override;
	Bounds GetBounds() const override;
	void Submit(DrawList &list) override;

private:
	std::vector<Vec3> m_Placed;
};

// Remembers where its object has been. Switched off, or with a time of 0, it forgets.
class TrailRenderer : public Renderer {
public:
	float time = 1;                     // seconds until a place is forgotten
	float minStep = 0.1f;               // metres between two remembered places
	float startWidth = 1, endWidth = 0; // at the object, and at the far end
	float widthScale = 1;
	Color startColor, endColor{1, 1, 1, 0};
	bool flat = false;
	float tile = 0;
	float leastPixels = 0;
	bool emitting = true;
	// Above 0 there are two bands, as from a bow: they drift apart by so many metres for each one
	// sailed. Their pictures' upper edge is the outer one.
	float spread = 0;
	// From the object: so far ahead it runs on, and fades in from there.
	Vec3 lead{0};

	void Clear() { m_Places.clear(); }
	int Count() const { return int(m_Places.size()); }
	float Length() const; // metres, from the object to the far end

	Bounds GetBounds() const override;
	void Submit(DrawList &list) override;
	void OnLateStep() override;
	void OnDisabled() override;

private:
	struct Place {
		Vec3 point;
		double born;
		float along; // metres from the first place of all: the picture stays where it was laid
	};
	std::vector<Place> m_Places; // oldest first
	std::vector<Vec3> m_Points, m_Side;
};

// Draws a band with its width and colour running from the first point to the last. `along`
// tells how far along the picture the first point lies; the others count back from there.
void SubmitBand(DrawList &list, const Ref<Material> &material, const std::vector<Vec3> &points, const BandLook &look,
                bool closed = false, float along = 0);

} // namespace engine
