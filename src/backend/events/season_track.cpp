#include "backend/events/season_track.h"

#include "backend/events/event_calendar.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

using foundation::TarrowCodes;
using metagame::PackReward;
using metagame::RewardsTrack;

struct Tier {
  int32_t milestones = 0, scoreToReach = 0;
};
struct Rules {
  std::vector<Tier> tiers;
  int32_t extraScoreToReach = 0, premiumFactor = 1;
  std::vector<PackReward> rewards;
};

// Returns a season's metadata for clients. Seasons take turns with the looks in the document.
json::Value Metadata(const json::Value& rules, const CalendarEvent& season) {
  json::Value metadata = rules["metadata"];
  for (const auto& [key, value] : season.PickByTurn(rules.At("looks")).Members()) metadata.Set(key, value);
  return metadata;
}

// Returns a reward as subscribers get it: more of everything, and bags whose cards can be drawn again.
PackReward ForSubscribers(PackReward reward, int32_t factor, bool hasRerolls) {
  if (hasRerolls)
    reward.ChestsRerolls = metagame::MetagameBagsConfig::kUnlimitedRerolls;  // within the tour's limit
  reward.SoftCurrency *= factor;
  reward.HardCurrency *= factor;
  for (auto* amounts : {&reward.Items, &reward.Boosters, &reward.Chests, &reward.Tickets})
    for (auto& [id, amount] : *amounts) amount *= factor;
  return reward;
}

json::Value Milestone(int32_t scoreToReach, int32_t tier, const PackReward& reward) {
  return json::Object({{"scoreToReach", scoreToReach}, {"tier", tier}, {"rewards", json::From(reward)}});
}

}  // namespace
}  // namespace backend

FIELDS(backend::Tier, {"milestones", &R::milestones}, {"scoreToReach", &R::scoreToReach})
FIELDS(backend::Rules, {"tiers", &R::tiers}, {"extraScoreToReach", &R::extraScoreToReach},
       {"premiumFactor", &R::premiumFactor}, {"rewards", &R::rewards})

