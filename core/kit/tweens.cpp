/*
 * Moves and turns the component's own object, with a routine for each motion. TweenMove slides
 * between two points and can be stopped at once or after a time with a fade; m_isPlay keeps it to
 * one run at a time. TweenLotation turns in steps. TweenControl adds up a list of offsets and
 * turns each frame, on top of the position and rotation that the object had when the routine
 * began.
 */
#include "core/kit/tweens.h"

#include "core/kit/singleton.h"
#include "engine/ui/canvas.h"

class Manager_UI;

COMPONENT(TweenMove, m_Start, m_End, m_Time, m_Curve, isAwake, isAnchorPos, m_isReverse, PingPong, Loop)
COMPONENT(TweenLotation, isAwakePlay)
RECORD_ENUM(TweenControl::TweenPlayType, PosAxisX, PosAxisY, PosAxisZ, RotAxisX, RotAxisY, RotAxisZ)
RECORD_ENUM(TweenControl::TweenPlayMode, Once, Loop, PingPong)
RECORD(TweenControl::ValueControl, use, playType, from, to, delay, time, playMode, curve)
COMPONENT(TweenControl, TweenControls)

namespace {

constexpr float kThere = 0.001f; // closer than this is arrived
constexpr float kFadeOut = 0.15f;

} // namespace

// --- TweenMove

void TweenMove::OnEnabled()
{
	if(isAwake)
		TweenMoveStart();
}

void TweenMove::OnDisabled() { TweenMoveStop(); }

void TweenMove::TweenMoveStart()
{
	if(!m_isPlay && GetObject().IsActive())
		Tween = StartRoutine(Move(m_Start, m_End, m_Time));
}

void TweenMove::TweenMoveStop()
{
	StopRoutine(Tween);
	// The stopped routine does not reach its own reset, and without this TweenMoveStart would
	// refuse to start.
	m_isPlay = false;
}

void TweenMove::TweenMoveStop(float Timer) { StartRoutine(StopAfter(Timer)); }

Routine TweenMove::StopAfter(float seconds)
{
	co_await Seconds(seconds);
	TweenMoveStop();
	// Without a Manager_UI the move stops, but the object is neither faded nor switched off.
	if(!Orvendale::Singleton<Manager_UI>::Instance())
		co_return;
	if(Handle<CanvasGroup> group = Get<CanvasGroup>())
		for(float rest = kFadeOut; rest > 0;) {
			group->SetAlpha(rest / kFadeOut);
			co_await NextFrame();
			rest -= World::Get().Clock.RealDelta();
		}
	GetObject().SetActive(false);
}

void TweenMove::Place(Vec3 point)
{
	if(LayoutRect *layout = GetObject().Layout(); layout && isAnchorPos)
		layout->SetAnchoredPosition({point.x, point.y});
	else
		GetObject().SetLocalPosition(point);
}

Routine TweenMove::Move(Vec3 start, Vec3 end, float time)
{
	bool isLoop = Loop, isPingPong = PingPong;
	float timer = m_isReverse ? 1 : 0;
	Vec3 current = start;
	m_isPlay = true;
	// Each way gets half: an m_Time of 2 gives 1 second there and 1 back.
	if(isPingPong)
		time /= 2;
	Place(start);
	for(;;) {
		float step = time > 0 ? World::Get().Clock.RealDelta() / time : 1;
		timer = Clamp01(timer + (m_isReverse ? -step : step));
		current = start + (end - start) * m_Curve.Evaluate(timer);
		Place(current);
		co_await NextFrame();
		// Arrival is judged by distance, not by the timer, so the curve has to end at 1, and at 0
		// for the way back.
		if(glm::distance(current, m_isReverse ? start : end) >= kThere)
			continue;

		// isLoop is set here so that the break below is passed; the next arrival restores both
		// flags, and a run without Loop then ends.
		if(isPingPong) { // the way back always follows
			isPingPong = false;
			isLoop = m_isReverse = true;
			timer = 1;
			Place(end);
		} else if(isLoop) {
			isPingPong = PingPong;
			isLoop = Loop;
			m_isReverse = false;
			timer = 0;
			Place(start);
		}
		co_await NextFrame();
		if(!isLoop)
			break;
	}
	m_isPlay = false;
}

// --- TweenLotation

void TweenLotation::OnFirstRun() { TweenLotationStart(); }

void TweenLotation::OnEnabled()
{
	if(isAwakePlay)
		TweenLotationStart();
}

void TweenLotation::TweenLotationStart() { StartRoutine(Turn()); }

Routine TweenLotation::Turn()
{
	for(;;) {
		GetObject().SetLocalEuler(GetObject().GetLocalEuler() + Vec3(0, 0, 30));
		co_await Seconds(0.1);
	}
}

// --- TweenControl

void TweenControl::OnCreated() { StartRoutine(Play()); }

Routine TweenControl::Play()
{
	struct Pass {
		float start; // on the game's clock
		float clock = 0;
		float direction = 1;
	};
	Object &object = GetObject();
	const Vec3 originPosition = object.GetLocalPosition();
	const Quat originRotation = object.GetLocalRotation();
	std::vector<Pass> passes;
	for(const ValueControl &control : TweenControls)
		passes.push_back({World::Get().Clock.Time() + control.delay});

	for(;; co_await NextFrame()) {
		const Clock &clock = World::Get().Clock;
		Vec3 position = originPosition;
		Quat rotation = originRotation;
		for(size_t i = 0; i < passes.size() && i < TweenControls.size(); ++i) {
			const ValueControl &control = TweenControls[i];
			Pass &pass = passes[i];
			if(!control.use || clock.Time() < pass.start)
				continue;
			float blend = control.time > 0 ? control.curve.Evaluate(pass.clock / control.time) : control.curve.Evaluate(1);
			float value = control.from + (control.to - control.from) * Clamp01(blend);
			// Relies on the order X, Y, Z for positions, then for rotations: RotAxisY is 4, and 4
			// % 3 = 1.
			int axis = int(control.playType) % 3;
			if(control.playType < TweenPlayType::RotAxisX)
				position[axis] += value;
			else
				rotation = rotation * AngleAxis(value, axis == 0 ? kRight : axis == 1 ? kUp : kForward);

			if(control.playMode == TweenPlayMode::Loop && pass.clock >= control.time)
				pass.clock = 0;
			else if(control.playMode == TweenPlayMode::PingPong && (pass.clock == 0 || pass.clock >= control.time))
				pass.direction = pass.clock == 0 ? 1 : -1;
			// The clamp makes the clock land exactly on 0 or on time, which PingPong tests for;
			// with Once it stays at the end and holds the value.
			pass.clock = std::clamp(pass.clock + clock.Delta() * pass.direction, 0.f, std::max(control.time, 0.f));
		}
		// Written every frame from the stored origin, so position changes made elsewhere do not
		// last.
		object.SetLocalPosition(position);
		object.SetLocalRotation(rotation);
	}
}
