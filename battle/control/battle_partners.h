#pragma once
// What a battle asks of its interface and of the rest of the game: the story, the sortie that it belongs to, the level
// editor, the fortress map, and each mode's way back into the lobby. None has to be there; a battle goes on without.
#include <span>

#include "core/game.h"
#include "core/records/ranked.h"
#include "core/records/stage_level.h"

// A part that one component plays for as long as it lives. It derives from the part's class and, once it has been
// created, calls DialogDirector::Announce(this).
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

class UnitControl;

class BattleInterface : public BattlePartner<BattleInterface> {
public:
	virtual bool GetInit() const = 0; // until then it shows nothing
	virtual void GamePause() = 0;
	virtual void Darken() = 0; // for good
	virtual void ShowCameraMode(CamModePlayType type) = 0;
	virtual void ShowDamage(const UnitControl &hurt, int damage, bool hitBelt, bool nearMiss, PierceStatus pierceStatus,
	                        bool moduleHit) = 0;
	virtual Vec3 GetScreenInputLocalPos(Vec3 pixels) const = 0;

protected:
	~BattleInterface() = default;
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

// A route or a run leads its fleet from battle to battle, with the damage that she has.
class SortieDirector : public BattlePartner<SortieDirector> {
public:
	virtual int GetFleetSurvivability(int FleetNum, int ShipNum) const = 0; // -1 for a fleet that isn't out
	virtual void SetFleetSurvivability(int FleetNum, std::span<const int> Survivability) = 0;
	// Run it on an object of the battle's own: the sortie's may be hidden.
	virtual Routine BattleEnd(bool isWin) = 0;
	virtual void ForcedDestroy() = 0;

protected:
	~SortieDirector() = default;
};

// While it is open, battles are trials of the edited level, and the back end hears nothing of them.
class LevelEditor : public BattlePartner<LevelEditor> {
public:
	virtual const StageLevelStatus &EditedLevel() const = 0;

protected:
	~LevelEditor() = default;
};

class FortressMode : public BattlePartner<FortressMode> {
public:
	virtual void Abandon() = 0; // the level too, when the player leaves for the title

protected:
	~FortressMode() = default;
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
