#include "backend/handlers/handlers.h"

namespace backend {

// The configuration documents for players' clients.
void AddMetagameHandler(Routes& routes, Services& services) {
  routes.Add("metagame.metagameHandler.get", [&](const Request& request) {
    json::Value files = json::Object();
    const json::Value& wanted = request.parameters["files"];
    if (!wanted.IsObject()) throw Refusal(foundation::TarrowCodes::BadRequest, "no files are named");
    for (const auto& [name, hash] : wanted.Members()) {
      const bool isSecret = name == "redemption_codes";
      files.Set(name, services.documents.Get(isSecret ? "" : name, json::ToText(hash)));
    }
    return json::Object({{"files", files}});
  });

  routes.Add("metagame.metagameHandler.getSegmentedConfigs", [&](const Request&) {
    return json::Object({{"toursConfig", services.documents.Get("tours", "")}});
  });
}

}  // namespace backend
