#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/game_context.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Destroys marked entities: those with FixedLateDestroy late in the fixed step, those with LateDestroy late
// in the frame.
class LateDestroySystem : public ecs::IExecuteSystem {
 public:
  explicit LateDestroySystem(ecs::Group<GameEntity> marked) : _marked(marked) {}
  void Execute() override {
    for (GameEntity& entity : _marked) entity.Destroy();
  }

 private:
  const ecs::Group<GameEntity> _marked;
};

}  // namespace

void RegisterLateDestroySystem(SystemRegistry& registry) {
  const auto add = [&registry](SystemId id, ecs::Holding<GameEntity> mark) {
    registry.Add(id, [mark](MatchBuild& build) {
      return std::make_shared<LateDestroySystem>(build.Contexts.game.GetGroup(mark));
    });
  };
  add("FixedLateDestroySystem", GameMatcher::FixedLateDestroy);
  add("LateDestroySystem", GameMatcher::LateDestroy);
}

}  // namespace match
