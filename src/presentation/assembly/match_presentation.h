#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"
#include "match/assembly/client/i_match_presentation.h"
#include "match/model/camera_mode.h"

namespace assets {
class ItemAssetsFactory;
}
namespace ui {
class CanvasView;
}

namespace presentation {

class CharacterGameplayVisual;
class EndMatchCamera;
class GameplayAssetsFactory;
class GameplayCamera;
class GameplayViewController;
class IReplayArenaFlipper;
class MatchArt;
struct GameplayAudioObjects;
struct ShownChampion;

// Returns the name of the built-in character as which a player appears.
std::string LookNameOf(const match::PlayerGameplayProfile& profile, bool isLocal);
// Returns how screens picture the player's champion: on the champion's own colour, legends on gold.
ShownChampion ChampionOf(const match::PlayerGameplayProfile& profile, bool isLocal,
                         const assets::ItemAssetsFactory& items);

// Shows one match on the court: its objects, its players and their surroundings.
class MatchPresentation : public core::Object, public match::IMatchPresentation {
 public:
  MatchPresentation(std::shared_ptr<GameplayAssetsFactory> assets, std::shared_ptr<MatchArt> art);
  // Destroys what is left of a match that couldn't be built.
  ~MatchPresentation() override { MatchPresentation::DestroyGameplayObjects(); }

  // The local player's team, 0 or 1, in a tournament between two teams. The arena then celebrates in the
  // teams' colours, and players of team 1 swap colours with their opponents in the scores. Unset in other
  // matches.
  std::optional<int32_t> LocalPlayerTeam;
  float SlowdownFactor = 1;  // for the bars of the players' stats
  std::string CourtLook;     // the tour whose court and arena are shown; empty: the match's own

  const assets::ItemAssetsFactory& Items() const;
  GameplayCamera& Camera() const { return *_camera; }
  // The screen over the match, null until it is built. Whoever shows the match presents it.
  const std::shared_ptr<GameplayViewController>& Screen() const { return _screen; }
  const core::Ref<EndMatchCamera>& EndCamera() const { return _endCamera; }  // null once the match is gone
  // Null unless this is a replay.
  const std::shared_ptr<IReplayArenaFlipper>& ArenaFlipper() const { return _flipper; }

  void CreateClientMatchObjects(match::MatchBuildContext& context) override;
  void CreatePhysicalNet(match::MatchBuildContext& context) override;
  void CreateCourtVisualEntities(match::MatchBuildContext& context) override;
  void CreateScoreVisualEntities(match::MatchBuildContext& context) override;
  void CreateArenaAnimationVisualEntities(match::MatchBuildContext& context) override;
  void CreateLineRefereeVisualEntities(match::MatchBuildContext& context) override;
  void CreateCamera(match::MatchBuildContext& context) override;
  void CreateCharacterVisual(match::MatchBuildContext& context, const match::PlayerGameplayProfile& profile,
                             match::GameEntity& player) override;
  void CreateGameplayViewController(match::MatchBuildContext& context, match::GameEntity& player,
                                    match::GameEntity& opponent) override;
  void CreateStrokeTypeIndicators(match::MatchBuildContext& context, match::GameEntity& player,
                                  match::GameEntity& opponent) override;
  void SetupLocalPlayerVisual(match::MatchBuildContext& context, match::GameEntity& player) override;
  void SetupRemotePlayerVisual(match::MatchBuildContext& context, match::GameEntity& opponent) override;
  void SetupInitialGameplayCameraState(match::MatchBuildContext& context, match::GameEntity& player,
                                       match::GameEntity& opponent) override;
  void SetupGameplayScoreView(match::MatchBuildContext& context) override;
  void CreateSignatureMoveCourt(match::MatchBuildContext& context) override;
  void CreateGameplayAudioObjects(match::MatchBuildContext& context) override;
  void SetupAudienceAudio(match::MatchBuildContext& context) override;
  void CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) override;
  void SetupNetVisual(match::MatchBuildContext& context) override;
  void CreateBallPhysics(match::MatchBuildContext& context, match::GameEntity& ball) override;
  void CreateBallShades(match::MatchBuildContext& context) override;
  void CreateServeAreaGlow(match::MatchBuildContext& context) override;
  void CreateNetHitVisual(match::MatchBuildContext& context) override;
  void SetupAdditiveAudience(match::MatchBuildContext& context) override;
  core::Ref<core::SceneObject> CreateBadConnectionPopup() override;
  void SetupUmpireVOGroup(match::MatchBuildContext& context) override;
  void DestroyGameplayObjects() override;

 protected:
  virtual ui::CanvasView& Overlay() const;  // the canvas for signs and popups
  virtual match::CameraMode FirstCameraMode(const match::MatchBuildContext& context) const;
  void CreateStrokeTypeIndicator(match::MatchBuildContext& context, int16_t playerId, core::Vector3 offset);
  core::SceneObject& Pool(core::SceneObject& object);  // destroyed with the match
  template <class T>
  T& Pool(T& behaviour) {
    Pool(behaviour.GetObject());
    return behaviour;
  }

  const std::shared_ptr<GameplayAssetsFactory> _assets;
  const std::shared_ptr<MatchArt> _art;
  std::shared_ptr<GameplayViewController> _screen;
  core::Ref<GameplayCamera> _camera;
  core::Ref<EndMatchCamera> _endCamera;
  core::Ref<core::SceneObject> _arena;  // may outlive the match
  core::Ref<core::SceneObject> _show;   // what this match adds to the arena
  std::shared_ptr<IReplayArenaFlipper> _flipper;
  std::shared_ptr<const GameplayAudioObjects> _sounds;

 private:
  void CreateStringTypeIndicator(match::MatchBuildContext& context, int16_t playerId, core::Vector3 offset);
  void Follow(match::GameEntity& indicator, int16_t playerId, core::Vector3 offset, core::SceneObject& view);
  void CreateVisualEffects(match::MatchBuildContext& context, const match::GameEntity& player);
  void CreateSwipeInput(match::MatchBuildContext& context);
  void CreateMovementFeedback(match::MatchBuildContext& context);
  void CreateHints(match::MatchBuildContext& context);
  void CreateExclamationMark(match::MatchBuildContext& context, int32_t playerId);
  void CreateStatusSigns(match::MatchBuildContext& context, int32_t playerId);
  // Creates an entity for an object that follows a player, hidden at first.
  match::GameEntity& CreateFollower(match::MatchBuildContext& context, core::SceneObject& object);
  void SetupEndCamera(const match::MatchBuildContext& context, const match::GameEntity& player,
                      const match::GameEntity& opponent);

  std::vector<core::Ref<core::SceneObject>> _destructionPool;
  std::vector<core::Connection> _drinkSoundConnections;
};

}  // namespace presentation
