/*
 * Imitates pack downloads by the clock. Nothing runs in the background: a request moves on only
 * when its status, error or end is asked for, and then catches up on the time since the last look.
 * All requests share one store, which holds the setting, the finished packs and the consent to
 * mobile data.
 */
#include "services/asset_packs.h"

#include <algorithm>
#include <set>

#include "engine/core/world.h"
#include "services/later.h"
#include "services/network.h"
#include "services/switches.h"

namespace {

constexpr double kAskSeconds = 0.2, kAnswerSeconds = 1, kPrepareSeconds = 0.1, kBytesASecond = 30e6;

struct Store {
	std::string setting = "on";
	std::set<std::string> downloaded;
	bool mobileData = false; // the player agreed to it

	bool WaitsForWifi() const { return (setting == "wifi" || setting == "denied") && !mobileData; }
};
Store s_Store;

const ServiceSwitch packs("packs", [](std::string_view setting) {
	const std::string_view known[] = {"on", "missing", "wifi", "denied", "full", "broken"};
	if(std::find(std::begin(known), std::end(known), setting) == std::end(known))
		return false;
	// Also forgets downloads and consent; the other settings keep both.
	if(setting == "on")
		s_Store = {};
	s_Store.setting = setting;
	return true;
});

// From 8 to 32 MB, always the same for a pack.
int64_t SizeOf(const std::string &pack)
{
	unsigned sum = 0;
	// The unsigned sum may wrap without harm. A pack named "a" has the sum 97, and 97 % 25 = 22
	// makes 30 MB.
	for(char c : pack)
		sum = sum * 31 + (unsigned char)c;
	return (8 + sum % 25) * int64_t(1 << 20);
}

double Now() { return engine::World::Get().Clock.RealTime(); }

} // namespace

PackRequest::PackRequest(std::string pack) : m_Pack(std::move(pack)), m_Seen(Now()) {}

void PackRequest::Advance()
{
	double passed = Now() - m_Seen;
	// Moved on even while waiting, so that time without Wi-Fi is never credited as transfer later.
	m_Seen += passed;
	// Both ends are final; after a failure it takes a new request to try again.
	if(m_Status == AssetDeliveryStatus::Loaded || m_Status == AssetDeliveryStatus::Failed)
		return;
	if(IsPackDownloaded(m_Pack)) {
		m_Received += passed;
		m_Status = m_Received < kPrepareSeconds ? AssetDeliveryStatus::Loading : AssetDeliveryStatus::Loaded;
		return;
	}
	if(s_Store.setting == "full" || s_Store.setting == "broken" || !IsOnline()) {
		m_Error = s_Store.setting == "full" ? AssetDeliveryErrorCode::InsufficientStorage : AssetDeliveryErrorCode::NetworkError;
		m_Status = AssetDeliveryStatus::Failed;
		return;
	}
	if(s_Store.WaitsForWifi()) {
		m_Status = AssetDeliveryStatus::WaitingForWifi;
		return;
	}
	// A pack of 30 MB takes about 1.05 seconds after the 0.1 of preparation.
	m_Received += passed;
	m_Status = m_Received < kPrepareSeconds ? AssetDeliveryStatus::Pending : AssetDeliveryStatus::Retrieving;
	if(GetProgress() >= 1) {
		s_Store.downloaded.insert(m_Pack);
		m_Status = AssetDeliveryStatus::Loaded;
	}
}

AssetDeliveryStatus PackRequest::GetStatus()
{
	Advance();
	return m_Status;
}

AssetDeliveryErrorCode PackRequest::GetError()
{
	Advance();
	return m_Error;
}

float PackRequest::GetProgress()
{
	// Doesn't advance the request, as Advance itself calls it; the value is that of the last look.
	// During preparation the difference is negative and is clamped to 0.
	return float(std::clamp((m_Received - kPrepareSeconds) * kBytesASecond / double(SizeOf(m_Pack)), 0., 1.));
}

bool PackRequest::IsDone()
{
	Advance();
	return m_Status == AssetDeliveryStatus::Loaded || m_Status == AssetDeliveryStatus::Failed;
}

bool IsPackDownloaded(const std::string &pack) { return s_Store.setting == "on" || s_Store.downloaded.contains(pack); }

std::shared_ptr<PackRequest> RetrievePack(const std::string &pack) { return std::make_shared<PackRequest>(pack); }

void AskPackSize(const std::string &pack, std::function<void(int64_t)> answer)
{
	// Setting and connection are judged when the answer is due.
	Later(kAskSeconds, [=] { answer(s_Store.setting == "broken" || !IsOnline() ? -1 : SizeOf(pack)); });
}

void AskForMobileData(std::function<void(ConfirmationResult)> answer)
{
	Later(kAnswerSeconds, [=] {
		// Consent lets waiting requests go on at their next look.
		s_Store.mobileData = s_Store.setting != "denied";
		answer(s_Store.mobileData ? ConfirmationResult::Accepted : ConfirmationResult::Denied);
	});
}
