#include "engine/core/dispatch_queue.h"
#include "engine/core/frame.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/model/leagues/tournament.h"
#include "modes/free_kick/free_kick_hud.h"
#include "ui/screens/freekick/buy_pass_popup.h"
#include "ui/screens/freekick/football_rules.h"
#include "ui/screens/freekick/main_menu.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Gives the player some progress, with a prize to claim. New accounts receive their events a little later.
void LoadFreeKick(const Services& services) {
  constexpr int32_t goals = 78;
  while (!services->Caches->EventsCache->FreeKickCache()->IsAvailable()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
  metagame::MetagameFreeKickPassCache& pass = *services->Caches->FreeKickPassCache;
  pass.ApplyMatchProgress(goals - pass.Pass()->Score);
}

ViewController::Pointer MakeFreeKickMenu(const Services& services) {
  LoadFreeKick(services);
  return CreateFreeKickMainMenuViewController(services);
}
ViewController::Pointer MakeFreeKickPass(const Services& services) {
  LoadFreeKick(services);
  return core::Make<BuyFreeKickPassPopupViewController>(services);
}

ViewController::Pointer MakeFootballRules(const Services& services) {
  constexpr int32_t goal = 3, matches = 5;
  metagame::Tournament tournament;
  tournament.FootballGameplay = match::FootballGameplay{goal};
  tournament.Rounds.resize(3);
  tournament.Rounds.front().MinMatches = matches;
  return CreateFootballTournamentRulesViewController(services, tournament);
}

constexpr ListedScreen kFreeKickScreens[] = {{"FreeKickMainMenuView", MakeFreeKickMenu, 3},
                                             {"BuyFreeKickPassPopupView", MakeFreeKickPass},
                                             {"FootballTournamentRulesView", MakeFootballRules}};

}  // namespace

constinit const ScreenFolder FreeKickScreens{"freekick", kFreeKickScreens};

}  // namespace ui
