#include "ui/screens/rewards/reward_handler.h"

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/item_assets_factory.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/rewards/player_rewarder.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/common/notification_banners.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/rewards/signature_move_reward.h"
#include "ui/screens/rewards/unlock_ceremony.h"
#include "ui/screens/signaturemoves/shards_progress.h"

namespace ui {

using metagame::MetagameBagPrize;
using metagame::RewardCategory;
using metagame::RewardOrigin;

namespace {

std::vector<std::string> IdsOf(const RewardHandler::Rewards& rewards, RewardCategory category) {
  std::vector<std::string> ids;
  for (const auto& reward : rewards)
    if (reward->Category() == category) ids.push_back(reward->Id);
  return ids;
}

// Lists may hold the same object more than once.
metagame::RewardList WithoutRepetitions(const metagame::RewardList& rewards) {
  metagame::RewardList unique;
  for (const auto& reward : rewards)
    if (std::ranges::find(unique, reward) == unique.end()) unique.push_back(reward);
  return unique;
}

core::Task<MetagameBagPrize> CollectPendingBag(std::shared_ptr<metagame::MetagameBagsClient> client,
                                               RewardOrigin origin) {
  const auto opened = co_await client->CollectPendingChest(origin);
  if (!opened) throw core::InvalidOperation("no bag waits to be opened");
  co_return opened->Prize;
}

}  // namespace

RewardHandler::~RewardHandler() = default;

void RewardHandler::Bind(ViewController& root, std::shared_ptr<ICurrencyAnimator> animator,
                         core::Vector2 origin) {
  _root = &root;
  _animator = animator;
  _origin = origin;
}

// Lists

core::Task<RewardHandler::Rewards> RewardHandler::ShowRewardsAsync(metagame::RewardList claimed,
                                                                   RewardOrigin origin,
                                                                   core::CancelToken cancel) {
  _cancel = cancel;
  const Rewards rewards = _services->PlayerRewarder->GetRewardsData(WithoutRepetitions(claimed));
  _accumulated = {metagame::RewardExtensions::GetHardCurrencyQuantity(rewards),
                  metagame::RewardExtensions::GetSoftCurrencyQuantity(rewards)};
  int32_t bags = 0;
  for (const auto& reward : rewards)
    if (reward->Category() == RewardCategory::BagRewardCategory) bags += reward->Quantity;
  Sequence sequence{.Prize = AsBagPrize(rewards),
                    .Bags = bags,
                    .Skins = IdsOf(rewards, RewardCategory::SkinRewardCategory),
                    .SignatureMoves = IdsOf(rewards, RewardCategory::SignatureMoveRewardCategory)};
  const core::Task<> showing = Show(std::move(sequence), origin);
  co_await showing;
  ShowCurrencies();
  co_return rewards;
}

core::Task<RewardHandler::Rewards> RewardHandler::ShowRewardsWithCustomCtaAsync(
    metagame::RewardList claimed, RewardOrigin origin, LocalizedString customButtonText,
    std::function<core::Task<>()> ctaAction, core::CancelToken cancel) {
  _cancel = cancel;
  const Rewards rewards = _services->PlayerRewarder->GetRewardsData(WithoutRepetitions(claimed));
  PrizeStyle style{.CustomButton = std::move(customButtonText), .CtaAction = std::move(ctaAction)};
  const core::Task<> prizes = ShowFixedPrize(AsBagPrize(rewards), origin, std::move(style));
  co_await prizes;
  co_return rewards;
}

// Packs

core::Task<> RewardHandler::ShowRewards(metagame::ClaimedReward claimed, RewardOrigin origin,
                                        PackPresentation options) {
  const auto shown = ShowRewardsWithoutCurrenciesAnimation(std::move(claimed), origin, std::move(options));
  co_await shown;
  ShowCurrencies();
  RewardsShown();
}

core::Task<RewardHandler::Currencies> RewardHandler::ShowRewardsWithoutCurrenciesAnimation(
    metagame::ClaimedReward claimed, RewardOrigin origin, PackPresentation options) {
  _cancel = options.Cancel;
  const metagame::PackReward& pack = claimed.PackReward;
  _accumulated = {pack.HardCurrency, pack.SoftCurrency};
  Sequence sequence{.Skins = claimed.NewSkins, .BeginsWithCeremonies = origin == RewardOrigin::Gacha};
  for (const auto& [id, levels] : pack.SignatureMoves) sequence.SignatureMoves.push_back(id);
  const auto isHidden = [&](const std::string& id) {
    return _services->Caches->PlayerInventoryCache->IsUnlimited(id);
  };
  if (pack.HasVisibleRewards(isHidden)) {  // titles show together with these
    sequence.Prize = options.UngroupedPrizeOverride.value_or(pack.AsBagPrize());
    sequence.Style.SkipCardReveal = options.SkipCardReveal;
  } else if (!pack.Titles.empty()) {
    sequence.Prize = pack.AsBagPrize();
    sequence.EndsWithPrize = true;
  }
  if (!pack.Chests.empty()) {
    sequence.WaitForBagRequest = options.WaitForBagRequest;
    sequence.Bags = options.MaxBags;
  }
  const core::Task<> showing = Show(std::move(sequence), origin);
  co_await showing;
  co_return _accumulated;
}

core::Task<> RewardHandler::ShowNextPendingBags(RewardOrigin origin) {
  for (bool hasMore = true; hasMore;) hasMore = co_await ShowNextPendingBag(origin);
  if (!_services->Caches->BagCache->HasPendingChest()) ChainFinished();
}

// Steps

core::Task<> RewardHandler::Show(Sequence sequence, RewardOrigin origin) {
  const auto showPrize = [&] { return ShowFixedPrize(*sequence.Prize, origin, sequence.Style); };
  if (sequence.BeginsWithCeremonies) {  // empties both lists, so that they don't show again below
    co_await ShowSignatureMoves(std::move(sequence.SignatureMoves));
    co_await ShowSkins(std::move(sequence.Skins));
  }
  if (sequence.Prize && !sequence.EndsWithPrize) co_await showPrize();
  if (sequence.WaitForBagRequest) co_await sequence.WaitForBagRequest->Ended();
  if (!sequence.Bags) co_await ShowNextPendingBags(origin);
  bool hasMore = true;
  for (int32_t bags = sequence.Bags.value_or(0); hasMore && bags > 0; --bags)
    hasMore = co_await ShowNextPendingBag(origin);
  co_await ShowSkins(sequence.Skins);
  co_await ShowSignatureMoves(sequence.SignatureMoves);
  if (sequence.Prize && sequence.EndsWithPrize) co_await showPrize();
}

bool RewardHandler::HasSomethingToShow(const MetagameBagPrize& prize) const {
  const auto& inventory = *_services->Caches->PlayerInventoryCache;
  return prize.SoftCurrency() > 0 || prize.HardCurrency > 0 || !prize.Boosters.empty() ||
         !prize.Tickets.empty() || !prize.Titles.empty() ||
         std::ranges::any_of(prize.Items, [&](const auto& item) { return !inventory.IsUnlimited(item.Id); });
}

core::Task<> RewardHandler::ShowFixedPrize(MetagameBagPrize prize, RewardOrigin origin, PrizeStyle style) {
  _cancel.ThrowIfCancelled();
  if (_root && HasSomethingToShow(prize)) {
    const BagData stage{.AssetBagType = origin == RewardOrigin::TowerOfFortune ? "tof" : "",
                        .IsWithoutBag = true};
    const BagScreen screen(_services, *_root, stage);
    BagOpenViewController::Options options{.IsUpdatedCache = true,
                                           .SkipCardReveal = style.SkipCardReveal,
                                           .KeepSummaryCardSize = origin == RewardOrigin::Gacha,
                                           .ShowLeagueRewards = false,  // leagues add to bags only
                                           .CustomButton = style.CustomButton,
                                           .Cancel = _cancel};
    const core::Task<MetagameBagPrize> shown = screen->ShowPrize(std::move(prize), std::move(options));
    co_await shown;
    if (style.CtaAction) co_await style.CtaAction();
  } else if (style.CtaAction && !prize.Items.empty()) {
    co_await style.CtaAction();
  }
}

static std::string_view ReportedSource(RewardOrigin origin) {
  switch (origin) {
    case RewardOrigin::Unknown: return "PendingChest";
    case RewardOrigin::League: return "LeagueBag";
    case RewardOrigin::Purchase:
    case RewardOrigin::RollingOffer: return "OfferBag";
    case RewardOrigin::ClubLeague: return "ClubLeagueBag";
    case RewardOrigin::AccountLink: return "FacebookAccountLinkBag";
    default: return core::Name(origin);
  }
}

core::Task<bool> RewardHandler::ShowNextPendingBag(RewardOrigin origin) {
  _cancel.ThrowIfCancelled();
  const metagame::MetagameMatchBag* const next = _services->Caches->BagCache->NextPendingBag(origin).second;
  if (!next) co_return false;
  const int32_t rerolls = _services->Configs->BagsConfig->GetChestsRerolls(next->TourId, next->Rerolls);
  const BagData bag{next->Type, next->Type, rerolls};
  // The bag's own origin may differ from the caller's. Bags of a reward claimed just now have none.
  const RewardOrigin own = next->RewardOrigin == RewardOrigin::Unknown ? origin : next->RewardOrigin;
  const std::function collect = [client = CreateBagsClient(_services), origin] {
    return CollectPendingBag(client, origin);
  };
  const auto opening = OpenBag(_services, _root, bag, collect, _cancel);
  const std::optional<MetagameBagPrize> opened = co_await opening;
  if (!opened) co_return false;
  _accumulated.Hard += opened->HardCurrency;
  _accumulated.Soft += opened->SoftCurrency();
  _services->Analytics->OpenPendingBag(*opened, ReportedSource(own));
  BagOpened(*opened);
  co_return true;
}

// Downloads the outfits' art where it is missing. Outfits whose art can't be loaded are celebrated anyway.
static core::Task<> LoadSkinArt(core::Ref<ViewController> screen, Services services,
                                std::vector<std::string> skins) {
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  std::vector<std::string> bundles;
  for (const std::string& skin : skins) {
    std::string bundle = assets.GetItemBundleName(skin);
    if (!assets.IsSkinDownloaded(skin) && services->AssetBundleLibrary->HasBundleDefinition(bundle))
      bundles.push_back(std::move(bundle));
  }
  if (bundles.empty()) co_return;
  const auto downloads = core::Make<assets::Downloader>(bundles, services->AssetBundleLibrary);
  const core::Task<bool> loading = DownloadBehindPopup(screen, downloads, {}, WhileDownloading::Wait);
  co_await loading.Ended();
}

core::Task<> RewardHandler::ShowSkins(std::vector<std::string> skins) {
  std::erase_if(skins, [&](const std::string& skin) {  // the player has seen these before
    return !_services->Caches->PlayerInventoryCache->IsSkinUnclaimed(skin);
  });
  if (skins.empty()) co_return;
  const core::Completion uncovered = _services->NotificationBanners->HoldBack();
  if (_root) co_await LoadSkinArt(_root, _services, skins);
  for (const std::string& skin : skins) {
    _cancel.ThrowIfCancelled();
    if (!_root) co_return;
    _services->Caches->PlayerInventoryCache->ClaimSkin(skin);
    const std::string& character = _services->Configs->SkinsConfig->GetSkinConfig(skin).EquippableItemId;
    co_await PresentUntilClosed(_root, CreateNewCharacterViewController(_services, character, skin), _cancel);
  }
}

core::Task<> RewardHandler::ShowSignatureMoves(std::vector<std::string> moves) {
  if (moves.empty() || !_root) co_return;
  const core::Completion uncovered = _services->NotificationBanners->HoldBack();
  const core::Task<bool> loading = LoadSignatureMoveArt(_root, _services, WhileDownloading::Wait);
  co_await loading;
  const bool isThere = dynamic_cast<const SignatureMoveShardsProgressViewController*>(_root.Get());
  for (const std::string& move : moves) {
    _cancel.ThrowIfCancelled();
    co_await PresentUntilClosed(_root, CreateSignatureMoveRewardViewController(_services, move, !isThere),
                                _cancel);
  }
}

void RewardHandler::ShowCurrencies() {
  if (const auto animator = _animator.lock())
    animator->ShowGains(_accumulated.Soft, _accumulated.Hard, _origin);
}

}  // namespace ui
