#pragma once

namespace backend {

class ObjectStorageFiles;

// Publishes the content's bundles for the players' clients: content/bundles/<number>/<name>, with a manifest.
// Sets that have changed since the last time get the next number, and older ones stay for clients that read
// them. Returns the current number; 0 means that there is none yet.
int32_t PublishBundles(const ObjectStorageFiles& storage, const std::filesystem::path& content);

}  // namespace backend
