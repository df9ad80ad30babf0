/*
 * Makes a callback on a GameEntity a type of its own, keeping std::function's constructors.
 */
#pragma once

namespace match {

class GameEntity;

class EntityCallback : public std::function<void(GameEntity&)> {
  using function::function;
};

}  // namespace match
