/*
 * Draws a card that shows either a prize of the academy or the arrow to the next tier. Create
 * builds the parts of both once, and WithPrize and AsPromotion then switch between them by
 * filling, showing and hiding parts, so a card can be used again and again. The helpers derive
 * picture, title and rarity from the type of the prize. The tweens only move the arrow or turn the
 * card; what the card shows is up to the caller.
 */
#include "ui/screens/gacha/prize_card.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/format.h"
#include "engine/core/tween.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using assets::Ready;
using assets::SpritePromise;
using metagame::GachaPrize;
using metagame::GachaPrizeType;
using theme::Tone;

// Numbers outside 1 to 3 get a colour too: tier 0 looks like tier 1, and tier 5 like tier 3.
const Tone& GachaTierTone(int32_t tier) {
  return tier >= 3 ? Tone::Unique : tier == 2 ? Tone::Epic : Tone::Common;
}

std::shared_ptr<Sprite> TicketSprite(int32_t amount, std::string_view color) {
  static constexpr const char* names[] = {"ticket", "tickets", "ticket_pile"};
  // The colour is put before the name, so 2 with "orange_" finds "orange_ticket_pile". An amount
  // outside the table falls back to the single ticket, not to the nearest picture: 3 gives
  // "ticket", not the pile.
  return Sprites::Find(std::string(color) + names[amount >= 0 && amount < 3 ? amount : 0]);
}

// These are types for which PictureOf has no case and throws, so a type that is added there has to
// be allowed here as well.
bool GachaPrizeCardView::CanPresent(GachaPrizeType prizeType) {
  using enum GachaPrizeType;
  return prizeType != Undefined && prizeType != SignatureMove && prizeType != SignatureMoveShard;
}

namespace {

SpritePromise PictureOf(const ClientServices& services, const GachaPrize& prize) {
  const assets::ItemAssetsFactory& items = *services.ItemAssets;
  // An open prize names no particular item, so strings and outfits get a general picture instead
  // of a lookup by id.
  const bool isOpen = prize.PrizeID == GachaPrizeCardView::OpenId;
  switch (prize.PrizeType) {
    case GachaPrizeType::SoftCurrency: return Ready(assets::FeatureAssets::GetCoinsSprite(prize.Amount));
    case GachaPrizeType::HardCurrency: return Ready(assets::FeatureAssets::GetGemsSprite(prize.Amount));
    case GachaPrizeType::Item: {
      const auto* card = services.FeatureAssets->GetCardRarityAsset(prize.ItemRarity, prize.Amount);
      // Where no card asset fits the rarity and amount, the promise is null, just as AsPromotion
      // passes null for a card without a prize.
      return card ? Ready(Sprites::Find(card->SpriteAddress)) : nullptr;
    }
    case GachaPrizeType::String:
      return isOpen ? Ready(Sprites::Find("string")) : items.GetItemSprite(prize.PrizeID);
    case GachaPrizeType::Skin:
      return isOpen ? Ready(Sprites::Find("outfit")) : items.GetSkinSprite(prize.PrizeID);
    case GachaPrizeType::Chest:
      return services.BagAssets->GetBagSpritePromise(services.BagAssets->GetBagAssetsByType(prize.Chest));
    case GachaPrizeType::Booster: return items.GetBoosterRewardSprite(prize.PrizeID);
    case GachaPrizeType::Token: return items.GetTicketSprite(prize.TokenKind, 3);
    default:
      throw core::OutOfRange("a card can't show a prize of type " + std::string(core::Name(prize.PrizeType)));
  }
}

LocalizedString TitleOf(const GachaPrize& prize) {
  const auto several = [&](std::string_view nameKey) -> LocalizedString {
    const LocalizedString name = Localizer::Localize(nameKey);
    // The amount is added to the text while the name's language is kept, so the result is still
    // known to be in that language. Three of an item read as its name followed by " x3".
    return {name.Text + " x" + std::to_string(prize.Amount), name.Language};
  };
  switch (prize.PrizeType) {
    case GachaPrizeType::SoftCurrency:
      return LocalizedString("<sprite name=\"coin\"> " + core::FormatNumber(prize.Amount, "N0"));
    case GachaPrizeType::HardCurrency:
      return LocalizedString("<sprite name=\"gem\"> " + core::FormatNumber(prize.Amount, "N0"));
    case GachaPrizeType::Item:
      return several(metagame::MetagameItemRarityExtensions::GetNameKey(prize.ItemRarity));
    case GachaPrizeType::String: return several("card_string");
    case GachaPrizeType::Skin: return Localizer::Localize("outfit");
    case GachaPrizeType::Chest: return several("prize_bag");
    case GachaPrizeType::Booster: return several("shop_section_boosters_title");
    // Tokens have no case of their own, because their kind serves as the key of their name. Types
    // that can't be shown don't get this far, as WithPrize calls PictureOf first.
    default: return several(prize.TokenKind);
  }
}

// An outfit that is drawn at random only has the prize's rarity.
metagame::ItemRarity RarityOf(const ClientServices& services, const GachaPrize& outfit) {
  const metagame::SkinConfigCollection& outfits = *services.Configs->SkinsConfig;
  // An outfit that the configuration doesn't know also takes the prize's rarity, so GetSkinConfig
  // is only asked for known ids.
  if (outfit.PrizeID == GachaPrizeCardView::OpenId || !outfits.HasSkin(outfit.PrizeID))
    return outfit.ItemRarity;
  // Tiers are one higher than the values of the rarities: tier 3 becomes the rarity with the value
  // 2.
  return static_cast<metagame::ItemRarity>(outfits.GetSkinConfig(outfit.PrizeID).SkinTier - 1);
}

}  // namespace

