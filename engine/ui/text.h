#pragma once
// Text in the interface. Its preferred size is right as soon as the text is set, drawn or not.

#include <string>

#include "engine/text/font.h"
#include "engine/ui/graphic.h"

namespace engine {

enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

class Text : public Graphic {
public:
	const std::string &GetText() const { return text; }
	// Colour tags are followed: "<color=#FFCC00>gold</color>", also with a name ("red").
	void SetText(std::string value);
	// Without tags, what a player has typed shows as it is.
	void SetTags(bool follow);
	const Font *GetFont() const;
	void SetFont(const Font *font);
	int GetFontSize() const { return size; }
	void SetFontSize(int value);
	void SetAlign(Align value);
	Vec2 GetAlignment() const; // 0..1, from the lower left corner
	TextStyle GetStyle() const;

	// Best fit takes the largest size between the two at which the text fits its rectangle.
	bool HasBestFit() const { return bestFit; }
	void SetBestFit(bool on);
	void SetBestFit(int smallest, int largest); // and switches it on
	// Lines may run past the rectangle's sides instead of being wrapped, and past its end instead of being cut off.
	bool OverflowsAcross() const { return overflowX; }
	bool OverflowsDown() const { return overflowY; }

	float GetPreferredWidth() const;  // of the longest line, unwrapped
	float GetPreferredHeight() const; // at the element's present width
	Vec2 GetPreferredSize() const override { return {GetPreferredWidth(), GetPreferredHeight()}; }
	bool HasRoom() const; // for all of the text, without breaking a word

	void Paint(Painter &painter) override;

private:
	RECORD_ACCESS;
	template<class T>
	void Set(T &field, T value);
	TextStyle GetFittedStyle() const; // as it is drawn: with its best size and the limits of its rectangle

	std::string text;
	std::string font; // by name, until it is looked up
	int size = 24;
	Align align = Align::Left;
	bool bestFit = false;
	int minSize = 10, maxSize = 40;
	bool overflowX = false, overflowY = false;
	bool tags = true;
	float lineSpacing = 1;
	Color shadow{0, 0, 0, 0}; // a copy beneath, for text over the sea
	mutable const Font *m_Font = nullptr;
};

} // namespace engine
