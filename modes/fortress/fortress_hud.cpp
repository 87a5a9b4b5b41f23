#include "modes/fortress/fortress_hud.h"

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/draw/camera.h"
#include "engine/ui/text.h"
#include "modes/fortress/manager_fortress.h"

namespace Hexmarch {
namespace {

constexpr int kFleetPanels = 3;
constexpr Vec2 kTimeLineCenter{-42, 0};
constexpr Vec2 kTimeLineSize{13, 260}; // the markers' column, and how far they travel
constexpr float kActingScale = 1.2f, kFighterSpin = -3, kDim = 0.25f;
constexpr TurnActionType kActions[] = {TurnActionType::Move,          TurnActionType::MainGun,    TurnActionType::Torpedo,
                                       TurnActionType::TorpedoBomber, TurnActionType::DiveBomber, TurnActionType::Fighter};

Color Lit(bool isActive) { return GetColor(isActive ? "Active" : "Deactive"); }
void SetShown(const Component &element, bool shown) { element.GetObject().SetActive(shown); }
bool IsActing(const Fortress_Object &unit) { return Turn().Unit.get() == &unit; }

void PlaceOver(Object &element, Vec3 mapPoint)
{
	const Vec2 screenPoint(Fortress().GameCamera->WorldToScreen(mapPoint));
	element.SetLocalPosition({element.GetParent()->Layout()->FromScreen(screenPoint), 0});
}

// A unit's sign with its name on a plate.
struct Badge {
	Handle<Image> Unit, Plate;
	Handle<Text> Name;

	explicit Badge(const Obj &root) : Unit(root->Get<Image>()), Plate(root->Find<Image>("Plate")), Name(root->Find<Text>("Name"))
	{}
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
	Handle<Text> BattleScoreValue, Survivability, Armor;
	Obj CurrentBar, SurvivabilityBar, ArmorBar;

	explicit Condition(const Obj &root)
	    : Flood(root->Find<Image>("Flood")), Fire(root->Find<Image>("Fire")),
	      BattleScoreValue(root->Find<Text>("BattleScore/Value")), Survivability(root->Find<Text>("Survivability")),
	      Armor(root->Find<Text>("Armor")), CurrentBar(root->Find("CurrentBar")),
	      SurvivabilityBar(CurrentBar->Find("Survivability")), ArmorBar(SurvivabilityBar->Find("Armor"))
	{}
	void SetBar(const Obj &bar, float share) const { bar->Layout()->SetSize(CurrentBar->Layout()->GetSize() * Vec2(share, 1)); }
	void Refresh(const UnitSpecStatus_PVE &status) const
	{
		Flood->SetColor(Lit(status.CurrentStatus.Flood));
		Fire->SetColor(Lit(status.CurrentStatus.Fire));
		BattleScoreValue->SetText(Format(status.GetBattleScore(), "n0"));
		SetBar(SurvivabilityBar, status.GetSurvivabilityRate(true));
		SetBar(ArmorBar, status.GetArmorRate(true));
	}
};

struct AllyUnitStatusUI {
	Handle<Image> Frame;
	Obj Select, Fleet, ArmorIcon;
	Badge Unit;
	Condition State;

	explicit AllyUnitStatusUI(const Obj &root)
	    : Frame(root->Find<Image>("Frame")), Select(root->Find("Select")), Fleet(root->Find("Fleet")),
	      ArmorIcon(Fleet->Find("ArmorIcon")), Unit(Fleet->Find("Unit")), State(Fleet)
	{}
	void Refresh(const Fortress_Object *fleet) const
	{
		Frame->SetColor(GetColor(fleet ? "AllyActive" : "Empty"));
		Select->SetActive(fleet && IsActing(*fleet));
		Fleet->SetActive(fleet != nullptr);
		if(!fleet)
			return;
		const UnitSpecStatus_PVE &status = *fleet->UnitSpecStatus;
		Unit.Refresh(*fleet, LegionColor(fleet->PlayerNumber));
		State.Refresh(status);
		State.Survivability->SetText(Format(status.GetSurvivability(), "n0") + "/" + Format(status.Hull.Survivability, "n0"));
		State.Armor->SetText(Format(status.GetArmor(), "n0"));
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
		for(int i = 0; i < int(std::size(ActionPoint)); i++)
			ActionPoint[i]->SetColor(color.WithAlpha(i < turn.SelectActionCost(action) ? 1 : kDim));
	}
};

struct CurrentTurnAction {
	Obj Root, HowToEnd, TorpedoShoot, TorpedoCountBox;
	Handle<Text> HowToAction, TorpedoCount;
	std::vector<ActionButton> Buttons;
	std::vector<Handle<Image>> Spent;

