// The carrier on the slip: how far she is, what her progress has earned, and how much of the
// chosen resource can still speed her up.

#include "backend/manager_playfab.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/listeners.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"
#include "specs/ship_spec.h"

namespace {

constexpr int kRewards = 9; // one at each tenth of the way

// Returns the percentage it has drawn, so that the reward marks go by the same number.
float ShowProgress(const Object &popup, float buildTime, double left)
{
	// Rounded to hundredths: with 3600 seconds to build and 2400 left, 3333.3 becomes 3333 and
	// then 33.33. The clamp holds it at 100 when the end has passed and left is negative.
	float percent = std::clamp(float(RoundToInt(float((buildTime - left) / buildTime * 10000))) * 0.01f, 0.f, 100.f);
	popup.Find<Text>("Image_TopBG/Text_Percent")->SetText(Format(percent, "0.##") + "%");
	popup.Find<Image>("Group_Infomation/Text_Progress/Image_FG")->SetFill(percent * 0.01f);
	popup.Find<Text>("Group_Infomation/Text_RemainTime/Text_Value")
	        ->SetText(LocalizationText("UI_Menu_Shipyard_04_Sec", Format(std::max(left, 0.0), "n0")));
	return percent;
}

void ShowRewards(const Object &popup, const std::vector<int> &taken, float percent)
{
	for(int i = 0; i < kRewards; i++) {
		Obj mark = popup.Find("Group_Infomation/Text_Progress/" + Format(i, "00"));
		// Mark 0 is reached at 10 percent and mark 8 at 90. A reached mark is either covered as
		// taken or lit as waiting, and one not yet reached shows neither.
		bool isReached = percent >= float(10 * (i + 1)), isTaken = std::find(taken.begin(), taken.end(), i) != taken.end();
		mark->Find("Image_Cover")->SetActive(isReached && isTaken);
		mark->Find("Image_isSelect")->SetActive(isReached && !isTaken);
	}
}

// Her building is over: the popup turns to her launch.
void ShowLaunch(const Object &popup, const std::string &carrier)
{
	// The launch group itself tells that the change was made, so later calls leave the popup
	// alone.
	Obj launch = popup.Find("Group_Launch");
	if(launch->IsActiveSelf())
		return;
	popup.Find("Group_Infomation/CarrierSlot")->SetLocalPosition({496, -136, 0});
	popup.Find("Group_Infomation/Text_RemainTime")->SetActive(false);
	// If the table has no such ship, the index itself is used as the text key.
	const Ref<O_ShipSpecStatus> &ship = FindIndex(Manager_Playfab::Instance()->ShipSpecStatusList, carrier);
	launch->Find<Text>("Text_Description")
	        ->SetText(LocalizationText("UI_Menu_Shipyard_04_PopUp_Complete", LocalizationText(ship ? ship->NameIndex : carrier)));
	popup.Find("Group_Building")->SetActive(false);
	launch->SetActive(true);
	launch->Find("Image_Active")->SetActive(true);
	launch->Find("Image_Inactive")->SetActive(false);
}

// Each unit of the resource takes some seconds off, so fewer and fewer are of use.
void LimitResource(const Object &popup, double left)
{
	Manager_UI &frame = *Manager_UI::Instance();
	const DockyardStatus &dockyard = Manager_Playfab::Instance()->BuildingStatus.DockyardStatus;
	// The chosen category's name is its place in the resource table. A name that isn't a number
	// reads as 0.
	size_t chosen = size_t(std::atoi(frame.RT_CarrierBuildCategory_Select->GetName().c_str()));
	if(chosen >= dockyard.CarrierResourceCount.size())
		return;
	// Rounded up, so that the last unit may be partly wasted: 100 seconds left at 30 a unit make
	// 4. Past the end it is 0.
	int useful = int(std::ceil(std::max(left, 0.0) / dockyard.CarrierResourceCount[chosen]));
	// The maximum is only ever lowered here, so a smaller one that is already set stands.
	if(useful >= frame.CurrentCarrierBuildResourceMax)
		return;
	frame.CurrentCarrierBuildResourceMax = useful;
	Handle<Slider> slider = popup.Find<Slider>("Group_Building/Group_CountUI/Slider");
	// A choice above the new limit is pulled down before the range shrinks.
	if(useful < frame.CurrentCarrierBuildResourceCount)
		slider->SetValue(float(useful));
	slider->SetMax(float(useful));
	// While any unit is of use at least one must be chosen. At zero the range closes to 0.
	slider->SetMin(useful == 0 ? 0 : 1);
	CallHandlers("Manager_UI.CarrierBuild_ResourceRefresh", slider->GetObject());
}

void ShowCarrierBuild()
{
	Manager_UI &frame = *Manager_UI::Instance();
	const DockyardData &dockyard = Manager_Playfab::Instance()->BuildingData.DockyardData;
	const Ref<CarrierBuildStatus> &carrier = frame.CurrentCarrierBuildStatus;
	Obj popup = frame.GetObject().TryFind("Popup_CarrierBuild/Image_Popup");
	// The popup may show a carrier other than the one on the slip, and the dockyard's end time
	// says nothing about her.
	if(!popup || !carrier || carrier->Index != dockyard.CarrierBuildIndex)
		return;
	double left = dockyard.CarrierBuildEndTime.SecondsSince(World::Get().Clock.UtcNow());
	// At least 1, because ShowProgress divides by it.
	float percent = ShowProgress(*popup, float(std::max(carrier->BuildTime, 1)), left);
	ShowRewards(*popup, dockyard.CarrierBuildRewardSlot, percent);
	if(left <= 0)
		ShowLaunch(*popup, carrier->Index);
	if(frame.RT_CarrierBuildCategory_Select)
		LimitResource(*popup, left);
}

const WindowClock carrierBuild("CarrierBuild", &ShowCarrierBuild);

} // namespace
