/*
 * Runs the screen on which the player picks a train line, plans a run by cargo, split and
 * duration, sends it off, and later unloads or cancels it. The chosen line and cargo are held as
 * the tapped tiles, whose names give the numbers that the rules take. While a line has a run, the
 * controls show that run and the planning handlers return early. A change to the records is first
 * put to a rule, and its write is queued only if the rule accepts. A watched ad waits in the
 * preferences until an unloading uses it up.
 */
#include "facilities/production/manager_train_station.h"

#include "backend/answer_views.h"
#include "backend/game_client.h"
#include "backend/manager_ad.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/data/preferences.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout_rect.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "rules/fleet.h"
#include "rules/train_station.h"
#include "story/manager_dialog.h"

COMPONENT(Manager_TrainStation, RT_TrainStation)
HANDLERS(Manager_TrainStation, TrainStation_TrainSlotClick, TrainStation_SlotUnlock, TrainStation_TimeClick,
         TrainStation_RewardSlotClick, TrainStation_RewardSlider, TrainStation_TrainStart, TrainStation_ConfirmSetting,
         TrainStation_Confirm, TrainStation_Restart, TrainStation_TrainCancelSetting, TrainStation_TrainCancel)

namespace {

constexpr int kStoreLevel = 3, kMarks = 10, kHour = 3600;
constexpr float kEvenSplit = 0.5f;
// Names for ResourceSetting. A line with a run uses the same name with _Diamond appended, so each
// cargo needs both sets.
constexpr const char *kCounters[] = {"Gold_Material", "Prium_Lenium", "Wood_Stone"}; // by cargo
// Indexed by the step of the duration, so there must be one entry for each of kTrainTimes. The
// entries after the first also name the wagon pictures, such as Image_150.
constexpr int kLoads[] = {100, 150, 250, 400};                                       // percent, by duration
constexpr const char *kAdCounter = "TrainAdsView";
constexpr const char *kExperienceCredit = "TrainExperience";

Manager_TrainStation &Station() { return *Screen<Manager_TrainStation>(); }

const FacilityScreen s_Station("TrainStation", {.start = [] { Station().TrainStation_Start(); },
                                                .end = [] { return Station().TrainStation_EndPresentation(); },
                                                .root = [] { return Station().RT_TrainStation; }});
const BackRow s_Cancel(6, "TrainCancel", {.closes = "Popup_TrainCancel"});
const BackRow s_Arrival(7, "TrainConfirm", {.closes = "Popup_TrainConfirm"});
const BackRow s_Purchase(8, "TrainSlotPurchase", {.closes = "Popup_TrainSlotPurchase"});

const TrueRecordsView s_TrueRecords([] {
	if(!Screen<Manager_TrainStation>() || Lobby().CurrentWindow != "Lobby_TrainStation")
		return;
	Station().TrainStation_Refresh();
	// On an idle line this puts duration, splits and cargo back to their defaults, so a plan not
	// yet started is lost.
	Station().TrainStation_InfoRefresh();
});

const LobbyDots s_Dot(
        [] {
	        const bool hasArrived =
	                std::ranges::any_of(Player().BuildingData.TrainStationData.TrainList, [](const Ref<TrainData> &train) {
		                return !StaticFunction::isEmptyTrain(train.get()) && HasArrived(*train, WriteTime());
	                });
	        Show(Lobby().RT_Lobby, "Group_Center/Train/Image_RedDot", hasArrived);
        },
        LobbyDots::WithTime);

const AdSlot s_Ad(
        "TrainReward", 1, kAdCounter, [](const std::string &window) { return window == "Lobby_TrainStation_TrainConfirm"; },
        [](double) {
	        // The flag is stored before the popup is drawn again, as TrainStation_ConfirmSetting
	        // reads it for the amounts and the ad button. Without a screen only the redraw is left
	        // out, and the flag still holds.
	        Manager_TrainStation::TrainStation_AdsConfirm();
	        if(Screen<Manager_TrainStation>())
		        Station().TrainStation_ConfirmSetting();
        });

// The back end hears of a watched ad only with the unloading, so the device keeps it until then.
std::string WatchedAdKey() { return "TrainAd_" + Player().m_PlayfabID; }

void CountAd(int times)
{
	for(const char *counter : {"AdsComplete", kAdCounter})
		Client().AnalyticsStatusAdd(counter, times);
}

// Both sides count it now.
void UseUpAd()
{
	Preferences::Remove(WatchedAdKey());
	CountAd(1);
}

std::string LineName(int line) { return LocalizationText("UI_Menu_Train_Line", line + 1); }

void DrawTile(const Obj &tile, bool isChosen)
{
	using namespace StaticFunction;
	SetColor(tile, "Group_Active/Image_Name", (isChosen ? White : Black).WithAlpha(0.9f));
	SetColor(tile, "Group_Active/Image_Name/Text", isChosen ? Black : NumberOf(tile) == kPremiumTrainLine ? Orange : White);
}

// The clock in train_times.cpp draws the track only for a line with a run, so a line without one
// has to be reset here, or it would keep the previous line's train and marks.
void ShowIdleTrack(const Obj &progress)
{
	SetText(progress, "Text_Amount", "0%");
	SetText(progress, "Text_Status", LocalizationText("UI_Menu_Train_Status_Waiting"));
	progress->Find("Image_Train")->Layout()->SetAnchoredPosition(progress->Find("Image_Start")->Layout()->GetAnchoredPosition());
	for(int mark = 0; mark < kMarks; mark++)
		SetColor(progress, Numbered(mark), StaticFunction::White.WithAlpha(0.25f));
}

void ShowCargo(const Obj &window, int line, const Price &cargo)
{
	SetText(window, "Image_TopBG/Text_Line", LineName(line));
	ShowGoods(window->Find("Group_Resource/00"), cargo[0]);
	ShowGoods(window->Find("Group_Resource/01"), cargo[1]);
	Show(window, "Group_Resource/00", cargo[0].Count != 0);
	// The second entry also stands in when there is nothing at all: {0, 0} shows one zero instead
	// of an empty box, {120, 0} only the first entry. Both entries must exist, as they are read by
	// index.
	Show(window, "Group_Resource/01", cargo[1].Count != 0 || cargo[0].Count == 0);
}

// A new level opens a popup.
Routine GrantExperienceAfterClosing()
{
	// The credit is noted as owed before the wait and settled only after the grant, so if the
	// routine ends while windows still move, the debt has not been struck off.
	Client().OweCredit(kExperienceCredit);
	co_await While(AreWindowsMoving);
	Client().AccountLevelUp(kTrainExperience);
	Client().SettleCredit(kExperienceCredit);
}

} // namespace

