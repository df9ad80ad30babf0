#include "ui/screens/gacha/buy_tickets.h"

#include "analytics/rudara_analytics.h"
#include "engine/ui/layout.h"
#include "metagame/shop/metagame_shop_client.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/gacha/gacha_cache.h"
#include "ui/screens/gacha/prize_card.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/purchase_animations.h"

namespace ui {

// The fewest tickets first.
static std::vector<GachaTicketPack> PacksOf(const Services& services) {
  const std::string kind = GachaOf(services)->TokenKind();
  std::vector<GachaTicketPack> packs;
  for (const auto& pack : services->Caches->PlayerShopCache->TicketsPacksByKind(kind))
    packs.push_back({pack, pack->Reward.Tickets.at(kind), 0});
  std::ranges::stable_sort(packs, {}, &GachaTicketPack::Tickets);
  for (size_t i = 0; i < packs.size(); ++i) packs[i].Picture = static_cast<int32_t>(i);
  return packs;
}

bool AreAcademyTicketsSold(const Services& services) {
  const metagame::MetagameGachaCache& gacha = *GachaOf(services);
  return gacha.IsTicketPurchaseAvailable() && gacha.IsTicketPopupEnabled() &&
         !services->Caches->PlayerShopCache->TicketsPacksByKind(gacha.TokenKind()).empty();
}

void GachaBuyTicketCardView::SetupCell(GachaTicketPack pack, bool disabled) {
  Picture().sprite = TicketSprite(pack.Picture);
  Name().SetText("+" + std::to_string(pack.Tickets));
  Price().SetupBuyInfo(BuyButtonView::CurrencyType::Hard, pack.Pack->BuyInfo.HardCurrency);
  ShopCardsGridViewCell::SetupCell(std::move(pack), disabled);
}

GachaBuyTicketsPopupView& GachaBuyTicketsPopupView::Create() {
  auto& view = PopupView::Create<GachaBuyTicketsPopupView>("GachaBuyTicketsPopupView", "gacha_academy");
  view.AddText("gacha_buy_tickets_description");
  Image& owned = theme::CreateLabel(view.Panel(), "ticket", "");
  view._ticketNumberText = &theme::CaptionOf(owned);
  view._flyingCards = &ShopBuyConsumableAnimationManager::Create(*view._ticketNumberText);
  RectTransform& packs = RectTransform::Create("Packs", &view.Panel());
  packs.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  packs.FitContent(true, true);
  view._ticketCardHolder = &packs;
  return view;
}

void GachaBuyTicketsPopupView::UpdateTicketsInfo(int32_t howManyTickets) {
  _ticketNumberText->SetText("x" + std::to_string(howManyTickets));
  _flyingCards->Setup(howManyTickets);
}

void GachaBuyTicketsPopupView::SetupPacks(const std::vector<GachaTicketPack>& packs) {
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
  for (const auto& card : _ticketCardList) card->SetDisabled(!enable);
}

void GachaBuyTicketsPopupView::PlayBuySucceedAnim(int32_t tickets, core::Vector2 origin) {
  const ShopConsumableCellInfo card{.CardIcon = core::Make<assets::AssetPromise<Sprite>>(TicketSprite(0)),
                                    .CardBackground = {}};
  _flyingCards->CardsBuyStart(tickets, 0.5f, card, origin);
}

GachaBuyTicketsPopupViewController::GachaBuyTicketsPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(GachaBuyTicketsPopupView::Create()),
      _services(services),
      _wallet(std::move(wallet)) {
  TView().UpdateTicketsInfo(GetGachaTicketAmount());
  TView().SetupPacks(PacksOf(services));
  TView().BuyClicked.Add<&GachaBuyTicketsPopupViewController::OnBuyTicketOffer>(this);
}

int32_t GachaBuyTicketsPopupViewController::GetGachaTicketAmount() const {
  return _services->Caches->PlayerTokensCache->GetAmountOf(GachaOf(_services)->TokenKind());
}

void GachaBuyTicketsPopupViewController::Present() {
  _wallet->AddStaticOnView(TView());
  PopupViewController::Present();
  if (const auto& gacha = GachaOf(_services)->GachaInstance())
    _services->Analytics->GachaTicketsBundlePopUpSeenEvent(*gacha);
}

core::Task<> GachaBuyTicketsPopupViewController::Buy(GachaTicketPack pack, core::Vector2 origin) {
  const auto say = [services = _services](std::string_view key) {
    services->Wireframe->ShowMessage(Localizer::Localize(key).Text);
  };
  if (!AreAcademyTicketsSold(_services)) {
    Close();
    co_return say("unavailable_error");
  }
  TView().ToggleCardsInteractable(false);
  const std::string kind = GachaOf(_services)->TokenKind();
  const GemsPromotion promotion{.Location = kind};
  const std::function<core::Task<>()> request = [this, pack, origin] {
    const auto buying = CreateShopClient(_services)->BuyHardCurrencyTicketPackWithId(pack.Pack->Id);
    TView().PlayBuySucceedAnim(GetGachaTicketAmount(), origin);  // nobody waits for the answer
    return buying;
  };
  try {
    const core::Task<bool> buying =
        BuyWithGems(this, _services, pack.Pack->BuyInfo.HardCurrency, promotion, _wallet, request);
    const bool hasBought = co_await buying;
    if (hasBought) {
      const core::Task<> refreshing = CreateShopClient(_services)->RefreshShop();
      co_await refreshing;
    }
  } catch (const net::MetagameClientResponseException&) {
    Close();
    co_return say("popup_iap_error_description");
  }
  const auto packs = PacksOf(_services);
  if (packs.empty()) co_return Close();
  TView().ToggleCardsInteractable(true);
}

std::shared_ptr<GachaBuyTicketsPopupViewController> CreateGachaBuyTicketsPopupViewController(
    const Services& services) {
  const auto wallet = CreateWalletViewController(services);
  const auto popup = core::Make<GachaBuyTicketsPopupViewController>(services, wallet);
  popup->AttachViewController(wallet, RelativeViewPlacement::Above);
  return popup;
}

}  // namespace ui
