/*
 * Plays bursts at given places. Init sets up either the original hierarchy alone or a hundred
 * clones of it. Each Emit then takes an entry, places it and starts its burst, in that order, so
 * that the particles are born at the new place.
 */
#include "battle/effects/weapon_emit_control.h"

#include "battle/units/battle_space.h"

COMPONENT(WeaponEmitControl, m_Particle)

namespace {

constexpr int kLegacyCopies = 100;

} // namespace

WeaponEmitControl::ParticleStatus::ParticleStatus(Obj root) : m_Root(root), m_Particle(root) {}

void WeaponEmitControl::ParticleStatus::SetEmit()
{
	m_Particle.Burst();
	m_EndTime = GameTime() + m_Particle.Duration();
}

bool WeaponEmitControl::ParticleStatus::EndCheck() const { return m_EndTime < GameTime(); }

void WeaponEmitControl::Init(WeaponEffectType type)
{
	GetObject().SetActive(true);
	GetObject().SetParent(nullptr);
	m_Shared = type == WeaponEffectType::New;
	if(m_Shared)
		m_ParticleStatusLIst.emplace_back(m_Particle);
	else
		for(int copy = 0; copy < kLegacyCopies; copy++)
			m_ParticleStatusLIst.emplace_back(Clone(m_Particle, &GetObject()));
}

WeaponEmitControl::ParticleStatus &WeaponEmitControl::Take()
{
	// A shared entry is taken even while its last burst plays. In the pool the first idle copy
	// serves, and if none is idle the pool grows by one, which may move the entries and end
	// earlier references.
	for(ParticleStatus &status : m_ParticleStatusLIst)
		if(m_Shared || status.EndCheck())
			return status;
	return m_ParticleStatusLIst.emplace_back(Clone(m_Particle, &GetObject()));
}

void WeaponEmitControl::Emit(Vec3 emitPos)
{
	ParticleStatus &status = Take();
	status.m_Root->SetPosition(emitPos);
	status.SetEmit();
}

void WeaponEmitControl::Emit(Vec3 emitPos, Quat emitRot)
{
	ParticleStatus &status = Take();
	status.m_Root->SetPose(emitPos, emitRot);
	status.SetEmit();
}
