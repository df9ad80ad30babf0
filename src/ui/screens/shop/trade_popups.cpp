/*
 * Builds the popups around a trade: one announces it, one explains the rules and may sell the next
 * trade, and one asks for confirmation. Each view only lays out its content and raises events,
 * while its controller listens, reports to the analytics and decides whether to close. Where a
 * choice leads on to another step, the controller first closes the popup and raises its own event
 * afterwards. IsLeaving guards these paths, so that a tap during closing isn't reported or handled
 * twice.
 */
#include "ui/screens/shop/trade_popups.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "metagame/model/items/metagame_maxed_card_trade_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/consumables/wildcard_popups.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/trade_kind.h"
#include "ui/screens/shop/trade_view.h"

namespace ui {

using metagame::ItemConfig;
using metagame::ItemRarity;

// The mask cuts the glow, which is 480 high, down to the panel's height of 300.
static void AddPicture(const PopupView& popup, const TradeKind& kind) {
  Image& panel = theme::CreatePanel(popup.Panel(), {560, 300}, theme::CardSurface(theme::Tone::Teal));
  panel.GetObject().Add<RectMask>();
  theme::Place(theme::CreateIcon(panel, "glow"), {}, {480, 480});
  CreateTradePicture(panel, kind).SetLocalScale(core::Vector3::One * 1.15f);
}

// A trade is available

CardTradeAvailablePopupView& CardTradeAvailablePopupView::Create(const TradeKind& kind) {
  auto& view =
      PopupView::Create<CardTradeAvailablePopupView>("CardTradeAvailablePopupView", kind.AvailableTitleKey);
  AddPicture(view, kind);
  view.AddText(kind.AvailableDescriptionKey);
  view.AddButton("GoToStore", "card_trade_go_to_shop", view.GoToStoreClicked, theme::ButtonStyle::Green);
  return view;
}

// The kind is kept as a reference and must outlive the controller, as the constants of TradeKind
// do.
CardTradeAvailablePopupViewController::CardTradeAvailablePopupViewController(const Services& services,
                                                                             const TradeKind& kind)
    : PopupViewController(CardTradeAvailablePopupView::Create(kind)), _services(services), _kind(kind) {
  TView().GoToStoreClicked.Add<&CardTradeAvailablePopupViewController::GoToStore>(this);
}

void CardTradeAvailablePopupViewController::Present() {
  PopupViewController::Present();
  (*_services->Analytics.*_kind.AvailableSeen)();
}

void CardTradeAvailablePopupViewController::Back() {
  // Going to the store also closes the popup, so a step back during that time must not count as
  // dismissing it.
  if (!IsLeaving()) (*_services->Analytics.*_kind.AvailableClosed)();
  Close();
}

void CardTradeAvailablePopupViewController::GoToStore() {
  if (IsLeaving()) return;
  (*_services->Analytics.*_kind.AvailableGoToStoreClicked)();
  // The callback runs when the popup has closed. The controller may be gone by then, so it is held
  // through a Ref and checked first.
  Close([self = core::Ref<CardTradeAvailablePopupViewController>(this)] {
    if (self) self->GoesToStore();
  });
}

// The rules

static int32_t QuantityOf(const std::vector<metagame::MaxedCardTradeOptionConfig>& options,
                          ItemRarity rarity) {
  // A rarity that the configuration doesn't list counts as 0, and the text then shows that 0.
  const auto found = std::ranges::find(options, rarity, &metagame::MaxedCardTradeOptionConfig::Rarity);
  return found == options.end() ? 0 : found->Quantity;
}

// Fills the numbers into the description. Their order is fixed by the placeholders of the
// translated texts, so it can't change without them. Times are configured in seconds and shown in
// hours: 14400 becomes 4.
static LocalizedString RulesOf(const Services& services, const TradeKind& kind) {
  constexpr int32_t hour = 3600;
  // Compares addresses, not contents; a copy of Strings would be taken for cards.
  if (&kind == &TradeKind::Strings) {
    const auto& strings = services->Configuration->RemoteConfiguration().StringTradeConfiguration;
    return Localizer::Localize(kind.InfoDescriptionKey,
                               {strings.LoseQuantity, strings.ExceedingQuantity, strings.ReceiveQuantity,
                                strings.RefreshTimeInt() / hour, strings.PremiumRefreshTimeInt() / hour});
  }
  using enum ItemRarity;
  const metagame::MetagameMaxedCardTradeConfig& cards = *services->Configs->MaxedCardTradeConfig;
  // Both lists have a quantity for each rarity. The text names four rarities to give but three to
  // take, without UNIQUE.
  const auto &given = cards.MinExceedingQuantity, &taken = cards.TradeOptions;
  return Localizer::Localize(
      kind.InfoDescriptionKey,
      {QuantityOf(given, COMMON), QuantityOf(given, RARE), QuantityOf(given, EPIC), QuantityOf(given, UNIQUE),
       QuantityOf(taken, COMMON), QuantityOf(taken, RARE), QuantityOf(taken, EPIC), cards.RefreshTime / hour,
       cards.PremiumRefreshTime / hour});
}

// Without a price, the popup ends with a button that confirms it has been read. With one, a line
// of text and a buy button take its place. Either button raises ButtonClicked, so the controller
// needs the same price to know which of them was there.
CardTradeInfoPopupView& CardTradeInfoPopupView::Create(const Services& services, const TradeKind& kind,
                                                       std::optional<int32_t> price) {
  auto& view = PopupView::Create<CardTradeInfoPopupView>("CardTradeInfoPopupView", kind.InfoTitleKey);
  AddPicture(view, kind);
  // The text is added empty and localized afterwards, because the rules carry numbers and not just
  // a key.
  Localizer::ApplyLocalization(&view.AddText(""), RulesOf(services, kind));
  if (!price) {
    view.AddButton("GotIt", "button_got_it", view.ButtonClicked);
    return view;
  }
  view.AddText("card_trade_buy_next", theme::Strong(theme::Ink, 46).Wrapped());
  auto& buy = BuyButtonView::Create(view.Panel());
  buy.SetupBuyInfo(BuyButtonView::CurrencyType::Hard, *price);
  buy.Clicked.Add<&CardTradeInfoPopupView::ButtonClicked>(&view);
  return view;
}

CardTradeInfoPopupViewController::CardTradeInfoPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, const TradeKind& kind,
    std::optional<int32_t> price)
    : PopupViewController(CardTradeInfoPopupView::Create(services, kind, price)),
      _services(services),
      _wallet(std::move(wallet)),
      _kind(kind),
      _price(price) {
  TView().ButtonClicked.Add<&CardTradeInfoPopupViewController::OnButton>(this);
}

