#include "backend/storage_faults.h"

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/ui/controls.h"
#include "services/cloud_answer.h"

bool TellOfStorageFault(const ServiceError &error)
{
	if(error.Code != kStorageFault)
		return false;
	Manager_Playfab::Instance()->ErrorPopup(LocalizationText_Local("Start_Error_" + error.Name));
	return true;
}

Routine TellOfRestoredAccounts(DataMap signIn)
{
	const std::string *restored = signIn.Find(kRestoredKey);
	const Obj popup = restored ? Manager_Playfab::Instance()->GetObject().TryFind("Feedback/Popup_Restored") : nullptr;
	if(!popup)
		co_return;
	const Obj panel = popup->Find("Image_Popup");
	SetText(panel, "Text_Title", LocalizationText_Local("Start_Restored_Title"));
	SetText(panel, "Text_Description",
	        LocalizationText_Local(restored->empty() ? "Start_Restored_NoCopy" : "Start_Restored_Copy"));
	SetText(panel, "Text_Time", restored->empty() ? "" : DateTime::Parse(*restored).Format("yyyy-MM-dd  HH:mm") + " UTC");
	panel->Find<Button>("Button")->AddListener({Manager_Playfab::Instance(), [popup] { popup->SetActive(false); }});
	popup->SetActive(true);
	co_await While([&] { return popup->IsActiveSelf(); });
}
