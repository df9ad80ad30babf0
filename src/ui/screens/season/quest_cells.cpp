/*
 * Builds the widgets of the quests tab: prize pictures, quest cards, strips and section titles. A
 * static Create makes the widget tree once with empty contents; the setup methods fill it and can
 * run again with other data, so they switch parts off as well as on. For a card, Setup stores the
 * data and then goes through SetupRewards, PlaceRewards and Celebrate, which rely on that copy and
 * on the sizes just set. Clicks leave as events that carry the cell, whose data a listener gets
 * through Quest. Strips and titles keep a countdown callback that their Update polls.
 */
#include "ui/screens/season/quest_cells.h"

#include "engine/core/format.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/purchase_loading_modal.h"

namespace ui {

using core::Color;
using theme::Pin;
using theme::Rgb;
using theme::Tone;

namespace {

constexpr float kGap = 8, kLeft = 246, kRewards = 870;  // where texts begin, and the middle of the prizes
const Surface kCard = Surface({Rgb(0xF7FAFF), Rgb(0xCFDFF8)}, 40).Border(6);
const Surface kPassCard = Surface({Rgb(0xFFF6D6), Rgb(0xFFD877)}, 40).Border(6);

// Positions are relative to the parent's upper left corner.
template <class T>
T& At(T& widget, float left, float top, core::Vector2 size) {
  // Turns the upper left corner into the centre that Pin expects, with y growing upwards: left 28,
  // top 36 and size 188 by 188 give (122, -130).
  return Pin(widget, {0, 1}, {left + size.x / 2, -top - size.y / 2}, size);
}

// As wide as the list, with room on both sides.
Image& CreateGround(theme::Parent row, const Surface& surface) {
  Image& ground = theme::CreatePanel(row, {}, surface);
  ground.GetRect().Fill(theme::Margin, kGap, theme::Margin, kGap);
  return ground;
}

AnimatedButton& CreateSlotButton(QuestViewCell& card, const char* name, core::Vector2 size) {
  AnimatedButton& button = CreateTextButton(card, name, "", theme::ButtonStyle::Green);
  // Measured from the upper right corner: a size of 180 by 76 gives the centre (-117, -212), which
  // leaves 27 to the card's edge.
  Pin(button, {1, 1}, {-27 - size.x / 2, -174 - size.y / 2}, size);
  return button;
}

}  // namespace

// Prizes

QuestRewardVisual& QuestRewardVisual::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("QuestRewardVisual", &parent.transform);
  auto& view = rect.GetObject().Add<QuestRewardVisual>();
  for (VisualSlot& slot : view._visualSlots) {
    Image& image = theme::Place(theme::CreateIcon(rect, ""), {0, 36}, {96, 96});
    slot.image = &image;
    slot.wrapper.emplace(image);
    slot.label = &theme::Place(theme::CreateText(rect, "", theme::Strong()), {0, -38}, {SlotWidth, 46});
  }
  return view;
}

// Shows the first three prizes at most and returns the width they take, which SetupRewards adds up
// to size the whole row.
float QuestRewardVisual::Setup(const QuestRewardGroup& group) {
  const size_t shown = std::min(group.size(), _visualSlots.size());
  const bool isLong = std::ranges::any_of(group, [](const auto& prize) { return prize.Amount > 999; });
  // The smaller lettering is for one case: three prizes are shown and some amount has four digits
  // or more, which is tight in a slot 120 wide.
  const float size = isLong && shown > 2 ? 34 : 38;
  for (size_t i = 0; i < _visualSlots.size(); ++i) {
    VisualSlot& slot = _visualSlots[i];
    const bool isShown = i < shown;
    slot.image->GetObject().SetActive(isShown);
    slot.label->GetObject().SetActive(isShown && group[i].Amount > 0);
    if (!isShown) continue;
    // Centres the shown slots around 0: two prizes stand at -60 and 60, three at -120, 0 and 120.
    const float x = SlotWidth * (float(i) - float(shown - 1) / 2);
    slot.image->GetRect().SetOffset({x, 36});
    slot.image->GetTransform().SetLocalScale(core::Vector3::One * group[i].Scale);
    slot.label->GetRect().SetOffset({x, -38});
    slot.wrapper->SetSprite(group[i].Sprite);
    theme::Dress(*slot.label, theme::Strong(group[i].LabelColor, size));
    slot.label->SetText(core::FormatNumber(group[i].Amount, "N0"));
  }
  const float width = SlotWidth * float(shown);
  theme::RectOf(*this).SetHints({.preferred = {width, 130}});
  return width;
}

