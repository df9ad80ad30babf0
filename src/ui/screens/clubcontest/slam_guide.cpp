#include "ui/screens/clubcontest/slam_guide.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/clubcontest/slam_tab_view.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {

ClubSlamGuide::ClubSlamGuide(const HubRef& hub, ClubSlamTabView& view) : _hub(hub), _view(&view) {}

void ClubSlamGuide::Stop() {
  if (_storyboard) _storyboard->Stop();
}

bool ClubSlamGuide::IsKnown() const {
  return _hub->Services->Caches->TutorialCache->HasFinishedClubSlamTutorial();
}

void ClubSlamGuide::Report(std::string_view step) const {
  _hub->Services->Analytics->ClubSlamOnboarding(step);
}

void ClubSlamGuide::Play() {
  if (_storyboard) return;
  const bool scoresCount = _hub->Services->Configs->ClubSlamConfig->EnableScoreOptimization;
  const char* const cooldown =
      scoresCount ? "club_slam_tutorial_cooldown_score_optimization" : "club_slam_tutorial_cooldown";
  _overlay = CreateTutorialOverlayViewController(_hub->Services);
  _storyboard = &StoryboardPresenter::Begin(_hub->Services, *_hub->Hub)
                     .ThenExecute([this] { Report("Intro"); })
                     .ThenShowMessage({.Text = Localizer::Localize("club_slam_tutorial_intro")})
                     .ThenExecuteAndPause([this] {
                       _storyboard->Host().PresentViewController(_overlay);
                       PointAt("Matches", "club_slam_tutorial_matches", _view->Courts());
                     })
                     .ThenExecuteAndPause([this, cooldown] { PointAt("Cooldown", cooldown, _view->Shelf()); })
                     .ThenExecuteAndPause([this] {
                       PointAt("Competition", "club_slam_tutorial_competition", _view->Ticker().Podium());
                     })
                     .ThenExecute([this] {
                       _storyboard->Host().DismissPresentedViewController(/*forceDestroy=*/true);
                       Report("Outro");
                     })
                     .ThenShowMessage({.Text = Localizer::Localize("club_slam_tutorial_outro")})
                     .ThenEndWith([this] { Finish(); });
  _storyboard->Run();
}

void ClubSlamGuide::PointAt(std::string_view step, std::string_view textKey, RectTransform& target) {
  Report(step);
  constexpr float gap = 40;
  TutorialOverlayConfig config{.Target = &target, .MessageOffset = {0, target.Rect().height / 2 + gap}};
  config.Message = Localizer::Localize(textKey);
  config.OnTap = [this] { GoOn(); };
  if (IsKnown())
    config.OnClose = [this] {
      _storyboard->Stop();
      Report("7");  // the player hasn't read to the end
    };
  _overlay->Display(config);
}

bool ClubSlamGuide::GoOn() {
  if (!_storyboard) return false;
  _storyboard->Run();
  return true;
}

void ClubSlamGuide::Finish() {
  Report("Finished");
  if (!IsKnown())
    CreateTutorialClient(_hub->Services)
        ->FinishTutorialStep(metagame::Tutorials::ClubSlamTutorial, 0)
        .Forget();
}

}  // namespace ui
