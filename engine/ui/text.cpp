#include "engine/ui/text.h"

#include <cmath>

#include "engine/ui/painter.h"

namespace engine {
namespace {

// How bright a colour looks, 0..1. Below the first it is ink for a light ground; below the second it is grey or red,
// which no panel is dark enough for.
constexpr float kInk = 0.08f, kDim = 0.28f;

float Luminance(Color color)
{
	constexpr float kGamma = 2.2f;
	return 0.2126f * std::pow(color.r, kGamma) + 0.7152f * std::pow(color.g, kGamma) + 0.0722f * std::pow(color.b, kGamma);
}

// A shadow that lets the ground through falls to the lower right. An opaque one is an edge all around,
// and so is any beneath a dim text. Ink casts none.
void PaintShadow(Painter &painter, const std::string &text, TextStyle style, Color shadow, Vec2 offset)
{
	const float luminance = Luminance(style.color);
	if(luminance < kInk)
		return;
	const bool isEdge = shadow.a == 1 || luminance < kDim;
	style.color = shadow.WithAlpha((isEdge ? 1 : shadow.a) * style.color.a);
	const PlacedText placed = PlaceText(text, style);
	if(!isEdge) {
		const float drop = std::max(1.f, style.size / 16);
		return painter.Text(placed, style.size, offset + Vec2(drop / 2, -drop), Color());
	}
	const float width = std::max(1.4f / std::min(painter.Scale(), 1.f), style.size / 14);
	for(Vec2 way :
	    {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1), Vec2(0.7f), Vec2(-0.7f), Vec2(0.7f, -0.7f), Vec2(-0.7f, 0.7f)})
		painter.Text(placed, style.size, offset + way * width, Color());
}

} // namespace

const Font *Text::GetFont() const
{
	if(!m_Font)
		m_Font = font.empty() ? Font::Default() : Font::Load(font);
	return m_Font;
}

// Screens write what they show again and again: only a real change is painted.
template<class T>
void Text::Set(T &field, T value)
{
	if(value == field)
		return;
	field = std::move(value);
	Repaint();
}

void Text::SetFont(const Font *value) { Set(m_Font, value); }
void Text::SetText(std::string value) { Set(text, std::move(value)); }
void Text::SetTags(bool follow) { Set(tags, follow); }
void Text::SetFontSize(int value) { Set(size, value); }
void Text::SetAlign(Align value) { Set(align, value); }

Vec2 Text::GetAlignment() const { return {float(int(align) % 3) / 2, 1 - float(int(align) / 3) / 2}; }

void Text::SetBestFit(bool on) { Set(bestFit, on); }

void Text::SetBestFit(int smallest, int largest)
{
	Set(minSize, smallest);
	Set(maxSize, largest);
	SetBestFit(true);
}

TextStyle Text::GetStyle() const
{
	TextStyle style;
	style.font = GetFont();
	style.size = float(std::max(size, 1));
	style.lineSpacing = lineSpacing;
	style.tags = tags;
	return style;
}

float Text::GetPreferredWidth() const { return MeasureText(text, GetStyle()).x; }

float Text::GetPreferredHeight() const
{
	TextStyle style = GetStyle();
	if(!overflowX)
		style.width = Layout().GetWidth();
	return MeasureText(text, style).y;
}

TextStyle Text::GetFittedStyle() const
{
	TextStyle style = GetStyle();
	Vec2 room = Layout().GetSize();
	style.align = GetAlignment();
	if(bestFit) {
		style.width = room.x;
		style.height = room.y;
		style.size = float(FitText(text, style, std::max(minSize, 1), std::max(maxSize, 1)));
	}
	style.width = overflowX ? 0 : room.x;
	style.height = overflowY ? 0 : room.y;
	return style;
}

bool Text::HasRoom() const { return PlaceText(text, GetFittedStyle()).complete; }

void Text::Paint(Painter &painter)
{
	if(text.empty())
		return;
	Rect area = Layout().GetRect();
	TextStyle style = GetFittedStyle();

	// Tags and shadows have colours of their own, which the element's must not be multiplied into.
	bool colored = shadow.a > 0 || (tags && text.find("<color=") != text.npos);
	painter.Target().colored = colored;
	if(colored)
		style.color = GetColor();
	PlacedText placed = PlaceText(text, style);
	// Text that may overflow is aligned by its own size around the place where its rectangle would hold it.
	Vec2 room(style.width > 0 ? 0 : area.width, style.height > 0 ? 0 : area.height);
	Vec2 offset = area.Min() + room * style.align;
	if(shadow.a > 0)
		PaintShadow(painter, tags ? StripTags(text) : text, style, shadow, offset);
	painter.Text(placed, style.size, offset, Color());
}

RECORD_ENUM(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
COMPONENT_EXTENDS(Text, Graphic, text, font, size, align, bestFit, minSize, maxSize, overflowX, overflowY, tags, lineSpacing,
                  shadow)

} // namespace engine
