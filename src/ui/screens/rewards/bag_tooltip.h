#pragma once

#include "ui/framework/client_services.h"

namespace metagame {
struct PackReward;
}

namespace ui {

class RectTransform;

// Returns how many rerolls the reward's bags allow.
int32_t GetBagRerolls(const Services& services, const metagame::PackReward& reward);
// Shows a tooltip over `over` with the content of the reward's bag. No-op without either of them.
void ShowBagTooltip(RectTransform* over, const Services& services, const metagame::PackReward& reward);

}  // namespace ui
