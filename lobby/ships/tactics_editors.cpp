// The two popups in which orders are given: that of a ship or a fleet, and that of a carrier. Both edit a copy, row
// by row, through a list of options that is a window of its own; only confirm and reset reach the records.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout_rect.h"
#include "facilities/command/manager_formation.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/list_view.h"
#include "lobby/ships/ship_window.h"
#include "rules/tactics.h"
#include "specs/calculate_ship.h"
#include "story/first_visit.h"

using namespace StaticFunction;

// Ten presets, and one slot for the player's own orders.
class TacticsEditor : public Component {
public:
	// `Type` is "Warship" for the ship of the ship window, "Squadron" for the fleet of the fleet screen.
	void TacticsPopupRefresh(std::string Type);
	void TacticsSlotClick(Obj Target);
	void TacticsPrioritySlotClick(Obj Target);
	void TacticsShipTypeClick(Obj Target);
	void TacticsPriorityClick(Obj Target);
	void TacticsDistanceClick(Obj Target);
	void TacticsConfirm();
	void TacticsReset();
	void TacticsRulePopup();

private:
	Obj Popup() const { return Find("Popup_Tactics"); }
	bool IsShip() const { return CurrentTacticsType == "Warship"; }
	OwnedTactics Owner() const;
	Ref<TacticsStatus> PresetAt(const Obj &slot) const; // none for a slot of the player's own
	bool TacticsCompare() const;
	void ShowSlots();
	void ShowOrders() const;
	void TakeOption() const;
	void Apply(const std::string &index) const;
	bool StoreOwnOrders() const;
	void Tell(WriteKind ofShip, WriteKind ofFleet, const WriteValue &change) const;

	std::string CurrentTacticsType;
	// The working copy of the owner's own orders. Options change it alone, and TacticsPopupRefresh
	// overwrites it with what is stored.
	TacticsStatus TempChangeTactics;
	// The chosen slot; empty if no slot is in force when the popup is drawn, and then ShowOrders
	// hides the orders.
	Obj RT_Tactics_Select;
	int TacticsShipTypeNum = -1; // the target that is being chosen
};
COMPONENT(TacticsEditor)
HANDLERS(TacticsEditor, TacticsPopupRefresh, TacticsSlotClick, TacticsPrioritySlotClick, TacticsShipTypeClick,
         TacticsPriorityClick, TacticsDistanceClick, TacticsConfirm, TacticsReset, TacticsRulePopup)

// A carrier has no presets: four groups of rows say what she and her three kinds of squadron do.
class CarrierTacticsEditor : public Component {
public:
	void CVTacticsClick();
	void CVTacticsPrioritySlotClick(Obj Target);
	void CVTacticsShipTypeClick(Obj Target);
	void CVTacticsPriorityClick(Obj Target);
	void CVTacticsDistanceClick(Obj Target);
	void CVTacticsConfirm();
	void CVTacticsReset();

private:
	// One block of the popup. Its pointers lead into TempCVChangeTactics, so a write through them
	// edits the working copy.
	struct Group {
		std::string Name;
		std::vector<std::string> *Targets;
		std::string *Priority; // fighters have none
	};

	Obj Popup() const { return Find("Popup_AircraftTactics"); }
	std::array<Group, 4> Groups();
	void CVTacticsRefresh();
	void TakeOption();
	void Store() const;

	CarrierTactics TempCVChangeTactics;
	size_t CurrentSelectTacticsType = 0; // the group whose options are open
	// The row of the target being chosen, or -1 when a priority or the distance is.
	int TacticsShipTypeNum = -1;
};
COMPONENT(CarrierTacticsEditor)
HANDLERS(CarrierTacticsEditor, CVTacticsClick, CVTacticsPrioritySlotClick, CVTacticsShipTypeClick, CVTacticsPriorityClick,
         CVTacticsDistanceClick, CVTacticsConfirm, CVTacticsReset)

