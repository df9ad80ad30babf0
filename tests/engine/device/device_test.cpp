#include "engine/device/device.h"

#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "engine/core/until.h"
#include "engine/device/address_opener.h"
#include "engine/device/battery.h"
#include "engine/device/links.h"
#include "engine/device/secret_store.h"

using namespace device;

namespace {

struct Devices : core::EngineTest {
  const std::filesystem::path folder = core::Folders::Data();
};

TEST_F(Devices, HideSecretsInTheirFiles) {
  const std::string token = "token-4711";
  const auto secondGame = MakeSecretStore(folder);
  MakeSecretStore(folder)->Set("login", token);
  secondGame->Set("other", "x");
  EXPECT_EQ(MakeSecretStore(folder)->Get("login"), token);
  EXPECT_EQ(MakeSecretStore(folder)->Names("log"), std::vector<std::string>{"login"});
  EXPECT_TRUE(MakeSecretStore(folder)->Names("in").empty());
  EXPECT_EQ(MakeSecretStore(folder)->Get("nothing"), std::nullopt);
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    EXPECT_EQ(core::ReadFile(file.path())->find(token), std::string::npos) << file;
    EXPECT_EQ(file.status().permissions() & std::filesystem::perms(077), std::filesystem::perms::none)
        << file;
  }

  json::Value stored = json::ParseFile(folder / "secrets.json");
  stored.Set("other", stored["login"]);  // a secret copied from another name
  core::ReplaceFile(folder / "secrets.json", json::Write(stored));
  EXPECT_EQ(MakeSecretStore(folder)->Get("other"), std::nullopt);
  MakeSecretStore(folder)->Delete("login");
  EXPECT_EQ(MakeSecretStore(folder)->Get("login"), std::nullopt);
}

TEST_F(Devices, WithoutABatteryPassForCharged) {
  const Battery none = ReadBattery(folder);
  EXPECT_EQ(std::tuple(none.level, none.hasLevel, none.status), std::tuple(1.f, false, "Full"));
  const std::filesystem::path battery = folder / "class/power_supply/BAT0";
  std::filesystem::create_directories(battery);
  std::ofstream(battery / "capacity") << "75\n";
  std::ofstream(battery / "status") << "Not charging\n";
  const Battery plugged = ReadBattery(folder);
  EXPECT_EQ(std::tuple(plugged.level, plugged.hasLevel, plugged.status),
            std::tuple(0.75f, true, "NotCharging"));
}

TEST_F(Devices, OpenAddressesOnly) {
  const std::filesystem::path opener = folder / "opener", opened = folder / "opened";
  std::ofstream(opener) << "#!/bin/sh\nprintf '%s|' \"$@\" > " << opened << ".new && mv " << opened << ".new "
                        << opened;
  std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
  const auto addresses = MakeAddressOpener(opener);
  logging::Capture capture;
  for (const char* refused :
       {"", "--help", "/etc/passwd", "file:///etc/passwd", "FILE:/x", "no scheme: x", "http"})
    EXPECT_FALSE(addresses->Open(refused)) << refused;
  EXPECT_TRUE(addresses->Open("https://example.org/?a=1&b=$(id) 'x'"));
  core::testing::Until([&] { return std::filesystem::exists(opened); });
  EXPECT_EQ(core::ReadFile(opened), "https://example.org/?a=1&b=$(id) 'x'|");

  // Only the game knows that platform.localhost is the metagame's machine. Browsers get its real name.
  const core::Environment::Address usual = core::Environment::At("metagame");
  core::Environment::Set("metagame", {"play.example.com", usual.port});
  std::filesystem::remove(opened);
  EXPECT_TRUE(addresses->Open("http://platform.localhost:9010/videos/rally.mp4?a=%20b"));
  core::Environment::Set("metagame", usual);
  core::testing::Until([&] { return std::filesystem::exists(opened); });
  EXPECT_EQ(core::ReadFile(opened), "http://play.example.com:9010/videos/rally.mp4?a=%20b|");
}

TEST_F(Devices, HandLinksToTheRunningClient) {
  EXPECT_FALSE(Links::Send(folder, "game://club?id=1"));
  auto links = std::make_unique<Links>(folder, "game://start");
  std::vector<std::string> opened;
  const core::Connection listener = links->Opened.Add([&](const std::string& link) {
    opened.push_back(link);
    if (link == "game://quit") links.reset();
  });
  for (const char* link : {"game://club?id=1", "game://quit", "game://late"})
    EXPECT_TRUE(Links::Send(folder, link));
  core::Frame::Step();
  EXPECT_EQ(opened, (std::vector<std::string>{"game://club?id=1", "game://quit"}));
  EXPECT_FALSE(Links::Send(folder, "game://club?id=1"));
}

}  // namespace
