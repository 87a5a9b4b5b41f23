/*
 * Builds the standard result panel from the player's own fleet: an overview with a card for each
 * slot, and a detail page for each weapon type. Fill writes the verdict and the totals, makes the
 * cards, fills the pages and opens on the overview with the MainGun tab chosen; later switches
 * only change which page and tab stand out. An empty slot keeps its place with a blank log, so a
 * slot's index means the same in the fleet, the cards, the figures and the rows.
 */
#include "battle/hud/results/result_standard_ui.h"

#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_time.h"
#include "battle/hud/follow/follow_widget.h"
#include "battle/hud/results/result_figures.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "rules/ship.h"
#include "specs/calculate_ship.h"

using DetailType = Result_StandardUI::DetailType;
// Through EnumName these names become parts of the object paths of tabs, pages and labels, so
// renaming a type needs the same change in the layout.
RECORD_ENUM(DetailType, MainGun, Torpedo, SecondaryGun, AAGun, Hull, FlightDeck, DepthCharge)

namespace {

using Fleet = std::vector<Handle<UnitControl_Ship>>;

// A type left out here would get no page filled, and its tab would not respond.
constexpr DetailType kDetailTypes[] = {DetailType::MainGun, DetailType::Torpedo,    DetailType::SecondaryGun, DetailType::AAGun,
                                       DetailType::Hull,    DetailType::FlightDeck, DetailType::DepthCharge};
constexpr float kCardMargin = 64, kCardSpacing = 320;
constexpr float kBarRoom = 1.3f; // a bar's full length, in the largest amount of its page

const Fleet &OwnFleet()
{
	// Static because a reference to it is returned. Without a main group the loops over the fleet
	// simply have nothing to do.
	static const Fleet none;
	const Ref<LegionUnitGroupInfo> &group = Manager_Game::Instance()->m_GroupInfo_AllyMain;
	return group ? group->m_Member : none;
}

bool IsEmpty(const UnitControl_Ship &slot) { return slot.m_SlotStatus == ShipSlotStatus::Empty; }

// Lets callers add up damage and build figures for every slot without asking first whether a ship
// is there.
const BattleLog &LogOf(const UnitControl_Ship &slot)
{
	static const BattleLog blank;
	return IsEmpty(slot) ? blank : *slot.m_UnitControl->m_BattleLog;
}

std::string NameOf(const UnitControl_Ship &slot) { return IsEmpty(slot) ? "" : LocalizationText(slot.m_SpecStatus->NameIndex); }

// The first slot is the carrier's. A level's own fleet may have another ship there, and then counts from 1.
void ShowSlotNumber(const Obj &root, const std::vector<Handle<UnitControl_Ship>> &fleet, int slot)
{
	// Emptiness is asked first, before m_SpecStatus is touched. The fleet must have a first slot,
	// which holds because both callers pass a slot they have found in it. With a carrier's slot
	// the numbers run CV, 1, 2, otherwise 1, 2, 3.
	const bool hasCarrierSlot = IsEmpty(*fleet[0]) || fleet[0]->m_SpecStatus->Category == "CV";
	SetText(root, "SlotNumber/Number", !hasCarrierSlot ? Format(slot + 1) : slot == 0 ? "CV" : Format(slot));
}

// --- A ship's card

// Carriers have tiers where other ships have stars.
void ShowGrade(const Obj &info, const UnitControl_Ship &ship)
{
	const bool isCarrier = ship.m_MainCategory == MainCategory::CV;
	Show(info, "Tier", isCarrier);
	SetText(info, "Tier", LocalizationText("UI_Menu_Shipyard_04_Tier_01", ship.m_SpecStatus->Grade));
	// No marks for a carrier, whose grade is in the tier text.
	ShowMarks(info, "Grade", isCarrier ? 0 : ship.m_SpecStatus->Grade);
}

void ShowExperience(const Obj &info, PossessionShip &owned)
{
	SetText(info, "Level", LocalizationText("Text_Lv", owned.Level));
	SetFill(info, "ExpBar", owned.Experience, Nearest(Tables().ExpTable.Ship, owned.Level));
	const bool isTop = owned.Level == kTopShipLevel;
	// The gain is told only once, so the answer is kept for all the uses below. It also decides
	// which one of the three labels is visible: top level, levels gained, or experience gained.
	const int levels = isTop ? 0 : owned.LevelUpCheck();
	Show(info, "MaxLevel", isTop);
	Show(info, "LevelUp", levels != 0);
	Show(info, "Exp", !isTop && levels == 0);
	// Read back from the bar, so SetFill must have run before. A fill of 0.456 gives 46%.
	const int percent = RoundToInt(info->Find<Image>("ExpBar")->GetFill() * 100);
	if(levels != 0)
		SetText(info, "LevelUp", LocalizationText("UI_Battle_ShipStatus_LevelUp") + "(+" + Format(levels) + ")");
	else if(!isTop)
		SetText(info, "Exp", "EXP +" + Format(owned.ExpUpCheck(), "n0") + " (" + Format(percent, "n0") + "%)");
}

void ShowShip(const Obj &info, const UnitControl_Ship &ship, int fleetDamage)
{
	const UnitControl &unit = *ship.m_UnitControl;
	PossessionShip &owned = *ship.m_CalculateShip->m_PossessionShip;
	SetText(info, "Name", NameOf(ship));
	SetPicture(info, "Icon", "ui_ship", ship.m_SpecStatus->ResourceIndex);
	ShowCategory(*info->Find<Image>("Category"), unit);
	SetText(info, "Completeness", StaticFunction::GetCompleteness(owned.Completeness),
	        StaticFunction::GetCompletenessColor(owned.Completeness));
	Show(info, "Lock", owned.isLock);
	ShowGrade(info, ship);
	ShowExperience(info, owned);

	SetText(info, "Damage/Value", DamageShare(LogOf(ship).GetTotalDamage(), fleetDamage));
	SetText(info, "HullStress", Format(RoundToInt(owned.HullStress), "n0") + "%");
	// The unit of a ship that an earlier battle of the sortie has sunk knows no hit points at all.
	SetText(info, "HP", OutOf(unit.GetSurvivability(), ship.m_SpecStatus->Hull.Survivability));
	SetFill(info, "HealthBar/Value", unit.GetSurvivabilityPer());
	SetFill(info, "HealthBar/Remove", unit.GetSurvivabilityOriginPer());
}

void ShowCard(const Obj &card, const UnitControl_Ship &ship, int slot, int fleetDamage)
{
	// From here on the first card no longer answers to "ShipSlot", the name by which ShowCards
	// finds it, which is one reason why the panel can be filled only once.
	card->SetName("ShipSlot_" + Numbered(slot));
	// Later cards are copies of one already filled, so each group is set both ways. Under an empty
	// slot the copied texts of the first ship may remain, hidden by the alpha of 0.
	card->Find<CanvasGroup>("Info")->SetAlpha(IsEmpty(ship) ? 0 : 1);
	card->Find<CanvasGroup>("Empty")->SetAlpha(IsEmpty(ship) ? 1 : 0);
	card->Find<CanvasGroup>("Sunk")->SetAlpha(ship.m_SlotStatus == ShipSlotStatus::Destroy ? 1 : 0);
	if(!IsEmpty(ship))
		ShowShip(card->Find("Info"), ship, fleetDamage);
}

// --- A weapon's page

void ShowFigures(const Obj &row, const ResultFigures &figures, int maxBarValue)
{
	// The objects in the layout are numbered from 1, in the order in which ResultFigures lists its
	// bars and values.
	for(int i = 0; const ResultFigures::Bar &figure : figures.Bars) {
		const Obj bar = row->Find("Bar" + Numbered(++i));
		// On a page without any amount the scale is 0; each share is then 0 and nothing is
		// divided.
		const float share = maxBarValue > 0 ? float(figure.Amount) / float(maxBarValue) : 0;
		// The present length is multiplied, so a second pass over the same row would shorten it
		// again: 200 at a share of 0.5 becomes 100, then 50.
		bar->Layout()->SetSize(bar->Layout()->GetSize() * Vec2(share, 1));
		// A bar of length 0 has no text either, and its remark is dropped with it.
		SetText(bar, "Value", share != 0 ? Format(figure.Amount, "n0") + figure.Remark : "");
	}
	for(int i = 0; const std::string &value : figures.Values)
		SetText(row, "Value" + Numbered(++i), value);
}

void ShowPage(const Obj &page, DetailType type)
{
	const Fleet &fleet = OwnFleet();
	// All figures are worked out before the first row is drawn, because the bars of a page share
	// one scale and its largest amount must be known. figures[slot] belongs to fleet[slot].
	std::vector<ResultFigures> figures;
	int largest = 0;
	for(const Handle<UnitControl_Ship> &ship : fleet)
		for(const ResultFigures::Bar &bar : figures.emplace_back(LogOf(*ship), type).Bars)
			largest = std::max(largest, bar.Amount);

	// The layout sets the number of rows: the loop ends at the first one that is not found, and
	// rows beyond the fleet are switched off.
	for(size_t slot = 0; const Obj row = page->TryFind("Ship" + Numbered(int(slot))); slot++) {
		row->SetActive(slot < fleet.size());
		if(slot >= fleet.size())
			continue;
		ShowSlotNumber(row, fleet, int(slot));
		SetText(row, "Name", NameOf(*fleet[slot]));
		// A largest amount of 1000 puts the end of the scale at 1300, so the longest bar takes
		// about 0.77 of its length.
		ShowFigures(row, figures[slot], FloorToInt(float(largest) * kBarRoom));
	}
}

std::string TabOf(DetailType type) { return std::string("Detail/") + EnumName(type); }
std::string PageOf(DetailType type) { return TabOf(type) + "_Info"; }
std::string LabelOf(DetailType type) { return std::string("Detail/Labels/") + EnumName(type) + "_Label"; }
constexpr Color kInk{0.09f, 0.09f, 0.13f, 1}; // on the white of the chosen tab

} // namespace

