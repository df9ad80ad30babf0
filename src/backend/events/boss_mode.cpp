#include "backend/events/boss_mode.h"

#include "backend/events/event_calendar.h"
#include "backend/inventory.h"
#include "backend/matches/match_results.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {

constexpr const char* kBossMode = "boss_mode";

BossMode::BossMode(Services& services, Player& player)
    : _services(services), _player(player), _state(player.data["bossMode"]) {
  const CalendarEvent event = FindEvent(services, kBossMode);
  _rule = event.rule;
  if (!_state.IsObject()) _state = json::Object({{"rewards", json::Array()}, {"match", nullptr}});
  if (_state["event"] == json::Value(event.id)) return;
  _state.Set("event", event.id);  // unclaimed rewards and a match in progress are kept
  _state.Set("stage", 1);
}

void BossMode::Personalize(json::Value& events, Services& services, Player& player) {
  json::Value ongoing = json::Array();
  for (json::Value event : events.At("OngoingEvents").Items()) {
    if (event.At("Type") == json::Value(kBossMode)) {
      const BossMode own(services, player);
      json::Value metadata = event.At("Metadata");
      metadata.Set("currentStage", own._state.At("stage"));
      metadata.Set("hasPendingReward", own.HasPendingReward());
      event.Set("Metadata", metadata);
    }
    ongoing.Add(event);
  }
  events.Set("OngoingEvents", ongoing);
}

int64_t BossMode::LeastSeconds(const json::Value& stage) const {
  return kLeastSecondsPerPoint * _services.documents.Configs().MatchesConfig->GetPointsToWinMatch(
                                     "bossModeMatch", stage.At("arenaTourId").Text());
}

void BossMode::CheckStages() const {
  int64_t place = 0;
  for (const json::Value& stage : Stages().Items()) {
    // Without these, games couldn't begin the match.
    stage.At("botSkillType").Text(), _rule.At("metadata").At("giantCharacterId").Text();
    if (const int64_t number = stage.At("stage").Int(); number != ++place)
      throw core::Format("event_calendar/boss_mode/metadata/stages/stage: " + std::to_string(number) +
                         " must be " + std::to_string(place) + ", as players meet one giant after the other");
    LeastSeconds(stage);
    json::Read<metagame::PackReward>(stage.At("reward"));
  }
}

void BossMode::StartMatch() {
  if (!IsEventOpen(_services, _player, kBossMode))
    throw Refusal(foundation::TarrowCodes::Forbidden, "this event isn't open to you");
  _state.Set("match", json::Object({{"event", _state.At("event")},
                                    {"stage", _state.At("stage")},
                                    {"since", _services.clock.Now()}}));
  Save();
  Inventory inventory(_player, _services);
  if (const metagame::DeckRecord* deck = inventory.ActiveDeck()) {
    inventory.UseUp(std::string(deck->string));
    inventory.Save();
  }
}

void BossMode::UseEnergyDrink() {
  if (_state.At("match").IsNull()) return;
  Inventory inventory(_player, _services);
  inventory.UseUp(std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId));
  inventory.Save();
}

bool BossMode::CompleteStage(int32_t stage) {
  const json::Value number(stage), lastWin = _state["lastWin"];
  const int64_t now = _services.clock.Now();
  // A last win in the future doesn't count: the machine's clock was set back since.
  const bool hasWon = !lastWin.IsNull() && lastWin.Int() <= now;
  for (const json::Value& boss : Stages().Items()) {
    if (boss.At("stage") != number) continue;
    if (hasWon && now - lastWin.Int() < LeastSeconds(boss)) break;
    // If the game had no connection when the match began, the back end only hears of the match now.
    if (_state.At("stage") == number && _state["match"]["event"] != _state.At("event") &&
        IsEventOpen(_services, _player, kBossMode))
      StartMatch();
    const json::Value match = _state.At("match");
    if (match["stage"] != number) break;
    json::Value rewards = _state.At("rewards");
    rewards.Add(boss.At("reward"));
    _state.Set("rewards", rewards);
    _state.Set("match", nullptr);
    _state.Set("lastWin", now);
    if (match.At("event") == _state.At("event")) _state.Set("stage", stage + 1);
    Save();
  }
  return HasPendingReward();
}

json::Value BossMode::ClaimReward() {
  json::Value brought = json::Array();
  for (const json::Value& reward : _state.At("rewards").Items()) {
    const json::Value content =
        Wallet(_player).Grant(_services, json::Read<metagame::PackReward>(reward), kBossMode);
    for (const json::Value& entry : content.Items()) brought.Add(entry);
  }
  _state.Set("rewards", json::Array());
  Save();
  return brought;
}

}  // namespace backend
