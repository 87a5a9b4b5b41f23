/*
 * Turns the text of a sound folder into finished recipes. ReadSounds goes through the lines in
 * order: a sound line opens a draft, and the layer, echo and source lines after it go to the
 * newest draft. Each setting is looked up by name in small tables of pointers into the struct
 * being filled, and an unknown name fails with its line. Only when all lines are read are the
 * drafts spread into their variants, each with a name and seed of its own. Path::At later gives
 * the value of a moving setting at a moment.
 */
#include "engine/sound/recipe.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/words.h"

namespace engine {
namespace {

// "900", or "4000>600:.3>200": the value reached and the seconds that it takes.
Path ReadPath(const WordLine &line, std::string_view text)
{
	// "4000>600:.3>200" starts at 4000 and has two legs: to 600 in 0.3 seconds, then to 200 in
	// 0.5, the time for a leg that names none. A plain "900" has no legs and stays put.
	Path path;
	std::vector<std::string_view> legs = Split(text, '>');
	path.start = line.Number(legs[0]);
	for(size_t i = 1; i < legs.size(); i++) {
		std::vector<std::string_view> parts = Split(legs[i], ':');
		path.legs.emplace_back(line.Number(parts[0]), parts.size() > 1 ? line.Number(parts[1]) : 0.5f);
	}
	return path;
}

// False means the name is unknown; the caller reports it, as only it knows what is being read.
bool SetSource(SourceSettings &source, const WordLine &line, std::string_view name, std::string_view value)
{
	if(name == "group") {
		source.group = value;
		return true;
	}
	const std::pair<std::string_view, float *> numbers[] = {{"volume", &source.volume}, {"pitch", &source.pitch},
	                                                        {"blend", &source.blend},   {"near", &source.near},
	                                                        {"far", &source.far},       {"doppler", &source.doppler}};
	for(auto &[known, target] : numbers)
		if(name == known) {
			*target = line.Number(value);
			return true;
		}
	// Stands outside the table because it is a whole number; a fraction is cut off.
	if(name == "priority")
		source.priority = int(line.Number(value));
	return name == "priority";
}

void ReadSource(SourceSettings &source, const WordLine &line)
{
	for(auto &[name, value] : line.pairs)
		if(!SetSource(source, line, name, value))
			line.Fail("a source has no '" + std::string(name) + "'");
}

bool SetPath(SoundLayer &layer, const WordLine &line, std::string_view name, std::string_view value)
{
	const std::pair<std::string_view, Path *> paths[] = {
	        {"low", &layer.low}, {"high", &layer.high}, {"band", &layer.band}, {"pitch", &layer.pitch}};
	for(auto &[known, target] : paths)
		if(name == known) {
			*target = ReadPath(line, value);
			return true;
		}
	return false;
}

bool SetNumber(SoundLayer &layer, const WordLine &line, std::string_view name, std::string_view value)
{
	const std::pair<std::string_view, float *> numbers[] = {{"gain", &layer.gain},
	                                                        {"at", &layer.at},
	                                                        {"attack", &layer.attack},
	                                                        {"hold", &layer.hold},
	                                                        {"decay", &layer.decay},
	                                                        {"every", &layer.every},
	                                                        {"q", &layer.q},
	                                                        {"drive", &layer.drive},
	                                                        {"wobble", &layer.wobble},
	                                                        {"rate", &layer.rate},
	                                                        {"vibrato", &layer.vibrato},
	                                                        {"vibratorate", &layer.vibratoRate},
	                                                        {"density", &layer.density},
	                                                        {"burst", &layer.burst}};
	for(auto &[known, target] : numbers)
		if(name == known) {
			*target = line.Number(value);
			return true;
		}
	return false;
}

SoundLayer ReadLayer(const WordLine &line, SoundLayer::Kind kind)
{
	SoundLayer layer;
	layer.kind = kind;
	for(auto &[name, value] : line.pairs) {
		// No name is in both tables, so their order doesn't matter. What neither knows is tried
		// below, and settings not given keep the defaults of SoundLayer.
		if(SetNumber(layer, line, name, value) || SetPath(layer, line, name, value))
			continue;
		if(name == "repeat")
			layer.repeat = int(line.Number(value));
		else if(name == "partials") {
			for(std::string_view partial : Split(value, ','))
				layer.partials.push_back(line.Number(partial));
		} else if(name == "wave" && value == "saw")
			layer.wave = SoundLayer::Saw;
		else if(name == "wave" && value == "square")
			layer.wave = SoundLayer::Square;
		else
			line.Fail("a layer has no '" + std::string(name) + "=" + std::string(value) + "'");
	}
	// Checked after all pairs, since the partials may stand anywhere in the line.
	if(kind == SoundLayer::Ring && layer.partials.empty())
		line.Fail("a ring needs its partials");
	return layer;
}

SoundEcho ReadEcho(const WordLine &line)
{
	SoundEcho echo;
	for(auto &[name, value] : line.pairs) {
		float number = line.Number(value);
		if(name == "delay")
			echo.delay = number;
		else if(name == "gain")
			echo.gain = number;
		else if(name == "low")
			echo.low = number;
		else
			line.Fail("an echo has no '" + std::string(name) + "'");
	}
	return echo;
}

// A recipe still being read. The count of variants is needed only until they are spread, so it
// stays out of SoundRecipe.
struct Draft : SoundRecipe {
	int variants = 0;
};

// Takes "like" in a pass of its own before the other settings. The copy replaces the whole draft,
// so anything set earlier would be lost, wherever "like" stands in the line.
Draft ReadHead(const WordLine &line, const std::vector<Draft> &before, const SourceSettings &source)
{
	Draft draft;
	for(auto &[name, value] : line.pairs)
		if(name == "like") {
			auto like = std::find_if(before.begin(), before.end(), [v = value](const Draft &other) { return other.name == v; });
			if(like == before.end())
				line.Fail("no sound '" + std::string(value) + "' stands above");
			draft = *like;
			// The copy brings layers, echoes, length and loudness along, but not the number of
			// variants: without its own "variants" the new sound is a single one.
			draft.variants = 0;
		}
	draft.name = line.Word(0);
	// Set after the copy, so a sound made like another starts from the folder's source settings
	// and not from those of its model.
	draft.source = source;
	if(line.words.size() > 1 && line.words[1] == "loop")
		draft.loop = true;
	for(auto &[name, value] : line.pairs) {
		if(name == "like")
			continue;
		// Every setting left is a number. "size" multiplies what was copied: size=1.5 on a sound
		// like one of size 2 gives 3, while the others replace the old value.
		float number = line.Number(value);
		if(name == "length")
			draft.length = number;
		else if(name == "loud")
			draft.loudness = number;
		else if(name == "size")
			draft.size *= number;
		else if(name == "variants")
			draft.variants = int(number);
		else
			line.Fail("a sound has no '" + std::string(name) + "'");
	}
	return draft;
}

// Mixes each character into the seed, letting the unsigned product wrap around. The same name
// gives the same seed in every run, so a sound doesn't depend on its place in the file.
unsigned SeedOf(std::string_view name)
{
	unsigned seed = 2166136261u;
	for(char c : name)
		seed = (seed ^ unsigned(c)) * 16777619u;
	return seed;
}

} // namespace

float Path::At(float seconds) const
{
	float value = start;
	// Uses up the legs one by one, taking each finished leg's time off. For "4000>600:.3>200" at
	// 0.55 seconds, 0.25 remain for the second leg, half of its 0.5, which gives 600 *
	// (200/600)^0.5, about 346. A leg of no duration is stepped over, so nothing is divided by
	// zero. Equal factors need both ends above zero; otherwise the value moves in a straight line.
	// After the last leg it stays at the final target.
	for(auto &[target, duration] : legs) {
		if(seconds < duration)
			return value > 0 && target > 0 ? value * std::pow(target / value, seconds / duration)
			                               : value + (target - value) * seconds / duration;
		seconds -= duration;
		value = target;
	}
	return value;
}

SoundFolder ReadSounds(std::string_view text, const std::string &file)
{
	SoundFolder folder;
	// What source lines before the first sound have set, copied into each new sound. Once there is
	// a sound, a source line changes that one alone.
	SourceSettings source;
	std::vector<Draft> drafts;
	for(const WordLine &line : ReadWordLines(text, file)) {
		if(line.kind == "folder")
			folder.path = line.Word(0);
		else if(line.kind == "sound")
			drafts.push_back(ReadHead(line, drafts, source));
		else if(line.kind == "source")
			ReadSource(drafts.empty() ? source : drafts.back().source, line);
		else if(drafts.empty())
			line.Fail("'" + std::string(line.kind) + "' stands before the first sound");
		else if(line.kind == "noise")
			drafts.back().layers.push_back(ReadLayer(line, SoundLayer::Noise));
		else if(line.kind == "tone")
			drafts.back().layers.push_back(ReadLayer(line, SoundLayer::Tone));
		else if(line.kind == "ring")
			drafts.back().layers.push_back(ReadLayer(line, SoundLayer::Ring));
		else if(line.kind == "crackle")
			drafts.back().layers.push_back(ReadLayer(line, SoundLayer::Crackle));
		else if(line.kind == "echo")
			drafts.back().echoes.push_back(ReadEcho(line));
		else
			line.Fail("'" + std::string(line.kind) + "' is no part of a sound");
	}
	// Spread only now, because "like" looks for names as they are written, without the number of a
	// variant.
	for(Draft &draft : drafts) {
		std::string name = draft.name;
		// Runs at least once: without variants the name stays as it is, while variants=2 turns
		// Gun_127_Fire_0 into Gun_127_Fire_01 and Gun_127_Fire_02. The seed comes from the full
		// name, so variants of the same recipe differ in it.
		for(int variant = 1; variant <= std::max(1, draft.variants); variant++) {
			draft.name = draft.variants ? name + std::to_string(variant) : name;
			draft.seed = SeedOf(draft.name);
			// Copies just the SoundRecipe part of the draft; the count of variants is left behind.
			folder.sounds.push_back(draft);
		}
	}
	return folder;
}

} // namespace engine
