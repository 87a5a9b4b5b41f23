/*
 * Plays music and interface sounds from two sources. SetBGMType notes a kind, ChooseMusic puts a
 * matching clip on m_BGM a frame later, and PlayMusic, looping each frame, notices the new clip,
 * starts it and moves its volume. The clip on m_BGM is thus the link between them: whoever changes
 * it need not start or fade it. Questions about the rest of the game go through s_Surroundings,
 * which is never null.
 */
#include "core/kit/manager_audio.h"

#include "core/records/in_force.h"
#include "core/records/player_records.h"

COMPONENT(Manager_Audio)
RECORD_ENUM(Manager_Audio::BGM_Type, None, Opening, Loading, Main, Route, Ingame)

namespace {

constexpr float kUnderDialogs = 0.4f; // the music's volume while somebody speaks

const AudioSurroundings &Nothing()
{
	static const struct : AudioSurroundings {
	} nothing;
	return nothing;
}
// Not owned: the object announced must outlive its use here, or be withdrawn by passing null,
// which brings the default answers back.
const AudioSurroundings *s_Surroundings = &Nothing();

// Of several matches the last one wins; without a match the result is null, and ChooseMusic then
// keeps the clip that is set.
Ref<SoundClip> LastNamed(const std::vector<Ref<SoundClip>> &clips, std::string_view part)
{
	Ref<SoundClip> last;
	for(const Ref<SoundClip> &clip : clips)
		if(clip->name.find(part) != std::string::npos)
			last = clip;
	return last;
}

} // namespace

void Manager_Audio::SetSurroundings(const AudioSurroundings *surroundings)
{
	s_Surroundings = surroundings ? surroundings : &Nothing();
}

void Manager_Audio::OnCreated()
{
	if(s_Instance)
		return; // a second copy stays silent
	s_Instance = this;
	World::Get().Keep(&GetObject());
	StartRoutine(StartUp());
}

void Manager_Audio::OnFirstRun()
{
	// StartUp did not run for a second copy, so it has no music source that PlayMusic could use.
	if(s_Instance != this)
		return;
	for(const Ref<SoundClip> &clip : ClipsIn("Audio/Main/UISound"))
		UISound[clip->name] = clip;
	StartRoutine(PlayMusic());
}

Routine Manager_Audio::StartUp()
{
	m_Mixer = Mixer::Find("Audio/InGame/Mixer/InGame");
	m_UI = Get<SoundSource>();
	m_BGM = Find("AudioBGM")->Get<SoundSource>();
	m_BGM->volume = 0;
	co_await NextFrame();
	SceneType scene;
	// The default surroundings know no scene, so this waits until others are announced. It also
	// ensures that GetScene has returned true before the scene is compared.
	co_await Until([&scene] { return s_Surroundings->IsReady() && s_Surroundings->GetScene(scene); });
	if(scene == SceneType::Opening)
		SetBGMType(BGM_Type::Opening);
	else if(scene == SceneType::Main)
		SetBGMType(BGM_Type::Main);
	m_IsInit = true;
}

void Manager_Audio::SoundOneShot(std::string_view Name)
{
	// Comes before the other checks, so the skip is used up even by a sound that would have been
	// dropped anyway.
	if(isSkip) {
		isSkip = false;
		return;
	}
	if(!m_UI || m_UI->IsPlaying())
		return;
	auto sound = UISound.find(Name);
	if(sound == UISound.end())
		LogSlip("There is no interface sound " + std::string(Name));
	else
		m_UI->PlayOneShot(sound->second);
}

void Manager_Audio::SetBGMType(BGM_Type type)
{
	m_BGM_Type = type;
	Log("SetBGMType : " + std::string(EnumName(type)));
	StartRoutine(ChooseMusic());
}

// A frame later, so that of two kinds set at once the later one plays.
Routine Manager_Audio::ChooseMusic()
{
	if(m_AudioBGMs.empty())
		m_AudioBGMs = ClipsIn("Audio/Main/BGM");
	if(m_AudioBGM_Ingame.empty())
		m_AudioBGM_Ingame = ClipsIn("Audio/InGame/BGM");
	co_await NextFrame();

	Ref<SoundClip> chosen;
	// The kind is read after the wait, so a routine started for an earlier kind also sees the
	// latest one.
	switch(m_BGM_Type) {
	case BGM_Type::None:
		co_return;
	case BGM_Type::Loading:
		// Without a clip PlayMusic idles until another is set, whereas None leaves the current
		// music alone.
		m_BGM->SetClip(nullptr);
		co_return;
	case BGM_Type::Opening:
		chosen = LastNamed(m_AudioBGMs, "Title");
		break;
	case BGM_Type::Route:
		chosen = LastNamed(m_AudioBGMs, "Route");
		break;
	case BGM_Type::Main: {
		std::vector<Ref<SoundClip>> lobby;
		for(const Ref<SoundClip> &clip : m_AudioBGMs)
			if(clip->name.find("Lobby") != std::string::npos)
				lobby.push_back(clip);
		if(!lobby.empty())
			chosen = lobby[size_t(EffectRandom().Range(0, int(lobby.size())))];
		break;
	}
	case BGM_Type::Ingame:
		for(const Ref<SoundClip> &clip : m_AudioBGM_Ingame)
			if(clip->name == s_Surroundings->GetBattleMusic())
				chosen = clip;
	}
	if(chosen)
		m_BGM->SetClip(chosen);
}

Routine Manager_Audio::PlayMusic()
{
	Ref<SoundClip> lastClip;
	BGM_Type lastKind = BGM_Type::None;
	for(;; co_await NextFrame()) {
		if(m_BGM->GetClip() != lastClip) {
			lastClip = m_BGM->GetClip();
			m_BGM->volume = 0;
		}
		if(!lastClip)
			continue;
		if(!m_BGM->IsPlaying())
			m_BGM->Play();
		// Reached only while there is a clip, so the change to the effects' volume waits for the
		// music.
		if(m_BGM_Type != lastKind) {
			lastKind = m_BGM_Type;
			if(lastKind == BGM_Type::Route)
				Player().OptionData.VolumeRefreshSFX_Mute();
			else
				Player().OptionData.VolumeRefreshSFX();
		}
		float step = World::Get().Clock.RealDelta();
		// The volume changes by 1 a second: a dialog brings it from 1 down to 0.4 in 0.6 seconds.
		// Where dialogs exist, the lower bound also lifts a new clip from 0 to 0.4 at once.
		if(s_Surroundings->HasDialogs())
			m_BGM->volume = std::clamp(m_BGM->volume + (s_Surroundings->IsDialogOpen() ? -step : step), kUnderDialogs, 1.f);
		else
			m_BGM->volume = Clamp01(m_BGM->volume + step);
	}
}

AudioSet::AudioSet(const std::string &index, int count, const Pool &pool) : Index(index)
{
	// A count of 0 still runs once, with the bare name; a count of 3 asks for the name with 1, 2
	// and 3 added. Names that the pool lacks are logged and left out.
	for(int number = 1; number <= std::max(count, 1); ++number) {
		Handle<SoundSource> source = pool(count == 0 ? index : index + std::to_string(number));
		if(source)
			AudioSources.push_back(source);
		else
			Log(index);
	}
}

Handle<SoundSource> AudioSet::GetData() const
{
	return AudioSources.empty() ? nullptr : AudioSources[size_t(EffectRandom().Range(0, int(AudioSources.size())))];
}
