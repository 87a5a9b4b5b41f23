/*
 * Tries small visual scripts one at a time in a bare world, with no battle around them: an aiming
 * constraint, flags, a salvage vessel, wakes, smoke, picture sheets, entrances and an object pool.
 * A test builds its object from a model or a short tree description, lets the world run for a
 * chosen time and reads the transforms, materials or particle rates that come out. The run times
 * are part of each check, as many lie just past the moment when something has to be finished.
 */
#include <gtest/gtest.h>

#include "battle/effects/custom_wake.h"
#include "battle/effects/flag_controller.h"
#include "battle/effects/flip_book.h"
#include "battle/effects/salvage.h"
#include "core/models/model_library.h"
#include "engine/effects/particles.h"
#include "engine/effects/ribbon.h"
#include "engine/input/input.h"
#include "engine/tree/tree.h"
#include "engine/ui/graphic.h"
#include "tools/gallery/scripts/object_scripts.h"
#include "tools/gallery/scripts/props.h"
#include "tools/gallery/scripts/trails.h"

namespace {

class Scripts : public testing::Test {
protected:
	// An error reported along the way fails a test even when all its values are right.
	void TearDown() override { EXPECT_EQ(ErrorCount(), m_ErrorsBefore) << LastError(); }

	// Declared before the world, and so set first: errors raised while the world is built count as
	// well.
	const int m_ErrorsBefore = ErrorCount();
	World world;
};

} // namespace

TEST_F(Scripts, ALookAtTakesEveryValidFrameAndKeepsItsRotationWithoutOne)
{
	const Obj eye = NewObject("Eye"), target = NewObject("Target");
	LookAtConstraint &constraint = *eye->Add<LookAtConstraint>();
	constraint.lookAtType = LookAtConstraint::lookType::Nodes;
	// The empty entry has to be passed over, which leaves the target as the only thing to look at.
	constraint.lookAtNodeList = {target, nullptr};
	for(Vec3 place : {Vec3(3, 1, 2), Vec3(0, 0, -5), Vec3(0.001f, 0, -5)}) { // the last two: a half turn, and nearly one
		target->SetPosition(place);
		world.Frame();
		EXPECT_LT(Angle(eye->Forward(), place), 0.1);
		EXPECT_GT(eye->Up().y, 0.9);
	}
	constraint.lookAtAxis = LookAtConstraint::axisType::X;
	constraint.lookAtFilp = constraint.sourceFilp = true;
	// The target is still at about -5 on z. With both flips the right axis points away from it,
	// along kForward, and the up axis points down.
	world.Frame();
	EXPECT_LT(Angle(eye->Right(), kForward), 0.1);
	EXPECT_LT(eye->Up().y, -0.99);

	const Quat before = eye->GetRotation();
	// Straight above the eye, the direction to the target coincides with the up axis and gives no
	// valid frame, so the rotation has to stay exactly as it was.
	target->SetPosition(kUp);
	world.Frame();
	EXPECT_EQ(eye->GetRotation(), before);
}

TEST_F(Scripts, EnsignsAndSignalsWaveAlsoWhenTheirStringsAreTakenAway)
{
	const Obj ensign = Clone(FindModel("object_signalflag", "Flag_us"))->Find("Ensign");
	const Obj signals = Clone(FindModel("object_signalflag", "Signal_03")), string = signals->GetChild(0);
	// Taken off its parent before the first frame, so its scripts have to manage without one from
	// the start.
	string->SetParent(nullptr);
	world.Run(1);
	EXPECT_NEAR(ensign->Find<Renderer>("High/Flag")->GetSharedMaterial()->GetNumber("_WaveStrength"), 1 / 3.0, 1e-4);
	auto bone = [&](const std::string &name) { return ensign->Find("High/Bone/Flag03_" + name)->GetPosition(); };
	EXPECT_NEAR(glm::distance(bone("Constraint"), Lerp(bone("Fold"), bone("Extend"), 5.f / 6)), 0, 1e-4);
	EXPECT_NEAR(string->Find<Renderer>("Flag")->GetSharedMaterial()->GetNumber("_WaveSpeed"), 1, 0.15);
}

TEST_F(Scripts, GustsTurnThePortsColoursAndLeaveThemTheirLength)
{
	// A fixed seed makes the gusts the same in each run.
	EffectRandom().Seed(1);
	const Obj ensign = Clone(FindModel("object_signalflag", "Port_us"))->Find("Ensign"), cloth = ensign->Find("High");
	world.Run(200, 1);
	EXPECT_GT(cloth->GetLocalEuler().z, 10);
	EXPECT_NE(ensign->Get<Flag_Controller>()->curSpeed, 20);
	// The cloth may turn, but its far end has to stay 9 from where it is fastened.
	EXPECT_NEAR(glm::distance(cloth->GetPosition(), cloth->Find("Bone/Flag03_Extend")->GetPosition()), 9, 1e-3);
}

