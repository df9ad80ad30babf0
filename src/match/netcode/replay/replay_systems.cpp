#include "match/netcode/replay/replay_systems.h"

#include "match/model/contexts.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/replay/replay.h"
#include "match/netcode/replay/replay_capture.h"
#include "match/netcode/replay/replay_playback.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterReplaySystems(SystemRegistry& registry) {
  AddSystem<ServerReplaySnapshotWriterSystem>(registry, [](MatchBuild& build) {
    const auto capture = build.Services.Find<ReplayCapture>();
    return capture && capture->Snapshots ? std::make_shared<ServerReplaySnapshotWriterSystem>(build.Contexts)
                                         : nullptr;
  });
  AddSystem<ServerReplayInputSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<ServerReplayInputSystem>(build.Contexts, build.Services.Get<Replay>());
  });
  AddSystem<ServerReplayInputMessageSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<ServerReplayInputMessageSystem>(build.Contexts, build.Services.Get<Replay>(),
                                                            build.Services.Get<IMatchRelay>());
  });
  AddSystem<ServerReplaySnapshotApplySystem>(registry, [](MatchBuild& build) {
    const auto stats = build.Services.Find<ReplayDivergenceStats>();
    return std::make_shared<ServerReplaySnapshotApplySystem>(
        build.Contexts, build.Services.Get<Replay>(), build.Config->WorldConstants,
        stats ? stats : std::make_shared<ReplayDivergenceStats>());
  });
}

}  // namespace match
