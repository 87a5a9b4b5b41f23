// Steps of a journey that reach the player's records:
//
//     set PlayerData/Level 12                     before `start`: in the sample account, as JSON
//     set MailList/+ '{"Index": "Gift"}'          adds to a list
//     copy ShipList/0 25                          likewise: so many more of that item, each with an id of its own
//     record PlayerData/Level >= 13               waits until the device's records say so
//     record ShipList/[Index=DD_001]/isLock = true
//     record MailList/count = 2
//
// A path begins with the key under which the record is stored. An entry of a list is named by its
// place or by one of its members.

#include <nlohmann/json.hpp>

#include "backend/manager_playfab.h"
#include "engine/journey/player.h"
#include "services/player_data.h"
#include "tools/run/game_run.h"

namespace {

using Json = nlohmann::ordered_json;

// A bare word is a text.
Json ToValue(const std::string &word)
{
	Json value = Json::parse(word, nullptr, false);
	return value.is_discarded() ? Json(word) : value;
}

Json *FindEntry(Json &list, const std::string &name)
{
	if(name == "+")
		return &list.emplace_back();
	const size_t equals = name.find('=');
	if(!name.starts_with('[') || equals == name.npos) {
		const size_t place = size_t(ToNumber(name));
		return place < list.size() ? &list[place] : nullptr;
	}
	const std::string member = name.substr(1, equals - 1), wanted = name.substr(equals + 1, name.size() - equals - 2);
	for(Json &entry : list)
		if(entry.contains(member) && (entry[member] == wanted || entry[member] == ToValue(wanted)))
			return &entry;
	return nullptr;
}

// Null when the path leads nowhere. Only its last name may be new.
Json *Follow(Json &root, const std::string &path, bool mayAdd)
{
	const size_t slash = path.find('/');
	const std::string name = path.substr(0, slash);
	const bool isLast = slash == path.npos;
	Json *next = nullptr;
	if(!mayAdd && isLast && name == "count" && root.is_structured())
		next = &(root = root.size());
	else if(root.is_array())
		next = FindEntry(root, name);
	else if(root.is_object() && (root.contains(name) || (mayAdd && isLast)))
		next = &root[name];
	return !next || isLast ? next : Follow(*next, path.substr(slash + 1), mayAdd);
}

// That of the path's first name.
const StoredRecord &RecordOf(const std::string &path)
{
	const std::string key = path.substr(0, path.find('/'));
	const StoredRecord *record = FindRecord(key);
	if(!record || record->Key != key)
		throw JourneyFailed("no record is stored under '" + key + "'");
	return *record;
}

// Throws when a name on the path is no field of its record. Lists and maps are left to the account.
void CheckFields(const ValueType &type, std::string_view path)
{
	const size_t slash = path.find('/');
	const std::string_view name = path.substr(0, slash);
	const ValueType *next = type.element ? &type.element() : nullptr;
	if(type.kind == ValueKind::Shared)
		return CheckFields(*next, path);
	if(type.kind == ValueKind::Record) {
		const Field *field = type.record().Find(name);
		if(!field)
			throw JourneyFailed(type.record().name + " has no field '" + std::string(name) + "'");
		next = &field->type();
	}
	if(next && slash != path.npos)
		CheckFields(*next, path.substr(slash + 1));
}

void Set(JourneyPlayer &player, const JourneyWords &words)
{
	const StoredRecord &record = RecordOf(words[0]);
	if(const size_t slash = words[0].find('/'); slash != std::string::npos)
		CheckFields(record.Parts[0].Type(), std::string_view(words[0]).substr(slash + 1));
	static_cast<JourneyRuns &>(player.Game()).ChangeSample([words](const std::string &sample) {
		Json file = Json::parse(sample, nullptr, true, true);
		Json *place = Follow(file.at("Records"), words[0], true);
		if(!place)
			throw JourneyFailed("the account has nothing to set at '" + words[0] + "'");
		*place = ToValue(words[1]);
		return file.dump();
	});
}

void Copy(JourneyPlayer &player, const JourneyWords &words)
{
	static_cast<JourneyRuns &>(player.Game()).ChangeSample([words](const std::string &sample) {
		Json file = Json::parse(sample, nullptr, true, true);
		const Json *found = Follow(file.at("Records"), words[0], false);
		if(!found || !found->contains("InstanceId"))
			throw JourneyFailed("the account has no item at '" + words[0] + "'");
		Json item = *found;
		Json &list = *Follow(file.at("Records"), words[0].substr(0, words[0].rfind('/')), false);
		const std::string id = item["InstanceId"];
		for(int number = 1; number <= ToNumber(words[1]); number++) {
			item["InstanceId"] = id + "-" + std::to_string(number);
			list.push_back(item);
		}
		return file.dump();
	});
}

bool Holds(const Json &value, const std::string &sign, const std::string &word)
{
	if(value.is_number())
		return Compares(value.get<double>(), sign, ToNumber(word));
	if(sign == "has" && value.is_array())
		return std::find(value.begin(), value.end(), ToValue(word)) != value.end();
	if(sign != "=" && sign != "!=")
		throw JourneyFailed("only numbers are compared by '" + sign + "'");
	return (value == word || value == ToValue(word)) == (sign == "=");
}

void Record(JourneyPlayer &player, const JourneyWords &words)
{
	const StoredRecord &record = RecordOf(words[0]);
	std::string last = "nothing";
	const bool holds = player.Becomes([&] {
		if(!Manager_Playfab::Instance())
			return false;
		Json records = {{record.Key, Json::parse(WriteRecord(record, *Manager_Playfab::Instance()))}};
		const Json *value = Follow(records, words[0], false);
		last = value ? value->dump() : "nothing";
		return value && Holds(*value, words[1], words[2]);
	});
	if(!holds)
		throw JourneyFailed("it is " + last);
}

const JourneyStep s_Steps[] = {{"set", 2, 2, Set}, {"copy", 2, 2, Copy}, {"record", 3, 3, Record}};

} // namespace
