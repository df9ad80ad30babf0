#pragma once

#include "engine/core/services.h"

namespace match {

class EntityCopyHandler;
class GameplayRemoteConfig;
class RudaraContexts;
struct GameplayConfig;
struct ReceiveStrategyWrapper;

// What one match's systems are made from. Everything is the match's own or shared and constant: a process
// runs many matches side by side.
struct MatchBuild {
  RudaraContexts& Contexts;
  std::shared_ptr<const GameplayConfig> Config;
  std::shared_ptr<GameplayRemoteConfig> RemoteConfig;
  std::shared_ptr<ReceiveStrategyWrapper> ReceiveStrategy;  // looks ahead with a small match of its own
  std::shared_ptr<EntityCopyHandler> EntityCopy;
  bool ForfeitAllowed = false;
  bool StrokesAreComputed = false;  // a replay's approved inputs hold what the strokes had become
  bool SignatureMovesMayChange = false;  // by cheats: players may get other moves than they begin with

  // The rest by type: the match server or client, the match's data, screens, sounds.
  core::Services Services;
};

}  // namespace match
