/*
 * Offers up to three packs of gems to a player who lacks some, below a randomly chosen character.
 * The factory at the end picks the packs, builds a view with one card for each, and gives the same
 * packs to the controller. A tapped card passes its pack id to Buy, which starts a purchase;
 * success and failure both close the popup. The outcome is stored until Destroy, which raises
 * Answered once with the reward, or with nothing.
 */
#include "ui/screens/offers/gems_promotion_popup.h"

#include "analytics/rudara_analytics.h"
#include "assets/characters/look.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/core/shared_random.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/cards/reward_cards.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"

namespace ui {

namespace {

constexpr core::Vector2 kCharacter{960, 620};
// Neighbouring cards are 290 + 16 = 306 apart, so three of them span 902 and fit within the
// character's width of 960. The middle card sits 30 higher than the others.
constexpr float kCardWidth = 290, kCardGap = 16, kRaised = 30;

}  // namespace

// Cells

void GemsPlusPromotionViewCell::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  // SetupCell finds these two rows by name, so the names must match there.
  for (const char* name : {"Bag", "String"}) {
    Image& line = theme::CreatePanel(*this, {}, theme::DarkPanel);
    line.GetObject().name = name;
    // The first letter chooses the band: the bag's row lies at 0.53 to 0.71 of the card's height,
    // the other at 0.33 to 0.51. Each takes 0.18 of the height, about 101 units on a card of 560.
    const bool isFirst = name[0] == 'B';
    line.GetRect().SetAnchors({0, isFirst ? 0.53f : 0.33f}, {1, isFirst ? 0.71f : 0.51f});
    line.GetRect().SetOffsets({14, 0}, {-14, 0});
    theme::Pin(RewardSpriteView::Create(line, 80), {0, 0.5f}, {46, 0}, {80, 80});
    theme::Lettering words = theme::Strong(core::Color::White, 30).Wrapped();
    words.style.leastScale = 0.6f;
    // The text starts 88 units in, just past the icon, which is 80 wide and centred at 46.
    theme::CreateText(line, "", words).GetRect().Fill(88, 2, 6, 2);
  }
}

void GemsPlusPromotionViewCell::SetupCell(ShopGemsPlusInfo info, bool disabled) {
  Picture().sprite = Sprites::Find("gems");
  theme::Pin(Picture(), {0.5f, 0.86f}, {}, {150, 150});
  Name().SetText(core::FormatNumber(info.HardCurrency, "N0") + " <sprite name=\"gem\">");
  Price().SetupBuyInfo({.Sku = info.OfferedSku}, info.cellPrice);
  for (const auto& [name, item] : {std::pair("Bag", &info.Bag), std::pair("String", &info.String)}) {
    core::SceneObject& line = GetTransform().Find(name)->GetObject();
    // A quantity of 0 means that the pack lacks this item, and its row is hidden.
    line.SetActive(item->Quantity > 0);
    // The row may just have been hidden, and a search that skips inactive objects would then find
    // nothing. Hidden rows are filled as well.
    line.GetInChildren<RewardSpriteView>(core::Including::Inactive)->SetRewardSprite(item->Sprite);
    const std::string words = item->Name.Text + "\nx" + std::to_string(item->Quantity);
    Localizer::ApplyLocalization(line.GetInChildren<Text>(core::Including::Inactive), LocalizedString(words));
  }
  // Comes last because it moves the info away, while the loop above still points into it.
  ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
}

// The popup

