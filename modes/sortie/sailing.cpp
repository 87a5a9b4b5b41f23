// A sortie under way: one node a press of the sail button, what the fleet meets there, and how the sortie ends.
// From the first battle on there is no lobby.

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/tweens.h"
#include "core/records/goods.h"
#include "core/texts/texts.h"
#include "engine/ui/canvas.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/resource_view.h"
#include "modes/sortie/fleet_picker.h"
#include "modes/sortie/manager_battle.h"
#include "modes/sortie/sortie_parts.h"
#include "rules/battle_earnings.h"
#include "rules/fleet.h"
#include "rules/resources.h"

HANDLERS(Manager_Battle, Battle_SailStart, Battle_FrontlineReplenishmentClick, Battle_FrontlineReplaceFleetClick,
         SelectFleetConfirm)

namespace {

using namespace StaticFunction;

// kMoveTime is how long MoveTo waits. MoveIcon sets only the ends of the icon's tween, not its
// duration, so a change here does not change the icon's speed.
constexpr float kMoveTime = 1, kFade = 0.15f, kResultBeat = 0.5f;

enum class Meets { Nothing, Battle, Supplies, Exchange };

struct NodeKind {
	std::string_view Type;
	const char *Notice;
	Color Strip;
	Meets What;
};
// Type is compared with the text in the route's data and must match it exactly. The destination is
// fought for like a battle area; what sets it apart is the test of its type in
// Battle_BattleFrontEnd and ShowRange.
const NodeKind kNodeKinds[] = {
        {"Destination", "UI_Menu_Departure_Frontline_Map_Destination_Notice", Purple, Meets::Battle},
        {"Empty", "UI_Menu_Departure_Frontline_Map_Empty_Notice", Black, Meets::Nothing},
        {"BattleArea", "UI_Menu_Departure_Frontline_Map_Battle_Notice", Red, Meets::Battle},
        {"MissionArea", "UI_Menu_Departure_Frontline_Map_Mission_Notice", Orange, Meets::Battle},
        {"Replenishment", "UI_Menu_Departure_Frontline_Map_Replenishment_Notice", Blue, Meets::Supplies},
        {"ReplaceSquadron", "UI_Menu_Departure_Frontline_Map_Replace_Notice", Blue, Meets::Exchange},
};

// The strip is the client's own routine: one that ended with this window would stay on the screen.
Routine ShowStrip(const char *notice, Color strip)
{
	Manager_Playfab &back = *Manager_Playfab::Instance();
	const RoutineHandle shown = back.StartRoutine(back._AlarmPopup(LocalizationText(notice), strip.WithAlpha(0.5f)));
	co_await EndOf{shown};
}

// Hours, minutes and seconds; it begins again after a day.
std::string Duration(double seconds)
{
	// The hours are reckoned apart from the rest to drop whole days: 3725 seconds give 1:02:05,
	// and 90000 seconds, which are 25 hours, give 1:00:00.
	return Format(int(seconds) / 3600 % 24) + DateTime().AddSeconds(seconds).Format(":mm:ss");
}

void ShowEarnings(const Obj &panel, const BattleInfo_Ingame &sortie)
{
	SetText(panel, "Text_ShipExp/Text_Value", Format(sortie.TotalShipExp, "n0"));
	SetText(panel, "Text_CrewExp/Text_Value", Format(sortie.TotalCrewExp, "n0"));
	const std::pair<const char *, int> rewards[] = {
	        {kWreck, sortie.WreckCount}, {kPrium, sortie.PriumCount}, {kLenium, sortie.LeniumCount}, {kGold, sortie.GoldCount}};
	// The place in the list is the number of the row, 00 to 03, so the order of the rewards is the
	// order on the panel. Row 04 is left for the stars.
	for(int place = 0; const auto &[material, count] : rewards) {
		const Obj row = panel->Find("Text_Reward/" + Numbered(place++));
		row->SetActive(count > 0);
		ShowGoods(row, {material, count});
	}
	const Obj star = panel->Find("Text_Reward/04");
	star->SetActive(sortie.BattleStarCount > 0);
	SetPicture(star, "Image_Icon", "ui_general", "UI_Icon_BattleStar");
	SetText(star, "Text", Format(sortie.BattleStarCount, "n0"));
	// This must follow the filling of all rows, since it reads which were switched on. It asks for
	// each row's own flag because BattleFrontResult switches the panel itself on only later.
	Show(panel, "Text_Nothing",
	     std::ranges::none_of(star->GetParent()->Children(), [](const Obj &row) { return row->IsActiveSelf(); }));
}

} // namespace

