#pragma once
// Small scripts that turn, scale, copy, show and hide the objects that carry them.
#include "core/game.h"
#include "engine/motion/animation.h"

namespace engine {
class Camera;
}

// A propeller. Like RotateXYZ it turns by the frame, whatever that took.
class RotateProp : public Component {
public:
	void OnStep() override;
};

class RotateXYZ : public Component {
public:
	void OnStep() override;

	float xSpeed = 0, ySpeed = 0, zSpeed = 0; // degrees a frame
};

// For the calls of clips and timelines.
class SelfDeactivate : public Component {
public:
	void OffCut();
	void OnCut();
	void AudioStart();
};

// Has the state machine beside it begin with one of several motions.
class RandomAnim : public MachineBehaviour {
public:
	void OnMachineEntered(Animator &animator) override;

	std::string m_parameterName = "SunkAnimID";
	std::vector<int> m_stateIDArray{0, 1, 2};
};

// Works out the scale at which its sprite covers the view of an orthographic camera.
class AutoStretchSprite : public Component {
public:
	void OnCreated() override;
	void OnPhysicsStep() override;
	void Resize(bool keepAspect);

	Handle<Camera> openingCam;
	bool KeepAspectRatio = true;
	bool ExecuteOnUpdate = true;
	Vec3 adjust{1};
	bool isReady = false;
};

// Takes that scale, if it is known at the start.
class AdjustScale : public Component {
public:
	void OnFirstRun() override;

	Obj referSize;
};

// An image makes its entrance: after a delay it grows, or fades in, or both. With both, the delay runs down twice as fast.
class CustomScaler : public Component {
public:
	void OnEnabled() override;
	void OnStep() override;

	float delay = 0;
	bool scale = false, alpha = false;
	float startScale = 1, targetScale = 2, scaleDuration = 1;
	float startAlpha = 0, targetAlpha = 1, alphaDuration = 1;

private:
	struct Course {
		float time = 0;
		bool ended = false;
	};
	// False while it waits, and once it has ended.
	bool Advance(Course &course, float duration);
	void SetAlpha(float opacity);

	Course m_Scaling, m_Fading;
};

// Keeps hidden copies of an object ready.
class CustomNewObjectPooler : public Component {
public:
	static inline Handle<CustomNewObjectPooler> current; // the one created last

	void OnCreated() override { current = this; }
	void OnFirstRun() override;
	// One that is not in use; none when all are and the pool may not grow.
	Obj GetPooledObject();

	Obj pooledObject;
	int pooledAmount = 20;
	bool willGrow = true;

private:
	std::vector<Obj> pooledObjects;
};

// Dresses a ship's body with smoke and wakes where there is no battle: for pictures and films.
class Effect_Capture : public Component {
public:
	void OnStep() override;

	Obj m_ShipBody;
	Obj m_Effect_WakeF, m_Effect_WakeB, m_Effect_WakeTrailF, m_Effect_WakeTrailB, m_Effect_WakeTrailSide; // each optional
	Obj m_Effect_Smoke;
	std::vector<Obj> m_Effect_SmokeList; // a copy for each funnel

private:
	void TakeBody();
	void PlaceWakes() const;

	Obj m_ShipBody_Setting;
	Obj m_Wake_PointF, m_Wake_PointB;
	std::vector<Obj> m_Smoke_Point;
};
