#include "backend/handlers/handlers.h"

namespace backend {

// Titles that players wear beside their names. The Wallet gives new ones.
void AddTitleHandler(Routes& routes, Services& services) {
  const auto wear = [](const Request& request, const std::string& titleId) {
    Player& player = request.Asker();
    json::Value inventory = player.data.At("inventory"), titles = json::Array();
    bool isFound = titleId.empty();
    if (const json::Value& owned = inventory["titles"]; owned.IsArray())
      for (json::Value title : owned.Items()) {
        const bool isWanted = title["id"] == json::Value(titleId);
        isFound |= isWanted;
        title.Set("isEquipped", isWanted);
        titles.Add(title);
      }
    if (!isFound) throw Refusal(foundation::TarrowCodes::Forbidden, "the player doesn't have this title");
    inventory.Set("titles", titles);
    player.data.Set("inventory", inventory);
    return json::Object();
  };

  routes.Add("metagame.titlesHandler.getTitlesConfig",
             [&](const Request&) { return services.documents.Content("titles"); });
  routes.Add("metagame.titlesHandler.equipTitle", [wear](const Request& request) {
    const std::string id = request.parameters.Text("titleId");
    if (id.empty()) throw Refusal(foundation::TarrowCodes::BadRequest, "which title?");
    return wear(request, id);
  });
  routes.Add("metagame.titlesHandler.unequipTitle",
             [wear](const Request& request) { return wear(request, ""); });
}

}  // namespace backend
