/*
 * Translates the words of tactics into the enums that the choice of targets works with, and turns
 * a battle range into a distance. Each word table is searched by exact match. Unmatched target
 * categories are dropped, while an unmatched priority or range becomes Close or Normal. Ships are
 * set up through AiSetting_Custom and squadrons through AiSetting; Get_AI_BattleRange then answers
 * from the stored range.
 */
#include "battle/units/ai/tactics_status.h"

#include <optional>
#include <span>

#include "core/records/owned.h"

namespace {

using Category = AI_TargetCategory;

template<class Meaning>
struct Word {
	std::string_view word;
	Meaning meaning;
};

constexpr Word<Category> kShipWords[] = {
        {"CV", Category::CV}, {"BB", Category::BB}, {"CL", Category::CL}, {"DD", Category::DD}, {"Irrelevant", Category::All}};
constexpr Word<Category> kAircraftWords[] = {{"F", Category::F},           {"TB", Category::TB}, {"DB", Category::DB},
                                             {"FB", Category::FB},         {"SC", Category::SC}, {"AGR", Category::AGR},
                                             {"Irrelevant", Category::All}};
// "Close" needs no entry, since it is what an unmatched word becomes. The same goes for "Normal"
// among the ranges.
constexpr Word<AI_Priority> kPriorityWords[] = {{"HCS", AI_Priority::HCS},
                                                {"LCS", AI_Priority::LCS},
                                                {"HMS", AI_Priority::HMS},
                                                {"LMS", AI_Priority::LMS},
                                                {"Far", AI_Priority::Far}};
constexpr Word<AI_BattleRange> kRangeWords[] = {
        {"Distance1", AI_BattleRange::Distance1}, {"Distance2", AI_BattleRange::Distance2},
        {"Distance3", AI_BattleRange::Distance3}, {"Distance4", AI_BattleRange::Distance4},
        {"Distance5", AI_BattleRange::Distance5}, {"Reckless", AI_BattleRange::Reckless},
        {"Offensive", AI_BattleRange::Offensive}, {"Defensive", AI_BattleRange::Defensive},
        {"Evasive", AI_BattleRange::Evasive},     {"Persistent", AI_BattleRange::Persistent}};

// The table's length is deduced, so entries can be added without touching anything else. An
// unknown word gives an empty optional, which leaves the fallback to the caller.
template<class Meaning, size_t count>
std::optional<Meaning> Read(const Word<Meaning> (&words)[count], std::string_view word)
{
	for(const Word<Meaning> &known : words)
		if(known.word == word)
			return known.meaning;
	return {};
}

// "Equal" and "Counter" are meant as a ship of that category sees them.
std::vector<Category> ReadShipWords(const std::vector<std::string> &words, MainCategory own)
{
	// The order of the words is kept, because the first category is tried first. For a BB,
	// "Counter", "Equal" and "Irrelevant" become CL, BB and All.
	std::vector<Category> categories;
	for(const std::string &word : words) {
		if(word == "Equal")
			categories.push_back(AI_TacticsStatus::GetShipType_Equal(own));
		else if(word == "Counter")
			categories.push_back(AI_TacticsStatus::GetShipType_Counter(own));
		else if(const auto category = Read(kShipWords, word))
			categories.push_back(*category);
	}
	return categories;
}

// From and to how many percent of her standard range a ship keeps off.
Vec2 BandOf(AI_BattleRange kind)
{
	switch(kind) {
	case AI_BattleRange::Reckless:
		// Both ends are alike, so there is nothing left to chance.
		return {30, 30};
	case AI_BattleRange::Offensive:
		return {30, 50};
	case AI_BattleRange::Persistent:
		return {40, 60};
	case AI_BattleRange::Defensive:
		return {70, 90};
	case AI_BattleRange::Evasive:
		return {90, 110};
	// Normal comes here. The fixed distances would too, but Get_AI_BattleRange answers those
	// before it asks for a band.
	default:
		return {50, 70};
	}
}

} // namespace

