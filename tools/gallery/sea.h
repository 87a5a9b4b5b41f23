#pragma once
// What moves in the scene "GallerySea", which shows all that the engine can put on the sea:
// ships under way on planned paths, turrets that follow a target, tracers that hit volumes,
// splashes, smoke, wakes, a torpedo's trail, a range ring and names. Play it with
// ./play scene=GallerySea; a journey takes its pictures.

#include "core/game.h"
#include "engine/effects/particles.h"
#include "engine/physics/navigation.h"

// Flashes, hits and shells of the whole scene, each kept and used again.
class GalleryGunnery : public Component {
public:
	void Burst(const std::string &effect, Vec3 place, Quat rotation, float scale);
	void Shoot(Object &shooter, Vec3 from, Vec3 to, float calibre);
	void OnFirstRun() override; // the islands stand: the water between them can be planned over
	void OnStep() override;

private:
	struct Shell {
		Obj object, shooter;
		Vec3 from{0}, to{0};
		float time = 0, flight = 0, calibre = 0;
	};
	std::vector<std::pair<std::string, Obj>> m_Effects;
	std::vector<Shell> m_Shells;
};

// Somebody who has the sea drawn at its best.
class GalleryPlayer : public Component {
public:
	void OnCreated() override;
};

class GalleryShip : public Component {
public:
	std::string bundle, model, title;
	Obj target;
	std::vector<Vec3> way; // sailed round and round
	float speed = 1.5f;    // scene units a second
	float ring = 0;        // radius of a range ring

	void OnFirstRun() override;
	void OnStep() override;

private:
	struct Turret {
		Obj object, muzzle;
		float rest, calibre, loaded;
	};
	void AddVolume();
	void AddEffects();
	void AddName();
	void AddRing();
	void Sail();
	void Aim(Turret &turret);

	Obj m_Body;
	Handle<NavigationAgent> m_Agent;
	std::vector<Turret> m_Turrets;
	size_t m_Leg = 0, m_Corner = 1;
	float m_Turn = 0; // degrees a second
};

// Runs straight ahead from its place and starts again.
class GalleryTorpedo : public Component {
public:
	float speed = 4, run = 90;
	void OnFirstRun() override;
	void OnStep() override;

private:
	Vec3 m_Start{0};
};

// Circles slowly around a moving thing.
class GalleryCamera : public Component {
public:
	Obj follow;
	float distance = 50, height = 12, turn = 3, angle = 30;
	void OnLateStep() override;
};
