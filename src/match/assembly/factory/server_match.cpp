/*
 * Builds the world of a server match from the content that matches share and the settings of this
 * one, then the loop that steps it. One constructor serves regular matches, replays and sandboxes:
 * the kind of match decides the first tick, the start flags and the list of systems. Configuration
 * and services are gathered in a MatchBuild, which the entities and systems are then made from, so
 * whatever a system needs must be in it before the loop is created. Afterwards, a changed profile
 * is applied to the living player entity.
 */
#include "match/assembly/factory/server_match.h"

#include "configuration/runtime_configuration.h"
#include "match/assembly/factory/match_world.h"
#include "match/bullseye/bullseye_systems.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/timeout_context.h"
#include "match/netcode/netcode_systems.h"
#include "match/netcode/replay/replay_capture.h"
#include "match/netcode/server/server_cheats.h"
#include "match/rules/bot/bot_config.h"
#include "match/rules/bot/bot_rules.h"
#include "match/rules/rules_systems.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/receive/entity_copy_handler.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"
#include "match/simulation/simulation_systems.h"
#include "match/simulation/systems/simulation_features.h"
#include "metagame/model/metagame_config_collection.h"
#include "platform/modules/enrichers.h"

namespace match {

namespace {

// Creates the entities that hold a bot's settings, one for each kind of decision.
void CreateBot(GameEntity& player, const BotProfile& bot, GameContext& game) {
  const int32_t id = player.player().Id;
  player.AddBot(id);
  // Each call creates another entity, tied to the player only by the owner's id, so the three
  // lines below make three entities.
  const auto settings = [&]() -> GameEntity& {
    GameEntity& entity = game.CreateEntity();
    entity.AddOwner(id);
    return entity;
  };
  settings().AddBotServeReceiveMove(bot.ReceiveServeConfig);
  settings().AddBotMovement(bot.MovementConfig);
  settings().AddBotStroke(id, bot.StrokeConfig);
}

// Replays apply each input one tick after the tick at which it was recorded. Approved inputs were recorded at
// the end of their step, which adds another tick. The clock starts ahead by these ticks, so that each input
// meets the same step and the same timers as in the original match.
int32_t FirstTickOf(ServerMatchKind kind) {
  // Example: what the original match applied at tick 10 is applied at tick 11 in a replay of
  // messages, and at 12 in a replay of approved inputs. Starting at 1 or 2 puts both at the tenth
  // step after the start.
  if (kind == ServerMatchKind::ReplayOfInputMessages) return 1;
  return kind == ServerMatchKind::ReplayOfApprovedInputs ? 2 : 0;
}

}  // namespace

ServerMatchContent ServerMatchContent::Load(
    const std::filesystem::path& content,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration) {
  if (!configuration) configuration = configuration::ShippedConfiguration(content);
  const std::filesystem::path gameplay = content / "gameplay";
  const ContentReader bots(json::ParseFile(gameplay / "bots.json"), "bots.json");
  // The registry is filled completely here and then shared as a pointer to const, so matches can
  // only read it.
  auto systems = std::make_shared<SystemRegistry>();
  RegisterServerFeatures(*systems);
  RegisterSimulationFeatures(*systems);
  RegisterSimulationSystems(*systems);
  RegisterRulesSystems(*systems);
  RegisterNetcodeSystems(*systems);
  RegisterBullseyeSystems(*systems);
  // The values follow the order in which the struct declares its members. The configuration is
  // moved away here, so nothing may use it afterwards.
  return {GameplayContent::Load(gameplay, std::move(configuration)),
          std::make_shared<BotCourtCoverageProperties>(bots.At("areas")),
          std::make_shared<metagame::MetagameConfigCollection>(metagame::MetagameConfigCollection::Offline()),
          std::move(systems)};
}

// The contexts are created from _match, so _match must stay declared before _contexts. The
// settings' own Match has been moved from by then: the body has to read _match instead.
ServerMatch::ServerMatch(const ServerMatchContent& content, Settings settings)
    : _match(std::move(settings.Match)),
      _content(content.Gameplay),
      _contexts(std::make_shared<RudaraContexts>(_match.TimeScale, _match.Seed)) {
  _contexts->time.FixedStep = settings.RemoteConfig.FixedDeltaTime;
  const auto config = std::make_shared<GameplayConfig>(
      content.Gameplay, settings.RemoteConfig, settings.Terrain,
      IntermissionParameters::Standard(settings.RemoteConfig.FixedDeltaTime));
  // The match gets its own copy: on a player's device, a login during the match may change the original.
  config->BoostersConfig =
      std::make_shared<metagame::MetagameBoostersConfig>(*content.Configs->BoostersConfig);
  // Looked up before the services move into the build below. The result is null if no cheats were
  // provided; otherwise it also lets signature moves change during the match.
  const auto cheats = settings.Services.Find<ServerCheats>();
  if (cheats) cheats->CharacterConstants = CharacterConstantsOf(*content.Configs);
  // Services are moved out of the settings here, so later code must reach them through the build.
  MatchBuild build{.Contexts = *_contexts,
                   .Config = config,
                   .RemoteConfig = std::make_shared<GameplayRemoteConfig>(settings.RemoteConfig),
                   .EntityCopy = std::make_shared<EntityCopyHandler>(),
                   .ForfeitAllowed = _match.IsAnyForfeitTypeAllowed(),
                   .StrokesAreComputed = settings.Kind == ServerMatchKind::ReplayOfApprovedInputs ||
                                         settings.Kind == ServerMatchKind::Sandbox,
                   .SignatureMovesMayChange = cheats != nullptr,
                   .Services = std::move(settings.Services)};
  // The ids and the region are taken from the match, replacing whatever the settings held, so that
  // the two can't disagree.
  const auto inputs = std::make_shared<ServerInputConfig>(std::move(settings.InputConfig));
  inputs->MatchId = _match.MatchId;
  inputs->TourId = _match.TourId;
  inputs->Region = _match.Region;
  build.Services.Provide(inputs);
  // The recorder exists only if a capture was provided that asks for input states. It has to be
  // provided before the systems are made from this build.
  if (const auto capture = build.Services.Find<ReplayCapture>(); capture && capture->InputStates)
    build.Services.Provide<IInputStateRecorder>(std::make_shared<ServerReplayInputStateRecorder>(*_contexts));

  // The clock and the players' first input timestamps share this value.
  const int32_t firstTick = FirstTickOf(settings.Kind);
  GameEntity& clock = _contexts->game.CreateEntity();
  clock.AddClock(firstTick);
  clock.isGlobalClock(true);
  clock.AddMatchStartTimestamp(-1);

  const auto rules = CreateOnlineRules(_match, build.Config->Court, build.Services);
  GameStateEntity& state = CreateGameStateEntity(_match, rules, build);
  // Everything but a regular match counts as a replay here, a sandbox included.
  state.isReplay(settings.Kind != ServerMatchKind::Tour);
  // A sandbox gets neither bot rules nor the start flag, which is why no rally begins in it until
  // a situation is staged.
  if (settings.Kind != ServerMatchKind::Sandbox) {
    state.AddBotRules(std::make_shared<BotRules>(content.BotAreas, build.Config->Court));
    state.isStartGame(true);
    state.isStartWithoutRally(_match.Giant.has_value());  // the giant grows first
  }
  _contexts->timeout.CreateEntity().AddTimeoutsHealth(0, 0, 0, 0);

  // Comes before the players are created, since they are built from the profiles in _match.
  SetGameplayProfileInitialPositions(_match, *rules);
  CreatePlayers(*content.Configs, build, settings.Bots, firstTick);
  CreateBall(build);

  // The strategy is made from the build and then stored in it, so this must come before
  // MakeFeature passes the build to the systems.
  build.ReceiveStrategy = ReceiveStrategyWrapper::Create(*content.Systems, build);
  _loop = std::make_shared<ServerGameLoop>(
      _contexts, content.Systems->MakeFeature("Server", ServerFixedSystemsOf(settings.Kind), build), nullptr,
      std::make_shared<platform::MatchInfoEnricher>(_match.MatchId, _match.PlayerIds(), "GameServer"),
      settings.Kind == ServerMatchKind::Tour ? content.Systems->MakeFeature("QuietStepSystems", build)
                                             : nullptr);
}

// Updates the entity first and stores the profile last, because the final assignment moves its
// contents away. The player must already exist, and an id other than P1's is taken to be P2's.
void ServerMatch::ReplaceProfile(PlayerGameplayProfile profile) {
  GameEntity& player = _contexts->game.GetEntitiesWithPlayer(profile.Id).Single();
  for (const PlayerItem& item : profile.EquippedItems)
    if (item.Type == ItemType::STRING) player.ReplaceConsumable(item.Id, profile.ConsumablePackId);
  profile.AttributesWrapper.Apply(player, _content->CharacterCurves, _match.Seed);
  (profile.Id == _match.P1.Id ? _match.P1 : _match.P2) = std::move(profile);
}

void ServerMatch::CreatePlayers(const metagame::MetagameConfigCollection& configs, MatchBuild& build,
                                std::span<const BotProfile> bots, int32_t firstTick) {
  for (const PlayerGameplayProfile* profile : _match.Profiles()) {
    GameEntity& player = CreateBasePlayer(*profile, _match, configs, build);
    player.isAutomaticWalker(true);
    player.AddLastBallSynchronization(0);
    // Equals the clock's first tick: 0 in a regular match, 2 in a replay of approved inputs.
    player.AddReceivedInputServerTimestamp(firstTick);
    for (const PlayerItem& item : profile->EquippedItems)
      if (item.Type == ItemType::STRING) player.ReplaceConsumable(item.Id, profile->ConsumablePackId);

    // Statistics live on an entity of their own beside the game state, and are found by the
    // profile's id.
    GameStateEntity& stats = _contexts->gameState.CreateEntity();
    stats.AddMatchStatsStringSkillsPoints(profile->Id, 0, 0, 0);
    stats.AddMatchStatsWinner(profile->Id, 0, 0, 0, 0);
    stats.AddMatchStatsInvalidTick(profile->Id, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0);
  }
  // Runs after the loop above, because bots are looked up among the finished players by id. A
  // bot's id must therefore be that of a profile in the match.
  for (const BotProfile& bot : bots)
    CreateBot(_contexts->game.GetEntitiesWithPlayer(bot.Id).Single(), bot, _contexts->game);
}

}  // namespace match
