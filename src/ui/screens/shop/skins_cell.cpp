#include "ui/screens/shop/skins_cell.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

static const theme::Tone& ToneOf(int32_t tier) {
  using theme::Tone;
  return tier >= 3 ? Tone::Gold : tier == 2 ? Tone::Epic : Tone::Common;
}

void ShopSkinCardsViewCell::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  const core::Vector2 size{296, 262};
  _character = &theme::Pin(CharacterPicture::Create(goods.frame, size, {0.9f, 2.1f}), {0.5f, 0},
                           {0, 174 + size.y / 2}, size);
}

void ShopSkinCardsViewCell::SetupCell(ShopSkinCardsInfo info, bool disabled) {
  GetObject().Get<Image>()->surface = theme::CardSurface(ToneOf(info.SkinTier));
  Localizer::ApplyLocalization(&Name(), info.Title);
  Price().SetupBuyInfo(BuyButtonView::CurrencyType::Hard, info.Price);
  const bool wasThere = CellInfo().SkinId == info.SkinId && CellInfo().Look;
  _character->GetObject().SetActive(info.Look.has_value());
  Picture().GetObject().SetActive(!info.Look);
  if (info.Look && !wasThere) _character->Setup(*info.Look);
  if (info.Sprite)
    _loading = info.Sprite->ApplyToCallback([this](const auto& sprite) { Picture().sprite = sprite; });
  ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
}

}  // namespace ui
