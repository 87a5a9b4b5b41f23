// The film of a new ship: she steams through one to four cuts, by her grade, and comes to rest under confetti and
// fireworks. Each cut moves an "Eye" and an "Aim" that are measured in lengths of the ship, so that one film frames
// a destroyer as well as a carrier.

#include "core/kit/fade_canvas.h"
#include "core/kit/manager_audio.h"
#include "core/models/model_library.h"
#include "engine/effects/particles.h"
#include "engine/motion/timeline.h"
#include "lobby/equipment/ship_presentation.h"

// Runs a film as a list of timelines under one counter. StartDirector sets the ship and plays the
// first cut, each cut that stops raises curProgress, and at maxProgress the closing shot takes
// over, whether the cuts ran out or were skipped. OnLateStep moves the ship and places the camera
// by the Eye and Aim of the timeline that PlayCut chose last. Nothing follows the closing shot by
// itself: the film rests there until CinematicEnds silences it and hides the ship. Ships stay
// under ShipPos by name and are used again.
class Manager_Cinematic_v2 : public ShipFilm {
public:
	void OnCreated() override;
	void OnLateStep() override;
	void OnDestroyed() override;

	void StartDirector(const std::string &model, int grade) override;
	bool isPreEnd() const override { return curProgress == maxProgress; }
	void SkipDirector() override;
	void CinematicEnds() override;

private:
	void ShipSetting(const std::string &shipName);
	void LaunchShip(const std::string &shipName);
	void PlayCut();
	void Director_Stopped(Timeline &director);
	void BeginClosing();
	void Flash(float fade);
	Routine fadeDelay(float time);
	void Celebrate(bool isOn);
	Handle<SoundSource> Sound(int number) const { return Find<SoundSource>("Audio_Cinematic/Audio_0" + std::to_string(number)); }

	static constexpr int kCuts = 4, kSounds = 6;
	static constexpr float kSpeed = 1.6f, kUsualLength = 20, kFlashHold = 0.25f, kOpeningFade = 1, kCutFade = 0.5f,
	                       kClosingFade = 2;

	Handle<FadeCanvas> fadeCanvas;
	std::vector<Handle<Timeline>> directors; // the cuts, then the closing shot
	int maxProgress = 0, curProgress = 0;
	Obj ship, shipPos;
	Obj m_Wakes; // of her class; none for a ship that was presented before
	Obj m_Camera, m_Eye, m_Aim;
	float m_Length = kUsualLength;
	RoutineHandle m_Flash;
};

COMPONENT(Manager_Cinematic_v2)

namespace {

struct ShipClass {
	std::string_view Mark;
	const char *Wakes;
	float Smoke;
};
// Searched from the top, and the empty mark matches any name, so the search can't run off the end.
// That row has to stay last, or it would hide the rows below it.
constexpr ShipClass kClasses[] = {
        {"BB_", "Particle_BB", 1.75f}, {"CV_", "Particle_BB", 1.75f}, {"CL_", "Particle_CL", 1.35f}, {"", "Particle_DD", 1}};

void MuteMusic(bool isMuted)
{
	if(Manager_Audio::Instance() && Manager_Audio::Instance()->m_BGM)
		Manager_Audio::Instance()->m_BGM->mute = isMuted;
}

} // namespace

void Manager_Cinematic_v2::OnCreated()
{
	fadeCanvas = GetObject().GetBelow<FadeCanvas>();
	shipPos = Find("ShipPos");
	m_Camera = Find("Camera");
	// The order found here is the order of play: curProgress is the index into this list, and its
	// last entry is the closing shot.
	directors = GetObject().GetAllBelow<Timeline>();
	for(const Handle<Timeline> &director : directors)
		director->OnStopped(this, [this](Timeline &stopped) { Director_Stopped(stopped); });
}

// An error may lead to the title in the middle of a film.
void Manager_Cinematic_v2::OnDestroyed() { MuteMusic(false); }

void Manager_Cinematic_v2::OnLateStep()
{
	if(!m_Eye)
		return;
	if(curProgress < maxProgress)
		shipPos->Translate(kForward * kSpeed * World::Get().Clock.Delta());
	// The cuts are composed for 16:9; on a narrower screen the same length of her is seen from further away.
	const float back = std::max(1.f, 16 / 9.f * float(GetScreen().height) / float(GetScreen().width));
	// On 16:9 back is 1 and nothing changes. On 4:3 it is 16/9 * 3/4 = 1.33, so the eye moves a
	// third further from the aim along the same line.
	const Vec3 aim = m_Aim->GetLocalPosition(), eye = aim + (m_Eye->GetLocalPosition() - aim) * back;
	m_Camera->SetPosition(shipPos->GetPosition() + eye * m_Length);
	m_Camera->LookAt(shipPos->GetPosition() + aim * m_Length);
}

void Manager_Cinematic_v2::StartDirector(const std::string &model, int grade)
{
	curProgress = 0;
	// Grades 1 and 2 get one cut, grade 4 gets three, and from grade 5 on there are four.
	maxProgress = std::clamp(grade - 1, 1, kCuts);
	shipPos->SetLocalPosition(Vec3(0));
	ShipSetting(model);
	MuteMusic(true);
	fadeCanvas->color = {0, 0, 0, 1};
	fadeCanvas->opacity = 1;
	fadeCanvas->FadeIn(kOpeningFade);
	PlayCut();
}

