#pragma once
// What a ship sees coming. Her path keeps off the coasts, but knows nothing of turning circles and of other ships. So
// a few times a second she tries out what the helm is about to do, against the coasts and against the courses on which
// her friends are. Where that ends badly she takes the turn that ends best instead, and loses speed if it helps.
//
// A ship that the player has sent somewhere goes there. Whoever has no order makes room for her, and while neighbours
// bar her turn she drops back until she can turn astern of them. She sails round a slow convoy and doesn't fall in behind it.

#include <array>
#include <optional>
#include <vector>

#include "core/game.h"
#include "core/records/enums.h"

class UnitControl_Ship;

constexpr float kBrakingPower = 0.3f; // of the engines, astern

class ShipLookout {
public:
	void Watch(const UnitControl_Ship &ship);
	// What the helm would do if she had the sea to herself: so many degrees to turn, and the engine.
	void SetIntention(float turn, MoveAxis engine) { m_Turn = turn, m_Engine = engine; }
	// Changes the helm's orders while something is in the way.
	void Correct(MoveAxis &engine, TurnAxis &rudder) const;

private:
	static constexpr size_t kSteps = 12; // of two seconds: so far friends can read her course

	struct Keel {
		Vec3 stern{0}, toBow{0};
	};
	struct Manoeuvre {
		std::optional<float> turn; // other than the helm's
		float speed = 1;           // at most so much of her highest
	};
	class Hull;

	static bool GivesWay(const UnitControl_Ship &ship, const UnitControl_Ship &other);
	static float Distance(const Keel &one, const Keel &other);
	void ListFriends(const UnitControl_Ship &ship);
	float Reluctance(const Manoeuvre &manoeuvre) const;
	float Try(Hull hull, const Manoeuvre &manoeuvre);
	float Crowding() const;

	float m_Turn = 0;
	MoveAxis m_Engine = MoveAxis::Forward;
	Manoeuvre m_Chosen;
	bool m_Brakes = false;
	float m_NextLook = 0;

	float m_Beam = 0;                           // 0: nobody has to mind her
	std::array<Keel, kSteps> m_Course, m_Trial; // the one that she is on, and the one that is being tried out
	std::vector<const ShipLookout *> m_Friends; // to whom she gives way
	bool m_HasOrder = false, m_FriendHasOrder = false;
	bool m_Overtakes = false; // on her way to her point she meets ships that are not of her fleet
};
