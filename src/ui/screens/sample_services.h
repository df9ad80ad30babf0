#pragma once

#include "ui/framework/client_services.h"

namespace ui {

// A session of a seasoned player on a back end in this process, for pictures and tests. It begins anew with each
// call, and ends with the record. `player` names the document that says what he has: another one is "new_player".
// The unit `session` has the function, so whoever calls it links that.
std::shared_ptr<ClientServices> SampleServices(const std::string& player = "seasoned_player");

}  // namespace ui
