// What screens announce to the lobby's frame: themselves, their windows, their tasks, counters and dots.

#include <algorithm>

#include "backend/manager_playfab.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/resource_view.h"

namespace {

// The list is a local static, made on first use. Objects that announce themselves may be
// constructed before this file's globals, so a plain global might not exist yet. The lists below
// work the same way.
std::vector<const FacilityScreen *> &Facilities()
{
	static std::vector<const FacilityScreen *> screens;
	return screens;
}

// In the order in which they are tested.
std::vector<const BackRow *> &BackRows()
{
	static std::vector<const BackRow *> rows;
	return rows;
}

struct Claim {
	int order;
	bool (*take)();
};

std::vector<Claim> &Claims()
{
	static std::vector<Claim> claims;
	return claims;
}

struct Task {
	int order;
	Routine (*run)(Manager_UI &frame);
};

std::vector<Task> &Tasks()
{
	static std::vector<Task> tasks;
	return tasks;
}

using Refresh = void (*)();

struct Counter {
	// The pointer is kept, not the text, so the name must outlive the list, as a literal does.
	const char *resource;
	Obj (*find)();
};

std::vector<Counter> &Counters()
{
	static std::vector<Counter> counters;
	return counters;
}

struct DotsOfScreen {
	Refresh refresh;
	LobbyDots::Change change;
};

std::vector<DotsOfScreen> &Dots()
{
	static std::vector<DotsOfScreen> dots;
	return dots;
}

constexpr int kOverLobby = 0; // the row of popups directly over the lobby home
// Place 0 falls under this too, so popups over the lobby are also matched by the whole name.
constexpr int kLastExact = 5; // rows up to this one want the whole name

} // namespace

// The list keeps the object's address, so a screen must live as long as the list is used and must
// not be moved.
FacilityScreen::FacilityScreen(const char *name, Calls calls) : Name(name), Call(calls) { Facilities().push_back(this); }

const FacilityScreen *FacilityScreen::Find(std::string_view name)
{
	// If two screens share a name, the one announced first is found.
	auto it = std::find_if(Facilities().begin(), Facilities().end(), [name](auto *screen) { return screen->Name == name; });
	return it == Facilities().end() ? nullptr : *it;
}

const FacilityScreen &FacilityScreen::Named(std::string_view name)
{
	if(const FacilityScreen *screen = Find(name))
		return *screen;
	throw std::invalid_argument("no screen is called '" + std::string(name) + "'");
}

Obj FacilityScreen::Root(std::string_view name)
{
	const FacilityScreen *screen = Find(name);
	// The root function is called only while the lobby exists and when the screen gave one;
	// otherwise the result is null.
	return Manager_UI::Instance() && screen && screen->Call.root ? screen->Call.root() : nullptr;
}

Obj FacilityScreen::FindPart(std::string_view name, std::string_view path)
{
	const Obj root = Root(name);
	return root ? root->Find(path) : nullptr;
}

BackRow::BackRow(int place, const char *window, Steps steps) : Place(place), Window(window), Step(std::move(steps))
{
	std::vector<const BackRow *> &rows = BackRows();
	// Goes before the first row with a greater place, so rows of equal place keep the order in
	// which they were announced.
	rows.insert(std::find_if(rows.begin(), rows.end(), [place](auto *row) { return row->Place > place; }), this);
}

const BackRow *BackRow::Find(const BackAction &action)
{
	// The path must hold at least one name.
	const std::string &last = action.Path.back();
	// Two names, such as "Lobby" and "Mail", mean a window directly over the home. Then only rows
	// of place 0 are tried, and on any other depth only the rest.
	bool overLobby = action.Path.size() == 2;
	for(const BackRow *row : BackRows()) {
		if((row->Place == kOverLobby) != overLobby)
			continue;
		bool exact = row->Place <= kLastExact;
		// Later rows need only be contained in the window's name. The first match wins, so a row
		// with a longer name needs a lower place than one whose name is part of it.
		if(exact ? last == row->Window : last.find(row->Window) != last.npos)
			return row;
	}
	return nullptr;
}

BackClaim::BackClaim(int order, bool (*take)())
{
	std::vector<Claim> &claims = Claims();
	claims.insert(std::find_if(claims.begin(), claims.end(), [order](const Claim &claim) { return claim.order > order; }),
	              {order, take});
}

bool BackClaim::IsTaken()
{
	// Stops at the first claim that takes the action, so those of higher order are not called.
	// Without claims it is false.
	return std::any_of(Claims().begin(), Claims().end(), [](const Claim &claim) { return claim.take(); });
}

LobbyTask::LobbyTask(int order, Routine (*run)(Manager_UI &frame))
{
	std::vector<Task> &tasks = Tasks();
	tasks.insert(std::find_if(tasks.begin(), tasks.end(), [order](const Task &task) { return task.order > order; }),
	             {order, run});
}

void LobbyTask::StartAll(Manager_UI &frame)
{
	// Each task is started without waiting for the end of the one before; the order settles only
	// who starts first.
	for(const Task &task : Tasks())
		frame.StartRoutine(task.run(frame));
}

bool LobbyTask::MayDraw(std::string_view window)
{
	const Handle<Manager_Playfab> &player = Manager_Playfab::Instance();
	// Looks for the name anywhere in the path's text, so a window whose name contains this one
	// counts as well.
	return player && !player->isGamePause && Manager_UI::Instance() &&
	       Manager_UI::Instance()->CurrentWindow.find(window) != window.npos;
}

ResourceView::ResourceView(const char *resource, Obj (*counter)()) { Counters().push_back({resource, counter}); }

void ResourceView::RefreshAll()
{
	for(const Counter &counter : Counters())
		if(Obj element = counter.find())
			Draw(*element, counter.resource);
}

LobbyDots::LobbyDots(void (*refresh)(), Change change) { Dots().push_back({refresh, change}); }

void LobbyDots::RefreshAll()
{
	for(const DotsOfScreen &dots : Dots())
		dots.refresh();
}

void LobbyDots::RefreshTimed()
{
	// Runs in every frame on the lobby home, so a refresh announced as WithTime should cost
	// little.
	for(const DotsOfScreen &dots : Dots())
		if(dots.change == WithTime)
			dots.refresh();
}
