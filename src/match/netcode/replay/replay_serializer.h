#pragma once

#include "match/netcode/replay/replay.h"

namespace match {

class Contexts;

struct ReplaySerializer {
  static std::vector<uint8_t> Serialize(const Replay& replay);

  // None for a replay of another version, or of another gameplay configuration than `localGameplayConfigHash`
  // when that is given: it would run differently here. A PacketError when the file is damaged.
  static std::optional<Replay> Parse(std::span<const uint8_t> file,
                                     std::optional<std::string_view> localGameplayConfigHash);
};

// What a match has recorded so far: all of its replay but the configuration's hash.
Replay ExtractReplay(Contexts& contexts, const MatchData& match, const GameplayRemoteConfig& config,
                     const ReplayOutcome& outcome);

}  // namespace match