namespace {

// Slots are numbered from 0 to 10. One whose number has no preset holds the player's own orders,
// as PresetAt decides.
constexpr int kTacticSlots = 11;

const BackRow s_Rules(37, "TacticsRulePopup", {.closes = "Popup_TacticsRule", .topBar = false});
const BackRow s_Carrier(39, "CVTacticsPopup", {.closes = "Popup_AircraftTactics", .topBar = false});
const BackRow s_Tactics(40, "TacticsPopup", {.closes = "Popup_Tactics", .topBar = false});
// The lists of options close as windows of their own, so BackButton in TakeOption leaves the
// editor itself open.
const BackRow s_CarrierOptions(41, "CVPriorityPopup", {.closes = "Popup_AircraftTactics/Group_SelectPopup", .topBar = false});
const BackRow s_Options(42, "PriorityPopup", {.closes = "Popup_Tactics/Group_SelectPopup", .topBar = false});

PossessionShip &Ship() { return *Manager_UI::Instance()->Current_ShipData; }

void ShowShipTitle(const Obj &title)
{
	SetText(title, "Text_Name", LocalizationText(Manager_UI::Instance()->Current_ShipStatus->m_ShipSpecStatus->NameIndex));
	SetText(title, "Text_Level", LevelText(Ship().Level));
}

// --- The kinds of code: which stands at a place of its list of options, and what it is called.

std::string Translated(const std::string &key) { return key == "-" ? key : LocalizationText(key); }

// CodeAt turns the number of an option into its code, NameOf turns a code into the text to show.
// Rows and options share one such pair, so both call a code by the same name.
struct CodeList {
	std::string (*CodeAt)(int order);
	std::string (*NameOf)(const std::string &code);
};
constexpr CodeList kShipTargets{GetTacticsShipType,
                                [](const std::string &code) { return Translated(GetTacticsShipTypeString(code, "Name")); }};
constexpr CodeList kFighterTargets{GetFighterTacticsType,
                                   [](const std::string &code) { return Translated(GetFighterTacticsTypeString(code)); }};
constexpr CodeList kPriorities{GetTacticsPriority,
                               [](const std::string &code) { return Translated(GetTacticsPriorityString(code, "Name")); }};
constexpr CodeList kDistances{GetTacticsDistance,
                              [](const std::string &code) { return Translated(GetTacticsDistanceString(code, "Name")); }};
// A name is found by the last character of the code. The code must not be empty: size() - 1 would
// wrap and substr would throw, so Ship.Distance has to be set before CVTacticsRefresh.
constexpr CodeList kCarrierDistances{GetCVTacticsDistance, [](const std::string &code) {
	                                     return LocalizationText("Tactic_AircraftCarrier_Distance", code.substr(code.size() - 1));
                                     }};

// --- Rows. Each has a face that can be tapped and one that only tells.

void ShowRow(const Obj &row, const std::string &text, bool isEditable)
{
	// Just the visible face gets the text; the other keeps its old one until it is shown.
	ShowFaces(row, isEditable);
	SetText(row, isEditable ? "Image_Active/Text" : "Image_Inactive/Text", text);
}

// Targets are named one after the other: of the empty rows only the first can be filled.
void ShowTargets(const Obj &group, const CodeList &codes, const std::vector<std::string> &targets, bool isEditable)
{
	// With two targets, rows 0 and 1 can be changed, row 2 can be filled and later ones can't be
	// tapped, which matches how PutTarget appends.
	for(size_t i = 0; i < kTacticsTargets; i++)
		ShowRow(group->Find("Text_FirstPriority/" + Numbered(int(i))), codes.NameOf(i < targets.size() ? targets[i] : ""),
		        isEditable && i <= targets.size());
}

void PutTarget(std::vector<std::string> &targets, int place, const std::string &code)
{
	// A place past the end appends, so the list has no gaps: with two targets, place 2 becomes the
	// third.
	if(place < int(targets.size()))
		targets[size_t(place)] = code;
	else
		targets.push_back(code);
}

// The row whose face was tapped is a target's, named by its place, or "Text_SecondPriority" or "Text_ThirdPriority".
int TargetPlaceOf(const Obj &row) { return row->GetName().starts_with("Text_") ? -1 : NumberOf(row); }

// Shows one of the popup's lists of options, with the codes that are taken greyed out.
Obj OpenOptions(const Obj &popup, const char *window, const std::string &name, const CodeList &codes,
                const std::vector<std::string> &taken = {})
{
	const Obj lists = popup->Find("Group_SelectPopup"), shown = lists->Find(name);
	// WindowChange is told just when the lists open, not when one list replaces another.
	if(!lists->IsActiveSelf())
		Manager_UI::Instance()->WindowChange(true, window, false);
	lists->SetActive(true);
	lists->Get<CanvasGroup>()->SetAlpha(1);
	for(const Obj &list : lists->Children())
		list->SetActive(list == shown);
	for(const Obj &option : shown->Children()) {
		// The number of an option is its place among the codes, so the options in the UI must be
		// numbered in the order of CodeAt.
		const std::string code = codes.CodeAt(NumberOf(option));
		ShowRow(option, codes.NameOf(code), !std::ranges::count(taken, code));
	}
	return shown;
}

// To a place on the screen, or as near to it as leaves the whole list in view.
void MoveOptions(const Obj &list, Vec3 position)
{
	// Placed first, then measured, since the shift depends on where the list ends up. With a
	// screen from 0 to 1920 and a list reaching from 1700 to 2000, the second term gives -80; a
	// list starting at -30 gets +30 from the first. One that fits gets 0.
	list->SetPosition(position);
	const Rect area = list->Layout()->GetScreenRect(), screen = list->GetParent()->Layout()->GetScreenRect();
	const Vec2 shift = glm::max(screen.Min() - area.Min(), Vec2(0)) + glm::min(screen.Max() - area.Max(), Vec2(0));
	list->SetPosition(position + Vec3(shift, 0));
}

std::string CodeOf(const Obj &face, const CodeList &codes) { return codes.CodeAt(NumberOf(face->GetParent())); }

} // namespace

