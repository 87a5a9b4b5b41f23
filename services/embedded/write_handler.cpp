/*
 * Maps a write's two type strings to the function that applies it, and gives such functions their
 * tools for reading arguments, refusing, and changing resources and collections. WriteHandler
 * objects fill the map as they are constructed, and Find looks writes up in it afterwards. A bad
 * argument ends in Refuse, which throws, so a handler goes on with values that have passed.
 */
#include "services/embedded/write_handler.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "rules/items.h"
#include "rules/resources.h"

namespace {

using Kind = std::pair<std::string_view, std::string_view>;

std::map<Kind, WriteHandler::Apply> &Handlers()
{
	// Created on the first call, so handlers that are static objects of other source files can
	// register in whatever order those files are initialized.
	static std::map<Kind, WriteHandler::Apply> handlers;
	return handlers;
}

template<class T>
T Parse(const WriteCall &write, const char *key)
{
	const std::string &text = write.Text(key);
	T value{};
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
	// The whole text must be the number: "12x", an empty text and a value too large for T are all
	// refused.
	if(error != std::errc() || end != text.data() + text.size())
		write.Refuse(std::string(key) + " is no number: " + text);
	return value;
}

} // namespace

WriteHandler::WriteHandler(WriteKind kind, Apply apply)
{
	// The key holds views, not copies, so the strings behind a WriteKind must live as long as the
	// map.
	if(!Handlers().emplace(Kind(kind.DataType, kind.ActionType), apply).second)
		throw std::logic_error("two handlers for the write " + std::string(kind.DataType) + " / " + std::string(kind.ActionType));
}

WriteHandler::Apply WriteHandler::Find(const SendData &write)
{
	// The exact pair wins over a handler for the whole data type, and that one over a handler for
	// the action alone.
	for(const Kind &kind :
	    {Kind(write.DataType, write.ActionType), Kind(write.DataType, WriteKind::kAny), Kind(WriteKind::kAny, write.ActionType)})
		if(auto found = Handlers().find(kind); found != Handlers().end())
			return found->second;
	return nullptr;
}

const std::string &WriteCall::Text(const char *key) const
{
	const std::string *text = Write.Value.Find(key);
	if(!text)
		Refuse(std::string(key) + " is missing");
	return *text;
}

int WriteCall::Number(const char *key) const { return Parse<int>(*this, key); }
float WriteCall::Real(const char *key) const { return Parse<float>(*this, key); }

bool WriteCall::Flag(const char *key) const
{
	const std::string *text = Write.Value.Find(key);
	return text && (*text == "true" || *text == "True");
}

DateTime WriteCall::Date(const char *key) const
{
	DateTime time;
	if(!DateTime::TryParse(Text(key), time))
		Refuse(std::string(key) + " is no time: " + Text(key));
	return time;
}

DateTime WriteCall::Time(const char *key) const
{
	// Since can be later than Now, and std::clamp needs its lower bound to be no higher than the
	// upper. With Since 10:05 and Now 10:00, the result is 10:00.
	const DateTime time = std::clamp(Date(key), std::min(Since, Now), Now);
	Told = std::max(Told, time);
	return time;
}

void WriteCall::Refuse(const std::string &reason) const { throw Refusal(reason); }

void WriteCall::Gain(std::string_view index, int count, bool isNoLimit) const
{
	ChangeResource(ResourceStack(index), count, isNoLimit, Now);
}

void WriteCall::Spend(std::string_view index, int count) const
{
	// A negative count would turn the spending below into a gain.
	Require(count >= 0 && ResourceCount(index) >= count, "too little to spend");
	ChangeResource(ResourceStack(index), -count, true, Now);
}

void WriteCall::CountAd(const char *counter) const
{
	Player.AnalyticsStatus["AdsComplete"]++;
	Player.AnalyticsStatus[counter]++;
}

void WriteCall::GiveShip(const Ref<PossessionShip> &ship) const
{
	AddShip(ship);
	Answer.Ships.push_back(ship);
}

void WriteCall::GivePart(const Ref<PossessionPart> &part) const
{
	AddPart(part);
	Answer.Parts.push_back(part);
}

void WriteCall::GiveCrew(const Ref<PossessionCrew> &crew) const
{
	AddCrew(crew);
	Answer.Crews.push_back(crew);
}

void WriteCall::GiveModule(const Ref<ModernizationData> &module) const
{
	AddModule(module);
	Answer.Modules.push_back(module);
}
