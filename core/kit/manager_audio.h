#pragma once
// The background music and the interface's sounds, for the whole run. The music is chosen by
// kind; every new piece fades in on real time and is held down while a dialog is open.
// Volumes are the options' affair.

#include <map>

#include "core/game.h"
#include "core/records/enums.h"
#include "engine/sound/mixer.h"
#include "engine/sound/source.h"

// What the music asks of the game around it. Whoever knows an answer overrides it and announces itself.
class AudioSurroundings {
public:
	virtual bool IsReady() const { return true; }              // signed in far enough to have a network
	virtual bool GetScene(SceneType &) const { return false; } // false while there is no loading screen
	virtual std::string GetBattleMusic() const { return ""; }  // by its name, of the battle that is held
	virtual bool HasDialogs() const { return false; }          // the dialog director is there
	virtual bool IsDialogOpen() const { return false; }

protected:
	~AudioSurroundings() = default;
};

class Manager_Audio : public Component {
public:
	enum class BGM_Type { None, Opening, Loading, Main, Route, Ingame };

	static const Handle<Manager_Audio> &Instance() { return s_Instance; }
	static void SetSurroundings(const AudioSurroundings *surroundings);

	// One interface sound; dropped while another one plays.
	void SoundOneShot(std::string_view Name);
	void SetBGMType(BGM_Type type);
	bool GetInit() const { return m_IsInit; }

	void OnCreated() override;
	void OnFirstRun() override;

	BGM_Type m_BGM_Type = BGM_Type::None;
	Handle<SoundSource> m_BGM;
	Handle<SoundSource> m_UI;
	std::map<std::string, Ref<SoundClip>, std::less<>> UISound;
	Ref<Mixer> m_Mixer;
	bool isSkip = false; // swallows the next interface sound
	bool m_IsInit = false;

private:
	Routine StartUp();
	Routine ChooseMusic();
	Routine PlayMusic();

	static inline Handle<Manager_Audio> s_Instance;
	std::vector<Ref<SoundClip>> m_AudioBGMs;
	std::vector<Ref<SoundClip>> m_AudioBGM_Ingame;
};

// Sounds that stand for each other: "Gun_Fire" or "Gun_Fire1" to "Gun_Fire3", found in a pool of sources.
class AudioSet {
public:
	using Pool = std::function<Handle<SoundSource>(const std::string &name)>;
	AudioSet(const std::string &index, int count, const Pool &pool);
	Handle<SoundSource> GetData() const; // one of them by chance; none when there are none

	std::string Index;
	std::vector<Handle<SoundSource>> AudioSources;
};
