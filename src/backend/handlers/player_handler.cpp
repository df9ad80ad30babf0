#include "backend/handlers/handlers.h"
#include "backend/wallet.h"

namespace backend {

// Accounts and their logins.
void AddPlayerHandler(Routes& routes, Services& services) {
  const auto welcome = [&] {
    return json::Object({{"time", services.clock.NowInMilliseconds()},
                         {"remoteConfigs", services.documents.Content("remote_config")},
                         {"serverStack", services.stack}});
  };

  routes.Add("metagame.playerHandler.create", [&services, welcome](const Request& request) {
    const auto [player, accessToken] = services.players.Create();
    request.session.playerId = player.id;
    request.session.accessToken = accessToken;
    json::Value answer = welcome();
    answer.Set("playerAccessToken", accessToken);
    answer.Set("playerPublicID", player.id);
    return answer;
  });

  routes.Add("metagame.playerHandler.authenticate", [welcome](const Request& request) {
    request.Asker();
    json::Value answer = welcome();
    answer.Set("newPlayerAccessToken", "");  // the old one stays
    return answer;
  });

  routes.Add("metagame.playerHandler.getPlayer", [](const Request& request) {
    Player& player = request.Asker();
    const Wallet wallet(player);
    return json::Object({{"player", json::Object({{"publicId", player.id},
                                                  {"name", player.data["name"]},
                                                  {"trophies", wallet.Balance("trophies")},
                                                  {"softCurrency", wallet.Balance("softCurrency")},
                                                  {"hardCurrency", wallet.Balance("hardCurrency")}})},
                         {"match", json::Object()}});
  });

  routes.Add("metagame.playerHandler.checkVersion", [](const Request&) {
    return json::Object({{"updateAvailable", false}});
  });
}

}  // namespace backend
