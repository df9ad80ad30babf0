#include "engine/core/application.h"

#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/scene.h"
#include "engine/core/until.h"

using namespace core;

namespace {

struct Programs : EngineTest {
  std::filesystem::path Saved() { return Folders::Data() / "preferences.json"; }
};

TEST_F(Programs, TellTheirBehavioursWhatHappensToThem) {
  struct Listener : Behaviour {
    std::string told;
    void OnApplicationPause(bool paused) override {
      told += paused ? "pause " : "resume ";
      if (paused) Preferences::SetInt("score", 7);
    }
    void OnApplicationFocus(bool focused) override { told += focused ? "front " : "behind "; }
  };
  Listener& listener = SceneObject::Create("listener").Add<Listener>();
  Application::SetFocused(false);
  Application::SetPaused(true);
  Application::SetPaused(true);
  EXPECT_EQ(json::ParseFile(Saved())["score"].Int(), 7);  // saved before the device may end the program
  Application::SetPaused(false);
  Application::SetFocused(true);
  EXPECT_EQ(listener.told, "behind pause resume front ");
}

TEST_F(Programs, RememberPreferences) {
  Preferences::SetText("name", "Ada \"Ace\" Þór");
  Preferences::SetFloat("volume", 1);
  Preferences::SetInt("level", -3);
  Preferences::Flush();
  EXPECT_EQ(std::filesystem::status(Saved()).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  Preferences::SetInt("unsaved", 1);
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetText("name"), "Ada \"Ace\" Þór");
  EXPECT_EQ(Preferences::GetFloat("volume"), 1);
  EXPECT_EQ(Preferences::GetInt("level"), -3);
  EXPECT_EQ(Preferences::GetInt("name", 5), 5);  // stored as another type
  EXPECT_FALSE(Preferences::Has("unsaved"));
}

TEST_F(Programs, SavePreferencesInTheBackground) {
  for (int i = 0; i < 100; ++i) {
    Preferences::SetInt("count", i);
    Preferences::Save();
  }
  const auto saved = [&] {
    const auto text = ReadFile(Saved());
    return text ? json::Parse(*text)["count"] : json::Value();
  };
  EXPECT_TRUE(core::testing::Until([&] { return saved() == json::Value(99); }));
}

TEST_F(Programs, LeaveEachOthersPreferencesAlone) {
  ReplaceFile(Saved(), R"({"music": 1, "hints": 1, "level": 3})");
  Preferences::Reload();
  // Written by another program.
  ReplaceFile(Saved(), R"({"music": 1, "hints": 1, "level": 4, "login": "ann"})");
  Preferences::SetInt("music", 0);
  Preferences::Delete("hints");
  Preferences::Flush();
  EXPECT_EQ(json::ParseFile(Saved()), json::Parse(R"({"music": 0, "level": 4, "login": "ann"})"));

  Preferences::DeleteAll();
  Preferences::SetInt("music", 1);
  Preferences::Flush();
  EXPECT_EQ(json::ParseFile(Saved()), json::Parse(R"({"music": 1})"));
  std::filesystem::remove(Saved());
  Preferences::SetInt("level", 5);
  Preferences::Flush();
  EXPECT_EQ(json::ParseFile(Saved()), json::Parse(R"({"music": 1, "level": 5})"));
}

TEST_F(Programs, KeepABrokenPreferencesFileAside) {
  ReplaceFile(Saved(), "{\"gems\": 5");
  logging::Capture capture;
  Preferences::Reload();
  EXPECT_EQ(capture.Lines().size(), 1);
  Preferences::SetInt("gems", 6);
  Preferences::Flush();
  EXPECT_EQ(json::ParseFile(Saved())["gems"].Int(), 6);
  EXPECT_EQ(ReadFile(Saved().string() + ".broken"), "{\"gems\": 5");
}

TEST_F(Programs, StartWhenPreferencesCantBeRead) {
  std::filesystem::remove_all(Saved().string() + ".broken");
  std::filesystem::remove(Saved());
  std::filesystem::create_directories(Saved());
  logging::Capture capture;
  Preferences::Reload();
  EXPECT_EQ(capture.Lines().size(), 1);
  Preferences::SetInt("gems", 6);
  Preferences::Flush();
  EXPECT_EQ(json::ParseFile(Saved())["gems"].Int(), 6);
  std::filesystem::remove_all(Saved().string() + ".broken");
}

TEST_F(Programs, FindTheirServices) {
  const Environment::Address shipped = Environment::At("metagame");
  EXPECT_EQ(shipped.port, 3250);
  Environment::Set("metagame", {shipped.host, 45678});
  EXPECT_EQ(Environment::At("metagame").Url("tcp"), "tcp://127.0.0.1:45678");
  EXPECT_EQ(Environment::At("matchServer").port, 3000);
  EXPECT_THROW(Environment::At("nobody"), OutOfRange);
  EXPECT_TRUE(Environment::IsHere("platform"));
  Environment::Set("metagame", {"203.0.113.5", 3250});
  EXPECT_EQ(Environment::At("objectStorage").Url(), "http://203.0.113.5:9004");
  EXPECT_EQ(Environment::At("roomScheduler").host, "127.0.0.1");
  EXPECT_FALSE(Environment::IsHere("platform"));
  ReplaceFile(Folders::Data() / "environment.json", R"({"chat": {"port": "9007"}})");
  try {
    Environment::At("chat");
    FAIL();
  } catch (const Error& error) {
    EXPECT_STREQ(error.what(), R"(environment.json, "chat": JSON text in place of integer)");
  }
}

TEST_F(Programs, LoadResourcesByAddress) {
  EXPECT_TRUE(Resources::Text("BuildInfo").value_or("").starts_with("[BuildInfo]\n"));
  EXPECT_EQ(Resources::Text("Nothing"), std::nullopt);
  int made = 0;
  Resources::Provide<int>("Ball/Colour", [&] { return std::make_shared<int>(++made); });
  EXPECT_EQ(Resources::Load<int>("Ball/Colour"), Resources::Load<int>("Ball/Colour"));
  EXPECT_EQ(made, 1);
  EXPECT_EQ(Resources::Load<float>("Ball/Colour"), nullptr);
}

}  // namespace
