/*
 * Turns item ids into names, pictures and dressed characters. Ids are looked up in _items, which
 * starts with the built-in records and gains the remote ones through LoadRemoteItems. Methods that
 * return a SpritePromise request the picture from its bundle, while those that return a plain
 * sprite only look at what is already there. For a dressed character, GetVisualItemAssets sorts
 * the ids by kind, LoadLook loads the bundles they need, and GetLook puts the parts on in a fixed
 * order. GetLook alone loads no bundles and leaves out the parts whose bundles aren't loaded.
 */
#include "assets/factories/item_assets_factory.h"

#include "metagame/model/items/item_config_collection.h"
#include "ui/kit/localization/localizer.h"

namespace assets {

constexpr std::string_view kRemoteItems = "remoteitemsassetbundle.unity3d";

// _items is built from the member, as the parameter has been moved from by then. This needs
// _library to be declared before _items in the class, since members are initialised in that order.
ItemAssetsFactory::ItemAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library)
    : _library(std::move(library)), _items(*_library->BundleItemAssets()) {}

core::Task<> ItemAssetsFactory::LoadRemoteItems() {
  // Without the bundle the items stay as they are, so the built-in ones still work.
  if (const auto bundle = co_await _library->LoadAssetBundle(kRemoteItems, BundleLoadIntent::ByDemand))
    _items.SetRemoteItemCollection(*bundle);
}

SpritePromise ItemAssetsFactory::Promise(std::string bundle, std::string assetName,
                                         std::string defaultName) const {
  return AssetPromise<ui::Sprite>::Download(_library, std::move(bundle), std::move(assetName),
                                            std::move(defaultName));
}

// Any item

ui::LocalizedString ItemAssetsFactory::GetItemName(std::string_view itemId) const {
  const auto item = _items.GetItemAssetById(itemId);
  return ui::Localizer::Localize(item ? item->ItemNameKey : "");
}

// Returns null for an unknown id, so callers have to check the promise itself. The same holds for
// most of the picture methods below.
SpritePromise ItemAssetsFactory::GetItemSprite(std::string_view itemId) const {
  const auto item = _items.GetItemAssetById(itemId);
  return item ? Promise(item->ItemAssetBundleName(), item->ItemSpriteAssetName) : nullptr;
}

SpritePromise ItemAssetsFactory::GetItemBackground(std::string_view itemId) const {
  const auto item = _items.GetItemAssetById(itemId);
  return item ? Promise(item->ItemAssetBundleName(), item->ItemBackgroundSpriteAssetName) : nullptr;
}

std::string ItemAssetsFactory::GetItemBundleName(std::string_view itemId) const {
  // Comes before the lookup, which would log the empty id as an error.
  if (itemId.empty()) return "";  // a champion's own look is in the champion's bundle
  const auto item = _items.GetItemAssetById(itemId);
  return item ? item->ItemAssetBundleName() : "";
}

bool ItemAssetsFactory::IsRemote(std::string_view itemId) const {
  const auto item = _items.GetItemAssetById(itemId);
  // Unknown ids and the packings Undefined and Template don't count as remote.
  return item && item->PackingType() == ItemPackingType::Remote;
}

// Characters

const CharacterItemAsset& ItemAssetsFactory::GetCharacterItemAsset(std::string_view itemId) const {
  // Stands in for unknown characters. It is static because the method returns a reference, which
  // needs an object that outlives the call.
  static const CharacterItemAsset plain = [] {
    CharacterItemAsset character;
    character.Color = core::Gradient::EvenlySpaced(
        std::array{core::Color::FromBytes(0x82, 0x91, 0xAE), core::Color::FromBytes(0x56, 0x65, 0x8A)});
    return character;
  }();
  // The item stays alive after this local pointer is gone because _items holds it too. Don't keep
  // the returned reference across LoadRemoteItems, which can replace the item. An id of another
  // type throws.
  const auto character = _items.GetAssetById<CharacterItemAsset>(itemId);
  return character ? *character : plain;
}

