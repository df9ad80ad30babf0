#pragma once

#include "engine/core/enumeration.h"

namespace match {

// What kind of stroke: any number of these at once.
ENUM(StrokeType, int32_t, None = 0, Forehand = 1 << 0, Backhand = 1 << 1, Stepback = 1 << 2, Service = 1 << 3,
     Smash = 1 << 4, Ground = 1 << 5, Forward = 1 << 6, Body = 1 << 7, Close = 1 << 8, Optimal = 1 << 9,
     Far = 1 << 10, SuperFar = 1 << 11, Weak = 1 << 12, Medium = 1 << 13, Strong = 1 << 14,
     SuperStrong = 1 << 15, Volley = 1 << 16, Low = 1 << 17, Fast = 1 << 18, Running = 1 << 19,
     LeftHanded = 1 << 20, UnderarmServe = 1 << 21)

constexpr StrokeType operator|(StrokeType a, StrokeType b) {
  return StrokeType(int32_t(a) | int32_t(b));
}
constexpr StrokeType operator&(StrokeType a, StrokeType b) {
  return StrokeType(int32_t(a) & int32_t(b));
}
constexpr StrokeType operator~(StrokeType a) {
  return StrokeType(~int32_t(a));
}
constexpr StrokeType& operator|=(StrokeType& a, StrokeType b) {
  return a = a | b;
}
constexpr StrokeType& operator&=(StrokeType& a, StrokeType b) {
  return a = a & b;
}
constexpr bool HasAny(StrokeType type, StrokeType kinds) {
  return (type & kinds) != StrokeType::None;
}

}  // namespace match
