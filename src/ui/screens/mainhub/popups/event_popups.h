#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// Announces a bullseye event whose first run is free, once for each event.
bool IsBullseyeIntroDue(const HubContext& hub);
core::Task<> ShowBullseyeIntro(const HubContext& hub);
void MarkBullseyeIntroSeen(const HubContext& hub);

// Shows a string that operators feature: the most important one that the player hasn't seen.
bool IsFeaturedStringDue(const HubContext& hub);
core::Task<> ShowFeaturedString(const HubContext& hub);
void MarkFeaturedStringSeen(const HubContext& hub);

// Opens the prize wheels if the player has a spin.
bool IsWheelDue(const HubContext& hub);
core::Task<> ShowWheels(const HubContext& hub);

// A sale in the web shop, shown once a day.
bool IsSaleDue(const HubContext& hub);
core::Task<> ShowSale(const HubContext& hub);
void MarkSaleSeen(const HubContext& hub);

}  // namespace ui
