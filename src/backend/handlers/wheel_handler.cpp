#include "backend/events/prize_wheels.h"
#include "backend/handlers/handlers.h"

namespace backend {

void AddWheelHandler(Routes& routes, Services& services) {
  routes.Add("metagame.wheelHandler.spinWheel", [&](const Request& request) {
    return PrizeWheels(services, request.Asker())
        .Spin(request.parameters.Text("groupedWheelID"), request.parameters.Text("wheelID"),
              request.parameters.Text("ticketID"));
  });
  routes.Add("metagame.wheelHandler.discardFreeTicket", [&](const Request& request) {
    PrizeWheels(services, request.Asker())
        .DiscardFreeTicket(request.parameters.Text("wheelID"), request.parameters.Text("ticketID"));
    return json::Object();
  });
  // Nothing is ever pending: each spin gives its prize at once.
  routes.Add("metagame.wheelHandler.getPendingRewards", [](const Request&) {
    return json::Object({{"rewards", json::Array({})}});
  });
}

}  // namespace backend
