#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "engine/core/routine.h"
#include "net/metrics/net_metrics_statistics.h"

namespace json {
class Value;
}

namespace net {

ENUM(NetMetricsGameRoom, int32_t, Gameplay, Metagame)

// Where reports go, and what they say about this installation.
struct NetMetricsData {
  std::string GameID = "rudara";
  std::string Url, UserName, Password;  // of the metrics server; none: reports go to the listeners only
  std::string Language, Country, DeviceModel, Version;
  int32_t RequestIntervalms = 30000, RequestBatchSize = 1;  // pause between samplings; samples each time
};

// How one connection is measured. The functions may be null.
struct NetMetricsClient {
  std::function<int32_t()> RTT;            // in milliseconds
  std::function<int32_t()> Loss;           // in percent
  std::function<int32_t()> RollBackCount;  // since the connection was made
  std::function<bool()> IsConnected;
  std::string Tag = "default";  // the transport
};

// Measures the quality of a live connection, and reports it when that ends. There is one for each room. For
// the main thread.
class NetMetricsSW {
 public:
  enum class ConnectionState { Connected, Disconnected };
  using Parameters = core::OrderedMap<std::string, std::string>;
  using Listener = std::function<void(const std::string& eventId, const Parameters& parameters)>;

  // Call once, at the program's start. Without this, nothing is measured.
  static void Setup(NetMetricsData data);
  static void Disable();

  // Starts to measure a connection. If it is of the same match as the last one, continues that measurement,
  // else ends it.
  static void Initialize(NetMetricsClient client, NetMetricsGameRoom room,
                         const std::string& serverRegion = "default", const std::string& matchId = "");
  static void ConnectionStateChanged(NetMetricsGameRoom room, ConnectionState state, bool matchmaking);
  static void Stop(NetMetricsGameRoom room);  // and sends the report
  // `listener` gets the room's reports.
  [[nodiscard]] static core::Connection AddListener(NetMetricsGameRoom room, Listener listener);

  // Returns the running measurement, or null. Values that aren't known yet are -1.
  static NetMetricsSW* SharedInstance(NetMetricsGameRoom room);
  double Ping() const { return _pings.Mean(); }  // the mean of the last samples, as is Jitter
  double Jitter() const { return _jitters.Mean(); }
  int32_t PacketLoss() const { return Ask(_client.Loss); }
  int32_t Rollbacks() const { return Ask(_client.RollBackCount); }
  // Disconnections since the last call or report.
  int32_t TakeDisconnectionCount() { return std::exchange(_disconnectionCount, 0); }
  int32_t TakePreMatchDisconnectionCount() { return std::exchange(_preMatchDisconnectionCount, 0); }

  NetMetricsSW(NetMetricsClient client, NetMetricsGameRoom room, std::string serverRegion,
               std::string matchId);
  ~NetMetricsSW();

 private:
  struct Shared;
  static Shared& GetShared();
  static int32_t Ask(const std::function<int32_t()>& function) { return function ? function() : -1; }

  core::Routine Sample();
  void CollectData();
  void SendData();
  json::Value MakeEvent(int32_t disconnections, int32_t preMatchDisconnections) const;

  NetMetricsClient _client;
  const NetMetricsGameRoom _room;
  const std::string _serverRegion, _matchId;
  core::Ref<core::RunningRoutine> _sampler;
  WindowAccumulatedLinkedList _pings{10}, _pingsMean{2}, _jitters{10};
  NetMetricsSortedList _allPings, _allJitters, _allLosses;
  int32_t _rollBacks = -1;
  ConnectionState _lastState = ConnectionState::Connected;
  int32_t _disconnectionCount = 0, _preMatchDisconnectionCount = 0;
};

}  // namespace net
