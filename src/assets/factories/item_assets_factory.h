#pragma once

#include "assets/characters/look.h"
#include "assets/characters/victory_camera.h"
#include "assets/factories/asset_promise.h"
#include "assets/factories/item_asset_repository.h"
#include "ui/kit/localization/localized_string.h"

namespace metagame {
class ItemConfigCollection;
}

namespace assets {

// What a character wears; later items replace earlier ones of their kind.
struct EquippedVisualItemAssets {
  std::shared_ptr<const CharacterItemAsset> Character;
  std::shared_ptr<const RacquetItemAsset> Racquet;
  std::shared_ptr<const GripItemAsset> Grip;
  std::shared_ptr<const ShoesItemAsset> Shoes;
  std::shared_ptr<const StringsItemAsset> Strings;
  std::shared_ptr<const WristbandItemAsset> Wristband;
  std::shared_ptr<const assets::SkinAsset> SkinAsset;
};

// Names, pictures and looks of items and characters, by item id. Most pictures are promises, the rest is
// returned at once. Null if the item has no such picture.
class ItemAssetsFactory : public core::Object {
 public:
  // The built-in bundles must be loaded.
  explicit ItemAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library);
  // Call after each login.
  core::Task<> LoadRemoteItems();

  const ItemAssetRepository& Items() const { return _items; }
  ui::LocalizedString GetItemName(std::string_view itemId) const;
  SpritePromise GetItemSprite(std::string_view itemId) const;
  SpritePromise GetItemBackground(std::string_view itemId) const;
  std::string GetItemBundleName(std::string_view itemId) const;
  bool IsRemote(std::string_view itemId) const;

  // Characters. Those without a record get a plain one; items that aren't characters throw.
  const CharacterItemAsset& GetCharacterItemAsset(std::string_view itemId) const;
  bool IsCeremonyCharacter(std::string_view itemId) const;  // legends and special guests
  ui::LocalizedString GetCharacterSurname(std::string_view itemId) const;
  bool IsCharacterBundleLoaded(std::string_view itemId) const;
  std::shared_ptr<ui::Sprite> GetCharacterSprite(std::string_view itemId) const;  // at the end of a match
  std::shared_ptr<ui::Sprite> GetCharacterCardSprite(std::string_view itemId) const;
  SpritePromise GetCharacterSpritePromise(std::string_view itemId) const;
  SpritePromise GetCharacterItemLargeSpritePromise(std::string_view itemId) const;
  SpritePromise GetCharacterUnlockSignatureSprite(std::string_view itemId) const;
  SpritePromise GetCharacterProgressSignatureSprite(std::string_view itemId) const;

  // Outfits
  bool IsSkinDownloaded(std::string_view skinId) const;
  ui::LocalizedString GetSkinName(std::string_view skinId) const;  // includes the character's name
  SpritePromise GetSkinSprite(std::string_view skinId) const;
  SpritePromise GetSkinKeyVisualSprite(std::string_view skinId) const;

  // Strings
  int32_t GetStringOrder(std::string_view stringItemId) const;
  // Like GetStringOrder, but nylon, the simplest string, comes last.
  int32_t GetStringOrderForPurchase(std::string_view stringItemId) const;
  std::shared_ptr<ui::Sprite> GetStringIconSprite(std::string_view itemId) const;
  SpritePromise GetStringIconSpritePromise(std::string_view itemId) const;
  SpritePromise GetStringIconPerspectiveSprite(std::string_view itemId) const;

  // Boosters and tickets
  SpritePromise GetBoosterSprite(std::string_view boosterId, bool smallCard) const;
  SpritePromise GetBoosterBackground(std::string_view boosterId, bool smallCard) const;
  SpritePromise GetBoosterRewardSprite(std::string_view boosterId) const;
  // Shows one ticket, two, or a pile. Unknown kinds look like common tickets.
  SpritePromise GetTicketSprite(std::string_view kind, int32_t amount) const;
  // Returns the light and the dark colour; both are clear for unknown boosters.
  std::pair<core::Color, core::Color> GetBoosterColors(std::string_view boosterId) const;

  // Looks of dressed characters with their rackets, for CreateCharacter and CreateRacket. An unknown
  // character gets the look of another.
  EquippedVisualItemAssets GetVisualItemAssets(std::span<const std::string> itemIds,
                                               std::string_view skinId) const;
  // Only uses what is on this device.
  Look GetLook(std::span<const std::string> itemIds, std::string_view skinId) const;
  // Waits until the outfit and everything else is loaded. Leaves out what isn't available.
  core::Task<Look> LoadLook(std::vector<std::string> itemIds, std::string skinId) const;
  // The outfit's camera, else the character's, else the usual one.
  VictoryCamera GetVictoryCamera(std::span<const std::string> itemIds, std::string_view skinId) const;
  // The items that a character wears in offers.
  static std::vector<std::string> OfferItems(std::string characterId,
                                             const metagame::ItemConfigCollection& configs, bool equipShoes);

 private:
  SpritePromise Promise(std::string bundle, std::string assetName, std::string defaultName = {}) const;
  void Wear(Look& look, const std::string& bundle, std::string_view part) const;

  const std::shared_ptr<IAssetBundleLibrary> _library;
  ItemAssetRepository _items;
};

}  // namespace assets
