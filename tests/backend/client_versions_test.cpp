/*
 * Checks that the back end refuses a login from a build older than the required one with DOZ-426,
 * lets newer builds in, and tells the player whether the build that logged in is behind the
 * latest.
 */
#include "engine/core/log.h"
#include "metagame/online_player.h"

namespace backend {

using ClientVersionsTest = metagame::OnlineTest;

TEST_F(ClientVersionsTest, OperatorsDemandAndAnnounceNewerBuilds) {
  CopyContent();
  StartBackend();
  metagame::OnlinePlayer player(*backend);
  ChangeDocument("client_versions", [](json::Value& versions) {
    versions = json::Object({{"required", "1.9.1"}, {"latest", "1.10"}});
  });
  const logging::Capture log;
  const struct {
    const char *version, *refusal;
    bool isOld;
  } cases[] = {{"", "DOZ-426", true},
               {"1.9", "DOZ-426", true},
               {"1.9.1", "", true},
               {"1.10.0", "", false},
               {"2", "", false}};
  for (const auto& [version, refusal, isOld] : cases) {
    SCOPED_TRACE(version);
    const json::Value login = json::Object({{"accessToken", player.accessToken}, {"clientVersion", version}});
    EXPECT_EQ(CodeOf(player.queue->RequestOffQueueAsync("metagame.playerHandler.authenticate", login)),
              refusal);
    // checkVersion gets no version, so its answer rests on the login just before, even a refused
    // one. 1.9.1 is older than 1.10 because 9 is less than 10.
    EXPECT_EQ(
        Wait(player.queue->RequestOffQueueAsync("metagame.playerHandler.checkVersion"))["updateAvailable"],
        isOld);
  }
}

}  // namespace backend
