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

// Fails in its first frame, and then in every 61st, as long as a switch says how. Of several the first acts.
class FirebaseCrashTester : public core::Behaviour {
 public:
  static std::vector<Option> CreateSwitches();  // of the running one; the first that is set starts it

  bool ForceStackOverflow = false, ForceNullRef = false, ForceDivideByZero = false, ForceException = false,
       RecordExceptionShouldNotCrash = false;

 protected:
  void Update() override;

 private:
  int _updatesBeforeException = 0;
};

}  // namespace devtools
