#pragma once

#include "match/assembly/loops/server_game_loop.h"

namespace match {

class IMinigameServer;
struct GameplayRemoteConfig;
struct MinigameCreateMatchArg;
struct ServerMatchContent;

// The server's side of a bullseye game. It rests until it is started, and refers to its server.
std::shared_ptr<ServerGameLoop> CreateBullseyeServerMatch(const ServerMatchContent& content,
                                                          const GameplayRemoteConfig& remoteConfig,
                                                          const MinigameCreateMatchArg& arg,
                                                          IMinigameServer& server);

}  // namespace match
