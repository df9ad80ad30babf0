/*
 * Plays the prize wheels from the popup over the spin to the prize, and checks what leaving,
 * spending a ticket and swiping do. SureWheels replaces the draw with a wedge chosen by the test,
 * so the wheel's final angle and the prize can be worked out beforehand. LeavingMatches keeps the
 * task that leads away from the hub, which tells whether the player is still among the wheels.
 * WheelTest puts both into services, and the tests drive the controller and read the results from
 * the screens, the player's goods and the backend.
 */
#include "backend/events/prize_wheels.h"
#include "engine/core/scene.h"
#include "engine/input/gamepad.h"
#include "engine/ui/button.h"
#include "foundation/client/gamepad_cursor.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/online_screens.h"
#include "ui/screens/wheel/ace_wheel_animations.h"
#include "ui/screens/wheel/wheel_controller.h"
#include "ui/screens/wheel/wheel_gameplay.h"
#include "ui/screens/wheel/wheel_gameplay_input_handler.h"

namespace ui {
namespace {

// Wheels that stop where the test says.
struct SureWheels final : liveops::NullWheelModule {
  const Wheels& PassiveWheels() const override { return wheels; }
  // Ignores the requested id and takes the wedge at drawn from the first group's free wheel. The
  // prize is really claimed, so the player's coins change as after a true spin. Needs rewards,
  // wheels and an index within the wedges to be set before.
  core::Task<liveops::WheelSpinData> Spin(std::string) override {
    const liveops::WedgeMetadata& wedge = wheels[0]->FreeWheel->Wedges[drawn];
    return core::Task<liveops::WheelSpinData>::Completed(
        {nullptr, drawn, wedge, rewards->ClaimReward(wedge.Reward.AsPackReward())});
  }
  // Not owning, as the claimer refers to the caches, and they refer to this object.
  const metagame::RewardClaimer* rewards = nullptr;
  Wheels wheels;
  int32_t drawn = 0;
};

struct LeavingMatches final : NullHubMatches {
  // Starts the way out and keeps its task, so that a test can ask later whether it has ended.
  core::Task<> Play(Elsewhere elsewhere) override { return away = elsewhere(); }
  core::Task<> away;
};

struct WheelTest : OnlineScreensTest {
  WheelTest() {
    // Members are initialised before this body runs, so the controller exists already when matches
    // and the wheel module are put into services.
    services->Matches = matches;
    wheels->rewards = services->RewardClaimer.get();
    wheels->wheels = {CurrentWheels()};
    // Comes last, when the module has its claimer and its wheels.
    services->Caches->WheelCache->SetWheelModule(wheels);
  }
  // Builds the answer from the backend's present state on each call and reads new objects from it.
  // A test can thus see a spent ticket, untouched by what it changed in wheels->wheels.
  std::shared_ptr<liveops::GroupedWheelMetadata> CurrentWheels() const {
    const json::Value answer = backend::PrizeWheels(backend->GetServices(), *online->account).Answer();
    return liveops::ReadGroupedWheel(answer.At("grouped_wheels").Items()[0]);
  }