// A quest

QuestViewCell& QuestViewCell::Create(theme::Parent parent) {
  Image& ground = CreateGround(parent, kCard);
  ground.GetObject().name = "Card";
  auto& card = ground.GetObject().Add<QuestViewCell>();
  card.ScaleFactor = 0.98f;
  card.Own(card.Clicked.Add([&card] { card.CardClicked(card); }));

  Image& tile =
      At(theme::CreatePanel(card, {}, Surface({Rgb(0xB58CFF), Rgb(0x6A35E0)}, 34)), 28, 36, {188, 188});
  tile.takesTouches = false;
  // The rays are 330 wide in a tile of 188, so the mask cuts them off at the tile's edge.
  tile.GetObject().Add<RectMask>();
  card._rays = &theme::CreateIcon(tile, "rays", 330);
  card._questIcon = &theme::CreateIcon(tile, "", 136);
  card._lock = &At(theme::CreateIcon(card, "gold_lock"), 172, 176, {64, 64});

  const auto line = [&](const theme::Lettering& lettering, float top, float height) -> Text* {
    theme::Lettering fitting = lettering;
    Text& text = theme::CreateText(card, "", fitting.At(Align::Left));
    // Anchored to both upper corners, so the line grows with the card. The right end is
    // provisional; PlaceRewards moves it to the prizes.
    text.GetRect().SetAnchors({0, 1}, {1, 1});
    text.GetRect().SetOffsets({kLeft, -top - height}, {-kLeft, -top});
    return &text;
  };
  card._questName = line(theme::Strong(theme::Ink, 46), 32, 60);
  theme::Lettering description = theme::Plain(theme::SoftInk, 34).Wrapped();
  description.style.verticalAlign = VerticalAlign::Top;
  description.style.lineSpacing = 0.9f;
  card._questDescription = line(description, 94, 78);
  card._questName->GetObject().name = "Name";
  card._questDescription->GetObject().name = "Description";
  card._rewardsParent = &RectTransform::Create("Rewards", &card.GetTransform());
  card._rewardsParent->SetAnchors({0, 1}, {0, 1});
  card._rewardsParent->SetOffset({kRewards, -102});
  card._rewardsParent->GetObject().Add<Row>(StackStyle{});
  for (auto& reward : card._rewards) reward = &QuestRewardVisual::Create(*card._rewardsParent);
  // The handler reads the texts and the prize row, so they have to exist before this subscription.
  ground.GetRect().Resized.Add<&QuestViewCell::PlaceRewards>(&card);  // lists set the final width later
  card.BuildProgress();
  card.BuildButtons();
  card._loadingModal = &PurchaseLoadingModal::Create(card);
  return card;
}

void QuestViewCell::BuildProgress() {
  // The bar ends at 246 + 430 = 676, just before the star at 690; the number follows at 758.
  _progressBar = &At(theme::CreateProgressBar(*this), kLeft, 176, {430, 60});
  _questProgress = &theme::CreateText(*_progressBar, "", theme::Caption(Tone::Player, 42));
  _questProgress->GetObject().name = "Progress";
  _points = &At(theme::CreateIcon(*this, "star"), 690, 174, {62, 62});
  theme::Lettering number = theme::Strong(Rgb(0x5A28CF), 40);
  _pointsText = &At(theme::CreateText(*this, "", number.At(Align::Left)), 758, 180, {80, 50});
  _pointsText->GetObject().name = "Points";
}

// Both buttons share the slot on the lower right. They don't collide with data from QuestCards,
// which hides the claim button until a quest is completed and the swap button from then on.
void QuestViewCell::BuildButtons() {
  _claimButton = &CreateSlotButton(*this, "Claim", {180, 76});
  theme::CaptionOf(*_claimButton).SetSize(40);
  Own(_claimButton->Clicked.Add([this] { ClaimClicked(*this); }));
  _swapButton = &theme::CreateIconButton<AnimatedButton>(*this, "refresh");
  _swapButton->GetObject().name = "Swap";
  Pin(*_swapButton, {1, 1}, {-27 - 40, -174 - 38}, {80, 76});
  Own(_swapButton->Clicked.Add([this] { SwapClicked(*this); }));
  for (AnimatedButton* button : {_claimButton.Get(), _swapButton.Get()})
    button->GetObject().Get<Image>()->touchMargin = 12;
}

