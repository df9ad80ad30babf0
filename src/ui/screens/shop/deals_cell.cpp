/*
 * Shows a deal of the day in a shop cell. Build makes the widgets once, and SetupCell lays a
 * record over them, so the optional parts are switched on or off for each record. It then stores
 * the record through the base class, which also calls SetDisabled, and ends with ShowPrice, which
 * reads the stored copy. IsPackForUpgrade is a separate check; the cell itself relies on the flag
 * in its record and doesn't call it.
 */
#include "ui/screens/shop/deals_cell.h"

#include "assets/factories/tour_label.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "metagame/model/shop/player_store_deal.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/card_widgets.h"
#include "ui/cards/item_card_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/purchase_loading_modal.h"

namespace ui {

using theme::Tone;
using DealKind = ShopCardsInfo::DealKind;

bool IsPackForUpgrade(const Services& services, const metagame::PlayerStoreDeal& deal,
                      const ItemCardInfo& card) {
  // With 7 of 10 copies owned, 3 are lacking, so a deal of 3 qualifies and one of 2 doesn't. If
  // CopiesForUpgrade is 0, nothing is lacking and the deal is refused.
  const int32_t lacking = card.CopiesForUpgrade - card.CopiesOwned;
  return services->Configuration->RemoteConfiguration().DailyDealsConfiguration.NewDailyDealsEnabled &&
         deal.PurchaseCount == 0 && lacking > 0 && deal.Quantity() >= lacking;
}

void ShopDealCardsViewCell::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  theme::Pin(Picture(), {0.5f, 0.71f}, {}, {210, 210});  // above the bar that counts copies
  Bar& copies = theme::CreateProgressBar(goods.frame);
  copies.GetRect().SetAnchors({0, 0}, {1, 0});
  copies.GetRect().SetOffsets({20, 188}, {-20, 232});
  theme::CreateText(copies, "", theme::Strong(core::Color::White, 30));
  _copies = &CardProgressBar::Create(copies);
  _quantity = &theme::CreateText(goods.frame, "", theme::Strong(theme::Ink, 60));
  _quantity->GetRect().SetAnchors({0, 0}, {1, 0});
  _quantity->GetRect().SetOffsets({12, 176}, {-12, 240});
  _tour = &theme::CreateText(goods.frame, "", theme::Caption(theme::Tone::Player, 34));
  _tour->GetRect().SetAnchors({0, 1}, {1, 1});
  _tour->GetRect().SetOffsets({12, -52}, {-12, -8});
  Image& plate =
      theme::Pin(theme::CreatePanel(goods.frame, {}, theme::LevelPlate), {0, 1}, {34, -23}, {92, 70});
  plate.takesTouches = false;
  _level = &theme::CreateText(plate, "", theme::Strong(core::Color::White, 48));
  for (size_t i = 0; i < _attributes.size(); ++i)
    _attributes[i] =
        &theme::Pin(CreateAttributeIcon(goods.frame, 46), {0, 1}, {34, -88 - 52 * float(i)}, {46, 46});
  _tag = &CardTag::Create(goods.frame, 24);
  _play = &theme::Pin(theme::CreateIcon(Price(), "play"), {0, 0.5f}, {44, 0}, {44, 44});
  _shade = &theme::CreatePanel(goods.frame, {}, Surface(theme::Shade.WithAlpha(0.55f), 32));
  _shade->takesTouches = false;
  _shade->GetRect().Fill();
  theme::Pin(theme::CreateIcon(*_shade, "lock"), {0.5f, 0.68f}, {}, {130, 130});
  // Puts the price button after the shade among its siblings, so the shade doesn't cover it. The
  // loading modal is created afterwards and therefore comes after the button.
  Price().GetTransform().SetAsLast();
  _awaiting = &PurchaseLoadingModal::Create(goods.frame);
}

void ShopDealCardsViewCell::SetDisabled(bool disabled) {
  ShopCardsGridViewCell::SetDisabled(disabled);
  _awaiting->SetActive(disabled);
}

