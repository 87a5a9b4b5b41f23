/*
 * Loads the game's sounds, instruments and scores once, at first use, and offers them as clips by
 * folder and name. Effects are rendered when needed: Begin queues a task with the Workshop, one of
 * its threads runs Make, and TakeSamples hands the result over. Each EffectClip guards its samples
 * and its making flag with its own lock. Free functions at the end look clips up and wrap them in
 * sound sources.
 */
#include "engine/sound/library.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <thread>

#include "engine/core/log.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/sound/dsp.h"
#include "engine/sound/source.h"
#include "engine/sound/stage.h"

namespace engine {
namespace {

// Threads that make sounds in the order in which they are asked for.
class Workshop {
public:
	void Add(std::function<void()> task)
	{
		std::lock_guard<std::mutex> lock(m_Lock);
		m_Tasks.push_back(std::move(task));
		// Threads start with the first task, so a program that asks for no sound has none of them.
		if(m_Threads.empty())
			for(int i = 0; i < 2; i++)
				m_Threads.emplace_back([this](std::stop_token stop) { Work(stop); });
		m_Change.notify_one();
	}

private:
	// Tasks begin in order but may finish out of it, as two threads take them. A task must not
	// throw: nothing catches it here, and the program would end. On stop, a running task is
	// finished and waiting ones are dropped.
	void Work(const std::stop_token &stop)
	{
		std::unique_lock<std::mutex> lock(m_Lock);
		while(m_Change.wait(lock, stop, [this] { return !m_Tasks.empty(); }) && !stop.stop_requested()) {
			std::function<void()> task = std::move(m_Tasks.front());
			m_Tasks.pop_front();
			// Unlocked while working, so that Add and the other thread need not wait for a whole
			// sound.
			lock.unlock();
			task();
			lock.lock();
		}
	}

	std::mutex m_Lock;
	std::condition_variable_any m_Change;
	std::deque<std::function<void()>> m_Tasks;
	// Declared last and so destroyed first: the threads are stopped and joined while the lock and
	// the queue still exist.
	std::vector<std::jthread> m_Threads;
};

class Library {
public:
	// Nothing that the constructor runs may call this, as the library would still be under
	// construction.
	static Library &Get()
	{
		static Library library;
		return library;
	}

	// The last slash parts folder from name, so a path without one finds nothing.
	Ref<SoundClip> Find(std::string_view path) const
	{
		size_t slash = path.rfind('/');
		if(slash != path.npos)
			for(const Ref<SoundClip> &clip : Folder(path.substr(0, slash)))
				if(clip->name == path.substr(slash + 1))
					return clip;
		LogSlip("there is no sound '" + std::string(path) + "'");
		return nullptr;
	}
	const std::vector<Ref<SoundClip>> &Folder(std::string_view path) const
	{
		static const std::vector<Ref<SoundClip>> none;
		auto folder = m_Folders.find(path);
		return folder == m_Folders.end() ? none : folder->second;
	}
	void Work(std::function<void()> task) { m_Workshop.Add(std::move(task)); }

private:
	// The order matters: the orchestra needs the drums from the sound files, and scores need the
	// orchestra. If that cannot be read, the effects remain and there is no music.
	Library()
	{
		for(const std::string &file : ListResources("audio", ".sounds"))
			Guard([&] { AddSounds(file); });
		Guard([&] {
			const std::string file = "audio/orchestra.instruments";
			m_Orchestra = std::make_unique<Orchestra>(ReadResource(file), file, *m_Drums);
		});
		if(m_Orchestra)
			for(const std::string &file : ListResources("audio", ".score"))
				Guard([&] { AddScore(file); });
		for(auto &[path, clips] : m_Folders)
			std::sort(clips.begin(), clips.end(), [](auto &a, auto &b) { return a->name < b->name; });
	}

	// A file with a fault costs its own sounds and no others.
	template<class Task>
	static void Guard(Task task)
	{
		try {
			task();
		} catch(const DataError &error) {
			LogError(error.what());
		}
	}

	void AddSounds(const std::string &file)
	{
		// Held by pointer, so that m_Drums stays valid when m_Sounds grows. Drums get no clips of
		// their own; they are only material for instruments.
		auto folder = std::make_unique<SoundFolder>(ReadSounds(ReadResource(file), file));
		if(folder->path == "Drums")
			m_Drums = &folder->sounds;
		else
			for(const SoundRecipe &recipe : folder->sounds)
				m_Folders[folder->path].push_back(std::make_shared<EffectClip>(recipe));
		m_Sounds.push_back(std::move(folder));
	}
	void AddScore(const std::string &file)
	{
		m_Scores.push_back(std::make_unique<Score>(ReadScore(ReadResource(file), file, *m_Orchestra)));
		m_Folders[m_Scores.back()->folder].push_back(std::make_shared<MusicClip>(*m_Scores.back()));
	}

