#include "server/config/server_defines.h"

#include <netdb.h>
#include <unistd.h>

#include "engine/core/environment.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace server {

namespace {

template <class T>
using Field = T ServerDefines::*;

using AnyField =
    std::variant<Field<std::string>, Field<int32_t>, Field<uint32_t>, Field<uint16_t>, Field<uint8_t>,
                 Field<float>, Field<bool>, Field<cluster::NativeLogLevel>, Field<logging::Level>>;

enum class Reading { Strict, BlankIsUnset, Lenient };  // Lenient: unreadable values leave the default

struct Variable {
  const char* name;
  AnyField field;
  const char* meaning;
  Reading reading = Reading::Strict;
};

using D = ServerDefines;

constexpr int32_t kMaxMatches = 1500;  // more would leave the transport no connections for new players

const Variable kVariables[] = {
    {"RUDARA_SERVER_ID", &D::serverId, "name in the cluster, different for each server"},
    {"RUDARA_SERVER_HOST", &D::serverHost, "address for players, else that of this machine's host name"},
    {"RUDARA_SERVER_PORT", &D::listenPort, "UDP port for players, 0 for a free one"},
    {"MAX_NUMBER_OF_MATCHES", &D::maxNumberOfMatches,
     "matches at once, up to 1500; then the server is occupied"},
    {"PERCENTAGE_USAGE", &D::percentageUsage, "percent of them at which it is ready again"},
    {"RUDARA_SERVER_STACK", &D::stack, "works with back ends of the same stack only"},
    {"RUDARA_SERVER_REGION", &D::region, "where the server stands: us, sa, eu, as or au"},
    {"CONDUVO_URL", &D::conduvoUrl, "room scheduler"},
    {"CONDUVO_UPDATE_INTERVAL", &D::conduvoUpdateInterval, "seconds between its pings"},
    {"RUDARA_TARROW_CLUSTER_SD_ETCD_ENDPOINTS", &D::etcdAddr, "etcd, where the cluster's servers meet"},
    {"RUDARA_TARROW_CLUSTER_SD_ETCD_PREFIX", &D::etcdPrefix, "prefix of the cluster's keys in it"},
    {"ETCD_SYNC_INTERVAL", &D::etcdSyncServersIntervalSec, "seconds between full lists of servers"},
    {"ETCD_RETRIES", &D::etcdMaxNumberOfRetries, "retries of joining"},
    {"ETCD_HEARTBEAT_TTL", &D::etcdHeartbeatTTLSec, "seconds until a silent server is forgotten"},
    {"ETCD_LOG_HEARTBEAT", &D::etcdLogHeartbeat, "log each heartbeat, at LOG_LEVEL 2"},
    {"ETCD_LOG_SYNC", &D::etcdLogServerSync, "log each full list, at LOG_LEVEL 2"},
    {"ETCD_LOG_DETAILS", &D::etcdLogServerDetails, "log what is known of the servers, at LOG_LEVEL 2"},
    {"RUDARA_TARROW_CLUSTER_RPC_SERVER_NATS_CONNECT", &D::natsAddr, "NATS broker, which carries the calls"},
    {"RPC_REQ_TIMEOUT", &D::rpcReqTimeout, "milliseconds until a call over NATS fails"},
    {"RUDARA_TARROW_CLUSTER_RPC_SERVER_GRPC_ENABLED", &D::useGRPC, "calls over gRPC instead"},
    {"RUDARA_TARROW_CLUSTER_RPC_SERVER_GRPC_HOST", &D::grpcHost, "this server's host for them"},
    {"RUDARA_TARROW_CLUSTER_RPC_SERVER_GRPC_PORT", &D::grpcPort, "and port"},
    {"GRPC_SHUTDOWN_DEADLINE", &D::grpcServerShutdownDeadlineMs, "milliseconds for calls to end at exit"},
    {"GRPC_MAX_RPCS", &D::grpcServerMaxNumberOfRpcs, "calls at once"},
    {"GRPC_RPC_TIMEOUT", &D::grpcClientRpcTimeoutMs, "milliseconds until a call over gRPC fails"},
    {"RUDARA_TARROW_METRICS_STATSD_ENABLED", &D::statsdEnabled, "send metrics to statsd"},
    {"RUDARA_TARROW_METRICS_STATSD_HOST", &D::statsdAddr, "its host and port"},
    {"RUDARA_TARROW_METRICS_STATSD_PREFIX", &D::statsdPrefix, "what each metric's name begins with"},
    {"AWS_S3_BUCKET", &D::AWSS3Bucket, "object storage for replays: the bucket"},
    {"AWS_S3_ACCESS_KEY", &D::AWSS3AccessKey,
     "its access key. Without it, replays are signed with the key of a back end that has the same data "
     "folder"},
    {"AWS_S3_SECRET_KEY", &D::AWSS3SecretKey, "and secret key"},
    {"COURT_FALL_CAPTURE_REPLAY_SNAPSHOTS", &D::captureReplaySnapshots,
     "replays hold a snapshot for each rally, without which a few of them stray", Reading::Lenient},
    {"COURT_FALL_CAPTURE_REPLAY_INPUT_STATES", &D::captureReplayInputStates, "replays hold input states",
     Reading::Lenient},
    {"METAGAME_CONFIGS_POLLING_TIME", &D::metagameConfigPoolingTime,
     "seconds between looks for new balance data", Reading::BlankIsUnset},
    {"MATCH_START_TIMEOUT", &D::matchStartTimeout, "seconds that a ready player waits for the other one"},
    {"MATCH_ABORT_TIMEOUT", &D::matchAbortTimeout, "seconds until a match without both players ends"},
    {"GAMEPLAY_STUCK_MATCH_IDENTIFY_TIME_THRESHOLD", &D::stuckTimeThreshold,
     "seconds without inputs that make a match a stuck one"},
    {"GAMEPLAY_TIMEOUT_HEALTH_THRESHOLD", &D::timeoutHealthThreshold,
     "time-outs beyond which a stuck match is cancelled"},
    {"GAMEPLAY_FLOAT_IMPRECISION_THRESHOLD", &D::floatImprecisionThreshold,
     "seconds that an input may come early in a step"},
    {"GAMEPLAY_EXTRA_ALLOWED_TICKS", &D::extraAllowedTicks, "steps that inputs may run ahead",
     Reading::BlankIsUnset},
    {"GAMEPLAY_REJECT_INPUT_ON_TICK_HACK_DETECTION", &D::rejectInputOnTickHackDetection,
     "refuse those that run further", Reading::BlankIsUnset},
    {"GAMEPLAY_PING_TIMEOUT", &D::pingTimeout, "match transport, in milliseconds: between pings"},
    {"GAMEPLAY_RESEND_TIMEOUT", &D::resendTimeout, "until a message is sent again"},
    {"GAMEPLAY_ACK_DELAY", &D::ackDelay, "until messages are acknowledged"},
    {"GAMEPLAY_ALL_COST_TIMEOUT", &D::allCostTimeout, "until urgent messages are sent again"},
    {"GAMEPLAY_MIN_UPDATE_TIMEOUT", &D::minUpdateTimeout, "between looks at the socket"},
    {"GAMEPLAY_DISCONNECT_TIMEOUT", &D::disconnectTimeout, "until a silent player counts as gone"},
    {"GAMEPLAY_MAX_ATTEMPTS", &D::maxConnectionAttempt, "tries to connect"},
    {"GAMEPLAY_MAX_COMBINED_RELIABLE_SIZE", &D::maxCombinedReliableMessageSize, "bytes sent in one packet"},
    {"GAMEPLAY_MAX_QUEUE_SIZE", &D::maxSentMessageQueueSize, "messages waiting for acknowledgement"},
    {"LOG_LEVEL", &D::logEventLevel, "0 verbose, 1 debug, 2 information, 3 warning, 4 error, 5 fatal"},
    {"RUDARA_TARROW_NATIVE_LOG_LEVEL", &D::nativeLogLevel,
     "of the cluster: Debug, Info, Warn, Error, Critical"},
    {"ENABLE_ENGINE_LOGGER", &D::enableEngineLogger, "without effect: there is one log for everything"},
    {"TARGET_FRAME_RATE", &D::targetFrameRate, "without effect"},
    {"RUNTIME_CONFIG_CHARACTER_ANIMATION_DYNAMIC_PLAYBACK_SPEED", &D::characterAnimationDynamicPlaybackSpeed,
     "without effect"},
};

// Each overload reads the text into the field, and returns false if the text doesn't fit the field's type.

bool Read(std::string_view text, std::string& field) {
  field = text;
  return true;
}

template <class T>
requires std::is_arithmetic_v<T>
bool Read(std::string_view text, T& field) {
  const auto number = core::ParseNumber<T>(core::Trim(text));
  if (!number || !std::isfinite(static_cast<double>(*number))) return false;
  field = *number;
  return true;
}

bool Read(std::string_view text, bool& field) {
  const bool isTrue = core::EqualsIgnoringCase(core::Trim(text), "true");
  if (!isTrue && !core::EqualsIgnoringCase(core::Trim(text), "false")) return false;
  field = isTrue;
  return true;
}

bool Read(std::string_view text, cluster::NativeLogLevel& field) {
  auto level = core::Parse<cluster::NativeLogLevel>(text);
  const auto number = core::ParseNumber<int32_t>(core::Trim(text));
  if (number && !core::Name(cluster::NativeLogLevel(*number)).empty())
    level = cluster::NativeLogLevel(*number);
  field = level.value_or(cluster::NativeLogLevel::Debug);
  return true;
}

bool Read(std::string_view text, logging::Level& field) {
  const auto number = core::ParseNumber<int32_t>(core::Trim(text));
  if (!number || *number < 0 || *number > int32_t(logging::Level::Fatal)) return false;
  field = logging::Level(*number);
  return true;
}

std::string Show(const std::string& value) { return value.empty() ? "none" : value; }
std::string Show(bool value) { return value ? "true" : "false"; }
std::string Show(cluster::NativeLogLevel value) { return std::string(core::Name(value)); }
std::string Show(logging::Level value) { return std::to_string(int32_t(value)); }
template <class T>
std::string Show(T value) {
  char text[32];
  return std::string(text, std::to_chars(text, std::end(text), value).ptr);
}

std::optional<std::string> EnvironmentVariable(const std::string& name) {
  const char* value = std::getenv(name.c_str());
  return value ? std::optional<std::string>(value) : std::nullopt;
}

}  // namespace

