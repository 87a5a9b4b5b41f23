// Accounts to try the game with. They are made from the one that new players start with, and
// take their ships and equipment from the tables, so that they stay right when these change.

#include "core/records/catalogue.h"
#include "core/records/empty_slot.h"
#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/unit_spec.h"
#include "rules/items.h"
#include "rules/sortie.h"
#include "rules/train_station.h"
#include "tools/tables/plans.h"
#include "tools/tables/sample_account.h"

namespace {

// Fixed dates, so that an account doesn't depend on the day it is made. What is stamped kPast has
// long run out, while the deletion set for kFuture stays pending.
const DateTime kPast = DateTime::Of(2026, 1, 1), kFuture = DateTime::Of(2099, 1, 1);

// Named before the new rules came: all that the back end has is what the old port is worth.
std::string Old(Workbench &)
{
	Records<MaterialData> worth;
	for(const char *text :
	    {"60000 Resource_001", "900 Resource_002", "2500 Resource_101", "2500 Resource_102", "60 Resource_502"}) {
		Goods goods = ParseGoods(text);
		worth.push_back(std::make_shared<MaterialData>(MaterialData{goods.Index, goods.Count}));
	}
	// Both keys get the same list, so what the conversion is said to have yielded agrees with what
	// the account holds.
	DataMap records;
	for(const char *key : {"ConversionResult", "MaterialList"})
		records[key] = ToJson(worth);
	return WriteAccount("OldSalt", records);
}
const ContentMaker old("backend/accounts/old.json", Old);

const ContentMaker withoutTerms("backend/accounts/terms.json",
                                [](Workbench &) { return WriteAccount("Newcomer", Beginner(), "Terms"); });

std::string Leaving(Workbench &)
{
	PlayerRecords player = Beginner();
	player.m_Terms = AgreedTerms(kPast);
	player.m_AccountInfo.DeletePropose = true;
	player.m_AccountInfo.DeleteDate = kFuture;
	return WriteAccount("Farewell", player);
}
const ContentMaker leaving("backend/accounts/leaving.json", Leaving);

// --- A port that has grown for a long time

template<class T>
Records<T> Rows(Workbench &bench, const std::string &table)
{
	return FromJson<Records<T>>(bench.Table(table), table);
}

// Grows a beginner's account into a veteran's, one list after another. Make is for one call per
// object: crews, parts, commanders, modules and mail are appended without clearing, so a second
// call would add them twice.
class Veteran {
public:
	explicit Veteran(Workbench &bench) : m_Bench(bench), m_Player(Beginner()), m_InForce(bench.Tables(), m_Player) {}

	// The order matters. Crews, parts and fleets need the ships, FormFleets needs the commanders,
	// PaintFirstFleet goes by the fleet number that a ship has, and Travel copies the player level
	// that GrowPort sets.
	PlayerRecords Make()
	{
		GrowPort();
		BuildShips();
		HireCrews();
		FitParts();
		AppointCommanders();
		StoreModules();
		FormFleets();
		PaintFirstFleet();
		OrderSquadrons();
		Travel();
		ReceiveMail();
		return m_Player;
	}

private:
	// FormFleets takes 10 * 6 = 60 different ships and ten commanders without checking, so the
	// tables have to yield at least that many.
	static constexpr int kFleets = 10, kFleetShips = 6;

	// One counter serves all kinds, so no number comes twice: if the last ship is SHIP-80, the
	// first crew is CREW-81. AddPart also uses the counter to vary its parts.
	std::string NewId(const char *kind) { return std::string(kind) + "-" + std::to_string(++m_LastId); }

