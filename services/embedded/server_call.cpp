// "ServerCall": a batch of writes, applied in the order in which the game queued them.

#include <optional>

#include "engine/core/log.h"
#include "rules/battle_earnings.h"
#include "services/embedded/account_store.h"
#include "services/embedded/cloud_function.h"
#include "services/embedded/faults.h"
#include "services/embedded/write_handler.h"
#include "specs/ship_list.h"

namespace {

struct Batch {
	std::vector<SendData> Data;
};

} // namespace

RECORD(Batch, Data)

namespace {

constexpr size_t kModulesPerAnswer = 5; // more of them the game doesn't take in at once

// Most refused writes have only paid or counted, and calculating all ships takes longer than undoing that.
bool MayChangeShips(const StoredRecord &record)
{
	constexpr std::string_view kHarmless[] = {"MaterialList", "AnalyticsStatus", "PlayerData",
	                                          "LimitData",    "QuestData",       "MailList"};
	return std::find(std::begin(kHarmless), std::end(kHarmless), record.Key) == std::end(kHarmless);
}

// A battle's event points tell no time, but the report of its experience, which follows them at once, does.
const char *TimeKey(const SendData &write) { return write.DataType == kFrontExpWrite.DataType ? "EndTime" : "Time"; }

// Each write was made no later than now, nor than a later one that tells its time. Judged by the batch's arrival
// instead, a spend just before an event's end would clear the points that the next write buys with.
std::vector<DateTime> LatestTimes(const Batch &batch, DateTime since, DateTime now)
{
	std::vector<DateTime> times(batch.Data.size());
	for(size_t i = times.size(); i-- > 0;) {
		times[i] = now;
		const std::string *text = batch.Data[i].Value.Find(TimeKey(batch.Data[i]));
		if(DateTime told; text && DateTime::TryParse(*text, told))
			now = std::min(now, std::max(told, since));
	}
	return times;
}

class BatchRun {
public:
	BatchRun(CloudCall &call, const Batch &batch)
	    : m_Call(call), m_Account(call.Account), m_Batch(batch), m_Refused(batch.Data.size()),
	      m_Latest(LatestTimes(batch, call.Account.Ledger.Told, call.Now)), m_Icon(call.Records().m_PlayerIcon),
	      m_Tallies(call.Account.Tallies)
	{}

	void Run()
	{
		KeepUnknown();
		m_Call.Store.Mark();
		// A refusal undoes the batch, so what was applied before it is applied once more.
		while(!ApplyAll())
			Undo();
		m_Account.Ledger.Told = m_Told;
		m_Account.Records.SendDataList.clear(); // what a rule has queued is for the device to tell
		WriteAnswer();
	}

private:
	void KeepUnknown()
	{
		for(size_t i = 0; i < m_Batch.Data.size(); i++)
			if(!WriteHandler::Find(m_Batch.Data[i])) {
				m_Call.Store.Keep(m_Account, m_Batch.Data[i], m_Call.Now);
				Refuse(i, "nobody handles it");
			}
	}

	void Refuse(size_t place, const char *reason)
	{
		const SendData &write = m_Batch.Data[place];
		LogError("A write is refused: " + write.DataType + " / " + write.ActionType + ": " + reason);
		m_Refused[place] = true;
	}

	// Dates are looked through once a batch. Only when one is wrong is the write that made it searched for.
	bool ApplyAll()
	{
		m_Told = m_Account.Ledger.Told;
		for(size_t i = 0; i < m_Batch.Data.size(); i++)
			if(!m_Refused[i] && !Apply(i))
				return false;
		if(m_ChecksEveryWrite || !HasUnreadableTime(m_Account.Records))
			return true;
		m_ChecksEveryWrite = true;
		return false;
	}

	bool Apply(size_t place)
	{
		const SendData &write = m_Batch.Data[place];
		WriteCall call{m_Account.Records, write,       m_Latest[place], m_Account.Ledger.Told, m_Told, m_Answer,
		               m_Account.Tallies, m_Call.Store};
		try {
			call.Require(FaultOf("ServerCall") != AnswerFault::Refuse, "so is every write now");
			WriteHandler::Find(write)(call);
			call.Require(!m_ChecksEveryWrite || !HasUnreadableTime(m_Account.Records), "a date is out of range");
			return true;
		} catch(const DatabaseError &) {
			throw; // no fault of the write's: the batch comes again
		} catch(const std::exception &reason) {
			Refuse(place, reason.what());
			return false;
		}
	}

