#include "cluster/service_discovery.h"

#include "cluster/etcd_client.h"
#include "engine/core/application.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"

namespace cluster {

// A server's record in etcd.
struct Registration : Server {
  std::string address;
  friend bool operator==(const Registration&, const Registration&) = default;
};

}  // namespace cluster

FIELDS(cluster::Registration, {"id", &R::id}, {"type", &R::type}, {"metadata", &R::metadata},
       {"hostname", &R::hostname}, {"frontend", &R::frontend}, {"address", &R::address})

namespace cluster {

using Clock = std::chrono::steady_clock;

class ServiceDiscovery::Worker {
 public:
  Worker(SDConfig config, Registration self, NativeLogLevel logLevel, Listener listener)
      : _config(std::move(config)),
        _self(std::move(self)),
        _logLevel(logLevel),
        _listener(std::move(listener)),
        _prefix(_config.etcdPrefix + "servers/"),
        _etcd(_config.endpoints) {
    Join();
    _thread = std::thread([this] { Run(); });
  }

  ~Worker() {
    _isStopping = true;
    _etcd.Wake();
    _thread.join();
    try {
      _etcd.Revoke(_lease);
    } catch (const std::exception& error) {
      Warn("Could not leave the cluster: {reason}", error.what());
    }
  }

  std::optional<std::string> AddressOf(const std::string& serverId) const {
    std::lock_guard lock(_lock);
    for (const auto& [key, server] : _servers)
      if (server.id == serverId) return server.address;
    return {};
  }

 private:
  // Waits while etcd is away: it may be about to start again, and running servers wait for it, too.
  void Join() {
    const auto deadline = Clock::now() + std::chrono::seconds(_config.initializationTimeoutSec);
    bool isWaiting = false;
    for (int32_t retries = _config.maxNumberOfRetries;;) try {
        return Register();
      } catch (const EtcdError& error) {
        const bool hasFailed = !error.isAway && (--retries < 0 || Clock::now() >= deadline);
        if (hasFailed || core::Application::IsQuitting()) throw;
        if (error.isAway && !std::exchange(isWaiting, true))
          logging::Warning("Waits for etcd at {endpoints}: {reason}",
                           {WithoutCredentials(_config.endpoints), error.what()});
        std::this_thread::sleep_for(std::chrono::milliseconds(_config.retryDelayMilliseconds));
      }
  }

  void Register() {
    const int64_t lease = _etcd.GrantLease(_config.heartbeatTTLSec);
    _etcd.Put(_prefix + _self.type + "/" + _self.id, json::Write(json::From(_self)), lease);
    _lease = lease;  // only now: a lease kept alive would hide that its entry is missing
  }

  void Run() {
    const auto heartbeat = std::chrono::milliseconds(std::max(_config.heartbeatTTLSec * 1000 / 3, 100));
    const auto synchronisation = std::chrono::seconds(std::max(_config.syncServersIntervalSec, 1));
    auto nextHeartbeat = Clock::now() + heartbeat;
    auto nextSynchronisation = Clock::now();
    const auto isOutdated = [&] { return !_etcd.IsWatching() || Clock::now() >= nextSynchronisation; };
    while (!_isStopping) try {
        // Each synchronisation needs a heartbeat first, to learn whether etcd has forgotten the servers.
        if (_isFailing || isOutdated() || Clock::now() >= nextHeartbeat) {
          if (!_etcd.KeepAlive(_lease)) {
            Register();
            nextSynchronisation = Clock::now();
            _allStayUntil = nextSynchronisation + std::chrono::seconds(_config.heartbeatTTLSec);
          }
          if (_config.logHeartbeat) Inform("Heartbeat sent");
          nextHeartbeat = Clock::now() + heartbeat;
        }
        if (isOutdated()) {
          const auto now = Clock::now();
          Synchronise(/*isComplete=*/now >= _allStayUntil);
          nextSynchronisation = now + synchronisation;
          if (now < _allStayUntil) nextSynchronisation = std::min(nextSynchronisation, _allStayUntil);
        }
        if (std::exchange(_isFailing, false) && _logLevel <= NativeLogLevel::Warn)
          logging::Warning("Service discovery answers again");
        const auto wait = std::min(nextHeartbeat, nextSynchronisation) - Clock::now();
        _etcd.Wait(std::chrono::ceil<std::chrono::milliseconds>(wait));
      } catch (const std::exception& error) {
        // Servers stay listed while etcd doesn't answer. If one is gone, calls to it fail.
        if (!std::exchange(_isFailing, true))
          Warn("Service discovery doesn't answer: {reason}", error.what());
        _etcd.Wait(std::chrono::milliseconds(std::max(_config.retryDelayMilliseconds, 100)));
      }
  }

