#pragma once
// Sends a fleet into the game's real battles, unwatched and with nobody at the helm, and counts what comes of it.
// The fleet belongs to records of its own, so the account that is signed in hears of nothing.

#include "tools/run/career.h"

struct TrialTally {
	int Tries = 0, Successes = 0; // of sorties, runs or single battles: whatever was tried
	int Battles = 0, Victories = 0;
	int ShipsLost = 0;
	int Brief = 0, Long = 0, TimedOut = 0; // battles under one minute, over five, and out of time
	float Seconds = 0;
	float Left = 0; // the shares of the fleet's hit points after each try, added up

	float Rate() const { return float(Successes) / float(Tries); }
	void operator+=(const TrialTally &more);
};

// Shorter frames are what players have; longer ones are fought sooner and end much the same.
void SetTrialFrame(double seconds);

// One fleet sails all the way and carries her damage from battle to battle: there is no second one to relieve her.
TrialTally TrySortie(const FleetPlan &fleet, const CampaignStep &step);
// Until the fleet is beaten or has won that many battles. A success is a run that won its first.
TrialTally TryBermuda(const FleetPlan &fleet, const Ref<O_BattleDaily> &depth, int mostBattles);
TrialTally TryEscort(const FleetPlan &fleet, const Ref<O_BattleEscort> &escort);

struct ExercisePay {
	int Basic = 0, Bonus = 0;
	void operator+=(const ExercisePay &more) { Basic += more.Basic, Bonus += more.Bonus; }
};
// A fleet that is led is sent from one salvage to the next, or after the merchantmen.
ExercisePay TryExercise(const FleetPlan &fleet, const Ref<O_BattleDaily> &exercise, bool isLed);

// Two fleets of one level and grade meet on the open sea, each ship with tactics drawn by lot. They are written by
// class: "BB BB CL DD DD CV".
TrialTally TryMeeting(const std::string &own, const std::string &enemy, int level, int grade);
