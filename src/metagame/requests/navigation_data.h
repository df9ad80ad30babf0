#pragma once

namespace metagame {

// A place in the game's menus.
struct NavigationData {
  std::string Category, Target;
};

}  // namespace metagame
