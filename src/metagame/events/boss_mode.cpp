#include "metagame/events/boss_mode.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "net/metagame/failure.h"
#include "net/metagame/request_options.h"

using namespace metagame;

namespace {

// Documents describe targets as {"center": {"x", "z"}, "scale"}.
struct Center {
  float x = 0, z = 0;
};
struct Target {
  Center center;
  float scale = 1;
};
void ReadTarget(const json::Place& place, const json::Value& value, BossModeGiantTarget& target) {
  Target read;
  json::ReadInto(place, value, read);
  target = {read.center.x, read.center.z, read.scale};
}
json::Value WriteTarget(const BossModeGiantTarget& target) {
  return json::Object(
      {{"center", json::Object({{"x", target.X}, {"z", target.Z}})}, {"scale", target.Scale}});
}

}  // namespace

FIELDS(Center, {"x", &R::x}, {"z", &R::z})
FIELDS(Target, {"center", &R::center}, {"scale", &R::scale})
JSON_TYPE(BossModeGiantTarget, ReadTarget, WriteTarget)
FIELDS(BossModeReward, {"softCurrency", &R::SoftCurrency}, {"hardCurrency", &R::HardCurrency},
       {"items", &R::Items}, {"boosters", &R::Boosters}, {"chests", &R::Chests}, {"tickets", &R::Tickets},
       {"skins", &R::Skins})
FIELDS(BossModeGiantConfig, {"botInitialScale", &R::BotInitialScale},
       {"botInitialStats", &R::BotInitialStats}, {"botFinalStats", &R::BotFinalStats},
       {"shakeLevel", &R::ShakeLevel}, {"dynamicCourtTargets", &R::Targets},
       {"maxRallyTargets", &R::MaxRallyTargets})
FIELDS(BossModeStage, {"stage", &R::Stage}, {"difficulty", &R::DifficultyKey}, {"reward", &R::Reward},
       {"maxPoints", &R::MaxPoints}, {"botSkillType", &R::BotSkillType}, {"skinId", &R::SkinId},
       {"botDeck", &R::BotDeck}, {"botDeckLevelOffset", &R::BotDeckLevelOffset},
       {"arenaTourId", &R::ArenaTourId}, {"bossName", &R::BossName}, {"signatureMoveId", &R::SignatureMoveId},
       {"signatureMoveLevel", &R::SignatureMoveLevel},
       {"allowPlayerSignatureMove", &R::AllowPlayerSignatureMove}, {"playerStatMods", &R::PlayerStatMods},
       {"giant", &R::Giant})

