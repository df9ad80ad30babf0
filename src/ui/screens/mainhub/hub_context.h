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

// What the parts of the hub share. The hub makes and owns it; parts keep a HubRef and take from it what they need
// when they need it.
struct HubContext : core::Object {
  ui::Services Services;
  core::Ref<MainHubViewController> Hub;
  core::Ref<MainMenuViewController> Home;  // its tab in the middle
  std::shared_ptr<HubScene> Scene;         // arena, champion and camera behind it
  std::shared_ptr<IWalletViewController> Wallet;
  std::shared_ptr<MainHubPresentRequestPool> Popups;
  std::shared_ptr<presentation::MatchArt> Art;  // arenas
  std::shared_ptr<assets::RemoteCharacterLoader> Characters;
  std::shared_ptr<metagame::IMetagameLifetimeEvents> LifetimeEvents;  // what this player has been shown
  core::CancelToken Token;  // for whatever takes its time: cancelled once the hub is left
};
using HubRef = core::Ref<const HubContext>;

}  // namespace ui
