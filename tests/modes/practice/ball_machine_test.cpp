/*
 * Runs the sound system alone, without a match world, and checks that a launch entity makes it
 * request the launch sound with the machine's scene object as owner.
 */
#include "modes/practice/ball_machine.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "match/model/components/sound_request_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/sound_event_type.h"
#include "modes/practice/ball_machine_sound_request_system.h"

namespace modes {
namespace {

struct BallMachineTest : core::EngineTest {};

TEST_F(BallMachineTest, IsHeardWhenItThrows) {
  match::Contexts contexts;
  auto& machine = core::SceneObject::Create("Machine").Add<BallMachine>();
  contexts.game.CreateEntity().AddBallMachineVisual(&machine);
  BallMachineSoundRequestSystem system(contexts);
  // The group is live: it is fetched once, before there are any requests, and later shows those
  // that the system creates.
  const auto requests = contexts.game.GetGroup(match::GameMatcher::SoundRequest);
  system.Execute();
  EXPECT_TRUE(requests.IsEmpty());

  // The machine alone was silent above, so the request below can only come from this launch. It
  // must be marked for late destruction.
  contexts.game.CreateEntity().isBallMachineLaunch(true);
  system.Execute();
  const match::GameEntity& request = requests.Single();
  EXPECT_EQ(request.soundRequest().Type, match::SoundEventType::BallMachineLaunch);
  EXPECT_EQ(request.soundRequest().Owner, &machine.GetObject());
  EXPECT_TRUE(request.isLateDestroy());
}

}  // namespace
}  // namespace modes
