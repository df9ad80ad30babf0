/*
 * Follows balls through bounces, rest and the net, first with the plain trajectory and then with
 * the one that can collide with the net. Flights are built from a start position and velocity,
 * then queried by time or bounce number, and the answers are checked against each other as well as
 * against fixed numbers. The last two tests cover the helpers that place points along a flight and
 * the sphere cast against the net itself.
 */
#include <gtest/gtest.h>

#include "flight.h"
#include "match/simulation/trajectory/ball_trajectory_util.h"

using namespace match;
using namespace match::testing;
using core::Vector3;

namespace {
// Takes no net height or ball size, unlike Launch, so these tests are about bounces alone.
BallTrajectory Fly(Vector3 position, Vector3 velocity) {
  return BallTrajectory(position, velocity, kHardCourt, HardCourt(), kMath);
}
}  // namespace

TEST(BallTrajectory, HopsUntilItRests) {
  const BallTrajectory flight = Fly({0, 1, -11}, {2, 5, 15});
  float before = 0;
  for (int bounce = 1; bounce <= 6; ++bounce) {
    const float time = flight.TimeTillNthBounce(bounce);
    ASSERT_GT(time, before);
    EXPECT_LT(flight.PositionAtTime(time - 1e-3f).y, 0.03f);
    // The exact time of a bounce still belongs to the hop before it; the bounce counts only from
    // just after.
    EXPECT_EQ(flight.BouncesTillTime(time), bounce - 1);
    // At the sixth, the ball comes to rest.
    EXPECT_EQ(flight.BouncesTillTime(time + 1e-3f), std::min(bounce, 5));
    if (bounce < 6) {
      EXPECT_GT(flight.BounceVelocity(bounce).y, 0);
    }
    before = time;
  }
  // The loop leaves the time of the sixth bounce in `before`, the moment from which the ball lies
  // still.
  EXPECT_EQ(flight.VelocityAtTime(before), Vector3::Zero);
  EXPECT_EQ(flight.PositionAtTime(before).y, 0.01f);
  // Times after the rest, even infinite ones, give the resting position, so callers need no upper
  // limit.
  EXPECT_EQ(flight.PositionAtTime(INFINITY), flight.PositionAtTime(before));
  EXPECT_GT(flight.TimeTillNthBounce(8), before);
  EXPECT_EQ(flight.TimeTillNthBounce(-1), 0);
  EXPECT_EQ(flight.PositionAtTime(-1), (Vector3{0, 1, -11}));
  // A time before the stroke counts as -1 bounces, which keeps it apart from the first hop's 0,
  // while the position is held at the start.
  EXPECT_EQ(flight.BouncesTillTime(-1), -1);
}

// Client and server ask in different orders, but must get the same answers.
TEST(BallTrajectory, AnswersDontDependOnEarlierQuestions) {
  const BallTrajectory first = Fly({0, 1, -11}, {2, 5, 15}), second = Fly({0, 1, -11}, {2, 5, 15});
  // Moves this flight past its last bounce before anything else is asked, whereas the other is
  // asked about its first bounce first. The comparisons below are exact, since even a rounding
  // difference would let two machines disagree.
  second.PositionAtTime(100);
  const float landing = first.TimeTillNthBounce(1);
  EXPECT_EQ(first.BouncesTillTime(landing), second.BouncesTillTime(landing));
  EXPECT_EQ(first.TimeTillNthBounce(4), second.TimeTillNthBounce(4));
}

TEST(BallTrajectory, RestingBallStays) {
  const BallTrajectory flight = Fly({3, 0, 2}, {0, 0, 0.05f});
  // A ball given at height 0 is lifted to the resting height of 0.01.
  EXPECT_EQ(flight.PositionAtTime(0), (Vector3{3, 0.01f, 2}));
  EXPECT_EQ(flight.VelocityAtTime(0.005f), Vector3::Zero);
  EXPECT_EQ(flight.BouncesTillTime(10), 0);
}

TEST(BallTrajectory, TossedBallLeavesPlayAtItsFirstBounce) {
  const auto constants = HardCourt();
  const Vector3 hands = BallTrajectoryUtil::BallPositionOnPlayerHands({1, 0, -12.2f}, 1.8f);
  const Vector3 contact = BallTrajectoryUtil::GetThrowStrokeContactPoint({1, 0, -12.2f}, 1.8f, false);
  // The velocity is chosen from the rise between hands and contact so that the ball gets there
  // after 0.8 s, which the distance check below confirms.
  const Vector3 velocity = BallTrajectoryUtil::GetThrowInitialVelocity(contact.y - hands.y, 0.8f, *constants);
  const BallTrajectory toss = Fly(hands, velocity);
  EXPECT_LT(core::Distance(toss.PositionAtTime(0.8f), contact), 1e-3);
  EXPECT_EQ(toss.TimeTillBallOutOfGame(), toss.TimeTillNthBounce(1));
}

