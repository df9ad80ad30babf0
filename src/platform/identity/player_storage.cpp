#include "platform/identity/player_storage.h"

#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "foundation/device/current_device.h"
#include "foundation/values/generators.h"

// Both "publicId" and "accountId" are the account's id. "accountId" is read last, so it wins.
FIELDS(platform::PlatformPlayer, {"name", &R::Name}, {"publicId", &R::AccountId},
       {"accountId", &R::AccountId}, {"privateId", &R::PrivatePlayerId}, {"bannedUntil", &R::BannedUntil},
       {"banReason", &R::BanReason})

namespace platform {

namespace {

// Returns the account id that an earlier version of the game has stored, or else a new one.
std::string FirstAccountId() {
  for (const std::string_view key : {"Qel.Core.PlayerProfile.PlayerId", "Orvane.PlayerProfile.PlayerId"})
    if (core::Preferences::Has(key)) {
      const std::string id = core::Preferences::GetText(key);
      if (!core::IsBlank(id)) return id;
      break;
    }
  return foundation::GuidGenerator().GenerateId();
}

}  // namespace

PlayerStorage::PlayerStorage(std::filesystem::path folder)
    : _folder(std::move(folder)), _file(_folder / "player_data.json") {}

PlatformPlayer PlayerStorage::Load(const std::string& customAccountId) const {
  if (customAccountId.empty())
    if (auto player = Read()) return std::move(*player);
  logging::Information("[Player] Generating new player data.");
  PlatformPlayer player;
  player.Name = foundation::CurrentDevice().model;
  player.PrivatePlayerId = foundation::GuidGenerator().GenerateId();
  player.AccountId = customAccountId.empty() ? FirstAccountId() : customAccountId;
  Save(player);
  return player;
}

std::optional<PlatformPlayer> PlayerStorage::Read() const {
  try {
    auto player = _file.Read<PlatformPlayer>();
    if (!player)
      logging::Information("[Player] No data found on storage.");
    else if (player->AccountId.empty())
      logging::Error("[Player] Data verification failed.");
    else
      return player;
  } catch (const std::exception& error) {
    logging::Error(error, "[Player] Data load failed.");
  }
  return std::nullopt;
}

void PlayerStorage::Save(const PlatformPlayer& player) const {
  try {
    std::filesystem::create_directories(_folder);
    _file.Write(player);
  } catch (const std::exception& error) {
    logging::Warning("[Player] Failed to save data due to IO error: {error}", {error.what()});
  }
}

}  // namespace platform
