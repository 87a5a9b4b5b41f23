/*
 * Runs the popup in which a type of aircraft is researched, and the one that tells how a test
 * flight went. Aircraft_ResearchRefresh has to come first, since it sets Current_AircraftStatus,
 * on which the other steps rely through Researched. It shows one of three groups by the progress:
 * payment, test flight or launch. The confirming methods let a rule function change the records,
 * and queue a write only if it agrees. After a payment or a flight the popup is filled again from
 * the records, while entry into service closes it.
 */
#include "lobby/equipment/aircraft_research.h"

#include "core/helpers/static_function.h"
#include "core/kit/count_picker.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "rules/aircraft_research.h"
#include "specs/aircraft_spec.h"

COMPONENT(AircraftResearch)
HANDLERS(AircraftResearch, Airctaft_ResearchConfirm, Airctaft_ResourceRefresh, Aircraft_LastResearchConfirm,
         AirCraft_ResearchConfirm, Aircraft_StageMaterialClick)

using namespace StaticFunction;

namespace {

// Indexed by the stage to be paid, so there must be a label for each stage before
// kTestFlightStage.
constexpr const char *kStageLabels[] = {"UI_Menu_Lab_03_Progress_Button_Order", "UI_Menu_Lab_03_Progress_Button_Airframe",
                                        "UI_Menu_Lab_03_Progress_Button_Engine", "UI_Menu_Lab_03_Progress_Button_Armament"};

const BackRow s_Back(76, "AircraftResearch", {.closes = "Popup_AircraftResearch"});
const BackRow s_Result(77, "AircraftTestFlightResult", {.closes = "Popup_AircraftTestFlightResult"});

const char *Backdrop(const std::string &category)
{
	// Any category but "F" and "T" gets the dive bomber's picture.
	return category == "F"   ? "Img_AP_Aircraft_Fighter"
	       : category == "T" ? "Img_AP_Aircraft_TorpedoBomber"
	                         : "Img_AP_Aircraft_DiveBomber";
}

// Writes the same label on both faces, so it reads the same whichever of them is shown.
void LabelFaces(const Obj &group, const std::string &label)
{
	SetText(group, "Image_Active/Text", label);
	SetText(group, "Image_Inactive/Text", label);
}

} // namespace

// Reads through Current_AircraftStatus, so it may be called only once Aircraft_ResearchRefresh has
// found a row.
const std::string &AircraftResearch::Researched() const { return Current_AircraftStatus->Index; }

// The price at kTestFlightStage is special: its Count is not paid at once, but is the amount of
// material at which success is certain.
ResourcePrice AircraftResearch::PriceOf(int stage) const { return ResearchPrices(Researched()).at(size_t(stage)); }

int AircraftResearch::TestMaterial() const { return Window()->Find<CountPicker>("Group_LastResearch/Count")->Count(); }

void AircraftResearch::Aircraft_ResearchRefresh(std::string Index)
{
	// A type without prices has no research. Leaving before anything is set keeps the popup on the
	// aircraft it had.
	if(ResearchPrices(Index).empty())
		return;
	Current_AircraftStatus = FindIndex(Tables().AircraftSpecStatusList, Index);
	const O_AircraftSpecStatus &aircraft = *Current_AircraftStatus;
	const int progress = ResearchOf(Index).ResearchProgress;
	const std::string name = LocalizationText(aircraft.NameIndex);
	const Obj window = Window();
	Lobby().OpenPopup("AircraftResearch", window->GetParent());

	SetText(window, "Image_TopBG/Text_Name", name);
	// Whole percent, rounded down: 1 stage of 3 would read 33%.
	SetText(window, "Image_TopBG/Text_Percent", Format(progress * 100 / kResearchStages) + "%");
	SetPicture(window, "Group_Infomation/Image_BG", "ui_aircraft", Backdrop(aircraft.Category));
	AircraftFrameSetting(window->Find("Group_Infomation/AircraftSlot_B"), aircraft);
	ShowStages(progress);

	// The three conditions exclude one another, so exactly one group is visible at any progress.
	Show(window, "Group_Research", progress < kTestFlightStage);
	Show(window, "Group_LastResearch", progress == kTestFlightStage);
	Show(window, "Group_Launch", progress > kTestFlightStage);
	if(progress < kTestFlightStage)
		ShowPayment(progress);
	else if(progress == kTestFlightStage)
		ShowTestFlight();
	else
		SetText(window, "Group_Launch/Text_Description",
		        LocalizationText("UI_Menu_Lab_03_ResearchComplete", GetAircraftCategory(aircraft.Category), name));
}

