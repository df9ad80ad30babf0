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
    json::Value answer = json::Object({{"publicId", player.id}});
    for (const char* key : {"name", "createdAt", "inventory", "tutorials", "signatureMoves", "chests"})
      answer.Set(key, player.data[key]);
    for (const char* currency : {"trophies", "maxTrophies", "softCurrency", "hardCurrency"})
      answer.Set(currency, wallet.Balance(currency));
    return json::Object({{"player", answer}, {"match", json::Object()}});
  });

  routes.Add("metagame.playerHandler.checkVersion", [](const Request&) {
    return json::Object({{"updateAvailable", false}});
  });
}

}  // namespace backend