TEST(NewRudaraBallTrajectory, EveryWayToMeetTheNet) {
  // `reaches` stands for a finite crossing time. A ball that turns away, or comes to rest before
  // the net, has none. No case here is a let; those need the finer steps of
  // LetsLieBetweenNetAndCleanBalls.
  struct {
    const char* name;
    Vector3 position, velocity;
    bool reaches, clears, let, crosses, net;
  } const cases[] = {
      {"clean", {0, 1, -11}, {0, 5, 18}, true, true, false, true, false},
      {"away from the net", {0, 1, -11}, {0, 5, -18}, false, false, false, false, false},
      {"along the net", {0, 1, -11}, {0.2f, 5, 0.2f}, false, false, false, false, false},
      {"into the net", {0, 1, -6}, {0, 1, 15}, true, false, false, false, true},
      {"over it after a bounce", {0, 1, -7}, {0, -9, 12}, true, true, false, true, false},
      {"rolls towards it", {0, 0.1f, -11}, {0, 0, 2}, false, false, false, false, false},
      {"beside the net", {7, 0.5f, -6}, {0, 2, 15}, true, true, false, true, false},
  };
  for (const auto& c : cases) {
    const NewRudaraBallTrajectory flight = Launch(c.position, c.velocity);
    EXPECT_EQ(std::isfinite(flight.CrossNetTime()), c.reaches) << c.name;
    EXPECT_EQ(flight.ClearsNet(), c.clears) << c.name;
    EXPECT_EQ(flight.IsLet(), c.let) << c.name;
    EXPECT_EQ(flight.CrossNet(), c.crosses) << c.name;
    EXPECT_EQ(flight.IsNet(), c.net) << c.name;
    // A collision exists exactly when the ball gets to the net without clearing it. The ball at x
    // = 7 passes outside the net's half width of 5.03, so it clears even though it is low.
    EXPECT_EQ(flight.GetCollision().has_value(), c.reaches && !c.clears) << c.name;
  }
}

TEST(NewRudaraBallTrajectory, BallInTheNetFallsBack) {
  const NewRudaraBallTrajectory flight = Launch({0, 1, -6}, {0, 1, 15});
  const NetHit& hit = flight.GetCollision()->Hit;
  EXPECT_NEAR(hit.normal.z, -1, 1e-3);
  // Half the net's thickness of 0.05: the hit point lies on the face, not at the ball's center,
  // and the normal points back to the hitter's side.
  EXPECT_NEAR(hit.point.z, -0.025f, 1e-3);
  EXPECT_LT(flight.VelocityAtTime(flight.CrossNetTime() + 0.01f).z, 0);
  EXPECT_LT(flight.BouncePosition(1).z, 0);
  EXPECT_EQ(flight.TimeTillNthBounce(1) > flight.CrossNetTime(), true);
}

// Aims ever higher at the tape: first into the net, then lets, then clean.
TEST(NewRudaraBallTrajectory, LetsLieBetweenNetAndCleanBalls) {
  int nets = 0, lets = 0, clean = 0, crossing = 0;
  for (int i = 0; i <= 600; ++i) {
    // The upward speed climbs from 1.6 to 2.2 in steps of 0.001, fine enough to put many flights
    // into the narrow band of lets.
    const NewRudaraBallTrajectory flight = Launch({0, 1, -6}, {0, 1.6f + i * 0.001f, 15});
    const float above = flight.PositionAtTime(flight.CrossNetTime()).y - 0.914f;
    // The ball flies at x = 0, where the tape is at 0.914. With its center less than one radius,
    // 0.034, above that, it brushes the tape; with the center below the tape it is simply in the
    // net.
    EXPECT_EQ(flight.IsLet(), above > 0 && above < 0.034f && !flight.ClearsNet()) << above;
    if (flight.ClearsNet()) {
      ++clean;
    } else if (flight.IsLet()) {
      // As the aim only rises, no let may follow a clean ball, and below no net ball may follow a
      // let.
      EXPECT_EQ(clean, 0);
      ++lets;
      crossing += flight.CrossNet();
    } else {
      EXPECT_EQ(lets, 0);
      ++nets;
    }
  }
  EXPECT_GT(nets, 50);
  EXPECT_GT(lets, 50);
  EXPECT_GT(clean, 50);
  // A let may drop on either side, so only some need to cross.
  EXPECT_GT(crossing, 0);
}

