#include "ui/screens/matchmaking/string_recommendation.h"

#include "configuration/runtime_configuration.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/screens/consumables/out_of_strings.h"

namespace ui {

using Type = AttributeIdentifierType;
using Weights = std::map<Type, double>;

namespace {

constexpr std::array kStrokes{Type::SERVE, Type::VOLLEY, Type::FOREHAND, Type::BACKHAND};
constexpr std::array kRallyStrokes{Type::VOLLEY, Type::FOREHAND, Type::BACKHAND};

double ValueOf(const ItemAttributes& lineup, Type type) {
  const auto found = std::ranges::find(lineup, type, &ItemAttributeData::Type);
  if (found == lineup.end()) throw core::OutOfRange("a lineup has no " + std::string(core::Name(type)));
  return found->StartValue();
}

double Average(const ItemAttributes& lineup, std::span<const Type> types) {
  double sum = 0;
  for (const Type type : types) sum += ValueOf(lineup, type);
  return sum / double(types.size());
}

// Returns the strongest of the types; of equal ones, the first.
Type BestOf(const ItemAttributes& lineup, std::span<const Type> types) {
  return *std::ranges::max_element(types, {}, [&](Type type) { return ValueOf(lineup, type); });
}

// Returns 1 for the lineup's best stroke.
int RankOf(const ItemAttributes& lineup, Type stroke) {
  std::array strokes = kStrokes;
  std::ranges::stable_sort(strokes, {}, [&](Type type) { return ValueOf(lineup, type); });
  return int(strokes.end() - std::ranges::find(strokes, stroke));
}

template <class Points>
std::string Best(std::span<const StringCandidate> strings, const Points& pointsOf) {
  const StringCandidate* best = nullptr;
  double most = 0;
  for (const StringCandidate& string : strings) {
    const double points = pointsOf(string);
    if (best && points <= most) continue;
    best = &string;
    most = points;
  }
  return best ? best->ItemId : "";
}

// How much a skill helps against the opponent's stats, and with the player's own. The columns are in the
// order of kStats.
constexpr std::array kStats{Type::SPEED,  Type::STAMINA,  Type::SERVE,
                            Type::VOLLEY, Type::FOREHAND, Type::BACKHAND};
struct SkillPower {
  Type Skill;
  std::array<double, 6> AgainstOpponent, WithOwn;
};
constexpr SkillPower kSkillPowers[] = {
    {Type::STAMINA_BUFF, {0, 1.5, 0, 0, 0, 0}, {0, 0.05, 0, 0, 0, 0}},
    {Type::CRITICAL_BUFF, {0, 0.03, 0.03, 0.03, 0.03, 0.03}, {0, 0.03, 0.03, 0.03, 0.03, 0.03}},
    {Type::SCORE_BUFF_BACKHAND, {0, 0, 0, 0, 0, 0.8}, {}},
    {Type::SCORE_BUFF_SERVE, {0, 0, 0.8, 0, 0, 0}, {}},
    {Type::SCORE_BUFF_VOLLEY, {0, 0, 0, 0.8, 0, 0}, {}},
    {Type::SCORE_BUFF_FOREHAND, {0, 0, 0, 0, 0.8, 0}, {}},
    {Type::QUICK_CATCH, {}, {0.1, 0, 0, 0.5, 0, 0}},
    {Type::LONG_CATCH, {0.1, 0.1, 0.03, 0.03, 0.03, 0.03}, {0.1, 0, 0, 0, 0, 0}},
};

Weights WeighPlayer(const ItemAttributes& player) {
  const double average = Average(player, kStats);
  constexpr double nearly = 0.01;  // strokes that differ by less count as equal
  const double volley = ValueOf(player, Type::VOLLEY);
  const bool volleysBest = volley + nearly > ValueOf(player, BestOf(player, kRallyStrokes));
  return {{Type::SPEED, std::pow(average / ValueOf(player, Type::SPEED), 4)},
          {Type::STAMINA, std::pow(average / ValueOf(player, Type::STAMINA), 6)},
          {Type::VOLLEY, volleysBest ? std::pow(volley / Average(player, kRallyStrokes), 4) : 0.1}};
}

Weights WeighOpponent(const ItemAttributes& opponent, const ItemAttributes& player) {
  const auto compared = [&](Type type) { return ValueOf(opponent, type) / ValueOf(player, type); };
  Weights weights{{Type::SPEED, std::pow(compared(Type::SPEED), 4)},
                  {Type::STAMINA, std::pow(compared(Type::STAMINA), 6)}};
  const double average = Average(player, kStrokes);
  for (const Type stroke : kStrokes)
    weights[stroke] = std::pow(ValueOf(opponent, stroke) / average, 10 - 2 * RankOf(player, stroke));
  return weights;
}

Type ScoreBuffOf(Type stroke) {
  switch (stroke) {
    case Type::SERVE: return Type::SCORE_BUFF_SERVE;
    case Type::VOLLEY: return Type::SCORE_BUFF_VOLLEY;
    case Type::FOREHAND: return Type::SCORE_BUFF_FOREHAND;
    default: return Type::SCORE_BUFF_BACKHAND;
  }
}

}  // namespace

std::string RecommendStringV1(std::span<const StringCandidate> strings, const ItemAttributes& opponent,
                              const ItemAttributes& player) {
  constexpr std::array tiers{1.0, 1.2, 1.4};
  Weights own = WeighPlayer(player), others = WeighOpponent(opponent, player), powers;
  for (const SkillPower& skill : kSkillPowers)
    for (size_t i = 0; i < kStats.size(); ++i)
      powers[skill.Skill] += skill.AgainstOpponent[i] * others[kStats[i]] + skill.WithOwn[i] * own[kStats[i]];
  return Best(strings, [&](const StringCandidate& string) {
    double points = 0;
    for (const ItemAttributeData& skill : string.Skills)
      points += powers.at(skill.Type()) * tiers.at(size_t(skill.AttributeTier - 1));
    return points;
  });
}

std::string RecommendStringV2(std::span<const StringCandidate> strings, const ItemAttributes& opponent,
                              const ItemAttributes& player, std::string_view characterId,
                              const configuration::StringRecommendationV2Config& config) {
  const Weights scoreBuffs{{Type::SCORE_BUFF_FOREHAND, config.ScoreBuffForehandWeight},
                           {Type::SCORE_BUFF_BACKHAND, config.ScoreBuffBackhandWeight},
                           {Type::SCORE_BUFF_VOLLEY, config.ScoreBuffVolleyWeight},
                           {Type::SCORE_BUFF_SERVE, config.ScoreBuffServeWeight}};
  const auto isFarBehind = [&](Type type, double margin) {
    return (1 + margin) * ValueOf(player, type) <= ValueOf(opponent, type);
  };
  const auto bonus = [&](const std::vector<std::string>& characters, double weight) {
    return std::ranges::count(characters, characterId) > 0 ? weight : 0;
  };
  Weights wanted;
  if (isFarBehind(Type::STAMINA, config.StaminaDiffPercent))
    wanted[Type::STAMINA_BUFF] = config.StaminaBuffWeight;

  std::array own{ValueOf(player, Type::VOLLEY), ValueOf(player, Type::FOREHAND),
                 ValueOf(player, Type::BACKHAND)};
  const bool volleysBest = own[0] > own[1] && own[0] > own[2];
  std::ranges::sort(own, std::greater());
  const Type threat = BestOf(opponent, kStrokes);
  if (ValueOf(opponent, threat) >= (own[0] + own[1]) * 0.5)
    wanted[ScoreBuffOf(threat)] = scoreBuffs.at(ScoreBuffOf(threat));
  else
    wanted[Type::CRITICAL_BUFF] = config.CriticalBuffWeight;

  wanted[Type::QUICK_CATCH] = bonus(config.QuickCatchCharacters, config.QuickCatchCharWeight) +
                              (volleysBest ? config.QuickCatchWeight : 0);
  wanted[Type::LONG_CATCH] =
      bonus(config.LongCatchCharacters, config.LongCatchCharWeight) +
      (isFarBehind(Type::SPEED, config.AgilityDiffPercent) ? config.LongCatchWeight : 0);
  return Best(strings, [&](const StringCandidate& string) {
    double points = 0;
    for (const ItemAttributeData& skill : string.Skills)
      if (const auto weight = wanted.find(skill.Type()); weight != wanted.end())
        points += weight->second * skill.AttributeTier;
    return points;
  });
}

std::string RecommendString(const Services& services, const ItemAttributes& opponent,
                            const ItemAttributes& player, std::string_view characterId) {
  const auto& settings = services->Configuration->RemoteConfiguration().StringRecommendationSettings;
  if (settings.Version != 1 && settings.Version != 2) return GetRecommendedStringId(services);
  std::vector<StringCandidate> strings;
  for (const std::string& id : StringsToChoose(services))
    if (id != metagame::ItemConfigCollection::ROOKIE_STRING_ID)
      strings.push_back({id, services->ItemAttributeFactory->GetConsumableRelevantAttributes(
                                 services->Configs->ItemsConfig->GetItemConfig(id))});
  return settings.Version == 1 ? RecommendStringV1(strings, opponent, player)
                               : RecommendStringV2(strings, opponent, player, characterId, settings.V2Config);
}

}  // namespace ui