void Manager_TrainStation::TrainStation_Start()
{
	OpenFacility("TrainStation", RT_TrainStation);
	// What was chosen before a look into the store has waited.
	const bool wasLeftForStore = bool(RT_TrainStation_TrainSlotSelect);
	ChooseLine(wasLeftForStore ? RT_TrainStation_TrainSlotSelect : RT_TrainStation->Find("Group_Train/00"));
	// TrainStation_RewardSlotClick leaves the duration and the sliders as they were, while
	// TrainStation_InfoRefresh would reset them. A line with a run has no chosen cargo and takes
	// the second way.
	if(wasLeftForStore && RT_TrainStation_RewardSlotSelect)
		TrainStation_RewardSlotClick(RT_TrainStation_RewardSlotSelect);
	else
		TrainStation_InfoRefresh();
	StartRoutine(FadeInFacility(RT_TrainStation));
}

Routine Manager_TrainStation::TrainStation_EndPresentation()
{
	return FadeOutFacility(RT_TrainStation, {this, [this] { ChooseLine({}); }});
}

// --- The lines

int Manager_TrainStation::Line() const
{
	return RT_TrainStation_TrainSlotSelect ? NumberOf(RT_TrainStation_TrainSlotSelect) : -1;
}

void Manager_TrainStation::TrainStation_Refresh()
{
	for(const Obj &tile : RT_TrainStation->Find("Group_Train")->Children()) {
		const int line = NumberOf(tile);
		const bool isPremium = line == kPremiumTrainLine;
		const std::string name = isPremium ? LocalizationText("UI_Train_PremiumLine") : LineName(line);
		SetText(tile, "Group_Active/Image_Name/Text", name);
		SetText(tile, "Group_Inactive/Text", name);
		SetText(tile, "Group_Inactive/Text_Condition",
		        isPremium ? LocalizationText("UI_Train_PremiumLocked", kPremiumLineLevel) : LocalizationText("UI_Train_Locked"));
		Show(tile, "Group_Active", IsLineOpen(line));
		Show(tile, "Group_Inactive", !IsLineOpen(line));
		DrawTile(tile, line == Line());
	}
}