void CardTradeInfoPopupViewController::Present() {
  // The wallet is used only when something is for sale; without a price it isn't touched.
  if (_price) _wallet->AddOnView(TView());
  PopupViewController::Present();
  (*_services->Analytics.*(_price ? _kind.RefreshSeen : _kind.InfoSeen))();
}

void CardTradeInfoPopupViewController::OnButton() {
  if (IsLeaving()) return;
  // With a price the popup doesn't close here. The listener handles the purchase, and another tap
  // raises the event again.
  if (_price) return RefreshClicked();
  Close();
}

// Confirmation

static void CreateGivenCard(theme::Parent parent, const Services& services, const TradeOffer& offer) {
  // The item is looked up even if wildcards are given, since its rarity colours the glow.
  const ItemConfig& item = services->Configs->ItemsConfig->GetItemConfig(offer.ItemId);
  const ItemRarity rarity = item.MetagameInfo.Rarity;
  constexpr core::Vector2 size{314, 420}, at{-236, 56};
  // Cards of the rarity UNIQUE get no glow.
  if (rarity != ItemRarity::UNIQUE)
    theme::Place(theme::CreateIcon(parent, "glow"), at, {540, 540}).color = RarityTone(rarity).light;
  // Wildcards come first: if there is a booster id, the item itself isn't drawn. Otherwise strings
  // and cards each get their own kind of view.
  if (!offer.WildcardBoosterId.empty()) {
    const std::string& id = offer.WildcardBoosterId;
    theme::Place(ConsumableCardView::Create(parent, size), at, size)
        .Setup(ConsumableCardKind::Booster, {.Id = id,
                                             .Sprite = services->ItemAssets->GetBoosterSprite(id, false),
                                             .Name = services->ItemAssets->GetItemName(id),
                                             .Background = &WildcardKind::Of(id).Tone,
                                             .ShowQuantity = false});
  } else if (item.IsString()) {
    ConsumableCardInfo card = PlayerString(services, offer.ItemId);
    // The info describes the player's own string, so its marks for equipped and new are cleared
    // for this picture.
    card.IsEquipped = card.IsNew = false;
    theme::Place(ConsumableCardView::Create(parent, size), at, size)
        .Setup(ConsumableCardKind::DeckInternal, std::move(card));
  } else {
    ItemCardInfo card = PlayerCard(services, offer.ItemId);
    card.IsEquipped = card.IsNew = false;
    theme::Place(ItemCardView::Create(parent, size), at, size)
        .Setup(ItemCardKind::DeckInternal, std::move(card));
  }
}

