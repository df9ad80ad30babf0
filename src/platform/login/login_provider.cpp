#include "platform/login/login_provider.h"

#include "engine/core/fields.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/device/secret_store.h"
#include "foundation/security/jwt_helper.h"

FIELDS(platform::PlayerInfoFromProvider, {"Id", &R::Id}, {"Token", &R::Token})

namespace platform {

bool ILoginProvider::HasReusableToken() const {
  const foundation::JWTHelper jwt;
  const std::string& token = GetUserToken();
  return std::ranges::count(token, '.') == 2 && jwt.IsJWTToken(token) && !jwt.IsTokenExpired(token);
}

std::optional<PlayerInfoFromProvider> ProviderStorage::Load() const try {
  const auto text = Secrets->Get(Name);
  if (!text) return std::nullopt;
  return json::Read<PlayerInfoFromProvider>(json::Parse(*text));
} catch (const core::Error& error) {
  logging::Error(error, "What a login provider kept can't be read");
  return std::nullopt;
}
void ProviderStorage::Save(const PlayerInfoFromProvider& player) const {
  core::Guarded("Keeping a provider's login", [&] { Secrets->Set(Name, json::Write(json::From(player))); });
}
void ProviderStorage::Delete() const {
  core::Guarded("Forgetting a provider's login", [&] { Secrets->Delete(Name); });
}

}  // namespace platform
