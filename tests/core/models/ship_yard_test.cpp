#include "core/models/ship_yard.h"

#include <gtest/gtest.h>

#include "core/models/flags.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"

namespace {

// The whole navy list, built once.
struct ShipYard : testing::Test {
	static inline std::vector<std::pair<ShipPlan, ModelNode>> fleet;
	static void SetUpTestSuite()
	{
		Part looks;
		ReadParts(ReadResource("models/looks.xml"), "looks.xml", looks);
		for(const ShipPlan &plan : FromJson<std::vector<ShipPlan>>(ReadResource("ships.json"), "ships.json"))
			fleet.emplace_back(plan, BuildShip(plan, looks));
	}
	static void TearDownTestSuite() { fleet.clear(); }
};

int CountMounts(const ModelNode &ship, std::string_view group, const std::string &name)
{
	int count = 0;
	for(const ModelNode &node : ship.children)
		if(node.name.starts_with(group))
			for(const ModelNode &mount : node.children)
				count += mount.name == name && mount.Find("Pos_Gunfire");
	return count;
}

// Tells what lies inside a ship's body.
class Solid {
public:
	explicit Solid(const Shape &body) : m_Body(body)
	{
		for(size_t i = 0; i < body.triangles.size(); i += 3) {
			const float a = Corner(i).z, b = Corner(i + 1).z, c = Corner(i + 2).z;
			for(int slice = int(std::floor(std::min({a, b, c}))); slice <= int(std::floor(std::max({a, b, c}))); slice++)
				m_Slices[slice].push_back(i);
		}
	}

	// Masts, staffs and stays are thinner than this, and no obstacle.
	static constexpr float kPole = 1.6f;
	bool IsStout(Vec3 point) const
	{
		return Holds(point) && (Holds(point + Vec3(kPole, 0, 0)) || Holds(point - Vec3(kPole, 0, 0)) ||
		                        Holds(point + Vec3(0, 0, kPole)) || Holds(point - Vec3(0, 0, kPole)));
	}

	// Seen from either side, more walls lead in than out again on the way to the point.
	bool Holds(Vec3 point) const
	{
		const auto slice = m_Slices.find(int(std::floor(point.z)));
		if(slice == m_Slices.end())
			return false;
		int left = 0, right = 0;
		for(size_t i : slice->second) {
			const Vec3 a = Corner(i) - point, b = Corner(i + 1) - point, c = Corner(i + 2) - point;
			const float u = b.y * c.z - b.z * c.y, v = c.y * a.z - c.z * a.y, w = a.y * b.z - a.z * b.y;
			if(!(u > 0 && v > 0 && w > 0) && !(u < 0 && v < 0 && w < 0))
				continue;
			const int facing = u > 0 ? 1 : -1;
			(a.x * u + b.x * v + c.x * w) / (u + v + w) > 0 ? right += facing : left -= facing;
		}
		return left > 0 && right > 0;
	}

private:
	Vec3 Corner(size_t i) const { return m_Body.vertices[m_Body.triangles[i]].position; }

