#pragma once

#include "ui/framework/view.h"

namespace ui {
class Button;
}

namespace modes {

// The bar over a replay: the way out, its pause, and from whose side it is seen.
class ReplayControlsView : public ui::RegularView {
 public:
  struct Actions {
    std::function<void()> Exit, Pause, Resume, HomeCamera, OpponentCamera;
    std::function<void()> DisabledCamera;  // the player chose a camera during a pause, which isn't possible
    std::function<void()> Share;           // null: there is no such button
  };
  static ReplayControlsView& Create(core::Transform& parent, const std::string& homeName,
                                    const std::string& opponentName);
  void Setup(Actions actions);

  bool Paused() const { return _paused; }
  void Back() const { _actions.Exit(); }
  void Share() const { _actions.Share(); }
  void PauseResume();
  void HomeCamera() { SelectCamera(true); }
  void OpponentCamera() { SelectCamera(false); }

 private:
  void SelectCamera(bool home);
  void ShowSelection();

  Actions _actions;
  core::Ref<ui::Button> _pause, _resume, _homeCamera, _opponentCamera, _share;
  bool _paused = false, _isHomeSelected = true;
};

}  // namespace modes
