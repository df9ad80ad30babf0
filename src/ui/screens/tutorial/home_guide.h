#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace analytics {
class RudaraAnalytics;
}

namespace ui {

class RectTransform;
class TutorialOverlayViewController;
class ViewController;

// A guide that begins on the home screen. It looks at what is on screen, and points at the next step. So
// players who go another way, or return another day, are led on from where they are.
class HomeGuide : public HomePart {
 public:
  using HomePart::HomePart;
  ~HomeGuide() override;

 protected:
  struct Hint {
    core::Ref<RectTransform> Target;                          // null: shows nothing, as the player is busy
    std::string_view Text = {};                               // empty: only the hand shows
    void (analytics::RudaraAnalytics::*Reached)() = nullptr;  // reported once
    bool BlocksBackground = true;
    bool operator==(const Hint&) const = default;
  };

  virtual Hint Next() = 0;

  void Begin();
  void End();
  bool IsRunning() const { return _overlay != nullptr; }
  ViewController& Top() const;  // the last screen over the hub, or the hub itself
  bool IsHomeOnTop() const;

 private:
  void Look();
  void Show(const Hint& hint);

  std::shared_ptr<TutorialOverlayViewController> _overlay;
  core::Connection _looking;
  Hint _shown;
  std::vector<decltype(Hint::Reached)> _reported;
};

}  // namespace ui
