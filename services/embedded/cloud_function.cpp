/*
 * Keeps the cloud functions by name and builds the text that answers a call.
 */
#include "services/embedded/cloud_function.h"

#include <map>

namespace {

std::map<std::string_view, CloudFunction::Run> &Functions()
{
	// Made on first use, because objects in other files may register before main in any order. The
	// keys are views, so the names must live as long as the map.
	static std::map<std::string_view, CloudFunction::Run> functions;
	return functions;
}

} // namespace

CloudFunction::CloudFunction(const char *name, Run run) { Functions()[name] = run; }

CloudFunction::Run CloudFunction::Find(std::string_view name)
{
	auto found = Functions().find(name);
	return found == Functions().end() ? nullptr : found->second;
}

void CloudCall::SendAll()
{
	for(const StoredRecord &record : StoredRecords())
		Send(record.Key);
}

void CloudCall::Pass(const DataMap &texts, const std::string &key)
{
	if(const std::string *text = texts.Find(key))
		Data[key] = *text;
}

std::string CloudCall::Finish()
{
	if(!Bare.empty())
		return Bare;
	// Taken from the stored texts, so changes that SaveRecords hasn't written yet would be
	// missing.
	for(const auto &[name, key] : Sent)
		if(const std::string *json = Account.Stored.Find(key))
			Data[name] = *json;
	Answer.CustomData = ToJson(Data);
	Answer.RefreshCallVersion = Account.CallVersion;
	return ToJson(Answer);
}
