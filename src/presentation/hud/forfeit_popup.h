#pragma once

#include "ui/framework/view_controller.h"

namespace presentation {

class ForfeitPopupView : public ui::CanvasView {
 public:
  static ForfeitPopupView& Create(std::function<void()> stay, std::function<void()> leave);
};

// Asks whether the player really wants to give the match up.
class ForfeitPopup final : public ui::ViewControllerImplementation<ForfeitPopupView> {
 public:
  explicit ForfeitPopup(std::function<void()> forfeit);

 protected:
  void Back() override { SelfDismiss(); }

 private:
  void Forfeit();
  const std::function<void()> _forfeit;
};

}  // namespace presentation
