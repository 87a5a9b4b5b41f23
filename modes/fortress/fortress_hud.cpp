/*
 * Shows the state of the fortress game on a canvas. FortressHud looks up its panels once; Refresh
 * then writes the status lines, fleet panels, action buttons and time line from Turn(), Fortress()
 * and Board(), while Follow, FollowSquadron and Aim place what hangs over the map by way of the
 * game camera. Data flows one way, into the canvas: the panels keep their elements, the numbers
 * they last wrote and the column of a marker's name. Panels made for units are reused for other
 * units, so a refresh has to set whatever differs between them.
 */
#include "modes/fortress/fortress_hud.h"

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/draw/camera.h"
#include "engine/ui/text.h"
#include "modes/fortress/manager_fortress.h"

namespace Hexmarch {
namespace {

// DeployedFleet is asked for numbers 0 to 2, one for each of these panels.
constexpr int kFleetPanels = 3;
constexpr Vec2 kTimeLineCenter{-42, 0};
constexpr Vec2 kTimeLineSize{13, 260}; // the markers' column, and how far they travel
constexpr float kActingScale = 1.2f, kFighterSpin = -3, kDim = 0.25f;
constexpr float kStartDelay = 0.5f;
// The order is that of the TurnAction elements on the canvas: button i shows kActions[i].
constexpr TurnActionType kActions[] = {TurnActionType::Move,          TurnActionType::MainGun,    TurnActionType::Torpedo,
                                       TurnActionType::TorpedoBomber, TurnActionType::DiveBomber, TurnActionType::Fighter};

Color Lit(bool isActive) { return GetColor(isActive ? "Active" : "Deactive"); }
void SetShown(const Component &element, bool shown) { element.GetObject().SetActive(shown); }
bool IsActing(const Fortress_Object &unit) { return Turn().Unit.get() == &unit; }

void PlaceOver(Object &element, Vec3 mapPoint)
{
	// Goes by way of the screen, because the element's position counts in its parent's layout and
	// not in units of the map.
	const Vec2 screenPoint(Fortress().GameCamera->WorldToScreen(mapPoint));
	element.SetLocalPosition({element.GetParent()->Layout()->FromScreen(screenPoint), 0});
}

// A text that shows one number, or one out of another. It is written only when they change.
class Figure {
public:
	Figure(const Obj &root, std::string_view path) : m_Text(root->Find<Text>(path)) {}
	Text *operator->() const { return m_Text; }
	// A single number is remembered as the pair (value, 0), just as Show(value, 0) would leave it,
	// so one figure has to keep to one form.
	void Show(int value)
	{
		if(Changes(value, 0))
			m_Text->SetText(Format(value, "n0"));
	}
	void Show(int part, int whole)
	{
		if(Changes(part, whole))
			m_Text->SetText(Format(part, "n0") + "/" + Format(whole, "n0"));
	}
	// For a text with words of its own: true when it has to be written anew.
	bool Changes(int first, int second) { return std::exchange(m_Shown, std::pair(first, second)) != std::pair(first, second); }

private:
	Handle<Text> m_Text;
	// Empty until Changes is first called, which therefore reports a change even for (0, 0).
	// Changes stores the new pair at once, so a caller that gets true must write the text, or the
	// old one stays.
	std::optional<std::pair<int, int>> m_Shown;
};

// A unit's sign with its name on a plate.
struct Badge {
	Handle<Image> Unit, Plate;
	Handle<Text> Name;

	explicit Badge(const Obj &root) : Unit(root->Get<Image>()), Plate(root->Find<Image>("Plate")), Name(root->Find<Text>("Name"))
	{}
	// The sign and its plate share the given colour, while the name's colour comes from the unit's
	// player.
	void Refresh(const Fortress_Object &unit, Color color, bool isNamed = true) const
	{
		Unit->SetSprite(GetIcon(unit.Type(), false));
		Unit->SetColor(color);
		Plate->SetColor(color);
		Name->SetText(unit.GetName());
		Name->SetColor(LegionNameColor(unit.PlayerNumber));
		SetShown(*Plate, isNamed);
		SetShown(*Name, isNamed);
	}
};

// Survivability and armour side by side, as shares of both together.
struct Condition {
	Handle<Image> Flood, Fire;
	Figure BattleScoreValue, Survivability, Armor;
	// The order counts: each bar is looked up below the one before it, and members are initialised
	// in the order of their declaration.
	Obj CurrentBar, SurvivabilityBar, ArmorBar;

