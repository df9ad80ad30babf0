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
  float GeneralLatencyTolerance = 0.7f;  // added to flights' time-outs for the opponent's latency
  float ReceiveLatencyTolerance = 0.7f;
  float StrokeTimeTolerance = 0.5f;  // how long after the planned contact a stroke may arrive
  float MinStrokeTime = 0.1f;        // if the contact comes sooner, the tolerance grows by the difference

  GameplayRemoteConfig() = default;
  // Reads the "gameplayConfig" object of a found match. Missing values keep their defaults, and so do a
  // MaxTTL or FixedDeltaTime that isn't positive.
  explicit GameplayRemoteConfig(const json::Value& data);
  json::Value ToJson() const;

  // For match servers, whose players may be far away.
  static GameplayRemoteConfig Online();
  // Returns the stored values, and `usual` where none are stored. That way, matches without a server use the
  // timing of the last match with one.
  static GameplayRemoteConfig FromPreferences(GameplayRemoteConfig usual);
  static GameplayRemoteConfig FromPreferences();
  void Store() const;  // call it once a match is found

  bool operator==(const GameplayRemoteConfig&) const = default;
};

}  // namespace match
