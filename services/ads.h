#pragma once
// Rewarded ads: one is loaded, shown, pays its reward and is closed. There is no ad network
// behind this stand-in: an ad loads at once and pays after a moment. The switch "ads" makes
// them fail: "off" (nothing loads), "unshown" (fails to show), "unpaid" (closed without reward).

#include <functional>
#include <memory>
#include <string>

class RewardedAd : public std::enable_shared_from_this<RewardedAd> {
public:
	// The unit names the slot; its reward type and amount are kept by the ad network.
	explicit RewardedAd(std::string unitId) : m_UnitId(std::move(unitId)) {}

	std::function<void()> OnLoaded, OnOpening, OnClosed;
	std::function<void(const std::string &reason)> OnFailedToLoad, OnFailedToShow;
	std::function<void(const std::string &type, double amount)> OnEarnedReward;

	void Load();
	bool IsLoaded() const { return m_Loaded; }
	void Show(); // nothing happens unless it is loaded

private:
	std::string m_UnitId;
	bool m_Loaded = false;
};
