#pragma once

#include "engine/core/event.h"
#include "engine/core/vector.h"
#include "presentation/shown_champion.h"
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
    std::string Name;
    ShownChampion Champion;
    int32_t Score = 0;
  };
  static ResultView& Create(bool isWon, const Player& player, const Player& opponent);

  core::Event<> PlayAgainClicked, LeaveClicked, SwipeSettingsClicked;

  // The chat stands beside the uppermost button. ChatPlace is its middle, counted from the middle of the
  // screen's lower edge.
  static constexpr core::Vector2 ChatPlace{452.5f, 406}, ChatSize{140, 176};
  void MakeRoomForChat();
  void HideSwipeSettings();
  void OfferToWatchAgain();  // changes the text of the button for another match
  void Enter();

 private:
  core::Ref<ui::Text> _title;
  core::Ref<ui::Image> _plate;
  core::Ref<ui::AnimatedButton> _playAgain, _leave, _swipeSettings;
};

// Shows how a match ended, and offers another one.
class ResultViewController : public ui::ViewControllerImplementation<ResultView> {
 public:
  core::Event<> PlayAgain, Left, SwipeSettings;

  ResultViewController(bool isWon, const ResultView::Player& player, const ResultView::Player& opponent);

 protected:
  void Present() override { TView().Enter(); }
};

}  // namespace presentation
