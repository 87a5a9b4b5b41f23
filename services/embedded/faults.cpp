/*
 * Turns the text of the switch into the one setting in s_Set, which each change replaces as a
 * whole and which FaultOf reports to the functions it applies to.
 */
#include "services/embedded/faults.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "services/switches.h"

namespace {

struct {
	std::string function; // empty: all
	AnswerFault fault = AnswerFault::None;
	int code = 0;
	std::string description;
} s_Set;

constexpr std::pair<std::string_view, AnswerFault> kFaults[] = {
        {"on", AnswerFault::None},     {"fail", AnswerFault::Fail},    {"lost", AnswerFault::Lost},
        {"late", AnswerFault::Late},   {"twice", AnswerFault::Twice},  {"malformed", AnswerFault::Malformed},
        {"error", AnswerFault::Error}, {"refuse", AnswerFault::Refuse}};

// Cuts the first word and the space after it off the text: "late now" gives "late" and leaves
// "now", and a single word leaves nothing.
std::string_view TakeWord(std::string_view &text)
{
	size_t end = std::min(text.find(' '), text.size());
	std::string_view word = text.substr(0, end);
	text.remove_prefix(std::min(end + 1, text.size()));
	return word;
}

const ServiceSwitch answers("answers", [](std::string_view setting) {
	s_Set = {};
	// The names of faults begin in lower case, so a capital marks a function.
	if(!setting.empty() && std::isupper(static_cast<unsigned char>(setting[0])))
		s_Set.function = TakeWord(setting);
	std::string_view word = TakeWord(setting);
	for(const auto &[name, fault] : kFaults)
		if(word == name) {
			s_Set.fault = fault;
			return true;
		}
	// A word that is no number gives 0 and is rejected; "12 Try later" gives code 12 with "Try
	// later".
	s_Set.code = std::atoi(std::string(word).c_str());
	if(!s_Set.code)
		return false;
	s_Set.fault = AnswerFault::Code;
	s_Set.description = setting;
	return true;
});

} // namespace

AnswerFault FaultOf(const std::string &function)
{
	return s_Set.function.empty() || s_Set.function == function ? s_Set.fault : AnswerFault::None;
}

int FaultCode() { return s_Set.code; }
const std::string &FaultDescription() { return s_Set.description; }
