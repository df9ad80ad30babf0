#include "backend/events/closed_events.h"

#include "backend/events/boss_mode.h"
#include "backend/events/bullseye.h"
#include "backend/events/grand_tour.h"
#include "backend/events/tournaments.h"
#include "backend/events/tower.h"
#include "backend/refusal.h"
#include "configuration/remote_configuration.h"
#include "engine/core/guard.h"

namespace backend {
namespace {

using configuration::MetagameEventType;

struct ClosableEvent {
  const char* record;  // the member of the player's document that says how they stand in the event
  bool (*isOn)(const configuration::RemoteConfiguration& settings);
  void (*give)(Services& services, Player& player);  // may throw a Refusal if nothing waits there
};
constexpr ClosableEvent kClosableEvents[] = {
    {"tournament", [](auto& settings) { return settings.EventTypeIsEnabled(MetagameEventType::Tournament); },
     [](auto& services, auto& player) {
       Tournaments(services, player).Claim(metagame::TournamentRoundType::Final);
     }},
    {"bullseye", [](auto& settings) { return settings.EventTypeIsEnabled(MetagameEventType::Bullseye); },
     [](auto& services, auto& player) { Bullseye(services, player).Claim(); }},
    {"bossMode", [](auto& settings) { return settings.EventTypeIsEnabled(MetagameEventType::BossMode); },
     [](auto& services, auto& player) { BossMode(services, player).ClaimReward(); }},
    {"towerOfFortune", [](auto& settings) { return settings.TowerOfFortuneConfiguration.Enabled; },
     [](auto& services, auto& player) {
       Tower tower(services, player);
       // In the same week the tower may open again, and the player can go on.
       if (tower.run.InstanceId != tower.instance.Id) tower.Finish(/*losesPrizes=*/false);
     }},
    {"grandTour", [](auto& settings) { return settings.GrandTourConfiguration.Enabled; },
     [](auto& services, auto& player) { GrandTour::Leave(player, services); }},
};

}  // namespace

void GiveWhatWaitsInClosedEvents(Services& services, Player& player) {
  for (const ClosableEvent& event : kClosableEvents) {
    if (event.isOn(services.documents.Settings()) || !player.data.Contains(event.record)) continue;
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
