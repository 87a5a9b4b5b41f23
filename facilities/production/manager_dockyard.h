#pragma once
// The dockyard's screen. manager_dockyard.cpp opens it and switches its tabs, which lie in files of their own:
// dockyard_orders.cpp (the day's orders, ships at once), dry_dock.cpp, dockyard_carriers.cpp and dismantling.cpp.
// What counts down on them is drawn by dock_times.cpp.

#include "core/game.h"
#include "core/records/catalogue.h"
#include "rules/price.h"

class Manager_Dockyard : public Component {
public:
	Obj RT_Dockyard;
	Obj RT_Dockyard_TypeSelect;
	Obj RT_Daily_Select; // the envelope whose sheet is out
	bool isPresentation = false;
	Obj RT_DryDock_TypeSelect;
	Obj RT_DryDock_SlotSelect; // named by its dock
	std::string CurrentOverhaulShip;
	Obj RT_CarrierBuild_Select;
	Records<CarrierBuildStatus> CurrenteCarrierBuildStatusList; // of the chosen nation
	Obj RT_Dismantle_TypeSelect;
	std::vector<std::string> DismantleIdList; // in the order chosen

	void Dockyard_Start();
	Routine Dockyard_EndPresentation();
	void Dockyard_TypeClick(Obj Target);
	void ShowTab();
	bool Shows(std::string_view tab) const { return RT_Dockyard_TypeSelect && RT_Dockyard_TypeSelect->GetName() == tab; }

	// --- The day's orders
	void Dockyard_DailyRefresh();
	void Dockyard_DailySlotClick(Obj Target);
	void Dockyard_DailyConfirm();
	void Dockyard_DailyChancePopup();
	void PutSheetAway();

	// --- Ships at once
	void Dockyard_EmergencyRefresh();
	void Dockyard_EmergencyConfirm(int Count);
	void Dockyard_EmergencyWarShipChangePopup() { ShowShipOdds("Quick", "UI_Menu_Shipyard_02_Rules"); }

	// --- Dry docks
	void Dockyard_DryDockSetting();
	void Dockyard_DryDockRefresh(); // the rows, the tab's caption and the chosen dock's panel
	void Dockyard_DryDockSlotClick(Obj Target);
	void Dockyard_DryDockTypeClick(Obj Target);
	void Dockyard_DryDockWarShipConfirm() { StartBuild("Ship"); }
	void Dockyard_DryDockEquipmentConfirm() { StartBuild("Part"); }
	void DOckyard_DryDockWarShipCompleteConfirm(Obj Target);
	void DOckyard_DryDockEquipmentCompleteConfirm(Obj Target);
	void Dockyard_DryDockWarShipChangePopup() { ShowShipOdds("Ship", "UI_Menu_Shipyard_DryDock_Rules"); }
	void Dockyard_DryDockEquipmentChangePopup();
	void Dockyard_DryDockOverhaulClick();
	void Dockyard_DryDockOverhaulListConfirm();
	void Dockyard_DryDockOverhaulRelease();
	void Dockyard_DryDockOverhaulConfirm();
	void Dockyard_DryDockOverhaulCancelSetting();
	void Dockyard_DryDockOverhaulCancelConfirm();
	void DOckyard_DryDockOverhaulCompleteConfirm(Obj Target);
	void WatchChosenJob(); // every frame

	// --- Carriers
	void CarrierBuildSetting();
	void CarrierBuild_CountryClick(Obj Target);
	void CarrierBuild_DetailClick(std::string Index);
	void CarrierBuild_PremiumClick(std::string Index);
	void CarrierBuild_PremiumPurchaseClick(std::string Index);

	// --- Dismantling
	void Dockyard_DismantleSetting();
	void Dockyard_DismantleTypeClick(Obj Target);
	// Each of these three draws the list anew, with nothing chosen.
	void Dockyard_DismantleCancel();
	void Dockyard_DismantleShipRefresh();
	void Dockyard_DismantlePartRefresh();
	void Dockyard_DismantleConfirm();
	void Dockyard_DismantleFinalConfirm();

private:
	Routine Dockyard_DailySlotClickPresentation(bool isNew);
	void ShowAdOffer(bool isOffered) const;
	void ShowShipOdds(const char *odds, const char *rules) const;

	int ChosenDock() const;
	Obj JobPanel() const;
	void ShowCaption() const;
	void ShowChosenDock();
	void ChooseJobType(const Obj &button);
	void ShowJobPanel() const;
	void ShowBuildPanel(bool isBusy, bool isRunning) const;
	void ShowOverhaulPanel(bool isBusy, bool isRunning) const;
	void Dockyard_DryDockOverhaulRefresh() const;
	void StartBuild(const std::string &type);
	// Takes the chosen dock's job out, for diamonds while it runs. `content` is its name in the analytics.
	bool FinishJob(const std::string &type, const Obj &pressed, const char *content);
	void ShowResult(bool isShip) const;

	void ShowCarriers();
	void CarrierBuild_PremiumPurchaseSetting(const std::string &Index);

	bool DismantlesShips() const; // else parts
	Obj DismantleGroup() const;
	Price DismantleResourceList() const; // what the chosen ones yield
	void Dockyard_DismantleSlotClick(const std::string &id);
	void Dockyard_DismantleResourceRefresh() const;

	std::string m_PickedShip; // in the overhaul's list
};
