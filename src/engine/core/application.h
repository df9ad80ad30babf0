#pragma once

#include "engine/core/event.h"

namespace core {

// The program's state on the player's device. Behaviours are notified through their OnApplication callbacks.
class Application {
 public:
  static inline Event<bool> PauseChanged;  // true: the program is hidden and about to stand still
  static inline Event<bool> FocusChanged;
  static inline Event<> Quitting;
  static inline Event<> LowMemory;

  // Called by the window. A minimised window counts as paused; a window that is only behind others counts as
  // unfocused. A pause saves the preferences. After a pause, the game goes on where it stopped.
  static void SetPaused(bool paused);
  static void SetFocused(bool focused);
  static bool IsPaused() { return _isPaused; }
  static bool IsFocused() { return _isFocused; }

  // Asks the main loop to end after this frame. End then runs the last callbacks, unloads the scenes and
  // saves the preferences.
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
