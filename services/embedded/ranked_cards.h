#pragma once
// The cards of all who have played a ranked season, one an account and season, each with its fleet. They lie in a
// table of their own, so that matching and the leaderboards load nobody's account.

#include "core/records/ranked.h"

class Database;

class RankedCards {
public:
	explicit RankedCards(Database &database) : m_Database(database) {}

	// The state's card, once its player has played that season.
	void Enter(const PvpInfo &state);
	// A sample account's state, as JSON, takes the id of the account that is made from it, and is entered.
	void Adopt(std::string &state, const std::string &account);

	// Of the others in that state's season: the ids of those nearest in score, and how many stand above a score.
	std::vector<std::string> Nearest(const PvpInfo &state, int count) const;
	int CountAbove(const PvpInfo &state, int score) const;
	Ref<PvpOpponentStatus> Read(const std::string &account, int season) const;

	Records<PvpOpponentStatus> Best(int season, int count) const; // each with its place as Ranking
	int SeasonBefore(int season) const;                           // the latest that has cards; -1: none

private:
	Database &m_Database;
};
