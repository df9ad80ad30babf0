#include "backend/friends.h"
#include "backend/platform/player_route.h"
#include "foundation/security/crypto.h"

namespace backend {

using foundation::TarrowCodes;

namespace {

constexpr const char* kInviteTokens = "inviteTokens";  // hashes of the tokens

// Calls the game's own route. Its conflicts become status 412 (Precondition Failed).
json::Value AskFriends(const PlayerRequest& request, const std::string& route, json::Value parameters) {
  try {
    request.Ask("metagame.friendsHandler." + route, request.Asker(), std::move(parameters));
  } catch (const Refusal& refusal) {
    if (refusal.code == TarrowCodes::Conflict || refusal.code == TarrowCodes::ConflictFriendRequest)
      throw HttpRefusal(412, refusal.what());
    if (refusal.code != TarrowCodes::NotModified) throw;  // the request exists already
  }
  return "";
}

// Returns the player whom the request is about.
std::string SubjectOf(const PlayerRequest& request) {
  const std::string id = BodyOf(request.http).At("destinationAccountId").Text();
  if (id == request.Asker().id) throw HttpRefusal(412, "that's you");
  return id;
}

json::Value ListOf(const json::Value& id) { return json::Object({{"friendsPublicIds", json::Array({id})}}); }

json::Value RelationshipsOf(const PlayerRequest& request) {
  Player& player = request.Asker();
  const auto list = [&](const std::vector<std::string>& ids, const PlayerTimes* times) {
    json::Value rows = json::Array();
    for (const std::string& id : ExistingPlayers(request.services.players, ids)) {
      json::Value row = json::Object({{"accountId", id}});
      if (const int64_t since = times ? times->Of(id) : 0) row.Set("since", Clock::ToText(since));
      rows.Add(row);
    }
    return rows;
  };
  const PlayerTimes friendships = FriendshipsOf(player), blocks = BlocksOf(player);
  std::vector<std::string> blocked;
  for (const auto& [id, since] : blocks.All()) blocked.push_back(id);
  return json::Object({{"friends", list(FriendsOf(player).All(), &friendships)},
                       {"incomingInvites", list(FriendRequestsOf(player).All(), nullptr)},
                       {"outgoingInvites", list(FriendInvitesOf(player).All(), nullptr)},
                       {"blocks", list(blocked, &blocks)},
                       {"nextCursor", ""}});
}

json::Value AcceptInvite(const PlayerRequest& request, const std::string& otherId) {
  Player& player = request.Asker();
  const bool isFirstTime = FriendshipsOf(player).Of(otherId) == 0;
  if (!FriendRequestsOf(player).Has(otherId)) throw HttpRefusal(404, "nobody has asked");
  AskFriends(request, "acceptFriendRequests", ListOf(otherId));
  if (!FriendsOf(player).Has(otherId)) throw HttpRefusal(404, "the friend is gone");
  return json::Object({{"firstTime", isFirstTime}});
}

json::Value HashOfToken(const std::string& token) { return foundation::ToHex(foundation::Sha256(token)); }

json::Value TokensWithout(const Player& player, const json::Value& hash, size_t most) {
  json::Value rest = json::Array();
  const json::Value all = player.data[kInviteTokens].IsArray() ? player.data[kInviteTokens] : json::Array();
  for (size_t i = all.Size() - std::min(all.Size(), most); i < all.Size(); ++i)
    if (!(all[i] == hash)) rest.Add(all[i]);
  return rest;
}

// The token begins with the player's id, by which ClaimInvite finds the inviter.
json::Value OfferInvite(const PlayerRequest& request) {
  constexpr size_t most = 50;  // only the latest tokens stay valid
  Player& player = request.Asker();
  const std::string token = player.id + "." + foundation::RandomHex(16);
  json::Value tokens = TokensWithout(player, {}, most - 1);
  tokens.Add(HashOfToken(token));
  player.data.Set(kInviteTokens, tokens);
  return json::Object({{"token", token}});
}

json::Value ClaimInvite(const PlayerRequest& request) {
  Player& player = request.Asker();
  const std::string token = BodyOf(request.http).At("token").Text();
  const json::Value hash = HashOfToken(token);
  Player* const inviter = FindPerson(request.services.players, token.substr(0, token.find('.')));
  if (!inviter) throw HttpRefusal(404, "no such invite");
  const json::Value tokens = TokensWithout(*inviter, hash, SIZE_MAX);
  if (tokens.Size() == inviter->data[kInviteTokens].Size()) throw HttpRefusal(404, "no such invite");
  if (inviter == &player) throw HttpRefusal(412, "that's you");
  inviter->data.Set(kInviteTokens, tokens);
  const bool isFirstTime = FriendshipsOf(player).Of(inviter->id) == 0;
  FriendRequestsOf(player).Add(inviter->id);  // the token proves that the inviter has asked
  AskFriends(request, "createFriendRequestFromRequester", json::Object({{"requesterPublicId", inviter->id}}));
  return json::Object({{"firstTime", isFirstTime}});
}

json::Value BlockOther(const PlayerRequest& request, const std::string& otherId) {
  Player &player = request.Asker(), &other = request.Named(otherId);
  AskFriends(request, "removeFriend", json::Object({{"friendPublicId", otherId}}));
  for (const auto& [one, another] : {std::pair(&player, &other), std::pair(&other, &player)}) {
    FriendRequestsOf(*one).Remove(another->id);
    FriendInvitesOf(*one).Remove(another->id);
  }
  BlocksOf(player).Set(otherId, request.services.clock.Now());
  return "";
}

}  // namespace

// The platform's friends are the game's. Routes without a result answer with an empty text for clients.
void AddFriendService(httplib::Server& server, const SharedPlatform& platform) {
  const std::string root = "/api/v1";
  const auto post = [&](const char* path, std::function<json::Value(const PlayerRequest&)> serve) {
    server.Post(root + path, PlayerRoute(platform, std::move(serve)));
  };
  server.Get(root + "/relationships", PlayerRoute(platform, RelationshipsOf));
  post("/invites/token", OfferInvite);
  post("/invites/token/claim", ClaimInvite);
  post("/invites/create", [](const PlayerRequest& request) {
    return AskFriends(request, "createFriendRequest", json::Object({{"friendPublicID", SubjectOf(request)}}));
  });
  post("/invites/accept",
       [](const PlayerRequest& request) { return AcceptInvite(request, SubjectOf(request)); });
  post("/invites/reject", [](const PlayerRequest& request) {
    return AskFriends(request, "refuseFriendRequests", ListOf(SubjectOf(request)));
  });
  post("/invites/cancel", [](const PlayerRequest& request) -> json::Value {
    Player &player = request.Asker(), &other = request.Named(SubjectOf(request));
    FriendRequestsOf(other).Remove(player.id);
    FriendInvitesOf(player).Remove(other.id);
    return "";
  });
  post("/friends/destroy", [](const PlayerRequest& request) {
    return AskFriends(request, "removeFriend", json::Object({{"friendPublicId", SubjectOf(request)}}));
  });
  post("/blocks/create",
       [](const PlayerRequest& request) { return BlockOther(request, SubjectOf(request)); });
  post("/blocks/destroy", [](const PlayerRequest& request) -> json::Value {
    BlocksOf(request.Asker()).Remove(SubjectOf(request));
    return "";
  });
}

}  // namespace backend
