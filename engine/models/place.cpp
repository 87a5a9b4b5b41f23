/*
 * Turns a tree of Parts into ModelNodes. BuildParts walks the parts with a running transform and
 * hands each one that is drawn to BuildPart, which adds its faces to the one shape of the node.
 * The shape builder carries state between these methods: its Place is set before each such part,
 * and its Colour is what the helpers start from and then change. A <node> gets a PlaceBuilder of
 * its own, so its faces stay in its own space. Pools of lamplight are gathered apart and become a
 * child with another material.
 */
#include "engine/models/place.h"

#include <map>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/log.h"
#include "engine/models/fittings.h"
#include "engine/models/island.h"

namespace engine {

namespace {

// Alpha means glow in these colours, not opacity: 0 does not shine, and the mesh gets 1 minus this
// value.
constexpr Color kWindow{0.13f, 0.17f, 0.22f, 0.95f};
constexpr Color kPaneFrame{0.8f, 0.78f, 0.72f, 0};
constexpr Color kLampLight{1, 0.66f, 0.3f, 0.45f};

// One builder makes one node: Build takes the gathered shape and moves the gleams out at its end,
// so it is called once for each builder.
class PlaceBuilder {
public:
	explicit PlaceBuilder(PartFinder find) : m_Find(find) {}
	ModelNode Build(const Part &model);

private:
	void BuildParts(const std::vector<Part> &parts, ModelNode &node, const Mat4 &place);
	void BuildPart(const Part &part, ModelNode &node);
	void BuildNode(const Part &part, ModelNode &node, const Mat4 &place);
	void BuildHouse(const Part &part);
	void BuildRoof(const Part &part, Vec3 size);
	void BuildWindows(Vec3 size, int storeys, float spacing);
	void BuildGantry(const Part &part);
	void BuildFence(const Part &part);
	void BuildWood(const Part &part);
	void BuildTank(float radius, float high);
	void BuildChimney(const Part &part, ModelNode &node, float radius, float high);
	void BuildLamp(float high);
	void AddGun(const Part &part, ModelNode &node);
	void AddGleam(Vec2 size);
	Paint Paints(const Part &part) const;
	// `fallback` has to be a name in the palette: it serves both when the word is absent and when
	// its value is no known colour.
	Color ColourOf(const Part &part, std::string_view name, const char *fallback) const
	{
		return PaletteColour(part.Text(name, fallback), PaletteColour(fallback, {}));
	}
	// Fewer than three numbers count as none, so a size is taken whole or not at all.
	Vec3 Size(const Part &part, Vec3 fallback) const
	{
		std::vector<float> numbers = part.Numbers("size");
		return numbers.size() < 3 ? fallback : Vec3(numbers[0], numbers[1], numbers[2]);
	}

