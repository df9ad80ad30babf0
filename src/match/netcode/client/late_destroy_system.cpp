#include "match/netcode/client/late_destroy_system.h"

#include "match/model/game_entity.h"

namespace match {

void LateDestroySystem::Execute() {
  for (GameEntity& entity : _marked) entity.Destroy();
}

}  // namespace match
