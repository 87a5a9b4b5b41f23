#pragma once
// Plays clips on the nodes below an object, each with a speed of its own, and chooses among
// them by a small state machine where there is one.

#include "engine/motion/clip.h"

namespace engine {

class Animation : public Component {
public:
	std::vector<MotionClip> clips;
	std::string play; // begins when the object appears; "" none

	void Play(std::string_view clip = ""); // the first one
	bool IsPlaying() const { return m_Current >= 0; }
	float GetTime() const { return m_Time; }

	// By a clip's name; 1 is its own speed, and a negative one runs back.
	void SetSpeed(std::string_view clip, float speed);
	float GetLength(std::string_view clip) const; // 0 for a name that nobody has

	void OnEnabled() override;
	void OnStep() override;

private:
	struct State {
		Motion motion;
		float speed = 1;
		bool bound = false;
	};
	int Find(std::string_view clip) const;
	State &Take(int clip) const;

	mutable std::vector<State> m_States; // beside clips
	int m_Current = -1;
	int m_Run = 0; // counts starts
	float m_Time = 0;
};

// --- The state machine.

struct MachineState {
	std::string name;
	std::string clip; // of the Animation on the same object
	float speed = 1;
};

struct MachineStep {
	std::string from; // "" from any state
	std::string to;
	std::string parameter; // "" when the clip has ended
	int value = 1;
};

class Animator;

// Told when a state machine on its object begins to run.
class MachineBehaviour : public Component {
public:
	virtual void OnMachineEntered(Animator &animator) = 0;
};

class Animator : public Component {
public:
	std::vector<MachineState> states; // the first is where it begins
	std::vector<MachineStep> steps;

	void SetInteger(std::string_view parameter, int value);
	int GetInteger(std::string_view parameter) const;
	const std::string &GetState() const;

	void OnEnabled() override;
	void OnStep() override;

private:
	void Enter(std::string_view state);
	std::vector<std::pair<std::string, int>> m_Parameters;
	int m_State = -1;
};

} // namespace engine
