#include "presentation/audio/gameplay_sound.h"

#include "engine/core/scene_object.h"
#include "presentation/audio/gameplay_audio_objects.h"

namespace presentation {

void GameplaySound::Setup(std::shared_ptr<const GameplayAudioObjects> sounds, core::SceneObject& ball) {
  _sounds = std::move(sounds);
  _ball = &ball;
}

void GameplaySound::Update() {
  constexpr int32_t unnoticed = 5, untilSlowest = 30;  // frames
  if (!_ball) return;
  const core::Vector3 position = _ball->GetTransform().Position();
  const bool isStill = _ball->IsActive() && position == std::exchange(_lastPosition, position);
  const int32_t frames = isStill ? std::min(_stillFrames + 1, unnoticed + untilSlowest) : 0;
  if (std::exchange(_stillFrames, frames) != frames)
    _sounds->ambianceAudioPlayer.SetSlowMotionRTCP(float(std::max(frames - unnoticed, 0)) / untilSlowest);
}

}  // namespace presentation
