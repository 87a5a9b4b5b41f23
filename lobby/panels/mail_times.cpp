// How long each mail can still be collected.

#include "backend/manager_playfab.h"
#include "engine/data/format.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"

namespace {

// Rewrites the countdown on the mail rows whenever the window's clock calls; a row is found by its
// place in three digits, 7 as "007", and a mail with no deadline, no time left or no row is passed
// over.
void ShowMailTimes()
{
	const Records<MailData> &mails = Manager_Playfab::Instance()->MailDataList;
	Obj list = Manager_UI::Instance()->GetObject().TryFind("Popup_Mail/Image_Popup/ScrollView/Viewport");
	for(size_t i = 0; list && i < mails.size(); i++) {
		double left = mails[i]->LimitTime.SecondsSince(World::Get().Clock.UtcNow());
		Obj row = mails[i]->LimitTime.IsZero() || left <= 0 ? nullptr : list->TryFind(Format(i, "000"));
		if(row)
			row->Find<Text>("Image_TopBG/Text_RemainTime")->SetText(CounterClock(left));
	}
}

const WindowClock mailTimes("Mail", &ShowMailTimes);

} // namespace
