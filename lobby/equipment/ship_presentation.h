#pragma once
// The entrance of a new ship: a film of her, then her grade, class and name. All else of the lobby is hidden
// meanwhile and comes back as it was. Several ships follow one another, each after the player's close.

#include <deque>

#include "core/game.h"

struct O_ShipSpecStatus;

// What shows the ship. Its object is active only during a presentation.
class ShipFilm : public Component {
public:
	virtual void StartDirector(const std::string &model, int grade) = 0;
	virtual bool isPreEnd() const = 0; // its last part has begun
	virtual void SkipDirector() = 0;   // to that
	virtual void CinematicEnds() = 0;
};

class ShipPresentation : public Component {
public:
	Obj Film; // bears the ShipFilm

	// By their index, after any that are being presented. `afterwards` is called when the lobby is back: a result
	// opens then, a tutorial goes on.
	void GroupShipPresentation(const std::vector<std::string> &indexes, Listener afterwards = {});
	void ShipPresentationStart(const std::string &index, Listener afterwards = {}) { GroupShipPresentation({index}, afterwards); }
	void ShipPresentationSkip();
	void ShipPresentationEnd();
	bool IsRunning() const { return !m_Ships.empty(); }

private:
	Obj Popup() const { return Find("Popup_ShipPresentation"); }
	Routine Begin();
	Routine Present();
	Routine Reveal(const char *grade);
	void RestoreLobby();

	std::deque<Ref<O_ShipSpecStatus>> m_Ships; // the first is being presented
	std::vector<Listener> m_Afterwards;
	std::vector<Obj> m_Hidden;
};
