/*
 * Plays small battles through the real interface and checks what the panels show and who gets a
 * touch. A test opens a battle, in most cases starts it, then moves or sinks ships directly or
 * injects input, and lets time pass before it looks, because widgets and selection follow in later
 * frames. Ships are addressed by their number in the stage's list, own ones first in these
 * skirmishes. Plate tests put the ships back in place frame after frame, as they would otherwise
 * sail on while the plates settle.
 */
#include "battle/control/result_info.h"
#include "battle/control/util_control_input.h"
#include "battle/control/util_control_time.h"
#include "battle/hud/follow/ingame_follow_control_ui.h"
#include "battle/hud/follow/ingame_follow_unit_control_ui.h"
#include "battle/hud/panels/ingame_error_alarm_ui.h"
#include "battle/hud/panels/ingame_normal_ready_ui.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "tests/battle/hud/hud_run.h"

namespace {

class BattlePanels : public HudRun {
protected:
	static IngameFollowControlUI &Layer() { return *Hud().m_FollowControlUI; }
	static Obj Widget(size_t unit) { return Layer().GetFollowUC(&Unit(unit))->GetRoot(); }

	using Names = std::set<std::string>;

	// The elements that keep a touch from the sea and do nothing with it.
	static Names Plates()
	{
		// The screen is probed on a grid of 8 pixels, beginning at 4, so an element narrower than
		// that can slip through. Whatever has a button on itself or above it counts as a control
		// and is left out. Names are joined with the parent's, and the set folds the many hits on
		// one element into one entry.
		Names plates;
		for(float x = 4; x < float(GetScreen().width); x += 8)
			for(float y = 4; y < float(GetScreen().height); y += 8)
				for(const Obj &element : HitTestInterface({x, y}))
					if(!element->GetAbove<Button>())
						plates.insert(element->GetParent()->GetName() + "/" + element->GetName());
		return plates;
	}
	static std::vector<Handle<Text>> ShownTexts(const char *below)
	{
		std::vector<Handle<Text>> texts = Layer().GetRoot()->Find(below)->GetAllBelow<Text>();
		// Texts are kept hidden for later use, so those not on the screen have to be dropped
		// before anything is counted.
		std::erase_if(texts, [](const Handle<Text> &text) { return !IsShown(text->GetObject()); });
		return texts;
	}
};

} // namespace

TEST_F(BattlePanels, TheClockRunsOnlyWhileTheBattleIsFoughtAndTwoPressesStartItOnce)
{
	OpenSkirmish();
	// Before the start the clock stands at its full 15:00, and Escape must not open the pause
	// panel.
	Steps("key Escape\nwait 1\nreads Time/Value 15:00\ngone PauseUI/Panel");
	EXPECT_FALSE(Game().m_GamePauseState);

	Hud().m_NormalReadyUI->GameStart();
	// One frame is too short for the start to be finished, so the second press falls into the
	// opening that the first one began.
	Pass(kFrame);
	EXPECT_EQ(Game().m_GameSequence, SequenceType::Ready);
	Hud().m_NormalReadyUI->GameStart();
	Pass(2);
	EXPECT_EQ(Game().m_GameSequence, SequenceType::Play);
	// Five seconds pass under the pause, but the clock has lost only the two or so fought before
	// it. The second Escape lets it run on to 14:57.
	Steps("gone GameStart\nkey Escape\nwait 5\nwithin 0.1 reads Time/Value 14:58\nkey Escape\nreads Time/Value 14:57");

	Game().m_TimeControl->m_Time = 0.01f;
	Pass(0.2);
	// The 0.2 seconds overrun the 0.01 that was left. The time fought still ends at 900, the whole
	// 15 minutes, and doesn't go beyond.
	EXPECT_EQ(Game().m_TimeControl->TimeCheck(), 900);
}

