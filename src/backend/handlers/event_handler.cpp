/*
 * Serves the event list, blitz sign-up, champion badges and token balances. Each handler builds
 * the object it needs for the asking player, calls it and wraps the result in JSON, so nothing is
 * held here between requests. The event list also works without a player, and the badge instances
 * are the same for all who ask.
 */
#include "backend/events/academy.h"
#include "backend/events/blitz.h"
#include "backend/events/boss_mode.h"
#include "backend/events/event_calendar.h"
#include "backend/events/minigames.h"
#include "backend/handlers/handlers.h"
#include "backend/shop/champion_badges.h"
#include "backend/wallet.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

// Events for everybody, and the tokens that they cost.
void AddEventHandler(Routes& routes, Services& services) {
  routes.Add("metagame.eventsHandler.getVisibleEvents", [&](const Request& request) {
    json::Value events = VisibleEvents(services);
    // Personalize changes the list in place. Without a player the general list goes out as it is.
    if (request.player) BossMode::Personalize(events, services, *request.player);
    return events;
  });
  routes.Add("metagame.blitzHandler.getBlitz", [&](const Request& request) {
    return json::Object({{"BlitzData", Blitz(services, request.Asker()).Describe()}});
  });
  routes.Add("metagame.blitzHandler.signUpBlitz", [&](const Request& request) {
    return json::Object({{"League", Blitz(services, request.Asker()).SignUp()}});
  });
  routes.Add("metagame.championBadgeHandler.getChampionBadgeInstances", [&](const Request&) {
    return json::Object({{"championBadgeInstances", ChampionBadgeEvents(services)}});
  });
  // Always false: an order gives its gems as soon as it reaches the back end. Until then only the device's
  // store knows of it.
  routes.Add("metagame.championBadgeHandler.hasPendingChampionBadge", [](const Request&) {
    return json::Object({{"hasPendingChampionBadge", false}});
  });
  routes.Add("metagame.championBadgeHandler.claimFreeChampionBadge", [&](const Request& request) {
    ChampionBadges(services, request.Asker()).Claim("");
    return json::Object();
  });
  routes.Add("metagame.championBadgeHandler.useLastChance", [&](const Request& request) {
    ChampionBadges(services, request.Asker()).UseLastChance();
    return json::Object();
  });
  routes.Add("metagame.playerTokensHandler.getPlayerTokens", [&](const Request& request) {
    // Both calls come before the wallet is read, so the balances include any tokens they change.
    // The Academy object is dropped at once: only what its constructor does matters here.
    Minigame::Join(services, request.Asker(), /*isLoading=*/false);
    Academy(services, request.Asker());
    const Wallet wallet(request.Asker());
    json::Value tokens = json::Array();
    // The configuration decides which kinds are listed, and a kind with a balance of zero is sent
    // too.
    for (const std::string& kind : services.documents.Configs().TokensConfig->Tokens())
      tokens.Add(json::Object({{"amount", wallet.Balance(kind)}, {"tokenKind", kind}}));
    return json::Object({{"PlayerTokens", tokens}});
  });
}

}  // namespace backend
