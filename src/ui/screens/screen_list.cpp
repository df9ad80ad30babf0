/*
 * Gathers the screen folders in one list and wraps plain functions as view controllers, so that a
 * list can also hold things that have no controller.
 */
#include "ui/screens/screen_list.h"

namespace ui {

std::span<const ScreenFolder* const> ScreenFolders() {
  // Holds only addresses, which are constant, so the list doesn't depend on the order in which the
  // folders themselves are initialised.
  static constexpr const ScreenFolder* folders[] = {
      &AccountScreens,    &BossModeScreens,   &BullseyeScreens,      &CardScreens,        &ClubContestScreens,
      &ClubScreens,       &CommonScreens,     &ConsumableScreens,    &EndMatchScreens,    &EventScreens,
      &FreeKickScreens,   &GachaScreens,      &HubPopupScreens,      &InboxScreens,       &LineupScreens,
      &MainHubScreens,    &MatchLogScreens,   &MatchScreens,         &MatchmakingScreens, &OfferScreens,
      &PopABarrelScreens, &ProfileScreens,    &RankingScreens,       &RewardScreens,      &SeasonScreens,
      &SettingsScreens,   &ShopScreens,       &SignatureMoveScreens, &SocialScreens,      &TournamentScreens,
      &TowerScreens,      &TrophyRoadScreens, &TutorialScreens,      &WheelScreens,
  };
  return folders;
}

// `show` must hold a function, since it is called unchecked; `end` may be empty.
ViewController::Pointer ShownBy(std::function<void()> show, std::function<void()> end) {
  struct Shown final : ViewController {
    ui::View* View() const override { return nullptr; }
    void PresentImplementation() override { show(); }
    void DismissImplementation(bool) override { Destroy(); }
    void Destroy() override {
      // Empties `end` before calling it, so a dismissal followed by a destruction, or a call from
      // within `end`, runs it once.
      if (const auto once = std::exchange(end, nullptr)) once();
    }
    std::function<void()> show, end;
  };
  const auto shown = core::Make<Shown>();
  shown->show = std::move(show);
  shown->end = std::move(end);
  return shown;
}

}  // namespace ui
