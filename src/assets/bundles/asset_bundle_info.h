#pragma once

namespace assets {

// Identifies a cached copy of a bundle: each version is a file of its own.
struct CachedAssetBundle {
  std::string_view CacheName, Hash;
};

// What a manifest says about a bundle. "arenadocks.hd" is the variant "hd" of "arenadocks".
class AssetBundleInfo {
 public:
  std::string Name;        // with its extension
  std::string HashString;  // 32 hexadecimal digits that tell its versions apart
  uint32_t Crc = 0;
  uint64_t Size = 0;  // in bytes
  bool IsEssential = false, ShouldBeDownloadedInBackground = false;
  int32_t BackgroundDownloadPriority = 0;  // bundles with the highest come first

  std::string_view InvariantName() const { return std::string_view(Name).substr(0, Name.find('.')); }
  std::string_view VariantName() const;
  std::string DeprecatedCacheName() const { return Name + "_" + std::to_string(Crc); }
  void SetUseNewCacheName(bool value) { _deprecatedCacheName = value ? "" : DeprecatedCacheName(); }
  CachedAssetBundle Cached() const {
    return {_deprecatedCacheName.empty() ? Name : _deprecatedCacheName, HashString};
  }

 private:
  std::string _deprecatedCacheName;  // empty: the new name is used
};

// A manifest: the list of all bundles.
class AssetBundleCollection {
 public:
  std::vector<AssetBundleInfo> assetBundlesInfo;
  std::string StorageUrl;  // the address of the bundles' folder; not in the manifest itself

  // Manifests come from outside, so this throws a core::Error for names that aren't plain file names or come
  // twice.
  static AssetBundleCollection Parse(std::string_view text, std::string_view document);
  std::string ToText() const;
};

constexpr std::string_view kRemoteManifestName = "remoteassetbundlecollection.json";

struct AssetBundleExtension {
  static std::string AddExtensionToBundleName(std::string bundleName);  // no-op if it has one
};

}  // namespace assets
