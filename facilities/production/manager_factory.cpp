/*
 * Runs the factory's screen, where a picked count of plates or consumables is priced, made and
 * shown in a result popup. Drawing a tab restarts its count picker, and the resource methods then
 * price whatever count stands there. Production changes the player's records first; only if that
 * succeeds is the write queued, the spending and gain reported and the result opened. The boost in
 * force at the last drawing is kept, so that the clock can draw the tab again when another takes
 * its place.
 */
#include "facilities/production/manager_factory.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/kit/count_picker.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "facilities/production/consumable_shelf.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/resource_view.h"
#include "lobby/frame/window_clock.h"
#include "rules/events.h"
#include "rules/workshops.h"

COMPONENT(Manager_Factory, RT_Factory)
HANDLERS(Manager_Factory, Factory_TypeClick, Factory_PlateResourceRefresh, Factory_ConsumableClick,
         Factory_ConsumableResourceRefresh, Factory_Produce)

namespace {

// Maps rows on the screen to parts of the plate price: the first row shows part 2, the second part
// 0, the third part 1. It relies on the order in which PlatePrice lists its parts.
constexpr size_t kCostRows[] = {2, 0, 1}; // supplies stand first

Manager_Factory &Factory() { return *Screen<Manager_Factory>(); }

const FacilityScreen s_Factory("Factory", {.start = [] { Factory().Factory_Start(); },
                                           .end = [] { return Factory().Factory_EndPresentation(); },
                                           .root = [] { return Factory().RT_Factory; }});
const BackRow s_Plates(9, "FactoryPlateResult", {.closes = "Popup_PlateResult"});
const BackRow s_Consumables(10, "FactoryConsumableResult", {.closes = "Popup_ConsumableResult"});
const TrueRecordsView s_TrueRecords([] {
	if(Screen<Manager_Factory>() && Lobby().CurrentWindow == "Lobby_Factory")
		Factory().ShowTab();
});

const WindowClock s_Clock("Lobby_Factory", [] { Factory().WatchBoost(); });

// The pointer serves as a mark of identity: it is kept in m_Boost and compared, but not followed
// in this class.
const EventStatus_Boost *BoostInForce() { return RunningBoost(Tables().ServerRefreshData.EventBuffNum, WriteTime()); }

// While nothing is affordable, the price of one is shown.
int Units(const Obj &group) { return std::max(group->Find<CountPicker>("Count")->Count(), 1); }

// Shared by both results. The units are the count the player picked, not the goods that came of
// it. The inner window is returned because the callers fill in the goods beneath it.
Obj OpenResult(const char *window, const Obj &popup, int units)
{
	Lobby().OpenPopup(window, popup);
	SetText(popup, "Image_Popup/Image_TopBG/Text_Line", LocalizationText("UI_Factory_Made", Format(units, "n0")));
	return popup->Find("Image_Popup");
}

} // namespace

void Manager_Factory::Factory_Start()
{
	OpenFacility("Factory", RT_Factory);
	Factory_TypeClick(RT_Factory->Find("Group_Type/Plate"));
	StartRoutine(FadeInFacility(RT_Factory));
}

Routine Manager_Factory::Factory_EndPresentation()
{
	return FadeOutFacility(RT_Factory, {this, [this] { DropTab(RT_Factory, RT_Factory_TypeSelect); }});
}

void Manager_Factory::Factory_TypeClick(Obj Target)
{
	if(SwitchTab(RT_Factory, RT_Factory_TypeSelect, Target))
		ShowTab();
}

// Needs a chosen tab, whose name it reads without a check.
void Manager_Factory::ShowTab()
{
	// Remembered before any price is drawn. Should the boost change in between, the next
	// comparison finds a difference and draws again; stored afterwards, the new boost could stand
	// beside old prices.
	m_Boost = BoostInForce();
	const bool arePlates = RT_Factory_TypeSelect->GetName() == "Plate";
	Lobby().ResourceSetting(arePlates ? "Wood_Stone_Material" : "Gold");
	if(arePlates)
		return Factory_PlateRefresh();
	Factory_ConsumableRefresh();
	// The first consumable is chosen only when none has been, so redraws and later visits keep the
	// player's choice. This must precede the details, which read it.
	if(!Factory_Consumable_Select)
		Choose(Factory_Consumable_Select, RT_Factory->Find("Group_Consumable/Scroll View/Content/00"));
	Factory_ConsumableInfoRefresh();
}