void QuestViewCell::Setup(const QuestCardData& quest) {
  using enum QuestCardData::Button;
  // Must come first: SetupRewards, Celebrate and listeners that call Quest read this copy.
  _quest = quest;
  const bool isCompleted = quest.Completed();
  GetObject().Get<Image>()->surface = quest.IsOfPass ? kPassCard : kCard;
  SetInteractable(quest.IsLink);
  _questIcon->sprite = Sprites::Find(quest.Icon);
  _lock->GetObject().SetActive(quest.NeedsPass);
  Localizer::ApplyLocalization(_questName.Get(), quest.Name);
  Localizer::ApplyLocalization(_questDescription.Get(), quest.Description);
  _questDescription->GetObject().SetActive(!isCompleted);

  // A score of 3 out of 5 fills 0.6 of the bar. The divisor is at least 1, so a target of 0 can't
  // cause a division by zero.
  _progressBar->value =
      isCompleted ? 1 : std::clamp(float(quest.Score) / float(std::max(quest.TargetScore, 1)), 0.f, 1.f);
  if (isCompleted)
    Localizer::ApplyLocalization(_questProgress.Get(), "ready_to_collect");
  else
    _questProgress->SetText(core::FormatPositional("{0}/{1}", {quest.Score, quest.TargetScore}));
  // A quest worth 0 points, such as one from an earlier season, loses the star along with the
  // number.
  _points->GetObject().SetActive(quest.Points > 0);
  _pointsText->GetObject().SetActive(quest.Points > 0);
  _pointsText->SetText(std::to_string(quest.Points));

  _claimButton->GetObject().SetActive(quest.Claim != Hidden);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_claimButton),
                               quest.NeedsPass ? "premium_quest_subscribe_label" : "collect_reward");
  // Grey wins over orange: once the season has ended, a completed pass quest can't be claimed,
  // whether or not the pass is missing.
  theme::Dress(*_claimButton, quest.Claim == Off ? theme::ButtonStyle::Grey
                              : quest.NeedsPass  ? theme::ButtonStyle::Orange
                                                 : theme::ButtonStyle::Green);
  _swapButton->GetObject().SetActive(quest.Swap != Hidden);
  theme::Dress(*_swapButton, quest.Swap == Off ? theme::ButtonStyle::Grey : theme::ButtonStyle::Blue);
  _loadingModal->SetActive(quest.IsLoading);
  SetupRewards();
  Celebrate();
}

void QuestViewCell::SetupRewards() {
  const size_t groups = std::min(_quest.Rewards.size(), _rewards.size());
  float width = 0;
  // Goes through all the visuals, not just the needed ones, to hide those left over from a card
  // with more groups.
  for (size_t i = 0; i < _rewards.size(); ++i) {
    _rewards[i]->GetObject().SetActive(i < groups);
    if (i < groups) width += _rewards[i]->Setup(_quest.Rewards[i]);
  }
  // More groups make smaller prizes: up to one group keeps the full size, two get 0.9, three 0.8
  // and four 0.7.
  const float scale = groups < 2 ? 1 : 1.2f - 0.1f * float(groups + 1);
  _rewardsParent->SetSize({std::max(width, 1.f), 130});
  _rewardsParent->SetLocalScale(core::Vector3::One * scale);
  // Runs last because it needs the new size and scale of the row.
  PlaceRewards();
}

// The texts end where the prizes begin.
void QuestViewCell::PlaceRewards() {
  // Example for a card 1080 wide and an unscaled row of 240: half is 120, the middle stays at 870
  // and right becomes 330, so the texts end at 750, where the prizes start.
  const float all = theme::RectOf(*this).Size().x,
              half = _rewardsParent->Size().x * _rewardsParent->LocalScale().x / 2;
  // The row keeps its usual middle unless that would leave less than 20 to the right edge; on a
  // card 900 wide, a row of 240 moves to 760.
  const float middle = std::min(kRewards, all - 20 - half);
  _rewardsParent->SetOffset({middle, -102});
  const float right = all - middle + half;
  for (Text* words : {_questName.Get(), _questDescription.Get()}) {
    // Just the right end changes; the left end and the vertical extent are put back as they were.
    const core::Vector2 from = words->GetRect().OffsetMin(), to = words->GetRect().OffsetMax();
    words->GetRect().SetOffsets(from, {-right, to.y});
  }
}

