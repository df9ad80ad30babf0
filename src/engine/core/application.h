#pragma once

#include "engine/core/event.h"

namespace core {

// The program as the player's device sees it. Behaviours hear the same through their OnApplication callbacks.
class Application {
 public:
  static inline Event<bool> PauseChanged;  // true: the program is hidden and about to stand still
  static inline Event<bool> FocusChanged;
  static inline Event<> Quitting;
  static inline Event<> LowMemory;

  // The window says so: minimised is a pause, no longer in front a lost focus only. A pause saves the
  // preferences; the game doesn't catch up with its time.
  static void SetPaused(bool paused);
  static void SetFocused(bool focused);
  static bool IsPaused() { return _isPaused; }
  static bool IsFocused() { return _isFocused; }

  // Asks the main loop to end after this frame. End does what belongs to it: last callbacks, scenes,
  // preferences.
  //
  //   while (!Application::IsQuitting()) Frame::Run();
  //   Application::End();
  static void Quit() { _isQuitting = true; }
  static bool IsQuitting() { return _isQuitting; }
  static void End();

 private:
  inline static bool _isPaused = false, _isFocused = true;
  inline static std::atomic<bool> _isQuitting = false;
};

}  // namespace core
