#include "backend/controls.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "backend/references.h"
#include "configuration/client_config.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/json_limit.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/unknown_members.h"
#include "foundation/modules/panic_system.h"

namespace backend {

namespace {

// Logs members of a scope that the game doesn't know, once for each change, as they have no effect.
class ScopeCheck {
 public:
  static constexpr const char *kClient = "client-config", *kNotice = "panic-system";

  void Look(const std::string& name, const std::string& text, const json::Value& scope) {
    if (name != kClient && name != kNotice) return;
    const std::scoped_lock lock(_mutex);
    if (std::exchange(_checked[name], text) == text) return;
    try {
      const json::UnknownMembers unknown;
      if (name == kClient)
        json::Read<configuration::ClientConfig>(scope, json::Lenient, name);
      else
        json::Read<foundation::PanicSystemConfig>(scope, json::Lenient, name);
      CheckMembers(unknown.places);
    } catch (const core::Error& error) {
      logging::Error(error, "Games pass over a part of the configuration {scope}", {name});
    }
  }

 private:
  std::mutex _mutex;
  std::map<std::string, std::string> _checked;
};

}  // namespace

// Returns a scope as operators wrote it, with the changes from controls.json. Null if there is none.
static json::Value FindScope(const Platform& platform, ScopeCheck& check, const std::string& name) {
  const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
  if (!std::ranges::all_of(name, isPlain)) return {};  // excludes paths
  const std::filesystem::path file = platform.content / "platform" / (name + ".json");
  json::Value scope;
  try {
    if (const auto text = core::ReadFile(file))
      check.Look(name, *text, scope = json::ParseUnlimited(*text, file.string()));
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
  const auto check = std::make_shared<ScopeCheck>();
  for (const char* name : {ScopeCheck::kClient, ScopeCheck::kNotice}) FindScope(*platform, *check, name);
  server.Get("/v1/configurations", JsonRoute([platform, check](const httplib::Request& request) {
               constexpr size_t most = 100;  // games ask for a few
               json::Value found = json::Object();
               std::set<std::string> asked;
               const auto [first, last] = request.params.equal_range("configurationScopes");
               for (const auto& [key, scopes] : std::ranges::subrange(first, last))
                 for (const std::string_view part : core::Split(scopes, ','))  // "a, b"
                   if (const std::string name(core::Trim(part)); asked.insert(name).second) {
                     if (asked.size() > most) throw HttpRefusal(413, "too many scopes at once");
                     if (const json::Value scope = FindScope(*platform, *check, name); scope.IsObject())
                       found.Set(name, scope);
                   }
               return json::Object({{"configurations", found}});
             }));
}

}  // namespace backend
