/*
 * Sorts the listed asset packs into those on the phone, whose bundles go straight to
 * Manager_BundleData, and those in m_Missing, which one routine then downloads in order. Control
 * passes from AssetBundleStart to AssetbundleDownloadCheck and, if something is missing, to
 * OnDemandAssetPackDownload, which first waits for AskSizes. The routines wait on flags that are
 * set from outside them: isUISetting, isDownloadStart and m_IsRetry. Both ways end by setting
 * isAllBundleLoaded.
 */
#include "core/kit/manager_pad.h"

#include "core/kit/manager_bundle_data.h"
#include "core/texts/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/listeners.h"
#include "engine/ui/text.h"
#include "services/analytics.h"

COMPONENT(Manager_Pad, UITransform, ondemandAssetPackNameList)
HANDLERS(Manager_Pad, DownloadStart, DownloadRetry, ErrorQuit)

namespace {

constexpr float kMegabyte = 1 << 20;
constexpr float kSpinSeconds = 0.1f, kSpinDegrees = 30;
constexpr float kLookForRoomSeconds = 2; // after a full storage

} // namespace

// --- AssetPack

void AssetPack::AskSize()
{
	IsSizeFailed = false;
	// The captured pointer keeps the pack alive until the answer comes; it needs a pack that is
	// owned by a shared_ptr.
	AskPackSize(Name, [self = shared_from_this()](int64_t bytes) {
		// A negative count means failure: -1 leaves SizeBytes at 0 and sets IsSizeFailed.
		self->IsSizeValid = bytes >= 0;
		self->IsSizeFailed = bytes < 0;
		self->SizeBytes = std::max<int64_t>(bytes, 0);
		if(self->IsSizeFailed)
			Log("No size for asset pack " + self->Name);
	});
}

bool AssetPack::IsDownloaded() { return m_Request ? m_Request->IsDone() : IsPackDownloaded(Name); }

void AssetPack::StartDownload()
{
	// The download loop calls this on each pass, so an existing request is kept until GiveUp or
	// FinishBundleDownload drops it.
	if(!m_Request)
		m_Request = RetrievePack(Name);
}

std::string AssetPack::FinishBundleDownload()
{
	std::string bundle = m_Request ? m_Request->GetBundle() : "";
	m_Request = nullptr;
	return bundle;
}

void AssetPack::RequestMobileData()
{
	// While the status is WaitingForWifi this is called each frame; the flag keeps one question
	// open at a time. After a refusal the next frame asks again.
	if(IsConfirmationActive)
		return;
	IsConfirmationActive = true;
	IsMobileDataApproved = false;
	AskForMobileData([self = shared_from_this()](ConfirmationResult result) {
		self->IsConfirmationActive = false;
		self->IsMobileDataApproved = result == ConfirmationResult::Accepted;
	});
}

// --- Manager_Pad

void Manager_Pad::OnCreated() { Register(Lives::ThroughScenes); }

void Manager_Pad::AssetBundleStart()
{
	if(!AssetPackList.empty())
		return; // the title again, after a sign-out
	for(const std::string &name : ondemandAssetPackNameList) {
		if(name.empty())
			continue;
		auto pack = std::make_shared<AssetPack>();
		pack->Name = name;
		// Asked for every named pack before it is known which are missing, so answers can come in
		// while the check runs.
		pack->AskSize();
		AssetPackList.push_back(pack);
	}
	StartRoutine(AssetbundleDownloadCheck());
}

Routine Manager_Pad::AssetbundleDownloadCheck()
{
	for(size_t i = 0; i < AssetPackList.size(); ++i) {
		Ref<AssetPack> pack = AssetPackList[i];
		if(!pack->IsDownloaded()) {
			m_Missing.push_back(pack);
			continue;
		}
		// Kept apart from the pack's own m_Request, so that a pack that fails here starts with a
		// fresh request in the download loop.
		std::shared_ptr<PackRequest> request = RetrievePack(pack->Name);
		co_await Until([&request] { return request->IsDone(); });
		if(request->GetError() != AssetDeliveryErrorCode::NoError) {
			m_Missing.push_back(pack);
			continue;
		}
		Log("Complete Bundle Name : " + pack->Name);
		Manager_BundleData::Instance()->LoadAssetBundle(request->GetBundle());
		CompleteAssetPackList.push_back(pack->Name);
	}
	if(m_Missing.empty())
		isAllBundleLoaded = true;
	else
		StartRoutine(OnDemandAssetPackDownload());
}

Routine Manager_Pad::AskSizes()
{
	for(;;) {
		co_await Until([this] {
			return std::all_of(m_Missing.begin(), m_Missing.end(),
			                   [](const Ref<AssetPack> &pack) { return pack->IsSizeValid || pack->IsSizeFailed; });
		});
		// One failed size brings up the retry question; afterwards just the packs without a size
		// are asked again.
		bool isComplete = true;
		for(const Ref<AssetPack> &pack : m_Missing)
			isComplete &= pack->IsSizeValid;
		if(isComplete)
			co_return;
		co_await Until([this] { return isUISetting; });
		co_await WaitForRetry("Start_Download_Warning_Failed");
		for(const Ref<AssetPack> &pack : m_Missing)
			if(!pack->IsSizeValid)
				pack->AskSize();
	}
}

