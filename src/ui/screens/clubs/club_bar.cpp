/*
 * Lays out a club's summary as a bar: badge on the left, name above member count in the middle,
 * trophies and league on the right. Create makes the empty widgets, Setup fills them for a club,
 * and UpdateCount alone controls the pill that counts applications.
 */
#include "ui/screens/clubs/club_bar.h"

#include "engine/core/format.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

ClubInfoBarView& ClubInfoBarView::Create(theme::Parent parent) {
  // The texts' margins: the badge covers 12 to 160 from the left, and the trophies reach 260 from
  // the right.
  constexpr float left = 174, right = 270;
  Image& ground =
      theme::CreatePanel(parent, {}, Surface(theme::PanelHeader.fill, 36).Gloss(0.14f).Base(8, theme::Navy));
  ground.GetObject().name = "ClubInfoBar";
  ground.GetRect().SetHints({.least = {-1, Height}, .preferred = {-1, Height}, .flexible = {1, -1}});
  auto& bar = ground.GetObject().Add<ClubInfoBarView>();
  bar._badge = &theme::Pin(theme::CreateIcon(ground, ""), {0, 0.5f}, {86, 0}, {148, 148});
  bar._name = &theme::CreateText(ground, "", theme::Caption(theme::Tone::Player, 48).At(Align::Left));
  // The name is free text, so anything in it that looks like a tag is shown as written.
  bar._name->SetTags(false);
  bar._name->GetObject().name = "Name";
  bar._name->GetRect().Fill(left, 82, right, 18);
  bar._members = &theme::CreateText(ground, "", theme::Strong(theme::Pale, 36).At(Align::Left));
  bar._members->GetObject().name = "Members";
  bar._members->GetRect().SetAnchors({0, 0}, {1, 0});
  bar._members->GetRect().SetOffsets({left, 26}, {-right, 80});
  bar._trophies = &theme::CreateLabel(ground, "trophy", "");
  theme::Dress(theme::CaptionOf(*bar._trophies), theme::Strong(core::Color::White, 44));
  bar._league = &theme::Pin(theme::CreateText(ground, "", theme::Strong(theme::Pale, 34)), {1, 0.5f},
                            {-145, -44}, {230, 48});
  bar._league->GetObject().name = "League";
  bar._requests =
      &theme::Pin(theme::CreatePill(ground, "", theme::Tone::Orange), {1, 0}, {-405, 43}, {236, 48});
  theme::Dress(theme::CaptionOf(*bar._requests), theme::Caption(theme::Tone::Orange, 28));
  return bar;
}

void ClubInfoBarView::Setup(const metagame::ClubSummary& club, int32_t memberCapacity,
                            const LocalizedString& league) {
  _badge->sprite = ClubBadgeAndNameView::FindSprite(club.Badge);
  _name->SetText(club.Name);
  Localizer::ApplyLocalization(_members.Get(), "club_member_count", {club.MemberCount, memberCapacity});
  theme::CaptionOf(*_trophies).SetText(core::FormatNumber(club.Trophies, "N0"));
  const bool hasLeague = !league.Text.empty();
  // Placed anew on each Setup, since the league may come or go. With a league, the trophies move
  // up 24 and end 14 below the middle, while the league begins 20 below it; without one, they are
  // centred.
  theme::Pin(*_trophies, {1, 0.5f}, {-145, hasLeague ? 24.f : 0.f}, {230, 76});
  _league->GetObject().SetActive(hasLeague);
  Localizer::ApplyLocalization(_league.Get(), league);
  // Clears the count of the club shown before, so UpdateCount has to be called after Setup, not
  // before.
  UpdateCount(0);
}

void ClubInfoBarView::UpdateCount(int32_t requests) {
  // Zero hides the pill, and its text is still set.
  _requests->GetObject().SetActive(requests > 0);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_requests), "club_new_applications", {requests});
}

}  // namespace ui
