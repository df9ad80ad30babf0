#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"
#include "metagame/model/asset.h"
#include "metagame/model/events/events_list.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class EventCardView;

// The look of a boss mode event, from a record that operators create for the event. Fields that the record
// leaves out keep the game's own values.
struct BossModeAssets {
  BossModeAssets();                 // the game's own look
  core::Gradient HeaderBackground;  // of the event's screen and card, from top to bottom
};

using BossModeAssetsPromise = assets::AssetPromise<const BossModeAssets>::Pointer;

// Gives the game's own look at first, and the event's look once it is loaded.
BossModeAssetsPromise LoadBossModeAssets(const Services& services, const metagame::Asset& asset);

void DressBossModeCard(EventCardView& card, const HubContext& hub, const metagame::EventItem& event);

}  // namespace ui
