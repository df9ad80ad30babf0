#pragma once

#include "engine/core/gradient.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "ui/kit/character_details_adjustment.h"

namespace ui {
enum class CharacterEventSFX : int32_t;
}

namespace assets {

ENUM(ItemPackingType, int32_t, Undefined, BuiltIn, Remote, Template)

// The look and name of something that players can own. Each kind has a type of its own, with records in
// bundles. Members name pictures, text keys or parts of a character's look; an empty name means that there is
// none.
struct IItemAsset {
  std::string ItemId, ItemNameKey;
  std::string ItemSpriteAssetName, ItemBackgroundSpriteAssetName;  // the picture on its card, and behind it

  virtual ~IItemAsset() = default;
  // The bundle with the item's art, including the extension.
  virtual std::string ItemAssetBundleName() const { return "viewsassetbundle.unity3d"; }
  virtual ItemPackingType PackingType() const { return ItemPackingType::BuiltIn; }
};

struct MetagameItemAsset : IItemAsset {};  // trainers and workouts

// What characters hold or wear changes their look: see assets::Look::Wear.
struct RacquetItemAsset : IItemAsset {};
struct GripItemAsset : IItemAsset {};
struct ShoesItemAsset : IItemAsset {};
struct WristbandItemAsset : IItemAsset {};

struct StringsItemAsset : IItemAsset {
  std::string AssetBundleName;
  std::string MaterialAssetName;  // the LookPart of characters who play with this string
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

// How a character appears in the clubs' slam: in the details, on the buttons that choose the deck, and in the
// bar.
struct CharacterBarLayoutDetails {
  bool FlipImageHorizontal = false;
  float XPosition = 0;
  core::Gradient NormalPowerGradient;  // behind the level; none: the usual one
};
struct CharacterClubSlamData {
  ui::CharacterDetailsAdjustment CharacterDetailsAdjustment, CharacterButtonDetailsAdjustment;
  CharacterBarLayoutDetails CharacterBar;
};

ENUM(SignaturePositioning, int32_t, Automatic, Center, AlignRight)

// How a legend is celebrated when a player gets them for the first time. Special guests only have the sound.
struct LegendsUnlockCharacterData {
  std::string Surname;
  assets::SignaturePositioning SignaturePositioning = SignaturePositioning::Automatic;
  std::string SignatureMaterial;              // the picture of the autograph
  core::Gradient CharacterFirstNameMaterial;  // the colours of the first name
  ui::CharacterEventSFX EventSfx{};

  // True if the autograph is beside the first name, so that a long surname has the whole width.
  bool HasLongLayout() const;
};

struct CharacterItemAsset : IItemAsset {
  std::string ItemFullNameKey;
  std::string CharacterCardSpriteAssetName, CharacterLargeSpriteAssetName, EndGameSpriteAssetName;
  std::string ModelTemplateAssetName;     // the Look, in the character's bundle or built in
  std::string VictoryCameraTemplateName;  // in the character's bundle; empty: the usual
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
  std::string Character;                               // the item id of its character
  std::string AssetBundleName, SkinTemplateAssetName;  // the LookPart's bundle and name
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
