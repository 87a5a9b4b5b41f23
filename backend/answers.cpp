// What comes back from the back end: changed records are taken over in place, then whoever
// asked for it redraws, then the writes that somebody waits for are ticked off.

#include <optional>

#include "backend/agreement.h"
#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "backend/storage_faults.h"
#include "core/records/lookup.h"
#include "engine/data/json.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/manager_ui.h"
#include "rules/common_writes.h"
#include "rules/dockyard.h"
#include "rules/items.h"
#include "rules/ranked.h"
#include "services/cloud_answer.h"
#include "services/player_data.h"
#include "specs/ship_list.h"

namespace {

constexpr const char *kBadConnection = "[Error 01] Bad network connection.";

bool IsBetween(int code, AnswerCode first, AnswerCode last) { return code >= int(first) && code <= int(last); }

// Entries of the old list that the new one lacks.
void KeepUsed(LimitForm &limit, const LimitForm &before)
{
	// A key that only the old list has comes back with a count of 1, whatever it was before: 3
	// becomes 1. Keys in the new list keep its count.
	for(const auto &[key, count] : before.LimitList)
		if(!limit.LimitList.Contains(key))
			limit.LimitList[key] = 1;
}

template<class T>
auto Among(const Records<T> &owned)
{
	// Holds the list by reference, so the function returned must not outlive it.
	return [&owned](const std::string &id) { return FindInstance(owned, id); };
}

// The script's line and column, out of "at CloudScript.js:12:7)".
std::string ScriptPosition(const std::string &stack)
{
	constexpr std::string_view kFile = "CloudScript.js:";
	// For the example above this gives "12:7". A stack without the file's name comes back whole,
	// and without a closing bracket the rest of the text is taken.
	size_t start = stack.find(kFile);
	if(start == std::string::npos)
		return stack;
	start += kFile.size();
	return stack.substr(start, stack.find(')', start) - start);
}

ServiceError Unreadable(const std::string &function, const DataError &error)
{
	// The answer did arrive, hence status 200, but it goes the way of a failed call.
	return {0, 200, "UnreadableAnswer", error.what(), function};
}

// The JSON that SendErrorLog puts into its write.
struct SentError {
	int Code = 0;
	std::string Error, Message, Endpoint;
};

} // namespace

RECORD(SentError, Code, Error, Message, Endpoint)

// One answer at work on the player's records.
class Manager_Playfab::AnswerRun {
public:
	// Only references are kept. That works because the run is made and finished within one
	// statement, while the call and the data are alive.
	AnswerRun(Manager_Playfab &player, const QueuedFunction &call, int version, const DataMap &data)
	    : m_Player(player), m_Call(call), m_Version(version), m_Data(data)
	{}

	void Run()
	{
		// Later calls know the records as they were when they were asked for. What this
		// answer changes, they know too.
		const Ref<PlayerRecords> before = HasLaterCalls() ? m_Player.CopyRecords() : nullptr;
		TakeChanges();
		// The call's name decides which records are looked for. The two account calls read them
		// all through ReadRecords instead of taking them one by one with Take.
		if(m_Call.Name == "ServerCall")
			TakeServerCall();
		else if(m_Call.Name == "LimitCheck")
			TakeLimitCheck();
		else if(m_Call.Name == "AccountSetting" || m_Call.Name == "AccountConversion")
			m_Player.ReadRecords(m_Data);
		else
			TakeAccount();
		// After the records, so that an item which came with its whole list is found there and not
		// added a second time.
		const ReceivedItems items = TakeItems();
		if(before)
			ShareWithLaterCalls(*before);
		// Last, because the screens draw from the records as they now stand.
		ShowAnswer(items);
	}

private:
	const std::string *Find(const char *key) const { return m_Data.Find(key); }

