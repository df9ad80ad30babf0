#include "backend/events/prize_wheels.h"
#include "backend/platform/player_route.h"

namespace backend {

// The prize wheels of the player who asks.
void AddWheelService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/api/v1/games/[^/]+/player/[^/]+/wheels",
             PlayerRoute(platform, [](const PlayerRequest& request) {
               return PrizeWheels(request.services, request.Asker()).Answer();
             }));
}

}  // namespace backend
