#pragma once
// Movements of named nodes over time, with calls at their moments. The same description
// serves clips (animation.h) and timelines (timeline.h):
//
//     <clips name="CraneUP" length="8" loop="true">
//         <tracks path="Arm" value="rotation" keys="0: 0 0 0; 4: -35 0 0; 8: 0 0 0"/>
//         <tracks path="Lamp" value="Light.intensity" keys="0: 1; 4: 3"/>
//         <tracks path="Sparks" value="active" keys="0: 0; 3: 1; 5: 0"/>
//         <calls time="3" call="SelfDeactivate.AudioStart"/>
//     </clips>

#include <memory>
#include <string>
#include <vector>

#include "engine/core/curve.h"
#include "engine/core/object.h"

namespace engine {

enum class MotionEase { Smooth, Linear, Step };

struct MotionTrack {
	std::string path;  // below the object that plays; "" itself
	std::string value; // position, rotation, scale, active, or a component's field of numbers
	std::string keys;  // "time: numbers; ..."
	MotionEase ease = MotionEase::Smooth;
};

struct MotionCall {
	float time = 0;
	std::string call; // as a button's: "Class.Method", "Class.Method(3)"
	std::string path; // the nearest such component at or above this node
};

struct MotionClip {
	std::string name;
	float length = 0; // 0: until the last key or call
	bool loop = false;
	std::vector<MotionTrack> tracks;
	std::vector<MotionCall> calls;
};

// A clip tied to the nodes that it moves. Nodes that are missing are passed over.
class Motion {
public:
	Motion() = default;
	Motion(const MotionClip &clip, Object &root);
	float Length() const { return m_Length; }
	void Apply(float time) const;
	// What lies after `from`, up to and including `to`, for as long as `run` keeps its value: whoever plays the
	// clip counts it up when a call stops it or starts it anew.
	void CallBetween(float from, float to, const int &run) const;

private:
	struct Track {
		Handle<Object> object;
		Handle<Component> component;
		enum What { Position, Rotation, Scale, Active, Field } what;
		const engine::Field *field = nullptr;
		int count = 0; // numbers of the value
		bool flag = false;
		MotionEase ease;
		std::vector<Curve> curves; // one a number
	};
	struct Call {
		float time;
		std::string call;
		Handle<Object> object;
	};
	void Bind(const MotionTrack &description, Object &root);

	std::vector<Track> m_Tracks;
	std::vector<Call> m_Calls;
	float m_Length = 0;
};

} // namespace engine
