#pragma once

namespace core {

// Runs functions on the main thread, for other threads and for code that wants to be called later.
class DispatchQueue {
 public:
  // Runs the step in the next Run, after all steps that were posted before. Callable from any thread.
  static void Post(std::function<void()> step);

  // Runs what has been posted until now; called once a frame. If a step throws, the error is logged. With
  // SetShouldThrow, the error leaves Run instead, and the steps after it wait for the next Run.
  static void Run();
  static void SetShouldThrow(bool shouldThrow);

  // Blocks until something is posted or the time is over. For programs without frames, and for tests.
  static bool WaitForPost(std::chrono::milliseconds timeout);

  // The main thread is the one that started the program.
  static bool IsMainThread();
};

}  // namespace core
