/*
 * Sets up a boss mode match and takes the place of the matchmaking server for it. BossSearch
 * bundles a loopback client, a start reporter and display settings for the matchmaking screen.
 * Asked for a match, the client waits two seconds, describes both sides from caches and configs,
 * and attaches hooks for drinks, rallies, the tutorial and the result. The start reporter and
 * those hooks share one BossMatchReports, so a match's start, rallies and result reach the same
 * object. Stage factors are applied separately to the stats on display and to the physics of the
 * match.
 */
#include "ui/screens/bossmode/boss_match.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "foundation/security/unique_id.h"
#include "match/assembly/local/local_match_results.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/assembly/matchmaking/player_attributes.h"
#include "match/model/match_type.h"
#include "match/simulation/giants/boss_mode_stat_mods.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "modes/boss_mode/boss_mode_giant_view_systems.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/short_lived_message_view.h"
#include "ui/screens/bossmode/boss_match_reports.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/match/account_profile.h"
#include "ui/screens/matchmaking/matchmaking_view.h"
#include "ui/screens/season/quests_wheel.h"
#include "ui/screens/signaturemoves/move_texts.h"

namespace ui {

using match::MatchData;
using match::PlayerGameplayProfile;
using metagame::BossModeStage;

namespace {

using Seen = metagame::MetagamePlayerCache::Seen;

// Works on a copy of the stage's deck and puts the event's character last. DescribeBoss and
// BossSearch both use this list, so the cards on display are those the boss plays with.
std::vector<std::string> CardsOf(const metagame::MetagameBossModeCache& event, const BossModeStage& stage) {
  std::vector<std::string> cards = stage.BotDeck;
  cards.push_back(event.GiantCharacterId());
  return cards;
}

// The boss has no levels of its own: they follow from the level of the player's character, so the
// boss grows with the player.
PlayerGameplayProfile DescribeBoss(const Services& services, const BossModeStage& stage,
                                   int32_t playerCharacterLevel) {
  const metagame::MetagameConfigCollection& configs = *services->Configs;
  PlayerGameplayProfile boss;
  boss.PlayerId = PlayerGameplayProfile::BotId;
  boss.Name = Localizer::Localize(stage.BossName).Text;
  boss.BotSkill = stage.BotSkillType;
  boss.EquippedSkin = stage.SkinId;
  boss.Club = match::ClubNameAndBadge();  // bosses have no club
  boss.SignatureMove = {stage.SignatureMoveId, stage.SignatureMoveLevel};
  for (const std::string& id : CardsOf(*services->Caches->EventsCache->BossModeCache(), stage)) {
    const metagame::ItemConfig& card = configs.ItemsConfig->GetItemConfig(id);
    // With a player level of 10, an offset of 3 and a maximum of 12, the card gets level 12. Level
    // 2 with an offset of -5 gives 0.
    const int32_t level = core::Clamp(playerCharacterLevel + stage.BotDeckLevelOffset, 0, card.GetMaxLevel());
    boss.EquippedItems.push_back({id, level, card.MetagameInfo.Type});
  }
  // Computed from the profile itself, so the items must have been added before this.
  boss.AttributesWrapper = match::CreateAttributes(boss, configs);
  return boss;
}

// Returns an empty move if the stage forbids signature moves or the character has no move level.
match::ServerSignatureMove MoveOf(const Services& services, const BossModeStage& stage) {
  const std::string_view character = services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId();
  const std::optional<int32_t> level =
      stage.AllowPlayerSignatureMove ? GetMoveLevel(services, character) : std::nullopt;
  if (!level) return {};
  // The match gets a level one lower than GetMoveLevel returns, so level 1 is passed as 0.
  return {services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(character)->Id,
          *level - 1};
}

// Multiplies the displayed stats by the power factors. Accuracy factors only count in matches.
void Multiply(ItemAttributes& attributes, const ItemAttributeData::Config& config,
              const metagame::BossModeGiantConfig::Stats& factors) {
  using enum match::AttributeIdentifierType;
  // Links attribute types to the names that the stage's factors use, which can differ: SPEED is
  // looked up as "Agility". Attributes of other types keep their values.
  static constexpr std::pair<match::AttributeIdentifierType, std::string_view> keys[] = {
      {SERVE, "ServePower"},       {VOLLEY, "VolleyPower"}, {BACKHAND, "BackhandPower"},
      {FOREHAND, "ForehandPower"}, {SPEED, "Agility"},      {STAMINA, "Stamina"}};
  // Each type occurs once in the table, so no attribute is multiplied twice. A start value of 40
  // with a factor of 1.5 becomes 60.
  for (ItemAttributeData& attribute : attributes)
    for (const auto& [type, key] : keys)
      if (attribute.Type() == type)
        attribute = ItemAttributeData(
            config, type, attribute.StartValue() * match::BossModeStatMods::FactorOf(factors, key), 0, true);
}

// Pretends to search for a moment, then returns the boss.
class BossModeLoopbackMatchmakingClient final : public metagame::IMatchmakingClient {
 public:
  BossModeLoopbackMatchmakingClient(const Services& services, BossModeStage stage,
                                    std::shared_ptr<BossMatchReports> reports)
      : _services(services), _stage(std::move(stage)), _reports(std::move(reports)) {}

