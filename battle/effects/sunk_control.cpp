/*
 * Takes a lost ship under, one step a frame. Once her status reads Destroy the sequence leaves
 * Afloat: Start draws the random figures, Explode heaves and tilts the body, ChooseEnding sends it
 * on to Flood or Roll, and both hand over to Founder. Drift runs before the stage, since the turns
 * move her by the velocity it sets. Init has to come first, as OnStep does nothing without a ship.
 */
#include "battle/effects/sunk_control.h"

#include <numbers>

#include "battle/units/ship/unit_control_ship.h"
#include "engine/draw/renderer.h"

COMPONENT(SunkControl)

namespace {

constexpr float kScrewStep = 10; // degrees a frame
constexpr float kQuarterTurn = std::numbers::pi_v<float> / 2;

// Each frame goes part of the way that is left, so every move eases towards its end.
float Hermite(float from, float to, float t) { return Lerp(from, to, t * t * (3 - 2 * t)); }
float Sinerp(float from, float to, float t) { return Lerp(from, to, std::sin(t * kQuarterTurn)); }
float Coserp(float from, float to, float t) { return Lerp(from, to, 1 - std::cos(t * kQuarterTurn)); }

// Heavy ships drift for longer, tilt less and take longer to go.
struct Ending {
	float driftTime;
	Vec2 sliding, floodTime, capsizeTime;
	Vec3 tilt; // the most
};
const Ending &EndingOf(const std::string &name)
{
	static constexpr Ending kHeavy{7, {0.03f, 0.06f}, {40, 50}, {13, 15.5f}, {3, 1.5f, 2}};
	static constexpr Ending kCruiser{5, {0.05f, 0.08f}, {32, 42}, {11, 13.5f}, {3.5f, 2, 4}};
	static constexpr Ending kDestroyer{3, {0.07f, 0.1f}, {24, 34}, {9, 11.5f}, {4, 2.5f, 6}};
	static constexpr Ending kOther{5, {0.025f, 0.04f}, {32, 42}, {11, 13.5f}, {3.5f, 2, 4}};
	auto has = [&name](const char *word) { return name.find(word) != name.npos; };
	// The first match wins, so the order matters: a name with both "CL" and "DD" in it counts as a
	// cruiser. The search minds upper and lower case.
	return has("BB") ? kHeavy : has("CL") ? kCruiser : has("DD") ? kDestroyer : has("CV") ? kHeavy : kOther;
}

float Draw(Vec2 range) { return EffectRandom().Range(range.x, range.y); }
float DrawWhole(int least, int most) { return float(EffectRandom().Range(least, most + 1)); }

Obj ChildContaining(const Object &body, const char *word)
{
	for(const Obj &child : body.Children())
		if(child->GetName().find(word) != std::string::npos)
			return child;
	return {};
}

} // namespace

void SunkControl::Init(UnitControl_Ship &shipControl)
{
	m_ShipControl = &shipControl;
	if(const Obj shafts = ChildContaining(GetObject(), "Shafts"))
		screw = shafts->Children();
	const Obj decals = ChildContaining(GetObject(), "Decal");
	if(!decals)
		return;
	damaged = decals->Children();
	for(const Obj &decal : damaged)
		decal->SetActive(false);
	decals->SetActive(true);
	m_DecalShare = damaged.empty() ? 0 : 1 / float(damaged.size());
}

void SunkControl::SetSunk()
{
	// OnStep calls this in each frame while her status is Destroy, so a sequence under way must
	// not start again.
	if(sunkSequence == Stage::Afloat)
		sunkSequence = Stage::Start;
}

void SunkControl::OnStep()
{
	if(!m_ShipControl)
		return;
	for(const Obj &shaft : screw)
		shaft->Rotate({0, 0, kScrewStep});
	ShowDamage();
	if(m_ShipControl->m_SlotStatus == ShipSlotStatus::Destroy)
		SetSunk();

	// While the computer sleeps nobody sinks.
	const float seconds = std::min(World::Get().Clock.RealDelta(), float(Clock::kLongestFrame));
	Drift(seconds);
	switch(sunkSequence) {
	case Stage::Start:
		return Start();
	case Stage::Explosion:
		return Explode(seconds);
	case Stage::Flooding:
		return Flood(seconds);
	case Stage::Rolling:
		return Roll(seconds);
	case Stage::Finished:
		return Founder(seconds);
	default:
		return;
	}
}

void SunkControl::ShowDamage()
{
	const float left = m_ShipControl->m_UnitControl->GetSurvivabilityPer();
	// With four places the share is 0.25: at 0.7 left, 3 * 0.25 is more and the last one shows,
	// but 2 * 0.25 is not. A heavy hit can show several at once. What is shown leaves the list, so
	// regained points do not hide it.
	while(!damaged.empty() && float(damaged.size() - 1) * m_DecalShare > left) {
		damaged.back()->SetActive(true);
		damaged.pop_back();
	}
}

// --- Going down

void SunkControl::Drift(float seconds)
{
	if(velocityTimer <= 0)
		return;
	velocityTimer -= seconds;
	velocity = Sinerp(velocityTimer * sliding * 0.05f, 0, seconds * velocityTimer);
}

