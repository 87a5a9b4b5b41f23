#pragma once
// Pictures of the interface: SVG files, found by bundle and name and drawn at the size needed.
//
// A file may name the borders that keep their size when it is stretched to a panel, as an
// attribute of its <svg> element: data-slice="12" or data-slice="left bottom right top".

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/math.h"

namespace engine {

class Texture;

struct Picture {
	std::string bundle, name;
	std::string file;
	Vec2 size{0};   // as the file gives it, in canvas units
	Vec4 border{0}; // left, bottom, right, top; 0 when it is simply stretched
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

// For what is drawn in the world: a texture of its own, this many pixels high.
std::shared_ptr<Texture> MakeTexture(Sprite sprite, int height);

} // namespace engine
