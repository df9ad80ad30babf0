#include "ui/screens/mainhub/hub_upkeep.h"

#include "analytics/analytics_adapters.h"
#include "assets/factories/tour_assets.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "engine/core/shared_random.h"
#include "foundation/time/clock.h"
#include "match/netcode/client/connection_monitor.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/inventory/card_trade_clients.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/matches/metagame_healthcheck_client.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/metagame_quests_client.h"
#include "metagame/progress/metagame_season_client.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/session_clients.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/premium.h"
#include "presentation/assembly/match_art.h"
#include "presentation/hud/bad_connection_popup_view.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/shop/locked_shop.h"

namespace ui {

namespace {

constexpr int64_t kDay = 86400;  // seconds
constexpr const char* kOnSignatureMoveUpgradeAvailableRoute = "metagame.onSignatureMoveUpgradesAvailable";

std::map<std::string, int32_t> WildcardsOf(const HubContext& hub) {
  std::map<std::string, int32_t> wildcards;
  for (const auto& [id, booster] : hub.Services->Caches->PlayerBoosterInventoryCache->PlayerBoosters())
    if (metagame::MetagameBoostersConfig::IsWildcard(id)) wildcards[id] = booster.Quantity;
  return wildcards;
}

bool IsAtPlainHome(const HubContext& hub) {
  return hub.Hub->IsShown(MainHubTab::MainMenu) && !hub.Hub->Presenting();
}

}  // namespace

HubUpkeep::HubUpkeep(const HubRef& hub)
    : _hub(hub),
      _shop(CreateShopClient(hub->Services)),
      _bags(CreateBagsClient(hub->Services)),
      _cardTrade(CreateMaxedCardTradeClient(hub->Services)),
      _stringTrade(CreateStringTradeClient(hub->Services)),
      _healthcheck(core::Make<metagame::MetagameHealthcheckClient>(hub->Services->MetagameClient)),
      _season(CreateSeasonClient(hub->Services)),
      _dailyRefreshDelay(core::SharedRandom::Range(0, 600)),
      _wildcards(WildcardsOf(*hub)) {
  _hub->Services->MetagameClient->Subscribe(
      kOnSignatureMoveUpgradeAvailableRoute,
      [inventory = _hub->Services->Caches->PlayerInventoryCache](const json::Value& payload) {
        for (const json::Value& id : payload["signatureMoveIDs"].Items())
          if (id.IsText()) inventory->AvailableSignatureMoveUpgrades.insert(id.Text());
      });
  _hub->Services->Caches->PlayerInventoryCache->ItemUnlocked.Add<&HubUpkeep::OnItemUnlocked>(this);
  _roadChanged = _hub->Services->Caches->TrophyRoadCache->AddCacheObserverCallback(
      [this](const auto&) { _isInventoryOld = true; }, /*addOnly=*/true);
  _hub->Services->Caches->EventsCache->SubscribeToPromotion();
  WatchConnection();
}

HubUpkeep::~HubUpkeep() {
  if (_hub && _hub->Services)
    _hub->Services->MetagameClient->Unsubscribe(kOnSignatureMoveUpgradeAvailableRoute);
  if (_connectionMonitor) _connectionMonitor->Destroy();
}

void HubUpkeep::OnItemUnlocked(const std::string& itemId) {
  const Services& services = _hub->Services;
  if (!services->Configs->ItemsConfig->GetItemConfig(itemId).IsCharacter()) return;
  _shop->GetNewCharacterUnlockedOffer(itemId).Forget();
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const auto client = CreateItemClient(services);
  if (inventory.CharacterRequiresDeckToPersist(itemId)) {
    std::vector<int32_t> decks;
    for (const auto& deck : inventory.GetDecksByCharacter(itemId)) decks.push_back(deck->Id);
    client->PersistCharacterDecks(itemId, decks).Forget();
  }
  if (inventory.CharacterUnlockedCount() == 2) CopyGearTo(itemId);
  // The champion may have brought another form or a signature move, so the inventory is loaded again.
  _isInventoryOld = true;
}

// One request covers all changes since the last one. None is sent if the player is about to leave for a party
// match.
void HubUpkeep::RefreshInventory() {
  const Services& services = _hub->Services;
  if (!_isInventoryOld || !_inventory.IsEnded() ||
      services->ExternalRequestHandler->PartyMatchRequestHandler->HasPendingPartyMatch())
    return;
  _isInventoryOld = false;
  _inventory = CreateItemClient(services)->LoadInventory();
  _inventory.Forget();
}

// A second champion begins with the gear of the first.
void HubUpkeep::CopyGearTo(const std::string& championId) {
  const Services& services = _hub->Services;
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  std::vector<std::string> gear;
  for (const auto& [type, card] : inventory.ActiveDeck().Items)
    if (services->Configs->ItemsConfig->GetItemConfig(card->ItemId).IsEquipment())
      gear.push_back(card->ItemId);
  gear.push_back(championId);
  CreateItemClient(services)
      ->CopyDeck(gear, inventory.GetSelectedDeckAndTabIndex(championId).first->Id, "")
      .Forget();
}

void HubUpkeep::WatchConnection() {
  const Services& services = _hub->Services;
  const configuration::RemoteConfiguration& remote = services->Configuration->RemoteConfiguration();
  if (!remote.EnableMetagameHealthcheck) return;
  const auto showSign = [wireframe = core::Ref<ISceneWireframe>(services->Wireframe)] {
    return core::Ref<core::SceneObject>(
        &presentation::BadConnectionPopupView::Create(wireframe->Window().GetTransform()).GetObject());
  };
  _connectionMonitor = &match::ConnectionMonitor::Create(
                            {.Client = core::Ref<match::IHealthcheckClient>(_healthcheck),
                             .ShowBadConnectionPopup = showSign,
                             .HealthcheckPeriod = remote.MetagameHealthcheckPeriod,
                             .MaxToleranceTime = remote.MaxMetagameLagToleranceForWifiPopup,
                             .Analytics = std::make_shared<analytics::MatchReports>(services->Analytics),
                             .Location = match::ConnectionMonitorLocation::MainHub})
                            .GetObject();
}

void HubUpkeep::SetActive(bool isActive) {
  if (_connectionMonitor) _connectionMonitor->SetActive(isActive);
}

// Players may pay for a trade of cards with wildcards. Once they have spent those, the back end would refuse
// the trade, so another one is requested. New cards and strings may make a trade possible at any time.
void HubUpkeep::RefreshTrades() {
  constexpr int64_t fiveMinutes = 300;
  const int64_t now = _hub->Services->Clock->Now();
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  const metagame::CardTradeCache &cards = *caches.MaxedCardTradeCache, &strings = *caches.StringsTradeCache;
  Wildcards wildcards = WildcardsOf(*_hub);
  const bool mayHaveNew = !cards.PlayerHasTradeAvailable() && now > _cardTradeRefreshTime;
  if (!_cardTrade->WaitingForRefresh() &&
      ((cards.TradeExpired() && cards.PlayerHasTradeAvailable()) ||
       ((wildcards != _wildcards || mayHaveNew) &&
        !cards.InTradeProcess()))) {  // the answer would replace the trade on show
    _wildcards = std::move(wildcards);
    _cardTradeRefreshTime = now + fiveMinutes;
    _cardTrade->PreparePlayerMaxedCardTrade().Forget();
  }
  if (!_hub->Services->Configuration->RemoteConfiguration().StringTradeConfiguration.Enabled ||
      _stringTrade->WaitingForRefresh() || (!strings.TradeExpired() && now <= _stringTradeRefreshTime))
    return;
  _stringTradeRefreshTime = now + fiveMinutes;
  _stringTrade->PreparePlayerStringTrade().Forget();
}

core::Task<> HubUpkeep::RefreshClubCompetition() {
  const auto clients = _hub->Services->Clients;
  const bool wasSlam = _hub->Services->Caches->ClubCache->IsClubSlamVisible();
  const core::Task<> status = clients->Club->RefreshClubCompetitionStatusIfRequired();
  co_await status;
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  // Once the slam is over, the answer has its result.
  if (caches.ClubCache->IsClubSlamVisible() ? caches.ClubSlamCache->Expired() : wasSlam)
    clients->ClubSlam->RefreshCycle(/*markPreviousCycleAsSeen=*/false);
}

// The first match may be recorded only after the player has come home. The hub is then replaced by a new one,
// which has the shop.
static void UnlockShop(const HubContext& hub) {
  if (IsAtPlainHome(hub) && hub.Services->Caches->PlayerCache->IsShopUnlocked() &&
      hub.Hub->GetViewControllerByType<LockedShopViewController>())
    hub.Services->Matches->Play([] { return core::Task<>::Completed(); }).Forget();
}

// The day begins for everybody in the same second. On the plain home screen, only badges on some buttons are
// out of date then, so each client there waits for a time of its own. Wherever players could buy or claim
// something outdated, the client asks at once.
bool HubUpkeep::IsTooEarly() const {
  return IsAtPlainHome(*_hub) && _hub->Services->Clock->Now() % kDay < _dailyRefreshDelay;
}

void HubUpkeep::RefreshDay() {
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  const bool isShopOld = caches.PlayerShopCache->Expired() || caches.PlayerShopCache->GemUpsellExpired();
  if (isShopOld && !_shop->WaitingForRefresh()) _shop->TryRefreshShop().Forget();
  if (caches.QuestsCache->Expired() && !caches.QuestsCache->WaitingForRefresh)
    _hub->Services->Clients->Quests->TryRefreshQuests().Forget();
  _season->RefreshSeason();
  const int64_t today = _hub->Services->Clock->Now() / kDay;
  if (_hub->Services->Configuration->RemoteConfiguration().TicketsRefactorConfiguration.TokensEnable &&
      std::exchange(_hub->Services->HubRequests->TicketsDay, today) != today)
    caches.PlayerTokensCache->UpdateData().Forget();  // players get new tickets every day
  // On other screens, the player may still be in the last tower.
  if (IsAtPlainHome(*_hub)) _hub->Services->Providers->TryToRefresh(_hub->Services->Clock->Now()).Forget();
  if (caches.ClubCache->ClubCompetitionExpired() ||
      (caches.ClubCache->IsClubSlamVisible() && caches.ClubSlamCache->Expired()))
    RefreshClubCompetition().Forget();
}

void HubUpkeep::Update() {
  if (!_hub->Services->MetagameClient->IsConnected()) return;  // all of it is loaded anew after reconnecting
  UnlockShop(*_hub);
  RefreshInventory();
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  caches.PremiumCache->NotifyIfActiveChanged();
  if (caches.BagCache->Expired() && !_bags->WaitingForRefresh()) _bags->TryRefreshBags().Forget();
  RefreshTrades();
  if (!IsTooEarly()) RefreshDay();
  // Players who haven't reached the grand tour need its season, too, for their star champion. Their games
  // needn't ask for the next season in the same second as everybody else's.
  const metagame::TrophyRoadCache& road = *caches.TrophyRoadCache;
  if (!road.IsGrandTourUnlocked() && (!road.IsGrandTourSeparate() || IsTooEarly())) return;
  const auto setAsset = [tours = _hub->Art->Tours](const std::string& asset) {
    tours->SetTourAssetsOverride("GrandTour", asset);
  };
  caches.TrophyRoadCache->TryToRefresh(setAsset).Forget();
}

}  // namespace ui
