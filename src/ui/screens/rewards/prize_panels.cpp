#include "ui/screens/rewards/prize_panels.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using core::Vector2;
using core::Vector3;

namespace {

constexpr float kSpacing = 24, kMiddle = 38, kRoom = 1480;  // the cards' gap, middle and greatest height
constexpr float kTitle = 940;
constexpr Vector2 kSmallCard{240, 343};
constexpr size_t kMaxLarge = 9;

Grid& CreateGrid(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Cards", &parent.transform);
  rect.SetOffset({0, kMiddle});
  return rect.GetObject().Add<Grid>();
}

void FitGrid(Grid& grid, size_t count, int columns, Vector2 cell) {
  const float rows = float((int(count) + columns - 1) / columns);
  const float height = rows * (cell.y + kSpacing) - kSpacing;
  grid.SetStyle({.columns = columns, .cell = cell, .spacing = {kSpacing, kSpacing}, .lastAlign = 0.5f});
  RectTransform& rect = theme::RectOf(grid);
  rect.SetSize({float(columns) * (cell.x + kSpacing), std::max(1.f, height)});
  rect.SetLocalScale(Vector3::One * std::min(1.f, kRoom / std::max(1.f, height)));
}

// For 1, 2, 3, up to 6 and up to 9 prizes.
constexpr SummaryLayout kFew[] = {{1, 1.6f, 1, 418, 0.96f, -912},
                                  {2, 1.5f, 2, 428, 0.92f, -912},
                                  {3, 1.28f, 2, 556, 0.62f, -942},
                                  {6, 1, 3, 622, 0.75f, -932},
                                  {9, 1, 3, 622, 0.42f, -972}};

void Clear(const Grid& grid) {
  for (core::Transform& child : grid.GetTransform().Children()) child.GetObject().Destroy();
}

void Appear(core::Transform& card, size_t index) {
  card.SetLocalScale(Vector3::Zero);
  core::TweenLocalScale(card, Vector3::One, 0.28f).Delayed(0.04f * float(index)).Eased(core::Ease::OutBack);
}

Text& CreateLine(theme::Parent parent, const theme::Lettering& lettering, float y,
                 std::string_view key = {}) {
  Text& text = theme::CreateText(parent, "", lettering);
  theme::Place(text, {0, y}, {1040, lettering.style.size * 1.25f});
  if (!key.empty()) Localizer::ApplyLocalization(&text, key);
  return text;
}

RectTransform& CreatePanel(theme::Parent parent, std::string name) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
  rect.Fill();
  rect.GetObject().SetActive(false);
  return rect;
}

AnimatedButton& CreateConfirm(theme::Parent parent, std::string name) {
  auto& button = theme::CreateButton<AnimatedButton>(parent, "", theme::ButtonStyle::Green);
  button.GetObject().name = std::move(name);
  return theme::Place(button, {0, -1010}, {620, 160});
}

}  // namespace

const SummaryLayout* SummaryLayout::Of(size_t prizes) {
  const auto layout = std::ranges::lower_bound(kFew, prizes, {}, &SummaryLayout::most);
  return prizes == 0 || layout == std::end(kFew) ? nullptr : layout;
}

PrizeSummary& PrizeSummary::Create(theme::Parent parent) {
  RectTransform& rect = CreatePanel(parent, "PrizeSummary");
  auto& summary = rect.GetObject().Add<PrizeSummary>();
  CreateLine(rect, theme::GoldTitle(120), kTitle, "prize_summary_title");
  summary._gridContainer = &CreateGrid(rect);
  summary._sparkles = &RectTransform::Create("Sparkles", &rect);
  summary._sparkles->Fill();
  summary._tapToContinue = &CreateLine(rect, theme::Strong(core::Color::White, 50), -1052, "tap_to_continue");
  summary._customButton = &CreateConfirm(rect, "CustomButton");
  summary._customButton->Clicked.Add<&PrizeSummary::OnCustomButton>(&summary);
  return summary;
}