// --- A move

void Manager_Battle::Battle_SailStart()
{
	if(SelectFleetNum >= 0) {
		battle_FleetInfo.SetBattleFront_WarEffort();
		FleetDataUIRefresh(Chart()->Find("Group_FleetInfo"));
	}
	PlaySound();
	// Without a fleet, during a move or with no range left, a press does nothing. The tutorial is
	// let past all three conditions.
	if(!BF_Tutorial && (SelectFleetNum == -1 || SailRoutine || CurrentOR < 1))
		return;
	// No position means that the sortie has not moved yet. The route is then read for the chosen
	// difficulty, the fleet is put on its first node, and the next battle gets a new record.
	if(!CurPath) {
		BF_FirstBattle = true;
		TargetPath = RouteOf(*CurrentBattleFrontInfo, int(BF_Difficulty));
		CurPath = TargetPath.at(0);
	}
	// At the end of the route there is nowhere to sail. This is asked before the offers are
	// hidden, so the chart stays as it was.
	if(CurPath->NextNumber.empty())
		return;
	// Offers belong to the node that is being left and lapse with the departure. The sail button
	// goes too, and comes back when the move is over.
	for(const char *offer : {"Group_Replenishment", "Group_ReplaceFleet", "Group_SelectFleet", "Group_Sail"})
		Show(Chart(), offer, false);
	SailRoutine = StartRoutine(Battle_Sailing());
}

Routine Manager_Battle::Battle_Sailing()
{
	co_await PlayScene(CurPath->Number, Moment::Leaving);
	// A fleet on the shortcut fights first, while the sailing fleet waits at her node. When the
	// battle starts, the routine ends with CurPath and CurrentOR unchanged, and AfterShortcut
	// picks up from there. When it does not start, the main way is taken.
	if(const int fleet = ShortcutFleetAhead(); fleet != -1) {
		const Ref<O_BattleFront_Path> shortcut = NextNode(Way::Shortcut);
		co_await ShowStrip("UI_Menu_Departure_Frontline_Map_SupportSquadron_Notice", Red);
		if(Manager_UI_Loading::Instance()->SetLevelStart_BattleFront(0, shortcut->Scene, shortcut->Level, fleet, false))
			co_return;
	}
	const Ref<O_BattleFront_Path> next = NextNode(Way::Main);
	co_await MoveTo(next);
	co_await ArriveAt(next);
	// The range is paid after the arrival, so an offer of supplies made in ArriveAt still sees the
	// old number. CurPath also changes only now, because MoveTo needs the node that the fleet
	// comes from.
	CurrentOR--;
	CurPath = next;
	ShowRange();
	Show(Chart(), "Group_Sail");
}

Ref<O_BattleFront_Path> Manager_Battle::NextNode(Way way) const
{
	// The first entry of NextNumber is the main way and the second the shortcut, as Way counts
	// them. Its values are positions in TargetPath, so the path must keep its order. A caller that
	// asks for the shortcut must know that there is a second entry.
	return TargetPath.at(size_t(CurPath->NextNumber.at(size_t(way))));
}

int Manager_Battle::ShortcutFleetAhead() const
{
	if(CurPath->NextNumber.size() < 2)
		return -1;
	// The two lists run in parallel: with nodes {3, 7} and fleets {1, 2}, a shortcut to node 7 is
	// found at position 1 and gives fleet 2. Both must be changed together.
	const auto placed = std::ranges::find(ShortcutRouteNum, NextNode(Way::Shortcut)->Number);
	return placed == ShortcutRouteNum.end() ? -1 : ShortcutFleetNum[size_t(placed - ShortcutRouteNum.begin())];
}

