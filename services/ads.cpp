/*
 * Plays the course of a rewarded ad with timers instead of a network. Load decides whether an ad
 * is there, and Show uses it up and raises the events for opening, reward and closing. The timers
 * hold the ad through shared_from_this, so it must be owned by a shared_ptr before either is
 * called.
 */
#include "services/ads.h"

#include <cstdlib>
#include <utility>

#include "services/later.h"
#include "services/network.h"
#include "services/switches.h"

namespace {

constexpr double kLoadSeconds = 0.2, kShowSeconds = 2;

std::string s_Setting = "on";
const ServiceSwitch ads("ads", [](std::string_view setting) {
	if(setting != "on" && setting != "off" && setting != "unshown" && setting != "unpaid")
		return false;
	s_Setting = setting;
	return true;
});

// What the network pays for a unit: "Recruit/4" pays 4 of the type "Recruit".
struct Reward {
	std::string type;
	double amount;
};
Reward RewardOf(const std::string &unitId)
{
	size_t slash = unitId.find('/');
	// Without a slash the whole name is the type, and the amount is 1.
	if(slash == std::string::npos)
		return {unitId, 1};
	return {unitId.substr(0, slash), std::atof(unitId.c_str() + slash + 1)};
}

template<class Event, class... Args>
void Raise(const Event &event, const Args &...args)
{
	if(event)
		event(args...);
}

} // namespace

void RewardedAd::Load()
{
	Later(kLoadSeconds, [self = shared_from_this()] {
		self->m_Loaded = s_Setting != "off" && IsOnline();
		if(self->m_Loaded)
			Raise(self->OnLoaded);
		else
			Raise(self->OnFailedToLoad, std::string("no ad available"));
	});
}

void RewardedAd::Show()
{
	// Clears the flag at once, so a second Show needs another Load.
	if(!std::exchange(m_Loaded, false))
		return;
	if(s_Setting == "unshown") {
		Later(0, [self = shared_from_this()] { Raise(self->OnFailedToShow, std::string("nothing to show")); });
		return;
	}
	Later(0, [self = shared_from_this()] { Raise(self->OnOpening); });
	Later(kShowSeconds, [self = shared_from_this()] {
		// The setting is read when the reward falls due, not when the ad opens.
		if(s_Setting == "unpaid")
			return;
		Reward reward = RewardOf(self->m_UnitId);
		Raise(self->OnEarnedReward, reward.type, reward.amount);
	});
	Later(kShowSeconds, [self = shared_from_this()] { Raise(self->OnClosed); });
}
