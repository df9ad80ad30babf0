#pragma once

namespace backend {

class ObjectStorageFiles;

// Publishes the content's bundles for the players' clients: content/bundles/<number>/<name>, with a manifest.
// Sets that have changed since the last time get the next number, and older ones stay for clients that read
// them. Returns the current number; 0 means that there is none yet.
//
// Earlier versions kept them among what players store ("former"): they come over, or their numbers would begin anew.
int32_t PublishBundles(const ObjectStorageFiles& storage, const ObjectStorageFiles& former,
                       const std::filesystem::path& content);

}  // namespace backend
