#include <gtest/gtest.h>

#include "app/client/client_bundles.h"
#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "engine/ui/driver.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/presentation_systems.h"

namespace app {
namespace {

using G = match::GameMatcher;
using Configuration = match::OnboardLocalServerMatchConfiguration;

struct GuidedMatch : ClientTest {
  // How many there are of the progress view, the countdown and the stroke types' signs.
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

// No rally begins by itself here.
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

}  // namespace
}  // namespace app