ServerDefines::ServerDefines() : serverId(HostName()), grpcHost(serverId) {
  listenPort = core::Environment::At("matchServer").port;
  conduvoUrl = core::Environment::At("roomScheduler").Url();
  matchmakerUrl = core::Environment::At("matchmaker").Url();
  etcdAddr = core::Environment::At("etcd").Url();
  natsAddr = core::Environment::At("nats").Url();
  const auto statsd = core::Environment::At("statsd");
  statsdAddr = statsd.host + ":" + std::to_string(statsd.port);
}

const ServerDefines& ServerDefines::Get() {
  static const ServerDefines defines = [] {
    std::vector<std::string_view> variables;
    for (const char* const* variable = environ; *variable; ++variable) variables.emplace_back(*variable);
    WarnOfSlips(variables);
    return Load(EnvironmentVariable);
  }();
  return defines;
}

void ServerDefines::WarnOfSlips(std::span<const std::string_view> variables) {
  constexpr std::string_view prefixes[] = {"RUDARA_SERVER_", "RUDARA_TARROW_", "GAMEPLAY_", "MAX_NUMBER_"};
  for (const std::string_view variable : variables) {
    const std::string_view name = variable.substr(0, variable.find('='));
    const bool looksLikeOne =
        std::ranges::any_of(prefixes, [&](std::string_view prefix) { return name.starts_with(prefix); });
    if (looksLikeOne && std::ranges::find(kVariables, name, &Variable::name) == std::end(kVariables))
      logging::Warning("{name} is no setting of match servers; --help lists them", {name});
  }
}

