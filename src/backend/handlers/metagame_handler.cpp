#include "backend/handlers/handlers.h"

namespace backend {

// The configuration documents for players' clients.
void AddMetagameHandler(Routes& routes, Services& services) {
  routes.Add("metagame.metagameHandler.get", [&](const Request& request) {
    constexpr size_t most = 200;  // games ask for some 60
    json::Value files = json::Object();
    const json::Value& wanted = request.parameters["files"];
    if (!wanted.IsObject()) throw Refusal(foundation::TarrowCodes::BadRequest, "no files are named");
    if (wanted.Size() > most) throw Refusal(foundation::TarrowCodes::BadRequest, "too many files at once");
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
