#pragma once

#include "engine/core/event.h"

namespace match {
class ClientMatch;
class GameplayClient;
}  // namespace match

namespace ui {

// Raised for each match that is built, of any kind. The client is null for matches without a server.
inline core::Event<const std::shared_ptr<match::GameplayClient>&, const match::ClientMatch&> MatchBuilt;

}  // namespace ui
