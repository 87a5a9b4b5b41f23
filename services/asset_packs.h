#pragma once
// The store's delivery of asset packs: pictures and models that a phone fetches after the
// game is installed. Here everything is on the device already; a run can pretend otherwise:
//
//     service packs on         all packs are there
//     service packs missing    they have to be downloaded
//     service packs wifi       ... and without Wi-Fi the player is asked for mobile data first
//     service packs denied     ... which the player refuses
//     service packs full       the storage is full
//     service packs broken     downloads break off, and sizes are unknown

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

enum class AssetDeliveryStatus { Pending, Retrieving, Available, Loading, Loaded, Failed, WaitingForWifi };
enum class AssetDeliveryErrorCode {
	NoError,
	AppUnavailable,
	BundleUnavailable,
	NetworkError,
	AccessDenied,
	InsufficientStorage = 7,
	AssetBundleLoadingError,
	Canceled,
	InternalError,
	PlayStoreNotFound,
	NetworkUnrestricted,
	AppNotOwned
};
enum class ConfirmationResult { None, Accepted, Denied };

// One pack on its way. It goes on by itself; whoever waits looks at it every frame.
class PackRequest {
public:
	explicit PackRequest(std::string pack);
	AssetDeliveryStatus GetStatus();
	AssetDeliveryErrorCode GetError();
	float GetProgress(); // 0..1
	bool IsDone();       // delivered or failed
	const std::string &GetBundle() const { return m_Pack; }

private:
	void Advance();
	std::string m_Pack;
	double m_Seen;         // real time of the last look
	double m_Received = 0; // seconds of undisturbed transfer
	AssetDeliveryStatus m_Status = AssetDeliveryStatus::Pending;
	AssetDeliveryErrorCode m_Error = AssetDeliveryErrorCode::NoError;
};

bool IsPackDownloaded(const std::string &pack);
std::shared_ptr<PackRequest> RetrievePack(const std::string &pack);
// Answers later: the size in bytes, below 0 when it is not known.
void AskPackSize(const std::string &pack, std::function<void(int64_t bytes)> answer);
// Shows the store's own question whether mobile data may be used.
void AskForMobileData(std::function<void(ConfirmationResult result)> answer);
