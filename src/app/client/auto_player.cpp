#include "app/client/auto_player.h"

#include "engine/core/frame.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "match/assembly/client/client_match.h"
#include "match/model/components/bullseye_target_position_component.h"
#include "match/model/components/ground_target_visual_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "presentation/aim/ground_target_visual.h"
#include "ui/screens/tutorial/storyboard.h"

namespace app {

using core::Vector2;
using core::Vector3;
using input::Input;
using input::TouchPhase;
using G = match::GameMatcher;

namespace {
constexpr int kFinger = 900, kSwipeBeats = 9, kRestBeats = 30;
constexpr double kBeat = 1 / 60.0;  // seconds
Vector3 OnGround(Vector2 place) { return {place.x, 0, place.y}; }

// Returns the target with most points in a drill, and of equal ones the farthest. Returns nullopt if no
// target gives more than one point.
std::optional<Vector3> BestTarget(match::GameContext& game) {
  int32_t most = 2;
  std::optional<Vector3> best;
  for (const match::GameEntity& entity : game.GetGroup(G::GroundTargetVisual)) {
    const presentation::IGroundTarget& target = *entity.groundTargetVisual().Visual;
    if (target.GetPoints() < most || (target.GetPoints() == most && best && target.GetPosition().z < best->z))
      continue;
    most = target.GetPoints();
    best = target.GetPosition();
  }
  return best;
}
}  // namespace

AutoPlayer::AutoPlayer(const match::ClientMatch& match, Clumsiness clumsiness)
    : _match(&match),
      _contexts(match.Contexts()),
      _clumsiness(clumsiness),
      _beats(kBeat),
      _step(core::Frame::Add(core::Phase::Dispatch, "automatic player", [this] {
        for (int due = _beats.Due(); due > 0; --due) Move((due - 1) * kBeat);
      })) {}

AutoPlayer::~AutoPlayer() {
  if (_beat > 0) Input::ReportTouch(kFinger, TouchPhase::Ended, _to);
}

void AutoPlayer::Move(double age) {
  if (_beat > 0) {
    const float way = float(_beat) / kSwipeBeats;
    const bool isOver = ++_beat > kSwipeBeats;
    Input::ReportTouch(kFinger, isOver ? TouchPhase::Ended : TouchPhase::Moved, Lerp(_from, _to, way), age);
    if (isOver) _beat = 0;
    return;
  }
  if (--_rest > 0 || !_match) return;
  const auto players = _contexts.game.GetGroup(G::AllOf(G::Player, G::LocalPlayer));
  const auto opponents = _contexts.game.GetGroup(G::Player.NoneOf(G::LocalPlayer, G::Invisible));
  if (players.IsEmpty() || opponents.IsEmpty() || !WantsToStrike(players.Single())) {
    _secondsWaited = 0;
    return;
  }
  _secondsWaited += kBeat;
  if (_secondsWaited < _clumsiness.Late) return;
  Aim(players.Single(), opponents.Single());
  Input::ReportTouch(kFinger, TouchPhase::Began, _from, age);
  _beat = 1;
  _rest = kRestBeats;
}

bool AutoPlayer::WantsToStrike(const match::GameEntity& player) const {
  if (player.hasStroking() || !_contexts.game.GetGroup(G::SavedStrokeInput).IsEmpty()) return false;
  return player.hasStrokeContact() ||
         (player.hasServer() && !_contexts.gameState.GetGroup(match::GameStateMatcher::Serve).IsEmpty());
}

void AutoPlayer::Aim(const match::GameEntity& player, const match::GameEntity& opponent) {
  const render::Camera* camera = render::Camera::Main();
  if (!camera) return;
  const Vector3 own = player.position().Position, other = opponent.position().Position;
  const float far = own.z > 0 ? -1.f : 1.f;
  const auto rings = _contexts.game.GetGroup(G::AllOf(G::BullseyeTargetPosition, G::InGame));
  const std::optional<Vector3> drilled = BestTarget(_contexts.game);
  const Vector3 target = !rings.IsEmpty() ? OnGround(rings.Single().bullseyeTargetPosition().Position)
                         : drilled        ? *drilled
                         : player.hasServer()
                             ? Vector3{own.x > 0 ? -2.f : 2.f, 0, 5 * far}
                             : Vector3{other.x > 0 ? -Returns.Aside : Returns.Aside, 0, 9 * far};
  const auto toPixels = [&](Vector3 point) {
    const Vector3 seen = camera->WorldToViewport(point);
    return Scale({seen.x, seen.y}, Input::ScreenSize());
  };
  const float height = Input::ScreenSize().y;
  const auto mistake = [this](float most) {
    return most * (2 * float(_mistakes()) / float(std::minstd_rand::max()) - 1);
  };
  const float length =
      height * (player.hasServer() ? 0.36f : Returns.Strength) * (1 + mistake(_clumsiness.Misjudged));
  const float turned = mistake(_clumsiness.Turned) * core::kDegreesToRadians;
  _from = toPixels(own);
  const Vector2 way = (toPixels(target) - _from).Normalized() * length;
  _to = _from + Vector2{way.x * std::cos(turned) - way.y * std::sin(turned),
                        way.x * std::sin(turned) + way.y * std::cos(turned)};
}

AutoPupil::AutoPupil(Place place)
    : _place(std::move(place)),
      _beats(kBeat),
      _step(core::Frame::Add(core::Phase::Dispatch, "automatic pupil", [this] {
        for (int due = _beats.Due(); due > 0; --due) Move((due - 1) * kBeat);
      })) {}

// Some messages want a tap, others a swipe, so this alternates between them.
void AutoPupil::Move(double age) {
  constexpr int finger = 901, pause = 70, length = 9;  // `pause` and `length` in beats
  const std::optional<Vector2> place = _place();
  const bool isAsked = place || ui::StoryboardPresenter::ArePresentersActive();
  _beat = isAsked || _beat > pause ? _beat + 1 : 0;
  if (_beat < pause) return;
  if (_beat == pause) {
    const Vector2 screen = Input::ScreenSize();
    _from = place.value_or(Vector2{screen.x / 2, screen.y * 0.4f});
    _way = {0, !place && ++_gestures % 2 == 0 ? screen.y / 4 : 0};
    return Input::ReportTouch(finger, TouchPhase::Began, _from, age);
  }
  const float share = float(_beat - pause) / length;
  const bool isOver = _way.y == 0 || share >= 1;
  Input::ReportTouch(finger, isOver ? TouchPhase::Ended : TouchPhase::Moved, _from + _way * share, age);
  if (isOver) _beat = 0;
}

}  // namespace app
