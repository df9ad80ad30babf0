/*
 * Plays a whole local match between a scripted player and a bot, with the real presentation
 * attached, and measures the figures as they are shown. The fixture connects a client to the local
 * match and steps frames until that client exists; its loop starts when the match says so. Watch
 * then runs the frames and hands both players' entities to a test after each one. The tests
 * collect samples over that time and judge them by a tolerance or a share.
 */
#include "assets/bundles/shipped_bundles.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "match/assembly/client/match_build_context.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/local/local_match.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/stroking_component.h"
#include "match/rules/input/scripted_player.h"
#include "presentation/assembly/match_art.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/presentation_systems.h"

namespace presentation {
namespace {

using core::Vector3;
using match::GameEntity;

// The player follows a script, whatever the camera shows.
struct ScriptedPresentation : MatchPresentation {
  using MatchPresentation::MatchPresentation;
  void CreateCamera(match::MatchBuildContext& context) override {
    MatchPresentation::CreateCamera(context);
    // Provided after the base has made its camera, so the fake view is the last one registered.
    context.Build.Services.Provide<match::ICourtView>(std::make_shared<match::testing::FakeCourtView>());
  }
};

// Watches a minute of a match against a bot, frame by frame.
struct CharactersInMatchTest : core::EngineTest {
  CharactersInMatchTest() {
    match::LocalMatchOptions options;
    // A fixed seed, so that the runs do not differ by the seed they draw.
    options.Seed = 2;
    options.Player.PlayerId = "ann";
    options.Player.AttributesWrapper = content.Server.Gameplay->Presets.Get("average");
    options.Opponent = CreateLocalOpponent(content, "tutorial");
    local = CreateLocalMatch(content, std::move(options));
    // The presentation's systems are added before the callback below creates the client from this
    // same factory.
    RegisterPresentationSystems(factory.Systems());
    local->Connect([this](const match::MatchData& data) {
      match::ClientMatch::Settings settings = local->ClientSettings(data);
      settings.Services.Provide<match::ISwipeSource>(player);
      settings.Presentation =
          std::make_shared<ScriptedPresentation>(std::make_shared<GameplayAssetsFactory>(), art);
      client = factory.CreateClientMatch(std::move(settings));
      // The script can only look at the match once the client and its contexts exist.
      player->contexts = &client->Contexts();
      local->Client()->OnMatchStarted([this](const match::StartGameMessage&) { client->Loop().Start(); });
    });
    while (!client) core::Frame::Step();
  }
  ~CharactersInMatchTest() override {
    // The client goes first, as its settings came from the local match.
    client.reset();
    local.reset();
  }

  template <class F>
  void Watch(F&& frame) {
    for (int i = 0; i < 60 * 60; ++i) {
      core::Frame::Step();
      for (const int id : {1, 2}) frame(client->Contexts().game.GetEntitiesWithPlayer(id).Single());
    }
  }

  // Declared ahead of the art and the factory because their initializers read it.
  match::LocalMatchContent content = match::LocalMatchContent::Load("content");
  const std::shared_ptr<MatchArt> art = core::Make<MatchArt>(assets::LoadShippedBundles(), content.Tours);
  match::MatchFactory factory{match::ClientMatchContent(content.Server)};
  std::shared_ptr<match::LocalMatch> local;
  std::shared_ptr<match::ClientMatch> client;
  std::shared_ptr<match::testing::ScriptedPlayer> player = std::make_shared<match::testing::ScriptedPlayer>();
};

TEST_F(CharactersInMatchTest, AFigureStandsAtOnceWhereSomebodyPlacesIt) {
  core::Frame::Step(1.0 / 60, 60);
  GameEntity& figure = client->Contexts().game.GetEntitiesWithPlayer(1).Single();
  const Vector3 place{3, 0, -9};
  figure.AddTeleportVisual(place);
  // One frame is enough for the request to be carried out and taken off the entity. The place must
  // match exactly, so no smoothing may be left.
  core::Frame::Step();
  EXPECT_EQ(figure.rootTransform().Transform->Position(), place);
  EXPECT_FALSE(figure.hasTeleportVisual());
}

TEST_F(CharactersInMatchTest, RacketsMeetTheBall) {
  const match::GameEntity& ball = client->Contexts().game.GetGroup(match::GameMatcher::Ball).Single();
  std::map<int, int> lastHit;
  int strokes = 0;
  Watch([&](const GameEntity& striker) {
    // The picture lags behind the simulation. With a collision at tick 100 and a delay of 6 ticks,
    // the racket is seen to meet the ball when the clock shows 106.
    if (!striker.hasStroking() ||
        striker.clock().Tick != striker.stroking().CollisionTick + DisplayDelayTicks(striker))
      return;
    // Several frames can fall on one tick, so each player's last counted tick is kept and a repeat
    // is skipped.
    if (std::exchange(lastHit[striker.player().Id], striker.clock().Tick) == striker.clock().Tick) return;
    const auto& custom = striker.characterVisual().Visual->Customization();
    EXPECT_LT(Distance(custom.GetRacketStrokeTarget().Position(), ball.ballVisual().Position()), 0.3f)
        << int(striker.stroking().StrokeType) << " of player " << striker.player().Id << " at tick "
        << striker.clock().Tick;
    ++strokes;
  });
  // Without enough strokes, a match in which nobody hits the ball would pass.
  EXPECT_GT(strokes, 20);
}

TEST_F(CharactersInMatchTest, FeetDontSlide) {
  std::map<const core::Transform*, Vector3> before;
  // Gives the way a joint went since the last call and the greater of its two heights, so a foot
  // counts as down only if it was low in both frames. The first call for a joint has no earlier
  // place and measures from a default vector.
  const auto moved = [&](const core::Transform& joint) {
    const Vector3 now = joint.Position(), was = std::exchange(before[&joint], now);
    return std::pair(Distance(now, was), std::max(now.y, was.y));
  };
  int standing = 0, sliding = 0;
  Watch([&](const GameEntity& player) {
    const CharacterGameplayVisual& visual = *player.characterVisual().Visual;
    const float way = moved(visual.GetTransform()).first;
    for (const auto& toe : visual.Toes()) {
      // Measured before anything is skipped, so that the stored place is always that of the frame
      // before.
      const auto [slid, height] = moved(*toe);
      // Skips characters that stand still or were moved elsewhere, and feet in the air.
      if (way < 0.005f || way > 0.5f || height > 0.045f) continue;
      ++standing;
      // Counts a foot that moves faster than one unit a second: 0.02 in a frame is 1.2 a second
      // and counts, while 0.01 is 0.6 and does not.
      sliding += slid * 60 > 1;
    }
  });
  // Makes sure that there were enough samples, as the share below would mean little with only a
  // few.
  EXPECT_GT(standing, 1000);
  EXPECT_LT(float(sliding) / float(standing), 0.02f) << sliding << " of " << standing;
}

}  // namespace
}  // namespace presentation
