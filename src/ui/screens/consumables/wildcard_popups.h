#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "ui/cards/wildcards.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// The cards that a kind of wildcard stands for.
struct WildcardKind {
  std::string_view BoosterId;
  metagame::ItemRarity Rarity;  // UNKNOWN: no rarity, and so no cap
  std::string_view RarityKey;   // empty: not shown
  const theme::Tone& Tone;

  static const WildcardKind& Of(std::string_view boosterId);  // for unknown ids: the kind of kSMShardWildId
};
// Returns how many wildcards of a kind a player may hold. 0: any number.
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

// Shows a wildcard, and a button to use it. `Used` is raised once the popup is closed.
class WildcardPopupViewController : public PopupViewController<WildcardPopupView> {
 public:
  explicit WildcardPopupViewController(WildcardPopupView& view);

  core::Event<> Used;

 private:
  void OnUse();
};

// For a wildcard in the player's inventory.
std::shared_ptr<WildcardPopupViewController> CreateWildcardDetailPopupViewController(
    const Services& services, const std::string& boosterId, WildcardCtaKind kind);
// Warns a player who has so many wildcards that further ones are lost.
std::shared_ptr<WildcardPopupViewController> CreateUseWildcardsPopupViewController(
    const Services& services, const std::string& boosterId);

}  // namespace ui
