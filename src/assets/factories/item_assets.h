#pragma once

#include "engine/core/gradient.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "ui/kit/character_details_adjustment.h"

namespace ui {
enum class CharacterEventSFX : int32_t;
}

namespace assets {

ENUM(ItemPackingType, int32_t, Undefined, BuiltIn, Remote, Template)

// How something that a player can own looks and is called. Each kind is a type of its own, and its records stand
// in bundles; names mean pictures, text keys, or parts of a character's look. An empty name: there is none.
struct IItemAsset {
  std::string ItemId, ItemNameKey;
  std::string ItemSpriteAssetName, ItemBackgroundSpriteAssetName;  // the picture on its card, and behind it

  virtual ~IItemAsset() = default;
  // Where its art is, with the bundle's ending.
  virtual std::string ItemAssetBundleName() const { return "viewsassetbundle.unity3d"; }
  virtual ItemPackingType PackingType() const { return ItemPackingType::BuiltIn; }
};

struct MetagameItemAsset : IItemAsset {};  // trainers and workouts

// What lies in the player's hand or on his body changes his look: assets::Look has the item by its id.
struct RacquetItemAsset : IItemAsset {};
struct GripItemAsset : IItemAsset {};
struct ShoesItemAsset : IItemAsset {};
struct WristbandItemAsset : IItemAsset {};

struct StringsItemAsset : IItemAsset {
  std::string AssetBundleName;
  std::string MaterialAssetName;  // the LookPart that it gives its player
  std::string ItemIconSpriteAssetName, ItemIconSpriteLowResAssetName, ItemIconPerspectiveSpriteAssetName;
  core::Color Color0, Color1;
  int32_t Order = 999;
  ItemPackingType Packing = ItemPackingType::Remote;

  std::string ItemAssetBundleName() const override;
  ItemPackingType PackingType() const override { return Packing; }
};

ENUM(PlayStyle, int32_t, AGRESSIVE_BASELINER, ALL_AROUND, SERVE_AND_VOLLEY, COUNTER_PUNCHER)

// The art of a character's signature move.
struct CharacterSignatureMoveData {
  std::string SignatureMoveAssetBundle = "signaturemovesassetbundle", UnlockSignatureSpriteAssetName,
              ProgressSignatureSpriteAssetName;
};

// How a character stands in the slam: in the details, on the buttons that choose his deck, and in the bar.
struct CharacterBarLayoutDetails {
  bool FlipImageHorizontal = false;
  float XPosition = 0;
  core::Gradient NormalPowerGradient;  // behind his level; none: as for all
};
struct CharacterClubSlamData {
  ui::CharacterDetailsAdjustment CharacterDetailsAdjustment, CharacterButtonDetailsAdjustment;
  CharacterBarLayoutDetails CharacterBar;
};

ENUM(SignaturePositioning, int32_t, Automatic, Center, AlignRight)

// How a legend is celebrated when a player first has him. Special guests have the sound alone.
struct LegendsUnlockCharacterData {
  std::string Surname;
  assets::SignaturePositioning SignaturePositioning = SignaturePositioning::Automatic;
  std::string SignatureMaterial;              // the picture of his autograph
  core::Gradient CharacterFirstNameMaterial;  // in which his first name is written
  ui::CharacterEventSFX EventSfx{};

  // His autograph stands beside his first name, which leaves a long surname the whole width.
  bool HasLongLayout() const;
};

struct CharacterItemAsset : IItemAsset {
  std::string ItemFullNameKey;
  std::string CharacterCardSpriteAssetName, CharacterLargeSpriteAssetName, EndGameSpriteAssetName;
  std::string ModelTemplateAssetName;     // his Look, in his bundle or among those of the program
  std::string VictoryCameraTemplateName;  // in his bundle; without one he has the usual
  std::string CharacterPlayStyleKey, CharacterShortDescriptionKey, CharacterLargerDescriptionKey,
      CharacterLegendBioKey;
  std::string CharacterBundleName;
  bool IsLegendary = false, IsSpecialGuest = false, IsDualCharacter = false, IsFemale = false;
  int32_t Age = 0, Order = 0;
  core::Gradient Color, LimitedEditionColor;
  CharacterClubSlamData ClubSlamCharacterData;
  ui::CharacterDetailsAdjustment DeckRecommendationData;
  assets::CharacterSignatureMoveData CharacterSignatureMoveData;
  assets::LegendsUnlockCharacterData LegendsUnlockCharacterData;
  assets::PlayStyle PlayStyle = PlayStyle::AGRESSIVE_BASELINER;
  ItemPackingType Packing = ItemPackingType::BuiltIn;

  std::string ItemAssetBundleName() const override { return CharacterBundleName + ".unity3d"; }
  ItemPackingType PackingType() const override { return Packing; }
};

// An outfit.
struct SkinAsset : IItemAsset {
  std::string Character;                               // whose it is, by item
  std::string AssetBundleName, SkinTemplateAssetName;  // the LookPart, and the bundle that has it
  std::string KeyVisualSpriteAssetName;
  std::string VictoryCameraName;  // in place of the champion's own
  core::Gradient SkinBackground;
  bool OverridesShoes = false, OverridesWristband = false, OverridesArmband = false;

  std::string ItemAssetBundleName() const override { return AssetBundleName; }
  ItemPackingType PackingType() const override { return ItemPackingType::Remote; }
};

struct BoostersAsset : IItemAsset {
  match::BoosterType BoosterType = match::BoosterType::UNKNOWN;
  std::string BoosterSmallSpriteAssetName, BoosterSmallBackgroundSpriteAssetName;
  std::string BoosterRewardSpriteAssetName, BoosterRewardAssetBundleName;
  core::Color StartGradientColor, EndGradientColor;

  std::string ItemAssetBundleName() const override;
  ItemPackingType PackingType() const override;

 private:
  bool IsShard() const;  // of a signature move
};

struct TicketsAsset : IItemAsset {
  std::string BundleName;
  std::string TicketSmallSpriteAssetName, TicketSmallBackgroundSpriteAssetName;
  core::Color StartGradientColor, EndGradientColor;
  ItemPackingType Packing = ItemPackingType::Undefined;

  std::string ItemAssetBundleName() const override { return BundleName; }
  ItemPackingType PackingType() const override { return Packing; }
};

}  // namespace assets