CardTradeOpenConfirmationPopupView& CardTradeOpenConfirmationPopupView::Create(const Services& services,
                                                                               const TradeOffer& offer) {
  const bool isString = services->Configs->ItemsConfig->GetItemConfig(offer.ItemId).IsString();
  const bool withWildcards = !offer.WildcardBoosterId.empty();
  // Strings have one title. Cards have two, depending on whether wildcards are given in their
  // place; the description is chosen the same way.
  const char* const title = isString        ? "string_trade_shop_title"
                            : withWildcards ? "maxed_trade_open_confirmation_popup_wildcards_title"
                                            : "maxed_trade_open_confirmation_popup_title";
  const char* const description = isString ? "string_trade_shop_description"
                                  : withWildcards
                                      ? "maxed_trade_open_confirmation_popup_wildcards_description"
                                      : "maxed_trade_open_confirmation_popup_description";
  auto& view =
      PopupView::Create<CardTradeOpenConfirmationPopupView>("CardTradeOpenConfirmationPopupView", title);
  view.AddText(description);

  RectTransform& cards = RectTransform::Create("Cards", &view.Panel());
  cards.SetSize({873, 560});
  CreateGivenCard(cards, services, offer);
  Image& quantity = theme::Place(theme::CreatePill(cards, "x" + core::FormatNumber(offer.Quantity, "N0")),
                                 {-236, -218}, {200, 80});
  quantity.GetObject().name = "Quantity";
  theme::Place(theme::CreateIcon(cards, "next"), {4, 56}, {110, 110}).color = theme::SoftInk;
  // Three face-down cards stand for the unknown reward. Angle 10 puts a card at {200, 46}, 0 at
  // {250, 56} and -10 at {300, 46}, so the outer two sit 10 lower and lean apart.
  constexpr float fan[] = {10, 0, -10};
  for (const float angle : fan) {
    Image& card = theme::Place(theme::CreatePanel(cards, {}, theme::CardSurface(theme::Tone::Epic)),
                               {250 - 5 * angle, 56 - std::abs(angle)}, {250, 336});
    card.GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, angle}));
    theme::Place(theme::CreateIcon(card, "question"), {}, {150, 150});
  }
  // Only strings have the info button, so InfoClicked is never raised for cards.
  if (isString) {
    auto& info = theme::Place(theme::CreateIconButton<AnimatedButton>(cards, "info"), {-90, 244}, {96, 96});
    info.GetObject().name = "Info";
    info.Clicked.Add<&CardTradeOpenConfirmationPopupView::InfoClicked>(&view);
  }
  view.AddButton("Trade", "string_trade_shop_button", view.TradeClicked, theme::ButtonStyle::Green);
  return view;
}

// The base class is initialized first, so the view reads the offer before it is moved into _offer.
CardTradeOpenConfirmationPopupViewController::CardTradeOpenConfirmationPopupViewController(
    const Services& services, TradeOffer offer)
    : PopupViewController(CardTradeOpenConfirmationPopupView::Create(services, offer)),
      _services(services),
      _offer(std::move(offer)) {
  TView().TradeClicked.Add<&CardTradeOpenConfirmationPopupViewController::OnTrade>(this);
  TView().InfoClicked.Add<&CardTradeOpenConfirmationPopupViewController::OpenDetails>(this);
}

// This popup has no TradeKind, so strings and cards are reported through the same calls.
void CardTradeOpenConfirmationPopupViewController::Present() {
  PopupViewController::Present();
  _services->Analytics->MaxedCardTradeOpenConfirmationPopupSeen();
}

void CardTradeOpenConfirmationPopupViewController::Decline() {
  // After a tap on the trade button the popup is already leaving, and that must not be reported as
  // a refusal as well.
  if (!IsLeaving()) _services->Analytics->MaxedCardTradeOpenConfirmationPopupClosed();
  Close();
}

void CardTradeOpenConfirmationPopupViewController::OnTrade() {
  if (IsLeaving()) return;
  _services->Analytics->MaxedCardTradeOpenConfirmationPopupTradeClicked();
  // Accepted waits until the popup has closed, and is skipped if the controller no longer exists.
  Close([self = core::Ref<CardTradeOpenConfirmationPopupViewController>(this)] {
    if (self) self->Accepted();
  });
}

void CardTradeOpenConfirmationPopupViewController::OpenDetails() {
  PresentViewController(CreateConsumableSimpleInfoViewController(_services, _offer.ItemId));
}

}  // namespace ui
