/*
 * Draws one bag slot whose texts, icons and pill are built once in Create and then only switched
 * on, moved and recoloured. Each layout goes through Show, which hides these parts and drops the
 * running countdown, before it turns on what its state needs. The queued and unlocking layouts
 * pass a time function to CountDown, and RefreshState polls it on each frame and on each click.
 * When the time runs out, the cell raises Expired and leaves it to the listener to choose the next
 * layout.
 */
#include "ui/screens/mainhub/home/bag_view_cell.h"

#include "ui/kit/localization/localized_text.h"
#include "ui/kit/metagame_util.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Color;
using theme::Rgb;

// BagHeight is how far the bag's middle is below the cell's upper edge.
struct BagViewCell::Layout {
  Surface Ground;
  float BagHeight, BagSize;
};

namespace {

constexpr float kRadius = 32;
constexpr Color kOnGold = Rgb(0x7A3F00);

Surface Ground(const Fill& fill, Color border) {
  return Surface(fill, kRadius).Border(6, border).Base(8, theme::Shade);
}

// Pins a widget to the middle of the cell's upper edge. The distance is negated because offsets
// grow upwards, so 118 from the top becomes an offset of -118.
template <class T>
T& At(T& widget, float fromTop, core::Vector2 size, float right = 0) {
  return theme::Pin(widget, {0.5f, 1}, {right, -fromTop}, size);
}

// Only the width grows, from nothing to full size, and OutBack overshoots a little before it
// settles. An earlier tween on the same widget is stopped first, or both would set its scale.
void SpringOpen(core::Transform& widget) {
  core::Tween::KillAll(widget);
  widget.SetLocalScale({0, 1, 1});
  TweenLocalScale(widget, core::Vector3::One, 0.35f).Eased(core::Ease::OutBack);
}

}  // namespace

BagViewCell& BagViewCell::Create(RectTransform& place) {
  Image& ground = theme::CreatePanel(place, {}, Surface(theme::Night.WithAlpha(0.55f), kRadius));
  ground.GetRect().Fill();
  auto& cell = ground.GetObject().Add<BagViewCell>();
  cell.GetObject().name = "Cell";
  cell._imageBg = &ground;
  cell._imageBag = &theme::CreateIcon(ground, "", 150);
  auto& loader = assets::CircularLoaderView::Create(ground.GetTransform(), 100);
  cell._bagSprite.emplace(*cell._imageBag, At(loader, 118, {100, 100}));
  cell._labelTourName = &cell.AddText(32, 44, 30, Color::Clear);
  cell._labelTime = &cell.AddText(190, 50, 38, theme::Navy);
  cell._labelGemsCost = &cell.AddText(230, 44, 34, Color::Clear);
  cell._labelOpen = &cell.AddText(218, 70, 52, kOnGold);
  LocalizedText::Of(*cell._labelOpen).Show("bag_cell_open", TextProcessingMode::AllUpperCase);
  cell._labelEmpty = &cell.AddText(128, 160, 32, Color::Clear);
  cell._labelEmpty->look.fill = theme::Pale;
  cell._labelEmpty->SetWrap(TextStyle::Wrap::Early);
  LocalizedText::Of(*cell._labelEmpty).Show("bag_cell_empty", TextProcessingMode::AllUpperCase);
  cell._gem = &At(theme::CreateIcon(ground, "gem"), 230, {40, 40}, -30);
  cell._widget = &At(theme::CreatePill(ground, "", theme::Tone::Green), 0, {226, 52});
  cell._speedUp = &theme::Pin(theme::CreateIcon(ground, "next"), {1, 1}, {-30, -30}, {52, 52});
  // Puts the new cell into a valid state at once, since the texts and icons above would otherwise
  // show together until the first layout is chosen.
  cell.SetupEmptyLayout();
  return cell;
}

// The line colour also picks the style: a visible one gives an outlined caption, while
// Color::Clear, with an alpha of 0, gives strong white text without an outline.
Text& BagViewCell::AddText(float fromTop, float height, float size, Color line) {
  const bool isOutlined = line.a > 0;
  Text& text = theme::CreateText(
      *_imageBg, "", isOutlined ? theme::Caption({.line = line}, size) : theme::Strong(Color::White, size));
  return At(text, fromTop, {215, height});
}

