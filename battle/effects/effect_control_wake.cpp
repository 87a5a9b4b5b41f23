#include "battle/effects/effect_control_wake.h"

#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/effects/custom_wake.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/effects/ribbon.h"

COMPONENT(EffectControl_Wake)

namespace {

// By her beam in metres, as the catalogue has it.
std::string_view WakeSizeOf(const UnitControl_Ship &ship)
{
	const Ref<O_ShipSpecStatus> &entry = FindIndex(Tables().ShipSpecStatusList, ship.m_SpecStatus->Index);
	const float beam = entry ? entry->Hull.Beam : 0;
	return beam < 15 ? "DD_ShipWake" : beam < 25 ? "CA_ShipWake" : "BB_ShipWake";
}

void LayOnWater(const EffectControl_Wake::Wake &wake)
{
	wake.wake->GetObject().SetPosition(Manager_Game::Instance()->WaterEffPos(wake.point->GetPosition()));
}

// Her wake fades in from a little ahead of her stern: a flooded ship's is broader than that, and would show its edge. It is
// only a little, since in a storm it lies on low decks. When the stern goes under, the wake runs on towards her middle, but no
// farther than it is long: that of a ship which has only just set off would be a thin streak over her deck.
void LeadToMiddle(const EffectControl_Wake::Wake &wake, const Object &body)
{
	constexpr float kAfloat = 0.03f, kUnder = 0.055f; // depths of the stern, by its distance from her middle
	constexpr float kLeast = 0.1f;                    // of that distance
	const Vec3 stern = wake.point->GetPosition(), ahead = Level(body.GetPosition() - stern);
	const float reach = glm::length(ahead);
	const float share = std::max(InverseLerp(kAfloat * reach, kUnder * reach, -stern.y), kLeast);
	wake.trail->lead = ahead * std::min(share, wake.trail->Length() / reach);
}

} // namespace

void EffectControl_Wake::Init(UnitControl_Ship &ship)
{
	m_ShipControl = &ship;
	const Obj size = Find(WakeSizeOf(ship));
	for(const Obj &other : GetObject().Children())
		if(other != size)
			Destroy(other);
	m_FrontWake = PlaceWakes(*size->Find("Front_Wake"), "Pos_WakeF");
	m_BackWake = PlaceWakes(*size->Find("Back_Wake"), "Pos_WakeB");
	GetObject().SetParent(nullptr);
	GetObject().SetActive(true);
}

std::vector<EffectControl_Wake::Wake> EffectControl_Wake::PlaceWakes(Object &first, std::string_view pointName) const
{
	std::vector<Wake> wakes;
	for(const Obj &point : m_ShipControl->m_UnitBody->Children())
		if(point->GetName() == pointName) {
			const Obj wake = wakes.empty() ? Obj(&first) : Clone(&first, first.GetParent());
			LayOnWater(wakes.emplace_back(point, wake->Get<CustomWake_v2>(), wake->Get<TrailRenderer>()));
		}
	first.SetActive(!wakes.empty());
	return wakes;
}

// Out of play she loses way slowly.
void EffectControl_Wake::FollowSpeed(UnitControl_Ship &driver)
{
	if(driver.m_SlotStatus == ShipSlotStatus::Play) {
		shipSpeed = driver.m_PredictionStatus->m_MoveSpeed;
		return;
	}
	shipSpeed = std::max(shipSpeed - FrameTime(), 0.f);
	GetObject().SetActive(driver.GetObject().IsActiveSelf());
}

// A ship in tow goes as fast as her tug, and her own screws stand still.
void EffectControl_Wake::OnStep()
{
	if(!m_ShipControl || !Manager_Game::Instance())
		return;
	const bool towed = m_ShipControl->TrailerCheck();
	UnitControl_Ship &driver = towed ? *m_ShipControl->m_Trailer : *m_ShipControl;
	FollowSpeed(driver);
	const bool underWay = shipSpeed != 0 && !m_ShipControl->DiveCheck();
	auto follow = [&](const Wake &wake) {
		LayOnWater(wake);
		wake.wake->wakeEnabled = underWay;
		wake.wake->DebuffEnabled = underWay && driver.m_DS_Flood.GetEndCheck(); // half strength, unless she is flooded
	};
	for(const Wake &wake : m_FrontWake)
		follow(wake);
	for(const Wake &wake : m_BackWake)
		if(towed)
			wake.wake->GetObject().SetActive(false);
		else {
			follow(wake);
			LeadToMiddle(wake, *m_ShipControl->m_UnitBody);
		}
}
