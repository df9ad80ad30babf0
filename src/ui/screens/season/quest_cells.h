#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class PurchaseLoadingModal;

struct QuestRewardVisualData {
  assets::SpritePromise Sprite;
  int32_t Amount = 0;  // below 1: without a number
  core::Color LabelColor;
};
using QuestRewardGroup = std::vector<QuestRewardVisualData>;  // prizes of one sort

// What the card of a quest shows.
struct QuestCardData {
  enum class Button : uint8_t { Hidden, Off, On };

  std::string Id;
  LocalizedString Name, Description;
  std::string Icon;
  int32_t Score = 0, TargetScore = 0;
  int32_t Points = 0;  // that it gives; 0: they don't count any more
  std::vector<QuestRewardGroup> Rewards;
  bool IsOfPass = false, NeedsPass = false;  // the player hasn't bought it
  bool IsClaimed = false, IsLoading = false;
  std::function<int64_t()> TimeToExpire;  // seconds until it comes; null: it is there
  bool IsLink = false;                    // a touch on it leads somewhere
  Button Claim = Button::Hidden, Swap = Button::Hidden;

  bool Completed() const { return Score >= TargetScore; }
};

// Up to three prizes side by side, with how many there are.
class QuestRewardVisual : public core::Behaviour {
 public:
  static constexpr float SlotWidth = 120;
  static QuestRewardVisual& Create(theme::Parent parent);

  float Setup(const QuestRewardGroup& group);  // returns its width

 private:
  struct VisualSlot {
    core::Ref<Image> image;
    core::Ref<Text> label;
    std::optional<assets::SpritePromiseImageWrapper> wrapper;
  };
  std::array<VisualSlot, 3> _visualSlots;
};

// A quest with its progress, what it gives, and one button: to claim it, or to have another one.
class QuestViewCell : public AnimatedButton {
 public:
  static constexpr float Height = 304;  // with the gap around it
  static QuestViewCell& Create(theme::Parent parent);

  core::Event<const QuestViewCell&> ClaimClicked, SwapClicked, CardClicked;

  void Setup(const QuestCardData& quest);
  const QuestCardData& Quest() const { return _quest; }

 private:
  void BuildProgress();
  void BuildButtons();
  void SetupRewards();
  void PlaceRewards();
  void Celebrate();

  QuestCardData _quest;
  core::Ref<Image> _questIcon, _rays, _lock, _points;
  core::Ref<Text> _questName, _questDescription, _questProgress, _pointsText;
  core::Ref<Bar> _progressBar;
  core::Ref<RectTransform> _rewardsParent;
  std::array<core::Ref<QuestRewardVisual>, 4> _rewards;
  core::Ref<AnimatedButton> _claimButton, _swapButton;
  core::Ref<PurchaseLoadingModal> _loadingModal;
};

// In place of a quest that is done, or of a bag that isn't there yet.
class QuestStripView : public core::Behaviour {
 public:
  static constexpr float Height = 78, BagHeight = 152;
  static QuestStripView& Create(theme::Parent parent);

  void SetupClaimed(const LocalizedString& name);
  void SetupBag(std::function<int64_t()> timeToExpire);  // the next one comes then

 protected:
  void Update() override;

 private:
  core::Ref<Image> _icon;
  core::Ref<Text> _name;
  std::function<int64_t()> _timeToExpire;
};

// "DAILY QUESTS          New ones in 5h 12m"
class QuestsSectionTitleWithRefreshView : public core::Behaviour {
 public:
  static constexpr float Height = 78;
  static QuestsSectionTitleWithRefreshView& Create(theme::Parent parent);

  void SetLine(core::Color color);  // around its words
  // Without a refresh key there is no time.
  void Setup(std::string_view titleKey, std::string_view refreshKey, std::function<int64_t()> timeToExpire);

 protected:
  void Update() override;

 private:
  core::Ref<Text> _sectionName, _refreshMessage, _timeLabel;
  std::function<int64_t()> _timeToExpire;
};

}  // namespace ui