void AircraftResearch::ShowStages(int progress) const
{
	const Obj stages = Window()->Find("Group_Infomation/Text_Progress");
	for(int stage = 0; stage < kResearchStages; stage++) {
		const Obj price = stages->Find("Group_Resource/" + Numbered(stage)),
		          mark = stages->Find("Group_Progress/" + Numbered(stage));
		// With a progress of 2, stages 0 and 1 are done: they lose their price and turn white.
		// Stage 2, the next to be paid, is still grey like those after it.
		const bool isDone = stage < progress;
		ShowMaterialIcon(price, "Image_Icon", PriceOf(stage).Index);
		SetText(price, "Text", Format(PriceOf(stage).Count, "n0"));
		price->SetActive(!isDone);
		Show(mark, "Image_Done", isDone);
		SetColor(mark, "", isDone ? White : Gray);
		SetColor(mark, "Image_Line", isDone ? White : Gray);
		SetColor(mark, "Text_Type", White.WithAlpha(isDone ? 1 : 0.6f));
	}
}

void AircraftResearch::Aircraft_StageMaterialClick(int stage) { Material_SimpleInfomation(std::string(PriceOf(stage).Index)); }

void AircraftResearch::ShowPayment(int stage) const
{
	const Obj group = Window()->Find("Group_Research");
	LabelFaces(group, LocalizationText(kStageLabels[stage]));
	// ShowPrice stands first so that the price is drawn even if the research may not begin.
	// MayBeginResearch counts only at stage 0; a research under way is not held up by it.
	ShowFaces(group, ShowPrice(group->Find("ResourceFrame"), PriceOf(stage)) && (stage > 0 || MayBeginResearch(Researched())));
}

void AircraftResearch::Airctaft_ResearchConfirm()
{
	// Taken before the payment, so that the report and the gain effect below belong to the stage
	// just paid, even though the progress has moved on by then.
	const int stage = ResearchOf(Researched()).ResearchProgress;
	if(!PayResearchStage(Researched(), WriteTime()))
		return;
	QueueWrite(kResearchWrite, {{"TargetIndex", Researched()}});
	ReportSpending("Aircraft_Research", {PriceOf(stage)});
	PlaySound();
	Window()->Find<GainEffect>("Group_Infomation/Text_Progress/Group_Progress/" + Numbered(stage) + "/FX_UI_Gain")->Play();
	ItemChange::Tell(Changed::Research);
	Aircraft_ResearchRefresh(Researched());
}

void AircraftResearch::ShowTestFlight()
{
	const Obj group = Window()->Find("Group_LastResearch");
	const int spent = ResearchOf(Researched()).TestFlightCount, certain = PriceOf(kTestFlightStage).Count;
	SetText(group, "Text_SaveCount", OutOf(spent, certain));
	SetFill(group, "Image_FG", spent, certain);
	group->Find<CountPicker>("Count")->Start(MostTestMaterial(Researched()));
}

