// Into a battle and out of it again. Each launch builds the battle's record beside the one that is held, so that a
// launch that can't be served changes nothing.

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/battle_partners.h"
#include "battle/control/manager_game.h"
#include "core/helpers/static_function.h"
#include "core/kit/screen.h"
#include "core/records/lookup.h"
#include "engine/data/copy.h"
#include "engine/data/json.h"
#include "engine/draw/environment.h"
#include "lobby/frame/manager_ui.h"
#include "modes/sortie/manager_battle.h"
#include "rules/account.h"

namespace {

using Battle = Ref<BattleInfo_Ingame>;

constexpr float kDetailInBattle = 0.6f;
constexpr int kSteadyFrameRate = 21;
// The wait for kSteadyFrameRate ends after this time at the latest, so a device that never gets
// there still enters the battle.
constexpr double kLongestWarmUp = 5; // seconds that a slow device gets to reach it

// Hands the row through when there is one, so a lookup can stand in the middle of an expression.
// The DataError for a null row is meant for the catch in Launch, so call this only from within a
// `prepare`.
template<class Row>
Ref<Row> Required(Ref<Row> row, const std::string &what)
{
	if(!row)
		throw DataError("the tables have no " + what);
	return row;
}

template<class... Arguments>
Battle NewBattle(const Arguments &...arguments)
{
	return std::make_shared<BattleInfo_Ingame>(arguments...);
}

} // namespace

// --- Launches

// `prepare` works on a copy of the record that is held, or replaces it, and names the scene.
bool Manager_UI_Loading::Launch(float delay, const std::function<std::string(Battle &battle)> &prepare)
{
	// Starting from a copy lets a later battle of a run carry on from the held record: a `prepare`
	// that doesn't replace it keeps what the earlier battles left there.
	Battle battle = NewBattle(*BI_Ingame);
	std::string scene;
	try {
		scene = prepare(battle);
		// Asked after every `prepare`, whichever mode it serves: without a layout the launch is
		// refused while the player is still where they were.
		Required(battle->LevelStatus, "layout");
	} catch(const DataError &error) {
		LogWarning(std::string("The battle can't be launched: ") + error.what());
		Manager_Playfab::Instance()->AlarmPopup("Battle_Launch_Refused", StaticFunction::Red);
		return false;
	}
	// Must come before SetLevelStart, whose routine reads BI_Ingame once the scene is loaded.
	BI_Ingame = battle;
	SetLevelStart(delay, scene);
	return true;
}

bool Manager_UI_Loading::SetLevelStart_BattleFront(float delay, const std::string &sceneName, const std::string &levelIndex,
                                                   int fleetNum, bool mainFleetCheck)
{
	// The editor goes first: while it is present, the sortie counts as absent and its
	// BF_FirstBattle stays untouched.
	const LevelEditor *editor = LevelEditor::Present();
	const Handle<Manager_Battle> sortie = editor ? nullptr : Manager_Battle::Instance();
	const bool launched = Launch(delay, [&](Battle &battle) {
		// Three cases: the editor takes the front nearest to 1 with the edited difficulty, the
		// first battle of a sortie takes the current front, and any other battle goes on with the
		// copy of the held record.
		if(editor)
			battle = NewBattle(Required(Nearest(Tables().BattleFrontList, 1), "front"), editor->EditedLevel().Difficulty, true);
		else if(sortie && sortie->BF_FirstBattle)
			battle = NewBattle(Required(sortie->CurrentBattleFrontInfo, "such front"), sortie->BF_Difficulty, fleetNum < 0);
		battle->SetBattleFrontInit(editor ? editor->EditedLevel().Index : levelIndex);
		battle->SetFleet(fleetNum, mainFleetCheck);
		return sceneName;
	});
	// Cleared only after a launch that succeeded. After a refusal the next try must still count as
	// the first battle, or it would build on the record of some earlier one.
	if(launched && sortie)
		sortie->BF_FirstBattle = false;
	return launched;
}

