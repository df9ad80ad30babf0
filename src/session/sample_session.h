#pragma once

#include "session/root_services.h"

namespace session {

// The services that sessions need from the process, for tests and pictures: without a window, links or the
// company's online platform. Art and texts are those that came with the program.
std::shared_ptr<RootServices> CreateSampleRoot();

}  // namespace session
