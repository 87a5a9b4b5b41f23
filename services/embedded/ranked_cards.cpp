/*
 * Keeps one row for each account and season, with the card as JSON and the score beside it, so
 * that the database can sort and count without reading cards. Enter writes the rows, also for
 * Adopt, and the other methods only query them, each within a single season except SeasonBefore.
 */
#include "services/embedded/ranked_cards.h"

#include "engine/data/old_json.h"
#include "services/embedded/database.h"

namespace {

Ref<PvpOpponentStatus> CardOf(const Query &row)
{
	const auto card = std::make_shared<PvpOpponentStatus>();
	std::vector<std::string> misfits; // an older version may have entered it
	ReadWhatFits(ValueOf<PvpOpponentStatus>(), card.get(), row.Text(0), "a ranked card", misfits);
	return card;
}

} // namespace

void RankedCards::Enter(const PvpInfo &state)
{
	// The checksum is formed from the same four values that the row holds, so whoever changes one
	// of them has to renew it.
	if(state.GetSeasonRewardCheck())
		Query(m_Database, "INSERT OR REPLACE INTO ranked_cards VALUES(?1, ?2, ?3, checksum(?1, ?2, ?3, ?4), ?4)",
		      state.Player.PlayerID, state.Season, state.Player.RankScore, ToJson(state.Player))
		        .Run();
}

void RankedCards::Adopt(std::string &state, const std::string &account)
{
	PvpInfo sample = FromJson<PvpInfo>(state, "PvpInfo");
	// A sample that names no player has no card to enter, and its state stays as it is.
	if(sample.Player.PlayerID.empty())
		return;
	sample.Player.PlayerID = account;
	state = ToJson(sample);
	Enter(sample);
}

std::vector<std::string> RankedCards::Nearest(const PvpInfo &state, int count) const
{
	// For a score of 1000, others at 990 and 1010 are equally near; the account's id then settles
	// the order.
	Query rows(m_Database,
	           "SELECT account FROM ranked_cards WHERE season = ? AND account <> ? ORDER BY abs(score - ?), account LIMIT ?",
	           state.Season, state.Player.PlayerID, state.Player.RankScore, count);
	std::vector<std::string> accounts;
	while(rows.Next())
		accounts.push_back(rows.Text(0));
	return accounts;
}

int RankedCards::CountAbove(const PvpInfo &state, int score) const
{
	// Equal scores don't count: among 1200, 1100 and 1100, one stands above 1100.
	Query count(m_Database, "SELECT count(*) FROM ranked_cards WHERE season = ? AND score > ? AND account <> ?", state.Season,
	            score, state.Player.PlayerID);
	return count.Next() ? int(count.Number(0)) : 0;
}

Ref<PvpOpponentStatus> RankedCards::Read(const std::string &account, int season) const
{
	Query row(m_Database, "SELECT card FROM ranked_cards WHERE account = ? AND season = ?", account, season);
	return row.Next() ? CardOf(row) : nullptr;
}

Records<PvpOpponentStatus> RankedCards::Best(int season, int count) const
{
	Query rows(m_Database, "SELECT card FROM ranked_cards WHERE season = ? ORDER BY score DESC, account LIMIT ?", season, count);
	Records<PvpOpponentStatus> cards;
	while(rows.Next()) {
		cards.push_back(CardOf(rows));
		// The size after adding is the place, from 1 up, so equal scores still get different
		// places.
		cards.back()->Ranking = int(cards.size());
	}
	return cards;
}

int RankedCards::SeasonBefore(int season) const
{
	// Without an earlier season max gives null, which becomes -1.
	Query latest(m_Database, "SELECT coalesce(max(season), -1) FROM ranked_cards WHERE season < ?", season);
	return latest.Next() ? int(latest.Number(0)) : -1;
}
