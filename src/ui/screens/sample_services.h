#pragma once

#include "ui/framework/client_services.h"

namespace ui {

// A session as a player may have it, for pictures and tests: nothing of it reaches a back end. Whoever adds a
// service to the record fills it here, too.
std::shared_ptr<ClientServices> SampleServices();

}  // namespace ui
