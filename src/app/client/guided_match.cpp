#include "app/client/guided_match.h"

#include "analytics/analytics_adapters.h"
#include "analytics/rudara_analytics.h"
#include "app/client/client_matches.h"
#include "app/client/played_match.h"
#include "engine/core/delay.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/assembly/local/local_match_results.h"
#include "match/assembly/local/onboard_match_handler.h"
#include "match/model/contexts.h"
#include "match/model/match_type.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/matches/match_reward_handlers.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "session/root_services.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/endmatch/end_match.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/match/match_exits.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/tutorial/storyboard.h"

namespace app {

using metagame::Tutorials;
using ui::Localizer;

namespace {

struct LessonStep {
  Tutorials Tutorial;
  int32_t Step;
};
LessonStep StepOf(MatchLesson lesson) {
  if (lesson == MatchLesson::Coach) return {Tutorials::V2GameplayStartupTutorial, 2};
  return {Tutorials::V2GameplayMatchTutorial, 0};
}

using Answered = std::function<void(std::optional<match::LocalMatchReward>)>;

// Without a connection requests wait for the next one, of which the player hears only once he has left the match.
Answered WithPatience(Answered answered) {
  constexpr double patience = 12;  // seconds
  const auto first = std::make_shared<Answered>(std::move(answered));
  const Answered once = [first](std::optional<match::LocalMatchReward> reward) {
    if (const Answered answer = std::exchange(*first, nullptr)) answer(std::move(reward));
  };
  core::RealDelay(patience).Then([once](const core::Task<>&) { once(std::nullopt); });
  return once;
}

core::Task<> FinishStep(ui::Services services, LessonStep step, Answered answered) {
  const auto client = ui::CreateTutorialClient(services);
  const core::Task<json::Value> reward =
      client->FinishTutorialStepWithReward(step.Tutorial, step.Step, /*useGems=*/false);
  co_await reward.Ended();
  if (reward.HasFailed() || reward.IsCancelled()) co_return answered(std::nullopt);
  answered(match::ReadTutorialReward(reward.Get()));
}

}  // namespace

static match::OnboardLocalServerMatchConfiguration ConfigurationOf(const ui::Services& services,
                                                                   MatchLesson lesson, bool isAnotherTry) {
  using Configuration = match::OnboardLocalServerMatchConfiguration;
  if (lesson == MatchLesson::Coach) return Configuration::GetShortMatchConfig();
  auto config = Configuration::GetFullMatchConfig(services->Caches->PlayerCache->PublicId());
  config.BotSkipScore = isAnotherTry;
  return config;
}

GuidedMatch::GuidedMatch(const ui::Services& services, MatchLesson lesson, bool isAnotherTry,
                         std::function<void()> exit)
    : _services(services),
      _lesson(lesson),
      _isAnotherTry(isAnotherTry),
      _config(ConfigurationOf(services, lesson, isAnotherTry)),
      _frame(core::Make<ui::MatchFrame>(services->Configuration)),
      _exits(core::Make<ui::MatchExits>(services, ui::MatchKind::Of(match::MatchType::MatchTypeNormal),
                                        std::move(exit))) {
  _frame->PresentLoading(ui::MatchFrame::Build);
  match::LocalMatchOptions local;
  local.Player = ui::DescribePlayer(services);
  if (lesson == MatchLesson::FirstOpponent) local.BotLevel = "supereasy";  // the coach misses no ball
  local.Opponent.Name = Localizer::Localize(_config.BotName()).Text;
  local.Report = match::OnboardMatchResults(
      services->Caches->PlayerCache->SoftCurrency(), [services, lesson](Answered answered) {
        if (services) FinishStep(services, StepOf(lesson), WithPatience(std::move(answered))).Forget();
      });
  _local = match::CreateOnboardLocalMatch(MatchContent(), std::move(local), _config);
  _local->Connect(
      [this](const match::MatchData& data) { Show(match::OnboardClientSettings(*_local, data, _config)); });
}

GuidedMatch::~GuidedMatch() {
  if (_handler) _handler->Destroy();
  _frame->Close();
}

match::Contexts* GuidedMatch::Contexts() const { return _shown.Match ? &_shown.Match->Contexts() : nullptr; }

void GuidedMatch::Show(match::ClientMatch::Settings settings) {
  _shown = ui::ShownMatch::Build(std::move(settings), _services);
  const metagame::MatchRewardServices rewards{
      .Match = std::make_shared<match::MatchData>(_shown.Match->Match()),
      .Caches = _services->Caches,
      .Configs = _services->Configs,
      .Analytics = _services->Analytics,
      .Clock = _services->Clock};
  const auto end = core::Make<ui::GuidedEndMatchViewController>(_services, ui::EndedMatch::Of(_shown));
  match::MatchHandler::Surroundings around{
      .Screen = _frame, .EndMatch = end, .Navigation = _exits, .Analytics = _shown.Reports};
  if (_lesson == MatchLesson::Coach)
    around.Rewards = std::make_shared<metagame::OnboardShortMatchRewardHandler>(rewards);
  else
    around.Rewards = std::make_shared<metagame::OnboardFullMatchRewardHandler>(rewards);
  _handler = core::Make<match::OnboardMatchHandler>(_shown.Match, around);
  _frame->Show(_shown, _handler, end);
  match::SetupOnboardLocalClientMatch(_shown.Match->Contexts(), *_local, _config);
  if (_lesson == MatchLesson::Coach) return Teach();
  _frame->Introduce(_shown, [self = core::Ref<GuidedMatch>(this)] {
    if (self) self->Teach();
  });
}

// He serves once he has seen how.
void GuidedMatch::Teach() {
  const bool isFirst = _lesson == MatchLesson::Coach;
  auto& story = ui::StoryboardPresenter::Begin(_services, *_shown.Presentation->Screen()).Delay(0.5f);
  if (isFirst)
    story.AfterIntro({.Text = Localizer::Localize("tutorial_v2_welcome_to_courtfall")}, /*canSkip=*/true);
  else
    story.ThenShowMessage({.Text = Localizer::Localize(_isAnotherTry ? "tutorial_match_defeat"
                                                                     : "tutorial_v2_opponent_match_intro")});
  story
      .ThenAskForSwipe(Localizer::Localize("tutorial_v2_how_to_serve_title"),
                       Localizer::Localize("swipe_to_hit_the_ball"))
      .ThenExecute([local = core::Ref<match::LocalMatch>(_local.get())] {
        if (local) match::StartFirstRally(*local);
      })
      .Run();
}

static std::optional<MatchLesson> NextLesson(const metagame::PlayerTutorialCache& tutorials) {
  for (const MatchLesson lesson : {MatchLesson::Coach, MatchLesson::FirstOpponent})
    if (!tutorials.IsTutorialDone(StepOf(lesson).Tutorial)) return lesson;
  return std::nullopt;
}

core::Task<> FirstLessons::Play() {
  if (_services->Caches->PlayerCache->TotalMatches() > 0) co_return;  // he knows how, whatever he was taught
  std::optional<MatchLesson> last;
  while (_services) {
    const auto lesson = NextLesson(*_services->Caches->TutorialCache);
    if (!lesson) co_return;
    core::Task<> left;  // the match alone holds its source
    {
      const core::CompletionSource<> source;
      left = source.GetTask();
      _match = core::Make<GuidedMatch>(_services, *lesson, /*isAnotherTry=*/last == lesson,
                                       [source] { source.Complete(); });
    }
    co_await left;
    co_await core::RealDelay(0);  // its own screens say so: they must not end under their feet
    _match = nullptr;
    last = lesson;
  }
}

void ProvideLessons(session::RootServices& root) {
  root.CreateLessons = [](const ui::Services& services) {
    return [lessons = core::Make<FirstLessons>(services)] { return lessons->Play(); };
  };
}

}  // namespace app
