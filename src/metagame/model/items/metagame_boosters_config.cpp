#include "metagame/model/items/metagame_boosters_config.h"

#include "engine/core/fields.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {
namespace {

struct Booster {
  std::string name, minTour, type;
  bool enabled = true;
  std::optional<json::Value> effects;
};
struct Effect {
  float value = 0;
};

}  // namespace
}  // namespace metagame

FIELDS(metagame::Booster, {"name", &R::name}, {"minTour", &R::minTour}, {"type", &R::type},
       {"enabled", &R::enabled}, {"effects", &R::effects})
FIELDS(metagame::Effect, {"value", &R::value})
FIELDS(metagame::BoosterInfo, {"id", &R::BoosterId}, {"quantity", &R::Quantity},
       {"isEquipped", &R::IsEquipped})

namespace metagame {

namespace {

constexpr std::string_view kShard = "SM_SHARD_";

// Returns "Bruno SM Shard" for SM_SHARD_BRUNO.
std::string ShardText(std::string_view name) {
  std::string text(name.substr(kShard.size()));
  std::transform(text.begin() + 1, text.end(), text.begin() + 1, [](uint8_t c) { return std::tolower(c); });
  return text + " SM Shard";
}

BoosterType TypeOf(std::string_view text) {
  using enum BoosterType;
  static const std::map<std::string, BoosterType, std::less<>> types = [] {
    std::map<std::string, BoosterType, std::less<>> all = {
        {"Double SP", DOUBLE_SLAM_POINTS},    {"Energy Drink", ENERGY_DRINK},
        {"Wildcard Common", WILDCARD_COMMON}, {"Wildcard Rare", WILDCARD_RARE},
        {"Wildcard Epic", WILDCARD_EPIC},     {"Wildcard Champion", WILDCARD_CHARACTER},
        {"Wildcard String", WILDCARD_STRING}};
    for (const core::EnumMember& member : core::Members<BoosterType>())
      if (member.name.starts_with(kShard))
        all[ShardText(member.name)] = static_cast<BoosterType>(member.value);
    return all;
  }();
  const auto found = types.find(text);
  return found == types.end() ? UNKNOWN : found->second;
}

BoosterConfig ReadBooster(const std::string& id, const json::Value& value) {
  const auto booster = json::Read<Booster>(value, json::Strict, id);
  BoosterConfig config{.Id = id,
                       .Name = booster.name,
                       .MinTour = booster.minTour,
                       .Type = TypeOf(booster.type),
                       .Enabled = booster.enabled};
  if (booster.effects)
    for (const json::Member& effect : booster.effects->Members())
      if (effect.value.IsObject())
        config.Effects[effect.key] = json::Read<Effect>(effect.value, json::Strict, id).value;
  return config;
}

}  // namespace

std::string_view MetagameBoostersConfig::WildcardNamed(std::string_view name) {
  constexpr std::pair<std::string_view, std::string_view> ids[] = {
      {"wildcard_common", kWildcardCommonId},
      {"wildcard_rare", kWildcardRareId},
      {"wildcard_epic", kWildcardEpicId},
      {"wildcard_character", kWildcardCharacterId},
      {"wildcard_string", kWildcardStringId}};
  const auto* const found =
      std::ranges::find(ids, name, &std::pair<std::string_view, std::string_view>::first);
  return found == std::end(ids) ? std::string_view() : found->second;
}

void MetagameBoostersConfig::UpdateConfig(const json::Value& data) {
  _boosters = {};
  for (const json::Member& member : data.At("content").Members()) {
    if (!member.value.IsObject()) continue;
    try {
      _boosters.insert_or_assign(member.key, ReadBooster(member.key, member.value));
    } catch (const std::exception& error) {
      platform::ObservabilityToolsWrapper::RecordException(error, {{"boosterId", member.key}});
    }
  }
}

const BoosterConfig* MetagameBoostersConfig::GetBoosterConfig(std::string_view boosterId) const {
  const auto found = _boosters.find(boosterId);
  return found == _boosters.end() ? nullptr : &found->second;
}

bool MetagameBoostersConfig::IsEquipable(std::string_view boosterId) const {
  const BoosterConfig* booster = GetBoosterConfig(boosterId);
  return booster && booster->Enabled && booster->Type == BoosterType::ENERGY_DRINK;
}

BoosterType MetagameBoostersConfig::GetBoosterTypeSafe(std::string_view boosterId) const {
  const BoosterConfig* booster = GetBoosterConfig(boosterId);
  return booster ? booster->Type : BoosterType::UNKNOWN;
}

BoosterType MetagameBoostersConfig::GetBoosterType(std::string_view boosterId) const {
  if (!IsValidBooster(boosterId)) throw core::Argument("Invalid booster: " + std::string(boosterId));
  return GetBoosterTypeSafe(boosterId);
}

bool MetagameBoostersConfig::IsWildcard(std::string_view boosterId) {
  return boosterId != kSMShardWildId && std::ranges::count(kWildcardInventoryIds, boosterId) > 0;
}

bool MetagameBoostersConfig::IsSMShard(BoosterType type) { return core::Name(type).starts_with(kShard); }

int32_t MetagameBoostersConfig::OwnedWildcardCount(
    const core::OrderedMap<std::string, BoosterInfo>& playerBoosters) {
  int32_t count = 0;
  for (const std::string_view id : kWildcardInventoryIds)
    if (const auto booster = playerBoosters.find(id); booster != playerBoosters.end())
      count += booster->second.Quantity;
  return count;
}

std::vector<const BoosterConfig*> MetagameBoostersConfig::GetBoostersSortedByUnlockTour(
    const MetagameTourConfigs& tours, int32_t minTour) const {
  const auto tourOf = [&](const BoosterConfig* booster) {
    return tours.GetTourById(booster->MinTour).TourNumber;
  };
  std::vector<const BoosterConfig*> boosters;
  for (const auto& [id, booster] : _boosters)
    if (tourOf(&booster) >= minTour) boosters.push_back(&booster);
  std::ranges::stable_sort(boosters, {}, tourOf);
  return boosters;
}

}  // namespace metagame
