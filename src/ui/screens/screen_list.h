#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

// A screen in its folder's list. `Make` creates it with plausible content, but doesn't present it.
struct ListedScreen {
  std::string_view Name;
  ViewController::Pointer (*Make)(const Services& services);
  float Seconds = 1.5f;  // until its content can be seen
};

struct ScreenFolder {
  std::string_view Name;
  std::span<const ListedScreen> Screens;
  bool OverMatch = false;  // players see these screens over a match
  bool HasScene = false;   // the screens bring their own background
};

// One for each folder, defined in its screens.cpp and named in ScreenFolders.
extern const ScreenFolder AccountScreens;
extern const ScreenFolder BossModeScreens;
extern const ScreenFolder BullseyeScreens;
extern const ScreenFolder CardScreens;
extern const ScreenFolder ClubContestScreens;
extern const ScreenFolder ClubScreens;
extern const ScreenFolder CommonScreens;
extern const ScreenFolder ConsumableScreens;
extern const ScreenFolder EndMatchScreens;
extern const ScreenFolder EventScreens;
extern const ScreenFolder FreeKickScreens;
extern const ScreenFolder GachaScreens;
extern const ScreenFolder HubPopupScreens;
extern const ScreenFolder InboxScreens;
extern const ScreenFolder LineupScreens;
extern const ScreenFolder MainHubScreens;
extern const ScreenFolder MatchLogScreens;
extern const ScreenFolder MatchScreens;
extern const ScreenFolder MatchmakingScreens;
extern const ScreenFolder OfferScreens;
extern const ScreenFolder PopABarrelScreens;
extern const ScreenFolder ProfileScreens;
extern const ScreenFolder RankingScreens;
extern const ScreenFolder RewardScreens;
extern const ScreenFolder SeasonScreens;
extern const ScreenFolder SettingsScreens;
extern const ScreenFolder ShopScreens;
extern const ScreenFolder SignatureMoveScreens;
extern const ScreenFolder SocialScreens;
extern const ScreenFolder TournamentScreens;
extern const ScreenFolder TowerScreens;
extern const ScreenFolder TrophyRoadScreens;
extern const ScreenFolder TutorialScreens;
extern const ScreenFolder WheelScreens;

// All screens, for `./play shot` and for the test that checks each of them.
std::span<const ScreenFolder* const> ScreenFolders();

// For the lists: wraps something that has no view controller. `show` runs when the result is presented, `end`
// once when it is dismissed or destroyed.
ViewController::Pointer ShownBy(std::function<void()> show, std::function<void()> end);

}  // namespace ui
