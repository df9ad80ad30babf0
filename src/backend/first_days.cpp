#include "backend/first_days.h"

#include "backend/bags.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/events/grand_tour.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/matches/match_results.h"
#include "backend/wallet.h"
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
    for (const bool wins : {true, true, true, false, false}) {
      protos::MatchEndedArg match;
      match.set_matchid("first days " + std::to_string(++_matches));
      match.set_winnerpoints(
          _services.documents.Configs().MatchesConfig->GetPointsToWinMatch("normalMatch", _tour.TourId));
      protos::MatchEndedTeamPlayer &own = wins ? *match.add_winnerteam() : *match.add_loserteam(),
                                   &bot = wins ? *match.add_loserteam() : *match.add_winnerteam();
      own.set_publicid(_player.id);
      bot.set_botskill("easy");
      for (auto* player : {&own, &bot}) player->set_tourid(_tour.TourId);
      RecordMatch(_services, match);
    }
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

  void SeeClubSlam() { ClubSlamDay(_services, _player).Courts(); }
  void LoadGame() { Ask("playerHandler.getPlayer"); }

  // Comes back after the end of a grand tour's season, in which the player has reached all prizes.
  void SeeTrophyRoad() {
    _player.data.Set("grandTour", json::Object({{"season", GrandTourSeason(_services).Event().number - 1},
                                                {"maxTrophies", std::numeric_limits<int32_t>::max()},
                                                {"starChampionChanges", 0}}));
    Ask("trophyRoadHandler.getPlayerProgression");
  }

 private:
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
    {"opening bags", &FirstDays::OpenBags},         {"the clubs' slam", &FirstDays::SeeClubSlam},
    {"loading the game", &FirstDays::LoadGame},     {"the trophy road", &FirstDays::SeeTrophyRoad}};

}  // namespace

void TryFirstDays(Services& services, const metagame::TourConfig& tour) {
  FirstDays days(services, tour);
  for (const auto& [name, step] : kSteps) try {
      (days.*step)();
    } catch (const std::exception& error) {
      throw core::Format(std::string(name) + " would fail for players in " + tour.TourId + ": " +
                         error.what());
    }
}

}  // namespace backend
