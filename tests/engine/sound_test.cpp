/*
 * Checks the sound engine on three levels. The first tests look at states that follow the world's
 * clock: whether a source plays, what the mixer's volumes are, and whether the named clips exist.
 * The recording tests then build a scene, measure the loudness of each ear over some seconds and
 * compare recordings with each other rather than with fixed levels. The last tests read scores
 * from text and check the errors, the notes and the sound they give.
 */
#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/sound/dsp.h"
#include "engine/sound/mixer.h"
#include "engine/sound/music.h"
#include "engine/sound/score.h"
#include "engine/sound/source.h"
#include "tests/engine/loudness.h"

using namespace engine;

namespace {

const char *const kBlast = "Audio/InGame/SE/AudioSource/Effect_Ingame_Gun_305_Fire_01";

class SoundTest : public testing::Test {
protected:
	// Sounds placed below a parent end with it. Without a parent they last beyond a single
	// recording.
	Handle<SoundSource> Place(const char *clip, Vec3 position = kZero, Object *parent = nullptr)
	{
		Handle<SoundSource> source = NewObject("source", parent)->Add<SoundSource>();
		source->GetObject().SetPosition(position);
		source->SetClip(FindClip(clip));
		return source;
	}
	World m_World;
};

} // namespace

TEST_F(SoundTest, PlayingFollowsTheClockWithoutADevice)
{
	Handle<SoundSource> source = Place("Audio/Main/UISound/SFX_LevelUp");
	float length = source->GetClip()->length;
	ASSERT_GT(length, 1);
	m_World.Clock.TimeScale = 0.0001f; // a paused game is not a silent one
	auto run = [&](float seconds) {
		// Half a step is taken off the limit, so that rounding in the sum of the 0.01 steps cannot
		// add a frame.
		for(float time = 0; time < seconds - 0.005f; time += 0.01f)
			m_World.Frame(0.01);
	};
	source->PlayDelayed(0.5f);
	EXPECT_TRUE(source->IsPlaying()) << "a source that waits is taken";
	// The delay of 0.5 and the clip end at 0.5 + length. The first check is 0.1 seconds before
	// that, the second 0.1 seconds after it.
	run(0.4f + length);
	EXPECT_TRUE(source->IsPlaying());
	run(0.2f);
	EXPECT_FALSE(source->IsPlaying());

	source->pitch = 2;
	source->Play();
	// Twice the pitch plays the clip in half its time, so the checks again lie 0.1 seconds on
	// either side of the end.
	run(length / 2 - 0.1f);
	EXPECT_TRUE(source->IsPlaying());
	run(0.2f);
	EXPECT_FALSE(source->IsPlaying());

	source->loop = true;
	source->Play();
	// The pitch is still 2, so this is time for four rounds, and a source that does not loop would
	// long have ended.
	run(length * 2);
	EXPECT_TRUE(source->IsPlaying());
	source->GetObject().SetActive(false);
	EXPECT_FALSE(source->IsPlaying());
	source->Play();
	EXPECT_FALSE(source->IsPlaying()) << "hidden sources are silent";
	source->GetObject().SetActive(true);
	source->playOnStart = true;
	// The copy is never told to play. It starts by itself because playOnStart was set before it
	// was made and its object is active.
	Handle<SoundSource> copy = Clone(&source->GetObject())->Get<SoundSource>();
	EXPECT_TRUE(copy->IsPlaying());
	EXPECT_EQ(copy->GetClip(), source->GetClip());
	// Taking the clip away also ends the playing, so no source goes on without a clip.
	copy->SetClip(nullptr);
	EXPECT_FALSE(copy->IsPlaying());
}

