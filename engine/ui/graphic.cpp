/*
 * Keeps what the visible elements show and paints it as pictures, textures and triangles when
 * asked to. Setters compare first and mark the painting stale only on a real change; Paint then
 * reads the fields anew. Paintings are mostly made in white, so that a new colour needs no
 * repainting unless the painting has taken the colour in. Switching a graphic on or off changes
 * the structure of the interface, everything else only its look.
 */
#include "engine/ui/graphic.h"

#include <algorithm>
#include <map>

#include "engine/draw/camera.h"
#include "engine/ui/interface.h"
#include "engine/ui/painter.h"

namespace engine {

// --- Graphic.

LayoutRect &Graphic::Layout() const { return *GetObject().Layout(); }

void Graphic::SetColor(Color value)
{
	if(value == color)
		return;
	color = value;
	// Only a painting that has the colour mixed in must be made again, as an image with a relief
	// has.
	if(m_Painted && m_Painted->colored)
		Repaint();
	Interface::Get().LookChanged();
}

void Graphic::SetTouchable(bool value) { touch = value; }

bool Graphic::IsHit(Vec2 point) const { return Layout().GetRect().Contains(point); }

void Graphic::Repaint()
{
	m_PaintedStale = true;
	Interface::Get().LookChanged();
}

void Graphic::OnAttached()
{
	if(!GetObject().Get<LayoutRect>())
		GetObject().Add<LayoutRect>();
}

void Graphic::OnEnabled() { Interface::Get().StructureChanged(); }
void Graphic::OnDisabled() { Interface::Get().StructureChanged(); }

// --- Image.

Sprite Image::GetSprite() const
{
	// When nothing is found the field stays null, so the default stands in and the next call looks
	// again.
	if(!m_Sprite)
		m_Sprite = FindSprite(sprite);
	return m_Sprite ? m_Sprite : DefaultSprite();
}

void Image::SetSprite(Sprite value)
{
	// The default itself is stored, because a null here would make GetSprite go back to the
	// sprite's name.
	if(!value)
		value = DefaultSprite();
	if(value == m_Sprite)
		return;
	m_Sprite = value;
	Repaint();
}

void Image::SetStateSprite(Sprite value)
{
	if(value == m_StateSprite)
		return;
	m_StateSprite = value;
	Repaint();
}

void Image::SetFill(float amount)
{
	amount = Clamp01(amount);
	if(amount == fill)
		return;
	fill = amount;
	Repaint();
}

Vec2 Image::GetPreferredSize() const { return GetSprite()->size; }

void Image::Paint(Painter &painter)
{
	Sprite shown = m_StateSprite ? m_StateSprite : GetSprite();
	Rect area = Layout().GetRect();
	if(keepAspect && shown->size.x > 0 && area.height > 0) {
		// The smaller ratio wins, so that both sides fit: a sprite of 100 x 50 in an area of 200 x
		// 200 is doubled to 200 x 100 and then centred.
		Vec2 size = shown->size * std::min(area.width / shown->size.x, area.height / shown->size.y);
		area = {area.Center().x - size.x / 2, area.Center().y - size.y / 2, size.x, size.y};
	}
	float part = Clamp01(fill);
	if(method == FillMethod::Radial && part < 1) {
		// A quarter filled runs from 0 to 0.25, or from 0.75 to 1 in reverse.
		painter.Sector(shown, area, reverse ? 1 - part : 0, reverse ? 1 : part, Color());
		return;
	}
	// The painter gets the full area along with the part that is seen. Of a height of 100 filled
	// by a quarter, the lowest 25 are seen, or in reverse the uppermost 25.
	Rect seen = area;
	if(method == FillMethod::Vertical) {
		seen.height *= part;
		seen.y += reverse ? area.height - seen.height : 0;
	} else if(method == FillMethod::Horizontal) {
		seen.width *= part;
		seen.x += reverse ? area.width - seen.width : 0;
	}
	if(!shown->relief)
		return painter.Picture(shown, area, seen, Color());
	// The colour is meant for the picture and not for its relief, which takes over only the alpha.
	// So it can't be laid over the whole painting later, and SetColor has to know that it is mixed
	// in.
	painter.Target().colored = true;
	painter.Picture(shown, area, seen, color);
	painter.Picture(shown->relief, area, seen, Color().WithAlpha(color.a));
}

// --- RawImage.

void RawImage::SetTexture(std::shared_ptr<Texture> texture)
{
	if(texture == m_Texture)
		return;
	m_Texture = std::move(texture);
	Repaint();
}

void RawImage::SetCamera(Camera *source)
{
	if(source == camera)
		return;
	camera = source;
	Repaint();
}

void RawImage::SetSprite(Sprite value)
{
	// A plain sprite is kept as an empty path.
	std::string path = value && !value->IsPlain() ? value->bundle + "/" + value->name : "";
	if(path != std::exchange(sprite, path))
		Repaint();
	// Paint prefers a texture to the sprite, so an old one has to go. A camera stays, and goes
	// before both.
	SetTexture(nullptr);
}

void RawImage::SetUv(Rect part)
{
	if(part == m_Uv)
		return;
	m_Uv = part;
	Repaint();
}

void RawImage::Paint(Painter &painter)
{
	Rect area = Layout().GetRect();
	if(camera && area.width > 0 && area.height > 0) {
		// The camera's picture is made in real pixels, not in units, and has at least one each
		// way.
		Vec2 size = area.Size() * painter.Scale();
		const int width = std::max(1, RoundToInt(size.x)), height = std::max(1, RoundToInt(size.y));
		Ref<Framebuffer> picture = camera->GetTarget();
		// The camera's target is kept as long as its size is right; a new size needs a new one.
		if(!picture || picture->Width() != width || picture->Height() != height)
			picture = std::make_shared<Framebuffer>(width, height, FramebufferSetup{.samples = 4});
		camera->SetTarget(picture);
		// What the card has drawn stands on its head.
		painter.Textured(picture->GetColor(), area, {m_Uv.x, m_Uv.Max().y, m_Uv.width, -m_Uv.height}, Color());
	} else if(m_Texture) {
		painter.Textured(m_Texture, area, m_Uv, Color());
	} else
		painter.Picture(FindSprite(sprite), area, area, Color());
}

// --- MeshGraphic.

void MeshGraphic::SetMesh(std::vector<Vec2> points, std::vector<int> triangles, std::vector<Color> colors)
{
	m_Points = std::move(points);
	m_Triangles = std::move(triangles);
	m_Colors = std::move(colors);
	// Brings the colours to the number of points, as Paint uses the same index for both. Missing
	// ones get the default colour, surplus ones are dropped.
	m_Colors.resize(m_Points.size());
	Repaint();
}

namespace {

struct Edge {
	size_t from, to, inside; // points
};

// The edges that belong to one triangle only.
std::vector<Edge> FindOutline(const std::vector<int> &triangles)
{
	std::map<std::pair<int, int>, std::pair<int, int>> edges; // to the third point and the number of triangles
	for(size_t i = 0; i + 2 < triangles.size(); i += 3)
		for(size_t side = 0; side < 3; side++) {
			// Sorted, so that two triangles that run along an edge in opposite directions meet at
			// one entry. Of the triangles 0 1 2 and 2 1 3 the edge 1-2 is counted twice and the
			// other four once.
			std::pair<int, int> ends = std::minmax({triangles[i + side], triangles[i + (side + 1) % 3]});
			auto &[third, uses] = edges[ends];
			// A second triangle overwrites this, which does no harm: only edges with a single use
			// are read later.
			third = triangles[i + (side + 2) % 3];
			uses++;
		}
	std::vector<Edge> outline;
	for(const auto &[ends, use] : edges)
		if(use.second == 1)
			outline.push_back({size_t(ends.first), size_t(ends.second), size_t(use.first)});
	return outline;
}

} // namespace

void MeshGraphic::Paint(Painter &painter)
{
	painter.Target().snap = false;
	for(size_t i = 0; i + 2 < m_Triangles.size(); i += 3) {
		auto a = size_t(m_Triangles[i]), b = size_t(m_Triangles[i + 1]), c = size_t(m_Triangles[i + 2]);
		painter.Triangle(m_Points.at(a), m_Points.at(b), m_Points.at(c), m_Colors[a], m_Colors[b], m_Colors[c]);
	}
	// Only the outline is smoothed; soft edges between neighbouring triangles would show as seams.
	for(const Edge &edge : FindOutline(m_Triangles))
		painter.SmoothEdge(m_Points[edge.from], m_Points[edge.to], m_Points[edge.inside], m_Colors[edge.from], m_Colors[edge.to]);
}

// --- Cover.

namespace {
// Reaches past the canvas wherever the hole is.
constexpr float kCoverReach = 8000;
} // namespace

void Cover::Paint(Painter &painter)
{
	Rect inner = Layout().GetRect();
	float left = -kCoverReach, right = kCoverReach;
	// Left and right take the full height, below and above only the width of the hole. So the
	// strips don't overlap, and a translucent cover is equally dark everywhere.
	painter.Fill({left, left, inner.x - left, 2 * right}, Color());
	painter.Fill({inner.Max().x, left, right - inner.Max().x, 2 * right}, Color());
	painter.Fill({inner.x, left, inner.width, inner.y - left}, Color());
	painter.Fill({inner.x, inner.Max().y, inner.width, right - inner.Max().y}, Color());
	if(hole == HoleShape::Box)
		return;
	// What a round hole leaves of its rectangle: a fan from each corner to its quarter of the circle.
	painter.Target().snap = false;
	constexpr int kSteps = 16;
	for(int quarter = 0; quarter < 4; quarter++) {
		auto point = [&](int step) {
			// The last step of a quarter is the first of the next, so the circle closes. Each axis
			// has its own radius, which makes an ellipse of a hole that isn't square.
			float angle = (float(quarter) + float(step) / kSteps) * 90 * kDegToRad;
			return inner.Center() + inner.Size() / 2.f * Vec2(std::cos(angle), std::sin(angle));
		};
		// Quarters run from the right by way of the top: upper right, upper left, lower left,
		// lower right.
		Vec2 corner(quarter == 0 || quarter == 3 ? inner.Max().x : inner.x, quarter < 2 ? inner.Max().y : inner.y);
		for(int step = 0; step < kSteps; step++) {
			painter.Triangle(corner, point(step), point(step + 1), Color(), Color(), Color());
			painter.SmoothEdge(point(step), point(step + 1), corner, Color(), Color());
		}
	}
}

bool Cover::IsHit(Vec2 point) const
{
	// The other way round than for other graphics: the cover takes touches outside the hole and
	// lets those inside through.
	Rect inner = Layout().GetRect();
	if(!inner.Contains(point))
		return true;
	// Dividing by half the size turns the ellipse into a circle of radius 1. In a hole of 200 x
	// 100, a point 80 and 40 off the middle gives (0.8, 0.8), about 1.13 long, and so hits the
	// cover.
	return hole == HoleShape::Round && glm::length((point - inner.Center()) / (inner.Size() / 2.f)) > 1;
}

RECORD_ENUM(FillMethod, Horizontal, Vertical, Radial)
RECORD_ENUM(HoleShape, Box, Round)
RECORD(Graphic, color, touch)
COMPONENT_EXTENDS(Image, Graphic, sprite, fill, method, reverse, keepAspect)
COMPONENT_EXTENDS(RawImage, Graphic, sprite, camera)
COMPONENT_EXTENDS(MeshGraphic, Graphic)
COMPONENT_EXTENDS(Cover, Graphic, hole)

} // namespace engine
