#pragma once
// What every screen does to its elements, each in one line. An element is named by its path below
// another one; "" is that one itself. A path that leads nowhere throws, as a missing handle does.

#include <string>
#include <string_view>

#include "core/game.h"

void Show(const Obj &root, std::string_view path, bool shown = true);
void SetText(const Obj &root, std::string_view path, std::string text);
void SetText(const Obj &root, std::string_view path, std::string text, Color color);
void SetPicture(const Obj &root, std::string_view path, const std::string &bundle, const std::string &name);
void SetColor(const Obj &root, std::string_view path, Color color); // of a picture or a text
void SetFill(const Obj &root, std::string_view path, float amount);
void SetFill(const Obj &root, std::string_view path, int part, int whole); // empty when the whole is 0

// --- Slots and marks are named by their place, "00", "01" and so on; the cells of lists by their row.
std::string Numbered(int place);
int NumberOf(const Obj &element);
// Of the marks below the path, the first `count` show.
void ShowMarks(const Obj &root, std::string_view path, int count);

// Moves the mark "Image_isSelect" from the chosen element to the target, which is the chosen one then; to
// none, if the target is none. False when it was chosen already.
bool Choose(Obj &chosen, Obj target);

// Of a button's two faces below the group, "Image_Active" or "Image_Inactive" shows.
void ShowFaces(const Obj &group, bool isActive);

// "3 / 1,200"
std::string OutOf(int part, int whole);

void PlaySound(std::string_view name = "Button_Normal");
