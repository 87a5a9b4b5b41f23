#pragma once
// The game's one client of the back end, and the owner of everything a signed-in run knows:
// the game's tables, the player's records, the options, and what waits to be sent. It lives
// from the title screen to the sign-out, whose scene change destroys it, so that every
// sign-in starts from a fresh one.
//
// Whoever changes a record changes it here at once and queues a write (rules/writes.h);
// the back end hears of it in the next batch. Nobody reads a record before
// m_LoginSequenceComplete is set.
//
// Declared here once and written in one file a concern: cloud_queue, write_queue, answers, healing,
// sign_in, post_login, feedback, account, player_name, catalogue, analytics.

#include "core/kit/singleton.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/ui/text.h"
#include "rules/writes.h"
#include "services/backend_client.h"
#include "services/platform_accounts.h"

class TweenUI;
struct CustomExeCuteCloudScriptResult;
struct QueuedFunction;

class Manager_Playfab : public Orvendale::Singleton<Manager_Playfab>, public GameTables, public PlayerRecords {
public:
	enum class FunctionStatus { Idle, Run, Other, Success, Error, Loop, LoopWait };
	enum class AppVersionCheckType { None, Update, Maintenance, UnderMaintenance };

	// --- Settings; their values come with the title scene.
	bool m_ViewLog = false;        // developers' lines on the log and the title screen
	bool m_LogOutput = true;       // sign-in steps are told in m_LogText
	bool m_AutoLogin = true;       // the title screen signs in by itself
	bool m_CustomLoginOnly = true; // the custom id on every platform
	bool m_MaintenanceIdentity = false;
	bool m_OperatorIdentity = false;
	AppVersionCheckType Test_AppVersionCheck_Type = AppVersionCheckType::None;
	std::string MaintenanceUUID = "HarborWatchCode";
	std::string MaintenanceSignID = "DeckQA";
	std::string OperatorUUID = "FleetAdmin";

	// --- Who plays
	std::string m_LogText;
	std::string m_UUID;
	std::string m_AppVersion;
	std::string m_SignID = "WharfLanternPatrol7";
	std::string m_SignMail = "player@example.com";
	std::string m_LocalLogin; // "", "Google", "Local" or "Apple"; with "_Confirm" once accepted
	bool m_PlayerSettingComplete = false;
	bool isGoogleLinked = false;
	bool isFacebookLinked = false;
	bool m_GpgsInit = false;
	std::string AppleEmail;
	std::string Appleidentytoken;
	bool isAppleSignComplete = false;

	// --- How far the sign-in is. Whoever needs a flag looks at it once a frame.
	bool m_LoginProgressRefresh = false; // the title screen clears it and moves its bar
	bool m_LoginProgressReset = false;
	bool GetCatalogCheck = false;
	bool m_TitleDataComplete = false;
	bool m_OptionDataComplete = false;
	bool m_ConversionStart = false;
	bool m_ConversionStay = true;
	bool m_ConversionComplete = false;
	bool m_LoginSequenceComplete = false;
	float PlayTimeStart = 0; // real time at the last resume

	// --- Writes that wait: see write_queue.cpp
	std::vector<std::string> SendDataReturnStayList; // whose answer a screen waits for
	bool ImmediateSendData = false;
	bool isImmediatePresentation = true;
	bool isGamePause = false;

	// --- Keeping the records true: see healing.cpp
	std::vector<std::string> OwedCreditList;
	bool RecordsInDoubt = false; // they are taken whole from the store at the next quiet moment

	// --- Cloud functions: see cloud_queue.cpp
	Records<QueuedFunction> FunctionStack; // the first one runs
	// How calls with FailLoop ended, until their callers have seen it.
	std::vector<std::pair<std::string, FunctionStatus>> FunctionEndList;
	FunctionStatus CurFunctionStatus = FunctionStatus::Idle;
	int CurFunctionCallVersion = 1;
	std::string CurFunctionName;
	int CurFunctionRunStack = 0;
	int CurFunctionErrorStack = 0;
	int ServerRun = 0;
	bool serverProgressing = false;
	bool serverProgressSkip = false;

	// --- Answers: see answers.cpp
	int m_ErrorCode = 0;
	std::string m_ErrorDescription;
	bool isExecuteScriptSuccess = false;
	std::string CallFunction; // whose answer was handled last

	// --- Account services: see account.cpp
	std::vector<std::string> SynergyList;
	Obj RT_Synergy_Select;

