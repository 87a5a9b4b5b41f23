#pragma once
// Pictures of the interface: SVG files, found by bundle and name and drawn at the size needed.
//
// A file may name the borders that keep their size when it is stretched to a panel, as an
// attribute of its <svg> element: data-slice="12" or data-slice="left bottom right top".
// data-relief="Name" names a picture of the same bundle that is laid over it and takes no tint.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

class Texture;

// Draws a picture at a size: four bytes a pixel, premultiplied, the top row first. Runs on any thread.
using DrawPixels = std::function<std::vector<uint8_t>(int width, int height)>;
// Gives what draws the picture of that name. Runs on the main thread, when the picture is first shown.
using PictureMaker = DrawPixels (*)(const std::string &name);

struct Picture {
	std::string bundle, name;
	std::string file;
	Vec2 size{0};   // as the file gives it, in canvas units
	Vec4 border{0}; // left, bottom, right, top; 0 when it is simply stretched
	PictureMaker maker = nullptr;
	const Picture *relief = nullptr;
	bool IsPlain() const { return file.empty() && !maker; } // a white field
	bool IsSliced() const { return border != Vec4(0); }
};

// A picture's identity: the same file always gives the same one, so they compare. Lives as long as the program.
using Sprite = const Picture *;

// The picture of that name in that bundle, or null after one line in the log.
Sprite FindSprite(std::string_view bundle, std::string_view name);
// "bundle/name", as layouts write it. "" is the default sprite.
Sprite FindSprite(std::string_view path);
// The plain white square that an image shows when it has nothing else.
Sprite DefaultSprite();

// Whether there is a bundle of that name at all.
bool HasPictures(const std::string &bundle);

// For a bundle whose pictures no file holds, as those of ships, which are drawn from their models.
void AddPictureMaker(std::string bundle, Vec2 size, PictureMaker maker);

// For what is drawn in the world: a texture of its own, this many pixels high.
std::shared_ptr<Texture> MakeTexture(Sprite sprite, int height);

} // namespace engine
