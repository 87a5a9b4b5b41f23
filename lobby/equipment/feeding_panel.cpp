/*
 * Draws an eater's proficiency, its experience and the rows of food from a copy of its figures.
 * Start takes the first copy and clears the gains; after each meal ShowMeal adds to them and takes
 * the new copy. The panel feeds nobody itself: its owner asks ExpCalculate for a number, feeds,
 * and reports back.
 */
#include "lobby/equipment/feeding_panel.h"

#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "engine/ui/text.h"
#include "lobby/equipment/cards.h"
#include "rules/growth.h"

COMPONENT(FeedingPanel)

void FeedingPanel::Start(const Eater &eater)
{
	m_Eater = eater;
	GetExp = GetProficiency = 0;
	ShowProgress();
	ShowFoods();
}

void FeedingPanel::ShowMeal(const Eater &eater, int food, int count)
{
	GetExp += count * FoodExperience(kFoods[food]);
	// The gain is the difference from the copy still held, so m_Eater may be replaced only after
	// this line.
	GetProficiency += eater.Proficiency - m_Eater.Proficiency;
	m_Eater = eater;
	ShowProgress();
	ShowFoods();
	Find(Numbered(food))->Find<GainEffect>("FX_UI_UseFood")->Play();
}

int FeedingPanel::ExpCalculate(int food) const
{
	return m_Eater.Proficiency < kTopProficiency ? HelpingsFor(kFoods[food], m_Eater.Needed - m_Eater.Experience) : 0;
}

void FeedingPanel::ShowProgress() const
{
	constexpr Vec2 kGainPlace{10, -47}; // from the end of the proficiency's text
	const Obj panel = GetHost(), bar = Find("Group_Exp");
	// At the top there is no next point: needed becomes 0, and the percentage below is then 0
	// instead of a division by zero. Otherwise 45 of 180 gives 25%.
	const int experience = m_Eater.Experience, needed = m_Eater.Proficiency < kTopProficiency ? m_Eater.Needed : 0;
	SetText(panel, "Text_Value", Format(m_Eater.Proficiency, "n0") + "%");
	SetText(panel, "Text_ExpPercent", Format(needed > 0 ? RoundToInt(float(experience) / float(needed) * 100) : 0, "n0") + "%");
	SetText(panel, "Text_GetProficiency", GetProficiency > 0 ? "+" + Format(GetProficiency, "n0") + "%" : "");
	// The gain stands right behind the proficiency, whose width is measured here, so Text_Value
	// has to be set before.
	Find("Text_GetProficiency")
	        ->Layout()
	        ->SetAnchoredPosition(kGainPlace + Vec2(Find<Text>("Text_Value")->GetPreferredWidth(), 0));

	SetText(bar, "Text_Value", OutOf(experience, needed));
	SetText(bar, "Text_GetExp", GetExp > 0 ? "+" + Format(GetExp, "n0") : "");
	// With experience 70 of 100 and 20 of it gained, this bar ends at 50 and the next at 70. Once
	// a point has been gained, the earlier experience belongs to a past point and this bar is
	// empty.
	SetFill(bar, "Image_FG", GetProficiency > 0 ? 0 : experience - GetExp, needed);
	SetFill(bar, "Image_GetExp", GetExp > 0 ? experience : 0, needed);
}

void FeedingPanel::ShowFoods() const
{
	for(int food = 0; food < int(std::size(kFoods)); food++) {
		const Obj row = Find(Numbered(food));
		if(const Ref<MaterialStatus> &material = FindIndex(Tables().MaterialStatusList, kFoods[food])) {
			SetPicture(row, "Image_Icon", "ui_material", material->ImageResource);
			SetText(row, "Text_Name", MaterialName(*material));
		}
		SetText(row, "Text_Exp/Text", "+ " + Format(FoodExperience(kFoods[food]), "n0"));
		SetText(row, "Image_BG/Text", "x " + Format(ResourceCount(kFoods[food]), "n0"));
		const int helpings = ExpCalculate(food);
		for(const char *button : {"Group_Use", "Group_UseMax"}) {
			Show(row->Find(button), "Active", helpings > 0);
			Show(row->Find(button), "Inactive", helpings == 0);
		}
		SetText(row, "Group_UseMax/Active/Text", "x " + Format(helpings, "n0"));
	}
}
