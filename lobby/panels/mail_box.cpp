// The mailbox: a list of any length, from which each mail is collected by itself.

#include "backend/answer_views.h"
#include "backend/send_at_once.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/scroll.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "lobby/ships/list_view.h"
#include "rules/mail.h"
#include "specs/equipment_spec.h"

// Fills the mail popup from the player's mail list and lets a tap collect one mail. Mail_Start
// opens the popup, MailRefresh redraws the count, the empty notice and the list, and
// MailFrameSetting draws one row and ties its visible button to MailClick. A row and its mail are
// matched by their place in MailDataList, so a change of that list has to be followed by a redraw.
// The clock only rewrites the times, while true records redraw the whole list if the window is
// open.
class MailBox : public Component {
public:
	void Mail_Start();
	void MailRefresh();
	void MailFrameSetting(Obj Frame, const MailData &mailData);
	void MailClick(Obj Target);
};

COMPONENT(MailBox)
HANDLERS(MailBox, Mail_Start)

namespace {

struct MailKind {
	std::string_view type;
	const char *title, *description;
};
constexpr MailKind kMailKinds[] = {{"Package", "UI_Menu_Mail_Purchased", "UI_Menu_Mail_Description_00"},
                                   {"Notice", "UI_Menu_Mail_NoticeTitle", "UI_Menu_Mail_Description_02"},
                                   {"Attendance", "UI_Menu_Mail_Attendance", "UI_Menu_Mail_Description_01"},
                                   {"Event", "UI_Menu_Mail_Event", "UI_Menu_Mail_Description_03"}};

// An index without a row in the table gives an empty text, so a mail for an unknown item still
// draws.
template<class T>
std::string NameIn(const Records<T> &table, const std::string &index)
{
	const Ref<T> &row = FindIndex(table, index);
	return row ? LocalizationText(row->NameIndex) : "";
}

struct ItemKind {
	std::string_view type;
	const char *label, *icon;
	const char *full; // what is said when there is no room
	std::string (*name)(const std::string &index);
};
constexpr ItemKind kItemKinds[] = {{"Warship", "UI_Menu_Shipyard_01_Rules_Chart_02", "Icon_Anchor",
                                    "UI_Menu_Port_01_Expansion_Warships_Warning", ShipNameOf},
                                   {"Carrier", "Text_Shiptype_CV_Full", "UI_Icon_ShipType_CV", "", ShipNameOf},
                                   {"Equipment", "UI_Menu_Shipyard_01_Rules_Chart_01", "UI_Icon_Equipment_State_MainGun",
                                    "UI_Menu_Port_02_Expansion_Equipment_Warning",
                                    [](const std::string &index) { return NameIn(Tables().PartStatusList, index); }},
                                   {"Crew", "UI_Menu_Store_Custom_01", "Person", "UI_Menu_Academy_02_Barracks_Warning",
                                    [](const std::string &index) { return NameIn(Tables().CrewStatusList, index); }}};

// Null means that no kind has this type, and the callers then fall back on the mail's own words or
// on a plain icon. On a miss std::ranges::find gives the end of the array, which must not be read,
// hence the comparison.
template<class Kind, size_t Count>
const Kind *KindOf(const Kind (&kinds)[Count], std::string_view type)
{
	const Kind *found = std::ranges::find(kinds, type, &Kind::type);
	return found == kinds + Count ? nullptr : found;
}

void ShowWords(const Obj &row, const MailData &mail)
{
	const MailKind *kind = KindOf(kMailKinds, mail.Type);
	const std::string name = mail.Name.empty() ? "" : LocalizationText(mail.Name, mail.ItemCount);
	// The kind's description wins; the one the mail carries is used only for a type that
	// kMailKinds lacks.
	const std::string description = kind ? kind->description : mail.Description;
	SetText(row, "Image_BG/Text_Name", kind ? LocalizationText(kind->title) + " " + name : name);
	SetText(row, "Image_BG/Text_Description",
	        description.empty() ? "" : LocalizationText(description, mail.Type == "Notice" ? mail.Receipt : std::string()));
}

// Gives the one of the row's three buttons that shows.
Obj ShowItem(const Obj &row, const MailData &mail)
{
	// A mail without an item type gets the Check group, a material its own group and any other
	// type the Item group. A "Crew" mail thus shows Group_Item and hides the other two.
	const std::string shown = mail.ItemType.empty() ? "Check" : mail.ItemType == "Material" ? "Material" : "Item";
	for(const std::string group : {"Check", "Material", "Item"})
		Show(row, "Image_BG/Group_" + group, group == shown);
	const Obj group = row->Find("Image_BG/Group_" + shown);
	if(shown == "Material")
		ShowGoods(group, {mail.ItemIndex, mail.ItemCount});
	if(shown == "Item") {
		// A type that kItemKinds lacks still gets its row, with the Mail icon and with type and
		// name left blank.
		const ItemKind *kind = KindOf(kItemKinds, mail.ItemType);
		SetPicture(group, "Image_Icon", "ui_general", kind ? kind->icon : "Mail");
		SetText(group, "Text_Type", kind ? LocalizationText(kind->label) : "");
		SetText(group, "Text_Name", kind ? kind->name(mail.ItemIndex) : "");
	}
	return group;
}

void ShowTimeLeft(const Obj &row, const MailData &mail)
{
	const DateTime now = World::Get().Clock.UtcNow();
	// A zero LimitTime stands for no deadline and shows a dash instead of a countdown.
	SetText(row, "Image_TopBG/Text_RemainTime", mail.LimitTime.IsZero() ? "-" : CounterClock(mail.LimitTime.SecondsSince(now)));
	Show(row, "Image_Expired", IsExpired(mail, now));
}

void ShowTimesLeft()
{
	const Handle<RecyclingList> list = Lobby().RT_Mail->Find<RecyclingList>("Image_Popup/ScrollView");
	const Records<MailData> &mails = Player().MailDataList;
	// Mails without a deadline are passed over, since their dash doesn't change with time. A place
	// for which the list gives no cell is skipped too; MailFrameSetting writes the time when its
	// row is drawn.
	for(int place = 0; place < std::ssize(mails); place++)
		if(const Obj row = mails[size_t(place)]->LimitTime.IsZero() ? nullptr : list->GetCell(place))
			ShowTimeLeft(row, *mails[size_t(place)]);
}

void RedrawOpenMailbox()
{
	if(Screen<MailBox>() && IsWindowOpen("Mail"))
		Screen<MailBox>()->MailRefresh();
}

// Nothing refers to these objects by name: constructing them is what hooks the window up.
const FacilityScreen s_Screen("Mail", {.start = [] { Screen<MailBox>()->Mail_Start(); }});
const BackRow s_Back(0, "Mail", {.closes = "Popup_Mail"});
const WindowClock s_Clock("Mail", ShowTimesLeft);
const TrueRecordsView s_TrueRecords(RedrawOpenMailbox);

} // namespace

