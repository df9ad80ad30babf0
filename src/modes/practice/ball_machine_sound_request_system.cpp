/*
 * Requests the launch sound at each machine that has a visual, once for each launch entity present
 * when the system runs. Launch entities are made by BallMachineSystem for every throw.
 */
#include "modes/practice/ball_machine_sound_request_system.h"

#include "match/model/components/ball_machine_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/ball_machine.h"
#include "presentation/audio/sound_requests.h"

namespace modes {

using G = match::GameMatcher;

BallMachineSoundRequestSystem::BallMachineSoundRequestSystem(match::Contexts& contexts)
    : _game(contexts.game),
      _launches(contexts.game.GetGroup(G::BallMachineLaunch)),
      _machines(contexts.game.GetGroup(G::BallMachineVisual)) {}

void BallMachineSoundRequestSystem::Execute() {
  // A launch entity doesn't say which machine threw, so only the number of launches counts: two
  // launches and one machine give two requests, both on that machine's object.
  for (size_t launch = 0; launch < _launches.Count(); ++launch)
    for (const match::GameEntity& machine : _machines)
      presentation::CreateSoundRequest(_game, match::SoundEventType::BallMachineLaunch,
                                       &machine.ballMachineVisual().Visual->GetObject());
}

void RegisterBallMachineSoundRequestSystem(match::SystemRegistry& registry) {
  match::AddSystem<BallMachineSoundRequestSystem>(registry);
}

}  // namespace modes
