#pragma once

#include "metagame/model/metagame_config_loader.h"

namespace metagame {

// Calls what reads these documents of a download. If it fails, their copies lose their hashes: the back end would never
// send them again.
void ReadDownload(MetagameConfigLoader& copies, const std::vector<std::string>& names,
                  const std::function<void()>& read);

}  // namespace metagame
