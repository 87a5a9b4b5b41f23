#pragma once
// The list from which one free module is chosen, to be fitted to a ship or given up for a mod. Whoever opens
// it says which modules will do and what its confirm does.

#include "lobby/ships/item_lists.h"

class ModulePicker : public Component {
public:
	// `confirm` is called only while one is chosen.
	void Open(FittingFilter filter, Listener confirm);
	void Modernization_ListRefresh(); // the choice is dropped
	void Modernization_ListConfirm();
	// None while nothing is chosen.
	Ref<ModernizationData> Chosen() const;

private:
	Obj Window() const { return Find("Popup_ModernizationList/Image_Popup"); }
	void Modernization_ModClick(const std::string &id);
	void ShowChoice() const;

	FittingFilter m_Filter;
	Listener m_Confirm;
	std::string m_Chosen; // an id: the cell may show another row by now
};

// A module's own effect: its name in the line, its amount in "Text_Value" below.
void ShowModuleEffect(const Obj &line, const ModernizationData &module);
// The same in the line `main`, and its mods in the lines below `mods` from number `first` on.
void ShowModuleEffects(const Obj &main, const Obj &mods, int first, const ModernizationData &module);
