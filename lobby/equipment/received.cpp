/*
 * Shows what an answer has brought: s_Received starts ShowReceived, which presents ships first and
 * then opens popups for parts, one crew and modules. Words within the request's name decide for
 * ships, parts and crews whether they are shown; modules are shown whatever asked for them. Ships
 * and parts share one popup, which OpenResult sizes and FillSlots fills. ItemResultSetting opens
 * that popup directly for callers who hold only indexes.
 */
#include "lobby/equipment/received.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "engine/ui/layout_rect.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/carrier_build.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/ship_presentation.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/lobby.h"
#include "specs/equipment_spec.h"

namespace {

constexpr size_t kSlots = 5;
constexpr Vec2 kNarrow{512, 576}, kWide{1536, 576};
constexpr int kHighGrade = 4; // from which the analytics hear of a ship

constexpr const char *kItems = "Popup_DockyardResult", *kCrew = "Popup_CrewResult", *kModules = "Popup_ModernizationResult";

void PutDailyOrderAway(BackAction &)
{
	if(const Obj order = FacilityScreen::FindPart("Dockyard", "Group_Daily/Image_Oder"))
		order->SetActive(false);
}

// An answer may find the player back on the lobby's home.
const BackRow s_ItemsOverLobby(0, "DockyardResult", {.closes = kItems});
const BackRow s_CrewOverLobby(0, "CrewResult", {.closes = kCrew});
const BackRow s_ModulesOverLobby(0, "ModernizationResult", {.closes = kModules});
// Two window names share one popup here; the name given to OpenPopup tells them apart, and both
// put the daily order away first.
const BackRow s_Emergency(22, "DockyardEmergency", {.closes = kItems, .topBar = false, .before = PutDailyOrderAway});
const BackRow s_Items(22, "DockyardResult", {.closes = kItems, .topBar = false, .before = PutDailyOrderAway});
const BackRow s_Crew(70, "CrewResult", {.closes = kCrew, .topBar = false});
const BackRow s_Modules(71, "ModernizationResult", {.closes = kModules, .topBar = false});

// Gives the window, sized for so many cards.
Obj OpenResult(const char *window, const char *popupName, size_t count)
{
	const Obj popup = Lobby().Find(popupName), frame = popup->Find("Image_Popup");
	frame->Layout()->SetSizeDelta(count > 1 ? kWide : kNarrow);
	SetText(frame, "Image_TopBG/Text_Count", Format(count));
	Lobby().OpenPopup(window, popup);
	frame->Find<GainEffect>("FX_UI_AcquireResource")->Play();
	return frame;
}

// Of the slots of that name the first `count` are drawn, the others hidden.
void FillSlots(const Obj &frame, const std::string &name, size_t count, const std::function<void(Obj, size_t)> &draw = {})
{
	// The popup is reused, so slots left over from an earlier result must be hidden. With a count
	// of 2, slots 0 and 1 are drawn and 2 to 4 hidden. An empty draw goes only with a count of 0,
	// for it is called for each slot below the count.
	for(size_t i = 0; i < kSlots; i++) {
		const Obj slot = frame->Find("Group_Slot/" + name + Numbered(int(i)));
		slot->SetActive(i < count);
		if(i < count)
			draw(slot->Find("Card"), i);
	}
}

void OpenShipResult(const char *window, const Records<PossessionShip> &ships)
{
	const Obj frame = OpenResult(window, kItems, ships.size());
	FillSlots(frame, "Ship_", ships.size(), [&](Obj slot, size_t i) { ShipFrameSetting(slot, *ships[i], true); });
	FillSlots(frame, "Part_", 0);
}

bool Asks(const std::string &target, const char *word) { return target.find(word) != target.npos; }

// Ships that something else asked for, such as the store, arrive quietly.
void ShowShips(const Records<PossessionShip> &ships, const std::string &target)
{
	const bool isEmergency = Asks(target, "Emergency"), isOrder = isEmergency || Asks(target, "DockyardDaily");
	// A carrier build is told of its launch and still goes on to the presentation; the early
	// return is for requests that are neither a build nor an order.
	if(Asks(target, "CarrierBuild"))
		Screen<CarrierBuild>()->Launched();
	else if(!isOrder)
		return;

	const bool isMail = IsWindowOpen("Mail"), isDockyard = IsWindowOpen("Dockyard");
	// The first match wins: an emergency is reported as such even while the mail or the dockyard
	// is open.
	const char *source = isEmergency ? "Emergency" : isMail ? "Package" : isDockyard ? "DailyProduce" : "Contract";
	std::vector<std::string> indexes;
	for(const Ref<PossessionShip> &ship : ships) {
		indexes.push_back(ship->Index);
		if(isOrder && ship->Grade >= kHighGrade)
			Manager_Playfab::Instance()->Firebase_GetShip(source, ship->Grade);
	}
	Listener result;
	// Runs after the film, when this function has returned, so the ships and the window's state
	// are captured by value. Daily orders that arrive with neither mail nor dockyard open leave it
	// empty and get the presentation alone.
	if(isEmergency || (isOrder && (isMail || isDockyard)))
		result = [ships, isDockyard] { OpenShipResult(isDockyard ? "DockyardEmergency" : "DockyardResult", ships); };
	Screen<ShipPresentation>()->GroupShipPresentation(indexes, result);
}

void ShowParts(const Records<PossessionPart> &parts, const std::string &target)
{
	PlaySound("SFX_Acquired");
	if(!Asks(target, "StorePart") && !Asks(target, "DockyardDaily"))
		return;
	std::vector<std::string> indexes;
	std::vector<int> grades;
	for(size_t i = 0; i < std::min(parts.size(), kSlots); i++) {
		indexes.push_back(parts[i]->Index);
		grades.push_back(parts[i]->Grade);
	}
	// With no ships given, ItemResultSetting takes the parts.
	ItemResultSetting({}, indexes, grades);
}

void ShowCrew(const PossessionCrew &crew)
{
	PlaySound("SFX_Acquired");
	CrewFrameSetting(OpenResult("CrewResult", kCrew, 1)->Find("CrewSlot"), crew, true);
}

void ShowModules(const Records<ModernizationData> &modules)
{
	PlaySound("SFX_Acquired");
	FillSlots(OpenResult("ModernizationResult", kModules, modules.size()), "ModernizeSlot_", modules.size(),
	          [&](Obj slot, size_t i) { ModernizeFrameSetting(slot, *modules[i]); });
	ItemChange::Tell(Changed::Modules);
}

// No popup opens beneath a presentation.
Routine ShowReceived(ReceivedItems items, std::string target)
{
	co_await While(AreWindowsMoving);
	if(!items.Ships.empty())
		ShowShips(items.Ships, target);
	// ShowShips fills the queue before it returns, so a presentation it asked for already counts
	// as running here. The windows are asked too, because the ships' own result popup may open
	// when the film is over.
	co_await While([] { return Screen<ShipPresentation>()->IsRunning() || AreWindowsMoving(); });
	if(!items.Parts.empty())
		ShowParts(items.Parts, target);
	// The popup has a single crew slot, so of several crews the last is shown.
	if(!items.Crews.empty() && Asks(target, "DockyardDaily"))
		ShowCrew(*items.Crews.back());
	if(!items.Modules.empty())
		ShowModules(items.Modules);
}

const ReceivedView s_Received([](const ReceivedItems &items, const std::string &target) {
	if(Screen<ShipPresentation>())
		Lobby().StartRoutine(ShowReceived(items, target));
});

} // namespace

void ItemResultSetting(const std::vector<std::string> &TargetShipList, const std::vector<std::string> &TargetPartList,
                       const std::vector<int> &GradeList)
{
	// Ships take precedence: with 2 ships and 3 parts the count is 2 and the part slots are all
	// hidden.
	const size_t parts = TargetShipList.empty() ? TargetPartList.size() : 0;
	const Obj frame = OpenResult("DockyardResult", kItems, TargetShipList.size() + parts);
	FillSlots(frame, "Ship_", TargetShipList.size(), [&](Obj slot, size_t i) { ShipFrameSetting(slot, TargetShipList[i]); });
	FillSlots(frame, "Part_", parts, [&](Obj slot, size_t i) {
		if(const Ref<O_PartStatus> &row = FindIndex(Tables().PartStatusList, TargetPartList[i]))
			PartFrameSetting(slot, *row, Nearest(GradeList, int(i)));
	});
}
