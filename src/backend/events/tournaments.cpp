#include "backend/events/tournaments.h"

#include "backend/events/player_league.h"
#include "backend/player_index.h"
#include "backend/refusal.h"
#include "backend/routes.h"
#include "backend/titles.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "match/model/match_type.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"

using enum json::Mark;

FIELDS(backend::TournamentScore, {"own", &R::own}, {"others", &R::others})
FIELDS(backend::TournamentRoundRecord, {"scores", &R::scores}, {"burned", &R::burned},
       {"slotBurned", &R::slotBurned}, {"tryAgainExpired", &R::tryAgainExpired}, {"claimed", &R::claimed},
       {"lastMatchResult", &R::lastMatchResult, Optional})
FIELDS(backend::TournamentRecord, {"event", &R::event}, {"league", &R::league}, {"currency", &R::currency},
       {"leagueRule", &R::leagueRule, Optional}, {"finalPrizes", &R::finalPrizes, Optional},
       {"burnCost", &R::burnCost, Optional}, {"group", &R::group}, {"metadata", &R::metadata},
       {"rounds", &R::rounds}, {"playedRound", &R::playedRound}, {"isTryAgain", &R::isTryAgain})
FIELDS(backend::TournamentRules::Round, {"type", &R::type}, {"startHour", &R::startHour},
       {"endHour", &R::endHour}, {"limitHour", &R::limitHour})
FIELDS(backend::TournamentRules::Tour, {"tourId", &R::tourId}, {"nameKey", &R::nameKey},
       {"customization", &R::customization}, {"footballTournament", &R::footballTournament, Optional})
FIELDS(backend::TournamentRules, {"tours", &R::tours}, {"matches", &R::matches}, {"groupSize", &R::groupSize},
       {"qualified", &R::qualified}, {"minMatches", &R::minMatches}, {"rounds", &R::rounds},
       {"tournamentPaymentType", &R::tournamentPaymentType, Optional}, {"finalPrizes", &R::finalPrizes},
       {"winnerTitle", &R::winnerTitle, Optional}, {"burnCost", &R::burnCost}, {"leagues", &R::leagues},
       {"signUpWithPlayerMaxLeague", &R::signUpWithPlayerMaxLeague, Optional})