// A model is made once and waits hidden for her next time.
void Manager_Cinematic_v2::ShipSetting(const std::string &shipName)
{
	m_Wakes = nullptr;
	ship = shipName.empty() ? nullptr : shipPos->TryFind(shipName);
	if(!ship && !shipName.empty())
		LaunchShip(shipName);
	// Without a model the film still plays, and m_Length keeps the value it had before.
	if(!ship)
		return;
	ship->SetActive(true);
	m_Length = glm::distance(ship->Find("Pos_WakeF")->GetPosition(), ship->Find("Pos_WakeB")->GetPosition());
	for(const Obj &child : ship->Children())
		if(child->GetName() == "smoke_PS")
			child->Get<ParticleSystem>()->Play();
}

void Manager_Cinematic_v2::LaunchShip(const std::string &shipName)
{
	const Obj model = FindModel(ShipBundleOf(shipName), shipName);
	if(!model)
		return Log("There is no model of " + shipName);
	ship = Clone(model, shipPos->GetPosition(), shipPos->GetRotation(), shipPos);
	// ShipSetting looks for this name next time; without it every film would make another copy.
	ship->SetName(shipName);
	ship->SetLocalScale(Vec3(kModelScale));

	const ShipClass &kind = *std::ranges::find_if(kClasses, [&](const ShipClass &row) { return shipName.starts_with(row.Mark); });
	for(const Obj &anchor : ship->Children())
		if(anchor->GetName().starts_with("Pos_Smoke")) {
			const Obj smoke = Clone(shipPos->Find("Particles/Particle_Smoke"), anchor->GetPosition(), ship->GetRotation(), ship);
			smoke->SetName("smoke_PS");
			// The smoke hangs below the scaled ship, so the division cancels her scale and leaves
			// kind.Smoke as its size.
			smoke->SetLocalScale(Vec3(kind.Smoke / kModelScale));
		}
	m_Wakes = shipPos->Find("Particles")->Find(kind.Wakes);
	m_Wakes->Find("Front_Wake")->SetPosition(ship->Find("Pos_WakeF")->GetPosition());
	m_Wakes->Find("Back_Wake")->SetPosition(ship->Find("Pos_WakeB")->GetPosition());
	m_Wakes->SetActive(true);
}

void Manager_Cinematic_v2::PlayCut()
{
	// With maxProgress 2, timelines 0 and 1 play and then the last one; those between are passed
	// over.
	Timeline &director = *(isPreEnd() ? directors.back() : directors[size_t(curProgress)]);
	m_Eye = director.Find("Eye");
	m_Aim = director.Find("Aim");
	director.Play();
	if(isPreEnd())
		return;
	Sound(curProgress)->Play();
	if(curProgress == 1 && m_Wakes)
		for(const Obj &wake : m_Wakes->Children())
			wake->Get<ParticleSystem>()->Play();
}

void Manager_Cinematic_v2::Director_Stopped(Timeline &director)
{
	// Stops of the closing shot and of a skipped cut end here. The counter is tested first because
	// after CinematicEnds it may be 5, which is no index of four cuts and a closing shot.
	if(curProgress >= maxProgress || directors[size_t(curProgress)] != &director)
		return;
	if(++curProgress == maxProgress)
		return BeginClosing();
	Flash(kCutFade);
	PlayCut();
}

void Manager_Cinematic_v2::BeginClosing()
{
	Flash(kClosingFade);
	if(m_Wakes)
		m_Wakes->SetActive(false);
	Celebrate(true);
	Sound(kCuts)->Play();
	Sound(kCuts + 1)->Play();
	PlayCut();
}

void Manager_Cinematic_v2::SkipDirector()
{
	if(curProgress >= maxProgress)
		return;
	// The counter moves on before Stop, so that Director_Stopped, if it hears of this stop,
	// doesn't begin the closing a second time.
	const int skipped = std::exchange(curProgress, maxProgress);
	directors[size_t(skipped)]->Stop();
	BeginClosing();
}

void Manager_Cinematic_v2::CinematicEnds()
{
	curProgress = maxProgress + 1;
	StopRoutine(m_Flash);
	Celebrate(false);
	for(int number = 0; number < kSounds; ++number)
		Sound(number)->Stop();
	if(ship)
		ship->SetActive(false);
	MuteMusic(false);
	directors.back()->Stop();
}

void Manager_Cinematic_v2::Flash(float fade)
{
	// An older flash still in its hold would otherwise start its own fade in the middle of the new
	// one.
	StopRoutine(m_Flash);
	m_Flash = StartRoutine(fadeDelay(fade));
}

Routine Manager_Cinematic_v2::fadeDelay(float time)
{
	fadeCanvas->color = {1, 1, 1, 1};
	fadeCanvas->fade->SetColor(fadeCanvas->color);
	fadeCanvas->isFading = false;
	fadeCanvas->opacity = 1;
	co_await Seconds(kFlashHold);
	fadeCanvas->FadeIn(time);
}

void Manager_Cinematic_v2::Celebrate(bool isOn)
{
	const Obj festival = shipPos->Find("Particles/Festival");
	// The effects are made for a ship of length 20, so one of length 30 gets them at 1.5 times the
	// size.
	festival->SetLocalScale(Vec3(m_Length / kUsualLength));
	for(const Obj &effect : festival->Children()) {
		ParticleSystem &particles = *effect->Get<ParticleSystem>();
		particles.Clear();
		particles.Stop();
		if(isOn)
			particles.Play();
	}
}
