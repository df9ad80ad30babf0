#include "metagame/clubs/metagame_club_client.h"

#include "foundation/network/tarrow_codes.h"

namespace metagame {

void MetagameClubClient::AuthorizeInChat(std::function<void(const std::string&)> success, Refused failure,
                                         Refused ban) {
  _metagameClientQueue->RequestOffQueue(
      "metagame.clubHandler.authorizeInChat", json::Object(),
      [success = std::move(success)](const json::Value& payload) { success(payload.At("password").Text()); },
      [failure = std::move(failure), ban = std::move(ban)](const net::MetagameClientErrorResponse& error) {
        if (error.Code == foundation::TarrowCodes::Forbidden)
          ban(error.Code, error.Payload());
        else
          failure(error.Code, error.Data);
      });
}

}  // namespace metagame
