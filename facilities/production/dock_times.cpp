// The dockyard's clocks, by its open tab: the day's orders, the dry docks with their prices, the carrier on the slip.

#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "engine/ui/graphic.h"
#include "facilities/production/manager_dockyard.h"
#include "lobby/frame/known_elements.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"
#include "rules/countdowns.h"
#include "rules/dockyard.h"

namespace {

constexpr float kIconSeconds = 5;
constexpr float kTurn = -5; // degrees a second

// What is being built stays a secret: its icon takes turns with the others.
std::string NextIcon(const std::string &job, std::string_view shown)
{
	static const std::vector<std::string> ships = {"UI_Icon_Shipyard_Shiptype_BB", "UI_Icon_Shipyard_Shiptype_CL",
	                                               "UI_Icon_Shipyard_Shiptype_DD"};
	static const std::vector<std::string> parts = {"UI_Icon_Equipment_State_MainGun", "UI_Icon_Equipment_State_SecondaryGun",
	                                               "UI_Icon_Equipment_State_Torpedo", "UI_Icon_Equipment_State_AAGun",
	                                               "UI_Icon_Equipment_State_Armor",   "UI_Icon_Equipment_State_Module"};
	const std::vector<std::string> &icons = job == "Ship" ? ships : parts;
	// The search leaves out the last icon, so the last one and an unknown name both end there and
	// start the round again. Any other hit has a successor: CL is followed by DD, and DD by BB.
	const auto found = std::find(icons.begin(), icons.end() - 1, shown);
	if(found != icons.end() - 1)
		return found[1];
	// For parts the round restarts at the torpedo, so after the module only the last four icons
	// take turns.
	return job == "Ship" ? ships[0] : parts[2]; // the guns don't come round again
}

// One object lives as long as the screen's routine and carries the wheel's angle and the icon
// timer from frame to frame.
class DockClocks {
public:
	// Reads RT_Dockyard through the handle at once, so the screen must not be null.
	explicit DockClocks(Handle<Manager_Dockyard> screen) : m_Screen(screen), m_At(screen->RT_Dockyard) {}

	void Show(const std::string &tab)
	{
		// The time is taken once a frame, so that all docks and prices are reckoned from the same
		// moment.
		m_Now = World::Get().Clock.UtcNow();
		const DockyardData &dockyard = Player().BuildingData.DockyardData;
		if(tab == "Daily")
			ShowOrders(dockyard.DailyProduceTime.SecondsSince(m_Now));
		else if(tab == "DryDock")
			ShowDocks(dockyard.SlotDataList);
		else if(tab == "CarrierBuild")
			for(size_t row = 0; row < m_Screen->CurrenteCarrierBuildStatusList.size(); row++)
				if(m_Screen->CurrenteCarrierBuildStatusList[row]->Index == dockyard.CarrierBuildIndex)
					ShowCarrier(int(row), dockyard.CarrierBuildEndTime.SecondsSince(m_Now));
	}

private:
	void ShowOrders(double left)
	{
		SetText(m_At("Group_Daily/Text_Time"), "", DayClock(left) + " " + LocalizationText("Text_Left"));
		const Obj &waiting = m_At("Group_Daily/Text_NewSuggestion");
		// The wait ended while the tab was open, so the screen is left to draw the new orders
		// itself.
		if(left <= 0 && waiting->IsActiveSelf())
			return m_Screen->Dockyard_DailyRefresh();
		// The opposite turn: a new wait has begun while the old orders still show, so they are
		// hidden and the clock comes back.
		if(left > 0 && !waiting->IsActiveSelf()) {
			m_At("Group_Daily/Text_Time")->SetActive(true);
			for(int order = 0; order < kMostEnvelopes; order++)
				m_At("Group_Daily/#", order)->SetActive(false);
		}
		waiting->SetActive(left > 0);
	}

	void ShowDocks(const Records<DockyardSlotData> &docks)
	{
		m_IconTimer += World::Get().Clock.Delta();
		// Turned by the time passed, not by frames, and kept within one full turn so that the
		// number doesn't grow.
		m_Angle = std::fmod(m_Angle + kTurn * World::Get().Clock.Delta(), 360.f);
		// A slot that is null or has no type is a free dock.
		for(size_t place = 0; place < docks.size(); place++)
			if(docks[place] && !docks[place]->Type.empty())
				ShowJob(int(place), *docks[place]);
			else
				ShowFree(int(place));
		// Wound back only after the loop, so that every busy dock changes its icon in the same
		// frame. Subtracting keeps the surplus: 5.02 becomes 0.02.
		if(m_IconTimer > kIconSeconds)
			m_IconTimer -= kIconSeconds;
	}

	void ShowFree(int place)
	{
		m_At("Group_DryDock/Scroll View/Content/#/Group_Empty", place)->SetActive(true);
		m_At("Group_DryDock/Scroll View/Content/#/Group_Lock", place)->SetActive(false);
		m_At("Group_DryDock/Scroll View/Content/#/Group_Dry", place)->SetActive(false);
		m_At("Group_DryDock/Scroll View/Content/#/ShipSlot", place)->SetActive(false);
	}

