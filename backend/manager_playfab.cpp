/*
 * Readies the back-end client when its object is created, then drives it step by step. Creation
 * applies the options, settles which ids this run goes by and reads the packaged stages; outside
 * the title scene it starts the sign-in last, once the ids stand. From then on a step first moves
 * the queue of cloud functions on, then refreshes the feedback on the screen.
 */
#include "backend/manager_playfab.h"

#include "core/records/stage_level.h"
#include "core/version.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/platform/platform.h"
#include "services/analytics.h"
#include "specs/stage_table.h"

COMPONENT(Manager_Playfab, m_ViewLog, m_LogOutput, m_AutoLogin, m_CustomLoginOnly, m_MaintenanceIdentity, m_OperatorIdentity,
          MaintenanceUUID, MaintenanceSignID, OperatorUUID, m_SignID, m_SignMail, m_AlarmPopupRT, m_ErrorPopupRT, m_TouchGuard,
          m_ProgressingRT, m_ConnectingRT, m_NetworkStatusErrorRT, m_UM_CautionGroup, m_UM_UpdateGroup,
          m_UM_UnderMaintenanceGroup, m_UM_UpdateVersion, m_UM_UnderMaintenanceSchedule, m_NetworkStatusLog, ClickCircle)
HANDLERS(Manager_Playfab, ErrorPopupClick, UM_Check, IsInputError, SignOut, SynergyRefresh, LimitChange, PermissionControlExample)
RECORD_ENUM(Manager_Playfab::FunctionStatus, Idle, Run, Other, Success, Error, Loop, LoopWait)

namespace {

constexpr const char *kAccount = "account";
constexpr const char *kDevelopmentTitle = "kelvarin-dev"; // what is done there is not reported

} // namespace

void Manager_Playfab::PlayAs(const std::string &account) { Preferences::Set(kAccount, account); }
std::string Manager_Playfab::PlayedLast() { return Preferences::GetText(kAccount); }

void Manager_Playfab::OnCreated()
{
	// When Register refuses, the rest of the set-up is skipped, so that object neither applies
	// options nor signs in.
	if(!Register(Lives::ThroughScenes))
		return;
	m_InForce = std::make_shared<RecordsInForce>(*this, *this);
	OptionData = ::OptionData(true);
	OptionData.GraphicRefresh();
	OptionData.VolumeRefresh();
	// In the title scene the title screen decides who signs in, and when.
	const bool atTitle = World::Get().ActiveScene().GetName().find("Opening") != std::string::npos;
	if(!atTitle && !PlayedLast().empty())
		m_SignID = PlayedLast();
	m_UUID = m_MaintenanceIdentity ? MaintenanceUUID : DeviceId();
	// Comes after the stored account and so overrides it. With both identity flags set, m_UUID
	// ends as OperatorUUID while m_SignID stays MaintenanceSignID.
	if(m_MaintenanceIdentity)
		m_SignID = MaintenanceSignID;
	if(m_OperatorIdentity)
		m_UUID = OperatorUUID;
	m_AppVersion = kGameVersion;
	MuteAnalytics(ServerLock(kDevelopmentTitle));
	ReadStages();
	if(!atTitle)
		SignIn();
}

void Manager_Playfab::ReadStages() { StageLevelStatusList = ReadPackagedStages(); }

void Manager_Playfab::OnStep()
{
	FunctionStackControl();
	ShowNetworkStatus();
	ShowProgress();
	ShowClick();
}