// --- A ship's or a fleet's orders

OwnedTactics TacticsEditor::Owner() const
{
	return IsShip() ? OwnedTactics(Ship()) : OwnedTactics(Screen<Manager_Formation>()->Fleet());
}

Ref<TacticsStatus> TacticsEditor::PresetAt(const Obj &slot) const
{
	// With ten presets the slot numbered 10 lies past the end and gets none, which callers take as
	// the player's own slot.
	const Records<TacticsStatus> presets = Owner().Presets();
	return NumberOf(slot) < int(presets.size()) ? presets[size_t(NumberOf(slot))] : nullptr;
}

bool TacticsEditor::TacticsCompare() const
{
	const TacticsStatus &edited = TempChangeTactics, &stored = Owner().Custom;
	// Name and description are left out, so a difference there doesn't count as an edit.
	return edited.Shiptype == stored.Shiptype && edited.Priority == stored.Priority && edited.Distance == stored.Distance;
}

void TacticsEditor::TacticsPopupRefresh(std::string Type)
{
	PlaySound();
	// Has to come before Owner(), which asks IsShip() and so reads this type. Loading the copy
	// drops edits that weren't confirmed.
	CurrentTacticsType = Type;
	TempChangeTactics = Owner().Custom;

	const Obj title = Popup()->Find("Image_Popup/Image_TopBG");
	SetText(title, "Text_Title", LocalizationText(IsShip() ? "Tactic_Type_Warship" : "Tactic_Type_Squadron"));
	Show(title, "Text_Level", IsShip());
	if(IsShip())
		ShowShipTitle(title);
	else
		SetText(title, "Text_Name", LocalizationText("Tactic_Type_1stSquadron", Screen<Manager_Formation>()->FleetNum));
	ShowSlots();
	Manager_UI::Instance()->OpenPopup("TacticsPopup", Popup());
	FirstVisit::Tutorial("Tutorial_112");
}

// The tactic in force is marked, and is the chosen one.
void TacticsEditor::ShowSlots()
{
	const OwnedTactics owner = Owner();
	// Cleared first, so that without a tactic in force no slot stays chosen.
	Choose(RT_Tactics_Select, nullptr);
	for(int i = 0; i < kTacticSlots; i++) {
		const Obj slot = Popup()->Find("Image_Popup/ScrollView/Viewport/" + Numbered(i));
		const Ref<TacticsStatus> preset = PresetAt(slot);
		const bool isApplied = preset ? preset->Index == owner.Applied : owner.IsCustomApplied();
		SetText(slot, "Text_Name", LocalizationText(preset ? preset->Name : owner.Custom.Name));
		Show(slot, "Image_Equip", isApplied);
		if(isApplied)
			Choose(RT_Tactics_Select, slot);
	}
	ShowOrders();
}

