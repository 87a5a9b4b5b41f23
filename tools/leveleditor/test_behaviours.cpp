// Small behaviours that developers put on the objects of a scene of their own, to try out turns, bursts, the mixer's
// moods and motion. The scene "GalleryBehaviours" shows all five.

#include "battle/effects/particle_group.h"
#include "engine/effects/particles.h"
#include "engine/effects/ribbon.h"
#include "engine/input/input.h"
#include "engine/physics/queries.h"
#include "engine/sound/mixer.h"
#include "engine/sound/source.h"

// Shows what a turn in the world and a local one come to, and sets off three effects every second.
class AAA_RotTest : public Component {
public:
	Vec3 Rot{0}, LocalRot{0};
	Obj MainOBJ, LocalOBJ, ResultOBJ;
	Obj m_OriginEff, m_RotEff, m_CalEff;
	bool m_LegacyCheck = true; // the third effect keeps its start rotation
	bool resultType = true;    // the result is the local turn alone

	void OnCreated() override
	{
		m_Effects = {ParticleGroup(m_OriginEff), ParticleGroup(m_RotEff), ParticleGroup(m_CalEff)};
		if(!m_LegacyCheck)
			for(const Handle<ParticleSystem> &system : m_CalEff->GetAllBelow<ParticleSystem>())
				system->rotation = Vec2(0);
		StartRoutine(Emit());
	}
	void OnStep() override
	{
		MainOBJ->SetEuler(Rot);
		LocalOBJ->SetLocalEuler(LocalRot);
		ResultOBJ->SetEuler(resultType ? LocalRot : EulerAngles(Euler(Rot) * Euler(LocalRot)));
	}

private:
	Routine Emit()
	{
		while(true) {
			co_await Seconds(1);
			for(ParticleGroup &effect : m_Effects)
				effect.Burst();
		}
	}

	std::vector<ParticleGroup> m_Effects;
};
COMPONENT(AAA_RotTest, Rot, LocalRot, MainOBJ, LocalOBJ, ResultOBJ, m_OriginEff, m_RotEff, m_CalEff, m_LegacyCheck, resultType)

// The mouse's buttons choose between two of a mixer's snapshots; the space key plays sounds from anywhere ahead.
class AAA_MixerTest : public Component {
public:
	std::string mixer, shotA, shotB;
	float speedA = 5, speedB = 10; // seconds
	std::vector<Handle<SoundSource>> audioSource;

	void OnStep() override
	{
		constexpr float kFarthest = 100;
		if(input::MouseDown(0))
			Mixer::Find(mixer)->TransitionTo(shotA, speedA);
		if(input::MouseDown(1))
			Mixer::Find(mixer)->TransitionTo(shotB, speedB);
		if(!input::KeyDown(Key::Space))
			return;
		for(const Handle<SoundSource> &source : audioSource) {
			source->GetObject().SetPosition(kForward * EffectRandom().Range(0.f, kFarthest));
			source->Play();
		}
	}
};
COMPONENT(AAA_MixerTest, mixer, shotA, shotB, speedA, speedB, audioSource)

// Circles the world's origin and keeps to the ground, where there is any.
class SimpleMove : public Component {
public:
	float AngularSpeed = 1; // degrees a second

	void OnStep() override
	{
		Object &self = GetObject();
		self.RotateAround(kZero, kUp, AngularSpeed * World::Get().Clock.Delta());
		if(const RayHit ground = Raycast(self.GetPosition() + kUp, -kUp))
			self.SetPosition(ground.point);
	}
};
COMPONENT(SimpleMove, AngularSpeed)

// Flies in the direction from one point to another until it is down at the sea.
class Test : public Component {
public:
	float m_Speed = 10;
	Vec3 m_ShootPoint{0}, m_TargetPoint{0};

	void OnCreated() override { m_Direction = Normalise(m_TargetPoint - m_ShootPoint); }
	void OnStep() override
	{
		Object &self = GetObject();
		const Vec3 step = m_Direction * m_Speed * World::Get().Clock.Delta();
		if(self.GetPosition().y > 0 && step != kZero)
			self.SetPose(self.GetPosition() + step, LookRotation(step));
	}

private:
	Vec3 m_Direction{0};
};
COMPONENT(Test, m_Speed, m_ShootPoint, m_TargetPoint)

// Draws its object's forward and up axes in white, and the side axis that follows from them in yellow.
class TestCross : public Component {
public:
	void OnCreated() override
	{
		constexpr Color kYellow{1, 0.92f, 0.016f, 1};
		AddRay("Forward", kForward, {});
		AddRay("Up", kUp, {});
		AddRay("Side", glm::cross(kForward, -kUp), kYellow);
	}

private:
	void AddRay(const char *name, Vec3 direction, Color color) const
	{
		LineRenderer &ray = *NewObject(name, &GetObject())->Add<LineRenderer>();
		ray.SetSharedMaterial(Material::Find("Sprite"));
		ray.worldSpace = false;
		ray.points = {kZero, direction};
		ray.startWidth = ray.endWidth = 0.04f;
		ray.startColor = ray.endColor = color;
	}
};
COMPONENT(TestCross)
