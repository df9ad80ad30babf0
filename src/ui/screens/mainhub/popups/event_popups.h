#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// The bullseye has begun, and the first run is free. Once for each event.
bool IsBullseyeIntroDue(const HubContext& hub);
core::Task<> ShowBullseyeIntro(const HubContext& hub);
void MarkBullseyeIntroSeen(const HubContext& hub);

// A string that operators put forward: the most important one that he hasn't seen.
bool IsFeaturedStringDue(const HubContext& hub);
core::Task<> ShowFeaturedString(const HubContext& hub);
void MarkFeaturedStringSeen(const HubContext& hub);

// A spin that he has at the prize wheels.
bool IsWheelDue(const HubContext& hub);
core::Task<> ShowWheels(const HubContext& hub);

// A sale of the shop on the web, once a day.
bool IsSaleDue(const HubContext& hub);
core::Task<> ShowSale(const HubContext& hub);
void MarkSaleSeen(const HubContext& hub);

}  // namespace ui
