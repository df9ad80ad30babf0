/*
 * Converts the back end's JSON announcement into matchmaking data. The field tables map JSON keys
 * to the plain Found structs, CreateMatchmakingData checks and converts the match, and
 * CreateProfile does the same work for one player of each team. Item types, points to win and
 * attributes aren't in the message but come from the configurations. Game ids and the seed are not
 * set here.
 */
#include "match/assembly/matchmaking/local_gameplay_match_factory.h"

#include "engine/core/fields.h"
#include "foundation/values/string_extensions.h"
#include "match/assembly/matchmaking/player_attributes.h"

namespace match {

// The JSON message that announces a match: each member is named after its key.

struct FoundItem {
  // Both members are optional in the field table, so an empty object is accepted as an item.
  std::string id;
  int32_t level = 0;
};
// Unlike an item, a booster must have both its id and its amount.
struct FoundBooster {
  std::string id;
  int32_t amountAvailable = 0;
};
struct FoundPlayer {
  // A `botSkill` that isn't empty marks a bot's name as a text key, which CreateProfile then
  // localizes.
  std::string publicId, name, providerUserPicURL, skinId, botSkill, consumablePackId;
  int32_t trophies = 0, maxTrophies = 0, mu = 0, sigma = 0, hardCurrency = 0, totalMatches = 0, vipTier = 0;
  std::vector<FoundItem> items;
  std::vector<FoundBooster> boosters;
  // The key itself is required, but an empty object will do, since an item's members are optional.
  FoundItem signatureMove;
  std::optional<ClubNameAndBadge> club;
  // Kept as raw JSON because they are read later, in CreateProfile: one by SwipeAssist, the other
  // leniently as a title.
  json::Value swipeAssistConfig, equippedTitle;
};
struct FoundFootball {
  bool isFootballGameplay = false;
  int32_t goalScoreMultiplier = 0;
};
struct FoundMatch {
  std::string matchId, region, matchType;
  // Required, and checked before use, because its inverse becomes the match's time scale.
  float slowdownFactor = 0;
  // A team is a list, but only its first player takes part in the match.
  std::vector<FoundPlayer> teamA, teamB;
  int32_t rematchCount = 0, matchQuality = 0;
  bool localMatchOnly = false;
  // Kept raw, so that a value that is no object can be passed over instead of failing the whole
  // message.
  json::Value footballGameplay;
};

}  // namespace match

using json::Optional;

// In these tables, Optional marks the keys that a message may lack; the member then keeps its
// default, such as level 0.
FIELDS(match::FoundItem, {"id", &R::id, Optional}, {"level", &R::level, Optional})
FIELDS(match::FoundBooster, {"id", &R::id}, {"amountAvailable", &R::amountAvailable})
FIELDS(match::ClubNameAndBadge, {"name", &R::Name, Optional}, {"badge", &R::Badge, Optional},
       {"division", &R::Division, Optional})
FIELDS(match::FoundPlayer, {"publicId", &R::publicId, Optional}, {"name", &R::name, Optional},
       {"providerUserPicURL", &R::providerUserPicURL, Optional}, {"skinId", &R::skinId, Optional},
       {"botSkill", &R::botSkill, Optional}, {"consumablePackId", &R::consumablePackId, Optional},
       {"trophies", &R::trophies}, {"maxTrophies", &R::maxTrophies}, {"mu", &R::mu}, {"sigma", &R::sigma},
       {"hardCurrency", &R::hardCurrency}, {"totalMatches", &R::totalMatches, Optional},
       {"vipTier", &R::vipTier}, {"items", &R::items, Optional}, {"boosters", &R::boosters, Optional},
       {"signatureMove", &R::signatureMove}, {"club", &R::club, Optional},
       {"swipeAssistConfig", &R::swipeAssistConfig, Optional}, {"equippedTitle", &R::equippedTitle, Optional})
FIELDS(match::FoundFootball, {"isFootballGameplay", &R::isFootballGameplay, Optional},
       {"goalScoreMultiplier", &R::goalScoreMultiplier, Optional})
FIELDS(match::FoundMatch, {"matchId", &R::matchId}, {"region", &R::region, Optional},
       {"matchType", &R::matchType, Optional}, {"slowdownFactor", &R::slowdownFactor}, {"teamA", &R::teamA},
       {"teamB", &R::teamB}, {"rematchCount", &R::rematchCount}, {"matchQuality", &R::matchQuality},
       {"localMatchOnly", &R::localMatchOnly}, {"footballGameplay", &R::footballGameplay, Optional})