TEST_F(BattlePanels, OnlyControlsAndPlatesThatHideTheSeaTakeTouches)
{
	OpenSkirmish();
	EXPECT_EQ(Plates(), Names{"BattleScore/Middle"});
	Game().m_CamControl->SetSelectUnit_Main(Game().m_StageLevelUnit[0]);
	Pass(0.1);
	EXPECT_EQ(Plates(), (Names{"BattleScore/Middle", "Info/Ally", "Info/Enemy"}));

	Start();
	Unit(0).UC_Ship->SetManualTarget_Point({60, 0, -350});
	Unit(1).UC_Ship->SetDamage(10);
	Sink(Unit(3));
	// These steps make sure that the marks and notices really are on the screen. Were one of them
	// hidden, its absence from the plates below would prove nothing.
	Steps("tap ExploreCam\nkey Escape\nwait 0.3\nkey Escape\nsee WayPoint\nsee Module\nsee BattleResult");
	Hud().m_ErrorAlarmUI->SetErrorAlarm("UI_Battle_Title");
	Pass(0.3);
	EXPECT_EQ(Plates(), (Names{"Info/Ally", "Info/Enemy", "Info/Icon"}));
	Hud().HideUI(true);
	EXPECT_EQ(Plates(), Names());
	Hud().HideUI(false);
	// The two info plates belong to the selection and have to go with it, or they would go on
	// catching touches meant for the sea.
	Steps("tap Deselect");
	EXPECT_EQ(Plates(), Names());
}

TEST_F(BattlePanels, TheTutorialCanNeitherBePausedNorAbandonedUnseen)
{
	Open("1_0_Normal_2", -1);
	Start();
	Steps("key Escape\nwait 0.5\ngone PauseUI/Panel\ngone PlayUI/Panel/Pause\ngone HideUI\ngone Command\nsee Panning");
	// The button is gone, so the pause is called directly. Even then nothing may lie over the sea.
	Hud().GamePause();
	EXPECT_EQ(Plates(), Names());
	const Obj camera = FindShown("Panning");
	EXPECT_FALSE(camera->Get<Button>()->IsActive());
	// The button is inactive but still has to be what a touch finds.
	EXPECT_EQ(HitTest(TouchPoint(*camera)), camera) << "nobody is sent to the sea beneath";
}

TEST_F(BattlePanels, ATapGoesToTheNearestWidgetThatIsShown)
{
	OpenSkirmish();
	Start();
	const Vec2 onTheDestroyer = TouchPoint(*Widget(1));
	auto tap = [&] {
		// The layer picks by where the pointer is, so a move and one frame come before the
		// question; no button is pressed.
		input::InjectMouseMove(onTheDestroyer);
		Pass(kFrame);
		Layer().GetSelectUnit();
		return Game().m_CamControl->GetSelectUnit_Main().get();
	};
	EXPECT_EQ(tap(), &Unit(1));
	// A second tap on the ship already selected lets her go.
	EXPECT_EQ(tap(), nullptr);
	Sink(Unit(1));
	// The pointer hasn't moved, but the sunk destroyer's widget no longer counts, so the
	// battleship beside her is now the nearest.
	EXPECT_EQ(tap(), &Unit(0));
}

TEST_F(BattlePanels, AClickOnAPlateMeansItsShipUnlessItCoversAnother)
{
	Skirmish(50, {"own 0 -400 0 BB_us_North_Carolina DD_us_Fletcher@40,0", "enemy 0 450 0 CL_jp_Takao"}).Launch();
	AwaitOpening();
	Start();
	// Press and release may lie at different points, 0.1 seconds apart. The half second afterwards
	// lets the click take effect before the selection is read.
	auto click = [](Vec2 from, Vec2 to) {
		input::InjectMouse(from, true);
		Pass(0.1);
		input::InjectMouse(to, false);
		Pass(0.5);
		return Game().m_CamControl->GetSelectUnit_Main().get();
	};
	auto barOf = [](size_t unit) { return Widget(unit)->Find("InfoGroup/Plate")->Layout()->GetScreenRect().Center(); };
	const Obj name = Widget(0)->Find("InfoGroup/Name");
	const float width = name->Get<Text>()->GetPreferredWidth() * name->GetLocalScale().x;
	// The text is centred, so 0.45 of its drawn width to the left is just inside its first letter.
	// A name drawn 100 wide is touched 45 left of its middle.
	const Vec2 firstLetter = name->Layout()->GetScreenRect().Center() - Vec2(width * 0.45f, 0);
	ASSERT_TRUE(HitTest(firstLetter));
	EXPECT_EQ(click(firstLetter, barOf(0)), &Unit(0)) << "the hand slips, or the plate moves";

	for(int frame = 0; frame < 10; frame++) {
		Vec3 beneath;
		// The plate may shift when a ship comes beneath it, so the place is worked out afresh for
		// ten frames and the destroyer follows.
		ASSERT_TRUE(SeaUnder(*Camera::Main(), barOf(0), beneath));
		Unit(1).GetTransform()->SetPosition(beneath);
		Pass(kFrame);
	}
	EXPECT_EQ(click(barOf(0), barOf(0)), &Unit(1));
}

