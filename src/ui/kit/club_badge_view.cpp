/*
 * Fills a label with a club's badge and name, or with a dimmed shield and a localized text. Badge
 * sprites come from one replaceable lookup that all views share.
 */
#include "ui/kit/club_badge_view.h"

#include "ui/kit/localization/localizer.h"

namespace ui {

// The lookup is created on first use and finds the plain shield for any badge until ProvideBadges
// replaces it.
static ClubBadgeAndNameView::Badges& ProvidedBadges() {
  static ClubBadgeAndNameView::Badges badges = [](std::string_view) { return Sprites::Find("shield"); };
  return badges;
}

ClubBadgeAndNameView& ClubBadgeAndNameView::Create(theme::Parent parent, const Surface& ground) {
  Image& label = theme::CreateLabel(parent, "shield", "", ground);
  label.GetObject().name = "Club";
  auto& view = label.GetObject().Add<ClubBadgeAndNameView>();
  view._badge = &theme::IconOf(label);
  view._name = &theme::CaptionOf(label);
  TextStyle style = view._name->Style();
  style.leastScale = 0.55f;  // players choose long names
  view._name->SetStyle(style);
  view._name->GetRect().SetHints({.least = {0, -1}, .shrinksFirst = true});
  return view;
}

std::shared_ptr<Sprite> ClubBadgeAndNameView::FindSprite(std::string_view badge) {
  return ProvidedBadges()(badge);
}
// Badges already shown keep their sprites. The function must not be empty, since FindSprite calls
// it unchecked.
void ClubBadgeAndNameView::ProvideBadges(Badges badges) { ProvidedBadges() = std::move(badges); }

void ClubBadgeAndNameView::SetupClubInfo(std::string_view clubName, std::string_view badge) {
  _badge->sprite = FindSprite(badge);
  // Undoes the dimming that SetupNoClub leaves on a reused view.
  _badge->color = core::Color::White;
  // Players choose the names, so tags in them are not to be interpreted.
  _name->SetTags(false);
  _name->SetText(clubName);
}

void ClubBadgeAndNameView::SetupNoClub() {
  _badge->sprite = Sprites::Find("shield");
  _badge->color = core::Color::White.WithAlpha(0.35f);
  Localizer::ApplyLocalization(_name.Get(), "club_no_club");
}

}  // namespace ui
