#include "ui/screens/popabarrel/reward_track.h"

#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/rewards_scroller.h"
#include "ui/screens/rewards/bag_content_view.h"

namespace ui {

using metagame::MilestoneReward;
using metagame::MinigameMilestone;
using metagame::MinigameProgression;
using metagame::RewardKind;

// Returns the id for the reward's card: its own, or a general one for its kind.
static std::string GetRewardId(const MilestoneReward& reward) {
  if (!reward.FixedRewardID.empty()) return reward.FixedRewardID;
  switch (reward.RewardKind) {
    case RewardKind::Characters: return "unique";
    case RewardKind::ItemCommon: return "common";
    case RewardKind::ItemRare: return "rare";
    case RewardKind::ItemEpic: return "epic";
    default: return "surprise_reward";
  }
}

// Milestones of the type "empty" aren't shown, and the track ends after the last one that is.
static size_t CountShown(const MinigameProgression& track) {
  return size_t(std::ranges::count_if(track.Milestones, [](const auto& one) { return one.Type != "empty"; }));
}

PopABarrelRewardTrackCell::Place PopABarrelRewardTrackCell::Place::Of(const MinigameProgression& track,
                                                                      size_t index) {
  const MinigameMilestone& milestone = track.Milestones[index];
  const int32_t xp = milestone.RequiredXP;
  Place place{.UnlockXp = xp,
              .MaximumXp = xp,
              .LevelNumber = track.GetLevelForXp(xp) + 1,
              .IsLevel = milestone.IsLevel(),
              .IsLast = index + 1 >= CountShown(track)};
  if (index > 0) place.MinimumXp = xp - (xp - track.Milestones[index - 1].RequiredXP) / 2;
  if (!place.IsLast) place.MaximumXp = xp + (track.Milestones[index + 1].RequiredXP - xp) / 2;
  return place;
}

float PopABarrelRewardTrackCell::WidthFor(size_t rewards) {
  constexpr float one = 300, two = 500, three = 700;
  return rewards == 1 ? one : rewards == 2 ? two : three;
}

PopABarrelRewardTrackCell& PopABarrelRewardTrackCell::Create(theme::Parent parent, const Place& place) {
  constexpr float way = 30, wayAt = 148;
  RectTransform& rect = RectTransform::Create("PopABarrelRewardTrackCell", &parent.transform);
  rect.Fill();
  auto& view = rect.GetObject().Add<PopABarrelRewardTrackCell>();
  view._place = place;

  view._card = &theme::CreatePanel(rect, {}, theme::DarkPanel);
  view._card->GetRect().Fill(12, 204, 12, 0);
  view._card->takesTouches = false;
  Image& shade = theme::CreatePanel(*view._card, {}, Surface(theme::Shade.WithAlpha(0.45f), 36));
  shade.GetRect().Fill();
  shade.takesTouches = false;
  view._fade = &shade.GetObject();

  const auto half = [&](float from, float to, bool isShown) {
    Bar& bar = theme::CreateProgressBar(rect, theme::Tone::Orange);
    bar.GetRect().SetAnchors({from, 0}, {to, 0});
    bar.GetRect().SetOffsets({-12, wayAt - way / 2}, {12, wayAt + way / 2});
    bar.GetObject().SetActive(isShown);
    return &bar;
  };
  view._firstHalf = half(0, 0.5f, !place.IsStart());
  view._secondHalf = half(0.5f, 1, !place.IsLast || place.IsStart());

  constexpr float disc = 96;
  Image& stop =
      theme::Pin(theme::CreatePanel(rect, {}, Surface(theme::Tone::Orange.Fill(), disc / 2).Border(7)),
                 {0.5f, 0}, {0, wayAt}, {disc, disc});
  stop.takesTouches = false;
  const auto sign = [&stop](const char* icon) {
    return &theme::Place(theme::CreateIcon(stop, icon), {}, {56, 56}).GetObject();
  };
  view._checked = sign("check");
  view._locked = sign("lock");
  view._waiting = sign("gift");

  view._levelText = &theme::Pin(theme::CreateText(rect, "", theme::Strong(core::Color::White, 38)), {0.5f, 0},
                                {0, 70}, {280, 46});
  view._requiredXp = &theme::Pin(theme::CreateText(rect, "", theme::Strong(theme::PaleGold, 34)), {0.5f, 0},
                                 {0, 26}, {280, 42});
  Localizer::ApplyLocalization(view._requiredXp.Get(), "experience_points_label", {place.UnlockXp});
  view._claimButton = &theme::Pin(CreateTextButton(rect, "Claim", "claim", theme::ButtonStyle::Green),
                                  {0.5f, 0}, {0, 48}, {260, 96});
  view._claimButton->Clicked.Add<&PopABarrelRewardTrackCell::ClaimClicked>(&view);
  if (place.IsStart())
    CreateLocalizedText(*view._card, "pop_a_barrel_start_here", theme::Title(52).Wrapped())
        .GetRect()
        .Fill(20, 20, 20, 20);
  return view;
}

void PopABarrelRewardTrackCell::SetRewards(const Services& services,
                                           std::span<const MilestoneReward> rewards) {
  constexpr float room = 200, least = 220;
  for (size_t i = 0; i < rewards.size() && rewards.size() <= 3; ++i) {
    SquareCardView& card =
        GetSquareRewardInfoCard(*_card, services, GetRewardId(rewards[i]), rewards[i].Amount,
                                [this](const ShopBagsInfo& bag) { BagClicked(bag); });
    const float at = (float(i) - float(rewards.size() - 1) / 2) * room;
    theme::Place(card, {at, 0}, {least, least}).GetTransform().SetSiblingIndex(0);
  }
  Image& rays = theme::CreateIcon(*_card, "rays");
  rays.color = core::Color::White.WithAlpha(0.8f);
  theme::Place(rays, {}, {420, 420}).GetTransform().SetSiblingIndex(0);
  _rays = &rays.GetObject();
  Image& count = theme::CreateBadge(_waiting->GetTransform(), std::to_string(rewards.size()));
  theme::Pin(count, {1, 1}, {8, 8}, {44, 44});
  theme::CaptionOf(count).SetSize(28);
}

void PopABarrelRewardTrackCell::SetCurrentXp(int32_t xp, bool claimed) {
  const auto fill = [xp](int32_t from, int32_t to) {
    return xp <= from ? 0 : xp < to ? float(xp - from) / float(to - from) : 1;
  };
  _firstHalf->value = fill(_place.MinimumXp, _place.UnlockXp);
  _secondHalf->value = fill(_place.UnlockXp, _place.MaximumXp);
  const bool isReached = xp >= _place.UnlockXp, isDone = claimed || _place.IsStart();
  const bool isClaimable = isReached && !isDone;
  _card->surface = isClaimable ? theme::CardSurface(theme::Tone::Orange) : theme::DarkPanel;
  _fade->SetActive(isReached && isDone);
  _checked->SetActive(isReached && isDone);
  _locked->SetActive(!isReached);
  _waiting->SetActive(isClaimable);
  _rays->SetActive(isClaimable);
  _claimButton->GetObject().SetActive(isClaimable);
  _requiredXp->GetObject().SetActive(!isClaimable);
  _levelText->GetObject().SetActive(!isClaimable && (_place.IsLevel || claimed));
  if (claimed && !_place.IsStart())
    Localizer::ApplyLocalization(_levelText.Get(), "claimed_exclamation");
  else
    Localizer::ApplyLocalization(_levelText.Get(), "level_label", {_place.LevelNumber});
}

PopABarrelRewardTrackScrollView& PopABarrelRewardTrackScrollView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("PopABarrelRewardTrackScrollView", &parent.transform);
  rect.Fill();
  auto& view = rect.GetObject().Add<PopABarrelRewardTrackScrollView>();
  view._scroller = &RewardsScroller::Create(rect, PopABarrelRewardTrackCell::WidthFor(1));
  view._scroller->GetScroll().spacing = 0;  // the bar continues from cell to cell
  view._scroller->SetCellSizeGetter([&view](int index) {
    return PopABarrelRewardTrackCell::WidthFor(
        index == 0 ? 1 : view._track.Milestones[size_t(index)].Rewards.size());
  });
  rect.Resized.Add<&PopABarrelRewardTrackScrollView::OnResized>(&view);
  return view;
}

