#pragma once

#include "session/game_loader.h"
#include "ui/framework/client_services.h"

namespace net {
class IMetagameClientHandler;
}
namespace metagame {
class IMetagameSyncProvider;
class MetagameSyncClient;
struct PlayerRecoveryInfo;
}  // namespace metagame
namespace ui {
class ViewController;
}  // namespace ui

namespace session {

// Tells players why they can't play now. Each popup offers a way on, usually to try again.
class StartUpPopups final : public core::Object {
 public:
  using Popup = std::shared_ptr<ui::ViewController>;
  struct Dependencies {
    ui::Services Services;
    std::shared_ptr<metagame::Player> Player;
    std::shared_ptr<analytics::RudaraAnalytics> Analytics;
    std::function<std::shared_ptr<platform::IOrvanePlatform>()> GetPlatform;
    std::function<void()> Reconnect, RestartGame;
  };
  explicit StartUpPopups(Dependencies surroundings) : _surroundings(std::move(surroundings)) {}
  ~StartUpPopups() override { Close(); }

  void Present(const LoadFailed& failure);
  void PresentConnectionFailurePopup();
  void PresentKickedPopup();
  void PresentInitializationErrorPopup();  // the game itself failed to start; offers a restart
  void Show(const Popup& popup);           // replaces the previous one
  void Close();

 private:
  void PresentServerErrorPopup(const std::string& errorCode);
  void PresentLoadAssetBundleError();
  void PresentBannedUntilPopup(const json::Value& payload);
  void PresentMaintenanceBreakPopup(const json::Value& payload);
  void PresentUpdateRequiredPopup();
  void PresentResyncAccountPopup();
  core::Task<> RecoverAccount(std::shared_ptr<metagame::MetagameSyncClient> sync,
                              metagame::MetagameSyncProviderType type);
  core::Task<bool> AskWhetherToPlayAs(const metagame::PlayerRecoveryInfo& account,
                                      const metagame::IMetagameSyncProvider& provider);
  void LogInAnew();

  const Dependencies _surroundings;
  Popup _popup;
  std::shared_ptr<net::IMetagameClientHandler> _handler;  // detached while the player chooses an account
};

}  // namespace session
