/*
 * Moves bundles over from the former storage, counts the published sets by reading manifests 1, 2,
 * 3 and so on until one is missing, then builds the current set from the content. If the new
 * manifest's text equals that of the latest set, nothing is written; otherwise the bundles go out
 * under the next number and their manifest follows. A manifest thus marks a set as complete, both
 * for the count and for the move.
 */
#include "backend/http/object_storage_bundles.h"

#include "assets/bundles/bundle_sources.h"
#include "backend/http/object_storage_files.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "foundation/security/request_signer.h"

namespace backend {

static std::string NameOfBundle(int32_t number, std::string_view name) {
  return "content/bundles/" + std::to_string(number) + "/" + std::string(name);
}

static void ImportBundles(const ObjectStorageFiles& former, const ObjectStorageFiles& storage) try {
  // Sets are numbered from 1 without gaps, so the manifest at index 0 belongs to set 1, and size()
  // is the number of the last set.
  std::vector<std::string> manifests;
  while (const auto manifest =
             former.Read(NameOfBundle(int32_t(manifests.size()) + 1, assets::kRemoteManifestName)))
    manifests.push_back(*manifest);
  // The last set goes first: if this is interrupted, the next start still finds those that are left.
  for (; !manifests.empty(); manifests.pop_back()) {
    const auto number = static_cast<int32_t>(manifests.size());
    const auto bundles = assets::AssetBundleCollection::Parse(manifests.back(), "former bundles");
    for (const assets::AssetBundleInfo& bundle : bundles.assetBundlesInfo)
      former.MoveTo(storage, NameOfBundle(number, bundle.Name));
    // Moves after its bundles: while it is still in the former storage, the next start finds this
    // set again and moves the rest.
    former.MoveTo(storage, NameOfBundle(number, assets::kRemoteManifestName));
  }
} catch (const core::Error& error) {
  logging::Error(error, "Former bundles can't be read");
}

int32_t PublishBundles(const ObjectStorageFiles& storage, const ObjectStorageFiles& former,
                       const std::filesystem::path& content) {
  ImportBundles(former, storage);
  const auto put = [&](int32_t number, std::string_view name, std::string_view text) {
    storage.Put(NameOfBundle(number, name), {.type = "application/json", .isPublic = true}, text);
  };
  std::string published;
  int32_t number = 0;
  while (const auto manifest = storage.Read(NameOfBundle(number + 1, assets::kRemoteManifestName))) {
    published = *manifest;
    ++number;
  }
  try {
    const assets::BundleSources sources(content);
    assets::AssetBundleCollection manifest = sources.Remote();
    std::map<std::string, std::string> bundles;
    for (assets::AssetBundleInfo& bundle : manifest.assetBundlesInfo) {
      // Hash, checksum and size are taken from the very text that is uploaded. A changed record
      // therefore changes the manifest too, and comparing manifests is enough to notice it.
      const std::string& text = bundles[bundle.Name] = json::Write(sources.Records(bundle));
      bundle.HashString = foundation::RequestSigner::HashOf(text).substr(0, 32);
      bundle.Crc = assets::BundleCrc(text);
      bundle.Size = text.size();
    }
    const std::string text = manifest.ToText();
    if (text == published) return number;
    for (const auto& [name, bundle] : bundles) put(number + 1, name, bundle);
    put(number + 1, assets::kRemoteManifestName, text);  // written last: without it, the set doesn't count
    return number + 1;
  } catch (const core::Error& error) {
    // If set 4 fails halfway, 3 is returned. What was written of set 4 has no manifest, so the
    // next attempt uses number 4 again.
    logging::Error(error, "The bundles can't be published: players go on reading set {number}", {number});
    return number;
  }
}

}  // namespace backend
