/*
 * Finds the colliders that a moving ball or a resting shape meets, and reports when triggers begin
 * and end to touch others. The queries visit Collider::All(), drop what the filter excludes, and
 * know a shape only through its function for the nearest point. Casts step a ball along a line,
 * while overlaps go back and forth between two shapes. Once Start has run, DispatchTriggerEvents
 * compares the touching pairs of each fixed step with those of the step before. Forget works on
 * the same stored pairs.
 */
#include "engine/physics/world.h"

#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"

namespace physics {

using core::Quaternion;
using core::Vector3;

namespace {

// Must stay below the Skin of SphereBody::Step (0.0001). Otherwise a ball that was just set off
// from a surface would count as touching it at the start of its next cast.
constexpr float ContactTolerance = 5e-5f;  // metres

// A collider in layer 3 passes if bit 3 is set, as in `layers` = 8: 8 >> 3 & 1 is 1.
bool PassesFilter(const Collider& collider, const Filter& filter) {
  return &collider != filter.without && (filter.triggers || !collider.isTrigger) &&
         (filter.layers >> collider.GetObject().layer & 1);
}

// The distance to a convex shape is a convex function of the way along a line. So Newton's steps from outside
// never jump over the surface, and once the distance grows it will never shrink again.
std::optional<Hit> Cast(Collider& collider, Vector3 center, float radius, Vector3 direction, float distance,
                        Filter::AtStart atStart) {
  // For example, a ball of radius 0.5 starts 3 m from a wall. Flying straight at it, the gap is
  // 2.5 and the approach 1, so the first step lands on the surface at 2.5. At 60 degrees to the
  // normal the approach is 0.5 and the step is 5.
  float way = 0;
  Vector3 normal = -direction;
  for (int step = 0; step < 48; ++step) {
    const Vector3 nearest = collider.Nearest(center + direction * way),
                  out = center + direction * way - nearest;
    const float away = out.Magnitude(), gap = away - radius;
    if (away > ContactTolerance) normal = out / away;  // if shorter, `out` has no direction
    if (gap <= ContactTolerance) {
      // Only a contact before the first step counts as touching at the start.
      if (way == 0 && atStart == Filter::AtStart::Ignore) return std::nullopt;
      return Hit{&collider, way, nearest, normal};
    }
    // How much the gap shrinks for each metre of the way. Near zero or below, the ball moves along
    // the surface or away from it, and the division would give a huge or negative step.
    const float approach = -Dot(normal, direction);
    if (approach <= 1e-6f) return std::nullopt;
    way += gap / approach;
    if (way > distance) return std::nullopt;
  }
  return std::nullopt;
}

using Pair = std::pair<core::Ref<Collider>, core::Ref<Collider>>;
// The pairs found by the last dispatch, less those that Forget took out since.
std::vector<Pair>& Touching() {
  static std::vector<Pair> pairs;
  return pairs;
}

}  // namespace

std::vector<Hit> World::SphereCastAll(Vector3 center, float radius, Vector3 direction, float distance,
                                      const Filter& filter) {
  // `way` is measured in lengths of the direction, so only a unit vector gives metres.
  direction = direction.Normalized();
  std::vector<Hit> hits;
  for (Collider* collider : Collider::All())
    if (PassesFilter(*collider, filter))
      if (const auto hit = Cast(*collider, center, radius, direction, distance, filter.atStart))
        hits.push_back(*hit);
  // Stable, so that hits at equal distance keep the order of Collider::All().
  std::ranges::stable_sort(hits, {}, &Hit::distance);
  return hits;
}

std::optional<Hit> World::SphereCast(Vector3 center, float radius, Vector3 direction, float distance,
                                     const Filter& filter) {
  direction = direction.Normalized();
  std::optional<Hit> nearest;
  // The nearest hit so far becomes the limit for the next casts, so farther colliders are given up
  // early. At equal distance the first one stays.
  for (Collider* collider : Collider::All())
    if (PassesFilter(*collider, filter))
      if (auto hit = Cast(*collider, center, radius, direction, nearest ? nearest->distance : distance,
                          filter.atStart))
        if (!nearest || hit->distance < nearest->distance) nearest = hit;
  return nearest;
}

std::optional<Hit> World::Raycast(const core::Ray& ray, float distance, const Filter& filter) {
  return SphereCast(ray.origin, 0, ray.direction, distance, filter);
}

// Going back and forth between the nearest points of two convex shapes ends where the shapes are closest.
bool World::Touch(const Shape& a, const Shape& b, Vector3 start) {
  // Two balls of radius 1 with centres 3 apart, started at the centre of `a`, give gaps of 2, 1
  // and 1. The gap no longer shrinks, so they don't touch.
  Vector3 inA = a(start);
  float last = std::numeric_limits<float>::infinity();
  for (int step = 0; step < 64; ++step) {
    const Vector3 inB = b(inA);
    const float gap = Distance(inA, inB);
    if (gap < 1e-4f) return true;
    if (last - gap < 1e-6f) return false;
    last = gap;
    inA = a(inB);
  }
  return false;
}

std::vector<Collider*> World::Overlap(const Shape& shape, Vector3 start, const Filter& filter) {
  std::vector<Collider*> found;
  for (Collider* collider : Collider::All())
    if (PassesFilter(*collider, filter) && Touch(
                                               shape, [&](Vector3 p) { return collider->Nearest(p); }, start))
      found.push_back(collider);
  return found;
}

std::vector<Collider*> World::OverlapSphere(Vector3 center, float radius, const Filter& filter) {
  return OverlapCapsule(center, center, radius, filter);
}

std::vector<Collider*> World::OverlapCapsule(Vector3 from, Vector3 to, float radius, const Filter& filter) {
  const Vector3 along = to - from;
  const auto nearest = [=](Vector3 p) {
    // OverlapSphere passes the same point twice; without the test this would divide zero by zero.
    const float t = along.SqrMagnitude() > 0 ? core::Clamp01(Dot(p - from, along) / along.SqrMagnitude()) : 0;
    const Vector3 core = from + along * t;
    // A point inside the capsule is its own nearest point, because the clamp leaves a shorter
    // vector as it is.
    return core + ClampMagnitude(p - core, radius);
  };
  return Overlap(nearest, from, filter);
}

std::vector<Collider*> World::OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation,
                                         const Filter& filter) {
  const auto nearest = [=](Vector3 p) {
    // Clamps in the box's own axes: with a half size of (1, 1, 1), the local point (3, 0.5, 0)
    // becomes (1, 0.5, 0).
    return center + rotation * Max(-halfSize, Min(Inverse(rotation) * (p - center), halfSize));
  };
  return Overlap(nearest, center, filter);
}

