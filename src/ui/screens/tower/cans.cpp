/*
 * Shows the player's floor as one large can and the floors above it as a column of smaller ones.
 * Setup brings either view to rest for a given floor, and the animations then run from that state.
 * Level changes and the opening are tasks that wait out a delay instead of the tweens themselves.
 * The animations leave the cans shrunk, open or moved away, so Setup has to run again before the
 * next floor is shown.
 */
#include "ui/screens/tower/cans.h"

#include "engine/core/delay.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

namespace ui {

using core::Ease;
using core::Vector3;

constexpr float kLargeCan = 330, kSmallCan = 215;  // heights, as they are drawn

static Text& WriteNumber(theme::Parent can, float size) {
  Text& number = theme::CreateText(can, "", theme::Number(size));
  number.look.outline = 5;
  return number;
}

TowerOfFortuneCanView& TowerOfFortuneCanView::Create(theme::Parent parent) {
  RectTransform& place = RectTransform::Create("CurrentCan", &parent.transform);
  place.SetSize(Size);
  auto& view = place.GetObject().Add<TowerOfFortuneCanView>();
  view._can = &theme::Place(theme::CreateIcon(place, ""), {}, Size);
  view._number = &theme::Place(WriteNumber(place, 138), {0, -14}, {250, 180});
  view._lid = &theme::CreateIcon(place, "");
  return view;
}

void TowerOfFortuneCanView::Setup(const TowerOfFortuneFloorLook& look, int32_t floor) {
  // The lid may still be flying when the next floor is set up, because PlayCanOpening ends before
  // its last tween does.
  core::Tween::KillAll(*this);
  _can->sprite = look.DrawCan(kLargeCan, /*isOpen=*/false);
  _open = look.DrawCan(kLargeCan, /*isOpen=*/true);
  _lid->sprite = look.DrawLid();
  _lid->SetEnabled(false);
  _number->SetText(std::to_string(floor));
  GetTransform().SetLocalScale(Vector3::One);
}

core::Task<> TowerOfFortuneCanView::PlayLevelChangeIn(float speed) {
  const float seconds = 0.4f / speed;
  GetTransform().SetLocalScale(Vector3::One * 0.5f);
  core::TweenLocalScale(GetTransform(), Vector3::One, seconds).Eased(Ease::OutBack);
  co_await core::Delay(seconds);
}

// Leaves the can at scale zero; Setup or PlayLevelChangeIn makes it visible again.
core::Task<> TowerOfFortuneCanView::PlayLevelChangeOut(float speed) {
  const float seconds = 0.4f / speed;
  core::TweenLocalScale(GetTransform(), Vector3::Zero, seconds).Eased(Ease::InBack);
  co_await core::Delay(seconds);
}

// At speed 1 the can shakes until 0.35 s, the task ends at 0.5 s and the lid is gone at 0.9 s. The
// open sprite comes from Setup, which must have run before.
core::Task<> TowerOfFortuneCanView::PlayCanOpening(float speed) {
  constexpr float whole = 0.9f, untilCards = 0.5f, shaking = 0.35f, way = 330;
  core::Tween::Run(*this, shaking / speed, [this](float progress) {
    // Four full swings of up to 4 degrees. The last factor damps them to zero, so the can stands
    // straight when it opens.
    const float turn = 4 * std::sin(progress * 8 * std::numbers::pi_v<float>) * (1 - progress);
    GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, turn}));
  }).Eased(Ease::Linear);
  co_await core::Delay(shaking / speed);
  _can->sprite = _open;
  _lid->SetEnabled(true);
  core::Tween::Run(*this, (whole - shaking) / speed, [this](float progress) {
    theme::Place(*_lid, {150 * progress, kLargeCan / 2 + way * progress}, {Size.x, 90});
    _lid->GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, -160 * progress}));
    _lid->color = core::Color::White.WithAlpha(1 - progress * progress);
  });
  co_await core::Delay((untilCards - shaking) / speed);
}

