#pragma once

#include "engine/core/task.h"

namespace assets {
class IAssetBundleLibrary;
}

namespace app {

// The art that came with the program, and after a login what the asset storage has besides.
class ClientBundles : public core::Object {
 public:
  explicit ClientBundles(bool isOnline);

  const std::shared_ptr<assets::IAssetBundleLibrary>& Library() const { return _library; }
  core::Task<> Download();  // ends with what the game can't begin without; the rest comes meanwhile

 private:
  const std::shared_ptr<assets::IAssetBundleLibrary> _library;
};

}  // namespace app
