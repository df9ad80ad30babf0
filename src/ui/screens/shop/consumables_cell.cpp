/*
 * Shows a consumable with its picture, the quantity owned and up to four skill icons. The price
 * button carries words instead of a price: the tour that unlocks the item, or the text for buying.
 */
#include "ui/screens/shop/consumables_cell.h"

#include "assets/factories/tour_label.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "ui/cards/attribute_views.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

void ShopConsumableGoodsCell::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  theme::Pin(Picture(), {0.5f, 0.71f}, {}, {205, 205});  // above the quantity
  _owned = &theme::Pin(theme::CreatePanel(goods.frame, {}, theme::Chip), {0.5f, 0}, {0, 206}, {130, 52});
  _owned->takesTouches = false;
  _owned->GetObject().name = "Owned";
  theme::CreateText(*_owned, "", theme::Strong(core::Color::White, 36)).GetRect().Fill(10, 0, 10, 0);
  constexpr float size = 48;
  // Each icon sits 56 below the one before: the vertical offsets are -38, -94, -150 and -206.
  for (size_t i = 0; i < MaxSkills; ++i)
    _skills[i] = &theme::Pin(CreateAttributeIcon(goods.frame, size), {0, 1},
                             {38, -38 - float(i) * (size + 8)}, {size, size});
}

void ShopConsumableGoodsCell::SetupCell(ShopConsumableGoods info, bool disabled) {
  Localizer::ApplyLocalization(&Name(), info.Title);
  // The handler captures the cell and not info, which is moved from further down and gone once
  // this method returns.
  if (info.Sprite)
    _loading = info.Sprite->ApplyToCallback([this](const auto& sprite) { Picture().sprite = sprite; });
  theme::CaptionOf(*_owned).SetText(info.IsUnlimited ? "∞" : "x" + core::FormatNumber(info.Quantity, "N0"));
  _owned->GetObject().SetActive(!info.UnlockTour);
  for (size_t i = 0; i < MaxSkills; ++i) {
    _skills[i]->GetObject().SetActive(i < info.Skills.size());
    if (i < info.Skills.size()) ShowAttribute(*_skills[i], info.Skills[i]);
  }
  // Kept aside because the next line moves info away. With a tour set, the owned quantity is
  // hidden and the button is grey.
  const metagame::TourConfig* const unlockTour = info.UnlockTour;
  ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
  if (unlockTour)
    Price().ShowWords(assets::GetTourLabel(*unlockTour), theme::ButtonStyle::Grey);
  else
    Price().ShowWords(Localizer::Localize("button_buy"), theme::ButtonStyle::Blue);
}

}  // namespace ui
