#include "cluster/brokers.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <random>

#include "cluster/etcd_client.h"
#include "engine/core/error.h"
#include "engine/core/files.h"
#include "engine/core/log.h"

namespace cluster {

namespace {

sockaddr_in Loopback(uint16_t port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(port);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  return address;
}

// Keeps a port bound, so that nobody else takes it before its server has started, or while that server
// restarts. The server can still listen there, as it sets SO_REUSEADDR and this socket never listens.
void Keep(int socket) {
  constexpr size_t most = 100;
  static std::mutex lock;
  static std::deque<int> kept;
  const int on = 1;
  setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  const std::lock_guard hold(lock);
  kept.push_back(socket);
  if (kept.size() <= most) return;
  close(kept.front());
  kept.pop_front();
}

std::string Url(const char* scheme, uint16_t port) {
  return std::string(scheme) + "://127.0.0.1:" + std::to_string(port);
}

}  // namespace

uint16_t FreePort() {
  // Higher ports are used for outgoing connections, which could take the port before its server starts.
  constexpr uint32_t first = 10'000, end = 32'768, attempts = 1000;
  std::random_device random;
  for (uint32_t i = 0; i < attempts; ++i) {
    const auto port = static_cast<uint16_t>(first + random() % (end - first));
    const int probe = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const sockaddr_in address = Loopback(port);
    if (bind(probe, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
      Keep(probe);
      return port;
    }
    close(probe);
  }
  throw core::InvalidOperation("no port is free");
}

Brokers::Brokers(std::filesystem::path folder, uint16_t etcdPort, uint16_t natsPort)
    : _folder(std::move(folder)),
      _etcdPort(etcdPort ? etcdPort : FreePort()),
      _peerPort(FreePort()),
      _natsPort(natsPort ? natsPort : FreePort()) {
  // Checked first, as another program's brokers may be using the files below.
  for (const uint16_t port : {_etcdPort, _natsPort})
    if (Answers(port))
      throw core::InvalidOperation("port " + std::to_string(port) +
                                   " is taken: is a back end running already?");
  std::filesystem::create_directories(_folder);
  // The game's documents are larger than what the broker takes by default.
  const std::string settings =
      "host: 127.0.0.1\nport: " + std::to_string(_natsPort) + "\nmax_payload: 16777216\n";
  if (core::ReadFile(_folder / "nats.conf") != settings)  // no needless write, as the disk may be full
    core::ReplaceFile(_folder / "nats.conf", settings);
  StartEtcd();
  StartNats();
  WaitForEtcd();
  _nats.WaitForPort(_natsPort, "nats-server");
}

SDConfig Brokers::Discovery() const {
  SDConfig config;
  config.endpoints = Url("http", _etcdPort);
  return config;
}

NatsConfig Brokers::Nats() const {
  NatsConfig config;
  config.endpoint = Url("nats", _natsPort);
  return config;
}

void Brokers::Revive() {
  const auto now = std::chrono::steady_clock::now();
  if (now < _nextCheck) return;
  _nextCheck = now + std::chrono::seconds(2);
  const auto revive = [this](const char* name, ChildProcess& program, uint16_t port, auto start) {
    if (program.IsRunning() || Answers(port)) return;
    logging::Error("{program} has ended and is started again", {name});
    (this->*start)();
  };
  try {
    revive("etcd", _etcd, _etcdPort, &Brokers::StartEtcd);
    revive("nats-server", _nats, _natsPort, &Brokers::StartNats);
  } catch (const std::exception& error) {
    logging::Error(error, "The brokers can't be started: {reason}", {error.what()});
  }
}

void Brokers::RestartNats(const std::function<void()>& meanwhile) {
  _nats.Kill();
  meanwhile();
  StartNats();
  _nats.WaitForPort(_natsPort, "nats-server");
}

void Brokers::RestartEtcd(const std::function<void()>& meanwhile) {
  _etcd.Kill();
  meanwhile();
  StartEtcd();
  WaitForEtcd();
}

void Brokers::StartEtcd() {
  const std::string client = Url("http", _etcdPort), peer = Url("http", _peerPort);
  std::filesystem::remove_all(_folder / "etcd");  // nothing is lost: running servers register again
  _etcd = ChildProcess({"etcd",
                        "--name",
                        "local",
                        "--data-dir",
                        (_folder / "etcd").string(),
                        "--unsafe-no-fsync",  // the data needn't survive a restart: no waiting for the disk
                        "--listen-client-urls",
                        client,
                        "--advertise-client-urls",
                        client,
                        "--listen-peer-urls",
                        peer,
                        "--initial-advertise-peer-urls",
                        peer,
                        "--initial-cluster",
                        "local=" + peer,
                        "--heartbeat-interval",
                        "10",
                        "--election-timeout",
                        "100",
                        "--logger",
                        "zap",
                        "--log-level",
                        "warn"},
                       _folder / "etcd.log");
}

// Etcd accepts connections before it can answer.
void Brokers::WaitForEtcd() {
  _etcd.WaitForPort(_etcdPort, "etcd");
  EtcdClient client(Discovery().endpoints);
  for (const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);;) try {
      client.List("rudara/");
      return;
    } catch (const EtcdError&) {
      if (!_etcd.IsRunning())
        throw core::InvalidOperation("etcd has ended: " + (_folder / "etcd.log").string() + " says why");
      if (std::chrono::steady_clock::now() >= end) throw;
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

void Brokers::StartNats() {
  _nats = ChildProcess({"nats-server", "-c", (_folder / "nats.conf").string()}, _folder / "nats.log");
}

}  // namespace cluster
