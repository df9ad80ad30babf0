/*
 * Plays a replay at once if the player object is alive, and otherwise holds the request until
 * PlayPendingReplay is called.
 */
#include "metagame/requests/replay_request_handler.h"

namespace metagame {

void ReplayRequestHandler::RequestReplay(const std::string& replayUrl, const std::string& replayOwnerId,
                                         Fail fail, PostReplayScreen postReplayScreen) {
  if (const auto player = _replayPlayer.lock()) {
    player->PlayReplay(replayUrl, replayOwnerId, std::move(fail), postReplayScreen);
  } else {
    // Just one request waits, and a newer one replaces it.
    _pendingReplayUrl = replayUrl;
    _pendingReplayOwnerID = replayOwnerId;
  }
}

void ReplayRequestHandler::PlayPendingReplay(Fail fail) {
  const auto player = _replayPlayer.lock();
  if (!player || !HasPendingReplay()) return;
  // Emptied before the call, so that a request made during PlayReplay isn't erased afterwards.
  const std::string url = std::exchange(_pendingReplayUrl, {});
  player->PlayReplay(url, std::exchange(_pendingReplayOwnerID, {}), std::move(fail),
                     PostReplayScreen::MainMenu);
}

}  // namespace metagame