  // Updates the servers from etcd's list. If the list `isComplete`, servers that it lacks are gone.
  void Synchronise(bool isComplete) {
    const auto listing = _etcd.List(_prefix);
    std::vector<std::string> gone;
    for (const auto& [key, server] : _servers)
      if (isComplete && !listing.values.contains(key)) gone.push_back(key);
    for (const std::string& key : gone) Update(key, {});
    for (const auto& [key, value] : listing.values) Update(key, value);
    if (_config.logServerSync) Inform("Servers synchronised");
    // Replaces the old watch, as that may still wait for an etcd that has restarted since.
    _etcd.Watch(_prefix, listing.revision,
                [this](const auto& key, const auto& value) { Update(key, value); });
  }

  void Update(const std::string& key, const std::optional<std::string>& value) {
    std::optional<Registration> now;
    if (value) try {
        now = json::Read<Registration>(json::Parse(*value, key), json::Strict, key);
      } catch (const core::Error& error) {
        Warn("Unreadable server in the cluster: {reason}", error.what());
      }
    const auto& types = _config.serverTypeFilters;
    if (now &&
        (now->id == _self.id || (!types.empty() && std::ranges::find(types, now->type) == types.end())))
      return;

    std::optional<Registration> before;
    {
      std::lock_guard lock(_lock);
      if (const auto known = _servers.find(key); known != _servers.end()) {
        if (now == known->second) return;
        before = std::move(known->second);
        _servers.erase(known);
      }
      if (now) _servers.emplace(key, *now);
    }
    if (before) Tell(ServiceDiscoveryAction::ServerRemoved, *before);
    if (now) Tell(ServiceDiscoveryAction::ServerAdded, *now);
  }

  void Tell(ServiceDiscoveryAction action, const Server& server) {
    if (_config.logServerDetails && _logLevel <= NativeLogLevel::Info)
      logging::Information(
          "Server {id} of type {type} is {state}: {metadata}",
          {server.id, server.type, action == ServiceDiscoveryAction::ServerAdded ? "there" : "gone",
           server.metadata});
    _listener(action, server);
  }

  void Inform(const char* text) const {
    if (_logLevel <= NativeLogLevel::Info) logging::Information(text);
  }
  void Warn(const char* text, const char* reason) const {
    if (_logLevel <= NativeLogLevel::Warn) logging::Warning(text, {reason});
  }

  const SDConfig _config;
  const Registration _self;
  const NativeLogLevel _logLevel;
  const Listener _listener;
  const std::string _prefix;
  EtcdClient _etcd;
  int64_t _lease = 0;
  bool _isFailing = false;
  // After a restart, etcd lists only the servers that have registered again, so the others aren't gone yet.
  Clock::time_point _allStayUntil;
  mutable std::mutex _lock;
  std::map<std::string, Registration> _servers;  // by etcd key; only `_thread` writes
  std::atomic<bool> _isStopping = false;
  std::thread _thread;
};

ServiceDiscovery::ServiceDiscovery(SDConfig config, Server self, std::string address, NativeLogLevel logLevel,
                                   Listener listener)
    : _worker(std::make_unique<Worker>(std::move(config), Registration{std::move(self), std::move(address)},
                                       logLevel, std::move(listener))) {}

ServiceDiscovery::~ServiceDiscovery() = default;

std::optional<std::string> ServiceDiscovery::AddressOf(const std::string& serverId) const {
  return _worker->AddressOf(serverId);
}

}  // namespace cluster
