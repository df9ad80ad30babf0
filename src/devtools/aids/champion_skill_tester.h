#pragma once

#include "engine/core/event.h"

namespace devtools {

// Lights up the champions' skill icons of the running match, to see how they look and move.
class ChampionSkillTester {
 public:
  ChampionSkillTester();

  static void FireOn();       // turns on all icons, with their own signs
  static void FireReady();    // turns all icons off again
  static void FireOnMulti();  // turns on the first eight, each with another skill's sign

 private:
  core::Connection _page;
};

}  // namespace devtools
