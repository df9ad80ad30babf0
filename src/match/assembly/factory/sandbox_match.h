#pragma once

#include "match/assembly/factory/server_match.h"
#include "match/model/contexts.h"

namespace match {

struct Replay;

// For a match to stage situations in: nobody plays it and no rally begins by itself. What happens is what the
// script's inputs say, which may change while it runs.
//
//   const auto script = std::make_shared<Replay>();
//   const auto match = core::Make<LocalMatch>(content, SandboxMatchSettings(data, script, terrain), nullptr);
//   StateOverrider overrider(match->Server()->Contexts(), script);
ServerMatch::Settings SandboxMatchSettings(MatchData match, std::shared_ptr<Replay> script,
                                           TerrainType terrain);

// Puts such a match back to where it was when this was made, as often as somebody wants to see it again.
class StateOverrider {
 public:
  StateOverrider(RudaraContexts& match, std::shared_ptr<Replay> script);
  void ClearState();      // to tick 0, and the script is empty then
  void ForceBroadcast();  // to those who watch: nothing that happened in the match explains it to them

 private:
  RudaraContexts& _match;
  const std::shared_ptr<Replay> _script;
  Contexts _saved;
};

}  // namespace match