	explicit CurrentTurnAction(const Obj &root)
	    : Root(root), HowToEnd(root->Find("HowToEnd")), TorpedoShoot(root->Find("TorpedoShoot")),
	      TorpedoCountBox(root->Find("TorpedoCount")), HowToAction(root->Find<Text>("HowToAction")),
	      TorpedoCount(root->Find<Text>("TorpedoCount/Count")), Spent(root->Find("EndTurn/ActionPoint")->GetAllBelow<Image>(true))
	{
		for(int i = 0; i < int(std::size(kActions)); i++)
			Buttons.emplace_back(root->Find("TurnAction" + Numbered(i)));
	}
	void Refresh(const TurnUnitStatus &turn) const
	{
		Root->SetActive(turn.Unit && turn.Unit->PlayerNumber < 1);
		if(!Root->IsActiveSelf())
			return;
		const bool isAiming = turn.ActionType == TurnActionType::Torpedo, isAimed = isAiming && turn.Unit->IsTorpedo;
		TorpedoShoot->SetActive(isAiming && !isAimed);
		if(!isAiming)
			TorpedoShoot->SetLocalEuler(kZero);
		TorpedoCountBox->SetActive(isAimed);
		if(isAimed)
			TorpedoCount->SetText(Format(Fortress().torpedoCount, "n0") + "/" +
			                      Format(turn.Unit->UnitSpecStatus->Torpedo.Capacity, "n0"));
		SetShown(*HowToAction, turn.ActionPoint > 0);
		HowToAction->SetText(turn.HowToAction());
		HowToEnd->SetActive(turn.ActionPoint <= 0);
		for(size_t i = 0; i < Buttons.size(); i++)
			Buttons[i].Refresh(turn, kActions[i]);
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
	if((!isBombed && action != TurnActionType::MainGun) || !unit.TargetCheck(turn))
		return std::nullopt;
	UnitSpecStatus_PVE after = *unit.UnitSpecStatus;
	const UnitSpecStatus_PVE &shooter = *turn.Unit->UnitSpecStatus;
	if(!isBombed) {
		after.MainGunHit(shooter, float(unit.DistanceTo(*turn.Unit)));
		return after;
	}
	const bool dives = action == TurnActionType::DiveBomber;
	UnitSpecStatus_PVE::UnitSpecStatus_Aircraft group = dives ? shooter.DiveBomber : shooter.TorpedoBomber;
	group.SetLunch(dives ? shooter.FlightDeck.DiveBomberSquadron : shooter.FlightDeck.TorpedoBomberSquadron);
	after.AircraftHit(group);
	return after;
}

struct FollowInfoUI {
	Obj Root, Hire, Info, Fighter, FighterIcon, DamageBar, Target_MainGun, Target_Aircraft;
	Handle<Image> Select, Hire_Icon, Info_Frame;
	Handle<Text> Hire_Type, Hire_SP_Value;
	std::vector<Handle<Graphic>> Hire_Parts;
	Badge Unit;
	Condition State;

	explicit FollowInfoUI(const Obj &root)
	    : Root(root), Hire(root->Find("Hire")), Info(root->Find("Info")), Fighter(root->Find("Fighter")),
	      FighterIcon(Fighter->Find("Icon")), DamageBar(Info->Find("CurrentBar/Survivability/Armor/Damage")),
	      Target_MainGun(Info->Find("Target_MainGun")), Target_Aircraft(Info->Find("Target_Aircraft")),
	      Select(root->Find<Image>("Select")), Hire_Icon(Hire->Find<Image>("Icon")), Info_Frame(Info->Find<Image>("Frame")),
	      Hire_Type(Hire->Find<Text>("Status/Name")),
	      Hire_SP_Value(Hire->Find<Text>("Status/Value")), Hire_Parts{Hire->Find<Graphic>("Frame"), Hire_Icon, Hire_Type,
	                                                                  Hire->Find<Graphic>("Status/SP"), Hire_SP_Value},
	      Unit(root->Find("Unit")), State(Info)
	{}