void World::Start() {
  // Static, so that further calls don't add the handler again.
  static const core::Connection step =
      core::Frame::Add(core::Phase::FixedUpdate, "triggers", DispatchTriggerEvents);
}

void World::Forget(Collider& collider) {
  std::vector<Pair> left;
  // The pairs are taken out before any event is raised, so a handler finds the list already
  // without them.
  std::erase_if(Touching(), [&](const Pair& pair) {
    if (pair.first.Get() != &collider && pair.second.Get() != &collider) return false;
    left.push_back(pair);
    return true;
  });
  for (const auto& [a, b] : left) {
    if (a && b) a->Left(*b);
    if (a && b) b->Left(*a);
  }
}

void World::DispatchTriggerEvents() {
  static std::vector<Pair> now, before;  // static, to reuse their memory
  static std::vector<Collider*> all;
  now.clear();
  all.assign(Collider::All().begin(), Collider::All().end());
  // Each pair is found once, the earlier collider first. The search below compares pairs in this
  // order, so it relies on colliders keeping their relative order in All().
  for (size_t i = 0; i < all.size(); ++i)
    for (size_t k = i + 1; k < all.size(); ++k)
      if ((all[i]->isTrigger || all[k]->isTrigger) && &all[i]->GetObject() != &all[k]->GetObject() &&
          all[i]->Touches(*all[k]))
        now.emplace_back(all[i], all[k]);
  before.swap(Touching());
  // Stored before the events, so that a Forget called from a handler works on the current pairs.
  Touching() = now;
  const auto tell = [](const std::vector<Pair>& pairs, const std::vector<Pair>& others, auto event) {
    for (const Pair& pair : pairs) {
      if (std::ranges::find(others, pair) != others.end()) continue;
      const auto& [a, b] = pair;
      // Both are tested again before the second call, since the first handler may have destroyed
      // one of them.
      if (a && b) (*a.*event)(*b);
      if (a && b) (*b.*event)(*a);
    }
  };
  tell(before, now, &Collider::Left);
  tell(now, before, &Collider::Entered);
}

}  // namespace physics
