/*
 * Pins how contacts, aims, running speeds and swipe hints are worked out, using small cases whose
 * numbers can be followed by hand. Most tests pass literal vectors straight to the helpers. The
 * last one needs a match world, because its hints come from a ball entity in flight and the rules'
 * in-bounds rectangle. Sides are the player's own: on the negative half forward is +z and the
 * right hand is at +x, on the positive half both are reversed.
 */
#include "match/simulation/strokes/stroke_util.h"

#include <gtest/gtest.h>

#include "match/simulation/config/attributes_wrapper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/match_world.h"
#include "match/simulation/strokes/character_util.h"
#include "match/simulation/strokes/stroke_hint_util.h"

using namespace match;
using core::Vector3;

TEST(StrokeUtil, ClassifiesContactsByWhereTheBallIsMet) {
  using enum StrokeType;
  struct Case {
    const char* name;
    Vector3 fromReachCenter;  // of a player on the negative half who reaches 1 m; the ball comes towards −z
    StrokeType expected;
    bool leftHanded = false, volley = false;
  };
  // With a reach of 1 m, the sideways offsets step through the distance bands: 0.727 is still
  // Close, 1 is Optimal, 1.2 is Far and 1.5 is SuperFar. The low ball is hypot(1, 1.2) ≈ 1.56 m
  // away in space, farther than the stretched one, yet stays Optimal because its height is left
  // out.
  const Case cases[] = {
      {"beside the right hand", {1, 0, 0}, Forehand | Optimal | Ground},
      {"the same for a left-hander", {1, 0, 0}, Backhand | Optimal | Ground, true},
      {"beside the left hand", {-1.2f, 0, 0}, Backhand | Far | Ground},
      {"at the body", {0.3f, 0, 0}, Body | Backhand | Ground},
      {"a close ball's upper limit", {0.727f, 0, 0}, Forehand | Close | Ground},
      {"only the distance over the ground counts for low balls",
       {1, -1.2f, 0},
       Forehand | Optimal | Low | Ground},
      {"stretched", {1.5f, 0, 0}, Forehand | SuperFar | Ground},
      {"a volley never touches the ground", {1, 0, 0}, Forehand | Optimal | Volley, false, true},
      {"overhead", {0.2f, 1, 0}, Smash | Backhand},
      {"far overhead, which needs a step back", {0, 1.4f, 0}, Smash | Stepback | Forehand, true},
  };
  const Vector3 center{2, 1.35f, -10};
  for (const Case& c : cases)
    EXPECT_EQ(StrokeUtil::GetStrokeContactStrokeType(c.leftHanded, false, false, c.volley, 1, center,
                                                     center + c.fromReachCenter, {0, 0, -1}),
              c.expected)
        << c.name;

  // Contact and reach center coincide and the direction is zero, so only the serve flags can tell
  // the two results apart.
  const auto serve = [&](bool underarm) {
    return int32_t(
        StrokeUtil::GetStrokeContactStrokeType(false, true, underarm, false, 1, center, center, {}));
  };
  EXPECT_EQ(serve(false), 136);
  // 136 + 2^21: the underarm serve keeps the bits of the other serve and adds one.
  EXPECT_EQ(serve(true), 2097288);
}

TEST(StrokeUtil, StrengthFollowsTheShotsSpeed) {
  using enum StrokeType;
  const std::pair<float, StrokeType> cases[] = {
      {0.3f, Weak}, {0.31f, Medium}, {0.7f, Medium}, {0.9f, Strong}, {0.91f, SuperStrong}};
  // The input already carries Medium, so the old strength has to be replaced; merely adding a flag
  // would leave two strengths set.
  for (const auto& [speed, strength] : cases)
    EXPECT_EQ(StrokeUtil::AddStrokeTypeStrenght(Forehand | Medium, speed), Forehand | strength) << speed;
}