void AircraftResearch::Airctaft_ResourceRefresh()
{
	const Obj group = Window()->Find("Group_LastResearch");
	// A picker at zero is treated as one, so the label and the price describe a flight that could
	// be made.
	const int count = std::max(TestMaterial(), 1);
	const ResourcePrice whole = PriceOf(kTestFlightStage);
	// Earlier flights count too. If 100 make it certain and 90 are spent, choosing 10 shows 100%,
	// while choosing 9 shows the chance for 9 alone.
	const bool isCertain = ResearchOf(Researched()).TestFlightCount + count >= whole.Count;
	const float chance = isCertain ? 100 : TestFlightChance(Current_AircraftStatus->Grade, count);
	LabelFaces(group, LocalizationText("UI_Menu_Lab_03_Progress_FlightTest") + " (" + Format(chance, "0.##") + "%)");
	ShowFaces(group, ShowPrice(group->Find("ResourceFrame"), {whole.Index, count}));
}

void AircraftResearch::Aircraft_LastResearchConfirm()
{
	// Both are read before the flight: FlyTest changes the records, and the refresh starts the
	// picker anew.
	const int count = TestMaterial(), before = ResearchOf(Researched()).TestFlightCount;
	// The chance is in percent and the draw in hundredths of one. A draw of 2500 becomes 25, which
	// a chance of 30 beats and a chance of 25 does not. A chance of 0 can't win, even against a
	// draw of 0.
	const bool isLucky = TestFlightChance(Current_AircraftStatus->Grade, count) > float(random::Range(0, 10000)) * 0.01f;
	if(!FlyTest(Researched(), count, isLucky, WriteTime()))
		return;
	// Read back from the progress and not from isLucky, which knows nothing of the material spent
	// on earlier flights.
	const bool isSuccess = ResearchOf(Researched()).ResearchProgress > kTestFlightStage;
	QueueWrite(kResearchWrite, {{"TargetIndex", Researched()}, {"Count", count}, {"Result", isSuccess}});
	ReportSpending("Aircraft_Research", {{PriceOf(kTestFlightStage).Index, count}});
	PlaySound();
	Aircraft_TestFlightResult(isSuccess, before, count);
	Aircraft_ResearchRefresh(Researched());
	ItemChange::Tell(Changed::Research);
}

void AircraftResearch::Aircraft_TestFlightResult(bool isSuccess, int Origin, int Count) const
{
	const Obj window = Find("Popup_AircraftTestFlightResult/Image_Popup");
	// The count after the flight, while Origin is the one before it.
	const int spent = ResearchOf(Researched()).TestFlightCount, certain = PriceOf(kTestFlightStage).Count;
	const Color color = isSuccess ? Blue : Orange;
	Lobby().OpenPopup("AircraftTestFlightResult", window->GetParent());
	SetText(window, "Image_TopBG/Text",
	        LocalizationText(isSuccess ? "UI_Menu_Lab_03_FlightTest_Success" : "UI_Menu_Lab_03_FlightTest_Failed"), color);
	AircraftFrameSetting(window->Find("Group_Infomation/AircraftSlot_B"), *Current_AircraftStatus);
	SetPicture(window, "Group_Infomation/Image_BackGround", "ui_aircraft",
	           isSuccess ? "Img_AP_Aircraft_Flight_Success" : "Img_AP_Aircraft_Flight_Fail");
	SetText(window, "Text_CurrentCount", "+" + Format(Count, "n0"), color);
	SetText(window, "Text_MaxCount", OutOf(spent, certain));
	// Two bars over the same total. With 20 of 100 before the flight and 25 after it, the first is
	// filled to a fifth and the second to a quarter. The difference is what this flight added, in
	// the colour of its outcome.
	SetFill(window, "Image_FG", Origin, certain);
	SetFill(window, "Image_UP", spent, certain);
	SetColor(window, "Image_UP", color);
}

void AircraftResearch::AirCraft_ResearchConfirm()
{
	// If the rules refuse, nothing is queued and the popup stays open.
	if(!TakeIntoService(Researched()))
		return;
	QueueWrite(kResearchDoneWrite, {{"TargetIndex", Researched()}});
	ItemChange::Tell(Changed::Research);
	Lobby().BackButton();
}
