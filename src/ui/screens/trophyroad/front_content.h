#pragma once

#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class GrandTourSeasonCountdownView;

// The buttons over the road and, if the grand tour has its own road, the tabs that switch between the two.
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
  void SetGrandTourTone(const theme::Tone& tone);  // the season's colours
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
  std::array<TabView, 2> _tabs;  // regular tours, grand tour; null before SetupTabs
  size_t _selectedTab = 0;
  core::Ref<AnimatedButton> _rankingButton, _grandTourLeaderboardButton, _contractTourButton;
  core::Ref<GrandTourSeasonCountdownView> _countdownView;
};

}  // namespace ui
