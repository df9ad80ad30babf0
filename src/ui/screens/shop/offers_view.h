#pragma once

#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/shop_section.h"

namespace ui {

class OfferDetails;
class OfferPurchaseHandler;
class OfferViewController;

// Offers in rows. The first offer has a row of its own, the others come in pairs. If one is left over, it
// also has its own row.
class ShopOffersView : public RegularView {
 public:
  static constexpr float Gap = 25;
  static ShopOffersView& Create();

  void AddRow(std::span<View* const> offers, float height);
  void SetDark(bool isDark);     // sets the background
  void Clear() { _height = 0; }  // call before adding other offers, which then begin at the top

 private:
  core::Ref<Image> _ground;
  float _height = 0;
};

class ShopOffersViewController : public ShopSectionViewController<ShopOffersView> {
 public:
  using Offers = metagame::MetagamePlayerShopCache::ShownOffers;

  // `find` returns the current offers each time it is called. Offers of a chain lead to the chain's popup.
  ShopOffersViewController(const ShopRef& shop, std::function<Offers()> find, std::string chainId = {});
  void UpdateCells() override;
  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  struct Shown {
    std::shared_ptr<const metagame::Offer> Offer;
    std::shared_ptr<const metagame::PurchasePackData> Pack;  // to notice when the offer's pack changes
    std::shared_ptr<OfferViewController> Screen;
    std::shared_ptr<OfferDetails> Details;
    std::shared_ptr<OfferPurchaseHandler> Purchase;
    core::Connection Bought, Clicked;  // a purchase may outlive its card
  };
  void Add(std::span<const std::shared_ptr<const metagame::Offer>> row);
  Shown Make(std::shared_ptr<const metagame::Offer> offer, bool isAlone);
  void OnClicked(size_t index);

  const ShopRef _shop;
  const std::function<Offers()> _find;
  const std::string _chainId;
  std::vector<Shown> _offers;
  bool _isPresented = false;
};

}  // namespace ui
