#pragma once
// The title screen: from the first frame to the lobby in a fixed order. A logo, the title, the
// sign-in with its progress bar, then what the player still has to be asked: consents, an
// account that is about to be deleted, a name. It ends with its scene.
//
// Declared here once and written in one file a concern: the flow, the opening film, the
// questions (consents, deletion, name), the phone's permission and the conversion of older accounts.

#include "core/game.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"

class OpeningDirector;
class TweenUI;
class UI_Notice;

class Manager_UI_Opening : public Component {
public:
	// --- The flow
	Handle<CanvasGroup> m_Group;
	bool m_ViewLog = false;
	Handle<Text> m_Log; // developers' lines of the sign-in
	Handle<CanvasGroup> m_Fade, m_BI, m_Main, m_LoginGroup, m_AccountGroup, m_LoginProgressGroup;
	Handle<RawImage> m_Logo, m_MainBG, m_Title;
	std::vector<std::string> m_MainImage, m_MainImageKor; // one of them is the title's picture
	Handle<Text> m_MainVersionLog, m_LoginProgressInfo;
	Handle<Image> m_LoginProgressBar;
	Handle<InputField> m_CustomAccountInput; // a player of one's own choice, for developers
	int m_LoginProgressCount = 0;
	Handle<CanvasGroup> m_NetworkCautionGroup;
	Obj m_NetworkCautionRetry;
	Handle<CanvasGroup> m_PermissionPopupGroup; // whether the game may store files
	Obj m_PermissionPopupAgree, m_PermissionPopupEnd, m_PermissionPopupSetting;
	// The kind of connection; one of them shows.
	Obj m_Network_NotReachable, m_Network_ReachableViaCarrierData, m_Network_ReachableViaLocalArea;

	// --- The opening film, which plays while a new player's data loads
	Handle<OpeningDirector> m_Movie;
	Obj m_MovieSkip; // its skip button
	bool m_ViewMovie = false;

	// --- What the player is asked
	Handle<CanvasGroup> m_TermsGroup, m_DeleteAccountGroup, m_NameSetting;
	std::vector<Obj> m_TermsRows; // one a consent
	Handle<Image> m_TermsComplete, m_NameSettingButton;
	std::vector<Handle<Image>> m_TermAlarmBG; // two bars behind the notice that everything is accepted
	Handle<Text> m_TermsAlarm;
	Handle<InputField> m_NameInput;
	Handle<Text> m_NameCapacyty;
	int m_NameInputByte = 0;

	// --- The words before a new player's first sortie
	Handle<CanvasGroup> m_FirstTutorialGroup, m_FirstTutorialTextGroup;
	Handle<Text> m_FirstTutorialText;

	// --- Older accounts
	Handle<CanvasGroup> m_Conversion_ChangeGroup;
	Obj m_Conversion_ChangeListGroup;
	Handle<UI_Notice> m_Conversion_Notice;
	Handle<Text> m_Conversion_Count;
	Obj m_Conversion_AcceptButton, m_Conversion_InacceptButton;
	int m_Conversion_Change = 0;       // 0 not opened, 1 opened, 2 ticked
	int m_Conversion_Compensation = 0; // the same
	bool m_Conversion_Accept = false;

	void OnCreated() override;
	void OnStep() override;

	void SignIn();
	void Join();
	void NetworkCautionCheck() { m_NetworkCautionCheck = true; }
	void OpeningQuit();
	void SelectPermissionPopup(Obj button);
	void LoginSelect(Obj target);
	void MoviePlay();
	void MovieSkip();
	void MovieEnd();

	void SetTerms();
	void SelectTerms(Obj button);
	void SelectTermsInfo(Obj button);
	void SelectDeleteAccount(Obj button);
	void SetName();

	void VersionChange_Info_Conversion_Change();
	void VersionChange_Check_Conkversion_Change(Obj target);
	void VersionChange_Info_Conversion_Compensation();
	void VersionChange_Check_Conversion_Compensation(Obj target);
	void VersionChange_Accept_Conversion() { m_Conversion_Accept = true; }

private:
	void ChoosePicture();
	void ShowConnection();
	Routine Init();
	Routine PlayBI();
	Routine PlayMain();
	Routine NetworkCaution();
	Routine PlayPermission();
	Routine PlayLogin();
	Routine _SignIn();
	void ShowProgress();
	void AskOrJoin();
	Routine FirstTutorial();

	bool &Consent(int row);
	void ShowConsent(int row);
	void RefreshTermsButton();
	Routine SelectTermsAlarm();
	Routine PlayNameSetting();
	void RefreshName();
	void ClosePanel(CanvasGroup &panel); // a tap skips to the end

	Routine VersionChangeSetting();

	Handle<TweenUI> m_TweenUI;
	bool m_NetworkCautionCheck = false;
};

// --- Panels of the title screen: faded out they take no touches.
void ShowPanel(CanvasGroup &panel, bool shown);
