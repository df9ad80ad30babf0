/*
 * Keeps a player's champion badge: BeginLevel starts a level of a tour, Fill adds hard currency
 * for a score up to the level's cap, and reaching the cap sets the expiry. Read and ToJson convert
 * the badge through a local struct, with the expiry as text in JSON and as Unix seconds in memory.
 */
#include "metagame/model/shop/player_champion_badge.h"

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "foundation/time/date_extensions.h"

namespace metagame {
namespace {

// ToJson fills this by position. The three integers come first, so reordering them would compile
// and yet save wrong values.
struct State {
  int32_t hardCurrency = 0, level = 0, refuseCount = 0;
  std::string tourID, expiresAt;
  bool usedLastChance = false;
};

}  // namespace
}  // namespace metagame

FIELDS(metagame::State, {"hardCurrency", &R::hardCurrency}, {"level", &R::level}, {"tourID", &R::tourID},
       {"usedLastChance", &R::usedLastChance}, {"expiresAt", &R::expiresAt, json::Optional},
       {"refuseCount", &R::refuseCount})

namespace metagame {

PlayerChampionBadge PlayerChampionBadge::Read(const json::Value& state) {
  const auto read = json::Read<State>(state, json::Complete, "champion badge");
  return {read.hardCurrency,
          read.level,
          read.tourID,
          read.usedLastChance,
          foundation::SecondsSinceStringDateWithMillis(read.expiresAt),
          read.refuseCount};
}

json::Value PlayerChampionBadge::ToJson() const {
  const std::string expiresAt = foundation::ToISO8601String(core::DateTime::FromUnixSeconds(ExpiresAt));
  return json::From(State{HardCurrency, Level, RefuseCount, TourId, expiresAt, UsedLastChance});
}

// Replaces the whole badge, so currency, expiry and the last chance return to their initial
// values, while RefuseCount is carried over. Level comes from the definition found, not from the
// argument.
void PlayerChampionBadge::BeginLevel(const MetagameChampionBadgeConfig& config, int32_t level,
                                     const std::string& tourId) {
  *this = {.Level = GetDefinition(config, level, tourId).Level, .TourId = tourId, .RefuseCount = RefuseCount};
}

bool PlayerChampionBadge::Fill(const MetagameChampionBadgeConfig& config, int32_t playerScore,
                               float multiplier, int64_t now) {
  const ChampionBadge& badge = Definition(config);
  // Truncated, so a score of 7 at 3 per point with a multiplier of 0.5 gains 10.
  const int32_t gains =
      core::TruncToInt32(multiplier * static_cast<float>(playerScore * badge.HardCurrencyPerPoint));
  // A full badge stops here, which also keeps later matches from pushing its expiry back.
  if (gains < 1 || HardCurrency >= badge.MaxHardCurrency) return false;
  // Gains beyond the cap are lost: 95 plus 10 with a cap of 100 gives 100.
  HardCurrency = std::min(HardCurrency + gains, badge.MaxHardCurrency);
  if (HardCurrency == badge.MaxHardCurrency)
    ExpiresAt = now + std::chrono::floor<std::chrono::seconds>(config.ExpireTime).count();
  return true;
}

}  // namespace metagame