Category AI_TacticsStatus::GetShipType_Equal(MainCategory category)
{
	switch(category) {
	case MainCategory::BB:
		return Category::BB;
	case MainCategory::CL:
		return Category::CL;
	case MainCategory::DD:
		return Category::DD;
	// Whatever is not one of the three, squadrons included, counts as CV.
	default:
		return Category::CV;
	}
}

Category AI_TacticsStatus::GetShipType_Counter(MainCategory category)
{
	// Three of them form a ring: BB goes for CL, CL for DD and DD for BB. CV goes for BB as well.
	switch(category) {
	case MainCategory::CV:
	case MainCategory::DD:
		return Category::BB;
	case MainCategory::BB:
		return Category::CL;
	case MainCategory::CL:
		return Category::DD;
	default:
		return Category::CV;
	}
}

AI_BattleRange AI_TacticsStatus::ReadBattleRange(const std::string &word)
{
	return Read(kRangeWords, word).value_or(AI_BattleRange::Normal);
}

void AI_TacticsStatus::AiSetting_Custom(MainCategory category, const TacticsStatus &tacticsStatus)
{
	Target_CategoryTypeList = ReadShipWords(tacticsStatus.Shiptype, category);
	Target_Priority = Read(kPriorityWords, tacticsStatus.Priority).value_or(AI_Priority::Close);
	Target_Distance = ReadBattleRange(tacticsStatus.Distance);
}

void AI_TacticsStatus::AiSetting(MainCategory type, const CVTacticsData &cvData)
{
	switch(type) {
	case MainCategory::F:
		return AiSetting_Fighter(cvData.FighterTarget);
	case MainCategory::TB:
		return AiSetting_Attacker(cvData.TorpedoTarget, cvData.TorpedoPriority);
	case MainCategory::DB:
		return AiSetting_Attacker(cvData.DiveTarget, cvData.DivePriority);
	case MainCategory::FB:
	case MainCategory::SC:
	case MainCategory::AGR: {
		// These squadrons take nothing from cvData. One class is drawn at each call with
		// "Irrelevant" behind it, so a draw of BB reads as BB first, then All.
		constexpr const char *kClasses[] = {"CV", "BB", "CL", "DD"};
		return AiSetting_Attacker({kClasses[random::Range(0, int(std::size(kClasses)))], "Irrelevant"}, "Close");
	}
	default:
		return;
	}
}

void AI_TacticsStatus::AiSetting_Fighter(const std::vector<std::string> &target_Category)
{
	// Adds to the list, so it expects an empty one. "Equal" and "Counter" are not among the
	// aircraft words and are passed over. The priority is left alone, as GetFigherTarget goes by
	// distance.
	for(const std::string &word : target_Category)
		if(const auto category = Read(kAircraftWords, word))
			Target_CategoryTypeList.push_back(*category);
}

void AI_TacticsStatus::AiSetting_Attacker(const std::vector<std::string> &target_Category, const std::string &target_Priority)
{
	// Squadrons read the words as a CV does: "Equal" becomes CV and "Counter" BB.
	Target_CategoryTypeList = ReadShipWords(target_Category, MainCategory::CV);
	Target_Priority = Read(kPriorityWords, target_Priority).value_or(AI_Priority::Close);
}

float AI_TacticsStatus::Get_AI_BattleRange(float standardRange) const
{
	// Distance3 gives 300, whatever the standard range. This needs Distance1 to Distance5 to
	// follow one another in the enum, and IsFixed needs all other kinds to come after them.
	if(IsFixed(Target_Distance))
		return 100.f * float(int(Target_Distance) - int(AI_BattleRange::Distance1) + 1);
	const Vec2 band = BandOf(Target_Distance);
	// Drawn anew at each call, so a steady distance has to be kept by the caller. Defensive at a
	// standard range of 2000 gives 1400 to 1800, and with ai_BattleRangeStatic always 1800.
	return (ai_BattleRangeStatic ? band.y : random::Range(band.x, band.y)) * standardRange * 0.01f;
}
