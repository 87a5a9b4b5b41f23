// A mail of every kind waits for her, and her quests are half done.

#include "core/records/goods.h"
#include "rules/mail.h"
#include "rules/quests.h"
#include "specs/equipment_spec.h"
#include "tools/tables/captain/captain.h"

namespace {

// Every mail is sent five hours before her first sign-in. The order matters, because two of them
// are changed after sending through mails.front(), which has to be the mail sent just before.
void FillMailbox(Captain &captain)
{
	const MailCover gift{"", "UI_Menu_Mail_GetReward", "UI_Menu_Mail_Description_03", ""};
	const DateTime sent = captain.Now.AddHours(-5);
	Records<MailData> &mails = captain.Player.MailDataList;
	SendMail(gift, "Carrier", "Carrier_jp_Akagi", 1, sent);
	SendMail(gift, "Warship", "Cruiser_jp_Mogami", 1, sent);
	SendMail(gift, "Crew", Tables().CrewStatusList.front()->Index, 1, sent);
	SendMail(gift, "Equipment", "MainGun_003", 1, sent);
	// This raises the gun's grade; another SendMail in between would give it to the wrong mail.
	mails.front()->ItemGrade = 3;
	SendMail({"Package", "Store_Name_Stone", "Store_Description", "Package_Stone_01"}, "Material", kStone, 500, sent);
	SendMail({"Event", "Event_Harvest_Name", "Event_Harvest_Description", ""}, "Material", kGold, 3000, sent);
	mails.front()->LimitTime = captain.Now.AddDays(3);
	SendMail({"Notice", "UI_Menu_Mail_Welcome", "", "Kelvarin"}, "", "", 0, sent);
}

void BeginQuests(Captain &captain)
{
	for(const char *board : {"Daily", "Weekly"}) {
		int turn = 0;
		for(const Ref<QuestStatus> &quest : QuestsOf(board)) {
			// A goal of 10 gives 10, 5 and 0 in turn. Halves are rounded down, so a goal of 1
			// gives 1, 0 and 0.
			const int done = quest->Value * (2 - turn++ % 3) / 2; // all of it, half, nothing
			// The quest keeps the counter's value at its start. With the counter at 40 and 5 done
			// it is 35; it may fall below zero when the counter is still small.
			captain.Player.QuestDataList.push_back(std::make_shared<QuestData>(
			        QuestData{quest->Index, board, quest->Condition, captain.Player.AnalyticsStatus[quest->Condition] - done}));
		}
	}
}

const CaptainAddition mailbox(FillMailbox), quests(BeginQuests);

} // namespace
