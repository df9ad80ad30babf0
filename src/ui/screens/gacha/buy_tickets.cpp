/*
 * Sells packs of tickets for gems in a popup that a TicketSales record describes. The controller
 * reads the packs and the number of tickets owned from the player's caches and passes them to the
 * view, whose cards send a tap back through BuyClicked. A purchase first checks that the pack is
 * still on sale, then locks the cards and hands its request to the gem payment, which starts the
 * flying tickets along with it. After a success the shop is refreshed, and the popup either
 * unlocks its cards or closes because nothing is left to sell.
 */
#include "ui/screens/gacha/buy_tickets.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/ui/layout.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/gacha/gacha_cache.h"
#include "ui/screens/gacha/prize_card.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/purchase_animations.h"

namespace ui {

// The fields are filled in order, so of the two equal strings the first is the kind of the tickets
// and the second the key of the title.
constinit const TicketSales AcademyTickets{"gacha_academy",
                                           "gacha_academy",
                                           "gacha_buy_tickets_description",
                                           "",
                                           [](const Services& services) {
                                             return GachaOf(services)->IsTicketPurchaseAvailable() &&
                                                    GachaOf(services)->IsTicketPopupEnabled();
                                           },
                                           [](const Services& services) {
                                             // Without an instance of the event there is nothing
                                             // to report, so the popup opens without an analytics
                                             // event.
                                             if (const auto& gacha = GachaOf(services)->GachaInstance())
                                               services->Analytics->GachaTicketsBundlePopUpSeenEvent(*gacha);
                                           },
                                           "rays"};

// Returns the packs, the smallest first.
static std::vector<GachaTicketPack> PacksOf(const Services& services, const TicketSales& sales) {
  const std::string kind(sales.Kind);
  std::vector<GachaTicketPack> packs;
  // The lookup with at() relies on each of these packs rewarding tickets of the kind it is listed
  // under.
  for (const auto& pack : services->Caches->PlayerShopCache->TicketsPacksByKind(kind))
    packs.push_back({pack, pack->Reward.Tickets.at(kind), nullptr});
  // Sorting has to come before the pictures are given out, because they follow the rank. The
  // stable sort keeps the shop's order among packs of equal size, so equal packs don't swap places
  // when the list is built again.
  std::ranges::stable_sort(packs, {}, &GachaTicketPack::Tickets);
  // The picture shows the rank of a pack, not its number of tickets: packs of 5, 20 and 50 get
  // indexes 0, 1 and 2. A fourth pack gets the single ticket again, because TicketSprite falls
  // back to it.
  for (int32_t i = 0; GachaTicketPack & pack : packs) pack.Picture = TicketSprite(i++, sales.Color);
  return packs;
}

// An open sale is not enough: without a pack of this kind in the cached shop the popup would be
// empty. Buy asks this again, because the answer can change while the popup is open.
bool AreTicketsOnSale(const Services& services, const TicketSales& sales) {
  return sales.AreOpen(services) &&
         !services->Caches->PlayerShopCache->TicketsPacksByKind(sales.Kind).empty();
}

core::Task<> LoadUncountedTickets(const Services& services) {
  // With the flag on, callers get a task that has already completed, so they can await or forget
  // it without a branch of their own.
  return services->Configuration->RemoteConfiguration().TicketsRefactorConfiguration.TokensEnable
             ? core::Task<>::Completed()
             : services->Caches->PlayerTokensCache->UpdateData();
}

// Disables the card as a button, because players may touch its picture just to look. Only the price button
// buys.
void GachaBuyTicketCardView::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  GetObject().Get<AnimatedButton>()->SetEnabled(false);
}

void GachaBuyTicketCardView::SetupCell(GachaTicketPack pack, bool disabled) {
  Picture().sprite = pack.Picture;
  Name().SetText("+" + std::to_string(pack.Tickets));
  Price().SetupBuyInfo(BuyButtonView::CurrencyType::Hard, pack.Pack->BuyInfo.HardCurrency);
  // The pack is moved away last, because the lines above still read it.
  ShopCardsGridViewCell::SetupCell(std::move(pack), disabled);
}

