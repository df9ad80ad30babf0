/*
 * Checks that a flight is computed once and then kept until an input changes, by comparing the
 * address of the trajectory rather than its values.
 */
#include "match/model/components/flight_state_component.h"

#include <gtest/gtest.h>

#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

using namespace match;

TEST(FlightStateComponent, ComputesItsFlightOnceForAnyNumberOfReaders) {
  FlightStateComponent flight;
  flight.SetConstants(std::make_shared<WorldConstants>(-9.8f, core::Vector3{0, -30, 0}));
  flight.SetInitialPosition({0, 1, -11});
  flight.SetInitialVelocity({0, 5, 18});
  flight.SetRestitution({0.7f, 0.6f, 0.7f});
  flight.SetNetHeight(0.914f);
  flight.SetBallParameters({0.034f, 1});

  const NewRudaraBallTrajectory* first = &flight.Trajectory();
  EXPECT_TRUE(flight.CrossNet());
  EXPECT_FALSE(flight.IsLet());
  EXPECT_EQ(&flight.Trajectory(), first);

  // The receive strategy first computes without a net, then restores the flight from a copy.
  const FlightStateComponent saved = flight;
  // A setter discards the kept result. The ball starts at height 1 with an upward speed of 5, so
  // it can't clear a net of 9. The copy still holds the first trajectory, and assigning it back
  // restores that without computing again.
  flight.SetNetHeight(9);
  EXPECT_FALSE(flight.CrossNet());
  EXPECT_EQ(&saved.Trajectory(), first);
  flight = saved;
  EXPECT_EQ(&flight.Trajectory(), first);
  EXPECT_TRUE(flight.ToString().starts_with("[FlightStateComponent] InitialPosition (0.00, 1.00, -11.00), "));
}
