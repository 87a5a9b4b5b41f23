#pragma once
// Moves a ship's body when she is lost: a heave from the explosion, then she either settles and
// floods or capsizes. It runs on real time, so she goes on sinking in a pause. While she floats it
// turns her screws and shows more scorched places the more she is hurt.
#include "core/game.h"

class UnitControl_Ship;

class SunkControl : public Component {
public:
	enum class Stage { Afloat, Start, Explosion, Flooding, Rolling, Finished };

	void Init(UnitControl_Ship &shipControl);
	void SetSunk();
	void OnStep() override;

	Stage sunkSequence = Stage::Afloat;
	bool goingRoll = false; // she capsizes

private:
	void ShowDamage();
	void Drift(float seconds);
	void Start();
	void Explode(float seconds);
	void ChooseEnding();
	void Flood(float seconds);
	void Roll(float seconds);
	void Founder(float seconds);
	void TurnTowards(Vec3 angles, Vec3 share);
	void SetHeight(float height);
	float Height() const;
	float SeaFloor() const;

	Handle<UnitControl_Ship> m_ShipControl;
	std::vector<Obj> screw;
	std::vector<Obj> damaged; // those not yet shown, the next one last
	float m_DecalShare = 0;   // of her hit points, between one and the next

	Vec3 m_Tilt{0}; // pitch, yaw and roll that the explosion gives her
	Vec3 finalRot{0};
	float m_BodyHeight = 0; // from keel to masthead
	float sliding = 0, velocity = 0, velocityTimer = 0;
	float timer2Down = 0, timer2Up = 0, timer2Full = 0, timer3Full = 0, timer4Full = 0, timer5Full = 0, timer6Full = 0;
	float timer2Max = 0, timer3Max = 0, timer4Max = 0, timer5Max = 0;
	float downLength = 0, upLength = 0;
};
