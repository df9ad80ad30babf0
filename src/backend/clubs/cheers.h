#pragma once

#include "backend/services.h"

namespace backend {

// A player's request for cheers from the club, which let the bag that is being unlocked open sooner. It stays
// in the player's document until that bag opens or the player leaves the club. Who has cheered belongs to the
// bag: joining another club doesn't reset it.
class CheerRequest {
 public:
  // Returns false if a player can't have an open request. Their summary is enough to tell.
  static bool MayBeOpen(const Services& services, const Player& summary);
  // Returns nullopt if the player has no open request.
  static std::optional<CheerRequest> Of(Services& services, Player& player);
  static CheerRequest Create(Services& services, Player& player, int32_t slot);  // tells the club

  const std::string& Id() const { return _data.At("id").Text(); }
  bool CanBeCheeredBy(const Player& member) const;
  int64_t Cheer(Player& member);  // returns the coins that the member earns
  json::Value ToJson(const std::string& readerId) const;
  void Leave();                                                          // the player leaves; tells the club
  static void Forget(Services& services, Player& player, int32_t slot);  // the bag opens; tells the club

 private:
  int64_t CoinsFor(Player& member, const json::Value& cheer) const;
  void End();
  void PushEnd() const;
  CheerRequest(Services& services, Player& player, json::Value data)
      : _services(services), _player(player), _data(std::move(data)) {}
  void Tell(const char* what, const std::function<json::Value(const std::string& memberId)>& payload) const;

  Services& _services;
  Player& _player;
  json::Value _data;  // {"id", "slot", "createdAt", "cheeredBy": [ids]}, "isClosed" after Leave
};

}  // namespace backend