TEST_F(BattlePanels, WhoGoesOnClickingMeansWhatHisFirstClickHasDone)
{
	Skirmish(50, {"own 0 -100 0 BB_us_Iowa", "enemy 60 0 0 CL_jp_Takao DD_jp_Kagero@7,0"}).Launch();
	AwaitOpening();
	Start();
	UtilControl_Camera &camera = *Game().m_CamControl;
	camera.SetCamModePlayType(CamModePlayType::Command);
	// Clicks are aimed through this camera, so its change to the command view gets time to finish
	// first.
	Pass(2.2);
	// At a hundredth of the speed the ships hardly move, so a point worked out once stays good for
	// a whole series of clicks.
	World::Get().Clock.TimeScale = 0.01f; // the player's hand doesn't slow down with the battle
	UnitControl_Ship &own = *Unit(0).UC_Ship;
	double held = 0; // whole in one frame, as a touchpad's are
	auto clickAt = [&](Vec2 point) {
		input::InjectMouse(point, true);
		Pass(held);
		input::InjectMouse(point, false);
		Pass(0.3);
	};
	auto click = [&](Vec3 place, int times) {
		// The pause separates this series from the last one. Within a series the clicks are about
		// 0.3 seconds apart and must count as one, whether there are one or four of them.
		Pass(0.5);
		const Vec2 point(camera.m_Camera->WorldToScreen(Level(place)));
		for(; times > 0; times--)
			clickAt(point);
	};
	for(int times : {1, 2, 3, 4, 1, 2, 3, 4}) {
		click(own.m_UnitControl->GetCurrentPos(), times);
		EXPECT_EQ(camera.GetSelectUnit_Main().get(), &Unit(0)) << times;
		for(bool isOrdered : {true, false}) {
			// The first series gives the order and the next one at the same place takes it back.
			// If the clicks of one series were counted singly, an even number would leave the
			// order as it was.
			click({-60, 0, -60}, times);
			EXPECT_EQ(own.m_ManualTarget_Point != kNoPoint, isOrdered) << times;
		}
		for(size_t enemy : {1, 2}) // she aims at one of them by herself, whose mark lies over both
			for(bool isOrdered : {true, false}) {
				click(Unit(enemy).GetCurrentPos(), times);
				EXPECT_EQ(own.m_ManualTarget_UC == &Unit(enemy), isOrdered) << times;
			}
		click(own.m_UnitControl->GetCurrentPos(), times);
		EXPECT_FALSE(camera.GetSelectUnit_Main()) << times;
		// After the first round of one to four clicks the button is held for 0.1 seconds, so the
		// second round repeats everything with slower presses.
		held = times == 4 ? 0.1 : held;
	}

	click(own.m_UnitControl->GetCurrentPos(), 1);
	Pass(0.5);
	Vec2 beside(camera.m_Camera->WorldToScreen(Level(own.m_UnitControl->GetCurrentPos())));
	// Walks left pixel by pixel until no element of the interface is hit, which is the nearest
	// free spot of sea beside the ship.
	while(HitTest(beside))
		beside.x--;
	// The second and third click land 5 pixels off the first. They must still belong to it, or
	// they would take the order back.
	for(int slip : {0, 5, 5})
		clickAt(beside + Vec2(slip, 0));
	EXPECT_EQ(camera.GetSelectUnit_Main().get(), &Unit(0)) << "sent right beside where she lies";
	EXPECT_NE(own.m_ManualTarget_Point, kNoPoint);
}

TEST_F(BattlePanels, PlatesAndEdgeMarksMakeWayForEachOther)
{
	OpenSkirmish();
	Start();
	auto area = [&](size_t unit, const char *part) { return Widget(unit)->Find(part)->Layout()->GetScreenRect(); };
	for(int frame = 0; frame < 30; frame++) {
		// Both ships are held on one spot, the worst case for their plates, which get 30 frames to
		// part.
		Unit(1).GetTransform()->SetPosition(Unit(0).GetTransform()->GetPosition());
		Pass(kFrame);
	}
	for(const char *part : {"InfoGroup/HealthBar", "InfoGroup/Name"})
		EXPECT_EQ(area(0, part).Overlap(area(1, part)).height, 0) << part;
	// A mark for something far above the view stays at least 80 below the upper edge, clear of
	// what is shown there.
	EXPECT_LT(MarkPlace({0, 5000}).y, HalfCanvas().y - 80);
	for(int frame = 0; frame < 10; frame++) { // until the camera has come after them
		for(size_t unit : {0, 1})
			Unit(unit).GetTransform()->SetPosition({450, 0, -400});
		Pass(kFrame);
	}
	EXPECT_GT(glm::distance(Widget(0)->GetLocalPosition(), Widget(1)->GetLocalPosition()), 30);
}

