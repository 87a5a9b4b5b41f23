/*
 * Solves rays and point tests for boxes, balls, capsules and meshes, and builds the matching
 * Bullet solids for sweeps and contacts. Make picks the kind from a measure; Place must then run
 * before anything else is asked, since it works out the world values that the other methods read.
 * Meets changes the hit only when it finds one nearer than hit.fraction, so one hit can be passed
 * from shape to shape. Meshes take their faces from a search tree that shapes of equal meshes
 * share.
 */
#include "engine/physics/shape.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>

#include <unordered_map>

#include "engine/physics/bullet.h"

namespace engine::detail {
namespace {

// Where a ray of unit direction enters a ball; negative when it doesn't, or starts inside.
float EnterSphere(Vec3 from, Vec3 direction, Vec3 center, float radius)
{
	// Solves the quadratic for the nearer crossing. From 0 toward a ball of radius 2 centred 10
	// ahead: along is -10, outside 96, root 4, and the result 10 - 2 = 8. With the ball behind,
	// along is +10 and the result -12, which callers take as a miss.
	Vec3 offset = from - center;
	float along = glm::dot(offset, direction);
	float outside = glm::dot(offset, offset) - radius * radius;
	float root = along * along - outside;
	return outside <= 0 || root < 0 ? -1 : -along - std::sqrt(root);
}

class BoxShape : public Shape {
	void Place(const Pose &pose) override
	{
		// Maps the cube from -1 to 1 onto the box, hence the half size; the inverse lets Meets and
		// Contains work on that cube.
		m_ToWorld = pose.matrix * glm::translate(Mat4(1), measure.center) * glm::scale(Mat4(1), measure.size * 0.5f);
		m_ToUnit = glm::inverse(m_ToWorld);
		m_Rotation = pose.rotation;
		m_HalfSize = glm::abs(measure.size * pose.scale) * 0.5f;
	}

	Bounds GetBounds() const override { return Bounds{kZero, kOne}.Transformed(m_ToWorld); }

	// In the space in which the box reaches from -1 to 1 on each axis.
	bool Meets(Vec3 from, Vec3 way, ShapeHit &hit) const override
	{
		Vec3 start = m_ToUnit * Vec4(from, 1), step = m_ToUnit * Vec4(way, 0);
		// Cuts the way with the pair of faces on each axis: enter is the latest entry, leave the
		// earliest exit, and the box is met only while enter comes no later than leave. Starting
		// at x = -3 with a step of 8, the way enters at 2/8 = 0.25 and leaves at 4/8 = 0.5. As
		// leave begins at hit.fraction, a farther box is refused.
		float enter = -1, leave = hit.fraction;
		int side = -1;
		for(int axis = 0; axis < 3; axis++) {
			// A way parallel to these faces never crosses them: it must already run between them,
			// and there is nothing to divide by.
			if(step[axis] == 0) {
				if(std::abs(start[axis]) > 1)
					return false;
				continue;
			}
			float toward = step[axis] > 0 ? -1.f : 1.f;
			float near = (toward - start[axis]) / step[axis], far = (-toward - start[axis]) / step[axis];
			if(near > enter) {
				enter = near;
				side = axis;
			}
			leave = std::min(leave, far);
			if(!(enter <= leave))
				return false;
		}
		// An entry behind the start means that the way begins inside the box or past it.
		if(side < 0 || enter < 0)
			return false;
		hit.fraction = enter;
		Vec3 normal{0};
		normal[side] = step[side] > 0 ? -1.f : 1.f;
		// The transposed inverse keeps the normal square to the face under uneven scale; the
		// matrix itself would tilt it.
		hit.normal = Normalise(glm::transpose(glm::mat3(m_ToUnit)) * normal);
		return true;
	}

	bool Contains(Vec3 point) const override
	{
		return glm::all(glm::lessThanEqual(glm::abs(Vec3(m_ToUnit * Vec4(point, 1))), kOne));
	}

	std::unique_ptr<btCollisionShape> MakeSolid(btTransform &place) const override
	{
		// The last column of the matrix is the centre of the box in the world. The transform holds
		// no scale, so that is already in m_HalfSize.
		place = ToBullet(m_ToWorld[3], m_Rotation);
		return std::make_unique<btBoxShape>(ToBullet(m_HalfSize));
	}

