#pragma once

#include "assets/characters/look.h"
#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/shop/cards_grid_cell.h"

namespace ui {

class CharacterPicture;

// An outfit for gems.
struct ShopSkinCardsInfo {
  std::string SkinId;
  LocalizedString Title;
  int32_t Price = 0;
  int32_t SkinTier = 1;
  bool HasCharacter = false;  // the player has the champion who wears the outfit
  int32_t CharacterTour = 0, CharacterOrder = 0;
  std::optional<assets::Look> Look;  // none until the outfit is downloaded; a picture then replaces it
  assets::SpritePromise Sprite;
  std::string Bundle;  // the bundle that contains the outfit
  std::shared_ptr<assets::IAssetBundleLibrary> Library;
  std::function<assets::BundleTask()> Fetch;  // downloads the outfit; the shop is refreshed afterwards
};

class ShopSkinCardsViewCell : public ShopCardsGridViewCell<ShopSkinCardsInfo> {
 public:
  static ShopSkinCardsViewCell& Create(theme::Parent parent) {
    return CreateCell<ShopSkinCardsViewCell>(parent, "ShopSkinCardsViewCell", theme::Tone::Common);
  }

  void SetupCell(ShopSkinCardsInfo info, bool disabled) override;

 protected:
  void Build(const theme::GoodsFrame& goods) override;
  void OnDestroy() override;

 private:
  void Fetch();

  core::Ref<CharacterPicture> _character;
  core::Ref<assets::CircularLoaderView> _progress;
  core::Ref<AnimatedButton> _retry;
  core::Connection _loading;
  std::string _fetching;  // the bundle that is being downloaded
};

}  // namespace ui
