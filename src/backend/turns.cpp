#include "backend/turns.h"

#include <netinet/in.h>

namespace backend {

std::pair<uint32_t, std::string> CrowdOf(uint32_t address, const std::string& player) {
  return {address, address == htonl(INADDR_LOOPBACK) ? player : ""};
}

template <class Key, class Waiting>
typename std::map<Key, Waiting>::iterator Turns::Circle<Key, Waiting>::Next() {
  auto next = waiting.upper_bound(last);
  if (next == waiting.end()) next = waiting.begin();
  last = next->first;
  return next;
}

void Turns::Add(uint32_t address, const std::string& player, uint64_t session) {
  _crowds.waiting[CrowdOf(address, player)].waiting[player].push_back(session);
}

std::optional<uint64_t> Turns::Take() {
  if (_crowds.waiting.empty()) return std::nullopt;
  const auto crowd = _crowds.Next();
  Players& players = crowd->second;
  const auto player = players.Next();
  const uint64_t session = player->second.front();
  player->second.pop_front();
  if (player->second.empty()) players.waiting.erase(player);
  if (players.waiting.empty()) _crowds.waiting.erase(crowd);
  return session;
}

}  // namespace backend
