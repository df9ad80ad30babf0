/*
 * Makes the short-lived entities that carry sound requests to the system that plays them.
 */
#include "presentation/audio/sound_requests.h"

#include "engine/core/scene_object.h"
#include "match/model/game_context.h"

namespace presentation {

match::GameEntity& CreateSoundRequest(match::GameContext& game, match::SoundEventType type,
                                      core::SceneObject* owner) {
  match::GameEntity& request = game.CreateEntity();
  request.AddSoundRequest(type, owner);
  // Late destruction leaves the request readable for systems that run later in the frame.
  request.isLateDestroy(true);
  return request;
}

}  // namespace presentation
