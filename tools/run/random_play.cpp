// A player who knows nothing and tries everything, while days pass, answers go wrong, the game is restarted and others
// sign in; most of it while a popup or a battle's result waits for an answer:
//
//     random 20000 7       plays that many frames by that seed, then goes home and tells which windows she has reached
//     athome               the lobby's home is free, nothing is under way, and game and back end agree
//
// Whatever she does is a step of a journey, so a failure prints the journey that replays it; that also lies among
// the pictures as replay.txt, even after a crash. Now and then she has to find her way home, which shows up screens
// without a way out and input that stays locked. tools/commands/random_play.sh plays seed after seed.

#include <cstdio>
#include <fstream>

#include "backend/agreement.h"
#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "battle/control/manager_game.h"
#include "engine/data/format.h"
#include "engine/draw/device.h"
#include "engine/journey/player.h"
#include "engine/platform/platform.h"
#include "engine/ui/controls.h"
#include "lobby/frame/manager_ui.h"
#include "tools/run/agreement_check.h"
#include "tools/run/rout_step.h"
#include "tools/run/sight.h"

namespace {

constexpr int kSecond = 30;                    // frames
constexpr int kLongestWayHome = 900 * kSecond; // a new player's leads through her first battle and its lessons
constexpr int kLongestLock = 60 * kSecond;

constexpr const char *kMishaps[] = {"answers late", "answers late", "answers late",      "answers late", "answers twice",
                                    "answers fail", "answers lost", "answers malformed", "answers refuse", "network off",
                                    "network off",  "ads off",      "ads unshown",       "ads unpaid"};
constexpr const char *kLeaps[] = {"1m", "5m", "20m", "1h", "3h", "8h", "8h", "1d", "1d", "3d", "9d"};
constexpr const char *kPauses[] = {"0", "0.1", "0.2", "0.3", "0.3", "0.4", "0.4", "0.4", "0.5", "0.7", "1.5"};
constexpr const char *kShortPauses[] = {"0", "0", "0", "0.03", "0.07", "0.1", "0.13", "0.2", "0.4"};
constexpr const char *kTexts[] = {"Nelson", "Yi Sun-sin", "Ruyter7", "이순신",    "",
                                  "x",      "0",          "12",      "<b>#1</b>", "A name that is far too long for any field"};
constexpr const char *kAccounts[] = {"new", "captain", "veteran", "rival"};
constexpr const char *kHelm[] = {"Up", "Down", "Left", "Right", "Space"};
constexpr const char *kTurnsOfBattle[] = {"sink enemies",  "sink enemies", "sink enemies", "sink enemies 1",
                                          "sink allies 1", "sink allies",  "timeleft 2"};

std::string Place(Vec2 point) { return "@" + Format(int(point.x)) + "," + Format(int(point.y)); }

bool IsFighting()
{
	const Handle<Manager_Game> &battle = Manager_Game::Instance();
	return battle && battle->m_IsInit && battle->m_GameSequence == SequenceType::Play && !battle->m_GamePauseState;
}

bool IsResultShown()
{
	const Handle<Manager_Game> &battle = Manager_Game::Instance();
	return battle && battle->m_IsInit && battle->m_GameSequence == SequenceType::Result;
}

std::string WhatIsUnsettled()
{
	const Manager_Playfab &player = *Manager_Playfab::Instance();
	if(!player.OwedCreditList.empty())
		return "the credit of '" + player.OwedCreditList.front() + "' is owed";
	if(!ShouldRecordsAgree())
		return player.IsSettled() ? "the records are kept apart" : "writes are under way";
	return player.RecordsInDoubt ? "the records are in doubt" : "";
}

void AtHome(JourneyPlayer &, const JourneyWords &)
{
	if(const std::string hindrance = WhatHidesHome(); !hindrance.empty())
		throw JourneyFailed(hindrance);
	if(const std::string unsettled = WhatIsUnsettled(); !unsettled.empty())
		throw JourneyFailed(unsettled);
	CompareRecords();
}

// She changes it with every outing: one mood finds what lies deep, another what only haste or bad luck brings about.
struct Mood {
	int BackEvery, EventEvery; // steps
	float Leaving, Confirming; // weights of the controls that close a window, and of main actions
	bool IsHasty;
};
constexpr Mood kMoods[] = {{14, 40, 1, 1, false},
                           {60, 40, 0.2f, 4, false},
                           {200, 80, 0.05f, 12, false},
                           {8, 40, 1, 4, true},
                           {30, 8, 0.4f, 6, true}};

// Chooses among controls. One is interesting while it is new, and while it brings others into reach that are.
class Curiosity {
public:
	const Touchable &Choose(const std::vector<Touchable> &controls, const Mood &mood, RandomSource &chance)
	{
		constexpr float kByHabit = 0.4f; // so that what needs several steps in one window gets done, too
		Learn(controls);
		std::map<std::string_view, int> alike;
		for(const Touchable &control : controls)
			alike[control.Kind]++;

		const bool byHabit = chance.Value() < kByHabit;
		const Touchable *chosen = &controls.front();
		float sum = 0;
		for(const Touchable &control : controls) {
			const float liking = control.Leaves ? mood.Leaving : control.Confirms ? mood.Confirming : 1;
			const float weight = liking * (byHabit ? 1 : std::pow(Interest(control), 3.f)) / float(alike[control.Kind]);
			sum += weight;
			if(chance.Value() * sum <= weight)
				chosen = &control;
		}
		m_Last = &m_Paths[chosen->Path];
		m_Last->Touches++;
		m_Kinds[chosen->Kind]++;
		return *chosen;
	}

