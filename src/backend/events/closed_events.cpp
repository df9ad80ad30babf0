#include "backend/events/closed_events.h"

#include "backend/events/boss_mode.h"
#include "backend/events/bullseye.h"
#include "backend/events/event_calendar.h"
#include "backend/events/grand_tour.h"
#include "backend/events/tournaments.h"
#include "backend/events/tower.h"
#include "backend/refusal.h"
#include "configuration/remote_configuration.h"
#include "engine/core/guard.h"

namespace backend {
namespace {

struct ClosableEvent {
  const char* record;  // the member of the player's document that says how they stand in the event
  bool (*isOn)(const Services& services);
  void (*give)(Services& services, Player& player);  // may throw a Refusal if nothing waits there
};
constexpr ClosableEvent kClosableEvents[] = {
    {"tournament", [](auto& services) { return services.documents.Settings().EnableTournaments; },
     [](auto& services, auto& player) {
       Tournaments(services, player).Claim(metagame::TournamentRoundType::Final);
     }},
    {"bullseye", [](auto& services) { return IsEventOn(services, "bullseye"); },
     [](auto& services, auto& player) {
       Bullseye bullseye(services, player);
       while (bullseye.Claim()["hasPendingRewards"].Bool()) {
       }
     }},
    {"bossMode", [](auto& services) { return IsEventOn(services, "boss_mode"); },
     [](auto& services, auto& player) { BossMode(services, player).ClaimReward(); }},
    {"towerOfFortune",
     [](auto& services) { return services.documents.Settings().TowerOfFortuneConfiguration.Enabled; },
     [](auto& services, auto& player) {
       Tower tower(services, player);
       // In the same week the tower may open again, and the player can go on.
       if (tower.run.InstanceId != tower.instance.Id) tower.Finish(/*losesPrizes=*/false);
     }},
    {"grandTour", GrandTourSeason::IsOn,
     [](auto& services, auto& player) { GrandTour::Leave(player, services); }},
};

}  // namespace

void GiveWhatWaitsInClosedEvents(Services& services, Player& player) {
  for (const ClosableEvent& event : kClosableEvents) {
    if (event.isOn(services) || !player.data.Contains(event.record)) continue;
    const json::Value before = player.data;  // prizes may be half given when something throws
    try {
      event.give(services, player);
    } catch (const Refusal&) {
      player.data = before;
    } catch (...) {  // must not keep the player out of the game
      player.data = before;
      core::LogCaught(std::string("Giving what waits in ") + event.record);
    }
  }
}

}  // namespace backend
