#pragma once

#include "engine/core/ref.h"

namespace core {
class SceneObject;
}

namespace match {

class GameEntity;
struct MatchBuildContext;
struct PlayerGameplayProfile;

// Everything that is seen, heard or touched in a client's match. ClientMatch calls the steps in this order,
// once each, before it creates the match's systems. A step finds or creates the entities that the
// presentation's systems look for. A match may lack any of it, so a step that isn't overridden does nothing.
class IMatchPresentation {
 public:
  virtual ~IMatchPresentation() = default;

  // Creates the ground that can be tapped, and provides services: ISwipeSource, ICourtView, IMoveStick and
  // whatever else the presentation's systems need.
  virtual void CreateClientMatchObjects(MatchBuildContext&) {}

  // The arena
  virtual void CreatePhysicalNet(MatchBuildContext&) {}
  virtual void CreateCourtVisualEntities(MatchBuildContext&) {}
  virtual void CreateScoreVisualEntities(MatchBuildContext&) {}
  virtual void CreateArenaAnimationVisualEntities(MatchBuildContext&) {}
  virtual void CreateLineRefereeVisualEntities(MatchBuildContext&) {}
  virtual void CreateCamera(MatchBuildContext&) {}  // also creates the camera's entity

  // The players. CreateCharacterVisual adds CharacterVisual, CharacterIK and RootTransform to the entity.
  virtual void CreateCharacterVisual(MatchBuildContext&, const PlayerGameplayProfile&, GameEntity&) {}
  // Called if the opponent is a ball machine.
  virtual void CreateBallMachineVisual(MatchBuildContext&, GameEntity& /*machine*/) {}
  // Creates the screen over the match with all its parts, and the end screen, still hidden.
  virtual void CreateGameplayViewController(MatchBuildContext&, GameEntity& /*player*/,
                                            GameEntity& /*opponent*/) {}
  virtual void CreateStrokeTypeIndicators(MatchBuildContext&, GameEntity& /*player*/,
                                          GameEntity& /*opponent*/) {}
  virtual void SetupLocalPlayerVisual(MatchBuildContext&, GameEntity& /*player*/) {}
  virtual void SetupRemotePlayerVisual(MatchBuildContext&, GameEntity& /*opponent*/) {}
  virtual void SetupInitialGameplayCameraState(MatchBuildContext&, GameEntity& /*player*/,
                                               GameEntity& /*opponent*/) {}
  virtual void SetupGameplayScoreView(MatchBuildContext&) {}

  // Sounds
  virtual void CreateGameplayAudioObjects(MatchBuildContext&) {}
  virtual void CreateFootballCelebration(MatchBuildContext&) {}
  virtual void SetupAudienceAudio(MatchBuildContext&) {}

  // The ball and what it meets
  virtual void CreateSignatureMoveCourt(MatchBuildContext&) {}
  virtual void CreateBallVisual(MatchBuildContext&, GameEntity& /*ball*/) {}
  virtual void SetupNetVisual(MatchBuildContext&) {}
  virtual void CreateBallPhysics(MatchBuildContext&, GameEntity& /*ball*/) {}
  virtual void CreateBallShades(MatchBuildContext&) {}
  virtual void CreateServeAreaGlow(MatchBuildContext&) {}
  virtual void CreateNetHitVisual(MatchBuildContext&) {}

  // The audience, the umpire, and the ArenaProperties that decide how they sound
  virtual void SetupAdditiveAudience(MatchBuildContext&) {}
  virtual void SetupUmpireVOGroup(MatchBuildContext&) {}

  // Creates the popup that is shown during the match while the server doesn't answer. It is destroyed once
  // the server answers. May return null.
  virtual core::Ref<core::SceneObject> CreateBadConnectionPopup() { return nullptr; }

  // Called when the match is over and its loop has stopped. Destroys everything that the steps created,
  // except the screens.
  virtual void DestroyGameplayObjects() {}
};

// For matches that nobody watches.
class NullMatchPresentation final : public IMatchPresentation {};

}  // namespace match
