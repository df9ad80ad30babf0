#include "presentation/hud/messages/word_animation.h"

#include "engine/core/rect.h"
#include "engine/core/scene.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/rect_transform.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/hud/scores/score_change_view.h"

namespace presentation {

using core::Rect;
using core::Vector2;
using core::Vector3;

namespace {

constexpr float kMargin = 48;                    // at the screen's sides
constexpr float kDisplay = 560, kButtons = 400;  // heights kept free for the scores above, the buttons below

// Returns where players stand in the picture, with room for arms and racket.
std::vector<Rect> ShownPlayers() {
  constexpr float reach = 0.9f, height = 2.5f;  // metres
  std::vector<Rect> shown;
  const render::Camera* camera = render::Camera::Main();
  if (!camera) return shown;
  const auto seen = [&, screen = ui::Canvas::ScreenSize()](Vector3 point) {
    const Vector3 place = camera->WorldToViewport(point);
    return Vector2{screen.x * (place.x - 0.5f), screen.y * (place.y - 0.5f)};
  };
  const Vector3 aside = camera->GetTransform().Right() * reach;
  for (const auto* player : core::Scene::FindAll<CharacterGameplayVisual>()) {
    const Vector3 feet = player->GetTransform().Position();
    if (camera->WorldToViewport(feet).z <= 0) continue;
    shown.push_back(Rect::MinMax({seen(feet - aside).x, seen(feet).y},
                                 {seen(feet + aside).x, seen(feet + Vector3::Up * height).y}));
  }
  return shown;
}

// Returns the areas that a line review covers: its card, and the score that follows.
std::vector<Rect> ShownReview() {
  using Score = GameplayScoreChangeView;
  if (!core::Scene::FindFirst<OfficialReviewCameraView>()) return {};
  constexpr float card = OfficialReviewCameraView::Size / 2;
  const float aside = ui::Canvas::ScreenSize().x / 2;
  return {Rect::MinMax(-card, -card, card, card),
          Rect::MinMax(-aside, Score::Above - Score::Reach, aside, Score::Above + Score::Reach)};
}

// Returns the middle of the nearest place where words of this size hide nothing of `taken`, or nullopt if
// there is no room.
std::optional<Vector2> NearestClear(Vector2 wanted, Vector2 size, const Rect& bounds,
                                    std::vector<Rect> taken) {
  std::vector<float> columns{wanted.x}, rows{wanted.y};
  for (Rect& one : taken) {  // enlarged by half the words' size, so that only their middle must stay outside
    one = Rect::MinMax(one.Min() - size / 2, one.Max() + size / 2);
    columns.insert(columns.end(), {one.XMin(), one.XMax()});
    rows.insert(rows.end(), {one.YMin(), one.YMax()});
  }
  std::optional<Vector2> nearest;
  float way = std::numeric_limits<float>::max();
  for (const float x : columns)
    for (const float y : rows) {
      const Vector2 place = bounds.Clamped({x, y});
      const bool isTaken = std::ranges::any_of(taken, [&](const Rect& one) {
        return place.x > one.XMin() && place.x < one.XMax() && place.y > one.YMin() && place.y < one.YMax();
      });
      if (isTaken || Distance(place, wanted) >= way) continue;
      way = Distance(place, wanted);
      nearest = place;
    }
  return nearest;
}

// If the words can't avoid everything, they hide a player rather than a line review.
Vector2 NearestClear(Vector2 wanted, Vector2 size) {
  const Vector2 half = ui::Canvas::ScreenSize() / 2;
  const float aside = std::max(half.x - kMargin - size.x / 2, 0.f);
  const Rect bounds = Rect::MinMax(-aside, kButtons - half.y, aside, half.y - kDisplay);
  const std::vector<Rect> review = ShownReview();
  std::vector<Rect> all = ShownPlayers();
  all.insert(all.end(), review.begin(), review.end());
  for (const std::vector<Rect>& taken : {all, review})
    if (const auto place = NearestClear(wanted, size, bounds, taken)) return *place;
  return bounds.Clamped(wanted);
}

}  // namespace

void WordAnimation::Awake() { _place = _home = ui::RectTransform::Of(&GetTransform())->Offset(); }

void WordAnimation::PlayAt(Vector2 place, Vector2 size) {
  const Vector3 parent = GetTransform().Parent()->Position();
  const Vector2 origin{parent.x, parent.y};
  _place = NearestClear(origin + place, size) - origin;
  _width = size.x;
  Play();
}

void WordAnimation::PlayBesidePlayer(Vector2 size, bool onRight, bool runsToOtherSide) {
  constexpr float smallest = 0.65f;
  const Vector3 parent = GetTransform().Parent()->Position();
  const Vector2 above{parent.x, parent.y};
  const std::vector<Rect> players = ShownPlayers();
  const auto player =
      std::ranges::min_element(players, {}, [&](const Rect& one) { return Distance(one.Center(), above); });
  if (player == players.end()) return PlayAt(_home, size);
  const float middle = player->Center().x, gap = player->width / 2;
  const auto room = [&](bool right) {
    constexpr float rounding = 1;  // without it, words that just fit are sent above the player
    return ui::Canvas::ScreenSize().x / 2 - kMargin - rounding - gap + (right ? -middle : middle);
  };
  if (size.x * smallest > room(onRight)) {
    if (runsToOtherSide) {
      _size = 1;
      return PlayAt({middle - parent.x, player->YMax() + size.y / 2 - parent.y}, size);
    }
    onRight = !onRight;
  }
  _size = core::Clamp(room(onRight) / std::max(size.x, 1.f), smallest, 1.f);
  const float away = gap + size.x * _size / 2;
  PlayAt({middle - parent.x + (onRight ? away : -away), _home.y}, size * _size);
}

// Returns how far the words must move to stay on the screen, as their player may run on towards its edge.
float WordAnimation::ShiftOntoScreen() const {
  if (_width == 0) return 0;
  const float most = std::max(ui::Canvas::ScreenSize().x / 2 - kMargin - _width / 2, 0.f);
  const float middle = GetTransform().Parent()->Position().x + _place.x;
  return core::Clamp(middle, -most, most) - middle;
}

void WordAnimation::Play() {
  constexpr float come = 0.22f, go = 0.25f;
  core::SceneObject& object = GetObject();
  object.SetActive(true);
  if (_running) _running->Kill();

  ui::RectTransform& words = *ui::RectTransform::Of(&GetTransform());
  ui::Group& group = *object.Get<ui::Group>();
  words.SetLocalScale(Vector3::One * 0.3f);
  group.alpha = 0;
  const auto climb = [this, &words](float way) {
    words.SetOffset(_place + Vector2{ShiftOntoScreen(), rise * way});
  };
  climb(0);
  _running =
      &core::Sequence::Create(*this)
           .Append(core::TweenLocalScale(words, Vector3::One * _size, come).Eased(core::Ease::OutBack, 2.6f))
           .Join(core::TweenTo(group, group.alpha, 1, come / 2))
           .Join(core::Tween::Run(words, come + restSeconds + go, climb))
           .Insert(come + restSeconds, core::TweenTo(group, group.alpha, 0, go))
           .OnEnd([this] { GetObject().SetActive(false); });
}

}  // namespace presentation
