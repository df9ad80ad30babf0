#include "match/assembly/client/client_match.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "engine/core/transform.h"
#include "match/assembly/client/i_match_presentation.h"
#include "match/assembly/client/match_build_context.h"
#include "match/assembly/factory/match_world.h"
#include "match/assembly/factory/server_match.h"
#include "match/bullseye/bullseye_systems.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/match_type.h"
#include "match/netcode/client/connection_monitor.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/null_gameplay_client.h"
#include "match/netcode/client/time_scale_monitor.h"
#include "match/netcode/netcode_systems.h"
#include "match/rules/rules_systems.h"
#include "match/simulation/cheats/physics_stats_override_utils.h"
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

class NullAnalytics final : public IGameplayAnalytics, public IConnectionAnalytics {
 public:
  void BallStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
  void PlayerStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
  void ReportMoreThanTwoPlayersInMatch(int32_t) override {}
  void SetTimeScaleMonitoringResults(float, float, float) override {}
  void ConnectionDropped(std::string_view) override {}
  void ConnectionStabilized(std::string_view, float) override {}
};

template <class Interface>
void ProvideIfMissing(core::Services& services, const std::shared_ptr<NullAnalytics>& substitute) {
  if (!services.Find<Interface>()) services.Provide<Interface>(substitute);
}

float TimeScaleOf(const MatchData& match, const GameplayContent& content) {
  const float slowdown = content.Configuration->CustomSlowdownFactor();
  return slowdown > 0 ? 1 / slowdown : match.TimeScale;
}

std::shared_ptr<GameplayConfig> CreateConfig(const ClientMatchContent& content,
                                             const ClientMatch::Settings& settings) {
  const auto config = std::make_shared<GameplayConfig>(
      content.Gameplay, settings.RemoteConfig, settings.Terrain,
      IntermissionParameters::Standard(settings.RemoteConfig.FixedDeltaTime));
  // The match gets its own copy, as on the server: a login during the match may change the original.
  config->BoostersConfig =
      std::make_shared<metagame::MetagameBoostersConfig>(*content.Configs->BoostersConfig);

  const configuration::SwipeCalibrationConfiguration& range =
      config->Configuration.RemoteConfiguration().SwipeCalibration;
  if (range.Enabled) {
    const float sensitivity =
        std::clamp(settings.SwipeSensitivity.value_or(range.DefaultValue), range.MinRange, range.MaxRange);
    config->SwipeTimeParameters.SensitivityMultiplier(sensitivity + 1);
  }
  return config;
}

}  // namespace

ClientMatchContent::ClientMatchContent(const ServerMatchContent& shared)
    : Gameplay(shared.Gameplay), Configs(shared.Configs), Systems(std::make_shared<SystemRegistry>()) {
  RegisterClientFeatures(*Systems);
  RegisterSimulationFeatures(*Systems);
  RegisterSimulationSystems(*Systems);
  RegisterRulesSystems(*Systems);
  RegisterNetcodeSystems(*Systems);
  RegisterBullseyeSystems(*Systems);
}