	// What shows next is not the last control's doing.
	void LoseThread() { m_Last = nullptr; }

private:
	struct Known {
		int Touches = 0;
		float LeadsTo = 0;
	};

	void Learn(const std::vector<Touchable> &controls)
	{
		constexpr float kFaded = 0.75f; // of the interest, with each step that it lies further away
		std::set<std::string> inReach;
		float best = 0;
		for(const Touchable &control : controls) {
			inReach.insert(control.Path);
			if(!m_InReach.contains(control.Path))
				best = std::max(best, Interest(control));
		}
		m_InReach = std::move(inReach);
		if(m_Last)
			m_Last->LeadsTo = Lerp(m_Last->LeadsTo, best * kFaded, best * kFaded > m_Last->LeadsTo ? 1 : 0.5f);
	}

	float Interest(const Touchable &control)
	{
		const Known &known = m_Paths[control.Path];
		return std::max(1 / float(1 + known.Touches + m_Kinds[control.Kind] / 2), known.LeadsTo);
	}

	std::map<std::string, Known> m_Paths;
	std::map<std::string, int> m_Kinds; // touches
	std::set<std::string> m_InReach;    // at the last look
	Known *m_Last = nullptr;
};

class RandomPlayer {
public:
	RandomPlayer(JourneyPlayer &player, unsigned seed) : m_Player(player), m_Journey(player.Played())
	{
		m_Chance.Seed(seed);
		m_Replay.open(player.PathInPictures("replay.txt"));
		m_Replay << m_Journey;
	}

	void Play(int frames)
	{
		try {
			while(m_Frames < frames) {
				m_Mood = kMoods[m_Chance.Range(0, int(std::size(kMoods)))];
				const bool isBusy = OneIn(5); // the machine
				if(isBusy)
					Do("frames uneven " + Format(m_Chance.Range(1, 1000)));
				Roam(std::min(frames, m_Frames + m_Chance.Range(20, 240) * kSecond));
				GoHome();
				if(isBusy)
					Do("frames even");
				if(m_Frames < frames && OneIn(4))
					LetAnotherPlay();
			}
		} catch(const std::exception &) {
			std::printf("This journey replays it:\n%s", m_Journey.c_str());
			Report();
			throw;
		}
		Report();
	}

private:
	bool OneIn(int times) { return m_Chance.Range(0, times) == 0; }

	template<size_t count>
	std::string AnyOf(const char *const (&words)[count])
	{
		return words[m_Chance.Range(0, int(count))];
	}

	std::string AnyPlace()
	{
		const int x = m_Chance.Range(0, GetScreen().width), y = m_Chance.Range(0, GetScreen().height);
		return Place(Vec2(x, y));
	}

	void Do(const std::string &step, const std::string &remark = "")
	{
		const std::string line = step + (remark.empty() ? "" : "   # " + remark);
		m_Journey += line + "\n";
		m_Replay << line << std::endl;
		const int before = World::Get().Clock.Frame();
		m_Player.PlayAll(line, "at frame " + Format(m_Frames));
		m_Frames += std::max(World::Get().Clock.Frame() - before, 0);
		if(World::Get().IsQuitting())
			return Do(m_ExcusesRefusals ? "kill" : "restart");
		m_Windows.Look();
		NoteWrites();
	}

