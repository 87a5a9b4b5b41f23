// The lines between the markers of a route, which are its object's children: the main way whole, a shortcut dashed.

#include "core/kit/elements.h"
#include "engine/ui/graphic.h"

class RouteLines : public Component {
public:
	std::vector<int> main, shortcut; // the markers that each passes
	float width = 4;

	void OnCreated() override
	{
		constexpr Color kShade{0.03f, 0.07f, 0.12f, 0.55f}, kMain{0.92f, 0.96f, 1, 1}, kShortcut{0.94f, 0.71f, 0.29f, 1};
		AddWay(main, width * 2.2f, kShade, false);
		AddWay(main, width, kMain, false);
		AddWay(shortcut, width, kShortcut, true);
		Get<MeshGraphic>()->SetMesh(std::move(m_Points), std::move(m_Triangles), std::move(m_Colors));
	}

private:
	void AddWay(const std::vector<int> &markers, float thickness, Color color, bool isDashed)
	{
		for(size_t i = 1; i < markers.size(); i++) {
			const Vec2 from = Find(Numbered(markers[i - 1]))->GetLocalPosition();
			const Vec2 leg = Vec2(Find(Numbered(markers[i]))->GetLocalPosition()) - from;
			const int pieces = isDashed ? int(glm::length(leg) / (3 * thickness)) | 1 : 1;
			const Vec2 piece = leg / float(pieces);
			for(int dash = 0; dash < pieces; dash += 2)
				AddStroke(from + piece * float(dash), piece, thickness, color);
		}
	}

	// Its sides fade out, so that a slanting line has no steps.
	void AddStroke(Vec2 from, Vec2 along, float thickness, Color color)
	{
		const Vec2 across = glm::normalize(Vec2(-along.y, along.x)) * thickness;
		const int first = int(m_Points.size());
		for(float side : {-0.7f, -0.35f, 0.35f, 0.7f}) {
			m_Points.insert(m_Points.end(), {from + across * side, from + along + across * side});
			m_Colors.insert(m_Colors.end(), 2, std::abs(side) < 0.5f ? color : color.WithAlpha(0));
		}
		for(int corner = first; corner < first + 6; corner += 2)
			m_Triangles.insert(m_Triangles.end(), {corner, corner + 1, corner + 3, corner, corner + 3, corner + 2});
	}

	std::vector<Vec2> m_Points;
	std::vector<int> m_Triangles;
	std::vector<Color> m_Colors;
};

COMPONENT(RouteLines, main, shortcut, width)
