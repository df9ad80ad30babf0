#include "backend/players.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "foundation/security/crypto.h"
#include "foundation/values/generators.h"

namespace backend {

static std::string HashOf(std::string_view token) { return foundation::ToHex(foundation::Sha256(token)); }

Players::Players(std::filesystem::path folder) : _folder(std::move(folder)) {
  std::filesystem::create_directories(_folder);
  for (const auto& file : std::filesystem::directory_iterator(_folder)) try {
      if (file.path().extension() != ".json") continue;
      Player player{file.path().stem(), json::ParseFile(file.path())};
      _idsByToken[player.data.At("tokenHash").Text()] = player.id;
      _players.emplace(player.id, std::move(player));
    } catch (const core::Error& error) {
      logging::Error(error, "Unreadable player {file}", {file.path().string()});
    }
}

Players::Created Players::Create() {
  const std::string token = foundation::RandomHex(32), id = foundation::GuidGenerator().GenerateId();
  Player& player = _players[id];
  player = {id, json::Object({{"tokenHash", HashOf(token)},
                              {"privateId", foundation::RandomHex(8)},
                              {"name", "Player " + id.substr(0, 4)}})};
  _idsByToken[HashOf(token)] = id;
  Save(player);
  return {player, token};
}

Player* Players::Find(const std::string& id) {
  const auto player = _players.find(id);
  return player == _players.end() ? nullptr : &player->second;
}

Player* Players::FindByToken(std::string_view accessToken) {
  const auto id = _idsByToken.find(HashOf(accessToken));
  return id == _idsByToken.end() ? nullptr : Find(id->second);
}

void Players::Save(const Player& player) const {
  core::ReplaceFile(_folder / (player.id + ".json"), json::Write(player.data, 2));
}

}  // namespace backend
