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

// Without a source, the sounds are the same wherever the player stands.
class PopABarrelAudioCollection : private ui::SoundPlayer {
 public:
  PopABarrelAudioCollection() : SoundPlayer("modes") {}
  void SetSource(core::SceneObject* source) { _source = source; }
  void PlaySoundtrackAndAmbience() const {
    PostEvent("PlayPopABarrelSoundtrack", _source.Get());
    PostEvent("PlayPopABarrelAmbience", _source.Get());
  }
  void StopSoundtrackAndAmbience() const {
    StopEvent("PlayPopABarrelSoundtrack", _source.Get());
    StopEvent("PlayPopABarrelAmbience", _source.Get());
  }
  void PlayBarrelSpawn() const { PostEvent("PlayBarrelSpawn", _source.Get()); }
  void PlayBarrelHit() const { PostEvent("PlayBarrelHit", _source.Get()); }
  void PlayBarrelBreak() const { PostEvent("PlayBarrelBreak", _source.Get()); }
  void PlayBarrelExplosion() const { PostEvent("PlayBarrelExplosion", _source.Get()); }
  void PlayLaunchBomb() const { PostEvent("PlayLaunchBomb", _source.Get()); }
  void PlayBombBounce() const { PostEvent("PlayBombBounce", _source.Get()); }
  void PlayBombExplode() const { PostEvent("PlayBombExplode", _source.Get()); }

 private:
  core::Ref<core::SceneObject> _source;
};

}  // namespace presentation
