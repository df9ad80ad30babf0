/*
 * Opens a bag from start to end: loads its art, shows it while the prize is collected, reveals the
 * prizes, lets the player reroll items, and then claims the rewards. OpenBag drives this as a
 * coroutine, and BagScreen keeps the screen up meanwhile. The controller meets the coroutine at
 * two steps, _begun for the first showing and _summaryLeft for the end of the summary. Rerolls
 * change the stored prize, which ShowPrize hands back as its result. Services and views can be
 * gone after a wait, because the game may restart or the screen may close.
 */
#include "ui/screens/rewards/bag_open_screen.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/bag_assets_repository.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "liveops/api/liveops_tools.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/shop/piggy_bank.h"
#include "net/metagame/failure.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/notification_banners.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/rewards/bag_presenter.h"

namespace ui {

using metagame::BagItemPrize;
using metagame::MetagameBagPrize;
using metagame::RewardCategory;

namespace {

// The drawn item is added even if the old one isn't found.
void Exchange(std::vector<BagItemPrize>& items, const std::string& itemId, const BagItemPrize& drawn) {
  const auto old = std::ranges::find(items, itemId, &BagItemPrize::Id);
  if (old != items.end()) items.erase(old);
  items.push_back(drawn);
}

// The pointer belongs to a reward in `prize` and is valid only as long as that reward lives. Null
// if no reward has this ID.
const metagame::WildcardCapResult* CapOf(const MetagameBagPrize& prize, std::string_view boosterId) {
  for (const auto& reward : prize.RewardContent)
    if (reward->Id == boosterId) return reward->WildcardCap();
  return nullptr;
}

}  // namespace

BagOpenView& BagOpenView::Create(const Services& services, std::string_view assetBagType) {
  auto& view = ui::Canvas::Create("BagOpenView").GetObject().Add<BagOpenView>();
  view._bagPresenter = &BagPresenter::Create(view, services, assetBagType);
  return view;
}

// The base is built before `_bag`, so the art type is read before `bag` is moved from. The body
// must use `_bag`.
BagOpenViewController::BagOpenViewController(const Services& services, BagData bag)
    : ViewControllerImplementation(BagOpenView::Create(services, bag.AssetBagType)),
      _services(services),
      _bag(std::move(bag)) {
  TView().Bag().SetupRerollsLeft(_bag.MaxNumberOfRerolls);
  TView().Bag().RerollItem.Add<&BagOpenViewController::OnRerollItem>(this);
  TView().Bag().Dismissed.Add<&BagOpenViewController::OnDismissed>(this);
}

void BagOpenViewController::Present() {
  // Stands before the test below, so that popups are blocked again each time the screen is
  // presented.
  _services->LiveopsTools->BlockPopups();
  if (_begun.GetTask().IsEnded()) return;  // shown again, after a screen on top has closed
  _bag.IsWithoutBag ? TView().Bag().PrepareShowWithoutBag() : TView().Bag().ShowBag();
  // Comes last, because it lets a waiting ShowPrize go on, and that needs the bag or its
  // substitute in place.
  _begun.Complete();
}

void BagOpenViewController::Destroy() {
  _begun.Cancel();  // ends a ShowPrize that still waits
  _summaryLeft.Cancel();
  ViewControllerImplementation::Destroy();
}

// Reads _prize, so ShowPrize has to store it first.
BagPrizes BagOpenViewController::CreatePrizes(const Options& options) const {
  const PrizeDataFactory factory(_services);
  const auto& titles = *_services->Caches->PlayerTitlesCache;
  BagPrizes shown{.SoftCurrency = _prize.BaseSoftCurrency,
                  .HardCurrency = _prize.HardCurrency,
                  .SkipCardReveal = options.SkipCardReveal,
                  .KeepSummaryCardSize = options.KeepSummaryCardSize,
                  .SeparateSoftCurrencyDraws = _prize.SeparateSoftCurrencyDraws,
                  .SeparateHardCurrencyDraws = _prize.SeparateHardCurrencyDraws,
                  .SkinFallbackDraws = _prize.SkinFallbackDraws};
  if (options.CustomButton) {
    shown.SummarizeScreen = SummarizeScreenType::CustomButton;
    shown.CustomButtonText = *options.CustomButton;
  }
  // Unlimited items get no card but stay in _prize.
  for (const auto& [id, quantity] : _prize.Items)
    if (!_services->Caches->PlayerInventoryCache->IsUnlimited(id))
      shown.Cards.push_back(factory.CreateItemPrizeData(id, quantity, options.IsUpdatedCache));
  for (const auto& [id, quantity] : _prize.Boosters)
    shown.Cards.push_back(factory.CreateBoosterPrizeData(id, quantity, CapOf(_prize, id)));
  for (const auto& [id, quantity] : _prize.Tickets)
    shown.Cards.push_back(factory.CreateTokenPrizeData(id, quantity));
  for (const auto& [id, quantity] : _prize.Titles)
    shown.Cards.push_back(factory.CreateTitlePrizeData(id, titles.TryGetTitleConfig(id)));
  BagItemPrizeData::Sort(shown.Cards);
  return shown;
}

void BagOpenViewController::SetupLeagueVisuals() {
  if (const auto perk = GetLeaguePerk(_services)) TView().Bag().SetupLeaguePerk(*perk);
}

core::Task<MetagameBagPrize> BagOpenViewController::ShowPrize(MetagameBagPrize prize, Options options) {
  if (!View()) throw core::Cancelled();
  // Cancelling the token ends the wait at whichever of the two steps has been reached.
  for (const auto& step : {_begun, _summaryLeft}) step.CancelWith(options.Cancel);
  co_await _begun.GetTask();  // this screen may still be waiting for a popup to close
  _prize = std::move(prize);
  if (options.ShowLeagueRewards) SetupLeagueVisuals();
  TView().Bag().ShowPrize(CreatePrizes(options));
  if (_bag.IsWithoutBag) TView().Bag().StartRewardsAnimation();
  co_await _summaryLeft.GetTask();
  if (!_services) throw core::Cancelled();
  // Points are added only for bags with a metagame type, and the analytics call follows only if
  // AddPoints returns true.
  if (!_bag.MetagameBagType.empty() && _services->Caches->PiggyBankCache->AddPoints(_bag.MetagameBagType))
    _services->Analytics->IncrementPiggyBank();
  // Moves the prize out, rerolled items included, so a controller serves for one ShowPrize.
  co_return std::move(_prize);
}

core::Task<> BagOpenViewController::RerollItem(std::string itemId) {
  const auto request = CreateBagsClient(_services)->RerollItem(_prize.Id, itemId);
  co_await request.Ended();
  if (!View() || !_services) co_return;
  if (!request.HasSucceeded()) {  // already logged
    TView().Bag().OnRerollRefused();
    co_return;
  }
  const BagItemPrize drawn = request.Get();
  _services->Analytics->SubscriptionUseBagRerollPerk("BagOpen", itemId, drawn.Id);
  Exchange(_prize.Items, itemId, drawn);
  // OpenBag claims RewardContent, while the cards are made from Items, so both must name the drawn
  // item. A new object takes the old one's place, which leaves the old one unchanged for others
  // that hold it.
  for (auto& reward : _prize.RewardContent)
    if (reward->Id == itemId) reward = std::make_shared<metagame::RewardBase>(drawn.Id, drawn.Quantity);
  // The drawn item is measured against the inventory as it stands, with nothing subtracted.
  TView().Bag().UpdateRerolledCard(
      PrizeDataFactory(_services).CreateItemPrizeData(drawn.Id, drawn.Quantity, false));
}

// Downloads the art of this bag and of all others that the player is about to open. Returns the type to show:
// "fallback" while this bag's art is still on the way.
static core::Task<std::string> LoadBagArt(Services services, core::Ref<ViewController> screen,
                                          std::string bagType) {
  std::vector<std::string> types = services->Caches->BagCache->GetAllBagTypesToReceive(), bundles;
  types.push_back(bagType);
  for (const std::string& type : types)
    std::ranges::move(services->BagAssets->GetBagPresenterNeededBundles(type), std::back_inserter(bundles));
  if (bundles.empty()) co_return bagType;
  const auto& library = services->AssetBundleLibrary;
  // With the fallback enabled, the download goes on in the background and nothing waits for it.
  // Otherwise the player waits behind a popup.
  if (services->Configuration->RemoteConfiguration().BackgroundDownloadQueue.BagFallbackEnabled()) {
    library->LoadAssetBundles(bundles, assets::BundleLoadIntent::ByDemand).Forget();
  } else {
    const core::Task<bool> loading = DownloadBehindPopup(
        screen, core::Make<assets::Downloader>(bundles, library), {}, WhileDownloading::Wait);
    co_await loading;
  }
  // The art is checked again instead of using the download's result, so art that is still absent
  // leads to the fallback. If the services are gone, the type is returned unchanged and OpenBag
  // stops.
  co_return services && services->BagAssets->BagPresenterNeedsDownload(bagType) ? "fallback" : bagType;
}

BagScreen::BagScreen(const Services& services, ViewController& below, BagData bag)
    : _services(services),
      _holdsBanners(services->NotificationBanners->HoldBack()),
      _screen(core::Make<BagOpenViewController>(services, std::move(bag))) {
  below.PresentOnTop(_screen);  // the player may have opened another screen meanwhile
  _services->Caches->PlayerInventoryCache->HoldItemUnlockedEvents();
}

// OpenBag holds this object as a local, so each way out of it closes the screen and releases the
// held events, errors included. The services may be gone by then.
BagScreen::~BagScreen() {
  _screen->SelfDismiss();
  if (_services) _services->Caches->PlayerInventoryCache->ReleaseItemUnlockedEvents();
}

core::Task<std::optional<MetagameBagPrize>> OpenBag(Services services, core::Ref<ViewController> below,
                                                    BagData bag,
                                                    std::function<core::Task<MetagameBagPrize>()> collect,
                                                    core::CancelToken cancel) {
  bag.AssetBagType = co_await LoadBagArt(services, below, bag.AssetBagType);
  if (!below || !services) co_return std::nullopt;
  const BagScreen screen(services, *below, std::move(bag));
  // Collecting starts once the screen has been presented, so the bag can be on show while the
  // answer is on its way.
  const core::Task<MetagameBagPrize> collected = collect();
  // Waits for the end, good or bad, so that a failure becomes a toast with its code rather than an
  // exception.
  co_await collected.Ended();
  if (!services) co_return std::nullopt;  // the game has restarted, and loads everything anew
  if (!collected.HasSucceeded()) {
    ShowToast(services, "generic_error", {net::CodeOf(collected)});
    co_return std::nullopt;
  }
  MetagameBagPrize prize = collected.Get();
  BagOpenViewController::Options options{.Cancel = cancel};
  const core::Task<MetagameBagPrize> shown = screen->ShowPrize(std::move(prize), std::move(options));
  // Takes the prize back, because rerolls may have changed its items. A cancelled show throws
  // here, which skips the claim below.
  prize = co_await shown;
  if (!services) co_return std::nullopt;
  try {
    // An error is caught so that the opening is still reported to the back end below.
    services->PlayerRewarder->ClaimRewards(prize.RewardContent);
  } catch (const core::Error& error) {
    logging::Error(error, "The rewards of bag {id} can't be shown before the next start", {prize.Id});
  }
  const core::Task<> applied = CreateBagsClient(services)->ApplyOpeningChestRewards(prize.Id);
  co_await applied.Ended();  // a failure is logged; the bag then comes again at the next start
  co_return prize;
}

// Currencies are summed, so coins of 100 and 50 give BaseSoftCurrency 150, while the other kinds
// stay separate entries.
MetagameBagPrize AsBagPrize(const metagame::RewardExtensions::Rewards& rewards) {
  MetagameBagPrize prize;
  for (const auto& reward : rewards) {
    const BagItemPrize item{reward->Id, reward->Quantity};
    switch (reward->Category()) {
      case RewardCategory::SoftCurrencyRewardCategory: prize.BaseSoftCurrency += item.Quantity; break;
      case RewardCategory::HardCurrencyRewardCategory: prize.HardCurrency += item.Quantity; break;
      case RewardCategory::ItemRewardCategory: prize.Items.push_back(item); break;
      case RewardCategory::BoosterRewardCategory:
      case RewardCategory::SignatureMoveShardRewardCategory: prize.Boosters.push_back(item); break;
      case RewardCategory::TokenRewardCategory: prize.Tickets.push_back(item); break;
      case RewardCategory::TitleRewardCategory: prize.Titles.push_back(item); break;
      // `continue` belongs to the loop, so a reward of another category stays out of
      // RewardContent, too.
      default: continue;
    }
    // The reward objects are shared rather than copied, so CapOf can still find their cap reports.
    prize.RewardContent.push_back(reward);
  }
  return prize;
}

}  // namespace ui
