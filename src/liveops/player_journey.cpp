/*
 * Gathers what the platform's player journey needs from the game's services and translates its
 * progress for the inbox. CreatePlayerJourney fills a profile with settings, player, analytics and
 * callbacks. One of those callbacks subscribes to the server's pushes for a route and returns a
 * connection that ends the subscription. JourneyStatesOf is a plain conversion without any state.
 */
#include "liveops/player_journey.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/guard.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "net/metagame/i_metagame_client.h"
#include "platform/orvane_platform.h"

namespace liveops {

namespace {

// Ties a subscription to a connection: the constructor subscribes and Disconnect unsubscribes from
// the same route. It shares ownership of the client, so the client is still there when Disconnect
// needs it.
class JourneyPushes final : public core::Connection::Link {
 public:
  JourneyPushes(std::shared_ptr<net::IMetagameClient> client, std::string route,
                platform::JourneyProfile::Take take)
      : _client(std::move(client)), _route(std::move(route)) {
    _client->Subscribe(_route, [take = std::move(take)](const json::Value& state) {
      core::Guarded("a journey's news", [&] { take(json::Read<platform::PlayerJourneyState>(state)); });
    });
  }
  void Disconnect() override { _client->Unsubscribe(_route); }

 private:
  const std::shared_ptr<net::IMetagameClient> _client;
  const std::string _route;
};

}  // namespace

std::shared_ptr<platform::PlayerJourney> CreatePlayerJourney(
    const ui::Services& services, std::string address, std::filesystem::path folder,
    const std::shared_ptr<platform::IPopupTool>& popupTool, std::function<void()> onReady) {
  const auto& ownPlatform = services->OrvanePlatform;
  if (!ownPlatform || !ownPlatform->Analytics) return nullptr;
  platform::JourneyProfile profile;
  profile.settings = services->Configuration->RemoteConfiguration().PlayerJourneyConfiguration;
  profile.playerId = services->Caches->PlayerCache->PublicId();
  profile.accessToken = services->Caches->PlayerCache->GetPlayer().AccessToken();
  // Reads the settings stored above, so they have to be filled in first. A URL in them wins over
  // the caller's address.
  profile.address = profile.settings.Url.empty() ? std::move(address) : profile.settings.Url;
  profile.folder = std::move(folder);
  profile.analytics = ownPlatform->Analytics;
  // This plain pointer keeps nothing alive, so the popup tool has to outlive the journey.
  // RudaraLiveopsTools::Dispose therefore lets go of the journey first.
  profile.popupTool = popupTool.get();
  profile.subscribe = [client = services->MetagameClient](const std::string& route, auto take) {
    return core::Connection(std::make_shared<JourneyPushes>(client, route, std::move(take)));
  };
  profile.onReady = std::move(onReady);
  return core::Make<platform::PlayerJourney>(std::move(profile));
}

JourneyStates JourneyStatesOf(const platform::PlayerJourneyState& state) {
  // Used for both kinds of counters. It keeps their order and duplicates, and an empty list stays
  // empty.
  const auto counts = [](const std::vector<platform::PlayerJourneyState::Counter>& counters) {
    std::vector<JourneyStates::Count> all;
    for (const auto& counter : counters) all.push_back({counter.eventName, counter.counter});
    return all;
  };
  JourneyStates states;
  for (const auto& journey : state.instanceStates)
    states.InstanceStates.push_back(
        {journey.journeyId, counts(journey.individualCounters), counts(journey.globalCounters)});
  return states;
}

}  // namespace liveops
