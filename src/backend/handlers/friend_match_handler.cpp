#include "backend/friends.h"
#include "backend/handlers/handlers.h"
#include "backend/matches/matchmaker.h"
#include "configuration/remote_configuration.h"
#include "foundation/security/unique_id.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;

namespace {

constexpr const char* kRequested = "metagame.matchmakingHandler.friendMatchRequest";

json::Value DescribeSide(const Player& player) {
  json::Value member = json::Object({{"publicId", player.id}});
  for (const char* key : {"providerUserId", "name", "providerUserPicURL"})
    member.Set(key, json::ToText(player.data[key]));
  return json::Array({member});
}

json::Value TakeById(Player& player, const std::string& matchId) {
  return TakeChallenges(player, [&](const json::Value& challenge) {
    return challenge["friendMatchId"] == json::Value(matchId);
  });
}

void Add(Player& player, const json::Value& challenge) {
  json::Value all = player.data[kChallenges];
  all.Add(challenge);
  player.data.Set(kChallenges, all);
}

// Returns the friend whom the player challenges. Throws a Refusal if they are no friends, or if the friend
// doesn't want to be challenged.
Player& RequireOpponent(Services& services, Player& player, const std::string& friendId) {
  Player* const opponent = FindPerson(services.players, friendId);
  if (!opponent || !FriendsOf(player).Has(opponent->id))
    throw Refusal(TarrowCodes::NotFound, "there is no such friend");
  if (FriendMatchesMutedUntil(*opponent) > services.clock.Now())
    throw Refusal(TarrowCodes::Forbidden, "your friend doesn't want to be challenged now");
  return *opponent;
}

// Returns a new challenge by the rules that the player wishes. Throws a Refusal if there is no such tour or level.
json::Value MakeChallenge(const Services& services, const Player& player, const Player& opponent,
                          const Parameters& wish) {
  const std::string tourId = wish.Text("tourId");
  const metagame::MetagameTourConfigs& tours = *services.documents.Configs().TourConfig;
  const bool isRegular = tours.TourExists(tourId) && !tours.GetTourById(tourId).IsPractice;
  const auto& extra = services.documents.Settings().FriendlyMatchConfiguration.ExtraTours;
  if (!isRegular && !std::ranges::count(extra, tourId, &configuration::FriendlyMatchTourConfig::TourId))
    throw Refusal(TarrowCodes::BadRequest, "there is no tour " + tourId);
  // One more than the highest level means no cap.
  const int32_t levelCap = wish.Int("levelCap");
  if (levelCap < 1 || levelCap > services.documents.Configs().ItemsConfig->GetMaximumLevelAnItemMayHave() + 1)
    throw Refusal(TarrowCodes::BadRequest, "no card has such a level");
  return json::Object({{"friendMatchId", foundation::UniqueId::Generate().ToString()},
                       {"levelCap", levelCap},
                       {"tourId", tourId},
                       {"allowAllStrings", wish.Bool("allowAllStrings")},
                       {"joined", json::Array({player.id})},
                       {"teamA", DescribeSide(player)},
                       {"teamB", DescribeSide(opponent)}});
}

}  // namespace

