// Pictures that the engine makes itself: noise, waves, foam and soft spots, all of them
// tileable. They cost a few milliseconds when first asked for and nothing to ship.

#include <array>
#include <bit>
#include <map>
#include <random>

#include "engine/core/log.h"
#include "engine/draw/material.h"

namespace engine {

namespace {

uint8_t Byte(float value) { return uint8_t(Clamp01(value) * 255.f + 0.5f); }

// A square field of numbers whose edges meet.
class Field {
public:
	explicit Field(int size) : m_Size(size), m_Values(size_t(size * size), 0.f) {}
	int Size() const { return m_Size; }
	float &At(int x, int y) { return m_Values[size_t((y & (m_Size - 1)) * m_Size + (x & (m_Size - 1)))]; }
	void Stretch(float low, float high)
	{
		auto [min, max] = std::minmax_element(m_Values.begin(), m_Values.end());
		float from = *min, scale = (high - low) / std::max(*max - *min, 1e-6f);
		for(float &value : m_Values)
			value = low + (value - from) * scale;
	}

private:
	int m_Size;
	std::vector<float> m_Values;
};

// Smooth noise in octaves, each of half the size and strength.
Field Noise(int size, int cells, int octaves, unsigned seed)
{
	std::mt19937 random(seed);
	Field field(size);
	float strength = 1;
	for(int octave = 0; octave < octaves && cells <= size; octave++, cells *= 2, strength *= 0.5f) {
		Field grid(cells);
		for(int i = 0; i < cells * cells; i++)
			grid.At(i % cells, i / cells) = float(random() & 0xffff) / 65535.f;
		float step = float(cells) / float(size);
		for(int y = 0; y < size; y++)
			for(int x = 0; x < size; x++) {
				int column = int(float(x) * step), row = int(float(y) * step);
				float u = float(x) * step - float(column), v = float(y) * step - float(row);
				u = u * u * (3 - 2 * u), v = v * v * (3 - 2 * v);
				float low = grid.At(column, row) * (1 - u) + grid.At(column + 1, row) * u;
				float high = grid.At(column, row + 1) * (1 - u) + grid.At(column + 1, row + 1) * u;
				field.At(x, y) += (low * (1 - v) + high * v) * strength;
			}
	}
	field.Stretch(0, 1);
	return field;
}

// The same, pushed to and fro by that many pixels at most: what was straight winds.
Field Wind(Field &straight, float reach)
{
	const int size = straight.Size();
	Field right = Noise(size, 4, 2, 31), down = Noise(size, 4, 2, 32), field(size);
	for(int y = 0; y < size; y++)
		for(int x = 0; x < size; x++) {
			const float toX = float(x) + (right.At(x, y) * 2 - 1) * reach, toY = float(y) + (down.At(x, y) * 2 - 1) * reach;
			const int column = int(std::floor(toX)), row = int(std::floor(toY));
			const float u = toX - float(column), v = toY - float(row);
			field.At(x, y) = Lerp(Lerp(straight.At(column, row), straight.At(column + 1, row), u),
			                      Lerp(straight.At(column, row + 1), straight.At(column + 1, row + 1), u), v);
		}
	return field;
}

// Waves of many lengths that run mostly one way, with the sharp crests and flat troughs of a real sea.
Field Waves(int size)
{
	std::mt19937 random(7);
	auto fraction = [&] { return float(random() & 0xffff) / 65535.f; };
	Field field(size);
	for(int wave = 0; wave < 72; wave++) {
		float length = 5.f + 27.f * fraction();
		float heading = (fraction() - 0.5f) * 2.6f + 0.4f;
		int along = RoundToInt(std::cos(heading) * length), across = RoundToInt(std::sin(heading) * length);
		if(!along && !across)
			continue;
		float height = std::pow(float(along * along + across * across), -0.62f);
		float phase = fraction() * kFullTurn;
		// Turning a pointer by a fixed step is much cheaper than a sine for every pixel.
		float step = kFullTurn * float(along) / float(size), turnX = std::cos(step), turnY = std::sin(step);
		for(int y = 0; y < size; y++) {
			float angle = phase + kFullTurn * float(across * y) / float(size);
			float sine = std::sin(angle), cosine = std::cos(angle);
			for(int x = 0; x < size; x++) {
				field.At(x, y) += height * sine;
				float next = sine * turnX + cosine * turnY;
				cosine = cosine * turnX - sine * turnY;
				sine = next;
			}
		}
	}
	field = Wind(field, 9); // straight ones would cross like threads, which the sun shows from high above
	field.Stretch(0, 1);
	for(int i = 0; i < size * size; i++) {
		float &value = field.At(i % size, i / size);
		value *= std::sqrt(value);
	}
	return field;
}

// The web that foam leaves between its holes: the border lines of scattered cells, bent and
// of changing strength, since no two bubbles are alike.
Field Foam(int size, int cells)
{
	std::mt19937 random(21);
	std::vector<Vec2> points;
	for(int i = 0; i < cells * cells; i++)
		points.push_back({float(random() & 0xffff) / 65535.f, float(random() & 0xffff) / 65535.f});
	Field bendX = Noise(size, std::bit_ceil(unsigned(cells)), 2, 41), bendY = Noise(size, std::bit_ceil(unsigned(cells)), 2, 42),
	      thick = Noise(size, 4, 4, 43);
	Field field(size);
	for(int y = 0; y < size; y++)
		for(int x = 0; x < size; x++) {
			Vec2 place = Vec2(x, y) * float(cells) / float(size) + Vec2(bendX.At(x, y), bendY.At(x, y)) * 1.1f;
			int column = int(place.x), row = int(place.y);
			float nearest = 9, second = 9;
			for(int near = 0; near < 9; near++) {
				int i = column + near % 3 - 1, j = row + near / 3 - 1;
				Vec2 point = Vec2(i, j) + points[size_t((j + cells) % cells * cells + (i + cells) % cells)];
				float distance = glm::length(point - place);
				second = std::min(second, std::max(nearest, distance));
				nearest = std::min(nearest, distance);
			}
			field.At(x, y) = 1 - Clamp01((second - nearest) * (3.4f - 2.6f * thick.At(x, y)));
		}
	return field;
}

Ref<Texture> MakeTiled(int size, const std::vector<uint8_t> &pixels)
{
	return std::make_shared<Texture>(size, size, pixels.data(), TextureSetup{.mipmaps = true, .repeat = true});
}

// Red and green: the slope; blue: the height; alpha: the pattern of foam.
Ref<Texture> MakeWaves()
{
	constexpr int kSize = 256;
	Field height = Waves(kSize), foam = Foam(kSize, 14), fine = Foam(kSize, 34);
	float steepest = 0;
	for(int i = 0; i < kSize * kSize; i++)
		steepest = std::max(steepest, std::abs(height.At(i % kSize + 1, i / kSize) - height.At(i % kSize - 1, i / kSize)));
	float scale = 1.2f / steepest; // the few that are steeper are cut off
	std::vector<uint8_t> pixels;
	pixels.reserve(kSize * kSize * 4);
	for(int y = 0; y < kSize; y++)
		for(int x = 0; x < kSize; x++) {
			float slopeX = (height.At(x + 1, y) - height.At(x - 1, y)) * scale,
			      slopeY = (height.At(x, y + 1) - height.At(x, y - 1)) * scale;
			for(float part :
			    {0.5f - slopeX * 0.5f, 0.5f - slopeY * 0.5f, height.At(x, y), foam.At(x, y) * 0.6f + fine.At(x, y) * 0.4f})
				pixels.push_back(Byte(part));
		}
	return MakeTiled(kSize, pixels);
}

// White, with the field as its opacity.
std::vector<uint8_t> Veil(Field field)
{
	std::vector<uint8_t> pixels;
	for(int i = 0; i < field.Size() * field.Size(); i++)
		pixels.insert(pixels.end(), {255, 255, 255, Byte(field.At(i % field.Size(), i / field.Size()))});
	return pixels;
}

Ref<Texture> MakeVeil(Field field)
{
	int size = field.Size();
	return MakeTiled(size, Veil(std::move(field)));
}

Ref<Texture> MakeSpot(float (*opacity)(float distance))
{
	constexpr int kSize = 64;
	std::vector<uint8_t> pixels;
	for(int y = 0; y < kSize; y++)
		for(int x = 0; x < kSize; x++) {
			float distance = glm::length(Vec2(x + 0.5f, y + 0.5f) / float(kSize) * 2.f - 1.f);
			pixels.insert(pixels.end(), {255, 255, 255, Byte(distance < 1 ? opacity(distance) : 0)});
		}
	return std::make_shared<Texture>(kSize, kSize, pixels.data(), TextureSetup{.mipmaps = true});
}

// Lumps of smoke or spray: a ball whose border billows, dense in the middle and thin at the rim.
Ref<Texture> MakePuff()
{
	constexpr int kSize = 128;
	Field billows = Noise(kSize, 4, 4, 5), fine = Noise(kSize, 8, 4, 6);
	std::vector<uint8_t> pixels;
	for(int y = 0; y < kSize; y++)
		for(int x = 0; x < kSize; x++) {
			float distance = glm::length(Vec2(x + 0.5f, y + 0.5f) / float(kSize) * 2.f - 1.f);
			float lump = billows.At(x, y), depth = 1 - distance - (1 - lump) * 0.42f;
			float opacity = Clamp01(depth * 2.1f) * Clamp01((1 - distance) * 5);
			uint8_t shade = Byte(0.7f + 0.2f * lump + 0.22f * fine.At(x, y));
			pixels.insert(pixels.end(), {shade, shade, shade, Byte(opacity * (0.75f + 0.4f * fine.At(x, y)))});
		}
	return std::make_shared<Texture>(kSize, kSize, pixels.data(), TextureSetup{.mipmaps = true});
}

// A bank of cloud seen from above, torn at its border.
Ref<Texture> MakeBank()
{
	constexpr int kSize = 256;
	Field lumps = Noise(kSize, 4, 6, 31);
	std::vector<uint8_t> pixels;
	for(int y = 0; y < kSize; y++)
		for(int x = 0; x < kSize; x++) {
			const float distance = glm::length(Vec2(x + 0.5f, y + 0.5f) / float(kSize) * 2.f - 1.f);
			const float thick = Clamp01((lumps.At(x, y) - 0.18f - distance * distance * 0.75f) * 1.9f);
			pixels.insert(pixels.end(), {255, 255, 255, Byte(thick * thick * (3 - 2 * thick))});
		}
	return std::make_shared<Texture>(kSize, kSize, pixels.data(), TextureSetup{.mipmaps = true});
}

// A ball of flame in eight rows of eight frames, which end as they began: its tongues rise through it once.
Ref<Texture> MakeFlames()
{
	constexpr int kFrame = 32, kColumns = 8, kSize = kFrame * kColumns, kFrames = kColumns * kColumns;
	Field tongues = Noise(kFrames, 8, 3, 17);
	std::vector<uint8_t> pixels;
	for(int y = 0; y < kSize; y++)
		for(int x = 0; x < kSize; x++) {
			int frame = (kColumns - 1 - y / kFrame) * kColumns + x / kFrame, column = x % kFrame, row = y % kFrame;
			float distance = glm::length(Vec2(column + 0.5f, row + 0.5f) / float(kFrame) * 2.f - 1.f);
			float heat = Clamp01((1 - distance) * 1.9f - tongues.At(column, row + 2 * frame) * 0.75f);
			pixels.insert(pixels.end(), {255, Byte(0.25f + heat * 0.8f), Byte(heat * heat * 0.8f), Byte(heat * 2.5f)});
		}
	return std::make_shared<Texture>(kSize, kSize, pixels.data(), TextureSetup{.mipmaps = true, .levels = 3});
}

// For the shader "foam": how long each spot of it lasts (alpha), and the water full of air
// beneath (red). `edge` tells how deep a place lies inside its border, 0 to 1.
Ref<Texture> MakeFoam(int cells, bool repeat, float (*edge)(Vec2 place))
{
	constexpr int kSize = 128;
	Field foam = Foam(kSize, cells), veil = Noise(kSize, 4, 4, 12);
	std::vector<uint8_t> pixels;
	for(int y = 0; y < kSize; y++)
		for(int x = 0; x < kSize; x++) {
			float inside = edge(Vec2(x + 0.5f, y + 0.5f) / float(kSize) * 2.f - 1.f), lump = veil.At(x, y);
			float lasts = (foam.At(x, y) * 0.62f + lump * 0.5f - 0.06f) * Clamp01(inside * 2.4f - (1 - lump) * 0.5f);
			uint8_t air = Byte(Clamp01(inside * 1.5f) * (0.55f + 0.45f * lump));
			pixels.insert(pixels.end(), {air, air, air, Byte(lasts)});
		}
	// Seen flat, a single pixel for all of a patch would be a grey square.
	return std::make_shared<Texture>(kSize, kSize, pixels.data(),
	                                 TextureSetup{.mipmaps = true, .repeat = repeat, .levels = repeat ? 0 : 3});
}

float PatchEdge(Vec2 place) { return 1 - glm::length(place); }
float WakeEdge(Vec2 place) { return 1 - std::abs(place.y); }
// What a bow throws aside stands highest at its outer rim.
float CrestEdge(Vec2 place) { return std::min((place.y + 1) * 0.62f, (1 - place.y) * 3.5f); }

Ref<Texture> MakeWhite()
{
	const uint32_t white = 0xffffffff;
	return std::make_shared<Texture>(1, 1, &white);
}

const std::map<std::string, Ref<Texture> (*)(), std::less<>> kMakers = {
        {"white", &MakeWhite},
        {"waves", &MakeWaves},
        {"noise", [] { return MakeVeil(Noise(128, 4, 5, 1)); }},
        {"cloud", [] { return MakeVeil(Noise(256, 4, 6, 3)); }},
        {"foam", [] { return MakeVeil(Foam(128, 9)); }},
        {"soft", [] { return MakeSpot([](float distance) { return (1 - distance) * (1 - distance); }); }},
        {"disc", [] { return MakeSpot([](float distance) { return (1 - distance) * 16; }); }},
        {"ring", [] { return MakeSpot([](float distance) { return 1 - std::abs(distance - 0.85f) * 12; }); }},
        {"puff", &MakePuff},
        {"bank", &MakeBank},
        {"flames", &MakeFlames},
        {"patch", [] { return MakeFoam(7, false, &PatchEdge); }},
        {"wake", [] { return MakeFoam(9, true, &WakeEdge); }},
        {"crest", [] { return MakeFoam(9, true, &CrestEdge); }},
};

std::vector<TextureFinder> &Finders()
{
	static std::vector<TextureFinder> finders;
	return finders;
}

} // namespace

void AddTextureFinder(TextureFinder finder) { Finders().push_back(finder); }

Ref<Texture> FindTexture(std::string_view name)
{
	static std::map<std::string, Ref<Texture>, std::less<>> known;
	if(name.empty() || !Device::Get())
		return {};
	if(auto found = known.find(name); found != known.end())
		return found->second;
	Ref<Texture> texture;
	if(auto maker = kMakers.find(name); maker != kMakers.end())
		texture = maker->second();
	for(size_t i = 0; i < Finders().size() && !texture; i++)
		texture = Finders()[i](name);
	if(texture)
		texture->name = name;
	else
		LogOnce("There is no texture \"" + std::string(name) + "\"");
	known.emplace(name, texture);
	return texture;
}

} // namespace engine
