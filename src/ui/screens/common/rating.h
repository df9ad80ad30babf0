#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/popup/popup.h"

namespace foundation {
class IStoreReview;
}

namespace ui {

class Group;
class Image;

class RatingStarCell : public AnimatedButton {
 public:
  CLONEABLE(RatingStarCell)
  core::Event<int32_t> Selected;  // with the star's number, from 1
  int32_t Number = 0;

 protected:
  void Awake() override { Clicked.Add<&RatingStarCell::Select>(this); }

 private:
  void Select() { Selected(Number); }
};

// Lets the player give up to five stars. Players who give fewer may say why.
class RatingView : public PopupView {
 public:
  static constexpr int32_t NTotalCells = 5;
  static RatingView& Create();

  core::Event<> FiveStarRated, Finished;  // Finished: after the thanks

  void SelectStars(int32_t count);

 private:
  enum Page : uint8_t { Stars, Comment, Thanks, PageCount };
  void BuildPages();
  void Turn(Page from, Page to);
  void OnSubmitClicked();
  void OnSubmitCommentClicked();

  std::array<core::Ref<Group>, PageCount> _pages;
  std::vector<core::Ref<Image>> _stars;
  core::Ref<AnimatedButton> _confirmButton;
  int32_t _selected = 0;
};

class RatingViewController : public PopupViewController<RatingView> {
 public:
  RatingViewController();
  bool HasFiveStars() const { return _hasFiveStars; }

 private:
  void OnFiveStarRated() {
    _hasFiveStars = true;
    Close();
  }
  bool _hasFiveStars = false;
};

// Asks players now and then, after they have won, to rate the game in its store.
class Rating {
 public:
  explicit Rating(const Services& services) : _services(services) {}

  bool ShouldPresentRating() const;  // at most once while the program runs
  // Asks over `screen`, in the form that operators have chosen. Completes once the player has answered.
  core::Task<> PresentRating(core::Ref<ViewController> screen);

  inline static bool SessionPresentedRating = false;

 private:
  enum class Answer : uint8_t { Declined, Agreed, FiveStars };
  static core::Task<Answer> AskForStars(core::Ref<ViewController> screen);
  static core::Task<Answer> AskInPopup(core::Ref<ViewController> screen);
  static core::Task<Answer> AskInSystemPopup();
  void OpenStore() const;
  static core::Task<> Review(std::shared_ptr<foundation::IStoreReview> review);
  void PresentedRating() const;  // counts the requests

  const Services _services;
};

}  // namespace ui
