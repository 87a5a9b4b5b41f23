/*
 * Moves what plays through time and decides which of it is heard. Advance adds real time to the
 * positions of the sources on the stage; Play then works out gain, pitch and direction as the ears
 * get them, sorts by importance and gives the voices of the device to the first. Positions move on
 * without a device or a voice, so a sound that gets a voice late joins in where it would be by
 * then.
 */
#include "engine/sound/stage.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/draw/camera.h"
#include "engine/sound/mixer.h"
#include "engine/sound/output.h"

namespace engine {
namespace {

constexpr float kInaudible = 0.0005f;
constexpr float kSpeedOfSound = 343;
constexpr float kDullAt = 0.35f; // treble left at the far end: air takes it first

std::unique_ptr<SoundStage> s_Stage;

void Open()
{
	Mixer::Reset(); // a volume may have been set while there was no world
	s_Stage = std::make_unique<SoundStage>();
}
void Close()
{
	s_Stage.reset();
	Mixer::Reset();
}

const System advance(
        Phase::Input, -50, [] { s_Stage->Advance(); }, &Open, &Close);
const System play(Phase::Draw, 100, [] { s_Stage->Play(); });

float Falloff(const SoundSource &source, float distance)
{
	if(source.fading == Fading::Curve && !source.falloff.empty()) {
		float x = distance / source.far;
		const std::vector<Vec2> &curve = source.falloff;
		if(x <= curve.front().x)
			return curve.front().y;
		for(size_t i = 1; i < curve.size(); i++)
			if(x < curve[i].x)
				return Lerp(curve[i - 1].y, curve[i].y, InverseLerp(curve[i - 1].x, curve[i].x, x));
		return curve.back().y;
	}
	// Is 1 at near and 0 at far; the maximum keeps the two apart, so that the range is never
	// empty. Natural fading with near 10 and far 110 gives 0.5 at distance 20; at 97.5 one eighth
	// of the way is left, so 0.103 is halved to 0.051.
	float left = 1 - InverseLerp(source.near, std::max(source.far, source.near + 0.01f), distance);
	if(source.fading == Fading::Linear)
		return left;
	// Half at each doubling, and softly to nothing over the last quarter of the way.
	return distance <= source.near ? 1 : source.near / distance * std::min(1.f, left * 4);
}

} // namespace

SoundStage &SoundStage::Get() { return *s_Stage; }

void SoundStage::Enter(SoundSource &source)
{
	if(source.m_OnStage)
		return;
	source.m_OnStage = true;
	// The last place may be old; without this a source returning elsewhere would seem to race
	// there and shift its pitch.
	source.m_Heard = false;
	m_Sources.push_back(&source);
}

void SoundStage::Leave(SoundSource &source)
{
	if(!source.m_OnStage)
		return;
	source.m_OnStage = false;
	std::erase(m_Sources, &source);
}

void SoundStage::Silence(int &voice)
{
	if(voice >= 0 && m_Device)
		m_Device->Stop(voice);
	// Clears the number the caller holds, so that it cannot steer a voice given to another sound.
	voice = -1;
}

// False when it has come to its end.
bool SoundStage::Move(SoundSource &source, SoundSource::Sounding &sounding, double seconds, bool loop)
{
	if(!sounding.clip)
		return false;
	// A delay is not shortened by a high pitch.
	if(sounding.position < 0) {
		sounding.position += seconds;
		if(sounding.position < 0)
			return true;
		// Only what is left after the delay counts: at -0.2 a step of 0.5 seconds leaves 0.3,
		// which is then multiplied by the pitch.
		seconds = sounding.position;
		sounding.position = 0;
	}
	sounding.position += seconds * std::max(source.pitch, 0.f);
	float length = std::max(sounding.clip->length, 0.001f);
	if(sounding.position < length)
		return true;
	// Keeps what ran over: 2.3 seconds into a clip of 2 becomes 0.3.
	if(loop)
		sounding.position = std::fmod(sounding.position, double(length));
	return loop;
}

void SoundStage::Advance()
{
	double seconds = World::Get().Clock.RealDelta();
	for(const Ref<Mixer> &mixer : Mixer::All())
		mixer->Advance(float(seconds));
	// No step in the head of the loop: Leave erases the entry at i, and the next one moves into
	// its place.
	for(size_t i = 0; i < m_Sources.size();) {
		SoundSource &source = *m_Sources[i];
		auto end = [&](SoundSource::Sounding &sounding) {
			// An end reached by itself may ring out, unlike Silence, which stops the voice.
			if(sounding.voice >= 0 && m_Device)
				m_Device->LetRing(sounding.voice);
			sounding.voice = -1;
		};
		if(source.m_Playing && !Move(source, source.m_Main, seconds, source.loop)) {
			end(source.m_Main);
			source.m_Main.position = 0;
			source.m_Playing = false;
		}
		std::erase_if(source.m_OneShots, [&](SoundSource::Sounding &sounding) {
			bool goesOn = Move(source, sounding, seconds, false);
			if(!goesOn)
				end(sounding);
			return !goesOn;
		});
		if(source.IsPlaying())
			i++;
		else
			Leave(source);
	}
}

// Also stores the place from which the next frame takes the speed, so it may run only once a frame
// for each source; Collect shares the result between the clip and the one-shots.
VoiceSettings SoundStage::Hear(SoundSource &source, const Object *ears, float seconds) const
{
	VoiceSettings settings;
	settings.gain = source.mute ? 0 : source.volume;
	settings.pitch = source.pitch;
	if(!Mixer::All().empty()) {
		const Mixer &mixer = *Mixer::All().front();
		settings.gain *= mixer.Volume(source.group);
		settings.treble = mixer.Treble(source.group);
	}
	// Has length 1: a pan of 0.6 gives (0.6, 0, 0.8).
	settings.direction = {source.pan, 0, std::sqrt(std::max(0.f, 1 - source.pan * source.pan))};
	Vec3 place = source.GetObject().GetPosition(), before = source.m_LastPlace;
	source.m_LastPlace = place;
	if(source.blend <= 0 || !ears)
		return settings;

	Vec3 way = place - ears->GetPosition();
	float distance = glm::length(way);
	settings.gain *= Lerp(1, Falloff(source, distance), source.blend);
	settings.treble *= Lerp(1, kDullAt, source.blend * distance / source.far);
	// What is very near fills the head.
	Vec3 direction = ears->DirectionToLocal(Normalise(way)) * std::min(1.f, distance / std::max(source.near * 0.5f, 0.01f));
	settings.direction = Lerp(settings.direction, direction, source.blend);
	if(source.doppler > 0 && source.m_Heard && seconds > 0) {
		// Positive when the source comes nearer; movement of the ears is left out. At 34.3 metres
		// a second and a doppler of 1 the pitch is multiplied by 343 / 308.7, about 1.11. The
		// limits keep the factor between 0.5 and 2.
		float approach = glm::dot(before - place, Normalise(way)) / seconds * source.doppler;
		settings.pitch *= kSpeedOfSound / std::clamp(kSpeedOfSound - approach, kSpeedOfSound * 0.5f, kSpeedOfSound * 2);
	}
	return settings;
}

void SoundStage::Collect(std::vector<Candidate> &candidates)
{
	Handle<SoundListener> listener = SoundListener::Current();
	Handle<Camera> camera = Camera::Main();
	const Object *ears = listener ? &listener->GetObject() : camera ? &camera->GetObject() : nullptr;
	float seconds = World::Get().Clock.RealDelta();
	for(SoundSource *source : m_Sources) {
		if(source->IsDestroyed())
			continue;
		VoiceSettings settings = Hear(*source, ears, seconds);
		// Set after Hear, so the first frame on stage has no Doppler shift.
		source->m_Heard = true;
		if(source->m_Playing)
			candidates.push_back({source, &source->m_Main, settings, source->loop});
		// Pointers into m_OneShots hold only until that list changes; Play uses them up at once.
		for(SoundSource::Sounding &sounding : source->m_OneShots) {
			candidates.push_back({source, &sounding, settings, false});
			candidates.back().settings.gain *= sounding.volume;
		}
	}
}

// Whoever pulls a headset out hears the game from the loudspeakers, and again when it is back.
void SoundStage::ReplaceLostDevice()
{
	constexpr double kPause = 3; // seconds between two searches: each may hold up a frame
	const double now = World::Get().Clock.RealTime();
	// Remembered, because after a search without result m_Device is empty and can no longer be
	// asked.
	m_DeviceLost |= m_Device && m_Device->IsLost();
	if(!m_DeviceLost || now < m_NextSearch)
		return;
	m_NextSearch = now + kPause;
	SetDevice(nullptr);
	SetDevice(SoundDevice::Open());
	m_DeviceLost = !m_Device;
}

void SoundStage::Play()
{
	ReplaceLostDevice();
	if(!m_Device)
		return;
	std::vector<Candidate> candidates;
	Collect(candidates);
	// Audible before inaudible, then by priority, then by gain. The stable sort keeps equals in
	// order, so they do not take voices from each other at every frame.
	std::stable_sort(candidates.begin(), candidates.end(), [](const Candidate &a, const Candidate &b) {
		bool heardA = a.settings.gain > kInaudible, heardB = b.settings.gain > kInaudible;
		if(heardA != heardB)
			return heardA;
		if(a.source->priority != b.source->priority)
			return a.source->priority < b.source->priority;
		return a.settings.gain > b.settings.gain;
	});
	// A ringing end may hold one of the voices a little longer.
	constexpr size_t kShare = SoundDevice::kVoices - 2;
	// Voices beyond the share are freed first, so that the starts below find room.
	for(size_t i = kShare; i < candidates.size(); i++)
		Silence(candidates[i].sounding->voice);
	for(size_t i = 0; i < std::min(candidates.size(), kShare); i++) {
		Candidate &candidate = candidates[i];
		SoundSource::Sounding &sounding = *candidate.sounding;
		if(sounding.voice >= 0)
			m_Device->Set(sounding.voice, candidate.settings);
		else if(sounding.position >= 0 && candidate.settings.gain > kInaudible)
			sounding.voice = m_Device->Start(sounding.clip, sounding.position, candidate.loop, candidate.settings);
	}
	m_Device->Step(World::Get().Clock.RealDelta());
}

void SoundStage::SetDevice(std::unique_ptr<SoundDevice> device)
{
	// The numbers belong to the old device. Play starts the sounds again on the new one from their
	// positions.
	for(SoundSource *source : m_Sources) {
		source->m_Main.voice = -1;
		for(SoundSource::Sounding &sounding : source->m_OneShots)
			sounding.voice = -1;
	}
	m_Device.reset(); // one at a time
	m_Device = std::move(device);
}

void SoundStage::Forget(const SoundClip *clip)
{
	for(SoundSource *source : m_Sources) {
		if(source->m_Main.clip.get() == clip)
			Silence(source->m_Main.voice);
		for(SoundSource::Sounding &sounding : source->m_OneShots)
			if(sounding.clip.get() == clip)
				Silence(sounding.voice);
	}
	if(m_Device)
		m_Device->Forget(clip);
}

// --- Output.

bool OpenSoundDevice()
{
	// Closed first, because the argument below opens the new device before SetDevice drops the old
	// one.
	CloseSoundDevice();
	SoundStage::Get().SetDevice(SoundDevice::Open());
	if(!SoundStage::Get().HasDevice())
		Log("no sound device: the game plays silently");
	return SoundStage::Get().HasDevice();
}

void CloseSoundDevice() { SoundStage::Get().SetDevice(nullptr); }

bool RecordSound(const std::string &path)
{
	CloseSoundDevice();
	SoundStage::Get().SetDevice(SoundDevice::Record(path));
	return SoundStage::Get().HasDevice();
}

} // namespace engine
