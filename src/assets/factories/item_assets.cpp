/*
 * Maps the records of the item bundles to the item types and holds the few item methods that need
 * more than a stored value. After loading, the rest of the program asks an item for its bundle and
 * packing through the virtual methods of IItemAsset. Strings derive the bundle from their record,
 * while boosters derive both answers from their type. The layout of a legend's celebration follows
 * from the positioning in the record or, failing that, from the length of the surname.
 */
#include "assets/factories/item_assets.h"

#include "assets/bundles/asset_bundle_info.h"
#include "assets/characters/victory_camera.h"
#include "engine/core/fields.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "ui/sound/metagame_audio_collection.h"

// The quoted names are the keys in the records, so changing one breaks the match with the bundles'
// data. Most item types take the four common fields through BaseFields. Outfits, boosters and
// tickets list these fields themselves, because their records use other names for them: _skinId,
// _boosterId and _ticketId all fill ItemId. A new field in IItemAsset therefore needs an entry
// here for the base and one for each of these three. The packing is called _packing for tickets,
// but _packingType for strings and characters.
FIELDS(assets::VictoryCamera, {"FromYaw", &R::FromYaw}, {"ToYaw", &R::ToYaw}, {"Distance", &R::Distance},
       {"Closeness", &R::Closeness}, {"Height", &R::Height}, {"FieldOfView", &R::FieldOfView})

FIELDS(assets::IItemAsset, {"_itemId", &R::ItemId}, {"_itemNameKey", &R::ItemNameKey},
       {"_itemSpriteAssetName", &R::ItemSpriteAssetName},
       {"_itemBackgroundSpriteAssetName", &R::ItemBackgroundSpriteAssetName})
FIELDS(assets::MetagameItemAsset, {json::BaseFields<assets::IItemAsset>()})
FIELDS(assets::RacquetItemAsset, {json::BaseFields<assets::IItemAsset>()})
FIELDS(assets::GripItemAsset, {json::BaseFields<assets::IItemAsset>()})
FIELDS(assets::ShoesItemAsset, {json::BaseFields<assets::IItemAsset>()})
FIELDS(assets::WristbandItemAsset, {json::BaseFields<assets::IItemAsset>()})

FIELDS(assets::StringsItemAsset, {json::BaseFields<assets::IItemAsset>()},
       {"_assetBundleName", &R::AssetBundleName}, {"_materialAssetName", &R::MaterialAssetName},
       {"_itemIconSpriteAssetName", &R::ItemIconSpriteAssetName},
       {"_itemIconSpriteLowResAssetName", &R::ItemIconSpriteLowResAssetName},
       {"_itemIconPerspectiveSpriteAssetName", &R::ItemIconPerspectiveSpriteAssetName},
       {"_color0", &R::Color0}, {"_color1", &R::Color1}, {"_order", &R::Order}, {"_packingType", &R::Packing})

FIELDS(assets::CharacterSignatureMoveData, {"SignatureMoveAssetBundle", &R::SignatureMoveAssetBundle},
       {"UnlockSignatureSpriteAssetName", &R::UnlockSignatureSpriteAssetName},
       {"ProgressSignatureSpriteAssetName", &R::ProgressSignatureSpriteAssetName})
FIELDS(assets::CharacterBarLayoutDetails, {"flipImageHorizontal", &R::FlipImageHorizontal},
       {"xPosition", &R::XPosition}, {"normalPowerGradient", &R::NormalPowerGradient})
FIELDS(assets::CharacterClubSlamData, {"characterDetailsAdjustment", &R::CharacterDetailsAdjustment},
       {"characterButtonDetailsAdjustment", &R::CharacterButtonDetailsAdjustment},
       {"characterBar", &R::CharacterBar})
FIELDS(assets::LegendsUnlockCharacterData, {"Surname", &R::Surname},
       {"SignaturePositioning", &R::SignaturePositioning}, {"SignatureMaterial", &R::SignatureMaterial},
       {"CharacterFirstNameMaterial", &R::CharacterFirstNameMaterial}, {"EventSfx", &R::EventSfx})
FIELDS(assets::CharacterItemAsset, {json::BaseFields<assets::IItemAsset>()},
       {"_itemFullNameKey", &R::ItemFullNameKey},
       {"_characterCardSpriteAssetName", &R::CharacterCardSpriteAssetName},
       {"_characterLargeSpriteAssetName", &R::CharacterLargeSpriteAssetName},
       {"_endGameSpriteAssetName", &R::EndGameSpriteAssetName},
       {"_modelTemplateAssetName", &R::ModelTemplateAssetName},
       {"_victoryCameraTemplateName", &R::VictoryCameraTemplateName},
       {"_characterPlayStyleKey", &R::CharacterPlayStyleKey},
       {"_characterShortDescriptionKey", &R::CharacterShortDescriptionKey},
       {"_characterLargerDescriptionKey", &R::CharacterLargerDescriptionKey},
       {"_characterLegendBioKey", &R::CharacterLegendBioKey},
       {"_characterBundleName", &R::CharacterBundleName}, {"_isLegendary", &R::IsLegendary},
       {"_isSpecialGuest", &R::IsSpecialGuest}, {"_isDualCharacter", &R::IsDualCharacter},
       {"_isFemale", &R::IsFemale}, {"_age", &R::Age}, {"_order", &R::Order}, {"_color", &R::Color},
       {"_limitedEditionColor", &R::LimitedEditionColor},
       {"_clubSlamCharacterData", &R::ClubSlamCharacterData},
       {"_legendsUnlockCharacterData", &R::LegendsUnlockCharacterData},
       {"_deckRecommendationCharacterData", &R::DeckRecommendationData},
       {"_characterSignatureMoveData", &R::CharacterSignatureMoveData}, {"_playStyle", &R::PlayStyle},
       {"_packingType", &R::Packing})

