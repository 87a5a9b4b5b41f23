/*
 * Fills small popups that describe a ship, aircraft, part, module, crew member or material from
 * its table row and a few given numbers, and one that lists rewards. The functions for a single
 * item look up its index first and leave before anything opens if there is no row. Open then gives
 * the window to fill: the lobby's own where there is a lobby, otherwise a card built on the back
 * end's canvas. QuickInfo closes such a popup in the way that fits where it is shown.
 */
#include "lobby/equipment/quick_info.h"

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/tree/tree.h"
#include "engine/ui/graphic.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/equipment/module_picker.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/dock_view.h"
#include "lobby/ships/ship_stats.h"
#include "specs/calculate_ship.h"

using namespace StaticFunction;

// On each of these popups: its way out, wherever it is shown.
class QuickInfo : public Component {
public:
	void Close()
	{
		// In the lobby the way out has to go through the back button, so that the popup's back row
		// runs with all that hangs on it, such as the closing of the dock view after the ship.
		if(const Handle<Manager_UI> lobby = GetObject().GetAbove<Manager_UI>())
			return lobby->BackButton();
		PlaySound();
		// Outside the lobby the whole card is removed, and Open builds a new one the next time.
		Destroy(&GetObject());
	}
};
COMPONENT(QuickInfo)
HANDLERS(QuickInfo, Close)

namespace {
constexpr int kRewardSlots = 7, kTopGrade = 5;
constexpr float kRadarSize = 60;

// Name is the object that is searched for, or given to a newly built card; Window is the name
// under which the lobby and the back rows know the popup.
struct Popup {
	const char *Name, *Window;
	const char *Card; // from which it is made where there is no lobby
};
constexpr Popup kShip{"Group_ShipSimpleInfomation", "ShipSimpleInfomation", "ui/info/ship"};
constexpr Popup kAircraft{"Group_AircraftSimpleInfomation", "AircraftSimpleInfomation", "ui/info/aircraft"};
constexpr Popup kPart{"Popup_PartSimpleInfomation", "PartSimpleInfomation", "ui/info/part"};
constexpr Popup kModule{"Popup_ModernizationSimpleInfomation", "ModernizationSimpleInfomation", "ui/info/module"};
constexpr Popup kCrew{"Popup_CrewSimpleInfomation", "CrewSimpleInfomation", "ui/info/crew"};
constexpr Popup kMaterial{"Popup_MaterialSimpleInfomation", "MaterialSimpleInfomation", "ui/info/material"};
constexpr Popup kRewards{"Popup_MaterialResult", "MaterialResult", "ui/info/rewards"};

const BackRow s_RewardsOverLobby(0, kRewards.Window, {.closes = kRewards.Name});
const BackRow s_Rewards(23, kRewards.Window, {.closes = kRewards.Name, .topBar = false});
const BackRow s_Material(58, kMaterial.Window, {.closes = kMaterial.Name, .topBar = false});
// The ship is the only one here with more to undo than its popup: the dock view opened to draw it
// is closed as well.
const BackRow s_Ship(72, kShip.Window, {.closes = kShip.Name, .after = [](BackAction &) { Screen<DockView>()->Close(); }});
const BackRow s_Part(73, kPart.Window, {.closes = kPart.Name});
const BackRow s_Crew(74, kCrew.Window, {.closes = kCrew.Name});
const BackRow s_Aircraft(75, kAircraft.Window, {.closes = kAircraft.Name});
const BackRow s_Module(86, kModule.Window, {.closes = kModule.Name});

// Gives the window inside it, to be filled.
Obj Open(const Popup &popup)
{
	if(const Handle<Manager_UI> &lobby = Manager_UI::Instance()) {
		lobby->OpenPopup(popup.Window, lobby->Find(popup.Name));
		return lobby->Find(popup.Name)->Find("Image_Popup");
	}
	const Obj canvas = Manager_Playfab::Instance()->Find("UI");
	// A card that is still open is used again, so two calls in a row fill the same popup and do
	// not stack a second one on it.
	Obj root = canvas->TryFind(popup.Name);
	if(!root) {
		root = BuildCard(popup.Card, canvas);
		root->SetName(popup.Name);
		root->SetAsFirstSibling(); // beneath toasts and errors
	}
	return root->Find("Image_Popup");
}

void ShowHull(const Obj &group, const O_ShipSpecStatus &ship)
{
	SetText(group, "Image_Main/Text", ship.MainGun.Info);
	SetText(group, "Image_Sub/Text", ship.SecondaryGun.Info);
	SetText(group, "Text_Length/Text", Format(ship.Hull.Length) + "m");
	SetText(group, "Text_Beam/Text", Format(ship.Hull.Beam) + "m");
	SetText(group, "Text_Draft/Text", Format(ship.Hull.Draft) + "m");
}

void ShowDeck(const Obj &group, const O_FlightDeckSpec &deck)
{
	SetText(group, "Text_Hangar/Text", Format(deck.HangarCapacity, "n0"));
	// The sum of the three kinds that are listed singly below: 12 fighters, 8 torpedo bombers and
	// 6 dive bombers give 26.
	SetText(group, "Text_Squadron/Text",
	        Format(deck.FighterSquadron + deck.TorpedoBomberSquadron + deck.DiveBomberSquadron, "n0"));
	SetText(group, "Text_Launch/Text", Format(deck.LaunchPerMin, "n0") + " /m");
	SetText(group, "Text_Rearmament/Text", Format(deck.RearmamentPerMin, "n0") + " /m");
	SetText(group, "Text_F/Text", Format(deck.FighterSquadron, "n0"));
	SetText(group, "Text_T/Text", Format(deck.TorpedoBomberSquadron, "n0"));
	SetText(group, "Text_D/Text", Format(deck.DiveBomberSquadron, "n0"));
}

std::string ModelOf(const Records<CamouflageStatus> &table, const char *index)
{
	// Serves signals and flags alike, as both tables have rows of the same type. An unknown index
	// gives an empty name, not an error.
	const Ref<CamouflageStatus> &row = FindIndex(table, index);
	return row ? row->ShipResourceIndex : "";
}

const char *AircraftIcon(const std::string &category)
{
	// A category other than these three falls back to the common icon.
	return category == "F"   ? "UI_Icon_Stat_CV_Fighter"
	       : category == "D" ? "UI_Icon_Stat_CV_DiveBomber"
	       : category == "T" ? "UI_Icon_Stat_CV_TorpedoBomber"
	                         : "Icon_Aircraft_Common";
}
} // namespace

