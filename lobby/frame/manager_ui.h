#pragma once
// The frame of the lobby's interface: which windows are open, how they come and go, the top
// bar with the player's resources, the input lock, and the selections that screens share.
//
// It lives with the lobby scene. Each screen is a component of its own on the same object, where
// its layout puts it: <tree into="MainScene/Manager_UI"> <MailBox/> <o name="Popup_Mail"> ...
// Code reaches it by Screen<MailBox>(), layouts bind its handlers as "Manager_UI.Mail_Start".
// Screens bring their own rows for the back action (back_row.h), their place on the lobby's
// buttons (facility_screen.h) and their countdowns (window_clock.h).
//
// Declared here once, written in one file a concern: window_path, back_action, presentations,
// timed_changes, top_bar, resources, lobby_life, home_buildings, red_dots.

#include "core/kit/singleton.h"
#include "core/records/catalogue.h"
#include "core/records/events.h"
#include "core/records/facility_tables.h"
#include "core/records/owned.h"
#include "core/records/player.h"
#include "core/records/unit_spec.h"

namespace engine {
class CanvasGroup;
class Image;
class ScrollRect;
class Text;
class TouchReceiver;
} // namespace engine

struct MaterialStatus;
class BackRow;
class O_CalculateShip;
struct BackAction;

class Manager_UI : public Orvendale::Singleton<Manager_UI> {
public:
	// --- Set in the scene
	std::vector<Handle<TouchReceiver>> graphicRaycasters; // of the lobby's canvases; the input lock switches them
	Obj RT_Lobby;                                         // the lobby home
	Obj RT_Mail, RT_Event;
	Obj BGObj; // the busy overlay
	Obj NavalBase, ShipContainer;
	bool isTutorial = true; // the next due lobby tutorial starts by itself

	// --- Windows
	std::string CurrentWindow = "Lobby"; // names of the open windows, joined by "_"
	RoutineHandle BackButtonRoutine;
	RoutineHandle TaskForceRoutine; // the task force's roll: no way back while it runs
	bool IgnoreBackGround = false;  // the next request for the busy overlay is passed over
	bool m_isSkip = false;          // timed changes jump to their end

	// --- How far the lobby is
	bool isMainSceneLoaded = false;
	bool isFirstPopup = false; // the event board opens by itself, once a day
	bool isLimitCheck = false; // the daily check is under way

	// --- What screens show, and pass on to one another
	Ref<EventStatus_Basic> CurrentLimitEvent;
	Obj RT_Quest_TypeSelect, RT_Event_EventTypeSelect; // the chosen tabs of the quests and of the event board
	std::string Current_BuildingLevelType;
	std::string QuestAdsIndex; // the quest whose ad is being watched
	float isQuickBuildingLevel = 0;
	Ref<PossessionShip> Current_ShipData; // in the ship window
	Ref<O_CalculateShip> Current_ShipStatus;
	Obj RT_CurrentCrew_Select, RT_CurrentPart_Select, RT_CurrentAircraft_Select; // the chosen slots of her equipment
	std::vector<std::string> Ship_EquipItemType; // of the parts that she has or that are picked, while her picker is open

	void OnCreated() override;
	void OnStep() override;

	// --- The window path
	// Adds a window, or replaces the whole path; lays the top bar out again when asked to.
	void WindowChange(bool isAdd, const std::string &Window, bool TopSetting);
	std::vector<std::string> WindowSegments() const;
	// Shows a popup as a window of that name. One that is shown already stays as it is, to be filled anew.
	void OpenPopup(const std::string &Window, Obj Popup);
	void BackButton();
	void HomeButton();
	void LobbyButtonClick(std::string Name);
	void GameExit();
	void AdsStart(std::string Type);
	void LinkButton(std::string Link);
	void Navigation(std::string Target);
	void DiamondGo();
	Routine DiamondNeedStart();
	Routine DiamondNeedEnd();

