/*
 * Turns trouble with the stored accounts into popups. A storage error from a call goes to the
 * error popup, while marks in the sign-in data bring up a notice each. Tell fills one shared popup
 * and waits until its button hides it, so a second notice can't overwrite the first unread.
 */
#include "backend/storage_faults.h"

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/ui/controls.h"
#include "services/cloud_answer.h"

namespace {

// The line is what stands out: a time, or a file's name.
Routine Tell(std::string title, std::string text, std::string line)
{
	const Obj popup = Manager_Playfab::Instance()->GetObject().TryFind("Feedback/Popup_Restored");
	if(!popup)
		co_return;
	const Obj panel = popup->Find("Image_Popup");
	SetText(panel, "Text_Title", LocalizationText_Local(title));
	SetText(panel, "Text_Description", LocalizationText_Local(text));
	SetText(panel, "Text_Time", line);
	Button &button = *panel->Find<Button>("Button");
	// The popup is used again for each notice, so the listener of the last one goes first.
	button.RemoveAllListeners();
	button.AddListener({Manager_Playfab::Instance(), [popup] { popup->SetActive(false); }});
	popup->SetActive(true);
	co_await While([&] { return popup->IsActiveSelf(); });
}

} // namespace

bool TellOfStorageFault(const ServiceError &error)
{
	if(error.Code != kStorageFault)
		return false;
	Manager_Playfab::Instance()->ErrorPopup(LocalizationText_Local("Start_Error_" + error.Name));
	return true;
}

Routine TellOfMendedAccounts(DataMap signIn)
{
	if(const std::string *restored = signIn.Find(kRestoredKey)) {
		// An empty value means that there was no copy to restore, so the time line stays blank.
		const bool hasCopy = !restored->empty();
		const std::string text = hasCopy ? "Start_Restored_Copy" : "Start_Restored_NoCopy";
		const std::string time = hasCopy ? DateTime::Parse(*restored).Format("yyyy-MM-dd  HH:mm") + " UTC" : "";
		co_await Tell("Start_Restored_Title", text, time);
	}
	if(const std::string *unread = signIn.Find(kUnreadKey))
		co_await Tell("Start_Unread_Title", "Start_Unread_Copy", *unread);
}
