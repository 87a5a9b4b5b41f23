#pragma once
// Rewarded ads, one slot for each feature that offers a reward for watching. A slot belongs
// to its feature, which registers it in a file of its own:
//
//     const AdSlot recruit{"Recruit", 4, "AcademyAdsView", &IsAcademyOpen, &GrantRecruit};

#include "core/kit/singleton.h"
#include "services/ads.h"

struct AdSlot {
	const char *Name;                          // also the reward type that the ad network reports
	double AmountWithoutAd;                    // for players whose ad-skip item runs
	const char *Counter;                       // of the player's statistics
	bool (*IsOpen)(const std::string &window); // whether the open window is this slot's
	void (*Grant)(double amount);              // what changes here, and the write that grants the rest

	AdSlot(const char *name, double amountWithoutAd, const char *counter, bool (*isOpen)(const std::string &),
	       void (*grant)(double));
	static const std::vector<const AdSlot *> &All();
};

class Manager_Ad : public Orvendale::Singleton<Manager_Ad> {
public:
	bool isAds = false; // an ad was started and neither paid nor closed yet
	std::string CurrentAdsType;

	void OnFirstRun() override;
	void RewardAdRefresh(const std::string &AdsType); // loads a fresh ad
	void StartAd(const std::string &Type);
	bool isAdsReady(const std::string &) const { return true; }
	void AdsReward(const std::string &type, double count);
	void SKipAds(); // the reward of the open window's slot, without an ad

private:
	struct Loaded {
		std::shared_ptr<RewardedAd> Ad;
		bool Failed = false;
	};
	static const AdSlot *Find(std::string_view name);
	void SetShowing(bool showing);
	void Grant(const AdSlot &slot, double amount);

	OrderedMap<Loaded> m_Ads; // by slot
	std::string m_Viewer;     // the id of who watches
};