	const Shape &m_Body;
	std::map<int, std::vector<size_t>> m_Slices; // the triangles in each metre of her length
};

// Guns and torpedo tubes, or the groups of one kind; light guns stand anywhere.
std::vector<const ModelNode *> MountsOf(const ModelNode &ship, std::string_view kind = "")
{
	std::vector<const ModelNode *> mounts;
	for(const ModelNode &group : ship.children)
		for(const ModelNode &mount : group.children)
			if(mount.shape && mount.Find("Pos_Gunfire") && group.name != "Light" && group.name.starts_with(kind))
				mounts.push_back(&mount);
	return mounts;
}

// Places along the barrels or tubes of a mount, as far as the muzzles.
std::vector<Vec3> AlongBarrels(const ModelNode &mount, float step = 0.5f)
{
	const float muzzle = mount.Find("Pos_Gunfire")->position.z;
	Vec3 low(1e9f), high(-1e9f);
	for(const ShapeVertex &vertex : mount.shape->vertices)
		if(vertex.position.z > muzzle - 0.1f) {
			low = glm::min(low, vertex.position);
			high = glm::max(high, vertex.position);
		}
	// Tubes reach as far back as ahead; guns in casemates begin in the ship's side.
	constexpr float kCasemate = 2.5f;
	const float from = mount.name.starts_with("Torpedo") ? -muzzle : mount.name.starts_with("Sub") ? kCasemate : 0;
	std::vector<Vec3> places;
	for(float along = from; along <= muzzle; along += step)
		for(float across = 0; across <= 1; across += 0.125f)
			places.emplace_back(mount.GetMatrix() * Vec4(Lerp(low.x, high.x, across), low.y, along, 1));
	return places;
}

// Places in the upper half of a gun's house or shield, which has no floor.
std::vector<Vec3> InHouse(const ModelNode &gun)
{
	Vec3 low, high;
	gun.shape->GetBounds(low, high);
	const float width = high.x - low.x;
	std::vector<Vec3> places;
	for(float across = -0.4f; across < 0.45f; across += 0.1f)
		for(float along = -0.45f; along < 0.5f; along += 0.1f)
			places.emplace_back(gun.GetMatrix() * Vec4(across * width, high.y * 0.6f, along * width, 1));
	return places;
}

// Where the game hangs the pieces of a flag on a ship, and how it turns them there.
Mat4 OnMount(const ModelNode &ship, const std::string &mount, size_t piece)
{
	ModelNode pose;
	pose.rotation = glm::angleAxis(90 * kDegToRad, kRight);
	pose.scale = {1, 2, 1};
	const ModelNode &holder = *ship.Find(mount);
	return holder.GetMatrix() * holder.Find("Pos" + std::to_string(piece + 1))->GetMatrix() * pose.GetMatrix();
}

// Corners and middles of all signal flags of a set.
std::vector<Vec3> Hoist(const ModelNode &ship, const std::string &set)
{
	std::vector<Vec3> places;
	const ModelNode signals = BuildFlag(set);
	for(size_t i = 0; i < signals.children.size(); i++) {
		const Mat4 place = OnMount(ship, "Signal", i);
		for(const ModelNode &flag : signals.children[i].children) {
			Vec3 low, high;
			flag.shape->GetBounds(low, high);
			for(const Vec2 at : {Vec2(0, 0), {0, 1}, {1, 0}, {1, 1}, {0.5f, 0.5f}})
				places.emplace_back(place * flag.GetMatrix() * Vec4(0, high.y * at.x, high.z * at.y, 1));
		}
	}
	return places;
}

// Where its barrels pass when it turns, and the gun itself.
bool Sweeps(const ModelNode &mount, Vec3 point)
{
	Vec3 low, high;
	mount.shape->GetBounds(low, high);
	const Vec3 from = point - mount.position;
	return from.y > 0 && from.y < high.y && glm::length(Vec2(from.x, from.z)) < mount.Find("Pos_Gunfire")->position.z;
}

} // namespace

// The battle arms a ship from these nodes: one too few is a gun that never fires.
TEST_F(ShipYard, EveryMountOfAPlanStandsInTheModel)
{
	for(const auto &[plan, ship] : fleet) {
		SCOPED_TRACE(plan.Model());
		std::map<std::pair<std::string, std::string>, int> wanted;
		for(const MountPlan &mount : plan.Main)
			wanted[{"Main", MainMountName(mount)}] += mount.Count();
		for(size_t i = 0; i < plan.Second.size(); i++)
			wanted[{"Sub", SecondMountName(i)}] += plan.Second[i].Count();
		for(const MountPlan &mount : plan.Torpedo)
			wanted[{"Tor", TorpedoMountName(mount)}] += mount.Count();
		for(const auto &[mount, count] : wanted)
			EXPECT_EQ(CountMounts(ship, mount.first, mount.second), count) << mount.second;
	}
}

// Hit volumes, the camera's distance and the fleet's spacing are taken from the body's box.
TEST_F(ShipYard, BodiesAreSoundAndKeepThePlansSize)
{
	for(const auto &[plan, ship] : fleet) {
		SCOPED_TRACE(plan.Model());
		for(const Ref<const Shape> &shape : {ship.shape, ship.coarse}) {
			Vec3 min, max;
			shape->GetBounds(min, max);
			EXPECT_NEAR(max.z - min.z, plan.Length, plan.Length * 0.04f);
			EXPECT_NEAR(min.z + max.z, 0, plan.Length * 0.05f);
			EXPECT_LT(max.x - min.x, plan.Beam * (plan.Type == "CV" ? 1.6f : 1.2f));
			for(const ShapeVertex &vertex : shape->vertices)
				ASSERT_TRUE(std::isfinite(vertex.position.y) && std::isfinite(vertex.normal.y));
		}
		EXPECT_LT(ship.coarse->triangles.size(), ship.shape->triangles.size() + 1);
	}
}