void Result_StandardUI::ForgetEarlierGains()
{
	for(const Handle<UnitControl_Ship> &ship : OwnFleet()) {
		if(IsEmpty(*ship))
			continue;
		// Only the asking matters here, not the answers: a gain told now is not told again when
		// ShowExperience asks after the battle.
		ship->m_CalculateShip->m_PossessionShip->LevelUpCheck();
		ship->m_CalculateShip->m_PossessionShip->ExpUpCheck();
	}
}

void Result_StandardUI::Fill()
{
	ShowVerdict();
	m_InfoType = InfoType::Overview;
	SetInfoType();

	const Obj totals = m_Root->Find("Overview/Result");
	const float fought = Manager_Game::Instance()->m_TimeControl->TimeCheck();
	SetText(totals, "BattleTimeValue", UtilControl_Time::TimerText(fought, true, true, true, false));
	SetText(totals, "ShipExpValue", Format(CurrentBattle().GetCurrentTotalShipExp()));
	SetText(totals, "CrewExpValue", Format(CurrentBattle().GetCurrentTotalCrewExp()));
	ShowCards();

	for(const DetailType type : kDetailTypes)
		ShowPage(m_Root->Find(PageOf(type)), type);
	SetDetailInfoType(DetailType::MainGun);
}

void Result_StandardUI::ShowCards()
{
	const Fleet &fleet = OwnFleet();
	// Needed in full before the first card, since each card shows its ship's share of it.
	int fleetDamage = 0;
	for(const Handle<UnitControl_Ship> &ship : fleet)
		fleetDamage += LogOf(*ship).GetTotalDamage();

	const Obj content = m_Root->Find("Overview/Scroll View/Content"), first = content->Find("ShipSlot");
	first->SetActive(!fleet.empty()); // the player may only have watched
	// Taken before the loop, because the loop moves the first card too. From x = 0 the cards come
	// to stand at 64, 384 and 704.
	const Vec3 start = first->GetLocalPosition() + kRight * kCardMargin;
	float width = 0;
	for(int slot = 0; const Handle<UnitControl_Ship> &ship : fleet) {
		const Obj card = slot == 0 ? first : Clone(first, content);
		const float offset = kCardSpacing * float(slot);
		card->SetLocalPosition(start + kRight * offset);
		ShowSlotNumber(card, fleet, slot);
		ShowCard(card, *ship, slot++, fleetDamage);
		// The last card decides, with a margin at both ends: three cards of width 300 need 640 +
		// 300 + 128 = 1068. An empty fleet leaves 0.
		width = offset + first->Layout()->GetWidth() + 2 * kCardMargin;
	}
	content->Layout()->SetSize({width, content->Layout()->GetHeight()});
}