	void NoteWrites()
	{
		const Handle<Manager_Playfab> &player = Manager_Playfab::Instance();
		if(!player)
			return;
		auto note = [this](const Records<SendData> &writes) {
			for(const Ref<SendData> &write : writes)
				m_Writes.insert(write->DataType + "/" + write->ActionType);
		};
		note(player->SendDataList);
		for(const Ref<QueuedFunction> &call : player->FunctionStack)
			note(call->Writes);
	}

	void Roam(int until)
	{
		for(m_LastChoice = m_Frames; m_Frames < until && m_Frames - m_LastChoice < kLongestLock / 3;) {
			if(!m_Mishap.empty() && m_Frames >= m_MishapEnd)
				EndMishap();
			const bool isAsked = m_Windows.IsPopupShown() || IsResultShown();
			const int eventEvery = isAsked ? std::max(m_Mood.EventEvery / 4, 4) : m_Mood.EventEvery;
			if(OneIn(eventEvery) && m_Frames - m_LastChoice < 2 * kSecond)
				LetSomethingHappen();
			else if(OneIn(m_Mood.BackEvery * (IsFighting() ? 4 : 1)))
				PressBack();
			else
				Act();
			if(const std::string pause = m_Mood.IsHasty ? AnyOf(kShortPauses) : AnyOf(kPauses); pause != "0")
				Do("wait " + pause);
		}
	}

	// By the back key as far as that leads, and else by trying.
	void GoHome()
	{
		EndMishap();
		m_Mood = kMoods[0];
		m_LastChoice = m_Frames;
		for(const int end = m_Frames + kLongestWayHome; m_Frames < end && m_Frames - m_LastChoice < kLongestLock;) {
			if(WhatHidesHome().empty()) {
				if(WhatIsUnsettled().empty())
					break;
			} else if(CanRout() && OneIn(4))
				Do(OneIn(2) ? "rout enemies" : "rout allies");
			else if(IsFighting() || !BackLeadsOut())
				Act();
			Do("wait 0.5");
		}
		Do("athome");
		if(std::exchange(m_ExcusesRefusals, false))
			Do("excuse \"\"");
	}

	void LetAnotherPlay()
	{
		std::string account = AnyOf(kAccounts);
		while(account == Manager_Playfab::PlayedLast())
			account = AnyOf(kAccounts);
		for(const std::string &step :
		    {std::string("tap \"Top/Option\""), std::string("tap \"Group_General/Logout\""),
		     std::string("within 60 hover \"Sequence/Login/Account/SignIn\""), std::string("wait 0.5"),
		     "type \"Account/CustomAccount\" \"" + account + "\"", std::string("tap \"Sequence/Login/Account/SignIn\"")})
			Do(step);
	}

	// Where it has led nowhere it is seldom tried again: it would close each popup through which the way leads.
	bool BackLeadsOut()
	{
		auto depth = [] { return Manager_UI::Instance() ? Manager_UI::Instance()->WindowSegments().size() : 1; };
		const size_t before = depth();
		if((before == 1 || before == m_DepthWithoutBack) && !OneIn(10))
			return false;
		PressBack();
		Do("wait 0.5");
		m_DepthWithoutBack = depth() < before ? 0 : before;
		return depth() < before;
	}

	void PressBack()
	{
		m_Curiosity.LoseThread();
		Do("key Escape", Manager_UI::Instance() ? Manager_UI::Instance()->CurrentWindow : "");
	}

	void Act()
	{
		if(IsFighting() && OneIn(3))
			return Fight();
		const std::vector<Touchable> controls = FindTouchables(m_Chance);
		if(!controls.empty())
			m_LastChoice = m_Frames;
		if(controls.empty() || OneIn(15))
			return TouchAnywhere();
		Use(m_Curiosity.Choose(controls, m_Mood, m_Chance), controls);
	}

	void Use(const Touchable &control, const std::vector<Touchable> &others)
	{
		const std::string place = Place(control.Point);
		if(control.Element->Get<InputField>() && OneIn(2))
			Type(control);
		else if(m_Mood.IsHasty && OneIn(control.Drags ? 4 : 20))
			Fumble(control);
		else if(control.Drags && (!control.Taps || OneIn(2))) {
			const Touchable &other = others[size_t(m_Chance.Range(0, int(others.size())))];
			if(OneIn(4))
				Do("scroll " + place + " " + Format(m_Chance.Range(-12, 6)), control.Path);
			else
				Do("drag " + place + " " + (OneIn(2) ? Place(other.Point) : AnyPlace()), control.Path);
		} else if(OneIn(25))
			Do("hold " + place + " 1.2", control.Path);
		else
			do
				Do("tap " + place, control.Path);
			while(OneIn(10));
	}

