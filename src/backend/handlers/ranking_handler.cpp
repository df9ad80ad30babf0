#include <ranges>

#include "backend/characters.h"
#include "backend/events/grand_tour.h"
#include "backend/events/player_league.h"
#include "backend/handlers/handlers.h"
#include "backend/http/country_service.h"
#include "backend/matches/matchmaker.h"
#include "backend/player_index.h"
#include "backend/wallet.h"

namespace backend {
namespace {

constexpr size_t kTop = 100, kNeighbours = 5;  // above and below the player

using Place = PlayerIndex::Place;

// Some of the population, the best first.
struct RankedPopulation {
  std::vector<int32_t> numbers;
  std::function<int64_t(int32_t number)> trophiesOf;

  size_t CountAbove(int64_t trophies) const {
    const auto isAbove = [&](int32_t number) { return trophiesOf(number) > trophies; };
    return std::ranges::partition_point(numbers, isAbove) - numbers.begin();
  }
};

// A ranking of real players and the population. With equal trophies, real players come first.
class Board {
 public:
  Board(Services& services, const Matchmaker& matchmaker, const Request& request,
        std::string_view country = {})
      : _services(services), _matchmaker(matchmaker), _index(services.players.Index()) {
    const Player& self = request.Asker();
    const json::Value& character = request.parameters["characterId"];
    const std::string characterId = character.IsText() ? character.Text() : "";
    if (request.parameters["type"] == json::Value("globalgrandtour")) {
      const GrandTourSeason season(services);
      _name = GrandTourBoard(season.Event().number);
      _self = {season.TrophiesOf(self), self.id};
      const auto playing = std::views::iota(1, season.CountAbove(0) + 1);
      _population = {{playing.begin(), playing.end()},
                     [season](int32_t number) { return season.TrophiesOf(number); }};
    } else {
      _name = characterId.empty() ? std::string(kTrophyBoard) : CharacterBoard(characterId);
      const json::Value ofCharacter = Characters::Of(self)[characterId]["trophies"];
      _self = {characterId.empty()      ? Wallet::BalanceOf(self, "trophies")
               : ofCharacter.IsNumber() ? ofCharacter.Int()
                                        : 0,
               self.id};
      _population = {services.population.Select(characterId, country), Population::TrophiesOf};
    }
    _isRanked = _name == kTrophyBoard || _self.points > 0;
  }

  json::Value Top() const {
    std::vector<Entry> entries;
    for (const Place& place : _index.After(_name, {INT64_MAX, ""}, kTop)) entries.push_back({place});
    AddPopulation(entries, 0, kTop);
    json::Value answer = json::Object({{"players", Rows(entries, 0, kTop, 1)}});
    if (_isRanked) answer.Set("self", Row({_self}, RankOfSelf()));
    return answer;
  }

  json::Value AroundPlayer() const {
    if (!_isRanked) return json::Object({{"players", json::Array()}});
    std::vector<Entry> entries{{_self}};
    for (const Place& place : _index.Before(_name, _self, kNeighbours)) entries.push_back({place});
    for (const Place& place : _index.After(_name, _self, kNeighbours)) entries.push_back({place});
    const size_t above = _population.CountAbove(_self.points), first = above - std::min(above, kNeighbours);
    AddPopulation(entries, first, above + kNeighbours);
    const size_t own = std::ranges::find(entries, _self, &Entry::place) - entries.begin();
    const size_t from = own - std::min(own, kNeighbours);
    return json::Object(
        {{"players", Rows(entries, from, own + kNeighbours + 1, RankOfSelf() - int64_t(own - from))}});
  }

 private:
  struct Entry {
    Place place;
    int32_t number = 0;  // in the population; 0: a real player
  };

  int64_t RankOfSelf() const {
    return 1 + _index.CountBefore(_name, _self) + int64_t(_population.CountAbove(_self.points));
  }

  void AddPopulation(std::vector<Entry>& entries, size_t first, size_t end) const {
    for (size_t i = first; i < std::min(end, _population.numbers.size()); ++i) {
      const int32_t number = _population.numbers[i];
      entries.push_back({{_population.trophiesOf(number), ""}, number});
    }
    std::ranges::stable_sort(entries, std::greater(), &Entry::place);
  }

  json::Value Rows(const std::vector<Entry>& entries, size_t first, size_t end, int64_t rank) const {
    json::Value rows = json::Array();
    for (size_t i = first; i < std::min(end, entries.size()); ++i) rows.Add(Row(entries[i], rank++));
    return rows;
  }

  json::Value Row(const Entry& entry, int64_t rank) const {
    json::Value row = json::Object({{"rank", rank}, {"trophies", entry.place.points}});
    if (entry.number > 0) {
      const Population::Inhabitant inhabitant = _services.population.At(entry.number);
      row.Set("name", inhabitant.name);
      row.Set("publicId", inhabitant.id);
      row.Set("winStreak", inhabitant.winStreak);
      return row;
    }
    const std::string& id = entry.place.id;
    const json::Value data = _services.players.Summary(id).value_or(Player()).data;
    for (const char* key : {"name", "providerUserPicURL"}) row.Set(key, json::ToText(data[key]));
    row.Set("publicId", id);
    row.Set("winStreak", data["winStreak"].IsNumber() ? data["winStreak"] : json::Value(0));
    row.Set("status", _matchmaker.StatusOf(id));
    return row;
  }

  const Services& _services;
  const Matchmaker& _matchmaker;
  const PlayerIndex& _index;
  std::string _name;
  Place _self;
  bool _isRanked = false;
  RankedPopulation _population;
};

}  // namespace

void AddRankingHandler(Routes& routes, Services& services, Matchmaker& matchmaker) {
  for (const char* route :
       {"metagame.rankingHandler.getTopnGlobal", "metagame.rankingHandler.getCharacterTopnGlobal"})
    routes.Add(route, [&](const Request& request) { return Board(services, matchmaker, request).Top(); });
  for (const char* route : {"metagame.rankingHandler.getPlayersAroundPlayerGlobal",
                            "metagame.rankingHandler.getCharacterPlayersAroundPlayerGlobal"})
    routes.Add(route,
               [&](const Request& request) { return Board(services, matchmaker, request).AroundPlayer(); });
  for (const char* route :
       {"metagame.leaderboardHandler.getTopn", "metagame.leaderboardHandler.getCharacterTopn"})
    routes.Add(route,
               [&](const Request& request) { return Board(services, matchmaker, request, kCountry).Top(); });

  routes.Add("metagame.leagueHandler.getTopnLeague",
             [&](const Request& request) { return PlayerLeague(request.Asker(), services).Ranking(); });
  routes.Add("metagame.leagueHandler.changeLeague", [&](const Request& request) {
    Player& player = request.Asker();
    PlayerLeague league(player, services);
    json::Value answer = league.Change();
    answer.Set("playerLeague", league.Answer());
    const json::Value& bags = player.data["chests"]["pendingChests"];
    answer.Set("pendingChests", bags.IsArray() ? bags : json::Array());
    return answer;
  });
}

}  // namespace backend
