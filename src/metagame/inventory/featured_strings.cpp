/*
 * Decides whether a featured string may be shown, and counts how often the player uses each
 * string. The featured part loads its list from the back end's data, and an entry is checked
 * against the settings, the seen events and the clock. The usage part loads its counts from the
 * local preferences on construction, writes them back on every use, and lists the recently used
 * strings by count.
 */
#include "metagame/inventory/featured_strings.h"

#include "configuration/card_settings.h"
#include "engine/core/fields.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "foundation/time/clock.h"
#include "metagame/model/player/lifetime_events.h"

FIELDS(metagame::FeaturedString, {"priority", &R::Priority}, {"id", &R::Id}, {"start", &R::Start},
       {"end", &R::End}, {"stringId", &R::StringId},
       {"customizationAssetName", &R::CustomizationAssetName, json::Optional},
       {"customizationBundleName", &R::CustomizationBundleName, json::Optional},
       {"titleLocalizationKey", &R::TitleLocalizationKey, json::Optional})

namespace metagame {

bool FeaturedString::AlreadyViewed(const IMetagameLifetimeEvents& lifetimeEvents) const {
  return lifetimeEvents.HasSeen(Id);
}

bool FeaturedString::IsInTimeWindow(const foundation::IClock& clock) const {
  const core::DateTime now = foundation::ToDateTime(clock);
  // Both ends are exclusive, so at exactly Start or End the string isn't shown.
  return Start < now && now < End;
}

bool FeaturedString::ShouldShow(const IMetagameLifetimeEvents& lifetimeEvents, bool isShopUnlocked,
                                const configuration::FeaturedStringsConfiguration& configuration,
                                const foundation::IClock& clock) const {
  return configuration.Enabled && isShopUnlocked && !AlreadyViewed(lifetimeEvents) && IsInTimeWindow(clock);
}

void MetagameFeaturedStringsCache::UpdateCache(const json::Value& data) {
  if (data.IsNull()) return;
  FeaturedStrings = json::Read<std::vector<FeaturedString>>(data.At("featuredStrings").At("instances"),
                                                            json::Complete, "featuredStrings");
  NotifyObservers();
}

namespace {

constexpr int64_t kDaysThatCount = 7;

std::string CountKey(const std::string& id) { return "local_most_used_strings_count_" + id; }
std::string TimeKey(const std::string& id) { return "local_most_used_strings_time_" + id; }

}  // namespace

LocalMostUsedStrings::LocalMostUsedStrings(std::span<const std::string> stringIds,
                                           std::shared_ptr<const foundation::IClock> clock)
    : _clock(std::move(clock)) {
  // A string without a readable time gets tick 0, which is far too old for GetMostUsed, so it
  // stays out of that list until it is used.
  for (const std::string& id : stringIds)
    _uses[id] = {core::Preferences::GetInt(CountKey(id)),
                 core::ParseNumber<int64_t>(core::Preferences::GetText(TimeKey(id))).value_or(0)};
}

void LocalMostUsedStrings::UpdateString(const std::string& stringId) {
  const auto use = _uses.find(stringId);
  if (use == _uses.end()) throw core::OutOfRange("the uses of string " + stringId + " aren't counted");
  ++use->second.count;
  use->second.ticks = foundation::ToDateTime(*_clock).ticks;
  core::Preferences::SetInt(CountKey(stringId), use->second.count);
  // The ticks are saved as text, unlike the count, as they need 64 bits.
  core::Preferences::SetText(TimeKey(stringId), std::to_string(use->second.ticks));
  core::Preferences::Save();
}

std::vector<std::pair<std::string, int32_t>> LocalMostUsedStrings::GetMostUsed() const {
  const core::DateTime now = foundation::ToDateTime(*_clock);
  std::vector<std::pair<std::string, int32_t>> used;
  // A use exactly 7 days ago still counts. The age of the last use decides whether a string is
  // listed, but the number given is its total count, older uses included.
  for (const auto& [id, use] : _uses)
    if ((now - core::DateTime{use.ticks}) / std::chrono::days(1) <= kDaysThatCount)
      used.emplace_back(id, use.count);
  // The sort is stable, so equal counts keep the order they had in _uses: 3, 5, 3 becomes 5, 3, 3
  // with the first 3 still ahead.
  std::ranges::stable_sort(used, std::ranges::greater(), &std::pair<std::string, int32_t>::second);
  return used;
}

}  // namespace metagame
