#include "engine/ui/text.h"

#include "engine/ui/painter.h"

namespace engine {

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

void Text::SetOverflow(bool across, bool down)
{
	Set(overflowX, across);
	Set(overflowY, down);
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
	if(shadow.a > 0) {
		TextStyle under = style;
		under.color = shadow.WithAlpha(shadow.a * GetColor().a);
		float drop = std::max(1.f, style.size / 16);
		painter.Text(PlaceText(tags ? StripTags(text) : text, under), style.size, offset + Vec2(drop / 2, -drop), Color());
	}
	painter.Text(placed, style.size, offset, Color());
}

RECORD_ENUM(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
COMPONENT_EXTENDS(Text, Graphic, text, font, size, align, bestFit, minSize, maxSize, overflowX, overflowY, tags, lineSpacing,
                  shadow)

} // namespace engine