TEST(NewRudaraBallTrajectory, ReferenceForehandLandsInTheCorner) {
  const Vector3 from{1.2f, 0.85f, -12.6f}, target{-1.91f, 0, 9.17f};
  const NewRudaraBallTrajectory flight =
      Launch(from, kMath->GetWorldSpaceInitialVelocity(*HardCourt(), from, target, 1.113f));
  EXPECT_TRUE(flight.ClearsNet());
  EXPECT_NEAR(flight.TimeTillNthBounce(1), 1.113f, 1e-3);
  EXPECT_LT(core::Distance(flight.BouncePosition(1), target), 0.02f);
}

TEST(NewRudaraBallTrajectory, FindsTheTimeOfADepth) {
  const NewRudaraBallTrajectory flight = Launch({1, 2.7f, -12.2f}, {-3.25f, 2.18f, 18.65f});
  // This serve first lands near z = 4.9, so 3 is met before the bounce and 8 and 12 after it.
  for (const float z : {3.f, 8.f, 12.f}) {
    const float time = flight.FreezeTimeForReceivePosition(z, 2);
    EXPECT_NEAR(flight.PositionAtTime(time).z, z, 0.01f);
    EXPECT_EQ(flight.FreezeTimeForReceivePosition(z, 2), time);
  }
}

TEST(BallTrajectoryUtil, PlacesPointsAlongTheFlight) {
  const NewRudaraBallTrajectory flight = Launch({1, 1, -11}, {-1, 5, 18});
  const Vector3 first = flight.BouncePosition(1), second = flight.BouncePosition(2);
  // Share 0 is the first bounce and 1 the second; values outside that range extend the line. The y
  // of the result holds the world's z.
  const auto at = [&](float share) {
    return core::Vector2{first.x + (second.x - first.x) * share, first.z + (second.z - first.z) * share};
  };
  using namespace BallTrajectoryUtil;
  EXPECT_FALSE(XZPositionAfter1stBounce(*kMath, flight, at(-0.1f)));
  EXPECT_TRUE(XZPositionAfter1stBounce(*kMath, flight, at(0.1f)));
  EXPECT_FALSE(XZPositionAfter2ndBounce(*kMath, flight, at(0.9f)));
  EXPECT_TRUE(XZPositionAfter2ndBounce(*kMath, flight, at(1.1f)));
  // 1 means that the first point lies farther along the flight than the second.
  EXPECT_EQ(ComparePointsIntoPrincipalSpace(*kMath, at(0.5f), at(0.2f), flight), 1);
  const Vector3 ball = GetBallPositionForXZPosition(*HardCourt(), *kMath, flight, at(0.5f), true);
  EXPECT_NEAR(ball.x, at(0.5f).x, 0.01);
  EXPECT_NEAR(ball.z, at(0.5f).y, 0.01);
}

TEST(NetSlab, MeetsFacesTapeAndEnds) {
  const NetSlab net(0.914f, 1.07f, 5.03f, 0.05f);
  const float radius = 0.034f;
  struct {
    const char* name;
    Vector3 from, direction;
    std::optional<float> distance;
    Vector3 normal;
  } const cases[] = {
      {"face", {2, 0.5f, -1}, {0, 0, 1}, 1 - 0.059f, {0, 0, -1}},
      {"face from the other side", {2, 0.5f, 1}, {0, 0, -1}, 1 - 0.059f, {0, 0, 1}},
      {"tape from above", {0, 2, 0}, {0, -1, 0}, 2 - 0.914f - 0.034f, {0, 1, 0}},
      {"end", {7, 0.5f, 0}, {-1, 0, 0}, 7 - 5.03f - 0.059f, {1, 0, 0}},
      {"above", {0, 1.0f, -1}, {0, 0, 1}, std::nullopt, {}},
      {"away", {2, 0.5f, -1}, {0, 0, -1}, std::nullopt, {}},
      {"too far", {2, 0.5f, -6}, {0, 0, 1}, std::nullopt, {}},
      {"overlaps at its start", {2, 0.5f, -0.03f}, {0, 0, 1}, std::nullopt, {}},
      {"stands still", {2, 0.5f, -1}, {0, 0, 0}, std::nullopt, {}},
  };
  for (const auto& c : cases) {
    const auto hit = net.SphereCast(c.from, radius, c.direction, 5);
    ASSERT_EQ(hit.has_value(), c.distance.has_value()) << c.name;
    if (!hit) continue;
    EXPECT_NEAR(hit->distance, *c.distance, 1e-3) << c.name;
    EXPECT_LT(core::Distance(hit->normal, c.normal), 0.05f) << c.name;
  }
}
