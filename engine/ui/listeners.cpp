#include "engine/ui/listeners.h"

#include <charconv>
#include <unordered_map>

#include "engine/core/log.h"
#include "engine/core/world.h"

namespace engine {
namespace {

void ReportMissing(const std::string &handler) { LogOnce("nothing answers to '" + handler + "'"); }

void (*s_Report)(const std::string &) = &ReportMissing;

// One call as a layout writes it.
struct Call {
	std::string_view component, method;
	Argument argument;
	bool hasArgument = false;
};

std::string_view Trim(std::string_view text)
{
	while(!text.empty() && text.front() == ' ')
		text.remove_prefix(1);
	while(!text.empty() && text.back() == ' ')
		text.remove_suffix(1);
	return text;
}

Argument ReadArgument(std::string_view text, Object &element)
{
	if(text == "self")
		return Obj(&element);
	if(text == "true" || text == "false")
		return text == "true";
	if(text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front())
		return std::string(text.substr(1, text.size() - 2));
	const char *end = text.data() + text.size();
	if(int whole = 0; std::from_chars(text.data(), end, whole).ptr == end)
		return whole;
	if(float real = 0; std::from_chars(text.data(), end, real).ptr == end)
		return real;
	return std::string(text);
}

// Takes the next call off the text; a quoted argument may hold any sign.
bool TakeCall(std::string_view &text, Call &call, Object &element)
{
	text = Trim(text);
	if(text.empty())
		return false;
	char quote = 0;
	size_t end = 0;
	for(; end < text.size() && (quote || text[end] != ';'); end++) {
		if(text[end] == quote)
			quote = 0;
		else if(!quote && (text[end] == '"' || text[end] == '\''))
			quote = text[end];
	}
	std::string_view whole = Trim(text.substr(0, end));
	text.remove_prefix(std::min(end + 1, text.size()));

	call = {};
	size_t open = whole.find('(');
	if(open != whole.npos) {
		std::string_view inside = whole.substr(open + 1);
		inside = Trim(inside.substr(0, inside.rfind(')')));
		call.hasArgument = true;
		if(!inside.empty())
			call.argument = ReadArgument(inside, element);
		whole = Trim(whole.substr(0, open));
	}
	size_t dot = whole.find('.');
	call.component = whole.substr(0, dot);
	call.method = dot == whole.npos ? std::string_view() : whole.substr(dot + 1);
	return true;
}

// The named component's object holds the screens that share its name, too.
bool CallOn(Object &object, const Call &call, const Argument &argument)
{
	for(Component *component : std::vector<Component *>(object.Components())) {
		if(component->IsDestroyed())
			continue;
		if(const Handler *handler = component->GetType().FindHandler(call.method)) {
			Guarded(component->GetType().name.c_str(), [&] { handler->call(*component, argument); });
			return true;
		}
	}
	return false;
}

Object *FindBelow(Object &object, std::string_view component)
{
	if(object.Get(component))
		return &object;
	for(int i = 0; i < object.ChildCount(); i++)
		if(Object *child = object.GetChild(i))
			if(Object *found = FindBelow(*child, component))
				return found;
	return nullptr;
}

// The class's instance, wherever it is: managers are few and stay, so the last one found is remembered.
Object *FindInstance(std::string_view component)
{
	static std::unordered_map<std::string, Obj> known;
	Obj &instance = known[std::string(component)];
	if(instance && instance->Get(component))
		return instance;
	instance = nullptr;
	for(const Obj &root : World::Get().AllRoots())
		if(Object *found = FindBelow(*root, component)) {
			instance = found;
			break;
		}
	return instance;
}

} // namespace

void SetMissingHandlerReport(void (*report)(const std::string &handler)) { s_Report = report ? report : &ReportMissing; }

void CallHandlers(const std::string &handlers, Object &element, const Argument &value)
{
	// A handler may change or destroy the control that names it.
	const std::string copy = handlers;
	Obj caller = &element;
	std::string_view rest = copy;
	Call call;
	while(caller && TakeCall(rest, call, *caller)) {
		const Argument &argument = call.hasArgument ? call.argument : value;
		bool called = false;
		for(Object *object = caller; object && !called; object = object->GetParent())
			called = object->Get(call.component) && CallOn(*object, call, argument);
		if(!called) {
			Object *instance = FindInstance(call.component);
			called = instance && CallOn(*instance, call, argument);
		}
		if(!called)
			s_Report(std::string(call.component) + "." + std::string(call.method));
	}
}

void Listeners::Run(const std::string &handlers, Component &control, const Argument &value) const
{
	const std::vector<Listener> snapshot = m_Bound;
	CallHandlers(handlers, control.GetObject(), value);
	for(const Listener &listener : snapshot)
		Guarded("a listener", [&] { listener(); });
}

} // namespace engine
