/*
 * Samples the connection's round trip time for each game room and reports statistics about it, by
 * HTTP and to listeners. Setup has to come before Initialize, which otherwise does nothing.
 * Initialize creates the room's instance, whose coroutine calls CollectData at intervals. SendData
 * reports what has gathered and empties the lists, when a room stops or when they grow too long.
 * Settings, instances, listeners and unsent events are kept in one shared state, so listeners and
 * events can outlast an instance.
 */
#include "net/metrics/net_metrics.h"

#include "engine/core/application.h"
#include "engine/core/date_time.h"
#include "engine/core/json.h"
#include "engine/core/numbers.h"
#include "engine/core/utf8.h"
#include "foundation/values/generators.h"
#include "net/metrics/http_request_controller.h"

namespace net {

// Without `data`, metrics are off. Instances exist only while it is set, as Initialize checks it
// and Disable removes them first, so their methods dereference it unchecked.
struct NetMetricsSW::Shared {
  std::optional<NetMetricsData> data;
  std::map<NetMetricsGameRoom, core::Event<const std::string&, const Parameters&>> listeners;
  std::map<NetMetricsGameRoom, std::unique_ptr<NetMetricsSW>> rooms;
  std::shared_ptr<HttpRequestController> requests = std::make_shared<HttpRequestController>();
  const std::string session = foundation::GuidGenerator().GenerateId();

