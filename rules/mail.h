#pragma once
// The mailbox, through which most rewards and all that the store sells arrive. Works on the records in force.

#include "rules/writes.h"

constexpr WriteKind kMailWrite{"Mail"}; // "Slot", "EndTime", "ItemType", "ItemIndex", "ItemCount"

// What a reward's mail says beside its item.
struct MailCover {
	std::string Type, Name, Description, Receipt;
};
// To the front of the mailbox, where it waits without end.
void SendMail(const MailCover &cover, const std::string &itemType, const std::string &itemIndex, int count, DateTime utcNow);

bool IsExpired(const MailData &mail, DateTime utcNow);
// Whether the store or the quarters that its item goes to can take more.
bool HasRoomFor(const MailData &mail);

// Where a mail that the device has collected lies here: at `slot` when the mail there fits, else it is the first that
// does. The two lists part when a notice is dismissed or the back end adds mail. -1 when none fits.
int FindMail(int slot, std::string_view itemType, std::string_view itemIndex, int count, DateTime utcNow);
// Takes it out of the mailbox and credits a material; ships, parts and crews are the back end's to make.
// Empty, and nothing changes, when it has expired or there is no room.
Ref<MailData> CollectMail(int slot, DateTime utcNow);
