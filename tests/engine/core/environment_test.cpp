#include "engine/core/environment.h"

#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"

namespace core {
namespace {

class EnvironmentTest : public ::testing::Test {
 protected:
  ~EnvironmentTest() override {
    if (_former)
      ReplaceFile(file, *_former);
    else
      std::filesystem::remove(file);
  }
  const std::filesystem::path file = Folders::Data() / "environment.json";

 private:
  const std::optional<std::string> _former = ReadFile(file);
};

TEST_F(EnvironmentTest, AMisspeltServiceIsNamed) {
  Environment::Set("chat", {.host = "127.0.0.1", .port = 1});
  Environment::CheckNames();
  Environment::Set("roomSchedular", {.host = "127.0.0.1", .port = 1});
  EXPECT_THROW(Environment::CheckNames(), Format);
}

// A second game in the same folder has a link to the first one's file, even before that file exists.
TEST_F(EnvironmentTest, AChangeThroughALinkReachesTheFileItself) {
  const auto shared = Folders::Data() / "shared_environment.json";
  std::filesystem::remove(shared);
  std::filesystem::remove(file);
  std::filesystem::create_symlink(shared, file);
  for (const uint16_t port : {9101, 9102}) {
    Environment::Set("chat", {.host = "127.0.0.1", .port = port});
    EXPECT_EQ(json::ParseFile(shared)["chat"]["port"], json::Value(port));
  }
  std::filesystem::remove(shared);
}

TEST_F(EnvironmentTest, AnotherPortOpensTheRoomSchedulerToNobody) {
  ReplaceFile(file, R"({"metagame": {"host": "0.0.0.0", "port": 3250},
                        "roomScheduler": {"port": 9100}, "chat": {"port": 9101}})");
  EXPECT_EQ(Environment::At("roomScheduler"), (Environment::Address{.host = "127.0.0.1", .port = 9100}));
  EXPECT_EQ(Environment::At("chat").host, "0.0.0.0");
}

}  // namespace
}  // namespace core