bool ItemAssetsFactory::IsCeremonyCharacter(std::string_view itemId) const {
  // Asking for the type first avoids the exception for other items and the crash report for
  // unknown ids.
  if (!_items.Is<CharacterItemAsset>(itemId)) return false;
  const CharacterItemAsset& character = GetCharacterItemAsset(itemId);
  return character.IsLegendary || character.IsSpecialGuest;
}

// Legends are called by their last name.
ui::LocalizedString ItemAssetsFactory::GetCharacterSurname(std::string_view itemId) const {
  ui::LocalizedString name = GetItemName(itemId);
  if (!_items.Is<CharacterItemAsset>(itemId) || !GetCharacterItemAsset(itemId).IsLegendary) return name;
  const size_t space = name.Text.find(' ');
  // Only a name with exactly one space is cut: "First Last" becomes "Last", but "First Middle
  // Last" stays whole, as it isn't clear where the surname begins. Without a space the first test
  // fails, and the second search isn't made.
  const bool hasTwoParts = space != name.Text.npos && name.Text.find(' ', space + 1) == name.Text.npos;
  return ui::Localizer::Localize(hasTwoParts ? name.Text.substr(space + 1) : name.Text);
}

bool ItemAssetsFactory::IsCharacterBundleLoaded(std::string_view itemId) const {
  return _library->GetLoadedAssetBundleWrapper(GetItemBundleName(itemId)) != nullptr;
}

// Doesn't start a download: the result is null until the character's bundle is loaded. This is the
// picture for the end of the game, whereas GetCharacterSpritePromise asks for the one on the card.
std::shared_ptr<ui::Sprite> ItemAssetsFactory::GetCharacterSprite(std::string_view itemId) const {
  const CharacterItemAsset& character = GetCharacterItemAsset(itemId);
  return _library->GetLoadedAssetBundleWrapper(character.ItemAssetBundleName())
             ? ui::Sprites::Find(character.EndGameSpriteAssetName)
             : nullptr;
}

std::shared_ptr<ui::Sprite> ItemAssetsFactory::GetCharacterCardSprite(std::string_view itemId) const {
  const CharacterItemAsset& character = GetCharacterItemAsset(itemId);
  // A character without a card picture gives null even if the bundle is loaded.
  return !character.CharacterCardSpriteAssetName.empty() &&
                 _library->GetLoadedAssetBundleWrapper(character.ItemAssetBundleName())
             ? ui::Sprites::Find(character.CharacterCardSpriteAssetName)
             : nullptr;
}

SpritePromise ItemAssetsFactory::GetCharacterSpritePromise(std::string_view itemId) const {
  const CharacterItemAsset& character = GetCharacterItemAsset(itemId);
  return Promise(character.ItemAssetBundleName(), character.CharacterCardSpriteAssetName);
}

SpritePromise ItemAssetsFactory::GetCharacterItemLargeSpritePromise(std::string_view itemId) const {
  const CharacterItemAsset& character = GetCharacterItemAsset(itemId);
  return Promise(character.ItemAssetBundleName(), character.CharacterLargeSpriteAssetName);
}

SpritePromise ItemAssetsFactory::GetCharacterUnlockSignatureSprite(std::string_view itemId) const {
  // The art of the move has a bundle of its own, so the character's bundle isn't needed for it.
  const CharacterSignatureMoveData& move = GetCharacterItemAsset(itemId).CharacterSignatureMoveData;
  return Promise(move.SignatureMoveAssetBundle, move.UnlockSignatureSpriteAssetName);
}

SpritePromise ItemAssetsFactory::GetCharacterProgressSignatureSprite(std::string_view itemId) const {
  const CharacterSignatureMoveData& move = GetCharacterItemAsset(itemId).CharacterSignatureMoveData;
  return Promise(move.SignatureMoveAssetBundle, move.ProgressSignatureSpriteAssetName);
}

// Outfits

ui::LocalizedString ItemAssetsFactory::GetSkinName(std::string_view skinId) const {
  const auto skin = _items.GetAssetById<SkinAsset>(skinId);
  // The outfit's text takes the name of its character as an argument.
  return skin ? ui::Localizer::Localize(skin->ItemNameKey, {GetItemName(skin->Character)})
              : ui::LocalizedString();
}

bool ItemAssetsFactory::IsSkinDownloaded(std::string_view skinId) const {
  return _library->GetLoadedAssetBundleWrapper(GetItemBundleName(skinId)) != nullptr;
}

