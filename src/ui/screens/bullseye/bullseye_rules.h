#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

// The guide to the bullseye event, page by page.
ViewController::Pointer CreateBullseyeRulesViewController(const Services& services);

}  // namespace ui
