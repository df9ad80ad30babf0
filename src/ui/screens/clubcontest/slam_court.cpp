#include "ui/screens/clubcontest/slam_court.h"

#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using metagame::ClubSlamCourtState;

ClubSlamCourtView& ClubSlamCourtView::Create(theme::Parent parent, metagame::ClubSlamCourt court,
                                             std::string_view foreground, const LocalizedString& name,
                                             float scale) {
  const core::Vector2 size = core::Vector2{440, 380} * scale;
  RectTransform& whole = RectTransform::Create(std::string(core::Name(court)), &parent.transform);
  whole.SetSize({size.x, size.y + 110});
  whole.GetObject().Add<TouchArea>();
  auto& view = whole.GetObject().Add<ClubSlamCourtView>();
  view._court = court;
  theme::Pin(theme::CreateIcon(whole, foreground), {0.5f, 0}, {0, size.y / 2}, size).takesTouches = false;
  view._flag = &theme::Pin(theme::CreateIcon(whole, ""), {0, 1}, {197 * scale, -105}, {290, 210});
  view._flag->takesTouches = false;
  RectTransform& cloth = RectTransform::Create("Cloth", &view._flag->GetTransform());
  cloth.Fill(26, 82, 42, 12);
  theme::Lettering header = theme::Caption(theme::Tone::Player, 46).Capitals();
  view._header = &theme::CreateText(cloth, "", header);
  view._header->GetObject().name = "Prize";
  view._header->GetRect().Fill(0, 46, 0, 0);
  Text& caption = theme::CreateText(cloth, "", theme::Strong(core::Color::White, 32).Capitals());
  caption.GetRect().Fill(0, 2, 0, 58);
  Localizer::ApplyLocalization(&caption, name);
  return view;
}

void ClubSlamCourtView::SetupCourt(const metagame::ClubSlamCourtData& court, int64_t now) {
  const ClubSlamCourtState state = court.CourtState(now);
  SetInteractable(state != ClubSlamCourtState::Unavailable);
  _flag->sprite = Sprites::Find(state == ClubSlamCourtState::Available  ? "slam_flag_open"
                                : state == ClubSlamCourtState::TryAgain ? "slam_flag_again"
                                                                        : "slam_flag_done");
  if (state == ClubSlamCourtState::Available)
    Localizer::ApplyLocalization(_header.Get(), "club_slam_court_reward",
                                 {core::FormatNumber(court.WinnerReward.SlamPoints, "N0")});
  else
    Localizer::ApplyLocalization(_header.Get(), state == ClubSlamCourtState::TryAgain
                                                    ? "club_slam_court_again"
                                                    : "club_slam_court_done");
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
  view._doubled->GetRect().SetHints({.ignored = true});
  return view;
}

void ClubSlamRewardHolderView::SetupView(const metagame::ClubSlamMatchReward& reward,
                                         bool softCurrencyRewardEnabled) {
  _slamPoints = reward.SlamPoints;
  _coins->GetObject().SetActive(softCurrencyRewardEnabled);
  theme::CaptionOf(*_coins).SetText(core::FormatNumber(reward.SoftCurrency, "N0"));
  SetSpBooster(false);
}

void ClubSlamRewardHolderView::SetSpBooster(bool isDoubled) {
  _doubled->GetObject().SetActive(isDoubled);
  theme::Dress(*_points, theme::Strong(isDoubled ? theme::GainInk : theme::Ink, 58));
  Localizer::ApplyLocalization(_points.Get(), "club_slam_points_short",
                               {core::FormatNumber(_slamPoints * (isDoubled ? 2 : 1), "N0")});
}

}  // namespace ui
