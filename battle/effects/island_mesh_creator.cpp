#include "battle/effects/island_mesh_creator.h"

#include "battle/control/manager_game.h"
#include "engine/draw/camera.h"
#include "engine/draw/text_mesh.h"
#include "engine/effects/ribbon.h"
#include "engine/models/shape.h"
#include "engine/physics/volume.h"

COMPONENT(IslandMeshCreator, isVisible, isSelected, cam, lineWidth, width, textSizeMultiply, heightMultyply)

namespace {

constexpr float kSelected = 49 / 255.f;         // green and blue of what is selected
constexpr float kLowest = 25, kFadeHeight = 50; // of the camera: nothing is seen yet, and how much higher all is
constexpr float kSmallText = 75, kLargeText = 125;
constexpr float kTextAbove = 5; // the island's top

// By how much to divide so that the outline fits the picture on the surface. An island that
// lies wholly on the negative side counts by its farthest point.
float Reach(const std::vector<Vec2> &points, int axis)
{
	float most = 0, farthest = 0;
	for(Vec2 point : points) {
		most = std::max(most, point[axis]);
		farthest = std::max(farthest, std::abs(point[axis]));
	}
	return most > 0 ? most : std::max(farthest, 1e-6f);
}

// The closing shots show ships, and some from so close that a name would lie across all of the picture.
bool IsBattleOver()
{
	const Handle<Manager_Game> game = Manager_Game::Instance();
	return game && game->m_GameSequence > SequenceType::Play;
}

} // namespace

void IslandMeshCreator::OnStep()
{
	switch(islandProgress) {
	case 0:
		return ReadOutline();
	case 1:
		return BuildSurface();
	default:
		Show();
	}
}

void IslandMeshCreator::ReadOutline()
{
	if(!cam)
		cam = Camera::Main();
	if(!cam)
		return;
	m_Line = Find("Island_Outline")->Get<LineRenderer>();
	m_Inside = Find("Island_Inside")->Get<MeshRenderer>();
	m_Text = Find("Island_Text")->Get<TextMesh>();
	for(Vec3 point : m_Line->points)
		m_Points.push_back({point.x, point.z});
	islandProgress++;
}

void IslandMeshCreator::BuildSurface()
{
	auto mesh = std::make_shared<Mesh>();
	float reachX = Reach(m_Points, 0), reachZ = Reach(m_Points, 1);
	for(Vec2 point : m_Points)
		mesh->vertices.push_back({.position = {point.x, 0, point.y}, .uv = {point.x / (2 * reachX), point.y / (2 * reachZ)}});
	mesh->triangles = Triangulate(m_Points);
	mesh->RecalculateNormals();
	mesh->Changed();
	m_Inside->SetSharedMaterial(m_Line->GetSharedMaterial());
	m_Inside->SetMesh(mesh);
	if(Handle<MeshVolume> volume = m_Inside->Get<MeshVolume>()) {
		volume->shape = mesh;
		volume->Changed();
	}
	Handle<Renderer> island = GetObject().GetParent()->Get<Renderer>();
	Vec3 center = m_Inside->GetBounds().center;
	float top = island ? island->GetBounds().Size().y : 0;
	m_Text->GetObject().SetPosition({center.x, top + kTextAbove, center.z});
	islandProgress++;
}

void IslandMeshCreator::selectedColor() { redAdjust = isSelected ? kSelected : 1; }

void IslandMeshCreator::Show()
{
	if(!cam)
		return;
	const Object &eye = cam->GetObject();
	float height = eye.GetPosition().y * heightMultyply;
	float seen = isVisible && !IsBattleOver() ? Clamp01((height - kLowest) / kFadeHeight) : 0;
	selectedColor();
	auto color = [&](float opacity) { return Color{1, redAdjust, redAdjust, opacity * seen}; };
	m_Line->GetMaterial()->SetColor(color(0.4f));
	m_Inside->GetMaterial()->SetColor(color(0.2f));
	m_Text->color = color(1);
	for(Component *part : {static_cast<Component *>(m_Line.get()), static_cast<Component *>(m_Inside.get()),
	                       static_cast<Component *>(m_Text.get())})
		part->SetEnabled(seen > 0); // what is clear needs no drawing
	if(seen <= 0)
		return;

	// Line and name keep their size on the screen.
	float distance = glm::dot(GetObject().GetPosition() - eye.GetPosition(), eye.Forward());
	m_Line->widthScale = lineWidth * distance * width;
	m_Text->fontSize = RoundToInt(std::clamp(std::round(distance), textSizeMultiply * kSmallText, textSizeMultiply * kLargeText));
	m_Text->GetObject().SetRotation(eye.GetRotation());
}
