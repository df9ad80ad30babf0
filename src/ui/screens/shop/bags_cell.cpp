/*
 * Fills a shop cell with a bag: its tone follows from words in the bag's type, its price is in
 * hard currency, and its picture is set by a callback.
 */
#include "ui/screens/shop/bags_cell.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

// The first match wins, so a type with both "unique" and "epic" in it gets Unique. Without a match
// it is Common.
static const theme::Tone& ToneOf(std::string_view bagType) {
  using theme::Tone;
  const auto is = [&](std::string_view part) { return bagType.find(part) != bagType.npos; };
  if (is("platinum") || is("unique")) return Tone::Unique;
  if (is("king") || is("epic")) return Tone::Epic;
  return is("rare") ? Tone::Rare : Tone::Common;
}

void ShopBagsViewCell::SetupCell(ShopBagsInfo info, bool disabled) {
  GetObject().Get<Image>()->surface = theme::CardSurface(ToneOf(info.BagType));
  Localizer::ApplyLocalization(&Name(), info.CellTitle);
  Price().SetupBuyInfo(BuyButtonView::CurrencyType::Hard, info.CellPrice);
  if (info.BagSprite)
    _loading = info.BagSprite->ApplyToCallback([this](const auto& sprite) { Picture().sprite = sprite; });
  // Comes last, because `info` is moved from here.
  ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
}

}  // namespace ui