GemsPromotionView& GemsPromotionView::Create(std::string name, float cardHeight) {
  // The cards overlap the character by design of this sum. The body is 532 higher than a card, and
  // the cards begin 56 above its bottom, so their top edge lies 476 below the body's top for
  // either card height. They cover the lowest 144 of the character's 620; the raised middle card
  // covers 30 more.
  const float height = HeaderHeight + kCharacter.y - 160 + cardHeight + 72;
  auto& view = PopupView::Create<GemsPromotionView>(std::move(name), "gems_promotion_title", height);
  RectTransform& body = RectTransform::Create("Body", &view.Panel());
  body.Fill(0, 0, 0, HeaderHeight);
  body.GetObject().Add<RectMask>();
  Image& ground = theme::CreatePanel(body, {}, Surface({theme::Rgb(0xB58CFF), theme::Rgb(0x5A28CF)}));
  ground.GetRect().SetAnchors({0, 1}, {1, 1});
  ground.GetRect().SetOffsets({8, -kCharacter.y}, {-8, 0});  // within the popup's border
  // The rays are 1500 units wide and high, so they are clipped to the coloured ground.
  ground.GetObject().Add<RectMask>();
  theme::Pin(theme::CreateIcon(ground, "rays"), {0.5f, 0.5f}, {}, {1500, 1500}).color.a = 0.25f;
  RectTransform& character = RectTransform::Create("Character", &body);
  character.SetAnchors({0.5f, 1}, {0.5f, 1});
  character.SetSize(kCharacter);
  // Half the height downwards from the top anchor, which brings the picture's top edge level with
  // the body's.
  character.SetOffset({0, -kCharacter.y / 2});
  view._character = &character;

  // Created after the character, so that the cards are drawn in front of it.
  RectTransform& cells = RectTransform::Create("Cells", &body);
  cells.SetAnchors({0, 0}, {1, 0});
  cells.SetOffsets({0, 56}, {0, 56 + cardHeight});
  view._cells = &cells;
  view._loading = &PurchaseLoadingModal::Create(cells);
  view.SetActiveStateTo(false);  // until it is presented; some of its widgets start when activated
  return view;
}

void GemsPromotionView::SetupCharacter(const assets::Look& look) {
  // Each call creates another picture, so it should be called once for a popup.
  CharacterPicture::Create(*_character, kCharacter, CharacterPicture::Bust).Setup(look, /*forceLookAt=*/true);
}

template <class Cell, class Info>
void GemsPromotionView::Add(Info info) {
  Cell& cell = Cell::Create(*_cells);
  const int32_t place = _count++ - 1;  // −1, 0 or 1, from left to right
  // Successive cards land at -306, 0 and 306. With fewer than three, the places on the right stay
  // empty; a fourth would land at 612, so the callers add three at most.
  theme::Place(cell, {float(place) * (kCardWidth + kCardGap), place == 0 ? kRaised : 0},
               {kCardWidth, _cells->Rect().height});
  cell.SetupCell(std::move(info), false);
  cell.SetupCallback(
      [this](const Info& clicked, core::Vector2 position) { PackClicked(clicked.cellId, position); });
  // The loading modal was created before the cards, so it is moved behind them in the child order
  // after each addition. Otherwise the new card would be drawn over it.
  _loading->GetTransform().SetAsLast();
}

void GemsPromotionView::AddCell(ShopGemsInfo info) { Add<ShopGemsViewCell>(std::move(info)); }
void GemsPromotionView::AddCell(ShopGemsPlusInfo info) { Add<GemsPlusPromotionViewCell>(std::move(info)); }

void GemsPromotionView::SetLoading(bool isLoading) { _loading->SetActive(isLoading); }

// The packs must include each one that has a card in the view, because Buy looks up the tapped id
// among them. The recommended index only selects the amount reported when the popup is shown.
GemsPromotionViewController::GemsPromotionViewController(const Services& services,
                                                         std::shared_ptr<IWalletViewController> wallet,
                                                         GemsPromotionView& view, Packs packs,
                                                         size_t recommended, std::string location)
    : PopupViewController(view),
      _services(services),
      _wallet(std::move(wallet)),
      _packs(std::move(packs)),
      _recommended(recommended),
      _location(std::move(location)) {
  view.PackClicked.Add<&GemsPromotionViewController::Buy>(this);
}

static std::vector<std::string> SkusOf(const GemsPromotionViewController::Packs& packs) {
  std::vector<std::string> skus;
  for (const auto& pack : packs) skus.push_back(pack->BuyInfo.Sku);
  return skus;
}

// Used both for showing a pack and for buying it. The impression id is empty at the first, since
// the report of the impression is what returns it.
static analytics::PurchaseAnalyticsDTO Describe(const Services& services,
                                                const metagame::PurchasePackData& pack,
                                                const std::string& location,
                                                const std::string& impressionId) {
  return analytics::PurchaseAnalyticsDTO::FromPurchasePack(pack, PriceOf(services, pack.BuyInfo), location,
                                                           metagame::ProductKind::GemsPromotion,
                                                           catalog::ImpressionKind::POPUP, impressionId);
}

