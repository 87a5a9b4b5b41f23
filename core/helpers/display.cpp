/*
 * Turns codes from the game's records into what a screen shows: texts, names of pictures, colours
 * and sizes. Many answers come from the constant tables, which Find searches; FindText also passes
 * the key it found through the player's language, while icons and tactics options are handed out
 * as they stand in the table. A code that no table holds gives an empty text, a dash or a default
 * value, not an error. Tactics options take two steps: a position on the screen becomes a code,
 * and the code becomes a name.
 */
#include "core/helpers/static_function.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/text_files.h"
#include "core/texts/texts.h"

namespace {

// Both views point at string literals, which last as long as the program. A table filled from
// temporary strings would be left with dangling views.
struct Name {
	std::string_view code, name;
};

// What stands beside the code, or the fallback.
template<size_t Count>
std::string Find(const Name (&names)[Count], std::string_view code, std::string_view fallback = "")
{
	// The first match wins, so a code entered twice would never reach its second entry. Comparison
	// is exact, including upper and lower case.
	for(const Name &name : names)
		if(name.code == code)
			return std::string(name.name);
	return std::string(fallback);
}

// The same as a text in the player's language; nothing for an unknown code.
template<size_t Count>
std::string FindText(const Name (&names)[Count], std::string_view code)
{
	// An unknown code returns here as an empty string, so no text is looked up for an empty key.
	std::string key = Find(names, code);
	return key.empty() ? key : LocalizationText(key);
}

// The compiler counts the options from the braced list at the call, so the range check follows
// when an option is added. With four options, orders 0 to 3 are valid, and -1 or 4 gives a dash.
template<size_t Count>
std::string At(const char *const (&options)[Count], int order)
{
	return order >= 0 && order < int(Count) ? options[order] : "-";
}

// An option of the tactics screens has a name; its description is empty.
template<size_t Count>
std::string OptionText(const Name (&options)[Count], std::string_view code, std::string_view stringType)
{
	// The dash doubles as the sign for an unknown code, which therefore gives a dash whatever
	// stringType asks for. A known code gives its text key untranslated, because this goes through
	// Find and not FindText.
	std::string name = Find(options, code, "-");
	if(stringType == "Name" || name == "-")
		return name;
	return stringType == "Description" ? "" : "-";
}

// The second column holds text keys, not texts. A class without an entry here, such as SS, gets an
// empty text from GetShipCategory.
const Name kShipClasses[] = {{"BB", "Text_Shiptype_BB_Full"},
                             {"DD", "Text_Shiptype_DD_Full"},
                             {"CL", "Text_Shiptype_CL_Full"},
                             {"CV", "Text_Shiptype_CV_Full"}};

// Torpedo and dive bombers are T and D here but TB and DB in the tactics lists, so a code from
// there finds nothing in this table.
const Name kAircraftClasses[] = {
        {"F", "Text_AircraftType_F_Full"}, {"T", "Text_AircraftType_TB_Full"}, {"D", "Text_AircraftType_DB_Full"}};

const Name kPartKinds[] = {{"MainGun", "Stat_Ship_MainGun"},
                           {"SecondaryGun", "Stat_Ship_SecondaryGun"},
                           {"AAGun", "Stat_Ship_AAGun"},
                           {"Torpedo", "Stat_Ship_Torpedo"},
                           {"Armor", "Armor"},
                           {"Aromr", "Armor"}, // as some tables spell it
                           {"Module", "Module"}};

// Not the same set as kPartKinds: Hull stands only here and Armor only there, and Module leads to
// a different key. An effect whose block isn't listed is described by its stat alone.
const Name kEffectBlocks[] = {{"MainGun", "Stat_Ship_MainGun"}, {"SecondaryGun", "Stat_Ship_SecondaryGun"},
                              {"Torpedo", "Stat_Ship_Torpedo"}, {"AAGun", "Stat_Ship_AAGun"},
                              {"Hull", "Stat_Ship_Hull"},       {"Module", "Equipment_Name_Module"}};

// The codes don't say which block they belong to, so one entry serves several: Damage follows the
// name of the main gun as well as that of the torpedo. PartEffectDescription puts the two
// together.
const Name kEffectStats[] = {{"Range", "Stat_Ship_Range"},
                             {"RoundPerMin", "Stat_Ship_RoundPerMin"},
                             {"FireChance", "Stat_Ship_MainGun_FireChance"},
                             {"Penetration", "Stat_Ship_Penetration"},
                             {"Damage", "Stat_Ship_Damage"},
                             {"MaxFallAngle", "Stat_Ship_MainGun_MaxFallAngle"},
                             {"FloodChance", "Stat_Ship_Torpedo_FloodChance"},
                             {"Accuracy", "Stat_Ship_Accuracy"},
                             {"BeltArmor", "Stat_Ship_Hull_BeltArmor"},
                             {"DeckArmor", "Stat_Ship_Hull_DeckArmor"},
                             {"TurretArmor", "Stat_Ship_Hull_TurretArmor"},
                             {"Deception", "Stat_Ship_Hull_Deception"},
                             {"Maneuverability", "Stat_Ship_Hull_Maneuverability"},
                             {"RudderSpeed", "Effect_Stat_RudderSpeed"},
                             {"FloodResistance", "Stat_Ship_Hull_FloodResistance"},
                             {"DamageControlPerSec", "Stat_Ship_Hull_DamageControlPerSec"},
                             {"Survivability", "Stat_Ship_Hull_Survivability"},
                             {"FireResistance", "Stat_Ship_Hull_FireResistance"},
                             {"Precision", "Stat_Ship_MainGun_Precision"},
                             {"WarshipEXP", "Common_Stat_WarshipExp"},
                             {"CrewEXP", "Common_Stat_CrewExp"},
                             {"WreckChance", "Common_Stat_WreckageChance"},
                             {"Gold", "Common_Stat_GoldReward"},
                             {"RotationSpeed", "Stat_Ship_MainGun_RotationSpeed"},
                             {"TorpedoDefense", "Stat_Ship_Hull_TorpedoDefense"},
                             {"CriticalBonus", "Stat_Ship_MainGun_CriticalBonus"},
                             {"NearDamage", "Stat_Ship_MainGun_NearDamage"},
                             {"NonPierce", "Stat_Ship_MainGun_NonPierce"}};

// These are names of pictures and not text keys, so they are looked up without translation.
// Several stats share a picture; the three ranges, for example, all use Icon_Status_MainRange.
const Name kStatIcons[] = {{"TorpedoAttack", "Icon_Status_TorpedoAttack"},
                           {"Survivability", "Icon_Status_Survivability"},
                           {"SpeedTorpedo", "Icon_Status_SpeedTorpedo"},
                           {"ResistRate", "Icon_Status_ResistRate"},
                           {"Penetration", "Icon_Status_Penetration"},
                           {"MainMinDamage", "Icon_Status_MinMaxDamage"},
                           {"MainMaxDamage", "Icon_Status_MinMaxDamage"},
                           {"Maneuverability", "Icon_Status_Maneuverability"},
                           {"MainRange", "Icon_Status_MainRange"},
                           {"TorpedoRange", "Icon_Status_MainRange"},
                           {"SubRange", "Icon_Status_MainRange"},
                           {"MainHitRange", "Icon_Status_MainHitRange"},
                           {"IntervalTorpedo", "Icon_Status_IntervalTorpedo"},
                           {"MaxAmmunition", "Icon_Status_Fuel"},
                           {"MaxFuel", "Icon_Status_Fuel"},
                           {"EvadeRate", "Icon_Status_EvadeRate"},
                           {"Debuff", "Icon_Status_Debuff"},
                           {"MainArtilleryCorrection", "Icon_Status_Correction"},
                           {"MainPenetrationCorrection", "Icon_Status_Correction"},
                           {"SubPenetrationCorrection", "Icon_Status_Correction"},
                           {"SubArtilleryCorrection", "Icon_Status_Correction"},
                           {"MainCoolTime", "Icon_Status_CoolTime"},
                           {"SubCoolTime", "Icon_Status_CoolTime"},
                           {"TorpedoCoolTime", "Icon_Status_CoolTime"},
                           {"Artillery", "Icon_Status_Artillery"},
                           {"Armor", "Icon_Status_Armor"},
                           {"AAGuns", "Icon_Status_AA"}};

// Has codes of its own for some stats that kEffectStats also knows: GunRange here is Range there,
// and DamageControl is DamageControlPerSec, with the same text keys behind them. A code must be
// looked up in the table it was written for.
const Name kStatNames[] = {{"Survivability", "Stat_Ship_Hull_Survivability"},
                           {"Maneuverability", "Stat_Ship_Hull_Maneuverability"},
                           {"Deception", "Stat_Ship_Hull_Deception"},
                           {"TurretArmor", "Stat_Ship_Hull_TurretArmor"},
                           {"BeltArmor", "Stat_Ship_Hull_BeltArmor"},
                           {"DeckArmor", "Stat_Ship_Hull_DeckArmor"},
                           {"TorpedoDefense", "Stat_Ship_Hull_TorpedoDefense"},
                           {"FireResistance", "Stat_Ship_Hull_FireResistance"},
                           {"FloodResistance", "Stat_Ship_Hull_FloodResistance"},
                           {"DamageControl", "Stat_Ship_Hull_DamageControlPerSec"},
                           {"HangarCapacity", "Stat_Ship_FlightDeck_HangarCapacity"},
                           {"AirControlCapacity", "Stat_Ship_FlightDeck_AirControlCapacity"},
                           {"SquadronSize", "Stat_Ship_FlightDeck_SquadronSize"},
                           {"Launch", "Stat_Ship_FlightDeck_LaunchPerMin"},
                           {"Rearmament", "Stat_Ship_FlightDeck_RearmamentPerMin"},
                           {"FighterSquadron", "Stat_Ship_FlightDeck_FighterSquadron"},
                           {"TorpedoBomberSquadron", "Stat_Ship_FlightDeck_TorpedoBomberSquadron"},
                           {"DiveBomberSquadron", "Stat_Ship_FlightDeck_DiveBomberSquadron"},
                           {"FlightRange", "Stat_Ship_FlightDeck_Range"},
                           {"Damage", "Stat_Ship_Damage"},
                           {"Penetration", "Stat_Ship_Penetration"},
                           {"RoundPerMin", "Stat_Ship_RoundPerMin"},
                           {"GunRange", "Stat_Ship_Range"},
                           {"Accuracy", "Stat_Ship_Accuracy"},
                           {"Precision", "Stat_Ship_MainGun_Precision"},
                           {"MaxFallAngle", "Stat_Ship_MainGun_MaxFallAngle"},
                           {"RotationSpeed", "Stat_Ship_MainGun_RotationSpeed"},
                           {"FireChance", "Stat_Ship_MainGun_FireChance"},
                           {"TorpedoSpeed", "Stat_Ship_Torpedo_TorpedoSpeed"},
                           {"FloodChance", "Stat_Ship_Torpedo_FloodChance"}};

// The codes are those that GetTacticsShipType gives out. One added there but not here would show
// as a dash.
const Name kTargetNames[] = {{"CV", "Text_Shiptype_CV_Full"},
                             {"BB", "Text_Shiptype_BB_Full"},
                             {"CL", "Text_Shiptype_CL_Full"},
                             {"DD", "Text_Shiptype_DD_Full"},
                             {"SS", "Text_Shiptype_SS_Full"},
                             {"Counter", "Tactic_Warship_Filter_Attack_00"},
                             {"Equal", "Tactic_Warship_Filter_Attack_01"},
                             {"Irrelevant", "Tactic_Warship_Filter_Attack_02"}};

// Goes with the codes of GetTacticsPriority; the numbers at the end of the keys follow the same
// order, from 0 for LMS to 5 for Far.
const Name kPriorityNames[] = {{"LMS", "Tactic_Warship_Filter_Condition_00"},   {"HMS", "Tactic_Warship_Filter_Condition_01"},
                               {"LCS", "Tactic_Warship_Filter_Condition_02"},   {"HCS", "Tactic_Warship_Filter_Condition_03"},
                               {"Close", "Tactic_Warship_Filter_Condition_04"}, {"Far", "Tactic_Warship_Filter_Condition_05"}};

// Goes with GetTacticsDistance in the same way. The distances of carriers, from
// GetCVTacticsDistance, have no entries here.
const Name kDistanceNames[] = {
        {"Normal", "Tactic_Warship_Filter_CombatDistance_00"},    {"Reckless", "Tactic_Warship_Filter_CombatDistance_01"},
        {"Offensive", "Tactic_Warship_Filter_CombatDistance_02"}, {"Defensive", "Tactic_Warship_Filter_CombatDistance_03"},
        {"Evasive", "Tactic_Warship_Filter_CombatDistance_04"},   {"Persistent", "Tactic_Warship_Filter_CombatDistance_05"}};

// The three aircraft codes stand for themselves, while Irrelevant leads to a text key, the same
// one that ship targets use.
const Name kFighterTargetNames[] = {{"F", "F"}, {"TB", "TB"}, {"DB", "DB"}, {"Irrelevant", "Tactic_Warship_Filter_Attack_02"}};

} // namespace