void Ship_SimpleInfomation(const std::string &Index, int Level, int Grade)
{
	// Unlike the other popups here, this one does nothing without a lobby. An unknown index is
	// turned away before the calculation, which would have no row to start from.
	if(!Manager_UI::Instance() || !FindIndex(Tables().ShipSpecStatusList, Index))
		return;
	PlaySound();
	O_CalculateShip ship;
	ship.SetShipSpecOrigin(Index, Level, Grade);
	// Refers to what `ship` holds, so it is taken only after the origin has been set and may not
	// outlive `ship`.
	const O_ShipSpecStatus &spec = *ship.m_ShipSpecStatus;
	const bool isCarrier = spec.Category == "CV";
	const Obj window = Open(kShip), title = window->Find("Image_TopBG");

	if(const Ref<SynergyStatus> &synergy = FindIndex(Tables().SynergyStatusList, spec.SynergyIndex))
		SetPicture(title, "Image_Icon", "ui_synergy", synergy->Resource);
	SetText(title, "Text_Category", GetShipCategory(spec.Category));
	SetText(title, "Text_Name", LocalizationText(spec.NameIndex));
	// A carrier shows its grade as a tier text and gets no marks; other ships get the marks, and
	// the tier text is hidden though it is still written.
	ShowMarks(title, "", isCarrier ? 0 : spec.Grade);
	Show(title, "Text_Tier", isCarrier);
	SetText(title, "Text_Tier", CarrierTier(spec.Grade));

	// The dock view is given its picture in this window first, and then the hull, signal and flag
	// to show there.
	Screen<DockView>()->Open(window->Find<RawImage>("Image_Dock/Image_Ship"));
	Screen<DockView>()->Wear({spec.ObjectResourceIndex, ModelOf(Tables().SignalStatusList, "1_Signal_00"),
	                          ModelOf(Tables().FlagStatusList, "1_Flag_00")});
	SetText(window, "Text_Description", LocalizationText(spec.DescriptionIndex));
	SetText(window, "Group_Overview/Image_TopBG/Text_Level", LevelText(Level));
	RaderChartRefresh(window->Find("Group_Overview/Image_BG/Group_RadarChart/RadarMesh"), kRadarSize, ship);
	ShowScoreBars(window->Find("Group_Overview/Image_BG/Group_Status"), ship);
	// Just one of the two groups is shown, and only that one is filled below; the hidden one may
	// hold old values.
	Show(window, "Group_Characteristics", !isCarrier);
	Show(window, "Group_CVCharacteristics", isCarrier);
	if(isCarrier)
		ShowDeck(window->Find("Group_CVCharacteristics/Image_BG"), spec.FlightDeck);
	else
		ShowHull(window->Find("Group_Characteristics/Image_BG"), spec);
}

