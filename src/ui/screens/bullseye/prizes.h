#pragma once

#include "metagame/model/events/bullseye.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/theme/widgets.h"

namespace ui {

// The event's bags side by side, each with the points that it takes. The later ones are larger.
class BullseyePrizeStrip : public core::Behaviour {
 public:
  static BullseyePrizeStrip& Create(theme::Parent parent, const Services& services);

  // Ticks what was claimed before; the best one that wasn't shines.
  void ShowClaimed();
  // Lights up what these points are enough for. A bar fills up to them, from prize to prize.
  void ShowReached(int32_t score);
  void PlayEntrance();  // one after the other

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

// Every prize with all that is in it, the highest on top.
class BullseyePrizeView : public PopupView {
 public:
  static BullseyePrizeView& Create(const Services& services);

  core::Event<const std::string&> StringClicked;  // with its id
};
class BullseyePrizeViewController final : public PopupViewController<BullseyePrizeView> {
 public:
  explicit BullseyePrizeViewController(const Services& services);

 private:
  void ShowString(const std::string& id);

  const Services _services;
};

// What is in a bag, as cards on a row. Strings have a button for more about them.
void AddBullseyePrizeCards(theme::Parent row, const Services& services,
                           const metagame::BullseyeRewards& reward, float size,
                           const std::function<void(const std::string& id)>& showString);
std::string BullseyeBagIcon(const Services& services, const metagame::BullseyeRewards& reward);

}  // namespace ui
