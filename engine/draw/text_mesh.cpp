/*
 * Lays text out in the units of its font size and turns it into quads each time it is submitted.
 * The layout is kept until the text, font or font size changes; size, bounds and drawing all ask
 * for it, so whichever comes first does the work. Anchor, tint, shadow and the object's pose are
 * applied afterwards and need no new layout.
 */
#include "engine/draw/text_mesh.h"

#include "engine/ui/atlas.h"

namespace engine {

COMPONENT(TextMesh, text, font, fontSize, characterSize, color, shadow, anchor, material, sortingLayer, sortingOrder)

namespace {

// Letters are cut in few sizes, so that a camera that comes nearer does not cut them in every frame.
int ChoosePixelSize(float pixels)
{
	// The first size that is enlarged by a tenth at most: 13 pixels take 12, whose limit is 13.2,
	// while 14 take 16. Above 70.4 it is 90.
	for(int size : {8, 12, 16, 20, 26, 34, 46, 64})
		if(pixels <= float(size) * 1.1f)
			return size;
	return 90;
}

// The colour is scaled by the joint alpha: white at 0.5 with a white tint at 0.5 gives 0.25 in all
// four parts.
uint32_t Premultiplied(Color color, Color tint)
{
	float alpha = color.a * tint.a;
	return PackColor({color.r * tint.r * alpha, color.g * tint.g * alpha, color.b * tint.b * alpha, alpha});
}

} // namespace

const PlacedText &TextMesh::Place() const
{
	if(m_Text == text && m_Font == font && m_FontSize == fontSize)
		return m_Placed;
	m_Text = text;
	m_Font = font;
	m_FontSize = fontSize;
	TextStyle style;
	style.font = font.empty() ? Font::Default() : Font::Load(font);
	style.size = float(fontSize);
	style.align = {0.5f, 1};
	Vec2 size = MeasureText(text, style); // lines are centred in the room that they need
	style.width = size.x;
	style.height = size.y;
	m_Placed = PlaceText(text, style);
	return m_Placed;
}

Vec2 TextMesh::GetSize() const { return Place().size * UnitsPerSize(); }

Bounds TextMesh::GetBounds() const
{
	Vec2 size = GetSize();
	// An anchor of (0.5, 1) puts the middle half a height below the object, so the text hangs from
	// it. The origin in Submit follows the same rule.
	return Bounds{Vec3((0.5f - anchor) * size, 0), Vec3(size * 0.5f, 0)}.Transformed(GetObject().GetMatrix());
}

void TextMesh::Submit(DrawList &list)
{
	const PlacedText &placed = Place();
	if(list.GetView().shadows || list.GetView().mirrored || placed.glyphs.empty() || color.a <= 0)
		return;
	const Object &object = GetObject();
	const Mat4 &matrix = object.GetMatrix();
	float unit = UnitsPerSize(), height = float(fontSize) * unit * glm::length(Vec3(matrix[1]));
	float pixels = height / std::max(list.PixelSize(object.GetPosition()), 1e-9f);
	if(pixels < 3)
		return;

	Atlas &atlas = Atlas::Get();
	int pixelSize = ChoosePixelSize(pixels);
	float scale = float(fontSize) / float(pixelSize); // from the atlas's pixels to the text's units
	bool shaded = shadow.a > 0;
	int copies = shaded ? 2 : 1, count = int(placed.glyphs.size());
	static const Ref<Material> ink = Material::Find("Text");
	const Ref<Material> &look = GetSharedMaterial() ? GetSharedMaterial() : ink;
	for(const PlacedGlyph &glyph : placed.glyphs)
		atlas.Glyph(glyph.face, glyph.code, pixelSize); // a full atlas starts over now, not once its texture is taken
	Vertex *corner = list.AddQuads(look, count * copies, object.GetPosition(), atlas.GetTexture());
	for(int copy = 0; copy < copies; copy++) {
		bool isShadow = shaded && copy == 0;
		// The shadow goes first, so that the letters lie over it, and is moved right and down: by
		// 3 units at a font size of 50.
		Vec2 origin = -anchor * placed.size + (isShadow ? Vec2(1, -1) * float(fontSize) * 0.06f : Vec2(0));
		for(const PlacedGlyph &glyph : placed.glyphs) {
			const Atlas::Place &place = atlas.Glyph(glyph.face, glyph.code, pixelSize);
			Vec2 low = origin + glyph.position + Vec2(place.left, place.top - place.height) * scale;
			Vec2 high = low + Vec2(place.width, place.height) * scale;
			uint32_t paint = isShadow ? Premultiplied(shadow, {1, 1, 1, color.a}) : Premultiplied(glyph.color, color);
			auto add = [&](float x, float y, float u, float v) {
				*corner++ = {Vec3(matrix * Vec4(Vec2(x, y) * unit, 0, 1)), -list.Forward(), {u, v}, paint};
			};
			// Clockwise from the lower left, as front faces run. The letter's upper edge takes
			// from.y and its lower one to.y.
			add(low.x, low.y, place.from.x, place.to.y);
			add(low.x, high.y, place.from.x, place.from.y);
			add(high.x, high.y, place.to.x, place.from.y);
			add(high.x, low.y, place.to.x, place.to.y);
		}
	}
}

} // namespace engine
