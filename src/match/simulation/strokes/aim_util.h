#pragma once

#include "engine/core/random.h"

// The normal distribution of aim errors. Approximations, the same on every machine.
namespace match::AimUtil {

// A radius that is rarely above the standard deviation's 2.48-fold.
float GetErrorWithStdDev(float standardDeviation, core::SeededRandom& random);

float ERF(float x);
float CDF(float stdDeviation, float x);
// Where the distribution function comes within 0.01 of a value, or close to it after so many steps.
float GetXForCDF(float stdDeviation, float cdfExpectedValue, int maxDepthBinarySearch);
float GetChance(float k, float validSpace, float cursorSpeed);

}  // namespace match::AimUtil
