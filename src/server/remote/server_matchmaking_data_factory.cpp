#include "server/remote/server_matchmaking_data_factory.h"

#include "match/assembly/matchmaking/player_attributes.h"
#include "match/simulation/config/content_reader.h"
#include "protos/create_match.pb.h"

namespace server {

using match::PlayerGameplayProfile;

namespace {

constexpr int32_t kBeginnersMatches = 2;

const protos::TeamPlayer& FirstOf(const google::protobuf::RepeatedPtrField<protos::TeamPlayer>& team) {
  if (team.empty()) throw core::Argument("a match needs a player on either side");
  return team[0];
}

int32_t ToRating(double value) {
  const double rating = std::nearbyint(value);  // halves to even
  if (!(rating >= INT32_MIN && rating <= INT32_MAX))
    throw core::Overflow("a rating can't be " + std::to_string(value));
  return static_cast<int32_t>(rating);
}

float ToTimeScale(double slowdownFactor) {
  const auto factor = static_cast<float>(slowdownFactor);
  if (!(factor > 0) || !std::isfinite(factor))
    throw core::Argument("the slowdown factor can't be " + std::to_string(slowdownFactor));
  return 1 / factor;
}

}  // namespace

match::MatchmakingData ServerMatchmakingDataFactory::CreateMatchmakingData(const protos::CreateMatchArg& msg,
                                                                           std::string_view matchType) const {
  const int32_t points =
      _configs.MatchesConfig->GetPointsToWinMatch(std::string(matchType), FirstOf(msg.teama()).tourid());
  return CreateMatchmakingData(msg, points, matchType);
}

match::MatchmakingData ServerMatchmakingDataFactory::CreateMatchmakingData(const protos::CreateMatchArg& msg,
                                                                           int32_t points,
                                                                           std::string_view matchType) const {
  match::MatchmakingData data;
  data.RoomIndex = msg.roomindex();
  match::MatchData& match = data.Match;
  match.MatchId = msg.matchid();
  match.TourId = FirstOf(msg.teama()).tourid();
  match.MatchType = matchType;
  match.PointsToWinGame = points;
  match.TimeScale = ToTimeScale(msg.slowdownfactor());
  match.RematchCount = msg.rematchcount();
  match.P1 = CreateProfile(FirstOf(msg.teama()), match::Team::A);
  match.P2 = CreateProfile(FirstOf(msg.teamb()), match::Team::B);
  if (msg.footballgameplay().isfootballgameplay())
    match.FootballGameplay.emplace().GoalScoreMultiplier = msg.footballgameplay().goalscoremultiplier();

  int16_t gameId = 0;
  for (const PlayerGameplayProfile* player : match.Profiles()) {
    ++gameId;
    if (player->BotSkill.empty()) continue;
    const json::Value& specification = _configs.BotsConfig->GetBotSpec(player->BotSkill);
    data.BotProfiles.emplace_back(gameId, match::ContentReader(specification, player->BotSkill));
    // Beginners see a serve before they have to make one.
    if (match.P1.NumberOfMatches <= kBeginnersMatches && !match.ServeType.Server)
      match.ServeType.Server = player->PlayerId;
  }
  return data;
}

PlayerGameplayProfile ServerMatchmakingDataFactory::CreateProfile(const protos::TeamPlayer& player,
                                                                  match::Team side) const {
  PlayerGameplayProfile profile;
  profile.PlayerPrivateId = player.privateid();
  profile.PlayerId = player.publicid();
  profile.AccessToken = player.accesstoken();
  profile.TourId = player.tourid();
  profile.Team = side;
  profile.Name = player.name();
  profile.ProviderUserPicUrl = player.provideruserpicurl();
  profile.Trophies = player.trophies();
  profile.MaxTrophies = player.maxtrophies();
  profile.NumberOfMatches = player.numberofmatches();
  profile.AbGroups.assign(player.abgroups().begin(), player.abgroups().end());
  profile.EquippedSkin = player.skinid();
  profile.HardCurrency = player.hardcurrency();
  profile.ConsumablePackId = player.consumablepackid();
  profile.BotSkill = player.botskill();
  profile.Mu = ToRating(player.mu());
  profile.Sigma = ToRating(player.sigma());
  profile.PaymentMethod = player.paymentmethod();
  if (player.has_club())
    profile.Club = {player.club().name(), player.club().badge(), player.club().division()};
  profile.SignatureMove = {player.signaturemove().id(), player.signaturemove().level()};
  if (player.has_swipeassistconfig() && profile.BotSkill.empty()) {
    profile.SwipeAssist.MaxIterations = player.swipeassistconfig().maxiterations();
    profile.SwipeAssist.ReduceMultiplier = static_cast<float>(player.swipeassistconfig().reducemultiplier());
  }
  for (const protos::TeamPlayerItem& item : player.items())
    profile.EquippedItems.push_back(
        {item.id(), item.level(), _configs.ItemsConfig->GetItemConfig(item.id()).MetagameInfo.Type});
  for (const protos::TeamPlayerBooster& booster : player.boosters()) {
    const auto known = std::ranges::find(profile.Boosters, booster.id(), &match::PlayerBooster::BoosterId);
    if (known != profile.Boosters.end())
      known->InitialAmount = booster.amountavailable();
    else
      profile.Boosters.push_back({booster.id(), booster.amountavailable()});
  }
  profile.AttributesWrapper = match::CreateAttributes(profile, _configs);
  return profile;
}

}  // namespace server
