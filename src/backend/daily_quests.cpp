#include "backend/daily_quests.h"

#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

using foundation::TarrowCodes;
using metagame::Quest;

constexpr int64_t kDay = 86400;
constexpr const char* kGroup = "default";

struct Stored {
  int64_t day = 0;
  int32_t rerolls = 0, videoRerolls = 0;
  json::Value active = json::Array(), unclaimedExpired = json::Array();
};
struct Rule {
  std::string templateId;
  int32_t targetScore = 0;
  metagame::PackReward rewards;
};

json::Value Write(const std::vector<Quest>& quests) {
  json::Value list = json::Array();
  for (const Quest& quest : quests) list.Add(quest.Write());
  return list;
}

}  // namespace
}  // namespace backend

FIELDS(backend::Stored, {"day", &R::day}, {"rerolls", &R::rerolls}, {"videoRerolls", &R::videoRerolls},
       {"active", &R::active}, {"unclaimedExpired", &R::unclaimedExpired})
FIELDS(backend::Rule, {"templateId", &R::templateId}, {"targetScore", &R::targetScore},
       {"rewards", &R::rewards})

namespace backend {

DailyQuests::DailyQuests(Player& player, Services& services)
    : _player(player), _services(services), _rules(services.documents.Content("daily_quests")) {
  const json::Value& data = player.data["quests"];
  const auto stored = data.IsNull() ? Stored() : json::Read<Stored>(data, json::Lenient, "quests");
  _active = Read(stored.active);
  _unclaimedExpired = Read(stored.unclaimedExpired);
  _day = services.clock.Now() / kDay;
  if (stored.day == _day) {
    _rerolls = stored.rerolls;
    _videoRerolls = stored.videoRerolls;
    return;
  }
  std::ranges::copy_if(_active, std::back_inserter(_unclaimedExpired), &Quest::Claimable);
  _active.clear();
  for (const json::Member& difficulty : _rules.At("quests").Members())
    _active.push_back(Draw(difficulty.key, 0));
  Save();
}

Quest DailyQuests::Draw(const std::string& difficulty, size_t number) const {
  const auto rules = json::Read<std::vector<Rule>>(_rules.At("quests")[difficulty], json::Complete,
                                                   "daily_quests/" + difficulty);
  if (rules.empty()) throw core::Format("daily_quests/" + difficulty + ": there are no quests");
  const Rule& rule = rules[number % rules.size()];
  Quest quest;
  quest.Id = std::to_string(_day) + "-" + difficulty + (number ? "-" + std::to_string(number) : "");
  quest.TemplateId = rule.templateId;
  quest.Type = metagame::QuestType::Daily;
  quest.Difficulty = metagame::QuestUtils::StringToQuestDifficulty(difficulty);
  quest.TargetScore = rule.targetScore;
  quest.Rewards.Reward = rule.rewards;
  quest.ExpiresAtUnixTimestamp = (_day + 1) * kDay;
  return quest;
}

DailyQuests::Quests DailyQuests::Read(const json::Value& list) const {
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  Quests quests;
  for (const json::Value& quest : list.Items())
    quests.push_back(Quest::Read(quest, *configs.QuestsConfig, *configs.RewardTrackConfig, kGroup));
  return quests;
}

void DailyQuests::Save() {
  _player.data.Set(
      "quests", json::From(Stored{_day, _rerolls, _videoRerolls, Write(_active), Write(_unclaimedExpired)}));
}

json::Value DailyQuests::Answer() const {
  const int64_t videos = std::max<int64_t>(_rules.At("videoRerolls").Int() - _videoRerolls, 0);
  return json::Object({{"lockedBySeasonChange", false},
                       {"rerollCount", _rerolls},
                       {"activeQuests", Write(_active)},
                       {"seasonalQuests", json::Array()},
                       {"unclaimedExpiredQuests", Write(_unclaimedExpired)},
                       {"remainingAdVideosByPlacement", json::Object({{"questRerollVideoAds", videos}})}});
}

void DailyQuests::CountWin() {
  Quests progressed;
  for (Quest& quest : _active)
    if (!quest.Completed()) {
      ++quest.Score;
      progressed.push_back(quest);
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
  const int64_t limit = isForVideo ? _rules.At("videoRerolls").Int()
                        : Wallet(_player).HasPremium(_services.clock)
                            ? config.PremiumMaxNumberOfRerolls(kGroup)
                            : config.FreeMaxNumberOfRerolls(kGroup);
  int32_t& used = isForVideo ? _videoRerolls : _rerolls;
  if (used >= limit) throw Refusal(TarrowCodes::TooManyRequests, "no more quests can be exchanged today");
  ++used;
  *quest = Draw(std::string(metagame::QuestUtils::QuestDifficultyToString(quest->Difficulty)),
                _rerolls + _videoRerolls);
  quest->Rerolled = true;
  Save();
}

Quest DailyQuests::Claim(const std::string& id) {
  const auto check = [](const Quest& quest) {
    if (quest.Claimed) throw Refusal(TarrowCodes::AlreadyClaimed, "the quest has been claimed");
    if (!quest.Completed()) throw Refusal(TarrowCodes::Forbidden, "the quest isn't finished");
  };
  Quest claimed;
  if (const auto quest = std::ranges::find(_active, id, &Quest::Id); quest != _active.end()) {
    check(*quest);
    quest->Claimed = true;
    claimed = *quest;
  } else {
    const auto expired = std::ranges::find(_unclaimedExpired, id, &Quest::Id);
    if (expired == _unclaimedExpired.end()) throw Refusal(TarrowCodes::NotFound, "there is no such quest");
    claimed = *expired;
    _unclaimedExpired.erase(expired);
  }
  Save();
  return claimed;
}

}  // namespace backend
