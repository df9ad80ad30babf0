#include "assets/characters/look.h"
#include "engine/core/engine_test.h"
#include "match/assembly/factory/online_people.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/single_int_parameter_component.h"
#include "match/model/components/sound_request_component.h"
#include "match/model/sound_event_type.h"
#include "presentation/audio/audio_systems.h"
#include "presentation/audio/dialog_event.h"
#include "presentation/audio/gameplay_audio_objects.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {
namespace {

using match::SoundEventType;
using match::testing::OnlineClient;

struct OnlineSoundsTest : core::EngineTest {
  static void Control(OnlineClient& client, core::Services& services) {
    match::testing::LetPersonPlay(client, services);
    RegisterAudioSystems(client.registry);
    services.Provide(std::make_shared<GameplayAudioObjects>(
        GameplayAudioObjects{.ambianceAudioPlayer = ArenaAmbienceAudioCollection(match::ArenaSize::Medium)}));
  }
  static void ShowPlayers(OnlineClient& client) {
    for (const int32_t id : {1, 2})
      client.contexts.game.GetEntitiesWithPlayer(id).Single().AddCharacterVisual(
          &CharacterGameplayVisual::Create({}, id, nullptr), 1, core::Vector2{});
  }
  struct Heard {
    int swings = 0, hits = 0, points = 0;
    bool operator==(const Heard&) const = default;
  };
  static Heard HeardBy(OnlineClient& client) {
    Heard heard;
    for (const match::GameEntity& request : client.contexts.game.GetGroup(match::GameMatcher::SoundRequest)) {
      const SoundEventType type = request.soundRequest().Type;
      heard.swings += type == SoundEventType::Stroke;
      heard.hits += type == SoundEventType::StrokeCollision;
      heard.points += type == SoundEventType::DialogEvent &&
                      request.singleIntParameter().Value == int32_t(DialogEvent::GameState::Point);
    }
    return heard;
  }
};

// Corrections from the server don't repeat sounds.
TEST_F(OnlineSoundsTest, BothPlayersHearEachStrokeOnceOverAPoorNetwork) {
  match::testing::OnlineMatch online(match::testing::MatchOfTwoPeople(2),
                                     {.Delay = 3, .Jitter = 3, .LossPercent = 10}, Control);
  for (const size_t i : {0, 1}) ShowPlayers(online.Client(i));
  online.Play();
  const Heard first = HeardBy(online.Client(0)), second = HeardBy(online.Client(1));
  EXPECT_GT(first.swings, 5);
  EXPECT_EQ(first.hits, first.swings);
  EXPECT_GE(first.points, 3);
  EXPECT_TRUE(first == second);
}

}  // namespace
}  // namespace presentation
