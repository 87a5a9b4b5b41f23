#pragma once
// How a hull pitches with her engines and heels in a turn: two springs that grow stiffer towards their limits.
// It is only seen; her course does not depend on it.

struct AxisStatus {
	float Angle = 0;
	float LimitAngle = 0;
	float RejectRate = 0; // exponent of the force that rights her
	float SpeedRate = 0;
	float Power = 0;      // degrees a second
	float ResistRate = 0; // the share of that which each step loses

	void Swing(float target, float frameTime);
};

struct BodyBalanceStatus {
	AxisStatus Pitch{.LimitAngle = 0.5f, .RejectRate = 1.5f, .SpeedRate = 0.9f};
	AxisStatus Roll{.LimitAngle = 10, .RejectRate = 1.5f, .SpeedRate = 1.2f, .ResistRate = 0.015f};

	void Refresh(float powerRate, float rudderAngle);
};
