#pragma once

#include "ui/cards/card_view.h"
#include "ui/screens/rewards/bag_item_prize_data.h"

namespace ui {

enum class PrizeCardPlace : uint8_t { Bag, Summary };

// The card of a prize: an item's as players know it, or that of anything else.
CardView& CreatePrizeCard(theme::Parent parent, core::Vector2 size, const BagItemPrizeData& prize,
                          PrizeCardPlace place, std::shared_ptr<MetagameAudioCollection> audio = nullptr);

// Of its frame and the light around it.
const theme::Tone& PrizeTone(const BagItemPrizeData& prize);

// "rays" behind what is celebrated, turning slowly.
Image& CreateTurningRays(theme::Parent parent, float size, core::Color color, float secondsARound = 40);

}  // namespace ui
