/*
 * Turns the reasons why a start, login or connection failed into something the player can act on.
 * Present picks a response for a LoadFailed: connection, server and asset bundle errors go to the
 * shared ConnectionUiHandler, while bans, maintenance, updates and unknown accounts get a popup
 * built here and passed to Show, which keeps at most one in _popup. Account recovery is the
 * longest path: PresentResyncAccountPopup takes the handler off the metagame client,
 * RecoverAccount runs as a coroutine, and LogInAnew puts the handler back before it reconnects.
 */
#include "session/start_up_popups.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/date_time.h"
#include "engine/core/preferences.h"
#include "engine/core/routine.h"
#include "engine/core/text.h"
#include "foundation/network/url_opener.h"
#include "foundation/time/clock.h"
#include "foundation/values/string_extensions.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/chat/ban_info.h"
#include "metagame/model/metagame_config_loader.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/player/player.h"
#include "net/metagame/metagame_client_queue.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/account/account_popup.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/support/connection_ui_handler.h"
#include "ui/support/customer_support.h"

namespace session {

using metagame::BanInfo;
using ui::LocalizedString;
using ui::Localizer;
using ui::MetagameUtil;
using ui::theme::ButtonStyle;
using Make = ui::GenericPopupFactory;

namespace {

constexpr const char* kRequester = "metagame";

void Open(const std::string& url) { foundation::EngineUrlOpener(device::MakeAddressOpener()).OpenUrl(url); }

// The result carries the language of the first text, also for the part that comes from the second.
LocalizedString Join(const LocalizedString& first, const char* between, const LocalizedString& second) {
  return {first.Text + between + second.Text, first.Language};
}

// The loop has no end of its own and holds the popup by reference, so it must run on something
// that goes no later than the popup, here its own view. The text function is taken by value,
// because a reference would dangle once CountDown has returned.
core::Routine KeepUpToDate(ui::GenericPopupViewController& popup, std::function<LocalizedString()> text) {
  for (;;) {
    co_await core::NextFrame();
    popup.UpdateText(text());
  }
}

// Updates the text as long as the popup is shown.
void CountDown(ui::GenericPopupViewController& popup, std::function<LocalizedString()> text) {
  popup.View()->StartRoutine(KeepUpToDate(popup, std::move(text)));
}

// Asks the ban for the time left on each call, so the same function serves the first text and the
// later updates.
LocalizedString BannedUntil(const BanInfo& ban) {
  return Localizer::Localize("build_popup_banned_description",
                             {MetagameUtil::PrettyStringFromSecondsFull(ban.SecondsLeft())});
}

}  // namespace

void StartUpPopups::Close() {
  // _popup is emptied before Destroy runs, so a nested call to Close finds nothing to do. The
  // local pointer keeps the popup alive meanwhile.
  if (const auto popup = std::exchange(_popup, nullptr)) popup->Destroy();
}

void StartUpPopups::Show(const Popup& popup) {
  // The previous popup is destroyed first, so pass a new one each time.
  Close();
  _popup = popup;
  _surroundings.Services->Wireframe->ShowOnWindow(*popup);
  popup->PresentImplementation();
}

void StartUpPopups::Present(const LoadFailed& failure) {
  // Payload is read only for maintenance and bans, Code only for server errors.
  switch (failure.Reason) {
    case LoadError::Unauthorized: return PresentResyncAccountPopup();
    case LoadError::Bundles: return PresentLoadAssetBundleError();
    case LoadError::UpgradeRequired: return PresentUpdateRequiredPopup();
    case LoadError::Maintenance: return PresentMaintenanceBreakPopup(failure.Payload);
    case LoadError::Banned: return PresentBannedUntilPopup(failure.Payload);
    case LoadError::Resync:
      // The flag is set before the retry is requested, so it is in the preferences by the time
      // RestartGame runs.
      core::Preferences::SetInt("is_forced_resync_migration", 1);
      return _surroundings.Services->ConnectionUiHandler->RetrySilently(kRequester,
                                                                        _surroundings.RestartGame);
    case LoadError::Server: return PresentServerErrorPopup(failure.Code);
  }
}

void StartUpPopups::PresentServerErrorPopup(const std::string& errorCode) {
  // The player gets the general server error. The code itself goes to analytics alone.
  _surroundings.Services->ConnectionUiHandler->PresentServerError(kRequester, _surroundings.Reconnect);
  _surroundings.Analytics->ServerError(errorCode);
}
void StartUpPopups::PresentConnectionFailurePopup() {
  _surroundings.Services->ConnectionUiHandler->PresentConnectionError(kRequester, _surroundings.Reconnect);
}
void StartUpPopups::PresentKickedPopup() {
  // The same message as for a lost connection. Only the analytics event tells the two cases apart.
  _surroundings.Services->ConnectionUiHandler->PresentConnectionError(kRequester, _surroundings.Reconnect);
  _surroundings.Analytics->KickedFromMetagame();
}
void StartUpPopups::PresentLoadAssetBundleError() {
  _surroundings.Services->ConnectionUiHandler->PresentAssetBundleError("assetbundle",
                                                                       _surroundings.RestartGame);
  _surroundings.Analytics->FailedToLoadAssetBundle();
}
void StartUpPopups::PresentInitializationErrorPopup() {
  // A cached document may be damaged. Without its hash the back end sends it again.
  metagame::MetagameConfigLoader::ForgetHashes();
  // The hashes have to be gone before RestartGame can run, or the new start could meet the same
  // document again.
  _surroundings.Services->ConnectionUiHandler->PresentServerError("initialize_game",
                                                                  _surroundings.RestartGame);
}

void StartUpPopups::PresentBannedUntilPopup(const json::Value& payload) {
  const BanInfo ban = BanInfo::FromJson(payload);
  const auto popup = core::Make<ui::GenericPopupViewController>();
  popup->SetupSingleButton(
      {Localizer::Localize("build_popup_banned_title"),
       ban.IsPermanentBan() ? Localizer::Localize("player_ban_body") : BannedUntil(ban)},
      Make::CreateConfirmButton(Localizer::Localize("build_popup_try_again_button"), _surroundings.Reconnect),
      Make::CreateNullButton());
  // A reason of nothing but white space counts as missing and gets the default text.
  const bool hasReason = !core::Trim(ban.Reason()).empty();
  LocalizedString reason = Localizer::Localize(
      "dsa_reason_parameter",
      {hasReason ? LocalizedString(ban.Reason()) : Localizer::Localize("dsa_default_ban_reason")});
  // Only a permanent ban adds the short player id, on a line of its own below the reason.
  if (ban.IsPermanentBan())
    reason = Join(
        reason, "\n",
        Localizer::Localize("profile_player_id", {foundation::GetShortId(_surroundings.Player->PublicId())}));
  popup->UpdateAdditionalText(reason);
  // These are links, as the popup stays open while the player reads the pages.
  ui::GenericPopupView::Buttons links{Make::CreateLabelButton(
      Localizer::Localize("settings_cc_label"), ui::OpenPage(device::MakeAddressOpener(), "fair-play"))};
  // The appeal link appears only if the ban has an address for it. The lambda copies the address,
  // as `ban` is gone by the time the player clicks.
  if (!ban.AppealURL().empty())
    links.push_back(Make::CreateLabelButton(Localizer::Localize("dsa_appeal_button"),
                                            [url = ban.AppealURL()] { Open(url); }));
  popup->SetupLabelLinks(links);
  Show(popup);
  // The ban is copied because the popup outlives this call. A permanent ban has a fixed text and
  // needs no updates. The countdown changes nothing but the text, so the player still has to press
  // the button.
  if (!ban.IsPermanentBan()) CountDown(*popup, [ban] { return BannedUntil(ban); });
  _surroundings.Analytics->Banned();
}

void StartUpPopups::PresentMaintenanceBreakPopup(const json::Value& payload) {
  const auto end = core::DateTime::Parse(json::ToText(payload["maintenanceUntilDate"]));
  const auto serversTime = core::ParseNumber<int64_t>(json::ToText(payload["time"]));
  // Time left is measured with a clock built from the server's time if the payload has a readable
  // one, else with the device's clock.
  std::shared_ptr<const foundation::IClock> clock = std::make_shared<foundation::SystemClock>();
  if (serversTime) clock = std::make_shared<foundation::SafeClock>(*serversTime);
  // A missing or unreadable end becomes 0, which lies in the past, so hasEnd is false. With the
  // clock at 1,000 and an end at 1,600, hasEnd is true and 600 seconds are left.
  const int64_t until = end ? end->UnixSeconds() : 0;
  const bool hasEnd = clock->Now() < until;
  // The server's message may be a text key.
  std::string message = json::ToText(payload["maintenanceMessage"]);
  if (message.empty())
    message = hasEnd ? "build_popup_timed_maintenance_description" : "build_popup_error_description";
  // The message is localized once, on capture, and each call works out only the time left. At zero
  // the estimate disappears and the message stays. The clock is shared, so it lives on with the
  // popup.
  const auto text = [clock, until, message = Localizer::Localize(message)] {
    const int64_t left = until - clock->Now();
    if (left <= 0) return message;
    return Join(message, "\n\n",
                Localizer::Localize("build_popup_timed_maintenance_estimated_time",
                                    {MetagameUtil::PrettyStringFromSecondsFull(left)}));
  };
  const auto popup = core::Make<ui::GenericPopupViewController>();
  popup->SetupSingleButton(
      ui::ErrorPopupStyle(
          Localizer::Localize(hasEnd ? "build_popup_maintenance_title" : "build_popup_error_title"), text()),
      Make::CreateConfirmButton(Localizer::Localize("build_popup_try_again_button"), _surroundings.Reconnect),
      Make::CreateNullButton());
  Show(popup);
  CountDown(*popup, text);
  _surroundings.Analytics->MaintenanceBreak();
}

void StartUpPopups::PresentUpdateRequiredPopup() {
  // This popup gets neither Reconnect nor RestartGame.
  Show(core::Make<ui::UpdateVersionPopupViewController>(ui::UpdateVersionPopupViewController::Options{
      .Analytics = _surroundings.Analytics,
      .AddressOpener = device::MakeAddressOpener(),
      .MetagameClient = _surroundings.Services->MetagameClient}));
}

// The back end doesn't know this installation's account. The player may recover it through a login provider.
void StartUpPopups::PresentResyncAccountPopup() {
  const auto sync = core::Make<metagame::MetagameSyncClient>(
      metagame::IMetagameSyncProvider::Services{
          .Client = _surroundings.Services->MetagameClient,
          .Queue = std::make_shared<net::InitilizationMetagameClient>(_surroundings.Services->MetagameClient),
          .Platform = _surroundings.GetPlatform(),
          .Configuration = _surroundings.Services->Configuration},
      _surroundings.Player, _surroundings.Analytics);
  const auto client = _surroundings.Services->MetagameClient;
  // Saved only if nothing is saved yet. If this popup is presented again before LogInAnew, the
  // client already has the null handler, and saving that would lose the real one.
  if (!_handler) _handler = client->Handler();
  client->SetHandler(std::make_shared<net::NullMetagameClientHandler>());
  const core::Ref<StartUpPopups> self(this);
  ui::GenericPopupView::Buttons buttons;
  // If no provider is enabled, the support button is the only one left.
  for (const auto& provider : sync->Providers())
    if (provider->IsEnabled())
      buttons.push_back(Make::CreateConfirmButton(
          Localizer::Localize("build_popup_unauthorized_connect_button", {provider->Is.Name}),
          [self, sync, type = provider->Is.Type] {
            // Nobody waits for the recovery. It runs on by itself and finishes with LogInAnew.
            if (self) self->RecoverAccount(sync, type).Forget();
          }));
  buttons.push_back(Make::CreateConfirmButton(
      Localizer::Localize("build_popup_support_button"),
      [self] {
        // Asking for support also logs in anew, since otherwise the client would keep the null
        // handler.
        if (self) self->LogInAnew();
        support::DefaultCustomerSupport::ShowHelpCenter();
      },
      ButtonStyle::Orange));
  const auto popup = core::Make<ui::GenericPopupViewController>();
  popup->SetupMultipleButtons(
      ui::ErrorPopupStyle(Localizer::Localize("popup_old_account_title"),
                          Localizer::Localize("build_popup_unauthorized_description")),
      Make::CreateNullButton(), buttons);
  Show(popup);
  _surroundings.Analytics->Unauthorized();
}

// Each outcome ends in LogInAnew, which gives the client its handler back. `sync` is taken by
// value so that it survives the waits, even after the popup whose buttons also held it has been
// replaced.
core::Task<> StartUpPopups::RecoverAccount(std::shared_ptr<metagame::MetagameSyncClient> sync,
                                           metagame::MetagameSyncProviderType type) {
  const metagame::SyncResult found = co_await sync->ForceRecoverAccount(type);
  const metagame::IMetagameSyncProvider& provider = sync->GetProviderByType(type);
  const LocalizedString name = Localizer::Localize(provider.Is.Name);
  switch (found.Outcome) {
    case metagame::SyncOutcome::MultipleAccounts:
      // Asks about one account at a time and takes the first the player agrees to: after a no to
      // the first and a yes to the second, a third is never offered. If all are declined, none is
      // recovered and the login uses the current account.
      for (const metagame::PlayerRecoveryInfo& account : found.Accounts) {
        const bool isChosen = co_await AskWhetherToPlayAs(account, provider);
        if (!isChosen) continue;
        sync->RecoverAccount(account);
        break;
      }
      break;
    case metagame::SyncOutcome::Failed:
      _surroundings.Services->Wireframe->ShowUIMessage(
          Localizer::Localize("build_popup_unauthorized_error", {name}).Text);
      break;
    case metagame::SyncOutcome::UnableToLogin:
      _surroundings.Services->Wireframe->ShowUIMessage(
          Localizer::Localize("overlay_login_message", {name}).Text);
      break;
    // Outcomes without a case of their own show no message and go straight to the login.
    default: break;
  }
  LogInAnew();
}

// Turns a popup into an answer that can be awaited. This is a plain function, not a coroutine: it
// shows the popup at once and returns a task that completes when the popup calls back. The
// callback completes a copy of `answer`, so copies have to share one result.
core::Task<bool> StartUpPopups::AskWhetherToPlayAs(const metagame::PlayerRecoveryInfo& account,
                                                   const metagame::IMetagameSyncProvider& provider) {
  const core::CompletionSource<bool> answer;
  const auto popup = ui::CreateSyncAccountConfirmationPopup(provider, account);
  popup->Then([answer](bool agrees) { answer.Complete(agrees); });
  popup->TView().SetupCloseButton(true);
  Show(popup);
  return answer.GetTask();
}

// Logs in with the player's current account.
void StartUpPopups::LogInAnew() {
  // The ads service is optional. It gets the id first, as a recovery may have changed the player.
  if (const auto ads = _surroundings.Services->Ads) ads->UpdatePlayerId(_surroundings.Player->PublicId());
  _surroundings.Services->MetagameClient->Disconnect();
  // The handler returns only after Disconnect, so that this deliberate disconnection meets the
  // null handler, and before Reconnect, so that the new login is handled. Emptying _handler lets a
  // later resync popup save it again.
  if (_handler) _surroundings.Services->MetagameClient->SetHandler(std::exchange(_handler, nullptr));
  _surroundings.Reconnect();
}

}  // namespace session
