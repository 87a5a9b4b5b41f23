/*
 * Builds the working copy of a ship from her table row, grows it with level and stars, brings it
 * to the scale of a scene and answers what her weapons and class can do. Growth and scaling are
 * handed on to the blocks and change them in place, so each may run only once on a copy. The
 * answers on range and speed read the same members, so after SetGame they are in scene units.
 * Questions of class go through one table, searched by code.
 */
#include "specs/ship_spec.h"

#include "core/texts/texts.h"

namespace {

constexpr float kNoReload = 10; // what is asked for weapons that count their reload themselves

struct ShipClass {
	const char *code;
	MainCategory category;
	UnitType type;
	bool warship; // counts as one when targets are chosen
	const char *icon;
};
// All aircraft have the category Other here and are told apart by their code alone. A new class
// needs a row, or it is treated as unknown.
constexpr ShipClass kClasses[] = {
        {"CV", MainCategory::CV, UnitType::Ship, true, "UI_Icon_ShipType_CV"},
        {"BB", MainCategory::BB, UnitType::Ship, true, "UI_Icon_ShipType_BB"},
        {"CL", MainCategory::CL, UnitType::Ship, true, "UI_Icon_ShipType_CL"},
        {"DD", MainCategory::DD, UnitType::Ship, true, "UI_Icon_ShipType_DD"},
        {"SS", MainCategory::SS, UnitType::Ship, false, "UI_Icon_ShipType_SS"},
        {"TV", MainCategory::TV, UnitType::Ship, false, ""},
        {"AT", MainCategory::AT, UnitType::Ship, false, ""},
        {"CG", MainCategory::CG, UnitType::Extra, false, ""},
        {"TA", MainCategory::TA, UnitType::Extra, false, ""},
        {"OA", MainCategory::OA, UnitType::Extra, false, ""},
        {"FT", MainCategory::FT, UnitType::Extra, false, ""},
        {"AF", MainCategory::AF, UnitType::Extra, false, ""},
        {"F", MainCategory::Other, UnitType::Aircraft, true, ""},
        {"TB", MainCategory::Other, UnitType::Aircraft, true, ""},
        {"DB", MainCategory::Other, UnitType::Aircraft, true, ""},
        {"FB", MainCategory::Other, UnitType::Aircraft, true, ""},
        {"SC", MainCategory::Other, UnitType::Aircraft, true, ""},
        {"AGR", MainCategory::Other, UnitType::Aircraft, true, ""},
};
// An unknown code still counts as a warship, but has no unit type and no icon.
constexpr ShipClass kUnknownClass{"", MainCategory::Other, UnitType::None, true, ""};

const ShipClass &ClassOf(std::string_view code)
{
	// Codes are compared whole, so "F" doesn't match "FT". The reference stays valid, as the rows
	// are constants.
	for(const ShipClass &row : kClasses)
		if(code == row.code)
			return row;
	return kUnknownClass;
}

struct MountAngles {
	float rotate, aim;
};
MountAngles AnglesOf(WeaponMount mount)
{
	// The two angles are set apart for each mount, and aim is not always the smaller: Hold rotates
	// by 10 but aims by 80. A mount not named gets 180 for both.
	switch(mount) {
	case WeaponMount::Longitudinal:
		return {130, 130};
	case WeaponMount::Transverse:
		return {90, 80};
	case WeaponMount::DiagonalWide:
		return {70, 60};
	case WeaponMount::Diagonal:
		return {50, 45};
	case WeaponMount::Center:
		return {150, 60};
	case WeaponMount::Hold:
		return {10, 80};
	default:
		return {180, 180};
	}
}

} // namespace

