/*
 * Steps the blend between a character's two forms frame by frame and checks where it settles and
 * how far it jumps. A blend of 0 is one form, 1 the other. The fixture plays the phone: Turn sets
 * a rotation rate that the Motion callbacks pass to the drive, and Step records the largest change
 * between frames. The last test feeds the light sweep directly and needs no fixture.
 */
#include "ui/cards/dual_character_effect.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"

namespace ui {
namespace {

struct DualCharacterDriveTest : core::EngineTest {
  // The callbacks are static and capture the fixture or a test's locals, so they must not outlive
  // the test.
  ~DualCharacterDriveTest() override {
    DualCharacterSettings::Motion = nullptr;
    DualCharacterSettings::Pointer = nullptr;
  }
  // Turns the phone by so many degrees, or leaves it still. Returns the last blend.
  float Turn(DualCharacterDrive& drive, float degrees, float seconds) {
    const int frames = int(seconds / kFrame);
    // Degrees per second become radians per second: 14 degrees in one second give about 0.244.
    rate = degrees / seconds / 57.29578f;
    float blend = 0;
    for (int i = 0; i < frames; ++i) blend = Step(drive);
    rate = 0;
    return blend;
  }
  float Step(DualCharacterDrive& drive) {
    // The frame must advance first, because a second Evaluate within one frame returns the same
    // blend again.
    core::Frame::Step(kFrame);
    const float before = last;
    last = drive.Evaluate(kFrame);
    jump = std::max(jump, std::abs(last - before));
    return last;
  }
  static constexpr float kFrame = 1 / 60.f;
  float rate = 0, last = 0, jump = 0;
};

TEST_F(DualCharacterDriveTest, RestsOnEachFormInTurn) {
  DualCharacterDrive drive;
  int first = 0, second = 0;
  for (int i = 0; i < 60 * 20; ++i) {
    const float blend = Step(drive);
    first += blend == 0;
    second += blend == 1;
    EXPECT_EQ(drive.Evaluate(1), blend);  // images that share a drive all show the same
  }
  EXPECT_GT(first, 60);
  EXPECT_GT(second, 60);
  EXPECT_LT(jump, 0.05f);
}

TEST_F(DualCharacterDriveTest, FollowsThePhoneUntilItLiesStill) {
  DualCharacterSettings::Motion = [this] { return device::Motion{{0, -9.8f, 0}, {0, -rate, 0}}; };
  DualCharacterDrive drive;
  EXPECT_GT(Turn(drive, 14, 1), 0.95f);
  EXPECT_NEAR(Turn(drive, -8, 1), 0.5f, 0.1f);
  EXPECT_NEAR(Turn(drive, 0, 2), 0.5f, 0.01f);
  // Two still seconds keep the blend in the middle, but after six more it starts to move by itself
  // again.
  Turn(drive, 0, 6);
  bool moves = false;
  for (int i = 0; i < 60 * 3; ++i) moves |= std::abs(Step(drive) - 0.5f) > 0.2f;
  EXPECT_TRUE(moves);
  Turn(drive, 6, 0.5f);
  EXPECT_LT(jump, 0.12f);  // continues from where it was
}

TEST_F(DualCharacterDriveTest, MissesNoTurnWhileTheGameStutters) {
  DualCharacterSettings::Motion = [this] { return device::Motion{{0, -9.8f, 0}, {0, -rate, 0}}; };
  DualCharacterDrive drive;
  rate = 24 / 57.29578f;  // 6 degrees in the frame, half the way to the other form
  // The frame lasts 0.25 s while Evaluate is told 1/15 s. The turn must be measured over the real
  // time: 24 degrees per second give 6 degrees, where the shorter time would give only 1.6.
  core::Frame::Step(0.25);
  drive.Evaluate(1 / 15.f);
  EXPECT_NEAR(Turn(drive, 0, 1), 0.5f, 0.05f);
}

TEST_F(DualCharacterDriveTest, FollowsADevelopersPointerAcrossThePicture) {
  RectTransform& picture = RectTransform::Create("picture", nullptr);
  picture.SetSize({200, 100});
  float place = 0;
  DualCharacterSettings::Pointer = [&] { return core::Vector2{place, 0}; };
  DualCharacterDrive drive;
  drive.MeasureOn(picture);
  // The picture spans -100 to 100, so 50 gives (50 + 100) / 200 = 0.75, and 300 is held at 1.
  for (const auto& [at, blend] : {std::pair(300.f, 1.f), {50.f, 0.75f}, {-100.f, 0.f}}) {
    place = at;
    EXPECT_NEAR(Turn(drive, 0, 1), blend, 0.01f) << at;
  }
  picture.GetObject().Destroy();
}

TEST(DualCharacterSweepTest, TheLightComesAfterTheFormsAndFadesWhenTheyRest) {
  constexpr float frame = 1 / 60.f;
  DualCharacterSweep sweep;
  sweep.Follow(0.5f, frame);
  EXPECT_EQ(sweep.Strength(), 0);  // starting in the middle counts as no movement
  float blend = 0.5f;
  sweep = {};
  // The blend climbs to 29/60, about 0.48, in half a second, and the light must trail it by more
  // than 0.1.
  for (int i = 0; i < 30; ++i) sweep.Follow(blend = float(i) / 60, frame);
  EXPECT_LT(sweep.Place(), blend - 0.1f);
  EXPECT_GT(sweep.Strength(), 0.5f);
  for (int i = 0; i < 180; ++i) sweep.Follow(blend, frame);
  EXPECT_NEAR(sweep.Place(), blend, 0.01f);
  EXPECT_EQ(sweep.Strength(), 0);
}

}  // namespace
}  // namespace ui
