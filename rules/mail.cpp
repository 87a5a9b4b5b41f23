/*
 * Keeps the player's mailbox as a list with the newest mail in front. Since each new mail moves
 * the others back by one, a slot number can go stale, and FindMail finds the mail again by its
 * content before CollectMail takes it by slot.
 */
#include "rules/mail.h"

#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "rules/resources.h"

void SendMail(const MailCover &cover, const std::string &itemType, const std::string &itemIndex, int count, DateTime utcNow)
{
	constexpr int kGrade = 5;
	const MailData mail{utcNow, cover.Type, cover.Name, cover.Description, itemType, itemIndex, kGrade, count, {}, cover.Receipt};
	Records<MailData> &mails = Player().MailDataList;
	mails.insert(mails.begin(), std::make_shared<MailData>(mail));
}

// A zero limit means no end, which is what SendMail sets. A mail is expired from the very moment
// of its limit.
bool IsExpired(const MailData &mail, DateTime utcNow) { return !mail.LimitTime.IsZero() && mail.LimitTime <= utcNow; }

bool HasRoomFor(const MailData &mail)
{
	const PlayerRecords &player = Player();
	// Any free room is enough; the mail's count is not weighed against it.
	if(mail.ItemType == "Material")
		return ResourceCount(mail.ItemIndex) < StorageCap(mail.ItemIndex);
	if(mail.ItemType == "Warship")
		return std::ssize(player.ShipList) < player.PlayerData.ShipInventory;
	if(mail.ItemType == "Equipment")
		return std::ssize(player.PartList) < player.PlayerData.PartInventory;
	if(mail.ItemType == "Crew")
		return std::ssize(player.CrewList) < player.PlayerData.CrewInventory;
	return true;
}

int FindMail(int slot, std::string_view itemType, std::string_view itemIndex, int count, DateTime utcNow)
{
	const Records<MailData> &mails = Player().MailDataList;
	auto fits = [&](const Ref<MailData> &mail) {
		return mail && mail->ItemType == itemType && mail->ItemIndex == itemIndex && mail->ItemCount == count &&
		       !IsExpired(*mail, utcNow);
	};
	// The cast turns a negative slot into a huge number, so one comparison rejects both ends.
	if(size_t(slot) < mails.size() && fits(mails[size_t(slot)]))
		return slot;
	const auto first = std::ranges::find_if(mails, fits);
	return first == mails.end() ? -1 : int(first - mails.begin());
}

Ref<MailData> CollectMail(int slot, DateTime utcNow)
{
	Records<MailData> &mails = Player().MailDataList;
	// Copied, so that the mail outlives its removal from the list and can be returned.
	const Ref<MailData> mail = size_t(slot) < mails.size() ? mails[size_t(slot)] : nullptr;
	if(!mail || IsExpired(*mail, utcNow) || !HasRoomFor(*mail))
		return nullptr;
	if(mail->ItemType == "Material")
		ChangeResource(ResourceStack(mail->ItemIndex), mail->ItemCount, false, utcNow);
	mails.erase(mails.begin() + slot);
	return mail;
}
