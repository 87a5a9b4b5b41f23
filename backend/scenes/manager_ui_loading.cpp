#include "backend/scenes/manager_ui_loading.h"

#include <malloc.h>

#include "backend/manager_playfab.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/battle_partners.h"
#include "battle/control/manager_game.h"
#include "core/kit/manager_audio.h"
#include "core/kit/screen.h"
#include "core/kit/tween_ui.h"
#include "core/texts/text_components.h"
#include "engine/data/format.h"
#include "engine/data/json.h"
#include "engine/platform/platform.h"
#include "lobby/frame/manager_ui.h"
#include "modes/sortie/manager_battle.h"
#include "rules/common_writes.h"
#include "specs/ship_list.h"

COMPONENT(Manager_UI_Loading, m_LoadScene, m_ProgressInfo, m_ProgressBar, m_BlackScreen, m_ScreenStatus, m_ViewScreenLog)
HANDLERS(Manager_UI_Loading, QuitControl)

namespace {

// What the music asks of the game: whether there is a connection, and where the player is.
class GameSurroundings : public AudioSurroundings {
public:
	bool IsReady() const override { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->NetworkStatusCheck(); }
	bool GetScene(SceneType &scene) const override
	{
		if(!Manager_UI_Loading::Instance())
			return false;
		scene = Manager_UI_Loading::Instance()->m_SceneType;
		return true;
	}
	std::string GetBattleMusic() const override { return Manager_UI_Loading::Instance()->BI_Ingame->GetBGM(); }
	bool HasDialogs() const override { return DialogDirector::Present(); }
	bool IsDialogOpen() const override { return HasDialogs() && DialogDirector::Present()->IsDialog(); }
};

// How many of the tips a player has reached, by account level.
int TooltipCount(int level, int all)
{
	constexpr std::pair<int, int> kReached[] = {{2, 2},   {4, 4},   {6, 7},   {8, 11}, {10, 14},
	                                            {12, 16}, {14, 19}, {16, 24}, {21, 25}};
	for(auto [below, count] : kReached)
		if(level < below)
			return std::min(count, all);
	return all;
}

// Ends a manager with its whole object, wherever in the scene that lies.
void EndManager(std::string_view name)
{
	const ComponentType *type = FindComponentType(name);
	for(const Obj &root : World::Get().AllRoots())
		for(const Handle<Component> &component : root->GetAllBelow<Component>(true))
			if(component && &component->GetType() == type) // others may have gone with the first
				Destroy(&component->GetObject());
}

// What outlives scenes may have been made for another language.
void RefreshTexts()
{
	for(const auto &text : World::Get().FindComponents<Orvendale::LocalizationText>(true))
		text->LocalizationRefresh();
	for(const auto &text : World::Get().FindComponents<Orvendale::UI_OpeningLocalizedKey>(true))
		if(!text->m_Key.empty())
			text->SetText();
}

void SetMusic(Manager_Audio::BGM_Type music)
{
	if(Manager_Audio::Instance())
		Manager_Audio::Instance()->SetBGMType(music);
}

} // namespace

void Manager_UI_Loading::OnCreated()
{
	if(!Register(Lives::ThroughScenes))
		return;
	static const GameSurroundings surroundings;
	Manager_Audio::SetSurroundings(&surroundings);
	BI_Ingame = std::make_shared<BattleInfo_Ingame>();
	SetHeldBattle([]() -> const BattleInfo_Fleet * { return Instance() ? Instance()->BI_Ingame.get() : nullptr; });
	m_TweenUI = GetObject().GetOrAdd<TweenUI>();
	StartRoutine(Init());
	const std::string &scene = World::Get().ActiveScene().GetName();
	m_SceneType = scene == "OpeningScene" ? ::SceneType::Opening : scene == "MainScene" ? ::SceneType::Main : ::SceneType::Ingame;
	if(m_SceneType == ::SceneType::Main)
		StartRoutine(MainFirstPopupEndControl());
}

