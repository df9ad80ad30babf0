#pragma once

#include "engine/core/task.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/framework/client_services.h"
#include "ui/kit/double_tap_guard.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/shop/cards_grid_cell.h"

namespace ui {

class IWalletViewController;
class PurchaseLoadingModal;
class ShopBuyConsumableAnimationManager;

// An event that takes tickets, and sells them for gems.
struct TicketSales {
  std::string_view Kind, TitleKey, DescriptionKey;
  std::string_view Color;                     // of the tickets, as a prefix of their icons' names: "orange_"
  bool (*AreOpen)(const Services& services);  // true while tickets are sold
  void (*ReportSeen)(const Services& services);  // null: not reported
  std::string_view Background = "";              // the picture behind the tickets' popup
};
extern const TicketSales AcademyTickets;

struct GachaTicketPack {
  metagame::MetagamePlayerShopCache::Pack Pack;
  int32_t Tickets = 0;
  std::shared_ptr<Sprite> Picture;
};

class GachaBuyTicketCardView : public ShopCardsGridViewCell<GachaTicketPack> {
 public:
  CLONEABLE(GachaBuyTicketCardView)
  static GachaBuyTicketCardView& Create(theme::Parent parent) {
    return CreateCell<GachaBuyTicketCardView>(parent, "TicketPack", theme::Tone::Epic);
  }

  void SetupCell(GachaTicketPack pack, bool disabled) override;

 protected:
  void Build(const theme::GoodsFrame& goods) override;
};

class GachaBuyTicketsPopupView : public PopupView {
 public:
  static GachaBuyTicketsPopupView& Create(const TicketSales& sales);

  core::Event<const GachaTicketPack&, core::Vector2> BuyClicked;  // with the place of the touch

  void UpdateTicketsInfo(int32_t howManyTickets);
  void SetupPacks(const std::vector<GachaTicketPack>& packs);
  void ToggleCardsInteractable(bool enable);
  // `tickets` is the new number owned, of which `bought` are new.
  void PlayBuySucceedAnim(int32_t tickets, int32_t bought, core::Vector2 origin);

 private:
  std::shared_ptr<Sprite> _ticket;
  core::Ref<Text> _ticketNumberText;
  core::Ref<RectTransform> _ticketCardHolder;
  core::Ref<ShopBuyConsumableAnimationManager> _flyingCards;
  std::vector<core::Ref<GachaBuyTicketCardView>> _ticketCardList;
};

class GachaBuyTicketsPopupViewController : public PopupViewController<GachaBuyTicketsPopupView> {
 public:
  GachaBuyTicketsPopupViewController(const Services& services, const TicketSales& sales,
                                     std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;

 private:
  void OnBuyTicketOffer(const GachaTicketPack& pack, core::Vector2 origin) {
    if (_taps.Count()) Buy(pack, origin).Forget();
  }
  core::Task<> Buy(GachaTicketPack pack, core::Vector2 origin);
  int32_t GetTicketAmount() const;

  const Services _services;
  const TicketSales& _sales;
  const std::shared_ptr<IWalletViewController> _wallet;
  DoubleTapGuard _taps;  // the back end may answer between the two taps of a double tap
};

bool AreTicketsOnSale(const Services& services, const TicketSales& sales);
// Loads the player's tickets if operators have switched off that logins and purchases update them.
core::Task<> LoadUncountedTickets(const Services& services);
std::shared_ptr<GachaBuyTicketsPopupViewController> CreateGachaBuyTicketsPopupViewController(
    const Services& services, const TicketSales& sales);

}  // namespace ui