void Manager_TrainStation::ChooseLine(Obj tile)
{
	// Set before the redraw, which reads the choice through Line(). An empty tile clears it; the
	// details of the line are left to the caller.
	RT_TrainStation_TrainSlotSelect = tile;
	TrainStation_Refresh();
}

void Manager_TrainStation::TrainStation_TrainSlotClick(Obj Target)
{
	PlaySound();
	if(!IsLineOpen(NumberOf(Target)))
		return TrainStation_SlotPurchaseSetting(NumberOf(Target) == kPremiumTrainLine ? "Premium" : "Normal");
	// A second tap must not go on, as TrainStation_InfoRefresh would throw away the plan.
	if(Target == RT_TrainStation_TrainSlotSelect)
		return;
	ChooseLine(Target);
	TrainStation_InfoRefresh();
}

// Whichever locked line was tapped, it is the next one that is for sale.
void Manager_TrainStation::TrainStation_SlotPurchaseSetting(std::string_view Type)
{
	if(Type == "Premium")
		return OfferPremiumLine();
	const Obj popup = Find("Popup_TrainSlotPurchase"), window = popup->Find("Image_Popup");
	Lobby().OpenPopup("TrainSlotPurchase", popup);
	SetText(window, "Image_TopBG/Text_Line", LineName(Player().BuildingData.TrainStationData.TrainSlot));
	ShowFaces(window, ShowPrice(window->Find("Resource"), NextLinePrice()[0]));
}

void Manager_TrainStation::OfferPremiumLine()
{
	if(Player().PlayerData.Level < kStoreLevel)
		Toast("UI_Menu_Train_Bigboy_Notice", Format(kStoreLevel));
	else {
		Lobby().WindowChange(false, "Lobby", true);
		Lobby().ResourceSetting(kHomeCounters);
		// Not TrainStation_EndPresentation, which would clear the line: TrainStation_Start is to
		// find the choice and the plan again.
		StartRoutine(Lobby().UIObjEndPresentation(RT_TrainStation));
		FacilityScreen::Named("Store").Call.start();
	}
}

void Manager_TrainStation::TrainStation_SlotUnlock()
{
	// Read before the unlocking, after which NextLinePrice would answer for the line that follows.
	const Price price = NextLinePrice();
	if(!UnlockLine(WriteTime()))
		return;
	QueueWrite(kTrainUnlockWrite);
	ReportSpending("Train_SlotUnlock", price);
	PlaySound("Button_Purchase");
	TrainStation_Refresh();
	Lobby().BackButton();
}

// --- The chosen line. While it has a run, the clock shows its progress and its buttons.

void Manager_TrainStation::TrainStation_InfoRefresh()
{
	const TrainData *run = RunOf(Line());
	Time = run ? run->Time : kTrainTimes.front();
	Choose(RT_TrainStation_RewardSlotSelect, {});
	// SetValue calls TrainStation_RewardSlider. Without this flag, on a line without a run, each
	// assignment below would choose its cargo as if the player had moved the slider.
	m_IsSettingSliders = true;
	for(const Obj &cargo : RT_TrainStation->Find("Group_Reward")->Children()) {
		const bool isLoaded = run && CargoOf(run->Type) == NumberOf(cargo);
		cargo->Find<Slider>("Scrollbar")->SetValue(isLoaded ? run->Ratio : kEvenSplit);
		Show(cargo, "Image_Cover", run);
		Show(cargo, "Image_Shade", run && !isLoaded);
	}
	m_IsSettingSliders = false;
	TrainStation_TimeRefresh();
	if(run) {
		// Time and the loaded cargo's slider now hold the run's values, so its amounts come out as
		// those of the run. No cargo is chosen, so the buttons are left to the clock.
		TrainStation_RewardCalculate();
		return Lobby().ResourceSetting(kCounters[CargoOf(run->Type)] + std::string("_Diamond"));
	}
	ShowIdleTrack(RT_TrainStation->Find("Group_Progress"));
	TrainStation_RewardSlotClick(RT_TrainStation->Find("Group_Reward/00"));
}

