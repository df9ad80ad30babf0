/*
 * Checks how a server's settings are read from named texts: what is accepted, what keeps its
 * default and what is refused. Load takes the texts from a map, so a test states exactly which
 * variables are set. Bad values are gathered in one core::Argument error, while a misspelt name
 * only leads to a line in the log.
 */
#include "server/config/server_defines.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"

namespace server {
namespace {

using Values = std::map<std::string, std::string>;

ServerDefines Load(const Values& values) {
  return ServerDefines::Load([&](const std::string& name) -> std::optional<std::string> {
    const auto found = values.find(name);
    // A missing name gives nullopt, which is not the same as a name that is set to an empty text.
    return found == values.end() ? std::nullopt : std::optional(found->second);
  });
}

TEST(ServerDefines, TakesWhatIsSetAndKeepsTheRest) {
  // Spaces around 12 are dropped, the case of "true" doesn't matter, and empty or blank texts keep
  // the defaults of 70 and 180. For the replay snapshots "yes" reads as false, whereas
  // ETCD_LOG_SYNC refuses the same text in a later test.
  const ServerDefines defines = Load({{"MAX_NUMBER_OF_MATCHES", " 12 "},
                                      {"PERCENTAGE_USAGE", ""},
                                      {"ENABLE_ENGINE_LOGGER", "TRUE"},
                                      {"MATCH_START_TIMEOUT", "2.5"},
                                      {"GAMEPLAY_MAX_ATTEMPTS", "255"},
                                      {"RUDARA_SERVER_PORT", "0"},
                                      {"RUDARA_SERVER_REGION", "EU"},
                                      {"METAGAME_CONFIGS_POLLING_TIME", "  "},
                                      {"GAMEPLAY_DISCONNECT_TIMEOUT", "900"},
                                      {"COURT_FALL_CAPTURE_REPLAY_SNAPSHOTS", "yes"},
                                      {"COURT_FALL_CAPTURE_REPLAY_INPUT_STATES", "True"}});
  EXPECT_EQ(defines.maxNumberOfMatches, 12);
  EXPECT_EQ(defines.percentageUsage, 70);
  EXPECT_TRUE(defines.enableEngineLogger);
  EXPECT_EQ(defines.matchStartTimeout, 2.5f);
  EXPECT_EQ(defines.maxConnectionAttempt, 255);
  EXPECT_EQ(defines.listenPort, 0);
  EXPECT_EQ(defines.metagameConfigPoolingTime, 180);
  EXPECT_EQ(defines.Networking().DisconnectTimeout, 900u);
  // A match has two players, so 12 matches need at least 24 connections.
  EXPECT_GE(defines.Networking().MaxConnections, 2 * 12);
  EXPECT_FALSE(defines.captureReplaySnapshots);
  EXPECT_TRUE(defines.captureReplayInputStates);
  EXPECT_EQ(defines.grpcHost, ServerDefines::HostName());
}

TEST(ServerDefines, ReadsTheClustersLogLevel) {
  using enum cluster::NativeLogLevel;
  // Here case matters: "Warn" and the number 2 give the same level, but "warn" isn't recognised
  // and gives Debug, just like 9. An empty text keeps Info.
  const std::pair<const char*, cluster::NativeLogLevel> cases[] = {
      {"", Info}, {"Warn", Warn}, {"2", Warn}, {"warn", Debug}, {"9", Debug}};
  for (const auto& [text, level] : cases)
    EXPECT_EQ(Load({{"RUDARA_TARROW_NATIVE_LOG_LEVEL", text}}).nativeLogLevel, level) << text;
}

TEST(ServerDefines, NamesEveryBadValue) {
  // All twelve are wrong at once, which shows that loading doesn't stop at the first bad value. A
  // blank RPC_REQ_TIMEOUT is an error, though a blank METAGAME_CONFIGS_POLLING_TIME keeps its
  // default.
  const Values bad = {{"RPC_REQ_TIMEOUT", "  "},        {"GAMEPLAY_MAX_ATTEMPTS", "300"},
                      {"ETCD_LOG_SYNC", "yes"},         {"MATCH_ABORT_TIMEOUT", "nan"},
                      {"RUDARA_SERVER_PORT", "70000"},  {"LOG_LEVEL", "6"},
                      {"GAMEPLAY_ACK_DELAY", "-1"},     {"RUDARA_TARROW_CLUSTER_RPC_SERVER_GRPC_PORT", "x"},
                      {"CONDUVO_UPDATE_INTERVAL", "0"}, {"METAGAME_CONFIGS_POLLING_TIME", "-1"},
                      {"MAX_NUMBER_OF_MATCHES", "0"},   {"RUDARA_SERVER_REGION", "europe"}};
  try {
    Load(bad);
    // FAIL() returns from the test, so the handler below doesn't take it for the expected error.
    FAIL() << "loaded";
  } catch (const core::Argument& error) {
    for (const auto& [name, value] : bad)
      EXPECT_NE(std::string_view(error.what()).find(name + " can't be \"" + value + "\""), std::string::npos)
          << name << " in " << error.what();
  }
}

TEST(ServerDefines, ASlipInANameIsLogged) {
  const logging::Capture log;
  // Two of the four names resemble a setting without being one, hence two lines. PATH resembles
  // none and is passed over.
  const std::string_view variables[] = {"MAX_NUMBER_OF_MATCHES=9", "MAX_NUMBER_OF_MATCH=9", "PATH=/bin",
                                        "RUDARA_SERVER_REGOIN=eu"};
  ServerDefines::WarnOfSlips(variables);
  EXPECT_EQ(log.Lines().size(), 2u);
  EXPECT_TRUE(log.Contains(R"("MAX_NUMBER_OF_MATCH")"));
  EXPECT_TRUE(log.Contains(R"("RUDARA_SERVER_REGOIN")"));
}

}  // namespace
}  // namespace server
