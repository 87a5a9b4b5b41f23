// The trains' clocks: each line's state, and how far the chosen one's train has come.

#include "core/helpers/static_function.h"
#include "core/texts/texts.h"
#include "engine/ui/layout_rect.h"
#include "facilities/production/manager_train_station.h"
#include "lobby/frame/known_elements.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"
#include "rules/train_station.h"

namespace {

constexpr int kMarks = 10;
constexpr float kTrackHeight = -394;

// One train as seen in one frame. Left has to stay declared before Share, whose initial value is
// computed from it: 1800 seconds into a run of 7200, Left is 5400 and Share 1800 / 7200, or 0.25.
// A start time ahead of the clock gives a share of 0, and a duration of 0 does not divide by zero.
struct Run {
	double Left, Share; // seconds, and from 0 to 1

	explicit Run(const TrainData &train)
	    : Left(train.Time - World::Get().Clock.UtcNow().SecondsSince(train.StartTime)),
	      Share(HasArrived() ? 1 : std::max(train.Time - Left, 0.0) / std::max(train.Time, 1))
	{}
	bool HasArrived() const { return Left <= 0; }
	std::string Status() const
	{
		return LocalizationText(HasArrived() ? "UI_Menu_Train_Status_Arrived" : "UI_Menu_Train_Status_Departed");
	}
};

void ShowTrack(KnownElements &at, double share)
{
	// Rounded down: a share of 0.25 lights 2 marks and puts the train at mark number 2, the next
	// to be passed. At 1 all 10 are lit and there is no such mark, so Image_End gives the place.
	const int passed = int(share * kMarks);
	for(int mark = 0; mark < kMarks; mark++)
		SetColor(at("Group_Progress/#", mark), "", StaticFunction::White.WithAlpha(mark < passed ? 1 : 0.25f));
	const Obj &place = passed < kMarks ? at("Group_Progress/#", passed) : at("Group_Progress/Image_End");
	at("Group_Progress/Image_Train")->Layout()->SetAnchoredPosition({place->Layout()->GetAnchoredPosition().x, kTrackHeight});
}

void ShowProgress(KnownElements &at, const Run &run)
{
	SetText(at("Group_Progress/Text_Time"), "", DayClock(run.Left));
	SetText(at("Group_Progress/Text_Amount"), "", std::to_string(RoundToInt(float(run.Share * 100))) + "%");
	SetText(at("Group_Progress/Text_Status"), "", run.Status());
	// The faces of the start button, which TrainStation_RewardCalculate shows only for a line
	// without a run.
	at("Image_Active")->SetActive(false);
	at("Image_Inactive")->SetActive(false);
	at("Image_Cancel")->SetActive(!run.HasArrived());
	at("Image_Unload")->SetActive(run.HasArrived());
	ShowTrack(at, run.Share);
}

void ShowLine(KnownElements &at, int line, const TrainData *train, const Obj &chosen)
{
	const Obj &status = at("Group_Train/#/Group_Active/Image_Status/Text", line);
	const Obj &time = at("Group_Train/#/Group_Active/Image_Status/Text_Time", line);
	if(!train) {
		SetText(status, "", LocalizationText("UI_Menu_Train_Status_Waiting"));
		return SetText(time, "", "");
	}
	const Run run(*train);
	SetText(status, "", run.Status());
	SetText(time, "", run.HasArrived() ? "" : DayClock(run.Left));
	// Only the chosen line's run fills the large track; while the screen closes, none may be
	// chosen.
	if(chosen && NumberOf(chosen) == line)
		ShowProgress(at, run);
}

Routine TrainStationCalculator(Handle<Manager_TrainStation> screen)
{
	if(!screen)
		co_return;
	for(KnownElements at(screen->RT_TrainStation);; co_await NextFrame()) {
		// The continue still passes through the wait for the next frame in the loop's head.
		if(!LobbyTask::MayDraw("Lobby_TrainStation"))
			continue;
		for(int line = 0; line <= kPremiumTrainLine; line++)
			if(IsLineOpen(line))
				ShowLine(at, line, RunOf(line), screen->RT_TrainStation_TrainSlotSelect);
	}
}

const LobbyTask trains(10, [](Manager_UI &frame) { return TrainStationCalculator(frame.Get<Manager_TrainStation>()); });

} // namespace