	// The jobs are long done, so that there is something to collect wherever the player looks.
	void GrowPort()
	{
		constexpr int kLevel = 9; // the first that allows ten fleets
		m_Player.m_Terms = AgreedTerms(kPast);
		m_Player.m_AccountInfo.JoinDate = kPast;
		m_Player.PlayerData.Level = 60;
		m_Player.PlayerData.PlayTime = 140 * 3600;
		m_Player.PlayerData.BermudaLevel = 5;
		m_Player.PlayerData.ShipInventory = m_Player.PlayerData.PartInventory = m_Player.PlayerData.CrewInventory =
		        m_Player.PlayerData.ModernizationInventory = 300;
		for(const auto &tutorial : Rows<TutorialStatus>(m_Bench, "TutorialStatus"))
			m_Player.PlayerData.CompleteTutorialIndex.push_back(tutorial->Index);
		m_Player.PlayerData.CompleteTutorialIndex.push_back("ReviewPopup");
		BuildingData &port = m_Player.BuildingData;
		for(int *level : {&port.NavalCommandData.Level, &port.PortData.Level, &port.TrainStationData.Level,
		                  &port.FactoryData.Level, &port.DockyardData.Level, &port.AcademyData.Level, &port.LabData.Level})
			*level = kLevel;
		port.NavalCommandData.BattleStar = 90;
		port.NavalCommandData.ResourceChargeTime = kPast;
		port.NavalCommandData.WarEffortList = {kShipyardSubsidy, kFlotillaDrill, kLoadingTrials, kEscortContracts};
		port.TrainStationData.TrainSlot = 3;
		port.TrainStationData.isPremium = true;
		port.TrainStationData.TrainList[0] =
		        std::make_shared<TrainData>(TrainData{"GoldMaterial", kPast, kTrainTimes.back(), 0.5f});
		// Growing the list leaves null entries, so each slot is given an object of its own. Those
		// that were there before are replaced as well.
		port.DockyardData.SlotDataList.resize(6);
		for(auto &dock : port.DockyardData.SlotDataList)
			dock = std::make_shared<DockyardSlotData>();
		port.PortData.EscortList.clear();
		for(int chapter = 1; chapter <= 5; ++chapter)
			for(int stage = 1; stage <= 3; ++stage)
				port.PortData.EscortList.push_back(std::make_shared<EscortData>(chapter, stage));
		for(auto &[consumable, level] : port.LabData.ConsumableLevel)
			level = 3;
		// Only materials that the beginner's list already names are raised; none is added here.
		for(const auto &material : m_Player.MaterialList)
			material->Count = material->Index == kGold ? 500000 : 2000;
	}

	void BuildShip(const ShipPlan &plan, int level, int completeness)
	{
		const Ref<PossessionShip> ship = MakeShip(plan.Index(), completeness, level);
		if(plan.Type != "CV")
			ship->InstanceId = NewId("SHIP");
		// Spreads the stress over 0 to 29 by level: a ship of level 52 gets 22, one of level 60
		// gets 0.
		ship->HullStress = float(level % 30);
		AddShip(ship);
	}

	// One of each type, weakest first, from new to fully grown. The classes take turns, so that neighbours make a fleet.
	void BuildShips()
	{
		m_Player.ShipList.clear();
		m_Player.AircraftList.clear();
		m_Player.CollectionData.ShipCollection.clear();
		// Counts the ships seen so far of each grade and type; the count becomes the second half
		// of the sorting key. Two destroyers and a cruiser of grade 3 get (3,0), (3,1) and (3,0),
		// so the cruiser comes between the destroyers. Equal keys keep the order in which they
		// were inserted.
		std::map<std::pair<int, std::string>, int> turns;
		std::multimap<std::pair<int, int>, const ShipPlan *> order;
		for(const ShipPlan &plan : m_Bench.Ships())
			if(!plan.Npc && (plan.Type != "CV" || !plan.Premium))
				order.emplace(std::pair(plan.Grade, turns[{plan.Grade, plan.Type}]++), &plan);
		// The number of ships already in the list varies level and completeness within a grade.
		// With 7 ships there, one of grade 3 gets level 45 + 7 = 52 and completeness 1 + 10 % 5 =
		// 1. From grade 7 on the level is always 100.
		for(const auto &[place, plan] : order)
			BuildShip(*plan, std::min(100, 15 * plan->Grade + int(m_Player.ShipList.size()) % 20),
			          1 + (plan->Grade + int(m_Player.ShipList.size())) % 5);
		for(const auto &aircraft : Rows<UnitSpecStatus>(m_Bench, "UnitSpecStatus"))
			if(aircraft->Category == "F" || aircraft->Category == "T" || aircraft->Category == "D")
				m_Player.AircraftList.push_back(std::make_shared<AircraftData>(AircraftData{aircraft->Index}));
	}

