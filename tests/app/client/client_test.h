#pragma once

#include "engine/core/engine_test.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"

namespace app {

// For tests that play matches as a player sees them. Nothing is drawn.
struct ClientTest : core::EngineTest {
  ClientTest() {
    render::Screen::SetResolution(540, 1170);
    input::Input::Reset();
    input::Input::Start();
    input::Input::ReportScreen({540, 1170}, 221);
  }
};

}  // namespace app