Routine Manager_Battle::MoveTo(Ref<O_BattleFront_Path> node)
{
	// Only the icon moves here. CurPath stays at the old node until the caller sets it.
	MoveIcon(RT_CurrentStageRoute, CurPath->Number, node->Number);
	co_await RealSeconds(kMoveTime);
}

void Manager_Battle::MoveIcon(const Obj &route, int from, int to)
{
	// The running move is stopped before its ends are replaced. The ends are local positions of
	// markers under the given route, so both numbers must have a marker there.
	PlayerIconMove->TweenMoveStop();
	PlayerIconMove->m_Start = route->Find(Numbered(from))->GetLocalPosition();
	PlayerIconMove->m_End = route->Find(Numbered(to))->GetLocalPosition();
	PlayerIconMove->TweenMoveStart();
}

Routine Manager_Battle::ArriveAt(Ref<O_BattleFront_Path> node)
{
	const NodeKind *kind = std::ranges::find(kNodeKinds, node->Type, &NodeKind::Type);
	// A node of an unlisted type is passed without strip, scene or offer, and the move is still
	// counted by Battle_Sailing.
	if(kind == std::end(kNodeKinds))
		co_return;
	co_await ShowStrip(kind->Notice, kind->Strip);
	co_await PlayScene(node->Number, Moment::Arrival);
	if(kind->What == Meets::Supplies)
		OfferSupplies();
	else if(kind->What == Meets::Exchange)
		Show(Chart(), "Group_ReplaceFleet");
	else if(kind->What == Meets::Battle && !node->Level.empty()) {
		// The flag is false when the sailing fleet is also listed on a shortcut: with shortcut
		// fleets {2}, fleet 0 passes true and fleet 2 false.
		const bool carriesDamage = !std::ranges::count(ShortcutFleetNum, SelectFleetNum);
		Manager_UI_Loading::Instance()->SetLevelStart_BattleFront(0, node->Scene, node->Level, SelectFleetNum, carriesDamage);
	}
}

// The story is told on Normal only, and by whoever is there to tell it. The first sortie has just the scenes that
// its row lists, each before a move.
Routine Manager_Battle::PlayScene(int node, Moment moment)
{
	DialogDirector *director = DialogDirector::Present();
	if(!director || BF_Difficulty != DifficultyType::Normal)
		co_return;
	const std::string stage = BF_Tutorial ? "0100" : Numbered(ChosenStage().Chapter + 1) + Numbered(ChosenStage().Stage + 1);
	// Eight digits in pairs: chapter, stage, node and moment, the first two counted from 1.
	// Chapter 0, stage 4, node 3 on arrival gives 01050302; the tutorial puts 0100 in front
	// instead.
	const std::string code = stage + Numbered(node) + Numbered(int(moment));
	if(BF_Tutorial && (moment != Moment::Leaving || !std::ranges::count(CurrentBattleFrontInfo->DialogIndex, code)))
		co_return;
	director->DialogStart(code, false);
	// The director is looked up anew at each check, since it may disappear during the dialogue;
	// the wait then ends instead of holding the sortie up.
	co_await While([] { return DialogDirector::Present() && DialogDirector::Present()->IsDialog(); });
}

void Manager_Battle::ShowRange() const
{
	const Obj chart = Chart();
	const std::string range = MaxOR > 0 ? OutOf(CurrentOR, MaxOR) : "-";
	// The range is written on both faces of the sail button, because ShowFaces then shows one or
	// the other. Without a maximum the button shows a dash.
	SetText(chart, "Group_FleetInfo/Group_Formation/Image_Range/Text_Value", Format(CurrentOR));
	SetText(chart, "Group_Sail/Image_Active/Text_Value", range);
	SetText(chart, "Group_Sail/Image_Inactive/Text_Value", range);
	ShowFaces(chart->Find("Group_Sail"), CurrentOR > 0);
	// The alert means that the fleet is stranded: she is under way, not at the destination, and
	// has no move left.
	Show(chart, "Image_Alert", CurPath && CurPath->Type != "Destination" && CurrentOR < 1);
}

