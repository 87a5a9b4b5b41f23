// The options: the account and the language on one tab, picture and sound on the other. A change is in force at once
// and reaches the back end with the next batch, as one write that carries the whole record.

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "engine/data/json.h"
#include "engine/draw/environment.h"
#include "engine/platform/platform.h"
#include "engine/ui/controls.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "rules/common_writes.h"

// Shows the player's options on two tabs and changes them. Language, graphics, resolution, frame
// and post-processing go through Change, which stores the value, queues the write and redraws both
// tabs. The sliders and the reset alter the record themselves and then queue it. OnStep watches
// for an account link that comes about while the component lives, and deletion runs as a routine
// of its own that ends in signing out.
class OptionsPopup : public Component {
public:
	void Option_Start();
	void Option_TypeClick(Obj Target);
	void Option_GeneralRefresh();
	void Option_PerformanceRefresh();

	void Option_IDCopy(Obj Target);
	void Option_GoogleLink();
	void Option_LogoutClick();
	void Option_DeleteAsk();
	void Option_DeleteClick();
	void Option_Localization(std::string Target);

	void Option_Graphic(int Grade);
	void Option_Resolution(int resolution);
	void Option_Frame(int frame);
	void Option_PostProcessing(bool isOn);
	void Option_VolumeRefresh(Obj slider);
	void Option_Default();

	void OnStep() override;

private:
	Obj Window() const { return Find("Popup_Option/Image_Popup"); }
	// False when that is the option's value already.
	template<class T>
	bool Change(T OptionData::*option, const T &value);
	Routine _Option_DeleteClick();

	Obj RT_Option_TypeSelect;
	// Set by the first confirmed deletion, so that a second tap doesn't start the routine again.
	RoutineHandle m_Deletion;
	// The link state that OnStep last drew. When the manager's flag differs from it, the general
	// tab is redrawn once.
	bool m_IsShownLinked = false;
	bool m_IsDrawing = false; // a slider that is set from here calls its handler too
};

COMPONENT(OptionsPopup)
HANDLERS(OptionsPopup, Option_Start, Option_TypeClick, Option_IDCopy, Option_GoogleLink, Option_LogoutClick, Option_DeleteAsk,
         Option_DeleteClick, Option_Localization, Option_Graphic, Option_Resolution, Option_Frame, Option_PostProcessing,
         Option_VolumeRefresh, Option_Default)

namespace {

// By their buttons; two are kept for languages to come.
constexpr std::string_view kLanguages[] = {"Eng", "Jpn", "Deu", "Rus", "Kor", "", "", "ChnT"};

// The member pointers let one loop serve all the sliders: level is the field that is read and
// written, apply the method that puts it in force.
struct Volume {
	std::string name; // of its slider's row
	int OptionData::*level;
	void (OptionData::*apply)() const;
};
const Volume kVolumes[] = {{"MasterVolume", &OptionData::MasterVolume, &OptionData::VolumeRefreshMaster},
                           {"Music", &OptionData::MusicVolume, &OptionData::VolumeRefreshBGM},
                           {"SFX", &OptionData::BattleSFXVolume, &OptionData::VolumeRefreshSFX},
                           {"UI", &OptionData::UISFXVolume, &OptionData::VolumeRefreshUI}};
constexpr int kFullVolume = 100;

OptionData &Options() { return Player().OptionData; }

void QueueOptions()
{
	// A write that still waits gets the new record in place of its old one. Dragging a slider
	// through thirty values thus leaves one write with the last value, not thirty writes.
	if(SendData *waiting = WaitingWrite(kOptionsWrite))
		waiting->Value["OptionData"] = ToJson(Options());
	else
		QueueWrite(kOptionsWrite, {{"OptionData", ToJson(Options())}});
}

// The buttons of a row are named after their values; one that has no button marks none.
void ShowChoice(const Obj &row, const std::string &chosen)
{
	// A child without a Button is no choice and is left as it is.
	for(const Obj &button : row->Children())
		if(button->Get<Button>())
			DrawTab(button, button->GetName() == chosen ? TabLook::Selected : TabLook::Unselected);
}

void ShowLink(const Obj &button, bool isLinked, bool canLink)
{
	// Cover and gray text depend on isLinked alone, while canLink only decides whether the button
	// reacts. An account that is unlinked but can't be linked here keeps its white text on a
	// button that takes no taps.
	button->Get<Button>()->SetInteractable(canLink && !isLinked);
	Show(button, "Image_Cover", isLinked);
	SetColor(button, "Text", isLinked ? StaticFunction::Gray : StaticFunction::White);
}

const BackRow s_Options(0, "Option", {.closes = "Popup_Option"});
const BackRow s_Deletion(85, "DeleteQuestion", {.closes = "Popup_DeleteQuestion", .topBar = false});

} // namespace

