#pragma once

namespace backend {

class ObjectStorageFiles;

// Publishes the content's bundles for the players' clients: content/bundles/<number>/<name>, with a manifest.
// If any bundle has changed since the last time, all are published again under the next number. Older numbers
// stay for clients that read them. Returns the current number; 0 means that there is none yet.
//
// Earlier versions kept bundles among players' files (`former`). They are moved, or numbers would start over.
int32_t PublishBundles(const ObjectStorageFiles& storage, const ObjectStorageFiles& former,
                       const std::filesystem::path& content);

}  // namespace backend