// --- Supplies and fresh fleets on the way

void Manager_Battle::OfferSupplies() const
{
	const Obj offer = Chart()->Find("Group_Replenishment");
	// The price is that of the whole fleet, however little range is missing.
	const int cost = FleetTotalMaterial(SelectFleetNum);
	const bool canPay = ResourceCount(kSupplies) >= cost;
	ResourceView::DrawPrice(*offer->Find("ResourceFrame"), kSupplies, cost, canPay);
	ShowFaces(offer, canPay);
	const int uncounted = SailRoutine ? 1 : 0; // a move counts once it is over
	// With a maximum of 5 and 3 left on arrival, the move that is ending will leave 2, so the
	// offer reads 5 - 3 + 1 = 3.
	SetText(offer, "Image_Active/Text_Value", "+ " + Format(MaxOR - CurrentOR + uncounted));
	offer->SetActive(true);
}

void Manager_Battle::Battle_FrontlineReplenishmentClick()
{
	PlaySound();
	const int cost = FleetTotalMaterial(SelectFleetNum);
	// Too few supplies end the click here, with the range unchanged and the offer still open.
	if(!PaySupplies(cost, SupplyUse::UnderWay))
		return;
	Manager_Playfab::Instance()->Firebase_ConsumeResource("Battle_Replenishment", kSupplies, cost);
	// The range is filled up, not added to, so it cannot pass the maximum.
	CurrentOR = MaxOR;
	ShowRange();
	Show(Chart(), "Group_Replenishment", false);
}

void Manager_Battle::Battle_FrontlineReplaceFleetClick()
{
	PlaySound();
	const Handle<FleetPicker> picker = Find<FleetPicker>("Popup_FleetSelect");
	// The picker is given these terms to draw the demands and the price for a fleet, and to learn
	// whether she may be chosen: she must be affordable and not already in use.
	auto terms = [this](const Obj &panel, int fleet) {
		ShowRouteDemands(panel, *CurrentBattleFrontInfo, GetCurrentDifficulty());
		const int cost = FleetTotalMaterial(fleet);
		const bool canPay = ResourceCount(kSupplies) >= cost;
		ResourceView::DrawPrice(*panel->Find("ResourceFrame"), kSupplies, cost, canPay);
		return canPay && !isUsingFleet(fleet);
	};
	picker->SelectFleetRefresh({.Taken = ShortcutFleetNum, .Shown = {"Group_BattleInfo", "ResourceFrame"}, .Terms = terms});
	// A picker that is already open is only refreshed and does not fade in again.
	if(!picker->GetObject().IsActiveSelf())
		StartRoutine(FadeIn(&picker->GetObject()));
}

void Manager_Battle::SelectFleetConfirm()
{
	PlaySound();
	const int fleet = Find<FleetPicker>("Popup_FleetSelect")->ChosenFleet();
	// The choice is checked again at the confirmation, and supplies are paid before the fleet is
	// taken. Any refusal leaves the old fleet in place and the picker open.
	if(fleet == -1 || isUsingFleet(fleet))
		return;
	const int cost = FleetTotalMaterial(fleet);
	if(!PaySupplies(cost, SupplyUse::UnderWay))
		return;
	Manager_Playfab::Instance()->Firebase_ConsumeResource("Battle_StageStart", kSupplies, cost);
	TakeFleet(fleet);
	Toast("UI_Menu_Departure_Frontline_Map_Replace_Complete_Notice");
	Show(Chart(), "Group_ReplaceFleet", false);
	SelectFleetPopupEnd();
}

void Manager_Battle::SelectFleetPopupEnd() { Show(RT_Battle, "Popup_FleetSelect", false); }

// --- After a battle

