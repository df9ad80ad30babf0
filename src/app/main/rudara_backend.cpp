#include <arpa/inet.h>
#include <sys/resource.h>

#include <csignal>
#include <iostream>

#include "backend/backend.h"
#include "backend/clubs/chat.h"
#include "backend/services.h"
#include "cluster/brokers.h"
#include "cluster/child_process.h"
#include "cluster/machine_lock.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/environment.h"
#include "engine/core/error.h"
#include "engine/core/file_lock.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/log_length.h"
#include "net/tarrow/frame_stream.h"

namespace {

constexpr const char* kHelp = R"(Usage: rudara-backend [options]

All online services on one machine, with the brokers through which match servers find them.
Prints each call as a JSON line; ends with Ctrl-C.

  --etcd URL          use this etcd in place of an own one, together with
  --nats URL          this NATS broker
  --stack NAME        serve the match servers of this stack: default
  --id NAME           this server's name in the cluster: metagame
  --certificate FILE  secure connections for players, with
  --key FILE          the certificate's key. Both are read at the start: start it again when they have been renewed
  --games FILE        for the games of this folder: hosts their matches, too, takes free ports where others are
                      taken, and ends when no game locks FILE any more
  --help

With a certificate the platform's chat is at port 8883. Its rooms are opened by servers that know
$CHAT_SERVICE_NAME and $CHAT_SERVICE_PASSWORD.

The object storage takes files signed with $AWS_S3_ACCESS_KEY and $AWS_S3_SECRET_KEY, as match servers do.
Without them, the back end makes a key that match servers with the same data folder use, too.
Hosts and ports stand in content/environment.json; data/environment.json goes before it, and a port of 0 takes
a free one.
)";

struct Arguments {
  std::string etcd, nats, stack = "default", id = "metagame", certificate, key, games;

  bool HasTls() const { return !certificate.empty(); }
};

Arguments Read(std::span<char*> words) {
  Arguments arguments;
  const std::map<std::string_view, std::string*> options{{"--etcd", &arguments.etcd},
                                                         {"--nats", &arguments.nats},
                                                         {"--stack", &arguments.stack},
                                                         {"--id", &arguments.id},
                                                         {"--certificate", &arguments.certificate},
                                                         {"--key", &arguments.key},
                                                         {"--games", &arguments.games}};
  for (size_t i = 1; i < words.size(); ++i) {
    const std::string name = words[i];
    const auto option = options.find(name);
    if (option == options.end()) throw core::Argument("unknown option " + name + ", see --help");
    if (++i >= words.size()) throw core::Argument(name + " needs a value");
    *option->second = words[i];
  }
  if (arguments.etcd.empty() != arguments.nats.empty()) throw core::Argument("--etcd and --nats go together");
  if (arguments.certificate.empty() != arguments.key.empty())
    throw core::Argument("--certificate and --key go together");
  return arguments;
}

std::atomic<bool> isEnding = false;

bool IsNumeric(const std::string& host) {
  in_addr address;
  return inet_pton(AF_INET, host.c_str(), &address) == 1;
}

// Returns the address at which a service listens, and stores its port for other programs. If the service's
// host is a name, that only tells others how to find it: the service then listens at the metagame's address.
// If `mayChangePort` is true and another program answers at the service's port, the service gets a free one.
backend::Options::Place PlaceOf(const char* service, bool mayChangePort) {
  auto address = core::Environment::At(service);
  if (address.port == 0 || (mayChangePort && cluster::Answers(address.port))) {
    address.port = cluster::FreePort();
    core::Environment::Set(service, address);
  }
  if (!IsNumeric(address.host)) address.host = core::Environment::At("metagame").host;
  return {IsNumeric(address.host) ? address.host : "127.0.0.1", address.port};
}

// Warns that no other machine can connect if the metagame's address is a name: a name only tells others how
// to find this machine, not where the back end must listen.
void ExplainName(const core::Environment::Address& metagame) {
  if (IsNumeric(metagame.host) || metagame.host == "localhost") return;
  std::cerr << "Only this machine can connect, because \"metagame\" has the name " << metagame.host
            << ". To let others in, write into " << (core::Folders::Data() / "environment.json").string()
            << R"(: {"metagame": {"host": "0.0.0.0", "port": )" << metagame.port << "}}" << std::endl;
}

// Each player's connection counts as an open file, and the system allows few of these by default.
void AllowManyConnections() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

