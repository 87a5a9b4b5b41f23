/*
 * Drives the popup of one module: its tabs, its lock and those of its mods, the change of a mod at
 * the cost of another module, and the discarding. Modernization_Click has to come first, since it
 * sets the module that the other methods work on. A change goes into the player's records at once
 * and is then queued as a write, after which the window is redrawn or closed. The two actions that
 * cost a module pass twice through the same method: IsConfirmed opens the question on the first
 * call and lets the second one through.
 */
#include "lobby/equipment/module_popup.h"

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/canvas.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/module_picker.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/list_view.h"
#include "rules/fitting.h"

COMPONENT(ModulePopup)
HANDLERS(ModulePopup, Modernazation_TypeClick, Modernization_LockChange, Modernization_ModLock, Modernization_ModChange,
         Modernization_ModConfirm, Modernization_Discard)

namespace {

constexpr float kLockedAlpha = 0.25f;

const BackRow s_Back(52, "ModernizationInfomation",
                     {.closes = "Popup_ModernizationInfomation", .topBar = false, .before = [](BackAction &) {
	                      // The lock methods below redraw only this popup, so the other views hear
	                      // of their changes here, on the way out.
	                      ItemChange::Tell(Changed::Modules);
                      }});
const BackRow s_ModConfirm(55, "ModernizationModConfirm", {.closes = "Popup_ModernizationModConfirm", .topBar = false});
const BackRow s_Discard(56, "ModernizationDiscard", {.closes = "Popup_ModernizationDiscard", .topBar = false});

// Opens the question about that module, unless it is open: then it has been answered.
bool IsConfirmed(const std::string &window, const ModernizationData &module)
{
	const Obj popup = Lobby().Find("Popup_" + window);
	// The popup's own active state is the only record that the question was asked. Closing it
	// unanswered therefore takes the request back, and the next call asks again.
	if(popup->IsActiveSelf())
		return true;
	PlaySound();
	ModernizeFrameSetting(popup->Find("Image_Popup/ModernizeSlot"), module);
	Lobby().OpenPopup(window, popup);
	return false;
}

} // namespace

void ModulePopup::Modernization_Click(Ref<ModernizationData> modernizationData)
{
	PlaySound();
	Current_ModernizationData = std::move(modernizationData);
	Lobby().OpenPopup("ModernizationInfomation", Window()->GetParent());
	// Has to come before the refresh, which reads the name of the selected tab to decide what to
	// show.
	ResetTabs(Window(), RT_ModernizationType_Select);
	MOdernization_PopupRefresh();
}

void ModulePopup::Modernazation_TypeClick(Obj Target)
{
	if(ChooseTab(RT_ModernizationType_Select, Target))
		MOdernization_PopupRefresh();
}

void ModulePopup::MOdernization_PopupRefresh() const
{
	const Obj window = Window(), overview = window->Find("Group_Overview");
	const ModernizationData &module = *Current_ModernizationData;
	if(const Ref<ModernizationStatus> &row = FindIndex(Tables().ModernizationStatusList, module.Index))
		SetText(window, "Image_TopBG/Text_Name", LocalizationText(row->NameIndex));
	ModernizeFrameSetting(window->Find("ModernizeSlot"), module);
	DrawLockPair(window->Find("Lock"), module.isLock);

	const bool isOverview = RT_ModernizationType_Select->GetName() == "Overview";
	overview->SetActive(isOverview);
	Show(window, "Group_Mod", !isOverview);
	// Only the visible tab is filled, which is why a change of tab redraws the popup.
	if(!isOverview)
		return ShowMods();
	// The mods have a group of their own here, so their lines count from 0; the picker has them in
	// one group with the module's own line and counts from 1.
	ShowModuleEffects(overview->Find("Image_BG/00"), overview->Find("Group_ModEffect/Image_BG"), 0, module);
	// The same two conditions are tested again in Modernization_Discard; change them together.
	ShowFaces(overview->Find("Group_Discard"), !module.isLock && module.EquipShipId.empty());
}