Routine Manager_Battle::Battle_BattleFrontEnd(bool isWin)
{
	const Ref<BattleInfo_Ingame> sortie = Manager_UI_Loading::Instance()->BI_Ingame;
	if(!CurPath) { // launched by itself: there is no route to go on with
		sortie->SetResult_BattleFront_ClearLocal();
		BattleResultEnd();
		co_return;
	}
	FleetDataUIRefresh(Chart()->Find("Group_FleetInfo"));
	const Ref<O_BattleFront_Path> fought = sortie->LevelPath;
	// The battle's own node tells who fought: "Extra" marks a shortcut's battle, whose loss does
	// not end the sortie. In the other battles a defeat anywhere, or a victory at the destination,
	// leads to the result.
	if(fought && fought->StartDeploy == "Extra")
		co_await AfterShortcut(isWin);
	else if(isWin && CurPath->Type != "Destination")
		co_await OfferNextMove();
	else {
		if(isWin)
			co_await PlayScene(0, Moment::Victory);
		StartRoutine(BattleFrontResult(isWin));
	}
}

// The sail button lies where the battle's "Confirm" was: a double click must not sail on before the damage was seen.
Routine Manager_Battle::OfferNextMove()
{
	ShowTop();
	Show(Chart(), "Group_Sail", false);
	co_await Seconds(kResultBeat);
	Show(Chart(), "Group_Sail");
}

// A shortcut that was won costs no range. After a defeat the fleet takes the long way at once.
Routine Manager_Battle::AfterShortcut(bool isWin)
{
	// CurPath is still the node before the fork, because Battle_Sailing ended without moving the
	// fleet.
	const Ref<O_BattleFront_Path> shortcut = NextNode(Way::Shortcut);
	if(!isWin) {
		// The beaten fleet must be off the shortcut before sailing on; otherwise
		// ShortcutFleetAhead would find her again and start the same battle once more.
		RemoveShortcutFleet(shortcut->Number);
		ShowTop();
		co_await Battle_Sailing();
		co_return;
	}
	co_await MoveTo(shortcut);
	CurPath = shortcut;
	ShowRange();
	Show(Chart(), "Group_Sail");
	ShowTop();
}

Routine Manager_Battle::BattleFrontResult(bool isWin)
{
	const Ref<BattleInfo_Ingame> sortie = Manager_UI_Loading::Instance()->BI_Ingame;
	// The sortie's result is settled before its stars and earnings are read below.
	sortie->SetResult_BattleFront_ClearLocal();
	if(sortie->BattleStarCount != 0 && sortie->DifficultyType == DifficultyType::Normal)
		lastchapter = laststage = -1; // the campaign opens at the stage that this has opened
	Show(Chart(), "Image_Alert", false);

	const Obj result = Find("Group_BFResult");
	SetText(result, "Text", LocalizationText(isWin ? "Frontline_MissionAccomplished" : "Frontline_MissionFailed"),
	        isWin ? Blue : Red);
	SetText(result, "Text_Name", LocalizationText(CurrentBattleFrontInfo->Name));
	SetText(result, "Group_Info/Text_Time/Text_Value", Duration(World::Get().Clock.RealTime() - BattleStartTime));
	ShowEarnings(result->Find("Group_Info"), *sortie);

	co_await FadeIn(result);
	for(const char *name : {"Text", "Text_Name", "Group_Info"}) {
		const Obj part = result->Find(name);
		part->SetActive(true);
		// The two titles fade by their text, while Group_Info has several elements and fades as a
		// group. Each of the three parts needs a TweenMove as well.
		if(const Handle<Text> text = part->Get<Text>())
			TweenAlpha(text, 0, 1, kFade);
		else
			TweenAlpha(part->Get<CanvasGroup>(), 0, 1, kFade);
		part->Get<TweenMove>()->TweenMoveStart();
		co_await Seconds(kResultBeat);
	}
	// The way out appears last, about 1.5 seconds after the panel has faded in, so that the result
	// cannot be closed while its parts are still arriving.
	Show(result, "Image_Close");
}
