#pragma once

#include "devtools/pages/metagame_cheats_client.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/hub_context.h"

namespace devtools {

// What the menu's pages work on. The services are null before the first session and after the last.
struct DeveloperSession {
  ui::Services Services;
  MetagameCheatsClient Cheats;

  ui::HubRef Hub() const;  // null: he isn't there
  void Restart() const;

  // A value of the session's; without one what an empty value is.
  template <class F>
  auto Read(F&& read) const -> std::decay_t<decltype(read(*Services->Caches))> {
    if (!Services || !Services->Caches) return {};
    return read(*Services->Caches);
  }
};

}  // namespace devtools
