#include "engine/ui/painter.h"

#include "engine/draw/mesh.h"
#include "engine/ui/atlas.h"

namespace engine {

uint32_t PackPremultiplied(Color color)
{
	const float alpha = Clamp01(color.a);
	return PackColor({color.r * alpha, color.g * alpha, color.b * alpha, alpha});
}
namespace {

// Small icons are drawn for the very pixel; larger pictures in steps, so that one that grows isn't drawn in every frame.
int DrawnLength(float pixels)
{
	int exact = std::max(1, RoundToInt(pixels));
	int step = exact <= 128 ? 1 : exact <= 512 ? 16 : 64;
	return (exact + step - 1) / step * step;
}

} // namespace

void Painter::Quad(const Rect &area, Vec2 uvTopLeft, Vec2 uvBottomRight, uint32_t color)
{
	Vec2 low = area.Min(), high = area.Max();
	std::vector<UiVertex> &vertices = m_Target.vertices;
	vertices.push_back({low, {uvTopLeft.x, uvBottomRight.y}, color});
	vertices.push_back({{low.x, high.y}, uvTopLeft, color});
	vertices.push_back({high, {uvBottomRight.x, uvTopLeft.y}, color});
	vertices.push_back({{high.x, low.y}, uvBottomRight, color});
}

void Painter::Fill(const Rect &area, Color color)
{
	if(area.width <= 0 || area.height <= 0)
		return;
	Vec2 white = Atlas::Get().White();
	if(!m_Target.turned)
		return Quad(area, white, white, PackPremultiplied(color));
	// Half a pixel is taken off each side, which then fades out over a whole one.
	Vec2 inset = glm::min(Vec2(0.5f / m_Scale), area.Size() / 2.f);
	Vec2 low = area.Min() + inset, high = area.Max() - inset, middle = area.Center();
	Quad({low.x, low.y, high.x - low.x, high.y - low.y}, white, white, PackPremultiplied(color));
	const Vec2 corners[] = {low, {low.x, high.y}, high, {high.x, low.y}};
	for(size_t i = 0; i < 4; i++)
		SmoothEdge(corners[i], corners[(i + 1) % 4], middle, color, color);
}

void Painter::Triangle(Vec2 a, Vec2 b, Vec2 c, Color colorA, Color colorB, Color colorC)
{
	Vec2 white = Atlas::Get().White();
	std::vector<UiVertex> &vertices = m_Target.vertices;
	vertices.push_back({a, white, PackPremultiplied(colorA)});
	vertices.push_back({b, white, PackPremultiplied(colorB)});
	vertices.push_back({c, white, PackPremultiplied(colorC)});
	vertices.push_back(vertices.back());
}

void Painter::SmoothEdge(Vec2 a, Vec2 b, Vec2 inside, Color colorA, Color colorB)
{
	Vec2 along = b - a, out(-along.y, along.x);
	float length = glm::length(out);
	if(length == 0)
		return;
	out *= (glm::dot(out, inside - a) > 0 ? -1 : 1) / (length * m_Scale);
	Vec2 white = Atlas::Get().White();
	std::vector<UiVertex> &vertices = m_Target.vertices;
	vertices.push_back({a, white, PackPremultiplied(colorA)});
	vertices.push_back({b, white, PackPremultiplied(colorB)});
	vertices.push_back({b + out, white, PackPremultiplied(colorB.WithAlpha(0))});
	vertices.push_back({a + out, white, PackPremultiplied(colorA.WithAlpha(0))});
}

// Where the picture lies when it is drawn for this size in units.
bool Painter::Place(Sprite sprite, Vec2 size, Vec2 &from, Vec2 &to)
{
	const Atlas::Place *place = Atlas::Get().FindPicture(sprite, DrawnLength(size.x * m_Scale), DrawnLength(size.y * m_Scale));
	if(!place) {
		m_Target.complete = false;
		return false;
	}
	from = place->from;
	to = place->to;
	return true;
}

void Painter::Picture(Sprite sprite, const Rect &area, const Rect &shown, Color color)
{
	if(area.width <= 0 || area.height <= 0)
		return;
	if(!sprite || sprite->IsPlain())
		return Fill(area.Overlap(shown), color);
	Vec2 from, to;
	if(!Place(sprite, sprite->IsSliced() ? sprite->size : area.Size(), from, to))
		return;

	// Cuts of the element and of the picture, from the left and from the bottom. Borders shrink when there is no room for both.
	float cuts[2][4], parts[2][4];
	for(int axis = 0; axis < 2; axis++) {
		float length = area.Size()[axis], low = sprite->border[axis], high = sprite->border[axis + 2];
		float shrink = std::min(1.f, length / std::max(low + high, 0.001f));
		float start = area.Min()[axis];
		float cut[4] = {start, start + low * shrink, start + length - high * shrink, start + length};
		float own = sprite->size[axis];
		float part[4] = {0, low / own, 1 - high / own, 1};
		std::copy_n(cut, 4, cuts[axis]);
		std::copy_n(part, 4, parts[axis]);
	}
	uint32_t packed = PackPremultiplied(color);
	for(int column = 0; column < 3; column++)
		for(int row = 0; row < 3; row++) {
			Rect cell{cuts[0][column], cuts[1][row], cuts[0][column + 1] - cuts[0][column], cuts[1][row + 1] - cuts[1][row]};
			Rect seen = cell.Overlap(shown);
			if(seen.width <= 0 || seen.height <= 0)
				continue;
			// From the element's place to the picture's, whose rows run down.
			auto uv = [&](Vec2 point) {
				Vec2 inCell = (point - cell.Min()) / cell.Size();
				float u = parts[0][column] + (parts[0][column + 1] - parts[0][column]) * inCell.x;
				float v = parts[1][row] + (parts[1][row + 1] - parts[1][row]) * inCell.y;
				return Vec2(from.x + (to.x - from.x) * u, to.y + (from.y - to.y) * v);
			};
			Quad(seen, uv({seen.x, seen.Max().y}), uv({seen.Max().x, seen.y}), packed);
		}
}

void Painter::Sector(Sprite sprite, const Rect &area, float from, float to, Color color)
{
	Vec2 uvFrom = Atlas::Get().White(), uvTo = uvFrom;
	if(sprite && !sprite->IsPlain() && !Place(sprite, area.Size(), uvFrom, uvTo))
		return;
	// Follows the rectangle's outline, corner by corner.
	auto outline = [](float turn) {
		float angle = turn * 360 * kDegToRad;
		Vec2 way(std::sin(angle), std::cos(angle));
		return way / std::max(std::abs(way.x), std::abs(way.y)) * 0.5f + 0.5f;
	};
	uint32_t packed = PackPremultiplied(color);
	auto vertex = [&](Vec2 at) {
		Vec2 uv(uvFrom.x + (uvTo.x - uvFrom.x) * at.x, uvTo.y + (uvFrom.y - uvTo.y) * at.y);
		m_Target.vertices.push_back({area.Min() + area.Size() * at, uv, packed});
	};
	while(from < to) {
		float corner = std::floor((from - 0.125f) * 4 + 1.0001f) / 4 + 0.125f;
		float end = std::min(to, corner);
		vertex(Vec2(0.5f));
		vertex(outline(from));
		vertex(outline(end));
		vertex(outline(end));
		from = end;
	}
}

void Painter::Textured(std::shared_ptr<Texture> texture, const Rect &area, const Rect &uv, Color color)
{
	m_Target.texture = std::move(texture);
	Quad(area, uv.Min(), uv.Max(), PackPremultiplied(color));
}

void Painter::Text(const PlacedText &text, float size, Vec2 offset, Color color)
{
	Atlas &atlas = Atlas::Get();
	int pixelSize = std::clamp(RoundToInt(size * m_Scale), 1, 400);
	// The glyphs are whole pixels high; what rounding the size changed is not worth stretching them.
	float unit = 1 / m_Scale;
	for(const PlacedGlyph &glyph : text.glyphs) {
		// Small letters on whole pixels would stand unevenly. Large ones and the square signs of East Asia don't.
		constexpr int kLargestUneven = 32;
		constexpr char32_t kFirstSquare = 0x2E80;
		const Vec2 origin = glyph.position + offset;
		const bool isFine = pixelSize <= kLargestUneven && glyph.code < kFirstSquare;
		const float x = origin.x * m_Scale + (isFine ? 1.f / 6 : 0.5f), whole = std::floor(x);
		const Atlas::Place &place = atlas.Glyph(glyph.face, glyph.code, pixelSize, isFine ? int((x - whole) * 3) : 0);
		if(!place.width)
			continue;
		const Color own = glyph.color * color;
		Vec2 at = Vec2(0, origin.y) + Vec2(whole + float(place.left), place.top - place.height) * unit;
		Quad({at.x, at.y, float(place.width) * unit, float(place.height) * unit}, place.from, place.to, PackPremultiplied(own));
	}
}

} // namespace engine
