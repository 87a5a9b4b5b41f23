#pragma once
// The window on one of the player's types of aircraft, at its best. It lies beneath the top bar, and arrows
// step through ItemLists' SortAircraftList.

#include "core/game.h"

struct O_AircraftSpecStatus;

class AircraftWindow : public Component {
public:
	void Aircraft_AircraftClick(const O_AircraftSpecStatus &o_AircraftSpecStatus);
	void Aircraft_TypeClick(Obj Target);
	void Aircraft_InfoDirection(bool isLeft);
	// Fades it out, if it is open: for the way home.
	Routine Close();

private:
	Obj Window() const { return Find("Group_AircraftInfomation"); }
	void Aircraft_AircraftInfomation(const O_AircraftSpecStatus &row);
	int Position() const; // in the list; -1 when it is not there

	std::string m_Index;
};
