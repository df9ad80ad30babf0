#include "engine/core/environment.h"

#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/core/folders.h"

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

TEST_F(EnvironmentTest, AnotherPortOpensTheRoomSchedulerToNobody) {
  ReplaceFile(file, R"({"metagame": {"host": "0.0.0.0", "port": 3250},
                        "roomScheduler": {"port": 9100}, "chat": {"port": 9101}})");
  EXPECT_EQ(Environment::At("roomScheduler"), (Environment::Address{.host = "127.0.0.1", .port = 9100}));
  EXPECT_EQ(Environment::At("chat").host, "0.0.0.0");
}

}  // namespace
}  // namespace core
