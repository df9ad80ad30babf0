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

using PanicSystemCheckTest = core::EngineTest;

TEST_F(PanicSystemCheckTest, OperatorsReachPlayersThroughTheBackEnd) {
  const core::Environment::Address usual = core::Environment::At("platform");
  backend::Options options;
  options.data = core::Folders::Data() / "backend";
  options.content = core::Folders::Content() / "metagame";
  const backend::Backend backend(options);
  core::Environment::Set("platform", {"platform.localhost", backend.PlatformPort()});
  core::ReplaceFile(options.data / "controls.json",
                    R"({"scopes": {"panic-system": {"Enabled": true, "Message": "Back at noon"}}})");

  ClientPlatform client(PlatformSetup(device::MakeSecretStore(core::Folders::Data()), {}));
  const auto popups = std::make_shared<Popups>();
  PanicSystemCheck check(popups);
  check.Run(client.Current()->Configuration);
  core::testing::Until([&] { return !popups->message.empty(); }, [] { core::Frame::Step(0.001); });
  EXPECT_EQ(popups->message, "Back at noon");
  core::Environment::Set("platform", usual);
}

}  // namespace session
