#pragma once
// Shows an island to a camera high above as on a chart: its outline, a filled surface and its
// name fade in together as the camera rises. The surface is made from the outline's points.

#include "core/game.h"
#include "engine/draw/renderer.h"

namespace engine {
class LineRenderer;
class TextMesh;
} // namespace engine

class IslandMeshCreator : public Component {
public:
	bool isVisible = true;
	bool isSelected = false; // drawn in red
	Handle<Camera> cam;      // the main camera if none is set
	float lineWidth = 1, width = 0.1f;
	float textSizeMultiply = 1;
	float heightMultyply = 1; // of the camera's height, for the fade
	float redAdjust = 1;

	void selectedColor();
	void OnStep() override;

private:
	void ReadOutline();
	void BuildSurface();
	void Show();

	int islandProgress = 0; // reads the outline, builds the surface, then runs
	std::vector<Vec2> m_Points;
	Handle<LineRenderer> m_Line;
	Handle<MeshRenderer> m_Inside;
	Handle<TextMesh> m_Text;
};
