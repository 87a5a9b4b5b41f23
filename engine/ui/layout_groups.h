#pragma once
// Elements that place their children, or take their own size from what they hold. They work
// before a frame is drawn; ArrangeNow does it at once for code that reads the result.

#include "engine/ui/canvas.h"

namespace engine {

// What an element tells the group above it.
class LayoutElement : public Component {
public:
	bool IsIgnored() const { return ignore; }
	Vec2 GetSize() const { return size; } // 0: as the element wants
	void SetSize(Vec2 wanted);

private:
	RECORD_ACCESS;
	bool ignore = false;
	Vec2 size{0};
};

// Active children in their order, one after the other.
class LayoutGroup : public Component {
public:
	virtual void Arrange() = 0;
	virtual Vec2 GetPreferredSize() const = 0;
	void OnEnabled() override;
	void OnDisabled() override;

protected:
	RECORD_ACCESS;
	std::vector<LayoutRect *> Members() const;
	Vec2 padding{0};  // on both sides
	Vec2 align{0, 1}; // of the children inside the rectangle, 0..1
};

// Children keep their size along the row unless `stretch`; across it they fill the group when `fill`.
class LineGroup : public LayoutGroup {
public:
	void Arrange() override;
	Vec2 GetPreferredSize() const override;

protected:
	RECORD_ACCESS;
	explicit LineGroup(int axis) : m_Axis(axis) {}
	float gap = 0;
	bool fill = false;
	bool stretch = false;

private:
	int m_Axis;
};

class HorizontalGroup : public LineGroup {
public:
	HorizontalGroup() : LineGroup(0) {}
};

class VerticalGroup : public LineGroup {
public:
	VerticalGroup() : LineGroup(1) {}
};

// Cells of one size, row by row from the upper left.
class GridGroup : public LayoutGroup {
public:
	void Arrange() override;
	Vec2 GetPreferredSize() const override;

private:
	RECORD_ACCESS;
	int Columns(int count) const;
	Vec2 cell{100};
	Vec2 gap{0};
	int columns = 0;      // 0: as many as fit
	bool stretch = false; // the cells grow to share the whole rectangle
};

// The element takes the size that its text, picture or group wants, and grows away from the edge on which it hangs.
class SizeFitter : public Component {
public:
	void Arrange();
	void OnEnabled() override;
	void OnDisabled() override;

private:
	RECORD_ACCESS;
	bool across = true, down = true;
};

// Groups and fitters at and below an element, the inner ones first.
void ArrangeNow(Object &element);

} // namespace engine
