/*
 * Keeps the queue of writes that wait for the back end, in the order in which they are to be
 * applied. New writes join at the end; a replaced one loses its place, while a raised count keeps
 * it. Values are compared as text, so both sides of a match must be formed by the same WriteValue
 * constructor.
 */
#include "rules/writes.h"

#include <charconv>

#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/core/world.h"
#include "engine/data/json.h"

bool WriteKind::Matches(const SendData &write) const
{
	return (DataType == kAny || DataType == write.DataType) && (ActionType == kAny || ActionType == write.ActionType);
}

WriteValue::WriteValue(const char *key, float number) : Key(key)
{
	char digits[64];
	// Shortest digits without an exponent; to_chars sets no terminating zero, so its end pointer
	// gives the length.
	Text.assign(digits, std::to_chars(digits, std::end(digits), number, std::chars_format::fixed).ptr);
}

WriteValue::WriteValue(const char *key, const std::vector<std::string> &list) : Key(key), Text(ToJson(list)) {}
WriteValue::WriteValue(const char *key, const std::vector<int> &list) : Key(key), Text(ToJson(list)) {}

// The integer division drops the fraction: 12345 milliseconds become 12000.
DateTime WriteTime() { return {World::Get().Clock.UtcNow().milliseconds / 1000 * 1000}; }

void QueueWrite(WriteKind kind, const WriteValues &values)
{
	auto write = std::make_shared<SendData>(SendData{std::string(kind.DataType), std::string(kind.ActionType), {}});
	for(const WriteValue &value : values)
		write->Value[value.Key] = value.Text;
	Player().SendDataList.push_back(std::move(write));
}

void ReplaceWrite(WriteKind kind, std::string_view key, const WriteValues &values)
{
	WriteValues same;
	std::copy_if(values.begin(), values.end(), std::back_inserter(same),
	             [&](const WriteValue &value) { return value.Key == key; });
	// Looked up before the new write is queued, which would match as well. When none waits, the
	// null pointer equals no entry and nothing is erased.
	const SendData *older = WaitingWrite(kind, same);
	std::erase_if(Player().SendDataList, [&](const Ref<SendData> &write) { return write.get() == older; });
	QueueWrite(kind, values);
}

void AddToWrite(WriteKind kind, const WriteValues &same, int count, const WriteValues &more)
{
	// A write of another kind may have brought what is used now, so nothing moves ahead of one.
	const Records<SendData> &queue = Player().SendDataList;
	// Goes back from the end and stops at the first other kind, even if a match waits further
	// ahead.
	for(auto waiting = queue.rbegin(); waiting != queue.rend() && kind.Matches(**waiting); ++waiting)
		if(HasValues(**waiting, same)) {
			std::string &total = (*waiting)->Value["Count"];
			// A write that had no count gets an empty text here, which atoi reads as 0.
			total = std::to_string(std::atoi(total.c_str()) + count);
			return;
		}
	WriteValues values = same;
	values.emplace_back("Count", count);
	values.insert(values.end(), more.begin(), more.end());
	QueueWrite(kind, values);
}

SendData *WaitingWrite(WriteKind kind, const WriteValues &same)
{
	for(const Ref<SendData> &write : Player().SendDataList)
		if(kind.Matches(*write) && HasValues(*write, same))
			return write.get();
	return nullptr;
}

bool HasValues(const SendData &write, const WriteValues &values)
{
	// An empty list fits every write; a key that the write lacks never fits.
	return std::all_of(values.begin(), values.end(), [&](const WriteValue &value) {
		const std::string *text = write.Value.Find(value.Key);
		return text && *text == value.Text;
	});
}
