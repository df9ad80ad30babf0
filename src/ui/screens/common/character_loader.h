#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/common/remote_download_popup.h"

namespace ui {

// Has champions ready that come as downloads: true once they are. A popup shows how far they are; where the player
// can only wait, it goes after a failure, too.
core::Task<bool> LoadCharacters(core::Ref<ViewController> screen, Services services,
                                std::vector<std::string> characterItemIds, WhileDownloading choice);
// The same by their bundles.
core::Task<bool> LoadCharacterBundles(core::Ref<ViewController> screen, Services services,
                                      std::vector<std::string> bundles, WhileDownloading choice);

}  // namespace ui
