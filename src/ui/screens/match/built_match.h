#pragma once

#include "engine/core/event.h"

namespace match {
class ClientMatch;
class GameplayClient;
}  // namespace match

namespace ui {

// For whoever looks into matches, of whichever kind. Who plays without a server has no client.
inline core::Event<const std::shared_ptr<match::GameplayClient>&, const match::ClientMatch&> MatchBuilt;

}  // namespace ui