// Ships that sail in line ahead, away from the camera.
TEST_F(BattlePanels, APlateUncoversTheShipBehindIt)
{
	OpenSkirmish();
	Start();
	// Covered means that the middle of the second ship's widget lies inside the first ship's
	// plate.
	auto isCovered = [&] {
		const Vec2 ship = Widget(1)->Layout()->GetScreenRect().Center();
		return Widget(0)->Find("InfoGroup/Plate")->Layout()->GetScreenRect().Contains(ship);
	};
	float ahead = 0;
	auto sail = [&](int frames) {
		for(; frames > 0; frames--) {
			Unit(1).GetTransform()->SetPosition(Unit(0).GetTransform()->GetPosition() + kForward * ahead);
			Pass(kFrame);
		}
	};
	// Moves the second ship ahead one unit at a time until the plate covers her. The bound of 60
	// makes a search without success end in the assertion below instead of running on.
	for(sail(1); !isCovered() && ahead < 60; sail(1))
		ahead++;
	ASSERT_TRUE(isCovered());
	// The distance stays the same for these 60 frames, so if she comes free, it is the plate that
	// has moved.
	sail(60);
	EXPECT_FALSE(isCovered());
}

TEST_F(BattlePanels, APlateBelowItsShipHasANameToo)
{
	Skirmish(50, {"own 0 -400 0 BB_us_Iowa DD_us_Fletcher", "enemy 0 450 0 CL_jp_Takao"}).Launch();
	AwaitOpening();
	Start();
	const Vec3 place = Unit(0).GetTransform()->GetPosition();
	Vec3 beneath;
	ASSERT_TRUE(SeaUnder(*Camera::Main(), Widget(0)->Find("InfoGroup/Plate")->Layout()->GetScreenRect().Center(), beneath));
	for(int frame = 0; frame < 60; frame++) {
		Unit(0).GetTransform()->SetPosition(place);
		// The destroyer is held where the first ship's plate used to be, which drives that plate
		// to the other side of its ship.
		Unit(1).GetTransform()->SetPosition(beneath);
		Pass(kFrame);
	}
	const Obj name = Widget(0)->Find("InfoGroup/Name");
	// Screen heights grow upwards, so a smaller y means that the name is below the ship.
	EXPECT_LT(name->Layout()->GetScreenRect().Center().y, Widget(0)->Layout()->GetScreenRect().Center().y);
	EXPECT_TRUE(IsShown(*name));
}

// Of two ships in line ahead, close below the fleets' pictograms and then away from there.
TEST_F(BattlePanels, PlatesStayOffTheTopBarAndGetTheirNamesBack)
{
	Skirmish(50, {"own 0 -400 90 DD_us_Fletcher DD_us_Fletcher", "enemy 0 450 0 CL_jp_Takao"}).Launch();
	AwaitOpening();
	Start();
	const Rect bar = FindShown("AllyProgress")->Layout()->GetScreenRect();
	auto stay = [&](float height) {
		for(int frame = 0; frame < 60; frame++) {
			for(size_t unit : {0, 1}) {
				Vec3 place;
				// Starts from a point on the screen and looks for the sea under it, so the ships
				// keep their height on the screen even if the camera moves. The second one is 40
				// to the right.
				ASSERT_TRUE(SeaUnder(*Camera::Main(), {bar.Center().x + 40 * float(unit), height}, place));
				Unit(unit).GetTransform()->SetPosition(place);
			}
			Pass(kFrame);
		}
	};
	stay(bar.y - 15);
	for(size_t unit : {0, 1})
		EXPECT_LT(Widget(unit)->Find("InfoGroup/Plate")->Layout()->GetScreenRect().Max().y, bar.y);
	stay(bar.y / 2);
	// Two unequal answers mean that exactly one name is shown: at 40 apart one has to give way,
	// but not both.
	EXPECT_NE(IsShown(*Widget(0)->Find("InfoGroup/Name")), IsShown(*Widget(1)->Find("InfoGroup/Name")));
}

