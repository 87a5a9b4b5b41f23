// Scenes, tutorials and notices.

#include <sstream>

#include "core/records/story.h"
#include "tools/tables/plans.h"
#include "tools/tables/workbench.h"

namespace {

// What a line of the plan says after its speaker: "Aria face=Grave back=Back_Night picture=Picture_Cap object=Fog".
void Stage(DialogStatus &line, std::istream &words)
{
	for(std::string word; words >> word;) {
		// "back=Back_Night" becomes what "back" and name "Back_Night".
		const std::string what = word.substr(0, word.find('=')), name = word.substr(word.find('=') + 1);
		// The face extends the portrait already chosen, so the speaker must be set first:
		// "Dialog_Aria" with face=Grave becomes "Dialog_Aria_Grave".
		if(what == "face")
			(line.CharacterLeft.empty() ? line.CharacterRight : line.CharacterLeft) += "_" + name;
		else if(what == "back")
			line.BackgroundIndex = name;
		else if(what == "picture")
			line.ImageName = name;
		else if(what == "object")
			line.PrefabName = name;
		else
			throw DataError("dialogs.json: " + line.Index + " has no use for " + word);
	}
}

// The adjutant stands on the left, whoever talks with her on the right.
std::string Scenes(Workbench &bench)
{
	constexpr int kLeft = 1, kRight = 3;
	std::vector<DialogTable> scenes;
	// Each scene is a list of texts, one a line. The first word is the speaker; the same stream,
	// now past it, goes on to Stage for the rest.
	for(const auto &[index, speakers] : bench.Read<OrderedMap<std::vector<std::string>>>("dialogs.json")) {
		DialogTable scene;
		scene.Index = index;
		for(size_t number = 0; number < speakers.size(); ++number) {
			// DialogList holds shared pointers, so every line needs an object of its own; a reused
			// one would make all lines show the last.
			auto line = std::make_shared<DialogStatus>();
			std::istringstream words(speakers[number]);
			std::string speaker;
			words >> speaker;
			bool left = speaker == "Aria";
			// Set before Stage runs, which names the scene in its error.
			line->Index = index;
			// The player gets a name but no portrait, and Show keeps its default.
			if(speaker == "Player")
				line->CharacterName = "Player_00_Name";
			else {
				(left ? line->CharacterLeft : line->CharacterRight) = "Dialog_" + speaker;
				line->CharacterName = "Dialog_Name_" + speaker;
				line->Show = left ? kLeft : kRight;
			}
			// Lines count from 0 in the text keys: the first of a scene ends in "_00".
			line->DialogText = "Dialog_" + index + "_" + TwoDigits(number);
			Stage(*line, words);
			scene.DialogList.push_back(line);
		}
		scenes.push_back(scene);
	}
	return ToJson(scenes);
}
const TableMaker scenes("DialogTable", Scenes);

std::string Tutorials(Workbench &bench)
{
	constexpr int kFirstOpen = 100;
	std::vector<TutorialStatus> tutorials;
	for(const TutorialPlan &plan : bench.Read<std::vector<TutorialPlan>>("tutorials.json")) {
		bool open = plan.Number >= kFirstOpen;
		// Indices have three digits: 7 gives "007" and 12 gives "012", while 100 needs no zero.
		// From 100 on, tutorials keep an index of their own but share the "Open" texts and
		// picture.
		std::string number = (open ? "" : "0") + TwoDigits(size_t(plan.Number)), text = open ? "Open" : number;
		TutorialStatus tutorial;
		tutorial.Index = "Tutorial_" + number;
		tutorial.DialogIndex = plan.Scene;
		tutorial.TutorialType = open ? "Open" : "Compulsion";
		tutorial.Name = "Tutorial_Name_" + text;
		tutorial.StartDescription = "Tutorial_Start_" + text;
		tutorial.EndDescription = "Tutorial_End_" + text;
		tutorial.Image = "Tutorial_" + text;
		// Without a reward, the reward fields keep their defaults.
		if(!plan.Reward.empty()) {
			Goods goods = ParseGoods(plan.Reward);
			// "Crew" is a fixed word and is tried first, then the ships that the bench knows. Any
			// other name counts as a material, without a check that it exists.
			tutorial.RewardType = goods.Index == "Crew" ? "Crew" : bench.HasShip(goods.Index) ? "Warship" : "Material";
			tutorial.RewardIndex = goods.Index;
			tutorial.RewardCount = goods.Count;
		}
		tutorials.push_back(tutorial);
	}
	return ToJson(tutorials);
}
const TableMaker tutorials("TutorialStatus", Tutorials);

ContentMaker::Make Notice(const std::string &key)
{
	// The key is captured by value, because the returned function runs after the parameter, a
	// reference to a temporary, is gone.
	return [key](Workbench &bench) {
		std::vector<NoticeStatus> rows;
		for(auto &[name, row] : bench.Read<OrderedMap<NoticeStatus>>(key + ".json")) {
			// The source names each notice by its place in the map, so the row takes its key from
			// there.
			row.Key = name;
			rows.push_back(row);
		}
		return ToJson(rows);
	};
}
// The key picks the source file, here NoticeStatus.json, and equals the table's name in both
// notices.
const TableMaker lobbyNotice("NoticeStatus", Notice("NoticeStatus"));
const TableMaker conversionNotice("NoticeStatusAccountExchange", Notice("NoticeStatusAccountExchange"));

} // namespace
