#include "engine/sound/device.h"

#define AL_ALEXT_PROTOTYPES
#include <al.h>
#include <alc.h>
#include <alext.h>
#include <efx.h>

#include <algorithm>
#include <array>
#include <condition_variable>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <mutex>
#include <thread>

#include "engine/data/resources.h"
#include "engine/sound/dsp.h"
#include "engine/sound/library.h"
#include "engine/sound/music.h"
#include "engine/sound/wav.h"

namespace engine {
namespace {

constexpr int kPieceFrames = 8192;   // of music that are handed over at once
constexpr size_t kPieces = 8;        // that wait in the device: a second and a half
constexpr double kLate = 0.3;        // seconds
constexpr float kRingSeconds = 4;    // that a hall goes on after the music
constexpr float kFadeSeconds = 0.6f; // for music that is stopped

// Plays a score on a thread of its own, some pieces ahead of the device.
class MusicFeed {
public:
	using Piece = std::vector<int16_t>;

	MusicFeed(const Score &score, double from, bool loop)
	    : m_Thread([this, &score, from, loop](std::stop_token stop) { Work(stop, score, from, loop); })
	{}

	// False while the next piece is not ready, unless told to wait.
	bool Take(Piece &piece, bool wait)
	{
		std::unique_lock<std::mutex> lock(m_Lock);
		if(wait)
			m_Change.wait(lock, [this] { return !m_Ready.empty(); });
		if(m_Ready.empty())
			return false;
		piece = std::move(m_Ready.front());
		m_Ready.erase(m_Ready.begin());
		m_Change.notify_all();
		return true;
	}

private:
	void Work(const std::stop_token &stop, const Score &score, double from, bool loop)
	{
		MusicPlayer player(score, from);
		player.SetLoop(loop);
		std::vector<float> samples(kPieceFrames * 2);
		while(!stop.stop_requested()) {
			player.Read(samples.data(), kPieceFrames);
			Piece piece = dsp::ToPcm(samples);
			std::unique_lock<std::mutex> lock(m_Lock);
			m_Ready.push_back(std::move(piece));
			m_Change.notify_all();
			m_Change.wait(lock, stop, [this] { return m_Ready.size() < 3; });
		}
	}

	std::mutex m_Lock;
	std::condition_variable_any m_Change;
	std::vector<Piece> m_Ready;
	std::jthread m_Thread;
};

struct Voice {
	ALuint source = 0, filter = 0;
	bool taken = false;
	float ringing = 0; // seconds left after its owner has let it go
	float fading = 0;  // of its gain, a second, on the way out
	std::unique_ptr<MusicFeed> feed;
	std::vector<ALuint> pieces; // buffers of the feed
};

} // namespace

struct SoundDevice::State {
	ALCdevice *device = nullptr;
	ALCcontext *context = nullptr;
	std::array<Voice, kVoices> voices;
	std::map<const SoundClip *, ALuint> buffers;
	// A recording.
	bool recording = false;
	std::string path;
	std::vector<int16_t> recorded;
	double due = 0; // seconds that are not rendered yet

