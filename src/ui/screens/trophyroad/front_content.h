#pragma once

#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class GrandTourSeasonCountdownView;

// The buttons over the road and, when the grand tour has a road of its own, the tabs that lead from one to the other.
class TrophyRoadFrontContent : public core::Behaviour {
 public:
  static constexpr float TabsHeight = 170;
  static TrophyRoadFrontContent& Create(core::Transform& view);

  core::Event<> CloseClicked, RankingClicked, LeaderboardClicked, ContractClicked, SwitchClicked;

  struct Tab {
    LocalizedString Name;
    theme::Tone Tone;
    bool IsLocked = false;
  };
  void SetupTabs(const Tab& regular, const Tab& grandTour);
  void SetGrandTourTone(const theme::Tone& tone);  // its season's
  struct Buttons {
    bool ShowsGrandTour = false, HasRanking = false, HasLeaderboard = false;
  };
  void Setup(const Buttons& buttons, std::optional<metagame::PlayerGrandTourSeason> season);
  void UpdateAchievedMarkers(int32_t regularMarkersAchieved, int32_t grandTourMarkersAchieved);
  void ExpandContractTourButton(bool expand);

 private:
  AnimatedButton& AddButton(const char* name, const char* icon, float x, const theme::ButtonStyle& style,
                            core::Event<>& clicked);
  void ShowTabs();

  struct TabView {
    core::Ref<Image> Panel, News, Lock;
    theme::Tone Tone;
  };
  std::array<TabView, 2> _tabs;  // the regular tours' and the grand tour's; none before SetupTabs
  size_t _selectedTab = 0;
  core::Ref<AnimatedButton> _rankingButton, _grandTourLeaderboardButton, _contractTourButton;
  core::Ref<GrandTourSeasonCountdownView> _countdownView;
};

}  // namespace ui
