// A mount group comes into being, follows its ship's specification, and answers the camera.
#include "battle/units/weapons/weapon.h"

#include "battle/units/ship/unit_control_ship.h"
#include "core/texts/texts.h"

namespace {

constexpr float kTurnTogether = 30; // anti-air mounts that rest within so many degrees of each other
constexpr float kAboutToFire = 3;   // seconds
// Seconds from the group's first step, however short the reload.
constexpr float kFirstShotNotBefore = 3;
constexpr float kEndlessReload = 1e9f; // of a rate of 0: timers can still be subtracted from each other

// A text key, and the names of the group nodes that it describes.
struct Caption {
	const char *key;
	std::initializer_list<std::string_view> nodes;
};
const Caption kCaptions[] = {
        {"BATTLE_GAME_COMMON_TEXT_03", {"MainF"}},
        {"BATTLE_GAME_COMMON_TEXT_04", {"MainFR", "MainFL"}},
        {"BATTLE_GAME_COMMON_TEXT_05", {"MainB"}},
        {"BATTLE_GAME_COMMON_TEXT_06", {"MainBR", "MainBL"}},
        {"BATTLE_GAME_COMMON_TEXT_07", {"MainR", "MainL"}},
        {"BATTLE_GAME_COMMON_TEXT_08", {"MainM"}},
        {"BATTLE_GAME_COMMON_TEXT_09", {"TorpR", "TorR", "TorpL", "TorL", "TorpHR", "TorHR", "TorpHL", "TorHL"}},
        {"BATTLE_GAME_COMMON_TEXT_10", {"TorpM", "TorM"}},
};

// With one kind of secondary gun any "Sub" will do; with more, the name holds the kind's number.
bool IsSecondaryGun(const std::string &name, size_t gunType, size_t gunTypes)
{
	// Kinds are counted from 0 but named from 1: among three kinds, "Sub2" is the one with index
	// 1.
	return name.find("Sub") != name.npos && (gunTypes < 2 || name.find(std::to_string(gunType + 1)) != name.npos);
}

} // namespace

Obj FindMuzzle(const Object &turret)
{
	// Models spell this node in two ways. An empty result tells the callers that the node is no
	// turret, and they pass it over.
	Obj muzzle = turret.TryFind("Pos_GunFire");
	return muzzle ? muzzle : turret.TryFind("Pos_Gunfire");
}

// --- Creation

UnitControl_Weapon::UnitControl_Weapon(UnitControl &requester, ShootType shootType, WeaponMount mount, Vec3 look, Object &root)
{
	// Without children the group stays empty and m_IsReady false. Even m_UnitControl is then
	// unset, so the firing steps test m_IsReady before they touch the ship.
	if(!Begin(requester, shootType, mount, root))
		return;
	m_WeaponRoot = root.GetParent();
	// Turrets are only gathered here. MakePivot gives the nodes new parents, so it waits in Finish
	// until this walk is over.
	for(const Obj &node : root.Children())
		if(Obj muzzle = FindMuzzle(*node))
			AcceptTurret(*node, *muzzle);
	Finish(look);
}

UnitControl_Weapon::UnitControl_Weapon(UnitControl &requester, ShootType shootType, WeaponMount mount, Vec3 look, Object &root,
                                       const std::vector<Obj> &turrets)
{
	if(!Begin(requester, shootType, mount, root))
		return;
	// Here the given node is itself the weapon root, not a child of it as in the other
	// constructor. It must be set before Finish, since MakePivot measures from it.
	m_WeaponRoot = &root;
	// These mounts keep the defaults: gun type 0, one barrel and no module, so they cannot be
	// broken one by one.
	for(const Obj &node : turrets)
		if(Obj muzzle = FindMuzzle(*node))
			m_Turrets.push_back({.m_Turret = node, .m_Muzzle = muzzle});
	GroupTurrets();
	Finish(look);
}

bool UnitControl_Weapon::Begin(UnitControl &requester, ShootType shootType, WeaponMount mount, Object &root)
{
	if(root.ChildCount() == 0)
		return false;
	m_UnitControl = &requester;
	m_ShootType = shootType;
	m_WeaponMount = mount;
	m_Root = &root;
	// Both angles depend only on where the mount stands, so RefreshStatus leaves them alone.
	m_RotAngle = O_ShipSpecStatus::ShootRotRange(mount);
	m_FireAngle = O_ShipSpecStatus::ShootAimRange(mount);
	m_IsReady = true;
	return true;
}

