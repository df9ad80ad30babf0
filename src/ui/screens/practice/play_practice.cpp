#include "ui/screens/practice/play_practice.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/delay.h"
#include "match/model/match_type.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/match/match_exits.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_kinds.h"

namespace ui {

// Ends once the player has left the practice. `practice` belongs to the caller, so that it ends with the
// session.
static core::Task<> RunPracticeUntilLeft(Services services, PracticeType type,
                                         std::shared_ptr<Practice>& practice) {
  const auto frame = core::Make<MatchFrame>(services);
  frame->PresentLoading(MatchFrame::Build);
  auto exits = core::Make<MatchExits>(services, MatchKind::Of(match::MatchType::MatchTypeNormal));
  const core::Task<> left = exits->Left();  // only the practice keeps `exits` alive
  practice = core::Make<Practice>(services, frame, type, DescribePlayer(services),
                                  [exits = std::exchange(exits, nullptr)] { exits->Leave(); });
  co_await left;
  co_await core::RealDelay(0);  // resumed from within the practice's screens: let their call return first
}

core::Task<> PlayPractice(core::Ref<ViewController> screen, Services services, PracticeType type) {
  services->Analytics->UpdateLoadingState(true);
  const core::Task<bool> loading =
      LoadTour(screen, services, *services->TourAssets, kPracticeCourt, TourDownloadReason::Match);
  co_await loading.Ended();
  if (!services) co_return;
  services->Analytics->UpdateLoadingState(false);
  if (!loading.HasSucceeded() || !loading.Get()) co_return;
  IHubMatches::Elsewhere practice = [services, type,
                                     practice = std::make_shared<std::shared_ptr<Practice>>()] {
    return RunPracticeUntilLeft(services, type, *practice);
  };
  const core::Task<> away = services->Matches->Play(std::move(practice));
  co_await away;
}

}  // namespace ui
