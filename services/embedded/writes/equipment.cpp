// What serves on ships and at the academy, and how it grows.

#include "core/records/lookup.h"
#include "rules/fitting.h"
#include "rules/growth.h"
#include "services/embedded/write_handler.h"

namespace {

// --- Slots

template<bool (*Fit)(const std::string &, const SlotList &)>
void ChangeSlots(WriteCall &write)
{
	// Fit is a template argument, so parts, crews and modules share this body and differ only in
	// the rule called. Nothing else here touches the slots: the rule both judges the list and
	// makes the change, and a false answer turns the write down.
	write.Require(Fit(write.Text("TargetID"), write.List("TargetList")), "the ship can't carry that now");
}

const WriteHandler parts(kPartChangeWrite, ChangeSlots<FitParts>);
const WriteHandler crews(kCrewChangeWrite, ChangeSlots<FitCrews>);
const WriteHandler modules(kModuleChangeWrite, ChangeSlots<FitModules>);

// The carrier comes under TargetIndex, not TargetID, so ChangeSlots can't serve here.
const WriteHandler aircraft(kAircraftChangeWrite, [](WriteCall &write) {
	write.Require(LoadAircraft(write.Text("TargetIndex"), write.List("TargetList")), "the carrier can't load these now");
});

const WriteHandler training(kTrainingWrite, [](WriteCall &write) {
	write.Require(SetTraining(write.List("TrainingList")), "the academy can't train these");
});

// --- Locks

template<auto Owned>
void Lock(WriteCall &write)
{
	// Owned is a pointer to one of the player's record lists; as an auto parameter it lets lists
	// with different element types share this body. The const covers only the pointer that is
	// found, so the record behind it can still be written.
	const auto &item = FindInstance(write.Player.*Owned, write.Text("TargetID"));
	// Has to stand before the assignment, which goes through the pointer.
	write.Require(item != nullptr, "the player doesn't own that");
	item->isLock = write.Flag("isLock");
}

const WriteHandler partLock(kPartLockWrite, Lock<&PlayerRecords::PartList>);
const WriteHandler crewLock(kCrewLockWrite, Lock<&PlayerRecords::CrewList>);
const WriteHandler moduleLock(kModuleLockWrite, Lock<&PlayerRecords::ModernizationList>);

const WriteHandler modLock(kModLockWrite, [](WriteCall &write) {
	// A mod is found by its owner's ID and its slot together, and is changed in place through the
	// pointer.
	ModernizationModData *mod = FindMod(write.Text("TargetID"), write.Number("Slot"));
	write.Require(mod != nullptr, "there is no such mod");
	mod->isLock = write.Flag("isLock");
});

// --- Growth

const WriteHandler modChange(kModChangeWrite, [](WriteCall &write) {
	write.Require(ChangeMod(write.Text("TargetID"), write.Number("Slot"), write.Text("ResourceID")),
	              "that mod can't be changed with that module");
});

const WriteHandler discard(kModuleDiscardWrite, [](WriteCall &write) {
	write.Require(DiscardModule(write.Text("TargetID")), "the module is locked or gone");
});

const WriteHandler partLevel(kPartLevelUpWrite, [](WriteCall &write) {
	// Feeding goes by write.Now, while the improvement below goes by the StartTime that the game
	// sends.
	write.Require(FeedPart(write.Text("TargetID"), write.List("ResourceList"), write.Now), "the part can't be fed these");
});

const WriteHandler improvement(kPartImproveWrite, [](WriteCall &write) {
	write.Require(ImprovePart(write.Text("TargetID"), write.Time("StartTime")), "the part can't be improved");
});

template<bool (*Feed)(const std::string &, std::string_view, int, DateTime)>
void GiveFood(WriteCall &write)
{
	// Crew and commander rules share one signature, which lets one body serve both. A false answer
	// stands for an unknown food as well as for an unknown eater.
	write.Require(Feed(write.Text("TargetIndex"), write.Text("ResourceIndex"), write.Number("Count"), write.Time("StartTime")),
	              "there is no such food, or nobody to eat it");
}

const WriteHandler crewFood(kCrewFoodWrite, GiveFood<FeedCrew>);
const WriteHandler commanderFood(kCommanderFoodWrite, GiveFood<FeedCommander>);

const WriteHandler recruit(kCommanderRecruitWrite, [](WriteCall &write) {
	write.Require(RecruitCommander(write.Text("TargetIndex"), write.Time("StartTime")), "the commander can't be recruited");
});

} // namespace
