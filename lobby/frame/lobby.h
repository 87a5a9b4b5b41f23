#pragma once
// What every screen asks of the frame around it, each in a word.

#include "lobby/frame/manager_ui.h"

// Throws outside the lobby.
inline Manager_UI &Lobby() { return *Manager_UI::Instance(); }

// --- The window path
bool IsWindowOpen(std::string_view window);
void AddWindow(const std::string &window, bool topBar); // unless it is open
void DropWindow(bool topBar = false);                   // the last one; hiding it is the caller's
// The topmost window asked a question for the popup beneath it: both close.
void CloseQuestionAnd(Obj popup);

// --- A line across the screen, by its text's key. These need no lobby.
void Toast(const char *key);
void Toast(const char *key, const std::string &value); // which takes the place of its "#1"
