/*
 * Offers two ways of failing on demand. A button stores a failure for one of three moments in a
 * shared set and then spawns an object whose callbacks run what that set holds. A switch sets a
 * flag on one lasting object, which looks at its flags at intervals. Both kinds of option are
 * generated from tables of names and functions.
 */
#include "devtools/aids/crash_tester.h"

#include "devtools/menu/option.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "platform/modules/firebase_wrapper.h"

namespace devtools {

namespace {

using Failure = std::function<void()>;

// The Ref is default-constructed, so it refers to no object when Destroy is called through it.
void UseNothing() { core::Ref<core::SceneObject>()->Destroy(); }

const std::pair<const char*, Failure> kFailures[] = {
    {"Exception", [] { throw core::Error("Crash"); }},
    {"Null Ref", UseNothing},
    {"Plinth", [] { std::abort(); }},
    {"Crashlytics", [] { platform::FirebaseWrapper::RecordException(core::Error("Forced crash test.")); }}};

// Ties a label to the member of Failures that its buttons fill, so that one loop can build the
// buttons for all moments.
struct Moment {
  const char* Name;
  Failure CrashTester::Failures::*Chosen;
};
constexpr Moment kMoments[] = {{"Awake", &CrashTester::Failures::AtCreation},
                               {"Update", &CrashTester::Failures::EachFrame},
                               {"Routine", &CrashTester::Failures::AFrameLater}};

core::Routine FailLater() {
  co_await core::NextFrame();
  // Read after the wait, so this runs what is chosen by then, not what was chosen when the routine
  // began.
  if (const Failure fail = CrashTester::Chosen().AFrameLater) fail();
}

}  // namespace

CrashTester::Failures& CrashTester::Chosen() {
  static Failures failures;
  return failures;
}

std::vector<Option> CrashTester::CreateButtons() {
  std::vector<Option> buttons;
  // i numbers the moments, so that the four buttons of a moment share a category: 0 for Awake, 1
  // for Update and 2 for Routine.
  for (int i = 0; const Moment& moment : kMoments) {
    for (const auto& [name, fail] : kFailures)
      buttons.push_back(
          Action("[" + std::string(moment.Name) + "] " + name, {moment.Name, i}, [&moment, fail] {
            // Must be stored before the tester is spawned, since its Awake reads the choice.
            Chosen().*moment.Chosen = fail;
            Spawn();
          }));
    ++i;
  }
  return buttons;
}

void CrashTester::Spawn() { core::SceneObject::Create("CrashTester").Add<CrashTester>(); }

void CrashTester::Awake() {
  // Started first, because a failure that throws below would leave Awake before the routine had
  // begun.
  StartRoutine(FailLater());
  if (const Failure fail = Chosen().AtCreation) fail();
}

void CrashTester::Update() {
  if (const Failure fail = Chosen().EachFrame) fail();
}

// ---- Repeated failures ----

static int OverflowStack(int depth) {
  volatile char frame[16'384];  // large, so that few calls suffice; volatile, so that the compiler keeps them
  frame[0] = char(depth);
  logging::Information("Stack overflow! Stack overflow!");
  // Adding frame[0] after the inner call returns keeps this from being a tail call, which could
  // become a loop that uses no more stack. The limit keeps depth + 1 from overflowing.
  return depth < INT32_MAX ? OverflowStack(depth + 1) + frame[0] : 0;
}

static void DivideByZero() {
  const volatile float zero = 0;
  logging::Information("{result}", {1 / zero});
}

struct Repeated {
  const char* Name;
  bool FirebaseCrashTester::*IsSet;
  void (*Fail)();
};
constexpr Repeated kRepeated[] = {
    {"Stack Overflow", &FirebaseCrashTester::ForceStackOverflow, [] { OverflowStack(0); }},
    {"Null Ref", &FirebaseCrashTester::ForceNullRef, UseNothing},
    {"Divide By Zero", &FirebaseCrashTester::ForceDivideByZero, DivideByZero},
    {"Exception", &FirebaseCrashTester::ForceException,
     [] { throw core::Error("test exception please ignore"); }},
    {"Recorded", &FirebaseCrashTester::RecordExceptionShouldNotCrash, [] {
       platform::FirebaseWrapper::RecordException(
           core::Error("This exception should be logged but should not crash the application"));
     }}};

std::vector<Option> FirebaseCrashTester::CreateSwitches() {
  // Until a tester exists, each switch reads as off; only changing one creates it.
  static core::Ref<FirebaseCrashTester> running;
  std::vector<Option> switches;
  for (const Repeated& kind : kRepeated)
    switches.push_back(Switch(
        "[Repeated] " + std::string(kind.Name), {}, [&kind] { return running && (*running).*kind.IsSet; },
        [&kind](bool isSet) {
          if (!running)
            running = &core::SceneObject::Create("FirebaseCrashTester").Add<FirebaseCrashTester>();
          (*running).*kind.IsSet = isSet;
        }));
  return switches;
}

void FirebaseCrashTester::Update() {
  // The counter starts at 0, so the first update passes. After that 60 is counted down to 0 by
  // sixty updates that return here, and the next one passes again.
  if (--_updatesBeforeException >= 0) return;
  // Reset before failing: a failure that throws leaves this method, and with the counter still
  // below 0 it would come again in every frame.
  _updatesBeforeException = 60;
  for (const auto& [name, isSet, fail] : kRepeated)
    if (this->*isSet) return fail();
}

}  // namespace devtools
