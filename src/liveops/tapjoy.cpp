#include "liveops/tapjoy.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/dispatch_queue.h"
#include "liveops/device_cover.h"
#include "liveops/hold_connection.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/sound/metagame_audio_collection.h"

namespace liveops {

void Tapjoy::Connect(const std::string&) {
  core::DispatchQueue::Post([] {
    _isConnected = true;
    ConnectSucceeded();
  });
}

void Tapjoy::RequestContent(const std::string& placement) {
  core::DispatchQueue::Post([placement] { ContentReady(placement); });
}

void Tapjoy::ShowContent(const std::string& placement) {
  constexpr double seconds = 5;
  ContentShown(placement);
  DeviceCover::Show(seconds, [placement] { ContentDismissed(placement); });
}

TapjoyController::TapjoyController(const ui::Services& services) : _services(services) {
  Tapjoy::ContentShown.Add<&TapjoyController::OnContentShown>(this);
  Tapjoy::ContentDismissed.Add<&TapjoyController::OnContentDismissed>(this);
}

void TapjoyController::Init(const std::string& firstInstallId) const {
  Tapjoy::Connect(_services->Caches->PlayerCache->PublicId() + "--" + firstInstallId);
}

void TapjoyController::OnContentShown(const std::string& placement) {
  _services->Analytics->SendOfferwallShow(_services->Caches->PlayerCache->PublicId(), placement);
  HoldConnection(*_services->MetagameClient->Handler(), true);
  _services->MetagameAudio->StopMusic();
}

void TapjoyController::OnContentDismissed(const std::string& placement) {
  _services->Analytics->SendOfferwallDismiss(_services->Caches->PlayerCache->PublicId(), placement);
  HoldConnection(*_services->MetagameClient->Handler(), false);
  _services->MetagameAudio->PlayMusic();
}

OfferwallPlacement::OfferwallPlacement(std::string name) : _name(std::move(name)) {}

void OfferwallPlacement::Init() {
  Tapjoy::ContentReady.Add<&OfferwallPlacement::OnReady>(this);
  Tapjoy::ContentDismissed.Add<&OfferwallPlacement::OnDismissed>(this);
  if (Tapjoy::IsConnected()) return RequestContent();
  Tapjoy::ConnectSucceeded.Add<&OfferwallPlacement::RequestContent>(this);
}

void OfferwallPlacement::RequestContent() {
  _isReady = false;
  ContentRequested();
  Tapjoy::RequestContent(_name);
}

void OfferwallPlacement::ShowContent() {
  if (_isReady) Tapjoy::ShowContent(_name);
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
