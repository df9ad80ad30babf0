#include "backend/events/minigames.h"

#include "backend/events/daily_quests.h"
#include "backend/events/event_calendar.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "foundation/values/generators.h"
#include "metagame/model/case_converter.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config.h"

namespace backend {

using foundation::TarrowCodes;

constexpr const char* kTypes[] = {"pop_a_barrel", "free_kick"};

// Clients name prizes by their kind, the wallet by their id.
static std::string IdOf(const metagame::MilestoneReward& reward, std::string_view tour) {
  using enum metagame::RewardKind;
  switch (reward.RewardKind) {
    case Coins: return "softCurrency";
    case Gems: return "hardCurrency";
    case Chest:
      return metagame::BagRewardConfig::CreateBagRewardId(metagame::BagConfigType::MatchBag, tour,
                                                          reward.RewardGroup);
    default: return reward.FixedRewardID;
  }
}

Minigame::Minigame(Services& services, Player& player, const std::string& type)
    : _services(services), _player(player), _type(type), _rules(services.documents.Content("minigames")) {
  if (std::ranges::find(kTypes, type) == std::end(kTypes))
    throw Refusal(TarrowCodes::NotFound, "there is no minigame " + type);
  _state = player.data["minigames"][type];
  const std::string event = FindEvent(services, type).id;
  if (!_state.IsObject() || _state["event"] != json::Value(event)) {
    _state = json::Object({{"event", event}, {"points", 0}, {"claimed", 0}});
    Wallet(player).Add(type, _rules.At("firstTickets").Int());
    Save();
  }
  _progression.CurrentXP = static_cast<int32_t>(_state.At("points").Int());
  _progression.Milestones = json::Read<std::vector<metagame::MinigameMilestone>>(
      Rule("milestones"), json::Lenient, "minigames/" + type);
  for (metagame::MinigameMilestone& milestone : _progression.Milestones)
    milestone.Claimed = milestone.RequiredXP <= _state.At("claimed").Int();
}

void Minigame::Join(Services& services, Player& player) {
  for (const char* type : kTypes) Minigame(services, player, type);
}

void Minigame::Save() {
  json::Value all = _player.data["minigames"];
  if (!all.IsObject()) all = json::Object();
  all.Set(_type, _state);
  _player.data.Set("minigames", all);
}

json::Value Minigame::Template() const {
  json::Value answer = json::Object({{"playerProgression", json::From(_progression)},
                                     {"entryTokensPerLevel", _rules.At("entryTokensPerLevel")}});
  const json::Value events = VisibleEvents(_services).At("OngoingEvents");
  for (const json::Value& event : events.Items())
    if (event.At("Type").Text() == _type) answer.Set("eventItem", event);
  return answer;
}

json::Value Minigame::Start() {
  const std::string level = std::to_string(_progression.GetPlayerLevel());
  Wallet(_player).Pay(_type, _rules.At("entryTokensPerLevel").At(level).Int());
  _state.Set("match", json::Object({{"matchId", foundation::GuidGenerator().GenerateId()}}));
  Save();
  return Rejoin();
}

json::Value Minigame::Rejoin() const {
  if (_state["match"].IsNull()) return json::Object();
  return json::Object({{"matchData", _state["match"]}});
}

void Minigame::Track(const json::Value& report) {
  json::Value match = _state["match"];
  if (match.IsNull()) throw Refusal(TarrowCodes::NotFound, "no match is open");
  for (const char* part : {"result", "validation", "metadata", "gameTicks"})
    if (report.Contains(part)) match.Set(part, report[part]);
  _state.Set("match", match);
  Save();
}

json::Value Minigame::Finish(const json::Value& report) {
  const json::Value match = _state["match"], finished = _state["finished"], id = report["matchId"];
  // A client that hasn't heard the answer asks again.
  if (!id.IsNull() && finished["matchId"] == id) return json::Object({{"finishedMatch", finished["answer"]}});
  if (match.IsNull() || match["matchId"] != id) throw Refusal(TarrowCodes::NotFound, "this match isn't open");

  const json::Value result = report["result"], weights = Rule("points");
  const int64_t most = Rule("maximumPoints").Int();
  int64_t points = 0;
  for (const auto& [counter, weight] : weights.Members())
    if (result[counter].GetKind() == json::Kind::Int)
      points += std::clamp<int64_t>(result[counter].Int(), 0, most) * weight.Int();
  points = std::min(points, most);

  json::Value answer = json::Object({{"matchXP", points}, {"matchRewards", json::Array()}});
  if (_type == "free_kick") answer.Set("freeKickData", json::Object({{"goals", result["goals"]}}));
  _state.Set("points", _progression.CurrentXP + points);
  _state.Set("finished", json::Object({{"matchId", id}, {"answer", answer}}));
  _state.Remove("match");
  Save();
  const std::string played = "Play" + metagame::CaseConverter::ToPascalCase(_type) + "Matches";
  DailyQuests(_player, _services).Count({{played}});
  return json::Object({{"finishedMatch", answer}});
}

json::Value Minigame::ClaimUpTo(int32_t points) {
  if (points > _progression.CurrentXP) throw Refusal(TarrowCodes::Forbidden, "that isn't reached yet");
  Wallet wallet(_player);
  const std::string& tour = wallet.HighestTour(_services).TourId;
  json::Value rewards = json::Array();
  int32_t claimed = static_cast<int32_t>(_state.At("claimed").Int());
  for (const metagame::MinigameMilestone& milestone : _progression.Milestones) {
    if (milestone.Claimed || milestone.RequiredXP > points) continue;
    claimed = milestone.RequiredXP;
    for (const metagame::MilestoneReward& reward : milestone.Rewards)
      rewards.Add(json::Object({{"id", IdOf(reward, tour)}, {"quantity", reward.Amount}}));
  }
  if (rewards.Size() == 0) throw Refusal(TarrowCodes::AlreadyClaimed, "there is nothing to claim");
  _state.Set("claimed", claimed);
  Save();
  return wallet.Grant(_services, rewards, "minigame");
}

}  // namespace backend
