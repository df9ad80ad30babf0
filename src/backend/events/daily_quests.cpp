#include "backend/events/daily_quests.h"

#include "backend/draw.h"
#include "backend/events/event_calendar.h"
#include "backend/events/quest_limits.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

using foundation::TarrowCodes;
using metagame::Quest;

constexpr int64_t kDay = 86400;

struct Stored {
  int64_t day = 0;
  std::string season;
  int32_t rerolls = 0, videoRerolls = 0;
  json::Value active = json::Array(), seasonal = json::Array(), unclaimedExpired = json::Array();
  std::vector<std::string> swapped;
};

struct SeasonalQuest {
  std::string templateId, questClass;
  int32_t targetScore = 0;
  metagame::PackReward rewards;
};

json::Value Write(const std::vector<Quest>& quests) {
  json::Value list = json::Array();
  for (const Quest& quest : quests) list.Add(quest.Write());
  return list;
}

bool IsOneOf(const json::Value& list, std::string_view text) {
  return std::ranges::any_of(list.Items(), [&](const json::Value& item) { return item.Text() == text; });
}

}  // namespace
}  // namespace backend

FIELDS(backend::Stored, {"day", &R::day}, {"season", &R::season}, {"rerolls", &R::rerolls},
       {"videoRerolls", &R::videoRerolls}, {"active", &R::active}, {"seasonal", &R::seasonal},
       {"unclaimedExpired", &R::unclaimedExpired}, {"swapped", &R::swapped, json::Optional})
FIELDS(backend::DailyQuests::Kind, {"templateId", &R::templateId},
       {"minTourId", &R::minTourId, json::Optional}, {"event", &R::event, json::Optional},
       {"parameters", &R::parameters, json::Optional}, {"targets", &R::targets, json::Optional})
FIELDS(backend::SeasonalQuest, {"templateId", &R::templateId}, {"class", &R::questClass},
       {"targetScore", &R::targetScore}, {"rewards", &R::rewards})