// Starts a match server for the games on this machine. With the short timeout, players who lost their
// connection are back sooner. With snapshots, replays are exact.
cluster::ChildProcess StartMatchServer() {
  return cluster::ChildProcess(
      {"env", "RUDARA_SERVER_PORT=0", "GAMEPLAY_DISCONNECT_TIMEOUT=1500",
       "COURT_FALL_CAPTURE_REPLAY_SNAPSHOTS=true",
       std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-server"},
      core::Folders::Data() / "rudara-server.log");
}

// Two back ends would overwrite each other's players.
core::FileLock Claim(const std::filesystem::path& data) {
  std::filesystem::create_directories(data);
  core::FileLock lock(data / "in_use");
  if (lock.Take()) return lock;
  std::cerr << "Another back end works in " << data.string() << ": this one waits until it has ended"
            << std::endl;
  if (!lock.Take(std::chrono::minutes(1)))
    throw core::InvalidOperation("another back end still works in " + data.string());
  return lock;
}

backend::Options MakeOptions(const Arguments& arguments, const std::filesystem::path& data,
                             const std::optional<cluster::Brokers>& brokers) {
  backend::Options options;
  options.isForThisMachine = !arguments.games.empty();
  const auto place = [&](const char* service) { return PlaceOf(service, options.isForThisMachine); };
  options.data = data;
  options.waitsForDisk = options.checksRarely = true;
  options.content = core::Folders::Content() / "metagame";
  options.bundles = core::Folders::Content();
  const auto metagame = place("metagame");
  options.host = metagame.host;
  options.port = metagame.port;
  ExplainName(core::Environment::At("metagame"));
  options.roomScheduler = place("roomScheduler");
  options.objectStorage = place("objectStorage");
  options.time = place("time");
  options.country = place("country");
  options.metrics = place("netMetrics");
  options.platform = place("platform");
  options.hasChat = true;
  options.chat = place("chat");
  options.chatHistory = place("chatHistory");
  if (const char* key = std::getenv("AWS_S3_ACCESS_KEY")) options.storageAccessKey = key;
  if (const char* key = std::getenv("AWS_S3_SECRET_KEY")) options.storageSecretKey = key;
  options.stack = arguments.stack;
  options.serverId = arguments.id;
  if (brokers) {
    options.discovery = brokers->Discovery();
    options.nats = brokers->Nats();
  } else {
    options.discovery.emplace().endpoints = arguments.etcd;
    options.nats.endpoint = arguments.nats;
  }
  if (arguments.HasTls()) options.tls = net::TlsContext::ForServer(arguments.certificate, arguments.key);
  // std::cout would print nothing more after a full disk has refused a line.
  options.print = [](const std::string& line) {
    std::fwrite((line + '\n').data(), 1, line.size() + 1, stdout);
    std::fflush(stdout);
  };
  return options;
}

// Runs all services until this program is asked to end, or until nobody holds `games` any more.
void Run(backend::Backend& backend, std::optional<cluster::Brokers>& brokers,
         std::optional<core::FileLock>& games) {
  cluster::ChildProcess matchServer = games ? StartMatchServer() : cluster::ChildProcess();
  const auto goOn = [&] {  // runs for a moment; false once nobody needs this back end
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(200));
    core::DispatchQueue::Run();
    backend.Update();
    if (brokers) brokers->Revive();
    // The lock is kept until the end: a game that starts meanwhile waits for it, and then starts new
    // services.
    const bool isAlone = games && games->Take();
    return !isEnding && !isAlone;
  };
  while (goOn()) {
  }
  // The match server reports its last results before it ends. If it hangs, it is killed, or nobody could play
  // again.
  matchServer.AskToEnd();
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
  while (matchServer.IsRunning() && std::chrono::steady_clock::now() < end) goOn();
  matchServer.Kill();
}

}  // namespace

int main(int argc, char** argv) try {
  const std::span words(argv, argc);
  if (std::ranges::any_of(words, [](std::string_view word) { return word == "--help"; })) {
    std::cout << kHelp;
    return 0;
  }
  const Arguments arguments = Read(words);
  logging::LimitTextLength(1 << 10);
  core::Environment::CheckNames();
  AllowManyConnections();
  const auto data = core::Folders::Data() / "backend";
  const core::FileLock own = Claim(data);
  std::optional<core::FileLock> games;
  if (!arguments.games.empty()) games.emplace(arguments.games);
  if (games && games->Take()) return 0;  // all games have ended in the meantime

  std::optional<cluster::Brokers> brokers;
  if (arguments.etcd.empty())
    brokers.emplace(data / "brokers", PlaceOf("etcd", games.has_value()).port,
                    PlaceOf("nats", games.has_value()).port);
  const backend::Options options = MakeOptions(arguments, data, brokers);
  std::optional<cluster::MachineLock> mark;
  if (games) mark.emplace(cluster::MachineLock::ForGamesAt(options.port));
  backend::Backend backend(options);
  if (arguments.HasTls())
    backend.GetServices().chat->EnableTls({options.chat.host, 8883}, arguments.certificate, arguments.key);
  std::cout << R"({"ready":true,"metagame":")" << options.host << ":" << backend.Port() << R"("})"
            << std::endl;
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isEnding = true; });
  Run(backend, brokers, games);
  return 0;
} catch (const std::exception& error) {
  logging::Error("The back end ends: {reason}", {error.what()});  // operators search the output for errors
  std::cerr << error.what() << '\n';
  return 2;
}
