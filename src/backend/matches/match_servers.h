#pragma once

#include "backend/matches/current_matches.h"
#include "backend/matches/rooms.h"
#include "cluster/service_discovery.h"

namespace backend {

// Decides which match server takes the next match: one in the player's region, with the most free rooms.
// Servers that players may be unable to reach are used only if all others are full, and those that lately
// didn't answer come last.
class MatchServers {
 public:
  MatchServers(const Rooms& rooms, const Clock& clock) : _rooms(rooms), _clock(clock) {}

  // called when a server joins or leaves the cluster
  void OnServer(cluster::ServiceDiscoveryAction action, const cluster::Server& server);
  void OnNoAnswer(const std::string& serverId) { _silent[serverId] = _clock.Steady(); }

  struct Room {
    std::string serverId, region, host;
    uint16_t port = 0;
    int32_t index = 0;
  };
  // Returns nullopt if all are full. Servers of the region come first. Nobody else gets the room until the
  // server has had time to report it as taken.
  std::optional<Room> Reserve(std::string_view region, const std::set<std::string>& without = {});
  // True if there are servers that take matches, and none has a free room. Servers that lately didn't answer
  // count only if there are no others.
  bool AreFull() const;
  bool HasMatch(const CurrentMatches::Place& place) const;  // a server that was started again has none
  // Whether any player has joined a match there. Older servers don't report it, and count as reached.
  bool IsReached(const std::string& serverId) const;
  std::map<std::string, std::set<std::string>> HostsByRegion() const;

 private:
  struct Address {
    std::string host;
    uint16_t port = 0;
  };
  bool IsReserved(const std::string& serverId, int32_t room) const;
  bool IsSilent(const std::string& serverId) const;
  bool IsDoubtful(const std::string& serverId, const json::Value& metadata) const;
  std::vector<int32_t> FreeRooms(const std::string& serverId, const json::Value& metadata) const;

  const Rooms& _rooms;
  const Clock& _clock;
  std::map<std::string, Address> _servers;                       // by id
  std::map<std::string, int64_t> _silent;                        // since when, by server
  std::map<std::pair<std::string, int32_t>, int64_t> _reserved;  // when, by server and room
};

}  // namespace backend