TEST_F(BattlePanels, TheTrailOfTheHealthBarShowsWhatQuickHitsTookTogether)
{
	OpenSkirmish();
	Start();
	Pass(1);
	const Handle<Image> value = Widget(0)->Find<Image>("InfoGroup/HealthBar/Value");
	const Handle<Image> trail = Widget(0)->Find<Image>("InfoGroup/HealthBar/Remove");
	for(int hit = 0; hit < 2; hit++) {
		Unit(0).UC_Ship->SetDamage(Unit(0).SurvivabilityMax / 5);
		Pass(0.7);
		EXPECT_NEAR(value->GetFill(), 0.8f - 0.2f * float(hit), 0.001f);
		// The first hit is 1.4 seconds old at the second check and the trail is still full, so the
		// second hit has begun the wait anew.
		EXPECT_EQ(trail->GetFill(), 1);
	}
	Pass(0.35);
	// By 1.05 seconds after the last hit the trail has dropped to the value, over both hits at
	// once.
	EXPECT_EQ(trail->GetFill(), value->GetFill());

	const Obj bar = value->GetObject().GetParent();
	auto ticksOf = [&](int maximum) {
		ShowTicks(*bar, maximum);
		std::vector<int> percents;
		for(const Obj &tick : bar->Find("Slicer")->Children())
			if(tick->Get<Image>()->IsEnabled())
				percents.push_back(RoundToInt(tick->GetLocalPosition().x / bar->Layout()->GetWidth() * 100));
		return percents;
	};
	// One tick stands for 10,000 points: in 25,000 they fall at 40% and 80%. Exactly 10,000 puts
	// one at the very end, and 9,999 has none.
	EXPECT_EQ(ticksOf(25000), (std::vector{40, 80}));
	EXPECT_EQ(ticksOf(10000), std::vector{100});
	EXPECT_EQ(ticksOf(9999), std::vector<int>());
}

TEST_F(BattlePanels, AHundredNumbersFlyAtMostAndAPauseHoldsThem)
{
	OpenSkirmish();
	Start();
	// One more than the limit. The number left out is the newest, which is why the last text reads
	// 100 and not 101.
	for(int damage = 1; damage <= 101; damage++)
		Layer().SetDamage(&Unit(0), damage);
	Pass(0.2);
	Hud().GamePause();
	// Longer than a number flies, so without the pause none would be left to count.
	Pass(3);
	const std::vector<Handle<Text>> numbers = ShownTexts("Numbers");
	ASSERT_EQ(numbers.size(), 100u);
	EXPECT_EQ(numbers.back()->GetText(), "100");
	// Twice the size at half the scale, as all texts that were shown at the start.
	EXPECT_EQ(float(numbers.back()->GetFontSize()) * numbers.back()->GetObject().GetLocalScale().x, 25);

	Hud().GameResume();
	Pass(0.9);
	Layer().SetDamage(&Unit(0), 12345, false, true, PierceStatus::NonPierce, false);
	Pass(kFrame);
	// The first text is used again for the new number, so the same handle has to come back.
	EXPECT_EQ(ShownTexts("Numbers"), std::vector{numbers.front()});
	EXPECT_EQ(numbers.front()->GetText(), "12345");
	EXPECT_LT(numbers.front()->GetFontSize(), numbers.back()->GetFontSize());
}

TEST_F(BattlePanels, TheNumbersOfOneSalvoKeepClearOfEachOther)
{
	OpenSkirmish();
	Start();
	for(int shell = 0; shell < 3; shell++)
		Layer().SetDamage(&Unit(0), 4800);
	for(int moment = 0; moment < 4; moment++) {
		Pass(0.2);
		const std::vector<Handle<Text>> numbers = ShownTexts("Numbers");
		ASSERT_EQ(numbers.size(), 3u);
		for(size_t i = 0; i < numbers.size(); i++) {
			// With three numbers, comparing with the next one round the ring covers all pairs.
			// Being clear in one direction is enough: 50 across or 18 in height.
			const Vec3 apart = numbers[i]->GetObject().GetLocalPosition() - numbers[(i + 1) % 3]->GetObject().GetLocalPosition();
			EXPECT_TRUE(std::abs(apart.x) > 50 || std::abs(apart.y) > 18) << apart.x << ", " << apart.y;
		}
	}
}

