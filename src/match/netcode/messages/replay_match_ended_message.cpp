/*
 * Writes and reads the scores and forfeits as two runs of team and value pairs, with a single
 * 16-bit count in front that serves both.
 */
#include "match/netcode/messages/replay_match_ended_message.h"

namespace match {

void ReplayMatchEndedMessage::Serialize(INetworkWriter& writer) const {
  writer.Write(static_cast<int16_t>(scores.size()));
  for (const auto& [team, score] : scores) {
    writer.Write(static_cast<int16_t>(team));
    writer.Write(static_cast<int16_t>(score));
  }
  // Goes through scores again, not forfeited, so that the run matches the count. A team without a
  // forfeit entry travels as false, and is present in both maps after reading.
  for (const auto& [team, score] : scores) {
    writer.Write(static_cast<int16_t>(team));
    writer.Write(forfeited.contains(team) && forfeited.at(team));
  }
}

void ReplayMatchEndedMessage::Deserialize(INetworkReader& reader) {
  scores.clear();
  forfeited.clear();
  const int32_t count = wire::CheckedCount(reader.ReadInt16());
  for (int32_t i = 0; i < count; ++i) {
    const auto team = static_cast<Team>(reader.ReadInt16());
    scores[team] = reader.ReadInt16();
  }
  for (int32_t i = 0; i < count; ++i) {
    const auto team = static_cast<Team>(reader.ReadInt16());
    forfeited[team] = reader.ReadBoolean();
  }
}

}  // namespace match
