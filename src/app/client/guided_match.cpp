/*
 * Runs the lessons of new players: chapters on the court and guided matches against a bot in the
 * same process. A GuidedMatch creates the local match and connects to it. The connection leads to
 * Show, which builds the screens and their handler, and after the introduction StartTutorial
 * begins the first rally. When the match reports its result, the matching tutorial step is
 * finished at the back end, which answers with the reward. FirstLessons holds the running lesson,
 * waits until the player leaves and then destroys it.
 */
#include "app/client/guided_match.h"

#include "analytics/analytics_adapters.h"
#include "analytics/rudara_analytics.h"
#include "app/client/auto_player.h"
#include "assets/bundles/asset_bundle_library.h"
#include "engine/core/delay.h"
#include "match/assembly/client/match_factory.h"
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
#include "modes/tutorial/court_lesson.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "session/root_services.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/endmatch/end_match.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/match/match_exits.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/tutorial/first_lesson.h"
#include "ui/screens/tutorial/storyboard.h"

namespace app {

using metagame::Tutorials;
using ui::Localizer;

namespace {

using Answered = std::function<void(std::optional<match::LocalMatchReward>)>;

constexpr ui::MatchKind kGuidedKind{
    match::MatchType::MatchTypeNormal, nullptr, nullptr, {ui::MainHubTab::MainMenu}, /*EndsWithAd=*/false};

// The tutorial step that a guided match completes, and its stage in reports.
struct MatchStep {
  Tutorials Tutorial;
  int32_t Step, Stage;

