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
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/freekick/free_kick_match.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/match/match_exits.h"
#include "ui/screens/match/match_frame.h"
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

// He plays the event's champion with what he has on his own.
match::PlayerGameplayProfile GetFreeKickPlayer(const Services& services, const std::string& characterId) {
  constexpr const char* string = "33cdfa58-11a7-472b-a409-c3ce53375b6b";
  match::PlayerGameplayProfile player = DescribePlayer(services);
  const bool hasOther = characterId.find_first_not_of("0-") != characterId.npos;
  for (match::PlayerItem& item : player.EquippedItems) {
    if (item.Type == match::ItemType::STRING) item.Id = string;
    if (item.Type != match::ItemType::CHARACTER || !hasOther || item.Id == characterId) continue;
    item.Id = characterId;
    const auto deck = services->Caches->PlayerInventoryCache->GetSelectedDeckAndTabIndex(characterId).first;
    player.EquippedSkin = deck ? deck->Skin : "";
  }
  const auto champion = match::CreateAttributes(player, *services->Configs);
  player.AttributesWrapper.Physics->LeftHanded = champion.Physics->LeftHanded;
  return player;
}

// A match, and the lesson before the first one. It lasts as long as its player is away.
class FreeKickFactory final : public core::Object {
 public:
  explicit FreeKickFactory(const Services& services) : _services(services) {}

  core::Task<> StartMatch();
  core::Task<> Play(Lesson lesson);
  core::Task<> RejoinMatch();

 private:
  metagame::MetagameFreeKickCache& Event() const { return *_services->Caches->EventsCache->FreeKickCache(); }
  void Present(FreeKickMatchData record, FreeKickMatch::Callbacks callbacks);
  core::Task<> Learn(bool isForced);
  struct Played {
    modes::FreeKickSetup::State State;
    core::Ref<modes::FreeKickGameplayHUDViewController> HUD;  // the match's
  };
  core::Task<Played> PlayMatch();
  void MatchFinished(const MinigameFinishedMatch& finished) const;

  const Services _services;
  std::optional<FreeKickMatchData> _next;  // that is open, and not yet played
  std::shared_ptr<FreeKickMatch> _match;
  std::shared_ptr<MatchExits> _exits;
};

FreeKickMatchData ReadFreeKickMatch(const json::Value& data) {
  return json::Read<FreeKickMatchData>(data, json::Lenient, "free kick match");
}

core::Task<> FreeKickFactory::StartMatch() {
  const auto opening = OpenMinigameMatch(_services, kFreeKick);
  const json::Value match = co_await opening;
  _next = ReadFreeKickMatch(match);
}

void FreeKickFactory::Present(FreeKickMatchData record, FreeKickMatch::Callbacks callbacks) {
  const auto frame = core::Make<MatchFrame>(_services);
  frame->PresentLoading(MatchFrame::Build);
  _match = nullptr;  // the one before shows until now
  match::PlayerGameplayProfile player = GetFreeKickPlayer(_services, record.CharacterID);
  try {
    _match = core::Make<FreeKickMatch>(_services, frame, std::move(record), std::move(player),
                                       std::move(callbacks));
  } catch (...) {
    frame->Close();
    throw;
  }
}

core::Task<> FreeKickFactory::Learn(bool isForced) {
  const core::CompletionSource<> source;  // the match alone keeps it
  Present(FreeKickMatch::TutorialRecord(Event().CharacterID(), isForced),
          {.Learned = [source] { source.Complete(); }});
  return source.GetTask();
}

core::Task<FreeKickFactory::Played> FreeKickFactory::PlayMatch() {
  const core::CompletionSource<Played> source;  // likewise
  const auto track = [services = _services](const auto& state) {
    TrackMinigameMatch(services, state->ProgressReport());
  };
  Present(*std::exchange(_next, std::nullopt),
          {.Track = track, .Finish = [source](const auto& state, const auto& hud) {
             source.Complete({state, core::Ref<modes::FreeKickGameplayHUDViewController>(hud.get())});
           }});
  return source.GetTask();
}

void FreeKickFactory::MatchFinished(const MinigameFinishedMatch& finished) const {
  Event().EarnXP(finished.MatchXP);
  if (finished.FreeKickData)
    _services->Caches->FreeKickPassCache->ApplyMatchProgress(finished.FreeKickData->Goals);
}

core::Task<> ShowFreeKickEnd(modes::FreeKickGameplayHUDViewController& hud,
                             const match::FreeKickGameState& state) {
  const core::CompletionSource<> source;
  hud.ShowEndGamePopup(state.Score, state.MaxScore, [source] { source.Complete(); });
  return source.GetTask();
}