namespace backend {

using foundation::TarrowCodes;

namespace {

constexpr const char* kTournament = "tournament";
constexpr const char* kCoins = "softCurrency";
constexpr const char* kGems = "hardCurrency";

const TournamentRules::Tour& TourOf(const TournamentRules& rules, const CalendarEvent& event) {
  if (rules.tours.empty()) throw core::Format("tournaments/tours: there is none");
  return rules.tours.at(event.number % rules.tours.size());
}
json::Value MetadataOf(const TournamentRules::Tour& tour) {
  return json::Object({{"nameKey", tour.nameKey}, {"customization", tour.customization}});
}

int32_t PointsPerGoal(const TournamentRules::Tour& tour) {
  return tour.footballTournament.IsNull()
             ? 0
             : static_cast<int32_t>(tour.footballTournament.At("GoalScoreMultiplier").Int());
}

TournamentRules ReadRules(const Services& services) {
  json::Value document = services.documents.Content("tournaments");
  // These rules are always the newest, not the client's, so that all members of a group are ranked alike.
  const json::Value newest = services.documents.Newest("tournaments");
  for (const char* rule : {"matches", "groupSize", "qualified", "minMatches", "rounds"})
    document.Set(rule, newest.At(rule));
  auto rules = json::Read<TournamentRules>(document, json::Complete, "tournaments");
  // Without this check, a mistyped title would only be noticed once somebody wins it.
  const json::Value titles = services.documents.Content("titles").At("titlesConfig");
  if (!rules.winnerTitle.empty() && !titles.Contains(rules.winnerTitle))
    throw core::Format("tournaments/winnerTitle: there is no title " + rules.winnerTitle);
  for (const json::Value& league : rules.leagues.Items())
    if (const std::string& type = league.At("type").Text();
        !services.documents.Configs().EventsConfig->LeagueExists(type))
      throw core::Format("tournaments/leagues: there is no league " + type + " in events");
  if (rules.rounds.size() != 2 || rules.rounds[0].type != "qualification" || rules.rounds[1].type != "final")
    throw core::Format(
        "tournaments/rounds: there are one \"qualification\" and one \"final\", in this order");
  if (rules.tournamentPaymentType != kCoins && rules.tournamentPaymentType != kGems)
    throw core::Format("tournaments/tournamentPaymentType: it is \"softCurrency\" or \"hardCurrency\"");
  for (const TournamentRules::Tour& tour : rules.tours)
    if (!tour.footballTournament.IsNull() && PointsPerGoal(tour) < 1)
      throw core::Format("tournaments/tours: a goal on " + tour.tourId + " must count at least one point");
  return rules;
}

const json::Value& LeagueRule(const TournamentRules& rules, const std::string& type) {
  for (const json::Value& league : rules.leagues.Items())
    if (league.At("type").Text() == type) return league;
  throw Refusal(TarrowCodes::NotFound, "there is no league " + type);
}

// The league's prizes are multiples of this: the entry fee, unless the league has a "prizeUnit".
double PrizeUnit(const json::Value& league) {
  const json::Value* const unit = league.Find("prizeUnit");
  return (unit ? *unit : league.At("entryCost")).Real();
}

// Returns the numbers of those in the population who may enter a cup of this league. A league that operators have
// removed counts as the lowest.
Population::Numbers EntrantsOf(const std::string& type, const Services& services) {
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  const metagame::MetagameEventsConfig& events = *configs.EventsConfig;
  const metagame::MetagameTourConfigs& tours = *configs.TourConfig;
  const metagame::LeagueInfo& league =
      events.LeagueExists(type)
          ? events.GetLeagueInfo(type)
          : events.GetLeagueInfoBySubleague(configs.LeaguesConfig->LeaguesInfo().front().Type);
  Population::Numbers numbers = PlayerLeague::NumbersOf(league.SubLeagues, services);
  const auto countIn = [](const metagame::TourConfig& tour) {
    return Population::CountAbove(tour.MinTrophies - 1);
  };
  numbers.last = std::min(numbers.last, countIn(tours.GetTourById(events.MinTournamentTourId)));
  if (league.MaxTourId.empty()) return numbers;
  const metagame::TourConfig& highest = tours.GetTourById(league.MaxTourId);
  for (const metagame::TourConfig& tour : tours.GetTours(/*includeGrandTour=*/false))
    if (tour > highest) numbers.first = std::max(numbers.first, countIn(tour) + 1);
  return numbers;
}

int32_t AmountOf(const json::Value& league, std::string_view name) {
  const json::Value* const amount = league.Find(name);
  return amount ? static_cast<int32_t>(amount->Int()) : 0;
}

// Returns how many gems another try of this match costs after `tries` others. Clients show the same price.
int32_t CostOfTry(const json::Value& burnCost, int32_t match, int32_t tries, const Services& services) {
  const auto cost = json::Read<metagame::TournamentLeague::BurnCost>(burnCost);
  return services.documents.Settings().TournamentGroupConfiguration.ValuesByMatchSlotEnabled
             ? cost.CalculateMatchCostByMatchSlot(match, tries)
             : cost.CalculateMatchCost(tries);
}

}  // namespace

int32_t Tournaments::Row::Score() const {
  int32_t sum = 0;
  for (const auto& [own, others] : scores) sum += own;
  return sum;
}
int32_t Tournaments::Row::Balance() const {
  int32_t sum = 0;
  for (const auto& [own, others] : scores) sum += own - others;
  return sum;
}

Tournaments::Tournaments(Services& services, Player& player)
    : _services(services), _player(player), _rules(ReadRules(services)) {
  if (const json::Value* record = player.data.Find(kTournament))
    _record = json::Read<TournamentRecord>(*record, json::Lenient, kTournament);
  if (!_record) return;
  ApplyTerms();
  Advance();
  if (IsOver()) _record.reset();
}

void Tournaments::ApplyTerms() {
  _terms = _rules;
  if (_record->leagueRule.IsNull()) return;
  _terms.finalPrizes = json::Read<std::vector<double>>(_record->finalPrizes);
  _terms.burnCost = _record->burnCost;
  _terms.leagues = json::Array();
  bool isListed = false;
  for (const json::Value& league : _rules.leagues.Items()) {
    const bool isJoined = league["type"] == json::Value(_record->league);
    _terms.leagues.Add(isJoined ? _record->leagueRule : league);
    isListed |= isJoined;
  }
  if (!isListed) _terms.leagues.Add(_record->leagueRule);  // operators have removed the player's league
}

CalendarEvent Tournaments::Event() const {
  return FindEvent(_services, kTournament, _record->event - FindEvent(_services, kTournament).number);
}

bool Tournaments::IsSettled(size_t round) const {
  return TimeOf(Event(), _rules.rounds.at(round).limitHour) < _services.clock.Now();
}

// Whether the next tournament has begun and no prize is left to claim.
bool Tournaments::IsOver() const {
  return Event().end <= _services.clock.Now() &&
         (_record->rounds.size() < _rules.rounds.size() || _record->rounds.back().claimed);
}

// Puts the player into the final, if they have qualified and the qualification is settled.
void Tournaments::Advance() {
  if (_record->rounds.size() != 1 || std::ssize(_record->rounds[0].scores) < _rules.minMatches ||
      !IsSettled(0) || Rank(0) > _rules.qualified)
    return;
  _record->rounds.emplace_back();
  Save();
}

void Tournaments::Save() { _player.data.Set(kTournament, json::From(*_record)); }

// Who plays

std::vector<TournamentScore> Tournaments::ScoresOf(const Row& row, size_t round) const {
  if (row.number == 0)
    return round < row.rounds.size() ? row.rounds[round].scores : std::vector<TournamentScore>();
  const CalendarEvent event = Event();
  const metagame::MetagameMatchesConfig& matches = *_services.documents.Configs().MatchesConfig;
  const int32_t pointsToWin =
      std::max(matches.GetPointsToWinMatch(std::string(match::MatchType::MatchTypeTournament),
                                           TourOf(_rules, event).tourId),
               1);
  const int64_t start = TimeOf(event, _rules.rounds[round].startHour),
                end = TimeOf(event, _rules.rounds[round].endHour);
  const double elapsed = double(_services.clock.Now() - start) / double(end - start);
  core::SeededRandom random(row.number * 100 +
                            static_cast<int32_t>((event.number * 2 + int64_t(round)) % 100));
  std::vector<TournamentScore> scores;
  for (int32_t match = 0; match < _rules.matches; ++match) {
    const double when = (match + random.NextDouble()) / _rules.matches;
    const int32_t fewer = random.Next() % pointsToWin;
    const bool hasWon = random.Next() % 2 == 0;
    if (when > elapsed) break;
    scores.push_back(hasWon ? TournamentScore{pointsToWin, fewer} : TournamentScore{fewer, pointsToWin});
  }
  return scores;
}

// Returns a group of the qualification. The population fills it up.
std::vector<Tournaments::Row> Tournaments::Members(int32_t group) const {
  std::vector<Row> rows;
  const std::string name = TournamentGroups(_record->event, _record->league) + std::to_string(group);
  std::map<std::string, json::Value> people = _services.players.Index().Group(name);
  if (group == _record->group)  // the index forgets old groups
    people.try_emplace(_player.id, json::From(_record->rounds));
  for (const auto& [id, rounds] : people) {
    const Player person = _services.players.Summary(id).value_or(Player());
    rows.push_back(
        {.id = id,
         .name = json::ToText(person.data["name"]),
         .pictureUrl = json::ToText(person.data["providerUserPicURL"]),
         .rounds = json::Read<std::vector<TournamentRoundRecord>>(rounds, json::Lenient, kTournament)});
  }
  const auto [first, last] = EntrantsOf(_record->league, _services);
  // Enough inhabitants for two groups, as two groups meet in a final.
  const int32_t range = std::min(std::max(last - first + 1, 2 * _rules.groupSize), Population::kSize),
                best = std::max(last - range, 0);
  for (int32_t place = 0; static_cast<int32_t>(rows.size()) < _rules.groupSize; ++place) {
    const int64_t next = _record->event * 97 + int64_t{group} * _rules.groupSize + place;
    const Population::Inhabitant inhabitant =
        _services.population.At(best + 1 + static_cast<int32_t>(next % range));
    rows.push_back({.id = inhabitant.id, .name = inhabitant.name, .number = inhabitant.number});
  }
  return rows;
}

std::vector<Tournaments::Row> Tournaments::Standings(size_t round, int32_t group) const {
  std::vector<Row> rows;
  if (round == 0) {
    rows = Members(group);
  } else {
    for (const int32_t former : {2 * group, 2 * group + 1}) {
      const std::vector<Row> all = Standings(round - 1, former);
      for (const Row& row : all) {
        const bool isQualified =
            &row - all.data() < _rules.qualified && std::ssize(row.scores) >= _rules.minMatches;
        // Whoever has reached this round stays in it, whatever operators change meanwhile.
        if (isQualified || row.rounds.size() > round) rows.push_back(row);
      }
    }
  }
  for (Row& row : rows) row.scores = ScoresOf(row, round);
  std::ranges::stable_sort(rows, std::greater(),
                           [](const Row& row) { return std::pair(row.Score(), row.Balance()); });
  return rows;
}

int32_t Tournaments::Rank(size_t round) const {
  const std::vector<Row> rows = Standings(round, GroupOf(round));
  return static_cast<int32_t>(std::ranges::find(rows, _player.id, &Row::id) - rows.begin()) + 1;
}

void Tournaments::Check() const {
  const json::Value calendar = FindEvent(_services, kTournament).rule, opening = calendar["openHour"];
  const int64_t hours = 24 * calendar.At("days").Int() - (opening.IsNull() ? 0 : opening.Int());
  if (_rules.rounds.back().limitHour > hours)
    throw core::Format("tournaments/rounds/limitHour: the next cup begins after " + std::to_string(hours) +
                       " hours");
  int64_t former = 0;  // when the former round's results are final
  for (const TournamentRules::Round& round : _rules.rounds) {
    if (round.startHour < former || round.endHour <= round.startHour || round.limitHour < round.endHour)
      throw core::Format("tournaments/rounds/" + round.type +
                         ": a round begins no earlier than the former one's limitHour, ends later than it "
                         "begins, and has its limitHour no earlier than its end");
    former = round.limitHour;
  }
  if (_rules.qualified < 1 || _rules.minMatches > _rules.matches)
    throw core::Format(
        "tournaments: nobody could reach the final, as \"qualified\" is below 1 or "
        "\"minMatches\" above \"matches\"");
  if (_rules.qualified > _rules.groupSize)
    throw core::Format(
        "tournaments/groupSize: fewer players than \"qualified\", so all would reach the final");
  if (std::ssize(_rules.finalPrizes) < 2 * _rules.qualified)
    throw core::Format("tournaments/finalPrizes: a final has twice as many players as \"qualified\" says");
  constexpr int32_t manyTries = 10;  // the first ones may be free
  for (int32_t match = 1; match <= _rules.matches; ++match)
    if (CostOfTry(_rules.burnCost, match, manyTries, _services) < 1)
      throw core::Format("tournaments/burnCost: players could repeat match " + std::to_string(match) +
                         " for free until they win it");
  if (_rules.leagues.Size() == 0) throw core::Format("tournaments/leagues: without any, nobody can enter");
  for (const json::Value& league : _rules.leagues.Items())
    if (PrizeUnit(league) <= 0)
      throw core::Format("tournaments/leagues/" + league["type"].Text() +
                         ": prizes are multiples of the entryCost. A free cup needs a prizeUnit");
  // Reads the event as games do, which checks the leagues' other members.
  const std::shared_ptr<const foundation::IClock> clock(std::shared_ptr<void>(), &_services.clock);
  metagame::Tournament::Read(Describe(FindEvent(_services, kTournament)), clock,
                             *_services.documents.Configs().EventsConfig);
}

// What clients read

json::Value Tournaments::Describe(const CalendarEvent& event) const {
  const bool hasJoined = _record && _record->event == event.number;
  const TournamentRules& rules = hasJoined ? _terms : _rules;
  const std::string& currency = hasJoined ? _record->currency : _rules.tournamentPaymentType;
  json::Value rounds = json::Array(), leagues = json::Array();
  for (const TournamentRules::Round& round : _rules.rounds)
    rounds.Add(json::Object(
        {{"type", round.type},
         {"startDate", Clock::ToText(TimeOf(event, round.startHour))},
         {"endDate", Clock::ToText(TimeOf(event, round.endHour))},
         {"limitDate", Clock::ToText(TimeOf(event, round.limitHour))},
         {"spec", json::Object({{"minMatches", _rules.minMatches},
                                {"maxMatches", _rules.matches},
                                {"qualifiedPercentage", double(_rules.qualified) / _rules.groupSize}})}}));
  for (json::Value league : rules.leagues.Items()) {
    json::Value prizes = json::Array();
    for (int64_t rank = 1; rank <= std::ssize(rules.finalPrizes); ++rank) {
      const metagame::PackReward won = Prize(rules, rank, league, currency);
      json::Value prize = json::Object({{kCoins, won.SoftCurrency}, {kGems, won.HardCurrency}});
      if (!won.Titles.empty()) prize.Set("playerTitle", won.Titles.front());
      prizes.Add(
          json::Object({{"startRank", rank}, {"endRank", rank}, {"minReward", prize}, {"maxReward", prize}}));
    }
    league.Set("rewardByRound", json::Object({{_rules.rounds.back().type, prizes}}));
    league.Set("burnCost", rules.burnCost);
    leagues.Add(league);
  }
  const TournamentRules::Tour& tour = TourOf(_rules, event);
  json::Value tournament = json::Object({{"id", event.id},
                                         {"tourId", tour.tourId},
                                         {"tournamentPaymentType", currency},
                                         {"metadata", MetadataOf(tour)},
                                         {"rounds", rounds},
                                         {"signUpWithPlayerMaxLeague", rules.signUpWithPlayerMaxLeague},
                                         {"leagues", leagues}});
  if (!tour.footballTournament.IsNull()) tournament.Set("footballTournament", tour.footballTournament);
  return tournament;
}

std::string Tournaments::BracketId(size_t round) const {
  return Event().id + "-" + _record->league + "-" + _rules.rounds[round].type + "-" +
         std::to_string(GroupOf(round));
}

json::Value Tournaments::Describe(size_t round) const {
  const TournamentRoundRecord& own = _record->rounds.at(round);
  const bool isFinal = round + 1 == _rules.rounds.size();
  json::Value bracket = json::Object({{"bracketId", BracketId(round)},
                                      {"promoted", IsSettled(round)},
                                      {"claimable", isFinal && IsSettled(round) && !own.claimed},
                                      {"claimed", own.claimed},
                                      {"qualificationSize", isFinal ? 0 : _rules.qualified},
                                      {"matchesPlayed", static_cast<int64_t>(own.scores.size())},
                                      {"burnedMatches", own.burned},
                                      {"slotBurnedMatches", own.slotBurned},
                                      {"tryAgainExpired", own.tryAgainExpired}});
  if (own.lastMatchResult) bracket.Set("lastMatchResult", json::From(*own.lastMatchResult));
  return bracket;
}

json::Value Tournaments::Answer() const {
  json::Value answer = json::Object();
  CalendarEvent next = FindEvent(_services, kTournament);
  if (next.entryLimit <= _services.clock.Now() || (_record && _record->event == next.number))
    next = FindEvent(_services, kTournament, 1);
  answer.Set("nextTournament", Describe(next));
  if (!_record) return answer;
  json::Value brackets = json::Array();
  for (size_t round = 0; round < _record->rounds.size(); ++round) brackets.Add(Describe(round));
  answer.Set("signedTournament", json::Object({{"tournament", Describe(Event())},
                                               {"league", _record->league},
                                               {"brackets", brackets},
                                               {"metadata", _record->metadata}}));
  return answer;
}

json::Value Tournaments::Bracket(std::string_view id) const {
  if (!_record) throw Refusal(TarrowCodes::NotFound, "the player has signed up for no tournament");
  size_t round = _record->rounds.size() - 1;
  while (round > 0 && !id.empty() && BracketId(round) != id) --round;
  json::Value bracket = Describe(round), players = json::Array();
  for (const Row& row : Standings(round, GroupOf(round)))
    players.Add(json::Object({{"rank", static_cast<int64_t>(players.Size()) + 1},
                              {"publicId", row.id},
                              {"name", row.name},
                              {"score", row.Score()},
                              {"balance", row.Balance()},
                              {"totalMatches", static_cast<int64_t>(row.scores.size())},
                              {"userPicURL", row.pictureUrl}}));
  bracket.Set("players", players);
  return bracket;
}

json::Value Tournaments::ScoreCard(const std::string& playerId) const {
  json::Value rounds = json::Array();
  for (size_t round = 0; _record && round < _record->rounds.size(); ++round) {
    const std::vector<Row> rows = Standings(round, GroupOf(round));
    const auto row = std::ranges::find(rows, playerId, &Row::id);
    if (row == rows.end()) continue;
    json::Value scores = json::Array();
    for (const auto& [own, others] : row->scores) scores.Add(json::Array({own, others}));
    rounds.Add(json::Object({{"Type", static_cast<int64_t>(round)}, {"scoreByMatch", scores}}));
  }
  return rounds;
}

// What the player does

void Tournaments::SignUp(const std::string& type, bool useGems, const json::Value& metadata) {
  const CalendarEvent event = FindEvent(_services, kTournament);
  if (_record && _record->event == event.number) return;  // the client missed the answer
  if (!_services.documents.Settings().EnableTournaments)
    throw Refusal(TarrowCodes::Forbidden, "cups are switched off");
  if (_record) throw Refusal(TarrowCodes::Forbidden, "a prize of the last tournament waits");
  if (event.entryLimit <= _services.clock.Now())
    throw Refusal(TarrowCodes::Forbidden, "nobody may enter any more");

  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  const std::shared_ptr<const foundation::IClock> clock(std::shared_ptr<void>(), &_services.clock);
  const auto tournament = metagame::Tournament::Read(Describe(event), clock, *configs.EventsConfig);
  const PlayerLeague player(_player, _services);
  const std::string& own = tournament.SignUpWithPlayerMaxLeague ? player.HighestType() : player.Type();
  const metagame::TourConfig& tour = configs.TourConfig->GetReachedTour(Wallet(_player).Trophies());
  const json::Value& rule = LeagueRule(_rules, type);
  const metagame::TournamentLeague& league = *tournament.GetLeague(type);
  if (tour < configs.TourConfig->GetTourById(configs.EventsConfig->MinTournamentTourId) ||
      league.EntryBlocked ||
      !tournament.IsEnrollable(league, {own, tour, *configs.EventsConfig, *configs.TourConfig}))
    throw Refusal(TarrowCodes::Forbidden, "this league is for others");
  const auto cost = static_cast<int32_t>(rule.At("entryCost").Int());
  Wallet(_player).Pay(_rules.tournamentPaymentType == kGems ? metagame::BuyInfo{.HardCurrency = cost}
                                                            : metagame::BuyInfo{.SoftCurrency = cost},
                      useGems, _services);

  const int32_t group =
      _services.players.Index().FirstGroupBelow(_rules.groupSize, TournamentGroups(event.number, type));
  _record = TournamentRecord{.event = event.number,
                             .league = type,
                             .currency = _rules.tournamentPaymentType,
                             .leagueRule = rule,
                             .finalPrizes = json::From(_rules.finalPrizes),
                             .burnCost = _rules.burnCost,
                             .group = group,
                             .metadata = metadata.IsObject() ? CheckKeepable(metadata) : json::Object(),
                             .rounds = {{}}};
  ApplyTerms();
  Save();
}

int32_t Tournaments::CountMatchesLeft() const {
  const bool hasJoined = _record && _record->event == FindEvent(_services, kTournament).number;
  return _rules.matches - (hasJoined ? static_cast<int32_t>(_record->rounds.back().scores.size()) : 0);
}

void Tournaments::CheckMatch(bool isTryAgain) const {
  if (!_record) throw Refusal(TarrowCodes::Forbidden, "sign up first");
  const size_t round = _record->rounds.size() - 1;
  const CalendarEvent event = Event();
  const int64_t now = _services.clock.Now();
  if (now < TimeOf(event, _rules.rounds[round].startHour) ||
      now >= TimeOf(event, _rules.rounds[round].endHour))
    throw Refusal(TarrowCodes::Forbidden, "this round doesn't run");
  const auto played = static_cast<int32_t>(_record->rounds[round].scores.size());
  if (isTryAgain ? played == 0 : played >= _rules.matches)
    throw Refusal(TarrowCodes::Forbidden, "there is no such match to play");
  const Wallet wallet(_player);
  if ((isTryAgain && wallet.Balance(kGems) < TryAgainCost(round)) ||
      wallet.Balance(Currency()) < MatchFee(isTryAgain))
    throw Refusal(TarrowCodes::UnprocessableEntity, "there aren't enough coins or gems");
}

Tournaments::Match Tournaments::BeginMatch(bool isTryAgain) {
  CheckMatch(isTryAgain);
  _record->playedRound = static_cast<int32_t>(_record->rounds.size()) - 1;
  _record->isTryAgain = isTryAgain;
  Save();
  const TournamentRules::Tour& tour = TourOf(_rules, Event());
  return {
      tour.tourId, _record->league, _services.documents.Configs().EventsConfig->GetCapLevel(_record->league),
      PointsPerGoal(tour),
      json::Object(
          {{"event", _record->event}, {"playedRound", _record->playedRound}, {"isTryAgain", isTryAgain}})};
}

bool Tournaments::Recall(const json::Value& terms) {
  if (terms.IsNull()) return true;
  if (terms["event"] != json::Value(_record->event)) return false;
  _record->playedRound = static_cast<int32_t>(terms.At("playedRound").Int());
  _record->isTryAgain = terms["isTryAgain"] == json::Value(true);
  return true;
}

int32_t Tournaments::TryAgainCost(size_t round) const {
  const TournamentRoundRecord& played = _record->rounds.at(round);
  return CostOfTry(_terms.burnCost, static_cast<int32_t>(played.scores.size()), played.slotBurned, _services);
}

std::string Tournaments::BagTour() const {
  return LeagueRule(_terms, _record->league).At("matchBagTourId").Text();
}
// If matches cost gems, a second try has no fee besides TryAgainCost, as clients expect.
int32_t Tournaments::MatchFee(bool isTryAgain) const {
  return isTryAgain && Currency() == kGems
             ? 0
             : AmountOf(LeagueRule(_terms, _record->league), "matchRegistrationFee");
}
int32_t Tournaments::MatchReward() const {
  return AmountOf(LeagueRule(_terms, _record->league), "matchReward");
}

int32_t Tournaments::EndMatch(const metagame::MatchResultSimplified& result) {
  const int32_t played = std::exchange(_record->playedRound, -1);
  if (played < 0 || IsSettled(played)) return 0;
  TournamentRoundRecord& round = _record->rounds.at(played);
  const TournamentScore score{result.Player->Score, result.Opponent->Score};
  int32_t cost = 0;
  if (_record->isTryAgain) {
    // The result replaces that of the match just played, or the worst one.
    const auto& settings = _services.documents.Settings().TournamentGroupConfiguration;
    const auto worst = std::ranges::min_element(
        round.scores, {}, [](const auto& match) { return std::pair(match.own, -match.others); });
    (settings.TryAgainAfterMatchEnabled ? round.scores.back() : *worst) = score;
    cost = TryAgainCost(played);
    ++round.burned;
    ++round.slotBurned;
  } else if (static_cast<int32_t>(round.scores.size()) < _rules.matches) {
    round.scores.push_back(score);
    round.slotBurned = 0;
  }
  round.lastMatchResult = result;
  round.tryAgainExpired = false;
  Save();
  return cost;
}

void Tournaments::ExpireTryAgain() {
  if (!_record) return;
  _record->rounds.back().tryAgainExpired = true;
  Save();
}

json::Value Tournaments::Claim(metagame::TournamentRoundType type) {
  const auto round = static_cast<size_t>(type);
  if (!_record || round + 1 != _rules.rounds.size() || round >= _record->rounds.size() || !IsSettled(round))
    throw Refusal(TarrowCodes::NotFound, "there is no prize to claim");
  if (_record->rounds[round].claimed) throw Refusal(TarrowCodes::AlreadyClaimed, "the prize was claimed");
  _record->rounds[round].claimed = true;
  Save();
  metagame::PackReward prize = Prize(_terms, Rank(round), LeagueRule(_terms, _record->league), Currency());
  std::erase_if(prize.Titles,
                [&](const auto& title) { return Titles(_player).Has(title); });  // already owned
  Wallet(_player).Grant(_services, prize, kTournament);
  json::Value titles = json::Array();
  for (const std::string& title : prize.Titles) titles.Add(title);
  return json::Object(
      {{"reward",
        json::Object({{kCoins, prize.SoftCurrency}, {kGems, prize.HardCurrency}, {"titles", titles}})}});
}

metagame::PackReward Tournaments::Prize(const TournamentRules& rules, int64_t rank, const json::Value& league,
                                        const std::string& currency) {
  if (rank < 1 || rank > std::ssize(rules.finalPrizes)) return {};
  const double multiple = rules.finalPrizes[static_cast<size_t>(rank) - 1];
  metagame::PackReward prize;
  (currency == kGems ? prize.HardCurrency : prize.SoftCurrency) =
      static_cast<int32_t>(std::llround(multiple * PrizeUnit(league)));
  if (rank == 1 && !rules.winnerTitle.empty()) prize.Titles.push_back(rules.winnerTitle);
  return prize;
}

json::Value Tournaments::Metadata(const Services& services, const CalendarEvent& event) {
  return MetadataOf(TourOf(ReadRules(services), event));
}

int64_t Tournaments::CountSettledRounds(const Services& services) {
  const TournamentRules rules = ReadRules(services);
  const CalendarEvent event = FindEvent(services, kTournament);
  return event.number * std::ssize(rules.rounds) +
         std::ranges::count_if(rules.rounds, [&](const auto& round) {
           return event.start + round.limitHour * 3600 < services.clock.Now();
         });
}

}  // namespace backend
