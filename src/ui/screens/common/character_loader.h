#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/common/remote_download_popup.h"

namespace ui {

// Downloads champions if necessary. Returns true once they are ready. A popup shows the progress. With
// WhileDownloading::Wait, the popup also closes after a failure.
core::Task<bool> LoadCharacters(core::Ref<ViewController> screen, Services services,
                                std::vector<std::string> characterItemIds, WhileDownloading choice);
// Like LoadCharacters, but takes the names of the champions' bundles.
core::Task<bool> LoadCharacterBundles(core::Ref<ViewController> screen, Services services,
                                      std::vector<std::string> bundles, WhileDownloading choice);

}  // namespace ui
