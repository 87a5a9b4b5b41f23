/*
 * Holds the steps that several popups share: tabs, notices, pickers, prices and reports. The popup
 * keeps its chosen tab itself and passes it by reference; ResetTabs sets it on opening, and
 * ChooseTab moves it from then on. The reports take nothing from the stock: the caller has paid or
 * received before it calls them.
 */
#include "lobby/equipment/item_popup.h"

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/item_change.h"
#include "lobby/frame/facility.h"

namespace {

struct Redraw {
	Changed What;
	std::string_view Window;
	void (*Run)();
};

std::vector<Redraw> &Redraws()
{
	static std::vector<Redraw> redraws;
	return redraws;
}

} // namespace

ItemChange::ItemChange(Changed what, const char *window, void (*redraw)()) { Redraws().push_back({what, window, redraw}); }

void ItemChange::Tell(Changed what)
{
	const std::vector<std::string> path = Lobby().WindowSegments();
	bool isTold = false;
	for(auto window = path.rbegin(); window != path.rend() && !isTold; ++window)
		for(const Redraw &redraw : Redraws())
			if(redraw.What == what && redraw.Window == *window) {
				redraw.Run();
				isTold = true;
			}
}

// Compares whole names of the path, so a part of a window's name does not count.
bool IsWindowOpen(std::string_view window) { return std::ranges::count(Lobby().WindowSegments(), window) > 0; }

void Toast(const char *key) { Manager_Playfab::Instance()->AlarmPopup(key); }

void Toast(const char *key, const std::string &value)
{
	Manager_Playfab &back = *Manager_Playfab::Instance();
	back.StartRoutine(back._AlarmPopup(LocalizationText(key, value), {0, 0, 0, 0}));
}

bool ChooseTab(Obj &chosen, Obj tab)
{
	PlaySound();
	if(chosen == tab)
		return false;
	// The old tab is drawn before chosen is overwritten, so chosen must already hold a tab, as
	// ResetTabs leaves it.
	DrawTab(chosen, TabLook::Unselected);
	DrawTab(chosen = tab, TabLook::Selected);
	return true;
}

void ResetTabs(const Obj &window, Obj &chosen, std::string_view locked)
{
	const std::vector<Obj> tabs = window->Find("Group_Type")->Children();
	for(const Obj &tab : tabs)
		DrawTab(tab, tab->GetName() == locked ? TabLook::Locked : TabLook::Unselected);
	// Comes after the loop, so the first tab ends up selected even if it is the locked one. The
	// group needs at least one tab, since front() has no meaning on an empty list.
	DrawTab(chosen = tabs.front(), TabLook::Selected);
}

// The back action takes one name off the path when it ends, whichever is the last by then.
void CloseQuestionAnd(Obj popup)
{
	Manager_UI &lobby = Lobby();
	lobby.BackButton();
	// Cuts the last name off the path: "Lobby_Port_MaterialInfomation" becomes "Lobby_Port". With
	// the name that the back action removes, that makes two, one for each popup that closes.
	lobby.WindowChange(false, lobby.CurrentWindow.substr(0, lobby.CurrentWindow.rfind('_')), false);
	lobby.StartRoutine(lobby.UIObjEndPresentation(popup));
}

void ShowPreview(const Obj &window, const char *details, bool isPicked)
{
	Show(window, "Preview", isPicked);
	Show(window, details, isPicked);
	Show(window, "Group_Hint", !isPicked);
}

void ShowPickCount(const Obj &window, int picked, int most, bool canConfirm)
{
	// Both faces get the count, so it is right whichever of them ShowFaces shows.
	for(const char *path : {"Image_Active/Text_Value", "Image_Inactive/Text_Value"})
		SetText(window, path, OutOf(picked, most));
	ShowFaces(window, canConfirm);
}

void ReportSpending(const char *content, const Price &price)
{
	// The analytics get one report for each resource of the price; the top bar is refreshed once,
	// after the last.
	for(const ResourcePrice &part : price)
		Manager_Playfab::Instance()->Firebase_ConsumeResource(content, std::string(part.Index), part.Count);
	Lobby().ResourceRefresh();
}

void ReportGain(const char *content, const Price &gain)
{
	for(const ResourcePrice &part : gain)
		Manager_Playfab::Instance()->Firebase_GetResource(content, std::string(part.Index), part.Count);
	Lobby().ResourceRefresh();
}

bool ShowPrice(const Obj &widget, const ResourcePrice &price)
{
	return Lobby().ResourceConditionSet(widget, std::string(price.Index), price.Count);
}

void ShowMaterialIcon(const Obj &root, const char *path, std::string_view material)
{
	if(const Ref<MaterialStatus> &row = FindIndex(Tables().MaterialStatusList, material))
		SetPicture(root, path, "ui_material", row->ImageResource);
}
