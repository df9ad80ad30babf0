#include "presentation/audio/gameplay_audio_collection.h"

namespace presentation {

void GameplayAudioCollection::PlayBallHitCourt(Source ball, CollisionSurfaceType surface, float speed) const {
  SetSwitch("BallHitSurface", surface, ball);
  SetParameter("BallSpeed", speed, ball);
  PostEvent("BallHitCourt", ball);
}

void GameplayAudioCollection::PlayFootsteps(Source player, CollisionSurfaceType terrain,
                                            float movementSpeed) const {
  SetSwitch("FootstepsTerrain", terrain, player);
  SetParameter("MovementSpeed", movementSpeed, player);
  PostEvent("Footsteps", player);
}

void GameplayAudioCollection::SwitchStrokeStrength(Source player, match::StrokeType stroke) const {
  if (IsStrongOrStronger(stroke))
    SetSwitch("StrokeStrength", "Strong", player);
  else if (IsMedium(stroke))
    SetSwitch("StrokeStrength", "Medium", player);
  else if (IsWeak(stroke))
    SetSwitch("StrokeStrength", "Weak", player);
}

void GameplayAudioCollection::PlayStroke(Source player, match::StrokeType stroke, StringSfxType strings,
                                         bool hitsBall) const {
  SwitchStrokeStrength(player, stroke);
  SetSwitch("Strings", IsStrongOrStronger(stroke) ? strings : StringSfxType::Common, player);
  SetParameter("StrokeHitsBall", hitsBall, player);
  PostEvent("Stroke", player);
}

void GameplayAudioCollection::PlayStrokeCollision(Source player, match::StrokeType stroke) const {
  SwitchStrokeStrength(player, stroke);
  PostEvent("StrokeCollision", player);
}

void GameplayAudioCollection::PlayBullseyeScore(Source target, match::BullseyeHitTargetType hit) const {
  if (hit != match::BullseyeHitTargetType::NoHit) SetSwitch("BullsEyeTarget", hit, target);
  PostEvent("BullsEyeScore", target);
}

}  // namespace presentation
