#pragma once

#include "cluster/cluster_config.h"
#include "engine/core/log.h"
#include "match/netcode/messages/connection_api.h"
#include "match/netcode/messages/networking_config.h"

namespace server {

// The settings of a match server, from the environment of its process. A client has them too, where normally
// nothing is set and the defaults count. Match timers are in seconds, the transport's times in milliseconds.
class ServerDefines {
 public:
  // The settings of this process, loaded at first use. Throws a core::Argument that names all invalid values,
  // and warns of variables that look like settings but aren't.
  static const ServerDefines& Get();

  // Returns a variable's value; nullopt or an empty text if it isn't set.
  using Lookup = std::function<std::optional<std::string>(const std::string& name)>;
  static ServerDefines Load(const Lookup& lookup);
  // Warns of each of the variables, given as NAME=value, whose name looks like a setting but isn't one.
  static void WarnOfSlips(std::span<const std::string_view> variables);
  static std::string Help();  // every variable with its default and meaning

  static std::string HostName();
  // The first address of this machine's host name that others can reach, else "localhost".
  static std::string GetLocalIPv4();
  static uint32_t ParseReliableUdpProbability(const std::string& variableName);

  match::NetworkingConfig Networking() const;

  // Process and log.
  std::string serverId;
  std::string serverHost;     // as players reach it; empty: the address of this machine's host name
  int32_t listenPort = 3000;  // 0 for a free one
  int32_t targetFrameRate = 60;
  cluster::NativeLogLevel nativeLogLevel = cluster::NativeLogLevel::Info;
  bool enableEngineLogger = false;
  int32_t exitCodeOnException = 1;
  bool characterAnimationDynamicPlaybackSpeed = true;
  match::ConnectionAPI connectionAPI = match::ConnectionAPI::ReliableUdp;
  logging::Level logEventLevel = logging::Level::Warning;

  // Room scheduler, matchmaker, and which servers belong together.
  std::string conduvoUrl;
  std::string matchmakerUrl;
  std::string stack = "default";
  std::string region = "us";
  int32_t conduvoUpdateInterval = 25;
  int32_t maxNumberOfMatches = 8;
  int32_t maxSpectators = 16;
  int32_t percentageUsage = 70;

  // How the servers of the cluster find each other.
  std::string etcdAddr;
  std::string etcdPrefix = "rudara/";
  int32_t etcdSyncServersIntervalSec = 60;
  int32_t etcdMaxNumberOfRetries = 2;
  int32_t etcdHeartbeatTTLSec = 30;
  bool etcdLogHeartbeat = false;
  bool etcdLogServerSync = false;
  bool etcdLogServerDetails = false;
  int32_t etcdRetryDelayMilliseconds = 100;

  // How they call each other.
  std::string natsAddr;
  int32_t rpcReqTimeout = 5000;
  int32_t reconnectBufSize = 8388608;
  bool useGRPC = false;
  std::string grpcHost;
  int32_t grpcPort = 3434;
  int32_t grpcServerShutdownDeadlineMs = 10000;
  int32_t grpcServerMaxNumberOfRpcs = INT32_MAX;
  int32_t grpcClientRpcTimeoutMs = 5000;

  // Metrics.
  std::string statsdAddr;
  std::string statsdPrefix = "rudara.";
  bool statsdEnabled = false;

  // Match timers.
  int32_t consumableOfferDelay = 9;
  int32_t consumableOfferTolerance = 4;
  float matchStartTimeout = 10;
  float matchAbortTimeout = 15;
  float matchAutoForfeitTimeout = 20;
  float bullseyeMatchDisconnectedTimeout = 300;

  // Match transport.
  uint32_t pingTimeout = 500;
  uint32_t resendTimeout = 100;
  uint32_t ackDelay = 33;
  uint32_t allCostTimeout = 20;
  uint8_t maxConnectionAttempt = 10;
  uint16_t maxCombinedReliableMessageSize = 100;
  uint16_t maxSentMessageQueueSize = 128;
  uint32_t minUpdateTimeout = 10;
  uint32_t disconnectTimeout = 4000;

  // Checks of players' inputs, and matches that got stuck on them.
  float stuckTimeThreshold = 15;
  int32_t timeoutHealthThreshold = 5;
  float floatImprecisionThreshold = 0.001f;
  int32_t extraAllowedTicks = 10;
  bool rejectInputOnTickHackDetection = false;

  // Replays.
  std::string AWSS3Bucket = "rudara-replays-staging";
  std::string AWSS3AccessKey;
  std::string AWSS3SecretKey;
  bool captureReplaySnapshots = false;
  bool captureReplayInputStates = false;

  float metagameConfigPoolingTime = 180;  // seconds between two checks for new configurations

 private:
  ServerDefines();  // the defaults
};

}  // namespace server