// One boost follows another, also beneath the player's eyes: nobody pays another price than the one that is shown.
void Manager_Factory::WatchBoost()
{
	// The tab is checked first because the clock may call while none is chosen, and ShowTab would
	// then follow a null object.
	if(RT_Factory_TypeSelect && m_Boost != BoostInForce())
		ShowTab();
}

void Manager_Factory::Factory_Produce(std::string Type)
{
	// Both values are read before anything is made: ShowTab restarts the picker, and the
	// experience display is handed the level from before the production. The type also names the
	// group, and anything but "Plate" is made as a consumable.
	const int level = Player().PlayerData.Level, units = Units(RT_Factory->Find("Group_" + Type));
	if(!(Type == "Plate" ? MakePlates(units) : MakeConsumables(units)))
		return;
	PlaySound("Button_Purchase");
	ShowTab();
	Manager_Playfab::Instance()->ShowAccountExperience(level);
}

// --- Plates

void Manager_Factory::Factory_PlateRefresh() const
{
	const Obj group = RT_Factory->Find("Group_Plate");
	for(size_t grade = 0; grade < kPlateGrades.size(); grade++) {
		const Obj row = group->Find(Numbered(int(grade)));
		// The result is followed without a check, so each plate grade needs a record in the
		// material list.
		SetText(row, "Text_Name", MaterialName(*FindIndex(Tables().MaterialStatusList, kPlateGrades[grade])));
		ShowMaterialIcon(row, "Image_Icon", kPlateGrades[grade]);
		SetText(row, "Text_Chance", Format(PlateGradeOdds()[grade]) + "%");
		for(size_t batch = 0; batch < kPlateBatches.size(); batch++) {
			// Columns are named by the batch size itself, while the odds are read by position, so
			// the sizes and their odds must keep the same order.
			const Obj column = row->Find(Format(kPlateBatches[batch]));
			ShowMaterialIcon(column, "Image_Icon", kPlateGrades[grade]);
			SetText(column, "Text", Format(PlateBatchOdds()[batch]) + "%");
		}
	}
	// The part of the price that allows the fewest units sets the limit. If the parts allow 12, 5
	// and 30 units, the picker is started with 5.
	const ResourcePrice scarcest = std::ranges::min(PlatePrice(1, WriteTime()), {}, AffordableUnits);
	group->Find<CountPicker>("Count")->Start(AffordableUnits(scarcest));
}

// A shortage marks the rows after it too.
void Manager_Factory::Factory_PlateResourceRefresh()
{
	const Obj group = RT_Factory->Find("Group_Plate");
	const Price price = PlatePrice(Units(group), WriteTime());
	bool canPay = true;
	for(int row = 0; const size_t part : kCostRows) {
		// The flag only ever turns from true to false, so after the last row it answers for the
		// whole price and decides the buttons. Were part 0 short, the second and third rows would
		// be marked but not the first.
		canPay &= CanPay({price[part]});
		ResourceView::DrawPrice(*group->Find("Resource_" + Numbered(row++)), price[part].Index, price[part].Count, canPay);
	}
	ShowFaces(group, canPay);
}

