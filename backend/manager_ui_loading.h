#pragma once
// The game's only scene changer. Every change has the same shape: the loading panel fades in
// over the present screen and takes its touches, a routine brings the next scene and waits
// until it is ready, then the panel fades out. The panel shows a tip; a new one gets time to
// be read.

#include "core/kit/singleton.h"
#include "core/records/enums.h"
#include "engine/ui/text.h"

class TweenUI;
class UI_ScreenStatus;

class Manager_UI_Loading : public Orvendale::Singleton<Manager_UI_Loading> {
public:
	Handle<CanvasGroup> m_LoadScene; // the panel
	Handle<Text> m_ProgressInfo;
	Handle<Image> m_ProgressBar;
	Obj m_BlackScreen;
	::SceneType m_SceneType = ::SceneType::Opening;
	bool m_ViewScreenLog = false;
	Handle<UI_ScreenStatus> m_ScreenStatus; // its frame rate decides when a battle is ready
	Handle<TweenUI> m_TweenUI;
	bool m_IsInit = false;
	bool m_Focus = true;

	void OnCreated() override;
	void OnApplicationFocus(bool focused) override;

	// --- Scene changes, after a delay in real seconds.
	void SetFirstLoadingControl(float delay); // to the lobby
	void SetLocalizationRefresh(float delay); // to the lobby again, in another language
	void SetSignOut(float delay);             // to the title, where a new player may sign in
	void SetRefershData(float delay);         // to the title, still signed in
	void QuitControl();

	// Waits for the player's records and the lobby, then lays the lobby out.
	Routine MainFirstPopupEndControl(bool gameEnd = false, bool isHome = false);
	// Ends what belongs to the scene and passes through an empty one.
	Routine CleaningControl();
	void SetLoadingProgressText(float progress);
	void SetTooltip();
	bool LoadingEndCheck() const { return m_SceneType != ::SceneType::Loading; }
	bool GetInit() const { return m_IsInit; }

	// The parts of a change, for the ones that battles bring.
	void OpenPanel(float delay);
	Routine LoadScene(std::string name);
	Routine ClosePanel(::SceneType type);

private:
	enum class Player { Stays, Leaves };

	Routine Init();
	void Start(Routine change);
	Routine ToLobby(float delay);
	Routine ToTitle(float delay, Player player);
	Routine OuterControl();

	std::vector<Obj> m_Tootips;
	int tooltipNum = -1;
	double tooltipDelay = 10; // until then the panel stays
	RoutineHandle m_Change;
};
