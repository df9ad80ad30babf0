#include "platform/identity/device_accounts.h"

#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "foundation/security/crypto.h"

FIELDS(platform::DeviceAccount, {"id", &R::Id}, {"name", &R::Name}, {"token", &R::Token},
       {"accessToken", &R::AccessToken}, {"friends", &R::Friends}, {"next", &R::Next})
FIELDS(platform::AdvertisingId, {"id", &R::id}, {"limited", &R::isTrackingLimited})

namespace platform {

json::Value DeviceAccounts(std::string_view entry) try {
  const auto text = core::ReadFile(core::Folders::Data() / "device-accounts.json");
  return text ? json::Parse(*text, "device-accounts.json")[entry] : json::Value();
} catch (const core::Error& error) {
  logging::Error(error, "The device's accounts can't be read");
  return {};
}

// Makes a token like those of the login libraries, but unsigned.
static std::string MakeJWT(const std::string& id) {
  const auto part = [](const json::Value& claims) {
    std::string text = foundation::ToBase64(json::Write(claims));
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    std::erase(text, '=');
    return text;
  };
  const int64_t end = core::DateTime::Now().UnixSeconds() + 3600;
  return part(json::Object({{"alg", "none"}})) + "." + part(json::Object({{"sub", id}, {"exp", end}})) + ".";
}

DeviceAccount ReadDeviceAccount(std::string_view provider) try {
  auto account = json::Read<DeviceAccount>(DeviceAccounts(provider), json::Lenient, "device-accounts.json");
  if (account.Token.empty() && !account.Id.empty()) account.Token = MakeJWT(account.Id);
  return account;
} catch (const core::Error& error) {
  logging::Error(error, "The device's account can't be read");
  return {};
}

std::optional<AdvertisingId> ReadAdvertisingId() try {
  const json::Value entry = DeviceAccounts("advertising");
  if (entry.IsNull()) return std::nullopt;
  return json::Read<AdvertisingId>(entry, json::Lenient, "device-accounts.json");
} catch (const core::Error& error) {
  logging::Error(error, "The device's advertising id can't be read");
  return std::nullopt;
}

DataCollectionConsentStatus ReadLegacyConsent() {
  return core::Parse<DataCollectionConsentStatus>(json::ToText(DeviceAccounts("consent")))
      .value_or(DataCollectionConsentStatus::Unknown);
}

}  // namespace platform
