/*
 * Lets the player pick the crews in training as a draft, TrainingCrewList, that reaches the
 * records only on confirmation. Opening the popup copies the stored list into the draft, a tap
 * adds or removes one id, and ShowChoice then brings the count and the preview up to date.
 * Releasing a place leaves the draft aside and changes the stored list at once; both ways end in
 * Train.
 */
#include "lobby/equipment/training_picker.h"

#include "core/kit/elements.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "rules/fitting.h"

COMPONENT(TrainingPicker)
HANDLERS(TrainingPicker, Academy_TrainingChange, Academy_TrainingRelease)

namespace {

const BackRow s_Back(13, "AcademyTrainingList", {.closes = "Popup_AcademyTraining"});
const ItemChange s_Bar(Changed::CrewBar, "AcademyTrainingList", [] { Screen<TrainingPicker>()->Academy_TrainingListRefresh(); });

const std::vector<std::string> &InTraining() { return Player().BuildingData.AcademyData.TrainingList; }

bool Train(const std::vector<std::string> &crews)
{
	// A refusal here stops everything: nothing is written, nobody is told, and on a confirm the
	// popup stays open.
	if(!SetTraining(crews))
		return false;
	ReplaceWrite(kTrainingWrite, "", {{"TrainingList", crews}});
	ItemChange::Tell(Changed::Training);
	return true;
}

} // namespace

void TrainingPicker::Academy_TrainingListRefresh()
{
	Lobby().OpenPopup("AcademyTrainingList", Window()->GetParent());
	ItemLists &lists = *Screen<ItemLists>();
	lists.CrewSort_UISet(Window()->Find("Bar"));
	lists.CrewSorting({.NotEquip = true});
	// A refresh starts again from the stored list, so picks not yet confirmed are dropped.
	TrainingCrewList = InTraining();
	auto draw = [this](const Obj &cell, const PossessionCrew &crew) {
		CrewFrameSetting(cell, crew, true);
		Show(cell, "Image_isSelect", std::ranges::count(TrainingCrewList, crew.InstanceId) > 0);
	};
	ShowRecords(Window()->Find("ScrollView"), lists.SortCrewList, draw,
	            [this](const auto &crew) { Academy_TrainingCrewClick(crew->InstanceId); });
	ShowChoice();
}

void TrainingPicker::Academy_TrainingCrewClick(const std::string &id)
{
	PlaySound();
	// Nothing erased means the tap is a new pick. Removal comes before the limit is checked, so a
	// full list can still be thinned out.
	if(std::erase(TrainingCrewList, id) == 0) {
		if(int(TrainingCrewList.size()) >= TrainingPlaces())
			return;
		TrainingCrewList.push_back(id);
	}
	RedrawList(Window()->Find("ScrollView"));
	ShowChoice();
}

void TrainingPicker::ShowChoice() const
{
	const Obj window = Window();
	const Ref<PossessionCrew> &last = FindInstance(Player().CrewList, TrainingCrewList.empty() ? "" : TrainingCrewList.back());
	// Order does not count as a change: stored A, B against picked B, A is the same choice.
	ShowPickCount(window, int(TrainingCrewList.size()), TrainingPlaces(),
	              !std::ranges::is_permutation(TrainingCrewList, InTraining()));
	ShowPreview(window, "Group_Skill", last != nullptr);
	if(!last)
		return;
	CrewFrameSetting(window->Find("Preview"), *last, true);
	window->Find<CrewSkills>("Group_Skill")->SetCrew(*last);
}

void TrainingPicker::Academy_TrainingChange()
{
	if(!Train(TrainingCrewList))
		return;
	PlaySound("Button_Equip");
	Lobby().BackButton();
}

void TrainingPicker::Academy_TrainingRelease(Obj Target)
{
	PlaySound();
	std::vector<std::string> crews = InTraining();
	// The cast turns a negative number into a huge one, so this bound catches both ends.
	if(size_t(NumberOf(Target)) >= crews.size())
		return;
	crews.erase(crews.begin() + NumberOf(Target));
	Train(crews);
}
