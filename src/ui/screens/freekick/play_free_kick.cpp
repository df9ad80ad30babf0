#include "ui/screens/freekick/play_free_kick.h"

#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "match/assembly/matchmaking/player_attributes.h"
#include "match/model/free_kick_game_state.h"
#include "match/model/match_type.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/mini_game_memory.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "modes/free_kick/free_kick_hud.h"
#include "ui/screens/freekick/free_kick_match.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/match/minigame_match.h"

namespace ui {

using metagame::FreeKickMatchData;
using metagame::MinigameFinishedMatch;
using Seen = metagame::MetagamePlayerCache::Seen;

namespace {

constexpr const char* kFreeKick = "free_kick";
constexpr HubPlace kFreeKickMenu{MainHubTab::Events, configuration::MetagameEventType::FreeKick};
constexpr MatchKind kFreeKickKind{match::MatchType::MatchTypeFreeKick, nullptr, nullptr, kFreeKickMenu};

enum class Lesson : uint8_t { None, First, Again };

// The player plays as the event's champion, but with their own equipment.
match::PlayerGameplayProfile GetFreeKickPlayer(const Services& services, const std::string& characterId) {
  match::PlayerGameplayProfile player = DescribePlayer(services);
  const bool hasOther = characterId.find_first_not_of("0-") != characterId.npos;
  for (match::PlayerItem& item : player.EquippedItems) {
    if (item.Type == match::ItemType::STRING) item.Id = metagame::ItemConfigCollection::ROOKIE_STRING_ID;
    if (item.Type != match::ItemType::CHARACTER || !hasOther || item.Id == characterId) continue;
    item.Id = characterId;
    const auto deck = services->Caches->PlayerInventoryCache->GetSelectedDeckAndTabIndex(characterId).first;
    player.EquippedSkin = deck ? deck->Skin : "";
  }
  const auto champion = match::CreateAttributes(player, *services->Configs);
  player.AttributesWrapper.Physics->LeftHanded = champion.Physics->LeftHanded;
  return player;
}

// A match, and the tutorial before the first one.
class FreeKick final : public Minigame {
 public:
  explicit FreeKick(const Services& services, Lesson lesson = Lesson::None)
      : Minigame(services, {kFreeKick, kFreeKickTour, kFreeKickKind}), _lesson(lesson) {}

 protected:
  bool HasLesson() const override { return _lesson != Lesson::None; }
  core::Task<bool> RunLesson() override;
  metagame::MetagameFreeKickCache& Event() const override {
    return *_services->Caches->EventsCache->FreeKickCache();
  }
  void ReadMatch(const json::Value& data) override {
    _next = json::Read<FreeKickMatchData>(data, json::Lenient, "free kick match");
  }
  core::Task<> PlayMatch() override;
  json::Value FinishReport() override { return _state->FinishReport(); }
  core::Task<bool> ShowEnd(const MinigameFinishedMatch& finished) override;
  std::string Outfit() const override;

 private:
  void Present(FreeKickMatchData record, FreeKickMatch::Callbacks callbacks);
  core::Task<> PlayLesson();

  const Lesson _lesson;
  std::optional<FreeKickMatchData> _next;                    // opened by the back end, but not yet played
  modes::FreeKickSetup::State _state;                        // of the last match
  core::Ref<modes::FreeKickGameplayHUDViewController> _hud;  // of the last match
};

// `_next` may be a match that the player left in an earlier week, with another champion.
std::string FreeKick::Outfit() const {
  return GetFreeKickPlayer(_services, _next ? _next->CharacterID : Event().CharacterID()).EquippedSkin;
}

void FreeKick::Present(FreeKickMatchData record, FreeKickMatch::Callbacks callbacks) {
  ShowMatch([&](std::shared_ptr<MatchFrame> frame) {
    match::PlayerGameplayProfile player = GetFreeKickPlayer(_services, record.CharacterID);
    return core::Make<FreeKickMatch>(_services, std::move(frame), std::move(record), std::move(player),
                                     std::move(callbacks));
  });
}

core::Task<> FreeKick::PlayLesson() {
  const core::CompletionSource<> source;  // the match holds the only copy, so the task is cancelled with it
  Present(FreeKickMatch::TutorialRecord(Event().CharacterID(), _lesson == Lesson::First),
          {.Learned = [source] { source.Complete(); }});
  return source.GetTask();
}

core::Task<bool> FreeKick::RunLesson() {
  const core::Task<> learning = PlayLesson();
  co_await learning;
  co_await core::RealDelay(0);  // the match has resumed this coroutine: let its call return first
  if (_lesson == Lesson::Again) co_return false;
  _services->Caches->PlayerCache->SetSeen(Seen::FreeKickTutorial);
  co_return true;
}

core::Task<> FreeKick::PlayMatch() {
  const core::CompletionSource<> source;  // the match holds the only copy, so the task is cancelled with it
  const auto track = [services = _services](const auto& state) {
    TrackMinigameMatch(services, state->ProgressReport());
  };
  const auto finish = [self = core::Ref<FreeKick>(this), source](const auto& state, const auto& hud) {
    self->_state = state;
    self->_hud = hud;
    source.Complete();
  };
  Present(*std::exchange(_next, std::nullopt), {.Track = track, .Finish = finish});
  return source.GetTask();
}

core::Task<> ShowFreeKickEnd(modes::FreeKickGameplayHUDViewController& hud,
                             const match::FreeKickGameState& state) {
  const core::CompletionSource<> source;
  hud.ShowEndGamePopup(state.Score, state.MaxScore, [source] { source.Complete(); });
  return source.GetTask();
}

core::Task<bool> FreeKick::ShowEnd(const MinigameFinishedMatch& finished) {
  Event().EarnXP(finished.MatchXP);
  if (finished.FreeKickData)
    _services->Caches->FreeKickPassCache->ApplyMatchProgress(finished.FreeKickData->Goals);
  const core::Task<> shown = ShowFreeKickEnd(*_hud, *_state);
  co_await shown;
  co_await core::RealDelay(0);
  co_return false;
}

}  // namespace

core::Task<> PlayFreeKick(core::Ref<ViewController> menu, Services services) {
  const bool isNew = !services->Caches->PlayerCache->HasSeen(Seen::FreeKickTutorial);
  return Minigame::Begin(std::move(menu), services,
                         core::Make<FreeKick>(services, isNew ? Lesson::First : Lesson::None));
}
core::Task<> PlayFreeKickTutorial(core::Ref<ViewController> menu, Services services) {
  return Minigame::Begin(std::move(menu), services, core::Make<FreeKick>(services, Lesson::Again));
}

bool IsFreeKickMatchRunning() { return metagame::MiniGameHelpers::CanRejoinMinigameMatch(kFreeKick); }

core::Task<> RejoinFreeKick(Services services) {
  return Minigame::Rejoin(services, core::Make<FreeKick>(services));
}

}  // namespace ui