	Mat4 m_ToWorld{1}, m_ToUnit{1};
	Quat m_Rotation{1, 0, 0, 0};
	Vec3 m_HalfSize{0};
};

class SphereShape : public Shape {
	void Place(const Pose &pose) override
	{
		m_Center = pose.matrix * Vec4(measure.center, 1);
		Vec3 scale = glm::abs(pose.scale);
		// A ball stays a ball under uneven scale and takes the greatest: radius 2 at scale (1, 2,
		// 3) becomes 6.
		m_Radius = measure.size.x * std::max({scale.x, scale.y, scale.z});
	}
	Bounds GetBounds() const override { return {m_Center, Vec3(m_Radius)}; }
	bool Meets(Vec3 from, Vec3 way, ShapeHit &hit) const override
	{
		float length = glm::length(way);
		Vec3 direction = way / length;
		float distance = EnterSphere(from, direction, m_Center, m_Radius);
		// Distances here are lengths, so the fraction is multiplied by the length of the way
		// first. The negated test also refuses a distance that is not a number.
		if(!(distance >= 0 && distance <= hit.fraction * length))
			return false;
		hit.fraction = distance / length;
		hit.normal = Normalise(from + direction * distance - m_Center);
		return true;
	}
	bool Contains(Vec3 point) const override { return glm::distance(point, m_Center) <= m_Radius; }
	std::unique_ptr<btCollisionShape> MakeSolid(btTransform &place) const override
	{
		place = ToBullet(m_Center, {1, 0, 0, 0});
		return std::make_unique<btSphereShape>(m_Radius);
	}

	Vec3 m_Center{0};
	float m_Radius = 0;
};

// All points within a radius of the line between two ends.
class CapsuleShape : public Shape {
	void Place(const Pose &pose) override
	{
		int axis = measure.axis;
		Vec3 scale = glm::abs(pose.scale);
		// The remainders pick the two axes across the line: for axis 1 they are 2 and 0. The
		// greater scale keeps the section round.
		m_Radius = measure.size.x * std::max(scale[(axis + 1) % 3], scale[(axis + 2) % 3]);
		// The height includes the round ends: height 10 and radius 2 leave a half line of 3. A
		// height below twice the radius gives 0, which is a ball.
		m_HalfLine = std::max(0.f, measure.size.y * 0.5f * scale[axis] - m_Radius);
		Vec3 along{0};
		along[axis] = 1;
		m_Center = pose.matrix * Vec4(measure.center, 1);
		m_Along = pose.rotation * along;
	}
	Bounds GetBounds() const override { return {m_Center, glm::abs(m_Along) * m_HalfLine + m_Radius}; }

	bool Meets(Vec3 from, Vec3 way, ShapeHit &hit) const override
	{
		// Enter relies on a start outside. From the middle of a capsule along its axis it would
		// find the ball at the end and report an entry from within.
		if(Contains(from))
			return false;
		float length = glm::length(way);
		Vec3 direction = way / length;
		float distance = Enter(from, direction);
		if(!(distance >= 0 && distance <= hit.fraction * length))
			return false;
		hit.fraction = distance / length;
		Vec3 point = from + direction * distance;
		hit.normal = Normalise(point - NearestOnLine(point));
		return true;
	}

	float Enter(Vec3 from, Vec3 direction) const
	{
		// The round side: a circle in the plane across the axis.
		Vec3 offset = from - m_Center;
		// Splits start and direction into a part along the axis and a part across it; the side is
		// then a circle of m_Radius in the across part alone.
		float start = glm::dot(offset, m_Along), slope = glm::dot(direction, m_Along);
		Vec3 across = offset - m_Along * start, step = direction - m_Along * slope;
		float a = glm::dot(step, step), b = glm::dot(across, step), c = glm::dot(across, across) - m_Radius * m_Radius;
		// For a unit direction a is near 0 when the ray runs along the axis, and dividing by it
		// would be useless. Such a ray misses if it starts outside the radius; otherwise it can
		// still meet an end.
		if(a > 1e-8f) {
			float root = b * b - a * c;
			// Missing the endless cylinder means missing the ends too, since they lie within it.
			if(root < 0)
				return -1;
			float distance = (-b - std::sqrt(root)) / a;
			// The side counts only between the two ends of the line; an entry beyond them is left
			// to the balls.
			if(std::abs(start + slope * distance) <= m_HalfLine)
				return distance;
		} else if(c > 0)
			return -1;
		// Else it can only come in through the end that it looks at.
		float one = EnterSphere(from, direction, m_Center + m_Along * m_HalfLine, m_Radius);
		float other = EnterSphere(from, direction, m_Center - m_Along * m_HalfLine, m_Radius);
		return one < 0 ? other : other < 0 ? one : std::min(one, other);
	}

