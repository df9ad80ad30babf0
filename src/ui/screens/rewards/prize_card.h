#pragma once

#include "ui/cards/card_view.h"
#include "ui/screens/rewards/bag_item_prize_data.h"

namespace ui {

enum class PrizeCardPlace : uint8_t { Bag, Summary };

// Creates a prize's card: the usual item card for items, a simpler one for everything else.
CardView& CreatePrizeCard(theme::Parent parent, core::Vector2 size, const BagItemPrizeData& prize,
                          PrizeCardPlace place, std::shared_ptr<MetagameAudioCollection> audio = nullptr);

// The colours of the prize's card and of the light around it.
const theme::Tone& PrizeTone(const BagItemPrizeData& prize);

// The picture "rays", slowly turning behind a prize.
Image& CreateTurningRays(theme::Parent parent, float size, core::Color color, float secondsARound = 40);

}  // namespace ui
