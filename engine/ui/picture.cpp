/*
 * Turns a path such as "bundle/name" into a lasting picture record, and later into pixels. The
 * lookup reads only the head of the SVG file for size and borders, falls back to the maker
 * registered for the bundle, and caches the outcome by path. Drawing is a second step:
 * PreparePicture picks the file or the maker and returns a function that renders at a given size.
 * MakeTexture runs both at once, so it needs a device, while a lookup doesn't.
 */
#include "engine/ui/picture.h"

#include <cstring>
#include <fstream>

#include <cairo.h>
#include <librsvg/rsvg.h>

#include "engine/core/log.h"
#include "engine/data/ordered_map.h"
#include "engine/data/parse.h"
#include "engine/data/resources.h"
#include "engine/draw/device.h"
#include "engine/draw/material.h"
#include "engine/ui/svg.h"

namespace engine {
namespace {

const std::string kFolder = "ui/";

// The value of an attribute in the file's first element, or nothing.
std::string_view Attribute(std::string_view element, std::string_view name)
{
	// The name must follow white space and be followed by =", so a search for "width" passes over
	// "stroke-width". The result is a view into the element and lives no longer than its text.
	for(size_t at = 0; (at = element.find(name, at)) != element.npos; at += name.size()) {
		size_t value = at + name.size();
		if(at == 0 || !std::isspace(static_cast<unsigned char>(element[at - 1])) || !element.substr(value).starts_with("=\""))
			continue;
		value += 2;
		return element.substr(value, element.find('"', value) - value);
	}
	return {};
}

// Size and borders stand in the <svg> element: reading it is enough to lay a screen out.
bool ReadHead(Picture &picture)
{
	std::ifstream file(picture.file, std::ios::binary);
	if(!file)
		return false;
	// The whole opening tag has to lie within these first bytes; a shorter file is cut to what was
	// read.
	std::string start(2048, '\0');
	file.read(start.data(), std::streamsize(start.size()));
	start.resize(size_t(file.gcount()));
	size_t from = start.find("<svg");
	if(from == start.npos)
		return false;
	std::string_view element = std::string_view(start).substr(from, start.find('>', from) - from);

	// Width and height go before the viewBox, whose last two numbers serve otherwise: "0 0 64 32"
	// gives 64 by 32.
	std::vector<float> box = FindNumbers(Attribute(element, "viewBox"));
	std::vector<float> width = FindNumbers(Attribute(element, "width")), height = FindNumbers(Attribute(element, "height"));
	if(!width.empty() && !height.empty())
		picture.size = {width[0], height[0]};
	else if(box.size() == 4)
		picture.size = {box[2], box[3]};
	else
		return false;
	std::vector<float> slice = FindNumbers(Attribute(element, "data-slice"));
	if(slice.size() == 1)
		picture.border = Vec4(slice[0]);
	else if(slice.size() == 4)
		picture.border = {slice[0], slice[1], slice[2], slice[3]};
	if(std::string_view relief = Attribute(element, "data-relief"); !relief.empty())
		picture.relief = FindSprite(picture.bundle, relief);
	return picture.size.x > 0 && picture.size.y > 0;
}

std::shared_ptr<Texture> FindPictureTexture(std::string_view name)
{
	// A picture 100 wide and 50 high becomes a texture of 256 by 128.
	constexpr int kLeastHeight = 128; // in the world they are seen larger than on a button
	// Asked beforehand, since FindSprite would log a miss for a name that isn't a picture.
	if(name.find('/') == name.npos || !HasResource(kFolder + std::string(name) + ".svg"))
		return nullptr;
	Sprite sprite = FindSprite(name);
	return sprite ? MakeTexture(sprite, std::max(kLeastHeight, int(sprite->size.y))) : nullptr;
}

const bool s_FinderAdded = (AddTextureFinder(&FindPictureTexture), true);

struct Maker {
	Vec2 size;
	PictureMaker make;
};

// Built at the first call, so makers can be added during static initialisation, in whatever order.
std::unordered_map<std::string, Maker> &Makers()
{
	static std::unordered_map<std::string, Maker> makers;
	return makers;
}

} // namespace

void AddPictureMaker(std::string bundle, Vec2 size, PictureMaker maker) { Makers()[std::move(bundle)] = {size, maker}; }

bool HasPictures(const std::string &bundle) { return Makers().contains(bundle) || !ListResources(kFolder + bundle).empty(); }

Sprite FindSprite(std::string_view path)
{
	// Misses are kept as null too, so each is logged once and a maker added afterwards doesn't
	// revive it. The pointers handed out stay valid as the map grows.
	static TextMap<std::unique_ptr<Picture>> pictures;
	if(path.empty())
		return DefaultSprite();
	if(auto known = pictures.find(path); known != pictures.end())
		return known->second.get();

	auto picture = std::make_unique<Picture>();
	size_t slash = path.rfind('/');
	picture->bundle = slash == path.npos ? "" : path.substr(0, slash);
	picture->name = slash == path.npos ? path : path.substr(slash + 1);
	picture->file = ResourcePath(kFolder + std::string(path) + ".svg");
	if(!ReadHead(*picture)) {
		// An empty file marks the picture as the maker's; with neither, IsPlain would take it for
		// a white field.
		picture->file.clear();
		auto maker = Makers().find(picture->bundle);
		if(maker == Makers().end() || picture->name.empty()) {
			LogSlip("no picture '" + std::string(path) + "'");
			picture = nullptr;
		} else {
			picture->size = maker->second.size;
			picture->maker = maker->second.make;
		}
	}
	return pictures.emplace(path, std::move(picture)).first->second.get();
}

Sprite FindSprite(std::string_view bundle, std::string_view name)
{
	// The slash keeps the path from being empty, so two empty parts don't give the default sprite.
	return FindSprite(std::string(bundle) + "/" + std::string(name));
}

Sprite DefaultSprite()
{
	static const Picture white = [] {
		Picture picture;
		picture.size = Vec2(100);
		return picture;
	}();
	return &white;
}

DrawPixels PreparePicture(const Picture &picture)
{
	if(picture.maker)
		return picture.maker(picture.name);
	// The path is captured by value, so the function doesn't depend on the Picture.
	return [file = picture.file](int width, int height) { return DrawSvg(file, width, height); };
}

std::vector<uint8_t> DrawSvg(const std::string &file, int width, int height)
{
	std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4);
	GError *error = nullptr;
	RsvgHandle *svg = rsvg_handle_new_from_file(file.c_str(), &error);
	cairo_surface_t *surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
	cairo_t *pen = cairo_create(surface);
	// Stretched to the size asked for, whatever the file's own proportions are.
	if(svg) {
		gdouble ownWidth = 0, ownHeight = 0;
		if(!rsvg_handle_get_intrinsic_size_in_pixels(svg, &ownWidth, &ownHeight))
			ownWidth = width, ownHeight = height;
		// Each axis has its own factor: 100 by 50 drawn at 200 by 200 is scaled by 2 and 4.
		cairo_scale(pen, width / ownWidth, height / ownHeight);
		RsvgRectangle area{0, 0, ownWidth, ownHeight};
		rsvg_handle_render_document(svg, pen, &area, &error);
		g_object_unref(svg);
	}
	// After a failed load the surface is still blank, so the caller gets transparent pixels of the
	// right size.
	if(error) {
		LogError("picture cannot be drawn: " + file + ": " + error->message);
		g_error_free(error);
	}
	cairo_surface_flush(surface);
	const uint8_t *source = cairo_image_surface_get_data(surface);
	// Rows may be padded, so they are stepped by the stride and not by width * 4.
	int stride = cairo_image_surface_get_stride(surface);
	for(int y = 0; y < height; y++)
		for(int x = 0; x < width; x++) {
			uint32_t argb;
			// Cairo keeps a pixel as one native-endian word with alpha on top: 0x80402010 becomes
			// the bytes 40 20 10 80, still premultiplied.
			std::memcpy(&argb, source + y * stride + x * 4, 4);
			uint8_t *target = &pixels[(size_t(y) * size_t(width) + size_t(x)) * 4];
			target[0] = uint8_t(argb >> 16);
			target[1] = uint8_t(argb >> 8);
			target[2] = uint8_t(argb);
			target[3] = uint8_t(argb >> 24);
		}
	cairo_destroy(pen);
	cairo_surface_destroy(surface);
	return pixels;
}

std::shared_ptr<Texture> MakeTexture(Sprite sprite, int height)
{
	if(!sprite || sprite->IsPlain() || !Device::Get())
		return nullptr;
	// Keeps the picture's proportions, but a very narrow one still gets one pixel.
	int width = std::max(1, RoundToInt(float(height) * sprite->size.x / sprite->size.y));
	auto texture = std::make_shared<Texture>(width, height, PreparePicture(*sprite)(width, height).data(),
	                                         TextureSetup{.mipmaps = true});
	return texture;
}

} // namespace engine