O_ShipSpecStatus::O_ShipSpecStatus(const UnitSpecStatus &origin, bool localizeSet, int sortOrder)
    : Dictionary(origin.Dictionary), Premium(origin.Premium), ShipName(origin.ShipName), Category(origin.Category),
      SubCategory(origin.SubCategory), Country(origin.Country), NameIndex(origin.NameIndex),
      DescriptionIndex(origin.DescriptionIndex), Index(origin.Index), Grade(origin.Grade), SortOrder(sortOrder),
      ResourceIndex(origin.ResourceIndex), InfoResourceIndex(origin.InfoResourceIndex),
      ObjectResourceIndex(origin.ObjectResourceIndex), Hull(origin.Hull), MainGun(origin.MainGun),
      SecondaryGun(origin.SecondaryGun), Torpedo(origin.Torpedo), AAGun(origin.AAGun), DepthCharge(origin.DepthCharge),
      FlightDeck(origin.FlightDeck), SynergyIndex(origin.SynergyIndex)
{
	// Without localizeSet the texts are not looked up, and only their indexes are carried over.
	if(localizeSet) {
		Name = LocalizingText(NameIndex);
		Description = LocalizingText(DescriptionIndex);
	}
	// "None" marks an empty place in the row, so whoever walks SkinIndex meets real skins only.
	for(const std::string &skin : origin.SkinIndex)
		if(skin != "None")
			SkinIndex.push_back(skin);
}

StatBlocks O_ShipSpecStatus::Blocks()
{
	// One table for all ships, built on the first call. A block that isn't named here is missing
	// for everyone who walks the blocks.
	static const StatBlock blocks[] = {
	        FOR_EACH(STAT_BLOCK, O_ShipSpecStatus, Hull, MainGun, SecondaryGun, Torpedo, AAGun, DepthCharge, FlightDeck)};
	return blocks;
}

void O_ShipSpecStatus::SetLevelCompletenessValue(int level, float completenessFactor)
{
	// Runs from 0 at level 1 to 1 at level 100, where the whole increase is in; level 50 gives 49
	// / 99, about 0.49. The cast keeps the division from dropping the fraction.
	float levelFactor = float(level - 1) / 99;
	Hull.SetLevelCompletenessValue(levelFactor, completenessFactor);
	// The gain by class takes the level itself, so it is there from level 1 on, when the factor
	// above is still 0.
	Hull.SetCategoryLevelValue(Category, level);
	MainGun.SetLevelCompletenessValue(levelFactor, completenessFactor);
	MainGun.SetCategoryLevelValue(Category, level);
	SecondaryGun.SetLevelCompletenessValue(levelFactor, completenessFactor);
	Torpedo.SetLevelCompletenessValue(levelFactor, completenessFactor);
	// Depth charges and the flight deck don't grow with level.
	AAGun.SetLevelValue(level);
}

void O_ShipSpecStatus::SetGame(float scaleFactor)
{
	Hull.SetGame(scaleFactor);
	// Any index with "Boss" in it, in just this spelling, doubles the size of the hull. Speed and
	// ranges stay those of an ordinary ship.
	if(Index.find("Boss") != std::string::npos) {
		Hull.Length *= 2;
		Hull.Beam *= 2;
		Hull.Draft *= 2;
	}
	MainGun.SetGame(scaleFactor);
	SecondaryGun.SetGame(scaleFactor);
	Torpedo.SetGame(scaleFactor);
	AAGun.SetGame(scaleFactor);
	DepthCharge.SetGame(scaleFactor);
}

bool O_ShipSpecStatus::GetArmsCheck() const
{
	// Anti-air guns don't count: a ship with nothing else is unarmed.
	return MainGun.UseCheck || SecondaryGun.UseCheck || Torpedo.UseCheck || DepthCharge.UseCheck || FlightDeck.UseCheck;
}

float O_ShipSpecStatus::GetBattleRange() const
{
	float range = 0;
	// Keeps the longest range so far and passes over weapons that aren't fitted. Inside the lambda
	// its parameter hides the name of the lambda itself.
	auto reach = [&](bool inUse, float reach) { range = inUse ? std::max(range, reach) : range; };
	reach(MainGun.UseCheck, MainGun.Range);
	reach(SecondaryGun.UseCheck, SecondaryGun.Range);
	// The argument is worked out before the call, so it has to ask for itself whether there are
	// tubes; otherwise it would read the first element of an empty list.
	reach(Torpedo.UseCheck, Torpedo.UseCheck ? Torpedo.Range[0] : 0);
	reach(DepthCharge.UseCheck, DepthCharge.Range);
	reach(FlightDeck.UseCheck, FlightDeck.Range);
	// She fights from within four fifths of her longest reach: 15 becomes 12. Anti-air range plays
	// no part in it.
	return range * 0.8f;
}

