#pragma once

namespace match {

class Contexts;
struct WorldConstants;

// The whole match at one moment: players, balls, game state. Recorded at the start of each rally, they pull a
// match that is run again back onto its recorded course.
struct ReplaySnapshotCodec {
  // None before the match has a game state, and for one that a replay file couldn't hold.
  static std::optional<std::vector<uint8_t>> Capture(Contexts& contexts);

  // Whether the match had another score. A PacketError when the data is damaged; then nothing has changed.
  static bool Apply(std::span<const uint8_t> data, Contexts& contexts, const WorldConstants& world);

  // A PacketError for a clock so far from the match's that catching up would never end.
  static void CheckTick(int32_t tick, Contexts& contexts);
};

}  // namespace match
