// The dockyard, the train station, the laboratory and the factory. All that they draw is drawn here, but the plates.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/account_level.h"
#include "rules/dockyard.h"
#include "rules/items.h"
#include "rules/train_station.h"
#include "rules/workshops.h"
#include "services/embedded/period_turn.h"
#include "services/embedded/write_handler.h"
#include "specs/ship_spec.h"

namespace {

// The size of a fresh hand; envelopeAd can add to it up to kMostEnvelopes.
constexpr int kDailyEnvelopes = 3;

// The index must be in the ship table, because the row is dereferenced without a test. The callers
// pass what DrawShip has just drawn.
int GradeOfShip(const std::string &index) { return FindIndex(Tables().ShipSpecStatusList, index)->Grade; }

// Every type but "Ship" is handed out as a part, so other kinds of job have to be kept out by the
// caller. The grade matters only for parts; a ship is made from her index alone.
void Deliver(const WriteCall &write, const std::string &type, const std::string &index, int grade)
{
	if(type == "Ship")
		write.GiveShip(MakeShip(index));
	else
		write.GivePart(MakePart(index, grade, write.Now));
}

// --- Dry docks

const WriteHandler produceStart(kProduceStartWrite, [](WriteCall &write) {
	const std::string &type = write.Text("Type");
	const DateTime start = write.Time("StartTime");
	// Paid before the draw, so a refused order draws nothing.
	write.Require(PayBuild(write.Number("Slot"), type, start), "that dock can't build it now");
	// For a ship only the index is filled in, which is why her grade is looked up in the next step
	// instead of being read from drawn.
	const DrawnPart drawn = type == "Ship" ? DrawnPart{DrawShip("Ship")} : DrawPart();
	const int grade = type == "Ship" ? GradeOfShip(drawn.Index) : drawn.Grade;
	// The outcome is fixed now and kept with the job; produceEnd only hands it over. The end is
	// the start plus the building time: if BuildSeconds gives 600, a job begun at 10:00 ends at
	// 10:10.
	SetDockJob(write.Number("Slot"), {type, drawn.Index, grade, start.AddSeconds(BuildSeconds(type, start)), start});
	// The draw was made here, so the game learns the result only from this answer.
	write.Send(&PlayerRecords::BuildingData);
});

// What was begun with room for it comes out also into a full storage.
const WriteHandler produceEnd(kProduceEndWrite, [](WriteCall &write) {
	const int slot = write.Number("Slot");
	// An empty dock gives no job, so that is tested before the type is read. Overhauls use the
	// same docks but end through overhaulEnd; without this test Deliver would take one for a part.
	write.Require(DockJob(slot) && DockJob(slot)->Type != "Overhaul", "nothing is built in that dock");
	// A copy, since finishing the job may clear the dock while its type, index and grade are still
	// needed below.
	const DockyardSlotData job = *DockJob(slot);
	write.Require(FinishDockJob(slot, write.Text("Type"), write.Time("EndTime")), "another job, or diamonds are lacking");
	Deliver(write, job.Type, job.Index, job.Grade);
	AddAccountExperience(job.Type == "Ship" ? kBuiltShipExperience : kBuiltPartExperience);
});

const WriteHandler overhaulStart(kOverhaulStartWrite, [](WriteCall &write) {
	write.Require(StartOverhaul(write.Number("Slot"), write.Text("TargetId"), write.Time("StartTime")),
	              "she can't be docked there");
});

const WriteHandler overhaulEnd(kOverhaulEndWrite, [](WriteCall &write) {
	const int slot = write.Number("Slot");
	// Any type but "Cancel" counts as finishing. EndTime is read only on that path, so a
	// cancellation needs none.
	const bool isCancel = write.Write.Value.Get("Type") == "Cancel";
	write.Require(isCancel ? CancelOverhaul(slot) : FinishDockJob(slot, "Overhaul", write.Time("EndTime")),
	              "no overhaul, or diamonds are lacking");
});

// --- The day's envelopes

Ref<DailyProduceData> DrawEnvelope()
{
	// The number drawn is used as an index, so the upper bound has to be exclusive: with four
	// kinds it must be 0 to 3.
	const EnvelopeKind &kind = EnvelopeKinds()[size_t(random::Range(0, int(EnvelopeKinds().size())))];
	// Odds is a pointer to a member, by which each kind names the list in the dockyard's table
	// that it draws with.
	const std::vector<float> &odds = Tables().BuildingStatus.DockyardStatus.*kind.Odds;
	// As a string_view the characters are compared; two bare char pointers would be compared by
	// address.
	const bool isShip = kind.Type == std::string_view("Ship");
	const DrawnPart drawn = isShip ? DrawnPart{DrawShip(kind.Category, odds)} : DrawPart(kind.Category, odds);
	return std::make_shared<DailyProduceData>(false, kind.Type, kind.Category, isShip ? GradeOfShip(drawn.Index) : drawn.Grade,
	                                          drawn.Index);
}

void DealEnvelopes(DockyardData &yard)
{
	// No envelope has this index, so no choice from the old hand carries over to the new one.
	yard.DailyProduceSlot = -1;
	// Resizing drops the envelopes that ads have added, or makes places in an empty list; generate
	// then overwrites each place. A hand of five becomes three new ones.
	yard.DailyProduceList.resize(kDailyEnvelopes);
	std::ranges::generate(yard.DailyProduceList, DrawEnvelope);
}

const PeriodStep envelopes([](PeriodTurn &turn) {
	DockyardData &yard = turn.Player.BuildingData.DockyardData;
	// An empty list is dealt too, so a player without a hand need not wait for the next day.
	if(turn.Day || yard.DailyProduceList.empty())
		DealEnvelopes(yard);
});

const WriteHandler envelopeOpen(kEnvelopeOpenWrite, [](WriteCall &write) {
	DailyProduceData *envelope = Envelope(write.Number("TargetSlot"));
	// The pointer is tested first, as a slot outside the hand may give none. Opening goes by
	// write.Now, confirming by the StartTime sent.
	write.Require(envelope && AreEnvelopesOffered(write.Now), "no such envelope is offered");
	envelope->isOpen = true;
});

const WriteHandler envelopeConfirm(kEnvelopeConfirmWrite, [](WriteCall &write) {
	// Points into the current hand, so it must not be used after DealEnvelopes below.
	const DailyProduceData *offer = Envelope(write.Number("TargetSlot"));
	const DateTime time = write.Time("StartTime");
	write.Require(offer && offer->isOpen && AreEnvelopesOffered(time), "no such order is offered");
	// Unlike a finished dock job, an order is refused when the storage is full; the envelope then
	// stays open in the hand.
	write.Require(HasRoomFor(offer->Type), "the storage is full");
	// Has to come before DealEnvelopes, which replaces the record that offer points to.
	Deliver(write, offer->Type, offer->Index, offer->Grade);
	DockyardData &yard = write.Player.BuildingData.DockyardData;
	// The start of the day after the order: one placed on the 5th gives the start of the 6th. The
	// new hand is dealt at once all the same.
	yard.DailyProduceTime = StartOfPeriod(time, 1).AddDays(1);
	DealEnvelopes(yard);
	write.Send(&PlayerRecords::BuildingData);
});

const WriteHandler envelopeAd(kEnvelopeAdWrite, [](WriteCall &write) {
	Records<DailyProduceData> &offers = write.Player.BuildingData.DockyardData.DailyProduceList;
	// Tested before the envelope is added, so the hand can reach kMostEnvelopes but not pass it.
	write.Require(AreEnvelopesOffered(write.Now) && int(offers.size()) < kMostEnvelopes, "no more envelopes today");
	offers.push_back(DrawEnvelope());
	write.CountAd("DailyAdsView");
	write.Send(&PlayerRecords::BuildingData);
});

// --- The rest of the dockyard

const WriteHandler emergency(kEmergencyWrite, [](WriteCall &write) {
	write.Require(PayEmergency(write.Number("Count"), write.Time("StartTime")), "no such order, no room or too dear");
	// One payment covers the whole order, and each ship is then drawn on her own, so the same one
	// can come twice.
	for(int ship = write.Number("Count"); ship > 0; ship--)
		write.GiveShip(MakeShip(DrawShip("Quick", Premium::With)));
});

const WriteHandler premiumCarrier(kPremiumCarrierWrite, [](WriteCall &write) {
	write.Require(PayPremiumCarrier(write.Text("TargetIndex"), write.Time("PurchaseTime")), "not for sale, sold or too dear");
	// Dereferenced without a test: this relies on PayPremiumCarrier having refused every index
	// that is not in the package table.
	const StorePackageStatus &package = *FindIndex(Tables().StorePackageStatusList, write.Text("TargetIndex"));
	const std::vector<std::string> &components = package.BaseComponentIndex;
	// The first component is the carrier herself, the rest are materials. An empty list throws
	// here, so the plain components[0] below needs no test.
	write.GiveShip(MakeShip(components.at(0)));
	write.Player.CVTacticsDataList.push_back(std::make_shared<CVTacticsData>(CVTacticsData{components[0], {"Irrelevant"}}));
	// Counts sit at the same positions as the components, so a "null" place is skipped without
	// being removed: the third component goes with the third count.
	for(size_t i = 1; i < components.size(); i++)
		if(components[i] != "null")
			write.Gain(components[i], package.BaseComponentCount.at(i), true);
	write.Send(&PlayerRecords::CVTacticsDataList);
	write.Send(&PlayerRecords::MaterialList);
	write.Send(&PlayerRecords::AnalyticsStatus);
});

const WriteHandler dismantle(kDismantleWrite, [](WriteCall &write) {
	write.Require(Dismantle(write.Text("Type"), write.List("TargetList"), write.Now), "not all of them can be dismantled");
});

// --- The train station

const WriteHandler trainUnlock(kTrainUnlockWrite,
                               [](WriteCall &write) { write.Require(UnlockLine(write.Now), "no line can be bought"); });

const WriteHandler trainStart(kTrainStartWrite, [](WriteCall &write) {
	const int line = write.Number("Slot");
	// CancelRun's answer is ignored on purpose, as the line may be empty here already; StartRun
	// then decides.
	if(line == 0 && write.Flag("DataReset")) // the tutorial has emptied it on the device
		CancelRun(line);
	write.Require(StartRun(line, {write.Text("Type"), write.Time("StartTime"), write.Number("Time"), write.Real("Ratio")}),
	              "no such run can start there");
});

const WriteHandler trainEnd(kTrainEndWrite, [](WriteCall &write) {
	write.Require(UnloadRun(write.Number("Slot"), write.Flag("isAds"), write.Flag("isRestart"), write.Time("EndTime")),
	              "no train has arrived there");
	// Counted only once the run is unloaded, so a refused write adds no ad.
	if(write.Flag("isAds"))
		write.CountAd("TrainAdsView");
	AddAccountExperience(kTrainExperience);
});

const WriteHandler trainCancel(kTrainCancelWrite,
                               [](WriteCall &write) { write.Require(CancelRun(write.Number("Slot")), "no train runs there"); });

// --- The laboratory and the factory

const WriteHandler consumableLevel(kConsumableLevelWrite, [](WriteCall &write) {
	write.Require(RaiseConsumable(write.Text("TargetIndex"), write.Time("StartTime")), "at the top, or too dear");
});

const WriteHandler analysisStart(kAnalysisStartWrite, [](WriteCall &write) {
	write.Require(StartAnalysis(write.Text("TargetId"), write.Time("StartTime")), "she can't be analysed now");
	// Relies on StartAnalysis having accepted this very ID, hence no test for null.
	const PossessionShip &ship = *FindShip(write.Text("TargetId"));
	const Records<ModernizationStatus> modules = AnalysisCandidates(ship.Category);
	write.Require(!modules.empty(), "her class yields no module");
	LabData &lab = write.Player.BuildingData.LabData;
	// Drawn at the start and kept with the ship's grade; analysisConfirm makes the module from
	// these two fields and draws nothing itself.
	lab.AnalysisResultIndex = modules[size_t(random::Range(0, int(modules.size())))]->Index;
	lab.AnalysisRsultGrade = ship.Grade;
	write.Send(&PlayerRecords::BuildingData);
});

const WriteHandler analysisConfirm(kAnalysisConfirmWrite, [](WriteCall &write) {
	// A copy, because the result is needed after FinishAnalysis, which may clear it.
	const LabData lab = write.Player.BuildingData.LabData;
	write.Require(FinishAnalysis(write.Time("EndTime")), "no analysis is done, or the storage is full");
	write.GiveModule(MakeModule(lab.AnalysisResultIndex, lab.AnalysisRsultGrade));
});

const WriteHandler plates(kPlatesWrite, [](WriteCall &write) {
	// The game has drawn the plates itself, so TargetList is its claimed yield and ProducePlates
	// has to judge it against the count.
	write.Require(ProducePlates(write.Number("Count"), write.Record<OrderedMap<int>>("TargetList"), write.Time("StartTime")),
	              "no such yield, or too dear");
});

const WriteHandler consumables(kConsumablesWrite, [](WriteCall &write) {
	write.Require(ProduceConsumables(write.Text("TargetIndex"), write.Number("Count"), write.Time("StartTime")),
	              "no such consumable, or too dear");
});

} // namespace
