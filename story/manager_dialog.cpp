// The overlay, and the scenes that are told on it line by line.

#include "story/manager_dialog.h"

#include "backend/manager_playfab.h"
#include "battle/control/manager_game.h"
#include "core/kit/elements.h"
#include "core/kit/manager_bundle_data.h"
#include "core/kit/on_tap.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/text_components.h"
#include "core/texts/texts.h"
#include "engine/text/utf8.h"
#include "engine/tree/tree.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/prices.h"
#include "modes/sortie/manager_battle.h"
#include "rules/markers.h"
#include "rules/resources.h"

// An outline that swells from its frame and fades, again and again.
class GuidePulse : public Component {
public:
	// The period divides the clock and must be above zero. With 1 and 40, half a second into a
	// pulse the size delta is 40 and the alpha 0.5.
	float period = 1, reach = 40;

	void OnStep() override
	{
		const float phase = float(std::fmod(World::Get().Clock.RealTime(), period)) / period;
		GetObject().Layout()->SetSizeDelta(Vec2(2 * reach * phase));
		Get<CanvasGroup>()->SetAlpha(1 - phase);
	}
};

COMPONENT(GuidePulse, period, reach)
COMPONENT(Manager_Dialog, isAuto, AutoTimer)
HANDLERS(Manager_Dialog, DialogClick)

namespace {

constexpr float kLettersPerSecond = 15, kSceneFade = 0.5f;
constexpr int kOverBattle = 3000, kOverSynergyPopup = 890;
constexpr std::string_view kFirstPlayScenes[] = {"01000001", "01000103", "01000204", "01000205", "01000006"};
constexpr std::string_view kSpanStart = "<color=#", kSpanEnd = "</color>", kClear = "Clear";
// The eight characters of kSpanStart, six colour digits and the closing bracket. A colour written
// with eight digits is not taken for a span.
constexpr size_t kSpanStartLength = 15;
constexpr const char *kPortraits[] = {"Character_Left", "Character_Center", "Character_Right"};
// DialogStatus::Show counts the portraits from 1 to 3; this value lights all three, and any other
// number darkens them all.
constexpr int kAllSpeak = 4;

// Holds the back button while a scene or a tutorial runs. Whoever wants to go back from code has
// to clear both flags first, as Chain does with isTutorialStart.
const BackClaim s_NoWayBack(0, [] {
	const Handle<Manager_Dialog> &director = Manager_Dialog::Instance();
	return director && (director->isTutorialStart || director->isDialog);
});

// An empty name keeps what is shown.
void ChangePicture(const Obj &picture, const std::string &name)
{
	if(name.empty())
		return;
	picture->SetActive(name != kClear);
	if(name != kClear)
		for(const Handle<Image> &image : picture->GetAllBelow<Image>(true))
			SetPicture(image->GetHost(), "", "ui_dialog", name);
}

} // namespace

// Walks the line by letters while end counts bytes, and takes the colour tags along without
// charging for them. For a span around AB with a C behind it, 1 letter gives the opening tag, A
// and a closing tag; 2 give the whole span; 3 add the C.
std::string TypedPart(std::string_view line, size_t letters)
{
	size_t end = 0;
	bool isInSpan = false;
	for(; letters > 0 && end < line.size(); --letters) {
		const std::string_view rest = line.substr(end);
		// An opening tag counts as one only if it has the expected length and a closing tag
		// follows somewhere. Otherwise it is typed out as plain letters.
		if(!isInSpan && rest.starts_with(kSpanStart) && rest.find('>') == kSpanStartLength - 1 &&
		   rest.find(kSpanEnd) != rest.npos) {
			end += kSpanStartLength;
			isInSpan = true;
		}
		while(end + 1 < line.size() && line[end] == ' ') // spaces cost no time
			++end;
		// The comparison of sizes asks whether spaces were passed just now. Without it, a tag that
		// was refused above would get its letter back on each round, and the loop would not end.
		if(!isInSpan && line.substr(end).starts_with(kSpanStart) && line.substr(end).size() < rest.size()) {
			++letters; // the span behind the spaces brings the letter
			continue;
		}
		end += FindLetter(line.substr(end), 1);
		// The closing tag is taken together with the last letter of its span, so that the return
		// doesn't add a second one.
		if(isInSpan && line.substr(end).starts_with(kSpanEnd)) {
			end += kSpanEnd.size();
			isInSpan = false;
		}
	}
	return std::string(line.substr(0, end)) + std::string(isInSpan ? kSpanEnd : "");
}

// --- The overlay

