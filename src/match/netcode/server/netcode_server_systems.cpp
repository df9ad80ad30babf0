#include "match/netcode/server/netcode_server_systems.h"

namespace match {

void RegisterNetcodeServerSystems(SystemRegistry&) {}

}  // namespace match