// Alpha applies to the named colours only. An unknown name gives a default Color, whatever Alpha
// was passed.
Color StaticFunction::GetColor(std::string_view Type, float Alpha)
{
	const std::pair<std::string_view, Color> colors[] = {{"Black", Black},       {"White", White},   {"Gray", Gray},
	                                                     {"DarkGray", DarkGray}, {"Green", Green},   {"Blue", Blue},
	                                                     {"Red", Red},           {"Orange", Orange}, {"Purple", Purple}};
	for(const auto &[name, color] : colors)
		if(name == Type)
			return color.WithAlpha(Alpha);
	return {};
}

Color StaticFunction::GetCompletenessColor(int completeness)
{
	const Color colors[] = {m_Common, m_Uncommon, m_Rare, m_Unique, m_MasterPiece};
	// Grades count from 1 and the array from 0, so 1 gives m_Common and 5 m_MasterPiece. The check
	// keeps 0 and 6 from reading outside the array.
	return completeness >= 1 && completeness <= 5 ? colors[completeness - 1] : Color();
}

std::string StaticFunction::GetCompleteness(int completeness)
{
	const char *const names[] = {"Common", "Uncommon", "Rare", "Unique", "Masterpiece"};
	// The English name is just the end of a text key: grade 4 looks up Text_Perfection_Unique. The
	// order must match the colours in GetCompletenessColor, or a grade would show the colour of
	// another.
	return completeness >= 1 && completeness <= 5 ? LocalizationText(std::string("Text_Perfection_") + names[completeness - 1])
	                                              : "";
}

