/*
 * Runs the registered makers against one Workbench and writes each result to disk. ContentMaker
 * constructors fill a shared list; MakeContent walks it and asks Workbench::Made for each path.
 * Made keeps what it has built, so a maker can ask for another's output in any order. Texts are
 * loaded first, grow as makers compose new ones, and go out at the end.
 */
#include "tools/tables/workbench.h"

#include <algorithm>
#include <filesystem>

#include "core/texts/text_files.h"
#include "engine/data/format.h"
#include "specs/load_tables.h"

namespace {

// Same order as the columns in Column; a language's number indexes both, and the loops below count
// to 6.
const char *const kLanguages[] = {"Kor", "Eng", "Jpn", "Rus", "Deu", "ChnT"};

std::string &Column(LocalizingData &text, int language)
{
	std::string LocalizingData::*const columns[] = {&LocalizingData::Kor, &LocalizingData::Eng, &LocalizingData::Jpn,
	                                                &LocalizingData::Rus, &LocalizingData::Deu, &LocalizingData::ChnT};
	return text.*columns[language];
}

// The list lives inside the function so that it exists at first use, even when a global maker in
// another file is constructed before this file's globals.
std::vector<std::pair<std::string, ContentMaker::Make>> &Makers()
{
	static std::vector<std::pair<std::string, ContentMaker::Make>> makers;
	return makers;
}

// One table a language: the player's language decides at display time, so all six travel.
std::string TextTable(Workbench &bench, int language)
{
	OrderedMap<std::string> table;
	for(LocalizingData text : bench.Texts())
		table[text.Key] = Column(text, language);
	return ToJson(table);
}

void WriteIfChanged(const std::filesystem::path &path, const std::string &text)
{
	if(std::filesystem::exists(path) && ReadFile(path.string()) == text)
		return;
	std::filesystem::create_directories(path.parent_path());
	WriteFile(path.string(), text);
}

std::string TablePath(const std::string &key) { return "backend/tables/" + key + ".json"; }

} // namespace

EffectLine ParseEffect(const std::string &text)
{
	size_t dot = text.find('.');
	size_t space = text.find(' ');
	// The last test wants at least one character after the space: "Hull.Armor " is refused. A dot
	// that appears only in the amount, as in "Armor +0.5", is refused too, because it comes after
	// the space.
	if(dot == std::string::npos || space == std::string::npos || dot > space || space + 2 > text.size())
		throw DataError("not an effect: \"" + text + "\"");
	EffectLine effect;
	effect.Category = text.substr(0, dot);
	effect.Type = text.substr(dot + 1, space - dot - 1);
	effect.Calculate = text.back() == '%' ? "Per_Multiply" : "Float_Plus";
	// stof stops at the percent sign, so "+5%" gives 5, not 0.05.
	effect.Value = std::stof(text.substr(space + 1));
	return effect;
}

Workbench::Workbench() : m_Ships(FromJsonFile<std::vector<ShipPlan>>(ResourcePath("ships.json")))
{
	for(const auto &[key, text] : ReadTextFiles("texts"))
		AddText({key, text.Kor, text.Eng, text.Jpn, text.Rus, text.Deu, text.ChnT});
}

// The result is stored only once its maker returns, so makers must not need each other in a
// circle. References stay valid because later insertions into a std::map do not move its entries.
const std::string &Workbench::Made(const std::string &path)
{
	if(auto found = m_Made.find(path); found != m_Made.end())
		return found->second;
	const auto maker = std::ranges::find(ContentMaker::All(), path, &std::pair<std::string, ContentMaker::Make>::first);
	if(maker == ContentMaker::All().end())
		throw DataError("nobody makes " + path);
	const std::string outer = std::exchange(m_Source, "ships.json"); // which every maker has without reading it
	m_Made[path] = maker->second(*this);
	// Reached only on success. After a throw m_Source still names the file read last, which
	// MakeContent puts into its message.
	m_Source = outer;
	return m_Made[path];
}

const std::string &Workbench::Table(const std::string &key) { return Made(TablePath(key)); }

// Makes every registered table, so a table's own maker must not call this: it would come back to
// itself before its result is stored.
GameTables &Workbench::Tables()
{
	if(m_Tables)
		return *m_Tables;
	OrderedMap<std::string> titleData;
	// Only a path that TablePath rebuilds from its stem counts as a table; "backend/other.json"
	// gives "backend/tables/other.json" and is passed over.
	for(const auto &[path, make] : ContentMaker::All())
		if(const std::string key = std::filesystem::path(path).stem(); path == TablePath(key))
			titleData[key] = Made(path);
	m_Tables = std::make_shared<GameTables>();
	LoadGameTables(titleData, *m_Tables);
	return *m_Tables;
}

