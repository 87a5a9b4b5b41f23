#pragma once
// The escorts' clocks run in every window: the port's label counts the fleets that are away, and its red dot tells of
// a convoy under attack. The port's map gets each stage's risk and time.

#include "core/game.h"
#include "core/records/catalogue.h"

// On the port's "Group_Escort/Group_Map".
class EscortMap : public Component {
public:
	Records<EscortStatus> TargetEscortList; // the chapter that is shown; its children are named by their place in it
};
