#pragma once

#include "engine/core/random.h"

namespace platform {

// Returns the page with up to eight random places missing, doubled or changed.
inline std::string Damaged(std::string page, core::SeededRandom& random) {
  const auto upTo = [&](size_t count) { return size_t(random.Next()) % std::max<size_t>(1, count); };
  for (size_t changes = 1 + upTo(8); changes > 0 && !page.empty(); --changes) {
    const size_t at = upTo(page.size());
    switch (upTo(4)) {
      case 0: page.erase(at, upTo(40)); break;
      case 1: page[at] = "<>{}:;\"'/@&#%.*- =\xC3\n"[upTo(21)]; break;
      case 2: page.insert(at, page.substr(upTo(page.size()), upTo(60))); break;
      default: page.resize(at + 1);
    }
  }
  return page;
}

}  // namespace platform