// Once for each kind of gun that the node is named after.
void UnitControl_Weapon::AcceptTurret(Object &node, Object &muzzle)
{
	UnitControl_Ship &ship = Ship();
	const O_ShipSpecStatus &spec = *ship.m_SpecStatus;
	auto accept = [&](size_t gunType, const std::vector<int> &barrels, ModuleType module) {
		// The gun type is the index into the specification's lists, so Barrel needs an entry for
		// each kind. SetModule registers the mount with the ship, and the number it returns is how
		// the firing cycle finds its damage and shows its reload.
		m_Turrets.push_back({.m_Turret = &node,
		                     .m_Muzzle = &muzzle,
		                     .m_GunType = int(gunType),
		                     .m_Barrel = barrels[gunType],
		                     .m_ModuleNum = ship.SetModule(module, &node)});
	};
	// Main guns and torpedoes must bear exactly the name in the specification. A node that has a
	// muzzle but no such name is left out.
	auto acceptNamed = [&](const auto &block, ModuleType module) {
		for(size_t gunType = 0; gunType < block.ResourceIndex.size(); gunType++)
			if(node.GetName() == block.ResourceIndex[gunType])
				accept(gunType, block.Barrel, module);
	};
	if(m_ShootType == ShootType::MainGun)
		acceptNamed(spec.MainGun, ModuleType::MainGun);
	else if(m_ShootType == ShootType::Torpedo)
		acceptNamed(spec.Torpedo, ModuleType::Torpedo);
	else if(m_ShootType == ShootType::SecondaryGun)
		for(size_t gunType = 0, gunTypes = spec.SecondaryGun.Damage.size(); gunType < gunTypes; gunType++)
			if(IsSecondaryGun(node.GetName(), gunType, gunTypes))
				accept(gunType, spec.SecondaryGun.Barrel, ModuleType::SecondaryGun);
}

void UnitControl_Weapon::GroupTurrets()
{
	// A mount is compared with the leader of a group only, so the order counts. At 0, 20 and 40
	// degrees, the second joins the first, but the third is 40 from the leader and starts a group
	// of its own. The groups hold indices, so m_Turrets must keep its order from here on.
	for(int number = 0; number < int(m_Turrets.size()); number++) {
		const Vec3 forward = m_Turrets[size_t(number)].m_Turret->Forward();
		bool joined = false;
		for(std::vector<int> &group : m_TurretGroup)
			if(Angle(m_Turrets[size_t(group[0])].m_Turret->Forward(), forward) < kTurnTogether) {
				group.push_back(number);
				joined = true;
			}
		if(!joined)
			m_TurretGroup.push_back({number});
	}
}

void UnitControl_Weapon::Finish(Vec3 look)
{
	// Needs the complete list of turrets, the weapon root and the mount to be set.
	for(Turret &turret : m_Turrets)
		MakePivot(turret, look);
	SetReloadText();
}

// The pivot faces the way in which the turret rests, so that its yaw is one local angle.
void UnitControl_Weapon::MakePivot(Turret &turret, Vec3 look)
{
	Object &node = *turret.m_Turret;
	// The pivot takes the node's place under the same parent, and the node then hangs below it.
	Obj pivot = NewObject("Standard", node.GetParent());
	pivot->SetLocalPosition(node.GetLocalPosition());
	// With no direction given, the turret rests as it was modelled and its yaw starts at 0.
	// Otherwise the yaw is how far the model stands off that direction.
	pivot->SetRotation(LookRotation(look == kZero ? node.Forward() : look, node.Up()));
	node.SetParent(pivot);

	// Stored without the root's rotation, so that aiming can find the pivot from the root's stance
	// alone. This holds only while the pivot stays fixed to the root.
	turret.m_Standard = m_WeaponRoot->DirectionToLocal(pivot->GetPosition() - m_WeaponRoot->GetPosition());
	turret.m_StandardF = m_WeaponRoot->DirectionToLocal(pivot->Forward());
	turret.m_StandardR = m_WeaponRoot->DirectionToLocal(pivot->Right());
	// Read after the node has moved below the pivot, and brought to the short way round: 350
	// becomes -10.
	turret.m_Yaw = DeltaAngle(0, node.GetLocalEuler().y);
	if(m_WeaponMount == WeaponMount::Hold) {
		node.SetLocalEuler(kZero); // tubes in the hull lie straight, whatever angle their first step starts from
		return;
	}
	// Kept beside the yaw, and to be changed with it. Tubes in the hull skip this and keep 0 and
	// 1, the values for lying straight.
	turret.m_Sin = std::sin(turret.m_Yaw * kDegToRad);
	turret.m_Cos = std::cos(turret.m_Yaw * kDegToRad);
}

void UnitControl_Weapon::SetReloadText()
{
	// The node's name has to match in full. Groups that are not in the table, such as secondary
	// guns, show the common text without a caption or colon.
	for(const Caption &caption : kCaptions)
		if(std::ranges::count(caption.nodes, m_Root->GetName()))
			reloadText = LocalizationText(caption.key);
	if(!reloadText.empty())
		reloadText += ":";
	reloadText += LocalizationText("BATTLE_GAME_COMMON_TEXT_02");
}

