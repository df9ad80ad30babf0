#pragma once

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/online_player.h"

namespace assets {

// A back end that publishes bundles written by the test.
class BundleServerTest : public metagame::OnlineTest {
 protected:
  // Writes a bundle's records: "docksassetbundle/court" means content/bundles/docksassetbundle/court.json.
  void Write(const std::string& name, std::string_view records) const {
    const auto file = content / "bundles" / (name + ".json");
    std::filesystem::create_directories(file.parent_path());
    core::ReplaceFile(file, records);
  }
  void WriteList(std::string_view list) const {
    std::filesystem::create_directories(content);
    core::ReplaceFile(content / "bundles.json", list);
  }

  // Starts the back end, or restarts it with the bundles written since.
  void Publish() {
    StopBackend();
    backend::Options options;
    options.data = core::Folders::Data() / "backend";
    options.content = core::Folders::Content() / "metagame";
    options.bundles = content;
    options.objectStorage.port = _port;
    backend = std::make_unique<backend::Backend>(options);
  }
  void StopBackend() {
    if (backend) _port = backend->ObjectStoragePort();
    backend = nullptr;
  }
  std::string StorageUrl() const {
    return "http://127.0.0.1:" + std::to_string(backend->ObjectStoragePort()) + "/content";
  }

  std::filesystem::path content = core::Folders::Data() / "content";

 private:
  uint16_t _port = 0;  // the storage's port, kept after restarts
};

}  // namespace assets
