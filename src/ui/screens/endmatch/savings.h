#pragma once

#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class ChampionBadgeProgressBarView;
class EndMatchView;
class ViewController;

// The player's champion badge, and the gems that his points put into it.
class EndMatchChampionBadgeView : public core::Behaviour {
 public:
  struct Gems {
    int32_t Start = 0, Earned = 0, Min = 0, Max = 0;
  };
  static EndMatchChampionBadgeView& Create(theme::Parent parent);

  core::Event<> GemsCounted;  // some more of them

  void Setup(const Services& services, int32_t level, const Gems& gems);
  void PlayProgressBarAnimation();

 private:
  void Show(float way);

  Gems _gems;
  core::Ref<Text> _badgeBonus, _earnedGems;
  core::Ref<ChampionBadgeProgressBarView> _progressBar;
};

// The bank that takes a share of the coins.
class EndMatchCoinsPiggyBankView : public core::Behaviour {
 public:
  static EndMatchCoinsPiggyBankView& Create(theme::Parent parent, int32_t coins, int32_t earnedCoins);
};

// What a match has saved for the player. It begins with the match, to know what was there before.
class EndMatchSavings {
 public:
  explicit EndMatchSavings(const Services& services);

  // Puts it on the view. Ends with the tracks that show it: none when nothing was saved.
  std::vector<std::string> Setup(EndMatchView& view, int32_t score) const;
  // The coach, when a badge shows for the first time. The end of the match waits for him.
  void Explain(ViewController& screen, EndMatchView& view) const;

 private:
  std::vector<std::string> SetupCoinsPiggyBank(EndMatchView& view) const;
  std::vector<std::string> SetupChampionBadge(EndMatchView& view, int32_t score) const;

  const Services _services;
  int32_t _gemsBefore = 0;
};

}  // namespace ui
