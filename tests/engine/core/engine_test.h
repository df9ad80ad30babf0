#pragma once

#include <gtest/gtest.h>

#include "engine/core/frame.h"

namespace core {

// For tests that use scenes, routines, tweens or time: each begins at second 0 with nothing loaded.
struct EngineTest : testing::Test {
  void SetUp() override { Frame::Reset(); }
  void TearDown() override { Frame::Reset(); }
};

}  // namespace core
