#include "ui/screens/mainhub/account_conflicts.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/delay.h"
#include "engine/core/preferences.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/session_clients.h"
#include "ui/screens/account/connect_account.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"

namespace ui {

using enum metagame::MetagameSyncProviderType;
using metagame::IMetagameSyncProvider;
using metagame::SyncOutcome;

constexpr double kSecondsBeforeLook = 2;
constexpr std::string_view kGameCenterShown = "gamecenter_sync_shown";

// The player and Game Center account that were last found to have no conflict. They aren't compared again
// while the program runs. Players without a linked account aren't kept here, so each hub tries to link one.
static std::pair<std::string, std::string>& LastWithoutConflict() {
  static std::pair<std::string, std::string> playerAndId;
  return playerAndId;
}

AccountConflicts::AccountConflicts(const HubRef& hub) : _hub(hub) {
  if (hub->Services->Clients && hub->Services->Clients->Sync) Evaluate().Forget();
}

core::Task<> AccountConflicts::Evaluate() {
  co_await core::Delay(kSecondsBeforeLook, _hub->Token);
  if (!_hub->Services->HubRequests->AccountConflicts.empty()) AskAll().Forget();  // found by an earlier hub
  co_await EvaluateGooglePlay();
  co_await EvaluateGameCenter();
}

core::Task<> AccountConflicts::EvaluateGooglePlay() {
  const Services services = _hub->Services;
  auto& provider = dynamic_cast<metagame::MetagameSyncGooglePlayProvider&>(
      services->Clients->Sync->GetProviderByType(MetagameSyncProviderGooglePlay));
  if (!provider.IsEnabled() || provider.IsLogged() ||
      services->Caches->PlayerCache->GetSyncProviderId(MetagameSyncProviderGooglePlay).empty())
    co_return;
  const metagame::SyncLogin login = co_await provider.LoginSilently();
  if (!login.IsLogged) {
    services->Analytics->AccountProviderLoginFailed(
        metagame::MetagameSyncProviderTypeExtensions::Text(provider.Is.Type), provider.GetLoggedId(),
        provider.Is.CanLogin, provider.IsEnabled(), login.Error);
    co_return;
  }
  co_await Compare(provider);
}

core::Task<> AccountConflicts::EvaluateGameCenter() {
  const Services services = _hub->Services;
  const auto sync = services->Clients->Sync;
  IMetagameSyncProvider& provider = sync->GetProviderByType(MetagameSyncProviderGameCenter);
  if (core::Preferences::GetInt(kGameCenterShown) > 0 || !provider.IsEnabled() || !provider.IsLogged())
    co_return;
  const auto player = services->Caches->PlayerCache;
  const bool hasAccount = !player->GetSyncProviderId(MetagameSyncProviderGameCenter).empty();
  const std::pair asked(player->PublicId(), provider.GetLoggedId());
  if (hasAccount && LastWithoutConflict() == asked) co_return;
  const bool isOther = co_await Compare(provider);
  if (hasAccount && !isOther) LastWithoutConflict() = asked;
}

// True if the provider's account belongs to another saved game, so that the player must choose.
core::Task<bool> AccountConflicts::Compare(const IMetagameSyncProvider& provider) {
  const Services services = _hub->Services;
  const auto sync = services->Clients->Sync;
  SyncOutcome outcome = SyncOutcome::Found;
  if (!sync->IsSynced(provider.Is.Type)) {
    const auto comparing =
        sync->Synchronize(provider.Is.Type, /*requestPrize=*/false, /*shouldLinkNew=*/true);
    metagame::SyncResult result = co_await comparing;
    outcome = result.Outcome;
    if (outcome == SyncOutcome::Conflict || outcome == SyncOutcome::MultipleAccounts) {
      Offer(provider.Is.Type, std::move(result.Accounts));
      co_return true;
    }
  }
  if (outcome == SyncOutcome::Found || outcome == SyncOutcome::Linked)
    CreatePlayerClient(services).SetupPlayerName(provider.GetUserName());
  co_return false;
}

void AccountConflicts::Offer(metagame::MetagameSyncProviderType type,
                             std::vector<metagame::PlayerRecoveryInfo> accounts) {
  std::erase_if(accounts, [player = _hub->Services->Caches->PlayerCache](const auto& account) {
    return account.PublicId.empty() || account.PublicId == player->PublicId();
  });
  _hub->Services->HubRequests->AccountConflicts[type] = std::move(accounts);
  AskAll().Forget();
}

// Asks once the home screen shows and nothing else goes on there. If the hub ends before that, the next one
// asks.
core::Task<> AccountConflicts::AskAll() {
  const Services services = _hub->Services;
  while (!_hub->Hub->IsShown(MainHubTab::MainMenu) || _hub->Hub->Presenting() ||
         _hub->Home->IsBusyPresenting())
    co_await core::Delay(0, _hub->Token);
  for (const auto& [type, accounts] : std::exchange(services->HubRequests->AccountConflicts, {})) {
    if (type == MetagameSyncProviderGameCenter) core::Preferences::SetInt(kGameCenterShown, 1);
    const auto choosing = ChooseAccount(services, core::Ref<ViewController>(_hub->Hub), type, accounts);
    const AccountOutcome outcome = co_await choosing;
    if (outcome == AccountOutcome::Switched) co_return;
  }
}

}  // namespace ui
