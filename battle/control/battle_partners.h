#pragma once
// What a battle asks of the rest of the game: the sortie window, the story, the level editor, ranked play, and each
// mode's way back into the lobby. None of them has to be there; a battle goes on without.
#include "core/game.h"
#include "core/records/battle_modes.h"
#include "core/records/ranked.h"
#include "core/records/stage_level.h"

// A part that one component plays for as long as it lives. It derives from the part's class and, once it has been
// created, calls SortieWindow::Announce(this).
template<class Part>
class BattlePartner {
public:
	static Part *Present() { return s_Component ? s_Part : nullptr; }

	template<class Player>
	static void Announce(Player *player)
	{
		s_Component = player;
		s_Part = player;
	}

protected:
	~BattlePartner() = default;

private:
	static inline Handle<Component> s_Component;
	static inline Part *s_Part = nullptr;
};

class SortieWindow : public BattlePartner<SortieWindow> {
public:
	struct Departure {
		Ref<O_BattleFront> Front; // none: the sortie has fought before and keeps its record
		DifficultyType Difficulty = DifficultyType::Normal;
	};
	virtual Departure TakeDeparture() = 0; // answers with a front once a sortie, for its first battle

	// What the fleet's ships have left from the battles before, by slot; -1 for another fleet than the sortie's.
	virtual int GetFleetSurvivability(int fleetNum, int shipNum) const = 0;
	virtual void SetFleetSurvivability(int fleetNum, const std::vector<int> &currentSurvivability) = 0;

	virtual void BattleStart() = 0;             // the battle's scene has been loaded
	virtual void HideForTutorial() = 0;         // back in the lobby, where a tutorial goes on
	virtual void Battle_InspectorRefresh() = 0; // back in the lobby, last of all
	virtual void ForcedDestroy() = 0;

protected:
	~SortieWindow() = default;
};

class DialogDirector : public BattlePartner<DialogDirector> {
public:
	virtual void DialogStart(const std::string &Index, bool isOpen) = 0;
	virtual bool IsDialog() const = 0;
	virtual bool IsTutorialStart() const = 0;
	virtual void ForcedDestroy() = 0;

protected:
	~DialogDirector() = default;
};

// While it is open, battles are trials of the edited level, and the back end hears nothing of them.
class LevelEditor : public BattlePartner<LevelEditor> {
public:
	virtual const StageLevelStatus &EditedLevel() const = 0;

protected:
	~LevelEditor() = default;
};

// Announced once, at file level.
class RankedPlay {
public:
	struct Calls {
		const PvpFleetInfo *(*opponentFleet)() = nullptr; // null when nobody is to be fought
		PvpFleetInfo (*ownFleet)(int fleetNum) = nullptr;
		Routine (*settle)(ObjectiveResultType result) = nullptr; // asks for the ranking, then applies the result
	};
	explicit RankedPlay(Calls calls);
	static const Calls *Present();
};

// How a mode opens its window again when the lobby is back after a battle, still behind the loading panel:
//
//     const BattleReturn bermuda({BattleType::Bermuda}, [](BattleType) -> Routine { ... });
class BattleReturn {
public:
	using Reopen = Routine (*)(BattleType type);
	BattleReturn(std::initializer_list<BattleType> types, Reopen reopen);
	static Reopen Find(BattleType type); // null: the lobby's home
};

// One of the two units that meet on the fortress map, as a battle needs it.
struct FortressSide {
	Handle<Component> Object; // on the map
	int PlayerNumber = 0;     // 0 is the player
	PvpFleetInfo FleetInfo;
	std::vector<bool> Live;      // by slot
	float SurvivabilityRate = 1; // of the whole unit, its armour included
};

struct FortressEncounter {
	FortressSide Unit, Target;
};