void PrizeSummary::ShowPrizeSummary(std::span<const BagItemPrizeData> prizes, bool keepCardSize, bool hasBag,
                                    const std::optional<LocalizedString>& customButtonText) {
  const SummaryLayout* const few = SummaryLayout::Of(prizes.size());
  const bool isLarge = prizes.size() <= kMaxLarge || keepCardSize;
  const Vector2 size = isLarge ? CardView::Size : kSmallCard;
  Clear(*_gridContainer);
  FitGrid(*_gridContainer, prizes.size(), few ? few->columns : isLarge ? 3 : 4, size);
  RectTransform& grid = theme::RectOf(*_gridContainer);
  if (few) grid.SetLocalScale(Vector3::One * few->cardScale);
  const float belowFirstRow = few ? (grid.Size().y - size.y) / 2 * few->cardScale : 0;
  grid.SetOffset({0, few && hasBag ? few->firstRow - belowFirstRow : kMiddle});
  if (few) Sparkle();
  for (size_t i = 0; i < prizes.size(); ++i)
    Appear(CreatePrizeCard(*_gridContainer, size, prizes[i], PrizeCardPlace::Summary).GetTransform(), i);
  _tapToContinue->GetObject().SetActive(!customButtonText);
  _customButton->GetObject().SetActive(customButtonText.has_value());
  _customButton->SetInteractable(true);
  if (customButtonText) Localizer::ApplyLocalization(&theme::CaptionOf(*_customButton), *customButtonText);
  GetObject().SetActive(true);
}

core::Vector2 PrizeSummary::CardsMiddle() const { return theme::RectOf(*_gridContainer).Offset(); }

// Lets sparkles appear around the cards.
void PrizeSummary::Sparkle() {
  constexpr int count = 9;
  constexpr float seconds = 1.2f, farthest = 500;
  const RectTransform& grid = theme::RectOf(*_gridContainer);
  const Vector2 reach = grid.Size() * (grid.LocalScale().x / 2) + Vector2{60, 70};
  for (int i = 0; i < count; ++i) {
    const float angle = (float(i) + 0.4f) * 2 * core::kPi / count;
    const Vector2 away{std::clamp(1.15f * reach.x * std::cos(angle), -farthest, farthest),
                       reach.y * std::sin(angle)};
    const bool isOnCard = std::abs(away.x) < reach.x - 20 && std::abs(away.y) < reach.y - 20;
    if (isOnCard || CardsMiddle().y + away.y > kTitle - 90) continue;
    Image& light = theme::Place(theme::CreateIcon(*_sparkles, "sparkle"), CardsMiddle() + away,
                                Vector2{1, 1} * (i % 3 ? 56.f : 88.f));
    light.GetTransform().SetLocalScale({});
    core::Tween::Run(
        light, seconds,
        [&light](float way) { light.GetTransform().SetLocalScale(Vector3::One * std::sin(way * core::kPi)); })
        .Eased(core::Ease::Linear)
        .Delayed(0.3f + 0.27f * float(i * 5 % count))
        .Looped(-1);
  }
}

void PrizeSummary::OnCustomButton() {
  _customButton->SetInteractable(false);
  CustomButtonClicked();
}

void PrizeSummary::TapToContinueTransition(std::function<void()> callback) {
  core::Transform& hint = _tapToContinue->GetTransform();
  core::Sequence::Create(*this)
      .Append(core::TweenLocalScale(hint, Vector3::One * 0.7f, 0.2f))
      .Append(core::TweenLocalScale(hint, Vector3::One, 0.2f))
      .OnEnd(std::move(callback));
}

PrizeReroll& PrizeReroll::Create(theme::Parent parent) {
  RectTransform& rect = CreatePanel(parent, "PrizeReroll");
  auto& reroll = rect.GetObject().Add<PrizeReroll>();
  reroll._group = &rect.GetObject().Add<Group>();
  CreateLine(rect, theme::GoldTitle(104), 960, "prize_reroll_title");
  reroll._rerollsLeftTitle = &CreateLine(rect, theme::Strong(core::Color::White, 50), 852);
  reroll._gridContainer = &CreateGrid(rect);
  reroll._skipRerollConfirmButton = &CreateConfirm(rect, "Keep");
  Localizer::ApplyLocalization(&theme::CaptionOf(*reroll._skipRerollConfirmButton), "prize_reroll_keep");
  reroll._skipRerollConfirmButton->Clicked.Add<&PrizeReroll::SkipRerollClicked>(&reroll);
  return reroll;
}

