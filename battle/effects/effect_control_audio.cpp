/*
 * A request, by unit effect or by name, goes through an AudioSet that picks an entry of the
 * library, and SetPlaySE copies that entry's clip and settings onto a free source of the pool.
 * Init has to come first, as it builds both library and pool and starts the music and weather
 * routines, which wait for the battle to be ready. GameEnd fades the pool by one step per call,
 * and Unload stops it and releases the library's clips.
 */
#include "battle/effects/effect_control_audio.h"

#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "core/records/unit_spec.h"

namespace {

constexpr int kSources = 150;
constexpr float kLeastShare = 0.8f; // of a sound's own volume and pitch
constexpr float kLongestDelay = 0.05f;

float Step() { return World::Get().Clock.Delta(); }

void SetMusic(Manager_Audio::BGM_Type type)
{
	if(const Handle<Manager_Audio> &audio = Manager_Audio::Instance())
		audio->SetBGMType(type);
}

bool IsHeard()
{
	const Handle<Manager_Game> &game = Manager_Game::Instance();
	return game && !game->m_EditControl.m_CasualMode && game->m_GameSequence != SequenceType::End;
}

} // namespace

void EffectControl_Audio::Init(Object &root)
{
	Manager_Game &game = *Manager_Game::Instance();
	m_AudioRoot = NewObject("AudioRoot");
	game.StartRoutine(PlayAudioBGM());
	game.StartRoutine(PlayAudioWeather());

	m_AudioSE = MakeSoundSources("Audio/InGame/SE/AudioSource", NewObject("Library", &root));
	// Made while the level is built, so that the first salvo is not heard late.
	if(!game.m_EditControl.m_CasualMode)
		for(const Handle<SoundSource> &entry : m_AudioSE)
			entry->GetClip()->Prepare();

	m_AudioSourceSE = root.Find<SoundSource>("SE");
	// Set on the template before it is copied, so the whole pool starts silent and not looping.
	// TakeSource counts only sources that do not loop as free.
	m_AudioSourceSE->playOnStart = m_AudioSourceSE->loop = false;
	for(int source = 0; source < kSources; source++)
		m_PlaySE.push_back(Clone(&m_AudioSourceSE->GetObject(), m_AudioRoot)->Get<SoundSource>());
}

Routine EffectControl_Audio::PlayAudioBGM()
{
	co_await Until([] { return Manager_Game::Instance()->m_IsInit; });
	SetMusic(Manager_Audio::BGM_Type::Ingame);
}

// The sea is heard from the moment the level stands until the battle is decided.
Routine EffectControl_Audio::PlayAudioWeather()
{
	const Manager_Game &game = *Manager_Game::Instance();
	co_await Until([&game] { return game.m_IsInit; });
	m_AudioWeather = game.m_CamControl->m_Cam->Get<SoundSource>();
	if(!m_AudioWeather)
		co_return;
	m_AudioWeather->volume = 0;
	m_AudioWeather->loop = true;
	m_AudioWeather->Play();
	while(m_AudioWeather->volume < 1) {
		co_await NextFrame();
		// The volume rises by the clock's step, so the fade takes about one second. Clamping makes
		// it end at exactly 1, which ends the loop.
		m_AudioWeather->volume = Clamp01(m_AudioWeather->volume + Step());
	}
	co_await While([&game] { return game.m_GameSequence == SequenceType::Ready || game.m_GameSequence == SequenceType::Play; });
	while(m_AudioWeather->volume > 0) {
		co_await NextFrame();
		m_AudioWeather->volume = Clamp01(m_AudioWeather->volume - Step());
	}
	m_AudioWeather->Stop();
}

// --- Playing

Handle<SoundSource> EffectControl_Audio::PlayAudioSE(const UnitEffect *data, std::string_view type, Vec3 pos)
{
	if(!data)
		return {};
	// The three lists run in parallel: one position holds the type, the sound's name and its
	// number of variants. An entry with a count of 0 is passed over, and the search goes on.
	for(size_t entry = 0; entry < data->ResourceType.size(); entry++)
		if(data->ResourceType[entry] == type && data->SfxResourceCount.at(entry) != 0)
			return PlayAudioSE(data->SfxResourceIndex.at(entry), data->SfxResourceCount[entry], pos);
	return {};
}

