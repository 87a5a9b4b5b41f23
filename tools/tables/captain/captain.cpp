/*
 * Builds a sample account on top of a beginner's records and writes it out. The player's records
 * and the bench's tables are put in force first, because rules such as RaiseBuilding and AddShip
 * take no player and work on whatever is in force. Four steps then lay the ground in a fixed
 * order, and after them run the additions that other files have registered through
 * CaptainAddition's constructor. The methods of Captain serve both: they make an item, give it a
 * free id and hand it to the rules to be added.
 */
#include "tools/tables/captain/captain.h"

#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "rules/building.h"
#include "rules/items.h"
#include "rules/resources.h"
#include "rules/sortie.h"
#include "tools/tables/plans.h"
#include "tools/tables/sample_account.h"

namespace {

// The list is made at the first call. Additions register while global objects of several files are
// being constructed, in no fixed order between files, so a plain global list might not exist yet.
std::vector<CaptainAddition::Add> &Additions()
{
	static std::vector<CaptainAddition::Add> additions;
	return additions;
}

// Tries 1, 2, 3 and so on until an id is free: with "X-1" owned, the next X becomes "X-2". It must
// run before the item joins the list, and it changes the item itself.
template<class T>
Ref<T> Named(Ref<T> item, const Records<T> &owned)
{
	int number = 1;
	while(FindInstance(owned, item->Index + "-" + std::to_string(number)))
		number++;
	item->InstanceId = item->Index + "-" + std::to_string(number);
	return item;
}

void Join(Captain &captain)
{
	PlayerData &data = captain.Player.PlayerData;
	// The join date comes first, because the agreed terms are made from it.
	captain.Player.m_AccountInfo.JoinDate = captain.Now.AddDays(-12);
	captain.Player.m_Terms = AgreedTerms(captain.Player.m_AccountInfo.JoinDate);
	captain.Player.AnalyticsStatus["PlayerLevel"] = data.Level = 14;
	data.Experience = 150;
	data.PlayTime = 19 * 3600;
	data.ShipInventory = data.CrewInventory = 80;
	data.CompleteTutorialIndex = {"Tutorial_000", "ReviewPopup"};
	for(const auto &tutorial : Tables().TutorialStatusList)
		data.CompleteTutorialIndex.push_back(tutorial->Index);
}

// The first chapter is won, and the second up to its eighth stage.
void Travel(Captain &captain)
{
	constexpr int kStars[] = {3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 2, 2, 1};
	PlayerRecords &player = captain.Player;
	auto stageAt = [](int number) {
		return CampaignStage{number / CampaignStage::kPerChapter, number % CampaignStage::kPerChapter};
	};
	// Counts the stages won so far, and so is also the number of the next stage, counted from 0
	// through all chapters.
	int won = 0;
	for(int stars : kStars) {
		const CampaignStage stage = stageAt(won++);
		player.BattleData.BattleStar[stage.Key()] = player.AnalyticsStatus["BattleFront(" + stage.Name() + ")"] = stars;
		player.BuildingData.NavalCommandData.BattleStar += stars;
		// A stage won with three stars counts as six battles, one with a single star as two.
		player.AnalyticsStatus["BattleCount"] += 2 * stars;
	}
	// After the loop this is the first stage not yet won. It gets an entry too, with no stars.
	player.BattleData.CurrentStage = stageAt(won).Key();
	player.BattleData.BattleStar[player.BattleData.CurrentStage] = 0;
}

// The stars let the naval command rise once more, and the others can follow it.
void GrowPort(Captain &captain)
{
	constexpr std::pair<const char *, int> kLevels[] = {{"NavalCommand", 3}, {"Port", 3},    {"TrainStation", 2}, {"Factory", 2},
	                                                    {"Dockyard", 3},     {"Academy", 2}, {"Lab", 2}};
	// Each loop ends only when RaiseBuilding really raises the level, so a level listed here must
	// be one that the stars from Travel allow.
	for(const auto &[building, level] : kLevels)
		while(BuildingOf(building).Level < level)
			RaiseBuilding(building);
	// Each dock gets an object of its own, since additions write their jobs through these
	// pointers.
	for(auto &dock : captain.Player.BuildingData.DockyardData.SlotDataList)
		dock = std::make_shared<DockyardSlotData>();
	captain.Player.BuildingData.NavalCommandData.ResourceChargeTime = captain.Now;

	// Stocked after the raises, so she holds at least these amounts whatever the raises did to
	// them.
	constexpr std::pair<const char *, int> kStock[] = {
	        {kGold, 120000}, {kDiamonds, 4000}, {kStone, 2400}, {kWood, 2600},   {kSupplies, 1800},    {kTestReports, 60},
	        {kPrium, 600},   {kLenium, 600},    {kBooks, 150},  {kFoods[0], 40}, {kPlateGrades[0], 60}};
	for(const auto &[material, count] : kStock)
		captain.Stock(material, count);
}

// The three ships of her first day lie idle.
void FormFleets(Captain &captain)
{
	// The carrier at the end takes place 0, so the six warships before her fill places 1 to 6, and
	// Nagato is the flagship.
	captain.Fleet(1,
	              {"BattleShip_jp_Nagato", "BattleShip_uk_Queen_Elizabeth", "Cruiser_us_Brooklyn", "Cruiser_jp_Furutaka",
	               "Destroyer_us_Fletcher", "Destroyer_jp_Fubuki", "Carrier_us_Langley"},
	              32, 2);
	captain.Fleet(2, {"BattleShip_jp_Kongo", "Cruiser_uk_Leander", "Cruiser_de_Leipzig", "Destroyer_uk_Cossack"}, 24);
	captain.Fleet(3, {"Cruiser_fr_La_Galissonniere", "Destroyer_fr_Guepard", "Destroyer_ru_Gnevny"}, 18);
	captain.Fleet(4, {"BattleShip_ru_Gangut", "Destroyer_de_Z1"}, 12);

	CommanderData &commander = *captain.Player.CommanderDataList.emplace_back(std::make_shared<CommanderData>());
	// The tie is kept on both sides: the fleet holds the commander's index, and the commander the
	// fleet's number, which counts from 1.
	commander.Index = captain.Player.FleetDataList[0]->Commander = "Commander_001";
	commander.Fleet = 1;
	commander.Proficiency = 25;
}

std::string MakeCaptain(Workbench &bench)
{
	PlayerRecords player = Beginner();
	RecordsInForce inForce(bench.Tables(), player);
	// A fixed moment instead of the clock, so that the times derived from it are the same on every
	// run.
	Captain captain{player, DateTime::Of(2026, 1, 1)};
	for(CaptainAddition::Add add : {Join, Travel, GrowPort, FormFleets})
		add(captain);
	for(CaptainAddition::Add add : Additions())
		add(captain);
	return WriteAccount("Captain", player, "", captain.Now);
}

const ContentMaker account("backend/accounts/captain.json", MakeCaptain);

} // namespace

