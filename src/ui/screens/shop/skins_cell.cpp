/*
 * Fills the card of an outfit: the character if its look is known, otherwise a picture while the
 * outfit is downloaded. SetupCell starts the download itself when the cell gets another skin
 * without a look, and after a failure the retry button calls the same Fetch. A finished download
 * only clears the loader; the character appears with the next SetupCell that brings a look.
 */
#include "ui/screens/shop/skins_cell.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

static const theme::Tone& ToneOf(int32_t tier) {
  using theme::Tone;
  // Tiers of 1 and below, zero included, get the common tone.
  return tier >= 3 ? Tone::Gold : tier == 2 ? Tone::Epic : Tone::Common;
}

void ShopSkinCardsViewCell::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  const core::Vector2 size{296, 262};
  _character = &theme::Pin(CharacterPicture::Create(goods.frame, size, {0.9f, 2.1f}), {0.5f, 0},
                           {0, 174 + size.y / 2}, size);
  _progress = &theme::Pin(assets::CircularLoaderView::Create(goods.frame.GetTransform(), 84), {1, 1},
                          {-58, -58}, {84, 84});
  _retry = &theme::Pin(theme::CreateIconButton<AnimatedButton>(goods.frame, "refresh"), {1, 1}, {-58, -58},
                       {88, 88});
  _retry->GetObject().name = "Retry";
  _retry->GetObject().SetActive(false);
  _retry->Clicked.Add<&ShopSkinCardsViewCell::Fetch>(this);
}

void ShopSkinCardsViewCell::SetupCell(ShopSkinCardsInfo info, bool disabled) {
  GetObject().Get<Image>()->surface = theme::CardSurface(ToneOf(info.SkinTier));
  Localizer::ApplyLocalization(&Name(), info.Title);
  Price().SetupBuyInfo(BuyButtonView::CurrencyType::Hard, info.Price);
  // Has to come before the base class's SetupCell, because CellInfo() still holds the previous
  // outfit here.
  const bool isSame = CellInfo().SkinId == info.SkinId, wasThere = isSame && CellInfo().Look;
  _character->GetObject().SetActive(info.Look.has_value());
  Picture().GetObject().SetActive(!info.Look);
  if (info.Look && !wasThere) _character->Setup(*info.Look);
  if (info.Sprite)
    _loading = info.Sprite->ApplyToCallback([this](const auto& sprite) { Picture().sprite = sprite; });
  ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
  // Another skin starts its download here. The same skin set up again doesn't, so a refresh of the
  // shop starts no second one.
  if (!CellInfo().Look && !isSame) return Fetch();
  if (!CellInfo().Look) return;  // still loading, or failed: then the player can retry
  _fetching.clear();
  _progress->Dismiss();
  _retry->GetObject().SetActive(false);
}

void ShopSkinCardsViewCell::Fetch() {
  _retry->GetObject().SetActive(false);
  _progress->Present({CellInfo().Bundle}, CellInfo().Library);
  _fetching = CellInfo().Bundle;
  const assets::BundleTask fetching = CellInfo().Fetch();
  fetching.Then(this, [this, skin = CellInfo().SkinId](const assets::BundleTask& bundle) {
    // The cell may show another skin by now, and a late result must not hide that skin's loader.
    if (CellInfo().SkinId != skin) return;
    _fetching.clear();
    _progress->Dismiss();
    _retry->GetObject().SetActive(!bundle.HasSucceeded() || !bundle.Get());
  });
}

// Over Wi-Fi the download continues, so that the outfit is there next time.
void ShopSkinCardsViewCell::OnDestroy() {
  // The name is empty once a download has ended, so only a pending one is cancelled.
  if (!_fetching.empty()) CellInfo().Library->CancelAssetBundleLoadForCarrierInternetReachability(_fetching);
}

}  // namespace ui
