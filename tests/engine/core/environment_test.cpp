#include "engine/core/environment.h"

#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/core/folders.h"

namespace core {
namespace {

TEST(EnvironmentTest, AMisspeltServiceIsNamed) {
  const auto file = Folders::Data() / "environment.json";
  const auto former = ReadFile(file);
  Environment::Set("chat", {.host = "127.0.0.1", .port = 1});
  Environment::CheckNames();
  Environment::Set("roomSchedular", {.host = "127.0.0.1", .port = 1});
  EXPECT_THROW(Environment::CheckNames(), Format);
  if (former)
    ReplaceFile(file, *former);
  else
    std::filesystem::remove(file);
}

}  // namespace
}  // namespace core
