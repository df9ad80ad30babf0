/*
 * Connects the platform's remote rules to the game. CreateRemoteActions fills a profile with the
 * player, settings and callbacks, and gives the rules ExecuteLiveOpsAction for custom actions.
 * That function sorts them by type: contextual offers are requested from the server in the
 * background, while the piggy bank's offer is only written to the shop's cache.
 */
#include "liveops/remote_actions.h"

#include "analytics/catalog/impression_metadata.h"
#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_contextual_offers_client.h"
#include "metagame/shop/piggy_bank.h"
#include "net/metagame/metagame_async_client.h"
#include "platform/orvane_platform.h"

namespace liveops {

namespace {

// Takes its arguments by value, because the caller doesn't wait and its own copies may be gone
// before the server answers. The client lives in the coroutine for the same reason.
core::Task<> CreateContextualOffer(ui::Services services, std::string type, std::string payload,
                                   int32_t actionId) {
  const json::Value wanted = json::Parse(payload, "payload");
  // Null parameters are sent as an empty list, so the request contains a value either way.
  const json::Value parameters = wanted["params"];
  metagame::MetagameContextualOffersClient client(services->ClientQueue, services->Caches->PlayerShopCache);
  const metagame::MetagameContextualOffersClient::CreateContextualOfferRequestPayload request{
      .Type = std::move(type),
      .ID = json::ToText(wanted["offerInstanceID"]),
      .ModelName = json::ToText(wanted["model_name"]),
      .Parameters = parameters.IsNull() ? json::Array() : parameters};
  const auto offer = co_await client.CreateOffer(request);
  // The services are tested after the wait, because the session may have ended meanwhile. No offer
  // means no event.
  if (offer && services)
    services->Analytics->ContextualOfferCreated(*offer, actionId, "RemoteActionExecutor",
                                                catalog::ImpressionKind::POPUP);
}

// The home screen shows the offer once the bank is full.
void OfferPiggyBank(const metagame::MetagameCacheCollection& caches) {
  const metagame::MetagamePiggyBankCache& bank = *caches.PiggyBankCache;
  // The offer is the product for the bank's current level, stored together with that level.
  caches.PlayerShopCache->PiggyBankContextualOffer = {std::string(bank.GetIAPByPiggyBankLevel()),
                                                      bank.Current().Level};
}

}  // namespace

std::shared_ptr<platform::RemoteActions> CreateRemoteActions(
    const ui::Services& services, std::string address, const std::shared_ptr<platform::IPopupTool>& popupTool,
    std::function<void()> onRules) {
  const auto& ownPlatform = services->OrvanePlatform;
  if (!ownPlatform || !ownPlatform->Analytics) return nullptr;
  platform::RulesProfile profile;
  profile.settings = services->Configuration->RemoteConfiguration().QelRemoteActions;
  profile.playerId = services->Caches->PlayerCache->PublicId();
  profile.identification = ownPlatform->Identification;
  profile.analytics = ownPlatform->Analytics;
  profile.folder = core::Folders::Data();
  profile.sessionFileType = {"Qel.Modules.SessionCounterFile",
                             "Qel.RemoteActions, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null"};
  // Has to happen before the next statement, which builds the service from the final address.
  if (!profile.settings.url.empty()) address = profile.settings.url;
  profile.ask = platform::RulesApi::ServiceOfGame(address, profile.settings.apiToken,
                                                  profile.identification->BundleId, profile.playerId);
  // Holds the services by value, since rules may fire long after this function has returned.
  // ExecuteLiveOpsAction checks whether they are still there.
  profile.custom = [services](const platform::ApiConfig::Action& action) {
    ExecuteLiveOpsAction(services, action);
  };
  profile.onRules = std::move(onRules);
  return core::Make<platform::RemoteActions>(std::move(profile), popupTool);
}

void ExecuteLiveOpsAction(const ui::Services& services, const platform::ApiConfig::Action& action) {
  if (!services) return;
  // The two names differ only in the type sent to the server: contextualOffer asks for static and
  // dynamic-offer for dynamic.
  if (action.type == "contextualOffer" || action.type == "dynamic-offer") {
    const char* const type = action.type == "contextualOffer" ? "static" : "dynamic";
    CreateContextualOffer(services, type, action.payload, action.id).Forget();
  } else if (action.type == "piggyBankContextualOffer") {
    OfferPiggyBank(*services->Caches);
  }
}

}  // namespace liveops
