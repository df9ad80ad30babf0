/*
 * Turns a player, an opponent and some options into a hosted LocalMatch, and adapts guided matches
 * for new players. Creation ends in HostMatch, which fills in ids, teams and time scale, describes
 * the bot and constructs the match. Guided matches then change the server's entities before the
 * first pass. The client has contexts of its own, so its side is adapted separately:
 * OnboardClientSettings before its world is created, SetupOnboardLocalClientMatch after.
 */
#include "match/assembly/local/local_match_factory.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/date_time.h"
#include "foundation/security/unique_id.h"
#include "match/assembly/factory/match_world.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/match_type.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/config/rules.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/physics_aggregator.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {

namespace {

// Characters are equipped as items, so GetBotCharacterId can recognise one by looking for its id
// in EquippedItems.
constexpr std::string_view KWandaCharacterID = "a1127ba0-4f79-4043-a161-1a28bedfd336",
                           KBrunoCharacterID = "769722e0-5795-4a8e-8ae3-0ef6a259a185",
                           KCarlaCharacterID = "53172691-7421-4652-81ea-b91be4bd8fe5";

// The opponent's character is never the player's own.
std::string_view GetBotCharacterId(bool useCoach, const PlayerGameplayProfile& player) {
  if (useCoach) return KWandaCharacterID;
  const bool isBruno = std::ranges::any_of(player.EquippedItems,
                                           [](const auto& item) { return item.Id == KBrunoCharacterID; });
  // A player with Bruno equipped meets Carla. Without him, even with no items at all, the opponent
  // is Bruno.
  return isBruno ? KCarlaCharacterID : KBrunoCharacterID;
}

// Guided opponents carry the same equipment except for the character. Each item's type is looked
// up in the item configs, since the ids alone don't tell it.
std::vector<PlayerItem> BotItems(std::string_view characterId, const metagame::ItemConfigCollection& items) {
  std::vector<PlayerItem> equipped;
  for (const std::string_view id : {characterId, std::string_view("4ff7510d-42fc-473c-b90d-60f4cf59481c"),
                                    std::string_view("301dfd81-73e7-4a1a-964a-3c664fb196eb"),
                                    std::string_view("2e15278b-5da0-4a3c-b7a2-9cf44a65af54"),
                                    metagame::ItemConfigCollection::ROOKIE_STRING_ID,
                                    std::string_view("ced469b0-0361-4a11-8bf7-8dda88d436f6"),
                                    std::string_view("62a070aa-ec70-417b-a97c-9a024ce2d09b"),
                                    std::string_view("531a64c0-1890-4063-bdbb-2782d5f40271")})
    equipped.push_back({std::string(id), 0, items.GetItemConfig(id).MetagameInfo.Type});
  return equipped;
}

PlayerGameplayProfile CreateOnboardOpponent(const LocalMatchContent& content,
                                            const OnboardLocalMatchConfiguration& config,
                                            const LocalMatchOptions& options) {
  PlayerGameplayProfile bot = CreateLocalOpponent(content, "tutorial");
  bot.Name = options.Opponent.Name.empty() ? config.BotName() : options.Opponent.Name;
  if (config.UseCoach) bot.EquippedSkin = "Coach";
  bot.EquippedItems = BotItems(GetBotCharacterId(config.UseCoach, options.Player), *content.Items);
  bot.AttributesWrapper = metagame::PhysicsAggregator(*content.Items).Aggregate(bot.EquippedItems);
  // This must follow the aggregation, which replaces the whole wrapper. The items decide the other
  // attributes, while the physics come from a preset chosen by the length of the match.
  bot.AttributesWrapper.Physics =
      content.Server.Gameplay->Presets
          .Get(config.IsShortMatch ? "tutorialShortMatchBot" : "tutorialFirstMatchBot")
          .Physics;
  return bot;
}

std::shared_ptr<LocalMatch> Create(const LocalMatchContent& content, LocalMatchOptions options,
                                   const OnboardLocalServerMatchConfiguration& config, bool localMatchOnly) {
  MatchData match;
  // A seed of 0 given by the caller is kept, because only an unset one falls back to the clock.
  // The cast then keeps the low 32 bits: 4294967301 ticks become 5.
  match.Seed = options.Seed.value_or(static_cast<int32_t>(core::DateTime::Now().ticks));
  // Every match needs a new id, because the back end rewards each id once.
  match.MatchId = foundation::UniqueId::Generate().ToString();
  match.TourId = options.TourId;
  match.MatchType = options.IsBoss ? MatchType::MatchTypeBossMode : MatchType::MatchTypeBot;
  match.PointsToWinGame = config.PointsToWinGame;
  if (config.FixedServerId != "") match.ServeType.Server = config.FixedServerId;
  match.LocalMatchOnly = localMatchOnly;
  match.ForfeitAllowed = options.ForfeitAllowed;
  match.P1 = std::move(options.Player);
  match.P1.SwipeAssist = SwipeAssist::FromRemoteConfig(
      content.Server.Gameplay->Configuration->RemoteConfiguration().SwipeAssistConfiguration,
      match.P1.MaxTrophies);
  // A profile that brings its physics keeps its attributes. Otherwise the items decide, or the
  // average preset if there are none. HostMatch dereferences the physics, so they must be set by
  // then.
  if (!match.P1.AttributesWrapper.Physics)
    match.P1.AttributesWrapper =
        match.P1.EquippedItems.empty()
            ? content.Server.Gameplay->Presets.Get("average")
            : metagame::PhysicsAggregator(*content.Items).Aggregate(match.P1.EquippedItems);
  match.P2 = std::move(options.Opponent);
  // BotLevel replaces any BotSkill in the opponent's profile; HostMatch looks up the bot's spec by
  // it.
  match.P2.BotSkill = options.BotLevel;
  match.Giant = std::move(options.Giant);
  return HostMatch(content, std::move(match), std::move(options.Report));
}

GameEntity& PlayerOf(RudaraContexts& contexts, const PlayerGameplayProfile& profile) {
  // HostMatch gives the players the ids 1 and 2, so an id finds the same player in the server's
  // contexts and in the client's.
  return contexts.game.GetEntitiesWithPlayer(profile.Id).Single();
}

void OverrideBallScore(GameEntity& player, const OnboardLocalMatchConfiguration& config) {
  if (config.PlayerOverrideBallScore)
    player.AddBallScoreOverride(player.player().Id, *config.PlayerOverrideBallScore);
}

// Allows the player's first stroke to come `seconds` later. Player and ball need the same value, on client
// and server.
void GiveTimeForFirstStroke(RudaraContexts& contexts, GameEntity& player, float seconds) {
  if (seconds <= 0) return;
  player.AddDelayStrokeTolerance(seconds);
  contexts.game.GetGroup(GameMatcher::Ball).Single().AddDelayStrokeTolerance(seconds);
}

std::shared_ptr<LocalMatch> CreateGuided(const LocalMatchContent& content, LocalMatchOptions options,
                                         const OnboardLocalServerMatchConfiguration& config) {
  // The new opponent replaces the caller's, of which only the name is used. How it plays still
  // depends on options.BotLevel.
  options.Opponent = CreateOnboardOpponent(content, config, options);
  auto match = Create(content, std::move(options), config, false);
  // The server's entities exist once Create returns, because the LocalMatch constructor creates
  // the match. They are changed here, before Run or Connect lets a pass update them.
  RudaraContexts& server = match->Server()->Contexts();
  GameEntity& player = PlayerOf(server, match->Server()->Match().P1);
  OverrideBallScore(player, config);
  player.isRetryServeIndefinetely(config.PlayerRetryServeIndefinitely);
  PlayerOf(server, match->Server()->Match().P2).isScoreIncreaseSkip(config.BotSkipScore);
  return match;
}

}  // namespace