SpritePromise ItemAssetsFactory::GetSkinSprite(std::string_view skinId) const {
  const auto skin = _items.GetAssetById<SkinAsset>(skinId);
  // Names "outfit" as the default picture. The key visual below is requested without one.
  return skin ? Promise(skin->AssetBundleName, skin->ItemSpriteAssetName, "outfit") : nullptr;
}

SpritePromise ItemAssetsFactory::GetSkinKeyVisualSprite(std::string_view skinId) const {
  const auto skin = _items.GetAssetById<SkinAsset>(skinId);
  return skin ? Promise(skin->AssetBundleName, skin->KeyVisualSpriteAssetName) : nullptr;
}

// Strings

int32_t ItemAssetsFactory::GetStringOrder(std::string_view stringItemId) const {
  // Greater than any usual order, so that unknown strings come last in an ascending sort. They are
  // tested with HasItemAsset first, because GetAssetById would report them and return null.
  constexpr int32_t last = (1 << 30) - 1;
  return _items.HasItemAsset(stringItemId) ? _items.GetAssetById<StringsItemAsset>(stringItemId)->Order
                                           : last;
}

int32_t ItemAssetsFactory::GetStringOrderForPurchase(std::string_view stringItemId) const {
  // The rookie string comes after all others, even the unknown ones: 2147483647 against
  // 1073741823.
  return stringItemId == metagame::ItemConfigCollection::ROOKIE_STRING_ID
             ? std::numeric_limits<int32_t>::max()
             : GetStringOrder(stringItemId);
}

std::shared_ptr<ui::Sprite> ItemAssetsFactory::GetStringIconSprite(std::string_view itemId) const {
  const auto strings = _items.GetAssetById<StringsItemAsset>(itemId);
  if (!strings) return nullptr;
  // Until the string's bundle is loaded, the low-resolution icon takes its place, so the caller
  // has something to show at once.
  return ui::Sprites::Find(_library->GetLoadedAssetBundleWrapper(strings->ItemAssetBundleName())
                               ? strings->ItemIconSpriteAssetName
                               : strings->ItemIconSpriteLowResAssetName);
}

SpritePromise ItemAssetsFactory::GetStringIconSpritePromise(std::string_view itemId) const {
  const auto strings = _items.GetAssetById<StringsItemAsset>(itemId);
  return strings ? Promise(strings->ItemAssetBundleName(), strings->ItemIconSpriteAssetName, "locked_string")
                 : nullptr;
}

SpritePromise ItemAssetsFactory::GetStringIconPerspectiveSprite(std::string_view itemId) const {
  const auto strings = _items.GetAssetById<StringsItemAsset>(itemId);
  return strings ? Promise(strings->ItemAssetBundleName(), strings->ItemIconPerspectiveSpriteAssetName)
                 : nullptr;
}

// Boosters

SpritePromise ItemAssetsFactory::GetBoosterSprite(std::string_view boosterId, bool smallCard) const {
  const auto booster = _items.GetAssetById<BoostersAsset>(boosterId);
  if (!booster) return nullptr;
  // Both sizes come from the same bundle, which for shards is that of the signature moves.
  return Promise(booster->ItemAssetBundleName(),
                 smallCard ? booster->BoosterSmallSpriteAssetName : booster->ItemSpriteAssetName);
}

SpritePromise ItemAssetsFactory::GetBoosterBackground(std::string_view boosterId, bool smallCard) const {
  const auto booster = _items.GetAssetById<BoostersAsset>(boosterId);
  if (!booster) return nullptr;
  return Promise(booster->ItemAssetBundleName(), smallCard ? booster->BoosterSmallBackgroundSpriteAssetName
                                                           : booster->ItemBackgroundSpriteAssetName);
}

SpritePromise ItemAssetsFactory::GetBoosterRewardSprite(std::string_view boosterId) const {
  const auto booster = _items.GetAssetById<BoostersAsset>(boosterId);
  if (!booster) return nullptr;
  // The reward picture can be in another bundle than the booster's other art, so name and bundle
  // have to be taken together. The fallback is the large picture, not the one for small cards.
  return booster->BoosterRewardSpriteAssetName.empty()  // no picture of its own
             ? GetBoosterSprite(boosterId, false)
             : Promise(booster->BoosterRewardAssetBundleName, booster->BoosterRewardSpriteAssetName);
}