TEST_F(BattlePanels, SinkingsAreAnnouncedInTurn)
{
	OpenSkirmish();
	Start();
	Game().m_ResultInfo.push_back(std::make_shared<ResultInfo>(ShootType::AirTorpedo, &Unit(2), &Unit(1)));
	// This entry is no sinking and stands between two that are. It must not hold up the next
	// announcement.
	Game().m_ResultInfo.push_back(std::make_shared<ResultInfo>(ResultType::Objective, &Unit(0)));
	Game().m_ResultInfo.push_back(std::make_shared<ResultInfo>(ShootType::SeaMine, nullptr, &Unit(3)));
	Steps("wait 1.5\nwithin 0.1 reads Shooter/Name Takao\nreads Target/Name Fletcher");
	EXPECT_EQ(FindShown("Weapon")->Get<Image>()->GetSprite()->name, "Icon_ShipStat_AA");
	// Nobody laid claim to the mine, so the shooter is a null pointer and is written as Unknown.
	Steps("wait 1.3\nwithin 0.1 gone BattleResult\nwithin 0.5 reads Shooter/Name Unknown\ntext Target/Name Kager");
}

// The leader finds no other target, so the ship behind her keeps the last one.
TEST_F(BattlePanels, AShipThatSinksInABreakThroughIsNotTakenForATransport)
{
	Open("1_9_Normal_3");
	UnitControl &own = *Group(0).m_Member[1]->m_UnitControl;
	// Makes sure that the stage really has this objective, as the icons would otherwise say
	// nothing about a break-through.
	ASSERT_EQ(own.GetObjectiveType(), StageLevel_ObjectiveType::TargetPointCount);
	const Sprite icon = Manager_UI_Ingame::GetShipCategoryIcon(own);
	Sink(own);
	EXPECT_EQ(Manager_UI_Ingame::GetShipCategoryIcon(own), icon);
}

TEST_F(BattlePanels, ATargetThatHasSunkIsShownNoLonger)
{
	Skirmish(50, {"own 0 -400 0 BB_us_Iowa DD_us_Fletcher@12,0", "enemy 0 450 0 CL_jp_Takao SS_de_Type_VIIC"}).Launch();
	AwaitOpening();
	Start();
	Steps("within 60 watch Layer/3 = Dive\ntouch 1\nreads Info/Enemy/Name Takao\nsink 1 1\nwait 2");
	// The destroyer still holds the sunk cruiser as her target, so the panel can't go by an empty
	// pointer but has to notice the sinking.
	EXPECT_EQ(Unit(1).UC_Ship->GetWayTarget(), &Unit(2));
	Steps("gone Info/Enemy\nsee Info/Ally");
	EXPECT_EQ(Plates(), (Names{"Info/Ally", "Info/Icon"}));
}

TEST_F(BattlePanels, TheFirstTwelveMountsHaveTimers)
{
	OpenSkirmish();
	Start();
	UnitControl_Ship &ship = *Unit(0).UC_Ship;
	// The added mounts share the root of the first one. Fourteen are enough to go beyond the
	// twelve timers, whatever the ship brought along.
	for(int mount = 0; mount < 14; mount++)
		ship.SetModule(ModuleType::Torpedo, ship.GetModule(0).Root);
	for(ModuleStatus &module : ship.GetModuleList())
		module.SetReload(GameTime() + 60);
	Game().m_CamControl->SetExploreModeTarget(&ship);
	Pass(2);
	const std::vector<Handle<Text>> timers = ShownTexts("Condition");
	ASSERT_EQ(timers.size(), 12u);
	// 60 seconds of reloading less the 2 that have passed.
	EXPECT_EQ(timers.back()->GetText(), "58");
}

TEST_F(BattlePanels, TheErrorStripRepeatsAMessageOnlyWhenItHasGone)
{
	OpenSkirmish();
	IngameErrorAlarmUI &strip = *Hud().m_ErrorAlarmUI;
	const Text &message = *strip.GetRoot()->Find<Text>("ErrorAlarm/Text");
	auto alphaAfter = [&](const char *key, double seconds) {
		strip.SetErrorAlarm(key);
		Pass(seconds);
		return message.GetColor().a;
	};
	EXPECT_EQ(alphaAfter("UI_Battle_Title", 0.9), 1);
	// The repeat came while the strip was still up and didn't prolong it: 1.3 seconds after the
	// first call it has gone.
	EXPECT_EQ(alphaAfter("UI_Battle_Title", 0.4), 0);
	EXPECT_EQ(alphaAfter("UI_Battle_Title", 0.4), 1);
	// Another message doesn't have to wait but replaces the one on show at once.
	EXPECT_EQ(alphaAfter("UI_Battle_Pause", 0.4), 1);
	EXPECT_EQ(message.GetText(), "The battle is paused.");
}
