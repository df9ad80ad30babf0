#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "presentation/audio/signature_moves_audio_collection.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

class IGameplaySignatureMoveViewController;

// Both players' signs beside their scores.
class SignatureMovesVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit SignatureMovesVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void SetPace(const match::GameEntity& player);
  void Show(const match::GameEntity& player, IGameplaySignatureMoveViewController& sign) const;

  const ecs::Group<match::GameEntity> _huds, _players, _repeated;
  // Seconds that a number waits: for the sign to open, while it is open, before it closes. The slowest move
  // of the match sets the pace of both.
  float _firstStackDelay = 0, _stackDelay = 0, _stackOutDelay = 0;
};

// Plays what the moves ask for, once the match can be seen.
class SignatureMovesAudioSystem : public ecs::IExecuteSystem {
 public:
  explicit SignatureMovesAudioSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _screens, _players;
  const SignatureMovesAudioCollection _sounds;
};

}  // namespace presentation