void ShopDealCardsViewCell::SetupCell(ShopCardsInfo info, bool disabled) {
  const bool isCard = info.Kind == DealKind::Card;
  GetObject().Get<Image>()->surface = theme::CardSurface(isCard ? RarityTone(info.Rarity) : Light);
  Localizer::ApplyLocalization(&Name(), info.Title);
  Localizer::ApplyLocalization(_tour.Get(), info.Subtitle);
  ShowPicture(info);
  ShowLevel(info);

  const bool hasCopies = isCard && info.CopiesForUpgrade > 0;
  _copies->GetObject().SetActive(hasCopies);
  if (hasCopies) _copies->Setup(info.CopiesOwned, info.CopiesForUpgrade, false, false);
  // Without an item id the quantity is shown from 2 up; with one, even a single piece is shown, as
  // x1. A currency gets no x: 500 coins read 500.
  _quantity->GetObject().SetActive(!isCard && (info.Quantity > 1 || !info.ItemId.empty()));
  _quantity->SetText((info.IsCurrency ? "" : "x") + core::FormatNumber(info.Quantity, "N0"));
  _play->GetObject().SetActive(info.Kind == DealKind::AdPack);

  // Hidden first, since the cell may still carry the last deal's tag. An upgrade pack wins over a
  // new card, so at most one tag is shown.
  _tag->Hide();
  if (info.IsPackForUpgrade)
    _tag->Show("daily_packs_upgrade_tag", Tone::Green);
  else if (isCard && info.IsNew)
    _tag->Show("card_new_tag", Tone::Red);
  // Has to stay between the lines above and ShowPrice: they read info, which is moved here into
  // the field that ShowPrice reads.
  ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
  ShowPrice();
}

void ShopDealCardsViewCell::ShowPicture(const ShopCardsInfo& info) {
  // An effect left from an earlier record is stopped before the picture changes; it is played
  // again if this record has forms too.
  if (auto* forms = Picture().GetObject().Get<DualCharacterCardEffect>()) forms->Stop();
  if (info.Sprite)
    _loading = info.Sprite->ApplyToCallback([this](const auto& sprite) { Picture().sprite = sprite; });
  if (info.Forms) DualCharacterCardEffect::Of(Picture()).Play(*info.Forms);
}

void ShopDealCardsViewCell::ShowLevel(const ShopCardsInfo& info) {
  // The parent is the plate, so the number and its background vanish together at level 0.
  _level->GetTransform().Parent()->GetObject().SetActive(info.Level > 0);
  _level->SetText(std::to_string(info.Level));
  for (size_t i = 0; i < _attributes.size(); ++i) {
    // An attribute that starts at 0 leaves its slot empty; the ones after it don't move up.
    const bool shown = i < info.Attributes.size() && info.Attributes[i].StartValue() > 0;
    _attributes[i]->GetObject().SetActive(shown);
    if (shown) ShowAttribute(*_attributes[i], info.Attributes[i]);
  }
}

void ShopDealCardsViewCell::ShowPrice() {
  const ShopCardsInfo& info = CellInfo();
  if (info.Kind == DealKind::Card)
    Price().SetupDeal(info.Price, info.ShowsQuantity ? info.Quantity : 0);
  else
    Price().SetupBuyInfo({});
  // Sold-out and locked deals can still be touched: a message then says why they can't be bought.
  _shade->GetObject().SetActive(info.IsSoldOut || info.UnlockTour);
  theme::IconOf(*_shade).GetObject().SetActive(info.UnlockTour != nullptr);
  // Runs after the price setup so that these words replace it. A deal that is both locked and sold
  // out shows the tour label.
  if (info.IsSoldOut || info.UnlockTour)
    Price().ShowWords(info.UnlockTour ? assets::GetTourLabel(*info.UnlockTour)
                                      : Localizer::Localize("offer_sold_out_label"),
                      theme::ButtonStyle::Grey);
}

}  // namespace ui
