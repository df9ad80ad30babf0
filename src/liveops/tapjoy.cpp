/*
 * Simulates an offer wall and drives the game's use of it. Connect and RequestContent post their
 * outcomes to the dispatch queue and announce them through static events. An OfferwallPlacement
 * requests content once there is a connection, becomes ready on ContentReady, and requests again
 * after ContentDismissed. TapjoyController hears the same shown and dismissed events and turns
 * them into analytics, a held connection and silence. Controller and placements don't call each
 * other; they meet only in these events.
 */
#include "liveops/tapjoy.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "liveops/deviceads/fake_ads_settings.h"
#include "liveops/fake_ad_screen.h"
#include "liveops/hold_connection.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/sound/metagame_audio_collection.h"

namespace liveops {

using platform::ObservabilityToolsWrapper;

static void ReportFailure(const std::string& failure) {
  logging::Error("{failure}", {failure});
  ObservabilityToolsWrapper::LogError(failure, {});
}

void Tapjoy::Connect(const std::string&) {
  // The outcome is read at the call and captured, so a setting changed before the posted task runs
  // has no effect on this connection.
  core::DispatchQueue::Post([outcome = FakeAdsSettings::Read().offerwallConnection] {
    // The flag is set before any event fires, so a listener that asks IsConnected gets the new
    // state. "failed" raises only ConnectFailed, while "warned" raises ConnectWarned and then
    // ConnectSucceeded.
    _isConnected = outcome != "failed";
    if (!_isConnected) return ConnectFailed(503, outcome);
    if (outcome == "warned") ConnectWarned(299, outcome);
    ConnectSucceeded();
  });
}

void Tapjoy::RequestContent(const std::string& placement) {
  // "failed" ends in RequestFailed, and "empty" in RequestSucceeded with false. Any other outcome
  // gives RequestSucceeded with true, followed by ContentReady.
  core::DispatchQueue::Post([placement, outcome = FakeAdsSettings::Read().offerwall] {
    if (outcome == "failed") return RequestFailed(placement, outcome);
    const bool hasContent = outcome != "empty";
    RequestSucceeded(placement, hasContent);
    if (hasContent) ContentReady(placement);
  });
}

void Tapjoy::ShowContent(const std::string& placement) {
  constexpr double seconds = 5;
  ContentShown(placement);
  FakeAdScreen::Show(seconds, [placement] { ContentDismissed(placement); });
}

TapjoyController::TapjoyController(const ui::Services& services) : _services(services) {
  Tapjoy::ConnectFailed.Add<&TapjoyController::OnConnectFailed>(this);
  Tapjoy::ConnectWarned.Add<&TapjoyController::OnConnectWarned>(this);
  Tapjoy::ContentShown.Add<&TapjoyController::OnContentShown>(this);
  Tapjoy::ContentDismissed.Add<&TapjoyController::OnContentDismissed>(this);
}

void TapjoyController::Init(const std::string& firstInstallId) const {
  Tapjoy::Connect(_services->Caches->PlayerCache->PublicId() + "--" + firstInstallId);
}

void TapjoyController::OnConnectFailed(int32_t code, const std::string& message) {
  ReportFailure(core::FormatPositional("[Tapjoy] OnConnectFailed: {0} ({1})", {message, code}));
}
void TapjoyController::OnConnectWarned(int32_t code, const std::string& message) {
  ObservabilityToolsWrapper::LogError(
      core::FormatPositional("[Tapjoy] OnConnectWarning: {0} ({1})", {message, code}), {});
}

void TapjoyController::OnContentShown(const std::string& placement) {
  _services->Analytics->SendOfferwallShow(_services->Caches->PlayerCache->PublicId(), placement);
  HoldConnection(*_services->MetagameClient->Handler(), true);
  _services->MetagameAudio->StopMusic();
}

// Undoes OnContentShown step by step, so a change to one of the two needs its counterpart in the
// other.
void TapjoyController::OnContentDismissed(const std::string& placement) {
  _services->Analytics->SendOfferwallDismiss(_services->Caches->PlayerCache->PublicId(), placement);
  HoldConnection(*_services->MetagameClient->Handler(), false);
  _services->MetagameAudio->PlayMusic();
}

OfferwallPlacement::OfferwallPlacement(std::string name) : _name(std::move(name)) {}

void OfferwallPlacement::Init() {
  Tapjoy::RequestSucceeded.Add<&OfferwallPlacement::OnRequestSucceeded>(this);
  Tapjoy::RequestFailed.Add<&OfferwallPlacement::OnRequestFailed>(this);
  Tapjoy::ContentReady.Add<&OfferwallPlacement::OnReady>(this);
  Tapjoy::ContentDismissed.Add<&OfferwallPlacement::OnDismissed>(this);
  // Without a connection, the first request waits for ConnectSucceeded. The handlers above are
  // added first, so they are in place when the answer comes.
  if (Tapjoy::IsConnected()) return RequestContent();
  Tapjoy::ConnectSucceeded.Add<&OfferwallPlacement::RequestContent>(this);
}

void OfferwallPlacement::RequestContent() {
  // Cleared before the request, so ShowContent does nothing until ContentReady arrives for this
  // placement.
  _isReady = false;
  ContentRequested();
  Tapjoy::RequestContent(_name);
}

void OfferwallPlacement::ShowContent() {
  if (_isReady) Tapjoy::ShowContent(_name);
}

// The events are shared by all placements, hence the comparison of names. Existing content needs
// no work here, because OnReady handles it.
void OfferwallPlacement::OnRequestSucceeded(const std::string& placement, bool hasContent) {
  if (placement == _name && !hasContent) ContentUnavailable();
}

void OfferwallPlacement::OnRequestFailed(const std::string& placement, const std::string& error) {
  if (placement != _name) return;
  ReportFailure("[Tapjoy] " + _name + " has no content: " + error);
  ContentUnavailable();
}

void OfferwallPlacement::OnReady(const std::string& placement) {
  if (placement != _name) return;
  _isReady = true;
  ContentReady();
}

void OfferwallPlacement::OnDismissed(const std::string& placement) {
  if (placement == _name) RequestContent();
}

}  // namespace liveops
