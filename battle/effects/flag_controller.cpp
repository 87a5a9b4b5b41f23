/*
 * Turns the wind's speed into a running phase and a strength, and writes both to the cloth's
 * material in each step. OnCreated settles which kind of flag this is and finds its parts; OnStep
 * relies on that choice. Blow changes curSpeed after the cloth has been set, so a new speed shows
 * in the next step.
 */
#include "battle/effects/flag_controller.h"

#include "engine/draw/renderer.h"

COMPONENT(Flag_Controller, isHigh, isLobby, isSignal, maxSpeed, curSpeed)

namespace {

void Wave(Material &cloth, float phase, float strength)
{
	cloth.SetNumber("_WaveSpeed", phase);
	cloth.SetNumber("_WaveStrength", strength);
}

} // namespace

void Flag_Controller::OnCreated()
{
	// Signals rule out the high cloth, and gusts need it. In this order a signal flag loses both,
	// so Blow never turns a "High" that was not looked for.
	isHigh &= !isSignal;
	isLobby &= isHigh;
	if(isSignal)
		CollectSignals();
	else
		ChooseCloth();
	if(isLobby)
		StartGust(maxSpeed * 0.5f);
}

// Now, because a ship takes the strings away to her halyards.
void Flag_Controller::CollectSignals()
{
	for(const Obj &string : GetObject().Children())
		for(const Obj &flag : string->Children())
			m_Signals.push_back({flag->Get<Renderer>()->GetMaterial(), EffectRandom().Range(0.9f, 1.1f)});
}

void Flag_Controller::ChooseCloth()
{
	const Obj refFlag = Find("Ref"), low = Find("Low");
	high = Find("High");
	refFlag->SetActive(false);
	high->SetLocalScale(refFlag->GetLocalScale());
	low->SetLocalScale(refFlag->GetLocalScale());
	high->SetActive(isHigh);
	low->SetActive(!isHigh);
	flagMat = (isHigh ? high : low)->Find<Renderer>("Flag")->GetSharedMaterial();
	if(!isHigh)
		return;
	for(size_t i = 0; i < m_Bones.size(); i++) {
		const std::string bone = "Bone/Flag0" + std::to_string(i + 1);
		m_Bones[i] = {high->Find(bone + "_Constraint"), high->Find(bone + "_Fold"), high->Find(bone + "_Extend")};
	}
}

void Flag_Controller::OnStep()
{
	const float seconds = World::Get().Clock.Delta();
	const float speed = curSpeed / maxSpeed;
	// Summed up step by step, so that a change of wind does not make the phase jump; a wind of 20
	// adds 1 a second.
	wave += seconds * curSpeed * 0.05f;
	for(const Signal &signal : m_Signals)
		Wave(*signal.material, wave * signal.offset, speed);
	if(isSignal)
		return;
	Wave(*flagMat, wave, speed * (isHigh ? 0.5f : 1.5f));
	// The points reach their extended places at 0.8 of maxSpeed.
	if(isHigh)
		for(const Bone &bone : m_Bones)
			bone.point->SetLocalPosition(Lerp(bone.fold->GetLocalPosition(), bone.extend->GetLocalPosition(), speed * 1.25f));
	if(isLobby)
		Blow(seconds);
}

void Flag_Controller::StartGust(float startSpeed)
{
	m_Gust = {.direction = EffectRandom().Range(-45.f, 45.f),
	          .speed = EffectRandom().Range(0.f, maxSpeed * 0.75f),
	          .time = EffectRandom().Range(10.f, 20.f),
	          .startDirection = high->GetLocalEuler().z,
	          .startSpeed = startSpeed};
}

// A strong gust from far to one side takes hold the fastest; one from the other side changes nothing.
void Flag_Controller::Blow(float seconds)
{
	m_Gust.timer += seconds;
	// Speed 20 towards 45 degrees gives 2 * 0.45 = 0.9 at the gust's end.
	const float share = m_Gust.speed * 0.1f * (m_Gust.timer / m_Gust.time) * m_Gust.direction * 0.01f;
	curSpeed = Lerp(m_Gust.startSpeed, m_Gust.speed, share);
	high->SetLocalEuler({0, 0, LerpAngle(m_Gust.startDirection, m_Gust.direction, share)});
	// The next gust sets out from the speed and angle reached, without a jerk.
	if(m_Gust.timer >= m_Gust.time)
		StartGust(curSpeed);
}
