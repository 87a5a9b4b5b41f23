#include "modes/fortress/map_model.h"

#include <map>

#include "core/models/model_library.h"
#include "engine/draw/renderer.h"
#include "engine/models/model_object.h"
#include "specs/ship_spec.h"

using Hexmarch::MapModel;
COMPONENT(MapModel)

namespace Hexmarch {
namespace {

constexpr float kTurnRate = 540; // degrees a second
constexpr float kLean = 0.55f;
constexpr float kInstallationSize = 3.5f, kInstallationHeading = 90;
constexpr Vec3 kStout{1.5f, 1.8f, 1}; // at their true beam and height ships would be mere strokes
constexpr Color kOwnTint{1.1f, 1.1f, 1.15f, 1}, kEnemyTint{1.2f, 1.02f, 1.02f, 1};

struct Station {
	Vec3 place; // x to starboard, z ahead
	float length;
};
constexpr Station kFormation[] = {{{0, 0, 0.1f}, 4.1f}, {{1.15f, 0, -0.5f}, 2.7f}, {{-1.15f, 0, -0.5f}, 2.7f}};

// In one piece, with a longer side of 1. A ship ends at her waterline.
Ref<Mesh> Miniature(const char *bundle, const std::string &name)
{
	static std::map<std::string, Ref<const Shape>> shapes;
	Ref<const Shape> &known = shapes[name];
	if(known)
		return MeshOf(known);
	Shape shape;
	DrawModel(bundle, name).Flatten(shape);
	Vec3 min, max;
	shape.GetBounds(min, max);
	const Vec3 middle{(min.x + max.x) / 2, 0, (min.z + max.z) / 2};
	for(ShapeVertex &vertex : shape.vertices) {
		vertex.position.y = std::max(vertex.position.y, 0.f);
		vertex.position = (vertex.position - middle) / std::max(max.x - min.x, max.z - min.z);
	}
	known = std::make_shared<Shape>(std::move(shape));
	return MeshOf(known);
}

void AddPiece(Object &parent, Ref<Mesh> mesh, Vec3 place, Vec3 size, Color tint)
{
	const Obj piece = NewObject("Piece", &parent);
	piece->Layer = parent.Layer;
	piece->SetLocalPosition(place);
	piece->SetLocalScale(size);
	const Handle<MeshRenderer> renderer = piece->Add<MeshRenderer>();
	renderer->SetMesh(std::move(mesh));
	renderer->tint = tint;
}

} // namespace

void MapModel::Show(const UnitSpecStatus_PVE &status)
{
	for(const Obj &piece : GetObject().Children())
		Destroy(piece);
	const bool isFleet = status.UnitType == MapUnitType::Fleet, isEnemy = status.PlayerNumber > 0;
	if(!std::exchange(m_IsShown, true))
		SetHeading(m_Course = !isFleet ? kInstallationHeading : isEnemy ? 180 : 0);
	if(!isFleet)
		return AddPiece(GetObject(), Miniature("fortress", EnumName(status.UnitType)), kZero, Vec3(kInstallationSize), {});

	const UnitSpecStatus_PVE::Ships ships = status.ShipsAfloat();
	for(size_t i = 0; i < std::min(ships.size(), std::size(kFormation)); i++)
		AddPiece(GetObject(), Miniature("shipobject_", ships[i]->ObjectResourceIndex), kFormation[i].place,
		         kStout * kFormation[i].length, isEnemy ? kEnemyTint : kOwnTint);
}

// Seen from ahead a ship is hard to know, so she keeps her side to the camera and only leans to her course.
void MapModel::Face(Vec3 direction)
{
	const Vec3 course = Normalise(direction);
	const bool isEastward = std::abs(course.x) > 0.1f ? course.x > 0 : std::abs(m_Course) < 90;
	m_Course = std::atan2(kLean * course.y, isEastward ? 1.f : -1.f) * kRadToDeg;
}

void MapModel::OnStep()
{
	if(DeltaAngle(m_Heading, m_Course) != 0)
		SetHeading(MoveTowardsAngle(m_Heading, m_Course, kTurnRate * World::Get().Clock.Delta()));
}

void MapModel::SetHeading(float degrees)
{
	m_Heading = degrees;
	GetObject().SetLocalEuler({0, 90 - degrees, 0});
}

} // namespace Hexmarch
