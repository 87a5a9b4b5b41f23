#pragma once
// One modernization module: its effect, its lock, and its three mods, each of which takes a tenth of the
// effect of another module that is given up for it.

#include "core/game.h"
#include "core/records/owned.h"

class ModulePopup : public Component {
public:
	void Modernization_Click(Ref<ModernizationData> modernizationData);
	void Modernazation_TypeClick(Obj Target);
	void Modernization_LockChange(bool isLock);
	void Modernization_ModLock(Obj Target); // the lock or unlock button of a mod's row
	void Modernization_ModChange(int slot);
	// Each of these asks first, and acts when it is called from that question.
	void Modernization_ModConfirm();
	void Modernization_Discard();

private:
	Obj Window() const { return Find("Popup_ModernizationInfomation/Image_Popup"); }
	void MOdernization_PopupRefresh() const;
	void ShowMods() const;

	Ref<ModernizationData> Current_ModernizationData;
	Obj RT_ModernizationType_Select;
	int CurrentModSlot = -1;
};
