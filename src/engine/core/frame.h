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
  // Where a new step stands among those that its phase has: first, last, or beside the one of that name.
  struct Place {
    enum Side : uint8_t { Last, First, Before, After } side;
    std::string_view of;
  };

  // It runs from the next time on that its phase begins. Where nobody has the name that it should stand beside,
  // a warning says so, and it comes first instead of before, last instead of after.
  [[nodiscard]] static Connection Add(Phase phase, std::string name, std::function<void()> step,
                                      Place place = {});

  static void Run();  // one frame, as long as the clock says since the last one
  // One frame after this long. Of a stall game time takes up to 6 fixed steps: the game goes on where it stood.
  static void RunAfter(double seconds);
  // For servers, which keep to real time: after a stall they catch up, with so many steps in each frame.
  static void SetMostFixedSteps(int steps);

  // Run waits so that there aren't more frames a second than that; 0, as it starts: it never waits.
  static void SetMostPerSecond(int frames);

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
