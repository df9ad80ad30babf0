/*
 * Works out what wildcards and gems can do for an upgrade, and builds the button that offers it.
 * The first functions only compute values from their arguments. The button's methods find its
 * parts by their position among the children, so they depend on the order in which Create adds
 * them.
 */
#include "ui/cards/wildcards.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "metagame/model/items/item_config.h"
#include "ui/kit/animated_button.h"

namespace ui {

UpgradeCurrencyViewData UpgradeCurrencyViewData::Create(const metagame::ItemConfig& item,
                                                        const Player& player, const GemCost& gemCost,
                                                        int32_t wildcardCap) {
  const bool isMaxLevel = item.MetagameInfo.IsMaxLevel(player.Level);
  const bool isUpgradable = !isMaxLevel && !item.IsStarterItem();
  // With 10 copies needed and 7 owned, 3 are missing; with 12 owned the result is -2, which rules
  // out both ways to buy.
  const int32_t missing = item.MetagameInfo.GetCopiesForNextLevel(player.Level) - player.CopiesOwned;
  // Asked even if nothing is missing, so the callback must accept zero and negative counts.
  const int32_t cost = gemCost(missing);
  UpgradeCurrencyViewData data;
  // Wildcards are shown only to players who have a count, even if it is 0. Whether that count
  // covers the missing copies isn't checked here; Amount and MissingCost let the caller compare.
  data.WildCardInfo = {player.Wildcards.value_or(0), missing, !isMaxLevel && missing > 0,
                       player.Wildcards && isUpgradable};
  data.GemsInfo = {player.Gems, cost, !isMaxLevel && missing >= 1 && cost >= 1, isUpgradable};
  data.IsVisible = data.WildCardInfo.IsVisible || data.GemsInfo.IsVisible;
  data.WildcardCap = wildcardCap;
  // The wildcard's sprite and name are still empty and are left to the caller.
  return data;
}

UpgradeCurrencyViewData UpgradeCurrencyViewData::CreateForStrings(std::optional<int32_t> wildcards,
                                                                  bool anyStringAllowed) {
  UpgradeCurrencyViewData data;
  data.WildCardInfo = {.Amount = wildcards.value_or(0), .AvailableToBuy = wildcards.value_or(0) > 0};
  // A count of 0 is still visible, just not available. GemsInfo keeps its defaults, so gems aren't
  // offered for strings.
  data.IsVisible = wildcards && anyStringAllowed;
  return data;
}

std::string FormatWildcardCap(int32_t quantity, int32_t cap, std::string_view prefix) {
  std::string text = std::string(prefix) + core::FormatNumber(quantity, "N0");
  if (cap >= 1) text += "/" + core::FormatNumber(cap, "N0");
  return text;
}

WildcardCtaKind DecideWildcardCta(std::string_view boosterId, int32_t quantity, int32_t upgradeListingCount,
                                  bool stringExchangeAvailable) {
  // The order decides: shards come first whatever the other arguments say, and a listing goes
  // before an exchange. Two string wildcards lead to StringExchange only if there are no listings
  // and the exchange is available.
  if (boosterId == WildShardBoosterId) return WildcardCtaKind::Shards;
  if (upgradeListingCount >= 1) return WildcardCtaKind::UpgradeListing;
  return stringExchangeAvailable && boosterId == StringWildcardBoosterId && quantity > 0
             ? WildcardCtaKind::StringExchange
             : WildcardCtaKind::Acknowledge;
}

// The button's children, in this order: the wildcard, the gem beside it, the amount.
WildcardButtonView& WildcardButtonView::Create(theme::Parent parent) {
  auto& button = theme::CreateIconButton<AnimatedButton>(parent, "wildcard");
  theme::RectOf(button).SetSize({150, theme::ButtonHeight});
  theme::Place(theme::IconOf(button), {0, 4}, {104, 104});
  theme::Pin(theme::CreateIcon(button, "gem"), {1, 0}, {-34, 36}, {52, 52});
  theme::CreateBadge(button, "");
  auto& view = button.GetObject().Add<WildcardButtonView>();
  view.GetObject().name = "WildcardButtonView";
  button.Clicked.Add<&WildcardButtonView::Clicked>(&view);
  return view;
}

void WildcardButtonView::Setup(bool canUseGems) {
  // Child 1 is the gem; a part inserted before it in Create would shift this index and the
  // badge's.
  GetTransform().Children()[1].GetObject().SetActive(canUseGems);
}

void WildcardButtonView::Amount(int32_t amount, bool visible, bool showText) {
  core::SceneObject& badge = GetTransform().Children()[2].GetObject();
  // Without text the badge may appear even for 0, as a bare mark.
  badge.SetActive(visible && (amount > 0 || !showText));
  // The badge may just have been switched off, so the search has to include inactive objects. 99
  // is written as it is, 100 becomes "+99".
  badge.GetInChildren<Text>(core::Including::Inactive)
      ->SetText(!showText     ? ""
                : amount > 99 ? "+99"
                              : std::to_string(amount));
}

// Changes only the style; this method doesn't itself stop the button from reacting to touches.
void WildcardButtonView::SetEnabledLook(bool enabled) {
  auto& button = *GetObject().Get<AnimatedButton>();
  theme::Dress(button, enabled ? theme::ButtonStyle::Blue : theme::ButtonStyle::Grey);
}

}  // namespace ui