	// In place, and with what the player did since the call was asked for.
	void Take(const char *key, const char *name = nullptr, void (AnswerRun::*prepare)(PlayerRecords &truth) const = nullptr)
	{
		// A record may come under another name, such as "ChangeMaterialList" for MaterialList. Its
		// version is still counted under the record's own key, so both names share one.
		const std::string *json = Find(name ? name : key);
		int &version = m_Player.m_RecordVersionList[key];
		if(!json || m_Version < version)
			return; // a late answer knows less than those before it
		// An equal version is let through above, since one answer may hold a record under both
		// names, as with "ChangeBuildingData" and "BuildingData". Only an older one is skipped.
		version = m_Version;
		const StoredRecord &record = *FindRecord(key);
		PlayerRecords truth;
		ReadRecord(record, truth, *json);
		// Adjusts what the back end said before it is compared or merged; nothing of the player's
		// has changed yet.
		if(prepare)
			(this->*prepare)(truth);
		// If the device has moved on since the call was asked for, or a credit is still owed, the
		// merged result may differ from the stored one. The flag records that.
		if(m_Call.Known && (!m_Player.OwedCreditList.empty() || !SameRecord(record, m_Player, *m_Call.Known)))
			m_Player.RecordsInDoubt = true;
		// Three sides meet: the player's present record, what the call knew when it was asked for,
		// and the answer. Without the middle one, the player's later changes could not be told
		// from old values.
		MergeRecord(record, m_Player, m_Call.Known.get(), truth);
	}

	template<class T>
	Records<T> ReadList(const char *key) const
	{
		const std::string *json = Find(key);
		return json ? FromJson<Records<T>>(*json, key) : Records<T>();
	}

	void TakeChanges()
	{
		// The "Change" names come first, for any call; a key that the answer lacks is simply
		// passed over.
		Take("MaterialList", "ChangeMaterialList");
		Take("AnalyticsStatus", "ChangeAnalyticsStatus");
		Take("BuildingData", "ChangeBuildingData");
		Take("BattleData", "ChangeBattleData");
		Take("AnalyticsStatus");
	}

	// What the answer's records hold already is only shown.
	ReceivedItems TakeItems()
	{
		// The order is that of the fields of ReceivedItems.
		return {Received("ChangeShipList", FindShip, AddShip), Received("ChangePartList", Among(m_Player.PartList), AddPart),
		        Received("ChangeCrewList", Among(m_Player.CrewList), AddCrew),
		        Received("ChangeModernization", Among(m_Player.ModernizationList), AddModule)};
	}

	template<class T, class FindOwned>
	Records<T> Received(const char *key, FindOwned findOwned, void (*add)(const Ref<T> &)) const
	{
		Records<T> items = ReadList<T>(key);
		// An item the player owns already is replaced by the owned object, so that the view shows
		// the very object in the lists. Anything else is added as new.
		for(Ref<T> &item : items)
			if(const Ref<T> owned = findOwned(item->InstanceId))
				item = owned;
			else
				add(item);
		return items;
	}

	void TakeAccount()
	{
		Take("AccountInfo");
		Take("Terms");
	}

	void TakeServerCall()
	{
		Take("CVTacticsDataList");
		// LeaveToDevice reads what the call knew without a check, so a ServerCall that brings
		// BuildingData must have Known set.
		Take("BuildingData", nullptr, &AnswerRun::LeaveToDevice);
		TakeMail();
		TakeLimits();
		TakeRanked();
		TakeAccount();
		for(const char *key :
		    {"ToolTipStatus", "PlayerData", "QuestData", "FleetDataList", "CollectionData", "CommanderData", "AircraftList",
		     "PartList", "CrewList", "ModernizationList", "CamouflageList", "TimerGroup", "CustomPackageSaveData", "ShipList"})
			Take(key);
		// Only after the loop, when parts, crews and modernizations of the same answer are in
		// place as well as the ships.
		if(Find("ShipList"))
			CalculateShips();
		// The icon is plain text, not a JSON record, so it is replaced with neither version nor
		// merge.
		if(const std::string *icon = Find(kIconKey))
			m_Player.m_PlayerIcon = *icon;
	}

