#pragma once

#include <memory>
#include <string>

namespace assets {

class IAssetBundleLibrary;

// An additional button on the screen of some outfits. It leads to a web page, such as the outfit maker's. The
// record is in the outfit's bundle: {"MayaSunsetPage": {"type": "SkinExtraButton", "url": "https://…"}}
struct SkinExtraButton {
  std::string Url;
};

// Returns null if the outfit has none, or isn't on this device yet.
std::shared_ptr<const SkinExtraButton> GetSkinExtraButton(IAssetBundleLibrary& library,
                                                          const std::string& skinBundle);

}  // namespace assets
