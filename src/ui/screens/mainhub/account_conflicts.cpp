#include "ui/screens/mainhub/account_conflicts.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/delay.h"
#include "engine/core/preferences.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/session_clients.h"
#include "ui/screens/account/account_popup.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"

namespace ui {

using enum metagame::MetagameSyncProviderType;
using metagame::IMetagameSyncProvider;
using metagame::SyncOutcome;

constexpr double kSecondsBeforeLook = 2;
constexpr std::string_view kGameCenterShown = "gamecenter_sync_shown";

// Whom Game Center didn't know, nobody needs to ask for again while the program runs.
static std::pair<std::string, std::string>& LookedUp() {
  static std::pair<std::string, std::string> playerAndId;
  return playerAndId;
}

AccountConflicts::AccountConflicts(const HubRef& hub) : _hub(hub) {
  hub->Hub->TabIndexChanged.Add<&AccountConflicts::OnTabChanged>(this);
  if (hub->Services->Clients && hub->Services->Clients->Sync) Evaluate().Forget();
}

core::Task<> AccountConflicts::Evaluate() {
  co_await core::Delay(kSecondsBeforeLook, _hub->Token);
  co_await EvaluateGooglePlay();
  co_await EvaluateGameCenter();
}

core::Task<> AccountConflicts::EvaluateGooglePlay() {
  const Services services = _hub->Services;
  const auto sync = services->Clients->Sync;
  auto& provider = dynamic_cast<metagame::MetagameSyncGooglePlayProvider&>(
      sync->GetProviderByType(MetagameSyncProviderGooglePlay));
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  if (!provider.IsEnabled() || provider.IsLogged() ||
      player.GetSyncProviderId(MetagameSyncProviderGooglePlay).empty())
    co_return;
  const metagame::SyncLogin login = co_await provider.LoginSilently();
  if (!login.IsLogged) {
    services->Analytics->AccountProviderLoginFailed(
        metagame::MetagameSyncProviderTypeExtensions::Text(provider.Is.Type), provider.GetLoggedId(),
        provider.Is.CanLogin, provider.IsEnabled(), login.Error);
    co_return;
  }
  const std::string& linked = player.GetSyncProviderId(MetagameSyncProviderGooglePlay);
  if (linked.empty()) {
    co_await Link(provider);
  } else if (provider.GetLoggedId() == linked) {
    CheckOverridePlayerName(provider);
  } else {
    const metagame::SyncResult found = co_await sync->GetAccount(provider.Is.Type, /*forced=*/true);
    if (found.Outcome == SyncOutcome::Found) Offer(provider, found.Accounts.at(0));
  }
}

core::Task<> AccountConflicts::EvaluateGameCenter() {
  const Services services = _hub->Services;
  const auto sync = services->Clients->Sync;
  IMetagameSyncProvider& provider = sync->GetProviderByType(MetagameSyncProviderGameCenter);
  if (core::Preferences::GetInt(kGameCenterShown) > 0 || !provider.IsEnabled() || !provider.IsLogged())
    co_return;
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  const std::string& linked = player.GetSyncProviderId(MetagameSyncProviderGameCenter);
  if (linked.empty()) co_return co_await Link(provider);
  if (provider.GetLoggedId() == linked) co_return CheckOverridePlayerName(provider);
  const std::pair asked(player.PublicId(), provider.GetLoggedId());
  if (LookedUp() == asked) co_return;
  const metagame::SyncResult found = co_await sync->GetAccount(provider.Is.Type, /*forced=*/true);
  const bool isOther =
      found.Outcome == SyncOutcome::MultipleAccounts ||
      (found.Outcome == SyncOutcome::Found && found.Accounts.at(0).PublicId != player.PublicId());
  if (!isOther) LookedUp() = asked;
  for (const metagame::PlayerRecoveryInfo& account : found.Accounts) Offer(provider, account);
}

core::Task<> AccountConflicts::Link(IMetagameSyncProvider& provider) {
  const auto sync = _hub->Services->Clients->Sync;
  const metagame::SyncResult linked =
      co_await sync->SyncAccount(provider.Is.Type, /*requestPrize=*/false, /*shouldLinkNew=*/true);
  if (linked.Outcome == SyncOutcome::Found || linked.Outcome == SyncOutcome::Linked)
    CheckOverridePlayerName(provider);
  else
    for (const metagame::PlayerRecoveryInfo& account : linked.Accounts) Offer(provider, account);
}

void AccountConflicts::CheckOverridePlayerName(const IMetagameSyncProvider& provider) const {
  CreatePlayerClient(_hub->Services).SetupPlayerName(provider.GetUserName());
}

void AccountConflicts::Offer(const IMetagameSyncProvider& provider,
                             const metagame::PlayerRecoveryInfo& account) {
  const Services& services = _hub->Services;
  if (account.PublicId.empty() || account.PublicId == services->Caches->PlayerCache->PublicId()) return;
  _found.push_back([hub = _hub, provider = core::Ref<const IMetagameSyncProvider>(&provider), account] {
    const Services& services = hub->Services;
    if (provider->Is.Type == MetagameSyncProviderGameCenter) core::Preferences::SetInt(kGameCenterShown, 1);
    hub->Hub->PresentViewController(CreateSyncAccountConfirmationPopup(
        *provider, account, services->Clients->Sync, services->RestartGame));
  });
  if (_hub->Hub->IsShown(MainHubTab::MainMenu)) PresentFound();
}

void AccountConflicts::OnTabChanged(MainHubTab tab) {
  if (tab == MainHubTab::MainMenu) PresentFound();
}

void AccountConflicts::PresentFound() {
  for (const auto& present : std::exchange(_found, {})) present();
}

}  // namespace ui
