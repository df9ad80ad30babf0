#pragma once

#include "match/assembly/data/match_data.h"
#include "match/assembly/factory/client_systems.h"
#include "match/assembly/loops/game_loop.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/match_build.h"

namespace match {

class GameplayClient;
class LocalMatch;
struct LocalMatchContent;

// The player's side of a local match: a world that predicts the server's, and its loop, which the server's
// start message starts.
class LocalMatchClient final : public core::Object {
 public:
  // `services`: the player's swipes, the court's picture and whatever shows the match. `show` runs once the
  // players and the ball are there and before any system is made, to add what they look like.
  LocalMatchClient(const LocalMatchContent& content, const LocalMatch& local, MatchData match,
                   core::Services services, const std::function<void(MatchBuild&)>& show = nullptr);

  const MatchData& Match() const { return _match; }
  MatchBuild& Build() { return *_build; }
  RudaraContexts& Contexts() const { return *_contexts; }
  GameLoop& Loop() const { return *_loop; }

 private:
  MatchData _match;
  std::shared_ptr<RudaraContexts> _contexts;
  std::unique_ptr<MatchBuild> _build;
  std::shared_ptr<GameLoop> _loop;
};

}  // namespace match
