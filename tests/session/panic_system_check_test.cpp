/*
 * Runs the panic check against a real backend on this machine and records what its popup would
 * say. The fixture writes an operator message into the backend's data folder and points the client
 * at that backend, then the tests start the check and step frames until it has asked its callback
 * or shown the text. A callback that returns false holds the popup back, and the second test
 * measures for how long.
 */
#include "session/panic_system_check.h"

#include "backend/backend.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/until.h"
#include "engine/device/secret_store.h"
#include "foundation/device/native_popups.h"
#include "platform/orvane_platform.h"
#include "session/client_platform.h"

namespace session {

struct Popups final : foundation::INativePopupHandler {
  std::string message;
  void Show(const std::string&, const std::string& text, std::vector<std::string>,
            std::function<void(int32_t)>) override {
    message = text;
  }
};

struct PanicSystemCheckTest : core::EngineTest {
  PanicSystemCheckTest() {
    core::Environment::Set("platform", {"platform.localhost", backend.PlatformPort()});
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                      R"({"scopes": {"panic-system": {"Enabled": true, "Message": "Back at noon"}}})");
    client.emplace(PlatformSetup(device::MakeSecretStore(core::Folders::Data()), {}));
  }
  // The environment is shared by the whole process, so the address saved in usual goes back before
  // later tests connect.
  ~PanicSystemCheckTest() override { core::Environment::Set("platform", usual); }

  static backend::Options Options() {
    backend::Options options;
    options.data = core::Folders::Data() / "backend";
    options.content = core::Folders::Content() / "metagame";
    return options;
  }
  static void Until(const std::function<bool()>& holds) {
    core::testing::Until(holds, [] { core::Frame::Step(0.001); });
  }

  // Declared first, so it reads the address before the constructor body replaces it. The backend
  // must also exist by then, because the body asks for its port.
  const core::Environment::Address usual = core::Environment::At("platform");
  const backend::Backend backend{Options()};
  std::optional<ClientPlatform> client;
  const std::shared_ptr<Popups> popups = std::make_shared<Popups>();
};

TEST_F(PanicSystemCheckTest, OperatorsReachPlayersThroughTheBackEnd) {
  int asked = 0;
  PanicSystemCheck check(popups, [&]() -> bool {
    if (++asked == 1) return false;
    throw core::InvalidOperation("nobody knows");  // if the check fails, the popup is shown
  });
  check.Run(client->Current()->Configuration);
  Until([&] { return asked > 0; });
  EXPECT_EQ(popups->message, "");
  Until([&] { return !popups->message.empty(); });
  EXPECT_EQ(popups->message, "Back at noon");
  EXPECT_EQ(asked, 2);
}

TEST_F(PanicSystemCheckTest, TheNoticeWaitsAMinuteForOtherDialogsAndForNewerRunsNoLonger) {
  int asked = 0;
  PanicSystemCheck check(popups, [&] {
    ++asked;
    return false;
  });
  check.Run(client->Current()->Configuration);
  Until([&] { return asked > 0; });
  core::Frame::Step(0.25, 4 * 50);
  // The wait starts again here: 50 s after the first run and 50 s after this one still show
  // nothing, though 100 s have passed in all. The last 15 s bring this run to 65 s, past the
  // minute.
  check.Run(client->Current()->Configuration);
  const int before = asked;
  Until([&] { return asked > before; });
  core::Frame::Step(0.25, 4 * 50);
  EXPECT_EQ(popups->message, "");
  core::Frame::Step(0.25, 4 * 15);
  EXPECT_EQ(popups->message, "Back at noon");
}

}  // namespace session
