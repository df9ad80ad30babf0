#include "backend/first_days.h"

#include "backend/bags.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/events/grand_tour.h"
#include "backend/events/player_league.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/matches/match_results.h"
#include "backend/wallet.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/tutorials.h"
#include "protos/match_ended.pb.h"

namespace backend {
namespace {

class FirstDays {
 public:
  FirstDays(Services& services, const metagame::TourConfig& tour)
      : _services(services), _tour(tour), _player(services.players.Create().player) {
    AddBagHandler(_routes, services);
    AddPlayerHandler(_routes, services);
    AddTrophyRoadHandler(_routes, services);
    AddTutorialHandler(_routes, services);
    Wallet(_player).AddTrophies(tour.MinTrophies, services);
  }

  // The lessons let nobody go on before these steps are done.
  void TakeLessons() {
    Call("playerHandler.skipOnboarding");
    const std::string racket = metagame::TutorialExtensions::TUTORIAL_RACKET;
    const auto cards = Inventory(_player, _services).items;
    if (!cards.contains(racket)) throw core::Format("the first bag lacks the racket " + racket);
    if (cards.at(racket).Level == 0) throw core::Format("the racket " + racket + " isn't upgraded");
    const metagame::NameChangeConfig& name = _services.documents.Configs().PacksConfig->NameChange;
    if (name.FreeNameChangeCount < 1 && name.NameChangeCost > 0)
      throw core::Format("packs/nameChange/freeQuantity: the first name must be free");

    constexpr int64_t plenty = 1'000'000;  // only after the lessons, to pay for opening bags at once
    for (const char* currency : {"softCurrency", "hardCurrency"}) Wallet(_player).Add(currency, plenty);
  }

  // Wins three matches and loses two, as two defeats in a row bring an offer.
  void PlayMatches() {
    for (const bool wins : {true, true, true, false, false}) PlayMatch(wins, EndedMatchKind::Tour);
  }

  void OpenBags() {
    const int32_t points = _services.documents.Configs().BagsConfig->GetVictoryBagConfig().PointsToUnlock;
    AddVictoryPoints(_player, _services, _tour.TourId, points);
    for (const char* recurring : {"openFreeChest", "openVictoryChest"})
      Ask(std::string("chestHandler.") + recurring);
    const BagPlaces places(_player, _services.clock);
    for (int32_t place = 0; place < std::ssize(places); ++place)
      if (!places.At(place).IsEmpty) OpenMatchBag(_player, _services, place, /*isForced=*/true);
    for (const json::Value& bag : BagList(_player, "openingChestQueue"))
      Ask("chestHandler.applyOpeningChestRewards", json::Object({{"openingChestId", bag["openingChestId"]}}));
  }

  // Loses the first try on a court of the slam, and wins the second.
  void PlayClubSlam() {
    ClubSlamDay today(_services, _player);
    today.Courts();
    for (const bool wins : {false, true}) today.Play(metagame::ClubSlamCourt::Hard1, wins);
  }
  void LoadGame() { Ask("playerHandler.getPlayer"); }

  // Comes back after the end of a grand tour's season, in which the player has reached all prizes.
  void SeeTrophyRoad() {
    _player.data.Set("grandTour", json::Object({{"season", GrandTourSeason(_services).Event().number - 1},
                                                {"maxTrophies", std::numeric_limits<int32_t>::max()},
                                                {"starChampionChanges", 0}}));
    Ask("trophyRoadHandler.getPlayerProgression");
  }

  // Newcomers only see the lowest league, so here players end a week in one league of each kind, and play in
  // the kind's events.
  void SeeLeagues() {
    const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
    std::set<std::string> seen;
    for (const metagame::LeagueInfoHolder& league : configs.LeaguesConfig->LeaguesInfo()) {
      const std::string& kind = configs.EventsConfig->GetLeagueInfoBySubleague(league.Type).LeagueType;
      if (!seen.insert(kind).second) continue;
      Try("the end of a league's week", league.Type, [&] { EndLeagueWeek(league.Type); });
      Try("the blitz", kind, [&] { PlayBlitz(kind); });
      Try("the cup", kind, [&] { PlayCup(kind); });
    }
  }

