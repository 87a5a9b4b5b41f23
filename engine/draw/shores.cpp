#include "engine/draw/shores.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/layers.h"
#include "engine/draw/renderer.h"
#include "engine/draw/shaders.h"

namespace engine {

namespace {

constexpr int kMapSize = 512;
constexpr float kShorePart = 0.3f; // how far shallow water reaches out, as a part of the islands' size
constexpr float kFar = 1e7f;       // squared, in pixels: more than the map has
constexpr float kEnd = 1e30f;      // past the end of every row

const std::vector<Renderer *> &FindIslands()
{
	static const int layer = LayerNumber("Island");
	static std::vector<Renderer *> islands;
	islands.clear();
	for(Renderer *renderer : Renderer::All())
		if(renderer->GetObject().Layer == layer && renderer->castShadows)
			islands.push_back(renderer);
	return islands;
}

// Changes when an island appears, goes or moves.
size_t Fingerprint(const std::vector<Renderer *> &islands)
{
	size_t print = 0;
	for(const Renderer *island : islands)
		print += (size_t(uintptr_t(island)) ^ island->GetObject().GetPoseVersion() * 0x9E3779B9u) * 0x9E3779B97F4A7C15ull;
	return print;
}

// The squared distance to the nearest point of a row for which `cost` is 0, or the lowest sum
// of both: the row's lower envelope of parabolas.
void SpreadRow(float *cost, int stride, int count)
{
	static std::vector<float> values, borders;
	static std::vector<int> centers;
	values.resize(size_t(count));
	borders.assign(size_t(count) + 1, 0);
	centers.assign(size_t(count), 0);
	for(int i = 0; i < count; i++)
		values[size_t(i)] = cost[i * stride];
	int last = 0;
	borders[0] = -kEnd;
	borders[1] = kEnd;
	for(int i = 1; i < count; i++) {
		float meet;
		for(;; last--) {
			int center = centers[size_t(last)];
			meet = (values[size_t(i)] + float(i * i) - values[size_t(center)] - float(center * center)) / float(2 * (i - center));
			if(meet > borders[size_t(last)] || last == 0)
				break;
		}
		if(meet > borders[size_t(last)])
			last++;
		centers[size_t(last)] = i;
		borders[size_t(last)] = last ? meet : -kEnd;
		borders[size_t(last) + 1] = kEnd;
	}
	for(int i = 0, part = 0; i < count; i++) {
		while(borders[size_t(part) + 1] < float(i))
			part++;
		float away = float(i - centers[size_t(part)]);
		cost[i * stride] = away * away + values[size_t(centers[size_t(part)])];
	}
}

// Which pixels of the map are land, seen from above.
std::vector<float> DrawLand(const std::vector<Renderer *> &islands, const Bounds &area, float size)
{
	static Framebuffer map(kMapSize, kMapSize, {.color = false, .readableDepth = true});
	static DrawList list;
	float top = area.Max().y + 1;
	View view;
	view.worldToView = Mat4(0); // z runs up the map, and y towards the eye
	view.worldToView[0][0] = view.worldToView[2][1] = view.worldToView[1][2] = view.worldToView[3][3] = 1;
	view.worldToView[3] -= Vec4(area.center.x, area.center.z, 0, 0);
	// The sea's level is as far as it looks.
	view.projection = glm::orthoRH_NO(-size / 2, size / 2, -size / 2, size / 2, -top, 0.f);
	view.shadows = true;
	view.pixelHeight = kMapSize * 1000; // every bay counts: nothing is small enough to be simplified
	list.Begin(view);
	for(Renderer *island : islands)
		island->Submit(list);
	FrameValues values{};
	values.viewProjection = view.projection * view.worldToView;
	SetFrameValues(values);
	map.Bind();
	Device::Get()->SetClip();
	Device::Get()->Clear(nullptr, true);
	list.Draw();
	std::vector<float> depth(size_t(kMapSize) * kMapSize);
	glReadPixels(0, 0, kMapSize, kMapSize, GL_DEPTH_COMPONENT, GL_FLOAT, depth.data());
	return depth;
}

struct Shores {
	Vec4 place{0};
	Ref<Texture> map;
	Obj witness = {};     // one of the islands: it goes with their scene
	size_t print = 0;     // of the islands it shows
	size_t lastPrint = 0; // of the islands as last seen
	int unchanged = 0;    // for so many pictures
};

Shores MakeShores(const std::vector<Renderer *> &islands)
{
	static const uint8_t open = 0;
	if(islands.empty())
		return {Vec4(0), std::make_shared<Texture>(1, 1, &open, TextureSetup{.format = PixelFormat::Alpha})};
	Bounds area = islands[0]->GetBounds();
	float width = 0;
	for(const Renderer *island : islands) {
		Bounds bounds = island->GetBounds();
		area = area.With(bounds);
		width += std::min(bounds.extents.x, bounds.extents.z) * kShorePart / float(islands.size());
	}
	float size = std::max(area.Size().x, area.Size().z) + width * 2.5f;
	std::vector<float> away = DrawLand(islands, area, size);
	for(float &pixel : away)
		pixel = pixel < 1 ? 0 : kFar;
	for(int i = 0; i < kMapSize; i++)
		SpreadRow(&away[size_t(i) * kMapSize], 1, kMapSize);
	for(int i = 0; i < kMapSize; i++)
		SpreadRow(&away[size_t(i)], kMapSize, kMapSize);

	std::vector<uint8_t> pixels(away.size());
	float perPixel = size / kMapSize / width;
	std::transform(away.begin(), away.end(), pixels.begin(),
	               [&](float squared) { return uint8_t(255 * Clamp01(1 - std::sqrt(squared) * perPixel)); });
	Vec4 place{area.center.x - size / 2, area.center.z - size / 2, 1 / size, 1};
	return {place, std::make_shared<Texture>(kMapSize, kMapSize, pixels.data(), TextureSetup{.format = PixelFormat::Alpha})};
}

} // namespace

Vec4 GetShores()
{
	// A gun that turns on an island changes it without end: the map waits until all is still.
	constexpr int kStill = 5;
	static Shores shores;
	const std::vector<Renderer *> &islands = FindIslands();
	size_t print = Fingerprint(islands);
	shores.unchanged = print == shores.lastPrint ? shores.unchanged + 1 : 0;
	shores.lastPrint = print;
	bool first = !shores.map || (islands.empty() ? shores.place.w != 0 : !shores.witness);
	if(first || (print != shores.print && shores.unchanged >= kStill)) {
		Shores fresh = MakeShores(islands);
		fresh.print = fresh.lastPrint = print;
		fresh.witness = islands.empty() ? nullptr : &islands[0]->GetObject();
		shores = std::move(fresh);
	}
	shores.map->Bind(kShoresUnit);
	return shores.place;
}

} // namespace engine