CaptainAddition::CaptainAddition(Add add) { Additions().push_back(add); }

// A carrier keeps her index as her id, and brings her squadrons' orders and her aircraft.
PossessionShip &Captain::Ship(const std::string &index, int level, int completeness)
{
	const Ref<PossessionShip> ship = MakeShip(index, completeness, level);
	if(ship->Category != "CV") {
		AddShip(Named(ship, Player.ShipList));
		return *ship;
	}
	AddShip(ship);
	// The entry is added without a look for an older one, so callers should check that she doesn't
	// have this carrier yet, as ships.cpp does.
	Player.CVTacticsDataList.emplace_back(std::make_shared<CVTacticsData>())->Index = index;
	// "0" is an empty place. An aircraft that she already has is not added twice.
	for(const std::string &aircraft : ship->EquipList)
		if(aircraft != "0" && !FindIndex(Player.AircraftList, aircraft))
			Player.AircraftList.push_back(std::make_shared<AircraftData>(AircraftData{aircraft}));
	return *ship;
}

PossessionPart &Captain::Part(const std::string &index, int grade)
{
	// Returning the last part is right only because the new one goes to the end of the list; crews
	// and modules rely on the same.
	AddPart(Named(MakePart(index, grade, Now), Player.PartList));
	return *Player.PartList.back();
}

PossessionCrew &Captain::Crew(const std::string &index)
{
	AddCrew(Named(MakeCrew(index), Player.CrewList));
	return *Player.CrewList.back();
}

ModernizationData &Captain::Module(const std::string &index, int grade)
{
	AddModule(Named(MakeModule(index, grade), Player.ModernizationList));
	return *Player.ModernizationList.back();
}

void Captain::Stock(std::string_view material, int atLeast)
{
	// Only ever raises the count, so additions can ask for the same material in any order and the
	// largest amount holds.
	ResourceStack(material).Count = std::max(ResourceCount(material), atLeast);
}

FleetData &Captain::Fleet(int number, const std::vector<std::string> &indexes, int level, int completeness)
{
	// Number 0 turns into a huge index, so at() throws for it as it does for a number past the
	// last fleet.
	FleetData &fleet = *Player.FleetDataList.at(size_t(number - 1));
	int slot = 0;
	for(const std::string &index : indexes) {
		PossessionShip &ship = Ship(index, level, completeness);
		// Warships take 1, 2, 3 in the order given, and a carrier takes 0 without using up a
		// number. The list needs at least one warship, or place 1 has no flagship to give.
		PlaceInFleet(fleet, number, ship.Category == "CV" ? 0 : ++slot, ship);
	}
	fleet.FlagShipID = fleet.ShipList[1];
	return fleet;
}
