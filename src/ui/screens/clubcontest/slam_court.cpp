/*
 * Shows a court of the slam with its flag, and a box with the rewards of a match. A court's
 * picture, name and own attribute are fixed in Create, while SetupCourt works out the state for a
 * given time and derives the flag, its texts and whether the court can be clicked. The reward box
 * remembers the undoubled points from SetupView, so that SetSpBooster can switch the doubled
 * display on and off. SetupView therefore has to come first.
 */
#include "ui/screens/clubcontest/slam_court.h"

#include "assets/factories/club_slam_assets_factory.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using metagame::ClubSlamCourtState;

namespace {

// A flag's picture, and the texts shown in place of the prize and the court's attribute. If a text is empty,
// nothing is replaced.
struct FlagLook {
  const char *Picture, *HeaderKey = "", *AttributeKey = "";
};
constexpr FlagLook FlagOf(ClubSlamCourtState state) {
  switch (state) {
    case ClubSlamCourtState::Available: return {"slam_flag_open"};
    case ClubSlamCourtState::TryAgain:
      return {"slam_flag_again", "club_slam_court_again", "club_slam_court_again_attribute"};
    // Covers Unavailable and any other state not named above. The look alone doesn't block clicks:
    // SetupCourt does that, and for Unavailable only.
    default: return {"slam_flag_done", "club_slam_court_done", "club_slam_court_done_attribute"};
  }
}

}  // namespace

ClubSlamCourtView& ClubSlamCourtView::Create(theme::Parent parent, metagame::ClubSlamCourt court,
                                             const assets::CourtTypeCustomization& look,
                                             const LocalizedString& name, float scale) {
  const core::Vector2 size = core::Vector2{440, 380} * scale;
  RectTransform& whole = RectTransform::Create(std::string(core::Name(court)), &parent.transform);
  // The extra 110 at the top makes room for the flag and doesn't scale. At a scale of 0.5 the
  // picture is 220 by 190 and the whole view 220 by 300.
  whole.SetSize({size.x, size.y + 110});
  whole.GetObject().Add<TouchArea>();
  auto& view = whole.GetObject().Add<ClubSlamCourtView>();
  view._court = court;
  theme::Pin(theme::CreateIcon(whole, look.Foreground), {0.5f, 0}, {0, size.y / 2}, size).takesTouches =
      false;
  // Only the flag's horizontal place follows the scale, to stay over the same point of the
  // picture. Its size is fixed because the texts on it have fixed sizes.
  view._flag = &theme::Pin(theme::CreateIcon(whole, ""), {0, 1}, {197 * scale, -105}, {319, 231});
  view._flag->takesTouches = false;
  RectTransform& cloth = RectTransform::Create("Cloth", &view._flag->GetTransform());
  // Leaves 244 by 128 of the flag's 319 by 231 for the texts. The margins in SetupCourt are
  // measured within these 128.
  cloth.Fill(29, 90, 46, 13);
  theme::Lettering header = theme::Caption(theme::Tone::Player, 46).Capitals();
  view._header = &theme::CreateText(cloth, "", header);
  view._header->GetObject().name = "Prize";
  view._type = &theme::CreateText(cloth, "", theme::Caption(theme::Tone::Player, 32).Capitals());
  Localizer::ApplyLocalization(view._type.Get(), name);
  view._attribute = &theme::CreateText(cloth, "", theme::Caption(theme::Tone::Player, 27));
  view._attribute->GetObject().name = "Attribute";
  view._attribute->GetRect().Fill(0, 6, 0, 92);
  // Kept for SetupCourt, since a flag with its own attribute text replaces this one only as long
  // as that state lasts.
  view._attributeKey = look.CourtAttributeNameKey;
  return view;
}