// A set is made when it is first asked for: that request's count holds.
Handle<SoundSource> EffectControl_Audio::PlayAudioSE(std::string_view index, int count, Vec3 pos)
{
	if(!IsHeard() || index.empty())
		return {};
	auto set = std::ranges::find(m_AudioSet, index, &AudioSet::Index);
	// Adding to the vector may move its elements, so the iterator is taken again from emplace.
	if(set == m_AudioSet.end())
		set = m_AudioSet.emplace(set, std::string(index), count, [this](const std::string &name) { return GetAudioSource(name); });
	const Handle<SoundSource> entry = set->GetData();
	return entry ? SetPlaySE(*entry, pos) : nullptr;
}

Handle<SoundSource> EffectControl_Audio::PlayLoop(std::string_view index, Object &carrier)
{
	const Handle<SoundSource> source = PlayAudioSE(index, 1, carrier.GetPosition());
	if(!source)
		return {};
	// From here on TakeSource passes this source over, even while it is stopped, so its holder can
	// start and stop it at will.
	source->loop = true;
	source->playOnStart = !carrier.IsActive(); // one that is still being set up
	source->GetObject().SetParent(&carrier, false);
	return source;
}

SoundSource &EffectControl_Audio::TakeSource()
{
	// Empty handles are skipped, since a source may have been destroyed or cleared by Unload.
	for(const Handle<SoundSource> &source : m_PlaySE)
		if(source && !source->loop && !source->IsPlaying())
			return *source;
	// With no free source the pool grows by one and does not shrink again; the new one goes to the
	// front.
	return **m_PlaySE.insert(m_PlaySE.begin(), Clone(&m_AudioSourceSE->GetObject())->Get<SoundSource>());
}

Handle<SoundSource> EffectControl_Audio::SetPlaySE(const SoundSource &audioSourceSE, Vec3 pos)
{
	SoundSource &source = TakeSource();
	source.SetClip(audioSourceSE.GetClip());
	source.TakeSettings(audioSourceSE);
	// A library volume of 0.5 plays at 0.4 to 0.5. The pitch is drawn separately, so the two vary
	// independently.
	source.volume = std::clamp(audioSourceSE.volume * EffectRandom().Range(kLeastShare, 1.f), 0.f, 1.1f);
	source.pitch = std::clamp(audioSourceSE.pitch * EffectRandom().Range(kLeastShare, 1.f), 0.f, 3.f);
	// Pool sources begin under AudioRoot, and each is detached the first time it plays.
	if(source.GetObject().GetParent())
		source.GetObject().SetParent(nullptr);
	source.GetObject().SetPosition(pos);
	source.PlayDelayed(EffectRandom().Range(0.f, kLongestDelay));
	Manager_Game::Instance()->m_EditControl.m_AudioPoolCount = int(m_PlaySE.size());
	return &source;
}

Handle<SoundSource> EffectControl_Audio::GetAudioSource(std::string_view index) const
{
	// Where two entries share a name, the first one found is used.
	for(const Handle<SoundSource> &entry : m_AudioSE)
		if(entry && entry->GetName() == index)
			return entry;
	return {};
}

// --- The end

void EffectControl_Audio::GameEnd()
{
	// Meant to be called every frame: a source at full volume is silent after about one second.
	// One that plays above 1 drops to 1 or below in the first step.
	for(const Handle<SoundSource> &source : m_PlaySE)
		if(source)
			source->volume = Clamp01(source->volume - Step());
}

void EffectControl_Audio::Unload()
{
	SetMusic(Manager_Audio::BGM_Type::Loading);
	// The slots are emptied but not erased; the other loops over the pool skip empty ones.
	for(Handle<SoundSource> &source : m_PlaySE)
		if(const Handle<SoundSource> playing = std::exchange(source, nullptr))
			playing->Stop();
	for(Handle<SoundSource> &entry : m_AudioSE)
		if(const Handle<SoundSource> kept = std::exchange(entry, nullptr))
			kept->GetClip()->Release();
	m_AudioSet.clear();
}
