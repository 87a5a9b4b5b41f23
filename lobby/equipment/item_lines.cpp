/*
 * Turns the records of parts, aircraft, crews and commanders into texts and icons, finding each
 * line of a layout by its name or number. Parts are grown by ScaledPart before their effects are
 * shown, and both views of an aircraft draw on WeaponLines, which goes by its category. CrewSkills
 * alone keeps state: a grown copy of the crew's row and the chosen icon, both set by SetCrew and
 * read by Describe. The commander functions get everything from their caller.
 */
#include "lobby/equipment/item_lines.h"

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "specs/commander_skills.h"

COMPONENT(CrewSkills)
HANDLERS(CrewSkills, Crew_SkillClick)

using namespace StaticFunction;

namespace {

// The value is a percentage already and is not multiplied: 12.5 gives "12.5%".
std::string Percent(float value) { return Format(value, "0.#") + "%"; }

// Serves both views: ShowAircraftLines places an entry by its order and writes its Label, while
// ShowAircraftGroups looks up its Name and writes the Value alone.
struct AircraftLine {
	const char *Name;  // as layouts call it: "Text_" and this
	const char *Label; // a text's key
	std::string Value;
};

// What its weapon does, the damage first; none for a kind that carries none.
std::vector<AircraftLine> WeaponLines(const O_AircraftSpecStatus &aircraft)
{
	if(const O_FighterSpec &guns = aircraft.Fighter; aircraft.Category == "F")
		return {{"Damage", "Stat_Ship_Damage", Format(guns.Damage, "n0")},
		        {"RoundPerMin", "Stat_Ship_RoundPerMin", Format(guns.RoundPerMin, "0.##")},
		        {"Accuracy", "Stat_Ship_Accuracy", Percent(guns.Accuracy)}};
	if(const O_DiveBomberSpec &bombs = aircraft.DiveBomber; aircraft.Category == "D")
		return {{"Damage", "Stat_Ship_Damage", Format(bombs.Damage, "n0")},
		        {"Penetration", "Stat_Ship_Penetration", Format(bombs.Penetration, "n0")},
		        {"Precision", "Stat_Ship_MainGun_Precision", Format(bombs.Precision, "0.#")},
		        {"FireChance", "Stat_Ship_MainGun_FireChance", Percent(bombs.FireChance)}};
	// The speed is turned into knots for the player: 200 in battle reads as 50.
	if(const O_TorpedoBomberSpec &torpedo = aircraft.TorpedoBomber; aircraft.Category == "T")
		return {{"Damage", "Stat_Ship_Damage", Format(torpedo.Damage, "n0")},
		        {"Range", "Stat_Ship_Range", Format(torpedo.Range, "0.##")},
		        {"TorpedoSpeed", "Stat_Ship_Torpedo_TorpedoSpeed", Format(TorpedoKnots(torpedo.TorpedoSpeed), "n0")},
		        {"FloodChance", "Stat_Ship_Torpedo_FloodChance", Percent(torpedo.FloodChance)}};
	return {};
}

// Both views name these three rows alike; the child that takes the figure can differ, hence
// valueName.
void ShowFuselage(const Obj &group, const O_AircraftSpecStatus &aircraft, const char *valueName = "Text_Value")
{
	SetText(group->Find("Text_Survivability"), valueName, Format(aircraft.Fuselage.Survivability, "n0"));
	SetText(group->Find("Text_MaxSpeed"), valueName, Format(aircraft.Fuselage.MaxSpeed, "n0"));
	SetText(group->Find("Text_Evasion"), valueName, Format(aircraft.Fuselage.Evasion, "n0"));
}

// The line under a skill that names the proficiency it needs; red while that is not reached.
void ShowSkillCondition(const Obj &panel, int required, bool isReached)
{
	SetText(panel, "Text_Condition", LocalizationText("UI_Menu_HQ_03_01_Skills_Required", required), isReached ? Gray : Red);
}

} // namespace

O_PartStatus ScaledPart(const PossessionPart &part)
{
	const Ref<O_PartStatus> &row = FindIndex(Tables().PartStatusList, part.Index);
	// SetValue changes the row it is called on, so it works on a copy and the table keeps its base
	// values. An unknown index gives an empty row instead of a failure.
	O_PartStatus scaled = row ? *row : O_PartStatus();
	scaled.SetValue(part.Grade, part.Level, part.EnhanceLevel);
	return scaled;
}

std::string PartEffectValue(const O_PartStatus &part, int effect)
{
	return Format(Nearest(part.Value, effect), "0.##") + AmountUnit(Nearest(part.Calculate, effect));
}

void ShowPartEffects(const Obj &group, const O_PartStatus &part, const char *valueName)
{
	for(size_t i = 0; i < kPartEffects; i++) {
		const Obj line = group->Find(Numbered(int(i)));
		// The size is tested before the entry is read, so a part with two categories hides line
		// "02", and an empty category hides its own line.
		line->SetActive(i < part.Category.size() && !part.Category[i].empty());
		if(!line->IsActiveSelf())
			continue;
		// Type and Calculate are read without a test of their size, so they must reach as far as
		// the last category that is not empty.
		SetText(line, "", PartEffectDescription(part.Category[i], part.Type[i], part.Calculate[i], 0));
		SetText(line, valueName, PartEffectValue(part, int(i)));
	}
}

