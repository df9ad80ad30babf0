#include "engine/core/functions.h"

namespace core {
namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();
constexpr double kExactPi = std::numbers::pi;

// ln 2 and π/2 in two parts; the first has trailing zeros, so that small multiples of it are exact.
constexpr double kLn2High = 6.93147180369123816490e-01, kLn2Low = 1.90821492927058770002e-10;
constexpr double kHalfPiHigh = 1.57079632673412561417e+00, kHalfPiLow = 6.07710050650619224932e-11;

// c[0] + c[1]·x + c[2]·x² + …
template <size_t N>
constexpr double Polynomial(const std::array<double, N>& c, double x) {
  double sum = c[N - 1];
  for (size_t i = N - 1; i-- > 0;) sum = sum * x + c[i];
  return sum;
}

// 1/first!, ±1/(first + step)!, …
template <size_t N>
constexpr std::array<double, N> InverseFactorials(int first, int step, double sign) {
  std::array<double, N> c{};
  double factorial = 1, alternating = 1;
  for (int i = 2; i <= first; ++i) factorial *= i;
  for (size_t n = 0; n < N; ++n) {
    c[n] = alternating / factorial;
    alternating *= sign;
    for (int i = 1; i <= step; ++i) factorial *= first + static_cast<int>(n) * step + i;
  }
  return c;
}

// 1, ±1/3, 1/5, …
template <size_t N>
constexpr std::array<double, N> InverseOdds(double sign) {
  std::array<double, N> c{};
  double alternating = 1;
  for (size_t n = 0; n < N; ++n, alternating *= sign) c[n] = alternating / static_cast<double>(2 * n + 1);
  return c;
}

constexpr auto kExpm1 = InverseFactorials<14>(1, 1, 1);
constexpr auto kSin = InverseFactorials<9>(1, 2, -1);
constexpr auto kCos = InverseFactorials<10>(0, 2, -1);
constexpr auto kLog = InverseOdds<11>(1);
constexpr auto kAtan = InverseOdds<9>(-1);

// For |x| up to about 0.35.
double SmallExpm1(double x) { return x * Polynomial(kExpm1, x); }

// log((1 + s) / (1 − s)) for |s| up to about 0.17.
double SmallLog(double s) { return 2 * s * Polynomial(kLog, s * s); }

// Returns the angle less a whole number of quarter turns. `quarter` gets that number modulo 4.
double Quadrant(double angle, int& quarter) {
  const double turns = std::nearbyint(angle * (2 / kExactPi));
  quarter = static_cast<int>(std::fmod(turns, 4.0)) & 3;
  return (angle - turns * kHalfPiHigh) - turns * kHalfPiLow;
}

double SineOfQuadrant(double x, int quarter) {
  const double square = x * x;
  const double value = quarter & 1 ? Polynomial(kCos, square) : x * Polynomial(kSin, square);
  return quarter & 2 ? -value : value;
}

}  // namespace

double Exp(double x) {
  if (std::isnan(x)) return x;
  if (x > 709.782712893384) return kInfinity;
  if (x < -745.2) return 0;
  const double power = std::nearbyint(x * (1 / std::numbers::ln2));
  const double rest = (x - power * kLn2High) - power * kLn2Low;
  return std::ldexp(1 + SmallExpm1(rest), static_cast<int>(power));
}

double Expm1(double x) { return std::abs(x) < 0.35 ? SmallExpm1(x) : Exp(x) - 1; }

double Log(double x) {
  if (std::isnan(x) || x < 0) return kNaN;
  if (x == 0) return -kInfinity;
  if (x == kInfinity) return x;
  int power = 0;
  double mantissa = std::frexp(x, &power);  // in [0.5, 1)
  if (mantissa < std::numbers::sqrt2 / 2) {
    mantissa *= 2;
    --power;
  }
  return power * kLn2High + (SmallLog((mantissa - 1) / (mantissa + 1)) + power * kLn2Low);
}

double Log1p(double x) { return std::abs(x) < 0.25 ? SmallLog(x / (2 + x)) : Log(1 + x); }

double Pow(double x, double y) {
  if (y == 0 || x == 1) return 1;
  if (x > 0) return Exp(y * Log(x));
  if (x == 0) return y > 0 ? 0 : kInfinity;
  if (y != std::floor(y)) return kNaN;
  const double value = Exp(y * Log(-x));
  return std::fmod(y, 2.0) == 0 ? value : -value;
}

double Sin(double angle) {
  if (!std::isfinite(angle)) return kNaN;
  int quarter = 0;
  const double rest = Quadrant(angle, quarter);
  return SineOfQuadrant(rest, quarter);
}

double Cos(double angle) {
  if (!std::isfinite(angle)) return kNaN;
  int quarter = 0;
  const double rest = Quadrant(angle, quarter);
  return SineOfQuadrant(rest, (quarter + 1) & 3);
}

double Tan(double angle) { return Sin(angle) / Cos(angle); }

double Atan(double x) {
  if (std::isnan(x)) return x;
  if (x < 0) return -Atan(-x);
  if (x > 1) return kExactPi / 2 - Atan(1 / x);
  // Turn by the nearest of five known angles; what is left is at most 1/8 and converges fast.
  static constexpr double kAngles[] = {0, 0.24497866312686414, 0.46364760900080609, 0.64350110879328437,
                                       0.78539816339744828};
  const int step = static_cast<int>(x * 4 + 0.5);
  const double slope = step * 0.25;
  const double rest = (x - slope) / (1 + x * slope);
  return kAngles[step] + rest * Polynomial(kAtan, rest * rest);
}

double Atan2(double y, double x) {
  if (std::isnan(x) || std::isnan(y)) return kNaN;
  const double upper = std::abs(y), side = std::abs(x);
  double angle = 0;
  if (upper != 0 || side != 0) {
    if (std::isinf(upper) && std::isinf(side)) {
      angle = kExactPi / 4;
    } else {
      angle = upper > side ? kExactPi / 2 - Atan(side / upper) : Atan(upper / side);
    }
  }
  if (std::signbit(x)) angle = kExactPi - angle;
  return std::copysign(angle, y);
}

double Asin(double x) { return std::abs(x) <= 1 ? Atan2(x, std::sqrt((1 - x) * (1 + x))) : kNaN; }
double Acos(double x) { return std::abs(x) <= 1 ? Atan2(std::sqrt((1 - x) * (1 + x)), x) : kNaN; }

}  // namespace core
