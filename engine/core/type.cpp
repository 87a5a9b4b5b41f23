/*
 * Keeps two program-wide tables by name, of component classes and of handlers, which the
 * registrars fill and the finders read. A class gets its id before it is filed under its short
 * name. An unknown name gives null or an empty list.
 */
#include "engine/core/type.h"

#include <cxxabi.h>
#include <unordered_map>

#include "engine/core/clone_scope.h"

namespace engine {
namespace {
std::unordered_map<std::string_view, ComponentType *> &TypesByName()
{
	// Made on first use, so registrars that run during static initialization find it ready in any
	// order.
	static std::unordered_map<std::string_view, ComponentType *> types;
	return types;
}
std::unordered_map<std::string_view, std::vector<Handler>> &HandlersByName()
{
	static std::unordered_map<std::string_view, std::vector<Handler>> handlers;
	return handlers;
}

} // namespace

const std::vector<Handler> &FindHandlers(std::string_view name)
{
	static const std::vector<Handler> none;
	auto it = HandlersByName().find(name);
	return it == HandlersByName().end() ? none : it->second;
}

const ComponentType *FindComponentType(std::string_view name)
{
	auto it = TypesByName().find(name);
	return it == TypesByName().end() ? nullptr : it->second;
}

namespace detail {

std::string TypeName(const std::type_info &type)
{
	int status = 0;
	char *readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
	// Copied before the free; on failure `readable` is null, which free accepts.
	std::string name = status == 0 ? readable : type.name();
	std::free(readable);
	return name;
}

ComponentType &NewComponentType(const std::type_info &info)
{
	static int count = 0;
	auto *type = new ComponentType; // lives as long as the program
	type->name = TypeName(info);
	type->id = count++;
	return *type;
}

TypeRegistrar::TypeRegistrar(ComponentType &type, const char *name, const RecordType *fields)
{
	// Layouts know a class without its namespace.
	std::string_view full = name;
	// "ui::Slider" becomes "Slider"; without a colon, npos + 1 wraps to 0 and the whole name
	// stays.
	type.name = full.substr(full.rfind(':') + 1);
	type.fields = fields;
	// The key is a view into type.name, so that string must not change afterwards.
	TypesByName()[type.name] = &type;
}

TypeRegistrar::TypeRegistrar(ComponentType &type, std::vector<Handler> handlers)
{
	for(Handler &handler : handlers) {
		handler.of = &type;
		HandlersByName()[handler.name].push_back(handler);
	}
}

} // namespace detail
} // namespace engine
