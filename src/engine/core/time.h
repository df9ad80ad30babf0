#pragma once

namespace core {

// The frame's clocks, in seconds. Scale applies to game time only, which stands still at 0. During a fixed
// step, Now and Delta are those of the step.
class Time {
 public:
  static float Delta() { return _delta; }
  static double Now() { return _now; }
  static float UnscaledDelta() { return _unscaledDelta; }
  static double UnscaledNow() { return _unscaledNow; }
  static double FixedNow() { return _fixedNow; }
  static int64_t FrameCount() { return _frameCount; }

  // Time since the program's start, read from the clock at each call, from any thread. While frames are
  // stepped by hand, it only moves with them.
  static double Real();

  static float Scale() { return _scale; }
  static void SetScale(float scale);
  static float FixedDelta() { return _fixedDelta; }
  static void SetFixedDelta(float seconds);

 private:
  friend class Frame;
  inline static float _delta = 0, _unscaledDelta = 0, _scale = 1, _fixedDelta = 0.05f;
  inline static double _now = 0, _unscaledNow = 0, _fixedNow = 0;
  inline static int64_t _frameCount = 0;

  static void StopClock(double now);
  static void RunClock();
  inline static std::atomic<double> _offset = 0, _stoppedAt = -1;
};

}  // namespace core