void GemsPromotionViewController::Present() {
  _wallet->AddOnView(TView());
  // Guards against reporting the same packs again if the popup is presented more than once.
  if (_impressions.empty()) {
    const int32_t gems = _packs.empty() ? 0 : _packs[_recommended]->Reward.HardCurrency;
    _services->Analytics->CurrencyOfferPopUpShow("HardCurrency", gems, _location, SkusOf(_packs));
    for (const auto& pack : _packs) {
      auto shown = Describe(_services, *pack, _location, "");
      // Kept for each pack, so that a later purchase can be tied to the impression that led to it.
      _impressions[pack->Id] = _services->Analytics->ContentImpressionShown(shown);
    }
  }
  PopupViewController::Present();
}

void GemsPromotionViewController::Buy(const std::string& packId, core::Vector2 position) {
  // One popup allows one attempt. The handler is not cleared afterwards, because both outcomes
  // close the popup, and taps during the purchase or the closing are ignored.
  if (_purchase || IsLeaving()) return;
  // The result is used without a test for the end, so the id must belong to one of the packs.
  const auto pack = std::ranges::find(_packs, packId, [](const auto& pack) { return pack->Id; });
  _services->Analytics->CurrencyOfferPopUpClick("HardCurrency", (*pack)->Reward.HardCurrency, _location,
                                                SkusOf(_packs), (*pack)->BuyInfo.Sku);
  _purchase = CreateBasicPurchaseHandler(_services, **pack,
                                         Describe(_services, **pack, _location, _impressions[packId]));
  _purchase->Bind(*this, _wallet, position);
  _purchase->Failed.Add<&GemsPromotionViewController::OnFailed>(this);
  _buying = _purchase->Succeeded.Add([this, position](const BasicPurchaseHandler::Purchase& purchase) {
    // The reward and its place are only stored here. Destroy passes them on when the popup has
    // gone.
    _bought = purchase.Reward;
    _position = position;
    Close();
  });
  // Shown before the request, so that the card area is already covered while the purchase starts.
  TView().SetLoading(true);
  _purchase->RequestPurchase();
}

void GemsPromotionViewController::OnFailed() {
  // Lets the receiver of Answered tell a failed purchase from a popup that was simply closed, as
  // both arrive without a reward.
  _hasFailed = true;
  Close();
}

void GemsPromotionViewController::Destroy() {
  PopupViewController::Destroy();
  // Raised after the base class has finished, so listeners can open something else without this
  // popup in the way. The flag keeps a second call from answering again.
  if (!std::exchange(_hasAnswered, true)) Answered.Raise(_bought, _position);
}

// The packs to offer

static std::shared_ptr<GemsPromotionViewController> CreateGemsPlus(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, int32_t missingGems,
    std::string location) {
  auto packs = services->Caches->PlayerShopCache->SelectGemsPlusPromotionOffers(missingGems);
  if (packs.size() > 3) packs.resize(3);
  // Tested before the view is created, so that no unused view is left behind. The null tells the
  // caller to fall back on the ordinary packs.
  if (packs.empty()) return nullptr;
  auto& view = GemsPromotionView::Create("GemsPlusPromotionView", 560);
  for (const auto& pack : packs) {
    ShopGemsPlusInfo info{.cellId = pack->Id,
                          .OfferedSku = pack->BuyInfo.Sku,
                          .HardCurrency = pack->Reward.HardCurrency,
                          .cellPrice = PriceOf(services, pack->BuyInfo)};
    // An item that is not in the pack keeps the default quantity of 0, by which the cell hides its
    // row.
    if (const auto bag = pack->Reward.ChestReward(); bag.Quantity > 0) {
      const auto assets = services->BagAssets->GetBagAssetsByType(bag.Id);
      info.Bag = {services->BagAssets->GetBagSpritePromise(assets),
                  OfferTextsOf(services).FormatBagPrizeDescription(bag.Id), bag.Quantity};
    }
    if (const auto item = pack->Reward.ItemReward(); item.Quantity > 0)
      info.String = {services->ItemAssets->GetItemSprite(item.Id), services->ItemAssets->GetItemName(item.Id),
                     item.Quantity};
    view.AddCell(std::move(info));
  }
  // Recommends the last pack, for instance index 2 of three. It is computed before the call,
  // because the packs are moved away there.
  const size_t best = packs.size() - 1;
  return core::Make<GemsPromotionViewController>(services, std::move(wallet), view, std::move(packs), best,
                                                 std::move(location));
}