	// --- Feedback: see feedback.cpp and popups.cpp. Objects that a scene leaves out are not shown.
	bool isCall = false;
	int isCallBackWait = 0;
	bool isViewOpening = false;
	bool isAlarm = false;
	bool m_ErrorPopupSetup = false;
	AppVersionCheckType m_UM_Type = AppVersionCheckType::None;
	Obj m_AlarmPopupRT, m_ErrorPopupRT, m_TouchGuard;
	Obj m_ProgressingRT, m_ConnectingRT, m_NetworkStatusErrorRT;
	Handle<CanvasGroup> m_UM_CautionGroup, m_UM_UpdateGroup, m_UM_UnderMaintenanceGroup;
	Handle<Text> m_UM_UpdateVersion, m_UM_UnderMaintenanceSchedule, m_NetworkStatusLog;
	Handle<Image> ClickCircle;

	// Whom this device signs in by custom id from now on: a sample account by its name, or any other id. Nobody
	// named is the guest.
	static void PlayAs(const std::string &account);
	static std::string PlayedLast();

	void OnCreated() override;
	void OnStep() override;
	void OnApplicationPause(bool paused) override;
	void OnApplicationQuit() override;

	// --- Sign-in and sign-out
	void SignIn();
	void SignOut();
	void GpgsInit();
	void GpgsSignIn();
	void GpgsSignOut();
	void AppleSignin();
	Routine AppleQuickLogin(); // with the credential that the phone keeps, if it still holds
	void PlayfabSignIn();      // the custom id, or the Google account
	void LocalLogin();         // the device
	void GoogleAccountLogin();
	void ApplePlayfabSignIn();
	void GoogleAccountLick(); // joins a Google account to the signed-in player
	void PlayfabSignInSuccess(const LoginResult &result);
	bool ConversionCompleteCheck() const { return m_ConversionComplete; }

	// --- Cloud functions. The parameter is a JSON object; empty for none.
	void SetCloudScript(const std::string &FunctionName, const std::string &FunctionParameter = "", bool FailLoop = false);
	// Looked at once a frame until it reads Success, which it does once.
	FunctionStatus CurFunctionStatusCheck(std::string_view function);
	void ExecuteCloudScriptSuccess(const Ref<QueuedFunction> &call, const CloudScriptResult &result);
	void ExecuteCloudScriptFailure(const Ref<QueuedFunction> &call, const ServiceError &error);
	bool ServerRunCheck();
	void ServerProgressSkip() { serverProgressSkip = true; }

	// --- Writes
	void LastSendData();  // what waits goes now
	void SendWritesNow(); // and within this call, as when the game closes
	// Whether such a write waits or is under way. Its own reaction already reads false.
	bool IsAwaitingAnswer(WriteKind kind, const WriteValues &same = {}) const;
	bool IsSettled() const { return SendDataList.empty() && FunctionStack.empty(); }
	// The device credits what a write brought later than the back end does: mark it from the write until then,
	// by any name, or it would count twice. Neither call minds being made twice.
	void OweCredit(const std::string &name);
	void SettleCredit(const std::string &name);

	// --- Account services
	bool AccountLevelUp(int Exp);
	bool ShowAccountExperience(int levelBefore); // after a rule that gave some itself; true when the level rose
	void SynergySetting(int Fleet, const std::string &SynergyIndex);
	void SynergyRefresh(Obj Target);
	static std::string NumberChange(int Count);
	bool TimerGroupCaculate(std::string_view TimerName) const;
	void LimitChange();
	void PermissionControlExample(std::string ButtonType);

	// --- Catalogue and call version
	void GetCatalog();
	void CallVersionCheck();

	// --- Terms and names
	void TermsClear();
	void GetFirstNameSetting(const std::string &name);
	void NameChanger(const std::string &Name);

	// --- Feedback. A colour of all zeros is white.
	void AlarmPopup(const std::string &key, Color color = {0, 0, 0, 0});
	Routine _AlarmPopup(std::string text, Color color);
	bool AlarmPopupPlayCheck() const { return isAlarm; }
	void ErrorPopup(const std::string &description);
	bool ErrorPopupSetup() const { return m_ErrorPopupSetup; }
	bool CoversScreen() const; // an error, a notice or a wait for answers
	void ErrorPopupClick();
	void UM_Caution(AppVersionCheckType type, const std::string &description);
	void UM_Check();
	void IsInputError();

	// --- How things stand
	bool NetworkStatusCheck() const;
	Routine NetworkStatusDelay() const; // at least half a second, and until there is a connection
	bool GpgsStatusCheck() const;
	bool PlayFabStatusCheck() const;
	bool IsViewOpening(); // reads true once
	bool ServerLock(std::string_view titleId) const;
	void CallChange(bool Up); // counts the answers that are awaited