	Vec3 NearestOnLine(Vec3 point) const
	{
		return m_Center + m_Along * std::clamp(glm::dot(point - m_Center, m_Along), -m_HalfLine, m_HalfLine);
	}
	bool Contains(Vec3 point) const override { return glm::distance(point, NearestOnLine(point)) <= m_Radius; }
	std::unique_ptr<btCollisionShape> MakeSolid(btTransform &place) const override
	{
		// Bullet's capsule stands along y and takes the length between the centres of its ends,
		// not the whole height.
		place = ToBullet(m_Center, FromToRotation(kUp, m_Along));
		return std::make_unique<btCapsuleShape>(m_Radius, m_HalfLine * 2);
	}

	Vec3 m_Center{0}, m_Along{0, 1, 0};
	float m_Radius = 0, m_HalfLine = 0;
};

// --- Meshes.

// The search tree over a mesh's faces. Islands and their copies share one.
class FaceTree {
public:
	// Copies points and indices, because Bullet keeps pointers into these arrays rather than the
	// data; they must not change or move while the tree lives. The mesh needs at least one vertex.
	explicit FaceTree(const Mesh &mesh) : m_Indices(mesh.triangles.begin(), mesh.triangles.end())
	{
		m_Points.reserve(mesh.vertices.size());
		for(const Vertex &vertex : mesh.vertices)
			m_Points.push_back(vertex.position);
		m_Array = btTriangleIndexVertexArray(int(m_Indices.size() / 3), m_Indices.data(), 3 * sizeof(int), int(m_Points.size()),
		                                     &m_Points[0].x, sizeof(Vec3));
		m_Tree = std::make_unique<btBvhTriangleMeshShape>(&m_Array, true);
	}

	static std::shared_ptr<FaceTree> Of(const Mesh &mesh)
	{
		// Weak entries keep no tree alive: once the last owner is gone, lock gives null and the
		// tree is built again.
		static std::unordered_map<size_t, std::weak_ptr<FaceTree>> known;
		std::weak_ptr<FaceTree> &place = known[HashOf(mesh)];
		std::shared_ptr<FaceTree> tree = place.lock();
		if(tree)
			return tree;
		// The latest outlive their scene: the next battle of a sortie has the same islands.
		static std::array<std::shared_ptr<FaceTree>, 16> latest;
		static size_t made = 0;
		// The ring holds 16 trees; the 17th takes the place of the first, which then lives only as
		// long as some shape uses it.
		place = latest[made++ % latest.size()] = tree = std::make_shared<FaceTree>(mesh);
		return tree;
	}

	btBvhTriangleMeshShape &Tree() { return *m_Tree; }

private:
	static size_t HashOf(const Mesh &mesh)
	{
		// Mixes the exact bits of positions and indices in order, so the same faces listed in
		// another order get another key.
		size_t hash = mesh.vertices.size();
		auto mix = [&hash](uint32_t value) { hash = (hash ^ value) * 0x100000001b3u; };
		for(const Vertex &vertex : mesh.vertices)
			for(int axis = 0; axis < 3; axis++)
				mix(std::bit_cast<uint32_t>(vertex.position[axis]));
		for(uint32_t index : mesh.triangles)
			mix(index);
		return hash;
	}

	// Declared before the array and the tree that point into them, so that they are destroyed
	// after both.
	std::vector<Vec3> m_Points;
	std::vector<int> m_Indices;
	btTriangleIndexVertexArray m_Array;
	std::unique_ptr<btBvhTriangleMeshShape> m_Tree;
};

// Tests the faces that the tree offers in mesh space. It either keeps the nearest front face or,
// when counting, the number of faces crossed.
struct FaceRay : btTriangleCallback {
	Vec3 from, way;
	float fraction = 1;
	Vec3 normal{0};
	bool counting = false; // all faces on the way, front and back, instead of the nearest front
	int crossings = 0;

