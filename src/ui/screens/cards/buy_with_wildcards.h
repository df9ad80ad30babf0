#pragma once

#include "engine/core/task.h"
#include "metagame/model/rewards/reward_base.h"
#include "ui/cards/consumable_card_view.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace metagame {
struct SignatureMoveConfig;
}

namespace ui {

class IWalletViewController;
class ShopBuyCardAnimation;

// Shows what the player gives on the left, and the card that receives it on the right.
class BuyWithWildcardsView : public PopupView {
 public:
  static BuyWithWildcardsView& Create();

  core::Event<> BuyClicked, WildcardCapInfoClicked;

  struct Exchange {
    LocalizedString Title, Description, YouHave;
    ConsumableCardInfo Currency;
    ItemCardInfo Card;
    std::string Icon;  // of the currency, on the button
    int32_t Cost = 0;
    bool CanBuy = true;
    int32_t WildcardCap = 0;  // 0: none
  };
  void Setup(const Exchange& exchange);
  void PlayBuyAnimation(std::function<void()> onComplete);  // plays only once, whatever the amount

 private:
  core::Ref<ConsumableCardView> _currencyCard;
  core::Ref<ItemCardView> _itemCard;
  core::Ref<ShopBuyCardAnimation> _buyAnimation;
  core::Ref<Text> _description, _youHave, _cap;
  core::Ref<AnimatedButton> _buyButton;
};

// Exchanges wildcards, gems or wild shards for what a card or a signature move lacks for its next level.
class BuyWithWildcardViewController : public PopupViewController<BuyWithWildcardsView> {
 public:
  enum class FlowType : uint8_t { WildCards, WildShards, Gems };

  BuyWithWildcardViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                FlowType flowType, std::string itemId);

  core::Event<> PurchaseCompleted;  // the player has bought copies or gems; the caches are up to date
  core::Event<const metagame::RewardList&> Upgraded;  // the signature move was upgraded; with the rewards

 protected:
  void Present() override;

 private:
  void SetupWildcardsVisual();
  void SetupWildshardsVisual();
  void OnBuyClicked();
  void OpenWildcardCapInfo();
  core::Task<> BuyItem();
  core::Task<> ShowGemsPromotionPopup();
  core::Task<> UpgradeMove();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const FlowType _flowType;
  const std::string _itemId;  // or the signature move's id
  int32_t _missingAmount = 0, _amountToExchange = 0;
  bool _locked = false;  // a purchase is under way
};

std::shared_ptr<BuyWithWildcardViewController> CreateBuyWithWildcardsViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string itemId,
    bool useGems);
std::shared_ptr<BuyWithWildcardViewController> CreateBuyWithWildshardsViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string signatureMoveId);

}  // namespace ui
