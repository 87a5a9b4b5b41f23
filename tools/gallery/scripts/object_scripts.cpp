/*
 * Turns, scales, copies and shows objects by small scripts that mostly work alone. Two of them
 * depend on each other: AutoStretchSprite only stores a scale, and AdjustScale reads it once, at
 * its first run, and puts it on its own object. CustomScaler runs two courses, size and opacity,
 * on one shared delay. Effect_Capture first gathers the points of a new body and then, from the
 * next step on, keeps wakes and smoke at them.
 */
#include "tools/gallery/scripts/object_scripts.h"

#include "battle/effects/effect_control_smoke.h"
#include "battle/units/battle_space.h"
#include "engine/draw/camera.h"
#include "engine/sound/source.h"
#include "engine/ui/graphic.h"

COMPONENT(RotateProp)
COMPONENT(RotateXYZ, xSpeed, ySpeed, zSpeed)
COMPONENT(SelfDeactivate)
HANDLERS(SelfDeactivate, OffCut, OnCut, AudioStart)
COMPONENT(RandomAnim, m_parameterName, m_stateIDArray)
COMPONENT(AutoStretchSprite, openingCam, KeepAspectRatio, ExecuteOnUpdate)
COMPONENT(AdjustScale, referSize)
COMPONENT(CustomScaler, delay, scale, alpha, startScale, targetScale, scaleDuration, startAlpha, targetAlpha, alphaDuration)
COMPONENT(CustomNewObjectPooler, pooledObject, pooledAmount, willGrow)
COMPONENT(Effect_Capture, m_ShipBody, m_Effect_WakeF, m_Effect_WakeB, m_Effect_WakeTrailF, m_Effect_WakeTrailB,
          m_Effect_WakeTrailSide, m_Effect_Smoke)

namespace {

float SmoothStep(float from, float to, float time, float duration)
{
	const float share = time < duration ? time / duration : 1;
	return Lerp(from, to, share * share * (3 - 2 * share));
}

} // namespace

void RotateProp::OnStep() { GetObject().Rotate({0, 0, 45}); }

void RotateXYZ::OnStep()
{
	for(Vec3 turn : {Vec3(xSpeed, 0, 0), Vec3(0, ySpeed, 0), Vec3(0, 0, zSpeed)})
		if(turn != kZero)
			GetObject().Rotate(turn);
}

void SelfDeactivate::OffCut() { GetObject().SetActive(false); }
void SelfDeactivate::OnCut() { GetObject().SetActive(true); }
void SelfDeactivate::AudioStart() { Get<SoundSource>()->Play(); }

void RandomAnim::OnMachineEntered(Animator &animator)
{
	const int choices = int(m_stateIDArray.size());
	// An empty list sets the parameter to 0.
	animator.SetInteger(m_parameterName, choices > 0 ? m_stateIDArray[size_t(EffectRandom().Range(0, choices))] : 0);
}

// --- Scaling

void AutoStretchSprite::OnCreated() { Resize(KeepAspectRatio); }

void AutoStretchSprite::OnPhysicsStep()
{
	if(ExecuteOnUpdate)
		Resize(KeepAspectRatio);
}

void AutoStretchSprite::Resize(bool keepAspect)
{
	// The scale goes back to one even when there is nothing to measure. The fitted scale is left
	// in adjust and not put on this object.
	GetObject().SetLocalScale(kOne);
	const Handle<SpriteRenderer> picture = Get<SpriteRenderer>();
	if(!picture || picture->sprite.empty() || !openingCam)
		return;
	const Vec2 size = picture->size;
	// An orthographic size is half the height of the view: 5 with an aspect of 1.6 gives 10 by 16.
	const float height = 2 * openingCam->orthographicSize, width = height * openingCam->GetAspect();
	float fit = width / size.x;
	if(keepAspect && fit <= height / size.y)
		fit = (size.x / size.y) * (height / size.y);
	adjust = {fit, fit, 1};
	isReady = true;
}

void AdjustScale::OnFirstRun()
{
	if(const Handle<AutoStretchSprite> fitted = referSize->Get<AutoStretchSprite>(); fitted->isReady)
		GetObject().SetLocalScale(fitted->adjust);
}

