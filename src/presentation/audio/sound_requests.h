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

// Requests a sound, which SoundOutputSystem plays in this frame. The caller adds the parameter that the type
// needs.
match::GameEntity& CreateSoundRequest(match::GameContext& game, match::SoundEventType type,
                                      core::SceneObject* owner = nullptr);

}  // namespace presentation
