#pragma once
// Shows one kind of burst, a muzzle flash or a splash, wherever it is asked to. In the mode New one
// hierarchy of particles serves all of them, since particles stay where they were born; Legacy
// keeps a pool of copies.
#include "battle/effects/particle_group.h"
#include "core/records/enums.h"

class WeaponEmitControl : public Component {
public:
	struct ParticleStatus {
		explicit ParticleStatus(Obj root);
		void SetEmit();
		bool EndCheck() const; // its last burst has played out

		Obj m_Root;
		ParticleGroup m_Particle;
		float m_EndTime = 0;
	};

	void Init(WeaponEffectType type);
	void Emit(Vec3 emitPos);
	void Emit(Vec3 emitPos, Quat emitRot);

	Obj m_Particle;
	std::vector<ParticleStatus> m_ParticleStatusLIst;

private:
	ParticleStatus &Take();

	bool m_Shared = true;
};
