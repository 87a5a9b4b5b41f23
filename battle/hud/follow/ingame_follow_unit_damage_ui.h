#pragma once
// The numbers that leap from a ship when she is hit. A hundred are made beforehand; a hit that
// finds them all in the air shows none. They fly on game time, and so stand still in a pause.

#include "battle/hud/follow/follow_widget.h"
#include "engine/ui/text.h"

class IngameFollowUnitDamageUI : public FollowWidget {
public:
	Color m_Color_NearMiss, m_Color_Normal, m_Color_Critical;
	std::string m_Font_Normal, m_Font_Critical;
	int m_FontSize_NP = 0, m_FontSize_P = 0, m_FontSize_OP = 0;
	float m_Damage_VelocityRight = 1, m_Damage_VelocityUp = 1.5f;
	float m_Damage_ForceOrigin = 140; // canvas units a second
	float m_Damage_Gravity = 210;
	float m_Damage_Time = 1;

	void Init();
	void SetDamage(int damage, bool nearMiss, PierceStatus pierceStatus, bool moduleHit, Vec3 worldPos);

private:
	struct Number {
		Handle<Text> Label;
		Handle<CanvasGroup> Group;
		float Expiry = 0; // game time
		Vec3 HitPoint{0};
		Vec2 Delta{0}, Velocity{0}; // from that point's place on the canvas
		Vec2 Size{0};
	};

	void Follow() override;
	bool HasFreeWay(const Number &number) const;
	int SizeOf(PierceStatus pierceStatus) const;

	std::vector<Number> m_Numbers;
	const Font *m_Normal = nullptr, *m_Critical = nullptr;
};