static std::shared_ptr<GemsPromotionViewController> CreateGems(const Services& services,
                                                               std::shared_ptr<IWalletViewController> wallet,
                                                               int32_t missingGems, std::string location) {
  const metagame::ShopStock& stock = services->Caches->PlayerShopCache->Stock();
  // Flattens the packs into a list in the order of their container. The search below relies on
  // that order running from small to large.
  const auto inOrder = [](const metagame::ShopPacks& packs) {
    GemsPromotionViewController::Packs list;
    for (const auto& [id, pack] : packs) list.push_back(pack);
    return list;
  };
  // The smallest pack that suffices, a promotion of the next size, and the usual pack of that size.
  const auto gems = inOrder(stock.Gems), promotions = inOrder(stock.GemsPromotions);
  // Stops at the last but one pack at the latest, so that a larger one remains to be offered. With
  // packs of 50, 100, 250 and 500 and 80 missing, it stops at index 1: the 100 pack, the promotion
  // at index 2 and the 250 pack. With 900 missing it stops at index 2, although 250 is not enough.
  size_t index = 0;
  while (index + 2 < gems.size() && gems[index]->Reward.HardCurrency < missingGems) ++index;
  GemsPromotionViewController::Packs packs;
  if (index < gems.size()) packs.push_back(gems[index]);
  // Uses the same index in both lists, so the promotions must be arranged by the same sizes as the
  // usual packs. The bounds checks leave out a pack where a list is too short.
  if (index + 1 < promotions.size()) packs.push_back(promotions[index + 1]);
  if (index + 1 < gems.size()) packs.push_back(gems[index + 1]);

  const auto& discount = services->Configuration->RemoteConfiguration().CurrencyProgressiveDiscount;
  auto& view = GemsPromotionView::Create("GemsPromotionView", 400);
  bool isEnoughFound = false;
  for (size_t i = 0; i < packs.size(); ++i) {
    const metagame::PurchasePackData& pack = *packs[i];
    const bool isPromotional = stock.GemsPromotions.contains(pack.Id);
    const int32_t amount = pack.Reward.HardCurrency;
    // Marks just the first pack that covers the need. With 80 missing, amounts of 100, 250 and 250
    // give true, false and false; if no pack suffices, none is marked.
    const bool isEnough = !isEnoughFound && amount >= missingGems;
    isEnoughFound |= isEnough;
    view.AddCell({.cellId = pack.Id,
                  .Sku = pack.BuyInfo.Sku,
                  .cellTitle = Localizer::Localize(pack.NameKey),
                  .HardCurrency = amount,
                  .cellImage = assets::FeatureAssets::GetGemsSprite(amount),
                  .cellPrice = PriceOf(services, pack.BuyInfo),
                  .discountPercent = stock.GetGemsDiscountPercent(amount, pack.BuyInfo.Sku),
                  .cellIsPromotional = isPromotional,
                  .cellIsEnough = isEnough,
                  .isBestValue = isPromotional,
                  .isDiscountEnabled = discount.Enabled,
                  .discountGroup = configuration::ParseDiscountColorGroup(discount.DiscountGroup)});
  }
  // The middle of three packs is index 1, the promotion. Two packs also give 1, and one gives 0.
  // With none it is 0 too, and Present tests for that before using it.
  const size_t promotional = packs.size() / 2;
  return core::Make<GemsPromotionViewController>(services, std::move(wallet), view, std::move(packs),
                                                 promotional, std::move(location));
}

std::shared_ptr<GemsPromotionViewController> CreateCurrencyPromotionViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, int32_t missingGems,
    std::string location) {
  std::shared_ptr<GemsPromotionViewController> popup;
  // The wallet and the location are copied here, since the ordinary popup still needs them if this
  // one yields null. After that they can be moved.
  if (services->Configuration->RemoteConfiguration().OutOfCurrencyOfferConfiguration.EnableOutOfCurrencyOffer)
    popup = CreateGemsPlus(services, wallet, missingGems, location);
  if (!popup) popup = CreateGems(services, std::move(wallet), missingGems, std::move(location));

  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const auto& characters = items.GetAllItemsOfType(metagame::ItemType::CHARACTER);
  // The configuration must contain at least one character, because the drawn index is used
  // directly.
  const std::string& any = characters[core::SharedRandom::Range(0, int32_t(characters.size()))]->Id;
  // Done here for both kinds of popup, so that neither creator has to set up the character itself.
  popup->TView().SetupCharacter(services->ItemAssets->GetLook(
      assets::ItemAssetsFactory::OfferItems(any, items, /*equipShoes=*/true), ""));
  return popup;
}

}  // namespace ui