void ModulePopup::ShowMods() const
{
	for(int slot = 0; slot < kMods; slot++) {
		const Obj row = Window()->Find("Group_Mod/" + Numbered(slot)), face = row->Find("Image_Mod");
		const ModernizationModData *mod = FindMod(Current_ModernizationData->InstanceId, slot);
		// A slot is empty when it has no record or when its record has no Category. The lock is
		// read from the record alone, whether or not the slot is filled.
		const bool isFilled = mod && !mod->Category.empty(), isLocked = mod && mod->isLock;
		SetText(row, "Text", LocalizationText("UI_Menu_Lab_04_ModernizedModule_Mod") + " " + Format(slot + 1));
		Show(row, "Image_Empty", !isFilled);
		face->SetActive(isFilled);
		const Handle<CanvasGroup> change = row->Find<CanvasGroup>("Group_Change");
		change->SetAlpha(isLocked ? kLockedAlpha : 1);
		// A locked mod keeps its change button in view, dimmed to a quarter, but a touch on it no
		// longer starts a change.
		change->SetReceivesTouches(!isLocked);
		// The grade, text and lock lie inside the face hidden above, so for an empty slot they can
		// stay as they were.
		if(!isFilled)
			continue;
		SetPicture(face, "Image_Grade", "ui_modernization", "Line_" + Numbered(mod->Grade));
		SetText(face, "Text_Description",
		        StaticFunction::PartEffectDescription(mod->Category, mod->Type, mod->ValueType, mod->Value));
		DrawLockPair(face, isLocked);
	}
}

void ModulePopup::Modernization_LockChange(bool isLock)
{
	PlaySound();
	Current_ModernizationData->isLock = isLock;
	ReplaceWrite(kModuleLockWrite, "TargetID", {{"TargetID", Current_ModernizationData->InstanceId}, {"isLock", isLock}});
	MOdernization_PopupRefresh();
}

void ModulePopup::Modernization_ModLock(Obj Target)
{
	PlaySound();
	const std::string &id = Current_ModernizationData->InstanceId;
	// The button lies in Image_Mod, and that lies in the row, whose name is the slot's number.
	// Moving the button to another depth would break this.
	const int slot = NumberOf(Target->GetParent()->GetParent());
	ModernizationModData *mod = FindMod(id, slot);
	if(!mod)
		return;
	// The name of the pressed button gives the new state outright, so a repeated press of the same
	// button changes nothing.
	mod->isLock = Target->GetName() == "Image_Lock";
	QueueWrite(kModLockWrite, {{"TargetID", id}, {"Slot", slot}, {"isLock", mod->isLock}});
	ShowMods();
}

void ModulePopup::Modernization_ModChange(int slot)
{
	// Kept in a member because it is needed only later, once a module has been chosen and the
	// question answered.
	CurrentModSlot = slot;
	Screen<ModulePicker>()->Open(
	        {.UnlockCheck = true, .NotEquip = true, .IgnoreInstanceIdList = {Current_ModernizationData->InstanceId}},
	        {this, [this] { Modernization_ModConfirm(); }});
}

void ModulePopup::Modernization_ModConfirm()
{
	// Read on both calls, so the picker has to keep its choice while the question is open above
	// it.
	const Ref<ModernizationData> consumed = Screen<ModulePicker>()->Chosen();
	if(!consumed || !IsConfirmed("ModernizationModConfirm", *consumed))
		return;
	PlaySound("Button_Equip");
	const std::string &id = Current_ModernizationData->InstanceId;
	// If the change is refused, no write is queued and no effect plays, but the window is still
	// redrawn and the popups are closed.
	if(ChangeMod(id, CurrentModSlot, consumed->InstanceId)) {
		QueueWrite(kModChangeWrite, {{"TargetID", id}, {"Slot", CurrentModSlot}, {"ResourceID", consumed->InstanceId}});
		Window()->Find<GainEffect>("FX_UI_Gain")->Play();
	}
	MOdernization_PopupRefresh();
	ItemChange::Tell(Changed::Modules);
	CloseQuestionAnd(Find("Popup_ModernizationList"));
}

void ModulePopup::Modernization_Discard()
{
	const ModernizationData &module = *Current_ModernizationData;
	// The order counts: a locked or fitted module is turned away before any question opens, and
	// DiscardModule is reached only once the question has been answered.
	if(module.isLock || !module.EquipShipId.empty() || !IsConfirmed("ModernizationDiscard", module) ||
	   !DiscardModule(module.InstanceId))
		return;
	QueueWrite(kModuleDiscardWrite, {{"TargetID", module.InstanceId}});
	ItemChange::Tell(Changed::Modules);
	// The module is gone, so its own window is closed along with the question.
	CloseQuestionAnd(Window()->GetParent());
}