	explicit Condition(const Obj &root)
	    : Flood(root->Find<Image>("Flood")), Fire(root->Find<Image>("Fire")), BattleScoreValue(root, "BattleScore/Value"),
	      Survivability(root, "Survivability"), Armor(root, "Armor"), CurrentBar(root->Find("CurrentBar")),
	      SurvivabilityBar(CurrentBar->Find("Survivability")), ArmorBar(SurvivabilityBar->Find("Armor"))
	{}
	// Shares are measured on CurrentBar even for the nested bars: with rates of 0.6 and 0.2 the
	// armour bar takes 20% of the full width, not 20% of the survivability bar.
	void SetBar(const Obj &bar, float share) const { bar->Layout()->SetSize(CurrentBar->Layout()->GetSize() * Vec2(share, 1)); }
	// Leaves the figures for survivability and armour to the caller: a fleet panel shows
	// survivability out of its whole, and a follow panel may show a forecast.
	void Refresh(const UnitSpecStatus_PVE &status)
	{
		Flood->SetColor(Lit(status.CurrentStatus.Flood));
		Fire->SetColor(Lit(status.CurrentStatus.Fire));
		BattleScoreValue.Show(status.GetBattleScore());
		SetBar(SurvivabilityBar, status.GetSurvivabilityRate(true));
		SetBar(ArmorBar, status.GetArmorRate(true));
	}
};

struct AllyUnitStatusUI {
	Handle<Image> Frame;
	Obj Select, Berth, Fleet, ArmorIcon;
	// The text of the same element as Berth, so it shows just while the panel has no fleet.
	Figure Fate;
	Badge Unit;
	Condition State;

	explicit AllyUnitStatusUI(const Obj &root)
	    : Frame(root->Find<Image>("Frame")), Select(root->Find("Select")), Berth(root->Find("Berth")), Fleet(root->Find("Fleet")),
	      ArmorIcon(Fleet->Find("ArmorIcon")), Fate(root, "Berth"), Unit(Fleet->Find("Unit")), State(Fleet)
	{}
	void Refresh(const Fortress_Object *fleet, bool isDeployed)
	{
		Frame->SetColor(GetColor(fleet ? "AllyActive" : "Empty"));
		Select->SetActive(fleet && IsActing(*fleet));
		Berth->SetActive(!fleet);
		Fleet->SetActive(fleet != nullptr);
		if(!fleet) {
			// A panel without a fleet has two meanings. With two fleets deployed and the second
			// one lost, the second panel takes the sunk text and the third the berth text.
			if(Fate.Changes(isDeployed, 0))
				Fate->SetText(LocalizationText(isDeployed ? "Fortress_Sunk" : "Fortress_Berth"));
			return;
		}
		const UnitSpecStatus_PVE &status = *fleet->UnitSpecStatus;
		Unit.Refresh(*fleet, LegionColor(fleet->PlayerNumber));
		State.Refresh(status);
		State.Survivability.Show(status.GetSurvivability(), status.Hull.Survivability);
		State.Armor.Show(status.GetArmor());
		ArmorIcon->SetActive(status.GetArmor() > 0);
	}
};

struct ActionButton {
	Obj Root, Select;
	Handle<Text> Name;
	Handle<Image> Icon, ActionPoint[2];