FIELDS(assets::SkinAsset, {"_skinId", &R::ItemId}, {"_skinNameKey", &R::ItemNameKey},
       {"_skinSpriteAssetName", &R::ItemSpriteAssetName},
       {"_skinBackgroundSpriteAssetName", &R::ItemBackgroundSpriteAssetName},
       {"_equippableItem", &R::Character}, {"_skinAssetBundleName", &R::AssetBundleName},
       {"_skinTemplateAssetName", &R::SkinTemplateAssetName},
       {"_skinSpriteKeyVisualAssetName", &R::KeyVisualSpriteAssetName},
       {"_skinVictoryCameraName", &R::VictoryCameraName}, {"_skinBackgroundColor", &R::SkinBackground},
       {"_overridesShoes", &R::OverridesShoes}, {"_overridesWristband", &R::OverridesWristband},
       {"_overridesArmband", &R::OverridesArmband})

FIELDS(assets::BoostersAsset, {"_boosterId", &R::ItemId}, {"_boosterNameKey", &R::ItemNameKey},
       {"_boosterSpriteAssetName", &R::ItemSpriteAssetName},
       {"_boosterBackgroundSpriteAssetName", &R::ItemBackgroundSpriteAssetName},
       {"_boosterType", &R::BoosterType}, {"_boosterSmallSpriteAssetName", &R::BoosterSmallSpriteAssetName},
       {"_boosterSmallBackgroundSpriteAssetName", &R::BoosterSmallBackgroundSpriteAssetName},
       {"_boosterRewardSpriteAssetName", &R::BoosterRewardSpriteAssetName},
       {"_boosterRewardAssetBundleName", &R::BoosterRewardAssetBundleName},
       {"_startGradientColor", &R::StartGradientColor}, {"_endGradientColor", &R::EndGradientColor})

FIELDS(assets::TicketsAsset, {"_ticketId", &R::ItemId}, {"_ticketNameKey", &R::ItemNameKey},
       {"_ticketSpriteAssetName", &R::ItemSpriteAssetName},
       {"_ticketBackgroundSpriteAssetName", &R::ItemBackgroundSpriteAssetName},
       {"_bundleName", &R::BundleName}, {"_ticketSmallSpriteAssetName", &R::TicketSmallSpriteAssetName},
       {"_ticketSmallBackgroundSpriteAssetName", &R::TicketSmallBackgroundSpriteAssetName},
       {"_startGradientColor", &R::StartGradientColor}, {"_endGradientColor", &R::EndGradientColor},
       {"_packing", &R::Packing})

namespace assets {

// IItemAsset promises a name with the extension, which is added here. Callers therefore pass this
// result to the library, not the AssetBundleName member.
std::string StringsItemAsset::ItemAssetBundleName() const {
  return AssetBundleExtension::AddExtensionToBundleName(AssetBundleName);
}

// A positioning set in the record decides alone: AlignRight gives the long layout and Center the
// short one, whatever the surname. Only Automatic goes by the number of letters.
bool LegendsUnlockCharacterData::HasLongLayout() const {
  constexpr ptrdiff_t longest = 6;  // letters that fit the short layout
  if (SignaturePositioning != SignaturePositioning::Automatic)
    return SignaturePositioning == SignaturePositioning::AlignRight;
  // Counts characters rather than bytes, by leaving out the UTF-8 continuation bytes, whose top
  // two bits are 10. "Señora" has seven bytes but six letters, so it still has the short layout,
  // and a seventh letter would bring the long one. An accent stored as a separate code point
  // counts as a letter of its own.
  return std::ranges::count_if(Surname, [](char unit) { return (unit & 0xC0) != 0x80; }) > longest;
}

// Goes by the type in the record, not by the item id. Bundle and packing both depend on this test,
// so they can't disagree.
bool BoostersAsset::IsShard() const { return metagame::MetagameBoostersConfig::IsSMShard(BoosterType); }
// The art of shards is in the bundle of the signature moves. Other boosters use the bundle that
// IItemAsset names by default.
std::string BoostersAsset::ItemAssetBundleName() const {
  return IsShard() ? "signaturemovesassetbundle.unity3d" : IItemAsset::ItemAssetBundleName();
}
// Has to match ItemAssetBundleName: the shards' bundle counts as remote, the default one as built
// in.
ItemPackingType BoostersAsset::PackingType() const {
  return IsShard() ? ItemPackingType::Remote : ItemPackingType::BuiltIn;
}

}  // namespace assets
