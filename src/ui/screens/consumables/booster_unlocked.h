#pragma once

#include "ui/screens/common/exclusive_popup.h"
#include "ui/screens/common/video_player_view.h"

namespace match {
struct BoosterConfig;
}

namespace ui {

class Paginator;

// Texts, pictures and videos that introduce a kind of booster.
struct BoosterCardContent {
  struct Step {
    std::string_view Video, Picture, TextKey;
  };
  std::string_view Picture, UnlockTitleKey, UnlockDescriptionKey;
  std::span<const Step> Steps;  // how to use the booster

  static const BoosterCardContent& Of(const match::BoosterConfig& booster);
  static const BoosterCardContent Strings;
  static const BoosterCardContent LockedBooster;  // for boosters without texts of their own
};

// Plays explanatory videos one after the other, again and again. Swipes lead to the next or
// the previous one.
class BoosterTutorialContainer : public core::Behaviour {
 public:
  static BoosterTutorialContainer& Create(theme::Parent parent);

  core::Event<bool> Moved;  // true for the last video

  void Setup(std::span<const BoosterCardContent::Step> steps, bool tutorialVideoDisabled);
  void MoveNext();

 private:
  void OnMoved(int step);
  void OnVideoEnded();  // after the last video, the first one follows
  void OnVideoFailed();

  std::span<const BoosterCardContent::Step> _steps;
  std::set<int> _failed;  // the videos that failed; if all have, pictures replace them
  bool _tutorialVideoDisabled = false;
  core::Ref<RemoteVideoView> _video;
  core::Ref<Text> _message;
  core::Ref<Paginator> _paginator;
};

class BoosterUnlockedPopupView : public PopupView {
 public:
  static BoosterUnlockedPopupView& Create(const BoosterCardContent& content);

  void ShowUnlocked();  // the player then goes on to the tutorial with a button
  void ShowTutorial();
  void SetTutorialVideoDisabled(bool disabled) { _tutorialVideoDisabled = disabled; }

 private:
  void OnNext();
  void OnMoved(bool isLast);

  const BoosterCardContent* _content = nullptr;
  core::Ref<RectTransform> _unlocked;
  core::Ref<core::Transform> _booster;
  core::Ref<AnimatedButton> _nextButton, _finishButton;
  core::Ref<BoosterTutorialContainer> _tutorial;
  bool _tutorialVideoDisabled = false;
};

// Celebrates a new kind of booster, and shows how to use it.
class BoosterUnlockedPopupViewController : public ExclusivePopupViewController<BoosterUnlockedPopupView> {
 public:
  BoosterUnlockedPopupViewController(const Services& services, const BoosterCardContent& content,
                                     bool skipUnlockAnimation);

 protected:
  void Present() override;

 private:
  const Services _services;
  const bool _skipUnlockAnimation;
};

std::shared_ptr<BoosterUnlockedPopupViewController> CreateBoosterUnlockedPopupViewController(
    const Services& services, const BoosterCardContent& content, bool skipUnlockAnimation = false);

}  // namespace ui
