#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// Shown once, when a character has won enough trophies for the grand tour.
bool IsGrandTourNew(const HubContext& hub);
core::Task<> ShowGrandTourUnlocked(const HubContext& hub);
void MarkGrandTourSeen(const HubContext& hub);

// A season of the grand tour has ended.
bool IsGrandTourSeasonOver(const HubContext& hub);
core::Task<> ShowGrandTourSeasonEnd(const HubContext& hub);
void MarkGrandTourSeasonSeen(const HubContext& hub);

}  // namespace ui