	void HireCrews()
	{
		Records<CrewStatus> crews = Rows<CrewStatus>(m_Bench, "CrewStatus");
		// Goes through the crews twice: the first round goes aboard, the second stays ashore. Only
		// the second writes to the collection, so each crew is entered there once.
		for(size_t i = 0; i < 2 * crews.size(); ++i) {
			auto crew = std::make_shared<PossessionCrew>();
			crew->InstanceId = NewId("CREW");
			crew->Index = crews[i % crews.size()]->Index;
			// Stays within 20 to 99: for i = 12 it is 20 + 84 % 80 = 24.
			crew->Proficiency = 20 + int(i * 7 % 80);
			// Counts from the end, so the strongest ships are manned first. The ship is looked up
			// for crews ashore too, so the list must hold at least twice as many ships as there
			// are kinds of crew.
			PossessionShip &ship = *m_Player.ShipList[m_Player.ShipList.size() - 1 - i];
			bool aboard = i < crews.size();
			crew->EquipShipID = aboard ? ship.InstanceId : kEmptySlot;
			if(aboard)
				ship.CrewList[0] = crew->InstanceId;
			else
				m_Player.CollectionData.CrewCollection.push_back(
				        std::make_shared<CollectionStatus>(CollectionStatus{crew->Index, false, false}));
			m_Player.CrewList.push_back(crew);
		}
	}

	// Of each kind one that is fitted, if some ship takes it, and one in store.
	void FitParts()
	{
		for(const auto &part : Rows<PartStatus>(m_Bench, "PartStatus")) {
			m_Player.CollectionData.PartCollection.push_back(
			        std::make_shared<CollectionStatus>(CollectionStatus{part->Index, false, false}));
			// The part has to be in PartList before the next search, because FindShipFor reads
			// there what each ship already carries. If no ship takes it, both copies end up in
			// store.
			AddPart(*part, FindShipFor(*part));
			AddPart(*part, nullptr);
		}
	}

	void AppointCommanders()
	{
		for(const auto &commander : Rows<CommanderStatus>(m_Bench, "CommanderStatus")) {
			auto data = std::make_shared<CommanderData>();
			data->Index = commander->Index;
			data->Proficiency = 40;
			m_Player.CommanderDataList.push_back(data);
		}
	}

	void StoreModules()
	{
		for(const auto &module : Rows<ModernizationStatus>(m_Bench, "ModernizationStatusList")) {
			// Grades run from 1 to 5 in turn with the number of modules stored, so each row of the
			// table needs a value for all five.
			const auto data = MakeModule(module->Index, 1 + int(m_Player.ModernizationList.size()) % 5);
			data->InstanceId = NewId("MODULE");
			const auto &effect = data->ModList[0];
			effect->Grade = data->Grade;
			effect->Category = module->Category;
			effect->Type = module->Type;
			effect->ValueType = module->ValueType;
			// Grades count from 1 but the values from 0, hence the step back. An entry of 25 gives
			// an effect of 2.5.
			effect->Value = module->Grade[size_t(data->Grade - 1)] * 0.1f;
			m_Player.ModernizationList.push_back(data);
		}
	}

	void AddPart(const PartStatus &part, PossessionShip *ship)
	{
		// m_LastId + 1 is the number that NewId hands out on the next line, so both figures follow
		// from the part's own id: PART-137 is made with 1 + 137 % 5 = 3 and gets level 1 + 137 %
		// 10 = 8.
		const Ref<PossessionPart> owned = MakePart(part.Index, 1 + (m_LastId + 1) % 5, kPast);
		owned->InstanceId = NewId("PART");
		owned->Level = 1 + m_LastId % 10;
		owned->EquipShipID = ship ? ship->InstanceId : kEmptySlot;
		// Ship and part name each other, so both sides are set. The search must find an empty
		// slot, since its result is used unchecked; FindShipFor picks only ships that have one, as
		// long as EquipMax is at most 4.
		if(ship)
			*std::find(ship->EquipList.begin(), ship->EquipList.end(), kEmptySlot) = owned->InstanceId;
		m_Player.PartList.push_back(owned);
	}