	explicit ActionButton(const Obj &root)
	    : Root(root), Select(root->Find("Select")), Name(root->Find<Text>("Name")),
	      Icon(root->Find<Image>("Icon")), ActionPoint{root->Find<Image>("ActionPoint01"), root->Find<Image>("ActionPoint02")}
	{}
	void Refresh(const TurnUnitStatus &turn, TurnActionType action) const
	{
		Root->SetActive(turn.ActionPoint > 0);
		const bool isEnabled = turn.SelectActionEnabled(action);
		const Color color = GetColor(isEnabled ? "Active" : "DeactiveName");
		Name->SetColor(color);
		Icon->SetColor(Color().WithAlpha(isEnabled ? 1 : 0.5f));
		Select->SetActive(isEnabled && turn.ActionType == action);
		// The marks show the action's cost: at a cost of 1 the first is full and the second is
		// dimmed to 0.25.
		for(int i = 0; i < int(std::size(ActionPoint)); i++)
			ActionPoint[i]->SetColor(color.WithAlpha(i < turn.SelectActionCost(action) ? 1 : kDim));
	}
};

struct CurrentTurnAction {
	Obj Root, HowToEnd, TorpedoShoot, TorpedoCountBox;
	Figure HowToAction, TorpedoCount;
	std::vector<ActionButton> Buttons;
	std::vector<Handle<Image>> Spent;

	explicit CurrentTurnAction(const Obj &root)
	    : Root(root), HowToEnd(root->Find("HowToEnd")), TorpedoShoot(root->Find("TorpedoShoot")),
	      TorpedoCountBox(root->Find("TorpedoCount")), HowToAction(root, "HowToAction"), TorpedoCount(root, "TorpedoCount/Count"),
	      Spent(root->Find("EndTurn/ActionPoint")->GetAllBelow<Image>(true))
	{
		// Makes one button for each entry of kActions, which lets Refresh use one index for both.
		for(int i = 0; i < int(std::size(kActions)); i++)
			Buttons.emplace_back(root->Find("TurnAction" + Numbered(i)));
	}
	void Refresh(const TurnUnitStatus &turn)
	{
		Root->SetActive(turn.Unit && turn.Unit->PlayerNumber < 1);
		// Without a unit the panel was just hidden, so this return also guards the uses of
		// turn.Unit below.
		if(!Root->IsActiveSelf())
			return;
		// A torpedo attack has two stages: TorpedoShoot is shown until the unit's IsTorpedo is
		// set, and then the count of torpedoes takes its place.
		const bool isAiming = turn.ActionType == TurnActionType::Torpedo, isAimed = isAiming && turn.Unit->IsTorpedo;
		TorpedoShoot->SetActive(isAiming && !isAimed);
		// Drops the direction that Aim has set, so that the next aiming starts from zero.
		if(!isAiming)
			TorpedoShoot->SetLocalEuler(kZero);
		TorpedoCountBox->SetActive(isAimed);
		if(isAimed)
			TorpedoCount.Show(Fortress().torpedoCount, turn.Unit->UnitSpecStatus->Torpedo.Capacity);
		HowToAction->GetObject().SetActive(turn.ActionPoint > 0);
		// The action type alone is the key: while it stays the same the text is not asked for
		// again.
		if(HowToAction.Changes(int(turn.ActionType), 0))
			HowToAction->SetText(turn.HowToAction());
		HowToEnd->SetActive(turn.ActionPoint <= 0);
		for(size_t i = 0; i < Buttons.size(); i++)
			Buttons[i].Refresh(turn, kActions[i]);
		// Lights up from the first element: with one point spent, element 0 is lit and the others
		// are dim.
		for(size_t i = 0; i < Spent.size(); i++)
			Spent[i]->SetColor(Lit(int(i) < TurnUnitStatus::kActionPoints - turn.ActionPoint));
	}
};

// What the chosen attack would leave of a unit; nothing where it is no target.
std::optional<UnitSpecStatus_PVE> Preview(const Fortress_Object &unit)
{
	const TurnUnitStatus &turn = Turn();
	const TurnActionType action = turn.ActionType;
	const bool isBombed = action == TurnActionType::TorpedoBomber || action == TurnActionType::DiveBomber;
	// Guns and bombers alone have a forecast. Below this line turn.Unit is used without a check,
	// so IsTarget may hold only while some unit has the turn.
	if((!isBombed && action != TurnActionType::MainGun) || !unit.IsTarget())
		return std::nullopt;
	// A copy takes the hit, so that the real unit keeps its status.
	UnitSpecStatus_PVE after = *unit.UnitSpecStatus;
	const UnitSpecStatus_PVE &shooter = *turn.Unit->UnitSpecStatus;
	if(!isBombed) {
		after.MainGunHit(shooter, float(unit.DistanceTo(*turn.Unit)));
		return after;
	}
	const bool dives = action == TurnActionType::DiveBomber;
	UnitSpecStatus_PVE::UnitSpecStatus_Aircraft group = dives ? shooter.DiveBomber : shooter.TorpedoBomber;
	// The flight deck's value has to be set on the copied group before the hit, because
	// AircraftHit is given nothing but the group.
	group.SetLunch(dives ? shooter.FlightDeck.DiveBomberSquadron : shooter.FlightDeck.TorpedoBomberSquadron);
	after.AircraftHit(group);
	return after;
}

struct FollowInfoUI {
	Obj Root, Hire, Hire_Plate, Info, Fighter, FighterIcon, DamageBar, Forecast, Target_MainGun, Target_Aircraft;
	Handle<Image> Select, Hire_Icon, Info_Frame;
	Figure Hire_Type, Hire_SP_Value;
	std::vector<Handle<Graphic>> Hire_Parts;
	Badge Unit;
	Condition State;

