#pragma once
// What the switch "answers" does to the answers of cloud functions (see embedded_back_end.h).

#include <string>

enum class AnswerFault { None, Fail, Lost, Late, Twice, Malformed, Error, Refuse, Code };

AnswerFault FaultOf(const std::string &function);
// For AnswerFault::Code.
int FaultCode();
const std::string &FaultDescription();
