#pragma once
// What every screen asks: codes of the game as names, colours and icons. Texts come back in
// the player's language; icons are sprite names. What fleets and accounts add up to is
// decided in rules/, under the same name.

#include "core/records/enums.h"
#include "core/records/owned.h"

namespace StaticFunction {

// --- Colours. Grades run from 1 (common) to 5 (masterpiece).
inline constexpr Color m_MasterPiece{1, 0.48235294f, 1, 1};
inline constexpr Color m_Unique{1, 0.9490196f, 0.23921569f, 1};
inline constexpr Color m_Rare{0.5686275f, 1, 0.23921569f, 1};
inline constexpr Color m_Uncommon{0.6784314f, 0.9843137f, 0.972549f, 1};
inline constexpr Color m_Common{1, 1, 1, 1};
inline constexpr Color Black{0.09411765f, 0.09411765f, 0.1254902f, 1};
inline constexpr Color White{0.972549f, 0.9882353f, 1, 1};
inline constexpr Color Gray{0.5019608f, 0.5019608f, 0.5333334f, 1};
inline constexpr Color DarkGray{0.2196078f, 0.2196078f, 0.2509804f, 1};
inline constexpr Color Green{0.03137255f, 0.9647059f, 0, 1};
inline constexpr Color Blue{0, 0.7607843f, 1, 1};
inline constexpr Color Red{0.8627451f, 0.145098f, 0.0627451f, 1};
inline constexpr Color Orange{1, 0.4313726f, 0.1019608f, 1};
inline constexpr Color Purple{0.53725f, 0.19607f, 0.70588f, 1};

// By the names above; any other name is plain white whatever the alpha.
Color GetColor(std::string_view Type, float Alpha = 1);
Color GetCompletenessColor(int completeness);
inline Color GetAppraiseColor(int Appraise) { return GetCompletenessColor(Appraise); }
std::string GetCompleteness(int completeness);

// --- Names and icons.
std::string ToRoman(int Num);
std::string CommanderRankName(int Rank);
std::string Commander_CountryFlag(std::string_view Nation);
std::string CategoryIconResource(std::string_view Type, std::string_view Category);
std::string GetShipCategoryImageName(std::string_view Category);
std::string GetShipCategory(std::string_view Category);
std::string GetAircraftCategory(std::string_view Category);
std::string GetPartCategoryString(std::string_view Category);
std::vector<std::string> Ship_EquipTypeList(const PossessionShip &possessionShip);
std::string GetStatusIconResource(std::string_view StautsIndex);
std::string GetShipStatusName(std::string_view Status);
Vec2 ShipSize(std::string_view Type);
// One line that names an effect, with its amount unless that is 0.
std::string PartEffectDescription(std::string_view Category, std::string_view Type, std::string_view Calculate, float Value);
// What follows an effect's amount: "%", or nothing for one in points.
const char *AmountUnit(std::string_view Calculate);

// --- The tactics screens: what stands at a position of their lists, and the text key of each code.
std::string GetTacticsShipType(int Order);
std::string GetTacticsPriority(int Order);
std::string GetTacticsDistance(int Order);
std::string GetCVTacticsDistance(int Order);
std::string GetFighterTacticsType(int Order);
std::string GetTacticsShipTypeString(std::string_view Type, std::string_view StringType);
std::string GetTacticsPriorityString(std::string_view Type, std::string_view StringType);
std::string GetTacticsDistanceString(std::string_view Type, std::string_view StringType);
std::string GetFighterTacticsTypeString(std::string_view Type);

// True when there is no fleet that could sail; the player is told so.
bool AllFleetEmptyCheck();

} // namespace StaticFunction

namespace Orvendale {
namespace StaticFunction = ::StaticFunction;
}