TEST_F(SoundTest, AnInterfaceSoundEndsBesideAStoppedClip)
{
	Handle<SoundSource> source = NewObject("interface")->Add<SoundSource>();
	Ref<SoundClip> click = FindClip("Audio/Main/UISound/Button_Normal");
	// The source has no clip of its own, so IsPlaying has to count the one-shot as well, and to
	// drop it when the click is over.
	source->PlayOneShot(click);
	EXPECT_TRUE(source->IsPlaying());
	m_World.Run(click->length + 0.05);
	EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, TheMixerTakesDecibelsAndMoods)
{
	Ref<Mixer> mixer = Mixer::Find("Audio/InGame/Mixer/InGame");
	ASSERT_TRUE(mixer);
	EXPECT_FLOAT_EQ(mixer->Volume("SFX"), 1);
	// -6.0206 decibels is a factor of one half. The volume of a group includes the master's, so
	// SFX comes to 0.5 * 0.5 = 0.25 while BGM has just the master's 0.5.
	EXPECT_TRUE(mixer->SetParameter("Master_Vol", -6.0206f));
	EXPECT_TRUE(mixer->SetParameter("SFX_Vol", -6.0206f));
	EXPECT_NEAR(mixer->Volume("SFX"), 0.25f, 1e-4f);
	EXPECT_NEAR(mixer->Volume("BGM"), 0.5f, 1e-4f);
	mixer->SetParameter("SFX_Vol", -200);
	float decibels = 0;
	EXPECT_TRUE(mixer->GetParameter("SFX_Vol", decibels));
	// Values are held at -80 at the lowest, and that floor counts as full silence: the volume is
	// exactly 0, not the 0.0001 that the formula would give.
	EXPECT_EQ(decibels, -80);
	EXPECT_EQ(mixer->Volume("SFX"), 0);
	EXPECT_FALSE(mixer->SetParameter("Nonsense", 0));

	EXPECT_FALSE(mixer->TransitionTo("Nonsense", 1));
	ASSERT_TRUE(mixer->TransitionTo("Muffled", 1));
	// A transition starts from the present value, so nothing has changed before the first frame.
	// Halfway from 1 to 0.35 an even fade would be at 0.675, and the wide limits leave the shape
	// of the curve open. A transition of 0 seconds takes effect without a frame.
	EXPECT_FLOAT_EQ(mixer->Treble("BGM"), 1);
	m_World.Run(0.5);
	float halfway = mixer->Treble("BGM");
	EXPECT_TRUE(halfway > 0.4f && halfway < 0.9f) << halfway;
	m_World.Run(1);
	EXPECT_NEAR(mixer->Treble("BGM"), 0.35f, 1e-4f);
	mixer->TransitionTo("Normal", 0);
	EXPECT_FLOAT_EQ(mixer->Treble("BGM"), 1);
}

TEST_F(SoundTest, ThePartsOfTheGameFindTheirSounds)
{
	for(const char *path :
	    {"Audio/Main/UISound/Button_Normal", "Audio/Main/UISound/Button_Purchase", "Audio/Main/UISound/Button_Equip",
	     "Audio/Main/UISound/Button_Envelope", "Audio/Main/UISound/SFX_Acquired", "Audio/Main/UISound/SFX_LevelUp",
	     "Dictionary/Audio/SFX_BB_Fire", "Dictionary/Audio/SFX_CL_Fire", "Dictionary/Audio/SFX_DD_Fire",
	     "Dictionary/Audio/SFX_BB_Water", "Dictionary/Audio/SFX_CL_Water", "Dictionary/Audio/SFX_DD_Water",
	     "Audio/InGame/BGM/Bgm_Ingame_Battle_01"})
		EXPECT_TRUE(FindClip(path)) << path;

	std::vector<Handle<SoundSource>> library = MakeSoundSources("Audio/InGame/SE/AudioSource");
	auto has = [&](const std::string &name) {
		return std::any_of(library.begin(), library.end(), [&](auto &source) { return source->GetName() == name; });
	};
	// Each entry is the start of a name and the number of its variants, counted from 1:
	// "FX_AA_Exp_0" with 3 stands for FX_AA_Exp_01 to FX_AA_Exp_03. Names are compared letter by
	// letter, so the odd spellings have to stay as they are in the sound library.
	const std::pair<const char *, int> sets[] = {{"FX_DepthCharge_Fire_0", 1},
	                                             {"FX_DepthCharge_Hit_0", 1},
	                                             {"FX_DepthCharge_Hit_Water_0", 1},
	                                             {"Effect_Ingame_Torpedo_Hit_0", 3},
	                                             {"FX_Plane_BombExp_0", 1},
	                                             {"Effect_Ingame_Hit_Warter_0", 2},
	                                             {"FX_Dive_Sonar_0", 1},
	                                             {"FX_Debuff_Flood_0", 1},
	                                             {"FX_Debuff_FIre_0", 1},
	                                             {"FX_Debuff_Break_0", 1},
	                                             {"FX_Plane_Dive_0", 1},
	                                             {"FX_Plane_Engine_Idle_0", 1},
	                                             {"FX_AA_Exp_0", 3},
	                                             {"FX_Plane_Fire_0", 1},
	                                             {"FX_Plane_Explosion_0", 2},
	                                             {"FX_Plane_BombDrop_0", 1},
	                                             {"FX_Plane_Fall_Ship_0", 1},
	                                             {"FX_Plane_Fall_Water_0", 1}};
	for(auto &[name, variants] : sets)
		for(int variant = 1; variant <= variants; variant++)
			EXPECT_TRUE(has(name + std::to_string(variant))) << name << variant;
	EXPECT_TRUE(has("FX_Plane_Crash"));
	EXPECT_EQ(library.front()->blend, 1);
	EXPECT_GT(library.front()->far, 100);

	auto count = [](const char *folder, const char *part) {
		std::vector<Ref<SoundClip>> clips = ClipsIn(folder);
		return std::count_if(clips.begin(), clips.end(), [&](auto &clip) { return clip->name.find(part) != std::string::npos; });
	};
	EXPECT_GE(count("Audio/Main/BGM", "Title"), 1);
	EXPECT_GE(count("Audio/Main/BGM", "Lobby"), 2);
	EXPECT_GE(count("Audio/Main/BGM", "Route"), 1);
	// Every piece in the two music folders has to last at least a minute.
	for(const char *folder : {"Audio/Main/BGM", "Audio/InGame/BGM"})
		for(const Ref<SoundClip> &piece : ClipsIn(folder))
			EXPECT_GE(piece->length, 60) << piece->name;
}