// The level sets only the attributes here. How the bot plays depends on its BotSkill, which this
// leaves unset.
PlayerGameplayProfile CreateLocalOpponent(const LocalMatchContent& content, const std::string& level) {
  PlayerGameplayProfile bot;
  bot.Name = "opponent";
  bot.AttributesWrapper =
      content.Server.Gameplay->Presets.GetBot(content.Server.Configs->BotsConfig->GetBotSpec(level));
  return bot;
}

std::shared_ptr<LocalMatch> HostMatch(const LocalMatchContent& content, MatchData match,
                                      LocalMatchReport report) {
  match.P1.Id = 1;
  match.P1.Team = Team::A;
  // LocalMatch::Connect joins with this token, so the player's own id is enough to get in.
  match.P1.AccessToken = match.P1.PlayerId;
  match.P2.Id = 2;
  match.P2.Team = Team::B;
  match.P2.PlayerId = PlayerGameplayProfile::BotId;  // even if the opponent is modelled on a real player
  // The bot's PlayerId has to be set before this loop, which copies it to PlayerPrivateId.
  for (PlayerGameplayProfile* profile : {&match.P1, &match.P2}) {  // needed to report the result
    profile->PlayerPrivateId = profile->PlayerId;
    profile->TourId = match.TourId;
    profile->AbGroups = {"default"};
    profile->PaymentMethod = "SoftCurrency";
  }
  // Both players' physics must be set by now. Create sees to the player's, but the opponent has to
  // bring its own.
  match.TimeScale = PhysicsAttributes::TimeScaleFactor(
      std::array{*match.P1.AttributesWrapper.Physics, *match.P2.AttributesWrapper.Physics});

  ServerMatch::Settings settings{.RemoteConfig = GameplayRemoteConfig::FromPreferences(),
                                 .Terrain = content.Tours->GetTerrainTypeByTourId(match.TourId)};
  // This refers into the match, so the bot must be added before the match is moved into the
  // settings.
  const std::string& level = match.P2.BotSkill;
  settings.Bots.emplace_back(match.P2.Id,
                             ContentReader(content.Server.Configs->BotsConfig->GetBotSpec(level), level));
  settings.Match = std::move(match);
  return core::Make<LocalMatch>(content.Server, std::move(settings), std::move(report));
}

