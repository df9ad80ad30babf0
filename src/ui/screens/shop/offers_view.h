#pragma once

#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/shop_section.h"

namespace metagame {
class RollingOffer;
}

namespace ui {

class OfferDetails;
class OfferPurchaseHandler;
class OfferViewController;

// Offers below each other: the first alone, then pairs, and what is left of them alone again.
class ShopOffersView : public RegularView {
 public:
  static constexpr float Gap = 25;
  static ShopOffersView& Create();

  void AddRow(std::span<View* const> offers, float height);

 private:
  float _height = 0;
};

class ShopOffersViewController : public ViewControllerImplementation<ShopOffersView> {
 public:
  using Offers = metagame::MetagamePlayerShopCache::ShownOffers;

  // Those of a chain lead to its popup.
  ShopOffersViewController(const ShopRef& shop, Offers offers,
                           std::shared_ptr<metagame::RollingOffer> chain = nullptr);
  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  struct Shown {
    std::shared_ptr<const metagame::Offer> Offer;
    std::shared_ptr<OfferViewController> Screen;
    std::shared_ptr<OfferDetails> Details;
    std::shared_ptr<OfferPurchaseHandler> Purchase;
  };
  void Add(std::span<const std::shared_ptr<const metagame::Offer>> row);
  Shown Make(std::shared_ptr<const metagame::Offer> offer, bool isAlone);
  void OnClicked(size_t index);

  const ShopRef _shop;
  const std::shared_ptr<metagame::RollingOffer> _chain;
  std::vector<Shown> _offers;
};

}  // namespace ui
