#include <ranges>

#include "backend/clubs/clubs.h"
#include "backend/friends.h"
#include "backend/handlers/handlers.h"
#include "backend/matches/matchmaker.h"
#include "backend/wallet.h"

namespace backend {

using foundation::TarrowCodes;

namespace {

constexpr size_t kPageSize = 50, kMaxShown = 100;
constexpr size_t kMaxInvites = 100, kMaxRequests = 1000;  // sent and received; the latest stay

json::Value DescribeFriend(const Player& player) {
  return json::Object({{"publicId", player.id},
                       {"providerUserId", json::ToText(player.data["accounts"]["facebook"])},
                       {"name", json::ToText(player.data["name"])},
                       {"profilePicture", json::ToText(player.data["providerUserPicURL"])},
                       {"trophies", Wallet::BalanceOf(player, "trophies")}});
}

std::optional<Player> SummaryForFriends(Services& services, const std::string& id) {
  std::optional<Player> summary = services.players.Summary(id);
  // A summary without this key was saved by a former release, so the whole document is needed. Setting the
  // key saves a new summary: otherwise each look at a list would read the document again.
  if (summary && !summary->data.Contains(kMutedUntil))
    if (Player* const all = FindPerson(services.players, id)) {
      if (FriendMatchesMutedUntil(*all) <= services.clock.Now()) MuteFriendMatches(*all, 0);
      summary = *all;
    }
  return summary;
}

void Befriend(Services& services, Player& player, const std::vector<Player*>& others) {
  const auto add = [&](Player& one, const Player& another) {
    FriendRequestsOf(one).Remove(another.id);
    FriendInvitesOf(one).Remove(another.id);
    if (!FriendsOf(one).Add(another.id)) return false;
    FriendshipsOf(one).Set(another.id, services.clock.Now());
    return true;
  };
  bool hasNewFriends = false;
  for (Player* const other : others) {
    if (add(player, *other)) hasNewFriends = true;
    if (add(*other, player)) PushFriendsChanged(services, other->id);
  }
  // Only once for all, as the player's game then loads the whole list.
  if (hasNewFriends) PushFriendsChanged(services, player.id);
}

// Removes all but the latest requests from both players' lists. Only a few at a time, as each changes another
// player's document.
void KeepLatest(Services& services, Player& player, size_t most, PlayerList (&listOf)(Player&),
                PlayerList (&othersListOf)(Player&)) {
  constexpr size_t mostAtOnce = 5;
  const std::vector<std::string> ids = listOf(player).All();
  const size_t surplus = ids.size() - std::min(ids.size(), most);
  for (const std::string& id : ids | std::views::take(std::min(surplus, mostAtOnce))) {
    listOf(player).Remove(id);
    if (Player* other = services.players.Find(id)) othersListOf(*other).Remove(player.id);
  }
}

void Ask(Services& services, Player& asker, Player& asked) {
  if (!FriendRequestsOf(asked).Add(asker.id))
    throw Refusal(TarrowCodes::NotModified, "you have asked already");
  FriendInvitesOf(asker).Add(asked.id);
  KeepLatest(services, asker, kMaxInvites, FriendInvitesOf, FriendRequestsOf);
  KeepLatest(services, asked, kMaxRequests, FriendRequestsOf, FriendInvitesOf);
  services.push(asked.id, "metagame.friendsHandler.friendRequestReceived",
                json::Object({{"payload", DescribeFriend(asker)}}));
}

// Returns a player to make friends with, or throws a Refusal. Null for the population, which never answers.
Player* FindStranger(Services& services, Player& player, const std::string& id) {
  Player* other = FindPerson(services.players, id);
  if (other == &player || (!other && !Population::FindInhabitant(id)))
    throw Refusal(TarrowCodes::NotFound, "there is no such player");
  if (FriendsOf(player).Has(id)) throw Refusal(TarrowCodes::Conflict, "you are friends already");
  if (other && IsBlocked(player, *other)) throw Refusal(TarrowCodes::Conflict, "one has blocked the other");
  return other;
}

// Anybody can send any Facebook id, so players only become friends once each has sent the other's.
void BefriendFacebookFriends(Services& services, Player& player,
                             const std::vector<std::string>& providerIds) {
  const std::string own = json::ToText(player.data["accounts"]["facebook"]);
  if (own.empty()) return;
  PlayerList(player, "facebookFriends").Add(providerIds);
  std::vector<Player*> others = services.players.FindLinked("facebook", providerIds);
  std::erase_if(others, [&](Player* other) {
    return other == &player || IsBlocked(player, *other) || !PlayerList(*other, "facebookFriends").Has(own);
  });
  Befriend(services, player, others);
}

}  // namespace

void AddFriendHandler(Routes& routes, Services& services, Matchmaker& matchmaker) {
  routes.Add("metagame.friendsHandler.loadFriendListWithProvider", [&](const Request& request) {
    Player& player = request.Asker();
    if (request.parameters.Contains("providerUserIds"))
      BefriendFacebookFriends(services, player, request.parameters.Texts("providerUserIds"));
    const int32_t offset = request.parameters.Contains("offset") ? request.parameters.Int("offset") : 0;
    json::Value page = json::Array();
    for (const std::string& id :
         ExistingPlayers(services.players, FriendsOf(player).All()) | std::views::drop(std::max(offset, 0))) {
      const std::optional<Player> one = SummaryForFriends(services, id);
      if (!one) continue;
      json::Value row = DescribeFriend(*one);
      row.Set("clubId", ClubIdOf(*one));
      row.Set("status", matchmaker.StatusOf(id));
      row.Set("mute", FriendMatchesMutedUntil(*one) > services.clock.Now());
      page.Add(row);
      if (page.Size() == kPageSize) break;
    }
    return json::Object({{"friends", page}});
  });

  routes.Add("metagame.friendsHandler.createFriendRequest", [&](const Request& request) {
    Player& player = request.Asker();
    Player* other = FindStranger(services, player, request.parameters.Text("friendPublicID"));
    if (other && FriendRequestsOf(player).Has(other->id))
      throw Refusal(TarrowCodes::ConflictFriendRequest, "this player has asked you");
    if (other) Ask(services, player, *other);
    return json::Object();
  });

  // The player has followed somebody's link. That proves nothing, so the link's owner gets a request, unless
  // they have sent one themselves.
  routes.Add("metagame.friendsHandler.createFriendRequestFromRequester", [&](const Request& request) {
    Player& player = request.Asker();
    Player* other = FindStranger(services, player, request.parameters.Text("requesterPublicId"));
    if (other && FriendRequestsOf(player).Has(other->id))
      Befriend(services, player, {other});
    else if (other)
      Ask(services, player, *other);
    return json::Object();
  });

  routes.Add("metagame.friendsHandler.listFriendRequests", [&](const Request& request) {
    json::Value requests = json::Array();
    const auto askers = ExistingPlayers(services.players, FriendRequestsOf(request.Asker()).All());
    for (const std::string& id :
         askers | std::views::drop(askers.size() - std::min(askers.size(), kMaxShown)))
      if (const auto asker = SummaryForFriends(services, id)) requests.Add(DescribeFriend(*asker));
    return json::Object({{"requests", requests}});
  });

  // Skips requests that were withdrawn, or answered on another device. Answers only as many as games list, as
  // each answer changes another player's document; the rest stay open, and are listed next time.
  const auto answer = [&](const char* route, auto act) {
    routes.Add(route, [&services, act](const Request& request) {
      Player& player = request.Asker();
      std::vector<Player*> askers;
      for (const std::string& id :
           request.parameters.Texts("friendsPublicIds") | std::views::take(kMaxShown)) {
        if (!FriendRequestsOf(player).Remove(id)) continue;
        if (Player* asker = FindPerson(services.players, id)) askers.push_back(asker);
      }
      act(services, player, askers);
      return json::Object();
    });
  };
  answer("metagame.friendsHandler.acceptFriendRequests", Befriend);
  answer("metagame.friendsHandler.refuseFriendRequests",
         [](Services& services, const Player& player, const std::vector<Player*>& askers) {
           for (Player* const asker : askers) {
             FriendInvitesOf(*asker).Remove(player.id);
             services.push(asker->id, "metagame.friendsHandler.friendRequestRefused",
                           json::Object({{"code", TarrowCodes::OK}, {"friendPublicId", player.id}}));
           }
         });

  routes.Add("metagame.friendsHandler.removeFriend", [&](const Request& request) {
    Player& player = request.Asker();
    const std::string id = request.parameters.Text("friendPublicId");
    if (!FriendsOf(player).Remove(id)) return json::Object();
    PushFriendsChanged(services, player.id);
    Player* const other = services.players.Find(id);
    if (!other) return json::Object();
    // The other's game goes on sending the player's Facebook id, which would make the two friends again.
    PlayerList(player, "facebookFriends").Remove(json::ToText(other->data["accounts"]["facebook"]));
    if (const json::Value ended = EndChallenges(player, *other); !ended.IsNull()) {
      PushChallengeEnd(services, ended, id, player.id);
      PushChallengeEnd(services, ended, player.id, id);
    }
    if (FriendsOf(*other).Remove(player.id)) PushFriendsChanged(services, id);
    return json::Object();
  });
}

}  // namespace backend