void Manager_TrainStation::TrainStation_TimeRefresh() const
{
	const Obj group = RT_TrainStation->Find("Group_Time");
	// The step picks load and wagons alike: step 2 reads 250% and shows Image_150 and Image_250,
	// but not Image_400.
	const int step = TimeStepOf(Time), last = int(kTrainTimes.size()) - 1;
	const bool isIdle = !RunOf(Line());
	const std::string load = Format(kLoads[step]) + "%";
	SetText(group, "Text_Loadage/Text", load);
	SetText(group, "Text_Description", LocalizationText("UI_Menu_Train_TimeTakes", load, Format(Time / kHour, "n0")));
	for(int wagon = 1; wagon <= last; wagon++)
		Show(group, "Image_" + Format(kLoads[wagon]), wagon <= step);
	ShowFaces(group->Find("Group_Minus"), isIdle && step > 0);
	ShowFaces(group->Find("Group_Plus"), isIdle && step < last);
	// During a run the clock writes the remaining time into Text_Time, which this would overwrite
	// with the full duration.
	if(isIdle)
		for(const char *clock : {"Group_Progress/Text_Time", "Image_Active/Image_Time/Text", "Image_Inactive/Image_Time/Text"})
			SetText(RT_TrainStation, clock, LongClock(Time));
}

void Manager_TrainStation::TrainStation_TimeClick(std::string Dir)
{
	if(RunOf(Line()))
		return;
	// Any direction but Left means longer. The clamp keeps the step within the table: Left at step
	// 0 gives -1 and stays at 0.
	Time = kTrainTimes[size_t(std::clamp(TimeStepOf(Time) + (Dir == "Left" ? -1 : 1), 0, int(kTrainTimes.size()) - 1))];
	TrainStation_TimeRefresh();
	TrainStation_RewardCalculate();
}

void Manager_TrainStation::TrainStation_RewardSlotClick(Obj Target)
{
	if(RunOf(Line()))
		return;
	Choose(RT_TrainStation_RewardSlotSelect, Target);
	Lobby().ResourceSetting(kCounters[NumberOf(Target)]);
	TrainStation_RewardCalculate();
}

void Manager_TrainStation::TrainStation_RewardSlider(Obj slider)
{
	if(!m_IsSettingSliders)
		TrainStation_RewardSlotClick(slider->GetParent());
}

TrainData Manager_TrainStation::PlannedRun(const Obj &cargo) const
{
	// The start time is taken anew at each call. A caller that needs the same run twice has to
	// keep the answer, as TrainStation_TrainStart does.
	return {kCargoTypes.at(size_t(NumberOf(cargo))), WriteTime(), Time, cargo->Find<Slider>("Scrollbar")->GetValue()};
}

// Each cargo shows what its own split would bring; the chosen one decides whether the train may leave.
void Manager_TrainStation::TrainStation_RewardCalculate() const
{
	PlaySound();
	for(const Obj &cargo : RT_TrainStation->Find("Group_Reward")->Children()) {
		const Price goods = PlainCargo(Line(), PlannedRun(cargo));
		for(size_t i = 0; i < goods.size(); i++) {
			const Obj entry = cargo->Find("Resource_" + Numbered(int(i)));
			ShowGoods(entry, goods[i]);
			Show(entry, "Image_Cover", goods[i].Count == 0);
		}
	}
	if(!RT_TrainStation_RewardSlotSelect)
		return Show(RT_TrainStation, "Text_Full", false);
	const bool hasRoom = HasRoomForCargo(PlannedRun(RT_TrainStation_RewardSlotSelect));
	ShowFaces(RT_TrainStation, hasRoom);
	Show(RT_TrainStation, "Text_Full", !hasRoom);
	// The clock shows these two for a run and does not touch them on a line without one, so they
	// are hidden here after a change of line.
	Show(RT_TrainStation, "Image_Cancel", false);
	Show(RT_TrainStation, "Image_Unload", false);
}

