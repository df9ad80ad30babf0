#pragma once

namespace match {

class Contexts;
struct WorldConstants;

// Snapshots of the whole match: players, balls, game state. Recorded at the start of each rally, they bring a
// match that is run again back onto its recorded course.
struct ReplaySnapshotCodec {
  // Returns nullopt if the match has no game state yet, or if the snapshot is too large for a replay file.
  static std::optional<std::vector<uint8_t>> Capture(Contexts& contexts);

  // Returns whether the score was different. Throws PacketError, before any change, if the data is damaged.
  static bool Apply(std::span<const uint8_t> data, Contexts& contexts, const WorldConstants& world);

  // Throws PacketError if the tick is so far from the match's that catching up would never end.
  static void CheckTick(int32_t tick, Contexts& contexts);
};

}  // namespace match
