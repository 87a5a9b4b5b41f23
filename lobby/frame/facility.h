#pragma once
// What all facilities do alike: they take the lobby home's place with a fade, and switch between
// tabs. The root comes from the card scenes/main/cards/facility. Its tabs are the children of
// "Group_Type", and the tab "Daily" shows the root's child "Group_Daily".
//
//     void Manager_Factory::Factory_Start()
//     {
//         OpenFacility("Factory", RT_Factory);
//         Factory_TypeClick(RT_Factory->Find("Group_Type/Plate"));
//         StartRoutine(FadeInFacility(RT_Factory));
//     }
//     void Manager_Factory::Factory_TypeClick(Obj tab)
//     {
//         if(SwitchTab(RT_Factory, RT_Factory_TypeSelect, tab))
//             ShowPlates();
//     }
//     Routine Manager_Factory::Factory_EndPresentation()
//     {
//         return FadeOutFacility(RT_Factory, {this, [this] { DropTab(RT_Factory, RT_Factory_TypeSelect); }});
//     }

#include "core/game.h"

// Adds the window to the path, lays the top bar out for it and shows the root.
void OpenFacility(const std::string &window, Obj root);
// Both lock the input while they run. `reset` is called when nothing is seen any more.
Routine FadeInFacility(Obj root);
Routine FadeOutFacility(Obj root, Listener reset = {});

enum class TabLook { Selected, Unselected, Locked };
// For any tab made from ui/tab, also in popups.
void DrawTab(Obj tab, TabLook look);
// The tab's content below the root.
Obj TabGroup(Obj root, Obj tab);
// A press on a tab, with its sound: it becomes the selected one and its group is shown. False when it was that already.
bool SwitchTab(Obj root, Obj &selected, Obj pressed);
// The same without a press, and so without the sound.
void SelectTab(Obj root, Obj &selected, Obj tab);
// Hides the selected tab's group, draws it unselected and forgets it; nothing without one.
void DropTab(Obj root, Obj &selected);

// --- The tabs of a popup, whose groups are its own to show.
// A press on a tab, with its sound. False when it was the chosen one already.
bool ChooseTab(Obj &chosen, Obj tab);
// Chooses the first below the window's "Group_Type". The one that is named as `locked` is drawn so.
void ResetTabs(const Obj &window, Obj &chosen, std::string_view locked = "");