namespace backend {

SeasonTrack::SeasonTrack(Player& player, Services& services, int64_t cyclesAhead)
    : _player(player),
      _services(services),
      _rules(services.documents.Content("season")),
      _milestones(services.documents.Once("season/milestones", [this] { return Milestones(); })) {
  const CalendarEvent season = FindEvent(services, "season", cyclesAhead);
  _id = season.id;
  _season = json::Object({{"id", _id},
                          {"numeration", season.number},
                          {"start", Clock::ToText(season.start)},
                          {"end", Clock::ToText(season.end)},
                          {"hasTokens", services.documents.Settings().SeasonTokensEnabled},
                          {"tokenExpiration", Clock::ToText(season.end)},
                          {"metadata", Metadata(_rules, season)}});
  json::Value track = player.data["seasons"][_id];
  if (track.IsNull()) {
    const json::Value none = json::Object({{"free", -1}, {"premium", -1}, {"extra", -1}});
    track = json::Object({{"score", 0}, {"lastClaimedMilestone", none}, {"lastUnlockedMilestone", none}});
  }
  track.Set("milestones", _milestones);
  _track = RewardsTrack::Read(track, {});
  _hasPremium = Wallet(player).HasPremium(services.clock);
  if (_hasPremium && cyclesAhead == 0)  // a new subscriber also gets what was reached before
    _track.PremiumTrack.LastUnlockedMilestoneIndex = _track.FreeTrack.LastUnlockedMilestoneIndex;
}

SeasonTrack SeasonTrack::Find(Player& player, Services& services, const std::string& id) {
  for (const int64_t cyclesAhead : {0, -1})
    if (FindEvent(services, "season", cyclesAhead).id == id)
      return SeasonTrack(player, services, cyclesAhead);
  throw Refusal(TarrowCodes::NotFound, "the season is over");
}

json::Value SeasonTrack::Milestones() const {
  const auto rules = json::Read<Rules>(_rules, json::Complete, "season");
  if (rules.rewards.empty()) throw core::Format("season/rewards: there is nothing to win");
  json::Value free = json::Array(), premium = json::Array(), extra = json::Array();
  const bool hasRerolls = _services.documents.Configs().PremiumConfig->PerksConfig.ShowBagReroll;
  for (int32_t tier = 1; const Tier& part : rules.tiers) {
    for (int32_t i = 0; i < part.milestones; ++i) {
      const PackReward& reward = rules.rewards.at(free.Items().size() % rules.rewards.size());
      free.Add(Milestone(part.scoreToReach, tier, reward));
      premium.Add(
          Milestone(part.scoreToReach, tier, ForSubscribers(reward, rules.premiumFactor, hasRerolls)));
    }
    ++tier;
  }
  for (const PackReward& reward : rules.rewards)
    extra.Add(Milestone(rules.extraScoreToReach, static_cast<int32_t>(rules.tiers.size()), reward));
  return json::Object({{"free", free}, {"premium", premium}, {"extra", extra}});
}

json::Value SeasonTrack::State() const {
  const auto indices = [&](auto index) {
    return json::Object({{"free", _track.FreeTrack.*(index.first)},
                         {"premium", _track.PremiumTrack.*(index.first)},
                         {"extra", _track.ExtraTrack.*(index.second)}});
  };
  using Track = metagame::RewardTrack;
  using Extra = metagame::ExtraRewardTrack;
  return json::Object(
      {{"score", _track.Score},
       {"lastClaimedMilestone",
        indices(std::pair(&Track::LastClaimedMilestoneIndex, &Extra::LastClaimedMilestoneIndex))},
       {"lastUnlockedMilestone",
        indices(std::pair(&Track::LastUnlockedMilestoneIndex, &Extra::LastUnlockedMilestoneIndex))}});
}

json::Value SeasonTrack::Answer() const {
  json::Value track = State();
  track.Set("milestones", _milestones);
  return json::Object({{"season", _season}, {"rewardsTrack", track}});
}

// Only the seasons that can still be claimed stay in the player's document.
void SeasonTrack::Save() {
  json::Value seasons = json::Object();
  for (const int64_t cyclesAhead : {-1, 0}) {
    const std::string id = FindEvent(_services, "season", cyclesAhead).id;
    if (const json::Value& known = _player.data["seasons"][id]; !known.IsNull()) seasons.Set(id, known);
  }
  seasons.Set(_id, State());
  _player.data.Set("seasons", seasons);
}

void SeasonTrack::AddPoints(int32_t points) {
  if (!_services.documents.Settings().Premium.Enabled) return;
  _track.IncrementScore(points, _hasPremium);
  Save();
}

PackReward SeasonTrack::ClaimNext(std::string_view track) {
  const auto check = [](bool canClaim) {
    if (!canClaim) throw Refusal(TarrowCodes::Forbidden, "there is nothing to claim");
  };
  PackReward reward;
  if (track == RewardsTrack::FreeKey) {
    check(_track.FreeTrack.CanClaimNextMilestone());
    reward = _track.ClaimNextFreeMilestone();
  } else if (track == RewardsTrack::PremiumKey) {
    check(_track.PremiumTrack.CanClaimNextMilestone());
    reward = _track.ClaimNextPremiumMilestone();
  } else {
    check(track == RewardsTrack::ExtraKey && _track.CanClaimNextExtraMilestone());
    reward = _track.ClaimNextExtraMilestone();
  }
  Save();
  reward.ExchangeExpiredTokensForSoftCurrency(
      [&](const std::string& kind) { return CanUseTokens(kind, _player, _services); },
      *_services.documents.Configs().TokensConfig);
  return reward;
}

void SeasonTrack::SkipPending() {
  _track.SkipPendingMilestones();
  Save();
}

}  // namespace backend
