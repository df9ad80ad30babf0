#include "ui/screens/popabarrel/play_pop_a_barrel.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "foundation/network/reconnection_strategy.h"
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
#include "ui/kit/tell_player.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/match/minigame_match.h"
#include "ui/screens/matchmaking/match_strings.h"
#include "ui/screens/popabarrel/match_summary.h"
#include "ui/screens/popabarrel/pop_a_barrel_match.h"

namespace ui {

using foundation::ReconnectionStrategy;
using foundation::ReconnectionStrategySelector;
using match::PopABarrelMatchData;
using metagame::MinigameFinishedMatch;
using metagame::RewardOrigin;

namespace {

constexpr const char* kPopABarrel = "pop_a_barrel";
constexpr HubPlace kPopABarrelMenu{MainHubTab::Events, configuration::MetagameEventType::PopABarrel};
constexpr MatchKind kPopABarrelKind{match::MatchType::MatchTypePopABarrel, nullptr, nullptr, kPopABarrelMenu};

// A match, including the extra time that the player buys.
class PopABarrel final : public Minigame {
 public:
  explicit PopABarrel(const Services& services)
      : Minigame(services, {kPopABarrel, kPopABarrelTour, kPopABarrelKind}) {}
  // Restores the usual strategy even if the match was abandoned, and so never finished.
  ~PopABarrel() override { ReconnectionStrategySelector::SelectStrategy(ReconnectionStrategy::Reconnect); }

 protected:
  metagame::MetagamePopABarrelCache& Event() const override {
    return *_services->Caches->EventsCache->PopABarrelCache();
  }
  void ReadMatch(const json::Value& data) override { _next = PopABarrelMatchData::Read(data); }
  core::Task<> PlayMatch() override;
  json::Value FinishReport() override;
  core::Task<bool> ShowEnd(const MinigameFinishedMatch& finished) override;
  void RestoreMatch(const std::optional<MinigameFinishedMatch>& finished) override;

 private:
  match::PlayerGameplayProfile GetProfile() const;
  void KeepForMenu(const MinigameFinishedMatch& finished) const;
  void UpdateCaches(const MinigameFinishedMatch& finished) const;
  core::Task<bool> ShowSummary();

