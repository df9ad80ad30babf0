#include "devtools/aids/crash_tester.h"

#include "devtools/menu/option.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "platform/modules/firebase_wrapper.h"

namespace devtools {

namespace {

using Failure = std::function<void()>;

const std::pair<const char*, Failure> kFailures[] = {
    {"Exception", [] { throw core::Error("Crash"); }},
    {"Null Ref", [] { core::Ref<core::SceneObject>()->Destroy(); }},
    {"Plinth", [] { std::abort(); }},
    {"Crashlytics", [] { platform::FirebaseWrapper::RecordException(core::Error("Forced crash test.")); }}};

struct Moment {
  const char* Name;
  Failure CrashTester::Failures::*Chosen;
};
constexpr Moment kMoments[] = {{"Awake", &CrashTester::Failures::AtCreation},
                               {"Update", &CrashTester::Failures::EachFrame},
                               {"Routine", &CrashTester::Failures::AFrameLater}};

core::Routine FailLater() {
  co_await core::NextFrame();
  if (const Failure fail = CrashTester::Chosen().AFrameLater) fail();
}

}  // namespace

CrashTester::Failures& CrashTester::Chosen() {
  static Failures failures;
  return failures;
}

std::vector<Option> CrashTester::CreateButtons() {
  std::vector<Option> buttons;
  for (int i = 0; const Moment& moment : kMoments) {
    for (const auto& [name, fail] : kFailures)
      buttons.push_back(
          Action("[" + std::string(moment.Name) + "] " + name, {moment.Name, i}, [&moment, fail] {
            Chosen().*moment.Chosen = fail;
            Spawn();
          }));
    ++i;
  }
  return buttons;
}

void CrashTester::Spawn() { core::SceneObject::Create("CrashTester").Add<CrashTester>(); }

void CrashTester::Awake() {
  StartRoutine(FailLater());
  if (const Failure fail = Chosen().AtCreation) fail();
}

void CrashTester::Update() {
  if (const Failure fail = Chosen().EachFrame) fail();
}

}  // namespace devtools
