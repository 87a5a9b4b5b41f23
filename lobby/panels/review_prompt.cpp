// Once, when the first chapter is nearly won, the player is asked how they like the game. The prompt lies over the
// lobby without a place in the window path.

#include "battle/control/battle_partners.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "engine/platform/platform.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_task.h"
#include "rules/markers.h"

class ReviewPrompt : public Component {
public:
	// The game's, where reviews are written. There is none yet: five stars are then all that is asked for.
	std::string StorePage;

	void ReviewSetting();
	void ReviewStarClick(int Num);
	void ReviewClick();
	void ReviewExit();
	Obj Popup() const { return Find("ReviewPopup"); }

private:
	int ReviewStar = 0;
};

COMPONENT(ReviewPrompt, StorePage)
HANDLERS(ReviewPrompt, ReviewStarClick, ReviewClick, ReviewExit)

namespace {

constexpr int kStars = 5;
constexpr int kConfirmed = kStars + 1; // five stars, and the button pressed once

Routine OfferReview(Manager_UI &)
{
	if(DialogDirector::Present() && DialogDirector::Present()->IsTutorialStart())
		co_return; // it would lie over what the tutorial points at, and can wait for the next return
	if(Player().m_AccountInfo.JoinDate > DateTime::Of(2021, 7, 1) && Player().AnalyticsStatus.Get("BattleFront(1-8)") > 0)
		Screen<ReviewPrompt>()->ReviewSetting();
	co_return;
}

bool TakeBackAction()
{
	const Handle<ReviewPrompt> prompt = Screen<ReviewPrompt>();
	if(!prompt || !prompt->Popup()->IsActiveSelf())
		return false;
	prompt->ReviewExit();
	return true;
}

const LobbyTask s_Offer(90, OfferReview);
const BackClaim s_Back(20, TakeBackAction);

} // namespace

void ReviewPrompt::ReviewSetting()
{
	if(HasMarker(kReviewMarker))
		return;
	SetText(Popup(), "Image_Popup/Text_Name", LocalizationText("UI_Menu_Review_Title", Player().m_PlayerName));
	StartRoutine(Lobby().UIObjStartPresentation(Popup()));
}

void ReviewPrompt::ReviewStarClick(int Num)
{
	using StaticFunction::Black, StaticFunction::White;
	if(ReviewStar == kConfirmed)
		return;
	ReviewStar = Num;
	const Obj window = Popup()->Find("Image_Popup");
	for(int star = 0; star < kStars; star++)
		SetColor(window, "Image_Star" + Numbered(star), star < Num ? White : Black.WithAlpha(0.2f));
	SetText(window, "Text_Sub03", "\"" + LocalizationText("UI_Menu_Review_Star_" + Numbered(Num)) + "\"");
	SetColor(window, "Image_Review", White);
	SetColor(window, "Image_Review/Text", White);
}

void ReviewPrompt::ReviewClick()
{
	if(ReviewStar == kStars && !StorePage.empty()) {
		ReviewStar = kConfirmed;
		const Obj button = Popup()->Find("Image_Popup/Image_Review");
		SetPicture(button, "", "ui_general", "Button_Gold");
		return SetText(button, "Text", LocalizationText("UI_Menu_Review_Button_GoReview"), {0.32f, 0.32f, 0.32f, 1});
	}
	if(ReviewStar == kConfirmed)
		OpenLink(StorePage);
	ReviewExit();
}

void ReviewPrompt::ReviewExit()
{
	if(!SetMarker(kReviewMarker, WriteTime()))
		return;
	QueueWrite(kMarkerWrite, {{"TargetIndex", kReviewMarker}});
	StartRoutine(Lobby().UIObjEndPresentation(Popup()));
}
