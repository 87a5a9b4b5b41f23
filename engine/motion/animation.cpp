/*
 * Plays one clip at a time on an object's nodes and lets a small state machine choose which.
 * Animation binds a clip to its nodes on first use, then moves its time forward or back each step,
 * applies the pose and makes the calls passed on the way. Animator walks its list of steps and
 * enters states, which set the clip's speed and play it. A run counter tells a step under way that
 * a handler has started something else.
 */
#include "engine/motion/animation.h"

#include "engine/core/world.h"

RECORD(engine::MachineState, name, clip, speed)
RECORD(engine::MachineStep, from, to, parameter, value)

namespace engine {

COMPONENT(Animation, clips, play)
COMPONENT(Animator, states, steps)

namespace {
const std::string kNone;
}

int Animation::Find(std::string_view clip) const
{
	for(size_t i = 0; i < clips.size(); i++)
		if(clips[i].name == clip || clip.empty())
			return int(i);
	return -1;
}

// Nodes are looked up when a clip is first asked for.
Animation::State &Animation::Take(int clip) const
{
	// Keeps one state beside each clip, so a clip added later gets its own.
	m_States.resize(clips.size());
	State &state = m_States[size_t(clip)];
	if(!state.bound) {
		state.motion = Motion(clips[size_t(clip)], GetObject());
		state.bound = true;
	}
	return state;
}

void Animation::Play(std::string_view clip)
{
	// Counted even for an unknown name, which stops whatever was playing.
	m_Run++;
	m_Current = Find(clip);
	if(m_Current < 0)
		return;
	State &state = Take(m_Current);
	// A clip that runs back begins at its end.
	m_Time = state.speed < 0 ? state.motion.Length() : 0;
	state.motion.Apply(m_Time);
}

void Animation::SetSpeed(std::string_view clip, float speed)
{
	if(int index = Find(clip); index >= 0)
		Take(index).speed = speed;
}

float Animation::GetLength(std::string_view clip) const
{
	int index = Find(clip);
	return index < 0 ? 0 : Take(index).motion.Length();
}

void Animation::OnEnabled()
{
	if(!play.empty())
		Play(play);
}

void Animation::OnStep()
{
	if(m_Current < 0)
		return;
	const Motion &motion = Take(m_Current).motion;
	const int run = m_Run;
	bool loop = clips[size_t(m_Current)].loop;
	float length = motion.Length(), before = m_Time, now = before + World::Get().Clock.Delta() * Take(m_Current).speed;
	if(length <= 0 || now == before)
		return;
	bool ends = !loop && (now >= length || now <= 0);
	m_Time = loop ? Repeat(now, length) : std::clamp(now, 0.f, length);
	motion.Apply(m_Time);
	// Cleared before the calls, so that a handler may start another clip without its choice being
	// overwritten.
	if(ends)
		m_Current = -1;
	// Running back makes no calls. The -1 lets in those at time 0, as the range leaves out its
	// start.
	if(now > before && m_Run == run)
		motion.CallBetween(before > 0 ? before : -1, std::min(now, length), m_Run);
	// After a wrap the start is called too: with length 8, going from 7.9 to 8.1 covers 7.9 to 8,
	// then 0 to 0.1.
	if(loop && now >= length && m_Run == run)
		motion.CallBetween(-1, m_Time, m_Run);
}

// --- Animator

void Animator::SetInteger(std::string_view parameter, int value)
{
	for(auto &[name, old] : m_Parameters)
		if(name == parameter) {
			old = value;
			return;
		}
	m_Parameters.emplace_back(parameter, value);
}

int Animator::GetInteger(std::string_view parameter) const
{
	for(const auto &[name, value] : m_Parameters)
		if(name == parameter)
			return value;
	return 0;
}

const std::string &Animator::GetState() const { return m_State < 0 ? kNone : states[size_t(m_State)].name; }

void Animator::Enter(std::string_view name)
{
	for(size_t i = 0; i < states.size(); i++)
		if(states[i].name == name) {
			m_State = int(i);
			if(Handle<Animation> animation = Get<Animation>()) {
				// The speed comes first, because Play picks the starting end by its sign.
				animation->SetSpeed(states[i].clip, states[i].speed);
				animation->Play(states[i].clip);
			}
			return;
		}
}

// Begins anew whenever the object appears.
void Animator::OnEnabled() { m_State = -1; }

void Animator::OnStep()
{
	if(m_State < 0 && !states.empty()) {
		for(Handle<MachineBehaviour> &behaviour : GetObject().GetAll<MachineBehaviour>())
			behaviour->OnMachineEntered(*this);
		Enter(states[0].name);
	}
	Handle<Animation> animation = Get<Animation>();
	for(const MachineStep &step : steps) {
		// A step into the current state is passed over, or it would restart its clip every frame
		// while the parameter holds.
		if(step.to == GetState() || (!step.from.empty() && step.from != GetState()))
			continue;
		bool due = step.parameter.empty() ? animation && !animation->IsPlaying() : GetInteger(step.parameter) == step.value;
		if(due) {
			Enter(step.to);
			return;
		}
	}
}

} // namespace engine