void Aircraft_SimpleInfomation(const std::string &Index)
{
	const Ref<O_AircraftSpecStatus> &row = FindIndex(Tables().AircraftSpecStatusList, Index);
	if(!row)
		return;
	const Obj window = Open(kAircraft), stats = window->Find("Group_Characteristics/Image_BG");
	SetPicture(window, "Image_TopBG/Image_Icon", "ui_general", AircraftIcon(row->Category));
	SetText(window, "Image_TopBG/Text_Category", GetAircraftCategory(row->Category));
	SetText(window, "Image_TopBG/Text_Name", LocalizationText(row->NameIndex));
	ShowMarks(window, "Image_TopBG", row->Grade);
	SetPicture(window, "Image", "ui_aircraft", row->ResourceIndex);
	SetText(window, "Text_Description", LocalizationText(row->DescriptionIndex));
	ShowAircraftLines(stats, *row, "Text");
}

void Part_SimpleInfomation(const std::string &PartIndex, int Grade, int Level, int Enhanced)
{
	if(!FindIndex(Tables().PartStatusList, PartIndex))
		return;
	PlaySound();
	// Made up for the display and never added to the player's parts, so that the scaling and the
	// frame used for owned parts serve here too.
	PossessionPart part;
	part.Index = PartIndex;
	part.Grade = Grade;
	part.Level = Level;
	part.EnhanceLevel = Enhanced;
	const O_PartStatus scaled = ScaledPart(part);
	const Obj window = Open(kPart);
	ShowPartTitle(window, scaled);
	PartFrameSetting(window->Find("PartSlot"), scaled, part);
	// The card stands for the kind, whichever grade the numbers are of.
	ShowMarks(window, "PartSlot/Image_Level", kTopGrade);
	// No experience was given for this part, so the bar is set to a fixed 1 and not worked out.
	SetFill(window, "PartSlot/Image_Exp", 1);
	ShowPartEffects(window->Find("Group_Overview/Image_BG"), scaled, "Text_CurValue");
}

void Modernization_SimpleInfomation(const std::string &Index, int Grade)
{
	const Ref<ModernizationStatus> &row = FindIndex(Tables().ModernizationStatusList, Index);
	if(!row)
		return;
	PlaySound();
	// A passing record with just an index and a grade. It gets no InstanceId, the key by which
	// ShowModuleEffects looks for mods, because it describes a kind of module and not an owned
	// one.
	ModernizationData module;
	module.Index = Index;
	module.Grade = Grade;
	const Obj window = Open(kModule), effects = window->Find("Group_Overview/Image_BG");
	SetText(window, "Image_TopBG/Text_Name", LocalizationText(row->NameIndex));
	ModernizeFrameSetting(window->Find("ModernizeSlot"), module);
	ShowModuleEffects(effects->Find("00"), effects, 1, module);
}

void Crew_SimpleInfomation(const std::string &CrewIndex, int Proficiency)
{
	const Ref<O_CrewStatus> &row = FindIndex(Tables().CrewStatusList, CrewIndex);
	if(!row)
		return;
	PlaySound();
	// The skills view takes an owned crew member, so one is made up here from the index and the
	// proficiency.
	PossessionCrew crew;
	crew.Index = CrewIndex;
	crew.Proficiency = Proficiency;
	const Obj window = Open(kCrew);
	SetText(window, "Image_TopBG/Text_Name", LocalizationText(row->NameIndex));
	CrewFrameSetting(window->Find("CrewSlot"), *row, Proficiency);
	window->Find<CrewSkills>("Group_Skill/Image_BG")->SetCrew(crew);
}

void Material_SimpleInfomation(const std::string &Index)
{
	const Ref<MaterialStatus> &row = FindIndex(Tables().MaterialStatusList, Index);
	if(!row)
		return;
	PlaySound();
	const Obj window = Open(kMaterial);
	SetText(window, "Image_TopBG/Text", MaterialName(*row));
	MaterialFrameSetting(window->Find("MaterialSlot"), *row);
	SetText(window, "Text_Description", MaterialDescription(*row));
}

void MaterialResultSetting(const std::vector<std::string> &IndexList, const std::vector<int> &ValueList)
{
	const Obj window = Open(kRewards);
	// The lists are read in pairs, so what one has beyond the other is left out: 5 names with 4
	// amounts count as 4. Empty lists still open the window, with a count of 0.
	const int count = int(std::min(IndexList.size(), ValueList.size()));
	SetText(window, "Image_TopBG/Text_Count", Format(count, "n0"));
	ShowMarks(window, "Group_Slot", count);
	// The text above counts all rewards, but only as many as there are slots are drawn: 9 rewards
	// are announced as 9, and the first 7 are shown.
	for(int i = 0; i < std::min(count, kRewardSlots); i++)
		ShowGoods(window->Find("Group_Slot/" + Numbered(i)), {IndexList[size_t(i)], ValueList[size_t(i)]});
}
