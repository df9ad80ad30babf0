/*
 * Sends a burst of icons from an origin to a destination and hands out the amount in shares as
 * they land. A Setup method stores the amount, the places and the landing callback, and must come
 * before the Run methods. Run creates the icons through AddIcon, which gives each a delayed
 * sequence: pop out, fly, then Land. Land reports each share and, after the last icon, calls the
 * completion callback.
 */
#include "ui/kit/currency_animation_behaviour.h"

#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "foundation/client/haptic_service.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;
using core::Vector3;

namespace {

constexpr float kNearest = 30, kFarthest = 100;  // how far icons pop out from the origin
constexpr float kIconSize = 96, kFirstScale = 0.4f;

Vector2 Flat(Vector3 place) { return {place.x, place.y}; }

}  // namespace

CurrencyAnimationBehaviour& CurrencyAnimationBehaviour::Create(float depth) {
  return Canvas::Create("CurrencyAnimation", depth).GetObject().Add<CurrencyAnimationBehaviour>();
}

void CurrencyAnimationBehaviour::SetupWithTargetPosition(int32_t amount, Vector2 origin, Vector2 destination,
                                                         LandCallback callback) {
  _amount = std::max(0, amount);
  _origin = origin;
  // Kept as a function, so that AddIcon treats fixed and moving destinations alike.
  _destination = [destination] { return destination; };
  _callback = std::make_shared<LandCallback>(std::move(callback));
}

void CurrencyAnimationBehaviour::SetupWithTargetTransform(int32_t amount, Vector2 origin,
                                                          core::Transform& destination,
                                                          LandCallback callback) {
  // Sets everything but the destination, whose placeholder is replaced right after.
  SetupWithTargetPosition(amount, origin, {}, std::move(callback));
  _destination = [target = core::Ref<core::Transform>(&destination),
                  last = Flat(destination.Position())]() mutable {
    return last = target ? Flat(target->Position()) : last;  // a destroyed counter keeps its last place
  };
}

void CurrencyAnimationBehaviour::SetDepth(float depth) { GetObject().Get<Canvas>()->depth = depth; }

void CurrencyAnimationBehaviour::Run(std::string_view icon, Vector2 originOffset) {
  _landed = 0;
  _icons = std::min(_amount, maxAmount);
  if (_icons <= 0) {
    // With nothing to fly, completion is reported at once, before Run returns. The copy keeps the
    // function alive if it destroys this object.
    if (const auto completed = _completionCallback) completed();
    return;
  }
  for (int32_t i = 0; i < _icons; ++i) AddIcon(i, _icons, icon, _origin + originOffset);
  // The start delay of the last icon: 0.95 seconds for 20 icons. With the default times and no
  // extra delay, the burst ends after 0.95 + 0.5 + 1 = 2.45 seconds.
  const float last = float(_icons - 1) / float(_icons);
  _end = core::Time::Now() + double(_animationDelay + last + firstAnimationTime + secondAnimationTime);
}

void CurrencyAnimationBehaviour::RunTicket(Vector2 originOffset, std::string_view ticket3D) {
  // Set before Run, because AddIcon reads it when it builds each sequence.
  _turns = !ticket3D.empty();
  Run(_turns ? ticket3D : "ticket", originOffset);
}

// The icons appear one after another, all within a second, however many there are.
void CurrencyAnimationBehaviour::AddIcon(int32_t index, int32_t count, std::string_view icon, Vector2 from) {
  core::SceneObject& object = theme::CreateIcon(*this, icon, kIconSize).GetObject();
  core::Transform& place = object.GetTransform();
  place.SetPosition({from.x, from.y, 0});
  place.SetLocalScale(Vector3::One * kFirstScale);
  // Hidden until its own sequence starts, or all icons would lie at the origin while they wait.
  object.SetActive(false);

  const float angle = core::SharedRandom::Range(0.f, 2 * core::kPi);
  const Vector2 popped =
      from + Vector2{std::cos(angle), std::sin(angle)} * core::SharedRandom::Range(kNearest, kFarthest);
  // Asks for the destination at every step, so the path bends toward a counter that moves. It
  // starts from the popped place, where the first tween leaves the icon.
  core::Tween& flight = core::Tween::Run(*this, secondAnimationTime, [this, &place, popped](float t) {
    const Vector2 now = LerpUnclamped(popped, _destination(), t);
    place.SetPosition({now.x, now.y, 0});
  });
  // Growing and spinning last through both phases, the pop and the flight.
  const float seconds = firstAnimationTime + secondAnimationTime;
  core::Sequence& way = core::Sequence::Create(*this);
  if (_turns)
    way.Insert(0, core::Tween::Run(*this, seconds, [&place, angle](float t) {
                 // Two full turns, so the icon ends facing as it began. The lean is constant for
                 // each icon, between -20 and 20 degrees depending on the direction it popped out
                 // in.
                 constexpr float degrees = 720, lean = 20;
                 place.SetLocalRotation(core::Quaternion::Euler({0, degrees * t, lean * std::sin(angle)}));
               }));
  // With the default times, the pop takes 0 to 0.5 seconds and the flight 0.5 to 1.5, while the
  // scale grows throughout. Land is called after them, and the delay shifts the whole sequence.
  way.Append(core::TweenPosition(place, {popped.x, popped.y, 0}, firstAnimationTime))
      .Insert(0, core::TweenLocalScale(place, Vector3::One, seconds))
      .Insert(double(firstAnimationTime), flight.Eased(core::Ease::InOutQuad))
      .Call([this, &object] { Land(object); })
      .Delayed(_animationDelay + float(index) / float(count))
      .OnStart([&object] { object.SetActive(true); });
}

void CurrencyAnimationBehaviour::Land(core::SceneObject& icon) {
  // The total due after a number of icons, rounded down. Taking differences of it makes the shares
  // add up to exactly the amount: 45 over 20 icons gives 2, 2, 2, 3 and so on. The product is
  // 64-bit, since a large amount times 20 can exceed 32 bits.
  const auto delivered = [&](int32_t icons) { return int32_t(int64_t(_amount) * icons / _icons); };
  const int32_t share = delivered(_landed + 1) - delivered(_landed);
  // Read before the icon is destroyed, for the callback.
  const Vector2 place = Flat(icon.GetTransform().Position());
  const bool isLast = ++_landed == _icons;
  icon.Destroy();
  if (_hapticsEnabled) foundation::HapticService::PlayCoin();
  // Either callback may destroy this.
  const auto completed = isLast ? _completionCallback : nullptr;
  // Once the callback pointer is copied, only locals are used.
  if (const auto landed = _callback; landed && *landed) (*landed)(share, place);
  if (completed) completed();
}

float CurrencyAnimationBehaviour::GetAnimationTimeLeft() const {
  return std::max(0.f, float(_end - core::Time::Now()));
}

void CurrencyAnimationBehaviour::Cleanup() {
  // The sequences were created on this object, so this stops them all, including icons still
  // waiting to appear.
  core::Tween::KillAll(*this);
  _end = 0;
}

}  // namespace ui
