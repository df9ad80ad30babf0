#pragma once

#include <memory>
#include <string>

namespace assets {

class IAssetBundleLibrary;

// What the screen of some outfits has beside the usual: a button that leads to a page, such as its maker's. It
// stands in the outfit's bundle: {"MayaSunsetPage": {"type": "SkinExtraButton", "url": "https://…"}}
struct SkinExtraButton {
  std::string Url;
};

// Null: the outfit has none, or isn't on this device yet.
std::shared_ptr<const SkinExtraButton> GetSkinExtraButton(IAssetBundleLibrary& library,
                                                          const std::string& skinBundle);

}  // namespace assets
