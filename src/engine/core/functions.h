#pragma once

// Logarithms, exponentials and angles for the simulation.
//
// The C library picks its variants by processor and compilers fold its calls while compiling, so the last bit
// may differ from machine to machine. These use IEEE additions, multiplications, divisions and roots only:
// client and server agree to the last bit. Angles are in radians. Results are good to about 1e-15, relative,
// before rounding.

namespace core {

double Exp(double x);
double Expm1(double x);  // exp(x) − 1, exact for small x too
double Log(double x);
double Log1p(double x);          // log(1 + x), exact for small x too
double Pow(double x, double y);  // NaN for a negative x, unless y is whole

double Sin(double angle);
double Cos(double angle);
double Tan(double angle);
double Asin(double x);  // NaN outside [−1, 1]
double Acos(double x);
double Atan(double x);
double Atan2(double y, double x);

inline float Exp(float x) { return static_cast<float>(Exp(static_cast<double>(x))); }
inline float Expm1(float x) { return static_cast<float>(Expm1(static_cast<double>(x))); }
inline float Log(float x) { return static_cast<float>(Log(static_cast<double>(x))); }
inline float Log1p(float x) { return static_cast<float>(Log1p(static_cast<double>(x))); }
inline float Pow(float x, float y) {
  return static_cast<float>(Pow(static_cast<double>(x), static_cast<double>(y)));
}
inline float Sin(float angle) { return static_cast<float>(Sin(static_cast<double>(angle))); }
inline float Cos(float angle) { return static_cast<float>(Cos(static_cast<double>(angle))); }
inline float Tan(float angle) { return static_cast<float>(Tan(static_cast<double>(angle))); }
inline float Asin(float x) { return static_cast<float>(Asin(static_cast<double>(x))); }
inline float Acos(float x) { return static_cast<float>(Acos(static_cast<double>(x))); }
inline float Atan(float x) { return static_cast<float>(Atan(static_cast<double>(x))); }
inline float Atan2(float y, float x) {
  return static_cast<float>(Atan2(static_cast<double>(y), static_cast<double>(x)));
}

}  // namespace core