TEST_F(Scripts, ASalvageOnShowRightsItsHullWhileTheCranesWork)
{
	const Obj vessel = Clone(FindModel("object_npc", "TA_Salvage_01")), hull = vessel->Find("ShipPos");
	const Obj boom = vessel->Find("Crane_0/Boom");
	world.Run(1);
	// The hull starts keel up, with its up axis at -1. Righting it takes about 100 seconds from
	// here: after 50 it lies on its side at 0, and after 101 it stands upright at 1.
	EXPECT_NEAR(hull->Up().y, -1, 1e-4);
	EXPECT_NEAR(boom->GetLocalEuler().x, 0, 1e-3);
	input::InjectKey(Key::A, true);
	world.Run(50);
	EXPECT_NEAR(hull->Up().y, 0, 0.01);
	EXPECT_GT(std::abs(DeltaAngle(0, boom->GetLocalEuler().x)), 1);
	world.Run(51);
	EXPECT_NEAR(hull->Up().y, 1, 1e-4);
}

TEST_F(Scripts, AWakeComesAndGoesInFourSecondsAndSettlesAtHalfWhenToldTo)
{
	const Obj object = BuildTree(R"(<o> <TrailRenderer time="10"/> <ParticleSystem rate="8"/> <CustomWake_v2/> </o>)");
	CustomWake_v2 &wake = *object->Get<CustomWake_v2>();
	world.Run(4.1);
	EXPECT_EQ(object->Get<TrailRenderer>()->time, 10);
	wake.DebuffEnabled = true;
	world.Run(30);
	// Half strength: a rate of 8 times a scale of 0.5 gives 4.
	EXPECT_NEAR(object->Get<ParticleSystem>()->rate * object->Get<ParticleSystem>()->rateScale, 4, 0.01);
	wake.wakeEnabled = wake.DebuffEnabled = false;
	// From half strength only half of the four seconds is needed to fade out, so 2.1 are enough.
	world.Run(2.1);
	EXPECT_FALSE(object->Get<ParticleSystem>()->IsPlaying());
}

TEST_F(Scripts, APlumeLagsAndThenStandsAboveItsFunnel)
{
	const Obj funnel = BuildTree(R"(<o name="Pos_Smoke_B"> <o> <LineRenderer/> <TrailFollow/> </o> </o>)");
	const LineRenderer &line = *funnel->GetBelow<LineRenderer>();
	world.Frame();
	funnel->SetPosition({10, 0, 0});
	world.Run(0.2);
	// Point 1 is nearer the funnel and has followed the move further than point 3. Once the funnel
	// has rested for 5 seconds, point 3 stands straight above it.
	EXPECT_GT(line.GetPoint(1).x, line.GetPoint(3).x + 3);
	world.Run(5);
	EXPECT_NEAR(glm::distance(line.GetPoint(3), Vec3(10, 2.2f, 0)), 0, 0.01);
}

TEST_F(Scripts, ASheetOfPicturesRunsFromItsTopRow)
{
	const Obj sheet =
	        BuildTree(R"(<o> <MeshRenderer material="White"/> <TrailUV columns="4" rows="2" framesPerSecond="1"/> </o>)");
	const Material &material = *sheet->Get<Renderer>()->GetMaterial();
	auto offset = [&] {
		const Vec4 placing = material.GetVector("_MainTex_ST");
		return Vec2(placing.z, placing.w);
	};
	// At one picture a second, 1.5 seconds show picture 1: second column, top row, which is the
	// upper half at offset 0.5. After 5.5 seconds it is picture 5, in the same column of the lower
	// row at offset 0.
	world.Run(1.5);
	EXPECT_EQ(offset(), Vec2(0.25f, 0.5f));
	world.Run(4);
	EXPECT_EQ(offset(), Vec2(0.25f, 0));
	sheet->SetActive(false);
	EXPECT_EQ(offset(), Vec2(0));
}

TEST_F(Scripts, AnEntranceCountsItsDelayTwiceAndIsMadeOnce)
{
	const Obj image = BuildTree(R"(<o w="10" h="10"> <Image/> <CustomScaler delay="2" scale="true" alpha="true"/> </o>)");
	// Counted once, the delay of 2 would be over by now; counted twice it lasts until 4, so the
	// scale is still 2.
	world.Run(2.2);
	EXPECT_EQ(image->GetLocalScale().x, 2);
	EXPECT_EQ(image->Get<Image>()->GetColor().a, 1);
	// Switching off and on must not start the entrance again. At 5.2 seconds in all it is
	// finished, while a new start would still be waiting.
	image->SetActive(false);
	image->SetActive(true);
	world.Run(3);
	EXPECT_EQ(image->GetLocalScale().x, 1);
}

TEST_F(Scripts, AShockWaveFadesAndAPoolThatMayNotGrowRunsDry)
{
	const Obj shock = BuildTree(R"(<o> <ParticleSystem material="materials/effects/Shock" lifetime="3 3"/> <ShockWave/>
		<CustomNewObjectPooler pooledObject="Item" pooledAmount="1" willGrow="false"/> <o name="Item"/> </o>)");
	world.Run(1);
	EXPECT_NEAR(shock->Get<Renderer>()->GetMaterial()->GetNumber("_Distort"), 0.3, 0.02);
	// The only item is in use once it is active, and the pool may not grow, so the next request
	// comes back empty.
	CustomNewObjectPooler::current->GetPooledObject()->SetActive(true);
	EXPECT_FALSE(CustomNewObjectPooler::current->GetPooledObject());
}