const ShipPlan &Workbench::ShipByModel(const std::string &model) const
{
	for(const ShipPlan &ship : m_Ships)
		if(ship.Model() == model)
			return ship;
	throw DataError("no ship is called " + model);
}

bool Workbench::HasShip(const std::string &index) const
{
	return std::any_of(m_Ships.begin(), m_Ships.end(), [&](const ShipPlan &ship) { return ship.Index() == index; });
}

void Workbench::AddText(LocalizingData text)
{
	// The number stored is the position that push_back fills next, so a duplicate must throw
	// before anything is appended.
	if(!m_TextNumbers.emplace(text.Key, m_Texts.size()).second)
		throw DataError("two texts under the key " + text.Key);
	m_Texts.push_back(std::move(text));
}

// The reference points into a vector: do not hold it across a ComposeText, which may move the
// texts.
const LocalizingData &Workbench::Text(const std::string &key) const
{
	auto found = m_TextNumbers.find(key);
	if(found == m_TextNumbers.end())
		throw DataError("no text under the key " + key);
	return m_Texts[found->second];
}

void Workbench::ComposeText(const std::string &key, const std::vector<std::string> &pieces)
{
	// The first text under a key stands; later pieces are not compared with it.
	if(HasText(key))
		return;
	LocalizingData text;
	text.Key = key;
	for(const std::string &piece : pieces) {
		const bool literal = piece[0] == '=', inside = piece[0] == '~';
		// inside counts as 0 or 1 here, so substr drops just the leading "~".
		LocalizingData part = literal ? LocalizingData() : Text(piece.substr(inside));
		for(int language = 0; language < 6; ++language) {
			const std::string words = literal ? piece.substr(1) : Column(part, language);
			Column(text, language) += inside ? InsideALine(words, kLanguages[language]) : words;
		}
	}
	AddText(std::move(text));
}

// Stats are called what the ship's own page calls them; only what is no ship's stat has a name here.
std::string Workbench::StatText(const std::string &type) const
{
	// The bare name wins over the blocks, which are tried in this order. The fallback key is not
	// checked here; Text throws if it is missing when used.
	for(const char *block : {"", "MainGun_", "Torpedo_", "Hull_"})
		if(std::string key = "Stat_Ship_" + (block + type); HasText(key))
			return key;
	return "Effect_Stat_" + type;
}

// "Main guns: range". A stat whose name says where it belongs ("Torpedo speed", "Campaign gold") stands alone.
std::string Workbench::EffectName(const EffectLine &effect)
{
	if(effect.Category == "EXP" || effect.Category == "Reward" || effect.Type == "TorpedoSpeed")
		return StatText(effect.Type);
	std::string key = "Effect_" + effect.Category + "_" + effect.Type;
	ComposeText(key, {"Effect_Block_" + effect.Category, "~" + StatText(effect.Type)});
	return key;
}

std::string Workbench::DescribeEffect(const EffectLine &effect)
{
	const char *sign = effect.Value < 0 ? "" : "+"; // a falling amount brings its own sign
	// The amount is not part of the key, so "MainGun.Damage +5%" and "+8%" share
	// "Effect_MainGun_Damage_Percent", while "-5%" gets "_Percent_Less".
	std::string key = "Effect_" + effect.Category + "_" + effect.Type + (effect.Percent() ? "_Percent" : "_Flat") +
	                  (effect.Value < 0 ? "_Less" : "");
	// The space after "=" survives and parts name from amount: "+5%" yields " +#1%".
	std::string amount = std::string("= ") + sign + "#1" + (effect.Percent() ? "%" : "");
	ComposeText(key, {EffectName(effect), amount});
	return key;
}

ContentMaker::ContentMaker(std::string path, Make make) { Makers().emplace_back(std::move(path), std::move(make)); }

const std::vector<std::pair<std::string, ContentMaker::Make>> &ContentMaker::All() { return Makers(); }

TableMaker::TableMaker(const std::string &key, Make make) : ContentMaker(TablePath(key), std::move(make)) {}

void MakeContent()
{
	Workbench bench;
	auto write = [](const std::string &path, const std::string &text) { WriteIfChanged(MadeFolder() + "/" + path, text); };
	for(const auto &[path, make] : ContentMaker::All())
		try {
			write(path, bench.Made(path));
		} catch(const std::exception &error) { // some say only "stoi"
			throw DataError(bench.Source() + ", read for " + path + ": " + error.what());
		}
	// Last, because the other tables compose texts of their own.
	for(int language = 0; language < 6; ++language)
		write(TablePath(std::string("LocalizingData_") + kLanguages[language]), TextTable(bench, language));
}