TEST_F(ShipYard, ShipsCarryWhatTheGameLooksFor)
{
	for(const auto &[plan, ship] : fleet) {
		SCOPED_TRACE(plan.Model());
		for(const char *path : {"Pos_WakeF", "Pos_WakeB", "Signal/Pos4", "Flag/Pos1", "Shafts/Shafts_1", "Decal/0"})
			EXPECT_TRUE(ship.Find(path)) << path;
		int smoke = 0, views = 0;
		for(const ModelNode &node : ship.children) {
			smoke += node.name.starts_with("Pos_Smoke");
			views += node.tag == "MainCamera";
		}
		EXPECT_GE(views, 1);
		EXPECT_GE(smoke, plan.Funnels.empty() ? 0 : 1);
		if(plan.Type != "CV")
			continue;
		for(const char *path : {"Pos_TakeOff", "Pos_Landing", "DeckPlanes/Pos_F", "DeckPlanes/Pos_T"})
			EXPECT_TRUE(ship.Find(path)) << path;
	}
}

// Ahead of it the bow wave would run before the ship.
TEST_F(ShipYard, TheBowWaveBeginsWhereTheStemMeetsTheWater)
{
	for(const auto &[plan, ship] : fleet) {
		float stem = -plan.Length;
		const std::vector<uint32_t> &corners = ship.shape->triangles;
		for(size_t i = 0; i < corners.size(); i++) {
			const Vec3 a = ship.shape->vertices[corners[i]].position;
			const Vec3 b = ship.shape->vertices[corners[i % 3 == 2 ? i - 2 : i + 1]].position;
			if(a.y > 0 && b.y <= 0)
				stem = std::max(stem, Lerp(a, b, a.y / (a.y - b.y)).z);
		}
		EXPECT_NEAR(ship.Find("Pos_WakeF")->position.z, stem, 1) << plan.Model();
	}
}

// What hangs over the edge of a deck is no burnt plating.
TEST_F(ShipYard, ScorchesLieOnTheShipAndCoverMuchOfHer)
{
	constexpr float kAbove = 0.5f;
	for(const auto &[plan, ship] : fleet) {
		SCOPED_TRACE(plan.Model());
		Vec3 least, most;
		ship.shape->GetBounds(least, most);
		float burnt = 0;
		for(const ModelNode &scorch : ship.Find("Decal")->children) {
			ASSERT_FALSE(scorch.shape->IsEmpty()) << scorch.name;
			Vec3 min, max;
			scorch.shape->GetBounds(min, max);
			for(int axis = 0; axis < 3; axis++)
				EXPECT_TRUE(min[axis] > least[axis] - kAbove && max[axis] < most[axis] + kAbove) << scorch.name;
			burnt += max.z - min.z;
		}
		EXPECT_GT(burnt, plan.Length * 0.4f);
	}
}

TEST_F(ShipYard, EveryPropellerHasAShaftIntoTheHull)
{
	for(const auto &[plan, ship] : fleet) {
		SCOPED_TRACE(plan.Model());
		const Solid body(*ship.shape);
		for(const ModelNode &screw : ship.Find("Shafts")->children) {
			// A little beside the shaft's axis, where no two of its faces meet.
			Vec3 point = screw.position + Vec3(0.01f, 0.02f, 0.3f);
			while(body.Holds(point) && !body.IsStout(point))
				point.z += 0.3f;
			EXPECT_TRUE(body.IsStout(point)) << screw.name << " " << point.z - screw.position.z;
		}
	}
}

// Guns at rest point over a free deck, and so do torpedo tubes.
TEST_F(ShipYard, NoBarrelOrTubeRunsIntoHerBodyOrAnotherMount)
{
	std::map<const Shape *, Solid> solids; // ships of a navy share their guns
	auto isInside = [&](const Vec3 &point, const ModelNode &node, const Mat4 &place) {
		return solids.try_emplace(node.shape.get(), *node.shape).first->second.IsStout(glm::inverse(place) * Vec4(point, 1));
	};
	for(const auto &[plan, ship] : fleet) {
		const std::vector<const ModelNode *> mounts = MountsOf(ship);
		for(const ModelNode *mount : mounts) {
			std::string obstacle;
			for(const Vec3 &point : AlongBarrels(*mount)) {
				if(isInside(point, ship, Mat4(1)))
					obstacle = "her body";
				for(const ModelNode *other : mounts)
					if(other != mount && isInside(point, *other, other->GetMatrix()))
						obstacle = other->name;
			}
			EXPECT_EQ(obstacle, "") << plan.Model() << ": " << mount->name << " at " << 0.5f - mount->position.z / plan.Length;
		}
	}
}