	// The stored texts are read once a batch, and only the records that were changed are set back.
	void Undo()
	{
		if(!m_Before)
			m_Before = m_Account.ReadRecords();
		bool changed = false;
		for(const StoredRecord &record : StoredRecords())
			if(!SameRecord(record, m_Account.Records, *m_Before)) {
				MergeRecord(record, m_Account.Records, nullptr, *m_Before);
				changed |= MayChangeShips(record);
			}
		if(changed)
			CalculateShips();
		m_Account.Records.m_PlayerIcon = m_Icon;
		m_Account.Tallies = m_Tallies;
		m_Call.Store.UndoToMark();
		m_Answer = {};
	}

	void WriteAnswer()
	{
		DataMap &data = m_Call.Data;
		const auto refused = std::count(m_Refused.begin(), m_Refused.end(), true);
		if(refused > 0) {
			data[kRefusedKey] = std::to_string(refused);
			SendTrueRecords();
		}
		for(const StoredRecord *record : m_Answer.Sent)
			if(!FindRecord(record->Key))
				data[record->AnswerKey] = WriteRecord(*record, m_Call.Records());
			else if(refused == 0)
				m_Call.SendAs(record->AnswerKey, record->Key);
		SendList("ChangeShipList", m_Answer.Ships);
		SendList("ChangePartList", m_Answer.Parts);
		SendList("ChangeCrewList", m_Answer.Crews);
		SendModules();
		if(refused > 0)
			m_Account.UnsentModules.clear(); // the true records have them all
		SendReactions();
	}

	// Whoever waits for a write is released in any case; only an accepted one has its reaction.
	void SendReactions()
	{
		std::vector<std::string> complete;
		std::string targets;
		for(size_t i = 0; i < m_Batch.Data.size(); i++) {
			complete.push_back(m_Batch.Data[i].DataType);
			if(const std::string *target = m_Batch.Data[i].Value.Find("RefreshTarget"); target && !m_Refused[i])
				targets += (targets.empty() ? "" : "+") + *target;
		}
		if(!targets.empty())
			m_Call.Data["RefreshTarget"] = targets;
		m_Call.Data["CompleteCall"] = ToJson(complete);
	}

	// What the game assumed didn't happen. Four records are merged under their own key and
	// replaced under another.
	void SendTrueRecords()
	{
		constexpr std::string_view kReplaced[] = {"MaterialList", "AnalyticsStatus", "BuildingData", "BattleData"};
		for(const StoredRecord &record : StoredRecords()) {
			bool other = std::find(std::begin(kReplaced), std::end(kReplaced), record.Key) != std::end(kReplaced);
			m_Call.SendAs((other ? "Change" : "") + std::string(record.Key), record.Key);
		}
		m_Call.Data[kIconKey] = m_Account.Records.m_PlayerIcon;
	}

	template<class T>
	void SendList(const char *key, const ::Records<T> &list)
	{
		if(!list.empty())
			m_Call.Data[key] = ToJson(list);
	}

	void SendModules()
	{
		auto &waiting = m_Call.Account.UnsentModules;
		waiting.insert(waiting.end(), m_Answer.Modules.begin(), m_Answer.Modules.end());
		auto end = waiting.begin() + std::ptrdiff_t(std::min(waiting.size(), kModulesPerAnswer));
		SendList("ChangeModernization", ::Records<ModernizationData>(waiting.begin(), end));
		waiting.erase(waiting.begin(), end);
	}

	CloudCall &m_Call;
	Account &m_Account;
	const Batch &m_Batch;
	std::vector<bool> m_Refused;
	const std::vector<DateTime> m_Latest; // by write
	// As they were before the batch.
	std::optional<PlayerRecords> m_Before;
	const std::string m_Icon;
	const OrderedMap<int> m_Tallies;
	bool m_ChecksEveryWrite = false;
	DateTime m_Told; // see WriteCall
	BatchAnswer m_Answer;
};

const CloudFunction serverCall("ServerCall", [](CloudCall &call) {
	Batch batch = call.Read<Batch>();
	CalculateShips();
	BatchRun(call, batch).Run();
	call.Account.CallVersion++;
});

} // namespace
