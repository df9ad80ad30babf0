#pragma once

#include "engine/core/cancel.h"
#include "ui/framework/client_services.h"

namespace assets {
class RemoteCharacterLoader;
}
namespace metagame {
class IMetagameLifetimeEvents;
}
namespace presentation {
class MatchArt;
}

namespace ui {

class HubScene;
class IWalletViewController;
class MainHubPresentRequestPool;
class MainHubViewController;
class MainMenuViewController;

// What the parts of the hub share. The hub creates and owns it. Its parts keep a HubRef, and take what they
// need from it when they need it.
struct HubContext : core::Object {
  ui::Services Services;
  core::Ref<MainHubViewController> Hub;
  core::Ref<MainMenuViewController> Home;  // the hub's middle tab
  std::shared_ptr<HubScene> Scene;         // arena, champion and camera behind the hub
  std::shared_ptr<IWalletViewController> Wallet;
  std::shared_ptr<MainHubPresentRequestPool> Popups;
  std::shared_ptr<presentation::MatchArt> Art;  // the arena on display, and art from bundles
  std::shared_ptr<assets::RemoteCharacterLoader> Characters;
  std::shared_ptr<metagame::IMetagameLifetimeEvents> LifetimeEvents;  // popups and hints the player has seen
  core::CancelToken Token;  // cancelled once the hub is left; for anything that takes time
};
using HubRef = core::Ref<const HubContext>;

}  // namespace ui
