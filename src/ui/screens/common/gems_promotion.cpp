/*
 * Sells gems in a popup and then shows what was bought. BuyWithGems compares the price with the
 * player's gems and either sends the request or hands over to OfferGems. OfferGems sleeps until
 * the popup answers, then reports the gain and animates it. A purchase of gems never leads on to
 * the request by itself.
 */
#include "ui/screens/common/gems_promotion.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/screens/offers/gems_promotion_popup.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

core::Task<bool> OfferGems(core::Ref<ViewController> over, const Services& services, GemsPromotion promotion,
                           std::shared_ptr<IWalletViewController> wallet) {
  // The parameter is only a reference, which may be gone when the coroutine resumes, so a copy is
  // used throughout.
  const Services session = services;
  const auto popup = CreateCurrencyPromotionViewController(session, wallet, promotion.MissingGems,
                                                           std::string(promotion.Location));
  core::CompletionSource<> source;
  // The task must be taken before the source moves into the handler below.
  const auto closed = source.GetTask();
  std::optional<metagame::ClaimedReward> bought;
  core::Vector2 position;
  const core::Connection answering =
      popup->Answered.Add([&, source = std::move(source)](const auto& reward, auto at) {
        bought = reward;
        position = at;
        source.Complete();
      });
  over->PresentOnTop(popup);
  co_await closed;
  if (popup->HasFailed() && promotion.Failed) promotion.Failed();
  // The popup can also answer without a reward, and then nothing is reported or shown.
  if (!bought) co_return false;

  const std::shared_ptr<ICurrencyAnimator> counter = promotion.Counter ? promotion.Counter : wallet;
  const metagame::PackReward& pack = bought->PackReward;
  session->Analytics->GemsVariation(pack.HardCurrency, promotion.Reason);
  // Several rewards need the reward screens, which need `over` to exist still after the wait.
  // Otherwise only the gems fly to the counter.
  if (pack.ConvertToNewRewardsModel().size() > 1 && over) {
    const auto rewards = core::Make<RewardHandler>(session);
    rewards->Bind(*over, counter, position);
    const auto shown = rewards->ShowRewards(*bought, metagame::RewardOrigin::OutOfCurrencyOffer);
    co_await shown;
  } else {
    counter->ShowGains(0, pack.HardCurrency, position);
  }
  co_return true;
}

core::Task<bool> BuyWithGems(core::Ref<ViewController> over, const Services& services, int32_t price,
                             GemsPromotion promotion, std::shared_ptr<IWalletViewController> wallet,
                             std::function<core::Task<>()> request) {
  // For a price of 100 and 70 gems, 30 are missing. With IsForWholePrice, the offer is made for
  // 100 instead.
  const int32_t missing = price - services->Caches->PlayerCache->HardCurrency();
  if (missing > 0) {
    promotion.MissingGems = promotion.IsForWholePrice ? price : missing;
    const core::Task<bool> offer = OfferGems(over, services, promotion, wallet);
    co_await offer;
    co_return false;
  }
  const core::Task<> buying = request();
  co_await buying;
  co_return true;
}

}  // namespace ui
