#pragma once

#include "assets/characters/skeleton.h"
#include "engine/animation/clip.h"

namespace assets {

using Movement = std::function<Stance(float time)>;
std::shared_ptr<animation::Clip> RecordMovement(std::string name, float length, bool loops,
                                                const Movement& movement, bool leftHanded = false);

// All movements of a character as clips, by name. Strokes have the names and times of
// content/gameplay/players.json ("Forehand", "Volley_Backhand"). The movement that leads up to a stroke is
// "Prepare_Forehand" and so on.
//
// Clips raise the events "Footstep", "StrokeContactPoint", "LeaveHand", "Bounce" and "BackToHand".
class Motions {
 public:
  static const Motions& For(bool leftHanded);

  std::shared_ptr<const animation::Clip> operator[](std::string_view name) const;
  const std::vector<std::shared_ptr<const animation::Clip>>& All() const { return _clips; }

  // The speeds at which feet don't slide while the clips of running and walking play at their normal speed.
  static constexpr float RunSpeed = 4.75f, WalkSpeed = 2.4f;
  static constexpr float Stride = 1.4f;  // metres, from one step of a foot to its next

 private:
  explicit Motions(bool leftHanded);
  std::vector<std::shared_ptr<const animation::Clip>> _clips;
};

}  // namespace assets