void Manager_Dialog::OnCreated()
{
	if(!Register(Lives::ThroughScenes))
		return;
	Announce(this);
	// Kept before Begin puts the canvas above a battle, so that a later Begin outside a battle can
	// go back to it.
	CanvasSortOrigin = Get<Canvas>()->GetOrder();
	GetObject().SetActive(false);
}

void Manager_Dialog::OnLateStep() { FollowTarget(); }

void Manager_Dialog::OnDestroyed() { ReleaseBattle(); }

void Manager_Dialog::Begin()
{
	const Obj root = GetHost(), group = Find("Group_Dialog");
	// The routines of the scene before go first, since they would otherwise write into the parts
	// that are reset below. The tutorial's status and isTutorialStart are left alone, because
	// TutorialStart sets them before it gets here.
	StopAllRoutines();
	root->SetActive(true);
	Orvendale::FontChange(root);
	Get<Canvas>()->SetEnabled(true);
	Get<Canvas>()->SetOrder(Manager_Game::Instance() ? kOverBattle : CanvasSortOrigin);
	// A fade that was cut off leaves its part half transparent.
	for(const Handle<CanvasGroup> &faded : root->GetAllBelow<CanvasGroup>(true))
		faded->SetAlpha(1);
	for(const Obj &part : root->Children())
		part->SetActive(part->GetName() == "NoClickUI");
	// The group itself was hidden just above; its panel is made ready inside it, so that one
	// Appear of the group shows both.
	for(const Obj &part : group->Children())
		part->SetActive(part->GetName() == "Image_Dialog");
	Destroy(DialogPrefab);
	HideHighlights();
	ClearTexts();
	isSkip = isEnd = isDialog = false;
}

void Manager_Dialog::End()
{
	// A battle that is still held must be let go however the story ends.
	ReleaseBattle();
	isDialog = isTutorialStart = isDataReset = isSkip = false;
	Dialog = nullptr;
	CurrentTutorialStatus = nullptr;
	CurrentTutorialSequence = 0;
	GetObject().SetActive(false);
}

// The path is taken by value because the routine outlives the call: a reference to a caller's
// temporary string would dangle after the first wait.
Routine Manager_Dialog::Appear(std::string path, float seconds)
{
	const Obj element = Find(path);
	element->SetActive(true);
	co_await Fade(element, 0, 1, seconds);
}

Routine Manager_Dialog::Vanish(std::string path)
{
	const Obj element = Find(path);
	// A part that is hidden already is not faded, which lets callers clear away parts without
	// knowing whether they show.
	if(element->IsActiveSelf())
		co_await Fade(element, 1, 0, kFade);
	element->SetActive(false);
}

Routine Manager_Dialog::Fade(Obj element, float from, float to, float seconds)
{
	const Handle<CanvasGroup> group = element->Get<CanvasGroup>();
	for(float time = 0; time < seconds; time += World::Get().Clock.RealDelta()) {
		group->SetAlpha(glm::mix(from, to, time / seconds));
		co_await NextFrame();
	}
	// The loop stops short of the last value, and with zero seconds it doesn't run at all; this
	// line makes the end exact in both cases.
	group->SetAlpha(to);
}

void Manager_Dialog::ClearTexts()
{
	const Obj panel = Find("Group_Dialog/Image_Dialog");
	SetText(panel, "Text_Name", "");
	SetText(panel, "Text_Dialog", "");
	Show(panel, "Image_Name", false);
	Show(panel, "Image_Next", false);
}

void Manager_Dialog::Highlight(Shape shape, Obj target, Guide guide, Vec2 size)
{
	// This also takes the listeners off the frames, so OnFrameTouch has to be called after
	// Highlight, not before.
	HideHighlights();
	const bool isCircle = shape == Shape::Circle;
	const Obj group = Find(isCircle ? "Group_Circle" : "Group_Box");
	const std::string form = isCircle ? "Circle" : "Square";
	m_Frame = group->Find(isCircle ? "Image_Circle" : "Image_Box");
	m_Cover = group->Find("Image_Cover");
	m_Target = target;
	m_FrameSize = size;
	Show(m_Frame, "FX_UI_GuideTouch_" + form, guide == Guide::Touch);
	Show(m_Frame, "FX_UI_GuideFocus_" + form, guide == Guide::Focus);
	group->Get<CanvasGroup>()->SetAlpha(1);
	group->SetActive(true);
	FollowTarget();
}

