#pragma once

#include "assets/characters/skeleton.h"
#include "engine/animation/clip.h"

namespace assets {

using Movement = std::function<Stance(float time)>;
std::shared_ptr<animation::Clip> RecordMovement(std::string name, float length, bool loops,
                                                const Movement& movement, bool leftHanded = false);

// Every movement of a character as a clip, by name. Strokes last and meet the ball as in
// content/gameplay/players.json, under the same names ("Forehand", "Volley_Backhand"); what leads up to them
// is named "Prepare_Forehand" and so on.
//
// Clips tell of "Footstep", "StrokeContactPoint", "LeaveHand", "Bounce" and "BackToHand".
class Motions {
 public:
  static const Motions& For(bool leftHanded);

  std::shared_ptr<const animation::Clip> operator[](std::string_view name) const;
  const std::vector<std::shared_ptr<const animation::Clip>>& All() const { return _clips; }

  // How fast characters move when the clips of running and walking play at their own speed: then feet don't
  // slide.
  static constexpr float RunSpeed = 4.75f, WalkSpeed = 2.4f;
  static constexpr float Stride = 1.4f;  // metres, from one step of a foot to its next

 private:
  explicit Motions(bool leftHanded);
  std::vector<std::shared_ptr<const animation::Clip>> _clips;
};

}  // namespace assets
