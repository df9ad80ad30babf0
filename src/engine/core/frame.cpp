#include "engine/core/frame.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/core/updates.h"

namespace core {

namespace {

struct Step : Connection::Link {
  std::string name;
  std::function<void()> run;
  std::string failure;  // message of the last run's error, if any
  bool connected = true;
  void Disconnect() override { connected = false; }

  // A step that fails in the same way in every frame is logged once.
  void Run() noexcept {
    Guarded(name, [this] {
      try {
        run();
        failure.clear();
      } catch (const std::exception& error) {
        if (failure == error.what()) return;
        failure = error.what();
        throw;
      }
    });
  }
};

// Lists are replaced, never changed: a running phase keeps the steps that it had when it began.
using Steps = std::vector<std::shared_ptr<Step>>;

size_t IndexOf(const Steps& steps, const Frame::Place& place, std::string_view added) {
  if (place.side == Frame::Place::First) return 0;
  if (place.side == Frame::Place::Last) return steps.size();
  const bool isAfter = place.side == Frame::Place::After;
  const auto found = std::find_if(steps.begin(), steps.end(), [&](const auto& step) {
    return step->connected && step->name == place.of;
  });
  if (found != steps.end()) return found - steps.begin() + (isAfter ? 1 : 0);
  logging::Warning(
      "InsertPlayerLoopSystems: system {reference} not found. System {added} will be placed at the {end} of "
      "the list",
      {place.of, added, isAfter ? "end" : "beginning"});
  return isAfter ? steps.size() : 0;
}

constexpr int kMaxFixedSteps = 6;

struct MainLoop {
  std::array<std::shared_ptr<const Steps>, MemberCount<Phase>()> phases;
  bool isRunning = false;
  int maxFixedSteps = kMaxFixedSteps;
  bool catchesUp = false;
  double owed = 0;        // game time still to catch up on after stalls
  double sinceFixed = 0;  // game time since the last fixed step
  double lastRun = -1;
  // The shortest duration of a frame, and when the next frame may begin.
  double leastSeconds = 0, due = 0;

  std::shared_ptr<Step> Add(Phase phase, std::string name, std::function<void()> run,
                            const Frame::Place& place = {}) {
    auto step = std::make_shared<Step>();
    step->name = std::move(name);
    step->run = std::move(run);
    auto& steps = phases[static_cast<size_t>(phase)];
    Steps changed = *steps;
    changed.insert(changed.begin() + IndexOf(changed, place, step->name), step);
    steps = std::make_shared<const Steps>(std::move(changed));
    return step;
  }