// By its place on the screen, so that its anchors and the scale of its parents don't matter.
void Manager_Dialog::FollowTarget()
{
	if(!m_Target || !m_Frame)
		return;
	const Rect place = m_Target->Layout()->GetScreenRect();
	const LayoutRect &group = *m_Frame->GetParent()->Layout();
	const Vec2 low = group.FromScreen(place.Min()), high = group.FromScreen(place.Max());
	for(const Obj &part : {m_Frame, m_Cover}) {
		part->Layout()->SetAnchoredPosition((low + high) / 2.f);
		// A control whose corners lie at 100 and 300 gets a frame centred on 200 and 200 wide,
		// unless the step gave a size of its own.
		part->Layout()->SetSize(m_FrameSize == Vec2(0) ? high - low : m_FrameSize);
	}
}

void Manager_Dialog::OnFrameTouch(Listener listener) { OnTap(m_Frame, "", std::move(listener)); }

void Manager_Dialog::HideHighlights()
{
	for(const char *name : {"Group_Circle", "Group_Box"}) {
		// The frames are used again for each control, and an old listener would run the action of
		// an earlier step. Hidden buttons are searched too.
		for(const Handle<Button> &button : Find(name)->GetAllBelow<Button>(true))
			button->RemoveAllListeners();
		Find(name)->SetActive(false);
	}
	m_Target = nullptr;
}

void Manager_Dialog::DialogClick()
{
	// In a tutorial the first touch completes the line that is being typed, and the next one goes
	// on to the following step.
	if(isDialog || Coroutine_Text)
		isSkip = true;
	else if(CurrentTutorialStatus)
		TutorialNext();
}

// --- Scenes

void Manager_Dialog::DialogStart(const std::string &Index, bool isOpen)
{
	Log("DialogStart : " + Index);
	const bool isFirstPlay = std::ranges::count(kFirstPlayScenes, Index);
	Dialog = FindIndex(Tables().DialogTableList, Index);
	if(!Dialog || !(isOpen || isFirstPlay || MayTellStory()))
		return End();
	Begin();
	// Has to follow Begin, which sets the order itself.
	if(isOpen && CurrentTutorialStatus && CurrentTutorialStatus->Index == "Tutorial_111")
		Get<Canvas>()->SetOrder(kOverSynergyPopup);
	isDialog = true;
	Coroutine_Dialog = StartRoutine(isFirstPlay ? _DialogStart_IngameTutorial() : _DialogStart());
}

// On Normal only, and on a stage that was won before only for a player who has asked for it.
bool Manager_Dialog::MayTellStory() const
{
	const Handle<Manager_Battle> &sortie = Manager_Battle::Instance();
	if(!sortie || sortie->BF_Difficulty != DifficultyType::Normal)
		return false;
	return Player().OptionData.isScenario ||
	       Player().BattleData.CurrentStage == sortie->GetCurrentChapterIndex() + "_" + sortie->GetCurrentStageIndex();
}

Routine Manager_Dialog::_DialogStart()
{
	// Holds the scene for as long as this routine reads its lines, whatever becomes of the Dialog
	// field.
	const Ref<DialogTable> scene = Dialog;
	co_await Appear("Group_Dialog", Manager_UI::Instance() ? kSceneFade : 0);
	for(const Ref<DialogStatus> &line : scene->DialogList) {
		co_await Say(line);
		co_await Advance();
	}
	if(CurrentTutorialStatus && CurrentTutorialStatus->DialogIndex == scene->Index)
		co_await RewardOpenTutorial();
	End();
}

Routine Manager_Dialog::Say(Ref<DialogStatus> line)
{
	// A touch left over from before must not complete the new line at once.
	isSkip = false;
	DialogImageSetting(*line);
	Coroutine_Text = StartRoutine(_TextEffect(LocalizationText(line->DialogText), kLettersPerSecond));
	co_await EndOf{Coroutine_Text};
}

