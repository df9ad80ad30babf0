#include "metagame/clubs/metagame_club_client.h"

namespace metagame {

core::Task<std::string> MetagameClubClient::AuthorizeInChat() {
  return net::ReadAnswer(_metagameClientQueue->RequestOffQueueAsync("metagame.clubHandler.authorizeInChat"),
                         [](const json::Value& payload) { return payload.At("password").Text(); });
}

}  // namespace metagame
