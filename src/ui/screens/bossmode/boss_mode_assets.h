#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"
#include "metagame/model/asset.h"
#include "metagame/model/events/events_list.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class EventCardView;

// How an event with giants looks. Operators make such a record for each, which the event names. What it leaves out is
// the game's own.
struct BossModeAssets {
  BossModeAssets();                 // the game's own
  core::Gradient HeaderBackground;  // of its screen and of its card, from above
};

using BossModeAssetsPromise = assets::AssetPromise<const BossModeAssets>::Pointer;

// At once the game's own look, later the event's.
BossModeAssetsPromise LoadBossModeAssets(const Services& services, const metagame::Asset& asset);

void DressBossModeCard(EventCardView& card, const HubContext& hub, const metagame::EventItem& event);

}  // namespace ui
