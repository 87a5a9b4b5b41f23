// The two events behind the home's banners, which help a young fleet: rewards for raising one ship, and three ships
// for nothing.

#include "backend/answer_views.h"
#include "backend/send_at_once.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/kit/on_tap.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/panels/reward_tiles.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/ship_picker.h"
#include "rules/event_rewards.h"
#include "specs/ship_spec.h"

// Lets the player choose one ship and collect rewards as it gains levels. Progress and picker are
// separate popups, and both are redrawn from the records.
class FlagshipEvent : public Component {
public:
	void Event_FlagshipSetting();
	void Event_FlagshipRewardClick(Obj Target);
	void Event_FlagshipSelectship();
	void Event_FlagshipConfirm();
	void ShowProgress() const;
	void ShowChoice();

private:
	// Handed to the picker and looked up again on confirming, so an id that matches no owned ship
	// confirms nothing.
	std::string m_Picked; // her id
};

// Rolls a set of ships a limited number of times until the player confirms one. The lobby holds
// the running reveal, which blocks a second roll and the confirmation.
class TaskForce : public Component {
public:
	void TaskForceSetting();
	void TaskForceRoll();
	void TaskForceConfirm();
	void ShowSet() const;

private:
	Obj Popup() const { return Find("Popup_TaskForce"); }
	Obj Slot(int place) const { return Popup()->Find("Image_Popup/Group_ShipList/" + Numbered(place)); }
	void ShowSlot(int place, const std::string &ship) const; // empty without one
	void ShowButtons() const;
	Routine _TaskForceRoll();
};

COMPONENT(FlagshipEvent)
HANDLERS(FlagshipEvent, Event_FlagshipSetting, Event_FlagshipRewardClick, Event_FlagshipSelectship, Event_FlagshipConfirm)
COMPONENT(TaskForce)
HANDLERS(TaskForce, TaskForceSetting, TaskForceRoll, TaskForceConfirm)

namespace {

// The longer pause follows the last ship: a set of three takes 1 + 1 + 2 = 4 seconds to show.
constexpr float kRevealSeconds = 1, kAdmireSeconds = 2;

Obj Picker() { return Lobby().Find("Popup_SelectShip"); }

// While the question shows, the way back takes only that away.
Routine ClosePicker(BackAction &action)
{
	const Obj question = Picker()->Find("Image_Confirm");
	// Read once before anything closes, since it decides both what closes and whether the back row
	// counts the window as left.
	action.isNotChange = question->IsActiveSelf();
	return Lobby().UIObjEndPresentation(action.isNotChange ? question : Picker());
}

const BackRow s_Flagship(0, "FleetFlagShip", {.closes = "Popup_FleetFlagShip"});
const BackRow s_Picker(83, "SelectShip", {.topBar = false, .closing = ClosePicker});
const ItemChange s_Filter(Changed::ShipBar, "SelectShip", [] { Screen<FlagshipEvent>()->ShowChoice(); });
const BackRow s_TaskForce(0, "TaskForce", {.closes = "Popup_TaskForce", .after = [](BackAction &) { Lobby().RedDotSetting(); }});
// Each popup is redrawn only if its screen exists and its window is open.
const TrueRecordsView s_TrueRecords([] {
	if(Screen<FlagshipEvent>() && IsWindowOpen("FleetFlagShip"))
		Screen<FlagshipEvent>()->ShowProgress();
	if(Screen<TaskForce>() && IsWindowOpen("TaskForce"))
		Screen<TaskForce>()->ShowSet();
});

} // namespace

// --- The flagship

void FlagshipEvent::Event_FlagshipSetting()
{
	PlaySound();
	ShowProgress();
	Lobby().OpenPopup("FleetFlagShip", Find("Popup_FleetFlagShip"));
}

void FlagshipEvent::ShowProgress() const
{
	const Obj window = Find("Popup_FleetFlagShip/Image_Popup");
	const Obj rewards = window->Find("Group_Infomation/Group_Reward/Scroll View/Content");
	const EventStatus_Basic &event = *FindIndex(Tables().Event.EventStatusList, kFlagshipEvent);
	const EventInfomation &record = EventRecord(kFlagshipEvent);
	const Ref<PossessionShip> ship = EventFlagship();
	SetText(window, "Image_TopBG/Text_Count", LocalizationText("UI_Menu_Event_Retention_01_Banner", record.RewardList.size()));
	// The empty mark follows the record and the frame follows the ship, so with an entry in
	// RewardDic but no ship found, neither shows.
	Show(window, "Group_FlagShip/Group_Empty", record.RewardDic.empty());
	Show(window, "Group_FlagShip/Group_Ship", ship != nullptr);
	if(ship)
		ShipFrameSetting(window->Find("Group_FlagShip/Group_Ship"), *ship, true);
	// The full bar counts the gaps between slots, not the slots: 6 slots set 10 levels apart would
	// fill it at level 50.
	SetFill(rewards, "Image_FG", ship ? ship->Level : 0, (kFlagshipSlots - 1) * kLevelsPerFlagshipSlot);
	for(int slot = 0; slot < kFlagshipSlots; slot++) {
		const Obj tile = rewards->Find(Numbered(slot) + "/Material");
		ShowGoods(tile, {event.RewardIndex.at(size_t(slot)), event.RewardCount.at(size_t(slot))});
		ShowClaim(tile, CanTakeFlagshipReward(slot), IsRewardTaken(kFlagshipEvent, slot));
	}
}