	void Refresh(const Fortress_Object *unit) const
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
		Unit.Refresh(*unit,
		             GetColor(unit->PlayerNumber > 0       ? "Enemy"
		                      : IsActing(*unit) || !fights ? "AllyActive"
		                                                   : "AllyNormal"),
		             fights);
		Hire->SetActive(isNeutral);
		Info->SetActive(!isNeutral && fights);
		if(isNeutral)
			Refresh_Hire(*unit);
		else if(fights)
			Refresh_Info(*unit);
		Fighter->SetActive(!unit->Fighter.empty());
		if(Fighter->IsActiveSelf()) {
			Fighter->Rotate({0, 0, kFighterSpin});
			FighterIcon->SetRotation(Root->GetRotation());
		}
		PlaceOver(*Root, unit->Position());
	}

	void Refresh_Hire(const Fortress_Object &unit) const
	{
		Hire_Icon->SetSprite(GetIcon(unit.Type(), false));
		Hire_Type->SetText(UnitTypeName(unit.Type()));
		Hire_SP_Value->SetText(Format(TurnUnitStatus::GetHireCost(unit.Type()), "n0"));
		for(const Handle<Graphic> &part : Hire_Parts)
			part->SetColor(Lit(unit.HireCheck));
	}

	void Refresh_Info(const Fortress_Object &unit) const
	{
		const UnitSpecStatus_PVE &status = *unit.UnitSpecStatus;
		const std::optional<UnitSpecStatus_PVE> preview = Preview(unit);
		const UnitSpecStatus_PVE &shown = preview ? *preview : status;
		auto whole = [](const UnitSpecStatus_PVE &of) { return of.GetSurvivabilityRate(true) + of.GetArmorRate(true); };
		Info_Frame->SetColor(GetColor(unit.PlayerNumber > 0 ? "Enemy" : "AllyActive"));
		State.Refresh(status);
		State.SetBar(DamageBar, whole(status) - whole(shown));
		State.Survivability->SetText(Format(shown.GetSurvivability(), "n0"));
		State.Survivability->SetColor(GetColor(preview ? "DamageBar" : "SurvivabilityBar"));
		State.Armor->SetText(Format(shown.GetArmor(), "n0"));
		State.Armor->SetColor(GetColor(preview ? "DamageBar" : "ArmorBar"));
		Target_MainGun->SetActive(preview && Turn().ActionType == TurnActionType::MainGun);
		Target_Aircraft->SetActive(preview && Turn().ActionType != TurnActionType::MainGun);
	}
};

// The player's come up from the strip's foot, the computer's down from its head; they have the turn in the middle.
struct TimeLineMarker {
	Obj Root;
	Badge Unit;

	explicit TimeLineMarker(const Obj &root) : Root(root), Unit(root) {}
	void Refresh(const Fortress_Object *unit) const
	{
		Root->SetActive(unit && unit->UnitSpecStatus->CurrentStatus.TurnSpeed != 0 && Turn().GameSequence == SequenceType::Play);
		if(!Root->IsActiveSelf())
			return;
		const float travelled = kTimeLineSize.y * (1 - unit->UnitSpecStatus->CurrentStatus.TurnDelay);
		const float height = travelled - Root->GetParent()->Layout()->GetHeight() / 2;
		const Vec2 place = IsActing(*unit) ? kTimeLineCenter : Vec2(kTimeLineSize.x, unit->PlayerNumber > 0 ? -height : height);
		Root->SetLocalPosition({place, 0});
		Root->SetLocalScale(Vec3(IsActing(*unit) ? kActingScale : 1));
		Unit.Refresh(*unit, LegionColor(unit->PlayerNumber));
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
		while(Copies.size() < units.size())
			Copies.emplace_back(Clone(Template, Template->GetParent()));
		for(size_t i = 0; i < Copies.size(); i++)
			Copies[i].Refresh(i < units.size() ? units[i].get() : nullptr);
	}
};

const Fortress_Object *DeployedFleet(int number)
{
	for(const Handle<Unit> &unit : Board().Units)
		if(const UnitSpecStatus_PVE &status = *MapUnit(unit)->UnitSpecStatus;
		   status.PlayerNumber == 0 && status.UnitType == MapUnitType::Fleet && status.UnitNumber == number)
			return MapUnit(unit);
	return nullptr;
}

} // namespace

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
	switch(type) {
	case MapUnitType::Fortress:
		return FindSprite(outLine ? "ui_pve/Icon_Campaign_Fort_Outline" : "ui_pve/Icon_Campaign_Fort");
	case MapUnitType::Radar:
	case MapUnitType::Airport:
		return FindSprite("ui_pve/UI_Campaign_Object_Radar");
	case MapUnitType::Drydock:
		return FindSprite("ui_pve/UI_Campaign_Object_Repair");
	case MapUnitType::Fleet:
		return FindSprite(outLine ? "ui_pve/Icon_Campaign_Squadron_Outline" : "ui_pve/Icon_Campaign_Squadron");
	default:
		return FindSprite(outLine ? "ui_pve/Icon_Campaign_CoastalArtillery_Outline" : "ui_pve/Icon_Campaign_CoastalArtillery");
	}
}