void OptionsPopup::Option_Start()
{
	SetText(Window(), "Group_General/Group_Info/Text_ID/Text", Player().m_PlayfabID);
	Lobby().PlayerRefresh();
	Lobby().OpenPopup("Option", Find("Popup_Option"));
	Option_TypeClick(Window()->Find("Image_TopBG/General"));
}

void OptionsPopup::Option_TypeClick(Obj Target)
{
	if(Target == RT_Option_TypeSelect)
		return;
	SwitchTab(Window(), RT_Option_TypeSelect, Target);
	if(Target->GetName() == "General")
		Option_GeneralRefresh();
	else
		Option_PerformanceRefresh();
}

void OptionsPopup::Option_GeneralRefresh()
{
	const Obj group = Window()->Find("Group_General");
	ShowLink(group->Find("Group_Info/Image_Google"), Manager_Playfab::Instance()->isGoogleLinked, IsPhone());
	ShowLink(group->Find("Group_Info/Image_Facebook"), Manager_Playfab::Instance()->isFacebookLinked, false); // not from here
	int place = 0;
	// An entry's place in kLanguages is the number of its button, so the order of the array has to
	// follow the popup. An empty entry draws its button locked.
	for(const std::string_view language : kLanguages)
		DrawTab(group->Find("Group_Localization/" + Numbered(place++)), language.empty()                   ? TabLook::Locked
		                                                                : language == Options().m_Language ? TabLook::Selected
		                                                                                                   : TabLook::Unselected);
}

void OptionsPopup::Option_PerformanceRefresh()
{
	const Obj group = Window()->Find("Group_Performance");
	ShowChoice(group->Find("Group_Graphic/Graphic"), std::to_string(Options().GraphicQuality));
	// Any resolution other than 720 marks the button for 900.
	ShowChoice(group->Find("Group_Graphic/Resolution"), Options().Resolution == 720 ? "720" : "900");
	ShowChoice(group->Find("Group_Graphic/Frame"), std::to_string(Options().Frame));
	ShowChoice(group->Find("Group_Graphic/PostProcessing"), Options().PostProcessing ? "On" : "Off");
	// Without this flag each SetValue would run Option_VolumeRefresh, and a mere redraw would
	// write levels back and queue a write.
	m_IsDrawing = true;
	// The cast comes before the division: a level of 35 gives 0.35, while whole numbers would give
	// 0.
	for(const Volume &volume : kVolumes)
		group->Find<Slider>("Group_Sound/" + volume.name + "/Slider")->SetValue(float(Options().*volume.level) / kFullVolume);
	m_IsDrawing = false;
}

// --- The account

void OptionsPopup::Option_IDCopy(Obj Target)
{
	SetClipboard(Target->Get<Text>()->GetText());
	Toast("Text_TextCopied_Notice");
}

void OptionsPopup::Option_GoogleLink()
{
	PlaySound();
	if(!Manager_Playfab::Instance()->isGoogleLinked)
		Manager_Playfab::Instance()->GoogleAccountLick();
}

// A link comes about some time after it was asked for.
void OptionsPopup::OnStep()
{
	// This runs on every step, so it ends here unless the link state has changed since it was last
	// drawn.
	if(!Manager_Playfab::Instance() || m_IsShownLinked == Manager_Playfab::Instance()->isGoogleLinked)
		return;
	m_IsShownLinked = !m_IsShownLinked;
	Option_GeneralRefresh();
}

