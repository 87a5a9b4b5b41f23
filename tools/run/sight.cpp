/*
 * Judges the interface by what a touch would reach. FindTouchables walks the active objects under
 * the roots and keeps those that take taps or drags and that a hit test really gives at the point
 * found for them. WindowsSeen gathers, look by look, the names of windows and popups that were
 * shown, and prints them beside the popups that stayed shut. WhatHidesHome names the first thing
 * that keeps the lobby's home from being used.
 */
#include "tools/run/sight.h"

#include <cstdio>

#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/manager_game.h"
#include "engine/draw/device.h"
#include "engine/journey/player.h"
#include "engine/platform/platform.h"
#include "engine/ui/controls.h"
#include "lobby/frame/manager_ui.h"

namespace {

constexpr unsigned Bit(PointerKind kind) { return 1u << int(kind); }
constexpr unsigned kTaps = Bit(PointerKind::Press) | Bit(PointerKind::Click);
constexpr unsigned kDrags = Bit(PointerKind::BeginDrag) | Bit(PointerKind::Drag);

unsigned EventsOf(const Object &object)
{
	unsigned events = 0;
	for(const Component *component : object.Components())
		if(!component->IsDestroyed() && component->IsActive())
			events |= component->GetType().pointerEvents;
	return events;
}

// The object that is hit passes the touch up to its nearest ancestor, itself included, that takes
// one of these events, and that has to be the element. A plain label on a button thus counts as
// the button, while a button on a panel keeps the touch from the panel.
bool Reaches(Vec2 point, const Object &element, unsigned events)
{
	if(point.x < 0 || point.y < 0 || point.x > float(GetScreen().width) || point.y > float(GetScreen().height))
		return false;
	Obj taker = HitTest(point);
	while(taker && !(EventsOf(*taker) & events))
		taker = taker->GetParent();
	return taker.get() == &element;
}

// The middle of a backdrop is covered by its popup, and a slider is meant to be touched anywhere.
bool FindPoint(Touchable &control, RandomSource &chance)
{
	constexpr int kTries = 4;
	const Object &element = *control.Element;
	const Rect area = element.Layout() ? element.Layout()->GetScreenRect() : Rect{};
	// Try 0 is the element's own touch point, and 1 to 4 are random points in its rectangle. A
	// slider begins at 1, and an element without a layout has no tries beyond 0.
	const int first = element.Get<Slider>() ? 1 : 0, last = element.Layout() ? kTries : 0;
	for(int i = first; i <= last; i++) {
		const float across = chance.Value(), up = chance.Value();
		control.Point = glm::round(i == 0 ? TouchPoint(element) : Vec2(area.x + area.width * across, area.y + area.height * up));
		if(Reaches(control.Point, element, control.Taps ? kTaps : kDrags))
			return true;
	}
	return false;
}

void Describe(Touchable &control)
{
	constexpr std::string_view kWaysOut[] = {"Close", "Back", "Home", "Image_BG", "Cancel", "Retreat", "Exit"};
	const Object &element = *control.Element;
	control.Kind = control.Path = element.GetPath();
	for(const Obj &child : element.Children())
		if(child->IsActive())
			control.Kind += " " + child->GetName();
	// Makes rows one kind: "List/Row_12" showing "Icon_3" becomes "List/Row_ Icon_". The letter is
	// unsigned because isdigit is undefined for negative values.
	std::erase_if(control.Kind, [](unsigned char letter) { return std::isdigit(letter); });

	const std::string &name = element.GetName();
	const Handle<Image> image = element.Get<Image>();
	const std::string look = image && image->GetSprite() ? image->GetSprite()->name : "";
	control.Confirms = name == "Image_Active" || look == "Button_Gold" || look == "Button_Red";
	control.Leaves = std::ranges::any_of(kWaysOut, [&](std::string_view word) { return name.ends_with(word); });
}

void Collect(const Obj &object, RandomSource &chance, std::vector<Touchable> &found)
{
	// An inactive object takes its whole branch out of the search.
	if(!object || !object->IsActive())
		return;
	if(const unsigned events = EventsOf(*object); events & (kTaps | kDrags)) {
		const Handle<Control> control = object->Get<Control>();
		Touchable touchable{object, {}, {}, {}, bool(events & kDrags), bool(events & kTaps)};
		// An object without a Control counts as ready. One whose Control isn't interactable is
		// left out, though its children are still searched.
		if((!control || control->IsInteractable()) && FindPoint(touchable, chance)) {
			Describe(touchable);
			found.push_back(std::move(touchable));
		}
	}
	for(int i = 0; i < object->ChildCount(); i++)
		Collect(object->GetChild(i), chance, found);
}

bool IsPopup(const std::string &name)
{
	// "Popup_Tutorial" and "ShipPopup" pass; "Popup" alone and "Image_Popup" don't.
	return name.starts_with("Popup_") || (name.ends_with("Popup") && name != "Popup" && !name.starts_with("Image_"));
}

void CollectPopups(const Obj &object, std::vector<std::pair<Obj, std::string>> &popups)
{
	// Unlike Collect, this doesn't stop at inactive objects, so that a popup nobody has opened is
	// known too.
	if(IsPopup(object->GetName()))
		popups.emplace_back(object,
		                    object->GetParent() ? object->GetParent()->GetName() + "/" + object->GetName() : object->GetName());
	for(const Obj &child : object->Children())
		CollectPopups(child, popups);
}

} // namespace

