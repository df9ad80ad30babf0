#pragma once

#include "ui/framework/client_services.h"

namespace ui {

class Sprite;

// These return the picture of the shop's pack whose amount is nearest.
std::shared_ptr<Sprite> PictureOfCoins(const Services& services, int32_t coins);
std::shared_ptr<Sprite> PictureOfGems(const Services& services, int32_t gems);

}  // namespace ui
