#pragma once
// The lines in which popups tell what a part does, what a crew can and how an aircraft flies.

#include "core/game.h"
#include "core/records/owned.h"
#include "specs/aircraft_spec.h"
#include "specs/equipment_spec.h"

// --- Parts
constexpr int kPartEffects = 3;
// The part's row with the effects that it has grown to.
O_PartStatus ScaledPart(const PossessionPart &part);
std::string PartEffectValue(const O_PartStatus &part, int effect);
// Fills the lines "00" to "02" of the group and hides those that the part has no effect for.
void ShowPartEffects(const Obj &group, const O_PartStatus &part, const char *valueName = "Text_Value");
// The title bar of a popup about it.
void ShowPartTitle(const Obj &window, const O_PartStatus &part);

// --- Torpedoes
// A battle lasts minutes, so they run four times as fast as real ones. The player is told the knots that they stand for.
inline double TorpedoKnots(double speedInBattle) { return speedInBattle / 4; }

// --- Aircraft
// Its fuselage, and its weapon in the lines "00" to "03", whose labels go by its kind.
void ShowAircraftLines(const Obj &group, const O_AircraftSpecStatus &aircraft, const char *valueName = "Text_Value");
// Of the three groups below `parent`, fills and shows that of the aircraft's kind.
void ShowAircraftGroups(const Obj &parent, const O_AircraftSpecStatus &aircraft);

// --- Crews
// A crew's two skills as icons "00" and "01", and beside them the words on the chosen one. The panel keeps its
// crew and its choice, so every screen that shows skills only says whose they are.
class CrewSkills : public Component {
public:
	// Starts on the first skill, or stays on the chosen one for a crew that has grown.
	void SetCrew(const PossessionCrew &crew, bool keepChoice = false);
	void Crew_SkillClick(Obj Target);

private:
	void Describe() const;

	O_CrewStatus m_Crew;
	Obj RT_CrewSkill_Select;
};

// --- Commanders, by the place of a skill among their four
void ShowCommanderSkill(const Obj &icon, const CommanderStatus &commander, int skill, int proficiency);
void DescribeCommanderSkill(const Obj &panel, const CommanderStatus &commander, int skill, int proficiency);
