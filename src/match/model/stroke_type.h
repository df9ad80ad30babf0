/*
 * Describes a stroke as a set of bits in one 32-bit value, with the operators and tests to work on
 * it. The operators cast to int32_t and back, HasAny and HasAll build on them, and the tests for
 * single flags and for combinations build on those. Nothing here stops a value from carrying flags
 * that seem to exclude each other, such as Forehand with Backhand.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

// Flags that describe a stroke, in any combination.
ENUM(StrokeType, int32_t, None = 0, Forehand = 1 << 0, Backhand = 1 << 1, Stepback = 1 << 2, Service = 1 << 3,
     Smash = 1 << 4, Ground = 1 << 5, Forward = 1 << 6, Body = 1 << 7, Close = 1 << 8, Optimal = 1 << 9,
     Far = 1 << 10, SuperFar = 1 << 11, Weak = 1 << 12, Medium = 1 << 13, Strong = 1 << 14,
     SuperStrong = 1 << 15, Volley = 1 << 16, Low = 1 << 17, Fast = 1 << 18, Running = 1 << 19,
     LeftHanded = 1 << 20, UnderarmServe = 1 << 21)

constexpr StrokeType operator|(StrokeType a, StrokeType b) { return StrokeType(int32_t(a) | int32_t(b)); }
constexpr StrokeType operator&(StrokeType a, StrokeType b) { return StrokeType(int32_t(a) & int32_t(b)); }
// Also sets the high bits that no flag uses, so the result serves as a mask for &: (Weak | Ground)
// & ~Weak leaves Ground.
constexpr StrokeType operator~(StrokeType a) { return StrokeType(~int32_t(a)); }
constexpr StrokeType& operator|=(StrokeType& a, StrokeType b) { return a = a | b; }
constexpr StrokeType& operator&=(StrokeType& a, StrokeType b) { return a = a & b; }
// One shared bit is enough. If `kinds` is None, the result is false whatever the type.
constexpr bool HasAny(StrokeType type, StrokeType kinds) { return (type & kinds) != StrokeType::None; }
// Needs every bit of `kinds`. If `kinds` is None, the result is true, the opposite of HasAny.
constexpr bool HasAll(StrokeType type, StrokeType kinds) { return (type & kinds) == kinds; }

// Keeps only the flags in the mask: Forehand | Ground | Strong becomes Ground. Forward isn't in
// the mask, so Forehand | Forward becomes None.
constexpr StrokeType FilterForStrokeType(StrokeType t) {
  using enum StrokeType;
  return t & (Service | Smash | Ground | Volley | UnderarmServe);
}
// Drops the four strength flags and keeps the rest: Forehand | Volley | SuperStrong becomes
// Forehand | Volley.
constexpr StrokeType EraseStrokeStrength(StrokeType t) {
  using enum StrokeType;
  return t & ~(Weak | Medium | Strong | SuperStrong);
}

constexpr bool IsForehand(StrokeType t) { return HasAny(t, StrokeType::Forehand); }
constexpr bool IsBackhand(StrokeType t) { return HasAny(t, StrokeType::Backhand); }
constexpr bool IsService(StrokeType t) { return HasAny(t, StrokeType::Service); }
// Reads a flag of its own. An underarm serve passes IsService only if Service is set as well.
constexpr bool IsUnderarmServe(StrokeType t) { return HasAny(t, StrokeType::UnderarmServe); }
constexpr bool IsForward(StrokeType t) { return HasAny(t, StrokeType::Forward); }
constexpr bool IsSmash(StrokeType t) { return HasAny(t, StrokeType::Smash); }
constexpr bool IsVolley(StrokeType t) { return HasAny(t, StrokeType::Volley); }
constexpr bool IsBody(StrokeType t) { return HasAny(t, StrokeType::Body); }
constexpr bool IsClose(StrokeType t) { return HasAny(t, StrokeType::Close); }
constexpr bool IsOptimal(StrokeType t) { return HasAny(t, StrokeType::Optimal); }
constexpr bool IsFar(StrokeType t) { return HasAny(t, StrokeType::Far); }
constexpr bool IsSuperFar(StrokeType t) { return HasAny(t, StrokeType::SuperFar); }
constexpr bool IsWeak(StrokeType t) { return HasAny(t, StrokeType::Weak); }
constexpr bool IsMedium(StrokeType t) { return HasAny(t, StrokeType::Medium); }
constexpr bool IsStrong(StrokeType t) { return HasAny(t, StrokeType::Strong); }
constexpr bool IsSuperStrong(StrokeType t) { return HasAny(t, StrokeType::SuperStrong); }
constexpr bool IsLow(StrokeType t) { return HasAny(t, StrokeType::Low); }
constexpr bool IsFast(StrokeType t) { return HasAny(t, StrokeType::Fast); }
constexpr bool IsRunning(StrokeType t) { return HasAny(t, StrokeType::Running); }
constexpr bool IsLeftHanded(StrokeType t) { return HasAny(t, StrokeType::LeftHanded); }

constexpr bool IsForwardForehand(StrokeType t) { return IsForward(t) && IsForehand(t); }
constexpr bool IsForwardBackhand(StrokeType t) { return IsForward(t) && IsBackhand(t); }
constexpr bool IsSmashForehand(StrokeType t) { return IsSmash(t) && IsForehand(t); }
constexpr bool IsSmashBackhand(StrokeType t) { return IsSmash(t) && IsBackhand(t); }
constexpr bool IsSmashStepBack(StrokeType t) { return HasAll(t, StrokeType::Smash | StrokeType::Stepback); }
constexpr bool IsForehandVolley(StrokeType t) { return IsForehand(t) && IsVolley(t); }
constexpr bool IsBackhandVolley(StrokeType t) { return IsBackhand(t) && IsVolley(t); }

// True unless the stroke is a smash, a forward stroke or a volley. The Ground flag isn't read.
constexpr bool IsGround(StrokeType t) {
  using enum StrokeType;
  return !HasAny(t, Smash | Forward | Volley);
}
// Takes over the rule of IsGround, so Forehand | Service passes too: Service isn't among the flags
// ruled out there.
constexpr bool IsForehandGroundStroke(StrokeType t) { return IsForehand(t) && IsGround(t); }
constexpr bool IsBackhandGroundStroke(StrokeType t) { return IsBackhand(t) && IsGround(t); }

// Far and SuperFar are separate bits: a stroke with SuperFar alone fails IsFar but passes here.
// The same goes for Strong and SuperStrong below.
constexpr bool IsFarOrFurther(StrokeType t) { return IsFar(t) || IsSuperFar(t); }
constexpr bool IsStrongOrStronger(StrokeType t) { return IsStrong(t) || IsSuperStrong(t); }

}  // namespace match
