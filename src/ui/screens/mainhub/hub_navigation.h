#pragma once

#include "liveops/api/i_automated_navigation.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// The hub's places under the names that operators and external links use.
liveops::IAutomatedNavigation::Requests CreateHubNavigations(const HubRef& hub);

}  // namespace ui