	std::vector<std::unique_ptr<SoundFolder>> m_Sounds;
	const std::vector<SoundRecipe> *m_Drums = &kNoDrums;
	std::unique_ptr<Orchestra> m_Orchestra;
	std::vector<std::unique_ptr<Score>> m_Scores;
	std::map<std::string, std::vector<Ref<SoundClip>>, std::less<>> m_Folders;
	Workshop m_Workshop; // ends first
	static const inline std::vector<SoundRecipe> kNoDrums;
};

Handle<SoundSource> MakeSource(const Ref<SoundClip> &clip, Object *parent)
{
	Handle<SoundSource> source = NewObject(clip->name, parent)->Add<SoundSource>();
	source->SetClip(clip);
	clip->Prepare();
	// Only effects bring settings along; a source for music keeps its defaults.
	if(auto *effect = dynamic_cast<EffectClip *>(clip.get())) {
		const SourceSettings &settings = effect->Recipe().source;
		source->volume = settings.volume;
		source->pitch = settings.pitch;
		source->blend = settings.blend;
		source->near = settings.near;
		source->far = settings.far;
		source->doppler = settings.doppler;
		source->priority = settings.priority;
		source->group = settings.group;
	}
	return source;
}

} // namespace

EffectClip::EffectClip(const SoundRecipe &recipe) : m_Recipe(recipe)
{
	name = recipe.name;
	length = recipe.length * recipe.size;
}

void EffectClip::Prepare()
{
	if(SoundStage::Get().Needs(this))
		Begin();
}

// Does nothing while samples are being made or lie ready. The clip's lock is held while the
// Workshop's is taken; the reverse never happens, since a worker lets go of its lock before it
// runs Make.
void EffectClip::Begin()
{
	std::lock_guard<std::mutex> lock(m_Lock);
	if(m_Making || !m_Samples.empty())
		return;
	m_Making = true;
	Library::Get().Work([this] { Make(); });
}

void EffectClip::Make()
{
	// Rendered before locking, so that a caller who does not want to wait is not held up.
	std::vector<int16_t> samples = dsp::ToPcm(RenderSound(m_Recipe));
	std::lock_guard<std::mutex> lock(m_Lock);
	m_Samples = std::move(samples);
	m_Making = false;
	m_Made.notify_all();
}

void EffectClip::Release()
{
	SoundStage::Get().Forget(this);
	std::lock_guard<std::mutex> lock(m_Lock);
	m_Samples = {};
}

// Gives the samples away: the clip is empty afterwards, and the next call has them made again.
// Without wait the result is empty while they are still in the making.
std::vector<int16_t> EffectClip::TakeSamples(bool wait)
{
	Begin();
	std::unique_lock<std::mutex> lock(m_Lock);
	if(wait)
		m_Made.wait(lock, [this] { return !m_Making; });
	return std::move(m_Samples);
}

MusicClip::MusicClip(const Score &score) : m_Score(score)
{
	name = score.name;
	length = score.Seconds(score.beats);
}

Ref<SoundClip> FindClip(std::string_view path) { return Library::Get().Find(path); }
// Starts the making of the whole folder early; an unknown folder gives an empty list.
std::vector<Ref<SoundClip>> ClipsIn(std::string_view folder)
{
	const std::vector<Ref<SoundClip>> &clips = Library::Get().Folder(folder);
	for(const Ref<SoundClip> &clip : clips)
		clip->Prepare();
	return clips;
}

std::vector<Handle<SoundSource>> MakeSoundSources(std::string_view folder, Object *parent)
{
	std::vector<Handle<SoundSource>> sources;
	for(const Ref<SoundClip> &clip : ClipsIn(folder))
		sources.push_back(MakeSource(clip, parent));
	return sources;
}

// Null when there is no such sound, which Find has then logged.
Handle<SoundSource> MakeSoundSource(std::string_view path, Object *parent)
{
	Ref<SoundClip> clip = FindClip(path);
	return clip ? MakeSource(clip, parent) : nullptr;
}

} // namespace engine
