#pragma once

#include "backend/services.h"

namespace backend {

// A player's wish that his club makes the bag that he waits for open sooner. It is in his document until that bag opens
// or he leaves the club. The count belongs to the bag: another club can't begin it anew.
class CheerRequest {
 public:
  // None: he has no open one.
  static std::optional<CheerRequest> Of(Services& services, Player& player);
  static CheerRequest Create(Services& services, Player& player, int32_t slot);  // tells the club

  const std::string& Id() const { return _data.At("id").Text(); }
  bool CanBeCheeredBy(const Player& member) const;
  int64_t Cheer(Player& member);  // returns the coins that it brings him
  json::Value ToJson(const Player& reader) const;
  void Leave();                                                          // he leaves the club, which hears it
  static void Forget(Services& services, Player& player, int32_t slot);  // that bag opens; tells the club

 private:
  int64_t CoinsFor(Player& member, const json::Value& cheer) const;
  void End();
  void TellOfEnd() const;
  CheerRequest(Services& services, Player& player, json::Value data)
      : _services(services), _player(player), _data(std::move(data)) {}
  void Tell(const char* what, const std::function<json::Value(const Player& member)>& payload) const;

  Services& _services;
  Player& _player;
  json::Value _data;  // {"id", "slot", "createdAt", "cheeredBy": [ids]}, "isClosed" once he has left the club
};

}  // namespace backend
