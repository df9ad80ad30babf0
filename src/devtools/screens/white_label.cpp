/*
 * Offers prepared accounts as buttons and switches the installation to the one that is pressed.
 * WhiteLabelConfig::Read turns a JSON file in the data folder into a config, or into nullopt. The
 * controller passes such a config to its view, which shows either buttons or a notice about what
 * is missing. A press travels as AccountSelected back to the controller, which recovers the
 * account and restarts the game.
 */
#include "devtools/screens/white_label.h"

#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/session_clients.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace devtools {

// An account in the white-label file, whose keys differ from those of PlayerRecoveryInfo in other documents.
struct WhiteLabelAccount {
  // Exists just for reading: Read copies each of these into a PlayerRecoveryInfo, which the rest
  // of the code works with.
  std::string PublicId, AccessToken, Name;
  int32_t Trophies = 0;
};

}  // namespace devtools

// The quoted names are the keys in the file, so changing one makes existing files lose that value.
// "Accounts" isn't listed for WhiteLabelConfig, because Read handles it separately.
FIELDS(devtools::WhiteLabelAccount, {"PublicId", &R::PublicId}, {"AccessToken", &R::AccessToken},
       {"Name", &R::Name}, {"Trophies", &R::Trophies})
FIELDS(devtools::WhiteLabelConfig, {"PlayerNames", &R::PlayerNames}, {"StringIDs", &R::StringIDs},
       {"SkinIDs", &R::SkinIDs}, {"StringQuantity", &R::StringQuantity}, {"CardLevel", &R::CardLevel},
       {"SignatureMoveLevel", &R::SignatureMoveLevel}, {"Gems", &R::Gems}, {"Coins", &R::Coins},
       {"TrophiesPerChampion", &R::TrophiesPerChampion})

namespace devtools {

namespace theme = ui::theme;

std::optional<WhiteLabelConfig> WhiteLabelConfig::Read() {
  const std::filesystem::path file = core::Folders::Data() / kFile;
  // A missing file is an ordinary case and isn't logged here, unlike one that can't be read.
  if (!std::filesystem::exists(file)) return std::nullopt;
  try {
    const json::Value data = json::ParseFile(file);
    auto config = json::Read<WhiteLabelConfig>(data, json::Lenient, kFile);
    // Without this key the list stays empty, which the view reports differently from a missing
    // config. The values below are passed by position, and three of them are strings, so the
    // compiler wouldn't notice if two were swapped.
    if (data.Contains("Accounts"))
      for (const auto& account :
           json::Read<std::vector<WhiteLabelAccount>>(data.At("Accounts"), json::Lenient, "Accounts"))
        config.Accounts.push_back({account.PublicId, account.AccessToken, account.Name, account.Trophies});
    return config;
  } catch (const core::Error& error) {
    // One account that can't be read gives up the whole config, not just that account.
    logging::Error(error, "The prepared accounts can't be read");
    return std::nullopt;
  }
}

WhiteLabelCoachOverlayView& WhiteLabelCoachOverlayView::Create() {
  auto& view = ScreenView::Create<WhiteLabelCoachOverlayView>("WhiteLabelCoachOverlayView");
  view.SetTitle(ui::LocalizedString("Who do you want to be?"));
  ui::RectTransform& page = ui::RectTransform::Create("Page", &view.Content());
  page.Fill(theme::Margin, theme::Margin, theme::Margin, theme::Gap);
  view._buttonsContainer = &theme::CreateScrollColumn(page).content;
  return view;
}

// Adds to the column without clearing it, so a second call would show everything twice. The
// controller calls it once, from its constructor.
void WhiteLabelCoachOverlayView::SetupLoginBehaviour(const std::optional<WhiteLabelConfig>& config) {
  const auto tell = [&](const char* name, const std::string& notice) {
    theme::CreateText(*_buttonsContainer, notice, theme::Plain().Wrapped()).GetObject().name = name;
  };
  // No config and a config without accounts get different notices, as one calls for a file and the
  // other for entries in it.
  if (!config) {
    logging::Error("Missing White Label Config");
    return tell("MissingConfig", std::string("Nobody has prepared accounts: put them into ") +
                                     WhiteLabelConfig::kFile + " in the game's data folder.");
  }
  if (config->Accounts.empty())
    return tell("MissingAccounts", "There are no accounts among what was prepared.");
  for (const metagame::PlayerRecoveryInfo& account : config->Accounts) {
    auto& button = theme::CreateButton<ui::AnimatedButton>(*_buttonsContainer, account.Name);
    button.GetObject().name = account.Name;
    // The button holds its own copy of the account, since `config` is a reference that needn't
    // outlive this call.
    button.Own(button.Clicked.Add([this, account] { AccountSelected(account); }));
  }
}

WhiteLabelCoachOverlayIntroViewController::WhiteLabelCoachOverlayIntroViewController(
    const ui::Services& services, const std::optional<WhiteLabelConfig>& config)
    : ScreenViewController(WhiteLabelCoachOverlayView::Create()), _services(services) {
  // Connected before the buttons exist, so no press can go unheard.
  TView().AccountSelected.Add<&WhiteLabelCoachOverlayIntroViewController::OnSelectAccount>(this);
  TView().SetupLoginBehaviour(config);
}

void WhiteLabelCoachOverlayIntroViewController::OnSelectAccount(const metagame::PlayerRecoveryInfo& account) {
  // Recovery comes before the restart, so that the game starts again with the chosen account.
  // RestartGame may be unset; then the account is recovered without a restart.
  _services->Clients->Sync->RecoverAccount(account);
  if (_services->RestartGame) _services->RestartGame();
}

}  // namespace devtools
