#include "engine/ui/atlas.h"

#include <atomic>
#include <thread>
#include <utility>

#include <malloc.h>

#include "engine/core/log.h"
#include "engine/text/font.h"
#include "engine/ui/svg.h"

namespace engine {
namespace {

constexpr int kGap = 1; // between neighbours, so that smooth reading doesn't mix them
constexpr int kWhiteField = 4;
constexpr int kLargest = 4096; // pixels across

// Each thread that draws pictures needs some megabytes for a moment. By itself the C library would keep them apart for
// every thread that there ever was, and hold on to them all.
const bool s_ThreadsShareMemory = mallopt(M_ARENA_MAX, 2);

} // namespace

Atlas &Atlas::Get()
{
	static Atlas atlas;
	return atlas;
}

const Ref<Texture> &Atlas::GetTexture()
{
	if(!m_Texture && Device::Get())
		Restart(m_Size);
	return m_Texture;
}

void Atlas::Clear()
{
	m_Texture = nullptr;
	m_Glyphs.clear();
	m_Pictures.clear();
	m_Wanted.clear();
	m_Generation++;
}

void Atlas::Restart(int size)
{
	Clear();
	m_Size = size;
	m_Texture = std::make_shared<Texture>(m_Size, m_Size, nullptr);
	m_Shelves.clear();
	m_Height = 0;
	Add(kWhiteField, kWhiteField, std::vector<uint8_t>(kWhiteField * kWhiteField * 4, 255));
}

// Things of about the same height share a shelf. When there is no room for another, any higher one will do.
bool Atlas::Reserve(int width, int height, int &x, int &y)
{
	width += kGap;
	height += kGap;
	Shelf *best = nullptr;
	for(Shelf &shelf : m_Shelves)
		if(shelf.height >= height && shelf.used + width <= m_Size && (!best || shelf.height < best->height))
			best = &shelf;
	const int shelfHeight = (height + 3) / 4 * 4;
	const bool suits = best && best->height <= height + height / 4 + 4;
	if(!suits && m_Height + shelfHeight <= m_Size && width <= m_Size) {
		m_Shelves.push_back({m_Height, shelfHeight, 0});
		m_Height += shelfHeight;
		best = &m_Shelves.back();
	}
	if(!best)
		return false;
	x = best->used;
	y = best->y;
	best->used += width;
	return true;
}

Atlas::Place Atlas::Add(int width, int height, const std::vector<uint8_t> &pixels)
{
	int x = 0, y = 0;
	if(!Reserve(width, height, x, y)) {
		Restart(kLargest);
		Reserve(width, height, x, y);
	}
	return Fill(x, y, width, height, pixels);
}

// The texture starts with no content of its own, so the pixels are framed by empty ones: towards the neighbours that
// were there before, these are the gaps that those have left.
Atlas::Place Atlas::Fill(int x, int y, int width, int height, const std::vector<uint8_t> &pixels)
{
	const int left = std::min(x, kGap), above = std::min(y, kGap), row = left + width + kGap, rows = above + height + kGap;
	std::vector<uint8_t> framed(size_t(row) * size_t(rows) * 4);
	for(int i = 0; i < height; i++)
		std::copy_n(&pixels[size_t(i * width) * 4], size_t(width) * 4, &framed[size_t((above + i) * row + left) * 4]);
	m_Texture->Update(x - left, y - above, row, rows, framed.data());
	float pixel = 1 / float(m_Size);
	return {Vec2(x, y) * pixel, Vec2(x + width, y + height) * pixel, width, height, 0, 0};
}

const Atlas::Place &Atlas::Glyph(int face, char32_t code, int pixelSize, int thirds)
{
	uint64_t key = uint64_t(face) << 48 | uint64_t(pixelSize) << 32 | uint64_t(thirds) << 24 | code;
	if(auto known = m_Glyphs.find(key); known != m_Glyphs.end())
		return known->second;
	GlyphPixels glyph = DrawGlyph(face, code, pixelSize, float(thirds) / 3);
	Place place;
	if(glyph.width > 0 && GetTexture()) {
		std::vector<uint8_t> pixels(glyph.pixels.size() * 4);
		for(size_t i = 0; i < glyph.pixels.size(); i++)
			std::fill_n(&pixels[i * 4], 4, glyph.pixels[i]);
		place = Add(glyph.width, glyph.height, pixels);
		place.left = glyph.left;
		place.top = glyph.top;
	}
	return m_Glyphs.emplace(key, place).first->second;
}

const Atlas::Place *Atlas::FindPicture(Sprite sprite, int width, int height)
{
	// A picture larger than the atlas can hold is drawn smaller and stretched. Two of them fit side by side.
	constexpr int kLongest = kLargest / 2 - kGap;
	if(int longest = std::max(width, height); longest > kLongest) {
		width = std::max(1, width * kLongest / longest);
		height = std::max(1, height * kLongest / longest);
	}
	uint64_t key =
	        (reinterpret_cast<uintptr_t>(sprite) >> 4) * 0x9e3779b97f4a7c15ull ^ (uint64_t(width) << 16 | uint64_t(height));
	if(auto known = m_Pictures.find(key); known != m_Pictures.end())
		return &known->second;
	for(const Wanted &wanted : m_Wanted)
		if(wanted.key == key)
			return nullptr;
	m_Wanted.push_back({key, sprite, width, height});
	return nullptr;
}

bool Atlas::DrawPictures(int &portraits)
{
	// Making the texture starts with nothing wanted, so that comes first.
	if(!GetTexture() || m_Wanted.empty())
		return false;
	std::vector<Wanted> wanted;
	int left = portraits;
	for(const Wanted &each : std::exchange(m_Wanted, {}))
		if(!each.sprite->maker || left-- > 0)
			wanted.push_back(each);
	if(wanted.empty())
		return false;
	std::ranges::stable_sort(wanted, std::greater(), &Wanted::height); // so that the lower ones find their shelves

	// Room comes first: what an atlas that starts over would lose is not drawn in vain.
	struct Corner {
		int x = 0, y = 0;
	};
	std::vector<Corner> corners(wanted.size());
	for(size_t i = 0; i < wanted.size(); i++) {
		if(Reserve(wanted[i].width, wanted[i].height, corners[i].x, corners[i].y))
			continue;
		const bool grows = m_Size < kLargest || !m_Pictures.empty();
		Restart(kLargest);
		if(grows)
			return true; // all that is in sight is asked for again
		LogError("The pictures in sight don't fit into the atlas");
		return false;
	}

	portraits = std::max(left, 0);
	std::vector<DrawPixels> drawings;
	for(const Wanted &each : wanted)
		drawings.push_back(PreparePicture(*each.sprite));

	// A screen that opens needs dozens at once: all processors take the next one until none is left.
	std::vector<std::vector<uint8_t>> drawn(wanted.size());
	std::atomic<size_t> next = 0;
	auto draw = [&] {
		for(size_t i = next++; i < wanted.size(); i = next++)
			drawn[i] = drawings[i](wanted[i].width, wanted[i].height);
	};
	std::vector<std::jthread> helpers(std::clamp<size_t>(std::thread::hardware_concurrency(), 1, wanted.size()) - 1);
	for(std::jthread &helper : helpers)
		helper = std::jthread(draw);
	draw();
	helpers.clear();

	for(size_t i = 0; i < wanted.size(); i++)
		m_Pictures.emplace(wanted[i].key, Fill(corners[i].x, corners[i].y, wanted[i].width, wanted[i].height, drawn[i]));
	return true;
}

} // namespace engine
