#pragma once
// Shows how a unit is, around her hull: range rings, tow lines, sonar, flooding, fire, broken
// mounts and her end. It sits on her child "Condition" and follows her records by itself.
#include "battle/effects/particle_group.h"
#include "core/records/enums.h"

namespace engine {
class LineRenderer;
class SoundSource;
} // namespace engine
class UnitControl_Ship;

class EffectControl_Condition : public Component {
public:
	void Init(UnitControl_Ship &shipControl);
	void OnStep() override;
	void AllStop(bool forced);

	float m_Sonar_Interval = 10;

private:
	// Something that is seen and heard for as long as it lasts.
	struct Trouble {
		void Set(bool lasting);

		ParticleGroup effect;
		Handle<SoundSource> sound;
	};
	struct Mount {
		int moduleNum;
		ParticleGroup effect;
	};

	Obj KeepOnly(std::string_view chosen, std::initializer_list<std::string_view> choices);
	void SetUpMounts(ModuleType type, Obj effect);
	Handle<SoundSource> TakeLoop(std::string_view index);

	void SetCondition();
	void ShowSonar();
	void ShowAlarmRing();
	void ShowRangeRings();
	void ShowTowLines();
	void ShowBreakdowns();
	void StopLivingEffects();

	Handle<UnitControl_Ship> m_ShipControl;
	ParticleGroup m_Destroy_Eff, m_Sonar_Eff;
	float m_Sonar_Time = 0;
	Obj m_AreaAlarm, m_WeaponRange, m_AiRange;
	std::vector<Handle<LineRenderer>> m_TrailerLink;
	Trouble m_Debuff_Flood, m_Debuff_Fire, m_Debuff_Break;
	std::vector<Mount> m_Mounts;
	bool m_IsSinked = false, m_IsInit = false, isAllStop = false;
};
