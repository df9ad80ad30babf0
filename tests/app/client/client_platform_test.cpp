/*
 * Checks that the platform's services start in a reduced form, become complete at the login and
 * don't hold up a match. Both service addresses lead to a local socket that takes connections but
 * says nothing, so whatever passes here does so without an answer from a host. The addresses
 * belong to the whole process, so the fixture saves them before it changes them and restores them
 * at the end.
 */
#include "session/client_platform.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "app/client_start_up.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/device/secret_store.h"
#include "engine/ui/driver.h"
#include "foundation/modules/player_profile.h"
#include "platform/analytics/analytics_module.h"
#include "platform/api/identification.h"
#include "platform/orvane_platform.h"
#include "ui/art/icons.h"

namespace app {

using session::ClientPlatform;
using session::PlatformSetup;

namespace {

// Accepts connections and never answers.
class SilentHost {
 public:
  // The port is left at zero, so the system picks a free one and getsockname reads back which.
  // Listening is enough for clients to connect, since the system completes the connections by
  // itself, and nothing here accepts or reads them.
  SilentHost() {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t length = sizeof address;
    bind(_socket, reinterpret_cast<sockaddr*>(&address), length);
    listen(_socket, 100);
    getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &length);
    port = ntohs(address.sin_port);
  }
  ~SilentHost() { close(_socket); }

  uint16_t port = 0;

 private:
  const int _socket = socket(AF_INET, SOCK_STREAM, 0);
};

struct ClientPlatformTest : ClientTest {
  // Declared first and initialised before the constructor's body, so these are the addresses from
  // before the change.
  const core::Environment::Address services = core::Environment::At("platform"),
                                   collector = core::Environment::At("telemetry");
  const SilentHost host;
  const PlatformSetup setup{device::MakeSecretStore(core::Folders::Data()), {}};

  ClientPlatformTest() {
    core::Environment::Set("platform", {"platform.localhost", host.port});
    core::Environment::Set("telemetry", {"telemetry.platform.localhost", host.port});
  }
  ~ClientPlatformTest() override {
    core::Environment::Set("platform", services);
    core::Environment::Set("telemetry", collector);
  }
};

TEST_F(ClientPlatformTest, TheFullPlatformFollowsTheReducedOneAtTheLogin) {
  StartClientTools();
  ClientPlatform client(setup);
  ASSERT_TRUE(client.Current());
  EXPECT_TRUE(client.Current()->AgeAssurance);
  EXPECT_FALSE(client.Current()->UserReport);
  // The login replaces the reduced platform by the full one. The device's id must be the same in
  // both, so it is noted here and compared afterwards.
  const std::string device = client.Current()->Identification->DeviceId();
  const std::string id = "0f8fad5b-d9cb-469f-a165-70867728950e";
  client.OnLoggedIn(id, "token");
  ASSERT_TRUE(client.Current());
  EXPECT_TRUE(client.Current()->UserReport);
  EXPECT_EQ(client.Current()->Identification->Player.AccountId, id);
  EXPECT_EQ(client.Current()->Identification->DeviceId(), device);
  EXPECT_EQ(foundation::PlayerProfile::PlayerId(), id);  // support tickets show this id
  // The report is searched as text, so the key and the value must stand next to each other in
  // exactly this form.
  const std::string reports = core::ReadFile(core::Folders::Data() / "crash_reports.jsonl").value();
  EXPECT_NE(reports.find(R"("key":"FIU","value":")" + client.Analytics()->FirstInstallId()),
            std::string::npos)
      << reports;
}

TEST_F(ClientPlatformTest, TheGameGoesOnWithoutAPlatform) {
  const logging::Capture log;
  ClientPlatform client(PlatformSetup(nullptr, {}));  // there is no place to store credentials
  EXPECT_FALSE(client.Current());
  client.OnLoggedIn("0f8fad5b-d9cb-469f-a165-70867728950e", "token");
  EXPECT_FALSE(client.Current());
}

TEST_F(ClientPlatformTest, AMatchPlaysWhileNoHostAnswers) {
  ui::art::ProvideIcons();
  ClientPlatform client(setup);
  // The login comes before the match, so that the services are already without an answer while it
  // is played.
  client.OnLoggedIn("0f8fad5b-d9cb-469f-a165-70867728950e", "token");
  ui::Driver t;
  const PlayedMatch match({.Seed = 6});
  t.Until([&] { return t.Shown("GameplayScoresView") && !t.Shown("LoadingView"); });
  t.Step(5);
  t.Press(input::Key::Back);
  t.Until([&] { return t.Shown("GenericPopupView"); });
  // The second button of the popup confirms that the player gives up, which ends the match.
  t.Click("GenericPopupView/Button2");
  t.Until([&] { return match.HasEnded(); }, 5);
  EXPECT_TRUE(match.HasEnded());
  EXPECT_TRUE(client.Current());
}

}  // namespace
}  // namespace app