namespace metagame {

using core::Preferences;

void MetagameBossModeCache::UpdateCache(const json::Value& data) {
  UpdateActiveEvent(std::make_shared<const EventItem>(data["eventItem"], _clock));
}

void MetagameBossModeCache::UpdateActiveEvent(Event event) {
  _event = std::move(event);
  _stages = ReadStages();
  NotifyObservers();
}

bool MetagameBossModeCache::IsAvailable() const {
  return _configuration->RemoteConfiguration().BossModeConfiguration.Enabled && _event && !_event->Ended();
}

std::string MetagameBossModeCache::Text(std::string_view key) const {
  const json::Value text = Metadata(key);
  return text.IsText() ? text.Text() : "";
}

BossModeType MetagameBossModeCache::BossModeType() const {
  return Text("bossModeType") == "lucky_block" ? BossModeType::LuckyBlock : BossModeType::Giant;
}

int32_t MetagameBossModeCache::CurrentStage() const {
  const json::Value stage = Metadata("currentStage");
  return stage.IsNull() ? 1 : json::Read<int32_t>(stage, json::Lenient, "currentStage");
}

bool MetagameBossModeCache::HasPendingReward() const {
  const json::Value pending = Metadata("hasPendingReward");
  return pending.IsBool() && pending.Bool();
}

// Removes everything but texts from a list of ids. Anything else than a list becomes an empty one.
static void KeepTexts(json::Value& record, std::string_view key) {
  if (!record.Contains(key)) return;
  const json::Value list = record[key];
  json::Value texts = json::Array();
  if (list.IsArray())
    for (const json::Value& item : list.Items())
      if (item.IsText()) texts.Add(item);
  record.Set(key, texts);
}

std::vector<BossModeStage> MetagameBossModeCache::ReadStages() const {
  std::vector<BossModeStage> stages;
  const json::Value list = Metadata("stages");
  if (list.IsNull()) return stages;
  if (!list.IsArray()) {
    logging::Error("[BossMode] Failed to read stages list: {0}", {json::Write(list)});
    return stages;
  }
  const int32_t current = CurrentStage();
  for (json::Value item : list.Items()) try {
      KeepTexts(item, "botDeck");
      if (json::Value reward = item["reward"]; reward.Contains("skins")) {
        KeepTexts(reward, "skins");
        item.Set("reward", reward);
      }
      auto stage = json::Read<BossModeStage>(item, json::Lenient, "stage");
      stage.State = stage.Stage < current    ? BossModeStageState::Completed
                    : stage.Stage == current ? BossModeStageState::Current
                                             : BossModeStageState::Locked;
      stages.push_back(std::move(stage));
    } catch (const core::Error& error) {
      logging::Error("[BossMode] Skipping malformed stage: {0}", {error.what()});
    }
  return stages;
}

// Some answers wrap their content in another object.
static json::Value RootPayload(const json::Value& data) {
  return data.Contains("payload") ? data["payload"] : data;
}

// For reports on matches that have ended. Reports that get lost are sent again; the back end counts each
// match once.
static net::MetagameClientQueueRequestOptions RetryOptions() {
  using Strategy = net::MetagameErrorHandlingStrategy;
  return {.ErrorHandlingStrategy = Strategy::Recover,  // gives the report an id, which all attempts share
          .CustomErrorHandlingStrategy =
              [losses = std::make_shared<int>()](const net::MetagameClientErrorResponse& error) {
                constexpr int most = 3;  // attempts; a lost report is no reason to restart the game
                return error.IsConnectionError() && ++*losses < most ? Strategy::Recover : Strategy::None;
              }};
}

// If all attempts to report the win get lost, it stays stored until ReportUnacknowledgedWin is called.
core::Task<bool> MetagameBossModeClient::CompleteStage(int32_t stage) {
  const std::string unheardWin = _pendingWinKey;  // this client may be gone when the answer comes
  Preferences::SetInt(unheardWin, stage);
  Preferences::Save();
  const auto request = _queue->RequestOffQueueAsync("metagame.bossModeHandler.completeStage",
                                                    json::Object({{"stage", stage}}), RetryOptions());
  co_await request.Ended();
  if (request.HasSucceeded() || net::IsRefusal(net::CodeOf(request))) {
    Preferences::Delete(unheardWin);
    Preferences::Save();
  }
  if (!request.HasSucceeded()) co_return false;
  const json::Value pending = RootPayload(request.Get())["hasPendingReward"];
  co_return pending.IsBool() && pending.Bool();
}

core::Task<bool> MetagameBossModeClient::ReportUnacknowledgedWin() {
  const int32_t stage = Preferences::GetInt(_pendingWinKey);
  return stage > 0 ? CompleteStage(stage) : core::Task<bool>::Completed(false);
}

core::Task<RewardList> MetagameBossModeClient::ClaimReward() {
  const auto claimer = _rewards;  // this client may be gone when the answer comes
  const json::Value answer = RootPayload(
      co_await _queue->RequestAsync("metagame.bossModeHandler.claimReward", json::Object(), net::kClaim));
  const json::Value rewards = answer["rewards"];
  RewardList list;
  if (!rewards.IsArray()) co_return list;
  for (const json::Value& item : rewards.Items()) try {
      list.push_back(json::Read<MinigameReward>(item, json::Lenient, "reward").ToReward());
    } catch (const core::Error& error) {
      logging::Error("[BossMode] Skipping malformed claim reward: {0}", {error.what()});
    }
  claimer->ClaimRewards(list);
  co_return list;
}

void MetagameBossModeClient::MatchFinished(json::Value match, const json::Value& result) {
  if (!result.IsNull()) match.Set("result", result);
  _queue->RequestOffQueue("metagame.bossModeHandler.matchFinished", RetryOptions(), match, nullptr, nullptr);
}

void MetagameBossModeClient::Tell(const std::string& method, const json::Value& parameters) {
  _queue->RequestOffQueue("metagame.bossModeHandler." + method, parameters, nullptr, nullptr);
}

}  // namespace metagame
