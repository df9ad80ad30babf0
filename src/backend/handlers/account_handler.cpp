#include "backend/bans.h"
#include "backend/clubs/clubs.h"
#include "backend/friends.h"
#include "backend/handlers/handlers.h"
#include "backend/platform/provider_tokens.h"
#include "backend/wallet.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {

using foundation::TarrowCodes;

namespace {

struct Provider {
  const char *name, *key;  // in routes, and in players' "accounts"
  const char* lookUpKey = "providerUserId";
  bool hasSeveral = false;  // look-ups answer with a list
};
constexpr Provider kProviders[] = {{"Facebook", "facebook"},
                                   {"GooglePlay", "googleplay"},
                                   {"GameCenter", "gamecenter", "teamPlayerId", true},
                                   {"AppleID", "appleid"},
                                   {"GoogleSignIn", "googlesignin"}};

std::string ProvenUserId(const Services& services, const Request& request,
                         const char* key = "providerUserId") {
  if (!services.controls.AllowsStandInLogins())
    throw Refusal(TarrowCodes::Forbidden, "this server takes no logins of others");
  constexpr size_t longest = 200;  // the player's document stores the id
  const std::string userId = request.parameters.Text(key);
  if (userId.size() > longest) throw Refusal(TarrowCodes::BadRequest, "that is no player's id");
  if (!IsTokenOf(userId, request.parameters.Text("providerUserToken")))
    throw Refusal(TarrowCodes::Unauthorized, "the provider's token is of somebody else");
  return userId;
}

}  // namespace

// The document stays for support, but nobody can log in any more, and other players can't see it.
void DeleteAccount(Services& services, Player& player) {
  Clubs clubs(services);
  clubs.Leave(player);
  clubs.WithdrawApplications(player);
  const json::Value challenges = player.data[kChallenges];
  if (challenges.IsArray())
    for (const json::Value& challenge : challenges.Items())
      if (Player* const opponent = services.players.Find(OpponentIn(challenge, player.id))) {
        EndChallenges(player, *opponent);
        PushChallengeEnd(services, challenge, opponent->id, player.id);
      }
  player.data.Set("deletedAt", services.clock.NowInMilliseconds());
  player.data.Set("name", GeneratePlayerName());
  // The answers that are kept for repeated requests may contain names.
  for (const char* key :
       {"accounts", "providerUserPicURL", "friends", "friendRequests", "friendInvites", "friendsSince",
        "facebookFriends", "matchHistory", "lastAnswer", "formerAnswers", "answers"})
    player.data.Remove(key);
  services.players.ForgetTokens(player);
}

// Lets players find their account again on another device, through a login provider.
void AddAccountHandler(Routes& routes, Services& services) {
  for (const Provider& provider : kProviders) {
    const char* const key = provider.key;
    routes.Add(
        std::string("metagame.accountsHandler.getPlayerCredentialsWith") + provider.name,
        [&services, &provider](const Request& request) {
          Player* const player =
              services.players.FindLinked(provider.key, ProvenUserId(services, request, provider.lookUpKey));
          if (!player) throw Refusal(TarrowCodes::BadRequest, "no account is linked to this player");
          // A player who already has a game here would give it up for one that only shows the ban. A device
          // without a game does get the banned account: its login tells how long the ban lasts.
          if (request.player) RequireNotBanned(*player, services);
          const bool isHere = player == request.player;  // this device has a token already
          const json::Value account =
              json::Object({{"playerPublicId", player->id},
                            {"playerAccessToken",
                             isHere ? request.session.accessToken : services.players.OfferToken(*player)},
                            {"name", player->data["name"]},
                            {"trophies", Wallet(*player).Balance("trophies")}});
          return provider.hasSeveral ? json::Object({{"recoveryAccounts", json::Array({account})}}) : account;
        });

    routes.Add(
        std::string("metagame.accountsHandler.link") + provider.name + "Account",
        [&services, key](const Request& request) {
          Player& player = request.Asker();
          const std::string userId = ProvenUserId(services, request);
          const Player* const owner = services.players.FindLinked(key, userId);
          if (owner && owner != &player)
            throw Refusal(TarrowCodes::Conflict, "another account is linked to this player");
          json::Value accounts = player.data["accounts"];
          if (!accounts.IsObject()) accounts = json::Object();
          accounts.Set(key, userId);
          player.data.Set("accounts", accounts);

          Wallet wallet(player);
          if (request.parameters["requestPrize"] == json::Value(true) && !wallet.HasClaimed("accountLink")) {
            wallet.Claim("accountLink");
            metagame::PackReward prize;
            prize.Chests["gold"] = 1;
            wallet.Grant(services, prize, "accountLink");
          }
          return json::Object({{"pendingChests", player.data["chests"]["pendingChests"]}});
        });
  }

  routes.Add("metagame.accountsHandler.deleteAccountRequest", [&services](const Request& request) {
    DeleteAccount(services, request.Asker());
    return json::Object();
  });
}

}  // namespace backend
