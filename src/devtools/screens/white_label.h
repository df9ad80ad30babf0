#pragma once

#include "metagame/player/metagame_sync_provider.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"

namespace devtools {

// A file with accounts for demonstrations of the game. The fields before `Accounts` describe new
// demonstration players; the game doesn't use them. The file has access tokens, so it belongs in this
// installation's data folder, never beside the program.
struct WhiteLabelConfig {
  std::vector<std::string> PlayerNames, StringIDs, SkinIDs;
  int32_t StringQuantity = 0, CardLevel = 0, SignatureMoveLevel = 0, Gems = 0, Coins = 0,
          TrophiesPerChampion = 0;
  std::vector<metagame::PlayerRecoveryInfo> Accounts;

  static constexpr const char* kFile = "white_label.json";
  static std::optional<WhiteLabelConfig> Read();  // nullopt if the file is missing or broken
};

// A button for each account.
class WhiteLabelCoachOverlayView : public ui::ScreenView {
 public:
  static WhiteLabelCoachOverlayView& Create();

  core::Event<const metagame::PlayerRecoveryInfo&> AccountSelected;
  void SetupLoginBehaviour(const std::optional<WhiteLabelConfig>& config);

 private:
  core::Ref<ui::RectTransform> _buttonsContainer;
};

// Logs this installation into the chosen account, and restarts the game.
class WhiteLabelCoachOverlayIntroViewController final
    : public ui::ScreenViewController<WhiteLabelCoachOverlayView> {
 public:
  explicit WhiteLabelCoachOverlayIntroViewController(const ui::Services& services,
                                                     const std::optional<WhiteLabelConfig>& config);

 private:
  void OnSelectAccount(const metagame::PlayerRecoveryInfo& account);

  const ui::Services _services;
};

}  // namespace devtools
