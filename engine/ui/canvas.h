#pragma once
// Canvases and what works on whole branches of the interface: groups and masks.

#include "engine/core/type.h"
#include "engine/ui/layout_rect.h"

namespace engine {

// The root of a piece of interface, laid over the picture. Lengths below it are units of a
// screen of 1280 x 720, scaled to the real one: by the height when it is wider than 16:9,
// else by the width. In the world one unit is one pixel there. A canvas below another one
// belongs to it and only brings its own order.
class Canvas : public Component {
public:
	int GetOrder() const { return order; }
	// Higher ones lie on top. A nested canvas of order 0 is drawn in its place in the tree, others are lifted out of
	// it, masks included.
	void SetOrder(int value);
	bool IsNested() const;
	// 0 scales by the width, 1 by the height. Follows the screen's shape.
	float GetMatch() const;
	LayoutRect &Layout() const;

	void OnAttached() override;
	void OnEnabled() override;
	void OnDisabled() override;

private:
	friend class Interface;
	RECORD_ACCESS;
	void Fit(); // to the screen

	int order = 0;
	Vec2 reference{1280, 720};
};

// Whether a canvas takes touches. Every canvas has one; the game's input lock switches them
// off and on. One that is off locks the canvases inside its own too.
class TouchReceiver : public Component {
public:
	void OnEnabled() override;
	void OnDisabled() override;
};

// Fades a branch and takes it out of play.
class CanvasGroup : public Component {
public:
	float GetAlpha() const { return alpha; }
	void SetAlpha(float value); // 0..1, kept exactly as it is given
	bool IsInteractable() const { return interactable; }
	void SetInteractable(bool value); // false: buttons below are drawn disabled and don't answer
	bool ReceivesTouches() const { return touches; }
	void SetReceivesTouches(bool value); // false: touches go through to what lies beneath
	bool IgnoresParents() const { return ignoreParents; }
	void SetIgnoresParents(bool value);

	void OnFieldWritten() override;
	void OnEnabled() override;
	void OnDisabled() override;

private:
	RECORD_ACCESS;
	float alpha = 1;
	bool interactable = true;
	bool touches = true;
	bool ignoreParents = false;
};

// Shows and touches only what lies inside its rectangle.
class Mask : public Component {
public:
	void OnEnabled() override;
	void OnDisabled() override;
};

} // namespace engine