	void ShowAnswer(const ReceivedItems &items)
	{
		// Without a "RefreshTarget" the views are told "Empty".
		if(!items.IsEmpty())
			ReceivedView::Run(items, m_Data.Get("RefreshTarget", "Empty"));
		const Handle<Manager_UI> &lobby = Manager_UI::Instance();
		if(lobby && (Find("ChangeMaterialList") || Find("PlayerData"))) {
			lobby->ResourceRefresh();
			lobby->PlayerRefresh();
		}
		if(lobby && m_Call.Name == "LimitCheck")
			lobby->RedDotSetting(); // quests, mail and the boost of the new day
		if(Find(kRefusedKey))
			ShowRefusal();
		Refresh();
		TickOff();
	}

	void ShowRefusal()
	{
		// The player's records may still hold the change that was refused, so they are marked as
		// doubtful before the screens are drawn again.
		m_Player.RecordsInDoubt = true;
		m_Player.AlarmPopup("Text_WriteRefused_Notice");
		if(const Handle<Manager_UI> &lobby = Manager_UI::Instance())
			lobby->LobbyUIOBjSetting();
		TrueRecordsView::Run();
	}

	// Gives KeepComputerOpponents the shape that Take expects of its prepare step.
	void KeepOpponents(PlayerRecords &truth) const { KeepComputerOpponents(truth, m_Player); }

	// The device decides about research, carriers and trains, and about docks whose change is
	// still on its way: there the back end is taken to say what the game knew already.
	void LeaveToDevice(PlayerRecords &truth) const
	{
		::BuildingData &now = truth.BuildingData;
		const ::BuildingData &known = m_Call.Known->BuildingData;
		now.LabData.AirCraftResearchDataList = known.LabData.AirCraftResearchDataList;
		now.TrainStationData.TrainList = known.TrainStationData.TrainList;
		now.DockyardData.CarrierBuildEndTime = known.DockyardData.CarrierBuildEndTime;
		now.DockyardData.CarrierBuildRewardSlot = known.DockyardData.CarrierBuildRewardSlot;
		now.DockyardData.CompleteCarrierDateList = known.DockyardData.CompleteCarrierDateList;
		// Only docks with an overhaul write still in the queue keep what the game knew; other
		// docks follow the back end.
		for(const Ref<::SendData> &write : m_Player.SendDataList) {
			if(!kOverhaulStartWrite.Matches(*write) && !kOverhaulEndWrite.Matches(*write))
				continue;
			const size_t slot = size_t(std::atoi(write->Value.Get("Slot", "0").c_str()));
			// The slot comes from text, so it is checked against both lists. A negative number
			// turns into a huge size_t and fails here too.
			if(slot < std::min(now.DockyardData.SlotDataList.size(), known.DockyardData.SlotDataList.size()))
				now.DockyardData.SlotDataList[slot] = known.DockyardData.SlotDataList[slot];
		}
	}

	void TakeMail()
	{
		Take("MailList");
		if(Find("MailList") && Manager_UI::Instance())
			ShowMailDot();
	}

	void TakeLimits()
	{
		if(!Find("LimitData"))
			return;
		// A copy, because Take changes the player's limits in place.
		const ::LimitData before = m_Player.LimitData;
		Take("LimitData");
		if(Find(kRefusedKey))
			return;
		// A use that the answer doesn't know yet would otherwise vanish and could be made again.
		// After a refusal this is skipped, and what Take left stands. The monthly list is not
		// treated this way.
		KeepUsed(m_Player.LimitData.DailyLimit, before.DailyLimit);
		KeepUsed(m_Player.LimitData.WeeklyLimit, before.WeeklyLimit);
	}

