#pragma once

#include "ui/framework/client_services.h"

namespace metagame {
struct PackReward;
}

namespace ui {

class RectTransform;

int32_t GetBagRerolls(const Services& services, const metagame::PackReward& reward);  // of the cards in them
// What is in a reward's bag, over the place that shows it; nothing for null.
void ShowBagTooltip(RectTransform* over, const Services& services, const metagame::PackReward& reward);

}  // namespace ui
