/*
 * Picks the lines of a looks file that apply to one ship and answers questions about them. The
 * constructor gathers pointers to these lines in order of precedence; single values then come from
 * the first line that has the word, which From finds. The Part handed to the constructor must
 * outlive the object. PaintOf builds on these answers and fills in defaults.
 */
#include "core/models/ship_yard.h"

ShipLooks::ShipLooks(const Part &all, const ShipPlan &plan)
{
	auto fits = [](const Part &part, std::string_view name, const std::string &value) {
		return !part.Has(name) || part.Text(name) == value;
	};
	// Takes lines that carry exactly this mix of words; one with, say, ship and type together is
	// taken by none of the calls below.
	auto take = [&](bool ship, bool type, bool nation) {
		for(const Part &part : all.parts)
			if(part.Has("ship") == ship && part.Has("type") == type && part.Has("nation") == nation &&
			   fits(part, "ship", plan.Name) && fits(part, "type", plan.Type) && fits(part, "nation", plan.Nation))
				m_Parts.push_back(&part);
	};
	take(true, false, false);
	take(false, true, true);
	take(false, true, false);
	take(false, false, true);
}

const Part *ShipLooks::From(std::string_view name) const
{
	for(const Part *part : m_Parts)
		if(part->Has(name))
			return part;
	return nullptr;
}

std::string ShipLooks::Text(std::string_view name, std::string_view fallback) const
{
	const Part *part = From(name);
	return part ? part->Text(name) : std::string(fallback);
}

float ShipLooks::Number(std::string_view name, float fallback) const
{
	const Part *part = From(name);
	return part ? part->Number(name) : fallback;
}

Color ShipLooks::Colour(std::string_view name, Color fallback) const
{
	const Part *part = From(name);
	return part ? part->Colour(name, fallback) : fallback;
}

std::vector<float> ShipLooks::Numbers(std::string_view name) const
{
	const Part *part = From(name);
	return part ? part->Numbers(name) : std::vector<float>();
}

bool ShipLooks::Has(std::string_view name) const { return From(name) != nullptr; }

std::vector<const Part *> ShipLooks::Extras() const
{
	std::vector<const Part *> extras;
	// Unlike single values, extras add up: each line that applies gives its own.
	for(const Part *part : m_Parts)
		for(const Part &extra : part->parts)
			extras.push_back(&extra);
	return extras;
}

Paint PaintOf(const ShipLooks &looks)
{
	Paint paint;
	paint.side = looks.Colour("side", {0.52f, 0.55f, 0.58f, 0});
	paint.deck = looks.Colour("deck", {0.55f, 0.46f, 0.34f, 0});
	paint.dark = looks.Colour("dark", {0.13f, 0.14f, 0.15f, 0});
	paint.light = looks.Colour("light", {0.72f, 0.74f, 0.74f, 0});
	paint.wood = {0.5f, 0.4f, 0.28f, 0};
	// Roofs follow the side at four fifths of its brightness unless the looks give them a colour.
	paint.roof = looks.Colour("roof", {paint.side.r * 0.8f, paint.side.g * 0.8f, paint.side.b * 0.8f, 0});
	return paint;
}
