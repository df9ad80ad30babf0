#pragma once

#include "engine/core/event.h"
#include "engine/core/vector.h"
#include "ui/framework/view_controller.h"

namespace ui {
class AnimatedButton;
class Image;
class Text;
}  // namespace ui

namespace presentation {

class ResultView : public ui::CanvasView {
 public:
  struct Player {
    std::string Name, Look;
    int32_t Score = 0;
  };
  static ResultView& Create(bool isWon, const Player& player, const Player& opponent);

  core::Event<> PlayAgainClicked, LeaveClicked, SwipeSettingsClicked;

  // Beside the uppermost button; the place is its middle, from that of the lower edge.
  static constexpr core::Vector2 ChatPlace{452.5f, 406}, ChatSize{140, 176};
  void MakeRoomForChat();
  void HideSwipeSettings();
  void OfferToWatchAgain();  // in place of another match
  void Enter();

 private:
  core::Ref<ui::Text> _title;
  core::Ref<ui::Image> _plate;
  core::Ref<ui::AnimatedButton> _playAgain, _leave, _swipeSettings;
};

// How a match ended, and another one.
class ResultViewController : public ui::ViewControllerImplementation<ResultView> {
 public:
  core::Event<> PlayAgain, Left, SwipeSettings;

  ResultViewController(bool isWon, const ResultView::Player& player, const ResultView::Player& opponent);

 protected:
  void Present() override { TView().Enter(); }
};

}  // namespace presentation
