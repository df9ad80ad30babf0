#pragma once

#include "engine/core/services.h"

namespace match {

class EntityCopyHandler;
class GameplayRemoteConfig;
class RudaraContexts;
struct GameplayConfig;
struct ReceiveStrategyWrapper;

// What a match's systems are created from. A process runs many matches side by side, so everything here is
// either the match's own or constant.
struct MatchBuild {
  RudaraContexts& Contexts;
  std::shared_ptr<const GameplayConfig> Config;
  std::shared_ptr<GameplayRemoteConfig> RemoteConfig;
  std::shared_ptr<ReceiveStrategyWrapper> ReceiveStrategy;  // looks ahead with a small match of its own
  std::shared_ptr<EntityCopyHandler> EntityCopy;
  bool ForfeitAllowed = false;
  bool StrokesAreComputed = false;       // true in replays and scripts: their inputs contain the strokes
  bool SignatureMovesMayChange = false;  // cheats may give players other moves during the match

  // Everything else, by type: the match server or client, the match's data, screens, sounds.
  core::Services Services;
};

}  // namespace match