namespace backend {

DailyQuests::DailyQuests(Player& player, Services& services)
    : _player(player), _services(services), _rules(services.documents.Content("daily_quests")) {
  const json::Value& data = player.data["quests"];
  const auto stored = data.IsNull() ? Stored() : json::Read<Stored>(data, json::Lenient, "quests");
  _day = stored.day;
  _season = stored.season;
  _rerolls = stored.rerolls;
  _videoRerolls = stored.videoRerolls;
  _swapped = stored.swapped;
  _active = Read(stored.active);
  _seasonal = Read(stored.seasonal);
  _unclaimedExpired = Read(stored.unclaimedExpired);
  Renew();
}

void DailyQuests::Renew() {
  const int64_t day = _services.clock.Now() / kDay;
  const std::string season = FindEvent(_services, "season").id;
  if (day == _day && season == _season) return;
  const bool hasPremium = Wallet(_player).HasPremium(_services.clock);
  const auto end = [&](Quests& quests) {
    std::ranges::copy_if(quests, std::back_inserter(_unclaimedExpired), [&](const Quest& quest) {
      return quest.Claimable() && (hasPremium || !quest.IsPremium());
    });
    quests.clear();
  };
  if (std::exchange(_season, season) != season) {
    end(_seasonal);
    _seasonal = SeasonalQuests();
  }
  if (std::exchange(_day, day) != day) {
    _rerolls = _videoRerolls = 0;
    _swapped.clear();
    end(_active);
    for (const json::Member& difficulty : _rules.At("rewards").Members())
      _active.push_back(Draw(difficulty.key, 0));
  }
  Save();
}

// Returns the kinds of quests that the player can finish today and doesn't have yet. Those that the player has
// exchanged today are only among them if there are no others.
std::vector<DailyQuests::Kind> DailyQuests::OpenKinds(size_t difficulty) const {
  const int32_t tour = Wallet(_player).HighestTour(_services).TourNumber;
  const QuestLimits limits(_player, _services);
  std::vector<Kind> open;
  for (Kind& kind : json::Read<std::vector<Kind>>(_rules.At("kinds"), json::Complete, "daily_quests/kinds")) {
    if (kind.targets.size() != _rules.At("rewards").Size())
      throw core::Format("daily_quests/kinds/" + kind.templateId + ": each difficulty has a target");
    bool isOpen = !IsOneOf(_rules.At("closed"), kind.templateId) &&
                  std::ranges::find(_active, kind.templateId, &Quest::TemplateId) == _active.end() &&
                  kind.targets.at(difficulty) <= limits.Of(kind.templateId);
    if (!kind.minTourId.empty())
      isOpen &= tour >= _services.documents.Configs().TourConfig->GetTourById(kind.minTourId).TourNumber;
    if (!kind.event.empty()) isOpen &= limits.CanEnter(kind.event);
    for (auto& [name, value] : kind.parameters) {
      if (value == "<tour>")
        value = std::to_string(Wallet(_player).BagTour(_services).TourNumber);  // where the player plays
      if (value != "<owned>") continue;
      const std::vector<std::string> owned = limits.OwnedOf(name, kind.targets.at(difficulty));
      isOpen &= !owned.empty();
      if (isOpen) value = owned[size_t(_services.random.Next()) % owned.size()];
    }
    if (isOpen) open.push_back(std::move(kind));
  }
  if (open.empty()) throw core::Format("daily_quests/kinds: there are too few quests");
  RemoveUnlessAll(open, [&](const Kind& kind) { return std::ranges::count(_swapped, kind.templateId) > 0; });
  return open;
}

Quest DailyQuests::Draw(const std::string& difficulty, int32_t number) const {
  Quest quest;
  quest.Difficulty = metagame::QuestUtils::StringToQuestDifficulty(difficulty);
  const std::vector<Kind> kinds = OpenKinds(size_t(quest.Difficulty));
  const Kind& kind = kinds[size_t(_services.random.Next()) % kinds.size()];
  quest.TemplateId = kind.templateId;
  quest.Parameters = kind.parameters;
  quest.Type = metagame::QuestType::Daily;
  quest.TargetScore = kind.targets.at(size_t(quest.Difficulty));
  quest.Id = std::to_string(_day) + "-" + difficulty + (number ? "-" + std::to_string(number) : "");
  quest.SeasonId = _season;
  quest.Rewards.Reward = json::Read<metagame::PackReward>(_rules.At("rewards").At(difficulty));
  quest.ExpiresAtUnixTimestamp = (_day + 1) * kDay;
  return quest;
}

DailyQuests::Quests DailyQuests::SeasonalQuests() const {
  Quests quests;
  for (const SeasonalQuest& rule : json::Read<std::vector<SeasonalQuest>>(
           _rules.At("seasonal"), json::Complete, "daily_quests/seasonal")) {
    Quest& quest = quests.emplace_back();
    quest.Id = _season + "-" + std::to_string(quests.size());
    quest.TemplateId = rule.templateId;
    quest.SeasonId = _season;
    quest.Type = metagame::QuestUtils::StringToQuestType(rule.questClass);
    quest.Difficulty = metagame::QuestDifficulty::Hard;
    quest.TargetScore = rule.targetScore;
    quest.Rewards.Reward = rule.rewards;
    quest.ExpiresAtUnixTimestamp = FindEvent(_services, "season").end;
  }
  return quests;
}

DailyQuests::Quests DailyQuests::Read(const json::Value& list) const {
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  const std::string& group = _services.documents.Settings().QuestConfiguration.Group;
  Quests quests;
  for (const json::Value& quest : list.Items())
    quests.push_back(Quest::Read(quest, *configs.QuestsConfig, *configs.RewardTrackConfig, group));
  return quests;
}

void DailyQuests::Save() {
  _player.data.Set("quests", json::From(Stored{_day, _season, _rerolls, _videoRerolls, Write(_active),
                                               Write(_seasonal), Write(_unclaimedExpired), _swapped}));
}

// Throws for an unknown parameter or value: a quest with one couldn't be finished.
static void CheckParameter(const std::string& place, const std::string& name, const std::string& value) {
  // Parameters with a single value here may also name a tour, card or outfit.
  const std::map<std::string, std::vector<std::string_view>, std::less<>> known = {
      {"tourNumber", {"<tour>"}},
      {"playerCharacter", {"<owned>"}},
      {"playerString", {"<owned>"}},
      {"playerSkin", {"<owned>"}},
      {"playerStrokeType", {"serve", "volley", "backhand", "forehand"}},
      {"playerStringSkill", {"critical", "long_catch", "quick_catch", "<owned>"}}};
  const auto values = known.find(name);
  if (values == known.end()) throw core::Format(place + ": there is no parameter " + name);
  const bool mayBeOther = values->second.size() == 1 && !value.starts_with('<');
  if (!mayBeOther && !std::ranges::count(values->second, value))
    throw core::Format(place + "/" + name + ": there is no " + value + ". Write " +
                       core::Join(values->second, " or "));
}

void DailyQuests::Check() const {
  Answer();
  const auto& known = _services.documents.Configs().QuestsConfig->QuestIconTypes(
      _services.documents.Settings().QuestConfiguration.Group);
  const auto check = [&](const std::string& place, const std::string& id) {
    Quest quest;
    quest.TemplateId = id;
    if (!known.contains(quest.BaseTemplateId())) throw core::Format(place + ": there are no quests " + id);
  };
  for (const json::Value& id : _rules.At("closed").Items()) check("daily_quests/closed", id.Text());
  for (const char* list : {"kinds", "seasonal"})
    for (const json::Value& kind : _rules.At(list).Items()) {
      const std::string place = std::string("daily_quests/") + list, &id = kind.At("templateId").Text();
      check(place, id);
      if (const json::Value* parameters = kind.Find("parameters"))
        for (const auto& [name, value] : parameters->Members())
          CheckParameter(place + "/" + id, name, value.Text());
    }
}

json::Value DailyQuests::Answer() const {
  const int64_t videos = std::max<int64_t>(_rules.At("videoRerolls").Int() - _videoRerolls, 0);
  Quests unclaimed = _unclaimedExpired;
  // Quests of the pass wait until the player has one again.
  if (!Wallet(_player).HasPremium(_services.clock)) std::erase_if(unclaimed, &Quest::IsPremium);
  const bool hasFormerSeason =
      std::ranges::any_of(unclaimed, [&](const Quest& quest) { return quest.IsFromPreviousSeason(_season); });
  return json::Object({{"lockedBySeasonChange", hasFormerSeason},
                       {"rerollCount", _rerolls},
                       {"activeQuests", Write(_active)},
                       {"seasonalQuests", Write(_seasonal)},
                       {"unclaimedExpiredQuests", Write(unclaimed)},
                       {"remainingAdVideosByPlacement", json::Object({{"questRerollVideoAds", videos}})}});
}

// Wins in a higher tour count, too: players who have moved on can't go back to finish a quest.
static bool CountsFor(const QuestDeed& deed, const Quest& quest) {
  if (quest.Parameters.empty()) return true;
  const std::string& wanted = quest.Parameters.AtIndex(0).second;
  const auto number = [](std::string_view tour) { return core::ParseNumber<int32_t>(tour).value_or(0); };
  return deed.templateId == "WinMatchesInTour" ? number(deed.about) >= number(wanted) : deed.about == wanted;
}

void DailyQuests::Count(const std::vector<QuestDeed>& deeds) {
  Quests progressed;
  for (Quests* quests : {&_active, &_seasonal})
    for (Quest& quest : *quests) {
      const int32_t before = quest.Score;
      for (const QuestDeed& deed : deeds)
        if (deed.templateId == quest.BaseTemplateId() && CountsFor(deed, quest))
          quest.Score += std::clamp(deed.count, 0, quest.TargetScore - quest.Score);
      if (quest.Score > before) progressed.push_back(quest);
    }
  if (progressed.empty()) return;
  Save();
  _services.push(_player.id, "metagame.questsHandler.questsProgress",
                 json::Object({{"updatedPlayerQuests", Write(progressed)}}));
}

void DailyQuests::Reroll(const std::string& id, bool isForVideo) {
  const auto quest = std::ranges::find(_active, id, &Quest::Id);
  if (quest == _active.end()) throw Refusal(TarrowCodes::BadRequest, "there is no such quest any more");
  if (quest->Completed()) throw Refusal(TarrowCodes::BadRequest, "the quest is finished");
  const metagame::MetagameQuestsConfig& config = *_services.documents.Configs().QuestsConfig;
  const std::string& group = _services.documents.Settings().QuestConfiguration.Group;
  const int64_t limit = isForVideo ? _rules.At("videoRerolls").Int()
                        : Wallet(_player).HasPremium(_services.clock)
                            ? config.PremiumMaxNumberOfRerolls(group)
                            : config.FreeMaxNumberOfRerolls(group);
  const bool isLimited =
      !isForVideo || _services.documents.Settings().AdsConfiguration.EnableRewardedDailyLimit;
  int32_t& used = isForVideo ? _videoRerolls : _rerolls;
  if (isLimited && used >= limit)
    throw Refusal(TarrowCodes::TooManyRequests, "no more quests can be exchanged today");
  ++used;
  _swapped.push_back(quest->TemplateId);
  *quest = Draw(std::string(metagame::QuestUtils::QuestDifficultyToString(quest->Difficulty)),
                _rerolls + _videoRerolls);
  Save();
}

Quest DailyQuests::Claim(const std::string& id) {
  const auto check = [&](const Quest& quest) {
    if (quest.Claimed) throw Refusal(TarrowCodes::AlreadyClaimed, "the quest has been claimed");
    if (!quest.Completed()) throw Refusal(TarrowCodes::Forbidden, "the quest isn't finished");
    if (quest.IsPremium() && !Wallet(_player).HasPremium(_services.clock))
      throw Refusal(TarrowCodes::Forbidden, "only for subscribers");
  };
  for (Quests* quests : {&_active, &_seasonal, &_unclaimedExpired}) {
    const auto quest = std::ranges::find(*quests, id, &Quest::Id);
    if (quest == quests->end()) continue;
    check(*quest);
    quest->Claimed = true;
    const Quest claimed = *quest;
    if (quests == &_unclaimedExpired) quests->erase(quest);
    Save();
    return claimed;
  }
  throw Refusal(TarrowCodes::NotFound, "there is no such quest");
}

}  // namespace backend
