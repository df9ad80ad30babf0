#pragma once

namespace json {
class Value;
}

namespace match {

// The timing that client and server of a match must share, in seconds. The match server sets it and sends it
// along.
struct GameplayRemoteConfig {
  float MaxTTL = 2;                      // the longest a stroke may take to land
  float FixedDeltaTime = 0.05f;          // one step of the simulation
  float GeneralLatencyTolerance = 0.7f;  // for the opponent's latency in flight time-outs
  float ReceiveLatencyTolerance = 0.7f;
  float StrokeTimeTolerance = 0.5f;  // for a stroke input to arrive
  float MinStrokeTime = 0.1f;        // a stroke gets at least this after contact

  GameplayRemoteConfig() = default;
  // From the "gameplayConfig" object of a found match. Missing values keep their defaults, and so do a
  // longest flight and a step that aren't positive.
  explicit GameplayRemoteConfig(const json::Value& data);
  json::Value ToJson() const;

  // For match servers, whose players may be far away.
  static GameplayRemoteConfig Online();
  // What is stored, else the usual. Matches without a server take over what the last one with a server used.
  static GameplayRemoteConfig FromPreferences(GameplayRemoteConfig usual);
  static GameplayRemoteConfig FromPreferences();
  void Store() const;  // once a match is found

  bool operator==(const GameplayRemoteConfig&) const = default;
};

}  // namespace match
