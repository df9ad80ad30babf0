#pragma once

#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// Opens what is known of a club over the social tab. `location`: from where, for reports.
void ShowClub(const HubContext& hub, const std::string& clubId, std::string_view location,
              std::string_view sharedBy = {});

}  // namespace ui
