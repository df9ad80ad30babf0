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
  std::string AssetBagType;     // what the bag looks like; empty: cards appear without a bag
  std::string MetagameBagType;  // the type that counts for the piggy bank; empty: none
  int32_t MaxNumberOfRerolls = 0;
  bool IsWithoutBag = AssetBagType.empty();  // if true, AssetBagType only chooses the background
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
    bool IsUpdatedCache = false;  // the inventory already includes the prizes
    bool SkipCardReveal = false, KeepSummaryCardSize = false;
    bool ShowLeagueRewards = true;                // shows what the player's league added
    std::optional<LocalizedString> CustomButton;  // the button that closes the summary; none: any tap does
    core::CancelToken Cancel;
  };

  BagOpenViewController(const Services& services, BagData bag);

  // Ends when the player leaves the summary. Returns the prize, in which rerolled cards are replaced.
  core::Task<metagame::MetagameBagPrize> ShowPrize(metagame::MetagameBagPrize prize, Options options);

  void Destroy() override;

 protected:
  void Present() override;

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

// Shows a bag's screen for as long as this object lives. The screen closes with it, even after an error, and
// the screens below can be used again. Until then, banners about new cards are held back, because the player
// is to see the cards here first.
//
//   const BagScreen screen(_services, *this, {});  // without a bag; a waiting animation shows
//   const auto claiming = Claim();                 // if this fails, let `screen` go out of scope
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

// Opens a bag on top of `below`. `collect` asks the back end for the content, which the player receives after
// seeing it. Returns none if the bag couldn't be opened; the player has then seen an error message.
//
//   const auto collect = [client] { return client->CollectFreeChest(); };
//   const auto opening = OpenBag(_services, this, {"sponsor", "sponsor"}, collect);
//   if (const auto prize = co_await opening) …
core::Task<std::optional<metagame::MetagameBagPrize>> OpenBag(
    Services services, core::Ref<ViewController> below, BagData bag,
    std::function<core::Task<metagame::MetagameBagPrize>()> collect, core::CancelToken cancel = {});

// Returns the rewards as a bag's content. Leaves out bags, skins and signature moves, which have own screens.
metagame::MetagameBagPrize AsBagPrize(const metagame::RewardExtensions::Rewards& rewards);

}  // namespace ui
