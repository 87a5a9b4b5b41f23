#pragma once
// All canvases of the world together: what is seen of them, in drawing order. Inside
// engine/ui only.
//
// The list of visible elements is made again only when the trees change (something appears,
// disappears, fades or changes its order), and the vertices only when an element moves or
// changes its look: an unchanged frame costs next to nothing. Elements tell what they change.

#include <memory>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/painter.h"

namespace engine {

class Geometry;
class Renderer;
class Shader;

class Interface {
public:
	static Interface &Get();
	~Interface();

	void StructureChanged()
	{
		m_StructureStale = true;
		m_Changes++;
	}
	void LookChanged()
	{
		m_LookStale = true;
		m_Changes++;
	}
	// Grows with every change of what is seen, moves included.
	unsigned CountChanges() const { return m_Changes + LayoutRect::CountMoves(); }
	void Join(Canvas &canvas);
	void Leave(Canvas &canvas);

	struct Element {
		Graphic *graphic;
		float alpha;
		int mask;     // -1: none
		bool touches; // by the groups and the receiver above it
	};
	// From the lowest to the topmost.
	const std::vector<Element> &Elements();
	// Inside all masks above the element.
	bool IsUnmasked(const Element &element, Vec2 screenPoint) const;

	void FitCanvases();
	void BeginFrame();
	void Prepare(); // everything up to the draw calls, as far as something has changed
	void Draw();
	void Reset();

private:
	struct Branch {
		float alpha = 1;
		int mask = -1;
		bool touches = true, receives = true, interactable = true;
	};
	// Particles and meshes among the elements: over those before `element`, beneath those from there on.
	struct Placed {
		Renderer *renderer;
		size_t element;
		int mask;
	};
	struct Layer {
		Object *object;
		Branch branch;
		int order;
		std::vector<Element> elements;
		std::vector<Placed> renderers;
	};
	struct MaskArea {
		LayoutRect *area;
		int outer;
		Rect box; // on the screen, with the outer ones
	};
	struct Batch {
		std::shared_ptr<Texture> texture; // none: the atlas
		size_t firstQuad, quads;
		std::vector<Renderer *> renderers; // in place of quads
		int mask;
	};

	void Collect();
	void Collect(Object &object, Branch branch, size_t layer, bool isLayer);
	bool PaintStale();
	bool Paint(Graphic &graphic, float scale);
	void Assemble();
	void Assemble(const Element &element);
	void Assemble(const Element &element, uint32_t packed);
	void Upload();
	void AssembleRenderers(size_t element);
	void DrawQuads(const Batch &batch);
	void DrawRenderers(const Batch &batch);
	void FindRenderers();

	std::vector<Canvas *> m_Canvases; // the active ones, nested or not
	std::vector<Layer> m_Layers;
	std::vector<MaskArea> m_Masks;
	std::vector<Element> m_Elements;
	std::vector<Placed> m_Placed;
	std::vector<Renderer *> m_Renderers; // all that hang on elements, to notice when one comes or goes
	std::vector<UiVertex> m_Vertices;
	std::vector<Batch> m_Batches;
	std::unique_ptr<Geometry> m_Geometry;
	std::unique_ptr<Shader> m_Shader;
	size_t m_IndexedQuads = 0, m_NextPlaced = 0;
	bool m_StructureStale = true, m_LookStale = true;
	unsigned m_Moves = 0, m_Changes = 0;
	int m_AtlasGeneration = 0; // when the vertices were made
	int m_FramesDrawn = 0;     // in a row
	int m_Portraits = 0;       // that may still be drawn in this frame
	Vec2 m_Screen{0};
};

} // namespace engine