void TacticsEditor::TacticsSlotClick(Obj Target)
{
	PlaySound();
	if(Choose(RT_Tactics_Select, Target))
		ShowOrders();
}

void TacticsEditor::ShowOrders() const
{
	const Obj info = Popup()->Find("Image_Popup/Group_Info");
	info->SetActive(bool(RT_Tactics_Select));
	if(!RT_Tactics_Select)
		return;
	const Ref<TacticsStatus> preset = PresetAt(RT_Tactics_Select);
	// The player's own slot shows the working copy, so edits are seen before they are confirmed; a
	// preset's rows can't be edited.
	const TacticsStatus &orders = preset ? *preset : TempChangeTactics;
	SetText(info, "Image_Description/Text_Name", LocalizationText(orders.Name));
	// The player's own set describes itself only by its name.
	SetText(info, "Image_Description/Text_Description", LocalizationText(preset ? orders.Description : "UI_Tactics_OwnOrders"));
	ShowTargets(info, kShipTargets, orders.Shiptype, !preset);
	ShowRow(info->Find("Text_SecondPriority"), kPriorities.NameOf(orders.Priority), !preset);
	ShowRow(info->Find("Text_ThirdPriority"), kDistances.NameOf(orders.Distance), !preset);
	Show(info, "Image_Reset", !preset);

	const bool isApplied = preset ? preset->Index == Owner().Applied : Owner().IsCustomApplied();
	// A preset can be applied unless it is in force. Own orders must be complete, and if they are
	// in force already they must differ from what is stored: after a change of distance
	// TacticsCompare is false, canApply turns true and the button reads Text_Select again.
	const bool canApply = preset ? !isApplied : IsComplete(orders) && !(isApplied && TacticsCompare());
	ShowRow(info, LocalizationText(isApplied && !canApply ? "Text_Selected" : "Text_Select"), canApply);
}

void TacticsEditor::TacticsPrioritySlotClick(Obj Target)
{
	PlaySound();
	const Obj row = Target->GetParent();
	// Remembered for TacticsShipTypeClick. It is -1 for the rows of priority and distance, whose
	// handlers don't need a place.
	TacticsShipTypeNum = TargetPlaceOf(row);
	const char *window = "PriorityPopup";
	const Obj list = TacticsShipTypeNum >= 0
	                         ? OpenOptions(Popup(), window, "Group_FirstPriority", kShipTargets, TempChangeTactics.Shiptype)
	                 : row->GetName() == "Text_SecondPriority" ? OpenOptions(Popup(), window, "Group_SecondPriority", kPriorities)
	                                                           : OpenOptions(Popup(), window, "Group_ThirdPriority", kDistances);
	MoveOptions(list, {Target->GetPosition().x, list->GetPosition().y, 0});
}

void TacticsEditor::TacticsShipTypeClick(Obj Target)
{
	if(TacticsShipTypeNum < 0)
		return;
	PutTarget(TempChangeTactics.Shiptype, TacticsShipTypeNum, CodeOf(Target, kShipTargets));
	TakeOption();
}

void TacticsEditor::TacticsPriorityClick(Obj Target)
{
	TempChangeTactics.Priority = CodeOf(Target, kPriorities);
	TakeOption();
}

void TacticsEditor::TacticsDistanceClick(Obj Target)
{
	TempChangeTactics.Distance = CodeOf(Target, kDistances);
	TakeOption();
}

void TacticsEditor::TakeOption() const
{
	Manager_UI::Instance()->BackButton();
	ShowOrders();
}

void TacticsEditor::TacticsConfirm()
{
	PlaySound();
	const Ref<TacticsStatus> preset = PresetAt(RT_Tactics_Select);
	// The order of the tests matters: incomplete orders aren't stored, and refused ones aren't
	// applied. A preset skips both and leaves the working copy as it is.
	if(!preset && !(IsComplete(TempChangeTactics) && StoreOwnOrders()))
		return;
	Apply(preset ? preset->Index : "Custom");
	Toast(IsShip() ? "Tactic_Type_Warship_Select_Notice" : "Tactic_Type_Squadron_Select_Notice");
	ShowSlots();
}