	PartFinder m_Find;
	ShapeBuilder m_Builder;
	Shape m_Gleams; // what lamps light at night
};

// Two numbers are x and z on the ground: "-12 4" gives (-12, 0, 4). One number or none gives zero.
Vec3 ReadPoint(const Part &part, std::string_view name)
{
	std::vector<float> numbers = part.Numbers(name);
	if(numbers.size() == 2)
		return {numbers[0], 0, numbers[1]};
	return numbers.size() < 3 ? kZero : Vec3(numbers[0], numbers[1], numbers[2]);
}

// A point is scaled first, then turned, then moved. The scale is the same on all axes, and
// BuildNode relies on that when it takes the matrix apart.
Mat4 PlaceOf(const Part &part)
{
	Mat4 place = glm::rotate(glm::translate(Mat4(1), ReadPoint(part, "at")), part.Number("yaw") * kDegToRad, kUp);
	return glm::scale(place, Vec3(part.Number("scale", 1)));
}

// Alpha stays as it is, so a darker shade glows as much as the colour it came from.
Color Darker(Color colour, float share) { return {colour.r * share, colour.g * share, colour.b * share, colour.a}; }

ModelNode PlaceBuilder::Build(const Part &model)
{
	ModelNode root;
	BuildParts(model.parts, root, Mat4(1));
	root.shape = std::make_shared<Shape>(m_Builder.Take());
	if(!m_Gleams.IsEmpty()) {
		ModelNode &gleams = root.Add("Gleams");
		gleams.shape = std::make_shared<Shape>(std::move(m_Gleams));
		gleams.material = "Lamplight";
	}
	root.layer = model.Text("layer");
	std::string volume = model.Text("volume");
	Vec3 min, max;
	// The bounds cover only this node's own faces; nodes inside it and the gleams do not widen the
	// volume.
	root.shape->GetBounds(min, max);
	Vec3 size = max - min;
	// A sphere takes half the wider of length and width and ignores the height: 10 by 4 by 6 gives
	// a radius of 5, stored in size.x where the object maker looks for it.
	if(volume == "box")
		root.volumes.push_back({ModelVolume::Box, (min + max) / 2.f, size, 0});
	else if(volume == "sphere")
		root.volumes.push_back({ModelVolume::Sphere, (min + max) / 2.f, Vec3(std::max(size.x, size.z) / 2), 0});
	else if(volume == "faces")
		root.volumes.push_back({ModelVolume::Faces, kZero, kOne, 0});
	return root;
}

void PlaceBuilder::BuildParts(const std::vector<Part> &parts, ModelNode &node, const Mat4 &place)
{
	for(const Part &part : parts) {
		Vec3 step = ReadPoint(part, "step");
		Mat4 here = place;
		// `here` walks from copy to copy, while the part's own at, yaw and scale are applied on
		// top and not carried along. With at="-12 4" and step="16 0 0" three copies stand at x
		// -12, 4 and 20.
		for(int i = 0; i < part.Whole("repeat", 1); i++) {
			Mat4 at = here * PlaceOf(part);
			if(part.kind == "node")
				BuildNode(part, node, at);
			else if(part.kind == "group")
				BuildParts(part.parts, node, at);
			else if(part.kind == "use") {
				// The other file's parts are built in place like a group's; the layer and volume
				// of its top element are not read here. Without a finder each <use> ends in the
				// error below.
				const Part *used = m_Find ? m_Find(part.Text("model")) : nullptr;
				if(used)
					BuildParts(used->parts, node, at);
				else
					LogError("no model is called " + part.Text("model"));
			} else {
				m_Builder.Place = at;
				BuildPart(part, node);
			}
			// The turn also bends the steps that follow: step="10 0 0" with turn="90" and
			// repeat="4" sets the copies on the corners of a square.
			here = glm::rotate(glm::translate(here, step), part.Number("turn") * kDegToRad, kUp);
		}
	}
	// Each drawn part sets Place for itself, so a nested group may leave it reset for the parts
	// after it.
	m_Builder.Place = Mat4(1);
}

// A node of its own: something that moves, is switched, or that the game looks for.
void PlaceBuilder::BuildNode(const Part &part, ModelNode &node, const Mat4 &place)
{
	// The new builder starts from identity, and `place` goes into the node's position, rotation
	// and scale instead of its vertices. That way the node can be moved without touching the mesh.
	PlaceBuilder inside(m_Find);
	ModelNode child = inside.Build(part);
	if(child.shape->IsEmpty())
		child.shape = nullptr;
	child.name = part.Text("name");
	child.tag = part.Text("tag");
	// Only the exact word "false" switches a node off.
	child.active = part.Text("active", "true") != "false";
	child.position = Vec3(place[3]);
	// The length of the first column is the uniform scale. It has to be divided out before
	// quat_cast, which expects a pure rotation, so the scale must not be 0.
	child.scale = Vec3(glm::length(Vec3(place[0])));
	child.rotation = glm::quat_cast(glm::mat3(place) / child.scale.x);
	if(part.Has("component"))
		child.components.push_back(part.Text("component"));
	child.card = part.Text("card");
	node.children.push_back(std::move(child));
}

Paint PlaceBuilder::Paints(const Part &part) const
{
	Paint paint;
	paint.side = ColourOf(part, "paint", "steel");
	paint.roof = Darker(paint.side, 0.82f);
	paint.deck = paint.roof;
	paint.dark = PaletteColour("iron", {});
	paint.light = PaletteColour("plaster", {});
	paint.wood = PaletteColour("wood", {});
	return paint;
}

void PlaceBuilder::BuildPart(const Part &part, ModelNode &node)
{
	// The default paint for parts that draw with the builder's colour. Those that take Paints
	// start from steel instead and do not see the glow set below.
	m_Builder.Colour = ColourOf(part, "paint", "concrete");
	if(part.Has("glow"))
		m_Builder.Colour.a = part.Number("glow", 1);
	// Trees and rocks without a seed make one from this mark. It depends on what was built before
	// them, so a part put in ahead can change their look, while the same file gives the same
	// result each time.
	size_t mark = m_Builder.Mark();
	float radius = part.Number("radius", 2), high = part.Number("high", 5);
	int sides = part.Whole("sides", 14);
	const std::string &kind = part.kind;
	if(kind == "box") {
		Vec3 size = Size(part, Vec3(2));
		m_Builder.Prism(RectangleOutline(size.x, size.z), 0, size.y, {Vec2(part.Number("taper", 1)), {0, 0}});
	} else if(kind == "house")
		BuildHouse(part);
	else if(kind == "cylinder")
		m_Builder.Cylinder({0, 0, 0}, radius, high, sides, part.Number("top", radius));
	else if(kind == "dome")
		m_Builder.Dome({0, 0, 0}, radius, part.Number("high", radius), sides);
	else if(kind == "bar")
		m_Builder.Bar(kZero, ReadPoint(part, "to"), radius, part.Number("top", radius), part.Whole("sides", 6));
	else if(kind == "tank")
		BuildTank(radius, high);
	else if(kind == "chimney")
		BuildChimney(part, node, radius, high);
	else if(kind == "crane")
		BuildCrane(m_Builder, part.Number("reach", 16), Paints(part));
	else if(kind == "gantry")
		BuildGantry(part);
	else if(kind == "mast")
		BuildMast(m_Builder, {high, part.Whole("legs", 1), 0, part.Whole("yards", 1), part.Has("lattice")}, Paints(part));
	else if(kind == "radar")
		BuildRadar(m_Builder, part.Number("wide", 4), Paints(part));
	else if(kind == "searchlight")
		BuildSearchlight(m_Builder, Paints(part));
	else if(kind == "boat")
		BuildBoat(m_Builder, part.Number("long", 9), Paints(part));
	else if(kind == "tree")
		BuildTree(m_Builder, high, unsigned(part.Whole("seed", int(mark) * 7 + 1)));
	else if(kind == "wood")
		BuildWood(part);
	else if(kind == "rock")
		BuildRock(m_Builder, radius, unsigned(part.Whole("seed", int(mark) + 1)));
	else if(kind == "fence")
		BuildFence(part);
	else if(kind == "lamp")
		BuildLamp(high);
	else if(kind == "gleam") { // on water, say, where it mirrors a lamp
		// Only width and length count, but the middle number must be there too: "4 0 9" gives 4 by
		// 9.
		Vec3 size = Size(part, Vec3(4));
		AddGleam({size.x, size.z});
	} else if(kind == "land") {
		Shape ground = Island(ReadIsland(part)).Build();
		m_Builder.Add(ground);
	} else if(kind == "gun")
		AddGun(part, node);
	else
		LogError("no part of a place is called " + kind);
}

// Hangs rows of panes on all four walls, 0.05 outside them so that they do not lie in the same
// plane. The builder's colour is left at that of the last pane, so the caller has to set its own
// again.
void PlaceBuilder::BuildWindows(Vec3 size, int storeys, float spacing)
{
	float storey = size.y / float(storeys), pane = std::min(spacing * 0.42f, 1.3f), out = 0.05f;
	auto row = [&](Vec3 from, Vec3 along, float length, Vec3 outward) {
		// A margin is kept free and the row is centred: a wall of 10 with spacing 2.5 has int(9 /
		// 2.5) = 3 panes, at 2.5, 5 and 7.5. A wall that is too short gets none.
		int count = int((length - spacing * 0.4f) / spacing);
		for(int floor = 0; floor < storeys; floor++)
			for(int i = 0; i < count; i++) {
				Vec3 middle = from + along * (length / 2 + (float(i) - float(count - 1) / 2) * spacing) + outward * out;
				float low = storey * (float(floor) + 0.34f), high = storey * (float(floor) + 0.78f);
				Vec3 a = middle - along * (pane / 2), b = middle + along * (pane / 2);
				// Not every room is in use at night.
				m_Builder.Colour = kWindow;
				// The pattern is fixed, so a house looks the same on each build. On a wall of 10
				// the ground floor gives 10, 17 and 24, and only the third pane, divisible by 3,
				// stays dark.
				if((i * 7 + floor * 5 + int(length)) % 3 == 0)
					m_Builder.Colour.a = 0;
				m_Builder.Quad({a.x, low, a.z}, {a.x, high, a.z}, {b.x, high, b.z}, {b.x, low, b.z});
			}
	};
	float w = size.x / 2, l = size.z / 2;
	// The walls are taken in one loop round the house, each starting at the corner where the last
	// one ended or at its opposite, and `along` keeps the same sense, so the corner order of the
	// panes turns them all outward.
	row({-w, 0, -l}, kRight, size.x, -kForward);
	row({w, 0, l}, -kRight, size.x, kForward);
	row({w, 0, -l}, kForward, size.z, kRight);
	row({-w, 0, l}, -kForward, size.z, -kRight);
}

// Expects the wall colour in the builder, since gables and the sides of saw teeth are painted with
// it. A name other than flat, saw or hip is built as a gable. The roof reaches half a metre over
// the walls, and without a rise it is 0.3 of the shorter side high: 2.7 on a house of 14 by 9.
void PlaceBuilder::BuildRoof(const Part &part, Vec3 size)
{
	std::string roof = part.Text("roof", "gable");
	float over = 0.5f, w = size.x / 2 + over, l = size.z / 2 + over, y = size.y;
	Color walls = m_Builder.Colour;
	Color tiles = ColourOf(part, "roofpaint", roof == "flat" ? "concrete" : "tile");
	float rise = part.Number("rise", std::min(size.x, size.z) * 0.3f);
	if(roof == "flat") {
		m_Builder.Colour = tiles;
		m_Builder.Prism(RectangleOutline(w * 2, l * 2), y, y + 0.4f);
		return;
	}
	if(roof == "saw") { // north lights of a workshop
		// A length of 20 gives 3 teeth of 6.67 each; a short house still gets two.
		int teeth = std::max(2, int(size.z / 6));
		float step = size.z / float(teeth);
		for(int i = 0; i < teeth; i++) {
			// Each tooth is highest at its back edge, towards negative z: a slope falls to the
			// front, and an upright face with panes closes the back.
			float back = -size.z / 2 + step * float(i), front = back + step;
			m_Builder.Colour = tiles;
			m_Builder.Quad({-w, y + rise, back}, {-w, y, front}, {w, y, front}, {w, y + rise, back});
			m_Builder.Colour = Darker(tiles, 0.7f);
			m_Builder.Quad({-w, y, back}, {-w, y + rise, back}, {w, y + rise, back}, {w, y, back});
			int panes = std::max(2, int(w * 2 / 2.4f));
			float pane = w * 2 / float(panes), low = y + rise * 0.16f, high = y + rise * 0.86f, out = back - 0.05f;
			for(int k = 0; k < panes; k++) {
				float left = -w + pane * (float(k) + 0.12f), right = left + pane * 0.76f;
				// About three panes in seven are lit, by a fixed pattern: in the first tooth panes
				// 0 and 3 shine, while 1 and 2 give 5 and 3 and stay dark.
				m_Builder.Colour = kWindow.WithAlpha((k * 5 + i * 3) % 7 < 3 ? 0.5f : 0.f);
				m_Builder.Quad({left, low, out}, {left, high, out}, {right, high, out}, {right, low, out});
			}
			m_Builder.Colour = walls;
			m_Builder.Triangle({w, y, back}, {w, y + rise, back}, {w, y, front});
			m_Builder.Triangle({-w, y, front}, {-w, y + rise, back}, {-w, y, back});
		}
		return;
	}
	// The ridge runs along the longer side.
	bool across = size.x > size.z;
	// A hip draws both ends of the ridge in by half the shorter side, eaves included. A house of
	// 14 by 9 has w 7.5 and l 5, so its ridge runs from -2.5 to 2.5; on a square one both ends
	// meet in a point. With 0 the ridge reaches the edges and the ends stand upright.
	float hip = roof == "hip" ? std::min(w, l) : 0;
	Vec3 first = across ? Vec3(-w + hip, y + rise, 0) : Vec3(0, y + rise, -l + hip),
	     last = across ? Vec3(w - hip, y + rise, 0) : Vec3(0, y + rise, l - hip);
	Vec3 a{-w, y, -l}, b{-w, y, l}, c{w, y, l}, d{w, y, -l};
	m_Builder.Colour = tiles;
	if(across) {
		m_Builder.Quad(a, first, last, d);
		m_Builder.Quad(c, last, first, b);
	} else {
		m_Builder.Quad(b, last, first, a);
		m_Builder.Quad(d, first, last, c);
	}
	// Sloping ends belong to the roof and are tiled; upright gables continue the wall.
	m_Builder.Colour = hip > 0 ? tiles : walls;
	if(across) {
		m_Builder.Triangle(b, first, a);
		m_Builder.Triangle(d, last, c);
	} else {
		m_Builder.Triangle(a, first, d);
		m_Builder.Triangle(c, last, b);
	}
	m_Builder.Colour = Darker(tiles, 0.7f);
	m_Builder.Quad(a, d, c, b); // seen under the eaves
}

void PlaceBuilder::BuildHouse(const Part &part)
{
	Vec3 size = Size(part, {10, 5, 8});
	Color walls = m_Builder.Colour;
	m_Builder.Prism(RectangleOutline(size.x, size.z), 0, size.y);
	m_Builder.Colour = Darker(walls, 0.72f);
	m_Builder.Prism(RectangleOutline(size.x + 0.3f, size.z + 0.3f), 0, 0.5f);
	// BuildRoof reads the wall colour from the builder, so the darker one of the base must not
	// stay there.
	m_Builder.Colour = walls;
	BuildRoof(part, size);
	// The number is the gap between windows, at least 1.5, and 1 is added for the pane:
	// windows="1" gives a spacing of 2.5. A storey is taken as 3.2 high, rounded down, so walls of
	// 6 have one and walls of 7 have two.
	if(float spacing = part.Number("windows"); spacing > 0)
		BuildWindows(size, part.Whole("storeys", std::max(1, int(size.y / 3.2f))), std::max(spacing, 1.5f) + 1);
	if(float door = part.Number("door"); door > 0) {
		m_Builder.Colour = PaletteColour(part.Text("doorpaint", "wood"), {});
		// The door is 1.15 times as high as wide but stays below the eaves: 3 wide in a wall of 5
		// is 3.45 high. It stands 0.07 out, in front of the panes at 0.05.
		float high = std::min(size.y * 0.82f, door * 1.15f), l = size.z / 2 + 0.07f;
		m_Builder.Quad({-door / 2, 0, -l}, {-door / 2, high, -l}, {door / 2, high, -l}, {door / 2, 0, -l});
	}
}

void PlaceBuilder::BuildTank(float radius, float high)
{
	const size_t mark = m_Builder.Mark();
	m_Builder.Cylinder({0, 0, 0}, radius, high, 18);
	m_Builder.Shade(mark, 0, high, 0.8f);
	m_Builder.Colour = Darker(m_Builder.Colour, 0.9f);
	m_Builder.Dome({0, high, 0}, radius, radius * 0.16f, 18);
	m_Builder.Cylinder({0, high * 0.97f, 0}, radius * 1.03f, high * 0.04f, 18);
	// Steps up the side: on a tank 10 high they are set at 0.3, 2.1, 3.9, 5.7 and 7.5, each a
	// tenth of the radius further along z.
	for(int i = 0; i < 5; i++)
		m_Builder.Box({radius * 0.985f + 0.1f, high * 0.18f * float(i) + 0.3f, -radius * 0.25f + float(i) * radius * 0.1f},
		              {0.5f, high * 0.16f, radius * 0.1f});
}

void PlaceBuilder::BuildChimney(const Part &part, ModelNode &node, float radius, float high)
{
	m_Builder.Cylinder({0, 0, 0}, radius, high, 12, radius * 0.7f);
	m_Builder.Colour = PaletteColour(part.Text("band", "white"), kPaneFrame);
	// The shaft narrows to 0.7 of its radius, so at 0.84 of the height it measures about 0.75. The
	// rings are a little wider than the shaft where they sit, or they would vanish inside it.
	m_Builder.Cylinder({0, high * 0.84f, 0}, radius * 0.79f, high * 0.07f, 12, radius * 0.77f);
	m_Builder.Colour = PaletteColour("soot", {});
	m_Builder.Cylinder({0, high * 0.95f, 0}, radius * 0.76f, high * 0.06f, 12, radius * 0.75f);
	// A child node is placed in the space of `node`, so the builder's Place has to be applied by
	// hand here; the 1 in the last component lets its translation count.
	node.Add("Pos_Smoke", Vec3(m_Builder.Place * Vec4(0, high * 1.02f, 0, 1)));
}

void PlaceBuilder::BuildLamp(float high)
{
	m_Builder.Colour = PaletteColour("iron", {});
	m_Builder.Bar({0, 0, 0}, {0, high, 0}, 0.12f, 0.08f, 5, false);
	m_Builder.Colour = {1, 0.88f, 0.62f, 1};
	m_Builder.Box({0, high, 0}, {0.6f, 0.35f, 0.6f});
	// The pool is 2.4 times as wide as the lamp is high: 12 for a lamp of 5.
	AddGleam(Vec2(high * 2.4f));
}

void PlaceBuilder::AddGun(const Part &part, ModelNode &node)
{
	GunPlan plan{part.Number("calibre", 127), part.Whole("barrels", 1)};
	// Another form is built as a shield, and Choose marks the word so that ListMisspelt can name
	// it.
	plan.form = part.Choose(
	        "form", {{"shield", GunPlan::Shield}, {"turret", GunPlan::Turret}, {"dome", GunPlan::Dome}, {"open", GunPlan::Open}},
	        GunPlan::Shield);
	// The gun's faces go into a builder of their own, as they belong to the gun's node and not to
	// the mesh around it.
	ShapeBuilder builder;
	ModelNode &gun = node.Add(part.Text("name", "Gun"), Vec3(m_Builder.Place[3]));
	gun.rotation = glm::quat_cast(glm::mat3(m_Builder.Place));
	// BuildGun fills the builder and returns the point for this child, so it has to run before the
	// shape is taken below.
	gun.Add("Pos_Gunfire", BuildGun(builder, plan, Paints(part)));
	gun.shape = std::make_shared<Shape>(builder.Take());
}

void PlaceBuilder::BuildGantry(const Part &part)
{
	Vec3 size = Size(part, {14, 20, 30}); // span of the legs, height, reach of the beam
	// Replaces the colour that BuildPart has set, its glow included; the default here is yellow.
	Color steel = ColourOf(part, "paint", "yellow");
	m_Builder.Colour = steel;
	float w = size.x / 2, leg = size.x * 0.05f;
	// The four legs lean inwards: with a span of 14 the feet stand at x -7 and 7 and the heads at
	// about -5 and 5.
	for(float x : {-w, w})
		for(float z : {-size.x * 0.35f, size.x * 0.35f})
			m_Builder.Bar({x, 0, z}, {x * 0.72f, size.y * 0.75f, z * 0.7f}, leg, leg * 0.8f, 4, false);
	for(float x : {-w * 0.72f, w * 0.72f})
		m_Builder.Box({x, size.y * 0.72f, 0}, {leg * 2, leg * 2.4f, size.x * 0.8f});
	m_Builder.Box({0, size.y * 0.74f, 0}, {size.x * 0.8f, leg * 2.4f, size.x * 0.5f});
	m_Builder.Colour = Darker(steel, 0.85f);
	m_Builder.Box({0, size.y * 0.8f, -size.z * 0.08f}, {size.x * 0.3f, size.y * 0.16f, size.z * 0.16f});
	m_Builder.Colour = steel;
	// Two bars run from beside the root to one tip, and a thin line from the top of the short mast
	// meets them there. With the default size the tip is at height 20.4 and 18.6 out.
	Vec3 tip{0, size.y * 1.02f, size.z * 0.62f}, root{0, size.y * 0.86f, 0};
	for(float x : {-1.f, 1.f})
		m_Builder.Bar(root + Vec3(x * leg * 2, 0, 0), tip, leg * 0.7f, leg * 0.4f, 4, false);
	m_Builder.Bar({0, size.y * 0.95f, -size.z * 0.1f}, {0, size.y * 1.3f, -size.z * 0.02f}, leg * 0.7f, leg * 0.5f, 4, false);
	m_Builder.Colour = PaletteColour("iron", {});
	m_Builder.Bar({0, size.y * 1.3f, -size.z * 0.02f}, tip, 0.08f, 0.08f, 3, false);
	m_Builder.Bar(tip, tip - Vec3(0, size.y * 0.45f, 0), 0.07f, 0.07f, 3, false);
	m_Builder.Box(tip - Vec3(0, size.y * 0.5f, 0), {0.7f, 0.9f, 0.7f});
}

// Trees scattered over an area, thicker in some spots than in others.
void PlaceBuilder::BuildWood(const Part &part)
{
	Vec3 area = Size(part, {30, 6, 20}); // width, height of a tree, length
	unsigned seed = unsigned(part.Whole("seed", 1));
	// Every tree is set out from this saved place; starting from the builder's would add up the
	// offsets of the trees before.
	Mat4 place = m_Builder.Place;
	for(int i = 0; i < part.Whole("count", 20); i++) {
		// The spots depend only on the index and the seed, so a seed gives the same wood each
		// time.
		Vec2 spot{Noise(Vec2(float(i) * 7.31f, 0.5f), seed), Noise(Vec2(0.5f, float(i) * 5.87f), seed + 9)};
		m_Builder.Place = glm::translate(place, Vec3(spot.x * area.x * 0.6f, 0, spot.y * area.z * 0.6f));
		// Trees grow taller away from the middle line: with a height of 6 and spot.x 0.5 it is 6 *
		// 0.95 = 5.7.
		BuildTree(m_Builder, area.y * (0.75f + 0.4f * std::abs(spot.x)), seed + unsigned(i));
	}
}

// A pool of lamplight on the ground.
void PlaceBuilder::AddGleam(Vec2 size)
{
	constexpr float kAboveGround = 0.35f; // over kerbs and paths
	// All gleams of a node share one shape, so the indices of this one start after the vertices
	// already there.
	uint32_t first = uint32_t(m_Gleams.vertices.size());
	for(Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
		Vec2 place = (corner - 0.5f) * size;
		m_Gleams.vertices.push_back({Vec3(m_Builder.Place * Vec4(place.x, kAboveGround, place.y, 1)), kUp, kLampLight, corner});
	}
	// This order makes both triangles face up.
	for(uint32_t next : {0, 1, 2, 0, 2, 3})
		m_Gleams.triangles.push_back(first + next);
}

void PlaceBuilder::BuildFence(const Part &part)
{
	Vec3 to = ReadPoint(part, "to");
	float length = glm::length(to), high = part.Number("high", 1.6f);
	// Counts the gaps, not the posts: a fence of 10 has 3 gaps and 4 posts, the last exactly at
	// the end. A short one keeps a post at either end.
	int posts = std::max(1, int(length / 3));
	for(int i = 0; i <= posts; i++) {
		Vec3 foot = to * (float(i) / float(posts));
		m_Builder.Bar(foot, foot + Vec3(0, high, 0), 0.07f, 0.07f, 4, false);
	}
	for(float share : {0.45f, 0.95f})
		m_Builder.Bar({0, high * share, 0}, to + Vec3(0, high * share, 0), 0.05f, 0.05f, 3, false);
}

} // namespace

Color PaletteColour(const std::string &name, Color fallback)
{
	static const std::map<std::string, Color> palette{
	        {"concrete", {0.66f, 0.65f, 0.61f, 0}},
	        {"stone", {0.58f, 0.56f, 0.51f, 0}},
	        {"brick", {0.58f, 0.31f, 0.23f, 0}},
	        {"plaster", {0.86f, 0.82f, 0.73f, 0}},
	        {"white", {0.9f, 0.9f, 0.87f, 0}},
	        {"ochre", {0.78f, 0.62f, 0.36f, 0}},
	        {"tile", {0.64f, 0.33f, 0.24f, 0}},
	        {"slate", {0.33f, 0.37f, 0.42f, 0}},
	        {"copper", {0.38f, 0.58f, 0.5f, 0}},
	        {"steel", {0.52f, 0.56f, 0.59f, 0}},
	        {"iron", {0.18f, 0.19f, 0.2f, 0}},
	        {"rust", {0.5f, 0.29f, 0.18f, 0}},
	        {"wood", {0.46f, 0.34f, 0.22f, 0}},
	        {"asphalt", {0.34f, 0.35f, 0.36f, 0}},
	        {"grass", {0.4f, 0.52f, 0.25f, 0}},
	        {"sand", {0.84f, 0.76f, 0.57f, 0}},
	        {"yellow", {0.87f, 0.65f, 0.18f, 0}},
	        {"red", {0.7f, 0.2f, 0.16f, 0}},
	        {"blue", {0.22f, 0.38f, 0.55f, 0}},
	        {"navy", {0.13f, 0.22f, 0.34f, 0}},
	        {"green", {0.27f, 0.42f, 0.32f, 0}},
	        {"olive", {0.37f, 0.4f, 0.27f, 0}},
	        {"soot", {0.08f, 0.08f, 0.08f, 0}},
	        {"rubber", {0.1f, 0.1f, 0.1f, 0}},
	        {"window", kWindow},
	        {"lamp", {1, 0.88f, 0.62f, 1}},
	};
	auto found = palette.find(name);
	if(found != palette.end())
		return found->second;
	// A name outside the palette may be six hex digits, and a Part is borrowed to read them. The
	// glow then comes from the fallback, as the digits hold none.
	Part colour;
	colour.Set("colour", name);
	return name.size() == 6 ? colour.Colour("colour", fallback) : fallback;
}

ModelNode BuildPlace(const Part &model, PartFinder find) { return PlaceBuilder(find).Build(model); }

} // namespace engine
