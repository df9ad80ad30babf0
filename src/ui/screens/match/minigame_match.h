#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "ui/framework/client_services.h"

namespace ui {

class MatchExits;

// What the back end has to do with matches of minigames, which run on the player's own device. It calls them by their
// types: "pop_a_barrel".

// Returns the match's data. The back end takes its tickets at once, so the caches do, too.
core::Task<json::Value> OpenMinigameMatch(Services services, std::string type, bool isContinue = false,
                                          int32_t extraRounds = 0);
void TrackMinigameMatch(const Services& services, const json::Value& report);
// None: nobody knows what became of it. Then there is nothing left to do but to leave.
core::Task<std::optional<metagame::MinigameFinishedMatch>> FinishMinigameMatch(Services services,
                                                                               std::string type,
                                                                               json::Value report);
void LeaveUnfinishedMinigameMatch(const Services& services, std::string_view type, MatchExits& exits);

// The one that he has left, and how it has ended, if it has. None: it is gone, or can't be had now, and he was told.
struct LeftMinigameMatch {
  json::Value Data;
  std::optional<metagame::MinigameFinishedMatch> Finished;
};
core::Task<std::optional<LeftMinigameMatch>> FindLeftMinigameMatch(Services services, std::string type);

}  // namespace ui
