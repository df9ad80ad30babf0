#pragma once

#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"

namespace ui {

constexpr core::Vector3 PointOfFinger{-28, 92, 0};  // the fingertip in the overlay's hand

// Acts like a new player on the home screen: follows the hand, and taps away everything that only has to be
// seen.
inline void FollowGuide(Driver& t) {
  for (const char* const shown :
       {"CoachOverlayView/Background", "BagOpenView/Background", "UpgradeItemView/Background"})
    if (t.Shown(shown)) return t.Get<Button>(shown).Clicked();
  if (t.Shown("ChangePlayerNameView/Field")) {
    t.Click("ChangePlayerNameView/Field");
    t.Type("Newbie");
    t.Click("ChangePlayerNameView/Confirm");
    return t.Until([&] { return !t.Shown("ChangePlayerNameView"); }, 10);
  }
  if (!t.Shown("TutorialOverlayView/Hand")) return;
  constexpr int finger = 7;
  const core::Vector3 tip = t.Find("TutorialOverlayView/Hand").ToWorld(PointOfFinger);
  const core::Vector2 canvas = Canvas::ScreenSize(), window = input::Input::ScreenSize();
  const core::Vector2 at{(tip.x / canvas.x + 0.5f) * window.x, (tip.y / canvas.y + 0.5f) * window.y};
  input::Input::ReportTouch(finger, input::TouchPhase::Began, at);
  t.Step(0.1);
  input::Input::ReportTouch(finger, input::TouchPhase::Ended, at);
}

}  // namespace ui
