#pragma once

#include "devtools/pages/metagame_cheats_client.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/hub_context.h"

namespace devtools {

// What the menu's pages work on. The services are null before the first session and after the last.
struct DeveloperSession {
  ui::Services Services;
  MetagameCheatsClient Cheats;

  ui::HubRef Hub() const;  // null unless the home screen is open
  void Restart() const;

  // Reads a value from the session's caches. Returns an empty value without a session.
  template <class F>
  auto Read(F&& read) const -> std::decay_t<decltype(read(*Services->Caches))> {
    if (!Services || !Services->Caches) return {};
    return read(*Services->Caches);
  }
};

}  // namespace devtools