void CustomScaler::OnEnabled()
{
	// The start values are set at once, so that the image does not show its own size or opacity
	// while the delay runs.
	if(scale)
		GetObject().SetLocalScale(Vec3(startScale));
	if(alpha)
		SetAlpha(startAlpha);
}

void CustomScaler::OnStep()
{
	if(scale && Advance(m_Scaling, scaleDuration))
		GetObject().SetLocalScale(Vec3(SmoothStep(startScale, targetScale, m_Scaling.time, scaleDuration)));
	if(alpha && Advance(m_Fading, alphaDuration))
		SetAlpha(SmoothStep(startAlpha, targetAlpha, m_Fading.time, alphaDuration));
}

bool CustomScaler::Advance(Course &course, float duration)
{
	if(delay > 0) {
		delay -= FrameTime();
		return false;
	}
	if(course.ended)
		return false;
	// The step that reaches the end still returns true, so that the caller sets the exact target
	// once more before the course rests.
	course.time += FrameTime();
	course.ended = course.time >= duration;
	return true;
}

void CustomScaler::SetAlpha(float opacity)
{
	const Handle<Image> image = Get<Image>();
	image->SetColor(image->GetColor().WithAlpha(opacity));
}

// --- Copies

void CustomNewObjectPooler::OnFirstRun()
{
	for(int copy = 0; copy < pooledAmount; copy++)
		pooledObjects.emplace_back(Clone(pooledObject))->SetActive(false);
}

// The caller has to switch the copy on: until then the next call returns the same one. A copy made
// here because all were in use is not hidden first, unlike those of the first run.
Obj CustomNewObjectPooler::GetPooledObject()
{
	for(const Obj &copy : pooledObjects)
		if(copy && !copy->IsActive())
			return copy;
	return willGrow ? pooledObjects.emplace_back(Clone(pooledObject)) : Obj();
}

void Effect_Capture::OnStep()
{
	// A new body is only taken in this step; its effects are placed from the next one. Without a
	// body this runs at every step and leaves no smoke behind.
	if(!m_ShipBody || m_ShipBody != m_ShipBody_Setting)
		return TakeBody();
	PlaceWakes();
	for(size_t funnel = 0; funnel < m_Smoke_Point.size(); funnel++)
		m_Effect_SmokeList[funnel]->SetPose(m_Smoke_Point[funnel]->GetPosition(), m_Smoke_Point[funnel]->GetRotation());
}

void Effect_Capture::TakeBody()
{
	for(const Obj &smoke : m_Effect_SmokeList)
		Destroy(smoke);
	// Both lists are cleared and filled together, because OnStep pairs smoke and funnel by index.
	m_Effect_SmokeList.clear();
	m_Smoke_Point.clear();
	m_ShipBody_Setting = m_ShipBody;
	if(!m_ShipBody)
		return;
	m_Wake_PointF = m_ShipBody->Find("Pos_WakeF");
	m_Wake_PointB = m_ShipBody->Find("Pos_WakeB");
	// The template is on only while it is copied; after that the copies alone make the smoke.
	m_Effect_Smoke->SetActive(true);
	for(const Obj &point : m_ShipBody->Children())
		if(FunnelStrength(point->GetName()) > 0) {
			m_Smoke_Point.push_back(point);
			m_Effect_SmokeList.push_back(Clone(m_Effect_Smoke, point->GetPosition(), point->GetRotation()));
		}
	m_Effect_Smoke->SetActive(false);
}

void Effect_Capture::PlaceWakes() const
{
	auto place = [](const Obj &wake, Vec3 position, Vec3 forward) {
		if(wake)
			wake->SetPose(Level(position) + kUp * 0.01f, LookRotation(forward));
	};
	// The body needs both Pos_WakeF and Pos_WakeB, while each wake may be missing.
	const Object &bow = *m_Wake_PointF, &stern = *m_Wake_PointB;
	place(m_Effect_WakeF, bow.GetPosition(), -bow.Right());
	place(m_Effect_WakeTrailF, bow.GetPosition(), bow.Forward());
	place(m_Effect_WakeB, stern.GetPosition(), stern.Forward());
	place(m_Effect_WakeTrailB, stern.GetPosition(), stern.Forward());
	// The side trail lies midway between the two points and looks from bow to stern.
	place(m_Effect_WakeTrailSide, (bow.GetPosition() + stern.GetPosition()) / 2.f,
	      Level(stern.GetPosition() - bow.GetPosition()));
}
