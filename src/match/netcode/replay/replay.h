#pragma once

#include "match/assembly/data/match_data.h"
#include "match/model/replay_input_state.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/connection_api.h"
#include "match/netcode/messages/gameplay_version.h"
#include "match/rules/match_end.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace match {

// One match as its server ran it: enough to run it again.
struct Replay {
  struct Input {
    int32_t tick = 0;  // the server's global tick
    InputComponent message;
  };
  struct ReceivedInputs {
    int32_t tick = 0;
    std::shared_ptr<const InputMessage> message;
  };
  // A player's reconnection. From then on, the server counts the player's time from zero.
  struct Resync {
    int32_t tick = 0;
    int32_t playerId = 0;
  };
  // The match at the start of a rally, see ReplaySnapshotCodec.
  struct Snapshot {
    int32_t tick = 0;
    int32_t rally = 0;
    std::vector<uint8_t> data;
  };

  int32_t GameplayVersion = kGameplayVersion;
  std::string ReplayVersion{kReplayVersion};
  std::string Hash;  // of the gameplay configuration
  match::MatchData MatchData;
  bool IsBotMatch = false;  // stored, because profiles from a file lack BotSkill, which marks bots
  match::GameplayRemoteConfig GameplayRemoteConfig;
  std::vector<Input> Inputs;                   // those that the server accepted
  std::vector<ReceivedInputs> MessageHistory;  // all inputs, as they arrived
  match::ConnectionAPI ConnectionAPI = match::ConnectionAPI::ReliableUdp;
  std::vector<Snapshot> Snapshots;
  ReplayOutcome RecordedOutcome;
  std::vector<ReplayInputState> InputStates;
  std::vector<Resync> Resyncs;
};

}  // namespace match