SpritePromise ItemAssetsFactory::GetTicketSprite(std::string_view kind, int32_t amount) const {
  // Picks the picture for the amount: "ticket" for one or less, "tickets" for two and
  // "ticket_pile" from three on. Names that don't end in "ticket" stay as they are, since they
  // have no such variants to choose from.
  const auto several = [amount](std::string picture) {
    if (amount > 1 && picture.ends_with("ticket")) picture += amount == 2 ? "s" : "_pile";
    return picture;
  };
  const auto ticket = _items.GetAssetById<TicketsAsset>(kind);
  const std::string common = several("ticket");
  // The common picture for the same amount is the default for the ticket's own.
  const auto own =
      ticket ? Promise(ticket->BundleName, several(ticket->ItemSpriteAssetName), common) : nullptr;
  // An unknown kind has no promise of its own and gets one that already holds the common picture,
  // so callers needn't expect null for it.
  return own ? own : Ready(ui::Sprites::Find(common));
}

std::pair<core::Color, core::Color> ItemAssetsFactory::GetBoosterColors(std::string_view boosterId) const {
  const auto booster = _items.GetAssetById<BoostersAsset>(boosterId);
  // Unknown boosters get a fully transparent gradient.
  return booster ? std::pair(booster->StartGradientColor, booster->EndGradientColor)
                 : std::pair(core::Color::Clear, core::Color::Clear);
}

// Dressed characters

EquippedVisualItemAssets ItemAssetsFactory::GetVisualItemAssets(std::span<const std::string> itemIds,
                                                                std::string_view skinId) const {
  EquippedVisualItemAssets equipped;
  for (const std::string& id : itemIds) {
    // The type of the place decides which items fit it, so each id lands in the place of its kind.
    // Ids that fit none, such as boosters, are skipped, and of two items of one kind the later
    // wins. The test with Is keeps GetAssetById from throwing on the many ids of other types.
    const auto take = [&]<class T>(std::shared_ptr<const T>& place) {
      if (_items.Is<T>(id)) place = _items.GetAssetById<T>(id);
    };
    take(equipped.Character);
    take(equipped.Racquet);
    take(equipped.Grip);
    take(equipped.Shoes);
    take(equipped.Strings);
    take(equipped.Wristband);
  }
  // The outfit comes only from skinId; one among the item ids has no effect.
  if (_items.Is<SkinAsset>(skinId)) equipped.SkinAsset = _items.GetAssetById<SkinAsset>(skinId);
  return equipped;
}

// Puts a part from a bundle on the look, over what is there. If the name is empty, the bundle
// isn't loaded or it lacks the part, the look stays unchanged.
void ItemAssetsFactory::Wear(Look& look, const std::string& bundle, std::string_view part) const {
  if (part.empty()) return;
  if (const auto wrapper = _library->GetLoadedAssetBundleWrapper(bundle))
    if (const auto found = wrapper->LoadAsset<LookPart>(part)) look.Wear(*found);
}

