#pragma once

#include "match/ecs/entity.h"

namespace ecs {

// Which components an entity must have: everything in `all`, at least one of `any` unless that is empty,
// nothing in `none`.
struct ComponentFilter {
  ComponentMask all{};
  ComponentMask any{};
  ComponentMask none{};

  friend bool operator==(const ComponentFilter&, const ComponentFilter&) = default;
};

// "AllOf(Ball, FlightState).NoneOf(LandInbounds)"
std::string ToString(const ComponentFilter& filter, std::span<const std::string_view> componentNames);

template <class E>
class Matcher;

// What a collector waits for.
enum class Change : uint8_t { Added = 1, Removed = 2, AddedOrRemoved = 3 };

template <class E>
struct Trigger {
  Matcher<E> matcher;
  Change change;
};

// Matches the entities that have this one component. The generated matcher classes list one for each
// component.
template <class E>
struct Holding {
  uint16_t component;

  template <std::same_as<Holding>... Others>
  Matcher<E> NoneOf(Others... unwanted) const;
  Trigger<E> Added() const;
  Trigger<E> Removed() const;
  Trigger<E> AddedOrRemoved() const;
};

// Matches entities of class E by their components: AllOf(Ball, FlightState).NoneOf(LandInbounds).
template <class E>
class Matcher {
 public:
  Matcher(Holding<E> single) { Set(_filter.all, single); }

  template <std::same_as<Holding<E>>... Holdings>
  static Matcher AllOf(Holdings... wanted) {
    Matcher matcher;
    (Set(matcher._filter.all, wanted), ...);
    return matcher;
  }
  template <std::same_as<Holding<E>>... Holdings>
  static Matcher AnyOf(Holdings... wanted) {
    Matcher matcher;
    (Set(matcher._filter.any, wanted), ...);
    return matcher;
  }
  // Adds to what this matcher asks for: AllOf(Rules, Score).AndAnyOf(StartRally, RetryServe).
  template <std::same_as<Holding<E>>... Holdings>
  Matcher AndAnyOf(Holdings... wanted) const {
    Matcher matcher = *this;
    (Set(matcher._filter.any, wanted), ...);
    return matcher;
  }
  template <std::same_as<Holding<E>>... Holdings>
  Matcher NoneOf(Holdings... unwanted) const {
    Matcher matcher = *this;
    (Set(matcher._filter.none, unwanted), ...);
    return matcher;
  }

  Trigger<E> Added() const { return {*this, Change::Added}; }
  Trigger<E> Removed() const { return {*this, Change::Removed}; }
  Trigger<E> AddedOrRemoved() const { return {*this, Change::AddedOrRemoved}; }

  const ComponentFilter& Filter() const { return _filter; }
  friend bool operator==(const Matcher&, const Matcher&) = default;

 private:
  Matcher() = default;
  static void Set(ComponentMask& mask, Holding<E> one) {
    mask[one.component / 64] |= 1ull << (one.component % 64);
  }

  ComponentFilter _filter;
};

template <class E>
template <std::same_as<Holding<E>>... Others>
Matcher<E> Holding<E>::NoneOf(Others... unwanted) const {
  return Matcher<E>(*this).NoneOf(unwanted...);
}
template <class E>
Trigger<E> Holding<E>::Added() const {
  return Matcher<E>(*this).Added();
}
template <class E>
Trigger<E> Holding<E>::Removed() const {
  return Matcher<E>(*this).Removed();
}
template <class E>
Trigger<E> Holding<E>::AddedOrRemoved() const {
  return Matcher<E>(*this).AddedOrRemoved();
}

}  // namespace ecs
