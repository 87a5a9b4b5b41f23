/*
 * Throws damage figures up from the points that were hit and lets gravity slow them. Init builds a
 * fixed pool of labels, SetDamage fills the first one whose flight is over and launches it, and
 * Follow moves those still flying. Expiry alone tells the two kinds apart. Before a launch is
 * settled, HasFreeWay plays it ahead against the numbers in the air.
 */
#include "battle/hud/follow/ingame_follow_unit_damage_ui.h"

#include "battle/units/battle_space.h"

COMPONENT(IngameFollowUnitDamageUI, m_Color_NearMiss, m_Color_Normal, m_Color_Critical, m_Font_Normal, m_Font_Critical,
          m_FontSize_NP, m_FontSize_P, m_FontSize_OP, m_Damage_VelocityRight, m_Damage_VelocityUp, m_Damage_ForceOrigin,
          m_Damage_Gravity, m_Damage_Time)

namespace {

constexpr int kNumbers = 100;
constexpr int kHighestLine = 5;     // on which a number may start, to keep clear of others
constexpr float kDigitWidth = 0.6f; // of its height

} // namespace

void IngameFollowUnitDamageUI::Init()
{
	InitWidget(1, false);
	m_Normal = Font::Load(m_Font_Normal);
	m_Critical = Font::Load(m_Font_Critical);
	for(const Obj &number : Multiply(Find("Damage"), kNumbers)) {
		m_Numbers.push_back({number->Get<Text>(), number->Get<CanvasGroup>()});
		m_Numbers.back().Group->SetAlpha(0);
	}
	m_IsInit = true;
}

void IngameFollowUnitDamageUI::SetDamage(int damage, bool nearMiss, PierceStatus pierceStatus, bool moduleHit, Vec3 worldPos)
{
	const float now = GameTime();
	// The reverse of the test in Follow, so a label that is still drawn is not taken for a new
	// hit.
	const auto number = std::ranges::find_if(m_Numbers, [now](const Number &each) { return each.Expiry < now; });
	if(number == m_Numbers.end())
		return;

	Text &label = *number->Label;
	label.SetText(std::to_string(damage));
	label.SetColor(moduleHit ? m_Color_Critical : nearMiss ? m_Color_NearMiss : m_Color_Normal);
	label.SetFont(moduleHit ? m_Critical : m_Normal);
	label.SetFontSize(SizeOf(pierceStatus) * 2); // like all texts here it is shown at half scale

	number->Expiry = now + m_Damage_Time;
	number->HitPoint = worldPos;
	number->Delta = Vec2(0);
	number->Velocity.x = EffectRandom().Range(-1.f, 1.f) * m_Damage_VelocityRight * m_Damage_ForceOrigin;
	number->Velocity.y = EffectRandom().Range(0.6f, 1.f) * m_Damage_VelocityUp * m_Damage_ForceOrigin;

	// The hits of one salvo would cover each other: a number takes the other side, or starts a line higher.
	number->Size = Vec2(kDigitWidth * float(label.GetText().size()), 0.9f) * float(SizeOf(pierceStatus));
	for(int attempt = 1; attempt <= 2 * kHighestLine && !HasFreeWay(*number); attempt++) {
		number->Velocity.x = -number->Velocity.x;
		number->Delta.y = float(attempt / 2) * number->Size.y;
	}
}

// All fall alike, so one passes another in a straight line.
bool IngameFollowUnitDamageUI::HasFreeWay(const Number &number) const
{
	constexpr float kStep = 0.1f;
	const Vec2 start = PlaceOf(number.HitPoint) + number.Delta;
	for(const Number &other : m_Numbers) {
		const float left = other.Expiry - GameTime();
		if(&other == &number || left < 0)
			continue;
		const Vec2 apart = PlaceOf(other.HitPoint) + other.Delta - start, room = (other.Size + number.Size) / 2.f;
		// The other number is gone once its time is up, so later meetings do not count. With 0.25
		// s left the samples are at 0, 0.1 and 0.2.
		for(float time = 0; time <= left; time += kStep) {
			const Vec2 then = glm::abs(apart + (other.Velocity - number.Velocity) * time);
			if(then.x < room.x && then.y < room.y)
				return false;
		}
	}
	return true;
}

int IngameFollowUnitDamageUI::SizeOf(PierceStatus pierceStatus) const
{
	if(pierceStatus == PierceStatus::OverPierce)
		return m_FontSize_OP;
	return pierceStatus == PierceStatus::Pierce ? m_FontSize_P : m_FontSize_NP;
}

void IngameFollowUnitDamageUI::Follow()
{
	const float now = GameTime(), frameTime = FrameTime();
	for(Number &number : m_Numbers) {
		const bool flies = number.Expiry >= now;
		number.Group->SetAlpha(flies ? 1 : 0);
		if(!flies)
			continue;
		number.Delta += number.Velocity * frameTime;
		number.Velocity.y -= m_Damage_Gravity * frameTime;
		// The hit point is projected anew each time, so the number stays with its spot in the
		// world when the camera moves.
		MoveTo(number.Label->GetObject(), PlaceOf(number.HitPoint) + number.Delta);
	}
}