// Empty orders can't be followed, so their owner falls back on the first preset.
void TacticsEditor::TacticsReset()
{
	// Done before the orders are emptied, so that the owner isn't left with empty ones in force.
	// If there are no presets, this step is skipped.
	if(const Records<TacticsStatus> presets = Owner().Presets(); Owner().IsCustomApplied() && !presets.empty())
		Apply(presets.front()->Index);
	TempChangeTactics = TacticsStatus(CurrentTacticsType);
	StoreOwnOrders();
	// Reloads the working copy from the owner and draws the popup again, with the sound of the
	// tap.
	TacticsPopupRefresh(CurrentTacticsType);
}

void TacticsEditor::Apply(const std::string &index) const
{
	// The owner changes first, the write follows, and the ship window or the fleet screen redraws
	// its tactic last, from the changed owner.
	Owner().Apply(index);
	Tell(kShipTacticsApply, kFleetTacticsApply, {"TargetIndex", index});
	if(IsShip())
		Screen<ShipWindow>()->ShowTactics();
	else
		Screen<Manager_Formation>()->ShowTactics();
}

bool TacticsEditor::StoreOwnOrders() const
{
	if(!Owner().SetCustom(TempChangeTactics))
		return false;
	// Sends Owner().Custom as it stands after SetCustom, not the working copy.
	Tell(kShipCustomTactics, kFleetCustomTactics, {"TargetTactics", ToJson(Owner().Custom)});
	return true;
}

void TacticsEditor::Tell(WriteKind ofShip, WriteKind ofFleet, const WriteValue &change) const
{
	// A ship goes by her InstanceId, a fleet by its index. The key named in the second argument is
	// also the first of the values.
	if(IsShip())
		ReplaceWrite(ofShip, "TargetID", {{"TargetID", Ship().InstanceId}, change});
	else
		ReplaceWrite(ofFleet, "TargetFleet", {{"TargetFleet", Screen<Manager_Formation>()->FleetIndex()}, change});
}

void TacticsEditor::TacticsRulePopup()
{
	PlaySound();
	Manager_UI::Instance()->OpenPopup("TacticsRulePopup", Find("Popup_TacticsRule"));
}

// --- A carrier's orders

std::array<CarrierTacticsEditor::Group, 4> CarrierTacticsEditor::Groups()
{
	// The bindings refer into TempCVChangeTactics, so the pointers stay valid after this array is
	// gone. CurrentSelectTacticsType is an index into this order. The nullptr marks the fighters,
	// and other methods choose kFighterTargets by it.
	auto &[ship, air] = TempCVChangeTactics;
	return {{{"Group_Aircraft", &ship.Shiptype, &ship.Priority},
	         {"Group_Fighter", &air.FighterTarget, nullptr},
	         {"Group_Torpedo", &air.TorpedoTarget, &air.TorpedoPriority},
	         {"Group_Dive", &air.DiveTarget, &air.DivePriority}}};
}

void CarrierTacticsEditor::CVTacticsClick()
{
	TempCVChangeTactics = CarrierTactics::Of(Ship());
	CVTacticsRefresh();
	Manager_UI::Instance()->OpenPopup("CVTacticsPopup", Popup());
}

void CarrierTacticsEditor::CVTacticsRefresh()
{
	const Obj window = Popup()->Find("Image_Popup");
	ShowShipTitle(window->Find("Image_TopBG"));
	for(const Group &group : Groups()) {
		// A missing Priority selects the fighters' codes and leaves out their second row.
		ShowTargets(window->Find(group.Name), group.Priority ? kShipTargets : kFighterTargets, *group.Targets, true);
		if(group.Priority)
			ShowRow(window->Find(group.Name + "/Text_SecondPriority"), kPriorities.NameOf(*group.Priority), true);
	}
	// The distance belongs to the carrier herself and isn't in a Group, so it is drawn apart.
	ShowRow(window->Find("Group_Aircraft/Text_ThirdPriority"), kCarrierDistances.NameOf(TempCVChangeTactics.Ship.Distance), true);
}

