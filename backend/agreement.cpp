#include "backend/agreement.h"

#include <nlohmann/json.hpp>

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "core/records/lookup.h"
#include "engine/data/merge.h"
#include "rules/events.h"
#include "services/cloud_answer.h"
#include "services/player_data.h"

namespace {

using Json = nlohmann::json;

// --- What differs by design

// Entries that say nothing count as none: looking one up makes it, and no write tells of that.
template<class T, class IsBlank>
void MatchBlanks(Records<T> &stored, const Records<T> &device, IsBlank isBlank)
{
	std::erase_if(stored, [&](const Ref<T> &entry) { return entry && isBlank(*entry); });
	for(const Ref<T> &entry : device)
		if(entry && isBlank(*entry) && !FindIndex(stored, entry->Index))
			stored.push_back(std::make_shared<T>(*entry));
}

// A dock that a level-up adds has no record until the dockyard opens on the device.
void KeepFreeDocks(Records<DockyardSlotData> &stored, const Records<DockyardSlotData> &device)
{
	auto isFree = [](const Ref<DockyardSlotData> &dock) { return !dock || dock->Type.empty(); };
	for(size_t i = 0; i < std::min(stored.size(), device.size()); i++)
		if(isFree(stored[i]) && isFree(device[i]))
			stored[i] = device[i];
}

// While no ranked battle is to come back, each side sets that clock to the moment at which it looked last.
void KeepIdleRecharge(PvpInfo &stored, const PvpInfo &device)
{
	if(std::min(stored.BattleCount, device.BattleCount) >= PvpInfo::kBattleLimit)
		stored.RefreshDate = device.RefreshDate;
}

// No write tells of a notice that was dismissed.
void KeepDismissedNotices(Records<MailData> &stored, const Records<MailData> &device)
{
	std::erase_if(stored, [&](const Ref<MailData> &mail) {
		auto isSame = [&](const Ref<MailData> &other) {
			return other && SameValue(ValueOf<MailData>(), other.get(), mail.get());
		};
		return mail && mail->Type == "Notice" && mail->ItemType.empty() && std::ranges::none_of(device, isSame);
	});
}

void KeepWhatDiffersByDesign(PlayerRecords &stored, const PlayerRecords &device)
{
	KeepIdleRecharge(stored.PvpInfoData, device.PvpInfoData);
	KeepComputerOpponents(stored, device);
	if(stored.OptionData.m_Language.empty()) // the system's until the player chooses one
		stored.OptionData.m_Language = device.OptionData.m_Language;
	KeepDismissedNotices(stored.MailDataList, device.MailDataList);
	KeepFreeDocks(stored.BuildingData.DockyardData.SlotDataList, device.BuildingData.DockyardData.SlotDataList);
	MatchBlanks(stored.PlayerData.EventInfoList, device.PlayerData.EventInfoList, IsBlank);
	MatchBlanks(stored.MaterialList, device.MaterialList, [](const MaterialData &stack) { return stack.Count == 0; });
}

// --- Comparing

// A list whose entries all have an id of their own, as a map by these: their order means nothing.
bool ByIds(const Json &list, Json &map)
{
	map = Json::object();
	for(const Json &entry : list) {
		if(!entry.is_object())
			return false;
		const Json id = entry.value("InstanceId", entry.value("Index", Json()));
		if(!id.is_string() || id == "" || !map.emplace(id.get<std::string>(), entry).second)
			return false;
	}
	return true;
}

std::string Shown(const Json &value)
{
	constexpr size_t kLongest = 200;
	return value.is_null() ? "missing" : value.dump().substr(0, kLongest);
}

void Compare(const std::string &path, const Json &device, const Json &stored, std::vector<std::string> &lines)
{
	// A counter that is missing stands at 0.
	if(device == stored || (device.is_null() && stored == 0) || (stored.is_null() && device == 0))
		return;
	const bool lists = device.is_array() && stored.is_array();
	if(Json deviceMap, storedMap; lists && ByIds(device, deviceMap) && ByIds(stored, storedMap))
		Compare(path, deviceMap, storedMap, lines);
	else if(lists && device.size() == stored.size())
		for(size_t i = 0; i < device.size(); i++)
			Compare(path + "/" + std::to_string(i), device[i], stored[i], lines);
	else if(device.is_object() && stored.is_object()) {
		Json both = device;
		both.update(stored);
		for(const auto &member : both.items())
			Compare(path + "/" + member.key(), device.value(member.key(), Json()), stored.value(member.key(), Json()), lines);
	} else
		lines.push_back(path + " is " + Shown(device) + " on the device and " + Shown(stored) + " in store");
}

} // namespace

// The back end leaves a place empty where it finds no player; the device makes up an opponent for it.
void KeepComputerOpponents(PlayerRecords &stored, const PlayerRecords &device)
{
	Records<PvpOpponentStatus> &places = stored.PvpInfo_Opponent;
	if(places.empty())
		places.resize(device.PvpInfo_Opponent.size());
	for(size_t i = 0; i < std::min(places.size(), device.PvpInfo_Opponent.size()); i++)
		if(!places[i] || places[i]->PlayerID.empty())
			places[i] = device.PvpInfo_Opponent[i];
}

std::vector<std::string> KeysOfAllRecords()
{
	std::vector<std::string> keys{kIconKey};
	for(const StoredRecord &record : StoredRecords())
		keys.push_back(record.Key);
	return keys;
}

PlayerRecords ReadStoredRecords(const DataMap &stored, const PlayerRecords &device)
{
	PlayerRecords records;
	records.m_PlayerIcon = stored.Get(kIconKey);
	for(const StoredRecord &record : StoredRecords())
		if(const std::string *json = stored.Find(record.Key))
			ReadRecord(record, records, *json);
	KeepWhatDiffersByDesign(records, device);
	return records;
}

std::vector<std::string> Differences(const PlayerRecords &device, const PlayerRecords &stored)
{
	std::vector<std::string> lines;
	Compare(kIconKey, device.m_PlayerIcon, stored.m_PlayerIcon, lines);
	for(const StoredRecord &record : StoredRecords())
		if(const std::string ours = WriteRecord(record, device), theirs = WriteRecord(record, stored); ours != theirs)
			Compare(record.Key, Json::parse(ours), Json::parse(theirs), lines);
	return lines;
}

bool ShouldRecordsAgree()
{
	const Handle<Manager_Playfab> &player = Manager_Playfab::Instance();
	if(!player || !player->m_LoginSequenceComplete || !player->PlayFabStatusCheck() || !player->NetworkStatusCheck())
		return false;
	const Handle<Manager_UI_Loading> &scenes = Manager_UI_Loading::Instance();
	const bool inPort = !scenes || scenes->m_SceneType == SceneType::Main;
	// At the title the consents are ticked before they are sent.
	const bool atTitle = scenes && scenes->m_SceneType == SceneType::Opening && !player->m_Terms.Version.empty();
	return (inPort || atTitle) && player->IsSettled() && player->m_ErrorCode == 0 && player->OwedCreditList.empty() &&
	       !RecordsApart::Any();
}