	void TakeRanked()
	{
		Take("PvpInfo");
		if(Find("PvpInfo"))
			m_Player.PvpInfoInit = HasRankedState();
		Take("PvpLog");
		// After a refusal, places the back end left empty keep the opponents the device shows
		// already, before AddComputerOpponents looks for missing ones.
		Take("PvpInfo_Opponent", nullptr, Find(kRefusedKey) ? &AnswerRun::KeepOpponents : nullptr);
		if(Find("PvpInfo_Opponent"))
			AddComputerOpponents(Computer::WhereMissing);
		// Both leaderboards are replaced whole, with neither version nor merge, as the player
		// changes nothing in them.
		if(const std::string *json = Find("PvpLeaderboard_Top50"))
			m_Player.PvpLeaderboard_Top50 = FromJson<PvpLeaderboardStatus>(*json);
		if(const std::string *json = Find("PvpLeaderboard_HOF"))
			m_Player.PvpLeaderboard_HOF = FromJson<PvpLeaderboardStatus>(*json);
	}

	void TakeLimitCheck()
	{
		// BuildingData is taken here without LeaveToDevice, unlike in a ServerCall.
		for(const char *key : {"LimitData", "BuildingData", "PlayerData", "QuestData", "MailList"})
			Take(key);
		if(const std::string *json = Find("ServerRefreshData"))
			m_Player.ServerRefreshData = FromJson<::ServerRefreshData>(*json, "ServerRefreshData");
		if(const std::string *json = Find("EventStatus"))
			m_Player.Event = FromJson<::EventStatus>(*json, "EventStatus");
		// Cleared whatever the answer held, even if none of the records above came with it.
		if(Manager_UI::Instance())
			Manager_UI::Instance()->isLimitCheck = false;
	}

	// Every accepted write of the batch has its own reaction.
	void Refresh()
	{
		std::string targets = m_Data.Get("RefreshTarget", "Empty");
		// "Recruit+Quest" runs "Recruit", then "Quest": the first stretch ends at 7, the next runs
		// from 8 to 13, and 14 ends the loop. Text without a plus runs once as a whole.
		for(size_t start = 0; start <= targets.size();) {
			size_t end = std::min(targets.find('+', start), targets.size());
			RefreshTarget::Run(targets.substr(start, end - start));
			start = end + 1;
		}
	}

	void TickOff()
	{
		// Each name ticks off one waiting entry, so a name that is listed twice ticks off two.
		if(const std::string *json = Find("CompleteCall"))
			for(const std::string &name : FromJson<std::vector<std::string>>(*json))
				m_Player.TickOff(name);
	}

	bool HasLaterCalls() const
	{
		// The call being answered may still be in the stack and doesn't count. Without other calls
		// that hold known records, Run saves itself the copy.
		return std::any_of(m_Player.FunctionStack.begin(), m_Player.FunctionStack.end(),
		                   [this](const auto &call) { return call.get() != &m_Call && call->Known; });
	}

	void ShareWithLaterCalls(const PlayerRecords &before)
	{
		// Carries the difference between before and now into what each waiting call knows.
		// Otherwise its own answer would take these changes for something the player had done
		// meanwhile.
		for(const Ref<QueuedFunction> &call : m_Player.FunctionStack)
			if(call.get() != &m_Call && call->Known)
				for(const StoredRecord &record : StoredRecords())
					MergeRecord(record, *call->Known, &before, m_Player);
	}

	Manager_Playfab &m_Player;
	const QueuedFunction &m_Call;
	const int m_Version; // of the back end's records, as it answered
	const DataMap &m_Data;
};

void Manager_Playfab::TickOff(const std::string &name)
{
	// Removes the first match only, since the same write may be waited for more than once. A name
	// that nobody waits for is ignored.
	auto waiting = std::find(SendDataReturnStayList.begin(), SendDataReturnStayList.end(), name);
	if(waiting != SendDataReturnStayList.end())
		SendDataReturnStayList.erase(waiting);
}