core::Vector3 TowerOfFortuneCanView::CardSpawnPosition() const {
  return GetTransform().ToWorld({0, kLargeCan / 2, 0});
}

// The floors above

TowerOfFortuneLevelsScrollView& TowerOfFortuneLevelsScrollView::Create(theme::Parent parent) {
  const theme::ScrollColumn column = theme::CreateScrollColumn(parent);
  column.content.GetObject().Get<Column>()->SetStyle({});
  auto& list = column.view.GetObject().Add<TowerOfFortuneLevelsScrollView>();
  list._scroll = &column.view;
  return list;
}

void TowerOfFortuneLevelsScrollView::Setup(std::span<const metagame::TowerOfFortuneFloor> floors,
                                           int32_t currentFloor, const TowerOfFortuneAssetsFactory& assets) {
  constexpr float height = 190;
  constexpr core::Vector2 size{211, 185};
  RectTransform& content = *_scroll->Content();
  for (core::Transform& can : content.Children()) can.GetObject().Destroy();
  _cans.clear();

  // `currentFloor` is an index into `floors`. On the last floor of 10, min(9 + 1, 10) gives an
  // empty span; an offset beyond the size would be undefined.
  const auto above = floors.subspan(std::min(size_t(currentFloor) + 1, floors.size()));
  // If only a few floors are left, they stand at the bottom of the list.
  const float spare = std::max(_scroll->GetRect().Size().y - height * static_cast<float>(above.size()), 0.f);
  // In a view 800 high, three floors leave 800 - 3 * 190 = 230 to fill; five floors need 950, so
  // the spare height is 0.
  RectTransform::Create("Spare", &content).SetSize({size.x, spare});
  for (auto next = above.rbegin(); next != above.rend(); ++next) {
    const metagame::TowerOfFortuneFloor& floor = *next;
    RectTransform& cell = RectTransform::Create("Can" + std::to_string(floor.DisplayFloorNumber), &content);
    cell.SetSize({size.x, height});
    Image& can = theme::Place(theme::CreateIcon(cell, ""), {}, size);
    can.sprite = assets.LoadFloorLook(floor.Kind).DrawCan(kSmallCan, /*isOpen=*/false);
    theme::Place(WriteNumber(can, 53), {0, -8}, {140, 80}).SetText(std::to_string(floor.DisplayFloorNumber));
    // The loop runs from the top floor down, so inserting at the front makes index 0 the next
    // floor. The can is stored, not its cell, so animations leave the column's layout alone.
    _cans.insert(_cans.begin(), &can.GetRect());
  }
  RectTransform::UpdateLayouts();
  _scroll->SetPosition(_scroll->End());
}

void TowerOfFortuneLevelsScrollView::PlayEntryAnimation() {
  constexpr float apart = 0.125f, seconds = 0.3f;
  float delay = 0;
  for (const auto& can : _cans) {
    can->SetLocalScale(Vector3::Zero);
    // The delay grows before it is used: the cans start at 0.125 s, 0.25 s, 0.375 s and so on,
    // from the bottom up.
    core::TweenLocalScale(*can, Vector3::One, seconds).Eased(Ease::OutBack).Delayed(delay += apart);
  }
}

core::Task<> TowerOfFortuneLevelsScrollView::TransitionNextLevel(float speed) {
  constexpr float away = 400;
  const float seconds = 0.6f / speed;
  _scroll->SetPosition(_scroll->End());
  for (size_t i = 0; i < _cans.size(); ++i) {
    // The 190 must equal the cell height in Setup, so that the cans land where the rebuilt list
    // will draw them.
    const Vector3 way = i == 0 ? Vector3{-away, 0, 0} : Vector3{0, -190, 0};
    core::TweenLocalPosition(*_cans[i], _cans[i]->LocalPosition() + way, seconds)
        .Eased(i == 0 ? Ease::InCubic : Ease::InOutSine);
  }
  co_await core::Delay(seconds);
}

}  // namespace ui