	// Something else happens while the finger is down.
	void Fumble(const Touchable &control)
	{
		const std::string end = control.Drags ? AnyPlace() : Place(control.Point);
		Do("finger down " + Place(control.Point), control.Path);
		Do("finger to " + end);
		if(OneIn(3))
			Do("advance " + AnyOf(kLeaps));
		else
			PressBack();
		Do("wait " + AnyOf(kPauses));
		Do("finger up " + end);
	}

	// Any other name at the title would make every player a new one.
	void Type(const Touchable &field)
	{
		const bool isAccount = field.Element->GetName() == "CustomAccount"; // the field may be gone before all is typed
		Do("tap " + Place(field.Point), field.Path);
		for(const char *step : {"press Control", "key A", "release Control", "key Backspace"})
			Do(step);
		Do("write \"" + (isAccount ? AnyOf(kAccounts) : AnyOf(kTexts)) + "\"");
	}

	void TouchAnywhere()
	{
		const std::string place = AnyPlace();
		if(OneIn(3))
			Do("drag " + place + " " + AnyPlace());
		else if(OneIn(6))
			Do(IsPhone() ? "pinch " + place + (OneIn(2) ? " 2" : " 0.5") : "scroll " + place + (OneIn(2) ? " 3" : " -3"));
		else
			Do("tap " + place);
	}

	// Most battles are cut short, or little else would be played.
	void Fight()
	{
		m_LastChoice = m_Frames;
		if(OneIn(12))
			Do(AnyOf(kTurnsOfBattle));
		else if(OneIn(8))
			Do("wait 5");
		else if(OneIn(6)) {
			const std::string key = AnyOf(kHelm);
			for(const std::string &step : {"press " + key, std::string("wait 1"), "release " + key})
				Do(step);
		} else
			TouchAnywhere();
	}

	void LetSomethingHappen()
	{
		if(OneIn(600 / m_Mood.EventEvery)) {
			m_Curiosity.LoseThread();
			Do(OneIn(2) && !m_ExcusesRefusals ? "restart" : "kill");
		} else if(OneIn(2))
			Do("advance " + AnyOf(kLeaps));
		else if(OneIn(4))
			Do("wait 12");
		else if(OneIn(8)) {
			for(const char *step : {"focus off", "wait 1", "focus on"})
				Do(step);
		} else if(m_Mishap.empty()) {
			m_Mishap = AnyOf(kMishaps);
			m_MishapEnd = m_Frames + m_Chance.Range(2, 30) * kSecond;
			if(m_Mishap == "answers refuse" && !std::exchange(m_ExcusesRefusals, true))
				Do("excuse \"A write is refused\"");
			Do("service " + m_Mishap);
		}
	}

	void EndMishap()
	{
		if(const std::string mishap = std::exchange(m_Mishap, ""); !mishap.empty())
			Do("service " + mishap.substr(0, mishap.find(' ')) + " on");
	}

	void Report() const
	{
		std::printf("Frames played: %d\n", m_Frames);
		m_Windows.Print();
		PrintNames("Writes made", m_Writes);
		std::fflush(stdout);
	}

	JourneyPlayer &m_Player;
	RandomSource m_Chance;
	Curiosity m_Curiosity;
	WindowsSeen m_Windows;
	std::set<std::string> m_Writes;
	std::string m_Journey;
	std::ofstream m_Replay;
	int m_Frames = 0;
	int m_LastChoice = 0; // the frame in which there was last something to do
	Mood m_Mood = kMoods[0];
	size_t m_DepthWithoutBack = 0;
	std::string m_Mishap; // a service and its setting
	int m_MishapEnd = 0;
	bool m_ExcusesRefusals = false; // until she is home: one brings others about
};

void PlayAtRandom(JourneyPlayer &player, const JourneyWords &words)
{
	RandomPlayer(player, unsigned(ToNumber(words[1]))).Play(int(ToNumber(words[0])));
}

const JourneyStep s_Steps[] = {{"random", 2, 2, PlayAtRandom}, {"athome", 0, 0, AtHome}};

} // namespace
