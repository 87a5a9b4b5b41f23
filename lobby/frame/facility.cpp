/*
 * Opens and fades the screens that stand in for the lobby home, and keeps their tabs in step. The
 * caller owns the variable for the current tab; these functions only update it. SelectTab,
 * SwitchTab and DropTab also show or hide the tab's group, while ChooseTab and ResetTabs touch
 * nothing but the look and the choice.
 */
#include "lobby/frame/facility.h"

#include "core/helpers/static_function.h"
#include "core/kit/manager_audio.h"
#include "engine/ui/text.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/manager_ui.h"

void OpenFacility(const std::string &window, Obj root)
{
	Manager_UI::Instance()->WindowChange(true, window, true);
	root->SetActive(true);
}

Routine FadeInFacility(Obj root) { return Manager_UI::Instance()->UIObjStartPresentation(root); }

Routine FadeOutFacility(Obj root, Listener reset)
{
	const Handle<Manager_UI> frame = Manager_UI::Instance();
	const InputHold hold;
	frame->TweenAlpha(root->Get<CanvasGroup>(), 1, 0, Manager_UI::kFade);
	// The fade runs on its own; this wait of the same length keeps the root active until it is
	// over.
	co_await Seconds(Manager_UI::kFade);
	reset();
	root->SetActive(false);
}

void DrawTab(Obj tab, TabLook look)
{
	using StaticFunction::GetColor;
	Color plate = GetColor("Black", 0.9f), caption = GetColor("White");
	// Selected is the plain look with its two colours exchanged: a white plate under a black
	// caption.
	if(look == TabLook::Selected)
		std::swap(plate, caption);
	if(look == TabLook::Locked) {
		plate = GetColor("DarkGray", 0.6f);
		caption = GetColor("Gray");
	}
	tab->Get<Image>()->SetColor(plate);
	tab->Find<Text>("Text")->SetColor(caption);
}

Obj TabGroup(Obj root, Obj tab) { return root->Find("Group_" + tab->GetName()); }

bool SwitchTab(Obj root, Obj &selected, Obj pressed)
{
	Manager_Audio::Instance()->SoundOneShot("Button_Normal");
	if(selected == pressed)
		return false;
	SelectTab(root, selected, pressed);
	return true;
}

void SelectTab(Obj root, Obj &selected, Obj tab)
{
	DropTab(root, selected);
	selected = tab;
	DrawTab(selected, TabLook::Selected);
	TabGroup(root, selected)->SetActive(true);
}

void DropTab(Obj root, Obj &selected)
{
	if(!selected)
		return;
	TabGroup(root, selected)->SetActive(false);
	DrawTab(selected, TabLook::Unselected);
	selected = nullptr;
}

bool ChooseTab(Obj &chosen, Obj tab)
{
	Manager_Audio::Instance()->SoundOneShot("Button_Normal");
	if(chosen == tab)
		return false;
	// Needs a tab chosen before, which ResetTabs provides.
	DrawTab(chosen, TabLook::Unselected);
	DrawTab(chosen = tab, TabLook::Selected);
	return true;
}

void ResetTabs(const Obj &window, Obj &chosen, std::string_view locked)
{
	const std::vector<Obj> tabs = window->Find("Group_Type")->Children();
	for(const Obj &tab : tabs)
		DrawTab(tab, tab->GetName() == locked ? TabLook::Locked : TabLook::Unselected);
	// Comes after the loop, which would otherwise draw over it. The window needs at least one tab.
	DrawTab(chosen = tabs.front(), TabLook::Selected);
}
