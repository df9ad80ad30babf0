#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

// What players are told or asked once in a while.
namespace ui {

// Players who skipped the first lessons have no name yet.
bool IsNameMissing(const HubContext& hub);
core::Task<> AskForName(const HubContext& hub);

// Asks after a victory whether the player likes the game.
bool IsRatingRequested(const HubContext& hub);
core::Task<> AskForRating(const HubContext& hub);

// Tells the player that a newer version is out. Shown once for each outdated version.
bool IsGameUpdateAvailable(const HubContext& hub);
core::Task<> ShowGameUpdate(const HubContext& hub);

// A day on which all tours are free.
bool IsFreeGameDay(const HubContext& hub);
core::Task<> ShowFreeGameDay(const HubContext& hub);

// A popup of the operators' own, chosen by its name and shown once.
bool IsCustomPopupDue(const HubContext& hub);
core::Task<> ShowCustomPopup(const HubContext& hub);

// For players who return after a long time. Nothing else is shown then. Newcomers first finish their lessons.
bool IsWelcomeBackDue(const HubContext& hub);
core::Task<> ShowWelcomeBack(const HubContext& hub);

bool IsPromotionalVideoDue(const HubContext& hub);
core::Task<> ShowPromotionalVideo(const HubContext& hub);

}  // namespace ui