void PrizeReroll::ShowPrizeReroll(std::span<const BagItemPrizeData> cards, int32_t left, int32_t total) {
  _totalRerolls = total;
  Clear(*_gridContainer);
  _cards.clear();
  const bool isLarge = cards.size() <= kMaxLarge;
  const Vector2 size = isLarge ? CardView::Size : kSmallCard;
  FitGrid(*_gridContainer, cards.size(), isLarge ? 3 : 4, size);
  for (const BagItemPrizeData& prize : cards) {
    // This empty place shows once the card has burnt.
    Image& place = theme::CreatePanel(*_gridContainer, size, Surface(theme::Shade.WithAlpha(0.5f), 24));
    place.GetObject().name = prize.ItemID;
    CardView& view = CreatePrizeCard(place, size, prize, PrizeCardPlace::Summary);
    view.SetupClickCallback(
        [self = core::Ref<PrizeReroll>(this), id = prize.ItemID] { self->CardClicked(id); });
    _cards.push_back({prize.ItemID, &place.GetRect(), &view});
  }
  SetRerollsLeft(left);
  GetObject().SetActive(true);
  _group->alpha = 0;
  core::TweenTo(*_group, _group->alpha, 1, 0.25f);
  // Players who have tapped quickly through the bag see the question before a tap counts as its answer.
  constexpr double unseen = 0.7;  // seconds
  _group->interactable = false;
  core::Sequence::Create(*this).Wait(unseen).Call([this] { _group->interactable = true; });
  StartShake();
}

void PrizeReroll::SetRerollsLeft(int32_t left) {
  Localizer::ApplyLocalization(_rerollsLeftTitle.Get(), "prize_reroll_left", {left, _totalRerolls});
}

// Neighbouring cards lean to opposite sides.
void PrizeReroll::StartShake() {
  for (size_t i = 0; i < _cards.size(); ++i)
    core::Tween::Run(*_cards[i].view, 1.5f,
                     [view = _cards[i].view, side = i % 2 ? -1.f : 1.f](float progress) {
                       const float lean = 1.6f * side * std::sin(progress * 2 * core::kPi);
                       view->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 0, lean));
                     })
        .Eased(core::Ease::Linear)
        .Looped(-1);
}

void PrizeReroll::StopShake() {
  for (const Card& card : _cards) {
    core::Tween::KillAll(*card.view);
    card.view->GetTransform().SetLocalRotation(core::Quaternion::Identity);
  }
}

void PrizeReroll::RerollCard(const std::string& itemId, int32_t left) {
  const auto card = std::ranges::find(_cards, itemId, &Card::itemId);
  if (card == _cards.end()) return;
  StopShake();
  SetRerollsLeft(left);
  _group->interactable = false;

  constexpr float seconds = 1.5f, gone = 0.45f;  // `gone`: share of the time after which the card is hidden
  constexpr int flames = 9;
  _burning = &RectTransform::Create("Fire", card->place.Get());
  _burning->SetLocalScale(Vector3::One * (card->place->Size().x / kSmallCard.x));
  for (int i = 0; i < flames; ++i) {
    Image& flame = theme::CreateIcon(*_burning, i % 3 ? "glow" : "flame", i % 3 ? 260 : 120);
    flame.color = i % 2 ? theme::Tone::Orange.light : theme::Tone::Gold.light;
    const Vector2 from{float(i * 53 % 200) - 100, float(i * 37 % 240) - 170};
    core::Tween::Run(flame, 0.5f,
                     [from, image = core::Ref<Image>(&flame)](float progress) {
                       image->GetRect().SetOffset(from + Vector2{0, 150 * progress});
                       image->color.a = std::sin(progress * core::kPi);
                     })
        .Eased(core::Ease::Linear)
        .Delayed(0.05f * float(i))
        .Looped(-1);
  }
  core::Tween::Run(*_burning, seconds,
                   [view = card->view](float progress) {
                     if (progress >= gone) view->GetObject().SetActive(false);
                   })
      .Eased(core::Ease::Linear)
      .OnEnd([self = core::Ref<PrizeReroll>(this)] {
        if (self->_burning) self->_burning->GetObject().Destroy();
        self->CardBurnt();
      });
}

void PrizeReroll::RestoreCard(int32_t left) {
  if (_burning) _burning->GetObject().DestroyNow();
  for (const Card& card : _cards) card.view->GetObject().SetActive(true);
  _group->interactable = true;
  SetRerollsLeft(left);
  StartShake();
}

void PrizeReroll::HidePrizeReroll() {
  _group->interactable = false;
  core::TweenTo(*_group, _group->alpha, 0, 0.2f).OnEnd([this] { GetObject().SetActive(false); });
}

}  // namespace ui
