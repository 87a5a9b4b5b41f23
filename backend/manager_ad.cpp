/*
 * Shows rewarded ads and pays out what they earn. Constructing an AdSlot enters it in a shared
 * list, from which the manager loads one ad per slot on its first run. StartAd shows a loaded ad
 * and remembers the viewer; the reward then passes through AdsReward to the slot's own grant
 * function. Closing or failing to show loads a replacement, while skipping pays the slot's fixed
 * amount through the same Grant.
 */
#include "backend/manager_ad.h"

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/manager_ui.h"

COMPONENT(Manager_Ad)

namespace {

std::vector<const AdSlot *> &Slots()
{
	// Created on first use, so a slot constructed during static initialization finds the list
	// ready. The list holds plain pointers, so slots must stay where they are.
	static std::vector<const AdSlot *> slots;
	return slots;
}

// The ad network knows a unit by this; it pays what the slot is worth.
std::string UnitId(const AdSlot &slot) { return std::string(slot.Name) + "/" + Format(slot.AmountWithoutAd); }

const BackClaim showing(0, [] { return Manager_Ad::Instance() && Manager_Ad::Instance()->isAds; });

} // namespace

AdSlot::AdSlot(const char *name, double amountWithoutAd, const char *counter, bool (*isOpen)(const std::string &),
               void (*grant)(double))
    : Name(name), AmountWithoutAd(amountWithoutAd), Counter(counter), IsOpen(isOpen), Grant(grant)
{
	Slots().push_back(this);
}

const std::vector<const AdSlot *> &AdSlot::All() { return Slots(); }

const AdSlot *Manager_Ad::Find(std::string_view name)
{
	for(const AdSlot *slot : AdSlot::All())
		if(slot->Name == name)
			return slot;
	return nullptr;
}

void Manager_Ad::OnFirstRun()
{
	if(!Register(Lives::ThroughScenes))
		return;
	for(const AdSlot *slot : AdSlot::All())
		RewardAdRefresh(slot->Name);
}

void Manager_Ad::RewardAdRefresh(const std::string &AdsType)
{
	const AdSlot *slot = Find(AdsType);
	if(!slot)
		return;
	auto ad = std::make_shared<RewardedAd>(UnitId(*slot));
	Handle<Manager_Ad> self = this;
	// A failed load is only marked; StartAd tries again when the player next asks, which avoids an
	// endless loop of loads.
	ad->OnFailedToLoad = [self, AdsType](const std::string &reason) {
		Log("Ads Load Fail!! " + reason);
		if(self)
			self->m_Ads[AdsType].Failed = true;
	};
	ad->OnFailedToShow = [self, AdsType](const std::string &reason) {
		Log("Ads Show Fail!! " + reason);
		if(self) {
			self->SetShowing(false);
			self->RewardAdRefresh(AdsType);
		}
	};
	ad->OnEarnedReward = [self](const std::string &type, double amount) {
		// Who left meanwhile gets nothing, nor does the next player.
		if(self && Manager_Playfab::Instance() && Player().m_PlayfabID == self->m_Viewer)
			self->AdsReward(type, amount);
	};
	ad->OnClosed = [self, AdsType] {
		if(self) {
			self->SetShowing(false);
			self->RewardAdRefresh(AdsType);
		}
	};
	// Stored before loading starts, so that a failure reported at once marks this entry. The fresh
	// entry also clears an earlier failure.
	m_Ads[AdsType] = {ad};
	ad->Load();
}

void Manager_Ad::StartAd(const std::string &Type)
{
	// This copy predates the refresh, so a failed ad is reloaded for a later request, not shown by
	// this one.
	const Loaded loaded = m_Ads.Get(Type);
	if(loaded.Failed)
		RewardAdRefresh(Type);
	if(!loaded.Ad || !loaded.Ad->IsLoaded())
		return;
	SetShowing(true);
	CurrentAdsType = Type;
	m_Viewer = Player().m_PlayfabID;
	loaded.Ad->Show();
}

// The reward finds the screen as the player left it.
void Manager_Ad::SetShowing(bool showing)
{
	// IsQuiet reads this flag, so stored records are not taken over during an ad.
	isAds = showing;
	if(Obj cover = GetObject().TryFind("Cover")) {
		SetText(cover, "Image_BG/Text", LocalizationText_Local("Start_Ad_Playing"));
		cover->SetActive(showing);
	}
}

void Manager_Ad::AdsReward(const std::string &type, double count)
{
	Log(type + " / " + Format(count));
	Manager_Playfab::Instance()->AnalyticsStatusAdd("AdsComplete", 1);
	// The type must equal a slot's name. An unknown one pays nothing, yet still counts as
	// completed.
	if(const AdSlot *slot = Find(type))
		Grant(*slot, count);
	SetShowing(false);
}

void Manager_Ad::SKipAds()
{
	Manager_Playfab::Instance()->AnalyticsStatusAdd("AdsComplete", 1);
	const std::string window = Manager_UI::Instance() ? Manager_UI::Instance()->CurrentWindow : "";
	// At most one slot pays: the first in order of registration that accepts the current window,
	// which is empty outside the lobby.
	for(const AdSlot *slot : AdSlot::All())
		if(slot->IsOpen(window))
			return Grant(*slot, slot->AmountWithoutAd);
}

void Manager_Ad::Grant(const AdSlot &slot, double amount)
{
	Manager_Playfab::Instance()->AnalyticsStatusAdd(slot.Counter, 1);
	slot.Grant(amount);
}
