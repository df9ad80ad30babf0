/*
 * Lengthens a stroke's time to land according to the ball's score, and can show the alternatives
 * on a debug label. Both systems build a PowerDump from the time without power dump, the shortest
 * possible time, the longest time from the remote config and the normalized speed. The first
 * writes the alternative chosen by the player's PowerDump component into TimeToLand; the second
 * only displays all four. The values in StrokeInfo have to be set before the first one runs.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/ecs/system.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/power_dump_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/rules/input/power_dump.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using G = GameMatcher;

// `Stroke` is an AimComponent or a StrokeInfoComponent.
template <class Stroke>
PowerDump Dump(const Stroke& stroke, const GameEntity& ball, const GameplayParameters& parameters,
               float maxTimeToLand) {
  // Starts from TimeToLandWithoutPowerDump and not from TimeToLand, so a repeated run doesn't add
  // the increase twice: 0.8 with an increase of 0.3 gives 1.1 each time, not 1.4.
  return {parameters,
          static_cast<float>(ball.ballScore().Score),
          stroke.TimeToLandWithoutPowerDump,
          stroke.MinTimeToLand,
          maxTimeToLand,
          stroke.NormalizedSpeed};
}

// Slows down the returns of badly received balls. Serves keep their speed.
class StrokePowerDumpSystem : public ecs::OccasionalSystem {
 public:
  // Server is excluded in the filter, and a player without a PowerDump component isn't touched
  // either.
  StrokePowerDumpSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                        std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
      : OccasionalSystem(contexts.game.GetGroup(G::StrokeInfo)),
        _config(std::move(config)),
        _remoteConfig(std::move(remoteConfig)),
        _balls(contexts.game.GetGroup(G::BallScore)),
        _strokers(contexts.game.GetGroup(
            G::AllOf(G::StrokeInfo, G::PowerDump, G::StrokeContact).NoneOf(G::Server))) {}

  void Execute() override {
    for (const GameEntity& ball : _balls)
      for (GameEntity& player : _strokers) {
        StrokeInfoComponent& stroke = player.strokeInfo();
        const PowerDump dump = Dump(stroke, ball, _config->Parameters, _remoteConfig->MaxTTL);
        const PowerDumpComponent& kind = player.powerDump();
        // The first kind that is set wins, so AbsoluteWhole takes precedence over a RelativeCap
        // that is set as well. If none is set, TimeToLand keeps the value it had.
        if (kind.AbsoluteWhole)
          stroke.TimeToLand = dump.AbsoluteWhole;
        else if (kind.AbsoluteCap)
          stroke.TimeToLand = dump.AbsoluteCap;
        else if (kind.RelativeCap)
          stroke.TimeToLand = dump.RelativeCap;
        else if (kind.AbsoluteLinear)
          stroke.TimeToLand = dump.AbsoluteLinear;
      }
  }

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<GameEntity> _balls, _strokers;
};

// Shows developers the time to land that each kind of power dump would give.
class StrokePowerDumpDebugVisualSystem : public ecs::IExecuteSystem {
 public:
  // Works on receivers who are still aiming, so it reads the Aim component where the other system
  // reads StrokeInfo. It changes no component.
  StrokePowerDumpDebugVisualSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                                   std::shared_ptr<const GameplayRemoteConfig> remoteConfig,
                                   std::shared_ptr<IPowerDumpDebugLabel> label)
      : _config(std::move(config)),
        _remoteConfig(std::move(remoteConfig)),
        _label(std::move(label)),
        _balls(contexts.game.GetGroup(G::BallScore)),
        _receivers(contexts.game.GetGroup(G::AllOf(G::Aim, G::PowerDump, G::StrokeContact, G::Receiver))) {}

  void Execute() override {
    for (const GameEntity& ball : _balls)
      for (const GameEntity& player : _receivers) {
        const AimComponent& aim = player.aim();
        const PowerDump dump = Dump(aim, ball, _config->Parameters, _remoteConfig->MaxTTL);
        char text[160];
        // The first line shows the two inputs, the second the results in the order whole, cap,
        // relative cap, linear. snprintf cuts the text off at the buffer's size and still ends it
        // with a null.
        std::snprintf(text, sizeof text, "MinTtl %.4f - NoDumpTtl %.4f\n%.4f -- %.4f -- %.4f -- %.4f",
                      aim.MinTimeToLand, aim.TimeToLandWithoutPowerDump, dump.AbsoluteWhole, dump.AbsoluteCap,
                      dump.RelativeCap, dump.AbsoluteLinear);
        // Each pair of ball and receiver makes its own call. The label isn't checked for null
        // here, as the registration below creates this system only when there is one.
        _label->Show(text);
      }
  }

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const std::shared_ptr<IPowerDumpDebugLabel> _label;
  const ecs::Group<GameEntity> _balls, _receivers;
};

}  // namespace

void RegisterStrokePowerDumpSystem(SystemRegistry& registry) {
  AddSystem<StrokePowerDumpSystem>(registry);
  AddSystem<StrokePowerDumpDebugVisualSystem>(
      registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
        auto label = build.Services.Find<IPowerDumpDebugLabel>();
        // The label is optional: without one the factory returns null in place of a system.
        if (!label) return nullptr;
        return std::make_shared<StrokePowerDumpDebugVisualSystem>(build.Contexts, build.Config,
                                                                  build.RemoteConfig, std::move(label));
      });
}

}  // namespace match
