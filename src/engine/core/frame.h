#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"

namespace core {

// What a frame does, in this order. FixedUpdate runs as often as game time asks for, the others once.
ENUM(Phase, uint8_t, Input, Dispatch, FixedUpdate, Update, Animate, LateUpdate, Camera, AfterCamera, Layout,
     Draw, EndOfFrame, Destroy)

// The main loop: a list of named steps by phase, which any unit extends.
//
//   _step = Frame::Add(Phase::Draw, "scene", [this] { Draw(); });   // for as long as the Connection lives
class Frame {
 public:
  // A new step's position in its phase: the first, the last, or directly before or after the step named `of`.
  struct Place {
    enum Side : uint8_t { Last, First, Before, After } side;
    std::string_view of;
  };

  // The step first runs when its phase next begins. If there is no step named `of`, a warning is logged, and
  // the new step becomes the first of its phase (Before) or the last (After).
  [[nodiscard]] static Connection Add(Phase phase, std::string name, std::function<void()> step,
                                      Place place = {});

  static void Run();  // one frame, for the time since the last one
  // Runs one frame for the given time. After a stall, game time advances by at most 6 fixed steps: the game
  // continues where it stopped.
  static void RunAfter(double seconds);
  // For servers, which follow real time: after a stall they catch up, with up to `steps` fixed steps a frame.
  static void SetMaxFixedSteps(int steps);

  // Run waits so that there are no more frames a second than this. 0, the default, means no limit.
  static void SetMaxFramesPerSecond(int frames);

  static void ForgetStall();  // the time since the last frame doesn't count

  // For tests and replays: frames of exactly this length, or frames that each hold exactly one fixed step.
  // Nothing waits, and the clocks move with them.
  static void Step(double seconds = 1.0 / 60, int frames = 1);
  static void StepFixed(int steps = 1);

  static std::string Describe();  // "Update: start behaviours, update behaviours" and so on, a line a phase

  // Unloads every scene, ends routines and tweens and sets the clocks to 0: the state in which a program
  // starts.
  static void Reset();

 private:
  static void RunOne(double seconds, double gameSeconds);
};

}  // namespace core