bool Manager_UI_Loading::SetLevelStart_BattleDaily(float delay, const std::string &sceneName, const std::string &levelIndex,
                                                   int fleetNum)
{
	return Launch(delay, [&](Battle &battle) {
		battle = NewBattle(Required(FindIndex(Tables().BattleDailyList, levelIndex), levelIndex));
		battle->SetBattleDailyInit();
		battle->SetFleet(fleetNum, true);
		return sceneName;
	});
}

bool Manager_UI_Loading::SetLevelStart_Bermuda(float delay, const std::string &sceneName, const std::string &levelIndex,
                                               int fleetNum, bool firstBattle)
{
	return Launch(delay, [&](Battle &battle) {
		// Only the first battle looks up levelIndex. Later ones keep the copied record, and the
		// index goes unused.
		if(firstBattle)
			battle = NewBattle(Required(FindIndex(Tables().BattleBermudaList, levelIndex), levelIndex));
		battle->SetBattleDailyInit();
		battle->SetFleet(fleetNum, true);
		return sceneName;
	});
}

bool Manager_UI_Loading::SetLevelStart_Escort(float delay, int chapter, int stage, int fleetNum)
{
	return Launch(delay, [&](Battle &battle) {
		// Chapter 2 and stage 3 give "BattleEscort_2_3", which must match the index in the table
		// exactly.
		const std::string index = "BattleEscort_" + std::to_string(chapter) + "_" + std::to_string(stage);
		battle = NewBattle(Required(FindIndex(Tables().BattleEscortList, index), index));
		battle->SetBattleEscortInit();
		battle->SetFleet(fleetNum, true);
		return battle->BattleEscort->Scene;
	});
}

// The level editor tries a ranked map against the player's own first fleet.
bool Manager_UI_Loading::SetLevelStart_PVP(float delay, int fleetNum)
{
	return Launch(delay, [&](Battle &battle) {
		const Ref<BattlePvp_LevelStatus> map = Required(Tables().BattlePvp.SelectLevel(), "ranked map");
		const LevelEditor *editor = LevelEditor::Present();
		if(!editor || editor->EditedLevel().Stage == "PVP") {
			const PvpInfo &ranked = ::Player().PvpInfoData;
			battle = NewBattle(editor ? PvpFleetInfo(0) : ranked.GetOpponent()->FleetInfo);
			if(battle->BattlePVP->ShipInfo.empty())
				throw DataError("there is no opponent");
			battle->SetBattlePvpInit(*map);
			// A deep copy, so that changes to the player's ranked records during the battle don't
			// reach what it started with.
			PvpInfo_Ingame = std::make_shared<PvpInfo>(DeepCopy(ranked));
		}
		// Launch asks this too, but only after `prepare`; here it stops the launch before the
		// fleet is set.
		Required(battle->LevelStatus, "layout");
		battle->SetFleet(fleetNum, true);
		return map->Scene;
	});
}

bool Manager_UI_Loading::SetLevelStart_PVE(float delay, const FortressEncounter &pveInfo)
{
	return Launch(delay, [&](Battle &battle) {
		const Ref<BattlePvp_LevelStatus> map = Required(Tables().BattlePvp.SelectLevel(), "ranked map");
		battle = NewBattle(pveInfo);
		battle->SetBattlePveInit(*map);
		return map->Scene;
	});
}

// --- The way there

void Manager_UI_Loading::SetLevelStart(float delay, const std::string &sceneName)
{
	// The panel starts to fade in after `delay` and needs kFade to cover the screen, so the
	// routine gets the sum of both. With a delay of 1, loading begins at 1 + kFade, out of sight.
	GetDrawQuality().detailBias = kDetailInBattle;
	OpenPanel(delay);
	Start(LevelStartControl(delay + kFade, sceneName));
}

