/*
 * Puts made-up tournament data into the events cache, either as an offer or as a tournament the
 * player has already entered. Describe takes the next tournament from the cache, shifts its dates
 * so that the wanted hour is now, and renames it; DescribeGroup writes the standings around the
 * player. Since the result goes back into the cache, a later sample may start from an earlier one.
 * Entering ends with MoveTo, which can be called again to change the player's place.
 */
#include "ui/screens/tournament/sample_tournaments.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/frame.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/player/metagame_player_cache.h"

namespace ui {

namespace {

// New accounts receive events a little later.
void AwaitTournaments(const Services& services) {
  // Blocks until the cache is available. Posted work and frames are run here by hand, as the
  // caller can't go on meanwhile.
  while (!services->Caches->EventsCache->TournamentCache()->IsAvailable()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
}

// The back end's next tournament, with its dates moved.
json::Value Describe(const Services& services, const SampleTournament& sample) {
  AwaitTournaments(services);
  constexpr auto kind = metagame::MetagameEventType::Tournament;
  metagame::MetagameEventsCache& events = *services->Caches->EventsCache;
  // A list that has just arrived contains no event data until that is requested.
  if (!events.EventsList()->EventDataMap.contains(kind)) core::RunUntilEnded(events.UpdateTournament());
  json::Value tournament = events.EventsList()->EventDataMap.at(kind).At("nextTournament");
  const auto timeOf = [](const json::Value& round, const char* date) {
    return core::DateTime::Parse(round.At(date).Text()).value();
  };
  // The extra minute puts the change at the chosen hour just behind us: hour 40 means a start 2401
  // minutes ago, so a round of 40 hours ended a minute ago.
  const core::DateTime start =
      core::DateTime::FromUnixSeconds(services->Clock->Now()) - std::chrono::minutes(60 * sample.Hour + 1);
  // One shift for all dates keeps the rounds' lengths and the pauses between them. It needs at
  // least one round.
  const core::TimeSpan later = start - timeOf(tournament.At("rounds")[0], "startDate");
  json::Value rounds = json::Array();
  for (json::Value round : tournament.At("rounds").Items()) {
    // The tournament may be an earlier sample, which had a second qualification.
    if (rounds.Size() > 0 && rounds[rounds.Size() - 1]["type"] == round["type"]) continue;
    for (const char* date : {"startDate", "endDate", "limitDate"})
      round.Set(date, (timeOf(round, date) + later).Format("yyyy-MM-ddTHH:mm:ssK"));
    rounds.Add(round);
    // The size is 1 only after the first round, so that one alone gets a copy behind it. A final
    // that follows becomes the third entry.
    if (!sample.HasSecondQualification || rounds.Size() > 1) continue;
    round.Set("startDate", rounds[0]["limitDate"]);
    rounds.Add(round);
  }
  tournament.Set("rounds", rounds);
  // Look and hour make up the id, as in sample-ClayTournamentAssets42. Samples that differ only in
  // a second qualification share it.
  tournament.Set("id", "sample-" + sample.Look + std::to_string(sample.Hour));
  tournament.Set("tourId", sample.TourId);
  tournament.Set("metadata", json::Object({{"nameKey", sample.NameKey},
                                           {"customization", json::Object({{"name", sample.Look}})}}));
  return tournament;
}

// The standings of a group, with the player at the given place.
json::Value DescribeGroup(const Services& services, std::string_view id, int32_t place, bool isSettled) {
  struct Row {
    const char* name;
    int32_t score, balance, matches;
  };
  // Sorted by score, since the rank comes from the position and not from the points.
  constexpr Row others[] = {
      {"Wilhelmina", 35, 22, 5}, {"Kaito", 33, 17, 5},   {"Ferreira", 31, 12, 5}, {"Amara", 28, 15, 4},
      {"Nadia", 27, 9, 4},       {"Bo", 25, 8, 4},       {"Mirela", 24, 3, 5},    {"Ostrowski", 23, 2, 4},
      {"Livia", 20, -1, 4},      {"Brennan", 20, -3, 5}, {"Tarek", 18, 1, 3},     {"Quillon", 17, -6, 4},
      {"Sanna", 15, -4, 3},      {"Yusuf", 14, 5, 2},    {"Petra", 13, -9, 4},    {"Corentin", 11, -2, 2},
      {"Anouk", 9, -12, 3},      {"Idris", 7, 4, 1},     {"Hollis", 0, 0, 0}};
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  json::Value players = json::Array();
  const auto add = [&](const std::string& publicId, const std::string& name, const Row& row) {
    players.Add(json::Object({{"rank", int64_t(players.Size()) + 1},
                              {"publicId", publicId},
                              {"name", name},
                              {"score", row.score},
                              {"balance", row.balance},
                              {"totalMatches", row.matches}}));
  };
  // Puts the player in when the next free rank is theirs, one point above the row that follows. At
  // place 9 that row is Livia's with 20 and −1, so the player gets 21 points and a balance of 6.
  const auto addOwn = [&](const Row& next) {
    if (int32_t(players.Size()) + 1 == place)
      add(player.PublicId(), player.Name(), {"", next.score + 1, next.balance + 7, 3});
  };
  for (const Row& row : others) {
    addOwn(row);
    add(row.name, row.name, row);
  }
  // Place 20 comes after all 19 others, with 0 points and a balance of 0. A place outside 1 to 20,
  // such as 0, leaves the player out of the standings.
  addOwn({"", -1, -7, 0});
  return json::Object({{"bracketId", std::string(id)},
                       {"qualificationSize", id == "final" ? 0 : 10},
                       {"matchesPlayed", 3},
                       {"lastMatchResult", json::Parse(R"({"player": {"name": "Ada", "score": 5},
                                                           "opponent": {"name": "Tarek", "score": 7}})")},
                       {"promoted", isSettled},
                       {"players", players}});
}

}  // namespace

void OfferTournament(const Services& services, const SampleTournament& sample) {
  services->Caches->EventsCache->UpdateEventOfType(
      metagame::MetagameEventType::Tournament,
      json::Object({{"nextTournament", Describe(services, sample)}}));
}

std::shared_ptr<metagame::PlayerTournament> EnterTournament(const Services& services,
                                                            const SampleTournament& sample, int32_t place) {
  const json::Value tournament = Describe(services, sample);
  // The player has the same place in both rounds. At hour 41 the qualification is settled and
  // there is no final yet; at 42 the final joins it, unsettled until 67.
  const auto group = [&](const char* round, int32_t settledAt) {
    return DescribeGroup(services, round, place, sample.Hour >= settledAt);
  };
  json::Value brackets = json::Array({group("qualification", SampleTournament::QualificationIsSettled)});
  if (sample.Hour >= SampleTournament::FinalStarts) brackets.Add(group("final", SampleTournament::Ended));
  services->Caches->EventsCache->UpdateEventOfType(
      metagame::MetagameEventType::Tournament,
      json::Object(
          {{"nextTournament", tournament},
           {"signedTournament",
            json::Object({{"tournament", tournament}, {"league", "rookie"}, {"brackets", brackets}})}}));
  const auto& entered = services->Caches->EventsCache->TournamentCache()->SignedTournament();
  MoveTo(*entered, place, services);
  return entered;
}

void MoveTo(metagame::PlayerTournament& tournament, int32_t place, const Services& services) {
  // The new standings are complete before UpdateBracket runs, so the bracket is no longer read
  // here while it is being updated. The round's own limit, not the sample's hour, decides whether
  // they are settled.
  const metagame::TournamentBracket& bracket = tournament.LastBracket();
  tournament.UpdateBracket(json::Object(
      {{"bracket", DescribeGroup(services, bracket.BracketId, place, bracket.Round.OverLimitTime())}}));
}

}  // namespace ui