  core::Task<metagame::FoundMatch> RequestMatch(std::string, json::Value,
                                                std::function<void(double)> afterRequest) override {
    // No request is sent, so the caller hears at once, with a value of 0, that this step is over.
    if (afterRequest) afterRequest(0);
    // Find is static and takes copies, so the search can go on without this client. Only the token
    // still links the two, which is how CancelMatch reaches it.
    return Find(_services, _stage, _reports, _search.Token());
  }
  core::Task<metagame::FoundMatch> RequestRematch(std::string, int32_t) override {
    return core::CompletionSource<metagame::FoundMatch>().GetTask();  // cancelled: there are no rematches
  }
  core::Task<> CancelMatch() override {
    _search.Cancel();
    return core::Task<>::Completed();
  }
  core::Task<> CancelRematch() override { return core::Task<>::Completed(); }
  // Unsubscribing also ends the search, since nobody is left to receive the match.
  void UnsubscribeFromMatchFoundRoute() override { _search.Cancel(); }
  void SubscribeToOpponentRematch(std::function<void()>) override {}
  void SubscribeToOpponentRematchCancel(std::function<void(const std::string&)>) override {}
  void UnsubscribeFromOpponentRematch() override {}
  void UnsubscribeFromOpponentRematchCancel() override {}

 private:
  static core::Task<metagame::FoundMatch> Find(Services services, BossModeStage stage,
                                               std::shared_ptr<BossMatchReports> reports,
                                               core::CancelToken token) {
    constexpr double suspense = 2;
    co_await core::Delay(suspense, token);
    // The wait may end because the search was cancelled, and the services may have gone in the
    // meantime. Either way there must be no match, so the task ends as cancelled.
    if (!services || token.IsCancelled()) throw core::Cancelled();
    metagame::FoundMatch found;
    found.Data.Match = DescribeBossMatch(services, stage);
    found.RemoteConfig = match::GameplayRemoteConfig::FromPreferences();
    // The match is described with the player's normal attributes. The stage's factors are only
    // applied when this hook is called.
    found.Prepare = [stage](MatchData& match) { ApplyPlayerStatMods(match, stage); };
    // The callbacks hold shared or copied state and not the client, so they keep working after the
    // search is over.
    found.Services.Provide(std::make_shared<modes::BossModeCallbacks>(modes::BossModeCallbacks{
        .TutorialShown = [services] { services->Caches->PlayerCache->SetSeen(Seen::BossModeTutorial); },
        .TargetHit = [reports] { reports->TargetHit(); },
        .RallyEnded = [reports] { reports->RallyEnded(); },
        .DrinkUsed = [services](const std::string& id) { UseDrink(services, id); }}));
    // The result is reported first, and then the stage is completed if the winner isn't the bot. A
    // lost match leaves the stage as it was.
    found.Report = match::UnrewardedMatchResults(
        [services, stage, reports](const MatchData& match, const match::MatchResult& result) {
          // The match can outlast the services, in which case its result is dropped.
          if (!services) return;
          reports->Finished(services, match, result);
          if (!result.Winner.IsBot()) CreateBossModeClient(services).CompleteStage(stage.Stage).Forget();
        });
    co_return found;
  }

