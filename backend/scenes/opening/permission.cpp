// An older phone's owner has to agree that the game stores files.

#include <charconv>

#include "backend/scenes/opening/manager_ui_opening.h"
#include "core/kit/tween_ui.h"
#include "services/storage_permission.h"

namespace {

// The number behind the first "-" of the system's description. Without one it is a new system.
bool MustAsk()
{
	constexpr int kLastToAsk = 28;
	const std::string system = OperatingSystem();
	const size_t dash = system.find('-');
	int level = 0;
	if(dash != std::string::npos)
		std::from_chars(system.data() + dash + 1, system.data() + system.size(), level);
	return level > 0 && level <= kLastToAsk;
}

} // namespace

Routine Manager_UI_Opening::PlayPermission()
{
	if(!MustAsk())
		co_return;
	ShowPanel(*m_PermissionPopupGroup, true);
	m_TweenUI->SetTweenAlpha(m_PermissionPopupGroup, true, 0, 1, 0, 0.15f);
	for(StoragePermission now; (now = GetStoragePermission()) != StoragePermission::Granted; co_await NextFrame()) {
		m_PermissionPopupAgree->SetActive(now == StoragePermission::MayAsk);
		m_PermissionPopupEnd->SetActive(now == StoragePermission::Refused);
		m_PermissionPopupSetting->SetActive(now == StoragePermission::Refused);
	}
	ClosePanel(*m_PermissionPopupGroup);
}

void Manager_UI_Opening::SelectPermissionPopup(Obj button)
{
	if(button == m_PermissionPopupAgree)
		AskForStorage();
	else if(button == m_PermissionPopupSetting)
		OpenAppSettings();
	else
		OpeningQuit();
}
