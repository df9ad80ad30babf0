#include "app/client/guided_match.h"

#include <gtest/gtest.h>

#include "app/client/auto_player.h"
#include "app/client/client_bundles.h"
#include "app/client/client_matches.h"
#include "app/client/client_test.h"
#include "app/client/hub_matches.h"
#include "app/client/played_match.h"
#include "engine/core/dispatch_queue.h"
#include "engine/ui/driver.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/presentation_systems.h"
#include "ui/art/icons.h"
#include "ui/screens/sample_services.h"

namespace app {
namespace {

using G = match::GameMatcher;
using Configuration = match::OnboardLocalServerMatchConfiguration;

struct GuidedMatch : ClientTest {
  // Counts the progress views, score views, countdowns and stroke type signs of a guided match.
  static std::array<uint32_t, 4> SignsOf(const Configuration& config) {
    static const auto content = match::LocalMatchContent::Load("content");
    match::MatchFactory factory{match::ClientMatchContent(content.Server)};
    presentation::RegisterPresentationSystems(factory.Systems());
    match::LocalMatchOptions options;
    options.Player.PlayerId = "ann";
    const auto match = match::CreateOnboardLocalMatch(content, std::move(options), config);
    std::shared_ptr<match::ClientMatch> client;
    match->Connect([&](const match::MatchData& data) {
      match::ClientMatch::Settings settings = match::OnboardClientSettings(*match, data, config);
      settings.Presentation = std::make_shared<presentation::MatchPresentation>(
          std::make_shared<presentation::GameplayAssetsFactory>(), ClientBundles::BuiltInArt());
      client = factory.CreateClientMatch(std::move(settings));
    });
    core::Frame::Step(1.0 / 60, 4);
    match::GameContext& game = client->Contexts().game;
    const std::array signs{game.GetGroup(G::GameplayTutorialProgressVisual).Count(),
                           game.GetGroup(G::GameplayScoresVisual).Count(),
                           game.GetGroup(G::CountdownTimer).Count(),
                           game.GetGroup(G::StrokeTypeIndicatorView).Count()};
    client->Destroy();
    return signs;
  }
};

TEST_F(GuidedMatch, ShowsWhatItsPlayerIsToLearn) {
  EXPECT_EQ(SignsOf(Configuration::GetShortMatchConfig()), (std::array{1u, 0u, 0u, 0u}));
  EXPECT_EQ(SignsOf(Configuration::GetFullMatchConfig("ann")), (std::array{0u, 1u, 0u, 2u}));
}

// In guided matches, a rally begins only after the introduction.
TEST_F(GuidedMatch, BeginsOnceItsPlayersAreIntroduced) {
  for (const MatchLesson lesson : {MatchLesson::Coach, MatchLesson::FirstOpponent}) {
    PlayedMatch match({.Seed = 3, .Lesson = lesson});
    const auto isServing = [&] {
      return match.Contexts() &&
             !match.Contexts()->gameState.GetGroup(match::GameStateMatcher::Serve).IsEmpty();
    };
    ui::Driver t;
    t.Until([&] { return t.Shown("GameplayScoreChangeView"); }, 2);
    EXPECT_FALSE(isServing());
    t.Until(isServing, 5);
    t.Step(0.5);
    EXPECT_FALSE(t.Shown("TutorialGameplayIntroductionView"));
  }
}

TEST_F(GuidedMatch, DrillsEndInAMatchThatBeginsByItself) {
  ui::Driver t;
  std::optional<PlayedMatch> match;
  match.emplace(PlayedMatchOptions{.PlaysItself = true, .Drills = true});
  bool goesOn = false;
  const core::Connection next = match->PlayAgain.Add([&] { goesOn = true; });
  t.Until([&] { return goesOn; }, 120);
  match.emplace(PlayedMatchOptions{.Seed = 3, .Lesson = MatchLesson::Scoring});
  t.Until(
      [&] {
        return match->Contexts() &&
               !match->Contexts()->gameState.GetGroup(match::GameStateMatcher::Serve).IsEmpty();
      },
      5);
}

// A new account up to the end of its first match. Lessons and matches play themselves.
struct NewPlayerTest : ClientTest {
  NewPlayerTest() {
    ui::art::ProvideIcons();
    services->MatchFactory = ClientMatches();
    services->MatchArt = ClientBundles::BuiltInArt();
  }
  metagame::PlayerTutorialCache& Tutorials() const { return *services->Caches->TutorialCache; }
  void Until(const std::function<bool()>& holds, double seconds) {
    t.Until(
        [&] {
          core::DispatchQueue::WaitForPost(std::chrono::milliseconds(0));  // lets the back end work
          return holds();
        },
        seconds);
  }

  std::shared_ptr<ui::ClientServices> services = ui::SampleServices("new_player");
  ui::Driver t;
};

TEST_F(NewPlayerTest, LearnsOnTheCourtAndThenWinsTheFirstMatch) {
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  const int64_t coins = player.SoftCurrency();
  FirstLessons lessons(services.get(), /*playsItself=*/true);
  const core::Task<> learned = lessons.LearnOnCourt();
  Until([&] { return learned.IsEnded(); }, 600);
  EXPECT_EQ(Tutorials().GetCurrentOnboardingTutorial(), metagame::Tutorials::V2MetagameUpgradeTutorial);
  Until([&] { return player.SoftCurrency() == coins + 50; }, 5);
  EXPECT_TRUE(lessons.LearnOnCourt().IsEnded());  // lessons on the court are given once

  constexpr auto match = metagame::Tutorials::V2GameplayMatchTutorial;
  for (int attempt = 0; attempt < 2 && !Tutorials().IsTutorialDone(match); ++attempt) {
    const core::Task<> played = lessons.MeetFirstOpponent();
    Until([&] { return t.Shown("EndMatchView"); }, 900);
    t.Step(5);
    t.Click("EndMatchView/Continue");
    Until([&] { return played.IsEnded(); }, 5);
    EXPECT_EQ(Tutorials().LostOnboardingTutorialMatch, !Tutorials().IsTutorialDone(match));
  }
  EXPECT_EQ(player.SoftCurrency(), coins + 550);
  EXPECT_EQ(player.Trophies(), 10);
}

TEST_F(NewPlayerTest, BeatsTheCoachInAShortMatch) {
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  const int64_t coins = player.SoftCurrency();
  FirstLessons lessons(services.get(), /*playsItself=*/true);
  const core::Task<> played = lessons.MeetCoach();
  Until([&] { return t.Shown("EndMatchView"); }, 900);
  t.Step(5);
  t.Click("EndMatchView/Continue");
  Until([&] { return played.IsEnded(); }, 5);
  EXPECT_EQ(player.SoftCurrency(), coins + 50);
  EXPECT_TRUE(Tutorials().IsTutorialDone(metagame::Tutorials::V2GameplayStartupTutorial));
}

TEST_F(NewPlayerTest, LessonsEndWithTheirSession) {
  services->Matches = core::Make<HubMatches>(services.get());
  services->Matches
      ->Play([lessons = core::Make<FirstLessons>(services.get())] { return lessons->LearnOnCourt(); })
      .Forget();
  t.Until([&] { return t.Shown("CoachOverlayView"); }, 5);
  services = nullptr;
  t.Until([&] { return !t.Shown("CoachOverlayView"); });
}

}  // namespace
}  // namespace app
