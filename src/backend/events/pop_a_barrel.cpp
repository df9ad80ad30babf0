#include "backend/events/pop_a_barrel.h"

#include "backend/refusal.h"
#include "engine/core/fields.h"
#include "match/model/pop_a_barrel_game_state.h"

namespace backend {

using foundation::TarrowCodes;
using match::PopABarrelGameState;

// The same barrels take turns at each place, but each place begins with a different one.
static json::Value BarrelsOf(const json::Value& match, size_t interval) {
  const json::Value barrels = match.At("barrels"), positions = match.At("barrelPositions");
  json::Value places = json::Array();
  for (size_t place = 0; place < positions.Size(); ++place) {
    json::Value queue = json::Array();
    for (size_t turn = 0; turn < barrels.Size(); ++turn)
      queue.Add(barrels[(place + interval + turn) % barrels.Size()]);
    places.Add(json::Object({{"position", positions[place]}, {"barrelTemplateQueue", queue}}));
  }
  return places;
}

static json::Value MatchOf(const json::Value& rules, const json::Value& durations) {
  const json::Value described = rules.At("match"), points = rules.At("points");
  json::Value intervals = json::Array();
  for (size_t i = 0; i < durations.Size(); ++i)
    intervals.Add(json::Object({{"duration", durations[i]},
                                {"bombShotQueue", described.At("bombShotQueue")},
                                {"ballMachineConfiguration", described.At("ballMachineConfiguration")},
                                {"barrelConfigurations", BarrelsOf(described, i)}}));
  json::Value match = json::Object(
      {{"gameplayIntervals", std::move(intervals)},
       {"experiencePoints", json::Object({{"successfulBarrelHitXP", points.At("successfulBarrelHits")},
                                          {"successfulBombHitXP", points.At("successfulBombs")}})}});
  for (const char* part : {"ballDamage", "bombTemplate", "bombBoxTemplate", "missedRewardConfiguration"})
    match.Set(part, described.At(part));
  return match;
}

json::Value PopABarrelMatch(const json::Value& rules) {
  json::Value match = MatchOf(rules, rules.At("match").At("intervals"));
  match.Set("goldenClockOptions", rules.At("match").At("goldenClockOptions"));
  match.Set("shouldOfferGoldenClock", true);
  return match;
}

match::GoldenClockLevelAdjustments GoldenClockOf(const json::Value& options, int32_t extraRounds) {
  if (extraRounds != 1 && extraRounds != 2)
    throw Refusal(TarrowCodes::BadRequest, "there is no golden clock for so many rounds");
  const auto clocks = json::Read<match::GoldenClockOptions>(options, json::Lenient, "goldenClockOptions");
  return extraRounds == 1 ? clocks.SingleClockOption : clocks.ManyClocksOption;
}

json::Value GoldenClockMatch(const json::Value& rules, const match::GoldenClockLevelAdjustments& clock) {
  json::Value match =
      MatchOf(rules, json::Array({core::FormatNumber(clock.MatchTimeSeconds, "0.###") + "s"}));
  match.Set("goldenClockMatch", true);
  return match;
}

static void RefuseIf(bool isTooMuch) {
  if (isTooMuch) throw Refusal(TarrowCodes::Forbidden, "no match can end like this");
}

// What can come at most in a match, however the player plays.
struct MatchLimits {
  int64_t bombs = 0;
  std::map<std::string, int64_t> barrels;  // by template
};

static float LaunchIntervalOf(const match::PopABarrelGameplayInterval& interval) {
  return std::max(interval.BallMachineConfiguration.MinimumLaunchIntervalSeconds, 0.1f);
}

static MatchLimits LimitsOf(const PopABarrelGameState& state, double balls) {
  constexpr double lastBall = 3;  // seconds for which it may still fly when the time is up
  MatchLimits most;
  for (const auto& interval : state.GameplayIntervals) {
    const double end = std::chrono::duration<double>(interval->Duration).count() + lastBall;
    const double thrown = std::min(balls, 1 + end / LaunchIntervalOf(*interval));
    const std::vector<bool>& shots = interval->BombShotQueue;
    for (size_t i = 0; !shots.empty() && double(i) < thrown; ++i) most.bombs += shots[i % shots.size()];
    // At each place the barrels follow in their order, each some time after the last one broke.
    for (const match::PopABarrelBarrelConfiguration& place : interval->BarrelConfigurations) {
      const std::vector<match::PopABarrelBarrelTemplate>& queue = place.BarrelTemplateQueue;
      double time = 0;
      for (size_t i = 0; !queue.empty() && double(i) < balls && time < end; ++i) {
        const match::PopABarrelBarrelTemplate& barrel = queue[i % queue.size()];
        ++most.barrels[barrel.TemplateId];
        // Games ignore whole minutes and fractions of a second in this time.
        time += double(std::chrono::duration_cast<std::chrono::seconds>(barrel.RespawnTime).count() % 60);
      }
    }
  }
  return most;
}

// Throws if more was hit or broken than can have come, or if barrels broke with too few hits.
static void Check(const PopABarrelGameState& state, int64_t seconds) {
  const match::PopABarrelResult& result = state.Result;
  float quickest = std::numeric_limits<float>::max();
  for (const auto& interval : state.GameplayIntervals)
    quickest = std::min(quickest, LaunchIntervalOf(*interval));
  const double balls = 1 + std::min<double>(seconds, state.TotalGameTime) / quickest;
  MatchLimits left = LimitsOf(state, balls);
  RefuseIf(result.SuccessfulBarrelHits < 0 || result.SuccessfulBombs < 0 ||
           double(result.SuccessfulBarrelHits) + result.SuccessfulBombs > balls ||
           result.SuccessfulBombs > left.bombs);
  int64_t hits = 0;
  for (const std::string& popped : result.PoppedBarrels) {
    const match::PopABarrelBarrelTemplate* const barrel = state.FindTemplate(popped);
    RefuseIf(!barrel || --left.barrels[popped] < 0);
    hits += (barrel->HitPoints + state.BallDamage - 1) / std::max(state.BallDamage, 1);
  }
  RefuseIf(hits > result.SuccessfulBarrelHits);
}

static metagame::MilestoneReward PrizeIn(const match::PopABarrelBarrelRewards& barrel) {
  return {.Amount = barrel.Amount,
          .RewardKind = metagame::GetRewardKind(barrel.RewardKind, barrel.RewardGroup),
          .RewardGroup = barrel.RewardGroup};
}

std::vector<metagame::MilestoneReward> PrizesInBarrels(const json::Value& rules) {
  const json::Value barrels = rules.At("match").At("barrels");
  std::vector<metagame::MilestoneReward> prizes;
  for (const json::Value& barrel : barrels.Items())
    prizes.push_back(PrizeIn(json::Read<match::PopABarrelBarrelRewards>(
        barrel.At("rewards"), json::Lenient, "minigames/pop_a_barrel/match/barrels")));
  return prizes;
}

// Each bomb on the player's side takes its share of the loot from the barrels popped before it.
static std::vector<metagame::MilestoneReward> LootOf(const PopABarrelGameState& state) {
  const match::PopABarrelResult& result = state.Result;
  std::vector<metagame::MilestoneReward> loot;
  for (int32_t barrel = -1; barrel < std::ssize(result.PoppedBarrels); ++barrel) {
    if (barrel >= 0) {
      const metagame::MilestoneReward won =
          PrizeIn(state.FindTemplate(result.PoppedBarrels[size_t(barrel)])->Rewards);
      const auto same = std::ranges::find_if(loot, [&](const metagame::MilestoneReward& one) {
        return one.RewardKind == won.RewardKind && one.RewardGroup == won.RewardGroup;
      });
      if (same != loot.end())
        same->Amount += won.Amount;
      else
        loot.push_back(won);
    }
    for (auto bombs = std::ranges::count(result.MissedRewardsInBarrelTrack, barrel); bombs > 0; --bombs)
      for (metagame::MilestoneReward& one : loot)
        one.Amount -= state.MissedRewardConfiguration.AmountLost(metagame::RewardKindToType(one.RewardKind),
                                                                 one.Amount);
  }
  return loot;
}

PopABarrelOutcome PopABarrelOutcome::Of(const json::Value& match, const json::Value& result,
                                        int64_t seconds) {
  PopABarrelGameState state(match::PopABarrelMatchData::Read(match), 0, 0);
  try {
    state.Result = json::Read<match::PopABarrelResult>(result, json::Lenient, "result");
  } catch (const core::Error& error) {
    throw Refusal(TarrowCodes::BadRequest, error.what());
  }
  Check(state, seconds);
  const int32_t xp = state.CalculateMatchXp(), golden = state.GoldenClockMatch ? 1 : 0;
  metagame::PopABarrelData data{
      .PopABarrelResult = state.Result,
      .TotalDuration = golden ? 0 : state.TotalGameTime,
      .MatchId = state.MatchId.ToString(),
      .GoldenTime = golden ? state.TotalGameTime : 0,
      .BombHitXP = state.Result.SuccessfulBombs * state.ExperiencePoints.SuccessfulBombHitXP,
      .BarrelHitXP = state.Result.SuccessfulBarrelHits * state.ExperiencePoints.SuccessfulBarrelHitXP,
      .PointsGoldenClock = golden * xp,
      .GoldenClockMatchCount = golden};
  data.BarrelBreakXP = xp - data.BombHitXP - data.BarrelHitXP;
  return {xp, LootOf(state), std::move(data)};
}

}  // namespace backend