std::vector<Touchable> FindTouchables(RandomSource &chance)
{
	std::vector<Touchable> found;
	for(const Obj &root : World::Get().AllRoots())
		Collect(root, chance, found);
	return found;
}

void WindowsSeen::Look()
{
	// Handles whose object is gone have to go first, since the popups are dereferenced below.
	std::erase_if(m_Searched, [](const Obj &root) { return !root; });
	std::erase_if(m_Popups, [](const auto &popup) { return !popup.first; });
	// A root is walked once, on the first look that meets it; later looks ask whether the popups
	// found there are shown.
	for(const Obj &root : World::Get().AllRoots())
		if(std::ranges::find(m_Searched, root) == m_Searched.end())
			CollectPopups(m_Searched.emplace_back(root), m_Popups);
	m_IsPopupShown = false;
	for(const auto &[popup, name] : m_Popups) {
		const bool isShown = IsShown(*popup);
		m_IsPopupShown |= isShown;
		(isShown ? m_Reached : m_Existing).insert(name);
	}
	if(const Handle<Manager_UI> &lobby = Manager_UI::Instance())
		m_Reached.insert(lobby->WindowSegments().back());
	else if(Manager_Game::Instance())
		m_Reached.insert("Battle/" + std::string(EnumName(Manager_UI_Loading::Instance()->BI_Ingame->BattleType)));
}

void WindowsSeen::Print() const
{
	// A popup can be in both sets, hidden at one look and shown at another; having been shown once
	// is enough.
	std::set<std::string> missed = m_Existing;
	std::erase_if(missed, [&](const std::string &name) { return m_Reached.contains(name); });
	PrintNames("Windows reached", m_Reached);
	PrintNames("Popups not reached", missed);
}

std::string WhatHidesHome()
{
	const Handle<Manager_UI> &lobby = Manager_UI::Instance();
	// The checks run from the scene down to single panels, and the first that fails gives the
	// answer. The later ones rely on this one for a lobby that exists.
	if(!lobby || Manager_UI_Loading::Instance()->m_SceneType != SceneType::Main)
		return "the scene is " + World::Get().ActiveScene().GetName();
	if(lobby->CurrentWindow != "Lobby")
		return "the window is " + lobby->CurrentWindow;
	Vec2 point{0};
	if(std::string blocker; !JourneyPlayer::CanReach("Manager_UI/Lobby/Battle", point, blocker))
		return "the home's button for battle is out of reach: " + blocker;
	// Besides RT_Lobby and "Top", a shown child is in the way only if it has a Control below it.
	for(const Obj &child : lobby->GetObject().Children())
		if(child != lobby->RT_Lobby && child->GetName() != "Top" && IsShown(*child) && child->GetBelow<Control>())
			return "'" + child->GetPath() + "' is left open";
	return "";
}

void PrintNames(const char *title, const std::set<std::string> &names)
{
	std::printf("%s (%zu):", title, names.size());
	for(const std::string &name : names)
		std::printf(" %s", name.c_str());
	std::printf("\n");
}