	// A ship carries one part of a kind.
	PossessionShip *FindShipFor(const PartStatus &part)
	{
		// The list starts with the weakest, so a part goes to the weakest ship that can take it.
		for(const auto &ship : m_Player.ShipList) {
			bool fits = ship->Category == "BB" ? part.EquipBB : ship->Category == "CL" ? part.EquipCL : part.EquipDD;
			for(const auto &other : m_Player.PartList)
				fits = fits && (other->EquipShipID != ship->InstanceId || other->Category != part.EquipmentType);
			// EquipMax limits how many of the four slots may be filled. With EquipMax 2, more than
			// two must still be empty: a ship with four or three empty slots takes a part, one
			// with two doesn't.
			if(fits && std::count(ship->EquipList.begin(), ship->EquipList.end(), kEmptySlot) > 4 - ship->EquipMax)
				return ship.get();
		}
		return nullptr;
	}

	void FormFleets()
	{
		m_Player.FleetDataList.clear();
		for(int number = 1; number <= kFleets; ++number) {
			auto fleet = std::make_shared<FleetData>(FleetData::MakeEmpty());
			// The strongest sail in the first fleet.
			for(int slot = 1; slot <= kFleetShips; ++slot) {
				// Takes six ships at a time from the end of the list, keeping their order. Of 100
				// ships, fleet 1 gets indices 94 to 99 and fleet 2 gets 88 to 93, so slot 6 holds
				// the strongest of its fleet.
				PossessionShip &ship = *m_Player.ShipList[m_Player.ShipList.size() - size_t(number * kFleetShips - slot + 1)];
				PlaceInFleet(*fleet, number, slot, ship);
			}
			// Slot 0 is the carrier's. The last carrier joins the first fleet, and when they run
			// out the remaining fleets sail without one.
			if(size_t(number) <= m_Player.CarrierList.size()) {
				PossessionShip &carrier = *m_Player.CarrierList[m_Player.CarrierList.size() - size_t(number)];
				PlaceInFleet(*fleet, number, 0, carrier);
			}
			// Read only after the slots are filled; before that there is no ship to name.
			fleet->FlagShipID = fleet->ShipList[1];
			fleet->Commander = m_Player.CommanderDataList[size_t(number - 1)]->Index;
			m_Player.CommanderDataList[size_t(number - 1)]->Fleet = number;
			m_Player.FleetDataList.push_back(fleet);
		}
	}

	void PaintFirstFleet()
	{
		for(const auto &ship : m_Player.ShipList) {
			if(ship->Fleet != 1)
				continue;
			// The camouflage is named after the model, which the plan knows, so the plan is looked
			// up by the ship's index.
			for(const ShipPlan &plan : m_Bench.Ships())
				if(plan.Index() == ship->Index)
					ship->EquipCamouflage = "Camouflage_" + plan.Model() + "_Dazzle";
			ship->EquipSignal = "1_Signal_03";
			ship->EquipFlag = "1_Flag_08";
			// What the ship wears must also be among what is owned, next to the plain defaults.
			std::vector<std::string> owned = {"Default",         "1_Signal_00",  "1_Flag_00", ship->EquipCamouflage,
			                                  ship->EquipSignal, ship->EquipFlag};
			m_Player.CamouflageDataList.push_back(std::make_shared<CamouflageData>(CamouflageData{ship->Index, owned}));
		}
	}

	void OrderSquadrons()
	{
		for(const auto &carrier : m_Player.CarrierList) {
			auto tactics = std::make_shared<CVTacticsData>();
			tactics->Index = carrier->Index;
			m_Player.CVTacticsDataList.push_back(tactics);
		}
	}

	// The campaign is won but for its last chapter.
	void Travel()
	{
		// Chapters count from 0 here: 0, 1 and 2 are won with full stars, and the player stands at
		// the first stage of the fourth.
		constexpr CampaignStage kReached{3, 0};
		m_Player.BattleData.BattleStar.Clear();
		for(int chapter = 0; chapter < kReached.Chapter; ++chapter)
			for(CampaignStage stage{chapter, 0}; stage.Stage < CampaignStage::kPerChapter; ++stage.Stage) {
				m_Player.BattleData.BattleStar[stage.Key()] = CampaignStage::kStars;
				m_Player.AnalyticsStatus["BattleFront(" + stage.Name() + ")"] = CampaignStage::kStars;
			}
		m_Player.BattleData.CurrentStage = kReached.Key();
		m_Player.BattleData.BattleStar[kReached.Key()] = 0;
		// Reckons one battle for each star won.
		m_Player.AnalyticsStatus["BattleCount"] = kReached.Chapter * CampaignStage::kPerChapter * CampaignStage::kStars;
		m_Player.AnalyticsStatus["PlayerLevel"] = m_Player.PlayerData.Level;
	}

