/*
 * Turns the content folder into two lists of bundles, built-in and remote, and into the records of
 * each bundle. The constructor joins the entries of bundles.json with the folders on disk and
 * sorts them into the lists. Records reads a bundle's folder anew on each call, so it needs only
 * the name that the constructor gave the bundle.
 */
#include "assets/bundles/bundle_sources.h"

#include <zlib.h>

#include "engine/core/fields.h"

namespace assets {
namespace {

struct Delivery {
  bool builtIn = false, essential = false;
  // Empty means no background download; 0 is a priority like others.
  std::optional<int32_t> background;  // priority among downloads in the background
};

}  // namespace
}  // namespace assets

FIELDS(assets::Delivery, {"builtIn", &R::builtIn}, {"essential", &R::essential},
       {"background", &R::background})

namespace assets {

namespace fs = std::filesystem;

BundleSources::BundleSources(fs::path content) : _folder(content / "bundles") {
  const fs::path list = content / "bundles.json";
  auto deliveries =
      json::Read<std::map<std::string, Delivery>>(json::ParseFile(list), json::Strict, list.string());
  // A folder without an entry gets a default Delivery here and so becomes a remote bundle, neither
  // essential nor downloaded in the background. Existing entries stay as they are.
  if (fs::exists(_folder))
    for (const auto& folder : fs::directory_iterator(_folder)) deliveries[folder.path().filename()];
  for (const auto& [name, delivery] : deliveries) {
    AssetBundleInfo bundle;
    // A dot marks a name that already has its variant.
    const bool isVariant = name.find('.') != name.npos;
    bundle.Name = isVariant ? name : AssetBundleExtension::AddExtensionToBundleName(name);
    bundle.IsEssential = delivery.essential;
    bundle.ShouldBeDownloadedInBackground = delivery.background.has_value();
    bundle.BackgroundDownloadPriority = delivery.background.value_or(0);
    (delivery.builtIn ? _builtIn : _remote).assetBundlesInfo.push_back(std::move(bundle));
  }
}

json::Value BundleSources::Records(const AssetBundleInfo& bundle) const {
  json::Value records = json::Object();
  // Undoes the constructor's extension: folders of plain bundles have none, those of other
  // variants carry the full name.
  const fs::path folder =
      _folder / (bundle.VariantName() == "unity3d" ? bundle.InvariantName() : bundle.Name);
  if (!fs::exists(folder)) return records;
  std::set<fs::path> files;  // sorted, to have the same order on every machine
  for (const auto& file : fs::directory_iterator(folder))
    if (file.path().extension() == ".json") files.insert(file.path());
  for (const fs::path& file : files) {
    const json::Value part = json::ParseFile(file);
    // An asset in two files is an error, because otherwise the file that sorts last would win
    // unnoticed.
    for (const auto& [asset, record] : part.Members()) {
      if (records.Contains(asset))
        throw core::DuplicateKey(file.string() + ": another file has " + asset + ", too");
      records.Set(asset, record);
    }
  }
  return records;
}

// crc32_z takes a size_t length, so large contents aren't cut to 32 bits. Empty content gives 0.
uint32_t BundleCrc(std::string_view content) {
  return static_cast<uint32_t>(
      crc32_z(0, reinterpret_cast<const unsigned char*>(content.data()), content.size()));
}

}  // namespace assets
