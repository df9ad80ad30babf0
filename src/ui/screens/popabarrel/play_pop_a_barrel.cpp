#include "ui/screens/popabarrel/play_pop_a_barrel.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "match/assembly/matchmaking/player_attributes.h"
#include "match/model/match_type.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/mini_game_memory.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/rewards/pending_rewards.h"
#include "ui/framework/present_until_closed.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/match/match_exits.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/match/minigame_match.h"
#include "ui/screens/matchmaking/match_strings.h"
#include "ui/screens/popabarrel/match_summary.h"
#include "ui/screens/popabarrel/pop_a_barrel_match.h"

namespace ui {

using match::PopABarrelMatchData;
using metagame::MinigameFinishedMatch;
using metagame::RewardOrigin;
using State = std::shared_ptr<match::PopABarrelGameState>;

namespace {

constexpr std::string_view kPopABarrel = match::MatchType::MatchTypePopABarrel;
constexpr HubPlace kPopABarrelMenu{MainHubTab::Events, configuration::MetagameEventType::PopABarrel};
constexpr MatchKind kPopABarrelKind{kPopABarrel, nullptr, nullptr, kPopABarrelMenu};

void ShowError(const Services& services, std::string_view key) {
  services->Wireframe->ShowMessage(Localizer::Localize(key).Text);
}

// A match with all the time that its player buys. It lasts as long as he is away.
class PopABarrelFactory final : public core::Object {
 public:
  explicit PopABarrelFactory(const Services& services) : _services(services) {}

  core::Task<> StartMatch(bool isContinue, int32_t extraRounds);
  core::Task<> Play();
  core::Task<> RejoinMatch();

 private:
  metagame::MetagamePopABarrelCache& Event() const {
    return *_services->Caches->EventsCache->PopABarrelCache();
  }
  match::PlayerGameplayProfile GetProfile() const;
  core::Task<State> PlayMatch();
  void MatchFinished(const MinigameFinishedMatch& finished) const;
  void UpdateCaches(const MinigameFinishedMatch& finished, const match::PopABarrelGameState& state) const;
  core::Task<bool> ShowSummary(const match::PopABarrelGameState& state);

