#include <gtest/gtest.h>

#include "platform/api/recording_logger.h"

namespace platform {
namespace {

TEST(PlatformLoggerTest, LevelsHaveUpperCaseNames) {
  EXPECT_EQ(ToUpperString(PlatformLogLevel::Warn), "WARN");
  for (const std::string_view text : {"warn", "WARN", "2"})
    EXPECT_EQ(ParseLogLevel(text), PlatformLogLevel::Warn);
  for (const std::string_view text : {"", "loud", "9", "2x"}) EXPECT_FALSE(ParseLogLevel(text)) << text;
}

TEST(PlatformLoggerTest, OnlyWhatTheLevelLetsThroughIsWritten) {
  RecordingLogger logger;
  logger.Level = PlatformLogLevel::Warn;
  logger.LogInfo("quiet");
  logger.LogWarning(core::Format("bad"), "after {0}", {3});
  logger.Level = PlatformLogLevel::Suppress;
  logger.LogFatal("silent");
  EXPECT_EQ(*logger.Lines, std::vector<std::string>{"WARN after 3 | bad"});
}

}  // namespace
}  // namespace platform