Routine Manager_UI_Loading::Init()
{
	m_ScreenStatus->m_ViewScreenLog = m_ViewScreenLog;
	m_ScreenStatus->Init();
	co_await Until([] {
		const auto &player = Manager_Playfab::Instance();
		return player && player->NetworkStatusCheck() && player->m_OptionDataComplete;
	});
	m_IsInit = true;
}

// --- The panel

void Manager_UI_Loading::OpenPanel(float delay)
{
	m_LoadScene->SetReceivesTouches(true);
	SetLoadingProgressText(0);
	SetTooltip();
	m_TweenUI->SetTweenAlpha(m_LoadScene, true, 0, 1, delay, kFade);
}

Routine Manager_UI_Loading::ClosePanel(::SceneType type)
{
	co_await Until([this] { return World::Get().Clock.RealTime() > tooltipDelay; });
	m_TweenUI->SetTweenAlpha(m_LoadScene, true, 1, 0, 0, kFade);
	m_LoadScene->SetReceivesTouches(false);
	m_SceneType = type;
	if(type == ::SceneType::Main)
		SetMusic(Manager_Audio::BGM_Type::Main);
	else if(type == ::SceneType::Opening)
		SetMusic(Manager_Audio::BGM_Type::Opening);
}

void Manager_UI_Loading::SetLoadingProgressText(float progress)
{
	m_ProgressInfo->SetText(std::to_string(RoundToInt(progress * 100)) + "%");
	m_ProgressBar->SetFill(progress);
}

void Manager_UI_Loading::SetTooltip()
{
	if(m_Tootips.empty())
		for(const Obj &child : m_LoadScene->GetObject().Children())
			if(child->GetName().find("Tooltip") != std::string::npos)
				m_Tootips.push_back(child);
	PlayerRecords &player = ::Player();
	const int reached = TooltipCount(player.PlayerData.Level, int(m_Tootips.size()));
	tooltipNum = EffectRandom().Range(0, reached);
	player.ToolTipStatus.OpenCheck(reached, tooltipNum);
	QueueWrite(kToolTipWrite, {{"ToolTipStatus", ToJson(player.ToolTipStatus)}});
	const int views = player.ToolTipStatus.ViewCount[size_t(tooltipNum)];
	tooltipDelay = World::Get().Clock.RealTime() + 8 - 2 * (views - 1);
	for(size_t i = 0; i < m_Tootips.size(); i++)
		m_Tootips[i]->SetActive(int(i) == tooltipNum);
	for(auto &text : m_Tootips[size_t(tooltipNum)]->GetAllBelow<Orvendale::LocalizationText>())
		text->LocalizationRefresh();
}

// --- The changes

// A new change takes the place of one that is under way: an error may lead to the title at any time.
void Manager_UI_Loading::Start(Routine change)
{
	StopRoutine(m_Change);
	m_Change = StartRoutine(std::move(change));
}

void Manager_UI_Loading::BeginLoading()
{
	m_SceneType = ::SceneType::Loading;
	SetMusic(Manager_Audio::BGM_Type::Loading);
}

void Manager_UI_Loading::SetFirstLoadingControl(float delay)
{
	OpenPanel(delay);
	Start(ToLobby(delay + kFade));
}

// What the lobby brings anew goes too, or it would keep its old texts.
void Manager_UI_Loading::SetLocalizationRefresh(float delay)
{
	RenameUnits();
	if(const Handle<Manager_Battle> sortie = Manager_Battle::Instance())
		sortie->ForcedDestroy();
	if(DialogDirector *director = DialogDirector::Present())
		director->ForcedDestroy();
	SetFirstLoadingControl(delay);
}

void Manager_UI_Loading::SetSignOut(float delay)
{
	Log("SetSignOut");
	OpenPanel(delay);
	Start(ToTitle(delay + kFade, Player::Leaves));
}

void Manager_UI_Loading::SetRefershData(float delay)
{
	OpenPanel(delay);
	Start(ToTitle(delay + kFade, Player::Stays));
}