  static void UseDrink(const Services& services, const std::string& id) {
    if (!services) return;
    // Tells the boss mode client and lowers the local amount by one right away, so the inventory
    // is up to date without waiting for an answer.
    CreateBossModeClient(services).ConsumeEnergyDrink();
    services->Caches->PlayerBoosterInventoryCache->IncreaseBoosterAmount(id, -1);
  }

  const Services _services;
  const BossModeStage _stage;
  const std::shared_ptr<BossMatchReports> _reports;
  core::CancelSource _search;
};

class BossReports final : public MatchSearchReports {
 public:
  BossReports(const Services& services, BossModeStage stage, std::shared_ptr<BossMatchReports> reports)
      : _services(services), _stage(std::move(stage)), _reports(std::move(reports)) {}

  // Each match costs the player one copy of their string, however it ends.
  void Started(const MatchData& match, const PlayerGameplayProfile& player,
               const PlayerGameplayProfile& opponent) override {
    // The client is told about the start before the local inventory, the analytics and the shared
    // reports are updated.
    CreateBossModeClient(_services).StartMatch();
    _services->Caches->PlayerInventoryCache->UseString(match::StringOf(player));
    _services->Analytics->SetBossModeMatchMemory(match.MatchId, "", player.PlayerId, opponent.PlayerId);
    _services->Analytics->StartMatchEvent(0, match.MatchId, player, opponent);
    // This is the object that the client's callbacks use, so it learns of the stage and the match
    // here, at the start.
    _reports->Started(_services, _stage, match);
  }

