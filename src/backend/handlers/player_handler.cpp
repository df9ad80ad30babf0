#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/wallet.h"
#include "engine/core/utf8.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/metagame_player_config.h"

namespace backend {

static bool IsValidName(const std::string& name) {
  constexpr size_t shortest = 3, longest = 10;
  const size_t length = core::utf8::Length(name);
  return length >= shortest && length <= longest &&
         std::ranges::none_of(name, [](uint8_t c) { return c < ' ' || c == 0x7F; });
}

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

  routes.Add("metagame.playerHandler.getPlayer", [&services](const Request& request) {
    Player& player = request.Asker();
    Inventory(player, services).Save();  // with the decks that are open now
    const Wallet wallet(player);
    json::Value answer = json::Object({{"publicId", player.id}});
    for (const char* key : {"accounts",
                            "changeNameCount",
                            "chests",
                            "createdAt",
                            "inventory",
                            "maxWinStreak",
                            "mu",
                            "name",
                            "numberOfLosses",
                            "numberOfWins",
                            "payer",
                            "providerUserPicURL",
                            "reengagement",
                            "remainingAdVideosByPlacement",
                            "sigma",
                            "signatureMoves",
                            "singularMilestonesCrossed",
                            "slowdownFactorSlope",
                            "tags",
                            "totalEarned",
                            "tutorials",
                            "vipTier",
                            "winStreak"})
      if (player.data.Contains(key)) answer.Set(key, player.data[key]);
    for (const char* currency : {"trophies", "maxTrophies", "softCurrency", "hardCurrency"})
      answer.Set(currency, wallet.Balance(currency));
    return json::Object({{"player", answer}, {"match", json::Object()}});
  });

  routes.Add("metagame.playerHandler.changeName", [&services](const Request& request) {
    Player& player = request.Asker();
    const std::string name = request.parameters.At("name").Text();
    if (!IsValidName(name)) return json::Object({{"isvalid", false}});
    const metagame::NameChangeConfig& change = services.documents.Configs().PacksConfig->NameChange;
    const int64_t count = player.data.At("changeNameCount").Int();
    if (count >= change.FreeNameChangeCount) Wallet(player).Pay("hardCurrency", change.NameChangeCost);
    player.data.Set("name", name);
    player.data.Set("changeNameCount", count + 1);
    return json::Object({{"isvalid", true}});
  });

  // The file stays for the support's questions, but nobody gets in any more.
  routes.Add("metagame.accountsHandler.deleteAccountRequest", [&services](const Request& request) {
    Player& player = request.Asker();
    player.data.Set("deletedAt", services.clock.NowInMilliseconds());
    player.data.Set("tokenHash", "");
    return json::Object();
  });

  routes.Add("metagame.playerHandler.checkVersion", [](const Request&) {
    return json::Object({{"updateAvailable", false}});
  });
}

}  // namespace backend
