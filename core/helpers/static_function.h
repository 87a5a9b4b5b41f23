#pragma once
// What every screen asks: codes of the game as names, colours and icons, sums over fleets,
// points of events, fresh identifiers. Texts come back in the player's language; icons are
// sprite names.

#include "core/records/enums.h"
#include "core/records/facilities.h"
#include "core/records/owned.h"

namespace Orvendale {

class StaticFunction {
public:
	// --- Colours. Grades run from 1 (common) to 5 (masterpiece).
	static constexpr Color m_MasterPiece{1, 0.48235294f, 1, 1};
	static constexpr Color m_Unique{1, 0.9490196f, 0.23921569f, 1};
	static constexpr Color m_Rare{0.5686275f, 1, 0.23921569f, 1};
	static constexpr Color m_Uncommon{0.6784314f, 0.9843137f, 0.972549f, 1};
	static constexpr Color m_Common{1, 1, 1, 1};
	static constexpr Color Black{0.09411765f, 0.09411765f, 0.1254902f, 1};
	static constexpr Color White{0.972549f, 0.9882353f, 1, 1};
	static constexpr Color Gray{0.5019608f, 0.5019608f, 0.5333334f, 1};
	static constexpr Color DarkGray{0.2196078f, 0.2196078f, 0.2509804f, 1};
	static constexpr Color Green{0.03137255f, 0.9647059f, 0, 1};
	static constexpr Color Blue{0, 0.7607843f, 1, 1};
	static constexpr Color Red{0.8627451f, 0.145098f, 0.0627451f, 1};
	static constexpr Color Orange{1, 0.4313726f, 0.1019608f, 1};
	static constexpr Color Purple{0.53725f, 0.19607f, 0.70588f, 1};

	// By the names above; any other name is plain white whatever the alpha.
	static Color GetColor(std::string_view Type, float Alpha = 1);
	static Color GetCompletenessColor(int completeness);
	static Color GetAppraiseColor(int Appraise) { return GetCompletenessColor(Appraise); }
	static std::string GetCompleteness(int completeness);
	static float GetCompletenessFactor(int completeness);

	// --- Names and icons.
	static std::string ToRoman(int Num);
	static std::string CommanderRankName(int Rank);
	static std::string Commander_CountryFlag(std::string_view Nation);
	static std::string CategoryIconResource(std::string_view Type, std::string_view Category);
	static std::string GetShipCategoryImageName(std::string_view Category);
	static std::string GetShipCategory(std::string_view Category);
	static std::string GetAircraftCategory(std::string_view Category);
	static std::string GetPartCategoryString(std::string_view Category);
	static std::vector<std::string> Ship_EquipTypeList(const PossessionShip &possessionShip);
	static std::string GetStatusIconResource(std::string_view StautsIndex);
	static std::string GetShipStatusName(std::string_view Status);
	static Vec2 ShipSize(std::string_view Type);
	// One line that names an effect, with its amount unless that is 0.
	static std::string PartEffectDescription(std::string_view Category, std::string_view Type, std::string_view Calculate,
	                                         float Value);

	// --- The tactics screens: what stands at a position of their lists, and the text key of each code.
	static std::string GetTacticsShipType(int Order);
	static std::string GetTacticsPriority(int Order);
	static std::string GetTacticsDistance(int Order);
	static std::string GetCVTacticsDistance(int Order);
	static std::string GetFighterTacticsType(int Order);
	static std::string GetTacticsShipTypeString(std::string_view Type, std::string_view StringType);
	static std::string GetTacticsPriorityString(std::string_view Type, std::string_view StringType);
	static std::string GetTacticsDistanceString(std::string_view Type, std::string_view StringType);
	static std::string GetFighterTacticsTypeString(std::string_view Type);

	// Applies "Per_Plus", "Per_Minus", "Per_Multiply", "Int_Plus" or "Int_Minus" to a value.
	static int CalculateValue(std::string_view Calculate, float OriginValue, float EffectValue);

	// --- Fleets, by their position in the fleet list.
	static int FleetTotalLevel(int Fleet);
	static int FleetTotalOperationRadius(int Fleet);
	static int FleetTotalBattleScore(int Fleet);
	static int FleetTotalMaterial(int Fleet, DateTime utcNow); // supplies that a sortie costs
	static bool isEmptyFleet(const FleetData &fleetData);
	static bool AllFleetEmptyCheck(); // and says so to the player
	static bool isOverhaulFleet(int Fleet);
	static bool isEscortFleet(int Fleet);
	static bool isRouteRange(std::string_view Route, int OR); // every leg is within the radius

	// --- The account.
	static bool isEmptyTrain(const Ref<TrainData> &trainData) { return !trainData || trainData->Type.empty(); }
	static bool isEmptyDrydock(const Ref<DockyardSlotData> &dockyardSlotData)
	{
		return !dockyardSlotData || dockyardSlotData->Type.empty();
	}
	static int GetAccountRequireExp(int Level);
	// The player did this so many times: credits it to the events that run.
	static void EventPointCalculate(std::string_view Type, int Count, DateTime utcNow);
	// An identifier that no record of that kind ("Ship", "Part", "Crew") has.
	static std::string GenerateGUID(std::string_view Type);
};

} // namespace Orvendale
