#include "backend/events/grand_tour.h"
#include "backend/events/player_league.h"
#include "backend/handlers/handlers.h"
#include "backend/http/country_service.h"
#include "backend/matches/matchmaker.h"
#include "backend/wallet.h"

namespace backend {
namespace {

constexpr size_t kTop = 100, kNeighbours = 5;  // on either side

struct Place {
  int64_t trophies = 0;
  const Player* person = nullptr;  // null: somebody of the population
  int32_t number = 0;              // his
};

int64_t TrophiesOf(const Player& player, const std::string& characterId) {
  if (characterId.empty()) return Wallet::BalanceOf(player, "trophies");
  const json::Value& trophies = player.data["inventory"]["characters"][characterId]["trophies"];
  return trophies.IsNumber() ? trophies.Int() : 0;
}

// Everybody, the best first. With a character: only who has won trophies with him; the population plays just one.
std::vector<Place> Rank(const Services& services, const std::string& characterId, std::string_view country) {
  std::vector<Place> places;
  services.players.ForEach([&](const Player& player) {
    if (const int64_t trophies = TrophiesOf(player, characterId);
        !player.data.Contains("deletedAt") && (characterId.empty() || trophies > 0))
      places.push_back({trophies, &player});
  });
  for (const int32_t number : services.population.Select(characterId, country))
    places.push_back({Population::TrophiesOf(number), nullptr, number});
  std::ranges::stable_sort(places, std::greater(), &Place::trophies);
  return places;
}

// Everybody who has won something in the season.
std::vector<Place> RankGrandTour(const Services& services) {
  const GrandTourSeason season(services);
  std::vector<Place> places;
  services.players.ForEach([&](const Player& player) {
    if (const int64_t trophies = season.TrophiesOf(player);
        trophies > 0 && !player.data.Contains("deletedAt"))
      places.push_back({trophies, &player});
  });
  for (int32_t number = 1; number <= Population::kSize && season.TrophiesOf(number) > 0; ++number)
    places.push_back({season.TrophiesOf(number), nullptr, number});
  std::ranges::stable_sort(places, std::greater(), &Place::trophies);
  return places;
}

// Rankings and the weekly leagues.
class Board {
 public:
  Board(Services& services, const Matchmaker& matchmaker, const Request& request,
        std::string_view country = {})
      : _services(services), _matchmaker(matchmaker), _self(request.Asker()) {
    const json::Value& character = request.parameters["characterId"];
    _characterId = character.IsText() ? character.Text() : "";
    const bool isOfGrandTour = request.parameters["type"] == json::Value("globalgrandtour");
    _places = isOfGrandTour ? RankGrandTour(services) : Rank(services, _characterId, country);
    _selfIndex = std::ranges::find(_places, &_self, &Place::person) - _places.begin();
  }

  json::Value Top() const {
    json::Value answer = json::Object({{"players", Rows(0, kTop)}});
    if (_selfIndex < _places.size()) answer.Set("self", Row(_selfIndex));
    return answer;
  }
  json::Value AroundPlayer() const {
    const bool isRanked = _selfIndex < _places.size();
    return json::Object({{"players", isRanked ? Rows(_selfIndex - std::min(_selfIndex, kNeighbours),
                                                     _selfIndex + kNeighbours + 1)
                                              : json::Array()}});
  }

 private:
  json::Value Rows(size_t first, size_t end) const {
    json::Value rows = json::Array();
    for (size_t i = first; i < std::min(end, _places.size()); ++i) rows.Add(Row(i));
    return rows;
  }
  json::Value Row(size_t index) const {
    const Place& place = _places[index];
    json::Value row = json::Object({{"rank", static_cast<int64_t>(index) + 1}, {"trophies", place.trophies}});
    if (!place.person) {
      const Population::Inhabitant inhabitant = _services.population.At(place.number);
      row.Set("name", inhabitant.name);
      row.Set("publicId", inhabitant.id);
      row.Set("winStreak", inhabitant.winStreak);
      return row;
    }
    const json::Value& data = place.person->data;
    for (const char* key : {"name", "providerUserPicURL"})
      row.Set(key, data[key].IsText() ? data[key] : json::Value(""));
    row.Set("publicId", place.person->id);
    row.Set("winStreak", data["winStreak"].IsNumber() ? data["winStreak"] : json::Value(0));
    row.Set("status", _matchmaker.StatusOf(place.person->id));
    return row;
  }

  const Services& _services;
  const Matchmaker& _matchmaker;
  const Player& _self;
  std::string _characterId;
  std::vector<Place> _places;
  size_t _selfIndex = 0;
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