std::string StaticFunction::ToRoman(int Num)
{
	// Must run from large to small with the subtractive pairs in their places, since the loop
	// takes the largest value that still fits. 1994 becomes M, CM, XC and IV; without the pairs it
	// would come out as MDCCCCLXXXXIIII. Zero and negative numbers give an empty string.
	const std::pair<int, const char *> signs[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
	                                              {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
	                                              {5, "V"},    {4, "IV"},   {1, "I"}};
	std::string roman;
	for(auto [value, sign] : signs)
		for(; Num >= value; Num -= value)
			roman += sign;
	return roman;
}

std::string StaticFunction::CommanderRankName(int Rank)
{
	return Rank >= 1 && Rank <= 5 ? LocalizationText("UI_Menu_HQ_03_03_FleetAdmiral") : "";
}

std::string StaticFunction::Commander_CountryFlag(std::string_view Nation)
{
	// Only these nations get the name of a flag. For others the answer is empty, so the caller has
	// to cope with having no picture.
	for(std::string_view known : {"US", "UK", "JP", "DE", "RU"})
		if(Nation == known)
			return "Emblem_Category_NationalFlag_" + std::string(Nation);
	return "";
}

std::string StaticFunction::CategoryIconResource(std::string_view Type, std::string_view Category)
{
	const Name prefixes[] = {{"Ship", "UI_Icon_ShipType_"}, {"Part", "UI_Icon_Equipment_State_"}};
	std::string prefix = Find(prefixes, Type);
	// Ship and BB give UI_Icon_ShipType_BB. Only the type is checked: an unknown one gives an
	// empty name, but the category is appended whatever it is.
	return prefix.empty() ? prefix : prefix + std::string(Category);
}

std::string StaticFunction::GetShipCategoryImageName(std::string_view Category)
{
	// Checks the class before the name is put together, which CategoryIconResource leaves to its
	// callers.
	for(std::string_view known : {"CV", "BB", "CL", "DD", "SS"})
		if(Category == known)
			return CategoryIconResource("Ship", Category);
	return "";
}

std::string StaticFunction::GetShipCategory(std::string_view Category) { return FindText(kShipClasses, Category); }
std::string StaticFunction::GetAircraftCategory(std::string_view Category) { return FindText(kAircraftClasses, Category); }
std::string StaticFunction::GetPartCategoryString(std::string_view Category) { return FindText(kPartKinds, Category); }

// Goes through the equipment in its own order and finds each part among those the player owns. An
// identifier that matches no owned part is passed over, so the result can be shorter than
// EquipList and its positions needn't agree with it.
std::vector<std::string> StaticFunction::Ship_EquipTypeList(const PossessionShip &possessionShip)
{
	std::vector<std::string> types;
	for(const std::string &equipped : possessionShip.EquipList)
		for(const Ref<PossessionPart> &part : Player().PartList)
			if(part->InstanceId == equipped) {
				// The type is what stands before the first underscore: an index like Torpedo_01
				// gives Torpedo. Without an underscore find returns npos, and the whole index is
				// taken.
				types.push_back(part->Index.substr(0, part->Index.find('_')));
				// Leaves the search through the parts, not the walk through the equipment, so each
				// identifier adds at most one type.
				break;
			}
	return types;
}

std::string StaticFunction::GetStatusIconResource(std::string_view StautsIndex) { return Find(kStatIcons, StautsIndex); }
std::string StaticFunction::GetShipStatusName(std::string_view Status) { return FindText(kStatNames, Status); }

Vec2 StaticFunction::ShipSize(std::string_view Type)
{
	// The height is always 1. Any type but the three named, an unknown one included, is 5 wide.
	return {Type == "BattleShip" ? 4 : Type == "Cruiser" ? 3 : Type == "Destroyer" ? 2 : 5, 1};
}

// Builds a line from block, stat and amount. With MainGun, Damage, a Calculate that contains Per
// and a Value of 5, it is the gun's name, the damage's name and +5%.
std::string StaticFunction::PartEffectDescription(std::string_view Category, std::string_view Type, std::string_view Calculate,
                                                  float Value)
{
	std::string line = FindText(kEffectBlocks, Category);
	// When the block has no name, the stat opens the line and is used as it is. Otherwise it comes
	// after a separator and goes through InsideALine, as it then stands in the middle.
	const std::string stat = FindText(kEffectStats, Type), language = CurrentLanguage();
	// Russian and German can't set the two names side by side as the other languages do.
	line += line.empty() ? stat : (language == "Rus" || language == "Deu" ? ": " : " ") + InsideALine(stat, language);
	// Without an amount the line ends after the names, with no sign or unit.
	if(Value == 0)
		return line;
	// The sign is read from Calculate and not from Value: anything that contains Minus subtracts,
	// and the rest adds.
	line += Calculate.find("Minus") != Calculate.npos ? " -" : " +";
	return line + Format(Value) + AmountUnit(Calculate);
}

// Looks for Per anywhere in the word, so it combines freely with the Minus that decides the sign.
// PartEffectDescription sets the result right behind the number.
const char *StaticFunction::AmountUnit(std::string_view Calculate) { return Calculate.find("Per") != Calculate.npos ? "%" : ""; }

// The order is the option's position, counted from 0: 0 is CV and 5 is Counter. An option put in
// the middle would shift the meaning of the numbers after it.
std::string StaticFunction::GetTacticsShipType(int Order)
{
	return At({"CV", "BB", "CL", "DD", "SS", "Counter", "Equal", "Irrelevant"}, Order);
}
std::string StaticFunction::GetTacticsPriority(int Order) { return At({"LMS", "HMS", "LCS", "HCS", "Close", "Far"}, Order); }
std::string StaticFunction::GetTacticsDistance(int Order)
{
	return At({"Normal", "Reckless", "Offensive", "Defensive", "Evasive", "Persistent"}, Order);
}
// Runs downwards, unlike its name might suggest: order 0 is Distance5 and order 4 is Distance1.
std::string StaticFunction::GetCVTacticsDistance(int Order)
{
	return At({"Distance5", "Distance4", "Distance3", "Distance2", "Distance1"}, Order);
}
std::string StaticFunction::GetFighterTacticsType(int Order) { return At({"F", "TB", "DB", "Irrelevant"}, Order); }

// For Counter and Name this gives Tactic_Warship_Filter_Attack_00, a key that still has to be
// translated. Description gives an empty string, and any other StringType a dash.
std::string StaticFunction::GetTacticsShipTypeString(std::string_view Type, std::string_view StringType)
{
	return OptionText(kTargetNames, Type, StringType);
}
std::string StaticFunction::GetTacticsPriorityString(std::string_view Type, std::string_view StringType)
{
	return OptionText(kPriorityNames, Type, StringType);
}
std::string StaticFunction::GetTacticsDistanceString(std::string_view Type, std::string_view StringType)
{
	return OptionText(kDistanceNames, Type, StringType);
}
// Takes no StringType, as there is no description to ask for. F, TB and DB come back unchanged,
// and an unknown code gives a dash.
std::string StaticFunction::GetFighterTacticsTypeString(std::string_view Type) { return Find(kFighterTargetNames, Type, "-"); }
