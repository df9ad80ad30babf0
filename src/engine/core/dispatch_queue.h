#pragma once

namespace core {

// Runs functions on the main thread, for other threads and for code that wants to be called later.
class DispatchQueue {
 public:
  // Runs the step in the next Run, after all that were posted before. From any thread.
  static void Post(std::function<void()> step);

  // Runs what has been posted until now; called once a frame. A step that throws is logged, unless
  // SetShouldThrow: then its error leaves Run and the steps after it wait for the next one.
  static void Run();
  static void SetShouldThrow(bool shouldThrow);

  // Blocks until something is posted or the time is over. For programs without frames, and for tests.
  static bool WaitForPost(std::chrono::milliseconds timeout);

  // The main thread is the one that started the program.
  static bool IsMainThread();
};

}  // namespace core
