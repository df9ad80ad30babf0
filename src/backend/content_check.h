#pragma once

#include "backend/services.h"

namespace backend {

// Tries the documents out on a new player, who is then forgotten. Throws a core::Error for the first mistake,
// which names the document. If there is none, the event calendar follows these documents from now on.
void CheckContent(Services& services);

}  // namespace backend
