/*
 * Draws the banner above the slam: the player's club on the left, and on the right a podium with
 * up to five clubs of its group. Both Create methods build all widgets once, and the Setup methods
 * later only refill, show or hide them. The banner remembers the id and colours of the player's
 * club, and uses them to light that club's step when the cycle is set up. SetupClub therefore has
 * to run before SetupCycle.
 */
#include "ui/screens/clubcontest/info_ticker.h"

#include "engine/ui/layout.h"
#include "metagame/model/clubs/club.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"

namespace ui {

using metagame::ClubSlamResult;
using theme::Tone;

namespace {

struct PodiumRankStyle {
  const Tone* Look;
  float Height;
};
// Indexed by rank minus one, from the highest step to the lowest. The length of the table also
// sets how many club views the banner creates, so a new entry needs room on the stage.
constexpr PodiumRankStyle kPodium[] = {
    {&Tone::Gold, 142}, {&Tone::Silver, 120}, {&Tone::Bronze, 104}, {&Tone::Common, 86}, {&Tone::Common, 76}};

}  // namespace

ClubSlamPodiumClubView& ClubSlamPodiumClubView::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("PodiumClub", &parent.transform);
  whole.SetSize(Size);
  auto& view = whole.GetObject().Add<ClubSlamPodiumClubView>();
  view._light = &theme::CreatePanel(whole, {}, {});
  // The light and the step let touches through, so that a tap on a club still reaches the button
  // behind the podium.
  view._light->takesTouches = false;
  view._light->GetRect().Fill();
  view._step = &theme::CreatePanel(whole, {}, {});
  view._step->takesTouches = false;
  // The step stands on the bottom edge and grows upwards with its height. Points, rank, badge and
  // arrow are its children, so they move along with it.
  view._step->GetRect().SetAnchors({0.5f, 0}, {0.5f, 0});
  view._step->GetRect().SetPivot({0.5f, 0});
  view._points = &theme::CreateText(*view._step, "", theme::Strong(theme::Navy, 26));
  view._points->GetObject().name = "Points";
  view._points->GetRect().SetAnchors({0, 1}, {1, 1});
  view._points->GetRect().SetOffsets({2, -42}, {-2, -6});
  view._rank = &theme::CreateText(*view._step, "", theme::Caption(Tone::Player, 40));
  view._rank->GetRect().SetAnchors({0, 0}, {1, 0});
  view._rank->GetRect().SetOffsets({0, 0}, {0, 42});
  view._badge = &theme::Pin(theme::CreateIcon(*view._step, ""), {0.5f, 1}, {0, 34}, {64, 64});
  view._change = &theme::Pin(theme::CreateIcon(*view._step, "up"), {1, 1}, {-12, 12}, {26, 26});
  return view;
}

void ClubSlamPodiumClubView::Setup(const metagame::ClubSlamPodiumClub& club, const core::Gradient* light) {
  // Ranks outside the table borrow the nearest style: rank 7 gives index 6, which is clamped to 4
  // and so to a height of 76. The text below still shows the real rank.
  const PodiumRankStyle& style = kPodium[std::clamp<int32_t>(club.Rank - 1, 0, std::size(kPodium) - 1)];
  _light->GetObject().SetActive(light != nullptr);
  // Only the two ends of the gradient are used, and they are made translucent so that the ground
  // shows through.
  if (light)
    _light->surface = Surface({light->Evaluate(0).WithAlpha(0.75f), light->Evaluate(1).WithAlpha(0.45f)}, 20);
  _step->surface = Surface(style.Look->Fill()).Round(14, 0);
  _step->GetRect().SetSize({80, style.Height});
  _badge->sprite = ClubBadgeAndNameView::FindSprite(club.Badge.ToString());
  _points->SetText(MetagameUtil::FormatBigNumber(club.SlamPoints, 1));
  _rank->SetText(std::to_string(club.Rank));
  const bool isMoving = club.CurrentResult != ClubSlamResult::Remain;
  _change->GetObject().SetActive(isMoving);
  // A club that stays needs no arrow. The hidden one keeps its old sprite until the club moves
  // again.
  if (!isMoving) return;
  const bool isPromoted = club.CurrentResult == ClubSlamResult::Promoted;
  _change->sprite = Sprites::Find(isPromoted ? "up" : "down");
  _change->color = isPromoted ? theme::Gain : Tone::Red.light;
}

