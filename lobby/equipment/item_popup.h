#pragma once
// What the popups of this folder do alike.

#include "lobby/frame/manager_ui.h"
#include "rules/price.h"

inline Manager_UI &Lobby() { return *Manager_UI::Instance(); }
bool IsWindowOpen(std::string_view window);
void Toast(const char *key);
void Toast(const char *key, const std::string &value); // which takes the place of its "#1"

// A press on a tab, with its sound. False when it was the chosen one already.
bool ChooseTab(Obj &chosen, Obj tab);
// Chooses the first of a popup's tabs. The one that is named as `locked` is drawn so.
void ResetTabs(const Obj &window, Obj &chosen, std::string_view locked = "");

// The topmost window asked a question for the popup beneath it: both close.
void CloseQuestionAnd(Obj popup);

// --- Pickers (content/scenes/main/cards/picker.xml)
// The card and the details of what was picked, or the hint in their place.
void ShowPreview(const Obj &window, const char *details, bool isPicked);
void ShowPickCount(const Obj &window, int picked, int most, bool canConfirm);

// --- After a rule has paid or given: tells the analytics what for, and the top bar.
void ReportSpending(const char *content, const Price &price);
void ReportGain(const char *content, const Price &gain);
// Fills a price widget (ui/card/price); true when the player can pay.
bool ShowPrice(const Obj &widget, const ResourcePrice &price);
void ShowMaterialIcon(const Obj &root, const char *path, std::string_view material);
