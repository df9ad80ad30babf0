#pragma once

#include "engine/core/ref.h"
#include "engine/core/scene_object.h"
#include "ui/sound/sound_player.h"

namespace presentation {

class BossModeAudioCollection : private ui::SoundPlayer {
 public:
  BossModeAudioCollection() : SoundPlayer("modes") {}
  void PlayTargetHit(core::SceneObject* source) const { PostEvent("PlayTargetHit", source); }
  void PlayEnemyShrink(core::SceneObject* source) const { PostEvent("PlayEnemyShrink", source); }
  void PlayEnemyGrow(core::SceneObject* source) const { PostEvent("PlayEnemyGrow", source); }
};

class FootballAudioCollection : private ui::SoundPlayer {
 public:
  FootballAudioCollection() : SoundPlayer("modes") {}
  void PlayGoalCelebration(core::SceneObject* source) const { PostEvent("PlayFootballGoal", source); }
  void PlayCrowdIdle(core::SceneObject* source) const { PostEvent("PlayIdleFootballCrowd", source); }
  void StopCrowdIdle(core::SceneObject* source) const { StopEvent("PlayIdleFootballCrowd", source); }
};

class FreeKickAudioCollection : private ui::SoundPlayer {
 public:
  explicit FreeKickAudioCollection(core::SceneObject& source) : SoundPlayer("modes"), _source(&source) {}
  void PlayCrowdIdle() const { PostEvent("PlayFreeKickCrowdIdle", _source.Get()); }
  void StopCrowdIdle() const { StopEvent("PlayFreeKickCrowdIdle", _source.Get()); }
  void PlayBlock() const { PostEvent("PlayFreeKickBlock", _source.Get()); }
  void PlayGoalRegular() const { PostEvent("PlayFreeKickGoalRegular", _source.Get()); }
  void PlayGoalSpecial() const { PostEvent("PlayFreeKickGoalSpecial", _source.Get()); }
  void PlayOut() const { PostEvent("PlayFreeKickOut", _source.Get()); }

 private:
  core::Ref<core::SceneObject> _source;
};

// Wherever the player stands.
class PopABarrelAudioCollection : private ui::SoundPlayer {
 public:
  PopABarrelAudioCollection() : SoundPlayer("modes") {}
  void PlaySoundtrackAndAmbience() const {
    PostEvent("PlayPopABarrelSoundtrack");
    PostEvent("PlayPopABarrelAmbience");
  }
  void StopSoundtrackAndAmbience() const {
    StopEvent("PlayPopABarrelSoundtrack");
    StopEvent("PlayPopABarrelAmbience");
  }
  void PlayBarrelSpawn() const { PostEvent("PlayBarrelSpawn"); }
  void PlayBarrelHit() const { PostEvent("PlayBarrelHit"); }
  void PlayBarrelBreak() const { PostEvent("PlayBarrelBreak"); }
  void PlayBarrelExplosion() const { PostEvent("PlayBarrelExplosion"); }
  void PlayLaunchBomb() const { PostEvent("PlayLaunchBomb"); }
  void PlayBombBounce() const { PostEvent("PlayBombBounce"); }
  void PlayBombExplode() const { PostEvent("PlayBombExplode"); }
};

}  // namespace presentation
