// Pictures of ships, aircraft and buildings for cards: their models, drawn by a small painter of
// its own, so that a picture looks the same whatever light and weather the scene has.

#include "core/models/model_library.h"
#include "engine/ui/picture.h"

namespace {

constexpr int kSamples = 3; // across and down in each pixel

// How the model is looked at: from the side and ahead, a little from above.
struct Look {
	// The axes of the picture's own frame: a point comes out as across, height and distance, the
	// last growing away from the viewer.
	Vec3 right, up, forward;

	Look(float aside, float above)
	{
		// With both angles 0 the viewer stands at +x, looks along -x and has +z on the right. A
		// growing aside moves the viewer towards +z, where a ship has her bow.
		float turn = aside * kDegToRad, tilt = above * kDegToRad;
		right = {-std::sin(turn), 0, std::cos(turn)};
		forward = Normalise(Vec3(-std::cos(turn) * std::cos(tilt), -std::sin(tilt), -std::sin(turn) * std::cos(tilt)));
		up = glm::cross(forward, right);
	}
	Vec3 operator()(Vec3 point) const { return {glm::dot(point, right), glm::dot(point, up), glm::dot(point, forward)}; }
};

class Portrait {
public:
	// Every sample starts farther off than any model and without paint, so what no triangle covers
	// stays transparent.
	Portrait(int width, int height)
	    : m_Width(width * kSamples), m_Height(height * kSamples), m_Depth(size_t(m_Width) * size_t(m_Height), 1e30f),
	      m_Paint(m_Depth.size())
	{}

	void Draw(const Shape &shape, const Look &look)
	{
		std::vector<Vec3> places;
		places.reserve(shape.vertices.size());
		Vec3 low(1e30f), high(-1e30f);
		for(const ShapeVertex &vertex : shape.vertices) {
			places.push_back(look(vertex.position));
			low = glm::min(low, places.back());
			high = glm::max(high, places.back());
		}
		constexpr float kMargin = 0.96f;
		// The tighter direction decides. In a picture of 320 by 128, thus 960 by 384 samples, a
		// model 200 long and 40 high gets min(4.8, 9.6) * 0.96 = 4.608 and fills 921.6 of the 960.
		float scale = std::min(float(m_Width) / (high.x - low.x), float(m_Height) / (high.y - low.y)) * kMargin;
		Vec2 middle = (Vec2(low) + Vec2(high)) / 2.f;
		for(Vec3 &place : places) {
			place.x = (place.x - middle.x) * scale + float(m_Width) / 2;
			place.y = float(m_Height) / 2 - (place.y - middle.y) * scale;
		}
		for(size_t i = 0; i + 2 < shape.triangles.size(); i += 3) {
			const uint32_t *corner = &shape.triangles[i];
			Triangle(places[corner[0]], places[corner[1]], places[corner[2]], Paint(shape, corner));
		}
	}

	std::vector<uint8_t> Pixels() const
	{
		int width = m_Width / kSamples, height = m_Height / kSamples;
		std::vector<uint8_t> pixels;
		pixels.reserve(size_t(width * height) * 4);
		for(int y = 0; y < height; y++)
			for(int x = 0; x < width; x++) {
				// Bare samples count as zero in colour and alpha alike. A pixel with 3 of its 9
				// samples covered gets an alpha of 85, and its colour is weakened to match.
				Vec4 sum(0);
				for(int sample = 0; sample < kSamples * kSamples; sample++)
					sum += m_Paint[size_t(y * kSamples + sample / kSamples) * size_t(m_Width) +
					               size_t(x * kSamples + sample % kSamples)];
				sum *= 255.f / (kSamples * kSamples);
				for(int part = 0; part < 4; part++)
					pixels.push_back(uint8_t(std::min(sum[part] + 0.5f, 255.f)));
			}
		return pixels;
	}

private:
	// Sun from the upper left before the model, light of the sky from above.
	static Vec4 Paint(const Shape &shape, const uint32_t *corner)
	{
		static const Vec3 sun = Normalise(Vec3(0.75f, 0.8f, 0.3f));
		Vec3 normal(0), colour(0);
		for(int i = 0; i < 3; i++) {
			const ShapeVertex &vertex = shape.vertices[corner[i]];
			normal += vertex.normal;
			colour += Vec3(vertex.colour.r, vertex.colour.g, vertex.colour.b) / 3.f;
		}
		normal = Normalise(normal);
		float light = 0.5f + 0.2f * normal.y + 0.62f * std::max(0.f, glm::dot(normal, sun));
		return {glm::min(colour * light * 1.15f, Vec3(1)), 1};
	}