TEST(StrokeUtil, TestPointsLieOnTheAim) {
  const core::Vector2 from{0, -10}, to{2, 10};
  // The aim crosses z = 0 halfway, at x = 1, and the height is the sum 0.9 + 0.1.
  EXPECT_EQ(StrokeUtil::NetTestPosition(from, to, 0.9f, 0.1f), (Vector3{1, 1, 0}));
  EXPECT_EQ(StrokeUtil::BaselineTestPosition(from, to, 12, -4, 4), (Vector3{2.2f, 0, 12}));
  // At z = 12 the aim would be at x = 2.2, beyond the limit of 1.5. The point moves back along the
  // aim to where x is 1.5, at z = -10 + 15 = 5, instead of being shifted sideways off the line.
  EXPECT_EQ(StrokeUtil::BaselineTestPosition(from, to, 12, -4, 1.5f), (Vector3{1.5f, 0, 5}));
}

TEST(CharacterUtil, OnlyRunningAlongTheCourtChangesTheSpeed) {
  const AttributesWrapper wrapper{std::make_shared<PhysicsAttributes>(), {}, {}, {}};
  wrapper.Physics->ForwardSpeedMultiplier = 1.5f;
  wrapper.Physics->BackwardSpeedMultiplier = 0.5f;
  const GameplayAttributes attributes(wrapper, {});
  const auto speed = [&](Vector3 direction, HalfCourtSide side) {
    return CharacterUtil::GetCharacterSpeedByMovementDirection(attributes, direction, 4, side);
  };
  EXPECT_FLOAT_EQ(speed({2, 0, 0}, HalfCourtSide::Negative), 4);
  EXPECT_FLOAT_EQ(speed({0, 0, 3}, HalfCourtSide::Negative), 6);
  EXPECT_FLOAT_EQ(speed({0, 0, 3}, HalfCourtSide::Positive), 2);
  // The direction is normalized to (0.6, 0.8) first, then only the part along z is multiplied:
  // hypot(2.4, 3.2 * 1.5) ≈ 5.37.
  EXPECT_FLOAT_EQ(speed({3, 0, 4}, HalfCourtSide::Negative), std::hypot(4 * 0.6f, 4 * 0.8f * 1.5f));
}

TEST(StrokeHintUtil, PointsFromTheLandingToTheTarget) {
  // The target is 2 m to the left but only 1 m deeper, and the larger offset decides.
  EXPECT_EQ(StrokeHintUtil::GetHint({2, 0, 5}, {0, 0, 6}), StrokeHint::SwipeLeft);
  EXPECT_EQ(StrokeHintUtil::GetHint({0, 0, 9}, {0, 0, 6}), StrokeHint::SwipeShorter);
  EXPECT_EQ(StrokeHintUtil::GetHint({0, 0, 3}, {0, 0, 6}), StrokeHint::SwipeFarther);
}

TEST(StrokeHintUtil, SaysHowAShotWouldHaveLandedInside) {
  match::testing::MatchWorld world({});
  const struct {
    float fromZ, x, z;  // of the landing
    StrokeHint hint;
  } cases[] = {{-11, 0, -14, StrokeHint::SwipeUpwards},
               {-11, 0, -3, StrokeHint::SwipeFarther},
               {11, 0, 3, StrokeHint::None},
               {-11, 0, 14, StrokeHint::SwipeShorter},
               {-11, -6, 8, StrokeHint::SwipeRight},
               {-11, 6, 8, StrokeHint::SwipeLeft},
               {11, -6, -8, StrokeHint::SwipeLeft},
               {11, 6, -8, StrokeHint::SwipeRight}};
  for (const auto& c : cases) {
    const Vector3 from{0, 1, c.fromZ};
    GameEntity& ball = world.AddBall(1, from,
                                     world.config->TrajectoryMath->GetWorldSpaceInitialVelocity(
                                         *world.config->WorldConstants, from, {c.x, 0, c.z}, 1.5f));
    // The area belongs to the hitter's team, found from the side the ball starts on. Left and
    // right turn with it: a landing at x = -6 asks for a swipe to the right from the negative
    // half, but to the left from the positive one.
    const core::Rect& area = world.rules->GetRallyInboundsRect(c.fromZ < 0 ? Team::A : Team::B);
    EXPECT_EQ(StrokeHintUtil::GetHint(ball, area), c.hint) << c.x << " " << c.z;
  }
}