Routine Manager_UI_Loading::ToLobby(float delay)
{
	co_await RealSeconds(delay);
	BeginLoading();
	co_await CleaningControl();
	ForgetBattle();
	RefreshTexts();
	co_await LoadScene("MainScene");
	co_await MainFirstPopupEndControl();
	co_await NextFrame();
	co_await ClosePanel(::SceneType::Main);
}

Routine Manager_UI_Loading::ToTitle(float delay, Player player)
{
	co_await RealSeconds(delay);
	BeginLoading();
	EndManager("Manager_UI_Opening"); // it would go on asking the client, which leaves first
	EndManager("Manager_Dialog");     // it would cover the title
	EndManager("Manager_Battle");     // with whatever run it has under way
	if(FortressMode *fortress = FortressMode::Present())
		fortress->Abandon();
	if(player == Player::Leaves && Manager_Playfab::Instance()) {
		BackEnd().ForgetCredentials(); // whoever quits while signing in is signed in halfway
		Manager_Playfab::Instance()->SetDestroy();
	}
	co_await CleaningControl();
	ForgetBattle();
	co_await LoadScene("OpeningScene");
	co_await NextFrame();
	co_await ClosePanel(::SceneType::Opening);
	co_await RealSeconds(kFade);
	m_BlackScreen->SetActive(false);
	Log("Return Opening!");
}

Routine Manager_UI_Loading::CleaningControl()
{
	// Nothing of a battle can go on without its controller.
	if(Handle<Manager_Game> battle = Manager_Game::Instance()) {
		battle->Unload();
		for(const Obj &root : World::Get().ActiveScene().Roots())
			Destroy(root);
	}
	for(const char *name : {"Manager_UI", "Manager_UI_PVP"})
		EndManager(name);
	co_await RealSeconds(1);
	co_await LoadScene("CleaningScene");
	malloc_trim(0); // what the battle left free between things that stay goes back to the system
	co_await RealSeconds(1);
}

// A result that was left on the screen would be settled with the next sortie, which may be another player's.
void Manager_UI_Loading::ForgetBattle() { BI_Ingame = std::make_shared<BattleInfo_Ingame>(); }

Routine Manager_UI_Loading::LoadScene(std::string name)
{
	std::shared_ptr<SceneLoad> load = World::Get().LoadSceneAsync(name);
	while(!load->IsDone()) {
		co_await NextFrame();
		if(name != "CleaningScene")
			SetLoadingProgressText(load->Progress());
	}
}

Routine Manager_UI_Loading::LobbyLoaded()
{
	co_await Until([] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_LoginSequenceComplete; });
	co_await Until([] { return Manager_UI::Instance() && Manager_UI::Instance()->isMainSceneLoaded; });
}

Routine Manager_UI_Loading::MainFirstPopupEndControl(bool, bool)
{
	co_await NextFrame();
	co_await LobbyLoaded();
	if(!Manager_Playfab::Instance()->LimitData.DailyLimit.LimitList.Contains("Event_001"))
		Manager_UI::Instance()->isFirstPopup = true;
	Manager_UI::Instance()->LobbySetting();
}

// --- Leaving

void Manager_UI_Loading::QuitControl()
{
	if(GetPlatform() == Platform::Android)
		StartRoutine(OuterControl());
	else
		World::Get().Quit();
}

// A phone keeps the game in the background; whoever comes back finds the title.
Routine Manager_UI_Loading::OuterControl()
{
	Log("OuterControl");
	m_BlackScreen->SetActive(true);
	co_await NextFrame();
	if(Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_LoginSequenceComplete)
		Manager_Playfab::Instance()->SignOut();
	else
		SetSignOut(0);
}

void Manager_UI_Loading::OnApplicationFocus(bool focused)
{
	Log(focused ? "Focus : True" : "Focus : False");
	m_Focus = focused;
	if(!focused && IsPhone())
		PauseBattle();
}

void Manager_UI_Loading::PauseBattle()
{
	const Handle<Manager_Game> &battle = Manager_Game::Instance();
	if(battle && battle->m_GameSequence == SequenceType::Play && !battle->m_GamePauseState)
		BattleInterface::Present()->GamePause();
}
