#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "ui/cards/wildcards.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// For which cards a wildcard stands.
struct WildcardKind {
  std::string_view BoosterId;
  metagame::ItemRarity Rarity;  // UNKNOWN: it has none, and so no cap
  std::string_view RarityKey;   // empty: nothing is said of it
  const theme::Tone& Tone;

  static const WildcardKind& Of(std::string_view boosterId);  // any other one looks like the shard
};
// How many of them a player may hold. 0: any number.
int32_t GetWildcardInventoryCap(const Services& services, std::string_view boosterId);

class WildcardPopupView : public PopupView {
 public:
  static WildcardPopupView& Create(std::string name, const assets::SpritePromise& art,
                                   const theme::Tone& tone);

  core::Event<> UseClicked;

  void SetupWildcard(std::string_view rarityKey, std::string_view amount);  // on its picture
  void SetupCopy(std::string_view descriptionKey, std::string_view ctaKey);

 private:
  core::Ref<Image> _stage;
  theme::Tone _tone;
};

// A wildcard, and what it leads to. `Used` comes once the popup has gone.
class WildcardPopupViewController : public PopupViewController<WildcardPopupView> {
 public:
  explicit WildcardPopupViewController(WildcardPopupView& view);

  core::Event<> Used;

 private:
  void OnUse();
};

// One of the player's inventory.
std::shared_ptr<WildcardPopupViewController> CreateWildcardDetailPopupViewController(
    const Services& services, const std::string& boosterId, WildcardCtaKind kind);
// He has so many of them that they are lost from now on.
std::shared_ptr<WildcardPopupViewController> CreateUseWildcardsPopupViewController(
    const Services& services, const std::string& boosterId);

}  // namespace ui
