#include "platform/configuration/configuration_manager.h"

#include "engine/core/engine_test.h"
#include "engine/device/secret_store.h"
#include "platform/api/recording_networking.h"
#include "platform/api/recording_telemetry.h"

namespace platform {
namespace {

struct ConfigurationManagerTest : core::EngineTest {
  std::shared_ptr<RecordingNetworking> networking = std::make_shared<RecordingNetworking>();
  std::shared_ptr<Identification> identification = std::make_shared<Identification>();
  std::shared_ptr<device::ISecretStore> cache = device::MakeSecretStore(core::Folders::Data());
  std::shared_ptr<PlatformThreading> threading = std::make_shared<PlatformThreading>();
  RecordingTelemetry telemetry;

  // "scope=content from Source", or the error.
  std::string Fetch(const std::vector<std::string>& names) {
    std::string text;
    ConfigurationManager manager(
        {}, {networking, identification, std::make_shared<DeviceRecord>(), nullptr, threading, cache},
        telemetry, MakeNullPlatformLogger());
    const auto fetch = manager.FetchScopes(names);
    for (int i = 0; i < 100 && !fetch.IsEnded(); ++i) core::Frame::Step(0.1);
    if (!fetch.IsEnded()) return "no answer";
    if (!fetch.Get().IsSuccessful()) return fetch.Get().Exception()->what();
    const Scopes& scopes = fetch.Get().Value();
    for (const std::string& name : scopes.ScopesFound()) {
      const ConfigScope& scope = *scopes.GetConfigScope(name);
      text +=
          name + "=" + json::Write(scope.RawScope) + " from " + std::string(core::Name(scope.ConfigSource));
    }
    return text;
  }
};

TEST_F(ConfigurationManagerTest, TheLastAnswerServesWhenTheServiceIsAway) {
  identification->GameVersion = "1.0";
  networking->Answer.RawData = R"({"configurations":{"client-config":{"speed":3}}})";
  EXPECT_EQ(Fetch({"client-config"}), R"(client-config={"speed":3} from Remote)");
  EXPECT_EQ(networking->Requests[0].QueryParameters.back(),
            (std::pair<std::string, std::string>("configurationScopes", "client-config")));
  while (!std::filesystem::exists(core::Folders::Data() / "secrets.json")) std::this_thread::yield();

  networking->Answer = {.Error = NetworkResponseError{"refused"}};
  EXPECT_EQ(Fetch({"client-config"}), R"(client-config={"speed":3} from DiskCache)");
  EXPECT_EQ(Fetch({"other"}),
            "[InternetNotReachable:'Request failed. Exception: refused']\n"
            "[FileNotFound:'File not found. FileName:other']");
  identification->GameVersion = "1.1";  // what the old version was told may not fit
  EXPECT_NE(Fetch({"client-config"}).find("GameVersionDoesNotMatch"), std::string::npos);
}

}  // namespace
}  // namespace platform