namespace match {

namespace {
// Inclusive: against a bot, a P1 with 0, 1 or 2 matches lets P2 serve first; from 3 on, this rule
// no longer applies. A message without `totalMatches` counts as 0 and so as a beginner.
constexpr int32_t kBeginnersMatches = 2;
constexpr std::string_view kMessage = "the match found";
}  // namespace

MatchmakingData LocalGameplayMatchFactory::CreateMatchmakingData(const std::string& tourId,
                                                                 const json::Value& message) const {
  const auto found = json::Read<FoundMatch>(message, json::Complete, kMessage);
  // The field table demands both lists but not that they have entries, and calling front() on an
  // empty vector is undefined.
  if (found.teamA.empty() || found.teamB.empty())
    throw core::Argument("a match needs a player on either side");
  // Written as a negation so that NaN is refused too, along with zero and negative factors.
  // Infinity needs its own test, because its inverse would be a time scale of 0.
  if (!(found.slowdownFactor > 0) || !std::isfinite(found.slowdownFactor))
    throw core::Argument("the slowdown factor can't be " + std::to_string(found.slowdownFactor));

  MatchmakingData data;
  data.MatchQuality = found.matchQuality;
  MatchData& match = data.Match;
  match.MatchId = found.matchId;
  match.Region = found.region;
  match.MatchType = found.matchType;
  match.TourId = tourId;
  // Depends on the match type as well as on the tour where the player searched.
  match.PointsToWinGame = _configs.MatchesConfig->GetPointsToWinMatch(found.matchType, tourId);
  // A factor of 2 gives a time scale of 0.5, and a factor of 1.25 gives 0.8.
  match.TimeScale = 1 / found.slowdownFactor;
  match.RematchCount = found.rematchCount;
  match.LocalMatchOnly = found.localMatchOnly;
  // An object alone doesn't make it a football match: unless its flag is true, the multiplier is
  // ignored.
  if (found.footballGameplay.IsObject())
    if (const auto football = json::Read<FoundFootball>(found.footballGameplay, json::Lenient, kMessage);
        football.isFootballGameplay)
      match.FootballGameplay = FootballGameplay{football.goalScoreMultiplier};
  // P1 always comes from team A and P2 from team B. The beginners' rule below relies on this
  // order, as it looks at P1's matches and lets P2 serve.
  match.P1 = CreateProfile(found.teamA.front(), Team::A);
  match.P2 = CreateProfile(found.teamB.front(), Team::B);
  // Beginners see a serve before they have to make one.
  if (match.IsBotMatch() && match.P1.NumberOfMatches <= kBeginnersMatches)
    match.ServeType.Server = match.P2.PlayerId;
  return data;
}

// The public id becomes PlayerId, by which other code here tells players apart. The numeric Id
// stays unset until the match is prepared.
PlayerGameplayProfile LocalGameplayMatchFactory::CreateProfile(const FoundPlayer& player, Team team) const {
  PlayerGameplayProfile profile;
  profile.PlayerId = player.publicId;
  profile.Team = team;
  profile.Name = player.botSkill.empty() ? player.name : _localize(player.name);
  profile.ProviderUserPicUrl = player.providerUserPicURL;
  profile.Trophies = player.trophies;
  profile.MaxTrophies = player.maxTrophies;
  profile.NumberOfMatches = player.totalMatches;
  profile.Club = player.club;
  profile.EquippedSkin = player.skinId;
  profile.ConsumablePackId = player.consumablePackId;
  profile.BotSkill = player.botSkill;
  profile.HardCurrency = player.hardCurrency;
  profile.VIPTier = player.vipTier;
  profile.Mu = player.mu;
  profile.Sigma = player.sigma;
  profile.SignatureMove = {player.signatureMove.id, player.signatureMove.level};
  profile.SwipeAssist = SwipeAssist::FromJson(player.swipeAssistConfig);
  // A title without content counts as none and gets the empty UUID as its id.
  if (player.equippedTitle.Size() > 0)
    profile.EquippedPlayerTitle = json::Read<PlayerTitle>(player.equippedTitle, json::Lenient, kMessage);
  else
    profile.EquippedPlayerTitle.Id = foundation::kEmptyUuid;
  // The message gives just an id and a level, so the type is looked up in the item configuration.
  for (const FoundItem& item : player.items)
    profile.EquippedItems.push_back(
        {item.id, item.level, _configs.ItemsConfig->GetItemConfig(item.id).MetagameInfo.Type});
  // An id that the profile has already is updated, not added again: amounts of 2 and then 5 for
  // one booster leave a single entry with 5.
  for (const FoundBooster& booster : player.boosters) {
    const auto known = std::ranges::find(profile.Boosters, booster.id, &PlayerBooster::BoosterId);
    if (known != profile.Boosters.end())
      known->InitialAmount = booster.amountAvailable;
    else
      profile.Boosters.push_back({booster.id, booster.amountAvailable});
  }
  // Stays last because it is given the whole profile; items added afterwards would not count.
  profile.AttributesWrapper = CreateAttributes(profile, _configs);
  return profile;
}

}  // namespace match