// Challenges between friends. Both players' documents have them until one withdraws or both have joined.
void AddFriendMatchHandler(Routes& routes, Services& services, Matchmaker& matchmaker) {
  routes.Add("metagame.friendsHandler.createFriendMatch", [&](const Request& request) {
    Player& player = request.Asker();
    Player& opponent = RequireOpponent(services, player, request.parameters.Text("friendPublicId"));
    const json::Value challenge = MakeChallenge(services, player, opponent, request.parameters);
    // A new challenge replaces any other between the two.
    const json::Value ended = EndChallenges(player, opponent);
    Add(player, challenge);
    Add(opponent, challenge);
    request.session.friendMatch = challenge["friendMatchId"].Text();
    services.push(opponent.id, kRequested, json::Object({{"payload", challenge}}));
    // Sent after the new challenge: an opponent with an open challenge of their own should answer the new
    // one, not read that theirs was withdrawn.
    if (!ended.IsNull()) {
      PushChallengeEnd(services, ended, opponent.id, player.id);
      PushChallengeEnd(services, ended, player.id, opponent.id);
    }
    return challenge;
  });

  routes.Add("metagame.friendsHandler.friendMatchJoin", [&](const Request& request) {
    Player& player = request.Asker();
    const std::string matchId = request.parameters.Text("matchId");
    json::Value challenge = TakeById(player, matchId);
    Player* opponent =
        challenge.IsNull() ? nullptr : FindPerson(services.players, OpponentIn(challenge, player.id));
    if (!opponent) throw Refusal(TarrowCodes::NotFound, "your friend has withdrawn the challenge");
    TakeById(*opponent, matchId);
    if (matchmaker.MustWait(player.id)) throw Refusal(TarrowCodes::Forbidden, "your last match still runs");

    // The opponent may have more than one device.
    const std::vector<const Session*> theirs = services.sessionsOf(opponent->id);
    const auto waiting = std::ranges::find(theirs, matchId, &Session::friendMatch);
    if (waiting != theirs.end() && !matchmaker.MustWait(opponent->id) &&
        matchmaker.StatusOf(opponent->id) == std::string_view("online")) {
      const json::Value& region = request.parameters["region"];
      matchmaker.Play(
          {challenge.At("tourId").Text(), region.IsText() ? region.Text() : "",
           static_cast<int32_t>(challenge.At("levelCap").Int()), challenge.At("allowAllStrings").Bool()},
          **waiting, request.session);
      return json::Object();
    }
    request.session.friendMatch = matchId;
    challenge.Set("joined", json::Array({player.id}));
    Add(player, challenge);
    Add(*opponent, challenge);
    // The opponent has left the game or is busy, and may join later.
    services.push(opponent->id, kRequested, json::Object({{"payload", challenge}}));
    return json::Object();
  });

  // Clients withdraw any challenge that they still remember, even one played long ago. A client that has just
  // started sends "unlessAwaited", to keep a challenge for which the player waits on another device. Each
  // device has its own token, so another connection with the same token is a broken one of this device.
  routes.Add("metagame.friendsHandler.cancelFriendMatch", [&](const Request& request) {
    Player& player = request.Asker();
    const std::string matchId = request.parameters.Text("matchId");
    const auto waitsForIt = [&](const Session* other) {
      return other->accessToken != request.session.accessToken && other->friendMatch == matchId;
    };
    if (request.parameters["unlessAwaited"] == json::Value(true) &&
        std::ranges::any_of(services.sessionsOf(player.id), waitsForIt))
      return json::Object();
    const json::Value challenge = TakeById(player, matchId);
    if (challenge.IsNull() && services.matches.Plays(player.id))
      throw Refusal(TarrowCodes::BadRequest, "your match has begun");
    Player* opponent = challenge.IsNull() ? nullptr : services.players.Find(OpponentIn(challenge, player.id));
    if (!opponent) return json::Object();
    TakeById(*opponent, matchId);
    PushChallengeEnd(services, challenge, opponent->id, player.id);
    return json::Object();
  });

  // At fairs, devices are handed on during a match, which must not keep the next player from playing.
  routes.Add("metagame.whiteLabelCheatsHandler.clearFriendsPlayerMatchRedis", [&](const Request& request) {
    const std::string& player = request.Asker().id;
    if (services.matches.Of(player).Contains("rejoinFriendMatchConfig")) services.matches.Leave(player);
    return json::Object();
  });

  // Mutes challenges for one day. Friends see that in their lists.
  routes.Add("metagame.friendsHandler.muteFriendlyMatches", [&](const Request& request) {
    constexpr int64_t day = 86'400;
    Player& player = request.Asker();
    const int64_t now = services.clock.Now();
    const bool wasMuted = FriendMatchesMutedUntil(player) > now;
    MuteFriendMatches(player, now + day);
    if (!wasMuted)
      for (const std::string& id : FriendsOf(player).All()) PushFriendsChanged(services, id);
    return json::Object();
  });
}

}  // namespace backend