// Resets the cell to a bare ground with at most a bag on it, so callers must turn on their own
// parts afterwards. A null bag means an empty slot; the layout's bag height and size are not read
// then, and SetupEmptyLayout leaves them out.
void BagViewCell::Show(const Layout& layout, const Bag* bag) {
  _imageBg->surface = layout.Ground;
  for (Text* text :
       {_labelTourName.Get(), _labelTime.Get(), _labelGemsCost.Get(), _labelOpen.Get(), _labelEmpty.Get()})
    text->GetObject().SetActive(false);
  for (Image* image : {_gem.Get(), _widget.Get(), _speedUp.Get()}) image->GetObject().SetActive(false);
  // Without these two resets, the countdown of the previous layout would go on writing its texts
  // and could raise Expired for the new one. This is also why CountDown has to come after Show.
  _remainingTime = nullptr;
  _gemCost = nullptr;
  // A fall started by AnimateLockedLayout may still be running. It is stopped and the scale
  // restored, because the tween can be cut off while the bag is still too large.
  core::Tween::KillAll(*_imageBag);
  _imageBag->GetTransform().SetLocalScale(core::Vector3::One);
  _imageBag->GetObject().SetActive(bag);
  if (!bag) return _bagSprite->SetSprite(nullptr);
  At(*_imageBag, layout.BagHeight, {layout.BagSize, layout.BagSize});
  _bagSprite->SetSprite(bag->Sprite);
}

void BagViewCell::ShowTourName(const Bag& bag, float fromTop, Color color) {
  _labelTourName->GetObject().SetActive(true);
  _labelTourName->look.fill = color;
  At(*_labelTourName, fromTop, {215, 44});
  Localizer::ApplyLocalization(_labelTourName.Get(), ToUpper(bag.TourName));
}

void BagViewCell::SetupEmptyLayout() {
  Show({Surface(theme::Night.WithAlpha(0.55f), kRadius).Border(5, Rgb(0x9FB6E0, 0.45f))}, nullptr);
  _labelEmpty->GetObject().SetActive(true);
}

// The pill is 52 high and centred on the upper edge, so it reaches 26 into the cell. To make room,
// the name moves down from 32 to 50, and the bag shrinks from 124 to 110 and moves down from 122
// to 134. The time is the full duration and stands still, as Show has cleared the countdown.
void BagViewCell::SetupLockedLayout(const Bag& bag, int64_t totalTimeToOpen, LockedWidgetVisibility widget) {
  const bool hasWidget = widget != LockedWidgetVisibility::DontShow;  // the widget overlaps the cell
  Show({Ground({Rgb(0x2B4A8E), Rgb(0x12295E)}, Rgb(0x5D7CC0)), hasWidget ? 134.f : 122.f,
        hasWidget ? 110.f : 124.f},
       &bag);
  ShowTourName(bag, hasWidget ? 50 : 32, theme::Pale);
  _labelTime->GetObject().SetActive(true);
  At(*_labelTime, 218, {215, 50});
  Localizer::ApplyLocalization(_labelTime.Get(),
                               MetagameUtil::SimplePrettyStringFromSeconds(totalTimeToOpen));
  if (widget == LockedWidgetVisibility::ShowAddToQueue) SetWidget("bag_cell_add_to_queue");
  if (widget == LockedWidgetVisibility::ShowTapToUnlock) SetWidget("bag_cell_tap_to_unlock");
}

void BagViewCell::SetWidget(std::string_view key) {
  _widget->GetObject().SetActive(true);
  LocalizedText::Of(theme::CaptionOf(*_widget)).Show(std::string(key), TextProcessingMode::AllUpperCase);
  SpringOpen(_widget->GetTransform());
}