	void Triangle(Vec3 a, Vec3 b, Vec3 c, Vec4 paint)
	{
		// Twice the signed area. Dividing by it cancels the sign in u and v, so triangles of
		// either winding are filled; one seen edge-on is left out before the division.
		float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
		if(std::abs(area) < 1e-6f)
			return;
		int left = std::max(0, int(std::min({a.x, b.x, c.x}))), right = std::min(m_Width - 1, int(std::max({a.x, b.x, c.x})));
		int top = std::max(0, int(std::min({a.y, b.y, c.y}))), bottom = std::min(m_Height - 1, int(std::max({a.y, b.y, c.y})));
		for(int y = top; y <= bottom; y++)
			for(int x = left; x <= right; x++) {
				Vec2 at(float(x) + 0.5f, float(y) + 0.5f);
				float u = ((at.x - a.x) * (c.y - a.y) - (c.x - a.x) * (at.y - a.y)) / area;
				float v = ((b.x - a.x) * (at.y - a.y) - (at.x - a.x) * (b.y - a.y)) / area;
				if(u < 0 || v < 0 || u + v > 1)
					continue;
				// Straight interpolation is right because the view has no perspective. Of equal
				// depths the first one drawn stays.
				float depth = a.z + (b.z - a.z) * u + (c.z - a.z) * v;
				size_t place = size_t(y) * size_t(m_Width) + size_t(x);
				if(depth >= m_Depth[place])
					continue;
				m_Depth[place] = depth;
				m_Paint[place] = paint;
			}
	}

	// Both count samples, not pixels. They must stay declared before the two buffers, whose sizes
	// are worked out from them during construction.
	int m_Width, m_Height;
	std::vector<float> m_Depth;
	std::vector<Vec4> m_Paint;
};

DrawPixels Prepare(const ModelNode &model, const Look &look)
{
	// The returned function shares the shape, so the model may go before the picture is drawn. An
	// empty shape has no bounds to fit, so it skips Draw and gives a transparent picture.
	auto shape = std::make_shared<Shape>();
	model.Flatten(*shape);
	return [shape, look](int width, int height) {
		Portrait portrait(width, height);
		if(!shape->IsEmpty())
			portrait.Draw(*shape, look);
		return portrait.Pixels();
	};
}

DrawPixels PrepareShip(const std::string &name)
{
	ModelNode model = DrawModel("shipobject_", name);
	if(!model.shape && model.children.empty())
		model = DrawModel("object_npc", name);
	return Prepare(model, Look(28, 9));
}

DrawPixels PrepareAircraft(const std::string &name) { return Prepare(DrawModel("object_aircraft", name), Look(50, 28)); }

DrawPixels PrepareBuilding(const std::string &name) { return Prepare(DrawModel("harbour", name), Look(-52, 26)); }

// The value itself is of no use; setting it registers the four makers during static
// initialisation.
const bool s_Added = [] {
	AddPictureMaker("ui_ship", {320, 128}, &PrepareShip);
	AddPictureMaker("ui_aircraft", {200, 128}, &PrepareAircraft);
	AddPictureMaker("ui_store", {320, 128}, &PrepareShip); // carriers that are sold
	AddPictureMaker("ui_building", {340, 260}, &PrepareBuilding);
	return true;
}();

} // namespace