  // Takes a step. If it fails, the error names it, and the tour or league for whose players it would fail.
  template <class Step>
  static void Try(const std::string& name, const std::string& place, const Step& step) try {
    step();
  } catch (const std::exception& error) {
    throw core::Format(name + " would fail for players in " + place + ": " + error.what());
  }

 private:
  void EndLeagueWeek(const std::string& league) {
    const int64_t lastWeek = FindEvent(_services, "player_league").number - 1;
    _player.data.Set("league", json::Object({{"leaderboardId", ""},
                                             {"type", league},
                                             {"maxLeagueType", league},
                                             {"week", lastWeek},
                                             {"earnings", 0}}));
    PlayerLeague(_player, _services).Change();
  }

  // The player needn't sign up for the blitz and the cup, as that isn't possible at all hours.
  void PlayBlitz(const std::string& league) {
    _player.data.Set("blitz",
                     json::Object({{"event", FindEvent(_services, "blitz").id}, {"league", league}}));
    for (const bool wins : {true, false}) PlayMatch(wins, EndedMatchKind::Blitz);
  }
  void PlayCup(const std::string& league) {
    const json::Value cups = _services.documents.Content("tournaments").At("leagues");
    if (std::ranges::none_of(cups.Items(), [&](const json::Value& cup) { return cup["type"] == league; }))
      return;
    _player.data.Set("tournament", json::Object({{"event", FindEvent(_services, "tournament").number},
                                                 {"league", league},
                                                 {"rounds", json::Array({json::Object()})}}));
    for (const bool wins : {true, false}) PlayMatch(wins, EndedMatchKind::Tournament);
  }

  void PlayMatch(bool wins, EndedMatchKind kind) {
    protos::MatchEndedArg match;
    match.set_matchid("first days " + std::to_string(++_matches));
    match.set_winnerpoints(
        _services.documents.Configs().MatchesConfig->GetPointsToWinMatch("normalMatch", _tour.TourId));
    protos::MatchEndedTeamPlayer &own = wins ? *match.add_winnerteam() : *match.add_loserteam(),
                                 &bot = wins ? *match.add_loserteam() : *match.add_winnerteam();
    own.set_publicid(_player.id);
    bot.set_botskill("easy");
    for (auto* player : {&own, &bot}) player->set_tourid(_tour.TourId);
    RecordMatch(_services, match, kind);
  }

  void Call(const std::string& route, json::Value parameters = json::Object()) {
    Session session;
    (*_routes.Find("metagame." + route))({session, &_player, Parameters(std::move(parameters))});
  }
  // For requests that may be refused: players are told why, and go on.
  void Ask(const std::string& route, json::Value parameters = json::Object()) try {
    Call(route, std::move(parameters));
  } catch (const Refusal&) {
  }

  Services& _services;
  const metagame::TourConfig& _tour;
  Player& _player;
  Routes _routes;
  int32_t _matches = 0;
};

constexpr std::pair<const char*, void (FirstDays::*)()> kSteps[] = {
    {"the first lessons", &FirstDays::TakeLessons}, {"matches", &FirstDays::PlayMatches},
    {"opening bags", &FirstDays::OpenBags},         {"the clubs' slam", &FirstDays::PlayClubSlam},
    {"loading the game", &FirstDays::LoadGame},     {"the trophy road", &FirstDays::SeeTrophyRoad}};

}  // namespace

void TryFirstDays(Services& services, const metagame::TourConfig& tour) {
  FirstDays days(services, tour);
  for (const auto& [name, step] : kSteps) FirstDays::Try(name, tour.TourId, [&] { (days.*step)(); });
  const bool isLast = tour.TourId == services.documents.Configs().TourConfig->GetFinalTour(true).TourId;
  if (isLast) days.SeeLeagues();  // once is enough, as leagues don't depend on tours
}

}  // namespace backend
