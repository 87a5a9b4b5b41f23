/*
 * Turns stored groups into objects on the sea and those objects back into records. Building a
 * group poses its root first and then adds the members, each with a cloned model where one is
 * found. ToRecord reads places and headings from these models, so a member that was moved is
 * stored where it now stands. Specs, models and first places are three lists with one index, and
 * must grow and shrink together. MakeStageLevel joins both kinds of groups, the land and the mine
 * fields into one level.
 */
#include "tools/leveleditor/group_info.h"

#include "core/kit/manager_bundle_data.h"
#include "core/models/model_library.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "specs/ship_spec.h"
#include "specs/stage_table.h"

namespace {

constexpr float kFormationSide = 70, kFormationAhead = 90;

// What a group on the sea and a stored one have under the same names.
template<class To, class From>
void CopySettings(To &to, const From &from)
{
	to.Legion = from.Legion;
	to.Controlable = from.Controlable;
	to.ObjectiveType = from.ObjectiveType;
	to.ObjectiveCount = from.ObjectiveCount;
	to.ObjectiveAlarm = from.ObjectiveAlarm;
	to.SpownStay = from.SpownStay;
	to.SpownDelay = from.SpownDelay;
	to.SpownLastCount = from.SpownLastCount;
	to.WayTargetUse = from.WayTargetUse;
	to.Level = from.Level;
	to.SurvivabilityRate = from.SurvivabilityRate;
	to.DamageRate = from.DamageRate;
	to.LeaderNum = from.LeaderNum;
}

// A name that no table has must survive a save: a ghost's gets its last digit only when the battle is launched.
Ref<O_ShipSpecStatus> SpecOf(const std::string &member)
{
	// The member gets a copy of the spec, so changing it leaves the table alone.
	if(const Ref<O_ShipSpecStatus> &known = FindIndex(Tables().ShipSpecStatusList, member))
		return std::make_shared<O_ShipSpecStatus>(*known);
	auto unknown = std::make_shared<O_ShipSpecStatus>();
	// ToRecord stores Index as the member's name, so the unknown name has to stand there.
	unknown->Index = unknown->Name = unknown->ShipName = member;
	return unknown;
}

Obj GetUnitBody(const O_ShipSpecStatus &spec, const Obj &parent, Vec3 position, Vec3 forward)
{
	const std::string bundle = spec.Dictionary ? ShipBundleOf(spec.ObjectResourceIndex) : "object_npc";
	const Obj original = Manager_BundleData::Instance()->GetGameObject(bundle, spec.ObjectResourceIndex);
	// AddMember keeps the empty result in its list, so that the indices still match; such a member
	// is stored from its first place.
	if(!original)
		return {};
	const Obj body = Clone(original, parent);
	body->SetLocalPosition(position);
	body->SetLocalRotation(LookRotation(forward));
	return body;
}

StageLevel_EnvironmentInfo ReadEnvironment(const Object &root)
{
	// The four lists run side by side: entry i of each belongs to the same child. Poses are
	// relative to the root, as they are when the land is laid out again.
	StageLevel_EnvironmentInfo info;
	for(const Obj &piece : root.Children()) {
		info.Index.push_back(piece->GetName());
		info.Position.push_back(piece->GetLocalPosition());
		info.Rotation.push_back(piece->GetLocalRotation());
		info.Scale.push_back(piece->GetLocalScale());
	}
	return info;
}

StageLevel_SeaMineInfo ReadSeaMines(const Object &root)
{
	StageLevel_SeaMineInfo info;
	for(const Obj &field : root.Children()) {
		// Place and heading are taken in the world here, but the scale is the field's own.
		info.Position.push_back(field->GetPosition());
		info.Forward.push_back(field->Forward());
		info.Scale.push_back(field->GetLocalScale());
	}
	return info;
}

} // namespace

LevelEdit_GroupInfo::LevelEdit_GroupInfo(const StageLevel_GroupInfo &origin, UnitType unitType) : WayTarget(origin.WayTargetPoint)
{
	CopySettings(*this, origin);
	// The root has to be turned before the loop, because DirectionToLocal below depends on its
	// rotation.
	GroupRoot->SetPose(origin.RootPoint, LookRotation(origin.RootForward));
	for(size_t i = 0; i < origin.Member.size(); i++) {
		// Headings are stored as world directions. Ships sail the way of their group, whatever is stored.
		const Vec3 stored = GroupRoot->DirectionToLocal(origin.MemberForward.at(i));
		AddMember(SpecOf(origin.Member[i]), origin.MemberPosition.at(i), unitType == UnitType::Ship ? kForward : stored);
		// AddMember has just noted the heading given to the model. The stored one replaces it, so
		// a ship without a model goes back into the record with the heading it came with.
		m_FirstPlace.back().forward = stored;
	}
}

