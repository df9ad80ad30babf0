#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/behaviour.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace metagame {
class ItemConfig;
}

// Wildcards stand in for copies that an upgrade lacks. Gems can buy such copies, too.
namespace ui {

inline constexpr std::string_view WildShardBoosterId = "bd6b35f0-e318-4458-8ced-f1c1d8ab116f",
                                  StringWildcardBoosterId = "0742d144-b43f-422c-a067-fc392bcc443b";

struct CurrencyInfo {
  // What the player owns, and what the missing copies cost. The latter may be negative if there are copies to
  // spare.
  int32_t Amount = 0, MissingCost = 0;
  bool AvailableToBuy = false, IsVisible = false;
};

// What a screen can offer for an upgrade that lacks copies.
struct UpgradeCurrencyViewData {
  struct Player {
    int32_t Level = 0, CopiesOwned = 0, Gems = 0;  // `Level`: the card's, not the player's
    std::optional<int32_t> Wildcards;              // of the card's kind; none: the player never had any
  };
  // The price of some missing copies.
  using GemCost = std::function<int32_t(int32_t copies)>;
  static UpgradeCurrencyViewData Create(const metagame::ItemConfig& item, const Player& player,
                                        const GemCost& gemCost, int32_t wildcardCap);
  static UpgradeCurrencyViewData CreateForStrings(std::optional<int32_t> wildcards, bool anyStringAllowed);

  CurrencyInfo WildCardInfo, GemsInfo;
  assets::SpritePromise WildcardSprite;
  LocalizedString WildcardName;
  bool IsVisible = false;
  int32_t WildcardCap = 0;  // 0: none

  bool IsWildcardInventoryFull() const { return WildcardCap >= 1 && WildCardInfo.Amount >= WildcardCap; }
};

// "X12", or "X3/10" under a cap.
std::string FormatWildcardCap(int32_t quantity, int32_t cap, std::string_view prefix);

// Where a touch on a wildcard of the inventory leads.
enum class WildcardCtaKind : int32_t { Shards, UpgradeListing, StringExchange, Acknowledge };
WildcardCtaKind DecideWildcardCta(std::string_view boosterId, int32_t quantity, int32_t upgradeListingCount,
                                  bool stringExchangeAvailable);

// A button for wildcards, beside an upgrade's own button.
class WildcardButtonView : public core::Behaviour {
 public:
  static WildcardButtonView& Create(theme::Parent parent);

  core::Event<> Clicked;

  void Setup(bool canUseGems);
  void Amount(int32_t amount, bool visible, bool showText);
  void SetEnabledLook(bool enabled);
};

}  // namespace ui
