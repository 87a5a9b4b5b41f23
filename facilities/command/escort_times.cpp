// The escorts' clocks run in every window: the port's label counts the fleets that are away, and its red dot tells of
// a convoy under attack. The port's map gets each stage's risk and time.

#include "core/helpers/static_function.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "facilities/command/manager_port.h"
#include "lobby/frame/known_elements.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"
#include "rules/countdowns.h"
#include "rules/escort.h"

namespace {

constexpr float kPace = 0.05f; // seconds between two passes

class EscortClocks {
public:
	explicit EscortClocks(Manager_UI &frame)
	    : m_Label(frame.RT_Lobby->Find("Group_Center/Port")), m_Port(frame.Get<Manager_Port>()), m_Stages(m_Port->RT_Port),
	      m_TabLine(m_Port->RT_Port->TryFind("Group_Type/Escort/Text_Line"))
	{}

	// One pass over all escorts. A fleet number of -1 means that none was sent, so such an entry
	// is neither counted nor drawn.
	void Show()
	{
		int away = 0;
		bool isAttacked = false;
		for(const Ref<EscortData> &escort : Player().BuildingData.PortData.EscortList)
			if(escort && escort->Fleet != -1) {
				away++;
				// ShowEscort must run for each escort, because it also draws. This form calls it
				// even when an attack has been found already.
				isAttacked |= ShowEscort(*escort) == kFullRisk;
			}
		const int fleets =
		        Nearest(Tables().BuildingStatus.NavalCommandStatus.FleetLimit, Player().BuildingData.NavalCommandData.Level);
		const std::string line = LocalizationText("UI_Menu_Port_Available", away, fleets);
		SetText(m_Label("Image_Escort/Text"), "", line);
		if(m_TabLine)
			SetText(m_TabLine, "", line);
		m_Label("Image_RedDot")->SetActive(isAttacked);
	}

private:
	// Answers its risk.
	int ShowEscort(const EscortData &escort)
	{
		// A stage that isn't in the tables adds no risk, but its fleet has been counted as away by
		// then.
		const EscortStatus *stage = FindEscortStatus(escort.Chapter, escort.Stage).get();
		if(!stage)
			return 0;
		const EscortProgress progress =
		        ProgressOfEscort(escort, *stage, TimeBonus(size_t(escort.Fleet)), World::Get().Clock.UtcNow());
		// The risk is worked out before this test and answered in either case, so the red dot is
		// right while the port's map isn't drawn.
		if(LobbyTask::MayDraw("Lobby_Port"))
			for(size_t place = 0; place < m_Port->TargetEscortList.size(); place++)
				if(m_Port->TargetEscortList[place].get() == stage)
					ShowStage(int(place), progress);
		return progress.Risk;
	}

	void ShowStage(int place, const EscortProgress &progress)
	{
		SetText(m_Stages("Group_Escort/Group_Map/#/Image_Bottom/Text_Risk", place), "", std::to_string(progress.Risk) + "%");
		SetFill(m_Stages("Group_Escort/Group_Map/#/Image_Bottom/Image_FG", place), "", progress.Risk, kFullRisk);
		const Obj &time = m_Stages("Group_Escort/Group_Map/#/Text_Time", place);
		// Below full risk the clock shows the time left. From full risk on it stands at zero in
		// red, and the battle button takes the place of the cancel button.
		if(progress.Risk < kFullRisk)
			return SetText(time, "", LongClock(progress.SecondsLeft) + " /");
		SetText(time, "", LongClock(0) + " /", StaticFunction::GetColor("Red"));
		m_Stages("Group_Escort/Group_Map/#/Image_Cancel", place)->SetActive(false);
		m_Stages("Group_Escort/Group_Map/#/Image_Battle", place)->SetActive(true);
	}

	// A fleet's ships are searched for among all that the player owns only when they are others than before.
	float TimeBonus(size_t number)
	{
		const Records<FleetData> &fleets = Player().FleetDataList;
		if(number >= fleets.size() || !fleets[number])
			return 0;
		// A new entry starts with no ships and a bonus of 0, so a fleet without ships gets 0
		// without any search.
		auto &[ships, bonus] = m_Bonuses[number];
		if(ships != fleets[number]->ShipList) {
			ships = fleets[number]->ShipList;
			bonus = EscortBonusOf(int(number)).time;
		}
		return bonus;
	}

	KnownElements m_Label;
	// Must stay declared before m_Stages and m_TabLine: members are initialised in that order, and
	// both read it.
	Handle<Manager_Port> m_Port;
	KnownElements m_Stages;
	Obj m_TabLine;
	std::map<size_t, std::pair<std::vector<std::string>, float>> m_Bonuses; // by fleet
};

Routine PortEscortCalculate(Handle<Manager_UI> frame)
{
	EscortClocks clocks(*frame);
	// Frames in which the lobby may not draw add no time. With frames of 0.02 seconds the timer
	// reaches 0.06 after three, and the fourth shows the clocks and starts again from 0.
	for(float timer = 0;; co_await NextFrame()) {
		if(!LobbyTask::MayDraw("Lobby"))
			continue;
		if(timer <= kPace)
			timer += World::Get().Clock.Delta();
		else {
			clocks.Show();
			timer = 0;
		}
	}
}

const LobbyTask escorts(30, [](Manager_UI &frame) { return PortEscortCalculate(&frame); });

} // namespace
