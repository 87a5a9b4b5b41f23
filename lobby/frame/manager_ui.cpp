/*
 * Keeps the path of open windows as plain text, sets how the back end sends on entry to the lobby,
 * and hands resource changes to the rules with the current time.
 */
#include "lobby/frame/manager_ui.h"

#include "backend/manager_playfab.h"
#include "rules/resources.h"

COMPONENT(Manager_UI)

void Manager_UI::OnCreated()
{
	if(Register(Lives::WithScene))
		isMainSceneLoaded = true;
}

void Manager_UI::LobbySetting()
{
	CurrentWindow = "Lobby";
	// What was written on the way here goes at once, without a busy background.
	Manager_Playfab::Instance()->isImmediatePresentation = false;
	Manager_Playfab::Instance()->ImmediateSendData = true;
}

void Manager_UI::WindowChange(bool isAdd, const std::string &Window, bool)
{
	// From "Lobby", adding "Mail" gives "Lobby_Mail"; without isAdd the given text becomes the
	// whole path, which is how DropWindow shortens it.
	CurrentWindow = isAdd ? CurrentWindow + "_" + Window : Window;
}

void Manager_UI::BackButton()
{
	// A path of a single name has no "_" and stays as it is, so going back from "Lobby" does not
	// empty it.
	if(size_t last = CurrentWindow.rfind('_'); last != std::string::npos)
		CurrentWindow.resize(last);
}

void Manager_UI::ResourceChange(MaterialData &materialData, int count, bool, bool isNoLimit)
{
	Log("Index : " + materialData.Index + " / Count : " + std::to_string(count));
	::ChangeResource(materialData, count, isNoLimit, World::Get().Clock.UtcNow());
}

void Manager_UI::ResourceChange(const std::string &materialIndex, int count, bool isRefresh, bool isNoLimit)
{
	Log("Resource Change : " + materialIndex + " / " + std::to_string(count));
	ResourceChange(ResourceStack(materialIndex), count, isRefresh, isNoLimit);
}

void Manager_UI::BackGroundUseStart()
{
	// Reading the flag also clears it, so the request after this one shows the overlay again.
	if(std::exchange(IgnoreBackGround, false))
		return;
	if(Obj background = GetObject().TryFind("BackGroundUse"))
		background->SetActive(true);
}

void Manager_UI::BackGroundUseEnd()
{
	if(Obj background = GetObject().TryFind("BackGroundUse"))
		background->SetActive(false);
}
