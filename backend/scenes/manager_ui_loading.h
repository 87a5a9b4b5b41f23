#pragma once
// The game's only scene changer. Every change has the same shape: the loading panel fades in
// over the present screen and takes its touches, a routine brings the next scene and waits
// until it is ready, then the panel fades out. The panel shows a tip; a new one gets time to
// be read.

#include "core/kit/singleton.h"
#include "core/records/enums.h"
#include "engine/ui/text.h"

class BattleInfo_Ingame;
class TweenUI;
class UI_ScreenStatus;
struct FortressEncounter;
struct PvpInfo;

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
	Ref<BattleInfo_Ingame> BI_Ingame; // the battle that is played, or was last; never empty
	Ref<PvpInfo> PvpInfo_Ingame;      // the ranked record as it was before the battle

	void OnCreated() override;
	void OnApplicationFocus(bool focused) override;

	// --- Scene changes, after a delay in real seconds.
	void SetFirstLoadingControl(float delay); // to the lobby
	void SetLocalizationRefresh(float delay); // to the lobby again, in another language
	void SetSignOut(float delay);             // to the title, where a new player may sign in
	void SetRefershData(float delay);         // to the title, still signed in
	void QuitControl();

	// --- Into a battle and out of it (battle_road.cpp). A launch that the tables can't serve shows a message,
	// changes nothing and answers false.
	bool SetLevelStart_BattleFront(float delay, const std::string &sceneName, const std::string &levelIndex, int fleetNum,
	                               bool mainFleetCheck);
	bool SetLevelStart_BattleDaily(float delay, const std::string &sceneName, const std::string &levelIndex, int fleetNum);
	bool SetLevelStart_Bermuda(float delay, const std::string &sceneName, const std::string &levelIndex, int fleetNum,
	                           bool firstBattle);
	bool SetLevelStart_Escort(float delay, int chapter, int stage, int fleetNum);
	bool SetLevelStart_PVP(float delay, int fleetNum);
	bool SetLevelStart_PVE(float delay, const FortressEncounter &pveInfo);
	void SetLevelStart(float delay, const std::string &sceneName); // the battle that BI_Ingame describes
	void SetLevelEnd(float delay);
	void PauseBattle(); // one that is being fought, when the player can't see it

	// --- What a campaign battle counts for the events that run
	void SetBattleEvent(const std::string &type, int count) { Event_Battle[type] += count; }
	bool BattleEventCheck() const; // credits the points; false when nothing was counted
	void RefreshBattleEvent() { Event_Battle.Clear(); }
	const OrderedMap<int> &GetBattleEvent() const { return Event_Battle; }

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
	static constexpr float kFade = 0.15f;

	Routine Init();
	void Start(Routine change);
	Routine ToLobby(float delay);
	Routine ToTitle(float delay, Player player);
	Routine OuterControl();
	void BeginLoading();
	void ForgetBattle();
	Routine LobbyLoaded();
	bool Launch(float delay, const std::function<std::string(Ref<BattleInfo_Ingame> &battle)> &prepare);
	Routine LevelStartControl(float delay, std::string sceneName);
	Routine LevelEndControl(float delay);
	Routine ReopenWindow();

	std::vector<Obj> m_Tootips;
	int tooltipNum = -1;
	double tooltipDelay = 10; // until then the panel stays
	RoutineHandle m_Change;
	OrderedMap<int> Event_Battle;
};
