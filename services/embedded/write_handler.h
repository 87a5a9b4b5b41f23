#pragma once
// How the back end applies what the game writes. A write tells what the player did, not what
// came of it: its handler works out cost and gain from its own copy of the records, with the
// rules that the game uses too, and refuses what breaks them. Each kind (rules/writes.h) registers itself:
//
//     const WriteHandler recharge(kSupplyWrite, [](WriteCall &write) { ... });
//
// A refused write leaves no trace, however far its handler came, and the game gets the true records.

#include <stdexcept>

#include "engine/data/json.h"
#include "rules/writes.h"
#include "services/embedded/account.h"

class AccountStore;

struct Refusal : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// What the writes of one batch add to its answer.
struct BatchAnswer {
	std::vector<const StoredRecord *> Sent; // go with it as they are at the end
	Records<PossessionShip> Ships;
	Records<PossessionPart> Parts;
	Records<PossessionCrew> Crews;
	Records<ModernizationData> Modules;
};

struct WriteCall {
	PlayerRecords &Player;
	const SendData &Write;
	const DateTime Now;   // by the back end's clock, but no later than the "Time" of a write that follows
	const DateTime Since; // what the batches before this one told of: this happened no earlier
	DateTime &Told;       // the newest time that was told, this write's included
	BatchAnswer &Answer;
	OrderedMap<int> &Tallies; // what the back end counts for this account and never tells the game
	AccountStore &Store;      // for what concerns other players

	// The write's arguments. One that is missing or not of its kind refuses the write.
	const std::string &Text(const char *key) const;
	int Number(const char *key) const;
	float Real(const char *key) const;
	bool Flag(const char *key) const; // false when missing
	// When the player did it: as the game says, between what was done before and now.
	DateTime Time(const char *key) const;
	DateTime Date(const char *key) const; // any moment, as the game says it
	std::vector<std::string> List(const char *key) const { return Record<std::vector<std::string>>(key); }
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

	// The record goes with the answer: write.Send(&PlayerRecords::MaterialList). Only for what the device can't
	// work out itself, such as a draw. The leaderboards go this way too, though they are never stored.
	template<class T>
	void Send(T PlayerRecords::*record) const
	{
		Answer.Sent.push_back(&RecordAt(Player, &(Player.*record)));
	}

	// Resources change by the game's own rule (rules/resources.h).
	void Gain(std::string_view index, int count, bool isNoLimit = false) const;
	void Spend(std::string_view index, int count) const; // refuses when there is too little

	// The player has watched an ad: in all, and by its slot's own counter.
	void CountAd(const char *counter) const;

	// New to the player (rules/items.h makes them): into the records, into the collection and into the answer.
	void GiveShip(const Ref<PossessionShip> &ship) const;
	void GivePart(const Ref<PossessionPart> &part) const;
	void GiveCrew(const Ref<PossessionCrew> &crew) const;
	void GiveModule(const Ref<ModernizationData> &module) const;
};

class WriteHandler {
public:
	using Apply = void (*)(WriteCall &write);
	WriteHandler(WriteKind kind, Apply apply); // a second one for the same kind ends the program
	static Apply Find(const SendData &write);  // null: unknown
};
