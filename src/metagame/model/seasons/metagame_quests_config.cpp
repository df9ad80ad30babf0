/*
 * Loads two documents, the quest segments and the reward track, and answers how many points a
 * quest is worth in each. Both are first read into plain structs that mirror the JSON, then
 * converted to tables keyed by quest type and difficulty. The lookups use only these tables, so
 * UpdateConfig has to run first. They treat gaps differently: the chest points can throw, while
 * the reward track falls back to general values and then to 0.
 */
#include "metagame/model/seasons/metagame_quests_config.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

using Points = core::OrderedMap<std::string, int32_t>;

// Maps a quest's difficulty to the difficulty whose row in questChestPoints it is rewarded by.
struct QuestClass {
  core::OrderedMap<std::string, std::string> difficultyRewardsMapping;
};
struct QuestSegment {
  std::string segmentationGroup;
  int32_t maxNumberOfRerolls = 0, premiumMaxNumberOfRerolls = 0;
  core::OrderedMap<std::string, std::string> questIconTypes;
  core::OrderedMap<std::string, QuestClass> classes;
  Points questChestPoints;
};

// Every key is optional, so an empty document gives a multiplier of 0 and no claim values.
struct RewardTrackDocument {
  struct Match {
    int32_t pointMultiplier = 0;
  } match;
  struct Quest {
    Points claimValue;
    core::OrderedMap<std::string, Points> claimValueByClass;
  } quest;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;
using metagame::RewardTrackDocument;

FIELDS(metagame::QuestClass, {"difficultyRewardsMapping", &R::difficultyRewardsMapping})
FIELDS(metagame::QuestSegment, {"segmentationGroup", &R::segmentationGroup},
       {"maxNumberOfRerolls", &R::maxNumberOfRerolls},
       {"premiumMaxNumberOfRerolls", &R::premiumMaxNumberOfRerolls}, {"questIconTypes", &R::questIconTypes},
       {"classes", &R::classes}, {"questChestPoints", &R::questChestPoints})
FIELDS(RewardTrackDocument::Match, {"pointMultiplier", &R::pointMultiplier, Optional})
FIELDS(RewardTrackDocument::Quest, {"claimValue", &R::claimValue, Optional},
       {"claimValueByClass", &R::claimValueByClass, Optional})
FIELDS(RewardTrackDocument, {"match", &R::match, Optional}, {"quest", &R::quest, Optional})

namespace metagame {

namespace {

// Turns the names of difficulties into enum keys. If two names stand for the same difficulty, the
// later one wins.
PointsByDifficulty ByDifficulty(const Points& points) {
  PointsByDifficulty result;
  for (const auto& [difficulty, count] : points)
    result[QuestUtils::StringToQuestDifficulty(difficulty)] = count;
  return result;
}

}  // namespace

// The segments are collected in a local list and moved into place at the end. If anything throws
// before that, the previous configuration stays as it was.
void MetagameQuestsConfig::UpdateConfig(const json::Value& data) {
  std::vector<Segment> segments;
  for (QuestSegment& read : json::Read<std::vector<QuestSegment>>(data.At("content").At("segments"),
                                                                  json::Complete, "quests/segments")) {
    Segment& segment =
        segments.emplace_back(Segment{std::move(read.segmentationGroup), read.maxNumberOfRerolls,
                                      read.premiumMaxNumberOfRerolls, std::move(read.questIconTypes)});
    // Resolves the indirection once, at loading. If a class maps "a" to "b" and questChestPoints
    // has 30 for "b", quests of difficulty "a" get 30. A mapping to a difficulty without points is
    // skipped.
    const PointsByDifficulty points = ByDifficulty(read.questChestPoints);
    for (const auto& [name, questClass] : read.classes) {
      const QuestType type = QuestUtils::StringToQuestType(name);
      if (type == QuestType::Null) continue;  // a type from a newer version
      // Creates the type's entry even if no row gets filled in. GetQuestChestPoints depends on
      // this to tell an unknown type from a known type that lacks a difficulty.
      PointsByDifficulty& own = segment.chestPoints[type];
      for (const auto& [difficulty, rewarded] : questClass.difficultyRewardsMapping)
        if (const auto row = points.find(QuestUtils::StringToQuestDifficulty(rewarded)); row != points.end())
          own[QuestUtils::StringToQuestDifficulty(difficulty)] = row->second;
    }
  }
  // Find falls back to the first segment, so an empty list must not be stored.
  if (segments.empty()) throw core::Format("quests/segments: is empty");
  _segments = std::move(segments);
}

// A group without a segment of its own gets the first one, so the order of the segments in the
// document matters. front() needs a list that is not empty, which holds after a successful
// UpdateConfig.
const MetagameQuestsConfig::Segment& MetagameQuestsConfig::Find(std::string_view group) const {
  const auto own = std::ranges::find(_segments, group, &Segment::group);
  return own == _segments.end() ? _segments.front() : *own;
}

int32_t MetagameQuestsConfig::GetQuestChestPoints(std::string_view group, QuestType type,
                                                  QuestDifficulty difficulty) const {
  const auto& points = Find(group).chestPoints;
  const auto own = points.find(type);
  // A type the segment doesn't list is worth 0, but a listed type without this difficulty is an
  // error in the configuration and throws below.
  if (own == points.end()) return 0;
  if (const auto row = own->second.find(difficulty); row != own->second.end()) return row->second;
  throw core::OutOfRange("quests/segments: there are no questChestPoints for quests of the class " +
                         std::string(QuestUtils::QuestTypeToString(type)) + " and difficulty " +
                         std::string(QuestUtils::QuestDifficultyToString(difficulty)));
}

void MetagameRewardTrackConfig::UpdateConfig(const json::Value& data) {
  constexpr json::Options options{.ignoreCase = true, .complete = true, .nullClears = true};
  const auto read = json::Read<RewardTrackDocument>(data["content"], options, "reward_track");
  _pointMultiplier = read.match.pointMultiplier;
  _claimValue = ByDifficulty(read.quest.claimValue);
  // Cleared first, because the loop only sets the types in the new document; types from an earlier
  // one would otherwise remain.
  _claimValueByClass = {};
  for (const auto& [name, points] : read.quest.claimValueByClass)
    if (const QuestType type = QuestUtils::StringToQuestType(name); type != QuestType::Null)
      _claimValueByClass[type] = ByDifficulty(points);
}

// The value for the class comes first, then the general one for the difficulty, then 0. With 5 for
// the class and 3 in general the result is 5; if the class lacks this difficulty, it is 3.
int32_t MetagameRewardTrackConfig::GetQuestPoints(QuestType type, QuestDifficulty difficulty) const {
  const auto own = _claimValueByClass.find(type);
  if (own != _claimValueByClass.end())
    if (const auto points = own->second.find(difficulty); points != own->second.end()) return points->second;
  const auto points = _claimValue.find(difficulty);
  return points == _claimValue.end() ? 0 : points->second;
}

}  // namespace metagame