ClubSlamInfoTickerView& ClubSlamInfoTickerView::Create(theme::Parent parent) {
  Image& ground = theme::CreatePanel(
      parent, Size,
      Surface({theme::Rgb(0x2F7BFF), theme::Rgb(0x164FB8)}, 36).Gloss(0.14f).Base(8, theme::Navy));
  ground.GetObject().name = "ClubSlamInfoTickerView";
  auto& view = ground.GetObject().Add<ClubSlamInfoTickerView>();
  // Takes the left and top edges, as distances from the banner's upper left corner, and turns them
  // into the centre that Pin expects. The name, at 182 and 22 with a size of 330 by 62, is centred
  // at (347, -53).
  const auto text = [&](const theme::Lettering& lettering, float left, float top, core::Vector2 size) {
    return &theme::Pin(theme::CreateText(ground, "", lettering), {0, 1},
                       {left + size.x / 2, -top - size.y / 2}, size);
  };
  const core::Color white = core::Color::White;
  view._badge = &theme::Pin(theme::CreateIcon(ground, ""), {0, 1}, {90, -112}, {156, 156});
  theme::Lettering name = theme::Caption(Tone::Player, 46).At(Align::Left);
  name.style.leastScale = 0.55f;  // clubs choose long names
  view._name = text(name, 182, 22, {330, 62});
  view._name->GetObject().name = "Club";
  // Club names are chosen by players, so anything in them that looks like markup must appear as
  // typed.
  view._name->SetTags(false);
  view._division = text(theme::Strong(theme::Pale, 36).At(Align::Left), 182, 84, {330, 48});
  view._division->GetObject().name = "Division";

  // The countdown and the status text lie in the same pill, and SetupCycle shows one of them at a
  // time. Centred at 349 and 334 wide, the pill starts at 182, in line with the name.
  Image& time = theme::Pin(theme::CreatePanel(ground, {}, Surface(theme::Night.WithAlpha(0.7f), 29)), {0, 1},
                           {349, -173}, {334, 58});
  time.takesTouches = false;
  view._countdown = &DateCountdown::Create(time.GetTransform(), 30);
  view._countdown->SetLabel(Localizer::Localize("ends_in_colon"));
  view._status = &theme::CreateText(time, "", theme::Strong(white, 34));
  view._status->GetObject().name = "Status";
  view._status->GetRect().Fill(16, 0, 16, 0);
  // Both labels are 240 wide. With left edges at 28 and 276 they span 28 to 268 and 276 to 516,
  // which leaves a gap of 8 and ends level with the pill above.
  const auto way = [&](const char* name, const char* arrow, core::Color color, float left) {
    Image& label = theme::CreateLabel(ground, arrow, "", Surface(core::Color::Clear));
    label.GetObject().name = name;
    label.GetObject().Get<Row>()->SetStyle({.spacing = 10, .align = 0});
    theme::IconOf(label).color = color;
    theme::IconOf(label).GetRect().SetSize({36, 36});
    theme::Dress(theme::CaptionOf(label), theme::Strong(white, 30));
    theme::CaptionOf(label).GetRect().SetHints({.shrinksFirst = true});
    return &theme::Pin(label, {0, 1}, {left + 120, -230}, {240, 44});
  };
  view._promote = way("Promote", "up", theme::Gain, 28);
  view._demote = way("Demote", "down", Tone::Red.light, 276);

  Image& stage = theme::CreatePanel(ground, {}, Surface(theme::Night.WithAlpha(0.45f), 28));
  stage.GetObject().name = "Podium";
  // The centre lies 269.5 from the right edge and half the width is 249.5, which leaves a margin
  // of 20. The left edge falls at 526, just clear of the labels that end at 516.
  theme::Pin(stage, {1, 0.5f}, {-269.5f, 0}, {499, 220});
  stage.GetObject().Add<AnimatedButton>().Clicked.Add<&ClubSlamInfoTickerView::PodiumClicked>(&view);
  view._podium = &stage.GetRect();
  view._noRankings =
      &CreateLocalizedText(stage, "club_slam_no_podium", theme::Strong(theme::Pale, 36).Wrapped());
  view._noRankings->GetRect().Fill(30, 10, 30, 10);
  // Each view is 92 wide and the next begins 96 further on, so 4 remain between them. The first
  // spans 11.5 to 103.5 and the fifth 395.5 to 487.5, which leaves 11.5 free at both ends of the
  // 499 wide stage.
  for (size_t i = 0; i < std::size(kPodium); ++i)
    view._clubs.push_back(&theme::Pin(ClubSlamPodiumClubView::Create(stage), {0, 0.5f},
                                      {57.5f + 96 * float(i), 0}, ClubSlamPodiumClubView::Size));
  return view;
}