void Result_StandardUI::SwitchInfoType()
{
	PlaySound();
	m_InfoType = m_InfoType == InfoType::Overview ? InfoType::Detail : InfoType::Overview;
	SetInfoType();
}

void Result_StandardUI::SetInfoType()
{
	auto show = [this](const std::string &page, bool shown) {
		// A page and the On state of its switch appear together, with the Off state as their
		// opposite.
		ShowGroup(page, shown);
		ShowGroup("Switch_Info/" + page + "/On", shown);
		ShowGroup("Switch_Info/" + page + "/Off", !shown);
	};
	show("Overview", m_InfoType == InfoType::Overview);
	show("Detail", m_InfoType == InfoType::Detail);
}

void Result_StandardUI::SwitchDetailInfoType(const Object *tab)
{
	PlaySound();
	// The tab is recognised by identity; an object that is none of the tabs changes nothing beyond
	// the sound.
	for(const DetailType type : kDetailTypes)
		if(m_Root->Find(TabOf(type)) == tab)
			return SetDetailInfoType(type);
}

void Result_StandardUI::SetDetailInfoType(DetailType type)
{
	// Every tab and page is set each time, so the earlier choice need not be known. Hidden pages
	// stay active and only lose their alpha.
	for(const DetailType each : kDetailTypes) {
		m_Root->Find<CanvasGroup>(TabOf(each))->SetAlpha(each == type ? 1 : 0.25f);
		SetColor(m_Root, LabelOf(each), each == type ? kInk : Color());
		m_Root->Find<CanvasGroup>(PageOf(each))->SetAlpha(each == type ? 1 : 0);
	}
}
