#pragma once

#include "engine/core/event.h"

namespace devtools {

// Lights up the champions' skill icons of the running match, to see how they look and move.
class ChampionSkillTester {
 public:
  ChampionSkillTester();

  static void FireOn();       // all, with their own signs
  static void FireReady();    // all go out again
  static void FireOnMulti();  // the first eight, each with another skill's sign

 private:
  core::Connection _page;
};

}  // namespace devtools