	// --- Statistics: the player's own counters, and events for the analytics.
	void AnalyticsStatusAdd(const std::string &key, int value) { AnalyticsStatus[key] += value; }
	void AnalyticsStatusFix(const std::string &key, int value) { AnalyticsStatus[key] = value; }
	void Firebase_SetUserId(const std::string &Uid);
	void Firebase_CustomEvent(const std::string &Type, const std::string &Value = "");
	void Firebase_TutorialEvent(const std::string &Type, bool isStart);
	void Firebase_BattleResult(const std::string &Index, bool isWin);
	void Firebase_GetBattleStar(int Value);
	void Firebase_PlayerLevelUp(int Level);
	void Firebase_BuildingLevelUp(const std::string &Type, int Level);
	void Firebase_GetShip(const std::string &GetType, int Grade);
	void Firebase_GetResource(const std::string &Content, const std::string &ResourceIndex, int Value);
	void Firebase_ConsumeResource(const std::string &Content, const std::string &ResourceIndex, int Value);
	void Firebase_ResourceProductPurchaseEvent(const StorePackageStatus &storePackageStatus);
	void Firebase_DailyProductPurchaseEvent(const DailyItemData &dailyItemData);

private:
	// --- cloud_queue.cpp
	void FunctionStackControl();
	void TryHeldAgain();
	void ExecuteCloudScript();
	Routine _ExecuteCloudScript(Ref<QueuedFunction> call);
	void Count(QueuedFunction &call);
	std::string RequestOf(const QueuedFunction &call);
	void Request(const Ref<QueuedFunction> &call);
	void AnswerArrived(QueuedFunction &call, bool success);
	void EndFunction(const Ref<QueuedFunction> &call, FunctionStatus status);
	bool IsStopped() const;

	// --- write_queue.cpp
	Routine SendData();
	Ref<PlayerRecords> CopyRecords() const;
	bool HasUnsentWrites() const;
	Routine FlushWrites();
	void KeepUnsentWrites();
	Routine SendKeptWrites(Ref<DataMap> stored);

	// --- healing.cpp
	Routine HealRecords();
	bool IsQuiet() const;
	void TakeStoredRecords(const DataMap &stored);

	// --- answers.cpp
	class AnswerRun;
	static CustomExeCuteCloudScriptResult TestAnswer(AppVersionCheckType type);
	void TickOff(const std::string &name); // in SendDataReturnStayList
	void ScriptBrokeOff(const Ref<QueuedFunction> &call, const ScriptError &error);
	void TurnedDown(const Ref<QueuedFunction> &call, const CustomExeCuteCloudScriptResult &answer);
	void GiveUp(const Ref<QueuedFunction> &call, const std::string &reason);
	void SendErrorLog(const ServiceError &error);

	// --- sign_in.cpp
	Routine _SignIn();
	Routine _SignOut();
	void Login(SignInMethod method, const std::string &credential);
	Routine _Login(SignInMethod method, std::string credential);
	Routine _GpgsInit();
	Routine _GpgsSignIn();
	void GpgsAnswer(bool success);
	void LinkSuccess();
	Routine LinkFailed(ServiceError error);
	Routine _AppleSignin();
	void TakeApple(const AppleAccount::Credential &credential);
	static void ForgetApple();
	void TellSignIn(const LoginResult &result);
	void SetLog(const std::string &text);  // in place of m_LogText
	void LogStep(const std::string &line); // at its end; both move the title's bar
	void ShowSignInChoice();
	void LeaveForTitle();

	// --- post_login.cpp
	Routine _PostLogin(LoginResult result);
	void TakeAccount(const LoginResult &result);
	void SetProfileLanguage(const EntityKey &entity);
	Routine AskForConversion();
	Routine WaitFor(std::string function);

	// --- catalogue.cpp
	Routine _GetCatalog();

	// --- player_name.cpp
	Routine _TermsClear();
	Routine _GetFirstNameSetting(std::string name);
	Routine _NameChanger(std::string name);
	void NameChanged(const std::string &name);
	void TellNameTaken(const ServiceError &error);

	// --- account.cpp
	Routine ResourceRechargeCalculator();
	void DeliverSupplies();

	// --- account_popups.cpp
	void OpenPopup(Obj popup, const std::string &window);
	Routine ClosePopup(Obj popup);
	void ShowLevelUp(int levelBefore, int diamonds);
	int CountSynergy(const std::string &index) const;

	// --- feedback.cpp
	Routine CallBackWait();
	Routine ServerConnecting();
	void ShowNetworkStatus();
	void ShowProgress();
	void ShowClick();

	// --- popups.cpp
	TweenUI &Tween();
	Routine ShowToast(std::string text, Color color);
	Routine _ErrorPopup(std::string description);
	Routine _ErrorPopupClick();
	Routine _UM_Caution(std::string description);

	// --- player_state.cpp
	void ReadRecords(const DataMap &data);

	void ReadStages();

	RoutineHandle m_Executing;
	RoutineHandle m_SendLoop;
	RoutineHandle m_RechargeLoop;
	bool m_SigningOut = false;
	int m_CallsQueued = 0;               // in this sign-in
	OrderedMap<int> m_RecordVersionList; // of the answers that the records were last taken from
	float m_ClickProgress = 1;           // of the ring around the last tap
	std::shared_ptr<RecordsInForce> m_InForce;
};