float O_ShipSpecStatus::ShootRotRange(WeaponMount mount) { return AnglesOf(mount).rotate; }
float O_ShipSpecStatus::ShootAimRange(WeaponMount mount) { return AnglesOf(mount).aim; }

float O_ShipSpecStatus::ShootSpeed(ShootType type) const
{
	switch(type) {
	case ShootType::MainGun:
		return 90;
	case ShootType::Torpedo:
		// The first mount speaks for all tubes. Without tubes the answer is 1, as for the types
		// that aren't named.
		return Torpedo.UseCheck ? Torpedo.TorpedoSpeed[0] : 1;
	case ShootType::DepthCharge:
		return 10;
	default:
		return 1;
	}
}

float O_ShipSpecStatus::ShootRange(ShootType type) const
{
	// A weapon that isn't fitted reaches 0, whatever its block holds.
	switch(type) {
	case ShootType::MainGun:
		return MainGun.UseCheck ? MainGun.Range : 0;
	case ShootType::SecondaryGun:
		return SecondaryGun.UseCheck ? SecondaryGun.Range : 0;
	case ShootType::Torpedo:
		return Torpedo.UseCheck ? Torpedo.Range[0] : 0;
	case ShootType::AAGun:
		return AAGun.UseCheck ? AAGun.Range : 0;
	case ShootType::DepthCharge:
		return DepthCharge.UseCheck ? DepthCharge.Range : 0;
	default:
		return 0;
	}
}

float O_ShipSpecStatus::ShootRotSpeed(ShootType type) const
{
	// Only the main gun has a turning speed from the table; the others turn at fixed rates as long
	// as they are fitted.
	switch(type) {
	case ShootType::MainGun:
		return MainGun.UseCheck ? MainGun.RotationSpeed : 0;
	case ShootType::SecondaryGun:
		return SecondaryGun.UseCheck ? 20 : 0;
	case ShootType::Torpedo:
		return Torpedo.UseCheck ? 20 : 0;
	case ShootType::AAGun:
		return AAGun.UseCheck ? 30 : 0;
	case ShootType::DepthCharge:
		return DepthCharge.UseCheck ? 30 : 0;
	default:
		return 0;
	}
}

float O_ShipSpecStatus::ShootLoadInterval(ShootType type) const
{
	// Anti-air guns and depth charges have one rate for the whole block. Guns and torpedoes have
	// one for each mount, so they fall through to the constant, as does a weapon that isn't
	// fitted.
	if(type == ShootType::AAGun && AAGun.UseCheck)
		return AAGun.GetReload();
	if(type == ShootType::DepthCharge && DepthCharge.UseCheck)
		return DepthCharge.GetReload();
	return kNoReload;
}

// For aircraft this is Other; GetUnitType without an argument still knows them by their code.
MainCategory O_ShipSpecStatus::GetCategory() const { return ClassOf(Category).category; }
UnitType O_ShipSpecStatus::GetUnitType() const { return ClassOf(Category).type; }
bool O_ShipSpecStatus::CheckCategory_Warship() const { return ClassOf(Category).warship; }
std::string O_ShipSpecStatus::GetCategoryIcon() const { return ClassOf(Category).icon; }

UnitType O_ShipSpecStatus::GetUnitType(MainCategory category)
{
	// Rests on the order of MainCategory: each kind of unit is one unbroken run, so a new value
	// must be put inside the run it belongs to.
	if(category >= MainCategory::CV && category <= MainCategory::AT)
		return UnitType::Ship;
	if(category >= MainCategory::CG && category <= MainCategory::AF)
		return UnitType::Extra;
	if(category >= MainCategory::F && category <= MainCategory::AGR)
		return UnitType::Aircraft;
	return UnitType::None;
}