	// --- Showing and hiding panels, with input locked
	void ClickBlock(bool isClick); // false locks all touches of the lobby, true releases them; nothing is counted
	bool IsInputLocked() const;
	void BackGroundUseStart();
	void BackGroundUseEnd();
	void Skip() { m_isSkip = true; }
	Routine UIObjStartPresentation(Obj Target, float Timer = kFade);
	Routine UIObjEndPresentation(Obj Target, float Timer = kFade);
	Routine Lobby_StartPresentation();
	Routine Lobby_EndPresentation();
	// Runs the first to its end, waits while the back end is busy, then runs the second. Either may be empty.
	Routine Presentation_End_Start(Routine end, Routine start = {});

	// --- Timed changes. Each starts at once and ends by itself; the last one written counts.
	void TweenAlpha(Handle<CanvasGroup> group, float start, float end, float time);
	void TweenAlpha(Handle<Image> image, float start, float end, float time);
	void TweenAlpha(Handle<Text> text, float start, float end, float time);
	void TweenColor(Handle<Image> image, Color start, Color end, float time);
	void TweenColor(Handle<Text> text, Color start, Color end, float time);
	void TweenScale(Obj element, Vec3 start, Vec3 end, float time);
	void TweenRotation(Obj target, Quat start, Quat end, float time);
	void ShakeUI(Obj target, float amount, float interval, float time);
	void TextEffect(Handle<Text> text, std::string curstring, float countpersecond);
	void NumberCounting(Handle<Text> text, std::string str, int start, int end, float time);
	void ScrollinertiaCancel(Handle<ScrollRect> scrollRect);
	void TextSet(Handle<Text> text, const std::string &Value);
	void TextSet(Handle<Text> text, const std::string &Value, Color TextColor);
	void CircleButtonClick(Obj Target);

	// --- Top bar
	void TopBarSetting();
	void TopBarEnable(bool isEnable);

	// --- Resources
	void ResourceChange(MaterialData &materialData, int count, bool isRefresh, bool isNoLimit);
	void ResourceChange(const std::string &materialIndex, int count, bool isRefresh, bool isNoLimit);
	void ResourceSetting(std::string_view ResourceSet); // the counters to show, joined by "_"
	void ResourceRefresh();
	void PlayerRefresh();
	// Fills a price widget; true when the player can pay.
	bool ResourceConditionSet(Obj node, const std::string &ResourceIndex, int Price);
	bool ResourceConditionSet(Obj node, const MaterialStatus &materialStatus, const MaterialData &materialData, int Price);

	// --- After every load into the lobby
	void LobbySetting();
	void LobbyUIOBjSetting(); // the home's buildings and buttons
	void RedDotSetting();
	void Event_ReddotSetting();
	void Quest_ReddotSetting();

	static constexpr float kFade = 0.15f;

private:
	using Change = std::function<void(float)>;
	// Calls `show` every frame with how far the change is, 0 to exactly 1.
	Routine _Change(float time, bool realTime, bool canSkip, Change show);
	Routine _TextEffect(Handle<Text> text, std::string curstring, float countpersecond);
	Routine _ShakeUI(Obj target, float amount, float interval, float time);
	Routine _CircleButtonClick(Obj Target);
	Routine _BackButton();
	Routine CloseWindow(const BackRow &row, BackAction &action);
	Routine _HomeButton();
	Routine _LobbyButtonClick(std::string Name);
	Routine _LobbySubButtonClick(std::string Name);
	Routine _TopBarEnable(bool isEnable);
	Routine _DiamondGo();
	Routine GameExitStartPresentation();
	Routine GameExitEndPresentation();
	void DailyLimitCheck();

	RoutineHandle m_TopBarRoutine;
};

// A screen on the lobby's frame; none while the lobby is not loaded.
template<class T>
Handle<T> Screen()
{
	const Handle<Manager_UI> &frame = Manager_UI::Instance();
	return frame ? frame->template Get<T>() : nullptr;
}
