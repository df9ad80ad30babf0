#pragma once

#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class ChampionBadgeProgressBarView;
class EndMatchView;
class ViewController;
enum class EndMatchTrack : uint8_t;

// The player's champion badge, and the gems that the match's score adds to it.
class EndMatchChampionBadgeView : public core::Behaviour {
 public:
  struct Gems {
    int32_t Start = 0, Earned = 0, Min = 0, Max = 0;
  };
  static EndMatchChampionBadgeView& Create(theme::Parent parent);

  core::Event<> GemsCounted;  // raised each time the count of gems rises

  void Setup(const Services& services, int32_t level, const Gems& gems);
  void PlayProgressBarAnimation();

 private:
  void Show(float way);

  Gems _gems;
  core::Ref<Text> _badgeBonus, _earnedGems;
  core::Ref<ChampionBadgeProgressBarView> _progressBar;
};

// The coins piggy bank, and the coins that the match adds to it.
class EndMatchCoinsPiggyBankView : public core::Behaviour {
 public:
  static EndMatchCoinsPiggyBankView& Create(theme::Parent parent, int32_t coins, int32_t earnedCoins);
};

// What a match adds to the player's champion badge and coin bank. Must be created at the start of the match,
// to know what was there before.
class EndMatchSavings {
 public:
  explicit EndMatchSavings(const Services& services);

  // Shows the savings on the view. Returns the tracks of the view's timeline that animate them: none if
  // nothing was saved.
  std::vector<EndMatchTrack> Setup(EndMatchView& view, int32_t score) const;
  // The coach explains the badge when it shows for the first time. The end of the match waits meanwhile.
  void Explain(ViewController& screen, EndMatchView& view) const;

 private:
  std::vector<EndMatchTrack> SetupCoinsPiggyBank(EndMatchView& view) const;
  std::vector<EndMatchTrack> SetupChampionBadge(EndMatchView& view, int32_t score) const;

  const Services _services;
  int32_t _gemsBefore = 0;
};

}  // namespace ui
