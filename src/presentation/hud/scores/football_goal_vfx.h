#pragma once

namespace core {
class Transform;
}

namespace presentation {

// Balls and stars that burst from a player who scored a goal.
struct FootballGoalVfx {
  static void Play(core::Transform& player);
};

}  // namespace presentation