	explicit FollowInfoUI(const Obj &root)
	    : Root(root), Hire(root->Find("Hire")), Hire_Plate(root->Find("Hire_Plate")), Info(root->Find("Info")),
	      Fighter(root->Find("Fighter")), FighterIcon(Fighter->Find("Icon")),
	      DamageBar(Info->Find("CurrentBar/Survivability/Armor/Damage")), Forecast(Info->Find("Forecast")),
	      Target_MainGun(Info->Find("Target_MainGun")), Target_Aircraft(Info->Find("Target_Aircraft")),
	      Select(root->Find<Image>("Select")), Hire_Icon(Hire->Find<Image>("Icon")), Info_Frame(Info->Find<Image>("Frame")),
	      Hire_Type(Hire, "Status/Name"), Hire_SP_Value(Hire, "Status/Value"), Hire_Parts(Hire->GetAllBelow<Graphic>(true)),
	      Unit(root->Find("Unit")), State(Info)
	{}

	// One template serves three kinds of unit: neutrals get the hiring part, units that fight the
	// condition part, and a radar, airport or drydock with an owner just its sign.
	void Refresh(const Fortress_Object *unit)
	{
		Root->SetActive(unit && unit->IsSeenBy(Turn().DetectionNumber));
		if(!Root->IsActiveSelf())
			return;
		const MapUnitType type = unit->Type();
		const bool isNeutral = unit->PlayerNumber < 0;
		const bool fights = type != MapUnitType::Radar && type != MapUnitType::Airport && type != MapUnitType::Drydock;
		SetShown(*Select, !isNeutral && IsActing(*unit));
		Select->SetSprite(GetIcon(type, true));
		SetShown(*Unit.Unit, !isNeutral);
		const bool isLit = IsActing(*unit) || !fights;
		// The computer's units are red whatever they do. The player's are blue while they act and
		// white otherwise, except those that do not fight, which stay blue.
		Unit.Refresh(*unit, GetColor(unit->PlayerNumber > 0 ? "Enemy" : isLit ? "AllyActive" : "AllyNormal"), fights);
		Hire->SetActive(isNeutral);
		Hire_Plate->SetActive(isNeutral);
		Info->SetActive(!isNeutral && fights);
		if(isNeutral)
			Refresh_Hire(*unit);
		else if(fights)
			Refresh_Info(*unit);
		Fighter->SetActive(!unit->Fighter.empty());
		if(Fighter->IsActiveSelf()) {
			// Each call turns the element a step further, so its pace follows the rate of the
			// calls. The icon inside is set back to the panel's rotation and does not turn with
			// it.
			Fighter->Rotate({0, 0, kFighterSpin});
			FighterIcon->SetRotation(Root->GetRotation());
		}
		PlaceOver(*Root, unit->Position());
	}