std::shared_ptr<LocalMatch> CreateLocalMatch(const LocalMatchContent& content, LocalMatchOptions options) {
  const auto config =
      OnboardLocalServerMatchConfiguration::GetLocalMatchConfig(options.Player.PlayerId, options.TourId);
  return Create(content, std::move(options), config, true);
}

std::shared_ptr<LocalMatch> CreateOnboardLocalMatch(const LocalMatchContent& content,
                                                    LocalMatchOptions options,
                                                    const OnboardLocalServerMatchConfiguration& config) {
  auto match = CreateGuided(content, std::move(options), config);
  // This is a copy. The positions worked out below are stored in it, and only the last loop
  // carries them to the server's entities.
  MatchData data = match->Server()->Match();
  RudaraContexts& server = match->Server()->Contexts();

  // In this match the player serves every point, whatever the configuration says.
  GameStateEntity& state = server.gameState.GetGroup(GameStateMatcher::GameState).Single();
  const auto rules =
      std::make_shared<Rules>(data.PointsToWinGame, std::make_unique<FixedServer>(data.P1.Id, data.P1.Team),
                              std::make_unique<AdDeuceServeSideRule>(),
                              std::make_unique<FixedCourtSideRule>(), content.Server.Gameplay->Court, false);
  // Start positions depend on the rules, so new rules need them worked out again before the loop
  // below reads P0_w.
  SetGameplayProfileInitialPositions(data, *rules);
  state.ReplaceRules(rules);
  state.isStartWithoutRally(true);
  // OnboardClientSettings looks for this entity to tell this kind of match from the score
  // tutorial.
  server.gameState.CreateEntity().isTutorialOpponentMatch(true);

  for (const PlayerGameplayProfile* profile : data.Profiles())
    PlayerOf(server, *profile).ReplacePosition(profile->P0_w);
  return match;
}

std::shared_ptr<LocalMatch> CreateScoreTutorialMatch(const LocalMatchContent& content,
                                                     LocalMatchOptions options,
                                                     OnboardLocalServerMatchConfiguration config) {
  // The config is taken by value, so the caller's stays unchanged. The server must be set before
  // CreateGuided, which passes it on to the match's ServeType.
  config.FixedServerId = std::string(PlayerGameplayProfile::BotId);
  auto match = CreateGuided(content, std::move(options), config);
  RudaraContexts& server = match->Server()->Contexts();
  // SetupOnboardLocalClientMatch does the same on the client, and has to be given a config with
  // the same ExtraFreezeTime.
  GiveTimeForFirstStroke(server, PlayerOf(server, match->Server()->Match().P1), config.ExtraFreezeTime);
  return match;
}

ClientMatch::Settings OnboardClientSettings(const LocalMatch& match, const MatchData& data,
                                            const OnboardLocalMatchConfiguration& config) {
  ClientMatch::Settings settings = match.ClientSettings(data);
  settings.Services.Provide(std::make_shared<OnboardLocalMatchConfiguration>(config));
  // CreateOnboardLocalMatch leaves this marker on the server. It replaced the rules there, so the
  // client is told separately that P1 serves; a score tutorial has no marker and gets no
  // ServingPlayer.
  if (!match.Server()->Contexts().gameState.GetGroup(GameStateMatcher::TutorialOpponentMatch).IsEmpty())
    settings.Services.Provide(std::make_shared<ServingPlayer>(ServingPlayer{data.P1.Id, data.P1.Team}));
  return settings;
}

void SetupOnboardLocalClientMatch(RudaraContexts& client, const LocalMatch& match,
                                  const OnboardLocalMatchConfiguration& config) {
  GameStateEntity& state = client.gameState.GetGroup(GameStateMatcher::GameState).Single();
  state.isOnboardShortMatch(config.IsShortMatch);
  state.isOnboardFullMatch(!config.IsShortMatch);
  GameEntity& player = PlayerOf(client, match.Server()->Match().P1);
  OverrideBallScore(player, config);
  GiveTimeForFirstStroke(client, player, config.ExtraFreezeTime);
}

void StartFirstRally(const LocalMatch& match) {
  // The flag goes on the server's entity that holds the rules, so the match must have been
  // created. Nothing is changed in the client's contexts.
  match.Server()->Contexts().gameState.GetGroup(GameStateMatcher::Rules).Single().isDelayedStartRally(true);
}

}  // namespace match
