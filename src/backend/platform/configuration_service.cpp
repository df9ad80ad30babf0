#include "backend/controls.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace backend {

// A scope as operators wrote it, and above that what developers want of it. Null when nobody knows it.
static json::Value FindScope(const Platform& platform, const std::string& name) {
  const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
  if (!std::ranges::all_of(name, isPlain)) return {};  // and no path
  const std::filesystem::path file = platform.content / "platform" / (name + ".json");
  json::Value scope;
  try {
    if (const auto text = core::ReadFile(file)) scope = json::Parse(*text, file.string());
  } catch (const core::Error& error) {  // clients go on with the last one that they got
    logging::Error(error, "The configuration {scope} can't be read", {name});
  }
  const json::Value wanted = platform.controls.Scope(name);
  if (!wanted.IsObject()) return scope;
  if (!scope.IsObject()) return wanted;
  for (const auto& [key, value] : wanted.Members()) scope.Set(key, value);
  return scope;
}

void AddConfigurationService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/v1/configurations", JsonRoute([platform](const httplib::Request& request) {
               json::Value found = json::Object();
               const auto [first, last] = request.params.equal_range("configurationScopes");
               for (const auto& [key, scopes] : std::ranges::subrange(first, last))
                 for (const std::string_view part : core::Split(scopes, ','))  // "a, b"
                   if (const std::string name(core::Trim(part)); !found.Find(name))
                     if (const json::Value scope = FindScope(*platform, name); scope.IsObject())
                       found.Set(name, scope);
               return json::Object({{"configurations", found}});
             }));
}

}  // namespace backend
