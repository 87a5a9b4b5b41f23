#include "battle/hud/follow/ingame_follow_unit_damage_ui.h"

#include "battle/units/battle_space.h"

COMPONENT(IngameFollowUnitDamageUI, m_Color_NearMiss, m_Color_Normal, m_Color_Critical, m_Font_Normal, m_Font_Critical,
          m_FontSize_NP, m_FontSize_P, m_FontSize_OP, m_Damage_VelocityRight, m_Damage_VelocityUp, m_Damage_ForceOrigin,
          m_Damage_Gravity, m_Damage_Time)

namespace {

constexpr int kNumbers = 100;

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
		MoveTo(number.Label->GetObject(), PlaceOf(number.HitPoint) + number.Delta);
	}
}