void CarrierTacticsEditor::CVTacticsPrioritySlotClick(Obj Target)
{
	constexpr Vec3 kBelowUpperTarget{0, -84, 0}, kBelowLowerTarget{0, -32, 0}, kBesideLabel{330, -40, 0};
	constexpr const char *kWindow = "CVPriorityPopup";
	PlaySound();
	const Obj row = Target->GetParent();
	const std::array<Group, 4> groups = Groups();
	// Names of rows repeat in the groups, so the group is told by which one the row lies below.
	// The index is kept for the option's handler, which gets no row.
	for(size_t i = 0; i < groups.size(); i++)
		if(row->IsBelow(Popup()->Find("Image_Popup/" + groups[i].Name)))
			CurrentSelectTacticsType = i;
	const Group &group = groups[CurrentSelectTacticsType];
	TacticsShipTypeNum = TargetPlaceOf(row);

	// The offset is in the row's own space, and ToWorld turns it into the place that MoveOptions
	// expects. Targets already in the group are greyed out.
	auto offerTargets = [&](const char *list, const CodeList &codes, Vec3 offset) {
		MoveOptions(OpenOptions(Popup(), kWindow, list, codes, *group.Targets), row->ToWorld(offset));
	};
	// Priority and distance rows are told by name; what is left is a target, and its group picks
	// the list. Group_Aircraft and Group_Torpedo share the last one.
	if(row->GetName() == "Text_SecondPriority")
		MoveOptions(OpenOptions(Popup(), kWindow, "Group_SecondPriority", kPriorities), row->ToWorld(kBesideLabel));
	else if(row->GetName() == "Text_ThirdPriority")
		MoveOptions(OpenOptions(Popup(), kWindow, "Group_ThirdPriority", kCarrierDistances), row->ToWorld(kBesideLabel));
	else if(group.Name == "Group_Fighter")
		offerTargets("Group_FighterFirstPriority", kFighterTargets, kBelowLowerTarget);
	else if(group.Name == "Group_Dive")
		offerTargets("Group_DownFirstPriority", kShipTargets, kBelowLowerTarget);
	else
		offerTargets("Group_TopFirstPriority", kShipTargets, kBelowUpperTarget);
}

void CarrierTacticsEditor::CVTacticsShipTypeClick(Obj Target)
{
	if(TacticsShipTypeNum < 0)
		return;
	// A copy, as Groups() returns a temporary array and a reference into it would dangle. The
	// pointers inside still lead to the working copy.
	const Group group = Groups()[CurrentSelectTacticsType];
	PutTarget(*group.Targets, TacticsShipTypeNum, CodeOf(Target, group.Priority ? kShipTargets : kFighterTargets));
	TakeOption();
}

void CarrierTacticsEditor::CVTacticsPriorityClick(Obj Target)
{
	// Null for fighters, in which case just the list closes.
	if(std::string *priority = Groups()[CurrentSelectTacticsType].Priority)
		*priority = CodeOf(Target, kPriorities);
	TakeOption();
}

void CarrierTacticsEditor::CVTacticsDistanceClick(Obj Target)
{
	TempCVChangeTactics.Ship.Distance = CodeOf(Target, kCarrierDistances);
	TakeOption();
}

void CarrierTacticsEditor::TakeOption()
{
	Manager_UI::Instance()->BackButton();
	CVTacticsRefresh();
}

void CarrierTacticsEditor::CVTacticsConfirm()
{
	// The popup closes afterwards even if Store finds nothing to send.
	Store();
	Manager_UI::Instance()->BackButton();
}

void CarrierTacticsEditor::CVTacticsReset()
{
	PlaySound();
	// Default orders are stored at once, without a confirm, and the popup stays open to show them.
	TempCVChangeTactics = CarrierTactics::Default(Ship());
	Store();
	CVTacticsRefresh();
}

void CarrierTacticsEditor::Store() const
{
	// Sends when ChangeCarrierTactics reports true. CustomTactics is read after that call, so it
	// goes out as the call left it, while the squadrons' orders come from the working copy.
	if(ChangeCarrierTactics(Ship(), TempCVChangeTactics))
		ReplaceWrite(kCarrierTactics, "TargetIndex",
		             {{"TargetIndex", Ship().Index},
		              {"TargetTactics", ToJson(Ship().CustomTactics)},
		              {"CVTactics", ToJson(TempCVChangeTactics.Squadrons)}});
}