// Lets the bag drop from 2.4 times its size and bounce, and adds the pill only when it has landed.
// The layout is set up twice: first without the pill, then as the caller asked.
void BagViewCell::AnimateLockedLayout(const Bag& bag, int64_t totalTimeToOpen,
                                      LockedWidgetVisibility widget) {
  SetupLockedLayout(bag, totalTimeToOpen, LockedWidgetVisibility::DontShow);
  core::Transform& fallen = _imageBag->GetTransform();
  // Must follow SetupLockedLayout, because Show sets the scale back to one.
  fallen.SetLocalScale(core::Vector3::One * 2.4f);
  // Halfway through the eased progress the scale is 1.7. The closing callback keeps its own copy
  // of the bag, since the caller's reference need not last for the 0.7 seconds.
  core::Tween::Run(*_imageBag, 0.7f,
                   [&fallen](float progress) {
                     fallen.SetLocalScale(core::Vector3::One * core::LerpUnclamped(2.4f, 1.f, progress));
                   })
      .Eased(core::Ease::OutBounce)
      .OnEnd([this, bag, totalTimeToOpen, widget] { SetupLockedLayout(bag, totalTimeToOpen, widget); });
}

// Call this last in a layout: it refreshes at once, so a time that is already below one second
// raises Expired before the call returns, and a listener may then set up another layout.
void BagViewCell::CountDown(RemainingTime remaining) {
  _remainingTime = std::move(remaining);
  // Remaining times that get displayed are at least 1, so -1 never matches and the first refresh
  // always writes the texts.
  _shownSeconds = -1;
  _labelTime->GetObject().SetActive(true);
  RefreshState();
}

void BagViewCell::SetupQueuedLayout(const Bag& bag, RemainingTime untilItUnlocks) {
  Show({Ground({Rgb(0x2B4A8E), Rgb(0x12295E)}, theme::Tone::Blue.light), 134, 110}, &bag);
  ShowTourName(bag, 50, theme::Pale);
  SetWidget("bag_cell_queued");
  At(*_labelTime, 218, {215, 50});
  CountDown(std::move(untilItUnlocks));
}

void BagViewCell::SetupUnlockingLayout(const Bag& bag, bool canSpeedUp, RemainingTime remaining,
                                       std::function<int32_t()> gemCost) {
  Show({Ground({Rgb(0x2F7BFF), Rgb(0x0D3C9E)}, theme::Tone::Blue.light), 100, 128}, &bag);
  // Set after Show, which clears it, and before CountDown, whose first refresh already writes the
  // price.
  _gemCost = std::move(gemCost);
  _gem->GetObject().SetActive(true);
  _labelGemsCost->GetObject().SetActive(true);
  _speedUp->GetObject().SetActive(canSpeedUp);
  if (canSpeedUp) SpringOpen(_speedUp->GetTransform());
  At(*_labelTime, 188, {215, 50});
  CountDown(std::move(remaining));
}

void BagViewCell::SetupUnlocked(const Bag& bag) {
  Show({Ground({Rgb(0xFFE27A), Rgb(0xE08A00)}, Color::White), 122, 124}, &bag);
  ShowTourName(bag, 32, kOnGold);
  _labelOpen->GetObject().SetActive(true);
}

void BagViewCell::RefreshState() {
  if (!_remainingTime) return;
  const int64_t seconds = _remainingTime();
  // The function is cleared before the event is raised, so Expired comes once per countdown, and a
  // new countdown started by a listener is not wiped out.
  if (seconds < 1) {
    _remainingTime = nullptr;
    return Expired();
  }
  // Stores the new second and compares it with the old one, so the texts and the price are worked
  // out once per displayed second and not on every frame.
  if (seconds == std::exchange(_shownSeconds, seconds)) return;
  _labelTime->SetText(MetagameUtil::PrettyStringFromSeconds(seconds));
  if (!_gemCost) return;
  _labelGemsCost->SetText(std::to_string(_gemCost()));
  // Keeps the gem and the price centred as a pair. With a price 60 wide, the gem's middle is at
  // -34 and it covers -54 to -14, while the price centred at 24 covers -6 to 54.
  const float width = _labelGemsCost->Measure().x;
  _labelGemsCost->GetRect().SetOffset({24, -230});
  _gem->GetRect().SetOffset({-width / 2 - 4, -230});
}

// The bag may have become ready this very moment, so the touch must apply to its new state.
void BagViewCell::OnClick(const Pointer& pointer) {
  RefreshState();
  AnimatedButton::OnClick(pointer);
}

}  // namespace ui
