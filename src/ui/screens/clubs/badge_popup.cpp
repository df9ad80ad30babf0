/*
 * Offers club badges on two tabs. The controller's constructor builds both groups once from the
 * asset names and labels the tabs in the same order. A tap on a tab raises TabSelected, and
 * SwitchTab then gives the view the group with that index. The index alone links labels, groups
 * and highlight, so their orders must agree.
 */
#include "ui/screens/clubs/badge_popup.h"

#include "assets/factories/feature_assets.h"
#include "engine/ui/layout.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tab_bar.h"

namespace ui {

using metagame::ClubBadge;

ClubBadgePopupView::ClubBadgePopupView() {
  CellViewSize = {205, 200};  // four side by side
  // Room for the tabs: SetupTabs places a bar as high as LeastTouch one Gap below the header,
  // which adds up to this height.
  HeadHeight = theme::LeastTouch + theme::Gap;
}

void ClubBadgePopupView::BuildCell(ListSelectPopupViewCell& cell) {
  theme::CreateIcon(cell, "").GetRect().Fill(16, 14, 16, 14);
}

void ClubBadgePopupView::SetupCell(ListSelectPopupViewCell& cell, const ClubBadge& badge) {
  theme::IconOf(cell).sprite = ClubBadgeAndNameView::FindSprite(badge.ToString());
}

void ClubBadgePopupView::SetupTabs(std::span<const std::string_view> labelKeys) {
  RectTransform& bar = RectTransform::Create("Tabs", &Panel());
  bar.SetAnchors({0, 1}, {1, 1});
  bar.SetOffsets({theme::Margin, -HeaderHeight - theme::Gap - theme::LeastTouch},
                 {-theme::Margin, -HeaderHeight - theme::Gap});
  bar.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  // The count of tabs before the insertion is the new tab's index: 0, then 1. A second call would
  // go on counting from there.
  for (const std::string_view key : labelKeys)
    _tabs.emplace_back(
        &TabBarItemView::Create(bar, Localizer::Localize(key), int32_t(_tabs.size()), TabSelected));
}

void ClubBadgePopupView::SetActiveTab(int32_t activeIndex) {
  for (size_t i = 0; i < _tabs.size(); ++i) _tabs[i]->SetSelected(int32_t(i) == activeIndex);
}

ClubBadgePopupViewController::ClubBadgePopupViewController(const Services& services)
    : ListSelectPopupViewController(
          ClubBadgePopupView::Create<ClubBadgePopupView>("ClubBadgePopupView", "club_badge_title")) {
  const assets::ClubsAssets& looks = services->FeatureAssets->ClubBadges();
  std::vector<ClubBadge> badges, flags;
  // Pairs each icon with each background, the first icon's pairs first: 3 icons and 4 backgrounds
  // give 12 badges.
  for (const assets::NamedSprite& icon : looks.Badges)
    for (const assets::NamedSprite& background : looks.BadgeBackgrounds)
      badges.emplace_back(icon.Name, background.Name);
  for (const assets::NamedSprite& flag : looks.CountryBadges)
    flags.emplace_back(flag.Name, looks.BadgeWhiteBackground.Name);
  _categories = {std::move(badges), std::move(flags)};
  static constexpr std::string_view labels[] = {"club_badge_tab_badges", "club_badge_tab_flags"};
  TView().SetupTabs(labels);
  TView().SetActiveTab(_activeIndex);
  TView().TabSelected.Add<&ClubBadgePopupViewController::SwitchTab>(this);
}

void ClubBadgePopupViewController::SwitchTab(int32_t index) {
  // Stores the new index first, as GetElements reads it below. A tap on the active tab changes
  // nothing.
  if (std::exchange(_activeIndex, index) == index) return;
  TView().SetupElements(GetElements());
  TView().SetActiveTab(index);
}

std::shared_ptr<ClubBadgePopupViewController> CreateClubBadgePopupViewController(const Services& services) {
  return core::Make<ClubBadgePopupViewController>(services);
}

}  // namespace ui
