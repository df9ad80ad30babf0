#pragma once

#include "match/model/bullseye_hit_target_type.h"
#include "match/model/stroke_type.h"
#include "presentation/audio/collision_surface_type.h"
#include "presentation/characters/string_sfx_type.h"
#include "ui/sound/sound_player.h"

namespace presentation {

// The sounds of balls, strokes, steps and energy drinks. Parameters of a sound only count when it starts.
class GameplayAudioCollection : private ui::SoundPlayer {
 public:
  using Source = core::SceneObject*;
  GameplayAudioCollection() : SoundPlayer("match") {}

  void PlayBallHitCourt(Source ball, CollisionSurfaceType surface, float speed) const;
  void PlayFootsteps(Source player, CollisionSurfaceType terrain, float movementSpeed) const;
  void PlayStroke(Source player, match::StrokeType stroke, StringSfxType strings, bool hitsBall) const;
  void PlayStrokeCollision(Source player, match::StrokeType stroke) const;
  void PlayBallMachineLaunch(Source machine) const { PostEvent("BallMachineLaunch", machine); }
  void PlayBullseyeScore(Source target, match::BullseyeHitTargetType hit) const;

  void PlayEnergyDrinkButtonTap(Source source) const { PostEvent("EnergyDrinkButtonTap", source); }
  void PlayEnergyDrinkEffectStarts(Source source) const { PostEvent("EnergyDrinkEffectStarts", source); }
  void PlayEnergyDrinkEffectEnds(Source source) const { PostEvent("EnergyDrinkEffectEnds", source); }
  void PlayEnergyDrinkCooldownFinished(Source source) const {
    PostEvent("EnergyDrinkCooldownFinished", source);
  }

 private:
  void SwitchStrokeStrength(Source player, match::StrokeType stroke) const;
};

}  // namespace presentation
