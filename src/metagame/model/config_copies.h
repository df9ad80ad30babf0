#pragma once

#include "metagame/model/metagame_config_loader.h"

namespace metagame {

// Calls `read`, which reads the downloaded documents `names`. If it throws, clears the hashes of the stored
// copies, because otherwise the back end would take them as up to date and never send the documents again.
void ReadDownload(MetagameConfigLoader& copies, const std::vector<std::string>& names,
                  const std::function<void()>& read);

}  // namespace metagame
