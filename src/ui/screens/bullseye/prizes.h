#pragma once

#include "metagame/model/events/bullseye.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/theme/widgets.h"

namespace ui {

// The event's bags side by side, each with the score that it requires. The better ones are larger.
class BullseyePrizeStrip : public core::Behaviour {
 public:
  static BullseyePrizeStrip& Create(theme::Parent parent, const Services& services);

  // Ticks the bags that were claimed before. The best unclaimed one glows.
  void ShowClaimed();
  // Lights up the bags that `score` is enough for. A progress bar fills up to this score.
  void ShowReached(int32_t score);
  void PlayEntrance();  // the bags appear one after the other

 private:
  struct Bag {
    core::Ref<RectTransform> Place;
    core::Ref<Image> Picture, Glow, Check;
    int32_t Score = 0;
    bool IsClaimed = false;
  };
  float ProgressOf(int32_t score) const;

  std::vector<Bag> _bags;
  core::Ref<Bar> _progress;
};

// Lists the contents of every bag, the best one on top.
class BullseyePrizeView : public PopupView {
 public:
  static BullseyePrizeView& Create(const Services& services);

  core::Event<const std::string&> StringClicked;  // with the racket string's id
};
class BullseyePrizeViewController final : public PopupViewController<BullseyePrizeView> {
 public:
  explicit BullseyePrizeViewController(const Services& services);

 private:
  void ShowString(const std::string& id);

  const Services _services;
};

// Adds a bag's contents to `row` as cards. Strings get a button that calls `showString`.
void AddBullseyePrizeCards(theme::Parent row, const Services& services,
                           const metagame::BullseyeRewards& reward, float size,
                           const std::function<void(const std::string& id)>& showString);
std::string BullseyeBagIcon(const Services& services, const metagame::BullseyeRewards& reward);

}  // namespace ui
