#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace metagame {
struct MetagameMatchBag;
}

namespace ui {

class BagViewCell;

// The four places for bags that matches bring.
class MatchBags final : public HomePart {
 public:
  MatchBags(const HubRef& hub, MainMenuView& home);
  void Present() override;

  void PresentOpeningMatchBag();  // shows what the unlocking bag may contain
  void ForceOpenMatchBag(int32_t index) { Open(index, /*forceOpen=*/true); }  // for gems

 private:
  void SetupMatchBags();
  void SetupMatchBag(int32_t index);
  bool ShowAddBagToQueue() const;
  void Click(int32_t index);
  void ClickLockedMatchBag(int32_t index);
  void Open(int32_t index, bool forceOpen);
  core::Task<> OpenAvailableMatchBag(int32_t index, bool forceOpen);
  core::Task<> OfferMissingGems(int32_t gems);
  const metagame::MetagameMatchBag& Bag(int32_t index) const;

  std::vector<core::Ref<BagViewCell>> _cells;
  core::Connection _openNow, _closed;  // to the popup of a locked bag
};

}  // namespace ui
