#pragma once

namespace match {

// Multipliers of a character's stats that a random skill draws for a rally; 1 changes nothing.
struct RandomBuffStats {
  float servePower = 1, serveAccuracy = 1;
  float forehandPower = 1, forehandAccuracy = 1;
  float backhandPower = 1, backhandAccuracy = 1;
  float volleyPower = 1, volleyAccuracy = 1;
  float stamina = 1, speed = 1;
};

}  // namespace match
