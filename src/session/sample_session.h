#pragma once

#include "session/root_services.h"

namespace session {

// What sessions need of their process, without a window, links and the maker's platform: for tests and pictures.
// Art and texts are those that came with the program.
std::shared_ptr<RootServices> CreateSampleRoot();

}  // namespace session