  // The short match completes step 2 of the startup tutorial, the same tutorial whose chapters
  // LearnOnCourt reports. The full match has a tutorial of its own, with step 0.
  static MatchStep Of(const match::OnboardLocalMatchConfiguration& config) {
    return config.IsShortMatch ? MatchStep{Tutorials::V2GameplayStartupTutorial, 2, 10}
                               : MatchStep{Tutorials::V2GameplayMatchTutorial, 0, 11};
  }
};

// Runs detached from the match, hence the arguments by value. A failed or cancelled request is
// still answered, with std::nullopt in place of a reward.
core::Task<> FinishMatchStep(ui::Services services, MatchStep step, Answered answered) {
  const auto client = ui::CreateTutorialClient(services);
  const core::Task<json::Value> reward =
      client->FinishTutorialStepWithReward(step.Tutorial, step.Step, /*useGems=*/false);
  co_await reward.Ended();
  if (!reward.HasSucceeded()) co_return answered(std::nullopt);
  answered(match::ReadTutorialReward(reward.Get()));
}

}  // namespace

GuidedMatch::GuidedMatch(const ui::Services& services, match::OnboardLocalServerMatchConfiguration config,
                         bool playsItself)
    : _services(services),
      _playsItself(playsItself),
      _config(std::move(config)),
      _frame(core::Make<ui::MatchFrame>(services)),
      _exits(core::Make<ui::MatchExits>(services, kGuidedKind)) {
  _frame->PresentLoading(ui::MatchFrame::Build);
  match::LocalMatchOptions local;
  local.Player = ui::DescribePlayer(services);
  local.BotLevel = "supereasy";
  local.Opponent.Name = Localizer::Localize(_config.BotName()).Text;
  // The report can arrive when the match object is already gone, so the callback captures no
  // `this`: it copies the step and checks its reference to the exits. Play ends before the request
  // is sent, so that doesn't wait for the back end.
  const auto finish = [services, step = MatchStep::Of(_config),
                       exits = core::Ref<ui::MatchExits>(_exits.get())](Answered answered) {
    if (exits) exits->EndPlay();
    if (services) FinishMatchStep(services, step, std::move(answered)).Forget();
  };
  // The balance is read here, before the match can bring a reward.
  local.Report = match::OnboardMatchResults(services->Caches->PlayerCache->SoftCurrency(), finish);
  _local = match::CreateOnboardLocalMatch(*services->MatchFactory->Local(), std::move(local), _config);
  // Show uses _local, so the match has to be stored before it is connected.
  _local->Connect(
      [this](const match::MatchData& data) { Show(match::OnboardClientSettings(*_local, data, _config)); });
}

GuidedMatch::~GuidedMatch() {
  // The automatic players go first because AutoPlayer works on the match in _shown. The handler
  // follows while the frame, which it uses as its screen, is still open. It is null if the match
  // ended before Show ran.
  _autoPlayer.reset();
  _autoPupil.reset();
  if (_handler) _handler->Destroy();
  _frame->Close();
}

core::Task<> GuidedMatch::Left() const { return _exits->Left(); }

void GuidedMatch::Show(match::ClientMatch::Settings settings) {
  // Comes first, since the handler, the reward and the end screen are all made from _shown.
  _shown = ui::ShownMatch::Build(std::move(settings), _services);
  const match::MatchData& data = _shown.Match->Match();
  _services->Analytics->SetOnboardMemory(MatchStep::Of(_config).Stage);
  if (!_config.IsShortMatch)
    _services->Analytics->TutorialStartMatch(
        _services->Configs->TourConfig->GetTourById(data.TourId).TourNumber, data.MatchId,
        _shown.Match->LocalPlayer(), _shown.Match->Opponent());
  const metagame::MatchRewardServices rewards{
      .Match = std::make_shared<match::MatchData>(_shown.Match->Match()),
      .Caches = _services->Caches,
      .Configs = _services->Configs,
      .Analytics = _services->Analytics,
      .Clock = _services->Clock};
  std::shared_ptr<match::IMatchRewardHandler> reward;
  if (_config.IsShortMatch)
    reward = std::make_shared<metagame::OnboardShortMatchRewardHandler>(rewards);
  else
    reward = std::make_shared<metagame::OnboardFullMatchRewardHandler>(rewards);
  const auto end = core::Make<ui::GuidedEndMatchViewController>(_services, ui::EndedMatch::Of(_shown));
  const match::MatchHandler::Dependencies around{.Screen = _frame,
                                                 .EndMatch = end,
                                                 .Navigation = _exits,
                                                 .Rewards = reward,
                                                 .Analytics = _shown.Reports};
  _handler = core::Make<match::OnboardMatchHandler>(_shown.Match, around);
  _frame->Show(_shown, _handler, end);
  match::SetupOnboardLocalClientMatch(_shown.Match->Contexts(), *_local, _config);
  if (_playsItself) {
    _autoPlayer = std::make_unique<AutoPlayer>(*_shown.Match);
    // A match has no place to tap, unlike the lesson on the court, so the pupil is always given
    // none.
    _autoPupil = std::make_unique<AutoPupil>([] { return std::nullopt; });
  }
  // The player may leave during the introduction. The checked reference then keeps the tutorial
  // from starting on a destroyed match.
  _frame->Introduce(_shown, [self = core::Ref<GuidedMatch>(this)] {
    if (self) self->StartTutorial();
  });
}

// Explains how to serve before the first rally. In the short match, the coach has done so already. Players
// who try again get another introduction.
void GuidedMatch::StartTutorial() {
  if (_config.IsShortMatch) return match::StartFirstRally(*_local);
  // The storyboard goes on after this call has returned, so its steps capture the services and a
  // checked reference to the local match instead of `this`. The first rally starts only in the
  // last step, after the swipe, so the bot doesn't play while the player is reading.
  ui::StoryboardPresenter::Begin(_services, *_shown.Presentation->Screen())
      .Delay(1)
      .ThenExecute([services = _services] { services->Analytics->OnboardingV2_Match_CoachPopup(); })
      .ThenShowMessage(
          {.Text = Localizer::Localize(_config.BotSkipScore ? "tutorial_opponent_match_again"
                                                            : "tutorial_v2_opponent_match_intro")})
      .ThenShowMessage({.Text = Localizer::Localize("tutorial_v2_how_to_serve")})
      .ThenAskForSwipe(Localizer::Localize("tutorial_v2_how_to_serve_title"),
                       Localizer::Localize("swipe_to_hit_the_ball"))
      .ThenExecute([services = _services, local = core::Ref<match::LocalMatch>(_local.get())] {
        services->Analytics->OnboardingV2_Match_Start();
        if (local) match::StartFirstRally(*local);
      })
      .Run();
}

// Defined here because the header only declares AutoPlayer and AutoPupil, and std::unique_ptr
// needs the complete types to delete them.
FirstLessons::~FirstLessons() = default;

core::Task<> FirstLessons::Play(match::OnboardLocalServerMatchConfiguration config) {
  // There is room for one match, so the previous one must have ended before another is played.
  _match = core::Make<GuidedMatch>(_services, std::move(config), _playsItself);
  const core::Task<> left = _match->Left();
  co_await left;
  // The match's own screens ended the task, and may still be in that call. They are destroyed in the next
  // frame.
  co_await core::RealDelay(0);
  _match = nullptr;
}

// Players who lost this match before can't lose again: their opponent doesn't score.
core::Task<> FirstLessons::MeetFirstOpponent() {
  auto config = match::OnboardLocalServerMatchConfiguration::GetFullMatchConfig(
      _services->Caches->PlayerCache->PublicId());
  config.BotSkipScore = _services->Caches->TutorialCache->LostOnboardingTutorialMatch;
  const core::Task<> played = Play(std::move(config));
  co_await played;
  // Whatever isn't a completed tutorial counts as lost, including a match left early. The next
  // call then sets BotSkipScore, which also selects the message for another try. Once the tutorial
  // is done, the flag is cleared. The services are checked because they may have gone during the
  // match.
  if (_services)
    _services->Caches->TutorialCache->LostOnboardingTutorialMatch =
        !_services->Caches->TutorialCache->IsTutorialDone(Tutorials::V2GameplayMatchTutorial);
}

core::Task<> FirstLessons::MeetCoach() {
  return Play(match::OnboardLocalServerMatchConfiguration::GetShortMatchConfig());
}

core::Task<> FirstLessons::LearnOnCourt() {
  const metagame::PlayerTutorialCache& tutorials = *_services->Caches->TutorialCache;
  constexpr auto startup = Tutorials::V2GameplayStartupTutorial;
  if (_services->Caches->PlayerCache->TotalMatches() > 0) co_return;  // experienced players need no lesson
  // True if no step has been finished before, so that the lesson starts from the beginning. This
  // and the next report are also sent for players who have done the tutorial but haven't played a
  // match, as that check comes later.
  _services->Analytics->GameplayTutorialCompletedInSingleSession(tutorials.GetTutorialStep(startup) == 0);
  _services->Analytics->DownloadedBytesInBackgroundDuringGameplayTutorial(
      _services->AssetBundleLibrary->AllBackgroundDownloadsComplete(),
      _services->AssetBundleLibrary->DownloadedBytes());
  if (tutorials.IsTutorialDone(startup)) co_return;
  const auto frame = core::Make<ui::MatchFrame>(_services);
  frame->PresentLoading(ui::MatchFrame::Build);
  core::Task<> learned;
  {
    // The block limits the local source to the setup. While the lesson runs, the copy in Finished
    // is what completes `learned`.
    const core::CompletionSource<> source;
    learned = source.GetTask();
    // Each finished chapter is reported by its number without holding up the lesson. A player who
    // leaves halfway resumes from the recorded step through CourtLesson::From.
    const auto tell = [services = _services](modes::CourtChapter chapter) {
      if (services)
        ui::CreateTutorialClient(services)->FinishTutorialStep(startup, int32_t(chapter)).Forget();
    };
    modes::CourtLesson chapters{.Chapters = modes::CourtLesson::From(tutorials.GetTutorialStep(startup)),
                                .Learned = tell,
                                .Finished = [source] { source.Complete(); }};
    _court =
        core::Make<ui::FirstLesson>(_services, frame, ui::DescribePlayer(_services), std::move(chapters));
  }
  if (_playsItself) {
    _autoPlayer = std::make_unique<AutoPlayer>(_court->Match());
    _autoPupil = std::make_unique<AutoPupil>([this] { return _court->PlaceToTap(); });
  }
  co_await learned;
  // The lesson completes the task from within its own call, so it is destroyed a frame later, as
  // in Play.
  co_await core::RealDelay(0);
  // The pupil's callback reads _court and the player uses its match, so both must go before the
  // court does.
  _autoPupil = nullptr;
  _autoPlayer = nullptr;
  _court = nullptr;
}

void ProvideLessons(session::RootServices& root, bool playsItself) {
  // The returned function owns the lessons, so they live as long as the root keeps it. Each call
  // with services creates a new FirstLessons.
  root.CreateLessons = [playsItself](const ui::Services& services) {
    return [lessons = core::Make<FirstLessons>(services, playsItself)] { return lessons->LearnOnCourt(); };
  };
}

}  // namespace app
