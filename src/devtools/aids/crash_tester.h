#pragma once

#include "engine/core/behaviour.h"

namespace devtools {

struct Option;

// Fails on purpose, to test crash reports. Failures that were chosen once also happen to all later testers.
class CrashTester : public core::Behaviour {
 public:
  // Creates buttons for failures at a tester's creation, in each frame, and a frame after its creation.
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

// Fails in its first frame and in every 61st after it, while a switch is on. The first switch that is on
// decides how.
class FirebaseCrashTester : public core::Behaviour {
 public:
  static std::vector<Option> CreateSwitches();  // they share one tester, which the first use creates

  bool ForceStackOverflow = false, ForceNullRef = false, ForceDivideByZero = false, ForceException = false,
       RecordExceptionShouldNotCrash = false;

 protected:
  void Update() override;

 private:
  int _updatesBeforeException = 0;
};

}  // namespace devtools
