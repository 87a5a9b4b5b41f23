#pragma once
// What a control calls: handlers named in the layout, and listeners bound at run time.
//
// A layout writes "Manager_UI.Mail_Start", with a fixed argument if need be: "Manager_UI.Open(3)",
// "(true)", "(0.5)", "("text")" or "(self)" for the element; several are parted by ";". Without
// one the control passes its value, or the element to a handler that takes one. The call goes to
// the nearest component of that class at or above the element that has the handler, its bases'
// included, else to the class's instance in the world. Screens that share an object share its name:
// when the named component lacks the handler, exactly one beside it must have it.

#include <string>
#include <vector>

#include "engine/core/object.h"
#include "engine/core/type.h"

namespace engine {

class Listeners {
public:
	Listeners() = default;
	Listeners(const Listeners &) {} // a clone begins with what its layout names
	Listeners &operator=(const Listeners &) { return *this; }

	void Add(Listener listener) { m_Bound.push_back(std::move(listener)); }
	void Clear() { m_Bound.clear(); }
	// Calls a snapshot, in order: the handlers of the layout, then the listeners. What they change takes effect next time.
	void Run(const std::string &handlers, Component &control, const Argument &value) const;

private:
	std::vector<Listener> m_Bound;
};

// Calls handlers as a layout writes them, from that element.
void CallHandlers(const std::string &handlers, Object &element, const Argument &value = {});

struct HandlerFault {
	std::string handler; // "Class.Method"
	std::string what;    // empty: nobody has it
};
// What would go wrong if they were called, without calling them. A class that has no instance in this
// world is judged by its own handlers.
std::vector<HandlerFault> CheckHandlers(const std::string &handlers, Object &element, const Argument &value = {});

} // namespace engine