GachaBuyTicketsPopupView& GachaBuyTicketsPopupView::Create(const TicketSales& sales) {
  auto& view = PopupView::Create<GachaBuyTicketsPopupView>("GachaBuyTicketsPopupView", sales.TitleKey);
  view._ticket = TicketSprite(0, sales.Color);
  if (!sales.Background.empty()) {
    Image& ground =
        theme::CreatePanel(view.Panel(), {}, Surface({theme::Rgb(0xE9DCFF), theme::Rgb(0xB692FF)}));
    ground.surface.Round(0, 44);
    // The ground is mere decoration, so it lets touches pass.
    ground.takesTouches = false;
    SizeHints apart;
    // The ground is kept out of the panel's layout, since Fill gives it its place, below the
    // header and 8 from the other edges.
    apart.ignored = true;
    ground.GetRect().SetHints(apart);
    ground.GetRect().Fill(8, 8, 8, PopupView::HeaderHeight);
    Image& picture = theme::CreateIcon(ground, sales.Background);
    picture.GetRect().Fill();
    picture.color.a = 0.5f;
  }
  view.AddText(sales.DescriptionKey);
  Image& owned = theme::CreateLabel(view.Panel(), std::string(sales.Color) + "ticket", "");
  view._ticketNumberText = &theme::CaptionOf(owned);
  // The animation is created on the number's text, so that text has to exist first.
  view._flyingCards = &ShopBuyConsumableAnimationManager::Create(*view._ticketNumberText);
  RectTransform& packs = RectTransform::Create("Packs", &view.Panel());
  packs.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  packs.FitContent(true, true);
  view._ticketCardHolder = &packs;
  return view;
}

// The text and the animation get the same number, so that they agree before a purchase starts.
void GachaBuyTicketsPopupView::UpdateTicketsInfo(int32_t howManyTickets) {
  _ticketNumberText->SetText("x" + std::to_string(howManyTickets));
  _flyingCards->Setup(howManyTickets);
}

void GachaBuyTicketsPopupView::SetupPacks(const std::vector<GachaTicketPack>& packs) {
  // The exchange empties the member before the cards are destroyed, so the list never refers to
  // dead cards. This lets the controller call SetupPacks again when the stock has changed.
  for (const auto& card : std::exchange(_ticketCardList, {})) card->GetObject().Destroy();
  for (const GachaTicketPack& pack : packs) {
    GachaBuyTicketCardView& card = GachaBuyTicketCardView::Create(*_ticketCardHolder);
    theme::RectOf(card).SetHints({.preferred = ShopGoodsView::Size});
    card.SetupCell(pack, false);
    card.SetupCallback(
        [this](const GachaTicketPack& chosen, core::Vector2 place) { BuyClicked(chosen, place); });
    _ticketCardList.push_back(&card);
  }
}

void GachaBuyTicketsPopupView::ToggleCardsInteractable(bool enable) {
  // A lock holds for the present cards only, because SetupPacks creates its new cards enabled.
  for (const auto& card : _ticketCardList) card->SetDisabled(!enable);
}

void GachaBuyTicketsPopupView::PlayBuySucceedAnim(int32_t tickets, int32_t bought, core::Vector2 origin) {
  // The sprite is already loaded; the promise only wraps it in the form that the shared animation
  // takes.
  const ShopConsumableCellInfo card{.Quantity = bought,
                                    .CardIcon = core::Make<assets::AssetPromise<Sprite>>(_ticket),
                                    .CardBackground = {}};
  _flyingCards->CardsBuyStart(tickets, 0.5f, card, origin);
}

