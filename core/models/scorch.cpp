#include "core/models/scorch.h"

namespace {

constexpr int kSpots = 3, kCorners = 7;
constexpr float kAbove = 0.2f; // metres over the plating, or the two would flicker from afar
constexpr float kGrazing = 0.12f;

// From the soot at the rim, through which her paint shows, to the burnt middle.
struct Layer {
	float size, paint;
};
constexpr Layer kLayers[] = {{1, 0.55f}, {0.74f, 0.28f}, {0.48f, 0.07f}};

struct Side {
	Vec3 outwards;
	float reach;
};

// Keeps what lies on the inner side.
void Cut(std::vector<Vec3> &corners, const Side &side, float size)
{
	static std::vector<Vec3> kept;
	kept.clear();
	for(size_t i = 0; i < corners.size(); i++) {
		const Vec3 here = corners[i], next = corners[(i + 1) % corners.size()];
		const float outside = glm::dot(here, side.outwards) - side.reach * size,
		            after = glm::dot(next, side.outwards) - side.reach * size;
		if(outside <= 0)
			kept.push_back(here);
		if((outside <= 0) != (after <= 0))
			kept.push_back(Lerp(here, next, outside / (outside - after)));
	}
	corners.swap(kept);
}

// A prism with a ragged edge that stands on the middle.
std::vector<Side> MakePrism(Vec3 from, float radius, unsigned seed)
{
	const Vec3 right = Normalise(glm::cross(Vec3(0, 0.01f, 1), from)), up = glm::cross(from, right);
	std::vector<Side> sides{{from, radius}, {-from, radius}};
	for(int i = 0; i < kCorners; i++) {
		const float angle = kFullTurn * (float(i) + 0.3f * std::sin(float(seed + unsigned(i) * 5))) / kCorners;
		const float ragged = 0.75f + 0.25f * std::sin(float(seed * 7 + unsigned(i * i) * 3));
		sides.push_back({right * std::cos(angle) + up * std::sin(angle), radius * ragged});
	}
	return sides;
}

void Burn(ShapeBuilder &scorch, const Shape &body, Vec3 middle, Vec3 from, float radius, unsigned seed)
{
	const std::vector<Side> sides = MakePrism(from, radius, seed);
	const float reach = radius * 1.5f; // to a prism's corner, along any axis
	std::vector<Vec3> corners;
	for(size_t i = 0; i + 2 < body.triangles.size(); i += 3) {
		const ShapeVertex &first = body.vertices[body.triangles[i]];
		const Vec3 face[] = {first.position - middle, body.vertices[body.triangles[i + 1]].position - middle,
		                     body.vertices[body.triangles[i + 2]].position - middle};
		const Vec3 low = glm::min(glm::min(face[0], face[1]), face[2]), high = glm::max(glm::max(face[0], face[1]), face[2]);
		if(glm::any(glm::greaterThan(low, Vec3(reach))) || glm::any(glm::lessThan(high, Vec3(-reach))))
			continue;
		const Vec3 across = glm::cross(face[1] - face[0], face[2] - face[0]);
		const float area = glm::length(across);
		if(area < 1e-6f || glm::dot(across, from) < kGrazing * area)
			continue;
		float above = kAbove;
		for(const Layer &layer : kLayers) {
			corners.assign(std::begin(face), std::end(face));
			for(size_t side = 0; side < sides.size() && corners.size() > 2; side++)
				Cut(corners, sides[side], layer.size);
			const Color paint = first.colour;
			scorch.Colour = {paint.r * layer.paint, paint.g * layer.paint * 0.95f, paint.b * layer.paint * 0.9f, 0};
			const Vec3 place = middle + across / area * above;
			for(size_t corner = 2; corner < corners.size(); corner++)
				scorch.Triangle(place + corners[0], place + corners[corner - 1], place + corners[corner]);
			above += kAbove * 0.4f;
		}
	}
}

} // namespace

// Every face of the body is cut to a few prisms, and what is left of it is painted over the plating.
Shape BuildScorch(const Shape &body, const ScorchPlan &plan)
{
	const Vec3 from = Normalise(plan.from);
	ShapeBuilder scorch;
	for(unsigned spot = 0; spot < kSpots; spot++) {
		const unsigned seed = plan.seed * kSpots + spot;
		const float turn = float(seed) * 2.4f, size = spot == 0 ? 0.8f : 0.55f;
		const Vec3 aside = spot == 0 ? kZero : Vec3(std::sin(turn) * 0.3f, 0, std::cos(turn) * 0.6f) * plan.radius;
		Burn(scorch, body, plan.middle + aside, from, plan.radius * size, seed);
	}
	return scorch.Take();
}