ClientMatch::ClientMatch(const ClientMatchContent& content, Settings settings)
    : _match(std::move(settings.Match)),
      _localIsFirst(_match.P1.PlayerId == settings.PublicId),
      _isReplay(settings.Kind == ClientMatchKind::Replay),
      _content(content.Gameplay),
      _configs(content.Configs),
      _client(settings.Client ? settings.Client : std::make_shared<NullGameplayClient>()),
      _presentation(settings.Presentation ? settings.Presentation
                                          : std::make_shared<NullMatchPresentation>()),
      _contexts(std::make_shared<RudaraContexts>(TimeScaleOf(_match, *content.Gameplay), _match.Seed)) {
  _contexts->time.FixedStep = settings.RemoteConfig.FixedDeltaTime;
  const auto config = CreateConfig(content, settings);
  // A match that connects to its server only later provides this object itself. The server's values are
  // written into it then.
  auto timing = settings.Services.Find<GameplayRemoteConfig>();
  if (!timing) timing = std::make_shared<GameplayRemoteConfig>(settings.RemoteConfig);
  MatchBuild build{.Contexts = *_contexts,
                   .Config = config,
                   .RemoteConfig = std::move(timing),
                   .EntityCopy = std::make_shared<EntityCopyHandler>(),
                   .ForfeitAllowed = _match.IsAnyForfeitTypeAllowed(),
                   .SignatureMovesMayChange = true,  // by cheats, on a developer's server
                   .Services = std::move(settings.Services)};
  build.Services.Provide(_client);
  // The player may change the sensitivity of their swipes during practice.
  build.Services.Provide(std::shared_ptr<SwipeTimeGameplayParameters>(config, &config->SwipeTimeParameters));
  build.Services.Provide(_waitTimer);
  const auto nobody = std::make_shared<NullAnalytics>();
  ProvideIfMissing<IGameplayAnalytics>(build.Services, nobody);
  ProvideIfMissing<IConnectionAnalytics>(build.Services, nobody);

  const bool isPractice = settings.BallMachine.has_value();
  const auto createRules = [&] {
    const auto& court = build.Config->Court;
    return isPractice ? CreatePracticeRules(court) : CreateOnlineRules(_match, court, build.Services);
  };
  const auto rules = createRules();
  if (!isPractice) SetGameplayProfileInitialPositions(_match, *rules);
  MatchBuildContext context{build, _match, LocalPlayer(), Opponent(), *rules, *_configs, _isReplay};
  const auto& configuration = content.Gameplay->Configuration;
  _contexts->game.CreateEntity().AddRuntimeConfig(
      configuration,
      std::shared_ptr<const configuration::FeatureToggle>(configuration, &configuration->FeatureToggle));

  IMatchPresentation& shown = *_presentation;
  shown.CreateClientMatchObjects(context);
  shown.CreatePhysicalNet(context);
  shown.CreateCourtVisualEntities(context);
  shown.CreateScoreVisualEntities(context);
  shown.CreateArenaAnimationVisualEntities(context);
  shown.CreateLineRefereeVisualEntities(context);
  shown.CreateCamera(context);

  GameEntity& player = CreatePlayer(context, LocalPlayer());
  GameEntity& opponent = CreateOpponent(context, settings.BallMachine);
  if (settings.Coach) CreateCoach(context, *std::move(settings.Coach));
  shown.CreateGameplayViewController(context, player, opponent);
  shown.CreateStrokeTypeIndicators(context, player, opponent);
  if (_isReplay)
    shown.SetupRemotePlayerVisual(context, player);
  else
    shown.SetupLocalPlayerVisual(context, player);
  if (!isPractice) shown.SetupRemotePlayerVisual(context, opponent);
  shown.SetupInitialGameplayCameraState(context, player, opponent);
  shown.SetupGameplayScoreView(context);
  GameStateEntity& state = CreateGameState(context, createRules());
  if (isPractice) {
    state.RemoveScore();  // practice has no winner; modes with points count them themselves
    state.ReplaceRallyCounter(1, 1);
  }

  shown.CreateGameplayAudioObjects(context);
  shown.CreateFootballCelebration(context);
  shown.SetupAudienceAudio(context);

  GameEntity& ball = CreateBall(build);
  // The systems that find hits on targets need this component, even if nothing is shown.
  if (isPractice) ball.AddWarpedParametricTime(0, 0, 0, 0, 0);
  shown.CreateSignatureMoveCourt(context);
  shown.CreateBallVisual(context, ball);
  shown.SetupNetVisual(context);
  shown.CreateBallPhysics(context, ball);
  shown.CreateBallShades(context);
  shown.CreateServeAreaGlow(context);
  shown.CreateNetHitVisual(context);

  CreateSystems(content, settings.Kind, build);
  if (settings.Client) StartMonitoring(build, settings.IsLocal);
  shown.SetupAdditiveAudience(context);
  shown.SetupUmpireVOGroup(context);
  _contexts->game.CreateEntity().AddRallyStrokeCounter(0);
  _contexts->game.CreateEntity().AddDeuceCounter(0);
}

GameEntity& ClientMatch::CreatePlayer(MatchBuildContext& context, const PlayerGameplayProfile& profile) {
  const bool shown = &profile == &LocalPlayer();  // the camera is behind this player
  const bool local = shown && !_isReplay;
  GameEntity& player = CreateBasePlayer(profile, _match, *_configs, context.Build);
  player.AddInterpolation(0.2f);
  player.isAutomaticWalker(true);
  player.isLocal(local);
  player.isClockable(local);
  player.isLocalPlayer(local);
  player.isCameraAnchor(shown);
  player.isHomeTeam(shown);
  player.isSwipeTime(local);
  player.isRemote(!local);
  player.isCameraOpponent(!local);
  if (local) {
    const configuration::PowerDumpType type = context.Build.Config->Configuration.PowerDumpType();
    player.ReplacePowerDump(type == configuration::PowerDumpType::AbsoluteWhole,
                            type == configuration::PowerDumpType::AbsoluteCap,
                            type == configuration::PowerDumpType::RelativeCap,
                            type == configuration::PowerDumpType::AbsoluteLinear);
  }
  _presentation->CreateCharacterVisual(context, profile, player);
  return player;
}

