#pragma once

#include "match/netcode/replay/replay.h"

namespace match {

class HistoryContext;
class ReplayContext;

struct ReplaySerializer {
  static std::vector<uint8_t> Serialize(const Replay& replay);

  // None for a replay of another version, or of another gameplay configuration than `localGameplayConfigHash`
  // when that is given: it would run differently here. A PacketError when the file is damaged.
  static std::optional<Replay> Parse(std::span<const uint8_t> file,
                                     std::optional<std::string_view> localGameplayConfigHash);

  // What a match has recorded.
  static std::vector<Replay::Input> ExtractInputsFromContext(const HistoryContext& history);
  static std::vector<Replay::ReceivedInputs> ExtractMessageHistoryFromContext(ReplayContext& replay);
  static std::vector<Replay::Snapshot> ExtractSnapshotsFromContext(ReplayContext& replay);
  static std::vector<ReplayInputState> ExtractInputStatesFromContext(ReplayContext& replay);
};

}  // namespace match