 private:
  const Services _services;
  const BossModeStage _stage;
  const std::shared_ptr<BossMatchReports> _reports;
};

}  // namespace

match::BossModeGiantComponent GiantOf(const metagame::BossModeGiantConfig& config, bool hasTutorial) {
  match::BossModeGiantComponent giant{
      .InitialScale = std::max(config.BotInitialScale, 1.f),
      .InitialStats = {config.BotInitialStats.begin(), config.BotInitialStats.end()},
      .FinalStats = {config.BotFinalStats.begin(), config.BotFinalStats.end()},
      .ServeHoldExtraSeconds = hasTutorial ? ShortLivedMessageView::GetFadeAnimationTime() : 0,
      .ShakeLevel = config.ShakeLevel,
      .MaxRallyTargets = config.MaxRallyTargets};
  for (const metagame::BossModeGiantTarget& target : config.Targets)
    giant.Targets.push_back({{target.X, target.Z}, target.Scale});
  return giant;
}

// Builds the player's side first, because the boss's card levels depend on the level of the
// player's character. The stage's factors for the player are left to ApplyPlayerStatMods.
MatchData DescribeBossMatch(const Services& services, const BossModeStage& stage) {
  MatchData match;
  match.MatchId = foundation::UniqueId::Generate().ToString();
  match.MatchType = match::MatchType::MatchTypeBossMode;
  match.TourId = stage.ArenaTourId;
  match.PointsToWinGame =
      services->Configs->MatchesConfig->GetPointsToWinMatch(match.MatchType, match.TourId);
  match.LocalMatchOnly = true;
  match.P1 = DescribePlayer(services);
  // Without a club, the profile keeps what DescribePlayer put there.
  if (const metagame::ClubSummary* const club = services->Caches->ClubCache->ClubSummary())
    match.P1.Club = match::ClubNameAndBadge{club->Name, club->Badge, ""};
  match.P1.SignatureMove = MoveOf(services, stage);
  // Boosters that the player owns but hasn't equipped stay out of the match.
  for (const auto& [id, booster] : services->Caches->PlayerBoosterInventoryCache->PlayerBoosters())
    if (booster.IsEquipped) match.P1.Boosters.push_back({id, booster.Quantity});
  // Null if the active deck has no character. Then no trophies are filled in, and the boss's
  // levels are computed from a player level of 0.
  const metagame::PlayerItemInfo* const character =
      services->Caches->PlayerInventoryCache->ActiveDeck().TryGetItemInfo(metagame::ItemType::CHARACTER);
  if (character) match.P1.Trophies = services->Caches->CharacterTrophyCache->GetTrophies(character->ItemId);
  match.P2 = DescribeBoss(services, stage, character ? character->Level : 0);
  // The tutorial counts as pending until the TutorialShown callback has marked it as seen, so
  // later matches are described without it.
  if (stage.Giant)
    match.Giant = GiantOf(*stage.Giant, !services->Caches->PlayerCache->HasSeen(Seen::BossModeTutorial));
  return match;
}

// Must run once per match, as a second call would multiply the already changed values again. The
// physics attributes must be set.
void ApplyPlayerStatMods(MatchData& match, const BossModeStage& stage) {
  // Changes a copy and then swaps the pointer, so other holders of the same attributes keep the
  // old values.
  auto physics = std::make_shared<match::PhysicsAttributes>(*match.P1.AttributesWrapper.Physics);
  match::BossModeStatMods::MultiplyPhysics(*physics, stage.PlayerStatMods);
  match.P1.AttributesWrapper.Physics = std::move(physics);
}

// Adjusts the numbers on the matchmaking screen and leaves the match itself alone. The boss's
// stats change only if it is a giant, and then by its initial factors, not its final ones.
void ApplyStageToStats(const Services& services, const BossModeStage& stage, ItemAttributes& player,
                       ItemAttributes& boss) {
  const ItemAttributeData::Config& config = services->Configs->AttributesConfig;
  Multiply(player, config, stage.PlayerStatMods);
  if (stage.Giant) Multiply(boss, config, stage.Giant->BotInitialStats);
}

MatchSearch BossSearch(const Services& services, const BossModeStage& stage) {
  // Goes to both the client and the start reporter. With separate objects, the one that receives
  // the result would never have been told of the start.
  const auto reports = std::make_shared<BossMatchReports>();
  const metagame::MetagameBossModeCache& event = *services->Caches->EventsCache->BossModeCache();
  const bool isGiant = stage.Giant.has_value();
  // The result outlives this call, so its callbacks capture the services and the stage by value.
  // The message key stays empty unless the stage has a giant.
  return {.TourId = stage.ArenaTourId,
          .Client = std::make_shared<BossModeLoopbackMatchmakingClient>(services, stage, reports),
          .Reports = std::make_shared<BossReports>(services, stage, reports),
          .ShowsTrophies = false,
          // A match against a giant doesn't count for quests.
          .Dress = [](MatchmakingView& view) { view.Quests().GetObject().SetActive(false); },
          .ModifyStats = [services, stage](
                             ItemAttributes& player,
                             ItemAttributes& boss) { ApplyStageToStats(services, stage, player, boss); },
          .Opponent = KnownOpponent{.ItemIds = CardsOf(event, stage),
                                    .SkinId = stage.SkinId,
                                    .HeadingKey = "boss_mode_event_name",
                                    .TitleKey = stage.DifficultyKey,
                                    .IsGiant = isGiant,
                                    .MessageKey = isGiant ? event.GiantMessageKey() : ""},
          .OutOfStringsLocation = "BossMode",
          .AutoEquipLocation = "BossModeMatchmaking auto-equip"};
}

}  // namespace ui
