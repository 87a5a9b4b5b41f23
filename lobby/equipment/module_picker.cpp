/*
 * Lets one module be picked from a list popup, and offers two functions that draw a module's own
 * effect and those of its mods. Open keeps the filter and the listener, then the refresh sorts the
 * shared ItemLists by that filter, drops the old choice and draws the cells. A click stores just
 * an id, which Chosen looks up anew in the player's list each time it is asked. The confirm
 * handler hands control to the stored listener, which can read the choice back through Chosen.
 */
#include "lobby/equipment/module_picker.h"

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "engine/data/format.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/list_view.h"
#include "rules/fitting.h"

COMPONENT(ModulePicker)
HANDLERS(ModulePicker, Modernization_ListConfirm)

namespace {

const BackRow s_Back(53, "ModernizationList", {.closes = "Popup_ModernizationList", .topBar = false});
const ItemChange s_Bar(Changed::ModuleBar, "ModernizationList", [] { Screen<ModulePicker>()->Modernization_ListRefresh(); });

// Serves a module's table row and a mod alike, as both have Category, Type and ValueType. An empty
// Category puts a dash in both texts. The description is asked for with 0 because the amount has
// its own text: 2.5 is written as +2.5 and its unit, while a negative value brings its own sign.
template<class Effect>
void ShowEffect(const Obj &line, const Effect &effect, float value)
{
	const bool isEmpty = effect.Category.empty();
	SetText(line, "", isEmpty ? "-" : StaticFunction::PartEffectDescription(effect.Category, effect.Type, effect.ValueType, 0));
	SetText(line, "Text_Value",
	        isEmpty ? "-" : (value > 0 ? "+" : "") + Format(value, "0.###") + StaticFunction::AmountUnit(effect.ValueType));
}

} // namespace

void ShowModuleEffect(const Obj &line, const ModernizationData &module)
{
	if(const Ref<ModernizationStatus> &row = FindIndex(Tables().ModernizationStatusList, module.Index))
		ShowEffect(line, *row, ModuleEffect(module));
}

void ShowModuleEffects(const Obj &main, const Obj &mods, int first, const ModernizationData &module)
{
	ShowModuleEffect(main, module);
	// Stands in for a slot without a mod, so that its line turns to dashes and does not keep what
	// an earlier module left there.
	const ModernizationModData none;
	for(int slot = 0; slot < kMods; slot++) {
		const ModernizationModData *mod = FindMod(module.InstanceId, slot);
		ShowEffect(mods->Find(Numbered(first + slot)), mod ? *mod : none, mod ? mod->Value : 0);
	}
}

void ModulePicker::Open(FittingFilter filter, Listener confirm)
{
	PlaySound();
	m_Filter = std::move(filter);
	m_Confirm = std::move(confirm);
	Lobby().OpenPopup("ModernizationList", Window()->GetParent());
	Modernization_ListRefresh();
}

void ModulePicker::Modernization_ListRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	lists.ModernizationSort_UISet(Window()->Find("Bar"));
	lists.ModernizationSort(m_Filter);
	// Cleared before the cells are drawn, because `draw` compares each id with it.
	m_Chosen.clear();
	auto draw = [this](const Obj &cell, const ModernizationData &module) {
		ModernizeFrameSetting(cell, module);
		Show(cell, "Image_isSelect", module.InstanceId == m_Chosen);
	};
	ShowRecords(Window()->Find("ScrollView"), lists.SortModernizationList, draw,
	            [this](const auto &module) { Modernization_ModClick(module->InstanceId); });
	ShowChoice();
}

void ModulePicker::Modernization_ModClick(const std::string &id)
{
	PlaySound();
	m_Chosen = id;
	// The full refresh would clear the choice just made; this only runs `draw` again on the cells.
	RedrawList(Window()->Find("ScrollView"));
	ShowChoice();
}

void ModulePicker::ShowChoice() const
{
	const Obj window = Window(), effects = window->Find("Group_Effect");
	const Ref<ModernizationData> module = Chosen();
	ShowPreview(window, "Group_Effect", module != nullptr);
	ShowPickCount(window, module ? 1 : 0, 1, module != nullptr);
	if(!module)
		return;
	ModernizeFrameSetting(window->Find("Preview"), *module);
	ShowModuleEffects(effects->Find("00"), effects, 1, *module);
}

void ModulePicker::Modernization_ListConfirm()
{
	if(Chosen())
		m_Confirm();
}

Ref<ModernizationData> ModulePicker::Chosen() const { return FindInstance(Player().ModernizationList, m_Chosen); }
