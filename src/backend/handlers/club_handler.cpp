#include "backend/chat.h"
#include "backend/handlers/handlers.h"

namespace backend {

// Players' clubs: "clubId" in the player's file.
void AddClubHandler(Routes& routes, Services& services) {
  routes.Add("metagame.clubHandler.authorizeInChat", [&](const Request& request) {
    const Player& player = request.Asker();
    const json::Value& club = player.data["clubId"];
    if (!club.IsText()) throw Refusal(foundation::TarrowCodes::NotFound, "you are in no club");
    if (!services.chat) throw Refusal(foundation::TarrowCodes::Maintenance, "there is no chat");
    return json::Object({{"password", services.chat->Authorize(player.id, club.Text())}});
  });
}

}  // namespace backend
