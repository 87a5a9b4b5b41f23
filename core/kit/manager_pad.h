#pragma once
// Fetches the asset packs that a phone lacks, before the title screen signs in. Packs that
// are there are handed to Manager_BundleData at once; for the others a popup tells the
// size, waits for the player and downloads one after the other.
//
// The popup's layout is content/scenes/opening/cards/manager_pad.xml.

#include "core/kit/singleton.h"
#include "core/records/common.h"
#include "services/asset_packs.h"

// One pack and what the store knows of it. It holds one asset bundle of the same name.
class AssetPack : public std::enable_shared_from_this<AssetPack> {
public:
	std::string Name;
	int64_t SizeBytes = 0;
	bool IsSizeValid = false;
	bool IsSizeFailed = false;
	bool IsConfirmationActive = false;
	bool IsMobileDataApproved = false;

	void AskSize();
	bool IsDownloaded();
	void StartDownload(); // once
	AssetDeliveryStatus GetStatus() { return m_Request ? m_Request->GetStatus() : AssetDeliveryStatus::Pending; }
	AssetDeliveryErrorCode GetError() { return m_Request ? m_Request->GetError() : AssetDeliveryErrorCode::NoError; }
	float GetProgress() { return m_Request ? m_Request->GetProgress() : 0; }
	std::string FinishBundleDownload(); // the bundle's name
	void GiveUp() { m_Request = nullptr; }
	void RequestMobileData();

private:
	std::shared_ptr<PackRequest> m_Request;
};

class Manager_Pad : public Orvendale::Singleton<Manager_Pad> {
public:
	Obj UITransform;                // the popup
	bool isAllBundleLoaded = false; // the title screen waits for it
	bool isUISetting = false;       // the title screen is ready for the popup
	bool isDownloadStart = false;   // the player agreed
	std::vector<std::string> ondemandAssetPackNameList;
	std::vector<std::string> CompleteAssetPackList;
	Records<AssetPack> AssetPackList;

	void OnCreated() override;
	void AssetBundleStart();
	void DownloadStart();
	void DownloadRetry();
	void ErrorQuit();
	void PADErrorPopup(const std::string &Error, bool canRetry);

private:
	Routine AssetbundleDownloadCheck();
	Routine OnDemandAssetPackDownload();
	Routine AskSizes();
	Routine WaitForRetry(const char *message);
	void ShowPopup(bool shown);
	void SetText(const char *path, const std::string &text);
	void ShowProgress(float part);

	Records<AssetPack> m_Missing; // in the order in which they are downloaded
	bool m_IsRetry = false;
};
