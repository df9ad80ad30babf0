#pragma once

#include "backend/services.h"

namespace backend {

// Gives a new player once what the documents have for everybody, and forgets him. core::Error: the first mistake, with
// its document. Sound ones hold from now on, also for the calendar.
void CheckContent(Services& services);

}  // namespace backend
