/*
 * Turns a written description of movements into tracks and calls bound to live nodes, and plays
 * them at a given time. The constructor finds each node and field once, splits the keys into one
 * curve for each number, and sorts the calls by time. Apply then writes the values for a moment,
 * and CallBetween makes the calls within a span. Time itself is kept by the player, which also
 * owns the run counter that ends a round of calls early.
 */
#include "engine/motion/clip.h"

#include "engine/core/log.h"
#include "engine/data/parse.h"
#include "engine/ui/listeners.h"

RECORD_ENUM(engine::MotionEase, Smooth, Linear, Step)
RECORD(engine::MotionTrack, path, value, keys, ease)
RECORD(engine::MotionCall, time, call, path)
RECORD(engine::MotionClip, name, length, loop, tracks, calls)

namespace engine {

namespace {

constexpr int kMostNumbers = 4;

// Zero marks a kind that cannot be moved; Bind turns such a field away. The rest must fit in
// kMostNumbers.
int NumbersIn(ValueKind kind)
{
	switch(kind) {
	case ValueKind::Bool:
	case ValueKind::Float:
		return 1;
	case ValueKind::Vector2:
		return 2;
	case ValueKind::Vector3:
		return 3;
	case ValueKind::Colour:
		return 4;
	default:
		return 0;
	}
}

// Through the keys without a corner, and without swinging beyond them.
void Smooth(std::vector<CurveKey> &keys)
{
	for(size_t i = 1; i + 1 < keys.size(); i++) {
		const CurveKey &before = keys[i - 1], &after = keys[i + 1];
		// The lower limit on the time keeps two keys at one moment from dividing by zero.
		float in = (keys[i].Value - before.Value) / std::max(keys[i].Time - before.Time, 1e-6f);
		float out = (after.Value - keys[i].Value) / std::max(after.Time - keys[i].Time, 1e-6f);
		// A peak is flat; elsewhere the gentler side decides.
		keys[i].In = keys[i].Out = in * out <= 0 ? 0 : 2 * in * out / (in + out);
	}
}

} // namespace

Motion::Motion(const MotionClip &clip, Object &root) : m_Length(clip.length)
{
	for(const MotionTrack &track : clip.tracks)
		Bind(track, root);
	// One curve is enough to ask, since all curves of a track take their times from the same keys.
	if(clip.length <= 0)
		for(const Track &track : m_Tracks)
			m_Length = std::max(m_Length, track.curves[0].Length());
	// A call whose node is not found stays in the list and still counts towards the length;
	// CallBetween passes over it.
	for(const MotionCall &call : clip.calls)
		m_Calls.push_back({call.time, call.call, call.path.empty() ? Obj(&root) : root.Find(call.path)});
	// Stable, so calls at the same moment keep their written order.
	std::stable_sort(m_Calls.begin(), m_Calls.end(), [](const Call &a, const Call &b) { return a.time < b.time; });
	if(clip.length <= 0 && !m_Calls.empty())
		m_Length = std::max(m_Length, m_Calls.back().time);
}

void Motion::Bind(const MotionTrack &description, Object &root)
{
	Track track;
	track.object = description.path.empty() ? Obj(&root) : root.Find(description.path);
	if(!track.object)
		return;
	track.ease = description.ease;
	const std::string &value = description.value;
	if(value == "position" || value == "rotation" || value == "scale") {
		track.what = value == "position" ? Track::Position : value == "rotation" ? Track::Rotation : Track::Scale;
		track.count = 3;
	} else if(value == "active") {
		track.what = Track::Active;
		track.count = 1;
		// On and off have nothing in between, so the written ease is set aside.
		track.ease = MotionEase::Step;
	} else {
		size_t dot = value.find('.');
		Component *component = track.object->Get(std::string_view(value).substr(0, dot));
		const Field *field =
		        component && dot != std::string::npos ? component->GetType().fields->Find(value.substr(dot + 1)) : nullptr;
		track.count = field ? NumbersIn(field->type().kind) : 0;
		if(track.count == 0) {
			LogError(track.object->GetPath() + " has nothing to move that is called " + value);
			return;
		}
		track.what = Track::Field;
		track.component = component;
		track.field = field;
		track.flag = field->type().kind == ValueKind::Bool;
	}

	// Keys are not sorted here and must be written in order of time. For a scale, "4: 2" puts 2 at
	// time 4 on all three curves, as the last number fills in for missing ones.
	std::vector<CurveKey> keys[kMostNumbers];
	for(std::string_view written : Split(description.keys, ';'))
		if(std::vector<float> key = FindNumbers(written); key.size() > 1) // the time comes first
			for(int i = 0; i < track.count; i++)
				// One number serves all three of a scale.
				keys[i].push_back({key[0], key[std::min(size_t(i) + 1, key.size() - 1)]});
	for(int i = 0; i < track.count; i++) {
		if(track.ease == MotionEase::Smooth)
			Smooth(keys[i]);
		track.curves.push_back({std::move(keys[i])});
	}
	m_Tracks.push_back(std::move(track));
}

void Motion::Apply(float time) const
{
	for(const Track &track : m_Tracks) {
		// Nodes and components may have gone since the binding, so the handles are asked each
		// time.
		if(!track.object)
			continue;
		float numbers[kMostNumbers] = {};
		for(int i = 0; i < track.count; i++) {
			const std::vector<CurveKey> &keys = track.curves[size_t(i)].Keys;
			if(track.ease == MotionEase::Smooth || keys.empty()) {
				numbers[i] = track.curves[size_t(i)].Evaluate(time);
				continue;
			}
			// Ends one past the last key at or before `time`. Outside the keys, `before` and
			// `after` are the same key. Between 0: 1 and 4: 3, time 1 gives 1.5 when linear and 1
			// when stepped.
			size_t next = 0;
			while(next < keys.size() && keys[next].Time <= time)
				next++;
			const CurveKey &before = keys[next ? next - 1 : 0], &after = keys[std::min(next, keys.size() - 1)];
			numbers[i] = track.ease == MotionEase::Step
			                     ? before.Value
			                     : Lerp(before.Value, after.Value, InverseLerp(before.Time, after.Time, time));
		}
		Vec3 vector{numbers[0], numbers[1], numbers[2]};
		switch(track.what) {
		case Track::Position:
			track.object->SetLocalPosition(vector);
			break;
		case Track::Rotation:
			track.object->SetLocalEuler(vector);
			break;
		case Track::Scale:
			track.object->SetLocalScale(vector);
			break;
		case Track::Active:
			track.object->SetActive(numbers[0] > 0.5f);
			break;
		case Track::Field:
			if(!track.component)
				break;
			// The raw write relies on Bind having let through only bools and fields made of
			// `count` floats.
			if(void *field = track.field->In(static_cast<void *>(track.component.get())); track.flag)
				*static_cast<bool *>(field) = numbers[0] > 0.5f;
			else
				std::copy_n(numbers, track.count, static_cast<float *>(field));
			track.component->OnFieldWritten();
			break;
		}
	}
}

void Motion::CallBetween(float from, float to, const int &run) const
{
	// A call may put another motion in this one's place: nothing of it is read once `run` has changed.
	const int began = run;
	// Leaving out `from` and taking in `to` means that steps laid end to end make no call twice. A
	// `from` of -1 reaches calls at time 0.
	for(size_t i = 0; run == began && i < m_Calls.size(); i++)
		if(const Call &call = m_Calls[i]; call.time > from && call.time <= to && call.object)
			CallHandlers(call.call, *call.object);
}

} // namespace engine
