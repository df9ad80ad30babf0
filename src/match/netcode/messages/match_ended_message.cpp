/*
 * Turns the results of a finished match into bytes and back, and derives a readable summary and
 * the football figures from them. Serialize writes a count, then every result through Write, then
 * two goal numbers for each result; Deserialize follows the same path through Read and rebuilds
 * the map by public id. The bytes carry no tags, so Write and Read must name the same fields in
 * the same order and with the same widths.
 */
#include "match/netcode/messages/match_ended_message.h"

namespace match {
namespace {

using wire::ReadField;
using wire::WriteField;

// Some lists of this message have 16-bit counts.
void WriteCount(INetworkWriter& writer, size_t count) { writer.Write(static_cast<int16_t>(count)); }
// Counts pass through wire::CheckedCount before they drive a loop.
int32_t ReadCount(INetworkReader& reader) { return wire::CheckedCount(reader.ReadInt16()); }

// The format is a 16-bit count, then each key followed by its value.
template <class Map>
void WriteShortMap(INetworkWriter& writer, const Map& map) {
  WriteCount(writer, map.size());
  for (const auto& [key, value] : map) {
    writer.Write(key);
    writer.Write(value);
  }
}

template <class Map>
Map ReadShortMap(INetworkReader& reader) {
  Map map;
  // The key is an argument of ReadField, so it is read before the value. If a key comes twice,
  // both values go into the same entry and the later one stays.
  for (int32_t left = ReadCount(reader); left > 0; --left) ReadField(reader, map[reader.ReadInt32()]);
  return map;
}

template <class Offer>
void WriteOffer(INetworkWriter& writer, const std::optional<Offer>& offer) {
  // An offer with an empty id counts as none: only a false flag is written, and it reads back as
  // nullopt.
  const bool isThere = offer && offer->HasOffer();
  writer.Write(isThere);
  if (isThere) writer.Write(*offer);
}

template <class Offer>
std::optional<Offer> ReadOffer(INetworkReader& reader) {
  if (!reader.ReadBoolean()) return std::nullopt;
  return reader.ReadMessage<Offer>();
}

// Writes everything in a result except its football goals, which Serialize adds after the last
// result.
void Write(INetworkWriter& writer, const EndMatchPlayerResult& result) {
  // The comma fold goes from left to right, so the order of the arguments is the order of the
  // bytes.
  const auto write = [&](const auto&... fields) { (WriteField(writer, fields), ...); };
  write(result.PublicId, result.TrophiesDelta, result.SoftCurrencyDelta, result.HardCurrencyDelta,
        result.Trophies, result.SoftCurrency, result.HardCurrency);
  // This count has 32 bits, while the one for the boosters below has 16. Read must keep the same
  // difference.
  write(static_cast<int32_t>(result.ConsumedItems.size()));
  for (const auto& item : result.ConsumedItems) write(item.ItemId, item.ItemAmount);
  // The win streak takes a 16-bit field, −1 for true and 0 for false, not the single byte of a
  // bool. Read accepts any value but 0 as true.
  write(static_cast<int16_t>(result.HasWinStreak ? -1 : 0));
  write(result.Score, result.PlayerId, result.PlayerName, result.TourId, result.Prize);
  WriteOffer(writer, result.Offer);
  WriteOffer(writer, result.ArenaOffer);
  write(result.Forfeited, result.Mu, result.Sigma, result.SlamPointsDelta, result.SlamPoints);
  WriteCount(writer, result.Boosters.size());
  for (const auto& booster : result.Boosters) {
    write(booster.Id, booster.AmountAvailable, booster.AmountConsumed);
  }
  write(result.SignatureMoveMatchStats.TotalTriggers);
  WriteShortMap(writer, result.SignatureMoveMatchStats.RallyResult);
  WriteShortMap(writer, result.SignatureMoveMatchStats.RallyTrigger);
  write(result.LeaguePoints);
}

// Mirrors Write step by step. Any change to a field, its place or its width has to be made in
// both. FootballGoals stays unset here and is filled in by Deserialize.
EndMatchPlayerResult Read(INetworkReader& reader) {
  EndMatchPlayerResult result;
  const auto read = [&](auto&... fields) { (ReadField(reader, fields), ...); };
  read(result.PublicId, result.TrophiesDelta, result.SoftCurrencyDelta, result.HardCurrencyDelta,
       result.Trophies, result.SoftCurrency, result.HardCurrency);
  // The loop appends entries one at a time, so data that ends early throws on the first missing
  // entry.
  for (int32_t left = wire::CheckedCount(reader.ReadInt32()); left > 0; --left) {
    auto& item = result.ConsumedItems.emplace_back();
    read(item.ItemId, item.ItemAmount);
  }
  result.HasWinStreak = reader.ReadInt16() != 0;
  read(result.Score, result.PlayerId, result.PlayerName, result.TourId, result.Prize);
  // An absent offer takes just its flag, so the arena offer's flag follows directly.
  result.Offer = ReadOffer<MatchEndOfferMessage>(reader);
  result.ArenaOffer = ReadOffer<MatchEndArenaOfferMessage>(reader);
  read(result.Forfeited, result.Mu, result.Sigma, result.SlamPointsDelta, result.SlamPoints);
  for (int32_t left = ReadCount(reader); left > 0; --left) {
    auto& booster = result.Boosters.emplace_back();
    read(booster.Id, booster.AmountAvailable, booster.AmountConsumed);
  }
  read(result.SignatureMoveMatchStats.TotalTriggers);
  result.SignatureMoveMatchStats.RallyResult = ReadShortMap<core::OrderedMap<int32_t, int32_t>>(reader);
  result.SignatureMoveMatchStats.RallyTrigger = ReadShortMap<core::OrderedMap<int32_t, float>>(reader);
  read(result.LeaguePoints);
  return result;
}

}  // namespace

// Files the results under their public ids. If two share an id, the later one replaces the
// earlier.
MatchEndedMessage::MatchEndedMessage(std::vector<EndMatchPlayerResult> results) {
  for (auto& result : results) {
    // The id is copied first, because moving the result may empty its PublicId before the map has
    // used it as the key.
    const std::string id = result.PublicId;
    Result.insert_or_assign(id, std::move(result));
  }
}

// The goals were added to the format later: they follow all the results.
void MatchEndedMessage::Serialize(INetworkWriter& writer) const {
  WriteCount(writer, Result.size());
  for (const auto& [id, result] : Result) Write(writer, result);
  // Both loops walk the same unchanged map, so the n-th pair of goals belongs to the n-th result.
  for (const auto& [id, result] : Result) {
    // A result without goals is written as 0 and 0, since the reader expects a pair for every
    // result.
    const FootballGoals goals = result.FootballGoals.value_or(FootballGoals());
    writer.Write(goals.Goals);
    writer.Write(goals.GoalsScore);
  }
}

void MatchEndedMessage::Deserialize(INetworkReader& reader) {
  // Results stay in a list until the goals are read, because those are matched by position. Filing
  // them by id at once could reorder or merge them. This message is assigned only at the end, so
  // an exception during reading leaves it as it was.
  std::vector<EndMatchPlayerResult> results;
  for (int32_t left = ReadCount(reader); left > 0; --left) results.push_back(Read(reader));
  for (auto& result : results) {
    const int32_t goals = reader.ReadInt32();
    // Goals are set for every result, so one that was sent without them comes back with zeros
    // instead of nullopt.
    result.FootballGoals = {goals, reader.ReadInt32()};
  }
  *this = MatchEndedMessage(std::move(results));
}

static std::string Describe(const EndMatchPlayerResult& result) {
  // With a delta of 30 and a total of 1230, trophies give ", trophies 30 to 1230". The parameters
  // are 64-bit because the soft currency total is.
  const auto change = [](const char* what, int64_t delta, int64_t total) {
    return std::string(", ") + what + " " + std::to_string(delta) + " to " + std::to_string(total);
  };
  return result.PlayerName + " in " + result.TourId + ": score " + std::to_string(result.Score) +
         (result.Forfeited ? ", forfeited" : "") + change("trophies", result.TrophiesDelta, result.Trophies) +
         change("soft currency", result.SoftCurrencyDelta, result.SoftCurrency) +
         change("hard currency", result.HardCurrencyDelta, result.HardCurrency);
}

std::string MatchEndedMessage::ToString() const {
  std::string text = "Message size: " + std::to_string(Result.size());
  // Each result takes two lines, its key and its description.
  for (const auto& [id, result] : Result) text += "\nDict Key: " + id + "\n " + Describe(result);
  return text;
}

// Collects the goals of both sides as far as they are known. Fields that can't be filled keep
// their defaults, and `isFootballMatch` is passed on without being checked against the results.
FootballMatchFinishedParameters MatchEndedMessage::BuildFootballMatchFinishedParameters(
    bool isFootballMatch, std::string_view playerId, std::string_view opponentId) const {
  FootballMatchFinishedParameters parameters{.IsFootballMatch = isFootballMatch};
  const auto goalsOf = [&](std::string_view id) {
    // `at` throws for an unknown id, so each use below comes after a `contains` check. A result
    // without goals counts as zero goals and zero points.
    return Result.at(id).FootballGoals.value_or(FootballGoals());
  };
  // Without the player's own result the opponent's goals are left out too, even if they are there.
  if (!Result.contains(playerId)) return parameters;
  parameters.PlayerGoalsScored = goalsOf(playerId).Goals;
  parameters.PlayerGoalPoints = goalsOf(playerId).GoalsScore;
  if (!Result.contains(opponentId)) return parameters;
  parameters.OpponentGoalsScored = goalsOf(opponentId).Goals;
  parameters.OpponentGoalPoints = goalsOf(opponentId).GoalsScore;
  return parameters;
}

}  // namespace match
