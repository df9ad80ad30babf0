/*
 * Loads the look of a boss mode event and dresses the event's card with it. The constructor sets
 * the game's own gradient first, so a record without a background leaves that one in place. The
 * card's icon is drawn at once, while its background follows when the load calls back.
 */
#include "ui/screens/bossmode/boss_mode_assets.h"

#include "assets/factories/asset_loader.h"
#include "engine/core/fields.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/events/event_card.h"
#include "ui/theme/colors.h"

FIELDS(ui::BossModeAssets, {"headerBackground", &R::HeaderBackground, json::Optional})

namespace ui {

BossModeAssets::BossModeAssets() {
  const core::Color colors[] = {theme::Rgb(0xF07A3C), theme::Rgb(0x8A2418), theme::Rgb(0x3A0A10)};
  HeaderBackground = core::Gradient::EvenlySpaced(colors);
}

BossModeAssetsPromise LoadBossModeAssets(const Services& services, const metagame::Asset& asset) {
  // The loader may be destroyed before its promise completes.
  const auto loader = core::Make<assets::AssetLoader>(services->AssetBundleLibrary);
  return loader->LoadAssets<BossModeAssets>(asset, "DefaultBossModeAssets");
}

void DressBossModeCard(EventCardView& card, const HubContext& hub, const metagame::EventItem& event) {
  // Every type but lucky_block gets the crown.
  const bool isGiant = event.Metadata["bossModeType"] != json::Value("lucky_block");
  theme::Place(theme::CreateIcon(card.Picture(), isGiant ? "crown" : "gift"), {10, 10}, {320, 320})
      .GetTransform()
      .SetLocalRotation(core::Quaternion::Euler({0, 0, -8}));
  const auto asset = metagame::Asset::Read(event.Metadata["customizationAsset"]);
  // Without an asset the card keeps the look it already has.
  if (asset.Empty()) return;
  // The callback holds a reference to the card, so the card owns it.
  card.Own(
      LoadBossModeAssets(hub.Services, asset)
          ->ApplyToCallback([&card, name = Localizer::Localize("boss_mode_event_name")](const auto& look) {
            if (look) card.SetLook(name, Fill::Of(look->HeaderBackground));
          }));
}

}  // namespace ui