void MailBox::Mail_Start()
{
	PlaySound();
	Lobby().OpenPopup("Mail", Lobby().RT_Mail);
	MailRefresh();
}

void MailBox::MailRefresh()
{
	const Obj window = Lobby().RT_Mail->Find("Image_Popup");
	const Records<MailData> &mails = Player().MailDataList;
	SetText(window, "Image_TopBG/Text_Count", Format(mails.size(), "n0"));
	Show(window, "Text_Empty", mails.empty());
	Show(window, "ScrollView", !mails.empty());
	ShowRecords(
	        window->Find("ScrollView"), mails, [this](Obj row, const MailData &mail) { MailFrameSetting(row, mail); },
	        [](const Ref<MailData> &) {});
}

void MailBox::MailFrameSetting(Obj Frame, const MailData &mailData)
{
	SetText(Frame, "Image_TopBG/Text_Date", mailData.InitDate.Format("yyyy-MM-dd HH:mm") + " (UTC)");
	ShowTimeLeft(Frame, mailData);
	ShowWords(Frame, mailData);
	// ShowItem gives the one group that shows, so the tap is tied to that button. The mail's
	// address is kept for comparison only and never read through, because the mail may no longer
	// exist when the tap comes.
	OnTap(ShowItem(Frame, mailData), "", [this, Frame, shown = &mailData] {
		// An answer may have changed the list beneath the open mailbox.
		const Records<MailData> &mails = Player().MailDataList;
		// The place is checked against the size before it is used as an index. If the row at place
		// 2 is tapped after the list has shrunk to two mails, 2 < 2 fails and the list is redrawn
		// instead of a mail being collected.
		const size_t place = size_t(NumberOf(Frame));
		if(place < mails.size() && mails[place].get() == shown)
			MailClick(Frame);
		else
			MailRefresh();
	});
}

// A material is credited here, any other item comes with the back end's answer; a notice just goes.
void MailBox::MailClick(Obj Target)
{
	Manager_Playfab &player = *Manager_Playfab::Instance();
	// While a back-end function is under way the tap is dropped, so no second collection is
	// started on top of it.
	if(!player.CurFunctionName.empty())
		return;
	const int slot = NumberOf(Target);
	// The same moment goes into the rule, the choice of the warning and the write, so they can't
	// disagree about a mail that expires just now.
	const DateTime now = WriteTime();
	// A reference of its own keeps the mail alive for the lines below, even when CollectMail takes
	// it out of the list.
	const Ref<MailData> mail = player.MailDataList.at(size_t(slot));
	if(!CollectMail(slot, now)) {
		// On a refusal expiry is named first, then the full notice of the item's kind, then the
		// general one for types without a kind.
		const ItemKind *kind = KindOf(kItemKinds, mail->ItemType);
		return Toast(IsExpired(*mail, now) ? "UI_Menu_Mail_Expired" : kind ? kind->full : "UI_Menu_Mail_Full_Notice");
	}

	WriteValues values{{"Slot", slot},
	                   {"EndTime", now},
	                   {"ItemType", mail->ItemType},
	                   {"ItemIndex", mail->ItemIndex},
	                   {"ItemCount", mail->ItemCount}};
	// A material can wait for the next batch, as the player has it already. Other items go out at
	// once, because they only arrive with the answer.
	if(mail->ItemType == "Material") {
		PlaySound("SFX_Acquired");
		MaterialResultSetting({mail->ItemIndex}, {mail->ItemCount});
		ReportGain("Mail", {{mail->ItemIndex, mail->ItemCount}});
		QueueWrite(kMailWrite, values);
	} else if(!mail->ItemType.empty()) {
		PlaySound();
		values.emplace_back("RefreshTarget", "DockyardDaily");
		SendAtOnce(kMailWrite, values);
	}
	// The dot and the rows are drawn from the changed list. The places of later mails may have
	// moved, and a row that kept its old mail would fail the comparison in its tap handler.
	ShowMailDot();
	MailRefresh();
}