// The sale is kept by reference, so it must outlive the popup, as the constant AcademyTickets
// does.
GachaBuyTicketsPopupViewController::GachaBuyTicketsPopupViewController(
    const Services& services, const TicketSales& sales, std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(GachaBuyTicketsPopupView::Create(sales)),
      _services(services),
      _sales(sales),
      _wallet(std::move(wallet)) {
  TView().UpdateTicketsInfo(GetTicketAmount());
  TView().SetupPacks(PacksOf(services, sales));
  TView().BuyClicked.Add<&GachaBuyTicketsPopupViewController::OnBuyTicketOffer>(this);
}

int32_t GachaBuyTicketsPopupViewController::GetTicketAmount() const {
  return _services->Caches->PlayerTokensCache->GetAmountOf(_sales.Kind);
}

void GachaBuyTicketsPopupViewController::Present() {
  _wallet->AddStaticOnView(TView());
  PopupViewController::Present();
  // The popup is reported each time it is presented, not once per controller.
  if (_sales.ReportSeen) _sales.ReportSeen(_services);
}

// The pack and the origin are taken by value, because this coroutine goes on after the event that
// passed them by reference has returned.
core::Task<> GachaBuyTicketsPopupViewController::Buy(GachaTicketPack pack, core::Vector2 origin) {
  // The toasts below follow Close(), so they use a copy that doesn't depend on the controller's
  // members.
  const Services services = _services;
  if (!AreTicketsOnSale(_services, _sales)) {
    Close();
    co_return ShowToast(services, "unavailable_error");
  }
  // The chosen pack may have left the stock since its card was made. The cards are then built anew
  // from the current packs, and nothing is spent.
  if (!_services->Caches->PlayerShopCache->Stock().Tickets.contains(pack.Pack->Id))
    co_return TView().SetupPacks(PacksOf(_services, _sales));
  // The cards stay locked until the shop has been refreshed, so a second purchase can't start from
  // outdated packs.
  TView().ToggleCardsInteractable(false);
  const GemsPromotion promotion{.IsForWholePrice = true, .Location = _sales.Kind};
  const std::function<core::Task<>()> request = [this, pack, origin] {
    // The total is reckoned before the request is sent, so that the new pack isn't counted twice:
    // 4 owned and 10 bought give 14.
    const int32_t tickets = GetTicketAmount() + pack.Tickets;
    const auto buying = CreateShopClient(_services)->BuyHardCurrencyTicketPackWithId(pack.Pack->Id);
    TView().PlayBuySucceedAnim(tickets, pack.Tickets, origin);  // before the back end has answered
    return buying;
  };
  const core::Task<bool> buying =
      BuyWithGems(this, _services, pack.Pack->BuyInfo.HardCurrency, promotion, _wallet, request);
  // Waits only for the end of the task, so that a failure can be told apart below and answered
  // with a toast.
  co_await buying.Ended();
  if (buying.HasFailed()) {
    Close();
    co_return ShowToast(services, "popup_iap_error_description");
  }
  // A task can also succeed with false, or end without success or failure. Then nothing is
  // reloaded and the cards are merely unlocked.
  if (buying.HasSucceeded() && buying.Get()) {
    // The tickets load alongside the shop's refresh, and the popup doesn't wait for them.
    LoadUncountedTickets(services).Forget();
    const core::Task<> refreshing = CreateShopClient(_services)->RefreshShop();
    co_await refreshing;
  }
  const auto packs = PacksOf(_services, _sales);
  if (packs.empty()) co_return Close();
  TView().ToggleCardsInteractable(true);
}

std::shared_ptr<GachaBuyTicketsPopupViewController> CreateGachaBuyTicketsPopupViewController(
    const Services& services, const TicketSales& sales) {
  // One wallet serves two purposes: the popup holds it to show it on its view and to pay, and it
  // is also attached as a controller above the popup.
  const auto wallet = CreateWalletViewController(services);
  const auto popup = core::Make<GachaBuyTicketsPopupViewController>(services, sales, wallet);
  popup->AttachViewController(wallet, RelativeViewPlacement::Above);
  return popup;
}

}  // namespace ui