void SunkControl::Start()
{
	const Handle<Renderer> body = Get<Renderer>();
	// The stage stays at Start, so this is tried again in the next frame.
	if(!body)
		return;
	m_BodyHeight = body->GetBounds().Size().y;
	const Ending &ending = EndingOf(GetName());
	timer2Max = Draw({2.5f, 3});
	sliding = Draw(ending.sliding);
	velocityTimer = ending.driftTime;
	timer3Max = Draw(ending.floodTime);
	timer4Max = Draw(ending.capsizeTime);
	timer5Max = 2 * timer4Max;
	for(int axis = 0; axis < 3; axis++)
		m_Tilt[axis] = Draw({-ending.tilt[axis], ending.tilt[axis]});
	downLength = -m_BodyHeight * Draw({0.1f, 0.2f});
	upLength = -m_BodyHeight * Draw({0.05f, 0.1f});
	goingRoll = Draw({-1, 1}) > 0;
	sunkSequence = Stage::Explosion;
}

// She is pressed down, and comes part of the way up again.
void SunkControl::Explode(float seconds)
{
	// The timers count in shares of timer2Max: at 2.5 seconds she goes down for 1.25 and up for
	// 1.25, while the tilt goes on through both.
	const float step = seconds / timer2Max;
	timer2Full += step;
	if(timer2Full < 1)
		TurnTowards(m_Tilt, Vec3(seconds * timer2Full));
	if(timer2Down < 0.5f) {
		timer2Down += step;
		SetHeight(Hermite(Height(), downLength, timer2Down / timer2Max));
	}
	if(timer2Down < 0.5f)
		return;
	timer2Up += step;
	SetHeight(Coserp(Height(), upLength, timer2Up / timer2Max));
	if(timer2Up >= 0.5f)
		ChooseEnding();
}

void SunkControl::ChooseEnding()
{
	// These are multiples of the tilt, and Flood multiplies by the tilt once more: a pitch of 3
	// with the factor 2 is 6 here and 18 there.
	if(goingRoll)
		finalRot = m_Tilt * Vec3{Draw({1, 2.5f}), DrawWhole(-1, 0), Draw({0.8f, 1.1f})};
	else
		finalRot = m_Tilt * Vec3{DrawWhole(1, 3), DrawWhole(1, 2), DrawWhole(2, 39)};
	sunkSequence = goingRoll ? Stage::Rolling : Stage::Flooding;
}

void SunkControl::Flood(float seconds)
{
	// timer3Max divides twice, here to count the stage from 0 to 1 and below to keep a frame's
	// share small. At 40 seconds that share ends near 1/40, which Coserp makes about 0.0008 of the
	// way left.
	timer3Full += seconds / timer3Max;
	SetHeight(Coserp(Height(), SeaFloor(), timer3Full / timer3Max));
	TurnTowards(finalRot * m_Tilt, Vec3(seconds * timer3Full));
	if(timer3Full >= 1)
		sunkSequence = Stage::Finished;
}

// She rolls onto her side; a little later she begins to turn keel up, and goes under.
void SunkControl::Roll(float seconds)
{
	const float side = m_Tilt.x > 0 ? 1 : -1;
	if(timer4Full < 1) {
		timer4Full += seconds / timer4Max;
		SetHeight(Coserp(Height(), m_BodyHeight * 0.05f, seconds * timer6Full));
		TurnTowards({finalRot.x, finalRot.y, 90 * side}, Vec3(seconds * timer4Full));
	}
	// timer5Max is twice timer4Max, so with 14 seconds for the first roll the second begins after
	// 0.2 * 28 = 5.6. From then until 14 both parts turn her in the same frame, the second from
	// where the first left her.
	timer5Full += seconds / timer5Max;
	if(timer5Full < 0.2f)
		return;
	timer6Full += seconds / timer5Max;
	if(timer6Full >= 1) {
		sunkSequence = Stage::Finished;
		return;
	}
	const float share = seconds * timer6Full;
	TurnTowards({finalRot.x * m_Tilt.x, finalRot.y, 180 * side}, {share, share, share * 0.45f});
	SetHeight(Coserp(Height(), SeaFloor(), share));
}

// However she lies by then, she does not stay afloat.
void SunkControl::Founder(float seconds)
{
	constexpr float kPace = 0.05f, kDepth = 1; // of her height, a second; and of her highest point at last
	// Start does not go on without a Renderer, hence no test here. The bounds are read anew in
	// each frame, since her highest point moves as she sinks.
	const Bounds hull = Get<Renderer>()->GetBounds();
	if(hull.center.y + hull.extents.y > -kDepth)
		SetHeight(Height() - kPace * m_BodyHeight * seconds);
}

// With every such turn she also drifts one step ahead.
void SunkControl::TurnTowards(Vec3 angles, Vec3 share)
{
	Object &body = GetObject();
	Vec3 turned = body.GetLocalEuler();
	for(int axis = 0; axis < 3; axis++)
		turned[axis] = LerpAngle(turned[axis], angles[axis], share[axis]);
	body.SetLocalEuler(turned);
	body.SetLocalPosition(body.GetLocalPosition() + kForward * velocity);
}

float SunkControl::Height() const { return GetObject().GetLocalPosition().y; }

void SunkControl::SetHeight(float height)
{
	const Vec3 place = GetObject().GetLocalPosition();
	GetObject().SetLocalPosition({place.x, height, place.z});
}

// A pitch of 2 puts the floor 9 body heights down, but one of -1 puts it at zero, which is why
// Founder still has to press her under.
float SunkControl::SeaFloor() const { return m_BodyHeight * -3 * std::abs(m_Tilt.x + 1); }