void Manager_Playfab::ExecuteCloudScriptSuccess(const Ref<QueuedFunction> &call, const CloudScriptResult &result)
{
	if(m_CustomLoginOnly)
		for(const std::string &line : result.Logs)
			Log(line);
	// Reaching this method means only that the call came through. A fault of the script, an
	// unreadable answer and a refusal by code are sorted out in turn before any record is touched.
	if(result.Error)
		return ScriptBrokeOff(call, *result.Error);
	CustomExeCuteCloudScriptResult answer;
	DataMap data;
	try {
		// Two layers of JSON: the result holds CustomData as text, which is parsed again into the
		// map of records. Empty CustomData is no fault and leaves the map empty.
		answer = FromJson<CustomExeCuteCloudScriptResult>(result.FunctionResult, call->Name);
		if(!answer.CustomData.empty())
			data = FromJson<DataMap>(answer.CustomData, call->Name);
	} catch(const DataError &error) {
		return ExecuteCloudScriptFailure(call, Unreadable(call->Name, error));
	}
	if(Test_AppVersionCheck_Type != AppVersionCheckType::None)
		answer = TestAnswer(Test_AppVersionCheck_Type);
	// Stands before the check of the code, so the version of a refused answer is taken over too.
	if(answer.RefreshCallVersion > 1)
		CurFunctionCallVersion = answer.RefreshCallVersion;
	if(answer.ErrorCode != int(AnswerCode::Success))
		return TurnedDown(call, answer);

	call->IsAnswered = true;
	std::optional<ServiceError> fault;
	// DataError is caught inside and carried out in "fault", so that the failure is handled after
	// the guarded part has ended. A call that is kept skips its records but still ends as a
	// success.
	Guarded("an answer of the back end", [&] {
		try {
			if(!call->IsKept)
				AnswerRun(*this, *call, answer.RefreshCallVersion, data).Run();
		} catch(const DataError &error) {
			fault = Unreadable(call->Name, error);
		}
	});
	if(fault) // some of the records are taken over, others not: the way on leads through a new sign-in
		return ExecuteCloudScriptFailure(call, *fault);
	CallFunction = call->Name;
	if(call->Name == "AppVersionCheck" && answer.Description == "NeedViewOpening")
		isViewOpening = true;
	if(Manager_UI::Instance())
		Manager_UI::Instance()->BackGroundUseEnd();
	// Reached only when the records were read without a DataError; the failure path reports the
	// arrival itself, with false.
	AnswerArrived(*call, true);
	EndFunction(call, FunctionStatus::Success);
}

CustomExeCuteCloudScriptResult Manager_Playfab::TestAnswer(AppVersionCheckType type)
{
	CustomExeCuteCloudScriptResult answer;
	// Every type but Update and Maintenance gives UnderMaintenance. The made-up answer then takes
	// the normal way through TurnedDown.
	answer.ErrorCode = int(type == AppVersionCheckType::Update        ? AnswerCode::UpdateRequired
	                       : type == AppVersionCheckType::Maintenance ? AnswerCode::Maintenance
	                                                                  : AnswerCode::UnderMaintenance);
	answer.Description = type == AppVersionCheckType::Update ? "Test Ver 2.020" : "~ 2021.05.27 (UTC±00:00)";
	return answer;
}

// The function has a fault. A write that brings it about would do so again, so it is given up.
void Manager_Playfab::ScriptBrokeOff(const Ref<QueuedFunction> &call, const ScriptError &error)
{
	// The arrival is reported before the early return, so it counts for calls with FailLoop too;
	// those get neither a popup nor GiveUp.
	AnswerArrived(*call, false);
	if(call->FailLoop)
		return;
	GiveUp(call, error.Message);
	// The full message and stack are shown only with m_CustomLoginOnly; other players see just the
	// position in the script.
	ErrorPopup(m_CustomLoginOnly ? "[Error 03] Server Error. \nMessage: " + error.Message + "\n" + error.StackTrace
	                             : "[Error 03] Server Error. : " + ScriptPosition(error.StackTrace));
}