// --- What comes out of the loudspeakers.

namespace {
constexpr double kSilence = 0.0001; // the device itself rounds with a breath of noise
} // namespace

class SoundRecordingTest : public SoundTest {
protected:
	// Sounds that the scene puts below the stage are destroyed with it after the recording, so
	// they cannot be heard in the next one. Whatever should play on has to be placed outside the
	// stage.
	template<class Scene>
	Loudness Record(float seconds, Scene scene)
	{
		Obj stage = NewObject("stage");
		const Loudness loudness = Listen(seconds, [&] { scene(*stage); });
		Destroy(stage);
		return loudness;
	}
};

TEST_F(SoundRecordingTest, SoundsComeFromTheirPlaceAndFadeWithDistance)
{
	Obj ears = NewObject("ears");
	ears->Add<SoundListener>();
	ears->SetPosition({100, 0, 0});
	auto fire = [&](Vec3 place) {
		return Record(1, [&](Object &stage) {
			Handle<SoundSource> gun = MakeSoundSource(kBlast, &stage);
			gun->GetObject().SetPosition(place);
			gun->Play();
		});
	};
	// The ears are at x = 100 and look along z, so 180 and 20 are both 80 away, to the right and
	// to the left. The other two shots are 640 and 4900 away: the first has to be faint but
	// audible, the second silent.
	Loudness right = fire({180, 0, 0}), left = fire({20, 0, 0}), far = fire({740, 0, 0}), gone = fire({5000, 0, 0});
	EXPECT_GT(right.right, right.left * 1.5);
	EXPECT_GT(left.left, left.right * 1.5);
	EXPECT_LT(far.right, right.right * 0.3);
	EXPECT_GT(far.right, kSilence * 2);
	EXPECT_LT(gone.right, kSilence);
	// After half a turn the same place lies to the left, so the left ear has to hear more than it
	// did before the turn.
	ears->SetEuler({0, 180, 0});
	EXPECT_GT(fire({180, 0, 0}).left, right.left * 1.3);
}

TEST_F(SoundRecordingTest, ImportantSoundsAreHeardAmongMany)
{
	auto crowd = [&](int priority) {
		return Record(0.5f,
		              [&](Object &stage) {
			              // The crowd competes with the blast for the voices. Each murmur is very
			              // quiet, so the loudness measured is mostly that of the blast, and tells
			              // whether it got a voice.
			              for(int i = 0; i < 200; i++) {
				              Handle<SoundSource> murmur = Place("Audio/Ambience/Harbour_Site", kZero, &stage);
				              murmur->volume = 0.0006f;
				              murmur->Play();
			              }
			              Handle<SoundSource> blast = Place(kBlast, kZero, &stage);
			              blast->priority = priority;
			              blast->Play();
		              })
		        .left;
	};
	// A lower number is more important: at 0 the blast is heard above the crowd, at 250 it gives
	// way to it.
	EXPECT_GT(crowd(0), crowd(250) * 5);
}

TEST_F(SoundRecordingTest, MusicPlaysOnAndTheMixerSilencesIt)
{
	Handle<SoundSource> music = Place("Audio/Main/BGM/Bgm_Title");
	music->group = "BGM";
	music->loop = true;
	// The music belongs to the test and not to the stage, so it plays on into the next recording.
	// That one has an empty scene, and whatever it hears can come from the music alone.
	Loudness loud = Record(3, [&](Object &) { music->Play(); });
	EXPECT_GT(loud.left, 0.003);
	Mixer::Find("Audio/InGame/Mixer/InGame")->SetParameter("BGM_Vol", -80);
	EXPECT_LT(Record(1, [](Object &) {}).left, kSilence);
	Mixer::Find("Audio/InGame/Mixer/InGame")->SetParameter("BGM_Vol", 0);
}

