#include "backend/content_check.h"

#include "backend/bags.h"
#include "backend/events/academy.h"
#include "backend/events/blitz.h"
#include "backend/events/boss_mode.h"
#include "backend/events/bullseye.h"
#include "backend/events/daily_quests.h"
#include "backend/events/event_calendar.h"
#include "backend/events/grand_tour.h"
#include "backend/events/minigames.h"
#include "backend/events/player_league.h"
#include "backend/events/prize_wheels.h"
#include "backend/events/season_track.h"
#include "backend/events/tournaments.h"
#include "backend/events/tower.h"
#include "backend/shop/ad_videos.h"
#include "backend/shop/champion_badges.h"
#include "backend/shop/store.h"

namespace backend {

using Trial = void (*)(Player& player, Services& services);
constexpr std::pair<std::string_view, Trial> kTrials[] = {
    {"event_calendar",
     [](Player& player, Services& services) {
       VisibleEvents(services);
       Blitz(services, player).Describe();
       BossMode(services, player).CheckStages();
       ChampionBadgeEvents(services);
     }},
    {"season", [](Player& player, Services& services) { SeasonTrack(player, services).Answer(); }},
    {"daily_quests", [](Player& player, Services& services) { DailyQuests(player, services).Answer(); }},
    {"grand_tour", [](Player& player, Services& services) { GrandTour(player, services).Current(); }},
    {"leagues", [](Player& player, Services& services) { PlayerLeague(player, services).Ranking(); }},
    {"tournaments", [](Player& player, Services& services) { Tournaments(services, player).Answer(); }},
    {"minigames",
     [](Player& player, Services& services) {
       Minigame::Join(services, player);
       Minigame(services, player, "pop_a_barrel").Start();
       Minigame freeKick(services, player, "free_kick");
       freeKick.Start();
       freeKick.DescribePass();
     }},
    {"bullseye", [](Player& player, Services& services) { Bullseye(services, player).Describe(); }},
    {"ads",
     [](Player& player, Services& services) {
       const json::Value ads = services.documents.Content("ads");
       for (const json::Member& placement : ads.Members())
         if (placement.key != "endMatchVideoAds" && placement.key != "lcmEntryAds" &&
             placement.key != "towerOfFortuneContinueVideoAds")  // he hasn't played yet: the tower is closed
           AdVideos(player, services).Watch(placement.key, placement.key);
     }},
    {"academy", [](Player& player, Services& services) { Academy(services, player).Instance(); }},
    {"tower_of_fortune",
     [](Player& player, Services& services) {
       const Tower tower(services, player);
       for (int32_t floor = 1; floor <= tower.instance.NumberOfFloors; ++floor)
         tower.Prizes(tower.instance.FloorAt(floor));
     }},
    {"economy",
     [](Player& player, Services& services) {
       player.data.Set("tutorials", json::Parse(R"({"v2_metagame_upgrade_tutorial": {"step": 1}})"));
       player.data.Set("numberOfWins", 1);
       AddWonBag(player, services, "Tour1");
     }},
    {"trophy_road",
     [](Player&, Services& services) {
       const json::Value road = services.documents.Content("trophy_road");
       for (const json::Value& marker : road.At("markers").Items())
         marker.At("UID").Text(), marker.At("trophyCount").Int(), marker.At("markerID").Int();
     }},
    {"population",
     [](Player&, Services& services) {
       services.population.DeckOf(services.population.At(1));
       services.population.ClubAt(1);
     }},
    {"matchmaking",
     [](Player&, Services& services) {
       const json::Value settings = services.documents.Content("matchmaking");
       for (const json::Value& bot : settings.At("botSkills").Items())
         bot.At("fromTrophies").Int(), bot.At("skill").Text();
     }},
    {"client_versions",
     [](Player&, Services& services) {
       const json::Value versions = services.documents.Content("client_versions");
       versions.At("required").Text(), versions.At("latest").Text();
     }},
    {"store",
     [](Player& player, Services& services) {
       Purchase(services, player);
       RollingOffersFor(services, player);
     }},
    {"wheel", [](Player& player, Services& services) { PrizeWheels(services, player).Check(); }},
};

void CheckContent(Services& services) {
  Player player{"", WithTimes(services.documents.Content("new_player"), services.clock)};
  for (const auto& [document, trial] : kTrials) try {
      trial(player, services);
    } catch (const std::exception& error) {
      const std::string what = error.what(), name(document);
      throw core::Format(what.starts_with(name) ? what : name + ": " + what);
    }
  KeepCalendar(services);
}

}  // namespace backend