bool Manager_Factory::MakePlates(int units) const
{
	// One moment serves the production, the write and the report. Reading the clock anew for each
	// could straddle a change of boost and give different prices.
	const DateTime now = WriteTime();
	// The plates are drawn before it is known whether they can be paid for; a refusal simply
	// discards them. The same draw is stored, sent and shown, so it must not be repeated further
	// down.
	const OrderedMap<int> plates = DrawPlates(units);
	if(!ProducePlates(units, plates, now))
		return false;
	QueueWrite(kPlatesWrite, {{"TargetList", ToJson(plates)}, {"Count", units}, {"StartTime", now}});
	ReportSpending("Factory_Plate", PlatePrice(units, now));
	for(const auto &[grade, count] : plates)
		ReportGain("Factory_Plate", {{grade, count}});
	Factory_PlateProduceResult(plates, units);
	return true;
}

void Manager_Factory::Factory_PlateProduceResult(const OrderedMap<int> &List, int units) const
{
	const Obj window = OpenResult("FactoryPlateResult", Find("Popup_PlateResult"), units);
	// Goes through the fixed grades rather than the drawn ones, so each row keeps its grade
	// whatever came out.
	for(int row = 0; const char *grade : kPlateGrades)
		ShowGoods(window->Find("Group_Resource/" + Numbered(row++)), {grade, List.Get(grade)});
}

// --- Consumables

void Manager_Factory::Factory_ConsumableRefresh() const { ShowConsumables(RT_Factory->Find("Group_Consumable")); }

void Manager_Factory::Factory_ConsumableClick(Obj Target)
{
	PlaySound();
	if(Choose(Factory_Consumable_Select, Target))
		Factory_ConsumableInfoRefresh();
}

void Manager_Factory::Factory_ConsumableInfoRefresh() const
{
	const Obj group = RT_Factory->Find("Group_Consumable");
	const ConsumableStatus &consumable = ConsumableAt(Factory_Consumable_Select);
	const int level = LevelOfConsumable(consumable.Index);
	SetPicture(group, "Image_Icon", "ui_material", consumable.ResourceIndex);
	SetText(group, "Text_Name", LocalizationText(consumable.Name));
	SetText(group, "Text_Level", LevelText(level));
	SetText(group, "Text_Level/Text_Effect", ConsumableEffect(consumable, level));
	// Starting the picker again drops the count chosen for the consumable shown before, whose
	// limit may have been different.
	group->Find<CountPicker>("Count")->Start(MostConsumableUnits(WriteTime()));
}

void Manager_Factory::Factory_ConsumableResourceRefresh()
{
	const Obj group = RT_Factory->Find("Group_Consumable");
	const ResourcePrice price = ConsumablePrice(Units(group), WriteTime());
	// Asks whether even one unit can be made, not whether the picked count can. That suffices as
	// long as the picker stays within the limit it was started with; at a limit of 0, the price of
	// one is shown as out of reach.
	const bool canPay = MostConsumableUnits(WriteTime()) > 0;
	ResourceView::DrawPrice(*group->Find("Resource"), price.Index, price.Count, canPay);
	ShowFaces(group, canPay);
}

bool Manager_Factory::MakeConsumables(int units) const
{
	const DateTime now = WriteTime();
	const ConsumableStatus &consumable = ConsumableAt(Factory_Consumable_Select);
	if(!ProduceConsumables(consumable.Index, units, now))
		return false;
	QueueWrite(kConsumablesWrite, {{"TargetIndex", consumable.Index}, {"Count", units}, {"StartTime", now}});
	// The picked units are turned into the number of goods here. The report and the popup's goods
	// use that number, while the write and the popup's heading use the units.
	const ResourcePrice made{consumable.Index, ConsumableYield(units)};
	ReportSpending("Factory_Consumable", {ConsumablePrice(units, now)});
	ReportGain("Factory_Consumable", {made});
	Factory_ConsumableResultSetting(made.Index, made.Count, units);
	return true;
}

void Manager_Factory::Factory_ConsumableResultSetting(std::string_view Index, int Count, int units) const
{
	const Obj window = OpenResult("FactoryConsumableResult", Find("Popup_ConsumableResult"), units);
	ShowGoods(window->Find("Group_Resource/00"), {Index, Count});
	SetText(window, "Text_Description", MaterialName(*FindIndex(Tables().MaterialStatusList, Index)));
}