TEST_F(SoundRecordingTest, MusicGoesOnWhereALoopHasSoundedBefore)
{
	// Both recordings let the murmur sound for a frame and stop it before the music begins; they
	// differ in its loop flag alone. If the flag had an effect on the sound that follows, the two
	// would not agree to 1 percent.
	auto music = [&](bool afterLoop) {
		return Record(5,
		              [&](Object &stage) {
			              Handle<SoundSource> murmur = Place("Audio/Ambience/Harbour_Site", kZero, &stage);
			              murmur->volume = 0.0006f;
			              murmur->loop = afterLoop;
			              murmur->Play();
			              m_World.Frame(0.01);
			              murmur->Stop();
			              m_World.Frame(0.01);
			              Place("Audio/Main/BGM/Bgm_Title", kZero, &stage)->Play();
		              })
		        .left;
	};
	const double alone = music(false);
	EXPECT_NEAR(music(true), alone, alone * 0.01);
}

// --- Scores.

TEST(ScoreTest, AMistakeIsNamedWithItsLine)
{
	// A small orchestra of strings is enough for these scores, which name no other instrument.
	Orchestra orchestra("section strings", "orchestra", {});
	auto message = [&](const std::string &line) {
		try {
			// The line under test is the fifth of the score, which is why the message has to say
			// "test:5". The chords last 8 beats in bars of 4, and the line has to fill them.
			ReadScore("piece P meter=4\npart a strings\nsection A\nchords C:4 G:4\n" + line + "\nplay A\n", "test", orchestra);
		} catch(const DataError &error) {
			return std::string(error.what());
		}
		return std::string();
	};
	EXPECT_EQ(message("a C4:4 | D4:4"), "");
	// The bar line comes after 3 of 4 beats. In the next case the bar is full but the line ends
	// after 4 of the 8 beats, and the message gives that number.
	EXPECT_NE(message("a C4:3 | D4:4").find("test:5: a bar ends"), std::string::npos);
	EXPECT_NE(message("a C4:4").find("4.0"), std::string::npos);
	EXPECT_NE(message("a H4:4 D4:4").find("'H4'"), std::string::npos);
	EXPECT_NE(message("b C4:8").find("no part 'b'"), std::string::npos);
}

TEST(ScoreTest, MusicGoesOnWhereItWasPaused)
{
	Orchestra orchestra("section strings", "orchestra", {});
	Score score = ReadScore("piece P tempo=60\npart a strings\nsection A\nchords C:8\na -:4 C4:4\nplay A\n", "test", orchestra);
	auto loudest = [&](double from) {
		// One second in stereo: Read counts frames, and a frame takes two samples, so the buffer
		// has to be twice as long as the number passed.
		std::vector<float> samples(dsp::kRate * 2);
		MusicPlayer(score, from).Read(samples.data(), dsp::kRate);
		return *std::max_element(samples.begin(), samples.end());
	};
	// At tempo 60 a beat lasts one second. The part rests for 4 beats, so the first second is
	// silent, and a player that starts at 4 meets the note at once.
	EXPECT_EQ(loudest(0), 0);
	EXPECT_GT(loudest(4), 0.001f);
}

TEST(ScoreTest, PatternsFollowTheChords)
{
	Orchestra orchestra("section strings", "orchestra", {});
	Score score = ReadScore("piece P\npart bass strings\npart arp strings\npart pad strings\nsection A\nchords C:4 G/B:4\n"
	                        "bass bass C2 :2 R 5\narp arp C4 :1 1 2 3 4\npad pad 3 C4 C5\nplay A A\n",
	                        "test", orchestra);
	auto pitches = [&](size_t part) {
		std::vector<int> all;
		// The section of 8 beats is played twice; the first round is enough to check the pitches.
		for(const ScoreNote &note : score.parts[part].notes)
			if(note.beat < 8)
				all.push_back(note.pitch);
		return all;
	};
	EXPECT_EQ(score.beats, 16);
	// Root and fifth, 2 beats each, upward from C2: 36 and 43 over C. Over G/B the root is the
	// note after the stroke, so B and D give 47 and 50.
	EXPECT_EQ(pitches(0), (std::vector<int>{36, 43, 47, 50}));
	// The numbers count the chord's notes upward from C4, whatever the root is. Over G/B the first
	// one is therefore D at 62, then G, B and the next D.
	EXPECT_EQ(pitches(1), (std::vector<int>{60, 64, 67, 72, 62, 67, 71, 74}));
	std::vector<int> pad = pitches(2);
	ASSERT_EQ(pad.size(), 6u);
	// Three voices for each of two chords. The same voice is 3 places further on, and it may move
	// by 2 semitones at most, as from E G C to D G B with steps of 2, 0 and 1.
	for(size_t i = 0; i < 3; i++)
		EXPECT_LE(std::abs(pad[i + 3] - pad[i]), 2) << "voices move by steps";
}
