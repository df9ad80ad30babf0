#pragma once

#include "engine/core/behaviour.h"

namespace devtools {

struct Option;

// Fails on purpose, to try how crashes are reported. A moment's failure, once chosen, repeats itself for every later
// tester.
class CrashTester : public core::Behaviour {
 public:
  // Buttons for a failure as a tester is made, in each frame, and a frame after it was made.
  static std::vector<Option> CreateButtons();
  static void Spawn();

  struct Failures {
    std::function<void()> AtCreation, EachFrame, AFrameLater;
  };
  static Failures& Chosen();

 protected:
  void Awake() override;
  void Update() override;
};

}  // namespace devtools
