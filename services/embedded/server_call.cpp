// "ServerCall": a batch of writes, applied in the order in which the game queued them.

#include "engine/core/log.h"
#include "services/embedded/account_store.h"
#include "services/embedded/cloud_function.h"
#include "services/embedded/write_handler.h"
#include "specs/ship_list.h"

namespace {

struct Batch {
	std::vector<SendData> Data;
	int CallVersion = 0;
};

} // namespace

RECORD(Batch, Data, CallVersion)

namespace {

constexpr size_t kModulesPerAnswer = 5; // more of them the game doesn't take in at once

class BatchRun {
public:
	BatchRun(CloudCall &call, const Batch &batch) : m_Call(call), m_Batch(batch), m_Refused(batch.Data.size()) {}

	void Run()
	{
		// A refusal undoes the records, so what was applied before it is applied once more.
		while(!ApplyAll()) {
			m_Call.Account.ReadStored();
			CalculateShips();
			m_Answer = {};
		}
		for(const SendData *write : m_Unknown) {
			LogWarning("A write that nobody handles is kept: " + write->DataType + " / " + write->ActionType);
			m_Call.Store.Keep(m_Call.Account, *write, m_Call.Now);
		}
		m_Call.Account.Told = m_Told;
		WriteAnswer();
	}

private:
	bool ApplyAll()
	{
		m_Unknown.clear();
		m_Told = m_Call.Account.Told;
		for(size_t i = 0; i < m_Batch.Data.size(); i++)
			if(!m_Refused[i] && !Apply(m_Batch.Data[i])) {
				m_Refused[i] = true;
				return false;
			}
		return true;
	}

	bool Apply(const SendData &write)
	{
		WriteHandler::Apply apply = WriteHandler::Find(write);
		if(!apply) {
			m_Unknown.push_back(&write);
			return true;
		}
		WriteCall call{m_Call.Records(),       write,       m_Call.Now, m_Call.Account.Told, m_Told, m_Answer,
		               m_Call.Account.Tallies, m_Call.Store};
		try {
			apply(call);
			return true;
		} catch(const std::exception &reason) {
			LogWarning("A write is refused: " + write.DataType + " / " + write.ActionType + ": " + reason.what());
			return false;
		}
	}

	void WriteAnswer()
	{
		DataMap &data = m_Call.Data;
		const bool refused = std::find(m_Refused.begin(), m_Refused.end(), true) != m_Refused.end();
		if(refused)
			SendTrueRecords();
		for(const StoredRecord *record : m_Answer.Sent)
			if(!FindRecord(record->Key))
				data[record->AnswerKey] = WriteRecord(*record, m_Call.Records());
			else if(!refused)
				m_Call.SendAs(record->AnswerKey, record->Key);
		SendList("ChangeShipList", m_Answer.Ships);
		SendList("ChangePartList", m_Answer.Parts);
		SendList("ChangeCrewList", m_Answer.Crews);
		SendModules();
		if(refused)
			m_Call.Account.UnsentModules.clear(); // the true records have them all
		std::vector<std::string> complete;
		for(const SendData &write : m_Batch.Data) {
			complete.push_back(write.DataType);
			if(const std::string *target = write.Value.Find("RefreshTarget"))
				AddTarget(data["RefreshTarget"], *target);
		}
		if(data["RefreshTarget"].empty())
			data.Remove("RefreshTarget");
		data["CompleteCall"] = ToJson(complete);
	}

	// Two writes may each have asked for their own screen: the game refreshes one after the other.
	static void AddTarget(std::string &targets, const std::string &target)
	{
		if(("+" + targets + "+").find("+" + target + "+") == std::string::npos)
			targets += (targets.empty() ? "" : "+") + target;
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
	const Batch &m_Batch;
	std::vector<bool> m_Refused;
	std::vector<const SendData *> m_Unknown;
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
