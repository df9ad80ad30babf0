#pragma once

#include "ui/framework/view_controller.h"

namespace app {

std::filesystem::path ShotsFolder();  // for pictures of screens; each user of the machine has their own

// A temporary data folder for the sample player. Real preferences stay as they are, and several programs may
// use sample players at once.
class SamplePlayersData {
 public:
  SamplePlayersData();
  ~SamplePlayersData();
  SamplePlayersData(const SamplePlayersData&) = delete;
};

// Creates a screen to present others on, with the home screen's background or none.
std::shared_ptr<ui::ViewController> CreateSampleGround(bool isClear);

}  // namespace app