	// Of a squadron: its hit points and its aircraft share the bar.
	void SetInfo_A(const Fortress_Aircraft *aircraft)
	{
		// A squadron that has no cell, or whose cell is not detected by the viewing side, hides
		// the panel.
		Root->SetActive(aircraft && aircraft->currentCell && aircraft->currentCell->CheckDetection(Turn().DetectionNumber));
		if(!Root->IsActiveSelf())
			return;
		const int player = aircraft->PlayerNumber();
		// The panel is a clone of the template for units, and these parts have no meaning for a
		// squadron.
		for(const Obj &part : {Hire, Hire_Plate, Fighter, Forecast, Target_MainGun, Target_Aircraft})
			part->SetActive(false);
		SetShown(*Select, false);
		Unit.Unit->SetColor(LegionColor(player));
		Unit.Name->SetText(aircraft->GetObject().GetName());
		Unit.Name->SetColor(LegionNameColor(player));
		// The player's frame is blue, as it is for units; LegionColor(0) would make it white.
		Info_Frame->SetColor(player == 0 ? GetColor("AllyActive") : LegionColor(player));
		// Each rate can fill half of the bar: hit points at 0.5 and aircraft at 0.75 give shares
		// of 0.25 and 0.375.
		State.SetBar(State.SurvivabilityBar, aircraft->CurrentSpec.GetSurvivabilityRate() / 2);
		State.SetBar(State.ArmorBar, aircraft->CurrentSpec.GetSquadronCountRate() / 2);
		PlaceOver(*Root, aircraft->Position());
	}

	void Refresh_Hire(const Fortress_Object &unit)
	{
		Hire_Icon->SetSprite(GetIcon(unit.Type(), false));
		// The type is the key, since this copy may stand for another unit than it did last time.
		if(Hire_Type.Changes(int(unit.Type()), 0))
			Hire_Type->SetText(UnitTypeName(unit.Type()));
		Hire_SP_Value.Show(TurnUnitStatus::GetHireCost(unit.Type()));
		for(const Handle<Graphic> &part : Hire_Parts) // the words stay bright, to be read from afar
			part->SetColor(Lit(unit.HireCheck || part->Get<Text>()));
	}

	void Refresh_Info(const Fortress_Object &unit)
	{
		const UnitSpecStatus_PVE &status = *unit.UnitSpecStatus;
		const std::optional<UnitSpecStatus_PVE> preview = Preview(unit);
		// Refers into preview when there is one, so preview has to outlive the uses below.
		const UnitSpecStatus_PVE &shown = preview ? *preview : status;
		auto whole = [](const UnitSpecStatus_PVE &of) { return of.GetSurvivabilityRate(true) + of.GetArmorRate(true); };
		Info_Frame->SetColor(GetColor(unit.PlayerNumber > 0 ? "Enemy" : "AllyActive"));
		State.Refresh(status);
		// The part of the bar that the attack would take. With rates of 0.6 and 0.3 now and 0.5
		// and 0.1 afterwards it is 0.9 - 0.6 = 0.3; without a preview it is 0.
		State.SetBar(DamageBar, whole(status) - whole(shown));
		// The bars keep to the present state, while the figures show what would be left, in red.
		State.Survivability.Show(shown.GetSurvivability());
		State.Survivability->SetColor(GetColor(preview ? "DamageBar" : "SurvivabilityBar"));
		State.Armor.Show(shown.GetArmor());
		State.Armor->SetColor(GetColor(preview ? "DamageBar" : "ArmorBar"));
		Forecast->SetActive(preview.has_value());
		Target_MainGun->SetActive(preview && Turn().ActionType == TurnActionType::MainGun);
		// Anything but the main gun means bombers here, because Preview gives nothing for other
		// actions.
		Target_Aircraft->SetActive(preview && Turn().ActionType != TurnActionType::MainGun);
	}
};

// The player's come up from the strip's foot, the computer's down from its head; they have the turn in the middle.
struct TimeLineMarker {
	Obj Root;
	Badge Unit;
	int NameColumn = 0;

