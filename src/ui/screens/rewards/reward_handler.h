#pragma once

#include "engine/core/task.h"
#include "engine/core/vector.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/model/rewards/reward_config.h"
#include "metagame/model/rewards/reward_origin.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/common/wallet.h"

namespace ui {

// How what a pack gave is shown.
struct PackPresentation {
  std::optional<core::Task<>> WaitForBagRequest;  // after which the back end knows of the bags
  bool SkipCardReveal = false;
  std::optional<int32_t> MostBags;                                   // that open now; the others wait at home
  std::optional<metagame::MetagameBagPrize> UngroupedPrizeOverride;  // to show each draw
  core::CancelToken Cancel;
};

// Shows rewards that the player has got: cards that fly out, his bags one after the other, a ceremony for each
// new skin, signature moves, and last the coins and gems, which fly to the wallet. One presentation at a time.
//
//   _rewards->Bind(*this, wallet, button.Position());
//   co_await _rewards->ShowRewardsAsync(rewards, RewardOrigin::Quest);
class RewardHandler : public core::Object {
 public:
  using Rewards = metagame::RewardExtensions::Rewards;

  explicit RewardHandler(const Services& services) : _services(services) {}
  ~RewardHandler() override;

  // On which screen, and from where money flies. Without an animator it doesn't.
  void Bind(ViewController& rootViewController, std::shared_ptr<ICurrencyAnimator> animator = nullptr,
            core::Vector2 currencyAnimationOriginPosition = {});

  core::Event<const metagame::MetagameBagPrize&> BagOpened;
  core::Event<> RewardsShown, ChainFinished;  // the latter: no bag waits any more

  // Lists of rewards. Each task ends as cancelled with its token, and what it shows closes.
  core::Task<Rewards> ShowRewardsAsync(metagame::RewardList claimedRewards, metagame::RewardOrigin origin,
                                       core::CancelToken cancel = {});
  // Only the cards. A button closes them once its action has ended.
  core::Task<Rewards> ShowRewardsWithCustomCtaAsync(metagame::RewardList claimedRewards,
                                                    metagame::RewardOrigin origin,
                                                    LocalizedString customButtonText,
                                                    std::function<core::Task<>()> ctaAction,
                                                    core::CancelToken cancel = {});

  // What packs gave.
  struct Currencies {
    int32_t Hard = 0, Soft = 0;
  };
  core::Task<> ShowRewards(metagame::ClaimedReward claimed, metagame::RewardOrigin origin,
                           PackPresentation options = {});
  core::Task<Currencies> ShowRewardsWithoutCurrenciesAnimation(metagame::ClaimedReward claimed,
                                                               metagame::RewardOrigin origin,
                                                               PackPresentation options = {});
  core::Task<> ShowNextPendingBags(metagame::RewardOrigin origin);  // all that wait
  // One of them. False: there is none, or it can't be opened.
  core::Task<bool> ShowNextPendingBag(metagame::RewardOrigin origin);

 private:
  struct PrizeStyle {
    bool SkipCardReveal = false;
    std::optional<LocalizedString> CustomButton;
    std::function<core::Task<>()> CtaAction;
  };
  core::Task<> ShowFixedPrize(metagame::MetagameBagPrize prize, metagame::RewardOrigin origin,
                              PrizeStyle style);
  core::Task<> ShowSkins(std::vector<std::string> skins);
  core::Task<> ShowSignatureMoves(std::vector<std::string> moves);
  void ShowCurrencies();
  bool HasSomethingToShow(const metagame::MetagameBagPrize& prize) const;

  const Services _services;
  core::Ref<ViewController> _root;
  std::weak_ptr<ICurrencyAnimator> _animator;
  core::Vector2 _origin;
  core::CancelToken _cancel;  // of this presentation
  Currencies _accumulated;    // in it
};

}  // namespace ui