	void ReceiveMail()
	{
		auto mail = std::make_shared<MailData>();
		mail->InitDate = kPast;
		mail->Type = "Event";
		mail->Name = "Event_Attendance_Name";
		mail->Description = "Event_Attendance_Description";
		mail->ItemType = "Material";
		mail->ItemIndex = kDiamonds;
		mail->ItemGrade = 5;
		mail->ItemCount = 100;
		m_Player.MailDataList.push_back(mail);
	}

	Workbench &m_Bench;
	PlayerRecords m_Player;
	// Must stay below m_Player: members are initialised in the order of their declaration, and
	// this one is handed the player's records. It also goes first when the object is destroyed.
	RecordsInForce m_InForce;
	int m_LastId = 0;
};

const ContentMaker veteran("backend/accounts/veteran.json",
                           [](Workbench &bench) { return WriteAccount("Veteran", Veteran(bench).Make()); });

// --- Veterans who have played a ranked season, so that others find them as opponents and on the leaderboards

struct Standing {
	// Filled by position, so the order of the fields matters to the accounts below. The last two
	// may be left out and are then 0.
	int Season, Fleet, Score, Wins, Battles;
	int Ranking = 0;
	int BattleStars = 0; // if more than the veteran has
};

std::string Ranked(Workbench &bench, const std::string &name, Standing standing)
{
	PlayerRecords player = Veteran(bench).Make();
	// The Veteran above is gone by the end of its statement, and its own RecordsInForce with it,
	// so this player's records are put in force anew for the calls below.
	RecordsInForce inForce(bench.Tables(), player);
	int &stars = player.BuildingData.NavalCommandData.BattleStar;
	// Never takes stars away: the veteran's 90 become 150 for the champion, and stay 90 where no
	// number is given.
	stars = std::max(stars, standing.BattleStars);
	PvpInfo &state = player.PvpInfoData;
	state.Season = standing.Season;
	state.InfoSkip = true;
	state.RefreshDate = kPast;
	state.BattleCount = PvpInfo::kBattleLimit;
	state.WinStreakRewardCheck.resize(std::size(PvpInfo::kStreakSteps));

	PvpOpponentStatus &card = state.Player;
	card.SetPlayer();
	card.PlayerID = card.PlayerName = name; // the back end gives it the account's id
	card.SetFleet(standing.Fleet);
	// The fleet has to be set first, as its score, and further down its first ship, are read from
	// the card.
	card.FleetInfo.BattleScore = card.FleetInfo.SetOpponentBattleScore();
	card.PlacementComplete = card.PlacementCompleteReward = true;
	card.RankScore = standing.Score;
	card.Ranking = standing.Ranking;
	// Asked for once score and ranking are in; the main and sub rank are then looked up with the
	// same number, so the three agree.
	card.RankMaxNum = card.GetRankNum();
	card.RankMain = Tables().BattlePvp.GetRankRow(card.RankMaxNum).RankMain;
	card.RankSub = Tables().BattlePvp.GetRankRow(card.RankMaxNum).RankSub;
	card.WinCount = standing.Wins;
	card.BattleCount = standing.Battles;
	card.BestShip = card.FleetInfo.GetShip(1)->Index;
	card.BestDamage = 10 * standing.Score;
	return WriteAccount(name, player);
}

// The fifth season is May 2026. The champion has stars for the last tier of perks.
const ContentMaker champion("backend/accounts/champion.json", [](Workbench &bench) {
	return Ranked(bench, "Stormcrest", {5, 0, 3120, 58, 66, 1, 150});
});
const ContentMaker rival("backend/accounts/rival.json", [](Workbench &bench) {
	return Ranked(bench, "Marlin", {5, 5, 1290, 17, 29});
});
const ContentMaker laureate("backend/accounts/laureate.json", [](Workbench &bench) {
	return Ranked(bench, "GreyHeron", {4, 2, 2460, 41, 55});
});

} // namespace