	explicit TimeLineMarker(const Obj &root) : Root(root), Unit(root) {}
	void Refresh(const Fortress_Object *unit) const
	{
		Root->SetActive(unit && unit->UnitSpecStatus->CurrentStatus.TurnSpeed != 0 && Turn().GameSequence == SequenceType::Play);
		if(!Root->IsActiveSelf())
			return;
		// A delay of 1 stands for the start of the way and 0 for its end. On a strip 520 high
		// these lie at -260 and 0 from the middle, and a delay of 0.5 at -130; the computer's
		// markers take the opposite sign.
		const float travelled = kTimeLineSize.y * (1 - unit->UnitSpecStatus->CurrentStatus.TurnDelay);
		const float height = travelled - Root->GetParent()->Layout()->GetHeight() / 2;
		const Vec2 place = IsActing(*unit) ? kTimeLineCenter : Vec2(kTimeLineSize.x, unit->PlayerNumber > 0 ? -height : height);
		Root->SetLocalPosition({place, 0});
		Root->SetLocalScale(Vec3(IsActing(*unit) ? kActingScale : 1));
		Unit.Refresh(*unit, LegionColor(unit->PlayerNumber));
	}

	// Signs may lie on each other. Their names then stand side by side, that of who is next in front.
	void PlaceName(std::span<const TimeLineMarker> sooner)
	{
		const Vec2 size = Unit.Plate->GetObject().Layout()->GetSize();
		// Bit n is set when a marker overlapping this one has its name in column n. The acting
		// unit's marker stands at another x and so does not overlap the rest.
		unsigned taken = 0;
		for(const TimeLineMarker &other : sooner)
			if(const Vec3 way = other.Root->GetLocalPosition() - Root->GetLocalPosition(); way.x == 0 && std::abs(way.y) < size.y)
				taken |= 1u << other.NameColumn;
		// Finds the lowest free column: with 0, 1 and 3 taken the bits are 1011, and the run of
		// ones from the right gives 2.
		NameColumn = std::countr_one(taken);
		// Columns begin at the marker's right edge: with a plate 60 wide, the first two names are
		// centred 30 and 90 beyond it.
		const Vec3 place{Root->Layout()->GetWidth() / 2 + size.x * (float(NameColumn) + 0.5f), 0, 0};
		Unit.Plate->GetObject().SetLocalPosition(place);
		Unit.Name->GetObject().SetLocalPosition(place);
	}
};

// One copy of a template for each unit of the initiative order.
template<class Panel>
struct PerUnit {
	Obj Template;
	std::vector<Panel> Copies = {};

