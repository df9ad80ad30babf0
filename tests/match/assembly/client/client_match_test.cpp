#include "match/assembly/client/client_match.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "match/assembly/client/i_match_presentation.h"
#include "match/assembly/client/match_build_context.h"
#include "match/assembly/factory/server_match.h"
#include "match/model/contexts.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
namespace {

struct SlowConfiguration final : configuration::ReleaseRuntimeConfiguration {
  explicit SlowConfiguration(float factor) : factor(factor) {}
  float CustomSlowdownFactor() const override { return factor; }
  const float factor;
};

struct Swipes final : IMatchPresentation {
  void CreateClientMatchObjects(MatchBuildContext& context) override {
    multiplier = context.Build.Config->SwipeTimeParameters.SensitivityMultiplier();
  }
  float multiplier = 0;
};

struct ClientMatchTest : core::EngineTest {
  std::shared_ptr<ClientMatch> Create(float slowdown, std::optional<float> sensitivity) {
    auto shared = ServerMatchContent::Load("content");
    shared.Gameplay =
        GameplayContent::Load("content/gameplay", std::make_shared<SlowConfiguration>(slowdown));
    ClientMatch::Settings settings{.PublicId = "ann", .Presentation = swipes};
    settings.Match.TimeScale = 0.8f;
    settings.Match.P1 = {.Id = 1, .PlayerId = "ann", .Team = Team::A};
    settings.Match.P2 = {.Id = 2, .PlayerId = "bob", .Team = Team::B};
    for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2})
      player->AttributesWrapper = shared.Gameplay->Presets.Get("average");
    settings.SwipeSensitivity = sensitivity;
    return core::Make<ClientMatch>(ClientMatchContent(shared), std::move(settings));
  }
  const std::shared_ptr<Swipes> swipes = std::make_shared<Swipes>();
};

TEST_F(ClientMatchTest, RunsAtTheMatchsPaceUnlessADeveloperSlowsItDown) {
  const float step = MatchTime().FixedStep;
  EXPECT_FLOAT_EQ(Create(0, {})->Contexts().ScaledFixedStep(), step * 0.8f);
  EXPECT_FLOAT_EQ(Create(2, {})->Contexts().ScaledFixedStep(), step * 0.5f);
}

TEST_F(ClientMatchTest, SwipesCountAsThePlayerWantsWithinLimits) {
  const std::pair<std::optional<float>, float> cases[] = {{{}, 1}, {0.2f, 1.2f}, {3, 1.5f}, {-3, 0.5f}};
  for (const auto& [sensitivity, multiplier] : cases) {
    Create(0, sensitivity);
    EXPECT_FLOAT_EQ(swipes->multiplier, multiplier);
  }
}

}  // namespace
}  // namespace match
