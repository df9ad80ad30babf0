#pragma once

#include "match/assembly/loops/server_game_loop.h"

namespace match {

class IMinigameServer;
struct GameplayRemoteConfig;
struct MinigameCreateMatchArg;
struct ServerMatchContent;

// Creates the server's side of a bullseye game. It runs once it is started. `server` must outlive it.
std::shared_ptr<ServerGameLoop> CreateBullseyeServerMatch(const ServerMatchContent& content,
                                                          const GameplayRemoteConfig& remoteConfig,
                                                          const MinigameCreateMatchArg& arg,
                                                          IMinigameServer& server);

}  // namespace match
