#pragma once

namespace ecs {

// A piece of game logic that runs over the entities, in its place in a Feature.
class ISystem {
 public:
  virtual ~ISystem() = default;
  virtual void Clear() {}  // forgets the events that it has gathered for its next run
};

class IExecuteSystem : public virtual ISystem {
 public:
  virtual void Execute() = 0;
};

class ICleanupSystem : public virtual ISystem {
 public:
  virtual void Cleanup() = 0;
};

}  // namespace ecs
