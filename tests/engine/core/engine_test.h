#pragma once

#include <gtest/gtest.h>

#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"

namespace core {

// For tests that use scenes, routines, tweens, time, preferences or the data folder: each begins at second 0
// with nothing loaded and nothing remembered.
struct EngineTest : ::testing::Test {
  EngineTest() {
    std::string folder = (std::filesystem::temp_directory_path() / "rudara-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder: " + folder);
    _data = folder;
    Folders::SetData(_data);
    Preferences::Reload();
    Frame::Reset();
  }
  ~EngineTest() override {
    Frame::Reset();
    Preferences::Reload();  // nothing is left to be written
    std::error_code error;  // a program that a test has started may still write there
    std::filesystem::remove_all(_data, error);
    Folders::SetData({});  // back to the usual folder
  }

 private:
  std::filesystem::path _data;
};

}  // namespace core