ServerDefines ServerDefines::Load(const Lookup& lookup) {
  ServerDefines defines;
  std::vector<std::string> faults;
  const auto refuse = [&](const char* name, const std::string& text) {
    faults.push_back(std::string(name) + " can't be \"" + text + "\"");
  };
  for (const Variable& variable : kVariables) {
    const auto text = lookup(variable.name);
    if (!text || text->empty()) continue;
    if (variable.reading != Reading::Strict && core::IsBlank(*text)) continue;
    const bool read = std::visit([&](auto field) { return Read(*text, defines.*field); }, variable.field);
    if (!read && variable.reading != Reading::Lenient) refuse(variable.name, *text);
  }
  if (defines.listenPort < 0 || defines.listenPort > UINT16_MAX)
    refuse("RUDARA_SERVER_PORT", std::to_string(defines.listenPort));
  if (defines.maxNumberOfMatches < 1 || defines.maxNumberOfMatches > kMaxMatches)
    refuse("MAX_NUMBER_OF_MATCHES", std::to_string(defines.maxNumberOfMatches));
  constexpr std::string_view regions[] = {"us", "sa", "eu", "as", "au"};  // the game's texts name these
  const auto isRegion = [&](std::string_view region) {
    return core::EqualsIgnoringCase(region, defines.region);
  };
  if (std::ranges::none_of(regions, isRegion)) refuse("RUDARA_SERVER_REGION", defines.region);
  // Without a pause the back end would be flooded.
  if (defines.conduvoUpdateInterval < 1)
    refuse("CONDUVO_UPDATE_INTERVAL", std::to_string(defines.conduvoUpdateInterval));
  if (defines.metagameConfigPoolingTime <= 0)
    refuse("METAGAME_CONFIGS_POLLING_TIME", Show(defines.metagameConfigPoolingTime));
  if (!faults.empty()) throw core::Argument("Bad settings: " + core::Join(faults, ", "));
  return defines;
}

