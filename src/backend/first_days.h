#pragma once

#include "backend/services.h"

namespace metagame {
struct TourConfig;
}

namespace backend {

// Lets a new player of this tour do what everybody does in their first days and, if the tour is the last one,
// what players do in higher leagues. Throws a core::Error for the first step that the documents make fail.
// Call this in Services::Try, which forgets the player.
void TryFirstDays(Services& services, const metagame::TourConfig& tour);

}  // namespace backend
