#pragma once

#include "engine/core/cancel.h"
#include "engine/core/completion.h"
#include "metagame/model/rewards/bag_prize.h"
#include "metagame/model/rewards/reward_config.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/rewards/bag_reveal.h"

namespace ui {

class BagPresenter;

struct BagData {
  std::string AssetBagType;     // what it looks like; empty: there is no bag, cards come out of nowhere
  std::string MetagameBagType;  // what it counts as in the piggy bank; empty: nothing
  int32_t MaxNumberOfRerolls = 0;
  bool IsWithoutBag = AssetBagType.empty();  // only the stage is that type's
};

class BagOpenView : public CanvasView {
 public:
  static BagOpenView& Create(const Services& services, std::string_view assetBagType);
  BagPresenter& Bag() const { return *_bagPresenter; }

 private:
  core::Ref<BagPresenter> _bagPresenter;
};

// Opens a bag, or shows rewards as if they came out of one. The back key never closes it: see BagScreen.
class BagOpenViewController : public ViewControllerImplementation<BagOpenView> {
 public:
  struct Options {
    bool IsUpdatedCache = false;  // the player has the prizes already
    bool SkipCardReveal = false, KeepSummaryCardSize = false;
    bool ShowLeagueRewards = true;                // what the player's league added
    std::optional<LocalizedString> CustomButton;  // leaves the summary; none: any tap does
    core::CancelToken Cancel;
  };

  BagOpenViewController(const Services& services, BagData bag);

  // Ends when the player leaves the summary. What he drew anew stands in the prize that it returns.
  core::Task<metagame::MetagameBagPrize> ShowPrize(metagame::MetagameBagPrize prize, Options options);

  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  BagPrizes CreatePrizes(const Options& options) const;
  void SetupLeagueVisuals();
  void OnRerollItem(const std::string& itemId) { RerollItem(itemId).Forget(); }
  core::Task<> RerollItem(std::string itemId);
  void OnDismissed() { _summaryLeft.Complete(); }

  const Services _services;
  const BagData _bag;
  metagame::MetagameBagPrize _prize;
  core::CompletionSource<> _begun, _summaryLeft;
};

// An open bag's screen, for as long as this lives. However that ends, also with an error, the screen closes and
// those below can be used. Meanwhile nobody hears of new cards: the player sees them here first.
//
//   const BagScreen screen(_services, *this, {});  // without a bag; the player sees that he waits
//   const auto claiming = Claim();                 // without a prize: let the screen end
//   const MetagameBagPrize prize = co_await claiming;
//   const auto shown = screen->ShowPrize(prize, {});
//   co_await shown;
class BagScreen {
 public:
  BagScreen(const Services& services, ViewController& below, BagData bag);
  ~BagScreen();
  BagScreen(const BagScreen&) = delete;

  BagOpenViewController* operator->() const { return _screen.get(); }

 private:
  const Services _services;
  const core::Completion _holdsBanners;
  const std::shared_ptr<BagOpenViewController> _screen;
};

// Opens a bag over a screen. `collect` asks the back end what is inside; the player has it once he has seen it.
// None: it couldn't be opened, as he was told.
//
//   const auto collect = [client] { return client->CollectFreeChest(); };
//   const auto opening = OpenBag(_services, this, {"sponsor", "sponsor"}, collect);
//   if (const auto prize = co_await opening) …
core::Task<std::optional<metagame::MetagameBagPrize>> OpenBag(
    Services services, core::Ref<ViewController> below, BagData bag,
    std::function<core::Task<metagame::MetagameBagPrize>()> collect, core::CancelToken cancel = {});

// The same rewards as a bag would hold them. Bags, skins and signature moves have screens of their own.
metagame::MetagameBagPrize AsBagPrize(const metagame::RewardExtensions::Rewards& rewards);

}  // namespace ui