void PopABarrelRewardTrackScrollView::PlaceInMiddle() {
  RecyclingList& list = _scroller->GetScroll();
  float room = list.GetRect().Size().x;
  for (size_t i = 0; i < _cells.size(); ++i) room -= _scroller->GetCellViewSize(list, int(i));
  list.insetStart = std::max(room / 2, list.insetEnd);
}

void PopABarrelRewardTrackScrollView::OnResized() {
  PlaceInMiddle();
  _scroller->RefreshData();
}

void PopABarrelRewardTrackScrollView::SetupProgression(const Services& services,
                                                       const MinigameProgression& progression) {
  MinigameProgression track{.CurrentXP = progression.CurrentXP,
                            .Milestones = {{.RequiredXP = 0, .Type = "level"}}};
  for (const MinigameMilestone* milestone : progression.GetRewardTrackMilestones())
    track.Milestones.push_back(*milestone);
  const bool isNew = track.Milestones.size() != _track.Milestones.size();
  _services = services;
  _track = std::move(track);
  if (isNew) {
    _cells.assign(_track.Milestones.size(), {});
    PlaceInMiddle();
    _scroller->Setup(int(_cells.size()), [this](core::Transform& holder, int index) -> core::Behaviour& {
      return CreateCell(holder, size_t(index));
    });
  }
  _scroller->GetScroll().Jump(_track.GetMilestoneIndex(), {.seconds = 0.5f});
  for (size_t i = 0; i < _cells.size(); ++i)
    if (_cells[i]) _cells[i]->SetCurrentXp(_track.CurrentXP, _track.Milestones[i].Claimed);
}

core::Behaviour& PopABarrelRewardTrackScrollView::CreateCell(core::Transform& holder, size_t index) {
  const MinigameMilestone& milestone = _track.Milestones[index];
  auto& cell = PopABarrelRewardTrackCell::Create(holder, PopABarrelRewardTrackCell::Place::Of(_track, index));
  if (milestone.Type == "empty") {
    for (core::Transform& part : cell.GetTransform().Children()) part.GetObject().SetActive(false);
    return cell;
  }
  cell.SetRewards(_services, milestone.Rewards);
  cell.SetCurrentXp(_track.CurrentXP, milestone.Claimed);
  Own(cell.ClaimClicked.Add([this, xp = milestone.RequiredXP] { ClaimClicked(xp); }));
  cell.BagClicked.Add<&PopABarrelRewardTrackScrollView::BagClicked>(this);
  _cells[index] = &cell;
  return cell;
}

}  // namespace ui
