#pragma once

#include "ui/framework/view_controller.h"

namespace app {

// The sample player's, while he is shown: nobody else's preferences change, and several programs may show him.
class SamplePlayersData {
 public:
  SamplePlayersData();
  ~SamplePlayersData();
  SamplePlayersData(const SamplePlayersData&) = delete;
};

// A screen on which others are presented, as at home or clear.
std::shared_ptr<ui::ViewController> CreateSampleGround(bool isClear);

}  // namespace app