Routine Manager_UI_Loading::LevelStartControl(float delay, std::string sceneName)
{
	co_await RealSeconds(delay);
	BeginLoading();
	if(Handle<Manager_Game> lastBattle = Manager_Game::Instance())
		lastBattle->Unload();
	co_await LoadScene(sceneName);
	const BattleType type = BI_Ingame->BattleType;
	if(Manager_Battle::Instance() && type != BattleType::None && type != BattleType::Escort && type != BattleType::PVE)
		Manager_Battle::Instance()->BattleStart();

	const Clock &clock = World::Get().Clock;
	// tooltipDelay is a moment on the real clock, not a duration. OpenPanel sets it through
	// SetTooltip: 8 seconds ahead at the first view of a tip, 6 at the second.
	co_await Until([&] { return clock.RealTime() > tooltipDelay; });
	co_await Until([] { return BattleInterface::Present() && BattleInterface::Present()->GetInit(); });
	// Counted from here, after the battle's interface is ready, so slow loading doesn't use up the
	// warm-up time.
	const double latest = clock.RealTime() + kLongestWarmUp;
	co_await Until([&] { return m_ScreenStatus->m_CurrentFps >= kSteadyFrameRate || clock.RealTime() > latest; });
	co_await ClosePanel(::SceneType::Ingame);
	if(DialogDirector *director = DialogDirector::Present(); director && !BI_Ingame->StartDialog.empty())
		director->DialogStart(BI_Ingame->StartDialog, false);
}

// --- The way back

void Manager_UI_Loading::SetLevelEnd(float delay)
{
	BI_Ingame->SetResult_Firebase();
	OpenPanel(delay);
	Start(LevelEndControl(delay + kFade));
}

Routine Manager_UI_Loading::LevelEndControl(float delay)
{
	// Real seconds, because the game's time may be all but stopped when a battle ends. It runs
	// normally again only once the panel covers the scene.
	co_await RealSeconds(delay);
	World::Get().Clock.TimeScale = 1;
	BeginLoading();
	// This ends the battle and the lobby's managers but leaves BI_Ingame alone, as the steps below
	// still read the battle's type and result from it.
	co_await CleaningControl();
	if(LevelEditor::Present()) {
		co_await LoadScene("LevelEditor");
		co_await ClosePanel(::SceneType::LevelEdit);
		co_return;
	}
	co_await LoadScene("MainScene");
	// Manager_UI must exist and have its scene loaded before LobbySetting is called on it below.
	co_await LobbyLoaded();
	// Before anything is laid out: the port must find its fleet at home, whether or not it opens.
	if(BI_Ingame->BattleType == BattleType::Escort)
		BI_Ingame->SetResult_BattleEscort_ClearLocal();
	Manager_UI::Instance()->LobbySetting();
	co_await ReopenWindow();
	if(Handle<Manager_Battle> sortie = Manager_Battle::Instance())
		sortie->Battle_InspectorRefresh();
	// Last, so that the lobby is laid out and its window reopened behind the panel.
	co_await ClosePanel(::SceneType::Main);
}

// A tutorial that is running leads the player on by itself.
Routine Manager_UI_Loading::ReopenWindow()
{
	// Without a tutorial, the mode's own function from BattleReturn brings its window back; a type
	// that has none leaves the player in the plain lobby.
	const BattleType type = BI_Ingame->BattleType;
	if(DialogDirector::Present() && DialogDirector::Present()->IsTutorialStart()) {
		if(Handle<Manager_Battle> sortie = Manager_Battle::Instance())
			sortie->RT_Battle->SetActive(false);
		if(FortressMode *fortress = FortressMode::Present())
			fortress->Abandon();
	} else if(const BattleReturn::Reopen reopen = BattleReturn::Find(type))
		co_await reopen(type);
}

// More than a check: it runs the point calculation for each entry of Event_Battle, then tells
// whether there were any. The entries stay, so a second call calculates them again.
bool Manager_UI_Loading::BattleEventCheck() const
{
	for(const auto &[type, count] : Event_Battle)
		StaticFunction::EventPointCalculate(type, count, WriteTime());
	return !Event_Battle.empty();
}
