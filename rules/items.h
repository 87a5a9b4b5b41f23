#pragma once
// How ships, parts, crews and modules come to a player and leave again. Making one only makes its record, with
// a new id; adding it puts it among what the player owns and into the collection book. Works on the records
// in force. On the back end, WriteCall::GiveShip and its like add an item and send it with the answer.

#include "core/records/facility_tables.h"
#include "core/records/owned.h"

// --- Making. An index that the tables lack throws, which refuses a write.
// A carrier's id is her index; her deck's aircraft are loaded.
Ref<PossessionShip> MakeShip(const std::string &index, int completeness = 1, int level = 1);
Ref<PossessionPart> MakePart(const std::string &index, int grade, DateTime utcNow);
// At the academy's proficiency, and locked when the book lacks its kind. The id may be the one that the device drew.
Ref<PossessionCrew> MakeCrew(const std::string &index, const std::string &id = "");
Ref<ModernizationData> MakeModule(const std::string &index, int grade); // with three empty mods

void SetCompleteness(PossessionShip &ship, int completeness); // and the slots that it opens
// Every ship and fleet has all its slots, open or not. An older version may have stored fewer.
void AddMissingSlots(PossessionShip &ship);
void AddMissingSlots(FleetData &fleet);
void ResetCarrierOrders(TacticsStatus &orders);

// --- Drawing. Odds are weights, by grade from 1 where they are a plain list. A grade of which the tables have
// nothing is passed over.
int DrawPlace(const std::vector<float> &odds); // from 0; throws when nothing has a weight
enum class Premium { Without, With };
// The index of a warship of the collection book. `odds` is "Ship" or "Quick".
std::string DrawShip(std::string_view odds, Premium premium = Premium::Without);
// Of one class: "BB", "CL" or "DD".
std::string DrawShip(std::string_view category, const std::vector<float> &gradeOdds, Premium premium = Premium::Without);

struct DrawnPart {
	std::string Index;
	int Grade = 0;
};
DrawnPart DrawPart(); // by the dockyard's published odds
// Of one equipment type, such as "MainGun", or of any when it is empty.
DrawnPart DrawPart(std::string_view type, const std::vector<float> &gradeOdds);
std::string DrawCrew();

// --- Owning
const Ref<PossessionShip> &FindShip(std::string_view id); // warship or carrier; empty when the player has none
void AddShip(const Ref<PossessionShip> &ship);            // with her calculation
void AddPart(const Ref<PossessionPart> &part);
void AddCrew(const Ref<PossessionCrew> &crew);
void AddModule(const Ref<ModernizationData> &module);

// --- Taking an item from wherever it serves. Nothing happens to one that is free.
void LeaveFleet(PossessionShip &ship); // a flagship that leaves is none any more
void TakeOff(PossessionPart &part);
void TakeOff(PossessionCrew &crew); // also out of training
void TakeOff(ModernizationData &module);

// --- Giving up for good. An id that the player doesn't own changes nothing.
// She leaves her fleet, frees her parts, crews and modules, and loses her calculation.
void RemoveShip(std::string id);
void RemovePart(std::string id);
void RemoveCrew(std::string id);
void RemoveModule(std::string id);