	void ShowJob(int place, const DockyardSlotData &dock)
	{
		if(m_IconTimer > kIconSeconds) {
			const Obj &icon = m_At("Group_DryDock/Scroll View/Content/#/Group_Dry/Image_Icon", place);
			const Sprite shown = icon->Get<Image>()->GetSprite();
			// A dock without a sprite passes no known name and so gets the icon that starts the
			// round.
			SetPicture(icon, "", "ui_general", NextIcon(dock.Type, shown ? shown->name : ""));
		}
		const double left = std::max(dock.EndTime.SecondsSince(m_Now), 0.0);
		// At least as long as what is left, and at least one second, so the percentage stays
		// between 0 and 100 with no division by zero. A job of 200 seconds with 50 left shows 75%.
		const double total = std::max({dock.EndTime.SecondsSince(dock.StartTime), left, 1.0});
		const std::string progress = DayClock(left) + " (" + Format(100 - left / total * 100, "0") + "%)";
		const bool isOverhaul = dock.Type == "Overhaul", isDone = left <= 0;
		// A running overhaul has its clock under the ship, any other running job under the dry
		// dock's picture. A finished job gets both texts.
		if(isOverhaul || isDone)
			SetText(m_At("Group_DryDock/Scroll View/Content/#/ShipSlot/Image_Bottom/Text", place), "", progress);
		if(!isOverhaul || isDone)
			SetText(m_At("Group_DryDock/Scroll View/Content/#/Group_Dry/Image_Bottom/Text", place), "", progress);
		if(isDone)
			return;
		if(!isOverhaul)
			m_At("Group_DryDock/Scroll View/Content/#/Group_Dry/Image_Progress", place)->SetLocalEuler({0, 0, m_Angle});
		// The panel beside the list belongs to the selected dock, so only that one may write its
		// price.
		if(m_Screen->RT_DryDock_SlotSelect && NumberOf(m_Screen->RT_DryDock_SlotSelect) == place)
			ShowFinishNow(dock, left);
	}

	void ShowFinishNow(const DockyardSlotData &dock, double left)
	{
		// Other types have no panel here, and without this check they would fall through to the
		// one for equipment.
		if(dock.Type != "Overhaul" && dock.Type != "Ship" && dock.Type != "Part")
			return;
		const Obj &group = dock.Type == "Overhaul" ? m_At("Group_DryDock/Group_Overhaul")
		                   : dock.Type == "Ship"   ? m_At("Group_DryDock/Group_WarShip")
		                                           : m_At("Group_DryDock/Group_Equipment");
		const Obj price = group->Find(dock.Type == "Overhaul" ? "Resource" : "Resource_02");
		// The price depends on the present moment, so whether it can be paid is asked again each
		// frame. The calls below need the leading colons because the class has a Show of its own.
		const bool canPay = Manager_UI::Instance()->ResourceConditionSet(price, kDiamonds, DockQuickPrice(dock, m_Now));
		::Show(group, "Image_ImmediatelyActive", canPay);
		::Show(group, "Image_ImmediatelyInactive", !canPay);
		SetText(group, canPay ? "Image_ImmediatelyActive/Image_Time/Text" : "Image_ImmediatelyInactive/Image_Time/Text",
		        DayClock(left));
	}

	void ShowCarrier(int row, double left)
	{
		SetText(m_At("Group_CarrierBuild/Scroll View/Content/#/CarrierSlot/Text_Time", row), "",
		        LocalizationText("UI_Menu_Shipyard_04_Sec", Format(std::max(left, 0.0), "n0")));
		const Obj &launch = m_At("Group_CarrierBuild/Scroll View/Content/#/Group_Button/Image_Launch", row);
		// An active launch button means that the swap from boost to launch is already done.
		if(left > 0 || launch->IsActiveSelf())
			return;
		m_At("Group_CarrierBuild/Scroll View/Content/#/Group_Button/Image_Boost", row)->SetActive(false);
		launch->SetActive(true);
	}

	Handle<Manager_Dockyard> m_Screen;
	KnownElements m_At;
	DateTime m_Now;
	// The timer starts full, so the first frame with docks on view already passes the limit and
	// picks an icon without a wait of five seconds.
	float m_Angle = 0, m_IconTimer = kIconSeconds;
};

Routine DrydockCalculate(Handle<Manager_Dockyard> screen)
{
	if(!screen)
		co_return;
	// The clocks are made once, before the endless loop, and only after the null check, since
	// their constructor uses the screen. Frames in which the tab may not be drawn leave their
	// state untouched.
	for(DockClocks clocks(screen);; co_await NextFrame())
		if(LobbyTask::MayDraw("Lobby_Dockyard") && screen->RT_Dockyard_TypeSelect)
			clocks.Show(screen->RT_Dockyard_TypeSelect->GetName());
}

const LobbyTask docks(40, [](Manager_UI &frame) { return DrydockCalculate(frame.Get<Manager_Dockyard>()); });

} // namespace
