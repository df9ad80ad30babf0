#pragma once

#include "ui/kit/localization/localized_string.h"

namespace metagame {
struct TourConfig;
}

namespace assets {

// "Tour 3", "Grand Tour".
ui::LocalizedString GetTourLabel(const metagame::TourConfig& tour);

}  // namespace assets
