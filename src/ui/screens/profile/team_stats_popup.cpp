/*
 * Builds a popup with the strength of the active deck in a player's profile: a stage with the
 * name, picture, champion and deck power, and a grid with a row for each attribute worth showing.
 * CreateProfileTeamStatsViewController makes the view, wraps it in a controller and fills it
 * before returning it. Setup adds widgets without removing earlier ones, so it suits one call per
 * view.
 */
#include "ui/screens/profile/team_stats_popup.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_profile_client.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/player_row.h"

namespace ui {

ProfileTeamStatsView& ProfileTeamStatsView::Create() {
  auto& view = PopupView::Create<ProfileTeamStatsView>("ProfileTeamStatsView", "deck_power_label");
  view.CloseOnBackgroundTouch();
  return view;
}

void ProfileTeamStatsView::Setup(const Services& services, const metagame::MetagamePlayerProfile& profile) {
  // The profile must come with an active deck, as it is dereferenced before anything is built.
  const metagame::Deck& deck = *profile.ActiveDeck;
  const ItemAttributeData::Config& config = services->Configs->AttributesConfig;
  Image& stage = theme::CreatePanel(Panel(), {873, 330}, theme::CardSurface(theme::Tone::Common));
  stage.takesTouches = false;
  theme::Pin(theme::CreateIcon(stage, "glow"), {1, 0.5f}, {-190, 0}, {318, 318});
  Image& champion = theme::Pin(theme::CreateIcon(stage, ""), {1, 0}, {-190, 161}, {310, 310});
  champion.sprite = services->ItemAssets->GetCharacterSprite(deck.CharacterItemId());
  theme::Pin(PlayerPictureView::Create(stage, 120), {0, 1}, {94, -94}, {120, 120})
      .Setup(services, profile.ProviderUserPicURL, profile.VIPTier, deck.CharacterItemId());
  Text& name = theme::CreateText(stage, "", theme::Strong(core::Color::White, 48).At(Align::Left));
  // Turned off before the text goes in, so that characters in a player's name aren't taken for
  // tags.
  name.SetTags(false);
  name.SetText(profile.Name);
  name.GetRect().Fill(176, 190, 340, 50);
  Text& power = theme::CreateText(stage, core::FormatNumber(deck.GetDeckPower(*config), "N0"),
                                  theme::Number(110).At(Align::Left));
  power.GetRect().Fill(34, 20, 340, 180);

  RectTransform& rows = RectTransform::Create("Attributes", &Panel());
  // Two cells of 428 and the gap of 17 add up to 873, the width of the stage.
  rows.GetObject().Add<Grid>(GridStyle{.columns = 2, .cell = {428, 120}, .spacing = {17, 14}});
  const float slowdownFactor = services->Caches->PlayerCache->SlowdownFactor();
  for (const ItemAttributeData& attribute :
       GetDeckAttributes(deck, config, metagame::AttributeSelect::Regular)) {
    // Skipped before a row is created, so the grid closes up and leaves no empty cell.
    if (!attribute.IsRelevantToDisplay()) continue;
    auto& row = UpgradeableAttributeView::Create(rows, UpgradeableAttributeView::Ground::Light);
    row.MakeNarrow();
    // The row shows the lineup's present number only; no other value is passed to compare it with.
    row.SetupAttribute(attribute, {.Current = LineupNumber(attribute, slowdownFactor)});
    row.SetupTooltip(GetTransform());
  }
}

std::shared_ptr<PopupViewController<ProfileTeamStatsView>> CreateProfileTeamStatsViewController(
    const Services& services, const metagame::MetagamePlayerProfile& profile) {
  const auto popup = core::Make<PopupViewController<ProfileTeamStatsView>>(ProfileTeamStatsView::Create());
  popup->TView().Setup(services, profile);
  return popup;
}

}  // namespace ui
