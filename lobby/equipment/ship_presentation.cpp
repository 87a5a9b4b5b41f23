/*
 * Presents ships one at a time in front of a hidden lobby. m_Ships is both the queue and the sign
 * that a presentation runs: GroupShipPresentation adds to it, Begin clears the stage once, and
 * Present plays its first ship. ShipPresentationEnd removes her and either starts Present again or
 * calls RestoreLobby, which then runs the listeners gathered on the way.
 */
#include "lobby/equipment/ship_presentation.h"

#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/lobby.h"
#include "specs/ship_spec.h"

COMPONENT(ShipPresentation, Film)
HANDLERS(ShipPresentation, ShipPresentationSkip, ShipPresentationEnd)

namespace {

constexpr float kBeforeReveal = 0.45f, kAfterReveal = 0.3f;

// The way back would close a screen that is hidden, and lose what waits for the presentation's end.
const BackClaim s_NoWayBack(0, [] { return Screen<ShipPresentation>() && Screen<ShipPresentation>()->IsRunning(); });

// "DD" gives Text_Shiptype_DD_Full; a category outside the three named ones falls to the carrier's
// text.
std::string ClassName(const std::string &category)
{
	const bool isWarship = category == "BB" || category == "CL" || category == "DD";
	return LocalizationText("Text_Shiptype_" + (isWarship ? category : "CV") + "_Full");
}

void FadeIn(const Obj &element)
{
	element->SetActive(true);
	Lobby().TweenAlpha(element->Get<CanvasGroup>(), 0, 1, Manager_UI::kFade);
}

} // namespace

void ShipPresentation::GroupShipPresentation(const std::vector<std::string> &indexes, Listener afterwards)
{
	// Read before the queue grows: a second Begin during a run would start the first ship's film
	// again.
	const bool wasRunning = IsRunning();
	for(const std::string &index : indexes)
		if(const Ref<O_ShipSpecStatus> &ship = FindIndex(Tables().ShipSpecStatusList, index))
			m_Ships.push_back(ship);
	// No index was known and nothing runs, so no later end would call the listener.
	if(!IsRunning())
		return afterwards();
	m_Afterwards.push_back(std::move(afterwards));
	if(!wasRunning)
		StartRoutine(Begin());
}

Routine ShipPresentation::Begin()
{
	co_await While(AreWindowsMoving); // what is being closed must not come back
	Manager_UI &lobby = Lobby();
	// Only screens that are active now are noted, so RestoreLobby cannot open one that was closed
	// before.
	for(const Obj &screen : GetObject().Children())
		if(screen->IsActiveSelf() && screen != lobby.BGObj && screen->GetName() != "Top")
			m_Hidden.push_back(screen);
	m_Hidden.push_back(lobby.NavalBase);
	for(const Obj &hidden : m_Hidden)
		hidden->SetActive(false);
	lobby.TopBarEnable(false);
	Popup()->SetActive(true);
	Film->SetActive(true);
	co_await Present();
}

Routine ShipPresentation::Present()
{
	const Ref<O_ShipSpecStatus> ship = m_Ships.front();
	const Obj popup = Popup();
	const Handle<ShipFilm> film = Film->Get<ShipFilm>();
	film->StartDirector(ship->ObjectResourceIndex, ship->Grade);
	Show(popup, "Image_BG");
	ShowMarks(popup, "Group_Star", ship->Grade);
	SetText(popup, "Text_Tier", CarrierTier(ship->Grade));
	SetText(popup, "Text_Type", ClassName(ship->Category));
	SetText(popup, "Text_Name", LocalizationText(ship->NameIndex));
	co_await While([&] { return !film->isPreEnd(); });
	Show(popup, "Image_BG", false);
	co_await Reveal(ship->Category == "CV" ? "Text_Tier" : "Group_Star");
}

Routine ShipPresentation::Reveal(const char *grade)
{
	// Held until the routine ends, that is for 0.45 s, two fades and 0.3 s.
	const InputHold hold;
	co_await Seconds(kBeforeReveal);
	FadeIn(Popup()->Find(grade));
	co_await Seconds(Manager_UI::kFade);
	FadeIn(Popup()->Find("Text_Type"));
	FadeIn(Popup()->Find("Text_Name"));
	co_await Seconds(Manager_UI::kFade);
	Show(Popup(), "Image_Close");
	co_await Seconds(kAfterReveal);
}

void ShipPresentation::ShipPresentationSkip()
{
	if(const Handle<ShipFilm> film = Film->Get<ShipFilm>(); !film->isPreEnd())
		film->SkipDirector();
}

void ShipPresentation::ShipPresentationEnd()
{
	// The close image appears last in Reveal and is hidden first here, so a call before the reveal
	// or a second one in a row drops no ship.
	if(!Popup()->Find("Image_Close")->IsActiveSelf())
		return;
	for(const char *revealed : {"Image_Close", "Text_Type", "Text_Name", "Group_Star", "Text_Tier"})
		Show(Popup(), revealed, false);
	Film->Get<ShipFilm>()->CinematicEnds();
	m_Ships.pop_front();
	if(IsRunning())
		StartRoutine(Present());
	else
		RestoreLobby();
}

void ShipPresentation::RestoreLobby()
{
	Film->SetActive(false);
	Popup()->SetActive(false);
	for(const Obj &hidden : std::exchange(m_Hidden, {}))
		if(hidden)
			hidden->SetActive(true);
	Lobby().TopBarEnable(true);
	PlaySound("SFX_Acquired");
	// Emptied before the calls, since a listener may start a new presentation and add to the list.
	for(const Listener &afterwards : std::exchange(m_Afterwards, {}))
		afterwards();
}
