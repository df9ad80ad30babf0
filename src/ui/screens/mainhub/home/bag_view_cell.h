#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {

class RectTransform;
class Text;

// A slot for a bag won in a match. The slot counts down by itself while its bag waits or unlocks.
class BagViewCell : public AnimatedButton {
 public:
  enum class LockedWidgetVisibility : uint8_t { ShowAddToQueue, ShowTapToUnlock, DontShow };
  struct Bag {
    assets::SpritePromise Sprite;
    LocalizedString TourName;
  };
  using RemainingTime = std::function<int64_t()>;  // seconds

  static BagViewCell& Create(RectTransform& place);

  core::Event<> Expired;  // raised when the countdown ends: the bag needs another layout

  void SetupEmptyLayout();
  void SetupLockedLayout(const Bag& bag, int64_t totalTimeToOpen, LockedWidgetVisibility widget);
  void AnimateLockedLayout(const Bag& bag, int64_t totalTimeToOpen,
                           LockedWidgetVisibility widget);  // for a bag that has just arrived
  void SetupQueuedLayout(const Bag& bag, RemainingTime untilItUnlocks);
  void SetupUnlockingLayout(const Bag& bag, bool canSpeedUp, RemainingTime remaining,
                            std::function<int32_t()> gemCost);
  void SetupUnlocked(const Bag& bag);

  void OnClick(const Pointer& pointer) override;

 protected:
  void Update() override { RefreshState(); }

 private:
  struct Layout;
  Text& AddText(float fromTop, float height, float size, core::Color line);
  void Show(const Layout& layout, const Bag* bag);
  void ShowTourName(const Bag& bag, float fromTop, core::Color color);
  void SetWidget(std::string_view key);
  void CountDown(RemainingTime remaining);
  void RefreshState();

  core::Ref<Image> _imageBg, _imageBag, _widget, _gem, _speedUp;
  core::Ref<Text> _labelTourName, _labelTime, _labelGemsCost, _labelOpen, _labelEmpty;
  std::optional<assets::SpritePromiseImageWrapper> _bagSprite;
  RemainingTime _remainingTime;
  std::function<int32_t()> _gemCost;
  int64_t _shownSeconds = -1;
};

}  // namespace ui
