#pragma once
// The research of one type of aircraft: four stages that are paid, test flights until one succeeds, and the
// entry into service.

#include "core/game.h"

struct O_AircraftSpecStatus;
struct ResourcePrice;

class AircraftResearch : public Component {
public:
	// Fills the popup, its card too, and opens it.
	void Aircraft_ResearchRefresh(std::string Index);
	void Airctaft_ResearchConfirm(); // pays a stage
	void Airctaft_ResourceRefresh(); // the count of test material has changed
	void Aircraft_LastResearchConfirm();
	void AirCraft_ResearchConfirm(); // takes it into service
	void Aircraft_StageMaterialClick(int stage);

private:
	Obj Window() const { return Find("Popup_AircraftResearch/Image_Popup"); }
	const std::string &Researched() const;
	ResourcePrice PriceOf(int stage) const;
	int TestMaterial() const; // chosen for the next flight
	void ShowStages(int progress) const;
	void ShowPayment(int stage) const;
	void ShowTestFlight();
	void Aircraft_TestFlightResult(bool isSuccess, int Origin, int Count) const;

	Ref<O_AircraftSpecStatus> Current_AircraftStatus;
};
