#pragma once
// What screens do with the answers of the back end. The records are changed already; each
// screen registers, in a file of its own, how it shows what is new.

#include "core/records/owned.h"

// Redraws whatever asked for it by name: a write's "RefreshTarget" comes back with the answer.
// A name may hold several words; of all targets the first, by order, whose word it contains runs.
//
//     const RefreshTarget recruit(30, "Recruit", [](const std::string &name) { ... });
class RefreshTarget {
public:
	using Refresh = void (*)(const std::string &name);
	RefreshTarget(int order, const char *word, Refresh refresh);
	static void Run(const std::string &name);
};

// What an answer brought for the player to see, beside the name of what asked for it.
struct ReceivedItems {
	Records<PossessionShip> Ships;
	Records<PossessionPart> Parts;
	Records<PossessionCrew> Crews;
	Records<ModernizationData> Modules;
	bool IsEmpty() const { return Ships.empty() && Parts.empty() && Crews.empty() && Modules.empty(); }
};
class ReceivedView {
public:
	using Show = void (*)(const ReceivedItems &items, const std::string &target);
	explicit ReceivedView(Show show);
	static void Run(const ReceivedItems &items, const std::string &target);
};

// Draws an open screen again after its records were set right: a write was refused, and so has no reaction, or
// the stored records were taken whole. The top bar and the lobby's home are drawn already.
class TrueRecordsView {
public:
	using Show = void (*)();
	explicit TrueRecordsView(Show show);
	static void Run();
};

// A time in which the device's records differ from the stored ones by design: a picker has emptied a slot
// for its comparison, a tutorial shows what isn't there. Meanwhile they are neither compared nor set right.
//
//     const RecordsApart picking([] { return Screen<PartPicker>() && Screen<PartPicker>()->IsOpen(); });
class RecordsApart {
public:
	using Holds = bool (*)();
	explicit RecordsApart(Holds holds);
	static bool Any();
};

// Runs in every sign-in once the player's records are read, before the day is turned.
class RecordsReadStep {
public:
	using Step = void (*)();
	explicit RecordsReadStep(Step step);
	static void Run();
};