	void processTriangle(btVector3 *corners, int, int) override
	{
		Vec3 a = FromBullet(corners[0]), b = FromBullet(corners[1]), c = FromBullet(corners[2]);
		Vec3 face = glm::cross(b - a, c - a);
		// Negative when the way runs against the face's normal, that is, into its front. Zero
		// means a parallel way or a face without area.
		float facing = glm::dot(face, way);
		if(facing == 0)
			return;
		// A fraction of the way, not a length: a plane 5 ahead on a way of 20 gives 0.25.
		float distance = glm::dot(face, a - from) / facing;
		Vec3 point = from + way * distance - a;
		// Inside, when the point lies on the same side of all three edges.
		float u = glm::dot(glm::cross(b - a, point), face), v = glm::dot(glm::cross(c - b, point - (b - a)), face),
		      w = glm::dot(glm::cross(a - c, point - (c - a)), face);
		if(distance < 0 || distance > fraction || u < 0 || v < 0 || w < 0)
			return;
		crossings++;
		// Back faces are passed over, so a ray that starts inside a closed mesh leaves it without
		// a hit.
		if(counting || facing > 0)
			return;
		fraction = distance;
		normal = face;
	}
};

class FaceShape : public Shape {
public:
	explicit FaceShape(const Mesh &mesh) : m_Faces(FaceTree::Of(mesh)), m_Bounds(mesh.GetBounds()) {}

private:
	void Place(const Pose &pose) override
	{
		m_ToWorld = pose.matrix * glm::translate(Mat4(1), measure.center);
		m_ToMesh = glm::inverse(m_ToWorld);
		m_Rotation = pose.rotation;
		m_Scale = pose.scale;
	}
	Bounds GetBounds() const override { return m_Bounds.Transformed(m_ToWorld); }

	FaceRay Cast(Vec3 from, Vec3 way, bool counting) const
	{
		// Both ends of the way go through the same matrix, so a fraction found in mesh space holds
		// in the world as well.
		FaceRay ray;
		ray.counting = counting;
		ray.from = m_ToMesh * Vec4(from, 1);
		ray.way = m_ToMesh * Vec4(way, 0);
		m_Faces->Tree().performRaycast(&ray, ToBullet(ray.from), ToBullet(ray.from + ray.way));
		return ray;
	}

	bool Meets(Vec3 from, Vec3 way, ShapeHit &hit) const override
	{
		// The way is cut to the part still open, so the result is a fraction of that part: 0.5
		// open and a face at 0.4 of it give 0.2. A normal still zero means that no face was met.
		FaceRay ray = Cast(from, way * hit.fraction, false);
		if(ray.normal == kZero)
			return false;
		hit.fraction *= ray.fraction;
		hit.normal = Normalise(glm::transpose(glm::mat3(m_ToMesh)) * ray.normal);
		return true;
	}

	// A closed mesh holds a point when the way out of it crosses an odd number of faces.
	bool Contains(Vec3 point) const override
	{
		Bounds bounds = GetBounds();
		if(!bounds.Contains(point))
			return false;
		// The way ends 1 above the top of the bounds, surely outside: from height 10 under a top
		// of 30 it is 21 long.
		FaceRay ray = Cast(point, kUp * (bounds.Max().y - point.y + 1), true);
		return ray.crossings % 2 == 1;
	}

	std::unique_ptr<btCollisionShape> MakeSolid(btTransform &place) const override
	{
		place = ToBullet(m_ToWorld[3], m_Rotation);
		// The solid only points to the shared tree and adds the scale, so it must not outlive this
		// shape's hold on m_Faces.
		return std::make_unique<btScaledBvhTriangleMeshShape>(&m_Faces->Tree(), ToBullet(m_Scale));
	}

	std::shared_ptr<FaceTree> m_Faces;
	Bounds m_Bounds;
	Mat4 m_ToWorld{1}, m_ToMesh{1};
	Quat m_Rotation{1, 0, 0, 0};
	Vec3 m_Scale{1};
};

} // namespace

std::unique_ptr<Shape> Shape::Make(const Measure &measure)
{
	std::unique_ptr<Shape> shape;
	switch(measure.kind) {
	case Measure::Box:
		shape = std::make_unique<BoxShape>();
		break;
	case Measure::Sphere:
		shape = std::make_unique<SphereShape>();
		break;
	case Measure::Capsule:
		shape = std::make_unique<CapsuleShape>();
		break;
	case Measure::Faces:
		// Without faces there is no shape; callers have to expect null.
		if(!measure.mesh || measure.mesh->triangles.empty())
			return nullptr;
		shape = std::make_unique<FaceShape>(*measure.mesh);
	}
	shape->measure = measure;
	return shape;
}

} // namespace engine::detail
