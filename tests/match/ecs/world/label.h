#pragma once

namespace ecs_test {

struct Label {
  std::string text;
};

}  // namespace ecs_test
