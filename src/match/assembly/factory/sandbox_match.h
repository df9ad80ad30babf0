#pragma once

#include "match/assembly/factory/server_match.h"
#include "match/model/contexts.h"

namespace match {

struct Replay;

// Settings of a match in which situations are staged: nobody plays it, and no rally begins by itself.
// Everything follows from the script's inputs, which may change while the match runs.
//
//   const auto script = std::make_shared<Replay>();
//   const auto match = core::Make<LocalMatch>(content, SandboxMatchSettings(data, script, terrain), nullptr);
//   StateOverrider overrider(match->Server()->Contexts(), script);
ServerMatch::Settings SandboxMatchSettings(MatchData match, std::shared_ptr<Replay> script,
                                           TerrainType terrain);

// Resets a sandbox match to its state when this object was created, as often as needed.
class StateOverrider {
 public:
  StateOverrider(RudaraContexts& match, std::shared_ptr<Replay> script);
  void ClearState();      // also sets the clock to tick 0, and empties the script
  void ForceBroadcast();  // sends spectators the whole state; call it after staging a situation

 private:
  RudaraContexts& _match;
  const std::shared_ptr<Replay> _script;
  Contexts _saved;
};

}  // namespace match
