/*
 * Turns a flag's name into a model. BuildFlag picks a branch by the prefix; EnsignOf or
 * SignalColour supplies a rule that gives the colour at a place on the cloth. Paint asks that rule
 * once per square and stores the answer in the square's corners, and AddEnsign or AddSignals hang
 * the finished cloths on named nodes. Nothing is kept between calls.
 */
#include "core/models/flags.h"

#include <functional>

namespace {

constexpr Color kWhite{0.93f, 0.93f, 0.9f, 0}, kRed{0.75f, 0.12f, 0.13f, 0}, kBlue{0.12f, 0.22f, 0.5f, 0},
        kBlack{0.08f, 0.08f, 0.09f, 0};
constexpr Color kYellow{0.95f, 0.77f, 0.2f, 0}, kNavy{0.07f, 0.15f, 0.28f, 0}, kSky{0.45f, 0.68f, 0.86f, 0};

constexpr int kEnsignColumns = 36, kEnsignRows = 24; // squares of its cloth

// What colour a flag has at a place: x from the mast 0..1, y from the top 0..1.
using Design = std::function<Color(float x, float y)>;

// A five-pointed star with one tip straight up, as y grows downwards. `part` runs from 0 at a tip
// to 1 midway between two, where the reach shrinks to 0.42: with a radius of 0.3 a notch lies at
// 0.126, and 18 degrees off a tip the limit is 0.213.
bool InStar(Vec2 from, float radius)
{
	float angle = std::atan2(from.x, -from.y), reach = glm::length(from);
	float part = std::abs(std::remainder(angle, kFullTurn / 5)) / (kFullTurn / 10);
	return reach < radius * Lerp(1, 0.42f, part);
}

Color UnionFlag(float x, float y)
{
	// x is doubled because the design is twice as long as high; a diagonal then runs where half of
	// x equals y.
	Vec2 from{(x - 0.5f) * 2, y - 0.5f};
	// The upright cross is asked first and its white border next, so both lie over the diagonals.
	if(std::abs(from.x) < 0.12f || std::abs(from.y) < 0.1f)
		return kRed;
	if(std::abs(from.x) < 0.2f || std::abs(from.y) < 0.17f)
		return kWhite;
	float across = std::abs(std::abs(from.x) * 0.5f - std::abs(from.y));
	return across < 0.035f ? kRed : across < 0.1f ? kWhite : kBlue;
}

// Gives an empty function for a nation it doesn't know, which BuildFlag tests before it paints.
Design EnsignOf(std::string_view nation)
{
	if(nation == "us")
		return [](float x, float y) {
			// Holds only while Paint uses the same grid. It samples the middle of each square, so
			// the odd ones among 15 columns and 13 rows give 7 by 6 stars.
			if(x < 0.42f && y < 0.54f) // each star is a square of the cloth
				return int(x * kEnsignColumns) % 2 && int(y * kEnsignRows) % 2 ? kWhite : kBlue;
			return int(y * 13) % 2 ? kWhite : kRed;
		};
	// The cloth is 9 by 6, so x is stretched by 1.5 to keep the disc round.
	if(nation == "jp")
		return [](float x, float y) { return glm::length(Vec2((x - 0.5f) * 1.5f, y - 0.5f)) < 0.3f ? kRed : kWhite; };
	if(nation == "uk") // the white ensign
		return [](float x, float y) {
			if(x < 0.46f && y < 0.44f)
				return UnionFlag(x / 0.46f, y / 0.44f);
			return std::abs(x - 0.5f) < 0.05f || std::abs(y - 0.5f) < 0.07f ? kRed : kWhite;
		};
	if(nation == "de") // black, white and red with the cross of the old navy
		return [](float x, float y) {
			Vec2 from{(x - 0.5f) * 1.5f, y - 0.5f};
			float side = std::max(std::abs(from.x), std::abs(from.y)), narrow = std::min(std::abs(from.x), std::abs(from.y));
			// `side` runs along an arm and `narrow` across it. Half an arm's width grows from
			// 0.035 to 0.079 at the tip; the smaller limits inside leave a white rim.
			if(side < 0.2f && narrow < 0.035f + side * 0.22f)
				return side > 0.185f || narrow > 0.02f + side * 0.2f ? kWhite : kBlack;
			return y < 1 / 3.f ? kBlack : y < 2 / 3.f ? kWhite : kRed;
		};
	if(nation == "fr")
		return [](float x, float) { return x < 0.3f ? kBlue : x < 0.63f ? kWhite : kRed; };
	if(nation == "ru") // white above a blue edge, with a red star
		return [](float x, float y) {
			if(y > 0.82f)
				return kSky;
			return InStar({(x - 0.36f) * 1.5f, y - 0.42f}, 0.3f) ? kRed : kWhite;
		};
	if(nation == "kr")
		return [](float x, float y) {
			Vec2 from{(x - 0.5f) * 1.5f, y - 0.5f};
			if(float reach = glm::length(from); reach < 0.25f) {
				Vec2 along{from.x * 0.83f + from.y * 0.55f, from.y * 0.83f - from.x * 0.55f};
				// Two circles of half the radius bend the border between the colours: the left one
				// is all red, the right one all blue, and elsewhere the sign of along.y decides.
				bool upper = along.x < 0 ? glm::length(along - Vec2(-0.125f, 0)) < 0.125f || along.y < 0
				                         : glm::length(along - Vec2(0.125f, 0)) > 0.125f && along.y < 0;
				return upper ? kRed : kBlue;
			}
			Vec2 corner = Vec2(std::abs(from.x) - 0.5f, std::abs(from.y) - 0.31f);
			Vec2 turned{corner.x * 0.83f + corner.y * 0.55f, corner.y * 0.83f - corner.x * 0.55f};
			// Over a length of 0.16, a period of 0.06 with 0.036 filled gives three bars; the
			// absolute values above repeat them in all four corners.
			bool bars = std::abs(turned.y) < 0.1f && std::abs(turned.x) < 0.08f && std::fmod(turned.x + 0.08f, 0.06f) < 0.036f;
			return bars ? kBlack : kWhite;
		};
	if(nation == "kelvarin") // a golden star over a white wave
		return [](float x, float y) {
			if(InStar({(x - 0.5f) * 1.5f, y - 0.36f}, 0.24f))
				return kYellow;
			float wave = y - 0.76f - 0.05f * std::sin(x * 12.56f);
			return std::abs(wave) < 0.045f ? kWhite : kNavy;
		};
	return nullptr;
}

// Signal flags have few colours and plain forms, to be told apart from afar.
Color SignalColour(int kind, float x, float y)
{
	float edge = std::min({x, y, 1 - x, 1 - y});
	switch(kind % 12) {
	case 0:
		return x < 0.5f ? kWhite : kBlue;
	case 1:
		return kRed;
	case 2:
		return y < 0.2f || y > 0.8f ? kBlue : y < 0.4f || y > 0.6f ? kWhite : kRed;
	case 3:
		return std::abs(y - 0.5f) < 0.25f ? kBlue : kYellow;
	case 4:
		return y < 0.5f ? kBlue : kRed;
	case 5:
		return std::abs(x - 0.5f) + std::abs(y - 0.5f) < 0.42f ? kRed : kWhite;
	case 6:
		return int(x * 6) % 2 ? kBlue : kYellow;
	case 7:
		return x < 0.5f ? kWhite : kRed;
	case 8:
		return glm::length(Vec2(x - 0.5f, y - 0.5f)) < 0.24f ? kBlack : kYellow;
	case 9:
		return edge < 0.2f ? kBlue : kWhite;
	case 10:
		return std::abs(x - y) < 0.14f || std::abs(x + y - 1) < 0.14f ? kWhite : kBlue;
	default:
		return (x < 0.5f) == (y < 0.5f) ? kRed : kWhite;
	}
}

// Cloth in the plane x = 0: y runs away from the mast, half as long as it will be shown, z hangs down.
Ref<const Shape> Paint(const Design &design, float length, float height, int columns, int rows)
{
	Shape cloth;
	for(int row = 0; row < rows; row++)
		for(int column = 0; column < columns; column++) {
			// Sampled in the square's middle, away from rounding at its edges. Neighbours don't
			// share corners, so a colour doesn't blend into the next square.
			Color colour = design((float(column) + 0.5f) / float(columns), (float(row) + 0.5f) / float(rows));
			uint32_t first = uint32_t(cloth.vertices.size());
			for(auto [right, down] : {std::pair(0, 0), {1, 0}, {1, 1}, {0, 1}}) {
				Vec2 uv{float(column + right) / float(columns), float(row + down) / float(rows)};
				cloth.vertices.push_back({{0, uv.x * length / 2, uv.y * height}, kRight, colour, uv});
			}
			cloth.triangles.insert(cloth.triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
		}
	return std::make_shared<Shape>(std::move(cloth));
}

ModelNode Cloth(Ref<const Shape> shape)
{
	ModelNode cloth;
	cloth.name = "Flag";
	cloth.shape = std::move(shape);
	cloth.material = "materials/Cloth";
	return cloth;
}

void AddEnsign(ModelNode &flag, const Design &design, bool inPort)
{
	constexpr float kLength = 9, kHeight = 6;
	Ref<const Shape> cloth = Paint(design, kLength, kHeight, kEnsignColumns, kEnsignRows);
	// What the flag's controller looks for: the size to take, a plain cloth and a fine one that follows three points.
	ModelNode &piece = flag.Add("Ensign");
	piece.card = inPort ? "models/cards/port_ensign" : "models/cards/ensign";
	// Where gusts turn the cloth it takes its full length before that, or it would be skewed.
	piece.Add("Ref").scale = inPort ? Vec3(1, 2, 1) : kOne;
	ModelNode &high = piece.Add("High");
	high.active = false;
	high.children.push_back(Cloth(cloth));
	ModelNode &bones = high.Add("Bone");
	for(int i = 1; i <= 3; i++) {
		std::string bone = "Flag0" + std::to_string(i);
		float along = kLength / 2 * float(i) / 3;
		bones.Add(bone + "_Constraint", {0, along, 0});
		// Folded, the three points hang at 2.58, 5.16 and 7.74, at half their distance from the
		// mast: 0.75, 1.5 and 2.25.
		bones.Add(bone + "_Fold", {0, along * 0.5f, kHeight * 0.43f * float(i)});
		bones.Add(bone + "_Extend", {0, along, 0});
	}
	piece.Add("Low").children.push_back(Cloth(cloth));
}

void AddSignals(ModelNode &flag, int set)
{
	flag.card = "models/cards/signal_flags";
	constexpr float kSize = 2.4f;
	for(int hoist = 0; hoist < 1 + set % 4; hoist++) {
		ModelNode &halyard = flag.Add("String" + std::to_string(hoist + 1));
		for(int i = 0; i < 3 + (set + hoist) % 2; i++) {
			// Steps of 7 don't repeat within twelve kinds, so the flags of one string differ: the
			// first string of set 1 shows 5, 0, 7 and 2 after the wrap.
			int kind = set * 5 + hoist * 3 + i * 7;
			Ref<const Shape> cloth =
			        Paint([kind](float x, float y) { return SignalColour(kind, x, y); }, kSize * 1.2f, kSize, 12, 10);
			halyard.children.push_back(Cloth(cloth));
			halyard.children.back().position = {0, 0, kSize * 1.12f * float(i)};
		}
	}
}

} // namespace

ModelNode BuildFlag(std::string_view name)
{
	constexpr int kSignalSets = 8;
	ModelNode flag;
	flag.name = name;
	const bool inPort = name.starts_with("Port_");
	if(inPort || name.starts_with("Flag_")) {
		// Both prefixes are five characters long, so one cut serves both.
		if(const Design design = EnsignOf(name.substr(5)))
			AddEnsign(flag, design, inPort);
	} else if(name.starts_with("Signal_") && name.size() >= 9) {
		// atoi gives 0 where no number follows, which the range turns away. "Signal_1" is too
		// short to get here; two characters are needed after the prefix.
		if(const int set = std::atoi(std::string(name.substr(7)).c_str()); set >= 1 && set <= kSignalSets)
			AddSignals(flag, set);
	}
	return flag;
}