// Valid only after Begin has succeeded, which sets m_UnitControl.
UnitControl_Ship &UnitControl_Weapon::Ship() const { return *m_UnitControl->UC_Ship; }

// --- The specification

// Has work at the group's first step, which starts the reloads, and whenever the ship's numbers are new.
void UnitControl_Weapon::RefreshStatus()
{
	const UnitControl_Ship &ship = Ship();
	// Stores the ship's version and compares the old one in the same step. It starts at -1, so
	// that the first call does the work.
	if(std::exchange(m_SpecRevision, ship.m_SpecVersion) == ship.m_SpecVersion)
		return;
	const O_ShipSpecStatus &spec = *ship.m_SpecStatus;
	m_RotSpeed = spec.ShootRotSpeed(m_ShootType);
	m_ShootRange = spec.ShootRange(m_ShootType);
	m_ShootSpeed = spec.ShootSpeed(m_ShootType);
	if(m_ShootType != ShootType::AAGun) // their fire is timed by the ship, not by the mount
		for(Turret &turret : m_Turrets)
			RefreshReload(turret, spec);
}

void UnitControl_Weapon::RefreshReload(Turret &turret, const O_ShipSpecStatus &spec) const
{
	auto load = [&turret](float interval, float shortest, float firstShare) {
		// The lower bound keeps bonuses from making a gun fire without pause, the upper one turns
		// an endless interval into a finite number.
		turret.m_ReloadInterval = std::clamp(interval, shortest, kEndlessReload);
		// Only a turret that has never begun to load gets a first time here. Later changes leave a
		// running reload as it is and count from the next shot.
		if(turret.m_ReloadTime == kNever)
			turret.m_ReloadTime = std::max(kFirstShotNotBefore, firstShare * turret.m_ReloadInterval) + GameTime();
	};
	if(m_ShootType == ShootType::MainGun) {
		// The first load takes a tenth of the interval, but at least three seconds: an interval of
		// 20 gives 3, one of 60 gives 6.
		load(spec.MainGun.GetReload(turret.m_GunType), 3, 0.1f);
		turret.m_Precision = spec.MainGun.GetPrecisionRange(turret.m_GunType);
	} else if(m_ShootType == ShootType::Torpedo) {
		// Torpedoes wait longer at the start: an interval of 60 gives 18 seconds.
		load(spec.Torpedo.GetReload(turret.m_GunType), 3, 0.3f);
		turret.m_SalvoAngle = spec.Torpedo.ShootAngle[size_t(turret.m_GunType)];
	} else
		load(spec.SecondaryGun.GetReload(turret.m_GunType), 1, 0.1f);
}

// --- For the helm and the camera

bool UnitControl_Weapon::IsFirstLoaded() const { return !m_Turrets.empty() && m_Turrets[0].m_ReloadTime < GameTime(); }

Obj UnitControl_Weapon::GetTurret()
{
	if(m_Turrets.empty())
		return {};
	// The nodes are brought up to date before one is handed out, since the camera will ride on the
	// node and not on the number.
	m_CarriesCamera = true;
	PoseTurrets();
	return m_Turrets[size_t(EffectRandom().Range(0, int(m_Turrets.size())))].m_Turret;
}

Obj UnitControl_Weapon::GetAimedCheck(const UnitControl_Ship &target) const
{
	// Fits only if the group's present target is this very ship.
	if(!m_Target_UC || m_Target_UC->UC_Ship != &target)
		return {};
	// A turret that is already loaded gives a negative difference and counts as due too. One such
	// turret is enough, and its aim is not asked for.
	auto isDue = [now = GameTime()](const Turret &turret) { return turret.m_ReloadTime - now < kAboutToFire; };
	return std::ranges::any_of(m_Turrets, isDue) ? target.m_ThisT : Obj();
}

UnitControl_Weapon *UnitControl_Weapon::GetTargetCheck(UnitControl_Weapon *other, float limitTime)
{
	// Without turrets or a target this group cannot fire, so the other one stands, even if it is
	// none.
	if(m_Turrets.empty() || !m_Target_UC)
		return other;
	// Any group with a target is better than none, so arc and time are not tested here.
	if(!other)
		return this;
	const Turret &first = m_Turrets[0];
	// The first turret speaks for the group. Out of its arc, or not loaded within limitTime
	// seconds, it gives way.
	if(first.m_AimOut || first.m_ReloadTime - GameTime() >= limitTime)
		return other;
	// The earlier load wins and a tie keeps the other group, so the result can be handed on from
	// group to group.
	return other->m_Turrets.empty() || first.m_ReloadTime < other->m_Turrets[0].m_ReloadTime ? this : other;
}
