#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// These introduce the shop's trades, each once: the trade of spare cards, and that of strings.
bool IsCardTradeDue(const HubContext& hub);
core::Task<> ShowCardTrade(const HubContext& hub);

bool IsStringTradeDue(const HubContext& hub);
core::Task<> ShowStringTrade(const HubContext& hub);
void MarkStringTradeSeen(const HubContext& hub);

}  // namespace ui
