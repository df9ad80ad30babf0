#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/core/vector.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace app {

// Plays for whoever sits in front of the screen, with a finger like theirs: serves across, and answers every
// ball to the side where the opponent isn't.
class AutoPlayer : public core::Object {
 public:
  explicit AutoPlayer(match::Contexts& contexts);

 private:
  void Move();
  bool WantsToStrike(const match::GameEntity& player) const;
  void Aim(const match::GameEntity& player, const match::GameEntity& opponent);

  match::Contexts& _contexts;
  core::Connection _step;
  core::Vector2 _from, _to;  // pixels
  int _frame = 0;            // of the swipe under way; 0: none
  int _rest = 0;             // frames until the next one
};

}  // namespace app