void ShowPartTitle(const Obj &window, const O_PartStatus &part)
{
	SetText(window, "Image_TopBG/Text_Title", GetPartCategoryString(part.EquipmentType));
	SetPicture(window, "Image_TopBG/Image_Icon", "ui_general", CategoryIconResource("Part", part.EquipmentType));
	SetText(window, "Image_TopBG/Text_Name", LocalizationText(part.NameIndex));
}

void ShowAircraftLines(const Obj &group, const O_AircraftSpecStatus &aircraft, const char *valueName)
{
	ShowFuselage(group, aircraft, valueName);
	const std::vector<AircraftLine> lines = WeaponLines(aircraft);
	// Three lines for a fighter, four for a dive or torpedo bomber, and none for another category.
	ShowMarks(group, "", int(lines.size()));
	for(size_t i = 0; i < lines.size(); i++) {
		const Obj line = group->Find(Numbered(int(i)));
		SetText(line, "", LocalizationText(lines[i].Label));
		SetText(line, valueName, lines[i].Value);
	}
}

void ShowAircraftGroups(const Obj &parent, const O_AircraftSpecStatus &aircraft)
{
	for(auto [category, name] : {std::pair{"F", "Group_Fighter"}, {"D", "Group_Divebomber"}, {"T", "Group_TorpedoBomber"}}) {
		const Obj group = parent->Find(name);
		// Each group is switched on or off, so one left from an aircraft shown before disappears.
		// A category other than these three hides them all.
		group->SetActive(aircraft.Category == category);
		if(!group->IsActiveSelf())
			continue;
		SetText(group, "Text_Name", LocalizationText(aircraft.NameIndex));
		ShowFuselage(group, aircraft);
		for(const AircraftLine &line : WeaponLines(aircraft))
			SetText(group, "Text_" + std::string(line.Name) + "/Text_Value", line.Value);
	}
}

void CrewSkills::SetCrew(const PossessionCrew &crew, bool keepChoice)
{
	const Ref<O_CrewStatus> &row = FindIndex(Tables().CrewStatusList, crew.Index);
	m_Crew = row ? *row : O_CrewStatus();
	// Grows the values in the copy; Describe later reads both the values and the proficiency from
	// it.
	m_Crew.SetProficiency(float(crew.Proficiency));
	for(int skill : {0, 1})
		SetPicture(Find(Numbered(skill)), "Image_Icon", "ui_commander_crew", Nearest(m_Crew.SkillResource, skill));
	// Only the second skill is covered and locked. It opens at exactly the required proficiency,
	// the same limit at which Describe stops drawing the condition in red.
	for(const char *mark : {"01/Image_Cover", "01/Image_Lock"})
		Show(GetHost(), mark, crew.Proficiency < kCrewSkillProficiency[1]);
	// The first call has no icon chosen yet, so it takes "00" even with keepChoice; Describe needs
	// an icon to read the number from.
	if(!keepChoice || !RT_CrewSkill_Select)
		Choose(RT_CrewSkill_Select, Find("00"));
	// Runs even when the choice stays, because a crew that has grown has new values under the same
	// icon.
	Describe();
}

void CrewSkills::Crew_SkillClick(Obj Target)
{
	PlaySound();
	if(Choose(RT_CrewSkill_Select, Target))
		Describe();
}

void CrewSkills::Describe() const
{
	const Obj panel = GetHost();
	// The icon's name is its number: "01" gives skill 1, which picks the entry in the crew's lists
	// and in the required proficiencies.
	const int skill = NumberOf(RT_CrewSkill_Select), required = kCrewSkillProficiency[skill];
	SetText(panel, "Text_Description",
	        LocalizationText(Nearest(m_Crew.SkillDescription, skill), Format(Nearest(m_Crew.SkillValue, skill), "0.##"),
	                         Format(Nearest(m_Crew.SkillTermValue, skill))));
	// A narrow panel has the description alone.
	if(panel->TryFind("Text_SkillName"))
		SetText(panel, "Text_SkillName", LocalizationText(Nearest(m_Crew.SkillName, skill)));
	if(panel->TryFind("Text_Condition"))
		ShowSkillCondition(panel, required, m_Crew.GetProficiency() >= float(required));
}

void ShowCommanderSkill(const Obj &icon, const CommanderStatus &commander, int skill, int proficiency)
{
	SetPicture(icon, "Image_Icon", "ui_commander_crew", Nearest(commander.SkillResource, skill));
	// A skill that does not grow is never covered here, whatever the proficiency. One that grows
	// is covered until its own limit is reached.
	for(const char *mark : {"Image_Cover", "Image_Lock"})
		Show(icon, mark, kCommanderSkills[skill].Grows && proficiency < kCommanderSkills[skill].Proficiency);
}

void DescribeCommanderSkill(const Obj &panel, const CommanderStatus &commander, int skill, int proficiency)
{
	const auto [required, grows] = kCommanderSkills[skill];
	// A growing skill gives its full value times the proficiency in percent, cut to two decimals:
	// 12.5 at 33 makes 412.5, then 412, then 4.12. Rounding down keeps the text from promising
	// more than that. Other skills show the full value at once.
	const float full = Nearest(commander.SkillValue, skill), value = grows ? std::floor(full * float(proficiency)) / 100 : full;
	SetText(panel, "Text_SkillName", LocalizationText(Nearest(commander.SkillName, skill)));
	SetText(panel, "Text_Description", LocalizationText(Nearest(commander.SkillDescription, skill), Format(value, "0.##")));
	ShowSkillCondition(panel, required, proficiency >= required);
}