  const Services _services;
  std::optional<PopABarrelMatchData> _next;  // that is open, and not yet played
  std::shared_ptr<PopABarrelMatch> _match;
  std::shared_ptr<MatchExits> _exits;
};

core::Task<> PopABarrelFactory::StartMatch(bool isContinue, int32_t extraRounds) {
  const auto opening = OpenMinigameMatch(_services, std::string(kPopABarrel), isContinue, extraRounds);
  const json::Value match = co_await opening;
  _next = PopABarrelMatchData::Read(match);
}

match::PlayerGameplayProfile PopABarrelFactory::GetProfile() const {
  match::PlayerGameplayProfile player = DescribePlayer(_services);
  const std::string& string = _next->Metadata.EquippedString;
  for (match::PlayerItem& item : player.EquippedItems)
    if (item.Type == match::ItemType::STRING && !string.empty()) item.Id = string;
  player.AttributesWrapper = match::CreateAttributes(player, *_services->Configs);
  if (_services->Configuration->RemoteConfiguration().PopABarrelConfiguration.EnergyDrinkEnabled) {
    const std::string drink(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
    player.Boosters = {{drink, (*_services->Caches->PlayerBoosterInventoryCache)[drink].Quantity, 0}};
  }
  return player;
}

core::Task<State> PopABarrelFactory::PlayMatch() {
  const auto frame = core::Make<MatchFrame>(_services);
  frame->PresentLoading(MatchFrame::Build);
  _match = nullptr;  // the one before shows until now
  const int32_t earned = metagame::MinigamePendingXPHelper::GetEventPendingXP(
      Event().Instance() ? Event().Instance()->EventItem->Id : "");
  const core::CompletionSource<State> source;  // the match alone keeps it
  const core::Task<State> ended = source.GetTask();
  match::PlayerGameplayProfile player = GetProfile();
  PopABarrelMatchData record = *std::exchange(_next, std::nullopt);
  const auto track = [services = _services](const State& state) {
    TrackMinigameMatch(services, state->ProgressReport());
  };
  try {
    _match = core::Make<PopABarrelMatch>(_services, frame, std::move(record), std::move(player), earned,
                                         track, [source](const State& state) { source.Complete(state); });
  } catch (...) {
    frame->Close();
    throw;
  }
  return ended;
}

// What the menu has to show.
void PopABarrelFactory::MatchFinished(const MinigameFinishedMatch& finished) const {
  if (Event().Instance())
    metagame::MinigamePendingXPHelper::IncrementEventPendingXP(Event().Instance()->EventItem->Id,
                                                               finished.MatchXP);
  metagame::PendingRewardsHelper::AppendPendingRewards(RewardOrigin::PopABarrelMatch,
                                                       finished.GetMatchRewardsList());
}

void PopABarrelFactory::UpdateCaches(const MinigameFinishedMatch& finished,
                                     const match::PopABarrelGameState& state) const {
  const auto& caches = *_services->Caches;
  const auto& config = _services->Configuration->RemoteConfiguration().PopABarrelConfiguration;
  caches.PlayerBoosterInventoryCache->UpdateCache(state.Metadata.ConsumedBoosters);
  if (config.StringsEnabled && !state.GoldenClockMatch)
    caches.PlayerInventoryCache->UseString(state.Metadata.EquippedString);
  Event().EarnXP(finished.MatchXP);
}

// True: he has bought more time.
core::Task<bool> PopABarrelFactory::ShowSummary(const match::PopABarrelGameState& state) {
  const auto& instance = Event().Instance();
  PopABarrelMatchSummary summary{
      .Loot = metagame::PendingRewardsHelper::GetPendingRewards(RewardOrigin::PopABarrelMatch)};
  if (instance) {
    summary.EarnedXp = metagame::MinigamePendingXPHelper::GetEventPendingXP(instance->EventItem->Id);
    summary.TotalXp = instance->PlayerProgression.CurrentXP;
  }
  if (state.ShouldOfferGoldenClock) summary.GoldenClock = state.GoldenClockOptions;
  const core::Ref<PopABarrelFactory> self(this);
  const auto prolong = [self](int32_t extraRounds) {
    return self ? self->StartMatch(true, extraRounds) : core::Task<>::Completed();
  };
  const auto popup = CreatePopABarrelMatchSummaryViewController(_services, summary, prolong);
  _match->HideHud();  // coins and gems stand there now
  const core::Task<> closed = PresentUntilClosed(core::Ref<ViewController>(&_match->Screen()), popup);
  co_await closed;
  co_await core::RealDelay(0);  // its own screen says so: it must not end under its feet
  co_return _next.has_value();
}

core::Task<> PopABarrelFactory::Play() {
  const Services services = _services;
  services->HubRequests->NextPlace = kPopABarrelMenu;
  core::Task<> left;
  {
    const core::CompletionSource<> source;
    left = source.GetTask();
    _exits = core::Make<MatchExits>(services, kPopABarrelKind, [source] { source.Complete(); });
  }
  for (bool goesOn = true; goesOn;) {
    _exits->BeginPlay();
    const core::Task<State> playing = PlayMatch();
    const State state = co_await playing;
    _exits->EndPlay();
    co_await core::RealDelay(0);  // the match says so itself
    if (Event().Instance()) state->Level = Event().Instance()->PlayerProgression.GetPlayerLevel();
    const auto finishing = FinishMinigameMatch(services, std::string(kPopABarrel), state->FinishReport());
    const std::optional<MinigameFinishedMatch> finished = co_await finishing;
    if (!finished) {
      const auto exits = _exits;
      co_return LeaveUnfinishedMinigameMatch(services, kPopABarrel, *exits);
    }
    MatchFinished(*finished);
    UpdateCaches(*finished, *state);
    const core::Task<bool> summary = ShowSummary(*state);
    goesOn = co_await summary;
  }
  _exits->ExitMatch();
  co_await left;
}

core::Task<> PopABarrelFactory::RejoinMatch() {
  const Services services = _services;
  const auto frame = core::Make<MatchFrame>(services);
  struct Closing {
    std::shared_ptr<MatchFrame> Frame;
    ~Closing() { Frame->Close(); }
  };
  {
    const Closing closing{frame};
    frame->PresentLoading(MatchFrame::Build);
    const auto asking = FindLeftMinigameMatch(services, std::string(kPopABarrel));
    const std::optional<LeftMinigameMatch> left = co_await asking;
    if (!left) co_return;
    if (left->Finished) {  // its loot has come with the login
      services->HubRequests->NextPlace = kPopABarrelMenu;
      co_return MatchFinished(*left->Finished);
    }
    _next = PopABarrelMatchData::Read(left->Data);
    services->Caches->PlayerBoosterInventoryCache->UpdateCache(
        std::exchange(_next->Metadata.ConsumedBoosters, {}));
    const core::Task<bool> arena =
        LoadTour(nullptr, services, *services->TourAssets, kPopABarrelTour, TourDownloadReason::Match);
    co_await arena.Ended();  // without it another one stands in
  }
  const core::Task<> playing = Play();
  co_await playing;
}

}  // namespace

core::Task<> PlayPopABarrel(core::Ref<ViewController> menu, Services services) {
  if (services->Matches->IsAway()) co_return;
  if (!PrepareStringForMatch(services, "PopABarrel auto-equip")) {
    const auto& string = services->Caches->PlayerInventoryCache->ActiveDeck()[match::ItemType::STRING];
    services->Wireframe->ShowMessage(
        Localizer::Localize("need_to_equip_string_title", {services->ItemAssets->GetItemName(string->ItemId)})
            .Text);
    co_return;
  }
  const core::Task<bool> loading =
      LoadTour(menu, services, *services->TourAssets, kPopABarrelTour, TourDownloadReason::Match);
  co_await loading.Ended();
  if (!services || loading.HasFailed() || !loading.Get()) co_return;
  auto game = core::Make<PopABarrelFactory>(services);
  const core::Task<> starting = game->StartMatch(false, 0);
  co_await starting.Ended();
  if (!services) co_return;
  if (starting.HasFailed()) co_return ShowError(services, "unknown_error");
  IHubMatches::Elsewhere match = [game = std::exchange(game, nullptr)] { return game->Play(); };
  const core::Task<> away = services->Matches->Play(std::move(match));
  co_await away;
}

bool IsPopABarrelMatchRunning() { return metagame::MiniGameHelpers::CanRejoinMinigameMatch(kPopABarrel); }

core::Task<> RejoinPopABarrel(Services services) {
  const auto game = core::Make<PopABarrelFactory>(services);
  return services->Matches->Play([game] { return game->RejoinMatch(); });
}

}  // namespace ui
