#pragma once

#include "match/model/sound_event_type.h"

namespace core {
class SceneObject;
}
namespace match {
class GameContext;
class GameEntity;
}  // namespace match

namespace presentation {

// A sound that SoundOutputSystem plays in this frame. The caller adds the parameter that its type wants.
match::GameEntity& CreateSoundRequest(match::GameContext& game, match::SoundEventType type,
                                      core::SceneObject* owner = nullptr);

}  // namespace presentation
