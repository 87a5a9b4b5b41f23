#include "engine/ui/listeners.h"

#include <optional>
#include <unordered_map>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/data/parse.h"

namespace engine {
namespace {

// One call as a layout writes it, and who answers it.
struct Call {
	std::string_view component, method;
	std::string_view written; // the argument

	Handle<Component> target;
	const Handler *handler = nullptr;
	bool hasInstance = false; // the named class was met
	Argument argument;
	std::string fault;

	std::string Name() const { return std::string(component) + "." + std::string(method); }
};

// --- Reading.

// Takes the next call off the text; a quoted argument may hold any sign.
Call TakeCall(std::string_view &text)
{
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

	Call call;
	if(size_t open = whole.find('('); open != whole.npos) {
		std::string_view inside = whole.substr(open + 1);
		call.written = Trim(inside.substr(0, inside.rfind(')')));
		whole = Trim(whole.substr(0, open));
	}
	size_t dot = whole.find('.');
	call.component = whole.substr(0, dot);
	call.method = dot == whole.npos ? std::string_view() : whole.substr(dot + 1);
	return call;
}

// --- Arguments. What is written is read as the kind that the handler takes: (003) is 3 or "003".

template<class Number>
std::optional<Argument> ReadNumber(std::string_view text)
{
	Number number = 0;
	return ParseNumber(text, number) ? std::optional<Argument>(number) : std::nullopt;
}

std::optional<Argument> ReadArgument(std::string_view text, ArgumentKind kind, Object &element)
{
	if(text == "self")
		return kind == ArgumentKind::Element ? std::optional<Argument>(Obj(&element)) : std::nullopt;
	if(text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front())
		text = text.substr(1, text.size() - 2);
	switch(kind) {
	case ArgumentKind::Int:
		return ReadNumber<int>(text);
	case ArgumentKind::Float:
		return ReadNumber<float>(text);
	case ArgumentKind::Bool:
		return text == "true" || text == "false" ? std::optional<Argument>(text == "true") : std::nullopt;
	case ArgumentKind::Text:
		return std::string(text);
	default:
		return std::nullopt;
	}
}

// A control's own value. A slider hands a float to a handler that wants a whole number, a dropdown the other way round.
std::optional<Argument> Convert(const Argument &value, ArgumentKind kind, Object &element)
{
	if(value.index() == size_t(kind))
		return value;
	if(kind == ArgumentKind::None)
		return Argument();
	if(kind == ArgumentKind::Element)
		return Obj(&element);
	if(const float *real = std::get_if<float>(&value); real && kind == ArgumentKind::Int)
		return int(*real);
	if(const int *whole = std::get_if<int>(&value); whole && kind == ArgumentKind::Float)
		return float(*whole);
	return std::nullopt;
}

void TakeArgument(Call &call, Object &element, const Argument &value)
{
	const ArgumentKind kind = call.handler->takes;
	const bool dropsRow = std::holds_alternative<CellOfRow>(value) && kind != ArgumentKind::Cell;
	std::optional<Argument> argument =
	        call.written.empty() ? Convert(value, kind, element) : ReadArgument(call.written, kind, element);
	if(argument && !dropsRow)
		call.argument = std::move(*argument);
	else
		call.fault = "it takes another kind of argument";
}

// --- Who answers.

// The component's own, else one of a class that it derives from.
const Handler *HandlerOf(Component &component, std::string_view method)
{
	const Handler *inherited = nullptr;
	for(const Handler &handler : FindHandlers(method)) {
		if(handler.of == &component.GetType())
			return &handler;
		if(handler.of->includes(component))
			inherited = &handler;
	}
	return inherited;
}

Component *FindOn(const Object &object, const ComponentType &type)
{
	for(Component *component : object.Components())
		if(!component->IsDestroyed() && type.includes(*component))
			return component;
	return nullptr;
}

// The named component first, then the screens that share its object.
bool FindAnswer(const Object &object, const ComponentType &type, Call &call)
{
	Component *named = FindOn(object, type);
	if(!named)
		return false;
	call.hasInstance = true;
	call.target = named;
	if((call.handler = HandlerOf(*named, call.method)))
		return true;
	for(Component *beside : object.Components()) {
		const Handler *handler = beside->IsDestroyed() ? nullptr : HandlerOf(*beside, call.method);
		if(handler && call.handler)
			call.fault = "both " + call.handler->of->name + " and " + handler->of->name + " have it";
		else if(handler) {
			call.target = beside;
			call.handler = handler;
		}
	}
	return call.handler;
}

Object *FindBelow(Object &object, const ComponentType &type)
{
	if(FindOn(object, type))
		return &object;
	for(int i = 0; i < object.ChildCount(); i++)
		if(Object *child = object.GetChild(i))
			if(Object *found = FindBelow(*child, type))
				return found;
	return nullptr;
}

// The class's instance, wherever it is: managers are few and stay, so the last one found is remembered.
Object *FindInstance(const ComponentType &type)
{
	static std::unordered_map<const ComponentType *, Obj> known;
	Obj &instance = known[&type];
	if(instance && FindOn(*instance, type))
		return instance;
	instance = nullptr;
	for(const Obj &root : World::Get().AllRoots())
		if((instance = FindBelow(*root, type)))
			break;
	return instance;
}

void FindAnswer(Call &call, Object &element)
{
	const ComponentType *type = FindComponentType(call.component);
	if(!type)
		return;
	for(Object *object = &element; object; object = object->GetParent())
		if(FindAnswer(*object, *type, call))
			return;
	if(Object *instance = FindInstance(*type))
		FindAnswer(*instance, *type, call);
}

// All are settled before the first is made: it may destroy the element that names them.
std::vector<Call> Prepare(std::string_view handlers, Object &element, const Argument &value)
{
	std::vector<Call> calls;
	while(!Trim(handlers).empty()) {
		Call &call = calls.emplace_back(TakeCall(handlers));
		FindAnswer(call, element);
		if(call.handler && call.fault.empty())
			TakeArgument(call, element, value);
	}
	return calls;
}

} // namespace

void CallHandlers(const std::string &handlers, Object &element, const Argument &value)
{
	const std::string copy = handlers; // a handler may change the control that names it
	for(const Call &call : Prepare(copy, element, value)) {
		if(!call.handler)
			LogSlip("nothing answers to '" + call.Name() + "'");
		else if(!call.fault.empty())
			LogError("'" + call.Name() + "' cannot be called: " + call.fault);
		else if(Component *target = call.target)
			Guarded(target->GetType().name.c_str(), [&] { call.handler->call(*target, call.argument); });
	}
}

std::vector<HandlerFault> CheckHandlers(const std::string &handlers, Object &element, const Argument &value)
{
	std::vector<HandlerFault> faults;
	for(Call &call : Prepare(handlers, element, value)) {
		if(const ComponentType *type = FindComponentType(call.component); type && !call.hasInstance) {
			for(const Handler &handler : FindHandlers(call.method))
				if(!call.handler || handler.of == type)
					call.handler = &handler;
			if(call.handler)
				TakeArgument(call, element, value);
		}
		if(!call.handler || !call.fault.empty())
			faults.push_back({call.Name(), call.fault});
	}
	return faults;
}

void Listeners::Run(const std::string &handlers, Component &control, const Argument &value) const
{
	const std::vector<Listener> snapshot = m_Bound;
	CallHandlers(handlers, control.GetObject(), value);
	for(const Listener &listener : snapshot)
		Guarded("a listener", [&] { listener(); });
}

} // namespace engine