	bool Begin(ALCdevice *opened, const ALCint *attributes)
	{
		device = opened;
		context = device ? alcCreateContext(device, attributes) : nullptr;
		if(!context || !alcMakeContextCurrent(context))
			return false;
		alDistanceModel(AL_NONE); // distances are settled before: curves are the game's
		for(Voice &voice : voices) {
			alGenSources(1, &voice.source);
			alGenFilters(1, &voice.filter);
			alFilteri(voice.filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
			alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
		}
		return true;
	}

	~State()
	{
		if(context) {
			for(Voice &voice : voices) {
				Free(voice);
				alDeleteSources(1, &voice.source);
				alDeleteFilters(1, &voice.filter);
			}
			for(auto &[clip, buffer] : buffers)
				alDeleteBuffers(1, &buffer);
			alcMakeContextCurrent(nullptr);
			alcDestroyContext(context);
		}
		if(device)
			alcCloseDevice(device);
		if(recording)
			WriteWav(path, recorded, 2);
	}

	void Free(Voice &voice)
	{
		alSourceStop(voice.source);
		alSourcei(voice.source, AL_BUFFER, 0);
		alSourcei(voice.source, AL_LOOPING, AL_FALSE); // music that comes next would repeat its first pieces
		voice.feed.reset();
		if(!voice.pieces.empty())
			alDeleteBuffers(ALsizei(voice.pieces.size()), voice.pieces.data());
		voice.pieces.clear();
		voice.taken = false;
		voice.ringing = voice.fading = 0;
	}

	// The samples in the device's memory; 0 while they are being made.
	ALuint BufferOf(EffectClip &clip)
	{
		auto known = buffers.find(&clip);
		if(known != buffers.end())
			return known->second;
		std::vector<int16_t> samples = clip.TakeSamples(recording);
		if(samples.empty())
			return 0;
		ALuint buffer = 0;
		alGenBuffers(1, &buffer);
		alBufferData(buffer, AL_FORMAT_MONO16, samples.data(), ALsizei(samples.size() * sizeof(int16_t)), dsp::kRate);
		return buffers[&clip] = buffer;
	}

	void Feed(Voice &voice)
	{
		MusicFeed::Piece piece;
		ALint queued = 0, played = 0;
		alGetSourcei(voice.source, AL_BUFFERS_QUEUED, &queued);
		alGetSourcei(voice.source, AL_BUFFERS_PROCESSED, &played);
		while((size_t(queued) < kPieces || played > 0) && voice.feed->Take(piece, recording && queued - played < 2)) {
			ALuint buffer = 0;
			if(played > 0) {
				alSourceUnqueueBuffers(voice.source, 1, &buffer);
				played--;
			} else {
				alGenBuffers(1, &buffer);
				voice.pieces.push_back(buffer);
				queued++;
			}
			alBufferData(buffer, AL_FORMAT_STEREO16, piece.data(), ALsizei(piece.size() * sizeof(int16_t)), dsp::kRate);
			alSourceQueueBuffers(voice.source, 1, &buffer);
		}
		ALint state = 0;
		alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
		if(state != AL_PLAYING && queued > 0)
			alSourcePlay(voice.source);
	}
};

SoundDevice::SoundDevice(std::unique_ptr<State> state) : m_State(std::move(state)) {}
SoundDevice::~SoundDevice() = default;

std::unique_ptr<SoundDevice> SoundDevice::Open()
{
	// On a machine without a sound card the system's library would fill the screen with
	// complaints: only servers that may run elsewhere are tried there.
	std::error_code error;
	if(!std::filesystem::exists("/proc/asound/cards", error))
		setenv("ALSOFT_DRIVERS", "pipewire,pulse", 0);
	setenv("ALSOFT_LOGLEVEL", "0", 0);
	setenv("ALSOFT_CONF", (ContentFolder() + "/audio/alsoft.conf").c_str(), 0); // beside the player's own settings
	auto state = std::make_unique<State>();
	if(!state->Begin(alcOpenDevice(nullptr), nullptr))
		return nullptr;
	return std::unique_ptr<SoundDevice>(new SoundDevice(std::move(state)));
}

std::unique_ptr<SoundDevice> SoundDevice::Record(const std::string &path)
{
	const ALCint attributes[] = {
	        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_SHORT_SOFT, ALC_FREQUENCY, dsp::kRate, 0};
	auto state = std::make_unique<State>();
	if(!state->Begin(alcLoopbackOpenDeviceSOFT(nullptr), attributes))
		return nullptr;
	state->recording = true;
	state->path = path;
	return std::unique_ptr<SoundDevice>(new SoundDevice(std::move(state)));
}

bool SoundDevice::IsLost() const
{
	ALCint connected = ALC_TRUE;
	if(!m_State->recording)
		alcGetIntegerv(m_State->device, ALC_CONNECTED, 1, &connected);
	return !connected;
}

int SoundDevice::Start(const Ref<SoundClip> &clip, double position, bool loop, const VoiceSettings &settings)
{
	auto free = std::find_if(m_State->voices.begin(), m_State->voices.end(), [](const Voice &voice) { return !voice.taken; });
	if(free == m_State->voices.end())
		return -1;
	int number = int(free - m_State->voices.begin());
	// A little late is better than without its beginning.
	if(position <= kLate)
		position = 0;
	if(auto *music = dynamic_cast<MusicClip *>(clip.get())) {
		free->taken = true;
		free->feed = std::make_unique<MusicFeed>(music->GetScore(), position, loop);
		Set(number, settings);
		return number;
	}
	ALuint buffer = m_State->BufferOf(static_cast<EffectClip &>(*clip));
	if(!buffer)
		return -1;
	free->taken = true;
	alSourcei(free->source, AL_BUFFER, ALint(buffer));
	alSourcei(free->source, AL_LOOPING, loop);
	Set(number, settings);
	alSourcef(free->source, AL_SEC_OFFSET, float(position));
	alSourcePlay(free->source);
	return number;
}

void SoundDevice::Set(int number, const VoiceSettings &settings)
{
	Voice &voice = m_State->voices[size_t(number)];
	alSourcef(voice.source, AL_GAIN, settings.gain);
	alSourcef(voice.source, AL_PITCH, std::max(settings.pitch, 0.01f));
	// The device's z points out of the back of the head.
	alSource3f(voice.source, AL_POSITION, settings.direction.x, settings.direction.y, -settings.direction.z);
	alFilterf(voice.filter, AL_LOWPASS_GAINHF, std::clamp(settings.treble, 0.f, 1.f));
	alSourcei(voice.source, AL_DIRECT_FILTER, settings.treble < 0.99f ? ALint(voice.filter) : AL_FILTER_NULL);
}

void SoundDevice::Stop(int number)
{
	Voice &voice = m_State->voices[size_t(number)];
	if(!voice.feed) {
		m_State->Free(voice);
		return;
	}
	// Music that breaks off sounds like a fault.
	ALfloat gain = 0;
	alGetSourcef(voice.source, AL_GAIN, &gain);
	voice.ringing = kFadeSeconds;
	voice.fading = gain / kFadeSeconds;
}

void SoundDevice::LetRing(int number)
{
	Voice &voice = m_State->voices[size_t(number)];
	if(voice.feed)
		voice.ringing = kRingSeconds;
	else
		m_State->Free(voice);
}

void SoundDevice::Step(double seconds)
{
	for(Voice &voice : m_State->voices) {
		if(voice.feed)
			m_State->Feed(voice);
		if(voice.fading > 0)
			alSourcef(voice.source, AL_GAIN, std::max(0.f, (voice.ringing - float(seconds)) * voice.fading));
		if(voice.ringing > 0 && (voice.ringing -= float(seconds)) <= 0)
			m_State->Free(voice);
	}
	if(!m_State->recording)
		return;
	m_State->due += seconds;
	// Not more at once than the music has ready.
	while(m_State->due > 0) {
		int frames = std::min(int(m_State->due * dsp::kRate), kPieceFrames);
		if(frames <= 0)
			break;
		size_t start = m_State->recorded.size();
		m_State->recorded.resize(start + size_t(frames) * 2);
		alcRenderSamplesSOFT(m_State->device, &m_State->recorded[start], frames);
		m_State->due -= double(frames) / dsp::kRate;
		for(Voice &voice : m_State->voices)
			if(voice.feed)
				m_State->Feed(voice);
	}
}

bool SoundDevice::Has(const SoundClip *clip) const { return m_State->buffers.contains(clip); }

void SoundDevice::Forget(const SoundClip *clip)
{
	auto known = m_State->buffers.find(clip);
	if(known == m_State->buffers.end())
		return;
	alDeleteBuffers(1, &known->second);
	m_State->buffers.erase(known);
}

} // namespace engine
