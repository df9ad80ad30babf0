#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

// What players are told or asked once in a while.
namespace ui {

// Who skipped the first lessons has no name yet.
bool IsNameMissing(const HubContext& hub);
core::Task<> AskForName(const HubContext& hub);

// Whether he likes the game, after a victory.
bool IsRatingRequested(const HubContext& hub);
core::Task<> AskForRating(const HubContext& hub);

// Once for each version that has a successor.
bool IsGameUpdateAvailable(const HubContext& hub);
core::Task<> ShowGameUpdate(const HubContext& hub);

// A day on which all tours are free.
bool IsFreeGameDay(const HubContext& hub);
core::Task<> ShowFreeGameDay(const HubContext& hub);

// Whatever operators want to say: a popup by its name, once.
bool IsCustomPopupDue(const HubContext& hub);
core::Task<> ShowCustomPopup(const HubContext& hub);

// After a long time. Nothing else shows then.
bool IsWelcomeBackDue(const HubContext& hub);
core::Task<> ShowWelcomeBack(const HubContext& hub);

bool IsPromotionalVideoDue(const HubContext& hub);
core::Task<> ShowPromotionalVideo(const HubContext& hub);

}  // namespace ui