Routine Manager_Pad::OnDemandAssetPackDownload()
{
	LogAnalytics("AAB_PopUp_Open");
	co_await AskSizes();
	int64_t total = 0;
	for(const Ref<AssetPack> &pack : m_Missing)
		total += pack->SizeBytes;

	// AskSizes waits for this only if a size failed, so it is needed here too.
	co_await Until([this] { return isUISetting; });
	const std::string count = " / " + std::to_string(m_Missing.size());
	ShowPopup(true);
	SetText("Group_Popup/Description", LocalizationText_Local("Start_Download_Description"));
	// The sum is shown in units of 1048576 bytes: 157286400 reads 150.
	SetText("Group_Popup/Text_Size/Text_Value",
	        LocalizationText_Local("Start_Download_SizeValue", Format(float(total) / kMegabyte, "0.##")));
	SetText("Group_Popup/Text_DownloadCount", "0" + count);
	co_await Until([this] { return isDownloadStart; });

	LogAnalytics("AAB_PopUp_StartDownload");
	SetText("Group_Popup/Description", LocalizationText_Local("Start_Download_State_Downloading"));
	UITransform->Find("Group_Popup/Group_Download/Image_Active")->SetActive(false);
	UITransform->Find("Group_Popup/Image_Progress")->SetActive(true);
	ShowProgress(0);
	Obj spinner = UITransform->Find("Group_Popup/Image_Circle");
	spinner->SetActive(true);
	float spin = kSpinSeconds;
	// current moves on once a pack is loaded. The wait for the next frame sits in the loop header,
	// so that continue passes through it as well.
	for(size_t current = 0; current < m_Missing.size(); co_await NextFrame()) {
		spin -= World::Get().Clock.RealDelta();
		if(spin <= 0) {
			spin = kSpinSeconds;
			spinner->SetLocalEuler(spinner->GetLocalEuler() - Vec3(0, 0, kSpinDegrees));
		}
		AssetPack &pack = *m_Missing[current];
		pack.StartDownload();
		if(pack.GetError() != AssetDeliveryErrorCode::NoError) {
			if(pack.GetError() == AssetDeliveryErrorCode::InsufficientStorage) {
				// A phone that is left keeps the game: whoever makes room and comes back finds it going on.
				PADErrorPopup(LocalizationText_Local("Start_Download_Warning_FreeSpace"), false);
				co_await RealSeconds(kLookForRoomSeconds);
			} else
				co_await WaitForRetry("Start_Download_Warning_Failed");
			// Without this, StartDownload would keep the failed request and its error would come
			// back on each pass.
			pack.GiveUp();
			continue;
		}
		UITransform->Find("Group_ErrorPopup")->SetActive(false);
		switch(pack.GetStatus()) {
		case AssetDeliveryStatus::WaitingForWifi:
			if(!pack.IsMobileDataApproved)
				pack.RequestMobileData();
			break;
		case AssetDeliveryStatus::Pending:
			SetText("Group_Popup/Text_DownloadCount", std::to_string(current + 1) + count);
			break;
		case AssetDeliveryStatus::Retrieving:
			// Each pack counts as an equal share, whatever its size: half of the second of four
			// gives (1 + 0.5) / 4 = 0.375.
			ShowProgress((float(current) + pack.GetProgress()) / float(m_Missing.size()));
			break;
		case AssetDeliveryStatus::Loaded:
			Manager_BundleData::Instance()->LoadAssetBundle(pack.FinishBundleDownload());
			++current;
			break;
		default:
			break;
		}
	}
	ShowPopup(false);
	isAllBundleLoaded = true;
	LogAnalytics("AAB_PopUp_Complete");
}

void Manager_Pad::ShowPopup(bool shown)
{
	Handle<CanvasGroup> group = UITransform->Get<CanvasGroup>();
	group->SetAlpha(shown ? 1 : 0);
	group->SetReceivesTouches(shown);
}

void Manager_Pad::SetText(const char *path, const std::string &text) { UITransform->Find(path)->Get<Text>()->SetText(text); }

void Manager_Pad::ShowProgress(float part)
{
	// Rounded to hundredths of a percent, and bar and text both use the result: 0.33333 becomes
	// 3333, then 33.33.
	float percent = float(RoundToInt(part * 10000)) * 0.01f;
	UITransform->Find("Group_Popup/Image_Progress/Image_FG")->Get<Image>()->SetFill(percent * 0.01f);
	SetText("Group_Popup/Image_Progress/Text_Progress", Format(percent, "0.##") + "%");
}

void Manager_Pad::PADErrorPopup(const std::string &Error, bool canRetry)
{
	// The error box lies inside the popup, which may still be hidden when a size fails.
	ShowPopup(true);
	SetText("Group_ErrorPopup/Group_Popup/Title", Error);
	UITransform->Find("Group_ErrorPopup/Group_Popup/Buttons/Button_Retry")->SetActive(canRetry);
	UITransform->Find("Group_ErrorPopup")->SetActive(true);
}

// A lost connection is no reason to wait for ever: the player decides whether to go on.
Routine Manager_Pad::WaitForRetry(const char *message)
{
	// Cleared first, so that an earlier press does not answer this question.
	m_IsRetry = false;
	PADErrorPopup(LocalizationText_Local(message), true);
	co_await Until([this] { return m_IsRetry; });
	UITransform->Find("Group_ErrorPopup")->SetActive(false);
}

void Manager_Pad::DownloadStart() { isDownloadStart = true; }
void Manager_Pad::DownloadRetry() { m_IsRetry = true; }
void Manager_Pad::ErrorQuit() { CallHandlers("Manager_UI_Loading.QuitControl", GetObject()); }