std::string ServerDefines::Help() {
  const ServerDefines defaults;
  std::string help;
  for (const Variable& variable : kVariables) {
    const auto value = std::visit([&](auto field) { return Show(defaults.*field); }, variable.field);
    help += "  " + std::string(variable.name) + " (" + value + ")\n      " + variable.meaning + "\n";
  }
  return help;
}

std::string ServerDefines::HostName() {
  char name[256] = {};
  return gethostname(name, sizeof name - 1) == 0 && *name ? name : "localhost";
}

std::string ServerDefines::GetLocalIPv4() {
  addrinfo hints{}, *found = nullptr;
  hints.ai_family = AF_INET;
  if (getaddrinfo(HostName().c_str(), nullptr, &hints, &found) != 0) return "localhost";
  const std::unique_ptr<addrinfo, void (*)(addrinfo*)> addresses(found, freeaddrinfo);
  for (; found; found = found->ai_next) {
    char text[NI_MAXHOST];
    if (getnameinfo(found->ai_addr, found->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) != 0)
      continue;
    if (!std::string_view(text).starts_with("127.")) return text;
  }
  return "localhost";
}

uint32_t ServerDefines::ParseReliableUdpProbability(const std::string& variableName) {
  const auto text = EnvironmentVariable(variableName);
  if (!text || text->empty()) return 0;
  uint32_t probability = 0;
  if (!Read(*text, probability)) {
    logging::Error(
        "Error parsing environment variable {reliableUdpProbabilityEnvVariable}, value was "
        "{reliableUdpProbability}",
        {variableName, *text});
  }
  return probability;
}

match::NetworkingConfig ServerDefines::Networking() const {
  match::NetworkingConfig config;
  config.PingTimeout = pingTimeout;
  config.ResendTimeout = resendTimeout;
  config.AckDelay = ackDelay;
  config.AllCostTimeout = allCostTimeout;
  config.MaxConnectionAttempt = maxConnectionAttempt;
  config.MaxCombinedReliableMessageSize = maxCombinedReliableMessageSize;
  config.MaxSentMessageQueueSize = maxSentMessageQueueSize;
  config.MinUpdateTimeout = minUpdateTimeout;
  config.DisconnectTimeout = disconnectTimeout;
  config.MaxConnections = 2 * maxNumberOfMatches + maxSpectators;
  config.JoinTimeout = static_cast<uint32_t>(std::clamp(matchAbortTimeout, 1.f, 3600.f) * 1000);
  return config;
}

}  // namespace server
