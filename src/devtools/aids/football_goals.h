#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace core {
class SceneObject;
}
namespace match {
class ClientMatch;
struct FootballCourt;
}  // namespace match

namespace devtools {

// Marks the goals of a football match with two boxes, as wide as the area in which shots count.
class FootballGoals {
 public:
  FootballGoals();
  ~FootballGoals() { DestroyFootballGoals(); }

  bool HasSpawnedGoals() const { return !_goals.empty(); }
  void SpawnFootballGoals(const match::FootballCourt& court);
  void DestroyFootballGoals();

 private:
  void Show(bool shown);

  core::Ref<const match::ClientMatch> _match;
  std::vector<core::Ref<core::SceneObject>> _goals;
  core::Connection _built, _step, _page;
};

}  // namespace devtools