// The parts of a prize and the arrow are all created visible, so WithPrize or AsPromotion has to
// follow before the card is shown. The picture and the glow are scaled by the width alone: a card
// 315 wide gets a picture of 189.
GachaPrizeCardView& GachaPrizeCardView::Create(theme::Parent parent, core::Vector2 size) {
  const float picture = size.x * 0.6f;
  Image& face = theme::CreatePanel(parent, size, theme::CardSurface(Tone::Common));
  face.takesTouches = false;
  face.GetObject().name = "PrizeCard";
  auto& card = face.GetObject().Add<GachaPrizeCardView>();
  card._face = &face;
  theme::Pin(theme::CreateIcon(face, "glow"), {0.5f, 0.6f}, {}, core::Vector2::One * (size.x * 0.85f));
  card._corner = &theme::Pin(theme::CreatePanel(face, {}, {}), {1, 1}, {-34, -34}, {44, 44});
  card._picture = &theme::Pin(RewardSpriteView::Create(face, picture), {0.5f, 0.62f}, {}, {picture, picture});
  card._strip = &theme::CreatePanel(face, {}, Surface(theme::Night.WithAlpha(0.75f)).Round(0, 26));
  card._strip->GetRect().SetAnchors({0, 0}, {1, 0});
  // The strip hangs on the lower edge with a margin of 6 at the sides and below. It reaches up to
  // 70, so it is 64 high.
  card._strip->GetRect().SetOffsets({6, 6}, {-6, 70});
  card._title = &theme::CreateText(*card._strip, "", theme::Strong(core::Color::White, 36));
  card._title->GetRect().Fill(10, 0, 10, 0);
  card._arrow = &theme::Place(theme::CreateIcon(face, "upgrade"), {}, {picture, picture});
  return card;
}

void GachaPrizeCardView::WithPrize(const Services& services, const GachaPrize& prize) {
  // The picture comes before any change, because PictureOf may throw; the card then still shows
  // what it showed before.
  const SpritePromise picture = PictureOf(*services, prize);
  _prize = prize;
  _face->surface.fill = GachaTierTone(prize.Tier).Fill();
  _picture->SetRewardSprite(picture);
  Localizer::ApplyLocalization(_title.Get(), TitleOf(prize));
  // Only outfits need the coloured corner. Items have a rarity too, but their picture and their
  // title already tell it.
  const bool hasRarity = prize.PrizeType == GachaPrizeType::Skin;
  _corner->GetObject().SetActive(hasRarity);
  if (hasRarity) _corner->surface = theme::PillSurface(RarityTone(RarityOf(*services, prize)));
  _strip->GetObject().SetActive(true);
  _arrow->GetObject().SetActive(false);
}

// Besides swapping the parts, this puts the arrow back to its resting place and size, since an
// earlier promotion may have left it 40 higher and a quarter larger.
void GachaPrizeCardView::AsPromotion(int32_t tier) {
  _prize.reset();
  _face->surface.fill = GachaTierTone(tier).Fill();
  _picture->SetRewardSprite(nullptr);
  _corner->GetObject().SetActive(false);
  _strip->GetObject().SetActive(false);
  _arrow->GetObject().SetActive(true);
  _arrow->GetRect().SetOffset({});
  _arrow->GetTransform().SetLocalScale(core::Vector3::One);
}

// Heights run from 0, at rest, to 1, fully risen. The start is read from the arrow's present
// offset, so a movement can turn back halfway: an offset of 20 is a height of 0.5, with a scale of
// 1.125.
core::Tween& GachaPrizeCardView::MoveArrow(float to, float duration) {
  constexpr float way = 40;
  return core::Tween::Run(*_arrow, duration,
                          [&arrow = *_arrow, from = _arrow->GetRect().Offset().y / way, to](float progress) {
                            // OutBack runs past its goal before it settles. A clamped
                            // interpolation would cut off that swing.
                            const float height = core::LerpUnclamped(from, to, progress);
                            arrow.GetRect().SetOffset({0, way * height});
                            arrow.GetTransform().SetLocalScale(core::Vector3::One * (1 + 0.25f * height));
                          })
      .Eased(core::Ease::OutBack);
}

// The turn is faked by shrinking the width to nothing. This half speeds up towards the edge and
// GetRotationInTween slows down from there, so with equal durations the two look like one turn,
// between which the caller can change the prize.
core::Tween& GachaPrizeCardView::GetRotationOutTween(float duration) {
  return core::TweenLocalScale(GetTransform(), {0, 1, 1}, duration).Eased(core::Ease::InSine);
}

core::Tween& GachaPrizeCardView::GetRotationInTween(float duration) {
  return core::TweenLocalScale(GetTransform(), core::Vector3::One, duration).Eased(core::Ease::OutSine);
}

}  // namespace ui
