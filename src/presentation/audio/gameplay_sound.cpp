#include "presentation/audio/gameplay_sound.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "presentation/audio/gameplay_audio_objects.h"

namespace presentation {

void GameplaySound::Setup(std::shared_ptr<const GameplayAudioObjects> sounds, core::SceneObject& ball) {
  _sounds = std::move(sounds);
  _ball = &ball;
}

void GameplaySound::Update() {
  constexpr float unnoticed = 1 / 12.f, untilSlowest = 0.5f;  // seconds
  if (!_ball) return;
  const core::Vector3 position = _ball->GetTransform().Position();
  const bool isStill = _ball->IsActive() && position == std::exchange(_lastPosition, position);
  const float still = isStill ? std::min(_stillTime + core::Time::Delta(), unnoticed + untilSlowest) : 0;
  if (std::exchange(_stillTime, still) != still)
    _sounds->ambianceAudioPlayer.SetSlowMotionRTCP(std::max(still - unnoticed, 0.f) / untilSlowest);
}

}  // namespace presentation
