#pragma once

#include "engine/animation/animator.h"

namespace animation {

// Plays single clips by their names, without a controller.
class ClipPlayer : public Animator {
 public:
  ClipPlayer() = default;
  explicit ClipPlayer(std::vector<std::shared_ptr<const Clip>> clips, bool playsAtOnce = true);
  CLONEABLE(ClipPlayer)

  void Play();  // the first clip
  void Play(core::NameId clip, float fade = 0) { CrossFade(clip, fade); }
  void Stop() { CrossFade(Nothing, 0); }  // the object returns to the pose it had before playing
  bool IsPlaying() const;

 private:
  static constexpr std::string_view Nothing = "";
};

}  // namespace animation
