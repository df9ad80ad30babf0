#pragma once

#include "engine/core/ref.h"

namespace core {
class SceneObject;
}

namespace match {

class GameEntity;
struct MatchBuildContext;
struct PlayerGameplayProfile;

// Everything about one client match that is seen, heard or touched. MatchFactory calls the steps in this
// order, once each, before the match's systems are made; a step finds or creates the entities that the
// presentation's systems look for. A match may lack any of it, so a step that isn't overridden does nothing.
class IMatchPresentation {
 public:
  virtual ~IMatchPresentation() = default;

  // The ground that takes taps, and services: ISwipeSource, ICourtView, IMoveStick and whatever else the
  // makers of the presentation's systems want from MatchBuild::Services.
  virtual void CreateClientMatchObjects(MatchBuildContext&) {}

  // The arena
  virtual void CreatePhysicalNet(MatchBuildContext&) {}
  virtual void CreateCourtVisualEntities(MatchBuildContext&) {}
  virtual void CreateScoreVisualEntities(MatchBuildContext&) {}
  virtual void CreateArenaAnimationVisualEntities(MatchBuildContext&) {}
  virtual void CreateLineRefereeVisualEntities(MatchBuildContext&) {}
  virtual void CreateCamera(MatchBuildContext&) {}  // and its entity

  // The players. A character adds CharacterVisual, CharacterIK and RootTransform to its player.
  virtual void CreateCharacterVisual(MatchBuildContext&, const PlayerGameplayProfile&, GameEntity&) {}
  virtual void CreateBallMachineVisual(MatchBuildContext&, GameEntity& /*machine*/) {}  // it is the opponent
  // The screen over the match with all its parts, and the one for its end, still hidden.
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

  // The people around, and the ArenaProperties by which they sound
  virtual void SetupAdditiveAudience(MatchBuildContext&) {}
  virtual void SetupUmpireVOGroup(MatchBuildContext&) {}

  // During the match: shown while the server doesn't answer, and destroyed when it does. May be null.
  virtual core::Ref<core::SceneObject> CreateBadConnectionPopup() { return nullptr; }

  // The match is over and its loop has ended: everything that the steps created goes, except the screens.
  virtual void DestroyGameplayObjects() {}
};

// For matches that nobody watches.
class NullMatchPresentation final : public IMatchPresentation {};

}  // namespace match
