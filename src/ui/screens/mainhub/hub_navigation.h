#pragma once

#include "liveops/api/i_automated_navigation.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// The hub's places by the names that operators and links from outside call them.
liveops::IAutomatedNavigation::Requests CreateHubNavigations(const HubRef& hub);

}  // namespace ui