void Manager_Dialog::DialogImageSetting(const DialogStatus &dialog)
{
	const Obj group = Find("Group_Dialog");
	// The same name keeps the prefab, another name replaces it, Clear removes it without a
	// successor, and an empty name changes nothing.
	if(DialogPrefab && !dialog.PrefabName.empty() && DialogPrefab->GetName() != dialog.PrefabName)
		Destroy(DialogPrefab);
	if(!DialogPrefab && !dialog.PrefabName.empty() && dialog.PrefabName != kClear) {
		DialogPrefab = BuildCard("ui/ui_dialog/" + dialog.PrefabName, group);
		DialogPrefab->SetName(dialog.PrefabName);
		DialogPrefab->SetSiblingIndex(2);
	}

	if(const std::string &speaker = dialog.CharacterName; !speaker.empty()) {
		const bool isNamed = speaker != kClear;
		SetText(group, "Image_Dialog/Text_Name",
		        !isNamed                      ? ""
		        : speaker == "Player_00_Name" ? Player().m_PlayerName
		                                      : LocalizationText(speaker));
		Show(group, "Image_Dialog/Image_Name", isNamed);
	}

	ChangePicture(group->Find("Image_BG"), dialog.BackgroundIndex);
	const std::string *const names[] = {&dialog.CharacterLeft, &dialog.CharacterCenter, &dialog.CharacterRight};
	for(int place = 0; place < 3; ++place) {
		const Obj portrait = group->Find(kPortraits[place]);
		ChangePicture(portrait, *names[place]);
		// With Show at 2 the left and right portraits are covered and the centre one is lit.
		Show(portrait, "Image_Cover", dialog.Show != place + 1 && dialog.Show != kAllSpeak);
	}
	// Unlike the other pictures, this one lasts for a single line: an empty name hides it.
	ChangePicture(group->Find("CenterImage"), dialog.ImageName.empty() ? std::string(kClear) : dialog.ImageName);
}

Routine Manager_Dialog::_TextEffect(std::string _curstring, float _countpersecond)
{
	const Obj panel = Find("Group_Dialog/Image_Dialog");
	const Handle<Text> text = panel->Find<Text>("Text_Dialog");
	Show(panel, "Image_Next", false);
	text->SetText("");
	size_t letters = 0;
	// The first letter comes at once and the sixteenth after one second. A frame adds one letter
	// at most, so below 15 frames a second the typing slows down instead of jumping.
	for(float timer = 0; !isSkip && text->GetText() != _curstring; timer += World::Get().Clock.RealDelta()) {
		if(timer * _countpersecond >= float(letters))
			text->SetText(TypedPart(_curstring, ++letters));
		co_await NextFrame();
	}
	text->SetText(_curstring);
	Show(panel, "Image_Next");
	// The touch that completed the line is used up here, or Advance would take it for the next
	// line as well.
	isSkip = false;
}

Routine Manager_Dialog::Touch()
{
	isSkip = false;
	co_await Until([this] { return isSkip; });
	isSkip = false;
}

Routine Manager_Dialog::Advance()
{
	const Clock &clock = World::Get().Clock;
	// The automatic wait is counted from the end of the typing, so long lines get their full time
	// too.
	const double due = clock.RealTime() + AutoTimer;
	co_await Until([&] { return isSkip || (isAuto && clock.RealTime() >= due); });
	isSkip = false;
}

// --- Rewards

Routine Manager_Dialog::RewardOpenTutorial()
{
	co_await Touch();
	PlaySound("SFX_Acquired");
	// Reward and marker are booked before the popup shows, so neither depends on the player
	// touching it away.
	TutorialResultPush();
	isTutorialStart = false;
	CompleteTutorial();
	co_await Appear("Popup_MaterialResult");
	co_await Touch();
	co_await Vanish("Popup_MaterialResult");
}

void Manager_Dialog::TutorialResultPush()
{
	const TutorialStatus &tutorial = *CurrentTutorialStatus;
	const Obj slot = Find("Popup_MaterialResult/Image_Popup/Group_Slot/00");
	slot->SetActive(tutorial.RewardType == "Material");
	// Other kinds of reward are not paid out here; the slot stays hidden.
	if(!slot->IsActiveSelf())
		return;
	if(Manager_UI::Instance())
		Manager_UI::Instance()->ResourceChange(tutorial.RewardIndex, tutorial.RewardCount, true, true);
	else
		ChangeResource(ResourceStack(tutorial.RewardIndex), tutorial.RewardCount, true, WriteTime());
	Manager_Playfab::Instance()->Firebase_GetResource("Tutorial_Reward", tutorial.RewardIndex, tutorial.RewardCount);
	ShowGoods(slot, {tutorial.RewardIndex, tutorial.RewardCount});
}

void Manager_Dialog::CompleteTutorial(WriteValues more)
{
	const std::string &index = CurrentTutorialStatus->Index;
	// This marker is what keeps a tutorial from being started again, so a script that ends without
	// CompleteTutorial stays due.
	SetMarker(index, WriteTime());
	more.insert(more.begin(), {"TargetIndex", index});
	QueueWrite(kMarkerWrite, more);
	Manager_Playfab &client = *Manager_Playfab::Instance();
	client.isImmediatePresentation = false;
	client.ImmediateSendData = true;
	client.Firebase_TutorialEvent(index, false);
}
