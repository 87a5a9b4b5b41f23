#pragma once
// What can be seen in the interface, text apart (see text.h).

#include <memory>
#include <string>
#include <vector>

#include "engine/core/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/picture.h"

namespace engine {

class Camera;
class Painter;
class Texture;
struct Painted;

// An element with a picture of its own. The vertices that it paints are kept until something about it changes.
class Graphic : public Component {
public:
	Color GetColor() const { return color; }
	void SetColor(Color value);
	// Whether touches end here. Otherwise they reach what lies beneath.
	bool IsTouchable() const { return touch; }
	void SetTouchable(bool value);
	LayoutRect &Layout() const;

	virtual void Paint(Painter &painter) = 0;
	// A point in the element's own space; its rectangle unless the shape is another one.
	virtual bool IsHit(Vec2 point) const;
	// The size it would like to have, for layout groups and fitted elements.
	virtual Vec2 GetPreferredSize() const { return Vec2(0); }

	void OnAttached() override;
	void OnFieldWritten() override { Repaint(); }
	void OnEnabled() override;
	void OnDisabled() override;

protected:
	void Repaint(); // its look has changed

	Color color;
	bool touch = true;

private:
	friend class Interface;
	friend class Control;
	RECORD_ACCESS;
	std::shared_ptr<Painted> m_Painted; // copies share it until one of them changes
	bool m_PaintedStale = false;
	// By the state of the control that it belongs to.
	Color m_Tint;
	bool m_Lit = false;
};

enum class FillMethod { Horizontal, Vertical, Radial };

class Image : public Graphic {
public:
	Sprite GetSprite() const;
	void SetSprite(Sprite value); // null shows the default one
	float GetFill() const { return fill; }
	void SetFill(float amount); // held inside 0..1
	// Shown in place of the sprite, which reads back unchanged; null ends it.
	void SetStateSprite(Sprite value);

	void Paint(Painter &painter) override;
	Vec2 GetPreferredSize() const override;

private:
	RECORD_ACCESS;
	std::string sprite; // "bundle/name" from the layout, until it is looked up
	float fill = 1;
	FillMethod method = FillMethod::Horizontal;
	bool reverse = false;    // fills from the right, the top or anticlockwise
	bool keepAspect = false; // fits inside the rectangle undistorted
	mutable Sprite m_Sprite = nullptr;
	Sprite m_StateSprite = nullptr;
};

// Shows a texture, or what a camera sees: the camera gets a picture of the element's size to
// draw into. Where it has drawn nothing, the interface behind shows through.
class RawImage : public Graphic {
public:
	const std::shared_ptr<Texture> &GetTexture() const { return m_Texture; }
	void SetTexture(std::shared_ptr<Texture> texture);
	void SetCamera(Camera *source);
	void SetSprite(Sprite value);
	void SetUv(Rect part); // of the texture, 0..1
	void Paint(Painter &painter) override;

private:
	RECORD_ACCESS;
	std::string sprite;
	Handle<Camera> camera;
	Rect m_Uv{0, 0, 1, 1};
	std::shared_ptr<Texture> m_Texture;
};

// Triangles in the element's own space: radar charts, lines.
class MeshGraphic : public Graphic {
public:
	// Colours, if any, are one a point and are multiplied by the graphic's own.
	void SetMesh(std::vector<Vec2> points, std::vector<int> triangles, std::vector<Color> colors = {});
	bool IsEmpty() const { return m_Triangles.empty(); }
	void Paint(Painter &painter) override;
	bool IsHit(Vec2) const override { return false; }

private:
	std::vector<Vec2> m_Points;
	std::vector<int> m_Triangles;
	std::vector<Color> m_Colors;
};

enum class HoleShape { Box, Round };

// Darkens all of the canvas but its own rectangle, and keeps touches from everything but that.
class Cover : public Graphic {
public:
	void Paint(Painter &painter) override;
	bool IsHit(Vec2 point) const override;

private:
	RECORD_ACCESS;
	HoleShape hole = HoleShape::Box;
};

} // namespace engine
