#pragma once

#include "match/netcode/replay/replay.h"

namespace match {

class Contexts;

struct ReplaySerializer {
  static std::vector<uint8_t> Serialize(const Replay& replay);

  // Returns nullopt for a replay of another version or, if `localGameplayConfigHash` is given, of another
  // gameplay configuration: it would run differently here. Throws PacketError if the file is damaged.
  static std::optional<Replay> Parse(std::span<const uint8_t> file,
                                     std::optional<std::string_view> localGameplayConfigHash);
};

// What a match has recorded so far: all of its replay but the configuration's hash.
Replay ExtractReplay(Contexts& contexts, const MatchData& match, const GameplayRemoteConfig& config,
                     const ReplayOutcome& outcome);

}  // namespace match
