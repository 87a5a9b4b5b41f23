#pragma once
// A staged scene: nodes, cameras and lights move, things appear, operations are called by
// name. Whoever stages it hears when it starts and when it stops, whether it reached its end
// or was stopped; a stop request reports before it returns.

#include <functional>

#include "engine/motion/clip.h"

namespace engine {

class Timeline : public Component {
public:
	using Report = std::function<void(Timeline &timeline)>;

	MotionClip clip; // its tracks and calls; `loop` starts it over without a report
	bool playOnStart = false;
	bool realTime = false; // runs on while the game is paused or slowed

	// From its beginning; one that plays goes on and reports nothing.
	void Play();
	void Stop();
	bool IsPlaying() const { return m_Playing; }
	float GetTime() const { return m_Time; }

	// Reports end with the component that listens.
	void OnPlayed(const Component *listener, Report report) { m_Played.push_back({listener, std::move(report)}); }
	void OnStopped(const Component *listener, Report report) { m_Stopped.push_back({listener, std::move(report)}); }

	void OnAttached() override;
	void OnEnabled() override;
	void OnDisabled() override;
	void OnStep() override;

private:
	struct Listening {
		Listening(const Component *owner, Report call) : component(const_cast<Component *>(owner)), report(std::move(call)) {}
		Handle<Component> component;
		Report report;
	};
	void Tell(const std::vector<Listening> &listeners);

	Motion m_Motion;
	bool m_Playing = false;
	int m_Run = 0; // counts starts and stops
	float m_Time = 0;
	std::vector<Listening> m_Played, m_Stopped;
};

} // namespace engine