void Manager_Playfab::TurnedDown(const Ref<QueuedFunction> &call, const CustomExeCuteCloudScriptResult &answer)
{
	AnswerArrived(*call, false);
	if(answer.ErrorCode == int(AnswerCode::OutOfOrder))
		return; // it leaves again when its turn has come
	// Relies on the order of the AnswerCode values: both ends count, and whatever lies between
	// them may be tried again.
	const bool again = IsBetween(answer.ErrorCode, AnswerCode::TryAgain, AnswerCode::LastTryAgain);
	if(again && call->FailLoop)
		return;
	// Outside the lobby nothing goes on until the player has seen why. The popup tells a
	// second sign-in by its code, wherever the player is.
	if(!Manager_UI::Instance() || answer.ErrorCode == int(AnswerCode::DuplicateSignIn)) {
		// While this code isn't 0, ShouldRecordsAgree returns false. In the lobby it stays unset,
		// except for a second sign-in.
		m_ErrorCode = answer.ErrorCode;
		m_ErrorDescription = answer.Description;
	}
	if(IsBetween(answer.ErrorCode, AnswerCode::Maintenance, AnswerCode::UnderMaintenance)) {
		// Held rather than given up, so the call and its writes stay while the notice is shown.
		call->IsHeld = true;
		return UM_Caution(answer.ErrorCode == int(AnswerCode::UpdateRequired) ? AppVersionCheckType::Update
		                  : answer.ErrorCode == int(AnswerCode::Maintenance)  ? AppVersionCheckType::Maintenance
		                                                                      : AppVersionCheckType::UnderMaintenance,
		                  answer.Description);
	}
	// A refusal that may pass keeps a call with writes, because giving up would lose what the
	// player did. A call that only asks for something is dropped.
	if(again && !call->Writes.empty())
		call->IsHeld = true;
	else
		GiveUp(call, "code " + std::to_string(answer.ErrorCode) + ", " + answer.Description);
	ErrorPopup("[Error 02] Invalid access. \nErrorCode: " + std::to_string(answer.ErrorCode) +
	           "\nDescription: " + answer.Description);
}

// Refused for good: the queue goes on without it, and so does whoever waited for it.
void Manager_Playfab::GiveUp(const Ref<QueuedFunction> &call, const std::string &reason)
{
	LogWarning("The back end refuses " + call->Name + ": " + reason + "\n" +
	           (call->Writes.empty() ? call->Parameter : ToJson(call->Writes)));
	// No "CompleteCall" will name these writes any more, so whoever waits for them is released
	// here.
	for(const Ref<::SendData> &write : call->Writes)
		TickOff(write->DataType);
	// Only lost writes can leave the device ahead of the store. The |= keeps a doubt raised
	// earlier.
	RecordsInDoubt |= !call->Writes.empty();
	EndFunction(call, FunctionStatus::LoopWait);
}

void Manager_Playfab::ExecuteCloudScriptFailure(const Ref<QueuedFunction> &call, const ServiceError &error)
{
	if(m_ViewLog)
		Log(call->Name + " / " + error.Name + " / " + error.Report() + " / " + std::to_string(error.HttpStatus));
	AnswerArrived(*call, false);
	// Set anew with each failure, so a later one of another kind clears it.
	call->MetStorageFault = error.Code == kStorageFault;
	// During a sign-out no failure is followed up. A call with FailLoop stays silent as well,
	// unless the fault lies in the storage.
	if(m_SigningOut || (call->FailLoop && error.Code != kStorageFault))
		return;
	// A call without writes and without FailLoop is given up; any other is held.
	if(call->Writes.empty() && !call->FailLoop)
		GiveUp(call, error.Message);
	else
		call->IsHeld = true;
	// A storage fault that has been told of needs no popup about the connection, and no log entry.
	if(TellOfStorageFault(error))
		return;
	ErrorPopup(kBadConnection);
	// Only the first attempt is logged; otherwise each repeat of a held call would queue another
	// write.
	if(call->Attempts == 1)
		SendErrorLog(error);
}

void Manager_Playfab::SendErrorLog(const ServiceError &error)
{
	// The error travels as JSON text inside the write's own values. The write joins the same queue
	// as the player's, so it too waits for a working connection.
	std::string json = ToJson(SentError{error.Code, error.Name, error.Message, error.Endpoint});
	QueueWrite(kErrorLogWrite, {{"Error", json}});
	ImmediateSendData = true;
}