	void Refresh()
	{
		const std::vector<Handle<Fortress_Object>> &units = Fortress()._TimeLine_Sort;
		// Copies are added when units outnumber them and are not taken away again; surplus ones
		// get nullptr below and hide themselves. Copy i belongs to place i in the order, not to a
		// certain unit.
		while(Copies.size() < units.size())
			Copies.emplace_back(Clone(Template, Template->GetParent()));
		for(size_t i = 0; i < Copies.size(); i++)
			Copies[i].Refresh(i < units.size() ? units[i].get() : nullptr);
	}
};

// The plain one, and its outline.
std::array<Sprite, 2> Signs(const std::string &name)
{
	// GetIcon picks from this pair with its flag as the index, so the plain sign has to come
	// first.
	return {FindSprite("ui_pve/Icon_Campaign_" + name), FindSprite("ui_pve/Icon_Campaign_" + name + "_Outline")};
}

const Fortress_Object *DeployedFleet(int number)
{
	// Gives nullptr at the end both for a fleet that was not deployed and for one no longer on the
	// board.
	for(const Handle<Unit> &unit : Board().Units)
		if(const UnitSpecStatus_PVE &status = *MapUnit(unit)->UnitSpecStatus;
		   status.PlayerNumber == 0 && status.UnitType == MapUnitType::Fleet && status.UnitNumber == number)
			return MapUnit(unit);
	return nullptr;
}

} // namespace

// Names are matched letter for letter, "Netral" included. One that is not listed, such as
// "EnemyName", gives a default Color.
Color GetColor(std::string_view type)
{
	using namespace StaticFunction;
	static const std::pair<std::string_view, Color> kColors[] = {
	        {"Active", White},     {"AllyNormal", White}, {"SurvivabilityBar", White}, {"Deactive", White.WithAlpha(kDim)},
	        {"DeactiveName", Red}, {"Enemy", Red},        {"DamageBar", Red},          {"Netral", {0, 1, 0, 1}},
	        {"AllyActive", Blue},  {"ArmorBar", Orange},  {"AllyName", {0, 0, 0, 1}},  {"Empty", Gray}};
	for(const auto &[name, color] : kColors)
		if(name == type)
			return color;
	return {};
}

Color LegionColor(int playerNumber) { return GetColor(playerNumber < 0 ? "Netral" : playerNumber > 0 ? "Enemy" : "AllyNormal"); }

Color LegionNameColor(int playerNumber) { return GetColor(playerNumber == 0 ? "AllyName" : "EnemyName"); }

const Picture *GetIcon(MapUnitType type, bool outLine)
{
	// Looked up on the first call and kept for later ones.
	static const std::array<Sprite, 2> fort = Signs("Fort"), squadron = Signs("Squadron"), gun = Signs("CoastalArtillery");
	// These have one picture each, so the outline flag makes no difference to them.
	static const Sprite radar = FindSprite("ui_pve/UI_Campaign_Object_Radar"),
	                    dock = FindSprite("ui_pve/UI_Campaign_Object_Repair");
	switch(type) {
	case MapUnitType::Fortress:
		return fort[outLine];
	case MapUnitType::Radar:
	case MapUnitType::Airport:
		return radar;
	case MapUnitType::Drydock:
		return dock;
	case MapUnitType::Fleet:
		return squadron[outLine];
	default:
		return gun[outLine];
	}
}

// The constructor fills this by position, so the order of the fields must match its list.
// AllyUnitStatus and FollowInfo_A start empty and are filled later.
struct FortressHud::Panels {
	Figure Objective, PlayTime, SP, FleetCount;
	Obj Waiting, AllyTurn, EnemyTurn, FleetSelect, FleetSelectComplete;
	CurrentTurnAction Actions;
	PerUnit<TimeLineMarker> TimeLine;
	PerUnit<FollowInfoUI> FollowInfos_U;
	std::vector<AllyUnitStatusUI> AllyUnitStatus = {};
	std::optional<FollowInfoUI> FollowInfo_A = {};
};

FortressHud::FortressHud(Obj canvas)
    : m_Panels(new Panels{{canvas, "GameStatus/Objective/Value"},
                          {canvas, "GameStatus/PlayTime"},
                          {canvas, "GameStatus/SP/Value"},
                          {canvas, "AllyUnitStatus/AllyStatus/Point"},
                          canvas->Find("Waiting"),
                          canvas->Find("AllyTurn"),
                          canvas->Find("EnemyTurn"),
                          canvas->Find("FleetSelect"),
                          canvas->Find("FleetSelectComplete"),
                          CurrentTurnAction(canvas->Find("CurrentTurnAction")),
                          {canvas->Find("TimeLine/TimeLine_Unit")},
                          {canvas->Find("Follow/FollowInfo_Object")}})
{
	// The elements on the canvas count from 1, the panels and the fleets' numbers from 0.
	for(int i = 1; i <= kFleetPanels; i++)
		m_Panels->AllyUnitStatus.emplace_back(canvas->Find("AllyUnitStatus/Fleet" + Numbered(i)));
}

// Stands below the definition of Panels, because deleting what m_Panels points to needs the
// complete type.
FortressHud::~FortressHud() = default;

void FortressHud::Refresh()
{
	Panels &panels = *m_Panels;
	const TurnUnitStatus &turn = Turn();
	const bool isPlayed = turn.GameSequence == SequenceType::Play;
	const ObjectiveStatus &objective = Fortress().ObjectiveStatus_Current;
	if(panels.Objective.Changes(objective.ObjectiveCount, objective.ObjectiveTarget))
		panels.Objective->SetText(objective.GetObjectiveStatus());
	// Compared in whole milliseconds: 12.3456 and 12.3459 both give 12345, and the text is left
	// alone.
	if(panels.PlayTime.Changes(int(turn.PlayTime * 1000), 0))
		panels.PlayTime->SetText(turn.GetPlayTime_Text());
	panels.SP.Show(turn.SP);
	if(panels.FleetCount.Changes(int(turn.PlayFleet.size()), kFleetPanels))
		panels.FleetCount->SetText("(" + Format(turn.PlayFleet.size()) + "/" + Format(kFleetPanels) + ")");
	for(int i = 0; i < kFleetPanels; i++)
		panels.AllyUnitStatus[size_t(i)].Refresh(DeployedFleet(i), i < int(turn.PlayFleet.size()));
	panels.FleetSelect->SetActive(!isPlayed);
	// It lies where the picker's "Confirm" was: a double click must not begin the game with the first fleet alone.
	const bool mayStart = World::Get().Clock.RealTime() > turn.DeployTime + kStartDelay;
	panels.FleetSelectComplete->SetActive(!isPlayed && !turn.PlayFleet.empty() && mayStart);
	panels.Waiting->SetActive(isPlayed && !turn.Unit);
	panels.AllyTurn->SetActive(turn.IsPlayersTurn());
	panels.EnemyTurn->SetActive(turn.Unit && !turn.IsPlayersTurn());
	panels.Actions.Refresh(turn);
	panels.TimeLine.Refresh();
	std::vector<TimeLineMarker> &markers = panels.TimeLine.Copies;
	// Has to run after TimeLine.Refresh has placed the markers, and in order, as each name looks
	// at the columns of those before it. The first gets an empty span.
	for(size_t i = 0; i < markers.size(); i++)
		markers[i].PlaceName({markers.data(), i});
}

// Places come from the camera and the units' positions, so the panels stay behind on the screen
// unless this is called after either has moved.
void FortressHud::Follow()
{
	m_Panels->FollowInfos_U.Refresh();
	// Asks for IsActive and not IsActiveSelf, since the action panel above it may be hidden while
	// its own flag is still set.
	if(Turn().Unit && m_Panels->Actions.TorpedoShoot->IsActive())
		PlaceOver(*m_Panels->Actions.TorpedoShoot, Turn().Unit->Position());
}

// One panel serves whichever squadron is passed. It is cloned from the units' template on the
// first call and reused afterwards; nullptr hides it.
void FortressHud::FollowSquadron(const Fortress_Aircraft *aircraft)
{
	std::optional<FollowInfoUI> &panel = m_Panels->FollowInfo_A;
	if(const Obj &model = m_Panels->FollowInfos_U.Template; !panel)
		panel.emplace(Clone(model, model->GetParent()));
	panel->SetInfo_A(aircraft);
}

void FortressHud::Aim(Vec2 screenPoint)
{
	// Needs a unit that has the turn. Both points are on the screen, and the angle counts from the
	// direction of x: a heading of (10, 10) gives 45 degrees.
	const Vec2 heading = screenPoint - Vec2(Fortress().GameCamera->WorldToScreen(Turn().Unit->Position()));
	m_Panels->Actions.TorpedoShoot->SetLocalEuler({0, 0, std::atan2(heading.y, heading.x) * kRadToDeg});
}

} // namespace Hexmarch
