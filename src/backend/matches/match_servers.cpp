#include "backend/matches/match_servers.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

namespace backend {

constexpr int64_t kReservation = 10, kDoubt = 600, kSilence = 30;  // seconds

static bool SaysReached(const json::Value& metadata) { return metadata["reached"] != json::Value("no"); }

// A server that was full reports "occupied" until many rooms are free, but accepts matches before that.
static bool AcceptsMatches(const Rooms::Room& room) { return !room.shallEnd && room.status != "terminating"; }

static std::string RegionOf(const json::Value& metadata) {
  return metadata["region"].IsText() ? metadata["region"].Text() : "default";
}

void MatchServers::OnServer(cluster::ServiceDiscoveryAction action, const cluster::Server& server) {
  if (server.type != "game") return;
  // Forgets the rooms that a former process of this server had given out.
  std::erase_if(_reserved, [&](const auto& entry) { return entry.first.first == server.id; });
  if (action != cluster::ServiceDiscoveryAction::ServerAdded) {
    _servers.erase(server.id);
    _silent.erase(server.id);
    return;
  }
  try {
    const json::Value metadata = json::Parse(server.metadata, server.id);
    const int64_t port = metadata.At("port").Int();
    if (port <= 0 || port > UINT16_MAX) throw core::OutOfRange(std::to_string(port) + " is no port");
    _servers[server.id] = {metadata["host"].IsText() ? metadata["host"].Text() : server.hostname,
                           static_cast<uint16_t>(port)};
  } catch (const core::Error& error) {
    logging::Error(error, "Players can't reach match server {server}", {server.id});
  }
}

bool MatchServers::IsReserved(const std::string& serverId, int32_t room) const {
  const auto reserved = _reserved.find({serverId, room});
  return reserved != _reserved.end() && _clock.Steady() - reserved->second < kReservation;
}

bool MatchServers::IsSilent(const std::string& serverId) const {
  const auto silent = _silent.find(serverId);
  return silent != _silent.end() && _clock.Steady() - silent->second < kSilence;
}

// Whether the server's last match may be waiting for players who can't reach it.
bool MatchServers::IsDoubtful(const std::string& serverId, const json::Value& metadata) const {
  return !SaysReached(metadata) && std::ranges::any_of(_reserved, [&](const auto& entry) {
    return entry.first.first == serverId && _clock.Steady() - entry.second < kDoubt;
  });
}

bool MatchServers::IsReached(const std::string& serverId) const {
  return std::ranges::none_of(_rooms.All(), [&](const auto& entry) {
    const json::Value& metadata = entry.second.metadata;
    return metadata["tarrow_server_id"] == json::Value(serverId) && !SaysReached(metadata);
  });
}

bool MatchServers::HasMatch(const CurrentMatches::Place& place) const {
  if (IsReserved(place.serverId, place.room)) return true;
  return std::ranges::any_of(_rooms.All(), [&](const auto& entry) {
    const json::Value& metadata = entry.second.metadata;
    return metadata["tarrow_server_id"] == json::Value(place.serverId) &&
           metadata[std::to_string(place.room)] == json::Value("occupied");
  });
}

std::vector<int32_t> MatchServers::FreeRooms(const std::string& serverId, const json::Value& metadata) const {
  constexpr int32_t mostOfAServer = 10'000;  // limit for what a server reports
  const int32_t most = core::ParseNumber<int32_t>(json::ToText(metadata["max_matches"])).value_or(0);
  const json::Value occupied("occupied");
  std::vector<int32_t> free;
  for (int32_t room = 0; room < std::min(most, mostOfAServer); ++room)
    if (metadata[std::to_string(room)] != occupied && !IsReserved(serverId, room)) free.push_back(room);
  return free;
}

bool MatchServers::AreFull() const {
  bool doesAnyAnswer = false, isAnySilent = false, hasSilentRoom = false;
  for (const auto& [name, room] : _rooms.All()) {
    const std::string id = json::ToText(room.metadata["tarrow_server_id"]);
    if (!AcceptsMatches(room) || !_servers.contains(id)) continue;
    const bool hasRoom = !FreeRooms(id, room.metadata).empty();
    if (IsSilent(id)) {
      isAnySilent = true;
      hasSilentRoom |= hasRoom;
    } else if (hasRoom) {
      return false;
    } else {
      doesAnyAnswer = true;
    }
  }
  return doesAnyAnswer || (isAnySilent && !hasSilentRoom);
}

std::optional<MatchServers::Room> MatchServers::Reserve(std::string_view region,
                                                        const std::set<std::string>& without) {
  std::optional<Room> best;
  std::tuple<bool, bool, bool, size_t> bestRank;
  for (const auto& [name, room] : _rooms.All()) {
    const std::string id = json::ToText(room.metadata["tarrow_server_id"]);
    const auto server = _servers.find(id);
    if (!AcceptsMatches(room) || server == _servers.end() || without.contains(id)) continue;
    const std::vector<int32_t> free = FreeRooms(id, room.metadata);
    const std::tuple rank(!IsSilent(id), !IsDoubtful(id, room.metadata), RegionOf(room.metadata) == region,
                          free.size());
    if (free.empty() || (best && rank <= bestRank)) continue;
    bestRank = rank;
    best = {id, RegionOf(room.metadata), server->second.host, server->second.port, free.front()};
  }
  if (best) _reserved[{best->serverId, best->index}] = _clock.Steady();
  return best;
}

std::map<std::string, std::set<std::string>> MatchServers::HostsByRegion() const {
  std::map<std::string, std::set<std::string>> hosts;
  for (const auto& [name, room] : _rooms.All()) {
    const auto server = _servers.find(json::ToText(room.metadata["tarrow_server_id"]));
    if (server != _servers.end()) hosts[RegionOf(room.metadata)].insert(server->second.host);
  }
  return hosts;
}

}  // namespace backend
