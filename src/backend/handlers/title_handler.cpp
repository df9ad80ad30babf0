#include "backend/handlers/handlers.h"
#include "backend/titles.h"

namespace backend {

// Titles that players wear beside their names. The Wallet gives new ones.
void AddTitleHandler(Routes& routes, Services& services) {
  routes.Add("metagame.titlesHandler.getTitlesConfig",
             [&](const Request&) { return services.documents.Content("titles"); });
  routes.Add("metagame.titlesHandler.equipTitle", [](const Request& request) {
    const std::string id = request.parameters.Text("titleId");
    if (id.empty()) throw Refusal(foundation::TarrowCodes::BadRequest, "which title?");
    if (!Titles(request.Asker()).Wear(id))
      throw Refusal(foundation::TarrowCodes::Forbidden, "the player doesn't have this title");
    return json::Object();
  });
  routes.Add("metagame.titlesHandler.unequipTitle", [](const Request& request) {
    Titles(request.Asker()).Wear("");
    return json::Object();
  });
}

}  // namespace backend