void ClubSlamCourtView::SetupCourt(const metagame::ClubSlamCourtData& court, int64_t now) {
  const ClubSlamCourtState state = court.CourtState(now);
  SetInteractable(state != ClubSlamCourtState::Unavailable);
  const FlagLook look = FlagOf(state);
  _flag->sprite = Sprites::Find(look.Picture);
  // Tests the first character, so an empty key means that the prize is shown. The keys are never
  // null, as FlagLook defaults them to empty strings.
  if (*look.HeaderKey)
    Localizer::ApplyLocalization(_header.Get(), look.HeaderKey);
  else
    Localizer::ApplyLocalization(_header.Get(), "club_slam_court_reward",
                                 {core::FormatNumber(court.WinnerReward.SlamPoints, "N0")});

  // The state's text wins over the court's own attribute. If both are empty, the line is hidden
  // and the other two texts share its room.
  const std::string_view attribute = *look.AttributeKey ? look.AttributeKey : std::string_view(_attributeKey);
  const bool hasAttribute = !attribute.empty();
  _attribute->GetObject().SetActive(hasAttribute);
  if (hasAttribute) Localizer::ApplyLocalization(_attribute.Get(), attribute);
  // With an attribute, the heights from top to bottom are 54 for the header, 36 for the type and
  // 30 for the attribute. Without one, the header grows to 68 (128 - 52 - 8) and the type to 42
  // (128 - 12 - 74).
  _header->GetRect().Fill(0, hasAttribute ? 70 : 52, 0, hasAttribute ? 4 : 8);
  _type->GetRect().Fill(0, hasAttribute ? 37 : 12, 0, hasAttribute ? 55 : 74);
}

ClubSlamRewardHolderView& ClubSlamRewardHolderView::Create(theme::Parent parent, std::string name,
                                                           std::string_view captionKey) {
  Image& box = theme::CreatePanel(parent, Size, Surface(theme::Ink.WithAlpha(0.08f), 32));
  box.GetObject().name = std::move(name);
  box.takesTouches = false;
  auto& view = box.GetObject().Add<ClubSlamRewardHolderView>();
  box.GetObject().Add<Column>(StackStyle{.spacing = 10, .padding = Padding::All(18)});
  const auto line = [&](Text& text, float height) { text.GetRect().SetHints({.preferred = {380, height}}); };
  line(CreateLocalizedText(box, captionKey, theme::Strong(theme::SoftInk, 36)), 44);
  view._points = &theme::CreateText(box, "", theme::Strong(theme::Ink, 58));
  view._points->GetObject().name = "Points";
  line(*view._points, 70);
  view._coins = &theme::CreateLabel(box, "coin", "", Surface(core::Color::Clear));
  view._coins->GetObject().name = "Coins";
  theme::Dress(theme::CaptionOf(*view._coins), theme::Strong(theme::Ink, 44));
  view._doubled = &theme::CreateBadge(box, "x2");
  // Takes the badge out of the column, where it would otherwise count as a fourth line and push
  // the others.
  view._doubled->GetRect().SetHints({.ignored = true});
  return view;
}

void ClubSlamRewardHolderView::SetupView(const metagame::ClubSlamMatchReward& reward,
                                         bool softCurrencyRewardEnabled) {
  _slamPoints = reward.SlamPoints;
  _coins->GetObject().SetActive(softCurrencyRewardEnabled);
  theme::CaptionOf(*_coins).SetText(core::FormatNumber(reward.SoftCurrency, "N0"));
  // Each new reward starts undoubled, and this call also writes the points. To show a booster,
  // call SetSpBooster(true) after SetupView, not before.
  SetSpBooster(false);
}

void ClubSlamRewardHolderView::SetSpBooster(bool isDoubled) {
  _doubled->GetObject().SetActive(isDoubled);
  theme::Dress(*_points, theme::Strong(isDoubled ? theme::GainInk : theme::Ink, 58));
  // Computed from the stored points each time, so repeated calls don't add up: 150 shows as 300
  // when doubled and as 150 again afterwards. The coins stay as they are.
  Localizer::ApplyLocalization(_points.Get(), "club_slam_points_short",
                               {core::FormatNumber(_slamPoints * (isDoubled ? 2 : 1), "N0")});
}

}  // namespace ui