Ref<StageLevel_GroupInfo> LevelEdit_GroupInfo::ToRecord() const
{
	auto record = std::make_shared<StageLevel_GroupInfo>();
	CopySettings(*record, *this);
	record->RootPoint = GroupRoot->GetPosition();
	record->RootForward = GroupRoot->Forward();
	record->WayTargetPoint = WayTarget;
	for(size_t i = 0; i < MemberList.size(); i++) {
		const Obj &body = MemberObj[i];
		record->Member.push_back(MemberList[i]->Index);
		// Positions are stored in the group's frame but headings as world directions, hence the
		// conversion for a member without a model.
		record->MemberPosition.push_back(body ? body->GetLocalPosition() : m_FirstPlace[i].position);
		record->MemberForward.push_back(body ? body->Forward() : GroupRoot->DirectionToWorld(m_FirstPlace[i].forward));
	}
	return record;
}

void LevelEdit_GroupInfo::AddMember(Ref<O_ShipSpecStatus> spec, Vec3 position, Vec3 forward)
{
	// The body must be made before the spec is moved into the list; afterwards the pointer is
	// empty.
	MemberObj.push_back(GetUnitBody(*spec, GroupRoot, position, forward));
	MemberList.push_back(std::move(spec));
	m_FirstPlace.push_back({position, forward});
}

void LevelEdit_GroupInfo::AddMember(Ref<O_ShipSpecStatus> spec)
{
	const Vec3 position{random::Range(-kFormationSide, kFormationSide), 0, random::Range(-kFormationAhead, kFormationAhead)};
	AddMember(std::move(spec), position, kForward);
}

void LevelEdit_GroupInfo::RemoveMember(int num)
{
	// A number of -1 means that none is chosen. One past the end throws at the next step, before a
	// list has changed.
	if(num < 0)
		return;
	if(const Obj &body = MemberObj.at(size_t(num)))
		Destroy(body);
	MemberList.erase(MemberList.begin() + num);
	MemberObj.erase(MemberObj.begin() + num);
	m_FirstPlace.erase(m_FirstPlace.begin() + num);
}

void LevelEdit_GroupInfo::Remove()
{
	while(!MemberList.empty())
		RemoveMember(0);
	if(GroupRoot)
		Destroy(GroupRoot);
}

void LevelEdit_GroupInfo::SetGroupObjectiveCount(int delta)
{
	const int wanted = ObjectiveCount + delta;
	// With three members, 3 + 1 stays at 3 and 1 - 1 goes back to 1. std::clamp won't do, since an
	// empty group would put its upper bound below the lower.
	ObjectiveCount = wanted < 1 ? 1 : std::min(wanted, MemberCount());
}

StageLevelStatus MakeStageLevel(const std::string &stage, const std::string &way, DifficultyType difficulty, int level,
                                const LevelEdit_Groups &fleetInfo, const LevelEdit_Groups &extraInfo, const Obj &environmentRoot,
                                float time, const Obj &seaMineRoot)
{
	StageLevelStatus record;
	record.Index = stage + "_" + EnumName(difficulty) + "_" + way;
	record.Stage = stage;
	record.Way = way;
	record.Difficulty = difficulty;
	record.Time = time;
	record.Level = level;
	// A missing root leaves the record's part for it as it is by default.
	if(environmentRoot)
		record.EnvironmentInfo = ReadEnvironment(*environmentRoot);
	if(seaMineRoot)
		record.SeaMineInfo = ReadSeaMines(*seaMineRoot);
	for(const LevelEdit_GroupInfo &group : fleetInfo)
		record.FleetInfo.push_back(group.ToRecord());
	for(const LevelEdit_GroupInfo &group : extraInfo)
		record.ExtraInfo.push_back(group.ToRecord());
	// The score is worked out from the record, so the groups must be in it by now.
	record.BattleScore = StageBattleScore(record);
	return record;
}