void QuestViewCell::Celebrate() {
  // Setup can run again on the same cell, so an earlier rotation has to be stopped first, or
  // several would turn the rays at once.
  core::Tween::KillAll(*_rays);
  _rays->GetObject().SetActive(_quest.Completed());
  if (!_quest.Completed()) return;
  // Each pass is one full turn at constant speed, so the jump from -360 back to 0 degrees can't be
  // seen when it repeats.
  core::Tween::Run(*_rays, 12,
                   [rays = _rays.Get()](float progress) {
                     rays->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 0, -360 * progress));
                   })
      .Eased(core::Ease::Linear)
      .Looped(-1);
}

// Strips

QuestStripView& QuestStripView::Create(theme::Parent parent) {
  Image& ground = CreateGround(parent, Surface(theme::Night.WithAlpha(0.45f), 30));
  ground.takesTouches = false;
  auto& view = ground.GetObject().Add<QuestStripView>();
  view._icon = &Pin(theme::CreateIcon(ground, ""), {0, 0.5f}, {70, 0}, {50, 50});
  theme::Lettering name = theme::Strong(Color::White.WithAlpha(0.85f), 38);
  view._name = &theme::CreateText(ground, "", name.At(Align::Left));
  return view;
}

void QuestStripView::SetupClaimed(const LocalizedString& name) {
  // Without the callback Update returns early; otherwise a strip that showed a bag before would
  // overwrite the name with a countdown.
  _timeToExpire = nullptr;
  _icon->sprite = Sprites::Find("done");
  _icon->GetRect().SetSize({50, 50});
  _name->GetRect().Fill(120, 0, 30, 0);
  Localizer::ApplyLocalization(_name.Get(), name);
}

void QuestStripView::SetupBag(std::function<int64_t()> timeToExpire) {
  _timeToExpire = std::move(timeToExpire);
  _icon->sprite = Sprites::Find("gold_bag");
  _icon->GetRect().SetSize({104, 104});
  _name->GetRect().Fill(160, 0, 30, 0);
  // Writes the text now instead of leaving the old one until the next regular update.
  Update();
}

void QuestStripView::Update() {
  if (!_timeToExpire) return;
  LocalizedString words = Localizer::Localize("victory_bag_next_in");
  // The callback goes below 0 once the bag is due, so the time is held at 0.
  words.Text += " " + MetagameUtil::PrettyStringFromSeconds(std::max<int64_t>(_timeToExpire(), 0));
  Localizer::ApplyLocalization(_name.Get(), words);
}

// Titles

QuestsSectionTitleWithRefreshView& QuestsSectionTitleWithRefreshView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Title", &parent.transform);
  rect.Fill(theme::Margin, 0, theme::Margin, 0);
  MirrorForLanguage(rect);
  auto& view = rect.GetObject().Add<QuestsSectionTitleWithRefreshView>();
  theme::Lettering name = theme::Caption(Tone::Violet, 46);
  view._sectionName = &theme::CreateText(rect, "", name.At(Align::Left));
  // Leaves 400 free on the right for the refresh message and the time.
  view._sectionName->GetRect().Fill(0, 0, 400, 0);
  RectTransform& time = RectTransform::Create("Time", &rect);
  time.Fill();
  time.GetObject().Add<Row>(StackStyle{.spacing = 10, .align = 1});
  view._refreshMessage = &theme::CreateText(time, "", theme::Plain(Color::White.WithAlpha(0.8f), 34));
  view._timeLabel = &theme::CreateText(time, "", theme::Plain(Color::White.WithAlpha(0.8f), 34));
  return view;
}

void QuestsSectionTitleWithRefreshView::Setup(std::string_view titleKey, std::string_view refreshKey,
                                              std::function<int64_t()> timeToExpire) {
  Localizer::ApplyLocalization(_sectionName.Get(), ToUpper(Localizer::Localize(titleKey)));
  for (Text* text : {_refreshMessage.Get(), _timeLabel.Get()})
    text->GetObject().SetActive(!refreshKey.empty());
  // Without a refresh key the callback is dropped even if one was given, so Update leaves the
  // hidden label alone.
  _timeToExpire = refreshKey.empty() ? nullptr : std::move(timeToExpire);
  if (!refreshKey.empty()) Localizer::ApplyLocalization(_refreshMessage.Get(), refreshKey);
  Update();
}

void QuestsSectionTitleWithRefreshView::SetLine(core::Color color) {
  _sectionName->look.outlineColor = _sectionName->look.shadowColor = color;
}

void QuestsSectionTitleWithRefreshView::Update() {
  if (_timeToExpire)
    _timeLabel->SetText(MetagameUtil::PrettyStringFromSeconds(std::max<int64_t>(_timeToExpire(), 0)));
}

}  // namespace ui