void ClubSlamInfoTickerView::SetupClub(const metagame::ClubSummary& club, std::string_view divisionKey,
                                       core::Gradient colors) {
  // The id and the colours are only stored here. Steps already on show keep their light until
  // SetupCycle runs again.
  _clubId = club.Id;
  _clubColors = std::move(colors);
  _badge->sprite = ClubBadgeAndNameView::FindSprite(club.Badge);
  _name->SetText(club.Name);
  Localizer::ApplyLocalization(_division.Get(), divisionKey);
}

void ClubSlamInfoTickerView::SetupLevelling(std::string_view nextDivisionKey,
                                            std::string_view previousDivisionKey) {
  // Each key is paired with its own arrow. A club in the top division, with no next key, is left
  // with the downward one alone.
  for (const auto& [way, key] : {std::pair(_promote, nextDivisionKey), {_demote, previousDivisionKey}}) {
    way->GetObject().SetActive(!key.empty());
    if (!key.empty()) Localizer::ApplyLocalization(&theme::CaptionOf(*way), key);
  }
}

void ClubSlamInfoTickerView::SetupCycle(const metagame::ClubSlamCycle& cycle,
                                        metagame::ClubSlamStatus status) {
  using enum metagame::ClubSlamStatus;
  _countdown->GetObject().SetActive(status == Running);
  _status->GetObject().SetActive(status != Running);
  if (status != Running)
    Localizer::ApplyLocalization(_status.Get(), status == CalculatingResults
                                                    ? "club_slam_calculating_results"
                                                    : "clubs_club_league_cycle_finished");
  // Without a cycle the podium stays empty even if a group is present. This test also guards the
  // loop below, which reads the group only when it holds.
  const bool hasPodium = status != NoCycle && cycle.Group;
  _noRankings->GetObject().SetActive(!hasPodium);
  for (size_t i = 0; i < _clubs.size(); ++i) {
    // Clubs are taken in list order, not sorted by rank. A group of three hides the last two
    // views, and of a group of eight only the first five clubs appear.
    const bool isThere = hasPodium && i < cycle.Group->Clubs.size();
    _clubs[i]->GetObject().SetActive(isThere);
    if (isThere)
      _clubs[i]->Setup(cycle.Group->Clubs[i], cycle.Group->Clubs[i].Id == _clubId ? &_clubColors : nullptr);
  }
}

// Changes the time alone; whether the countdown can be seen is decided by SetupCycle.
void ClubSlamInfoTickerView::SetRemainingTime(int64_t seconds) { _countdown->SetRemainingTime(seconds); }

}  // namespace ui