void OptionsPopup::Option_LogoutClick()
{
	PlaySound();
	Manager_Playfab::Instance()->SignOut();
}

void OptionsPopup::Option_DeleteAsk()
{
	PlaySound();
	Lobby().OpenPopup("DeleteQuestion", Find("Popup_DeleteQuestion"));
}

void OptionsPopup::Option_DeleteClick()
{
	PlaySound();
	if(!m_Deletion)
		m_Deletion = StartRoutine(_Option_DeleteClick());
}

Routine OptionsPopup::_Option_DeleteClick()
{
	constexpr const char *kFunction = "DeleteAccountPropose";
	const Handle<Manager_Playfab> player = Manager_Playfab::Instance();
	player->SetCloudScript(kFunction, R"({"Propose":true})", true);
	player->m_AccountInfo.SetDeletePropose(true, WriteTime());
	// The status is first asked for one frame after the call, and signing out waits until it says
	// success.
	do
		co_await NextFrame();
	while(player->CurFunctionStatusCheck(kFunction) != Manager_Playfab::FunctionStatus::Success);
	player->SignOut();
}

// --- Settings

template<class T>
bool OptionsPopup::Change(T OptionData::*option, const T &value)
{
	// Choosing the present value gives false: no sound, no write, and the callers then apply
	// nothing.
	if(Options().*option == value)
		return false;
	PlaySound();
	// Stored before it is queued, because QueueOptions writes out the whole record as it stands at
	// that moment.
	Options().*option = value;
	QueueOptions();
	// Both tabs are redrawn, as Change doesn't know which of them shows the option.
	Option_GeneralRefresh();
	Option_PerformanceRefresh();
	return true;
}

void OptionsPopup::Option_Localization(std::string Target)
{
	// An empty name, like the blank entries in kLanguages, is dropped before it could be stored as
	// the language.
	if(!Target.empty() && Change(&OptionData::m_Language, Target))
		Manager_UI_Loading::Instance()->SetLocalizationRefresh(0);
}

void OptionsPopup::Option_Graphic(int Grade)
{
	if(Change(&OptionData::GraphicQuality, Grade))
		GetDrawQuality().level = Grade;
}

void OptionsPopup::Option_Resolution(int resolution)
{
	// Change has stored the new value by the time GraphicRefresh runs on the record.
	if(Change(&OptionData::Resolution, resolution))
		Options().GraphicRefresh();
}

void OptionsPopup::Option_Frame(int frame)
{
	if(Change(&OptionData::Frame, frame))
		Options().GraphicRefresh();
}

// It shows when the graphics are applied next.
void OptionsPopup::Option_PostProcessing(bool isOn) { Change(&OptionData::PostProcessing, isOn); }

void OptionsPopup::Option_VolumeRefresh(Obj slider)
{
	if(m_IsDrawing)
		return;
	// The row that holds the slider names the volume. A slider at 0.376 gives 37.6 and is stored
	// as 38, and the clamp keeps the level between 0 and 100.
	for(const Volume &volume : kVolumes)
		if(slider->GetParent()->GetName() == volume.name) {
			Options().*volume.level = std::clamp(RoundToInt(slider->Get<Slider>()->GetValue() * kFullVolume), 0, kFullVolume);
			(Options().*volume.apply)();
		}
	QueueOptions();
}

void OptionsPopup::Option_Default()
{
	PlaySound();
	// The exchange puts a fresh record in place and hands back the old one. Only its language is
	// kept, to tell below whether the texts have to be refreshed.
	const std::string language = std::exchange(Options(), OptionData(true)).m_Language;
	Options().NightNoti = Player().m_Terms.Value03; // a consent, which no reset gives
	Options().GraphicRefresh();
	Options().VolumeRefresh();
	// Queued after the consent is back in the record, since the write takes a copy of it here and
	// would otherwise carry the reset value.
	QueueOptions();
	Option_PerformanceRefresh();
	if(Options().m_Language != language)
		Manager_UI_Loading::Instance()->SetLocalizationRefresh(0);
}