  // Adds the steps that every program needs. Other code adds its steps after these.
  MainLoop() {
    phases.fill(std::make_shared<const Steps>());
    Add(Phase::Dispatch, "main-thread queue", DispatchQueue::Run);
    Add(Phase::FixedUpdate, "behaviours", Updates::FixedUpdate);
    Add(Phase::FixedUpdate, "routines", [] { RunningRoutine::ResumeDue(Wait::For::FixedStep); });
    Add(Phase::Update, "behaviours", Updates::Update);
    Add(Phase::Animate, "routines", [] { RunningRoutine::ResumeDue(Wait::For::Frame); });
    Add(Phase::Animate, "tweens", Tween::AdvanceAll);
    Add(Phase::LateUpdate, "behaviours", Updates::LateUpdate);
    // Behaviours that late updates added or switched on get their first late update before they are drawn.
    Add(Phase::Camera, "new behaviours", Updates::LateUpdateNew);
    Add(Phase::EndOfFrame, "routines", [] { RunningRoutine::ResumeDue(Wait::For::EndOfFrame); });
  }
};

MainLoop& Loop() {
  static auto* loop = new MainLoop;
  return *loop;
}

void RunPhase(Phase phase) {
  auto& current = Loop().phases[static_cast<size_t>(phase)];
  const std::shared_ptr<const Steps> steps = current;
  bool someLeft = false;
  for (const auto& step : *steps) {
    if (step->connected) step->Run();
    someLeft |= !step->connected;
  }
  if (!someLeft) return;
  Steps left = *current;
  std::erase_if(left, [](const auto& step) { return !step->connected; });
  current = std::make_shared<const Steps>(std::move(left));
}

// Tolerance for rounding errors: the sum of many short frames can fall just short of a whole step.
constexpr double kStepRounding = 1e-6;

}  // namespace

Connection Frame::Add(Phase phase, std::string name, std::function<void()> step, Place place) {
  return Connection(Loop().Add(phase, std::move(name), std::move(step), place));
}

void Frame::Run() {
  Time::RunClock();
  MainLoop& loop = Loop();
  double now = Time::Real();
  if (const double early = loop.due - now; early > 0) {
    std::this_thread::sleep_for(std::chrono::duration<double>(std::min(early, loop.leastSeconds)));
    now = Time::Real();
  }
  // Counted from when this frame was due, so that small delays don't add up.
  loop.due = std::max(loop.due, now - loop.leastSeconds) + loop.leastSeconds;
  const double since = loop.lastRun < 0 ? 0 : now - loop.lastRun;
  loop.lastRun = now;
  RunAfter(since);
}

void Frame::RunAfter(double seconds) {
  MainLoop& loop = Loop();
  loop.owed += seconds * Time::Scale();
  const double gameSeconds = std::min(loop.owed, double{Time::FixedDelta()} * loop.maxFixedSteps);
  loop.owed = loop.catchesUp ? loop.owed - gameSeconds : 0;
  RunOne(seconds, gameSeconds);
}

void Frame::SetMaxFramesPerSecond(int frames) {
  const double leastSeconds = frames > 0 ? 1.0 / frames : 0;
  if (std::exchange(Loop().leastSeconds, leastSeconds) == leastSeconds) return;
  Loop().due = 0;
}

void Frame::ForgetStall() {
  Loop().owed = 0;
  Loop().lastRun = -1;
  Loop().due = 0;
}

void Frame::Step(double seconds, int frames) {
  for (int i = 0; i < frames; ++i) {
    Time::StopClock(Time::Real() + seconds);
    RunOne(seconds, seconds * Time::Scale());
  }
}

void Frame::StepFixed(int steps) {
  for (int i = 0; i < steps; ++i) {
    const double seconds = Time::FixedDelta();
    Time::StopClock(Time::Real() + seconds);
    RunOne(seconds, seconds);
  }
}

void Frame::RunOne(double seconds, double gameSeconds) {
  MainLoop& loop = Loop();
  if (loop.isRunning)
    throw InvalidOperation("a frame can't run inside another: let the callback return first");
  loop.isRunning = true;
  ++Time::_frameCount;
  Time::_unscaledDelta = static_cast<float>(seconds);
  Time::_unscaledNow += seconds;
  const double now = Time::_now + gameSeconds;
  const auto takeFrameTime = [&] {
    Time::_now = now;
    Time::_delta = static_cast<float>(gameSeconds);
  };

  takeFrameTime();
  RunPhase(Phase::Input);
  RunPhase(Phase::Dispatch);
  loop.sinceFixed += gameSeconds;
  while (loop.sinceFixed >= Time::FixedDelta() * (1 - kStepRounding)) {
    loop.sinceFixed = std::max(0.0, loop.sinceFixed - Time::FixedDelta());
    Time::_fixedNow += Time::FixedDelta();
    Time::_now = Time::_fixedNow;
    Time::_delta = Time::FixedDelta();
    RunPhase(Phase::FixedUpdate);
  }
  takeFrameTime();
  for (const Phase phase :
       {Phase::Update, Phase::Animate, Phase::LateUpdate, Phase::Camera, Phase::AfterCamera, Phase::Layout,
        Phase::Draw, Phase::EndOfFrame, Phase::Destroy})
    RunPhase(phase);
  Scene::DestroyPending();
  Graveyard::Empty();
  Scene::DestroyPending();  // what destructors have just destroyed: the next frame mustn't draw it
  loop.isRunning = false;
}

void Frame::SetMaxFixedSteps(int steps) {
  Loop().maxFixedSteps = std::max(1, steps);
  Loop().catchesUp = true;
}

std::string Frame::Describe() {
  std::string text;
  for (const EnumMember& phase : Members<Phase>()) {
    text += phase.name;
    char separator = ':';
    for (const auto& step : *Loop().phases[static_cast<size_t>(phase.value)])
      if (step->connected) (text += std::exchange(separator, ',')) += " " + step->name;
    text += '\n';
  }
  return text;
}

void Frame::Reset() {
  for (int i = 0; i < 10; ++i)  // callbacks may create new scenes
    for (const Ref<Scene> scene : Scene::All())
      if (scene) scene->Unload();
  RunningRoutine::StopAll();
  Tween::KillEverything();
  Scene::DestroyPending();
  Graveyard::Empty();
  MainLoop& loop = Loop();
  loop.maxFixedSteps = kMaxFixedSteps;
  loop.catchesUp = false;
  loop.owed = loop.sinceFixed = 0;
  loop.lastRun = -1;
  loop.leastSeconds = loop.due = 0;
  Time::StopClock(0);
  Time::_now = Time::_unscaledNow = Time::_fixedNow = 0;
  Time::_delta = Time::_unscaledDelta = 0;
  Time::_frameCount = 0;
  Time::_scale = 1;
}

}  // namespace core