  std::optional<PopABarrelMatchData> _next;  // opened by the back end, but not yet played
  core::Ref<PopABarrelMatch> _shown;
  std::shared_ptr<match::PopABarrelGameState> _state;  // of the last match
};

match::PlayerGameplayProfile PopABarrel::GetProfile() const {
  match::PlayerGameplayProfile player = DescribePlayer(_services);
  const std::string& string = _next->Metadata.EquippedString;
  for (match::PlayerItem& item : player.EquippedItems)
    if (item.Type == match::ItemType::STRING && !string.empty()) item.Id = string;
  player.AttributesWrapper = match::CreateAttributes(player, *_services->Configs);
  const metagame::BoosterInfo* const drink =
      _services->Caches->PlayerBoosterInventoryCache->GetBoosterEquipped(match::BoosterType::ENERGY_DRINK);
  if (drink && _services->Configuration->RemoteConfiguration().PopABarrelConfiguration.EnergyDrinkEnabled)
    player.Boosters = {{drink->BoosterId, drink->Quantity, 0}};
  return player;
}

core::Task<> PopABarrel::PlayMatch() {
  const int32_t earned = metagame::MinigamePendingXPHelper::GetEventPendingXP(
      Event().Instance() ? Event().Instance()->EventItem->Id : "");
  const core::CompletionSource<> source;  // held by the match, and cancelled if that is destroyed
  const auto track = [services = _services](const auto& state) {
    TrackMinigameMatch(services, state->ProgressReport());
  };
  const auto finish = [self = core::Ref<PopABarrel>(this), source](const auto& state) {
    ReconnectionStrategySelector::SelectStrategy(ReconnectionStrategy::Reconnect);
    self->_state = state;
    source.Complete();
  };
  ReconnectionStrategySelector::SelectStrategy(ReconnectionStrategy::RestartGame);
  ShowMatch([&](std::shared_ptr<MatchFrame> frame) {
    match::PlayerGameplayProfile player = GetProfile();
    const auto match =
        core::Make<PopABarrelMatch>(_services, std::move(frame), *std::exchange(_next, std::nullopt),
                                    std::move(player), earned, track, finish);
    _shown = match;
    return match;
  });
  return source.GetTask();
}

json::Value PopABarrel::FinishReport() {
  if (Event().Instance()) _state->Level = Event().Instance()->PlayerProgression.GetPlayerLevel();
  return _state->FinishReport();
}

// Stores what the menu has to show.
void PopABarrel::KeepForMenu(const MinigameFinishedMatch& finished) const {
  if (Event().Instance())
    metagame::MinigamePendingXPHelper::IncrementEventPendingXP(Event().Instance()->EventItem->Id,
                                                               finished.MatchXP);
  metagame::PendingRewardsHelper::AppendPendingRewards(RewardOrigin::PopABarrelMatch,
                                                       finished.GetMatchRewardsList());
}

void PopABarrel::UpdateCaches(const MinigameFinishedMatch& finished) const {
  const auto& caches = *_services->Caches;
  const auto& config = _services->Configuration->RemoteConfiguration().PopABarrelConfiguration;
  caches.PlayerBoosterInventoryCache->UpdateCache(_state->Metadata.ConsumedBoosters);
  if (config.StringsEnabled && !_state->GoldenClockMatch)
    caches.PlayerInventoryCache->UseString(_state->Metadata.EquippedString);
  Event().EarnXP(finished.MatchXP);
}

// Returns true if the player has bought more time.
core::Task<bool> PopABarrel::ShowSummary() {
  const auto& instance = Event().Instance();
  PopABarrelMatchSummary summary{
      .Loot = metagame::PendingRewardsHelper::GetPendingRewards(RewardOrigin::PopABarrelMatch)};
  if (instance) {
    summary.EarnedXp = metagame::MinigamePendingXPHelper::GetEventPendingXP(instance->EventItem->Id);
    summary.TotalXp = instance->PlayerProgression.CurrentXP;
  }
  if (_state->ShouldOfferGoldenClock) summary.GoldenClock = _state->GoldenClockOptions;
  const core::Ref<PopABarrel> self(this);
  const auto prolong = [self](int32_t extraRounds) {
    return self ? self->StartMatch(true, extraRounds) : core::Task<>::Completed();
  };
  auto popup = CreatePopABarrelMatchSummaryViewController(_services, summary, prolong);
  _shown->HideHud();  // the popup shows coins and gems in the HUD's place
  const core::Task<> decided = popup->Decided();
  _shown->Screen().PresentOnTop(std::move(popup));
  co_await decided;
  co_await core::RealDelay(0);  // resumed from within the match's screen: let its call return first
  co_return _next.has_value();
}

core::Task<bool> PopABarrel::ShowEnd(const MinigameFinishedMatch& finished) {
  KeepForMenu(finished);
  UpdateCaches(finished);
  return ShowSummary();
}

// Doesn't add a finished match's loot to the caches: the login has already loaded it.
void PopABarrel::RestoreMatch(const std::optional<MinigameFinishedMatch>& finished) {
  if (finished) return KeepForMenu(*finished);
  _services->Caches->PlayerBoosterInventoryCache->UpdateCache(
      std::exchange(_next->Metadata.ConsumedBoosters, {}));
}

// Tells the player if no strings are left.
bool HasStringForBarrels(const Services& services) {
  if (PrepareStringForMatch(services, "PopABarrel auto-equip")) return true;
  const auto& string = services->Caches->PlayerInventoryCache->ActiveDeck()[match::ItemType::STRING];
  ShowToast(services, "need_to_equip_string_title", {services->ItemAssets->GetItemName(string->ItemId)});
  return false;
}

}  // namespace

core::Task<> PlayPopABarrel(core::Ref<ViewController> menu, Services services) {
  if (services->Matches->IsAway() || !HasStringForBarrels(services)) return core::Task<>::Completed();
  return Minigame::Begin(std::move(menu), services, core::Make<PopABarrel>(services));
}

bool IsPopABarrelMatchRunning() { return metagame::MiniGameHelpers::CanRejoinMinigameMatch(kPopABarrel); }

core::Task<> RejoinPopABarrel(Services services) {
  return Minigame::Rejoin(services, core::Make<PopABarrel>(services));
}

}  // namespace ui