  void Send() const {
    if (!data->Url.empty()) requests->SendRequest(data->Url + "/client", data->UserName, data->Password);
  }
};

NetMetricsSW::Shared& NetMetricsSW::GetShared() {
  static Shared shared;
  return shared;
}

void NetMetricsSW::Setup(NetMetricsData data) { GetShared().data = std::move(data); }

void NetMetricsSW::Disable() {
  GetShared().rooms.clear();
  GetShared().data.reset();
  // Posts under way hold the old controller, so events that fail now are put back there and not
  // sent again.
  GetShared().requests = std::make_shared<HttpRequestController>();
}

void NetMetricsSW::Initialize(NetMetricsClient client, NetMetricsGameRoom room,
                              const std::string& serverRegion, const std::string& matchId) {
  Shared& shared = GetShared();
  if (!shared.data) return;
  if (NetMetricsSW* metrics = SharedInstance(room)) {
    // The same match means a reconnection: the instance goes on with its samples and counts, using
    // the new client. For another match, Stop reports the old one first.
    if (metrics->_matchId == matchId) {
      metrics->_client = std::move(client);
      metrics->_lastState = ConnectionState::Connected;
      return;
    }
    Stop(room);
  }
  shared.rooms[room] = std::make_unique<NetMetricsSW>(std::move(client), room, serverRegion, matchId);
  shared.Send();  // events that couldn't be sent earlier
}

void NetMetricsSW::Stop(NetMetricsGameRoom room) {
  // Taken out of the map first and destroyed on return, which stops the sampler. When the program
  // quits, there is no last report.
  const auto running = GetShared().rooms.extract(room);
  if (!running || core::Application::IsQuitting()) return;
  running.mapped()->CollectData();
  running.mapped()->SendData();
}

core::Connection NetMetricsSW::AddListener(NetMetricsGameRoom room, Listener listener) {
  return GetShared().listeners[room].Add(std::move(listener));
}

NetMetricsSW* NetMetricsSW::SharedInstance(NetMetricsGameRoom room) {
  const auto running = GetShared().rooms.find(room);
  return running == GetShared().rooms.end() ? nullptr : running->second.get();
}

void NetMetricsSW::ConnectionStateChanged(NetMetricsGameRoom room, ConnectionState state, bool matchmaking) {
  NetMetricsSW* metrics = SharedInstance(room);
  if (!metrics) return;
  // Only the change counts: Disconnected reported twice in a row adds 1, not 2.
  if (state == ConnectionState::Disconnected && metrics->_lastState != state)
    ++(matchmaking ? metrics->_preMatchDisconnectionCount : metrics->_disconnectionCount);
  metrics->_lastState = state;
}

NetMetricsSW::NetMetricsSW(NetMetricsClient client, NetMetricsGameRoom room, std::string serverRegion,
                           std::string matchId)
    : _client(std::move(client)),
      _room(room),
      _serverRegion(std::move(serverRegion)),
      _matchId(std::move(matchId)),
      _sampler(core::Start(Sample())) {}

NetMetricsSW::~NetMetricsSW() {
  // The coroutine works on this object, so it mustn't outlive it.
  if (_sampler) _sampler->Stop();
}

core::Routine NetMetricsSW::Sample() {
  // Read once, so a later Setup changes the pace only for new instances. An interval of 1500 means
  // 1.5 seconds.
  const double interval = GetShared().data->RequestIntervalms / 1000.0;
  const int32_t samples = GetShared().data->RequestBatchSize;
  while (true) {
    co_await core::RealSeconds(interval);
    for (int32_t i = 0; i < samples; ++i) CollectData();
  }
}

void NetMetricsSW::CollectData() {
  constexpr size_t kSizeLimit = 8640;  // samples of three days
  if (_client.IsConnected && !_client.IsConnected()) return;
  // One reading counts for at most 20000; zero or less adds no sample.
  const int32_t roundTripTime = std::min(Ask(_client.RTT), 20000);
  if (roundTripTime <= 0) return;

  _pings.AddLast(roundTripTime);
  _pingsMean.AddLast(std::trunc(_pings.Mean()));
  // Jitter comes from the last two running means, cut to whole numbers, so 50.7 counts as 50. The
  // first sample has no predecessor and gives none.
  if (_pingsMean.Count() == 2) _jitters.AddLast(std::trunc(_pingsMean.DiffLastTwo()));

  _allPings.Add(Ping());
  if (_jitters.Count() > 0) _allJitters.Add(Jitter());
  if (const int32_t loss = PacketLoss(); loss >= 0) _allLosses.Add(loss);
  // A negative number means that there is no value. Losses are gathered for statistics, while for
  // rollbacks only the latest value is kept.
  if (const int32_t rollBacks = Rollbacks(); rollBacks >= 0) _rollBacks = rollBacks;
  // Bounds the lists in a long match: the sample that makes 8641 triggers a report, which empties
  // them.
  if (_allPings.Count() > kSizeLimit) SendData();
}

static std::string Time() { return core::DateTime::Now().Format("yyyy-MM-ddTHH:mm:ssZ"); }

json::Value NetMetricsSW::MakeEvent(int32_t disconnections, int32_t preMatchDisconnections) const {
  const NetMetricsData& data = *GetShared().data;
  json::Value event = json::Object({{"Time", Time()},
                                    {"Language", data.Language},
                                    {"Country", data.Country},
                                    {"CountryCode", data.Country},
                                    {"DeviceModel", data.DeviceModel},
                                    {"Version", data.Version},
                                    {"ServerRegion", _serverRegion},
                                    {"Tag", _client.Tag},
                                    {"ActivationDate", Time()},
                                    {"Fiu", ""},
                                    {"GameID", data.GameID},
                                    {"SessionID", GetShared().session},
                                    {"Room", core::utf8::ToLower(core::Name(_room))}});
  // Adds four fields for one list, such as PingMean, PingMedian, PingMin and PingMax; the last two
  // are whole numbers.
  const auto add = [&](const std::string& name, const NetMetricsSortedList& values) {
    event.Set(name + "Mean", values.Mean());
    event.Set(name + "Median", values.Median());
    event.Set(name + "Min", core::TruncToInt32(values.Min()));
    event.Set(name + "Max", core::TruncToInt32(values.Max()));
  };
  add("Ping", _allPings);
  add("Jitter", _allJitters);
  add("PacketLoss", _allLosses);
  event.Set("DisconnectionTime", static_cast<double>(disconnections));
  event.Set("PreMatchDisconnection", static_cast<double>(preMatchDisconnections));
  event.Set("RollBacks", _rollBacks);
  return event;
}

void NetMetricsSW::SendData() {
  Shared& shared = GetShared();
  const NetMetricsData& data = *shared.data;
  // Taken once and passed on, so that the event and the listeners get the same numbers.
  const int32_t disconnections = TakeDisconnectionCount(),
                preMatchDisconnections = TakePreMatchDisconnectionCount();
  if (!data.Url.empty()) shared.requests->Add(MakeEvent(disconnections, preMatchDisconnections));
  shared.Send();
  if (const auto listeners = shared.listeners.find(_room); listeners != shared.listeners.end()) {
    const auto text = [](double value) { return json::ToText(value); };
    Parameters parameters{{"time", Time()},
                          {"game_id", data.GameID},
                          {"disconnection_rate", std::to_string(disconnections)},
                          {"pre_match_disconnection", std::to_string(preMatchDisconnections)},
                          {"rollbacks", std::to_string(_rollBacks)},
                          {"version", data.Version},
                          {"country", data.Country},
                          {"server_region", _serverRegion},
                          {"tag", _client.Tag},
                          {"room", std::string(core::Name(_room))}};
    for (const auto& [name, values] : {std::pair<std::string, const NetMetricsSortedList&>{"ping", _allPings},
                                       {"jitter", _allJitters},
                                       {"packet_loss", _allLosses}}) {
      parameters[name + "_mean"] = text(values.Mean());
      parameters[name + "_median"] = text(values.Median());
      parameters[name + "_max"] = text(values.Max());
      parameters[name + "_min"] = text(values.Min());
    }
    listeners->second.Raise("NetMetrics", parameters);
  }
  // Emptied only now that both reports have read them. `_pings`, `_pingsMean` and `_jitters` stay,
  // so ping and jitter carry over into the next report.
  _allPings.Clear();
  _allJitters.Clear();
  _allLosses.Clear();
}

}  // namespace net
