/*
 * Builds a banner with a portrait at each end and a localized invitation between them. Create
 * leaves the portraits without pictures, so Setup must follow to fetch two fixed champions' cards.
 */
#include "ui/screens/clubs/club_banner.h"

#include "assets/factories/item_assets_factory.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

ClubCreateBanner& ClubCreateBanner::Create(theme::Parent parent, std::string_view textKey) {
  constexpr float picture = 180;
  Image& ground = theme::CreatePanel(parent, {873, Height}, theme::DarkPanel);
  ground.GetObject().name = "Banner";
  ground.takesTouches = false;
  ground.GetRect().SetHints({.least = {-1, Height}, .preferred = {-1, Height}, .flexible = {1, -1}});
  auto& banner = ground.GetObject().Add<ClubCreateBanner>();
  banner._leftImage = &theme::CreatePortrait(ground, "", picture, theme::Tone::Orange);
  // The centre lies at 180 / 2 + 22 = 112, so the portrait covers 22 to 202 from the edge. The
  // text starts at 224, which leaves the same gap of 22.
  theme::Pin(*banner._leftImage, {0, 0.5f}, {picture / 2 + 22, 0}, {picture, picture});
  banner._rightImage = &theme::CreatePortrait(ground, "", picture, theme::Tone::Violet);
  theme::Pin(*banner._rightImage, {1, 0.5f}, {-picture / 2 - 22, 0}, {picture, picture});
  theme::Lettering words = theme::Title(50).Wrapped();
  // Lets a long translation shrink to 0.6 of its size, from 50 to 30, to fit between the
  // portraits.
  words.style.leastScale = 0.6f;
  CreateLocalizedText(ground, textKey, words).GetRect().Fill(picture + 44, 16, picture + 44, 16);
  return banner;
}

void ClubCreateBanner::Setup(const Services& services) {
  const assets::ItemAssetsFactory& champions = *services->ItemAssets;
  _leftImage->sprite = champions.GetCharacterCardSprite("53172691-7421-4652-81ea-b91be4bd8fe5");
  _rightImage->sprite = champions.GetCharacterCardSprite("769722e0-5795-4a8e-8ae3-0ef6a259a185");
}

}  // namespace ui