  const std::shared_ptr<LeavingMatches> matches = std::make_shared<LeavingMatches>();
  const std::shared_ptr<SureWheels> wheels = std::make_shared<SureWheels>();
  const std::shared_ptr<WheelController> controller = core::Make<WheelController>(services);
};

TEST_F(WheelTest, LeadsFromOneWheelToTheOtherAndHome) {
  const liveops::GroupedWheelMetadata& group = *wheels->wheels[0];
  const auto& wedges = group.FreeWheel->Wedges;
  // The distance from the first wedge is the index: coins on the third wedge give 2. The group
  // must have such a wedge, since drawn is used unchecked afterwards.
  wheels->drawn = int32_t(
      std::ranges::find(wedges, "coins", [](const auto& w) { return w.Reward.Category; }) - wedges.begin());
  const int64_t coins = Has()["coins"];

  const core::Task<bool> free = controller->ShowWheel(group.FreeWheel);
  t.Step(1);
  t.Click("WheelFreePopupView/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("WheelGameplayView"); }));  // once everything is loaded
  t.Until([&] { return t.Shown("WheelGameplayView/SwipingHand"); }, 8);
  auto& screen =
      dynamic_cast<WheelGameplayViewController&>(*services->Wireframe->CurrentNonLoadingViewController());
  const WheelStage& stage = core::Scene::FindAll<AceWheelAnimations>().at(0)->Stage();
  // With a gamepad the cursor is suppressed during the game, where the triggers serve. It has to
  // return for each popup, or the player couldn't press the buttons there.
  input::Gamepad::ReportConnected(true);
  t.Step(0.1);
  EXPECT_TRUE(foundation::GamepadCursor::Suppressed);
  screen.OnApplicationBackKeyPressed();
  t.Step(0.5);
  EXPECT_FALSE(foundation::GamepadCursor::Suppressed) << "the player answers with it";
  t.Click("WheelLeavePopupView/KeepPlaying");
  t.Step(0.5);
  // The trigger is pulled halfway, then fully, held, and let go, with a short step after each
  // report so that the screen sees the values one by one.
  for (const float strength : {0.5f, 1.f, 1.f, 0.f}) {
    input::Gamepad::ReportTriggers(0, strength);
    t.Step(0.02);
  }
  t.Until([&] { return t.Shown("WheelCollectRewardPopupView"); }, 12);
  EXPECT_FALSE(foundation::GamepadCursor::Suppressed);
  input::Gamepad::ReportConnected(false);
  // Wedge i sits i wedge angles away from the top, in the negative direction about z. With drawn
  // at 2 the wheel must have turned by plus two wedge angles to cancel this, and the vector points
  // straight up again, with y at 1.
  const core::Vector3 top =
      stage.Turning->Rotation() *
      (core::Quaternion::Euler(0, 0, -WheelFace::WedgeAngle * float(wheels->drawn)) * core::Vector3::Up);
  EXPECT_NEAR(top.y, 1, 1e-3f);  // the middle of the drawn wedge is at the top

  t.Step(1);
  t.Click("WheelCollectRewardPopupView/Collect");
  // Presses whichever button the bag's opening shows at the moment and reports whether the wheel
  // has ended. Until calls it again and again, so the number of cards doesn't matter.
  const auto seePrize = [&] {
    for (const char* next : {"BagOpenView/CustomButton", "BagOpenView/Background"})
      if (t.Shown(next)) t.Get<Button>(next).Clicked();
    return free.IsEnded();
  };
  t.Until(seePrize, 12);
  EXPECT_EQ(Has()["coins"], coins + wedges[wheels->drawn].Reward.Quantity);
  EXPECT_TRUE(free.Get());
  // The way home may not end yet, as the premium wheel follows. Quitting that one ends it.
  EXPECT_FALSE(matches->away.IsEnded());

  const core::Task<bool> premium = controller->ShowWheel(group.PremiumWheel);
  t.Step(1);
  t.Click("WheelPremiumPopupView/Close");
  t.Step(1);
  t.Click("WheelLeavePopupView/Quit");
  t.Until([&] { return premium.IsEnded(); });
  EXPECT_TRUE(matches->away.IsEnded());
}

TEST_F(WheelTest, LeavingTheFreeWheelLosesItsSpin) {
  // Refers to the metadata that the popup is showing, so a change made below reaches the open
  // popup.
  liveops::WheelMetadata& wheel = *wheels->wheels[0]->FreeWheel;
  const core::Task<bool> free = controller->ShowWheel(wheels->wheels[0]->FreeWheel);
  t.Step(1);
  EXPECT_FALSE(t.Shown("DateCountdown")) << "today's is still waiting";
  t.Click("WheelFreePopupView/Close");
  t.Step(1);
  const std::string left = t.Read("DateCountdown/text[1]");  // time until the next free spin
  // The group is copied, its reset moved by 86400 seconds, which is one day, and the copy put in
  // place of the old one. The countdown must then show another time, so it can't have kept the
  // time it began with.
  liveops::WheelGroup later = *wheel.Group;
  later.FreeTicketResetTime =
      core::DateTime::FromUnixSeconds(later.FreeTicketResetTime->ToUtc().UnixSeconds() + 86400);
  wheel.Group = std::make_shared<liveops::WheelGroup>(later);
  t.Step(0.1);
  EXPECT_NE(t.Read("DateCountdown/text[1]"), left);
  t.Click("WheelLeavePopupView/Quit");
  t.Until([&] { return free.IsEnded(); });
  EXPECT_FALSE(free.Get());
  // The backend is asked repeatedly, because the loss of the ticket may arrive there after the
  // popups have closed.
  EXPECT_TRUE(Until([&] { return !CurrentWheels()->FreeWheel->HasTicketAvailable(); }));
}

TEST_F(WheelTest, SpendsATicketOnce) {
  const liveops::GroupedWheelMetadata& group = *wheels->wheels[0];
  // Uses the first ticket of the same metadata on each call, so the second spin offers a ticket
  // that is already spent and must be refused.
  const auto spin = [&] {
    return controller->RequestMetagameToSpin(group.Group->Id, group.FreeWheel->Id,
                                             group.FreeWheel->Tickets[0], "");
  };
  const liveops::WheelSpinData drawn = Wait(spin());
  // Noted before Load and compared after it: equal goods mean that the client already had the
  // prize without loading again.
  const auto has = Has();
  Load();
  EXPECT_EQ(has, Has()) << "the player has the prize at once";
  EXPECT_EQ(drawn.RewardedWedge.Reward.Quantity,
            group.FreeWheel->Wedges.at(drawn.DrawnIndex).Reward.Quantity);
  EXPECT_FALSE(drawn.GroupedWheel->FreeWheel->HasTicketAvailable());
  EXPECT_THROW(Wait(spin()), liveops::WheelSpinError);
}

TEST_F(WheelTest, OnlyLongSwipesUpwardsServe) {
  // The least length is 100 and y grows upwards. From 50 to 150 is just enough, and 149 falls
  // short by one. The third swipe is about 320 long but goes 250 sideways and only 200 up. The
  // fourth goes down, and the last has no length and so no direction.
  WheelGameplayInputHandler handler;
  handler.SetSwipeConfigurations(0.7f, 100);
  EXPECT_TRUE(handler.IsServe({50, 50}, {50, 150}));
  EXPECT_FALSE(handler.IsServe({50, 50}, {50, 149}));
  EXPECT_FALSE(handler.IsServe({50, 50}, {300, 250}));
  EXPECT_FALSE(handler.IsServe({50, 250}, {50, 50}));
  EXPECT_FALSE(handler.IsServe({50, 50}, {50, 50}));
}

}  // namespace
}  // namespace ui
