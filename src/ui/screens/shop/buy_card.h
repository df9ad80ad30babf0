#pragma once

#include "ui/kit/double_tap_guard.h"
#include "ui/screens/lineup/upgrade_card.h"

namespace metagame {
class MetagameShopClient;
struct PlayerStoreDeal;
}  // namespace metagame

namespace ui {

class BuyButtonView;
class ShopBuyCardAnimation;

// A card of the day, with its attributes and a button that can buy it several times. Closes itself when other
// cards replace those in the shop.
class ShopBuyCardViewController : public PopupViewController<UpgradeCardView> {
 public:
  ShopBuyCardViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                            std::shared_ptr<metagame::MetagameShopClient> client, std::string dealId);

 protected:
  void Present() override;

 private:
  const metagame::PlayerStoreDeal* FindDeal() const;  // null if it has ended
  void Refresh();
  void OnBuy() {
    if (_taps.Count()) Buy().Forget();
  }
  core::Task<> Buy();
  void ShowNewCard(const std::string& itemId, int32_t quantity);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::shared_ptr<metagame::MetagameShopClient> _client;
  const std::string _dealId, _cardId;  // on other days, the same deal sells another card
  core::Ref<Text> _note;
  core::Ref<BuyButtonView> _buyButton;
  core::Ref<ShopBuyCardAnimation> _animation;
  core::Connection _shopChanged;
  bool _isBuying = false;
  DoubleTapGuard _taps;  // each purchase may raise the price
};

}  // namespace ui