TEST_F(ShipYard, NoGunHouseStandsHalfInTheBridge)
{
	for(const auto &[plan, ship] : fleet) {
		const Solid body(*ship.shape);
		for(const ModelNode *gun : MountsOf(ship, "Main")) {
			const bool isFree = std::ranges::none_of(InHouse(*gun), [&](Vec3 point) { return body.Holds(point); });
			EXPECT_TRUE(isFree) << plan.Model() << ": " << gun->name << " at " << 0.5f - gun->position.z / plan.Length;
		}
	}
}

// They are thinner than what the tests above look for.
TEST_F(ShipYard, NoMastStandsInATubeABarrelOrTheMouthOfAFunnel)
{
	constexpr Vec3 kBeside{0.01f, 0, 0.02f}; // a mast's axis, where its faces meet
	constexpr float kNear = 0.6f, kAboveMouth = 3, kHalfMouth = 1.5f;
	for(const auto &[plan, ship] : fleet) {
		SCOPED_TRACE(plan.Model());
		const Solid body(*ship.shape);
		auto isInMast = [&](Vec3 point) {
			return body.Holds(point + kBeside) && std::ranges::any_of(plan.Masts, [&](float mast) {
				       return std::abs(point.z - plan.Length * (0.5f - mast)) < kNear;
			       });
		};
		for(const ModelNode *mount : MountsOf(ship))
			EXPECT_TRUE(std::ranges::none_of(AlongBarrels(*mount, 0.1f), isInMast)) << mount->name;
		for(const ModelNode &funnel : ship.children)
			for(float along = -kHalfMouth; along < kHalfMouth && funnel.name.starts_with("Pos_Smoke"); along += 0.1f)
				EXPECT_FALSE(body.Holds(funnel.position + kBeside + Vec3(0, kAboveMouth, along)));
	}
}

// A carrier's fly beside her island, or down her sides, and not over the middle of the flight deck.
TEST_F(ShipYard, SignalsFlyClearOfTheShipWhereTheyCanBeRead)
{
	constexpr float kReadable = 0.5f, kBeside = 4;
	for(const auto &[plan, ship] : fleet) {
		SCOPED_TRACE(plan.Model());
		EXPECT_GE(ship.Find("Signal")->scale.y, kReadable);
		Shape whole;
		ship.Flatten(whole);
		const Solid solid(whole);
		auto isBeside = [&](Vec3 point) {
			return solid.Holds(point - Vec3(kBeside, 0, 0)) || solid.Holds(point + Vec3(kBeside, 0, 0));
		};
		for(const char *set : {"Signal_02", "Signal_03"}) {
			const std::vector<Vec3> flags = Hoist(ship, set);
			EXPECT_TRUE(std::ranges::none_of(flags, [&](Vec3 point) { return point.y < 1 || solid.Holds(point); })) << set;
			for(const ModelNode *mount : MountsOf(ship))
				EXPECT_TRUE(std::ranges::none_of(flags, [&](Vec3 point) { return Sweeps(*mount, point); })) << mount->name;
			EXPECT_TRUE(plan.Type != "CV" || std::ranges::count_if(flags, isBeside) * 3 > std::ssize(flags)) << set;
		}
	}
}

TEST_F(ShipYard, NoCraneReachesThroughTheEnsign)
{
	constexpr float kOffStaff = 0.1f;
	const ModelNode flag = BuildFlag("Flag_us");
	const Shape &cloth = *flag.Find("Ensign/Low/Flag")->shape;
	for(const auto &[plan, ship] : fleet) {
		const Solid body(*ship.shape);
		const Mat4 place = OnMount(ship, "Flag", 0);
		EXPECT_TRUE(std::ranges::none_of(cloth.vertices, [&](const ShapeVertex &corner) {
			return corner.uv.x > kOffStaff && body.Holds(place * Vec4(corner.position, 1));
		})) << plan.Model();
	}
}

// Like a misspelt name, which nobody asks for.
TEST_F(ShipYard, FormsAndFittingsThatThereAreNotAreFound)
{
	const auto iowa = std::ranges::find(fleet, "Iowa", [](const auto &entry) { return entry.first.Name; });
	ASSERT_NE(iowa, fleet.end());
	Part looks;
	ASSERT_TRUE(
	        ReadParts(R"(<looks><look ship="Iowa" mast="lattise" bow="clipper" tower="colunm"><carne at=".9"/></look></looks>)",
	                  "looks.xml", looks));
	BuildShip(iowa->first, looks);
	std::vector<std::string> misspelt;
	looks.ListMisspelt(misspelt);
	EXPECT_EQ(misspelt, (std::vector<std::string>{"look mast=lattise", "look tower=colunm", "carne"}));
}