core::Task<> FreeKickFactory::Play(Lesson lesson) {
  const Services services = _services;
  services->HubRequests->NextPlace = kFreeKickMenu;
  core::Task<> left;
  {
    const core::CompletionSource<> source;
    left = source.GetTask();
    _exits = core::Make<MatchExits>(services, kFreeKickKind, [source] { source.Complete(); });
  }
  const auto exits = _exits;
  if (lesson != Lesson::None) {
    const core::Task<> learning = Learn(lesson == Lesson::First);
    co_await learning;
    co_await core::RealDelay(0);  // the match says so itself
    if (lesson == Lesson::Again) co_return exits->Leave();
    services->Caches->PlayerCache->SetSeen(Seen::FreeKickTutorial);
    exits->EndPlay();
    const core::Task<> starting = StartMatch();
    co_await starting.Ended();
    if (starting.HasFailed()) {
      services->Wireframe->ShowMessage(Localizer::Localize("unknown_error").Text);
      co_return exits->Leave();
    }
  }
  exits->BeginPlay();
  const core::Task<Played> playing = PlayMatch();
  const Played played = co_await playing;
  exits->EndPlay();
  co_await core::RealDelay(0);
  const auto finishing = FinishMinigameMatch(services, kFreeKick, played.State->FinishReport());
  const std::optional<MinigameFinishedMatch> finished = co_await finishing;
  if (!finished) co_return LeaveUnfinishedMinigameMatch(services, kFreeKick, *exits);
  MatchFinished(*finished);
  if (!played.HUD) co_return;  // the session has ended meanwhile
  const core::Task<> shown = ShowFreeKickEnd(*played.HUD, *played.State);
  co_await shown;
  co_await core::RealDelay(0);
  exits->ExitMatch();
  co_await left;
}

core::Task<> FreeKickFactory::RejoinMatch() {
  const Services services = _services;
  const auto frame = core::Make<MatchFrame>(services);
  {
    struct Closing {
      std::shared_ptr<MatchFrame> Frame;
      ~Closing() { Frame->Close(); }
    } const closing{frame};
    frame->PresentLoading(MatchFrame::Build);
    const auto asking = FindLeftMinigameMatch(services, kFreeKick);
    const std::optional<LeftMinigameMatch> left = co_await asking;
    if (!left) co_return;
    if (left->Finished) {  // its goals have come with the login
      services->HubRequests->NextPlace = kFreeKickMenu;
      co_return;
    }
    _next = ReadFreeKickMatch(left->Data);
    const core::Task<bool> arena =
        LoadTour(nullptr, services, *services->TourAssets, kFreeKickTour, TourDownloadReason::Match);
    co_await arena.Ended();  // without it another one stands in
  }
  const core::Task<> playing = Play(Lesson::None);
  co_await playing;
}

core::Task<> LeaveForFreeKick(core::Ref<ViewController> menu, Services services, Lesson lesson) {
  if (services->Matches->IsAway()) co_return;
  const core::Task<bool> loading =
      LoadTour(menu, services, *services->TourAssets, kFreeKickTour, TourDownloadReason::Match);
  co_await loading.Ended();
  if (!services || loading.HasFailed() || !loading.Get()) co_return;
  auto game = core::Make<FreeKickFactory>(services);
  if (lesson == Lesson::None) {
    const core::Task<> starting = game->StartMatch();
    co_await starting.Ended();
    if (!services) co_return;
    if (starting.HasFailed())
      co_return services->Wireframe->ShowMessage(Localizer::Localize("unknown_error").Text);
  }
  IHubMatches::Elsewhere match = [game = std::exchange(game, nullptr), lesson] { return game->Play(lesson); };
  const core::Task<> away = services->Matches->Play(std::move(match));
  co_await away;
}

}  // namespace

core::Task<> PlayFreeKick(core::Ref<ViewController> menu, Services services) {
  const bool isNew = !services->Caches->PlayerCache->HasSeen(Seen::FreeKickTutorial);
  return LeaveForFreeKick(std::move(menu), services, isNew ? Lesson::First : Lesson::None);
}
core::Task<> PlayFreeKickTutorial(core::Ref<ViewController> menu, Services services) {
  return LeaveForFreeKick(std::move(menu), services, Lesson::Again);
}

bool IsFreeKickMatchRunning() { return metagame::MiniGameHelpers::CanRejoinMinigameMatch(kFreeKick); }

core::Task<> RejoinFreeKick(Services services) {
  const auto game = core::Make<FreeKickFactory>(services);
  return services->Matches->Play([game] { return game->RejoinMatch(); });
}

}  // namespace ui