struct FortressHud::Panels {
	Handle<Text> Objective, PlayTime, SP, FleetCount;
	Obj Waiting, AllyTurn, EnemyTurn, FleetSelect, FleetSelectComplete;
	CurrentTurnAction Actions;
	PerUnit<TimeLineMarker> TimeLine;
	PerUnit<FollowInfoUI> FollowInfos_U;
	std::vector<AllyUnitStatusUI> AllyUnitStatus = {};
};

FortressHud::FortressHud(Obj canvas)
    : m_Panels(new Panels{canvas->Find<Text>("GameStatus/Objective/Value"),
                          canvas->Find<Text>("GameStatus/PlayTime"),
                          canvas->Find<Text>("GameStatus/SP/Value"),
                          canvas->Find<Text>("AllyUnitStatus/AllyStatus/Point"),
                          canvas->Find("Waiting"),
                          canvas->Find("AllyTurn"),
                          canvas->Find("EnemyTurn"),
                          canvas->Find("FleetSelect"),
                          canvas->Find("FleetSelectComplete"),
                          CurrentTurnAction(canvas->Find("CurrentTurnAction")),
                          {canvas->Find("TimeLine/TimeLine_Unit")},
                          {canvas->Find("Follow/FollowInfo_Object")}})
{
	for(int i = 1; i <= kFleetPanels; i++)
		m_Panels->AllyUnitStatus.emplace_back(canvas->Find("AllyUnitStatus/Fleet" + Numbered(i)));
}

FortressHud::~FortressHud() = default;

void FortressHud::Refresh()
{
	Panels &panels = *m_Panels;
	const TurnUnitStatus &turn = Turn();
	const bool isPlayed = turn.GameSequence == SequenceType::Play;
	panels.Objective->SetText(Fortress().ObjectiveStatus_Current.GetObjectiveStatus());
	panels.PlayTime->SetText(turn.GetPlayTime_Text());
	panels.SP->SetText(turn.GetSP_Text());
	panels.FleetCount->SetText("(" + Format(turn.PlayFleet.size()) + "/" + Format(kFleetPanels) + ")");
	for(int i = 0; i < kFleetPanels; i++)
		panels.AllyUnitStatus[size_t(i)].Refresh(DeployedFleet(i));
	panels.FleetSelect->SetActive(!isPlayed);
	panels.FleetSelectComplete->SetActive(!isPlayed && !turn.PlayFleet.empty());
	panels.Waiting->SetActive(isPlayed && !turn.Unit);
	panels.AllyTurn->SetActive(turn.IsPlayersTurn());
	panels.EnemyTurn->SetActive(turn.Unit && !turn.IsPlayersTurn());
	panels.Actions.Refresh(turn);
	panels.TimeLine.Refresh();
}

void FortressHud::Follow()
{
	m_Panels->FollowInfos_U.Refresh();
	if(Turn().Unit && m_Panels->Actions.TorpedoShoot->IsActive())
		PlaceOver(*m_Panels->Actions.TorpedoShoot, Turn().Unit->Position());
}

void FortressHud::Aim(Vec2 screenPoint)
{
	const Vec2 heading = screenPoint - Vec2(Fortress().GameCamera->WorldToScreen(Turn().Unit->Position()));
	m_Panels->Actions.TorpedoShoot->SetLocalEuler({0, 0, std::atan2(heading.y, heading.x) * kRadToDeg});
}

} // namespace Hexmarch
