/*
 * Turns a prize into what represents it on the reward screens: a colour tone and a card, with
 * turning rays as decoration. CreatePrizeCard chooses between two kinds of card, one for items and
 * one for everything else, and gives the second kind its background from PrizeTone.
 * CreateTurningRays is independent of the prize and takes its colour from the caller.
 */
#include "ui/screens/rewards/prize_card.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "ui/cards/consumable_card_view.h"
#include "ui/cards/item_card_view.h"
#include "ui/screens/consumables/wildcard_popups.h"

namespace ui {

// Returns a reference whose address CreatePrizeCard passes on to the card. A new case must
// therefore return a tone that outlives the call, not a local one.
const theme::Tone& PrizeTone(const BagItemPrizeData& prize) {
  switch (prize.PrizeType) {
    case PrizeTypeEnum::Currency:
      return prize.ItemID == metagame::RewardIds::kHardCurrencyRewardId ? theme::Tone::Violet
                                                                        : theme::Tone::Blue;
    case PrizeTypeEnum::String: return theme::Tone::Stamina;
    case PrizeTypeEnum::Ticket:
    case PrizeTypeEnum::Title: return theme::Tone::Orange;
    case PrizeTypeEnum::Booster:
      return prize.IsWildcard() ? WildcardKind::Of(prize.ItemID).Tone : theme::Tone::Epic;
    default: return RarityTone(prize.Rarity);
  }
}

CardView& CreatePrizeCard(theme::Parent parent, core::Vector2 size, const BagItemPrizeData& prize,
                          PrizeCardPlace place, std::shared_ptr<MetagameAudioCollection> audio) {
  const bool isInBag = place == PrizeCardPlace::Bag;
  if (prize.IsItem()) {
    ItemCardView& card = ItemCardView::Create(parent, size);
    // Only item cards get the audio; for other prizes the argument stays unused.
    card.LinkAudioPlayer(std::move(audio));
    card.Setup(isInBag ? ItemCardKind::BagOpening : ItemCardKind::Summary,
               {.Rarity = prize.Rarity,
                .Sprite = prize.Sprite,
                .Forms = prize.Forms,
                .Name = prize.Name,
                .IsNew = prize.IsNewCard,
                .IsLegendaryChampion = prize.IsLegendaryChampion,
                .Attributes = prize.RelevantAttributes,
                .Level = prize.Level,
                .IsMaxLevel = prize.IsMaxLevel,
                .CopiesOwned = prize.QuantityOwned,
                .CopiesForUpgrade = prize.QuantityNextLevel,
                .CopiesEarned = prize.Quantity});
    return card;
  }
  ConsumableCardView& card = ConsumableCardView::Create(parent, size);
  card.Setup(isInBag ? ConsumableCardKind::BagOpening : ConsumableCardKind::Summary,
             {.Id = prize.ItemID,
              .Sprite = prize.Sprite,
              .Name = prize.Name,
              .Background = &PrizeTone(prize),
              .Quantity = prize.Quantity,
              .HasParticles = prize.IsWildcard()});
  return card;
}

Image& CreateTurningRays(theme::Parent parent, float size, core::Color color, float secondsARound) {
  Image& rays = theme::CreateIcon(parent, "rays", size);
  rays.color = color;
  // A full turn in each round, at an even speed, makes the end of one round match the start of the
  // next, so the repeating tween shows no jump or change of pace.
  core::Tween::Run(rays, secondsARound,
                   [rect = core::Ref<core::Transform>(&rays.GetTransform())](float progress) {
                     rect->SetLocalRotation(core::Quaternion::Euler(0, 0, -360 * progress));
                   })
      .Eased(core::Ease::Linear)
      .Looped(-1);
  return rays;
}

}  // namespace ui
