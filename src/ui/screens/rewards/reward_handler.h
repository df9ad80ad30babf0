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

// How to show the content of a pack.
struct PackPresentation {
  std::optional<core::Task<>> WaitForBagRequest;  // ends once the back end knows the bags
  bool SkipCardReveal = false;
  std::optional<int32_t> MaxBags;  // bags to open now; the others wait
  // Shown instead of the pack's own prize, to list each draw separately.
  std::optional<metagame::MetagameBagPrize> UngroupedPrizeOverride;
  core::CancelToken Cancel;
};

// Shows rewards that the player has already received: cards that fly out, bags one after the other, a
// ceremony for each new skin and signature move, and finally coins and gems, which fly to the wallet. Only
// one presentation at a time.
//
//   _rewards->Bind(*this, wallet, button.Position());
//   co_await _rewards->ShowRewardsAsync(rewards, RewardOrigin::Quest);
class RewardHandler : public core::Object {
 public:
  using Rewards = metagame::RewardExtensions::Rewards;

  explicit RewardHandler(const Services& services) : _services(services) {}
  ~RewardHandler() override;

  // Sets the screen to present on, and where coins and gems start to fly. Without an animator they don't fly.
  void Bind(ViewController& rootViewController, std::shared_ptr<ICurrencyAnimator> animator = nullptr,
            core::Vector2 currencyAnimationOriginPosition = {});

  core::Event<const metagame::MetagameBagPrize&> BagOpened;
  core::Event<> RewardsShown, ChainFinished;  // ChainFinished: no bag waits any more

  // For lists of rewards. Cancelling the token cancels the task and closes what it shows.
  core::Task<Rewards> ShowRewardsAsync(metagame::RewardList claimedRewards, metagame::RewardOrigin origin,
                                       core::CancelToken cancel = {});
  // Shows only the cards. A custom button closes them, once `ctaAction` has ended.
  core::Task<Rewards> ShowRewardsWithCustomCtaAsync(metagame::RewardList claimedRewards,
                                                    metagame::RewardOrigin origin,
                                                    LocalizedString customButtonText,
                                                    std::function<core::Task<>()> ctaAction,
                                                    core::CancelToken cancel = {});

  // For packs.
  struct Currencies {
    int32_t Hard = 0, Soft = 0;
  };
  core::Task<> ShowRewards(metagame::ClaimedReward claimed, metagame::RewardOrigin origin,
                           PackPresentation options = {});
  core::Task<Currencies> ShowRewardsWithoutCurrenciesAnimation(metagame::ClaimedReward claimed,
                                                               metagame::RewardOrigin origin,
                                                               PackPresentation options = {});
  core::Task<> ShowNextPendingBags(metagame::RewardOrigin origin);  // opens all waiting bags
  // Opens one waiting bag. Returns false if none waits or if it can't be opened.
  core::Task<bool> ShowNextPendingBag(metagame::RewardOrigin origin);

 private:
  struct PrizeStyle {
    bool SkipCardReveal = false;
    std::optional<LocalizedString> CustomButton;
    std::function<core::Task<>()> CtaAction;
  };
  // Everything that one presentation shows. Outfits and signature moves have ceremonies of their own.
  struct Sequence {
    std::optional<metagame::MetagameBagPrize> Prize;  // cards, titles, currencies …
    PrizeStyle Style;
    std::optional<core::Task<>> WaitForBagRequest;
    std::optional<int32_t> Bags = 0;  // none: all that wait
    std::vector<std::string> Skins, SignatureMoves;
    bool BeginsWithCeremonies = false, EndsWithPrize = false;
  };
  core::Task<> Show(Sequence sequence, metagame::RewardOrigin origin);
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
  Currencies _accumulated;    // gained in this presentation
};

}  // namespace ui
