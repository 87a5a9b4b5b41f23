#pragma once
// What somebody who knows nothing of the game can tell from the screen: what can be touched, and which windows are open.

#include <set>
#include <string>
#include <vector>

#include "core/game.h"

struct Touchable {
	Obj Element;
	Vec2 Point{0}; // where a touch reaches it
	std::string Path;
	std::string Kind; // its path and what it shows, without numbers: rows of a list that look alike are one kind
	bool Drags = false, Taps = false;
	bool Confirms = false, Leaves = false; // by its looks
};

// Looking changes nothing in the game, and draws none of its chance.
std::vector<Touchable> FindTouchables(RandomSource &chance);

// Those that have been on the screen, and the popups that were there to be opened.
class WindowsSeen {
public:
	void Look();
	void Print() const;
	bool IsPopupShown() const { return m_IsPopupShown; } // at the last look

private:
	std::set<std::string> m_Reached, m_Existing;
	bool m_IsPopupShown = false;
	std::vector<Obj> m_Searched; // roots
	std::vector<std::pair<Obj, std::string>> m_Popups;
};

// Empty when the lobby's home takes touches and nothing else is open; else what is in the way.
std::string WhatHidesHome();

// On one line of the standard output, with their number.
void PrintNames(const char *title, const std::set<std::string> &names);