GameEntity& ClientMatch::CreateOpponent(MatchBuildContext& context,
                                        const std::optional<core::Vector3>& ballMachine) {
  if (!ballMachine) return CreatePlayer(context, Opponent());
  GameEntity& machine = CreateBallMachine(context.Build, *ballMachine);
  _presentation->CreateBallMachineVisual(context, machine);
  return machine;
}

void ClientMatch::CreateCoach(MatchBuildContext& context, PlayerGameplayProfile profile) {
  constexpr int16_t id = 3;
  profile.Id = id;
  profile.Team = Team::B;
  profile.P0_w = {0, 0, 12};
  profile.AttributesWrapper = _content->Presets.Get("tutorialShortMatchBot");
  GameEntity& coach = CreateBasePlayer(profile, _match, *_configs, context.Build);
  coach.AddInterpolation(0.2f);
  coach.isFakePlayer(true);
  _presentation->CreateCharacterVisual(context, profile, coach);
  coach.isInvisible(true);
  if (coach.hasRootTransform()) coach.rootTransform().Transform->GetObject().SetActive(false);
}

GameStateEntity& ClientMatch::CreateGameState(MatchBuildContext& context, std::shared_ptr<Rules> rules) {
  constexpr int32_t kMatchesWithScoreHints = 3;
  GameStateEntity& state = CreateGameStateEntity(_match, std::move(rules), context.Build);
  state.isReplay(_isReplay);
  _contexts->gameState.CreateEntity().isLocalGameState(true);
  if (!_isReplay && LocalPlayer().NumberOfMatches <= kMatchesWithScoreHints)
    _contexts->game.CreateEntity().isScoreErrorTutorial(true);
  return state;
}

void ClientMatch::CreateSystems(const ClientMatchContent& content, ClientMatchKind kind, MatchBuild& build) {
  const SystemRegistry& registry = *content.Systems;
  const char* const app = kind == ClientMatchKind::FreeKick     ? "FreeKickClient"
                          : kind == ClientMatchKind::PopABarrel ? "PopABarrelClient"
                                                                : "Client";
  build.ReceiveStrategy = ReceiveStrategyWrapper::Create(registry, build);
  const ClientSystemLists& lists = ClientSystemListsOf(kind);
  const auto fixed = registry.MakeFeature("Client Fixed", lists.Fixed, build);
  const auto update = registry.MakeFeature("Client Update", lists.Update, build);
  const auto late = registry.MakeFeature("Client Late Update", lists.LateUpdate, build);
  const auto postCamera = registry.MakeFeature("Client Post Camera", lists.LateUpdatePostCamera, build);
  _loop = std::make_shared<GameLoop>(
      _contexts, fixed, update, late, postCamera,
      std::make_shared<platform::MatchInfoEnricher>(_match.MatchId, _match.PlayerIds(), app));
}

void ClientMatch::StartMonitoring(const MatchBuild& build, bool isLocal) {
  // Expects a time scale of 1: the monitor watches the engine's time, which is independent of the match's.
  core::SceneObject& time = core::SceneObject::Create("TimeScaleMonitor");
  time.Add<TimeScaleMonitor>().Initialize(1, build.Services.Get<IGameplayAnalytics>());
  _monitors = {&time};
  if (isLocal) return;
  ConnectionMonitor& connection = ConnectionMonitor::Create(
      {.Client = core::Ref<IHealthcheckClient>(_client.get()),
       .ShowBadConnectionPopup = [shown = _presentation] { return shown->CreateBadConnectionPopup(); },
       .Analytics = build.Services.Get<IConnectionAnalytics>(),
       .Location = ConnectionMonitorLocation::Match});
  _monitors.push_back(&connection.GetObject());
}

void ClientMatch::OverrideStats(const core::OrderedMap<int16_t, std::string>& byGameId) {
  for (const auto& [id, stats] : byGameId)
    PhysicsStatsOverrideUtils::OverridePlayer(_contexts->game, id, stats, CharacterConstantsOf(*_configs),
                                              _content->CharacterCurves);
}

std::string ClientMatch::PerformanceMarker() const {
  return _match.TourId + (_match.MatchType == MatchType::MatchTypeBossMode ? "BossMode" : "");
}

void ClientMatch::StopMonitoring() {
  for (const core::Ref<core::SceneObject>& monitor : std::exchange(_monitors, {}))
    if (monitor) monitor->DestroyNow();
}

void ClientMatch::Destroy() {
  if (std::exchange(_destroyed, true)) return;
  StopMonitoring();
  if (_loop) _loop->Stop();
  _presentation->DestroyGameplayObjects();
  _client->Disconnect();
}

}  // namespace match
