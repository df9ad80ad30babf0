/*
 * Asks the back end to clear the friend matches of the local player's public ID, and turns a
 * failure into a log entry.
 */
#include "metagame/social/metagame_white_label_client.h"

#include "engine/core/log.h"
#include "net/metagame/failure.h"
#include "net/metagame/request_options.h"

namespace metagame {

core::Task<> MetagameWhiteLabelClient::ClearFriendMatches() {
  const core::Task<json::Value> clearing =
      _queue->RequestAsync("metagame.whiteLabelCheatsHandler.clearFriendsPlayerMatchRedis",
                           json::Object({{"playerPublicID", _player->PublicId()}}), net::kMayFail);
  // Ended() waits without throwing, so a failure reaches the check below instead of the caller.
  co_await clearing.Ended();
  if (!clearing.HasFailed()) co_return;
  const net::MetagameClientErrorResponse error = net::ErrorOf(clearing.Error());
  logging::Error("Failed to clear friend matches: {message} (code {code})", {error.Msg, error.Code});
}

}  // namespace metagame
