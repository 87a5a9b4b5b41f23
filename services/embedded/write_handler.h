#pragma once
// How the back end applies what the game writes. A write tells what the player did, not what
// came of it: its handler works out cost and gain from its own copy of the records, with the
// rules that the game uses too, and refuses what breaks them. Each kind registers itself:
//
//     const WriteHandler recharge("NavalCommand", "ResourceCharge", [](WriteCall &write) { ... });
//
// A refused write leaves no trace, however far its handler came, and the game gets the true records.

#include <stdexcept>

#include "engine/data/json.h"
#include "services/embedded/account.h"

struct Refusal : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// What the writes of one batch add to its answer.
struct BatchAnswer {
	std::vector<const char *> Sent; // keys of records that go with it as they are at the end
	Records<PossessionShip> Ships;
	Records<PossessionPart> Parts;
	Records<PossessionCrew> Crews;
	Records<ModernizationData> Modules;
};

struct WriteCall {
	PlayerRecords &Player;
	const SendData &Write;
	const DateTime Now;   // by the back end's clock
	const DateTime Since; // what the writes before this one told of: this happened no earlier
	DateTime &Told;       // the newest time that was told, this write's included
	BatchAnswer &Answer;

	// The write's arguments. One that is missing or not of its kind refuses the write.
	const std::string &Text(const char *key) const;
	int Number(const char *key) const;
	float Real(const char *key) const;
	bool Flag(const char *key) const; // false when missing
	// When the player did it: as the game says, between what was done before and now.
	DateTime Time(const char *key) const;
	template<class T>
	T Record(const char *key) const
	{
		return FromJson<T>(Text(key), key);
	}

	[[noreturn]] void Refuse(const std::string &reason) const;
	void Require(bool allowed, const char *otherwise) const
	{
		if(!allowed)
			Refuse(otherwise);
	}

	// Resources change by the game's own rule (rules/resources.h).
	void Gain(std::string_view index, int count, bool isNoLimit = false) const;
	void Spend(std::string_view index, int count) const; // refuses when there is too little

	// New to the player: into the records, into the collection and into the answer.
	void GiveShip(const Ref<PossessionShip> &ship) const;
	void GivePart(const Ref<PossessionPart> &part) const;
	void GiveCrew(const Ref<PossessionCrew> &crew) const;
	void GiveModule(const Ref<ModernizationData> &module) const;
};

class WriteHandler {
public:
	using Apply = void (*)(WriteCall &write);
	// Null as action type: whatever the action.
	WriteHandler(const char *dataType, const char *actionType, Apply apply);
	static Apply Find(const SendData &write); // null: unknown
};
