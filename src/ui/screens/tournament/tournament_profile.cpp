/*
 * Builds a hub with two tabs for one participant of a tournament: the scorecard first, then the
 * general profile with its level cap. A single wallet controller is attached above the hub and
 * also handed to the profile tab, so both work with the same instance.
 */
#include "ui/screens/tournament/tournament_profile.h"

#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/tournament/scorecards.h"

namespace ui {

ViewController::Pointer CreateTournamentProfileViewController(
    const Services& services, std::shared_ptr<const metagame::PlayerTournament> tournament,
    const metagame::TournamentPlayerEntry& player, int32_t capLevel) {
  auto hub = core::Make<ProfileHubViewController>(0);
  const auto wallet = CreateWalletViewController(services);
  hub->AttachViewController(wallet, RelativeViewPlacement::Above);
  wallet->AddHiddenOnView(hub->TView());  // only appears over screens that sell something
  // The tournament pointer is moved away here, so nothing below may use it.
  hub->AddTab(core::Make<TournamentScorecardHolderViewController>(services, std::move(tournament), player),
              Localizer::Localize("tournaments_scorecard"));
  hub->AddTab(
      core::Make<ProfileViewController>(
          services, wallet,
          ProfileOptions{.PlayerId = player.Id, .LevelCap = capLevel, .Location = "TournamentPlayerProfile"}),
      Localizer::Localize("profile_label"));
  return hub;
}

}  // namespace ui
