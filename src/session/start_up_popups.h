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

// Tells the player why he can't play now. Each popup offers a way on: mostly to try again.
class StartUpPopups final : public core::Object {
 public:
  using Popup = std::shared_ptr<ui::ViewController>;
  struct Surroundings {
    ui::Services Services;
    std::shared_ptr<metagame::Player> Player;
    std::shared_ptr<analytics::RudaraAnalytics> Analytics;
    std::function<std::shared_ptr<platform::IOrvanePlatform>()> GetPlatform;
    std::function<void()> Reconnect, RestartGame;
  };
  explicit StartUpPopups(Surroundings surroundings) : _around(std::move(surroundings)) {}
  ~StartUpPopups() override { Close(); }

  void Present(const LoadFailed& failure);
  void PresentConnectionFailurePopup();
  void PresentKickedPopup();
  void PresentInitializationErrorPopup();  // the game itself failed: it starts anew
  void Show(const Popup& popup);           // in place of the one before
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

  const Surroundings _around;
  Popup _popup;
  std::shared_ptr<net::IMetagameClientHandler>
      _handler;  // hears of no connection while he chooses an account
};

}  // namespace session