// --- A run

void Manager_TrainStation::TrainStation_TrainStart()
{
	if(!RT_TrainStation_RewardSlotSelect)
		return;
	const TrainData run = PlannedRun(RT_TrainStation_RewardSlotSelect);
	if(!StartRun(Line(), run))
		return;
	QueueWrite(kTrainStartWrite, {{"Slot", Line()},
	                              {"Type", run.Type},
	                              {"StartTime", run.StartTime},
	                              {"Time", run.Time},
	                              {"Ratio", run.Ratio},
	                              {"DataReset", Manager_Dialog::Instance() && Manager_Dialog::Instance()->isDataReset}});
	Toast("UI_Menu_Train_Notice_01");
	TrainStation_InfoRefresh();
}

void Manager_TrainStation::TrainStation_ConfirmSetting()
{
	const TrainData *run = RunOf(Line());
	if(!run)
		return;
	const Obj popup = Find("Popup_TrainConfirm"), window = popup->Find("Image_Popup");
	Lobby().OpenPopup("TrainConfirm", popup);
	ShowCargo(window, Line(), ArrivedCargo(Line(), *run, isAds(), WriteTime()));
	SetText(window, "Text_Ads", LocalizationText("Text_Reward_Multiplier", kTrainAdFactor));
	SetText(window, "Image_Restart/Image_Time/Text", LongClock(run->Time));
	// Inactive once an ad is waiting, since a second would add nothing: the flag is either set or
	// not.
	ShowFaces(window->Find("Group_Ads"), !isAds() && Manager_Ad::Instance()->isAdsReady("TrainReward"));
}

bool Manager_TrainStation::isAds() { return Preferences::Has(WatchedAdKey()); }

void Manager_TrainStation::TrainStation_AdsConfirm()
{
	Preferences::Set(WatchedAdKey(), "1");
	CountAd(-1); // counted as it ended; but the unloading may be days away, and the two sides must agree meanwhile
}

void Manager_TrainStation::Unload(bool isRestart)
{
	const DateTime now = WriteTime();
	const bool isTripled = isAds();
	// Worked out before UnloadRun, after which the line has no run or a restarted one. It uses the
	// same moment and ad flag as the rule and the write, so the reported amounts match.
	const Price cargo = RunOf(Line()) ? ArrivedCargo(Line(), *RunOf(Line()), isTripled, now) : Price();
	if(!UnloadRun(Line(), isTripled, isRestart, now))
		return;
	QueueWrite(kTrainEndWrite, {{"Slot", Line()}, {"EndTime", now}, {"isAds", isTripled}, {"isRestart", isRestart}});
	if(isTripled)
		UseUpAd();
	ReportGain("Train_Confirm", cargo);
	PlaySound("SFX_Acquired");
	Toast(isRestart ? "UI_Menu_Train_Notice_03" : "UI_Menu_Train_Notice_02");
	TrainStation_InfoRefresh();
	Lobby().BackButton();
	StartRoutine(GrantExperienceAfterClosing());
}

void Manager_TrainStation::TrainStation_TrainCancelSetting()
{
	const TrainData *run = RunOf(Line());
	if(!run)
		return;
	const Obj popup = Find("Popup_TrainCancel"), window = popup->Find("Image_Popup");
	Lobby().OpenPopup("TrainCancel", popup);
	ShowCargo(window, Line(), PlainCargo(Line(), *run));
	SetText(window, "Text_Description", LocalizationText("UI_Menu_Train_Cancel_Description", Line() + 1));
}

void Manager_TrainStation::TrainStation_TrainCancel()
{
	// Beneath the question the train may have arrived, or its start have been refused.
	const TrainData *run = RunOf(Line());
	// CancelRun changes the records, so it is asked last. If it is not reached or refuses, nothing
	// is written, but the popup closes all the same.
	if(run && !HasArrived(*run, WriteTime()) && CancelRun(Line()))
		QueueWrite(kTrainCancelWrite, {{"Slot", Line()}});
	TrainStation_InfoRefresh();
	Lobby().BackButton();
}