Look ItemAssetsFactory::GetLook(std::span<const std::string> itemIds, std::string_view skinId) const {
  const EquippedVisualItemAssets equipped = GetVisualItemAssets(itemIds, skinId);
  Look look;
  if (const auto& character = equipped.Character) {
    // The model can be built in, in the character's bundle or in both. The built-in look comes
    // first, so that the part from the bundle goes over it.
    if (const auto own = Look::Find(character->ModelTemplateAssetName)) look = *own;
    Wear(look, character->ItemAssetBundleName(), character->ModelTemplateAssetName);
  }
  // Kept before any item goes on, because an outfit may need the character's own shoes, wristbands
  // or armband back.
  const Look own = look;
  // These are put on by id and need no bundle. The raw pointers stay valid because equipped holds
  // the items.
  for (const IItemAsset* item : {static_cast<const IItemAsset*>(equipped.Racquet.get()),
                                 static_cast<const IItemAsset*>(equipped.Grip.get()),
                                 static_cast<const IItemAsset*>(equipped.Shoes.get()),
                                 static_cast<const IItemAsset*>(equipped.Wristband.get()),
                                 static_cast<const IItemAsset*>(equipped.Strings.get())})
    if (item) look.Wear(item->ItemId);
  // Follows the step by id, so that the material from the bundle has the last word on the strings.
  if (const auto& strings = equipped.Strings)
    Wear(look, strings->ItemAssetBundleName(), strings->MaterialAssetName);
  // The whole block depends on the outfit's bundle. Otherwise a missing outfit would still take
  // off the player's shoes and wristbands.
  if (const auto& skin = equipped.SkinAsset; skin && IsSkinDownloaded(skinId)) {
    // An outfit that overrides shoes hides the equipped pair: the character's own come back first,
    // and the outfit's part then goes over them. Without the flag the equipped shoes stay, unless
    // that part itself changes them.
    if (skin->OverridesShoes)
      std::tie(look.Shoe, look.Sole, look.Shoes) = std::tie(own.Shoe, own.Sole, own.Shoes);
    if (skin->OverridesWristband) std::tie(look.Wrist, look.Wristbands) = std::tie(own.Wrist, own.Wristbands);
    if (skin->OverridesArmband) look.Armband = own.Armband;
    Wear(look, skin->AssetBundleName, skin->SkinTemplateAssetName);
  }
  return look;
}

// Takes its arguments by value, since they are used again after the wait, when the caller's own
// may be gone.
core::Task<Look> ItemAssetsFactory::LoadLook(std::vector<std::string> itemIds, std::string skinId) const {
  const EquippedVisualItemAssets equipped = GetVisualItemAssets(itemIds, skinId);
  std::vector<std::string> bundles;
  // Only the character, the strings and the outfit have parts in bundles. GetLook puts on the rest
  // by id.
  if (equipped.Character) bundles.push_back(equipped.Character->ItemAssetBundleName());
  if (equipped.Strings) bundles.push_back(equipped.Strings->ItemAssetBundleName());
  if (equipped.SkinAsset) bundles.push_back(equipped.SkinAsset->AssetBundleName);
  co_await _library->LoadAssetBundles(std::move(bundles), BundleLoadIntent::ByDemand);
  // Looks the ids up again, and leaves out the parts of any bundle that still isn't loaded.
  co_return GetLook(itemIds, skinId);
}

VictoryCamera ItemAssetsFactory::GetVictoryCamera(std::span<const std::string> itemIds,
                                                  std::string_view skinId) const {
  const EquippedVisualItemAssets equipped = GetVisualItemAssets(itemIds, skinId);
  const auto find = [&](const std::string& bundle, const std::string& name) {
    const auto wrapper = name.empty() ? nullptr : _library->GetLoadedAssetBundleWrapper(bundle);
    return wrapper ? wrapper->LoadAsset<VictoryCamera>(name) : nullptr;
  };
  std::shared_ptr<const VictoryCamera> camera;
  // The outfit's camera goes before the character's, and the default one is used if neither is
  // found. Cameras in bundles that aren't loaded count as not found, so the bundles should be
  // loaded first, for instance with LoadLook.
  if (const auto& skin = equipped.SkinAsset) camera = find(skin->AssetBundleName, skin->VictoryCameraName);
  if (const auto& character = equipped.Character; character && !camera)
    camera = find(character->ItemAssetBundleName(), character->VictoryCameraTemplateName);
  return camera ? *camera : VictoryCamera();
}

std::vector<std::string> ItemAssetsFactory::OfferItems(std::string characterId,
                                                       const metagame::ItemConfigCollection& configs,
                                                       bool equipShoes) {
  using enum metagame::ItemType;
  // The ids fit GetLook and LoadLook. The set has no wristband, and without equipShoes the
  // character keeps the shoes of its own look.
  std::vector<std::string> ids{std::move(characterId), configs.GetStarterItemByType(RACKET).Id,
                               configs.GetStarterItemByType(GRIP).Id,
                               std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID)};
  if (equipShoes) ids.push_back(configs.GetStarterItemByType(SHOES).Id);
  return ids;
}

}  // namespace assets
