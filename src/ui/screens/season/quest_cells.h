#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class PurchaseLoadingModal;

struct QuestRewardVisualData {
  assets::SpritePromise Sprite;
  int32_t Amount = 0;  // below 1: no number is shown
  core::Color LabelColor;
  float Scale = 1.1f;  // of the picture
};
using QuestRewardGroup = std::vector<QuestRewardVisualData>;  // prizes of the same kind

// What the card of a quest shows.
struct QuestCardData {
  enum class Button : uint8_t { Hidden, Off, On };

  std::string Id;
  LocalizedString Name, Description;
  std::string Icon;
  int32_t Score = 0, TargetScore = 0;
  int32_t Points = 0;  // season points for the quest; 0 if it is from a previous season
  std::vector<QuestRewardGroup> Rewards;
  bool IsOfPass = false, NeedsPass = false;  // NeedsPass: the player must buy the pro pass first
  bool IsClaimed = false, IsLoading = false;
  std::function<int64_t()> TimeToExpire;  // only for points bags that aren't available yet: seconds to wait
  bool IsLink = false;                    // a touch on the card leads somewhere
  Button Claim = Button::Hidden, Swap = Button::Hidden;

  bool Completed() const { return Score >= TargetScore; }
};

// Up to three prizes side by side, with their quantities.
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

// A quest with its progress, its rewards, and a button to claim it or to swap it for another one.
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

// A strip that replaces a claimed quest, or a bag that isn't available yet.
class QuestStripView : public core::Behaviour {
 public:
  static constexpr float Height = 78, BagHeight = 152;
  static QuestStripView& Create(theme::Parent parent);

  void SetupClaimed(const LocalizedString& name);
  void SetupBag(std::function<int64_t()> timeToExpire);  // the time until the next bag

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

  void SetLine(core::Color color);  // of the texts' outline
  // Without a refresh key, no time is shown.
  void Setup(std::string_view titleKey, std::string_view refreshKey, std::function<int64_t()> timeToExpire);

 protected:
  void Update() override;

 private:
  core::Ref<Text> _sectionName, _refreshMessage, _timeLabel;
  std::function<int64_t()> _timeToExpire;
};

}  // namespace ui
