#pragma once
// Makes the tables that the back end delivers out of the few numbers under content/.
//
// What a designer decides stands in short files; what follows from it (a ship's hundred
// battle values, a stage's formation, the text of a skill) is worked out here, once, when
// the game is built. Every table goes through its record on the way, so a slip in a source
// file stops the build and names the file.

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/records/ship_plan.h"
#include "core/records/story.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"

struct GameTables;

// An effect as designers write it: "MainGun.Damage +5%" or "Hull.TorpedoDefense +3".
struct EffectLine {
	std::string Category;
	std::string Type;
	std::string Calculate; // "Per_Multiply" for percent, "Float_Plus" for a plain amount
	float Value = 0;

	bool Percent() const { return Calculate == "Per_Multiply"; }
};
EffectLine ParseEffect(const std::string &text);

class Workbench {
public:
	Workbench();

	template<class T>
	T Read(const std::string &file) const
	{
		m_Source = file;
		return FromJsonFile<T>(ResourcePath("backend/" + file));
	}

	// What another maker makes: a file by its path, or a table by its key.
	const std::string &Made(const std::string &path);
	const std::string &Table(const std::string &key);
	// All tables as the game loads them, but for the texts: for makers of accounts, which go by the rules.
	GameTables &Tables();

	const std::vector<ShipPlan> &Ships() const { return m_Ships; }
	const ShipPlan &ShipByModel(const std::string &model) const;
	bool HasShip(const std::string &index) const;

	// The text of a key; it must exist.
	const LocalizingData &Text(const std::string &key) const;
	bool HasText(const std::string &key) const { return m_TextNumbers.count(key) != 0; }
	// Adds a text made of others, joined in every language. A piece that starts with "=" is taken as it stands;
	// one that starts with "~" is a name inside the line.
	void ComposeText(const std::string &key, const std::vector<std::string> &pieces);
	std::string StatText(const std::string &type) const; // the key of the stat's name
	std::string EffectName(const EffectLine &effect);    // the key of what it changes
	// The key of a text that says what the effect does, with "#1" for its amount.
	std::string DescribeEffect(const EffectLine &effect);
	const std::vector<LocalizingData> &Texts() const { return m_Texts; }
	const std::string &Source() const { return m_Source; }

private:
	void AddText(LocalizingData text);

	std::map<std::string, std::string> m_Made;
	mutable std::string m_Source; // the file that was read last
	std::shared_ptr<GameTables> m_Tables;
	std::vector<ShipPlan> m_Ships;
	std::vector<LocalizingData> m_Texts;
	std::unordered_map<std::string, size_t> m_TextNumbers;
};

// Registers a file to make by being constructed. The path is the one that the game asks for, the maker returns the JSON.
class ContentMaker {
public:
	using Make = std::function<std::string(Workbench &)>;
	ContentMaker(std::string path, Make make);
	static const std::vector<std::pair<std::string, Make>> &All();
};

// The same for a table that the back end delivers, by its key.
struct TableMaker : ContentMaker {
	TableMaker(const std::string &key, Make make);
};

// A table whose source is written in the form of its record already.
template<class T>
ContentMaker::Make Written(std::string file)
{
	return [file](Workbench &bench) { return ToJson(bench.Read<T>(file)); };
}

// Writes every file that changed into `MadeFolder`, where the game finds it as it finds content/.
void MakeContent();