void FlagshipEvent::Event_FlagshipRewardClick(Obj Target)
{
	const int slot = NumberOf(Target);
	// The same time goes to the rule check and into the write. A refused reward ends here without
	// sound or effect.
	const DateTime now = WriteTime();
	if(!TakeFlagshipReward(slot, now))
		return;
	QueueWrite(kFlagshipRewardWrite, {{"TargetSlot", slot}, {"Time", now}});
	PlaySound("SFX_Acquired");
	Target->Find<GainEffect>("Material/FX_UI_AcquireResource")->Play();
	Lobby().RedDotSetting();
	ShowProgress();
}

void FlagshipEvent::Event_FlagshipSelectship()
{
	PlaySound();
	Lobby().OpenPopup("SelectShip", Picker());
	ShowChoice();
}

void FlagshipEvent::ShowChoice()
{
	ItemLists &lists = *Screen<ItemLists>();
	lists.ShipSort_UISet(Picker()->Find("Image_Popup/Bar"));
	lists.ShipSorting();
	// Has to follow ShipSorting, which prepares the list, and come before the picker draws it. A
	// ship exactly at kOldestFlagship stays.
	std::erase_if(lists.SortShipList, [](const Ref<PossessionShip> &ship) { return ship->Level > kOldestFlagship; });
	ShowShipPicker(Picker(), m_Picked, SecondTap::Keeps, [] { PlaySound(); });
}

// The first press asks, the second commits.
void FlagshipEvent::Event_FlagshipConfirm()
{
	const Ref<PossessionShip> ship = FindInstance(Player().ShipList, m_Picked);
	if(!ship)
		return;
	PlaySound();
	const Obj question = Picker()->Find("Image_Confirm");
	if(!question->IsActiveSelf()) {
		SetText(question, "Text_Title", LevelText(ship->Level) + "  " + ShipNameOf(ship->Index));
		StartRoutine(Lobby().UIObjStartPresentation(question));
		return;
	}
	// The write is queued only if the choice is accepted, but the picker closes either way.
	if(ChooseEventFlagship(m_Picked))
		QueueWrite(kFlagshipChoiceWrite, {{"TargetInstanceId", m_Picked}});
	// Must precede BackButton: with the question still active, ClosePicker would take only that
	// away and leave the picker standing.
	question->SetActive(false);
	ShowProgress();
	Lobby().BackButton();
}

// --- The task force

void TaskForce::TaskForceSetting()
{
	PlaySound();
	ShowSet();
	Lobby().OpenPopup("TaskForce", Popup());
}

void TaskForce::ShowSet() const
{
	std::vector<std::string> ships = TaskForceSet();
	// Pads a short or empty set to full length, so the loop can read every place.
	ships.resize(kTaskForceShips);
	for(int place = 0; place < kTaskForceShips; place++)
		ShowSlot(place, ships[size_t(place)]);
	ShowButtons();
}

// A ship that the spec table does not know leaves the empty face showing, and its tap is not set.
void TaskForce::ShowSlot(int place, const std::string &ship) const
{
	const Obj slot = Slot(place);
	const auto &spec = FindIndex(Tables().ShipSpecStatusList, ship);
	Show(slot, "Image_Empty", !spec);
	Show(slot, "Ship", spec != nullptr);
	if(!spec)
		return;
	ShipFrameSetting(slot->Find("Ship"), ship);
	// Name and grade are captured as copies, as the references end with this call while the tap
	// comes later.
	OnTap(slot, "Ship", [ship, grade = spec->Grade] { Ship_SimpleInfomation(ship, 1, grade); });
}

void TaskForce::ShowButtons() const
{
	SetText(Popup(), "Image_Popup/Image_Roll/Text", LocalizationText("UI_Menu_Event_Retention_00_Button", TaskForceRolls()));
	// The cover stands for a running reveal, so the buttons must be redrawn after it goes up and
	// again after it comes down.
	ShowFaces(Popup()->Find("Image_Popup/Group_Confirm"), CanConfirmTaskForce() && !Popup()->Find("Image_Cover")->IsActiveSelf());
}

void TaskForce::TaskForceRoll()
{
	if(TaskForceRolls() >= kTaskForceRolls)
		return;
	PlaySound();
	// While a reveal is running, another tap only makes its sound.
	if(!Lobby().TaskForceRoutine)
		Lobby().TaskForceRoutine = StartRoutine(_TaskForceRoll());
}

// The roll counts before the first ship is seen.
Routine TaskForce::_TaskForceRoll()
{
	const std::vector<std::string> ships = DrawTaskForce();
	if(!RollTaskForce(ships))
		co_return;
	// Queued before the reveal begins, so leaving the popup during the pauses does not undo the
	// roll.
	QueueWrite(kTaskForceRollWrite, {{"TargetIndex", ships}});
	Show(Popup(), "Image_Cover");
	ShowButtons();
	// Clears the places first, so that ships of the previous roll are not seen beside the new
	// ones.
	for(int place = 0; place < kTaskForceShips; place++)
		ShowSlot(place, "");
	for(int place = 0; place < kTaskForceShips; place++) {
		ShowSlot(place, ships[size_t(place)]);
		PlaySound("SFX_Acquired");
		Slot(place)->Find<GainEffect>("Ship/FX_UI_AcquireWarship")->Play();
		const float pause = place + 1 < kTaskForceShips ? kRevealSeconds : kAdmireSeconds;
		co_await Seconds(pause);
	}
	Show(Popup(), "Image_Cover", false);
	ShowButtons();
}

void TaskForce::TaskForceConfirm()
{
	// The running routine is tested first, so ConfirmTaskForce is not even called during a reveal.
	if(Lobby().TaskForceRoutine || !ConfirmTaskForce())
		return;
	SendAtOnce(kTaskForceConfirmWrite);
	PlaySound();
	Toast("UI_Menu_Event_Retention_00_Notice");
	// Going back also runs the row's after step, which works out the lobby's red dots again.
	Lobby().BackButton();
}
